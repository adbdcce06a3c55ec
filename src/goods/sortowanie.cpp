#include "USlvTBuf.h"
#include "klucze_towarow.h"
#include "kolejnosc_tekstow.h"
#include "tollib/TxfTools.h"

int TSLVBuforTowarow::PrecyzjaDlaSortowania(TSLVSposobSortowaniaTowarow sposob, bool zId)
{
    return zId && PoleSlownika(sposob) != polaTowaruRazem ? -1 : PrecyzjaSortowania(sposob);
}

void TSLVBuforTowarow::UstawBiezaceWartosciDlaSortowania(double& liczba, AnsiString& tekst, int& id, AnsiString& nazwa,
                                                         int wartosc, TSLVSposobSortowaniaTowarow sposob, bool zId)
{
    liczba = 0;
    tekst = nazwa = "";
    id = wartosc;
    if (FUQTowary->GetPosition() < 0)
        return;
    const TTowary& towary = Towary();
    const size_t wiersz = BiezacyWiersz();
    const TKluczTowaru klucz = KluczTowaru(towary, wiersz, sposob);
    const TPoleTowaru slownik = PoleSlownika(sposob);
    liczba = klucz.Liczba;
    if (zId && slownik != polaTowaruRazem)
        liczba = towary[slownik].IsNull(wiersz) ? -1 : static_cast<double>(towary[slownik].GetInteger(wiersz));
    tekst = AnsiString::FromBytes(std::string(klucz.Tekst));
    nazwa = towary[poleNazwa].AsString(wiersz);
}

int TSLVBuforTowarow::WartoscZnakuDoPorownania(unsigned char znak) { return wagiZnakow[znak]; }

int TSLVBuforTowarow::PorownajTeksty(const AnsiString& a, const AnsiString& b)
{
    const int roznica = PorownajTekstyTowarow(a.Bytes(), b.Bytes());
    return (roznica > 0) - (roznica < 0);
}

AnsiString TSLVBuforTowarow::ZakodujTekstNajnizszychCenSp(double cena1, double cena2, double cena3, double cena4)
{
    if (cena1 == 0 && cena2 == 0 && cena3 == 0 && cena4 == 0)
        return "";
    const auto cena = [](double wartosc) { return TxfTools(wartosc).ToDBField(0, 4); };
    return cena(cena1) + ";" + cena(cena2) + ";" + cena(cena3) + ";" + cena(cena4);
}

bool TSLVBuforTowarow::DekodujTekstNajnizszychCenSp(const AnsiString& tekst, double& cena1, double& cena2,
                                                    double& cena3, double& cena4)
{
    const std::array<double, 4> ceny = NajnizszeCenySprzedazy(tekst.Bytes());
    cena1 = ceny[0];
    cena2 = ceny[1];
    cena3 = ceny[2];
    cena4 = ceny[3];
    return ceny != std::array<double, 4>{};
}
