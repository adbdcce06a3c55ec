#include "USLVDB.h"
#include "USlvKoRe.h"
#include "nazwy_w_bazie.h"
#include "tollib/TxTools.h"
#include "transakcja.h"
#include "zapytanie.h"

namespace {

KodSQL TeSameLitery(const TSLVBazaDanych& baza, const char* kolumna, const TWartoscSQL& tekst)
{
    return {TeSameLitery(*baza.FLinkGlowny, baza.FRodzajBazyDanych, kolumna, tekst)};
}

// Some engines find the workstation's own settings under the same name in other letter case.
bool CzySaUstawienia(TSLVBazaDanych& baza, const AnsiString& stanowisko, const AnsiString& stare)
{
    const bool inneLitery = AnsiCompareText(stanowisko, stare) != 0;
    TZapytanie wiersze(baza,
                       "select KR.RegId from KonfigReg KR\r\n"
                       "where KR.Stanowisko = {0}{1}{2}",
                       {stanowisko, TeSameLitery(baza, "KR.Stanowisko", stanowisko),
                        KodSQL{inneLitery ? "" : ZlozSQL(*baza.FLinkGlowny, " and KR.Stanowisko <> {0}", {stare})}});
    return !wiersze.GetEnd();
}

// Keys that the other workstation has stay under the old name.
void PrzeniesBrakujace(TSLVBazaDanych& baza, const AnsiString& stara, const AnsiString& nowa)
{
    TZapytanie wiersze(baza,
                       "select KR.RegId from KonfigReg KR\r\n"
                       "where KR.Stanowisko = {0}{1}\r\n"
                       "and not exists (select 1 from KonfigReg Nowe\r\n"
                       "  where Nowe.Stanowisko = {2}{3}\r\n"
                       "  and Nowe.Prefix = KR.Prefix and Nowe.Lokalizacja = KR.Lokalizacja\r\n"
                       "  and (Nowe.UzId = KR.UzId or Nowe.UzId is null and KR.UzId is null)\r\n"
                       "  and Nowe.Sciezka = KR.Sciezka{4})",
                       {stara, TeSameLitery(baza, "KR.Stanowisko", stara), nowa,
                        TeSameLitery(baza, "Nowe.Stanowisko", nowa),
                        TeSameLitery(baza, "Nowe.Sciezka", KodSQL{"KR.Sciezka"})});
    for (; !wiersze.GetEnd(); wiersze.Next())
        WykonajSQL(baza, "Update KonfigReg set Stanowisko = {0}, Zmiana = getdate()\r\nwhere RegId = {1}",
                   {nowa, wiersze.GetFields(0)->GetAsInteger()});
}

bool CzyPrzejacUstawienia(const AnsiString& nazwa)
{
    const AnsiString pytanie =
        "W bazie jest już zapisana konfiguracja ustawień dla stanowiska o nazwie {0}\r\n"
        "Czy zmienić aktualną nazwę na {0} i odczytywać ustawienia konfiguracji z tego stanowiska?\r\n"
        "Brak unikalności nazw stanowisk może powodować błędy wynikające np. z zapisywanych ścieżek do katalogów.\r\n"
        "Czy na pewno kontyuować?";
    return TxTools::MsgBox(Replace(pytanie, "{0}", nazwa), "Uwaga", MB_YESNO | MB_ICONEXCLAMATION | MB_DEFBUTTON2) ==
           IDYES;
}

}    // namespace

bool TSLVKonfigReg::CzyDozwolonaZmianaNazwyStanowiska(TSLVBazaDanych* baza, const AnsiString& stara,
                                                      const AnsiString& nowa)
{
    if (stara == nowa)
        return true;
    if (nowa.IsEmpty()) {
        TxTools::MsgBox("Nazwa stanowiska nie może być pusta!", "Uwaga", MB_OK | MB_ICONEXCLAMATION);
        return false;
    }
    if (baza->FKonfigRegTypZapisu == zapisDoRejestru)
        return true;
    if (nowa.Length() > 255)
        ZglosZaDlugieUstawienie(nowa);
    const bool zajeta = CzySaUstawienia(*baza, nowa, stara);
    if (zajeta && !CzyPrzejacUstawienia(nowa))
        return false;
    TTransakcja transakcja(*baza);
    if (zajeta)
        PrzeniesBrakujace(*baza, stara, nowa);
    else
        WykonajSQL(*baza,
                   "Update KonfigReg set Stanowisko = {0}, Zmiana = getdate()\r\n"
                   "where Stanowisko = {1}{2}",
                   {nowa, stara, TeSameLitery(*baza, "Stanowisko", stara)});
    transakcja.Koniec();
    return true;
}

void TSLVKonfigReg::KomunikatDlaPytajnika()
{
    TxTools::MsgBox(
        "\"Zapis ustawień\" pozwala na zmianę domyślnego zapisu i odczytu konfiguracji z rejestru na zapis i odczyt z "
        "bazy.\r\n"
        "Włączenie parametru powoduje stopniowe przenoszenie danych z rejestru do bazy.\r\n"
        "Zapis ustawień do bazy zapewnia jednakową konfigurację na wszystkich stanowiskach.\r\n"
        "Wyjątek stanowi konfiguracja sprzętowa zapisywana dla stanowiska oraz niektóre parametry jak np. ścieżki do "
        "katalogów.\r\n"
        "Dla poprawnego działania zapisu konfiguracji ustawień do bazy należy zapewnić unikalność nazw stanowisk.\r\n"
        "Brak unikalności nazw stanowisk może powodować błędy wynikające np. z zapisywanych ścieżek do katalogów.",
        "Uwaga", MB_OK | MB_ICONINFORMATION);
}
