#include "USlvSt73.h"
#include "wsparcie/wsparcie.h"

namespace {

constexpr auto innaBaza = static_cast<TSLVRodzajBazyDanych>(6);

struct TTekst {
    TSLVRodzajBazyDanych rodzaj;
    const char* sql;    // with plain line ends
};

AnsiString ZCRLF(const char* sql) { return Replace(sql, "\n", "\r\n"); }

}    // namespace

TEST(TekstyDDL, NowaTabela)
{
    const char kolumny[] = "OplataId        numeric(9)              identity,"
                           "DokId\tNUMERIC(9)\tnot null default 0,"
                           "Ilosc  decimal(15,4)  null, "
                           "Zmiana datetime not null ,"
                           "Obraz varbinary(max) null,"
                           "Skrot varbinary(20) null,"
                           "Opis varchar(max) null,"
                           "Znak int ,"
                           " Nazwa      varchar(255)    Not  Null";
    const char bezZmian[] = R"(create table Oplata
(
  OplataId numeric(9) identity,
  DokId NUMERIC(9) not null default 0,
  Ilosc decimal(15,4) null,
  Zmiana datetime not null ,
  Obraz varbinary(max) null,
  Skrot varbinary(20) null,
  Opis varchar(max) null,
  Znak int ,
  Nazwa varchar(255) Not  Null,
  constraint PK_Oplata primary key (OplataId, DokId, Nazwa)
))";
    const TTekst tabele[] = {
        {SYBASESQLANY, bezZmian},
        {SYBASEASEANY, bezZmian},
        {SYBASE_ASE, bezZmian},
        {innaBaza, bezZmian},
        {MSSQLSERVER, R"(create table dbo.[Oplata]
(
  [OplataId] numeric(9) identity,
  [DokId] NUMERIC(9) not null default 0,
  [Ilosc] decimal(15,4) null,
  [Zmiana] datetime not null ,
  [Obraz] varbinary(max) null,
  [Skrot] varbinary(20) null,
  [Opis] varchar(max) null,
  [Znak] int ,
  [Nazwa] varchar(255) Not  Null,
  constraint PK_Oplata primary key ([OplataId], [DokId], [Nazwa])
)
ON ZASOBY)"},
        {POSTGRESQL_8_0, R"(create table Oplata
(
  OplataId SERIAL UNIQUE,
  DokId integer not null default 0,
  Ilosc decimal(15,4) null,
  Zmiana timestamp not null ,
  Obraz BYTEA null,
  Skrot BYTEA null,
  Opis VARCHAR null,
  Znak int ,
  Nazwa varchar(255) Not  Null,
  constraint PK_Oplata primary key (OplataId, DokId, Nazwa)
))"},
        {MYSQL, R"(create table `Oplata`
(
  `OplataId` int not null auto_increment,
  `DokId` int not null default 0,
  `Ilosc` decimal(15,4) null,
  `Zmiana` datetime not null ,
  `Obraz` LONGBLOB null,
  `Skrot` varbinary(20) null,
  `Opis` VARCHAR(21844) null,
  `Znak` int ,
  `Nazwa` varchar(255) Not  Null,
  constraint PK_Oplata primary key (`OplataId`, `DokId`, `Nazwa`)
))"},
    };
    for (const TTekst& t : tabele)
        EXPECT_EQ(ZCRLF(t.sql), TStruktura::UtworzTabeleSQL(t.rodzaj, "Oplata", kolumny, "PK_Oplata",
                                                            " OplataId, DokId,Nazwa", "ZASOBY"))
            << t.rodzaj;
}

TEST(TekstyDDL, KolumnyWOsobnychWierszachBezKlucza)
{
    EXPECT_EQ(
        "create table dbo.[Konfig]\r\n(\r\n  [ParGrupa] varchar(255) not null,\r\n  [Cena] numeric(16, 4) null\r\n)",
        TStruktura::UtworzTabeleSQL(MSSQLSERVER, "Konfig",
                                    "\r\n  ParGrupa varchar(255)\r\n not null,\n  Cena numeric(16, 4) null,\r\n", "",
                                    "ParGrupa", ""));
}

