#include <algorithm>

#include "USLVDBEr.h"
#include "USlvSt73.h"
#include "tollib/TdtTools.h"
#include "ustawienia_w_bazie.h"
#include "zapis_sesji.h"
#include "zapytanie.h"
#include "zmiana_kluczy.h"

namespace {

constexpr int akcjaZegarCofniety = 0;
constexpr int najdluzszyTekst = 255, najdluzszyDawnyTekst = 120;    // before structure change 1322
constexpr int upgradeZapisowMonitoringu = 90;    // older upgrade: since then an entry itself names its record and shop
constexpr uint32_t przerwaSprawdzaniaZegara = 60000;    // milliseconds

constexpr char wpis[] = R"(
    insert into Zmiana (SesjaId, Czas, Akcja, Tabela, Tekst, SklepId, TabId)
    select {0}, getdate(), {1}, {2}, {3}, {4}, {5})";
constexpr char wpisSprzedUpgradu[] = R"(
    insert into Zmiana (SesjaId, Czas, Akcja, Tabela, Tekst)
    select {0}, getdate(), {1}, {2}, {3})";

TWartoscSQL IdAlboNull(int id) { return id >= 0 ? TWartoscSQL(id) : TWartoscSQL(); }

// As much as the column holds: PostgreSQL would refuse more, and the work that the entry belongs to with it.
AnsiString TekstWpisu(TSLVBazaDanych& baza, const AnsiString& tekst)
{
    const AnsiString wynik = Trim(Trim(tekst).Substring(0, najdluzszyTekst));
    if (wynik.Length() <= najdluzszyDawnyTekst || baza.CzyBylUpgradeStruktury_7_3(1322))
        return wynik;
    const int miejsce =
        TStruktura::SprawdzRozmiarKolumnyVarchar(baza.FLinkGlowny.get(), baza.FRodzajBazyDanych, "Tekst", "Zmiana");
    return Trim(wynik.Substring(0, std::max(miejsce, najdluzszyDawnyTekst)));
}

// 0 when the text holds no date.
TDateTime DataZTekstu(const AnsiString& tekst)
{
    try {
        TdtTools data;
        data.FromString(tekst, 13);
        return data.Value();
    } catch (const EConvert&) {
        return 0;
    }
}

constexpr char ostatniWpis[] =
    "select ParWartosc from Konfig where ParGrupa = 'Monitoring' and ParNazwa = 'OstatniWpis'";

// All workstations change the one row, so this is a transaction of its own, and a short one. Who finds another one at
// it leaves it to that one.
void ZapiszCzasWpisu(TMCustomDBLink& link, int rodzajBazy, int ile, const AnsiString& czas)
{
    const char* const pominZajete = ZnajdzSilnik(rodzajBazy)->pominZajete;
    TZmianaKluczy transakcja(link, rodzajBazy);
    if (pominZajete && ile > 0 && TZapytanie(link, ostatniWpis + AnsiString(pominZajete)).GetCount() < ile)
        return;
    if (ile == 1) {    // not deleted and added again: on MariaDB workstations would lock each other out
        WykonajSQL(link,
                   "update Konfig set ParWartosc = {0} where ParGrupa = 'Monitoring' and ParNazwa = 'OstatniWpis'",
                   {czas});
    } else {    // none yet, or two of workstations that began at the same moment
        link.ExecSQL("delete from Konfig where ParGrupa = 'Monitoring' and ParNazwa = 'OstatniWpis'");
        WykonajSQL(link,
                   "insert into Konfig (ParGrupa, ParNazwa, ParWartosc) values ('Monitoring', 'OstatniWpis', {0})",
                   {czas});
    }
    transakcja.Koniec();
}

// The time that stood there, when the server's clock has gone back behind it; else 0.
TDateTime SprawdzZegar(TSLVBazaDanych& baza, TMCustomDBLink& link)
{
    TZapytanie wpis(link, ostatniWpis);
    const TDateTime poprzedni = wpis.GetEnd() ? 0 : DataZTekstu(wpis.GetFields(0)->GetAsString());
    const TDateTime teraz = TZapytanie(link, "select getdate() as Teraz").FieldByName("Teraz")->GetAsDateTime();
    ZapiszCzasWpisu(link, baza.FRodzajBazyDanych, wpis.GetCount(), TdtTools(teraz).ToString(13));
    return poprzedni > teraz ? poprzedni : TDateTime(0);
}

