#include "rtl/Program.h"
#include "tollib/TxTools.h"
#include "wsparcie/baza.h"

namespace {

// Asked about the upgrade 131; the boxes are told by the beginning of their texts.
class WarunkiUpgrade : public TPrzezBaze {
protected:
    ~WarunkiUpgrade() override
    {
        for (const char* sql : {"delete from Konfig where ParGrupa in ('Sesja', 'SiecSklepow')",
                                "update Konfig set ParWartosc = '0' where ParGrupa = 'Firma' and ParNazwa = 'NrSklepu'",
                                "delete from SklepKontr", "delete from Zmiana", "delete from Sesja"})
            Slv.ExecSQL(sql);
    }
    void Konfig(const AnsiString& grupa, const AnsiString& nazwa, const AnsiString& wartosc)
    {
        const AnsiString klucz = Slv.Literal(grupa) + ", " + Slv.Literal(nazwa);
        Slv.ExecSQL("delete from Konfig where (ParGrupa, ParNazwa) = (" + klucz + ")");
        Slv.ExecSQL("insert into Konfig (ParGrupa, ParNazwa, ParWartosc) values (" + klucz + ", " +
                    Slv.Literal(wartosc) + ")");
    }
    AnsiString Pytaj(bool tylkoInformacja = false, int odpowiedz = IDYES)
    {
        AnsiString okna;
        const TSubstitute okno(TxTools::OnMsgBox, [&](int& wynik, const AnsiString& tekst, const AnsiString&, int) {
            okna += "[" + tekst + "]";
            wynik = odpowiedz;
        });
        const bool dalej = TSLVBazaDanych::PokazKomunikatPrzedUpgradeJesliTrzeba(&Slv, 131, tylkoInformacja);
        return okna + (dalej ? "tak" : "nie");
    }
    static bool Jest(const AnsiString& okna, const char* tekst) { return okna.Find(tekst) >= 0; }
};
NA_SERWERACH(WarunkiUpgrade);

}    // namespace

TEST_P(WarunkiUpgrade, ProgramyKas)
{
    EXPECT_TRUE(Jest(Pytaj(), "[Uruchomienie tej wersji programu"));    // nothing is too old: only the last question
    EXPECT_EQ(Pytaj(true), "tak");

    Konfig("Sesja", "PosVersion", "7.9.67.129");
    EXPECT_EQ(Pytaj(true), "tak");    // no till of this generation in use
    Konfig("SiecSklepow", "LiczbaKas", "2");
    Slv.ExecSQL("update Kasa set Typ = 'DF_VNTG', Aktywny = 1");
    EXPECT_EQ(Pytaj(true), "[Nowa wersja programu  7.9.131.x wymaga aktualizacji oprogramowania\n"
                           "kasowego minimum do wersji 7.9.67.130.\n"
                           "Aktualnie używana wersja: 7.9.67.129.\n]tak");
    EXPECT_EQ(Pytaj(false, IDNO), "[Przed przystąpieniem do aktualizacji programu należy zaktualizować\n"
                                  "oprogramowanie kasowe minimum do wersji 7.9.67.130.\n\n"
                                  "Aktualnie używana wersja: 7.9.67.129\n\n"
                                  "Czy chcesz kontynuować?]nie");
    for (const char* nowsza : {"7.9.67.130", "7.9.68.0", "7.8.70.0"}) {
        Konfig("Sesja", "PosVersion", nowsza);
        EXPECT_EQ(Pytaj(true), "tak") << nowsza;
    }
}

TEST_P(WarunkiUpgrade, ReplikacjaSklepu)
{
    Konfig("SiecSklepow", "Centrala", "C1");
    Konfig("Sesja", "JSlvRepl_O'7_Version", "7.9.66.1");
    EXPECT_EQ(Pytaj(true), "tak");    // shop number 0: in no network
    Konfig("Firma", "NrSklepu", "O'7");
    EXPECT_TRUE(Jest(Pytaj(true), "do replikacji w sieci sklepów Tarlow/JSlvRepl minimum do wersji 7.9.67.130\n"));

    // It worked three days ago: then it will fetch its update by itself.
    Slv.ExecSQL("insert into Sesja (UzId, TypAplikacji) values (1, 6)");
    Slv.ExecSQL("insert into Zmiana (SesjaId, Czas, Akcja, Tabela, Tekst) select SesjaId, " +
                Slv.DateAdd("getdate()", "-3", false) + ", 1, 0, '' from Sesja");
    EXPECT_EQ(Pytaj(true), "tak");
    Slv.ExecSQL("update Zmiana set Czas = " + Slv.DateAdd("getdate()", "-8", false));
    EXPECT_TRUE(Jest(Pytaj(true), "7.9.66.1"));
}

TEST_P(WarunkiUpgrade, ReplikacjaCentrali)
{
    Slv.ExecSQL(
        "insert into SklepKontr (SklepId, SklepKontrId, Nazwa, EMail, Bank, Rezerwa1) values (1, 1, '', '', '', '')");
    Konfig("Sesja", "TarlowVersion", "7.9.67.129");
    EXPECT_TRUE(Jest(Pytaj(true), "do replikacji w sieci sklepów Tarlow/JSlvRepl minimum do wersji\n7.9.67.130.\n"));
    EXPECT_TRUE(Jest(Pytaj(false, IDNO), "Czy chcesz kontynuować?]nie"));
    Konfig("Sesja", "TarlowVersion", "7.9.67.130");
    EXPECT_EQ(Pytaj(true), "tak");
}
