#include "USLVDB.h"
#include "USLVDBEr.h"
#include "klucz_ustawien.h"
#include "logowanie.h"
#include "rtl/Files.h"
#include "rtl/Program.h"
#include "rtl/Seams.h"
#include "tollib/TxTools.h"

namespace {

AnsiString ZUkosnikiem(const AnsiString& katalog)
{
    return katalog.IsEmpty() || katalog[katalog.Length() - 1] == '\\' ? katalog : katalog + "\\";
}

bool CzyKatalogProgramow(const AnsiString& katalog)
{
    for (const char* jezyk : {"pl", "en"})
        if (Files::Exists(katalog + "Dokumenty\\" + jezyk + "\\DokDruki.def") &&
            Files::Exists(katalog + "Raporty\\" + jezyk + "\\rapdruki.def"))
            return true;
    return false;
}

// One value of a login handed over on the command line, such as -b"Sklep 12".
AnsiString Parametr(const char* nazwa, const AnsiString& wartosc)
{
    if (TxTools(wartosc).ContainsAnyChar("\"\r\n"))    // would end there, and the rest count as further parameters
        throw ESLVDBError(bladUruchomieniaAplikacji, "", nullptr);
    return AnsiString(nazwa) + "\"" + wartosc + "\"";
}

bool OdczytajParametr(const AnsiString& linia, const char* nazwa, AnsiString& wartosc)
{
    const TxTools tekst(linia);
    bool wCudzyslowie = false;
    for (int i = 0; i < linia.Length(); ++i) {
        if (linia[i] == '"')
            wCudzyslowie = !wCudzyslowie;
        if (!wCudzyslowie && tekst.NCompareFrom(i, nazwa, 2, true) == 0) {
            wartosc = TSLVBazaDanych::GetPathFromCmdLine(linia, i + 2);
            return !Trim(wartosc).IsEmpty();
        }
    }
    return false;
}

}    // namespace

AnsiString TSLVBazaDanych::WczytajSciezkeDoBinariow()
{
    const AnsiString wlasny = Program::Folder();
    if (CzyKatalogProgramow(wlasny))
        return wlasny;
    return ZUkosnikiem(OdczytajTekst(KluczMaszyny("Instalacja"), "Binaria").value_or(wlasny));
}

AnsiString TSLVBazaDanych::OkreslSciezkeDoSterownikow()
{
    const AnsiString wlasny = Program::Folder() + "Lib\\";
    TStringList biblioteki;
    Files::Find(wlasny + "*.dll", biblioteki);
    return biblioteki.GetCount() > 0 ? wlasny : WczytajSciezkeDoBinariow() + "Lib\\";
}

void TSLVBazaDanych::UruchomZewnProgramPrzekazujacHaslo(const AnsiString& program)
{
    if (!GetPolaczenieAktywne())
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
    const AnsiString nazwa = Trim(program);
    AnsiString sciezka = OkreslSciezkeDoSterownikow() + nazwa;
    if (!Files::Exists(sciezka))
        sciezka = WczytajSciezkeDoBinariow() + nazwa;
    if (!Files::Exists(sciezka))
        throw ESLVDBError(bladBrakProgramu, nazwa, nullptr);

    const TZapisanyUzytkownik uzytkownik = ZapisanyUzytkownik(*this);
    const std::vector<AnsiString> slowa = {sciezka, Parametr("-b", FNazwaPolaczenia),
                                           Parametr("-u", uzytkownik.Identyfikator), Parametr("-h", uzytkownik.Haslo)};
    try {
        Process::Start(slowa);
    } catch (const EMWin32LastError& blad) {
        throw ESLVDBError(bladUruchomieniaAplikacji, "", &blad);
    }
}

bool TSLVBazaDanych::DekodujParametryWywolaniaZewnProgramu(AnsiString& polaczenie, AnsiString& uzytkownik,
                                                           AnsiString& haslo)
{
    const AnsiString linia = Program::CommandLine();
    AnsiString zakodowane;
    if (!OdczytajParametr(linia, "-b", polaczenie) || !OdczytajParametr(linia, "-u", uzytkownik) ||
        !OdczytajParametr(linia, "-h", zakodowane))
        return false;
    haslo = DekodujHasloUzytkownika(uzytkownik, zakodowane);
    return true;
}

// A text in double quotes, or a word that ends at a blank or "-". Empty when the closing quote is missing.
AnsiString TSLVBazaDanych::GetPathFromCmdLine(const AnsiString& tekst, int od)
{
    AnsiString wynik;
    bool wCudzyslowie = false;
    for (int i = od; i < tekst.Length(); ++i) {
        const unsigned char znak = tekst[i] == '\t' ? ' ' : tekst[i];
        if (znak == '\r' || znak == '\n' || (znak == '-' && !wCudzyslowie))
            break;
        if (znak == '"') {
            if (wCudzyslowie || !wynik.IsEmpty())
                return wynik;
            wCudzyslowie = true;
        } else if (znak != ' ' || wCudzyslowie) {
            wynik += AnsiString::OfChar(znak);
        } else if (!wynik.IsEmpty()) {
            return wynik;
        }
    }
    return wCudzyslowie ? "" : wynik;
}

void TSLVBazaDanych::PrzekierujMojFocusNaProces(uint32_t proces)
{
    if (Seams::BringToFront)
        Seams::BringToFront(proces);
}

bool TSLVBazaDanych::SprawdzCzySaAutoNaprawyZCmdLine()
{
    const TxTools linia(Program::CommandLine());
    for (const char* naprawa : {"NaprStan", "NaprBlok", "NaprUtarg", "ZamkOkr", "NaprPrzec"})
        if (linia.ContainsStr(AnsiString("-autorun ") + naprawa, true))
            return true;
    return false;
}
