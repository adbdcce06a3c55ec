// The back office of a shop that an older version left behind, and a person in front of it.
#pragma once
#include "DSlvDbGE.h"
#include "FSlvErr.h"
#include "USLVRc.h"
#include "polecenie_sql.h"
#include "wsparcie/baza.h"
#include "wsparcie/okna/TDriver.h"
#include "wsparcie/stanowisko.h"
#include "wsparcie/sterownik.h"

class Zaplecze : public TNaSerwerach {
protected:
    Zaplecze()
    {
        TSLVBazaDanych::FKonfiguracjaWlasnosciInterfejsu.UstawDomyslne();
        TSLVBazaDanych::LangUse("PL");
        TDmSLVDBGraphEnvResources::CreateGlobalResources();
        Pause(60'000);    // a progress window of the test before is no longer recent
        Baza().ZapiszPolaczenie("Sklep");
        Polacz(Podglad, "Sklep");
        TStanowisko::Wpisz(HKEY_LOCAL_MACHINE, "Instalacja", {{"Binaria", Programy.Sciezka()}});
    }
    ~Zaplecze() override
    {
        TDmSLVDBGraphEnvResources::DestroyGlobalResources();
        EXPECT_EQ(std::vector<AnsiString>{}, D.Errors);
        EXPECT_EQ(0u, D.GetStepsLeft());
    }

    template <class T>
    static T& Kontrolka(TForm& okno, const char* nazwa)
    {
        return dynamic_cast<T&>(*okno.FindComponent(nazwa));
    }
    AnsiString Wynik(const AnsiString& sql) { return Wiersze(Podglad, sql); }
    // An error that is shown now, closed with Enter.
    void Blad(const AnsiString& komunikat)
    {
        D.Then(
            [=, this](TForm& okno) {
                EXPECT_EQ(komunikat, dynamic_cast<TFmSLVErrorDetails&>(okno).MemMessage->GetText());
                D.Key(vkReturn);
            },
            "TFmSLVErrorDetails");
    }
    void Wpisz(const AnsiString& tekst, TShortCut potem = vkReturn)
    {
        D.Then([=, this](TForm&) {
            D.Type(tekst);
            D.Key(potem);
        });
    }
    void DodajAnne()
    {
        Podglad.ExecSQL("delete from Uprawnienie where UzId > 2");
        Podglad.ExecSQL("delete from Uzytkownik where UzId > 2");
        Podglad.ExecSQL("insert into Uzytkownik (UzId, Identyfikator, Haslo, Nazwisko, Aktywny) values (3, 'ANNA', " +
                        Podglad.Literal(Podglad.KodujHasloUzytkownika("ANNA", "Tajne 7")) + ", 'Anna', 1)");
        Podglad.ExecSQL("insert into Uprawnienie (UzId, Rodzaj) values (3, 60)");
    }
    // As an administrator does it at another workstation.
    void PrzemianujAdmina(const AnsiString& identyfikator)
    {
        WykonajSQL(Podglad, "update Uzytkownik set Identyfikator = {0}, Haslo = {1} where UzId = 1",
                   {identyfikator, Podglad.KodujHasloUzytkownika(identyfikator, "admin")});
    }
    // The connection's user, what he may do, his language.
    AnsiString Kto() const
    {
        AnsiString uprawnienia;
        for (const int rodzaj : {0, 1, 60})
            uprawnienia += Slv.FUprawnienia.Contains(TSLVUprawnienie(rodzaj)) ? " " + ToText(rodzaj) : "";
        return Slv.FNazwiskoUzytkownika + uprawnienia + " " + TSLVBazaDanych::LangUsed();
    }

    const TWlasneUstawienia Ustawienia;
    const TTymczasowyFolder Programy;
    TSterownik Sterownik;
    TDriver D;
    TSLVBazaDanych Slv{typZaplecze, "7.9.131.139", 0}, Podglad{typOdczytDanych, "7.9.131.139", 0};
};