// For a moment beside the main link. Those for borrowing are the program's: its threads may be at them just now.
std::unique_ptr<TMOdbcLink> DrugiLink(TSLVBazaDanych& baza)
{
    auto link = std::make_unique<TMOdbcLink>();
    link->SetDataSourceName(baza.FLinkGlowny->GetDataSourceName());
    link->SetConnectionTimeout(baza.FLinkGlowny->GetConnectionTimeout());
    link->SetQueryTimeout(baza.FLinkGlowny->GetQueryTimeout());
    baza.PrzygotujLinkPrzedPolaczeniem(link.get());
    link->Open();
    if (const char* limit = baza.Silnik().limitCzekania)    // the main link may hold the row's place, and waits for us
        WykonajSQL(*link, limit, {1});
    return link;
}

// The same at most once a minute. Others must not wait for the caller's open transaction, so a second link does it
// then. The caller's work never fails for it.
TDateTime CofnietyZegar(TSLVBazaDanych& baza)
{
    const uint32_t teraz = Ticks(), poprzednio = baza.FTickSprawdzeniaZegara;
    if (poprzednio != 0 && teraz - poprzednio < przerwaSprawdzaniaZegara)
        return 0;
    baza.FTickSprawdzeniaZegara = teraz;
    try {
        const std::unique_ptr<TMOdbcLink> drugi = baza.GetCzyWTransakcji() ? DrugiLink(baza) : nullptr;
        return SprawdzZegar(baza, drugi ? *drugi : *baza.FLinkGlowny);
    } catch (const Exception&) {
        return 0;
    }
}

}    // namespace

int TSLVBazaDanych::WewnZarejestrujZdarzenie(int sesjaId, int akcja, const AnsiString& tekst, TSLVTabela tabela, int id,
                                             int sklepId, const AnsiString& komentarz, bool zwrocId)
{
    const bool dotyczyRekordu = tabela != bezTabeli && id >= 0;
    const bool poUpgradzie = CzyUpgradeWykryty(upgradeZapisowMonitoringu);
    const bool rekordOsobno = dotyczyRekordu && !poUpgradzie;

    TZapisSesji zapis(*this);
    WykonajSQL(*this, poUpgradzie ? wpis : wpisSprzedUpgradu,
               {sesjaId, akcja, tabela, TekstWpisu(*this, tekst), IdAlboNull(dotyczyRekordu ? sklepId : -1),
                IdAlboNull(dotyczyRekordu ? id : -1)});
    const int zmId = zwrocId || rekordOsobno || !komentarz.IsEmpty() ? PobierzAutoId() : -1;
    if (rekordOsobno)
        WykonajSQL(*this, "insert into ZmianaTabeli (ZmId, Id) values ({0}, {1})", {zmId, id});
    if (!komentarz.IsEmpty())
        WykonajSQL(*this, "insert into Komentarz (ZmId, Opis) values ({0}, {1})", {zmId, {komentarz, 255}});
    zapis.Koniec();
    return zmId;
}

int TSLVBazaDanych::RejestrujZmiane(int akcja, const AnsiString& tekst, TSLVTabela tabela, int id, int sklepId,
                                    const AnsiString& komentarz)
{
    if (!GetPolaczenieAktywne())
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);

    const TBezOchronyOdczytu bezOchrony(*this);
    const TDateTime cofniety = CofnietyZegar(*this);
    TTransakcja transakcja(*this, TTransakcja::WlasnaAlboOtwarta);
    if (cofniety != 0)
        WewnZarejestrujZdarzenie(FSesjaId, akcjaZegarCofniety, TdtTools(cofniety).ToString(13), bezTabeli, -1, -1, "",
                                 false);
    const int zmId = WewnZarejestrujZdarzenie(FSesjaId, akcja, tekst, tabela, id, sklepId, komentarz, true);
    transakcja.Koniec();
    return zmId;
}

void TSLVBazaDanych::RejestrujZmianeSzybko(int akcja, const AnsiString& tekst, TSLVTabela tabela, int id, int sklepId)
{
    if (!GetPolaczenieAktywne())
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
    WewnZarejestrujZdarzenie(FSesjaId, akcja, tekst, tabela, id, sklepId, "", false);
}

void TSLVBazaDanych::EwentualnieZapiszWczesniejszaDateDokWTransakcji(TDateTime dataDokumentu, TDateTime dataOdniesienia)
{
    const TdtTools dokument(dataDokumentu);
    if (FStanPoprzedniejDatyDok < 0 || dokument.CompareDate(dataOdniesienia) >= 0)
        return;

    constexpr TUstawienie poprzednia = {"Monitoring", "PoprzedniaDataDok"};
    const std::optional<AnsiString> zapisana = OdczytajUstawienie(*this, poprzednia);
    FStanPoprzedniejDatyDok = zapisana ? 1 : -1;
    if (!zapisana)
        return;
    const TDateTime najwczesniejsza = DataZTekstu(*zapisana);
    if (najwczesniejsza == 0 || dokument.CompareDate(najwczesniejsza) < 0)
        ZmienUstawienie(*this, poprzednia, dokument.ToString(13).Substring(0, 8));
}
