// The statements that read goods. Their columns go into the fields of the buffer by name.
#include "USLVDB.h"
#include "USlvTBuf.h"
#include "pamiec_towarow.h"
#include "polecenie_sql.h"
#include "silniki.h"
#include "tollib/TdtTools.h"

namespace {

constexpr int najwiecejMagazynow = 255;

// Parts that several statements share.

constexpr char notatki[] =
    " (coalesce((select top 1 Tekst from Notatki where TowId = T.TowId and Kolejnosc = 29), CAST(T.NrDrukarki AS "
    "char(255)))) as NrDrukarki, \n"
    " (select top 1 Tekst from Notatki where TowId = T.TowId and Kolejnosc = 140) as PodlegaMPP, \n"
    " (select top 1 Tekst from Notatki where TowId = T.TowId and Kolejnosc = 143) as TowarZMobilnegoMagazyniera, \n"
    " (select top 1 Tekst from Notatki where TowId = T.TowId and Kolejnosc = 142) as Lokalizacja, \n"
    " (select top 1 Tekst from Notatki where TowId = T.TowId and Kolejnosc = 144) as NazwaBotaniczna, \n"
    " (select top 1 Tekst from Notatki where TowId = T.TowId and Kolejnosc = 154) as NajnizszeCenySp, \n"
    " (select top 1 Param from TowIntParam where TowId = T.TowId and Znaczenie = 13) as StanWMagCentr, \n"
    " (select top 1 Param from TowIntParam where TowId = T.TowId and Znaczenie = 14) as StanMinWMagCentr, \n";

constexpr char wlasny[] =
    " (select top 1 Param from TowIntParam where TowId = T.TowId and Znaczenie = 10) as Wlasny, \n";

constexpr char jednostkaCeny[] = R"((select
(case when
((select Tekst from Notatki where TowId = T.TowId and Kolejnosc = 147) is not null)
then (select Tekst from Notatki where TowId = T.TowId and Kolejnosc = 147)
else cast(T.JMId as char(20))
end)) as JMIdCenyJednostkowej)";    // both ways as text: PostgreSQL takes no mixture

constexpr char opakowania[] = R"( (select OpakId from Powiazanie where TowId = T.TowId) as OpakowanieZwrotne,
 (select count(TwO.TowId) from TowOpak TwO, Towar T2 where TwO.TowId = T.TowId and TwO.Znaczenie = 0 and TwO.OpakId = T2.TowId and T2.TypTowaru = 4) as IleOpakJednorazowych,
 (select count(TwO.TowId) from TowOpak TwO, Towar T2 where TwO.TowId = T.TowId and TwO.Znaczenie = 0 and TwO.OpakId = T2.TowId and T2.TypTowaru = 5) as IleOplatZaOpakowanie,
 (select top 1 OpakId from TowOpak where TowId = T.TowId and Znaczenie = 1) as OpakowanieDRS
)";

// Older databases know only pictures among the notes.
constexpr char zdjeciaTabela[] = R"((select
      (case when
      ((select Count(*) from TowZdjecia where TowId = T.TowId) > 0)
      then (select Count(*) from TowZdjecia where TowId = T.TowId)
      else (select Count(*) from Notatki where Kolejnosc = 3 and TowId = T.TowId)
      end)) as IloscZdjec,
)";
constexpr char zdjeciaNotatki[] =
    "(select Count(*) as IloscZdjec from Notatki where Kolejnosc = 3 and TowId = T.TowId) as IloscZdjec,\n";

// 0 batches, 1 columns that older databases lack, 2 shared notes, 3 warehouses, 4 parameters, 5 unit of the unit price,
// 6 pictures, 7 packaging, 8 own goods
constexpr char pelny[] =
    R"(select T.TowId, T.AsId, T.ArtId, T.FrakId, T.JMId, T.KatId, T.Producent, T.Nazwa, T.Skrot, T.Kod, T.TypTowaru, T.SledzPartii, T.KrajIdPochodzenia,
{0} T.Indeks1, T.Indeks2, T.CKU, T.KodCN, T.Akcyzowy, T.BlokCenyZak, T.BlokCenSp, T.BlokDostawcow, T.BlokZmian,
 T.Opis1, T.Opis2, T.Opis3, T.Opis4, T.Zywnosc,
{1} (select top 1 Nazwa from Kontrahent where KontrId = T.Producent) as NazwaProducenta,
 (select top 1 Skrot from Kontrahent where KontrId = T.Producent) as NazwaProducentaSkrot,
 T.IleWZgrzewce, T.IleWCalosci, T.Waga, T.TermWazn, T.Marza, T.OpcjaMarzy, T.HurtRabat, T.OpcjaRabatu, T.NocNarzut, T.OpcjaNarzutu,
 T.CenaEw, T.CenaDet, T.CenaHurt, T.CenaNoc, T.CenaDod, T.MinCenaSp, T.CenaOtwarta,
 T.PoziomCen, T.PrefPLU, T.Stawka, T.Aktywny, T.Rezerwa2, T.Zmiana,
 (select sum(StanMag) from Istw where TowId = T.TowId) as Ilosc,
{2}{8} (select sum(StanMag - BlokadaMag) from Istw
  where TowId = T.TowId{3}) as IloscZBlokada,
{4} (select count(*) from KodDod where TowId = T.TowId) as IleKodowDod,
 (select top 1 Tekst from Notatki where TowId = T.TowId and Kolejnosc = 2) as StareCeny,
 (select top 1 Tekst from Notatki where TowId = T.TowId and Kolejnosc = 4) as StaraCenaZak,
 (select top 1 Tekst from Notatki where TowId = T.TowId and Kolejnosc = 138) as AktywnyWSI,
 (select top 1 Tekst from Notatki where TowId = T.TowId and Kolejnosc = 135) as NazwaWSI,
 (select top 1 ArtNazwa from Artykul where ArtId = T.ArtId) as ArtNazwa,
{5},
{6}{7}from Towar T
)";

