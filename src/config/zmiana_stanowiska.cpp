#include "USLVDB.h"
#include "USlvKoRe.h"
#include "tollib/TxTools.h"
#include "transakcja.h"
#include "zapytanie.h"

namespace {

bool CzySaUstawienia(TSLVBazaDanych& baza, const AnsiString& stanowisko)
{
    TZapytanie wiersze(baza, "select KR.RegId from KonfigReg KR\r\n"
                             "where KR.Stanowisko = " +
                                 baza.Literal(stanowisko));
    return !wiersze.GetEnd();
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
    if (CzySaUstawienia(*baza, nowa) && !CzyPrzejacUstawienia(nowa))
        return false;
    TTransakcja transakcja(*baza);
    baza->ExecSQL("Update KonfigReg set Stanowisko = " + baza->Literal(nowa) +
                  ", Zmiana = getdate()\r\n"
                  "where Stanowisko = " +
                  baza->Literal(stara));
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
