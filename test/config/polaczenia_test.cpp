/*
 * Checks the connections kept under the Bazy key: saving, reading, listing and removing them, the
 * choice made on the command line, the last connection and user, and the test for a runtime
 * engine. The fixture turns lists and parameter sets into one line of text, so a test compares the
 * whole state at once. Connection names are trimmed and matched without regard to case, and
 * refused writes must leave the old connection whole.
 */
#include "USLVDB.h"
#include "rtl/Exceptions.h"
#include "rtl/Program.h"
#include "tollib/TMConfig.h"
#include "wsparcie/stanowisko.h"

class Polaczenia : public TStanowisko {
protected:
    static AnsiString Lista(bool zewnetrzne, bool bezLiniiPolecen = false)
    {
        TStringList lista;
        // An entry from before the call; it is absent from the expected lists, so loading has to
        // clear the list first.
        lista.Add("poprzednie");
        TSLVBazaDanych::WczytajPolaczenia(&lista, zewnetrzne, bezLiniiPolecen);
        return lista.GetDelimitedText();
    }
    static void Zapisz(const AnsiString& nazwa, const std::vector<std::pair<AnsiString, AnsiString>>& parametry)
    {
        TMConfig zbior;
        for (const auto& [parametr, wartosc] : parametry) {
            TMCfgParam* nowy = zbior.Params.Add();
            nowy->SetName(parametr);
            nowy->SetValue(wartosc);
        }
        TSLVBazaDanych::ZapiszParametryPolaczenia(&zbior, nazwa);
    }
    // Takes the set by reference, since parameters from an earlier reading stay in it and the
    // tests look at what becomes of them. Each one is printed as name=value/ReadState, where 0
    // means found and -1 means missing in the registry.
    static AnsiString Odczytaj(TMConfig& zbior, const AnsiString& nazwa)
    {
        TSLVBazaDanych::WczytajParametryPolaczenia(&zbior, nazwa);
        AnsiString stan;
        for (int i = 0; i < zbior.Params.GetCount(); i++) {
            const TMCfgParam& parametr = *zbior.Params.GetParams(i);
            stan += parametr.GetName() + "=" + parametr.GetValue() + "/" + ToText(parametr.ReadState) + " ";
        }
        return stan;
    }
};

TEST_F(Polaczenia, ZapisZastepujeCalePolaczenie)
{
    Wpisz(HKEY_LOCAL_MACHINE, "Bazy\\Sklep", {{"Log", "C:\\stary.log"}, {"Uzytkownik", "ewa"}, {"OdbcDsn", "stary"}});
    Wpisz(HKEY_LOCAL_MACHINE, "Bazy\\Sklep\\Podklucz", {{"A", "1"}});
    Wpisz(HKEY_LOCAL_MACHINE, "Bazy\\Kiosk", {{"OdbcDsn", "kiosk"}});
    // The stored connection is replaced, not merged: Log is gone because the new set lacks it. The
    // user is not taken from the set either, so both the old ewa and the new jan are absent
    // afterwards.
    Zapisz(" Sklep ", {{"odbcdsn", " żabka "}, {"CTO", ""}, {"UZYTKOWNIK", "jan"}});
    EXPECT_EQ("CTO=\"\" OdbcDsn=\"żabka\"", Maszyna("Bazy\\Sklep"));
    EXPECT_EQ("A=\"1\"", Maszyna("Bazy\\Sklep\\Podklucz"));    // a connection of its own
    EXPECT_EQ("OdbcDsn=\"kiosk\"", Maszyna("Bazy\\Kiosk"));

    Wpisz(HKEY_LOCAL_MACHINE, "Bazy\\Sklep", "QTO", 30);    // a number is no parameter
    TMConfig zbior;
    zbior.Params.Add()->SetName("Log");
    zbior.Params.GetParams(0)->SetValue("po innym połączeniu");
    // Log was in the set but not in the registry, so its value is emptied and marked -1 instead of
    // being left over from another connection. The parameters that were found are added behind it.
    EXPECT_EQ("Log=/-1 CTO=/0 OdbcDsn=żabka/0 ", Odczytaj(zbior, "Sklep"));
    EXPECT_EQ("Log=/-1 CTO=/-1 OdbcDsn=/-1 ", Odczytaj(zbior, "Nieznane"));
}

TEST_F(Polaczenia, NazwaBezTresciNiczegoNieUsuwa)
{
    Wpisz(HKEY_LOCAL_MACHINE, "Bazy\\Sklep", {{"OdbcDsn", "sklep"}});
    // Nothing remains of these names once spaces and backslashes are stripped. Without a check the
    // path would end at Bazy itself, and removing it would take the other connections along.
    for (const char* nazwa : {"", "  ", "\\", " \\\\ "}) {
        TSLVBazaDanych::UsunPolaczenie(nazwa);
        Zapisz(nazwa, {{"OdbcDsn", "x"}});
        EXPECT_EQ("Sklep", Lista(false)) << nazwa;
        EXPECT_EQ("", Maszyna("Bazy")) << nazwa;
    }
    TSLVBazaDanych::UsunPolaczenie("SKLEP ");
    EXPECT_EQ("", Lista(false));
}

