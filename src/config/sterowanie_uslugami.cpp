#include "sterowanie_uslugami.h"

#include "USLVDB.h"
#include "rtl/Exceptions.h"
#include "rtl/Files.h"
#include "rtl/Program.h"
#include "rtl/System.h"
#include "tollib/TMLgTools.h"
#include "tollib/TxTools.h"

// ---- States: static members of the database object

// clang-format off
static constexpr struct {
    const char *klucz, *opis;
} stany[] = {
    {"TSLVBazaPobierzSreturn",       "Usługa nie istnieje jako usługa zainstalowana"},
    {"TSLVBazaPobierzSreturn_00001", "Usługa została zatrzymana"},
    {"TSLVBazaPobierzSreturn_00002", "Usługa jest w trakcie uruchamiania"},
    {"TSLVBazaPobierzSreturn_00003", "Usługa jest w trakcie zatrzymywania"},
    {"TSLVBazaPobierzSreturn_00004", "Usługa działa"},
    {"TSLVBazaPobierzSreturn_00005", "Usługa jest w trakcie wznawiania pracy"},
    {"TSLVBazaPobierzSreturn_00006", "Usługa jest w trakcie wstrzymywania pracy"},
    {"TSLVBazaPobierzSreturn_00007", "Usługa została wstrzymana"},
};
// clang-format on

int TSLVBazaDanych::PobierzStatusUslugi(const AnsiString& nazwa) { return Services::State(nazwa); }

AnsiString TSLVBazaDanych::PobierzStatusUslugiTxt(int stan)
{
    if (stan < 0 || stan >= static_cast<int>(std::size(stany)))
        return "";
    return TMLgTools::GetString("SlvDB_USLVDB", stany[stan].klucz, 0, stany[stan].opis);
}

bool TSLVBazaDanych::ZnajdzUslugePoNazwie(const AnsiString& tekst, bool calaNazwa)
{
    TStringList nazwy;
    Services::Names(nazwy);
    for (const AnsiString& nazwa : nazwy)
        if (calaNazwa ? AnsiCompareText(nazwa, tekst) == 0 : TxTools(nazwa).ContainsStr(tekst, true))
            return true;
    return false;
}

// ---- Orders

namespace {

const char uwaga[] = "Uwaga";

void Komunikat(const AnsiString& tekst, const AnsiString& tytul)
{
    TxTools::MsgBox(tekst, tytul, MB_OK | MB_ICONEXCLAMATION);
}

AnsiString Tekst(const char* klucz, const char* domyslny)
{
    return TMLgTools::GetString("SlvDB_FSlvDBUZ", klucz, 0, domyslny);
}

bool CzyNumerowana(const AnsiString& numer) { return !Trim(numer).IsEmpty() && !(Trim(numer) == "0"); }

// A running program holds its log.
bool CzyDziala(const TUslugaRodziny& usluga, const AnsiString& polaczenie)
{
    const AnsiString log = TSLVBazaDanych::WczytajSciezkeDoBinariow() + "Uz_log\\" + usluga.program;
    return Files::IsLocked(log + ".log") || Files::IsLocked(log + "_" + polaczenie + ".log");
}

// Why the service may not work beside the program that this workstation runs without one; empty when it may.
AnsiString PowodOdmowy(const TUslugaRodziny& usluga, const AnsiString& polaczenie)
{
    AnsiString naStanowisku;
    bool autostart = false;
    if (!OdczytajPraceBezUslugi(usluga, naStanowisku, autostart))
        return "";
    const bool taSama = AnsiCompareText(naStanowisku, polaczenie) == 0;
    if (!taSama && !usluga.jedenNaStanowisku)
        return "";
    const AnsiString program = AnsiString(usluga.program) + ".exe", nazwa = "\"" + polaczenie + "\"";
    if (autostart)
        return (taSama ? "Wskazana baza " + nazwa : AnsiString("Stanowisko")) + " ma już z skonfigurowaną aplikację " +
               program + ", z opcją autostartu.\r\nNie można wykonać instalacji usługi " + usluga.krotko +
               " dla wskazanej bazy.";
    if (CzyDziala(usluga, polaczenie))
        return (taSama ? "Na wskazanej bazie " + nazwa : AnsiString("Na stanowisku")) + " jest uruchomiona aplikacja " +
               program + ".";
    return "";
}

AnsiString BrakProgramu(const TUslugaRodziny& usluga)
{
    if (!usluga.typ)
        return Tekst("TFmSLVDBUruchomIstr", "Nie znaleziono pliku");
    return AnsiString("Nie znaleziono pliku Dorvane.exe odpowiedzialnego za sterowanie usługą \"") + usluga.tytul +
           "\".";
}

std::vector<AnsiString> Slowa(const TUslugaRodziny& usluga, const AnsiString& polecenie, const AnsiString& czyja)
{
    const AnsiString program = Program::Folder() + usluga.program + ".exe";
    if (usluga.typ)
        return {Program::Folder() + "Dorvane.exe",
                "-run",
                "-path",
                AnsiString(Files::Native(program)),
                "-order",
                polecenie,
                "-p",
                czyja,
                "-type",
                usluga.typ};
    std::vector<AnsiString> slowa = {program, "-" + polecenie};
    if (CzyNumerowana(czyja))
        slowa.insert(slowa.end(), {"-n", czyja});
    return slowa;
}

}    // namespace

AnsiString slvdb::NazwaUslugi(const TUslugaRodziny& usluga, const AnsiString& czyja)
{
    return usluga.nazwa + (usluga.typ || CzyNumerowana(czyja) ? czyja : AnsiString());
}

void slvdb::WykonajPolecenieUslugi(const TUslugaRodziny& usluga, const AnsiString& polecenie, const AnsiString& czyja)
{
    if (polecenie == "install" || polecenie == "start")
        if (const AnsiString powod = PowodOdmowy(usluga, czyja); !powod.IsEmpty())
            return Komunikat(powod, uwaga);
    const std::vector<AnsiString> slowa = Slowa(usluga, polecenie, czyja);
    const AnsiString blad = Tekst("eClTxToolsMsgBoxstrc_str", "Błąd");
    if (!Files::Exists(slowa.front()))
        return Komunikat(BrakProgramu(usluga), blad);
    try {
        Process::Start(slowa);
    } catch (const EMWin32LastError& powod) {
        Komunikat("Nie można uruchomić programu " + slowa.front() + "\r\n" + powod.GetMessage(), blad);
    }
}
