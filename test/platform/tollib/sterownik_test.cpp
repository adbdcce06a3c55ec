#include "wsparcie/sterownik.h"

#include "rtl/Exceptions.h"
#include "tollib/TKMQuery.h"
#include "tollib/TMUpdate.h"
#include "wsparcie/wsparcie.h"

namespace {

AnsiString Tekst(const TSterownik& sterownik)
{
    AnsiString tekst;
    for (const AnsiString& wiersz : sterownik.Teksty())
        tekst += wiersz + "\n";
    return tekst;
}

TEST(Sterownik, KazdySilnikMaSwojeLiteraly)
{
    const char* const literaly[] = {"'O''N\\'", "'O''N\\'", "'O''N\\'", "'O''N\\'", "'O''N\\'", "'O''N\\\\'"};
    for (int rodzaj = SYBASESQLANY; rodzaj <= MYSQL; rodzaj++) {
        TSterownik sterownik(static_cast<TSLVRodzajBazyDanych>(rodzaj));
        TMOdbcLink link;
        link.Open();
        EXPECT_EQ(literaly[rodzaj], link.Literal("O'N\\")) << rodzaj;
        EXPECT_EQ("'O'''", link.Literal("O'N\\", 2));
    }
}

TEST(Sterownik, ZapisujeIOdpowiada)
{
    TSterownik sterownik(MSSQLSERVER);
    sterownik.Odpowiedz("from Towar", {"TowId", "Nazwa", "Cena"}, {{1, "Mleko", 2.5}, {2, nullptr, 3.0}});
    sterownik.Odmawiaj("drop table", 3701, "[42S02] Brak tabeli");
    TMOdbcLink link;
    link.Open();

    TKMQuery zapytanie;
    zapytanie.SetLink(&link);
    zapytanie.SetSQL("select * from Towar");
    zapytanie.Open();
    EXPECT_EQ("Mleko", zapytanie.FieldByName("nazwa")->GetAsString());
    zapytanie.Next();
    EXPECT_TRUE(zapytanie.FieldByName("Nazwa")->GetIsNull());
    EXPECT_EQ("3", zapytanie.FieldByName("Cena")->GetAsString());

    link.StartTransaction();
    TMUpdate paczka;
    paczka.SetLink(&link);
    paczka.SetSQL("insert into #T (Id) values (:Id)");
    paczka.BeginUpdate();
    for (const int id : {7, 8}) {
        paczka.ParamByName("Id")->SetAsInteger(id);
        paczka.ExecSQL();
    }
    paczka.Fetch();
    try {
        link.ExecSQL("drop table #T");
        FAIL();
    } catch (const EMException& blad) {
        EXPECT_EQ("MODBCDRV/3701", blad.GetTopics(0).GetCode());
    }
    link.Commit();
    EXPECT_EQ("select * from Towar\n<begin>\ninsert into #T (Id) values (:Id) <- 7 <- 8\ndrop table #T\n<commit>\n",
              Tekst(sterownik));
}

TEST(Sterownik, OdmawiaPrzyWybranymTekscie)
{
    TSterownik sterownik(POSTGRESQL_8_0);
    TMOdbcLink link;
    link.Open();
    sterownik.OdmowPrzy(2);
    link.ExecSQL("a");
    EXPECT_THROW(link.ExecSQL("b"), EMException);
    link.ExecSQL("c");
    link.StartTransaction();
    sterownik.OdmowPrzy(1, true);
    EXPECT_THROW(link.Commit(), EMException);
    EXPECT_FALSE(link.GetInTransaction());
    EXPECT_FALSE(link.GetConnected());
    EXPECT_THROW(link.ExecSQL("d"), EMException);
    link.Open();
    link.ExecSQL("e");
    EXPECT_EQ("a\nb\nc\n<begin>\n<commit>\ne\n", Tekst(sterownik));
}

// PostgreSQL's driver goes on to call the connection a good one.
TEST(Lacze, SerwerZatrzymany)
{
    for (const char* opis : {"[57P01] server closed the connection unexpectedly", "[08S01] The connection is down"}) {
        TSterownik sterownik(POSTGRESQL_8_0);
        sterownik.Odmawiaj("a", 1, opis);
        TMOdbcLink link;
        link.Open();
        EXPECT_THROW(link.ExecSQL("a"), EMException);
        EXPECT_FALSE(link.GetConnected()) << opis;
    }
}

// Where the engine takes back a whole transaction, nothing that comes later is stored without it.
TEST(Lacze, SilnikKonczyTransakcje)
{
    const struct {
        TSLVRodzajBazyDanych silnik;
        int numer;
        const char *opis, *dalej;
    } odmowy[] = {
        {MSSQLSERVER, 1205, "[40001] chosen as the deadlock victim", "<rollback>\n"},
        {MYSQL, 1020, "[HY000] Record has changed since last read", "<rollback>\n"},
        {MYSQL, 1205, "[HY000] Lock wait timeout exceeded",
         "select 1 from dual where @@innodb_rollback_on_timeout\n<rollback>\n"},
        {MYSQL, 1062, "[23000] Duplicate entry", "po\n<commit>\n"},
    };
    for (const auto& o : odmowy) {
        TSterownik sterownik(o.silnik);
        sterownik.Odmawiaj("zle", o.numer, o.opis);
        sterownik.Odpowiedz("rollback_on_timeout", {"1"}, {{1}});
        TMOdbcLink link;
        link.Open();
        link.StartTransaction();
        const std::function<void()> praca[] = {[&] { link.ExecSQL("przed"); }, [&] { link.ExecSQL("zle"); },
                                               [&] { link.ExecSQL("po"); }, [&] { link.Commit(); }};
        for (const auto& krok : praca)
            try {
                krok();
            } catch (const EMException& blad) {
                EXPECT_EQ(o.opis, blad.GetTopics(0).GetDescription());
            }
        EXPECT_EQ(AnsiString("<begin>\nprzed\nzle\n") + o.dalej, Tekst(sterownik)) << o.opis;
    }
}

// The calls of OnQuery round each operation, and what the link does with them.
TEST(Lacze, ZglaszaKazdaOperacje)
{
    TSterownik sterownik(MYSQL);
    sterownik.Odmawiaj("zle", 1, "[42000] zle");
    TMOdbcLink link;
    link.Open();
    AnsiString historia;
    link.OnQuery = [&](auto*, AnsiString& sql, auto*, TMQueryContext kontekst, const Exception* blad) {
        historia += ToText(kontekst) + (blad ? "! " : " ");
        if (sql == "zakazane")
            throw Exception("zakaz");
        if (kontekst % 3 == 0)
            sql += "+";
    };
    TKMQuery zapytanie;
    zapytanie.SetLink(&link);
    TMUpdate paczka;
    paczka.SetLink(&link);
    paczka.SetSQL("paczka");
    const struct {
        std::function<void()> praca;
        const char *wywolania, *wyslane;
    } operacje[] = {
        {[&] { link.ExecSQL("sql"); }, "0 1 ", "sql+\n"},
        {[&] { link.ExecSQL("zle"); }, "0 2! ", "zle+\n"},
        {[&] { link.ExecSQL("zakazane"); }, "0 ", ""},
        {[&] {
             zapytanie.SetSQL("select");
             zapytanie.Open();
             zapytanie.First();
         },
         "3 4 6 7 ", "select+\n"},
        {[&] {
             zapytanie.SetSQL("zle");
             zapytanie.Open();
         },
         "3 5! ", "zle+\n"},
        {[&] {
             zapytanie.SetSQL(" ");
             zapytanie.Open();
         },
         "", ""},
        {[&] {
             paczka.BeginUpdate();
             paczka.Fetch();
             paczka.EndUpdate();
         },
         "9 10 12 13 ", ""},
    };
    for (const auto& operacja : operacje) {
        historia = "";
        sterownik.Zapomnij();
        try {
            operacja.praca();
        } catch (const Exception&) {
        }
        EXPECT_EQ(operacja.wywolania, historia);
        EXPECT_EQ(operacja.wyslane, Tekst(sterownik));
    }
}

// A link over rows in memory, with one column, whose rows are the digits of the statement.
class TCyfry : public TMCustomDBLink {
    class TWiersze : public TMCustomResultSet {
        using TMCustomResultSet::TMCustomResultSet;
        int GetFieldCount() override { return 1; }
        int GetPosition() override { return FPozycja; }
        void SetPosition(int row) override { FPozycja = row; }
        int GetCount() override { return FCyfry.Length(); }
        bool GetCountKnown() override { return true; }
        bool GetIsEmpty() override { return FCyfry.IsEmpty(); }
        AnsiString GetFieldNames(int) override { return "Cyfra"; }
        TMFieldType GetFieldTypes(int) override { return ftInteger; }
        void DoOpen(const AnsiString& text, TMParams* params) override
        {
            FCyfry = text + *static_cast<const AnsiString*>(params->ByName("Reszta")->GetAsPointer());
        }
        bool IsValueNull(int) override { return FCyfry[FPozycja] == '0'; }
        AnsiString GetStringValue(int) override { return "tekst " + FCyfry.Substring(FPozycja, 1); }
        int GetIntegerValue(int) override { return FCyfry[FPozycja] - '0'; }
        double GetFloatValue(int) override { return -1; }
        double GetExtendedValue(int) override { return GetIntegerValue(0) / 2.0; }
        TDateTime GetDateTimeValue(int) override { return GetIntegerValue(0) + 100; }

