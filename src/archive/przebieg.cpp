#include "USLVDB.h"
#include "USLVDBEr.h"
#include "USlvArch.h"
#include "linia_skryptu.h"
#include "rtl/Exceptions.h"
#include "tollib/TKMQuery.h"
#include "tollib/TMLgTools.h"
#include "tollib/TxTools.h"

namespace {

AnsiString Tekst(const char* klucz, const char* domyslny)
{
    return TMLgTools::GetString("SlvDB_USlvArch", klucz, 0, domyslny);
}

// A word of the script in double quotes of its own loses them; those of a macro's value are the value's.
void ZdejmijCudzyslowy(TStrings& parametry)
{
    for (int i = 0; i < parametry.GetCount(); ++i) {
        const AnsiString slowo = Trim(parametry[i]);
        if (slowo.Length() >= 2 && slowo[0] == '"' && slowo[slowo.Length() - 1] == '"')
            parametry[i] = slowo.Substring(1, slowo.Length() - 2);
    }
}

constexpr struct {
    TSLVLiniaSkryptu linia;
    void (TSLVSkrypt::*polecenie)(TStrings*);
} polecenia[] = {
    {lsKopiuj, &TSLVSkrypt::Kopiuj},   {lsPrzenies, &TSLVSkrypt::Przenies}, {lsUsun, &TSLVSkrypt::Usun},
    {lsWykonaj, &TSLVSkrypt::Wykonaj}, {lsPolacz, &TSLVSkrypt::Polacz},     {lsRozlacz, &TSLVSkrypt::Rozlacz},
    {lsPrzejdz, &TSLVSkrypt::Przejdz},
};

}    // namespace

TSLVSkrypt::TSLVSkrypt(TComponent* wlasciciel) : TMFile(wlasciciel) { SetReadOnly(true); }

void TSLVSkrypt::Open()
{
    TMFile::Open();
    FWiersz = 0;
}

bool TSLVSkrypt::CzytajWiersz(AnsiString& linia)
{
    if (!CzytajLinieSkryptu(*this, linia))
        return false;
    ++FWiersz;
    return true;
}

void TSLVSkrypt::Zanotuj(int wiersz, const AnsiString& zdarzenie)
{
    FZdarzenia.push_back(Tekst("str_00003", "wiersz") + " " + ToText(wiersz) + ": " + zdarzenie);
}

void TSLVSkrypt::WykonajPlik()
{
    FZdarzenia.clear();
    try {
        Open();
        while (WykonajKolejnePolecenie())
            ;
    } catch (...) {
        EMException::ShowExceptionNow(std::current_exception());
    }
    Close();
    if (FZdarzenia.empty())
        return;
    AnsiString tekst;
    for (const AnsiString& zdarzenie : FZdarzenia)
        tekst += (tekst.IsEmpty() ? "" : "\r\n") + zdarzenie;
    TxTools::MsgBox(tekst, Tekst("MsgBox", "Archiwizacja"), MB_OK | MB_ICONEXCLAMATION);
}

bool TSLVSkrypt::WykonajKolejnePolecenie()
{
    TStringList parametry;
    AnsiString linia;
    bool przeczytano = false;
    while (CzytajWiersz(linia)) {
        przeczytano = true;
        const int kod = ParsujLinie(&parametry, linia);
        if (kod == lsWykonaj)
            ZdejmijCudzyslowy(parametry);
        FWierszPolecenia = FWiersz;
        try {
            ProcesujParametry(&parametry);
            if (WykonajLinie(kod, parametry))
                return true;
        } catch (const EAbort&) {    // a person has declined, as a login: nobody else says where the script ended
            Zanotuj(FWierszPolecenia,
                    kod == lsPolacz ? Tekst("str_00004", "nie połączono z bazą danych, dalszych wierszy nie wykonano")
                                    : Tekst("str_00005", "przerwano, dalszych wierszy nie wykonano"));
            throw;
        } catch (EMException& blad) {
            blad.AddTopic(Tekst("str_00006", "Skrypt"), NazwaPliku(GetPath()),
                          Tekst("str_00003", "wiersz") + " " + ToText(FWierszPolecenia));
            throw;
        }
    }
    return przeczytano;
}

bool TSLVSkrypt::WykonajLinie(int kod, TStrings& parametry)
{
    if (kod == lsSQLStart) {
        WykonajBlokSQL();
        return true;
    }
    for (const auto& [linia, polecenie] : polecenia)
        if (kod == linia) {
            (this->*polecenie)(&parametry);
            return true;
        }
    return false;
}

void TSLVSkrypt::WykonajBlokSQL()
{
    const int poczatek = FWiersz;
    int wierszPartii = 0;
    AnsiString partia, linia;
    const auto wykonaj = [&] {
        FWierszPolecenia = wierszPartii;
        if (!partia.IsEmpty())
            WykonajSQL(partia);
        partia = "";
    };
    while (CzytajWiersz(linia)) {
        if (CzyLiniaZaczynaSieOdSlowa(linia, "SQLSTOP"))
            return wykonaj();
        if (CzyLiniaZaczynaSieOdSlowa(linia, "GO")) {
            wykonaj();
            continue;
        }
        FWierszPolecenia = FWiersz;
        RozwinWSQL(linia, partia);
        if (CzyZmieniaDane(linia))
            throw ESLVDBError(bladZabronionePolecenie, "", nullptr);
        if (Trim(linia).IsEmpty())
            continue;
        if (partia.IsEmpty())
            wierszPartii = FWiersz;
        partia += linia + "\r\n";
    }
    if (!partia.IsEmpty())
        Zanotuj(poczatek, Tekst("str_00007", "brak SQLSTOP, dalszych wierszy nie wykonano"));
}

void TSLVSkrypt::WykonajSQL(const AnsiString& polecenia)
{
    if (!Baza)
        throw ESLVDBError(bladSkryptBezPolaczenia, "", nullptr);
    TKMQuery query;
    Baza->PowiazQuery(&query);
    query.SetForwardOnly(true);
    query.SetSQL(polecenia);
    query.Open();
}
