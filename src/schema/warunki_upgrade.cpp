#include <vector>

#include "USLVDB.h"
#include "teksty.h"
#include "tollib/TxTools.h"
#include "zapytanie.h"

namespace {

// The one upgrade that needs newer software elsewhere in the shop network first.
constexpr int upgradeZWarunkami = 131;
constexpr char minimalnaWersja[] = "7.9.67.130";    // of the tills and of the replication
constexpr char nowaWersja[] = "7.9.131.x";
constexpr int dniReplikacji = 7;    // without a sign of life it counts as not in use

constexpr int pytanie = 0x41134;    // yes or no, no by default, above all windows
constexpr int informacja = 0x41030;

// What the installation tells of its network; a missing value is none.
constexpr char grupaSieci[] = "SiecSklepow";
constexpr char idCentrali[] = "Centrala";
constexpr char liczbaKas[] = "LiczbaKas";

struct TWartosc {
    bool jest;
    AnsiString tekst;
};

TWartosc PierwszaWartosc(TKMQuery& query, const AnsiString& sql, TWartosciSQL wartosci = {})
{
    query.Close();
    query.SetSQL(ZlozSQL(*query.GetLink(), sql, wartosci));
    query.Open();
    const TWartosc wartosc{!query.GetEnd(), query.GetEnd() ? AnsiString() : Trim(query.GetFields(0)->GetAsString())};
    query.Close();
    return wartosc;
}

AnsiString Konfig(TKMQuery& query, const char* grupa, const char* nazwa)
{
    return PierwszaWartosc(query, "select top 1 ParWartosc from Konfig where ParGrupa = {0} and ParNazwa = {1}",
                           {grupa, nazwa})
        .tekst;
}

// Only the third and the fourth number of a version count.
bool CzyNieStarsza(const AnsiString& wersja, const AnsiString& minimum)
{
    const auto liczby = [](const AnsiString& tekst) {
        const TxTools slowa(tekst);
        return std::pair(ToInt(slowa.SelectWord(2, '.'), 0), ToInt(slowa.SelectWord(3, '.'), 0));
    };
    return liczby(wersja) >= liczby(minimum);
}

// A version that nobody has written counts as new enough.
bool CzyZapisanaZgodna(TKMQuery& query, const AnsiString& sql, const AnsiString& nazwa, const AnsiString& minimum,
                       AnsiString& zapisana)
{
    const TWartosc wersja = PierwszaWartosc(query, sql, {nazwa});
    if (wersja.jest && CzyNieStarsza(wersja.tekst, minimum))
        return true;
    zapisana = wersja.tekst;
    return !wersja.jest;
}

// {0} stands for the lowest version that will do, {1} for the one in use, {2} for the program's new one. The language
// gives the text; what follows it stays.
struct TKawalek {
    const char *klucz, *tekst, *dalej = "";
};

struct TOkno {
    const char *kluczTytulu, *tytul;
    int rodzaj;
    std::vector<TKawalek> tekst;
};

struct TOstrzezenie {
    TOkno przedUpgrade, poZalogowaniu;
};

// clang-format off
const char zlaWersja[] = "Niezgodna wersja";
const char uzywana[] = "Aktualnie używana wersja: ";
const char kontynuowac[] = "Czy chcesz kontynuować?";

const TOstrzezenie replikacjaCentrali{
    {"YesTxToolsMsgBoxstrc_str", zlaWersja, pytanie, {
        {"TSLVBazaPokazKomstr_00002", "Przed przystąpieniem do aktualizacji programu należy\n"},
        {"TSLVBazaPokazKomstr_00003", "zaktualizować oprogramowanie do replikacji w sieci sklepów\n"},
        {"TSLVBazaPokazKomstr_00023", "Tarlow/JSlvRepl minimum do wersji ", "{0}.\n\n"},
        {"TSLVBazaPokazKomstr_00004", uzywana, "{1}\n\n"},
        {"TSLVBazaPokazKomstr_00005", kontynuowac}}},
    {"KomTxToolsMsgBoxstrc_str", zlaWersja, informacja, {
        {nullptr, "Nowa wersja programu {2} wymaga aktualizacji oprogramowania\n"},
        {"TSLVBazaPokazKomstr_00022", "do replikacji w sieci sklepów Tarlow/JSlvRepl minimum do wersji\n", "{0}.\n"},
        {"TSLVBazaPokazKomstr_00001", uzywana, "{1}\n\n"}}},
};
const TOstrzezenie kasy{
    {"YesTxToolsMsgBoxstrc_str_00001", zlaWersja, pytanie, {
        {"TSLVBazaPokazKomstr_00024", "Przed przystąpieniem do aktualizacji programu należy zaktualizować\n"},
        {"TSLVBazaPokazKomstr_00009", "oprogramowanie kasowe minimum do wersji ", "{0}.\n\n"},
        {"TSLVBazaPokazKomstr_00010", uzywana, "{1}\n\n"},
        {"TSLVBazaPokazKomstr_00025", kontynuowac}}},
    {"KomTxToolsMsgBoxstrc_str_00001", zlaWersja, informacja, {
        {nullptr, "Nowa wersja programu  {2} wymaga aktualizacji oprogramowania\n"},
        {"TSLVBazaPokazKomstr_00007", "kasowego minimum do wersji ", "{0}.\n"},
        {"TSLVBazaPokazKomstr_00008", uzywana, "{1}.\n"}}},
};
const TOstrzezenie replikacjaSklepu{
    {"YesTxToolsMsgBoxstrc_str_00002", zlaWersja, pytanie, {
        {"TSLVBazaPokazKomstr_00026", "Przed przystąpieniem do aktualizacji programu należy\n"},
        {"TSLVBazaPokazKomstr_00014", "zaktualizować oprogramowanie do replikacji w sieci sklepów\n"},
        {"TSLVBazaPokazKomstr_00015", "Tarlow/JSlvRepl minimum do wersji ", "{0}.\n\n"},
        {"TSLVBazaPokazKomstr_00016", uzywana, "{1}\n\n"},
        {"TSLVBazaPokazKomstr_00027", kontynuowac}}},
    {"KomTxToolsMsgBoxstrc_str_00002", zlaWersja, informacja, {
        {nullptr, "Nowa wersja programu {2} wymaga aktualizacji oprogramowania\n"},
        {"TSLVBazaPokazKomstr_00012", "do replikacji w sieci sklepów Tarlow/JSlvRepl minimum do wersji ", "{0}\n"},
        {"TSLVBazaPokazKomstr_00013", uzywana, "{1}\n\n"}}},
};
const TOkno nieodwracalne{"YesTxToolsMsgBoxstrc_str_00003", "Operacja nieodwracalna", pytanie, {
    {"TSLVBazaPokazKomstr_00017", "Uruchomienie tej wersji programu wymaga wykonania akcji przepisania "},
    {"TSLVBazaPokazKomstr_00018", "pewnych informacji w bazie danych Selvane 7 aby mogły być "},
    {"TSLVBazaPokazKomstr_00019", "poprawnie interpretowane przez oprogramowanie.\n\n"},
    {"TSLVBazaPokazKomstr_00020", "WYKONANIE TEJ OPERACJI  NIE  JEST ODWRACALNE\n\n"},
    {"TSLVBazaPokazKomstr_00021", "Zaleca się przynajmniej wykonanie zapasowej kopii bazy danych.\n\n\nKontynuować?"}}};
// clang-format on

bool Pokaz(const TOkno& okno, const AnsiString& uzywanaWersja)
{
    AnsiString tekst;
    for (const TKawalek& kawalek : okno.tekst)
        if (!uzywanaWersja.IsEmpty() || AnsiString(kawalek.dalej).Find("{1}") < 0)
            tekst += (kawalek.klucz ? TekstBazy(kawalek.klucz, kawalek.tekst) : kawalek.tekst) + kawalek.dalej;
    tekst = Replace(Replace(Replace(tekst, "{0}", minimalnaWersja), "{1}", uzywanaWersja), "{2}", nowaWersja);
    return TxTools::MsgBox(tekst, TekstBazy(okno.kluczTytulu, okno.tytul), okno.rodzaj) == IDYES;
}

// False only when the user declines the upgrade.
bool Ostrzez(const TOstrzezenie& ostrzezenie, bool tylkoInformacja, const AnsiString& uzywanaWersja)
{
    if (!tylkoInformacja)
        return Pokaz(ostrzezenie.przedUpgrade, uzywanaWersja);
    if (!TSLVBazaDanych::SprawdzCzySaAutoNaprawyZCmdLine())
        Pokaz(ostrzezenie.poZalogowaniu, uzywanaWersja);
    return true;
}

bool CzyStaraReplikacja(TSLVBazaDanych& baza, TKMQuery& query, const char* klucz, AnsiString& uzywanaWersja)
{
    return !TSLVBazaDanych::CzyWersjaReplikacjiZgodna(&query, upgradeZWarunkami, klucz, minimalnaWersja,
                                                      uzywanaWersja) &&
           !TSLVBazaDanych::CzyDzialalOstanioSlvReplNaTejBazie(&baza, dniReplikacji);
}

bool SprawdzSklep(TSLVBazaDanych& baza, TKMQuery& query, bool tylkoInformacja)
{
    AnsiString wersja;
    if (!TSLVBazaDanych::CzyWersjaPOSZgodna(&query, upgradeZWarunkami, "PosVersion", minimalnaWersja, wersja) &&
        TSLVBazaDanych::CzyJestWBazieAktywnaKasaVANTOR7(&query) && !Ostrzez(kasy, tylkoInformacja, wersja))
        return false;

    wersja = "";
    const bool wSieci = TSLVBazaDanych::IleSklepowWSieci(&query) > 0 && !Konfig(query, "Firma", "NrSklepu").IsEmpty() &&
                        !Konfig(query, grupaSieci, idCentrali).IsEmpty();
    return !wSieci || !CzyStaraReplikacja(baza, query, "JSlvRepl%Version", wersja) ||
           Ostrzez(replikacjaSklepu, tylkoInformacja, wersja);
}

bool SprawdzCentrale(TSLVBazaDanych& baza, TKMQuery& query, bool tylkoInformacja)
{
    AnsiString wersja;
    return !CzyStaraReplikacja(baza, query, "TarlowVersion", wersja) ||
           Ostrzez(replikacjaCentrali, tylkoInformacja, wersja);
}

}    // namespace