TEST_F(Polaczenia, BezPrawZapisuPolaczenieZostaje)
{
    Wpisz(HKEY_LOCAL_MACHINE, "Bazy\\Sklep", {{"OdbcDsn", "sklep"}});
    const TSubstitute tylkoOdczyt(Seams::MachineReadOnly, true);
    EXPECT_THROW(Zapisz("Sklep", {{"OdbcDsn", "x"}}), EAbort);
    EXPECT_THROW(TSLVBazaDanych::UsunPolaczenie("Sklep"), EAbort);
    // One message for each of the two refused calls.
    EXPECT_EQ("Brak uprawnień w systemie do zapisu konfiguracji; Brak uprawnień w systemie do zapisu konfiguracji",
              Komunikaty());
    EXPECT_EQ("OdbcDsn=\"sklep\"", Maszyna("Bazy\\Sklep"));
}

// Another reason than a missing right is told as it is.
TEST_F(Polaczenia, PlikKtoregoNieMoznaUzycJestWBledzie)
{
    // A file inside registry.txt turns that name into a folder, so the settings file can be
    // neither read nor written.
    Ustawienia.Folder.Zapisz("komputer/registry.txt/plik", "");
    TMConfig zbior;
    for (const std::function<void()>& praca :
         {std::function<void()>([&] { TSLVBazaDanych::WczytajParametryPolaczenia(&zbior, "Sklep"); }),
          std::function<void()>([&] { TSLVBazaDanych::ZapiszParametryPolaczenia(&zbior, "Sklep"); })})
        try {
            praca();
            // Reached when no exception came, which would hide the fault from the user.
            ADD_FAILURE();
        } catch (const ERegistry& blad) {
            EXPECT_GE(blad.GetMessage().Find("komputer/registry.txt: "), 0);
        }
    EXPECT_EQ("", Komunikaty());
}

TEST_F(Polaczenia, ListaWChmurzePokazujePolaczeniaZLiniiPolecen)
{
    for (const char* nazwa : {"Sklep", "Kiosk", "Centrala"})
        Wpisz(HKEY_LOCAL_MACHINE, AnsiString("Bazy\\") + nazwa, {{"OdbcDsn", "x"}});
    const AnsiString wszystkie = "Centrala,Kiosk,Sklep";

    // Without the cloud switch the -cpar connection doesn't narrow the list.
    Program::SetWords({"slv", "-cpar", "baza=sklep;id=anna"});
    EXPECT_EQ(wszystkie, Lista(false));
    // The switch works with a slash or a hyphen and in any case. The list then holds the
    // connection named in -cpar, spelled as in the registry: sklep gives Sklep.
    Program::SetWords({"slv", "/Cloud", "-cpar", "baza=sklep;id=anna"});
    EXPECT_EQ("Sklep", Lista(false));
    // External connections come from -zewnBazySLV, which is not given here, so their list is
    // empty.
    EXPECT_EQ("", Lista(true));
    // The second flag sets the command line aside and shows the full list even in the cloud.
    EXPECT_EQ(wszystkie, Lista(false, true));
    Program::SetWords({"slv", "-cloud", "-cpar", "baza=sklep;id=anna", "-zewnBazySLV", "kiosk;CENTRALA"});
    EXPECT_EQ("Centrala,Kiosk", Lista(true));
}

