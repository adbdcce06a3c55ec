#include "filtr_liczb.h"

#include <algorithm>
#include <cmath>

#include "tollib/TKMQuery.h"

namespace {

constexpr const char* znaki[] = {"", ">", ">=", "<", "<=", "=", "<>"};

bool CzyZnany(TSLVWarunekPorownaniaLiczb warunek) { return warunek >= warunekBrak && warunek <= warunekRozne; }

bool Porownaj(extended wartosc, TSLVWarunekPorownaniaLiczb warunek, extended stala)
{
    extended roznica = wartosc - stala;
    if (std::fabs(roznica) < 1e-6)
        roznica = TxfTools(roznica).Round(6);
    switch (warunek) {
    case warunekWieksze:
        return roznica > 0;
    case warunekWiekszeRowne:
        return roznica >= 0;
    case warunekMniejsze:
        return roznica < 0;
    case warunekMniejszeRowne:
        return roznica <= 0;
    case warunekRozne:
        return roznica != 0;
    default:
        return roznica == 0;
    }
}

}    // namespace

bool TSLVFiltrowanieLiczb::CzyWartoscLiczbowaPasujeDoZakresu(extended wartosc, int precyzja, int stawka, bool brutto,
                                                             extended mnoznik) const
{
    if (!CzyJestWarunek())
        return true;
    if (mnoznik != 1 && TxfTools(mnoznik - 1).Round(4) != 0)
        wartosc *= mnoznik;
    if (brutto && stawka >= 1 && stawka <= 10000)
        wartosc = N2B(stawka, wartosc);
    wartosc = TxfTools(wartosc).Round(std::clamp(precyzja, 0, 4));
    if (!Warunek1 || !Warunek2)
        return Warunek1 ? Porownaj(wartosc, Warunek1, Wartosc1) : Porownaj(wartosc, Warunek2, Wartosc2);
    const bool pierwszy = Porownaj(wartosc, Warunek1, Wartosc1);
    return pierwszy == Lub ? pierwszy : Porownaj(wartosc, Warunek2, Wartosc2);
}

bool TSLVFiltrowanieLiczb::CzyWartoscPolaPasujeDoZakresu(const TMField* pole, int precyzja, const TMField* poleStawki,
                                                         bool brutto, extended mnoznik) const
{
    brutto = brutto && poleStawki;
    return CzyWartoscLiczbowaPasujeDoZakresu(pole->GetAsExtended(), precyzja, brutto ? poleStawki->GetAsInteger() : 0,
                                             brutto, mnoznik);
}

AnsiString TSLVFiltrowanieLiczb::WarunekSQLDlaJednegoPola(const AnsiString& wyrazenie,
                                                          const AnsiString& przyrostek) const
{
    if (!CzyJestWarunek())
        return "";
    const auto porownanie = [&](TSLVWarunekPorownaniaLiczb warunek, extended stala) {
        return warunek ? wyrazenie + " " + znaki[CzyZnany(warunek) ? warunek : warunekRowne] + " " +
                             TxfTools(stala).ToDBField(1, 10) + przyrostek
                       : "";
    };
    return "(" + porownanie(Warunek1, Wartosc1) + (Warunek1 && Warunek2 ? Lub ? " or " : " and " : "") +
           porownanie(Warunek2, Wartosc2) + ")";
}

bool TSLVFiltrowanieLiczb::CzyDodacWarunekSQLDlaWybranychPol(AnsiString& warunek, const TSLVPolaFiltrowane* pola,
                                                             const TSLVPoprawWarunekPola& popraw, int param1,
                                                             int param2) const
{
    warunek = "";
    const int ile = pola->GetIleWybranych();
    if (!CzyJestWarunek() || ile < 1)
        return false;
    for (int j = 0; j < ile; j++) {
        AnsiString wyrazenie = pola->GetWybraneWSQL(j), przyrostek, wzorzec;
        bool zaprzeczenie = false;
        if (popraw)
            popraw(wyrazenie, przyrostek, wzorzec, zaprzeczenie, pola->GetKolejneWybrane(j), param1, param2);
        warunek += AnsiString(j ? " or\r\n" : "") + "      " +
                   (ile == 1 ? ""
                    : j      ? " "
                             : "(") +
                   WarunekSQLDlaJednegoPola(wyrazenie, przyrostek);
    }
    warunek += ile > 1 ? ")" : "";
    return true;
}

AnsiString TSLVFiltrowanieLiczb::SkrotUstawien() const
{
    const auto liczba = [](extended wartosc) { return TxfTools(wartosc).ToString(0, 4); };
    if ((Warunek1 == warunekWieksze || Warunek1 == warunekWiekszeRowne) &&
        (Warunek2 == warunekMniejsze || Warunek2 == warunekMniejszeRowne))
        return liczba(Wartosc1) + ".." + liczba(Wartosc2);
    return OpisJednegoWarunku(Warunek1, Wartosc1) + (Warunek1 && Warunek2 ? Lub ? " | " : " & " : "") +
           OpisJednegoWarunku(Warunek2, Wartosc2);
}

AnsiString TSLVFiltrowanieLiczb::OpisJednegoWarunku(TSLVWarunekPorownaniaLiczb warunek, extended wartosc)
{
    if (!warunek || !CzyZnany(warunek))
        return "";
    return AnsiString(znaki[warunek]) + " " + TxfTools(wartosc).ToString(0, 4);
}