bool TSLVBazaDanych::PokazKomunikatPrzedUpgradeJesliTrzeba(TSLVBazaDanych* baza, int numer, bool tylkoInformacja)
{
    if (numer != upgradeZWarunkami)
        return true;
    TKMQuery query;
    baza->PowiazQuery(&query);
    const bool zgoda = CzyToCentrala(&query) ? SprawdzCentrale(*baza, query, tylkoInformacja)
                                             : SprawdzSklep(*baza, query, tylkoInformacja);
    return zgoda && (tylkoInformacja || Pokaz(nieodwracalne, ""));
}

bool TSLVBazaDanych::CzyToCentrala(TKMQuery* query)
{
    return PierwszaWartosc(*query, "select top 1 SklepId from SklepKontr").jest;
}

int TSLVBazaDanych::IleSklepowWSieci(TKMQuery* query)
{
    return ToInt(PierwszaWartosc(*query, "select count(*) from Sklep").tekst, 0);
}

bool TSLVBazaDanych::CzyJestWBazieAktywnaKasaVANTOR7(TKMQuery* query)
{
    return PierwszaWartosc(*query, R"(SELECT TOP 1 KasaId FROM Kasa WHERE Aktywny = 1 AND Typ IN)"
                                   R"(('DF_Vantor_7', 'DF_VNTG', 'DF_VNTM', 'DF_VNTN', 'DF_VNTP', 'KS_VantorPremium'))")
               .jest &&
           ToInt(Konfig(*query, grupaSieci, liczbaKas), 0) > 0;
}

