#include "USLVDB.h"
#include "USLVDBEr.h"
#include "USlvArch.h"
#include "linia_skryptu.h"
#include "przepisywanie.h"
#include "rtl/Exceptions.h"
#include "rtl/Seams.h"
#include "silniki.h"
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

// What engines quote of a statement may be the value of a macro.
EMException BezCytatow(const Exception& blad)
{
    const auto* zTematami = dynamic_cast<const EMException*>(&blad);
    EMException wynik(nullptr, "***");
    for (int i = 0; zTematami && i < zTematami->GetTopicCount(); ++i) {
        const EMException::TTopic& temat = zTematami->GetTopics(i);
        const AnsiString& opis = temat.GetDescription();
        const int cytat = PoczatekCytatu(opis);
        wynik.AddTopic(temat.GetCode(), temat.GetTitle(), cytat < 0 ? opis : opis.Substring(0, cytat) + "***");
    }
    return wynik;
}

// The database object, which remembers statements and logs those that fail, is told them as they stand in the script: a
// macro may have brought a password.
void WykonajPartie(TMOdbcLink& link, const TSilnik& silnik, const AnsiString& polecenia, const AnsiString& wSkrypcie)
{
    const bool tajne = FindText(wSkrypcie, "<PARAMETRY_BAZY>") >= 0;
    const TSubstitute<decltype(link.OnQuery)> zMakrami(
        link.OnQuery, [&, dalej = link.OnQuery](TMCustomDBLink* l, AnsiString& sql, TMParams* parametry,
                                                TMQueryContext kontekst, const Exception* blad) {
            AnsiString tekst = wSkrypcie;
            const EMException ogolny = blad ? BezCytatow(*blad) : EMException(nullptr, "");
            dalej(l, tekst, parametry, kontekst, blad && tajne ? &ogolny : blad);
            if (kontekst == qcBeforeOpen)
                sql = DostosujPolecenie(sql, silnik);
        });
    TKMQuery query;
    query.SetLink(&link);
    query.SetForwardOnly(true);
    query.SetSQL(polecenia);
    query.Open();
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

bool TSLVSkrypt::WykonajPlik()
{
    FZdarzenia.clear();
    std::exception_ptr blad;
    try {
        Open();
        while (WykonajKolejnePolecenie())
            ;
    } catch (...) {
        blad = std::current_exception();
    }
    Close();
    if (Seams::DropInput)    // what was pressed meanwhile was meant for no window
        Seams::DropInput();
    if (blad)
        EMException::ShowExceptionNow(blad);
    if (FZdarzenia.empty())
        return !blad;
    AnsiString tekst;
    for (const AnsiString& zdarzenie : FZdarzenia)
        tekst += (tekst.IsEmpty() ? "" : "\r\n") + zdarzenie;
    TxTools::MsgBox(tekst, Tekst("MsgBox", "Archiwizacja"), MB_OK | MB_ICONEXCLAMATION);
    return false;
}

bool TSLVSkrypt::WykonajKolejnePolecenie()
{
    try {
        if (WykonajNastepne())
            return true;
    } catch (...) {
        FLink.reset();
        throw;
    }
    FLink.reset();
    return false;
}

bool TSLVSkrypt::WykonajNastepne()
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
    AnsiString partia, wSkrypcie, linia;
    const auto wykonaj = [&] {
        FWierszPolecenia = wierszPartii;
        if (!partia.IsEmpty()) {
            if (!FLink)
                FLink = WlasnyLink();
            WykonajPartie(*FLink, Baza->Silnik(), partia, wSkrypcie);
        }
        partia = wSkrypcie = "";
    };
    while (CzytajWiersz(linia)) {
        if (CzyLiniaZaczynaSieOdSlowa(linia, "SQLSTOP"))
            return wykonaj();
        if (CzyLiniaZaczynaSieOdSlowa(linia, "GO")) {
            wykonaj();
            continue;
        }
        FWierszPolecenia = FWiersz;
        const AnsiString zMakrami = linia;
        RozwinWSQL(linia, partia);
        if (CzyZmieniaDane(linia))
            throw ESLVDBError(bladZabronionePolecenie, "", nullptr);
        if (Trim(linia).IsEmpty())
            continue;
        if (partia.IsEmpty())
            wierszPartii = FWiersz;
        partia += linia + "\r\n";
        wSkrypcie += zMakrami + "\r\n";
    }
    if (!partia.IsEmpty())
        Zanotuj(poczatek, Tekst("str_00007", "brak SQLSTOP, dalszych wierszy nie wykonano"));
}

void TSLVSkrypt::WykonajSQL(const AnsiString& polecenia)
{
    const std::unique_ptr<TMOdbcLink> link = WlasnyLink();
    WykonajPartie(*link, Baza->Silnik(), polecenia, polecenia);
}

// The host goes on with its own link. Whatever statements set, lock or leave open ends with this one.
std::unique_ptr<TMOdbcLink> TSLVSkrypt::WlasnyLink() const
{
    if (!Baza || !Baza->GetPolaczenieAktywne())
        throw ESLVDBError(bladSkryptBezPolaczenia, "", nullptr);
    const TMOdbcLink& glowny = *Baza->FLinkGlowny;
    const TSilnik& silnik = Baza->Silnik();
    auto link = std::make_unique<TMOdbcLink>();
    link->ConnectLike(glowny);
    if (silnik.limitCzekania || !Baza->GetCzyWTransakcji())
        link->SetQueryTimeout(0);
    try {
        // What a statement wants may be locked by the host, which waits for the script.
        OtworzDrugi(*link, silnik, DoTychSamychTabel(*Baza->FLinkGlowny, silnik), 60000);
    } catch (const Exception& blad) {
        throw ESLVDBError(bladSkryptBezPolaczenia, "", &blad);
    }
    link->OnQuery = glowny.OnQuery;    // not before: read-only programs are refused the session's statements
    return link;
}
