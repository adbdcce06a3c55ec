#include "USLVDB.h"
#include "klucz_ustawien.h"
#include "prawo_zapisu.h"
#include "rtl/Exceptions.h"
#include "tollib/TxTools.h"

// The name says which settings in the database are this workstation's. So the registry has it in any case: a program
// that starts, or has lost its connection, finds it there. False when the registry may not be used so.
static bool NazwaWRejestrze(unsigned dostep, const TUzycieKlucza& uzycie)
{
    TSLVKonfigReg rejestr;
    rejestr.SetRootKey(HKEY_LOCAL_MACHINE);
    rejestr.Access = dostep;
    if (!rejestr.OpenKey(KluczMaszyny("Instalacja").Sciezka, dostep == dostepDoZapisu))
        return false;
    uzycie(rejestr);
    return true;
}

static void BezBledow(const std::function<void()>& odczyt)
{
    try {
        odczyt();
    } catch (const Exception&) {    // disconnecting asks too, and must not fail
    }
}

AnsiString TSLVBazaDanych::OdczytajNazweStanowiska()
{
    AnsiString nazwa = "0";
    BezBledow([&] {
        NazwaWRejestrze(dostepDoOdczytu, [&](TSLVKonfigReg& klucz) {
            if (klucz.ValueExists("Stanowisko") && klucz.GetDataType("Stanowisko") == rdString)
                nazwa = klucz.ReadString("Stanowisko");
        });
    });
    BezBledow([&] {
        std::optional<AnsiString> zapisana = OdczytajTekst(KluczMaszyny("Instalacja"), "Stanowisko");
        if (!zapisana)
            zapisana = OdczytajTekst(KluczMaszyny("Kasy"), "NumerStanowiska");
        nazwa = zapisana.value_or(nazwa);
    });
    FiltrujNazweStanowiska(nazwa);
    return nazwa;
}

void TSLVBazaDanych::FiltrujNazweStanowiska(AnsiString& nazwa)
{
    TxTools tekst(nazwa);
    tekst.DelAnyOtherChar("AĄBCĆDEĘFGHIJKLŁMNŃOÓPQRSŚTUVWXYZŹŻaąbcćdeęfghijklłmnńoópqrsśtuvwxyzźż0123456789_");
    nazwa = tekst.GetText();
}

void TSLVBazaDanych::OdswiezNazweStanowiska()
{
    AnsiString nazwa = OdczytajNazweStanowiska();
    const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);    // a worker's failure may be writing it to the log
    FNazwaStanowiska = std::move(nazwa);
}

int TSLVBazaDanych::PorownajNazwyStanowisk(const AnsiString& a, const AnsiString& b)
{
    AnsiString pierwsza = a, druga = b;
    FiltrujNazweStanowiska(pierwsza);
    FiltrujNazweStanowiska(druga);
    return AnsiCompareText(pierwsza, druga);
}

bool TSLVBazaDanych::CzyNazwaStanowiskaJest(const AnsiString& nazwa) const
{
    return PorownajNazwyStanowisk(FNazwaStanowiska, nazwa) == 0;
}

void TSLVBazaDanych::ZmienNazweStanowiska(const AnsiString& nazwa)
{
    AnsiString nowa = nazwa;
    FiltrujNazweStanowiska(nowa);
    TestPrzedZapisemLocalMachine(true);    // before settings in the database move to the new name
    if (!NazwaWRejestrze(dostepDoZapisu, [](TSLVKonfigReg&) {})) {
        TPrawoZapisu::ZglosBrak(false);
        Abort();
    }
    if (!TSLVKonfigReg::CzyDozwolonaZmianaNazwyStanowiska(this, FNazwaStanowiska, nowa))
        Abort();
    const auto ustaw = [this](AnsiString obowiazujaca) {
        const TCriticalSection::TGuard sekcja(FSekcjaKrytyczna);
        FNazwaStanowiska = std::move(obowiazujaca);
    };
    const AnsiString stara = FNazwaStanowiska;
    try {
        ustaw(nowa);    // first: the host asks for it to find the settings, and they have moved
        TRegistryTransaction zmiana;
        ZapiszPola(KluczMaszyny("Instalacja"), {{"Stanowisko", nowa}});
        NazwaWRejestrze(dostepDoZapisu, [&](TSLVKonfigReg& klucz) { klucz.WriteString("Stanowisko", nowa); });
        zmiana.Commit();
    } catch (...) {
        ustaw(stara);
        OdswiezNazweStanowiska();
        throw;
    }
    OdswiezNazweStanowiska();
}

void TSLVBazaDanych::TestPrzedZapisemLocalMachine(bool pokaz)
{
    if (TPrawoZapisu::Sprawdz())
        return;
    if (pokaz)
        TPrawoZapisu::ZglosBrak(false);
    Abort();
}