bool TSLVBazaDanych::CzyWersjaPOSZgodna(TKMQuery* query, int numer, const AnsiString& wzorzec,
                                        const AnsiString& minimum, AnsiString& zapisana)
{
    return numer != upgradeZWarunkami ||
           CzyZapisanaZgodna(*query,
                             "select top 1 ParWartosc from Konfig where ParGrupa = 'Sesja' and ParNazwa like {0} "
                             "order by ParNazwa desc",
                             wzorzec, minimum, zapisana);
}

// A shop's replication writes its version under the shop's number, the head office's server under its own name.
bool TSLVBazaDanych::CzyWersjaReplikacjiZgodna(TKMQuery* query, int numer, const AnsiString& klucz,
                                               const AnsiString& minimum, AnsiString& zapisana)
{
    if (numer != upgradeZWarunkami)
        return true;
    AnsiString nazwa = "TarlowVersion";
    if (klucz.Find("JSlvRepl") >= 0) {
        const AnsiString nrSklepu = Konfig(*query, "Firma", "NrSklepu");
        if (nrSklepu.IsEmpty() || nrSklepu == "0")
            return true;
        nazwa = "JSlvRepl_" + nrSklepu + "_Version";
    }
    return CzyZapisanaZgodna(*query, "select top 1 ParWartosc from Konfig where ParGrupa = 'Sesja' and ParNazwa = {0}",
                             nazwa, minimum, zapisana);
}

bool TSLVBazaDanych::CzyDzialalOstanioSlvReplNaTejBazie(TSLVBazaDanych* baza, int dni)
{
    return !TZapytanie(*baza, "-- Sprawdzam czy pracuje SLVRepl\r\n"
                              "SELECT TOP 1 1 AS JestSLVRepl FROM Zmiana WHERE SesjaId = "
                              "(SELECT TOP 1 SesjaId FROM Sesja WHERE TypAplikacji = 6 ORDER BY SesjaId DESC) "
                              "AND Czas >= " +
                                  baza->DateAdd("GETDATE()", ToText(-dni), false))
                .GetEnd();
}
