#include "polecenie_sql.h"

#include <charconv>

// "zapis" gives the text of the value with that number.
template <class TZapis>
static AnsiString Zloz(const AnsiString& szablon, size_t ile, const TZapis& zapis)
{
    const std::string& tekst = szablon.Bytes();
    std::string wynik;
    for (const char *z = tekst.data(), *koniec = z + tekst.size(); z != koniec; ++z) {
        size_t numer = ile;
        const char* za = *z == '{' ? std::from_chars(z + 1, koniec, numer).ptr : koniec;
        if (za != koniec && *za == '}' && numer < ile) {
            wynik += zapis(numer).Bytes();
            z = za;
        } else {
            wynik += *z;
        }
    }
    return AnsiString::FromBytes(std::move(wynik));
}

AnsiString TWartoscSQL::Zapis(const TMCustomDBLink& link) const
{
    if (const auto* tekst = std::get_if<AnsiString>(&FWartosc))
        return link.Literal(*tekst, FLimit);
    if (const auto* liczba = std::get_if<long long>(&FWartosc))
        return AnsiString::FromBytes(std::to_string(*liczba));
    if (const auto* kod = std::get_if<KodSQL>(&FWartosc))
        return kod->Tekst;
    return "null";
}

AnsiString slvdb::ZlozSQL(const TMCustomDBLink& link, const AnsiString& szablon, TWartosciSQL wartosci)
{
    return Zloz(szablon, wartosci.size(), [&](size_t i) { return wartosci.begin()[i].Zapis(link); });
}

AnsiString slvdb::WstawDoSQL(const AnsiString& szablon, std::initializer_list<AnsiString> kawalki)
{
    return Zloz(szablon, kawalki.size(), [&](size_t i) { return kawalki.begin()[i]; });
}

void slvdb::WykonajSQL(TMCustomDBLink& link, const AnsiString& szablon, TWartosciSQL wartosci)
{
    link.ExecSQL(ZlozSQL(link, szablon, wartosci));
}

void slvdb::WykonajSQL(TSLVBazaDanych& baza, const AnsiString& szablon, TWartosciSQL wartosci)
{
    WykonajSQL(*baza.FLinkGlowny, szablon, wartosci);
}
