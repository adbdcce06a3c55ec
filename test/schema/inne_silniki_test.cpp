// Steps on the engines out of reach: what we send them.
#include <regex>

#include "USLVDB.h"
#include "kroki.h"
#include "wsparcie/sterownik.h"
#include "wsparcie/wsparcie.h"

namespace {

// The changes that steps send, one on a line, runs of blanks and line ends as one blank.
std::string Wyslane(TSterownik& sterownik, TSLVRodzajBazyDanych rodzaj, std::initializer_list<int> kroki)
{
    TSLVBazaDanych baza(typZaplecze, "7.9.1.0", 0);
    baza.FRodzajBazyDanych = rodzaj;
    baza.FLinkGlowny->Open();
    sterownik.Zapomnij();
    for (const int modId : kroki)
        WykonajKrok(baza, *ZnajdzKrok(modId));
    std::string wynik;
    for (const AnsiString& sql : sterownik.Teksty())
        if (FindText(sql, "select ") != 0)
            wynik += std::regex_replace(Trim(sql).Utf8(), std::regex("\\s+"), " ") + "\n";
    return wynik;
}

}    // namespace

// clang-format off
// Up to step 1218 they get SQL Server's plain words, afterwards their own.
TEST(KrokiInnychSilnikow, Slowa)
{
    const char* const wspolne =
        "create table dbo.RegulaSklep ( RegulaId numeric(9) not null, SklepId numeric(9) not null, Aktywny smallint not null, "
        "Zmiana datetime not null, constraint PK_REGULASKLEP primary key (RegulaId, SklepId) )\n"
        "alter table RegulaSklep add constraint FK_RegulaSklep_Regula foreign key (RegulaId) references Regula (RegulaId)\n"
        "alter table RegulaSklep add constraint FK_RegulaSklep_Sklep foreign key (SklepId) references Sklep (SklepId)\n"
        "alter table SklepKontoLoj add KontoId numeric(9) null\n"
        "create index idx_SKLoj_KLoj on SklepKontoLoj (KontoId ASC)\n"
        "alter table SklepKontoLoj add constraint Ref_SKLoj_KLoj foreign key (KontoId) references KontoLoj (KontoId)\n";
    const struct {
        TSLVRodzajBazyDanych rodzaj;
        const char* pozniejsze;
    } silniki[] = {
        {SYBASESQLANY, "if not exists (select 1 from sysindex where index_name = 'idx_TekstDokTekstZnaczenie') "
                       "create index idx_TekstDokTekstZnaczenie on TekstDok (Tekst asc, Znaczenie asc)\n"
                       "alter table TowarSkladnika add CenaZKartyTow smallint null\n"},
        {MSSQLSERVER, "if not exists (select 1 from sysindexes where name = 'idx_TekstDokTekstZnaczenie') "
                      "create index idx_TekstDokTekstZnaczenie on TekstDok (Tekst asc, Znaczenie asc)\n"
                      "alter table [TowarSkladnika] add [CenaZKartyTow] smallint null\n"},
    };
    for (const auto& silnik : silniki) {
        TSterownik sterownik(silnik.rodzaj);
        EXPECT_EQ(Wyslane(sterownik, silnik.rodzaj, {1186, 1211, 1193, 1226}), std::string(wspolne) + silnik.pozniejsze);
    }
}

// Contents without end have names of their own.
TEST(KrokiInnychSilnikow, DlugieZasoby)
{
    const struct {
        TSLVRodzajBazyDanych rodzaj;
        const char *bin, *txt;
    } silniki[] = {
        {SYBASEASEANY, "Dane long binary not null", "Dane long varchar not null"},
        {SYBASE_ASE,   "Dane image not null",       "Dane text not null"},
    };
    for (const auto& silnik : silniki) {
        TSterownik sterownik(silnik.rodzaj);
        const std::string wyslane = Wyslane(sterownik, silnik.rodzaj, {1296});
        for (const char* kolumna : {silnik.bin, silnik.txt})
            EXPECT_NE(wyslane.find(kolumna), std::string::npos) << wyslane;
    }
}

// An interrupted rebuild left its holding table behind.
TEST(KrokiInnychSilnikow, PrzebudowaNumerowRegul)
{
    TSterownik sterownik(MSSQLSERVER);
    sterownik.Odpowiedz("type='U'", {"Jest"}, {{1}});
    for (const char* schowek : {"'SklepUpgr1219'", "'Upgr1219Par'", "'SklepUpgr1219Par'"})
        sterownik.Odpowiedz(schowek, {"Jest"}, {});
    sterownik.Odpowiedz("TABLE_NAME= 'RegulaDok'", {"TypDanych"}, {{"NUMERIC"}});
    const std::string zajete = "declare @jest int; select top 1 @jest = 1 from ";
    EXPECT_EQ(Wyslane(sterownik, MSSQLSERVER, {1219}),
              "<begin>\n" +
              zajete + "Dok with (tablock, holdlock)\n" +
              zajete + "Regula with (tablock, holdlock)\n" +
              zajete + "KontoLoj with (tablock, holdlock)\n" +
              zajete + "RegulaDok with (tablockx, holdlock)\n"
              "insert into Upgr1219 (DokId, RegulaId, Kolejnosc, Wartosc, Tekst, TypReguly, Opcja, KontoId) "
              "select DokId, RegulaId, Kolejnosc, Wartosc, Tekst, TypReguly, Opcja, KontoId from RegulaDok "
              "where not exists (select * from Upgr1219 where DokId = RegulaDok.DokId and RegulaId = RegulaDok.RegulaId "
              "and Kolejnosc = RegulaDok.Kolejnosc)\n"
              "delete from RegulaDok\n"
              "drop table RegulaDok\n"
              "create table dbo.[RegulaDok] ( [DokId] numeric(9) not null, [RegulaId] numeric(9) not null, "
              "[Kolejnosc] int not null default 0, [Wartosc] decimal(15,4) null, [Tekst] varchar(255) null, "
              "[TypReguly] smallint null, [Opcja] smallint null, [KontoId] numeric(9) null, "
              "constraint PK_REGULADOK primary key ([DokId], [RegulaId], [Kolejnosc]) )\n"
              "alter table [RegulaDok] add constraint Ref_RegDokDok foreign key (DokId) references Dok (DokId)\n"
              "alter table [RegulaDok] add constraint Ref_RegDokReg foreign key (RegulaId) references Regula (RegulaId)\n"
              "alter table [RegulaDok] add constraint Ref_RegDokKonto foreign key (KontoId) references KontoLoj (KontoId)\n"
              "insert into RegulaDok (DokId, RegulaId, Kolejnosc, Wartosc, Tekst, TypReguly, Opcja, KontoId) "
              "select DokId, RegulaId, Kolejnosc, Wartosc, Tekst, TypReguly, Opcja, KontoId from Upgr1219 "
              "where not exists (select * from RegulaDok where DokId = Upgr1219.DokId and RegulaId = Upgr1219.RegulaId "
              "and Kolejnosc = Upgr1219.Kolejnosc) "
              "and exists (select * from Dok where DokId = Upgr1219.DokId) "
              "and exists (select * from Regula where RegulaId = Upgr1219.RegulaId)\n"
              "delete from Upgr1219\n"
              "drop table Upgr1219\n"
              "<commit>\n");
}
// clang-format on