TEST(TekstyDDL, NowaKolumna)
{
    const struct {
        const char *definicja, *postgres, *maria;
    } kolumny[] = {
        // clang-format off
        {"numeric(9) identity", "SERIAL UNIQUE",     "int not null auto_increment"},
        {"Numeric(9) null",     "integer null",      "int null"},
        {"datetime null",       "timestamp null",    "datetime null"},
        {"varbinary(max) null", "BYTEA null",        "LONGBLOB null"},
        {"varbinary null",      "BYTEA null",        "varbinary null"},
        {"varbinary(16) null",  "BYTEA null",        "varbinary(16) null"},
        {"varchar(max) null",   "VARCHAR null",      "LONGTEXT null"},
        {"smallint not null",   "smallint not null", "smallint not null"},
        // clang-format on
    };
    for (const auto& k : kolumny) {
        const auto sql = [&](TSLVRodzajBazyDanych rodzaj) {
            return TStruktura::AlterTableSQL(rodzaj, "Towar", "GlownyTowId ", k.definicja);
        };
        EXPECT_EQ(AnsiString("alter table Towar add GlownyTowId ") + k.definicja, sql(SYBASEASEANY));
        EXPECT_EQ(AnsiString("alter table [Towar] add [GlownyTowId] ") + k.definicja, sql(MSSQLSERVER));
        EXPECT_EQ(AnsiString("alter table Towar add GlownyTowId ") + k.postgres, sql(POSTGRESQL_8_0));
        EXPECT_EQ(AnsiString("alter table `Towar` add `GlownyTowId` ") + k.maria, sql(MYSQL));
    }
}

TEST(TekstyDDL, KluczObcy)
{
    const TTekst klucze[] = {
        {SYBASESQLANY, R"(alter table KodDod
 add constraint FK_KodDod foreign key (TowId, Typ)
   references Towar (TowId, Rodzaj))"},
        {MSSQLSERVER, R"(alter table [KodDod]
 add constraint FK_KodDod foreign key (TowId, Typ)
   references Towar (TowId, Rodzaj))"},
        {POSTGRESQL_8_0, R"(alter table KodDod
 add constraint FK_KodDod foreign key (TowId, Typ)
   references Towar (TowId, Rodzaj)
on delete restrict on update restrict)"},
        {MYSQL, R"(alter table `KodDod`
 add constraint FK_KodDod foreign key (TowId, Typ)
   references Towar (TowId, Rodzaj))"},
    };
    for (const TTekst& k : klucze)
        EXPECT_EQ(ZCRLF(k.sql),
                  TStruktura::UtworzFKSQL(k.rodzaj, "KodDod", "FK_KodDod", "TowId, Typ", "Towar", "TowId, Rodzaj"))
            << k.rodzaj;
}

TEST(TekstyDDL, Indeks)
{
    const char anywhere[] = R"(if not exists (select 1 from sysindex where index_name = 'idx_Zmiana')
create index idx_Zmiana on Towar (Zmiana desc, TowId asc))";
    const TTekst indeksy[] = {
        {SYBASESQLANY, anywhere},
        {SYBASEASEANY, anywhere},
        {SYBASE_ASE, anywhere},
        {MSSQLSERVER, R"(if not exists (select 1 from sysindexes where name = 'idx_Zmiana')
create index idx_Zmiana on Towar (Zmiana desc, TowId asc)
ON ZASOBY)"},
        {innaBaza, R"(if not exists (select 1 from sysindexes where name = 'idx_Zmiana')
create index idx_Zmiana on Towar (Zmiana desc, TowId asc))"},
        {POSTGRESQL_8_0, R"(DO $$
BEGIN
IF NOT EXISTS (
SELECT 1
FROM   pg_class c
JOIN   pg_namespace n ON n.oid = c.relnamespace
WHERE  c.relname ilike 'idx_Zmiana'
AND    n.nspname = 'public'
) THEN create index idx_Zmiana on Towar (Zmiana desc, TowId asc);
END IF;
END$$)"},
        {MYSQL, "create index if not exists idx_Zmiana on Towar (Zmiana desc, TowId asc)"},
    };
    for (const TTekst& i : indeksy)
        EXPECT_EQ(ZCRLF(i.sql),
                  TStruktura::UtworzIndexSQL(i.rodzaj, "idx_Zmiana", "Towar", "Zmiana desc, TowId asc", "ZASOBY"))
            << i.rodzaj;
}
