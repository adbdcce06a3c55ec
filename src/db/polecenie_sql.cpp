#include "polecenie_sql.h"

#include <charconv>

inline namespace polecenia {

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

AnsiString ZlozSQL(const TMCustomDBLink& link, const AnsiString& szablon, TWartosciSQL wartosci)
{
    const std::string& tekst = szablon.Bytes();
    std::string wynik;
    for (const char *z = tekst.data(), *koniec = z + tekst.size(); z != koniec; ++z) {
        size_t numer = wartosci.size();
        const char* za = *z == '{' ? std::from_chars(z + 1, koniec, numer).ptr : koniec;
        if (za != koniec && *za == '}' && numer < wartosci.size()) {
            wynik += wartosci.begin()[numer].Zapis(link).Bytes();
            z = za;
        } else {
            wynik += *z;
        }
    }
    return AnsiString::FromBytes(std::move(wynik));
}

void WykonajSQL(TMCustomDBLink& link, const AnsiString& szablon, TWartosciSQL wartosci)
{
    link.ExecSQL(ZlozSQL(link, szablon, wartosci));
}

void WykonajSQL(TSLVBazaDanych& baza, const AnsiString& szablon, TWartosciSQL wartosci)
{
    WykonajSQL(*baza.FLinkGlowny, szablon, wartosci);
}

}    // namespace polecenia
