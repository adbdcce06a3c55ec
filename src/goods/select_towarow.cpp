#include "select_towarow.h"

#include "pamiec_towarow.h"
#include "silniki.h"
#include "tollib/TdtTools.h"
#include "zapytanie.h"

namespace {

constexpr int najwiecejMagazynow = 255;

// Parts that several statements share.

// 0 number of the printer as a text
constexpr char notatki[] =
    " (coalesce((select top 1 Tekst from Notatki where TowId = T.TowId and Kolejnosc = 29), {0})) as NrDrukarki, \n"
    " (select top 1 Tekst from Notatki where TowId = T.TowId and Kolejnosc = 140) as PodlegaMPP, \n"
    " (select top 1 Tekst from Notatki where TowId = T.TowId and Kolejnosc = 143) as TowarZMobilnegoMagazyniera, \n"
    " (select top 1 Tekst from Notatki where TowId = T.TowId and Kolejnosc = 142) as Lokalizacja, \n"
    " (select top 1 Tekst from Notatki where TowId = T.TowId and Kolejnosc = 144) as NazwaBotaniczna, \n"
    " (select top 1 Tekst from Notatki where TowId = T.TowId and Kolejnosc = 154) as NajnizszeCenySp, \n"
    " (select top 1 Param from TowIntParam where TowId = T.TowId and Znaczenie = 13) as StanWMagCentr, \n"
    " (select top 1 Param from TowIntParam where TowId = T.TowId and Znaczenie = 14) as StanMinWMagCentr, \n";

constexpr char wlasny[] =
    " (select top 1 Param from TowIntParam where TowId = T.TowId and Znaczenie = 10) as Wlasny, \n";

// 0 unit as a text: PostgreSQL takes no mixture
constexpr char jednostkaCeny[] = R"((select
(case when
((select Tekst from Notatki where TowId = T.TowId and Kolejnosc = 147) is not null)
then (select Tekst from Notatki where TowId = T.TowId and Kolejnosc = 147)
else {0}
end)) as JMIdCenyJednostkowej)";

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
// 6 pictures, 7 packaging, 8 own goods, 9 how many goods at most
constexpr char pelny[] =
    R"(select {9}T.TowId, T.AsId, T.ArtId, T.FrakId, T.JMId, T.KatId, T.Producent, T.Nazwa, T.Skrot, T.Kod, T.TypTowaru, T.SledzPartii, T.KrajIdPochodzenia,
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
    R"(select {9}TowId, AsId, ArtId, FrakId, JMId, KatId, Producent, Nazwa, Kod, TypTowaru, SledzPartii, CKU, KodCN, Akcyzowy, Stawka, Aktywny, Zmiana, T.KrajIdPochodzenia,
{0}{1} (select top 1 Tekst from Notatki where TowId = T.TowId and Kolejnosc = 2) as StareCeny,
 (select top 1 Tekst from Notatki where TowId = T.TowId and Kolejnosc = 4) as StaraCenaZak,
 (select top 1 ArtNazwa from Artykul where ArtId = T.ArtId) as ArtNazwa,
{2}{5},
{6}{7}from Towar T
)";

constexpr char skrocony[] =
    R"(select {9}T.TowId, T.AsId, T.ArtId, T.FrakId, T.JMId, T.KatId, T.Nazwa, T.Skrot, T.Kod, T.TypTowaru, T.SledzPartii, T.CKU, T.KodCN, T.Akcyzowy, T.KrajIdPochodzenia,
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

TSelectTowarow::TSelectTowarow(TSLVBazaDanych& baza, bool skrocony, const TMacSetOfIntegers& magazyny,
                               const std::array<int, 5>& parametry)
    : FSilnik(baza.Silnik()), FSkrocony(skrocony), FMagazyny(WarunekMagazynow(magazyny)),
      FParametry(WartosciParametrow(parametry)),
      FZdjecia(!skrocony && baza.SprawdzCzyJestTabelaONazwie("TowZdjecia") ? zdjeciaTabela : zdjeciaNotatki)
{
    if (baza.SprawdzCzySaZmianyDlaPartiiMag(false))
        FPartie = " T.ObslugaPartii,\n";
    const TZapytanie towar(baza, "select * from Towar where TowId = -1");
    for (const char* kolumna :
         {"UkrycNaKasie", "StatusZam", "NowoscOd", "NowoscPrzez", "WysylacNaSklepInternetowy", "GrupaGTU", "KodSklepu"})
        if (towar.FindField(kolumna))
            FNowszeKolumny += AnsiString(" T.") + kolumna + ",\n";
}

AnsiString TSelectTowarow::Tekst(TSLVBuforTowarow::TJakiTekstSQLTowarow jaki, const AnsiString& warunek,
                                 const AnsiString& kolejnosc, int najwyzej) const
{
    const bool saNieaktywne = jaki == TSLVBuforTowarow::sqlNieaktywne && !FSkrocony;
    const bool saAktywne = jaki == TSLVBuforTowarow::sqlAktywne && !FSkrocony;
    AnsiString sql =
        "/* Bufor towarow - wczytywanie towarow */\n" +
        WstawDoSQL(FSkrocony      ? skrocony
                   : saNieaktywne ? nieaktywne
                                  : pelny,
                   {FPartie, FNowszeKolumny,
                    WstawDoSQL(notatki, {WstawDoSQL(FSilnik.liczbaNaTekst, {"T.NrDrukarki", "char(255)"})}), FMagazyny,
                    FParametry, WstawDoSQL(jednostkaCeny, {WstawDoSQL(FSilnik.liczbaNaTekst, {"T.JMId", "char(20)"})}),
                    FZdjecia, opakowania, wlasny, najwyzej < 0 ? "" : "top " + ToText(najwyzej) + " "});
    AnsiString gdzie = saAktywne ? "T.Aktywny <> 0" : saNieaktywne ? "T.Aktywny = 0" : "";
    if (!warunek.IsEmpty())
        gdzie += (gdzie.IsEmpty() ? "" : "\nand   ") + warunek;
    sql +=
        (gdzie.IsEmpty() ? "" : "where " + gdzie + "\n") + (kolejnosc.IsEmpty() ? "" : "order by " + kolejnosc + "\n");
    sql = Replace(sql, "\n", "\r\n");
    return FSilnik.limitNaKoncu ? TSLVBazaDanych::ZamienTopNaLimit(sql) : sql;
}

AnsiString TSLVBuforTowarow::TekstSQLTowarow(TJakiTekstSQLTowarow jaki, int towId)
{
    // One goods joins others that may still hold the parameters chosen before.
    const std::array<int, 5>& parametry =
        jaki == sqlJedenTowar && FPamiec->CzySaWiersze() ? FPamiec->Parametry : FUstawienia.Parametry;
    const TSelectTowarow select(*FBazaDanych, FOgraniczoneWczytywanie, FUstawienia.SumowaneMagazyny, parametry);
    if (jaki == sqlJedenTowar)
        return select.Tekst(jaki, "T.TowId = " + ToText(towId), "");
    if (jaki == sqlZmienione && FOdswiezanie.GetOd() >= 0.1)
        return select.Tekst(jaki, "T.Zmiana >= " + TdtTools(FOdswiezanie.GetOd()).ToDBField(10), "T.Zmiana");
    return select.Tekst(jaki);
}