TEST_F(Polaczenia, ParametryCpar)
{
    // Returned when haslo is not given at all. An explicit "haslo=" gives an empty password
    // instead, so a caller can tell the two apart.
    const AnsiString bezHasla = AnsiString::OfChar(8);
    // clang-format off
    const struct { const char* tekst; bool wynik; AnsiString dane; } linie[] = {
        {"baza=Sklep; id=anna",                  true,  "Sklep|anna|" + bezHasla},
        {"haslo= ta jne ;ID=anna;\tbaza=A=B",    true,  "A=B|anna|ta jne"},
        {"baza=Sklep;id=anna;haslo=",            true,  "Sklep|anna|"},
        {"kbaza=X;baza=Sklep;id=anna",           true,  "Sklep|anna|" + bezHasla},
        {"baza= ;id=anna",                       false, "||" + bezHasla},
        {"baza=Sklep",                           false, "Sklep||" + bezHasla},
    };
    // clang-format on
    for (const auto& linia : linie) {
        // Parts may come in any order and case. A value starts after the first equals sign, so
        // "baza=A=B" gives A=B, and kbaza is not mistaken for baza. The password loses its outer
        // spaces but keeps the inner one. A blank connection or user makes the result false, yet
        // the outputs are filled with what was found.
        Program::SetWords({"slv", "-cpar", linia.tekst});
        AnsiString polaczenie = "?", uzytkownik = "?", haslo = "?";
        EXPECT_EQ(linia.wynik, TSLVBazaDanych::DekodujParametryPolaczeniaCpar(polaczenie, uzytkownik, haslo))
            << linia.tekst;
        EXPECT_EQ(linia.dane, polaczenie + "|" + uzytkownik + "|" + haslo) << linia.tekst;
    }
    AnsiString a, b, c;
    Program::SetWords({"slv"});
    EXPECT_FALSE(TSLVBazaDanych::DekodujParametryPolaczeniaCpar(a, b, c));

    TStringList lista;
    // Both semicolons and spaces separate names, and the empty one between two semicolons is kept
    // as an empty line.
    Program::SetWords({"slv", "-zewnBazySLV", "a;b c;;d"});
    EXPECT_TRUE(TSLVBazaDanych::ListaZewnBazZCmdLine(&lista));
    EXPECT_EQ("a\r\nb\r\nc\r\n\r\nd\r\n", lista.GetText());
}

TEST_F(Polaczenia, OstatniePolaczenieIUzytkownik)
{
    EXPECT_EQ("", TSLVBazaDanych::WczytajDomyslnePolaczenie());
    Wpisz(HKEY_LOCAL_MACHINE, "Bazy", {{"Baza", " Sklep "}});
    // A number where text is expected is ignored, so the machine-wide name is used until the user
    // has one.
    Wpisz(HKEY_CURRENT_USER, "OstatniePolaczenie", "Baza", 7);
    EXPECT_EQ("Sklep", TSLVBazaDanych::WczytajDomyslnePolaczenie());
    TSLVBazaDanych::ZapiszDomyslnePolaczenie("Kiosk");
    EXPECT_EQ("Kiosk", TSLVBazaDanych::WczytajDomyslnePolaczenie());

    // The user stored with the connection is a fallback; once this Windows user has saved a name
    // for it, that name wins. A blank connection saves nothing.
    Wpisz(HKEY_LOCAL_MACHINE, "Bazy\\Sklep", {{"Uzytkownik", "ewa"}});
    EXPECT_EQ("ewa", TSLVBazaDanych::OdczytajDomyslnegoUzytkownikaPolaczenia("Sklep"));
    TSLVBazaDanych::ZapiszDomyslnegoUzytkownikaPolaczenia(" Sklep", " anna ");
    TSLVBazaDanych::ZapiszDomyslnegoUzytkownikaPolaczenia(" ", "nikt");
    EXPECT_EQ("anna", TSLVBazaDanych::OdczytajDomyslnegoUzytkownikaPolaczenia("Sklep"));
    EXPECT_EQ("Sklep=\"anna\"", Uzytkownik("OstatniUzytkownik"));
}

TEST_F(Polaczenia, SilnikRuntimeWgPoleceniaStartu)
{
    // The leading backslash takes the path from the root of the hive instead of the program's own
    // key. The source sklep starts RTENG50.exe, which is what marks a runtime engine.
    Wpisz(HKEY_LOCAL_MACHINE, "\\Software\\ODBC\\ODBC.INI\\sklep", {{"Start", "C:\\Sybase\\RTENG50.exe -c8M"}});
    const struct {
        const char *rodzaj, *dsn;
        bool runtime;
    } polaczenia[] = {
        {"SYBASESQLANY", "sklep", true},
        {"SYBASEASEANY", "sklep", true},
        {"SYBASEASEANY", "brak", false},
        {"MSSQLSERVER", "sklep", false},
    };
    for (const auto& p : polaczenia) {
        Zapisz("Sklep", {{"RodzajBazyDanych", p.rodzaj}, {"OdbcDsn", p.dsn}});
        EXPECT_EQ(p.runtime, TSLVBazaDanych::CzyPolaczenieRuntime("Sklep")) << p.rodzaj << " " << p.dsn;
    }
    Zapisz("Sklep", {{"RodzajBazyDanych", "SYBASESQLANY"}, {"OdbcDsn", "sklep"}});
    // The user's data source goes before the machine's one of the same name, and dbeng50.exe is
    // not the runtime engine.
    Wpisz(HKEY_CURRENT_USER, "\\Software\\ODBC\\ODBC.INI\\sklep", {{"Start", "dbeng50.exe"}});
    EXPECT_FALSE(TSLVBazaDanych::CzyPolaczenieRuntime("Sklep"));
    Zapisz("Sklep", {{"RodzajBazyDanych", "SYBASESQLANY"}});
    EXPECT_THROW(TSLVBazaDanych::CzyPolaczenieRuntime("Sklep"), Exception);
}
