#include "USLVDB.h"
#include "rtl/Exceptions.h"
#include "rtl/Program.h"
#include "tollib/TMLgTools.h"
#include "wsparcie/stanowisko.h"

class Jezyk : public TStanowisko {
protected:
    Jezyk() { Wpisz(HKEY_LOCAL_MACHINE, "Instalacja", {{"Binaria", Ustawienia.Folder.Sciezka()}}); }
    ~Jezyk() override { TSLVBazaDanych::LangFree(); }

    void Plik(const char* nazwa, const char* jezyk, const char* tekst) const
    {
        Ustawienia.Folder.Zapisz(nazwa, std::string("language=") + jezyk +
                                            "\nproduct=SlvWin\n[SlvDB_USLVDB]\n"
                                            "TSLVZasoZnajdzLuifAJezyk=\"EN\"\nProba=\"" +
                                            tekst + "\"\n");
    }
    static AnsiString Tekst() { return TMLgTools::GetString("SlvDB_USLVDB", "Proba", 0, "próba"); }
    static AnsiString Wybrany(const AnsiString& parametr, const AnsiString& nastepny = "")
    {
        TSLVBazaDanych::LangFree();
        Program::SetWords({"slv", parametr, nastepny});
        TSLVBazaDanych::LangInit();
        return TSLVBazaDanych::LangUsed();
    }
};

TEST_F(Jezyk, DomyslnyZLiniiPolecenPotemZUstawien)
{
    EXPECT_EQ("EN", Wybrany("-lang:ENG"));
    EXPECT_EQ("EN", Wybrany("/lang:", "en"));
    EXPECT_EQ("PL", Wybrany("-lang:DE"));
    EXPECT_EQ("PL", Wybrany("-lang:"));
    Wpisz(HKEY_LOCAL_MACHINE, "Instalacja", {{"Language", " en"}});
    EXPECT_EQ("EN", Wybrany("-lang:DE"));
    EXPECT_EQ("PL", Wybrany("-lang:PL"));
    EXPECT_EQ("PL", TSLVBazaDanych::DefaultLang());
    Wpisz(HKEY_LOCAL_MACHINE, "Instalacja", "Language", 1);
    EXPECT_EQ("PL", Wybrany("x"));
    EXPECT_EQ("EN", TSLVBazaDanych::LangValidate("xEN", 1));
    EXPECT_EQ("", TSLVBazaDanych::LangValidate("DE", 0));
}

TEST_F(Jezyk, TekstyZPlikuISBledyWLogu)
{
    TSLVBazaDanych::LangUse("EN");
    EXPECT_EQ("próba", Tekst());
    EXPECT_EQ(1, EMException::Language);

    Plik("SlvWinEN.mlg", "en", "trial");
    TSLVBazaDanych::LangUse("PL");
    EXPECT_EQ("próba", Tekst());
    EXPECT_EQ(0, EMException::Language);
    TSLVBazaDanych::LangUse("EN");
    EXPECT_EQ("trial", Tekst());

    TSLVBazaDanych::LangUse("PL");
    Plik("Lib/SlvWinEN.mlg", "DE", "Probe");    // the drivers' folder comes first
    TSLVBazaDanych::LangUse("EN");
    EXPECT_EQ("trial", Tekst());
    const std::string log = Ustawienia.Folder.Odczytaj("Lib/SlvWinEN.log");
    EXPECT_NE(std::string::npos, log.find(AnsiString("niewłaściwy produkt lub język.\r\n").Bytes())) << log;
    TSLVBazaDanych::LangUse("XX");
    EXPECT_EQ("PL", TSLVBazaDanych::LangUsed());
}

TEST_F(Jezyk, WydrukWInnymJezyku)
{
    Plik("SlvWinEN.mlg", "EN", "trial");
    Plik("SlvWinDE.mlg", "DE", "Probe");
    Plik("SlvWin..mlg", "..", "obce");
    const struct {
        const char *uzywany, *wydruk, *tekst;
    } wydruki[] = {
        {"PL", "PL", "próba"}, {"PL", "EN", "trial"}, {"PL", "DE", "próba"}, {"PL", "..", "próba"},
        {"EN", "EN", "trial"}, {"EN", "PL", "próba"}, {"EN", "DE", "próba"},
    };
    for (const auto& w : wydruki) {
        TSLVBazaDanych::LangUse(w.uzywany);
        TSLVBazaDanych::PrzygotujZasobyJezykoweDlaWydruku("EN");
        TSLVBazaDanych::PrzygotujZasobyJezykoweDlaWydruku(w.wydruk);
        EXPECT_EQ(w.tekst, Tekst()) << w.uzywany << " " << w.wydruk;
        TSLVBazaDanych::PrzygotujZasobyJezykoweDlaWydruku(w.uzywany);
        EXPECT_EQ(AnsiString(w.uzywany) == "EN" ? "trial" : "próba", Tekst()) << w.uzywany << " " << w.wydruk;
    }

    Plik("SlvWinPL.mlg", "PL", "z pliku");
    TSLVBazaDanych::LangUse("EN");
    TSLVBazaDanych::PrzygotujZasobyJezykoweDlaWydruku("PL");
    TSLVBazaDanych::LangUse("PL");    // in the middle of a printout
    EXPECT_EQ("z pliku", Tekst());
}
