#include <optional>

#include "USLVDB.h"
#include "rtl/Program.h"
#include "tollib/TxTools.h"

namespace {

// What stands in double quotes behind a switch.
std::optional<AnsiString> TekstPo(const AnsiString& przelacznik)
{
    const AnsiString linia = Program::CommandLine();
    const int miejsce = TxTools(linia).FindStr(przelacznik, true);
    if (miejsce < 0)
        return std::nullopt;
    const AnsiString reszta = Trim(linia.Substring(miejsce + przelacznik.Length()));
    const int koniec = reszta.Find("\"", 1);
    if (reszta[0] != '"' || koniec < 0)
        return std::nullopt;
    return reszta.Substring(1, koniec - 1);
}

// The value of the first field that begins with the key, such as "baza=".
bool ZnajdzWartosc(const TStringList& pola, const AnsiString& klucz, AnsiString& wartosc)
{
    for (const AnsiString& pole : pola)
        if (const AnsiString tekst = Trim(pole); TxTools(tekst).NCompare(klucz, klucz.Length(), true) == 0) {
            wartosc = Trim(tekst.Substring(klucz.Length()));
            return true;
        }
    return false;
}

}    // namespace

bool TSLVBazaDanych::DekodujParametryPolaczeniaCpar(AnsiString& polaczenie, AnsiString& uzytkownik, AnsiString& haslo)
{
    polaczenie = uzytkownik = "";
    haslo = AnsiString::OfChar(8);    // no password, unlike an empty one
    TStringList pola;
    TxTools(TekstPo("-cpar").value_or("")).ParseLineFields(pola, ';');
    if (!ZnajdzWartosc(pola, "baza=", polaczenie) || polaczenie.IsEmpty() || !ZnajdzWartosc(pola, "id=", uzytkownik) ||
        uzytkownik.IsEmpty())
        return false;
    ZnajdzWartosc(pola, "haslo=", haslo);
    return true;
}

bool TSLVBazaDanych::ListaZewnBazZCmdLine(TStringList* lista)
{
    if (!lista)
        return false;
    lista->Clear();
    const std::optional<AnsiString> nazwy = TekstPo("-zewnBazySLV");
    if (!nazwy)
        return false;
    TStringList podzielone;
    podzielone.SetDelimiter(';');
    podzielone.SetDelimitedText(*nazwy);
    lista->Assign(podzielone);
    return true;
}

bool TSLVBazaDanych::CzyUruchomionoDlaChmury()
{
    AnsiString polaczenie, uzytkownik, haslo;
    return DekodujParametryPolaczeniaCpar(polaczenie, uzytkownik, haslo) && Program::HasSwitch("cloud");
}
