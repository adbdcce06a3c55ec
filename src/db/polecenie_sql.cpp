#include "polecenie_sql.h"

#include <charconv>

#include "USLVDBEr.h"
#include "przepisywanie.h"

// "dopisz" appends the value with that number; false: there is none, and the number stays.
template <class TDopisz>
static AnsiString Zloz(const AnsiString& szablon, const TDopisz& dopisz)
{
    const std::string& tekst = szablon.Bytes();
    std::string wynik;
    for (const char *z = tekst.data(), *koniec = z + tekst.size(); z != koniec; ++z) {
        size_t numer = 0;
        const auto [za, blad] = std::from_chars(*z == '{' ? z + 1 : koniec, koniec, numer);
        if (blad == std::errc() && za != koniec && *za == '}' && dopisz(numer, wynik))
            z = za;
        else
            wynik += *z;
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
    return Zloz(szablon, [&](size_t i, std::string& wynik) {
        if (i >= wartosci.size()) {
            const Exception polecenie(BezHasel(szablon, {}));
            throw ESLVDBError(bladBrakParametru, "{" + ToText(static_cast<long long>(i)) + "}", &polecenie);
        }
        wynik += wartosci.begin()[i].Zapis(link).Bytes();
        return true;
    });
}

AnsiString slvdb::WstawDoSQL(const AnsiString& szablon, std::initializer_list<AnsiString> kawalki)
{
    return Zloz(szablon, [&](size_t i, std::string& wynik) {
        if (i < kawalki.size())
            wynik += kawalki.begin()[i].Bytes();
        return i < kawalki.size();
    });
}

void slvdb::WykonajSQL(TMCustomDBLink& link, const AnsiString& szablon, TWartosciSQL wartosci)
{
    link.ExecSQL(ZlozSQL(link, szablon, wartosci));
}

void slvdb::WykonajSQL(TSLVBazaDanych& baza, const AnsiString& szablon, TWartosciSQL wartosci)
{
    WykonajSQL(*baza.FLinkGlowny, szablon, wartosci);
}