        AnsiString FCyfry;
        int FPozycja = -1;
    };
    TMCustomResultSet* CreateResultSet(TKMQuery* query) override { return new TWiersze(this, query); }
    void DoConnect(const AnsiString&, const AnsiString&) override {}
    void DoDisconnect() override {}
    bool GetInTransaction() const override { return false; }
    void DoStartTransaction() override {}
    void DoCommit() override {}
    void DoRollback() override {}
    void DoExecSQL(const AnsiString&, TMParams*) override {}
};

TEST(Zapytanie, PytaInneLaczeOKazdaWartosc)
{
    TCyfry link;
    const AnsiString reszta = "20";
    TKMQuery zapytanie;
    zapytanie.SetLink(&link);
    zapytanie.SetSQL("31");
    zapytanie.GetParams().Add("Reszta")->SetAsPointer(&reszta);
    zapytanie.Open();
    const TMField& cyfra = *zapytanie.FieldByName("cyfra");
    AnsiString tekst;
    for (; !zapytanie.GetEnd(); zapytanie.Next())
        tekst += cyfra.GetAsString() + (cyfra.GetIsNull() ? " null " : " ") + ToText(cyfra.GetAsInteger()) + "; ";
    EXPECT_EQ("tekst 3 3; tekst 1 1; tekst 2 2; tekst 0 null 0; ", tekst);
    zapytanie.First();
    EXPECT_EQ(1.5, cyfra.GetAsFloat());
    EXPECT_EQ(103, cyfra.GetAsDateTime());
}

}    // namespace