constexpr char nieaktywne[] =
    R"(select TowId, AsId, ArtId, FrakId, JMId, KatId, Producent, Nazwa, Kod, TypTowaru, SledzPartii, CKU, KodCN, Akcyzowy, Stawka, Aktywny, Zmiana, T.KrajIdPochodzenia,
{1} (select top 1 Tekst from Notatki where TowId = T.TowId and Kolejnosc = 2) as StareCeny,
 (select top 1 Tekst from Notatki where TowId = T.TowId and Kolejnosc = 4) as StaraCenaZak,
 (select top 1 ArtNazwa from Artykul where ArtId = T.ArtId) as ArtNazwa,
{2}{5},
{6}{7}from Towar T
where Aktywny = 0
order by TowId
)";

constexpr char skrocony[] =
    R"(select T.TowId, T.AsId, T.ArtId, T.FrakId, T.JMId, T.KatId, T.Nazwa, T.Skrot, T.Kod, T.TypTowaru, T.SledzPartii, T.CKU, T.KodCN, T.Akcyzowy, T.KrajIdPochodzenia,
{0} T.Indeks1, T.Indeks2, T.Opis1, T.Opis2, T.Opis3, T.Opis4, T.Zywnosc,
{1} T.IleWZgrzewce, T.IleWCalosci,
 T.CenaEw, T.CenaDet, T.CenaHurt, T.CenaNoc, T.CenaDod, T.MinCenaSp, T.CenaOtwarta, T.BlokCenSp,
 T.TermWazn, T.PoziomCen, T.PrefPLU, T.Stawka, T.Aktywny, T.Rezerwa2, T.Zmiana,
 (select top 1 ArtNazwa from Artykul where ArtId = T.ArtId) as ArtNazwa,
{2}{8}{5}
from Towar T
)";

AnsiString WarunekMagazynow(const TMacSetOfIntegers& magazyny)
{
    AnsiString lista;
    for (int i = 0; i < std::min(magazyny.GetCount(), najwiecejMagazynow); i++) {
        if (i > 0)
            lista += i % 16 == 0 ? ",\n                  " : ", ";
        lista += ToText(magazyny.GetValues(i));
    }
    return lista.IsEmpty() ? lista : "\n  and   MagId in (" + lista + ")";
}

AnsiString WartosciParametrow(const std::array<int, 5>& parametry)
{
    AnsiString kolumny;
    for (size_t i = 0; i < parametry.size(); i++)
        if (parametry[i] >= 0)
            kolumny += " (select Wartosc from TowWartosc where TowId = T.TowId and ParId = " + ToText(parametry[i]) +
                       ") as WartParam" + ToText(static_cast<int>(i) + 1) + ",\n";
    return kolumny;
}

}    // namespace

AnsiString TSLVBuforTowarow::TekstSQLTowarow(TJakiTekstSQLTowarow jaki, int towId)
{
    const bool saNieaktywne = jaki == sqlNieaktywne && !FOgraniczoneWczytywanie;
    const AnsiString partie = FBazaDanych->SprawdzCzySaZmianyDlaPartiiMag(false) ? " T.ObslugaPartii,\n" : "";
    AnsiString nowszeKolumny;
    for (const char* kolumna : {"UkrycNaKasie", "StatusZam", "NowoscOd", "NowoscPrzez", "WysylacNaSklepInternetowy",
                                "GrupaGTU", "KodSklepu"}) {
        if (saNieaktywne && AnsiString(kolumna) == "GrupaGTU")
            nowszeKolumny += partie;
        if (FBazaDanych->SprawdzCzyJestKolumnaONazwieWTabeliONazwie(kolumna, "Towar", "TowId = -1"))
            nowszeKolumny += AnsiString(" T.") + kolumna + ",\n";
    }
    // One goods joins others that may still hold the parameters chosen before.
    const std::array<int, 5>& parametry =
        jaki == sqlJedenTowar && FPamiec->CzySaWiersze() ? FPamiec->Parametry : FUstawienia.Parametry;
    const bool saZdjecia = !FOgraniczoneWczytywanie && FBazaDanych->SprawdzCzyJestTabelaONazwie("TowZdjecia");

    AnsiString sql = "/* Bufor towarow - wczytywanie towarow */\n" +
                     WstawDoSQL(FOgraniczoneWczytywanie ? skrocony
                                : saNieaktywne          ? nieaktywne
                                                        : pelny,
                                {partie, nowszeKolumny, notatki, WarunekMagazynow(FUstawienia.SumowaneMagazyny),
                                 WartosciParametrow(parametry), jednostkaCeny,
                                 saZdjecia ? zdjeciaTabela : zdjeciaNotatki, opakowania, wlasny});
    if (jaki == sqlJedenTowar)
        sql += "where T.TowId = " + ToText(towId) + "\n";
    else if (jaki == sqlZmienione && FOdswiezanie.GetOd() >= 0.1)
        sql += "where T.Zmiana >= " + TdtTools(FOdswiezanie.GetOd()).ToDBField(10) + "\norder by T.Zmiana\n";
    else if (!saNieaktywne)
        sql += AnsiString(jaki == sqlAktywne && !FOgraniczoneWczytywanie ? "where T.Aktywny <> 0\n" : "") +
               "order by T.TowId\n";
    sql = Replace(sql, "\n", "\r\n");
    return ZnajdzSilnik(FBazaDanych->FRodzajBazyDanych)->limitNaKoncu ? TSLVBazaDanych::ZamienTopNaLimit(sql) : sql;
}
