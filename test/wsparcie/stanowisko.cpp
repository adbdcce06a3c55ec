/*
 * Gives a test fixture its own answers to the administrator check, the pause and message boxes,
 * and shows registry keys as text. The replacements read Administrator and Odpowiedz at each call,
 * so a test may change them at any moment. Box titles gather in FKomunikaty until Komunikaty takes
 * them. Klucz and both Wpisz go through Sciezka, so a key is read under the name it was written
 * with.
 */
#include "wsparcie/stanowisko.h"

#include "rtl/Program.h"
#include "tollib/TxTools.h"

namespace {

AnsiString Sciezka(const AnsiString& podklucz)
{
    return podklucz[0] == '\\' ? podklucz : AnsiString("SOFTWARE\\TOLVAR\\SLVWin\\") + podklucz;
}

AnsiString Wartosc(const TRegistry& klucz, const AnsiString& nazwa)
{
    switch (klucz.GetDataType(nazwa)) {
    case rdString:
        return "\"" + klucz.ReadString(nazwa) + "\"";
    case rdInteger:
        return ToText(klucz.ReadInteger(nazwa));
    default:
        return "?";
    }
}

}    // namespace

// Ustawienia is built first and already installs an administrator check that says yes;
// FAdministrator then replaces it with one that follows the field.
TStanowisko::TStanowisko()
    : FAdministrator(Seams::IsAdministrator, [this] { return Administrator; }), FPauza(Seams::Pause, [](int) {}),
      FOkna(TxTools::OnMsgBox, [this](int& wynik, const AnsiString&, const AnsiString& tytul, int) {
          FKomunikaty += (FKomunikaty.IsEmpty() ? "" : "; ") + tytul;
          wynik = Odpowiedz;
      })
{
    Program::SetWords({"/opt/slv/proba"});
}

TStanowisko::~TStanowisko() = default;

AnsiString TStanowisko::Klucz(TRegistryRoot korzen, const AnsiString& podklucz)
{
    TRegistry klucz;
    klucz.RootKey = korzen;
    // A key that exists but holds no values gives an empty text, not "brak".
    if (!klucz.OpenKeyReadOnly(Sciezka(podklucz)))
        return "brak";
    TStringList nazwy;
    klucz.GetValueNames(nazwy);
    AnsiString stan;
    for (const AnsiString& nazwa : nazwy)
        stan += (stan.IsEmpty() ? "" : " ") + nazwa + "=" + Wartosc(klucz, nazwa);
    return stan;
}

void TStanowisko::Wpisz(TRegistryRoot korzen, const AnsiString& podklucz,
                        const std::vector<std::pair<AnsiString, AnsiString>>& teksty)
{
    TRegistry klucz;
    klucz.RootKey = korzen;
    klucz.OpenKey(Sciezka(podklucz), true);
    for (const auto& [nazwa, tekst] : teksty)
        klucz.WriteString(nazwa, tekst);
}

void TStanowisko::Wpisz(TRegistryRoot korzen, const AnsiString& podklucz, const AnsiString& nazwa, int liczba)
{
    TRegistry klucz;
    klucz.RootKey = korzen;
    klucz.OpenKey(Sciezka(podklucz), true);
    klucz.WriteInteger(nazwa, liczba);
}

AnsiString TStanowisko::Komunikaty() { return std::exchange(FKomunikaty, AnsiString()); }
