#include "USLVDB.h"
#include "klucz_ustawien.h"
#include "prawo_zapisu.h"
#include "rtl/Exceptions.h"
#include "tollib/TxTools.h"

AnsiString TSLVBazaDanych::OdczytajNazweStanowiska()
{
    AnsiString nazwa = "0";
    try {
        std::optional<AnsiString> zapisana = OdczytajTekst(KluczMaszyny("Instalacja"), "Stanowisko");
        if (!zapisana)
            zapisana = OdczytajTekst(KluczMaszyny("Kasy"), "NumerStanowiska");
        nazwa = zapisana.value_or(nazwa);
    } catch (const Exception&) {    // disconnecting asks too, and must not fail
    }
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
    if (!TSLVKonfigReg::CzyDozwolonaZmianaNazwyStanowiska(this, FNazwaStanowiska, nowa))
        Abort();
    ZapiszPola(KluczMaszyny("Instalacja"), {{"Stanowisko", nowa}});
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
