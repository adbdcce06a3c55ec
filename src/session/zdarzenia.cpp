#include <algorithm>

#include "USLVDBEr.h"
#include "USlvSt73.h"
#include "silniki.h"
#include "tollib/TdtTools.h"
#include "ustawienia_w_bazie.h"
#include "zapis_sesji.h"
#include "zapytanie.h"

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

}    // namespace

// The session is read once the entry's transaction is open: till then, another thread may be bringing it back.
int TSLVBazaDanych::WewnZarejestrujZdarzenie(const int& sesjaId, int akcja, const AnsiString& tekst, TSLVTabela tabela,
                                             int id, int sklepId, const AnsiString& komentarz, bool zwrocId)
{
    const bool dotyczyRekordu = tabela != bezTabeli && id >= 0;
    const bool poUpgradzie = CzyUpgradeWykryty(upgradeZapisowMonitoringu);
    const bool rekordOsobno = dotyczyRekordu && !poUpgradzie;

    return PowtarzajPoKolizji(*FLinkGlowny, [&] {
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
    });
}

// All workstations change the one row, so this is a transaction of its own, and a short one. Who finds another one at
// it leaves it to that one.
void TSLVBazaDanych::WewnSprawdzZegar()
{
    const uint32_t teraz = Ticks();
    if (FTickSprawdzeniaZegara != 0 && teraz - FTickSprawdzeniaZegara < przerwaSprawdzaniaZegara)
        return;
    FZegarPoTransakcji = GetCzyWTransakcji();
    if (FZegarPoTransakcji)
        return;
    FTickSprawdzeniaZegara = teraz;

    const TBezLogu bezLogu(*this);
    const AnsiString bezCzekania = Silnik().bezCzekania;
    try {
        TZapisSesji zapis(*this);
        TZapytanie wpis(*this, bezCzekania + R"(
            select ParWartosc from Konfig where ParGrupa = 'Monitoring' and ParNazwa = 'OstatniWpis')");
        const TDateTime poprzedni = wpis.GetEnd() ? 0 : DataZTekstu(wpis.GetFields(0)->GetAsString());
        const TDateTime czas = PobierzCzasSerwera();
        const AnsiString nowy = TdtTools(czas).ToString(13);
        if (wpis.GetCount() == 1) {
            WykonajSQL(*this, bezCzekania + R"(
                update Konfig set ParWartosc = {0} where ParGrupa = 'Monitoring' and ParNazwa = 'OstatniWpis')",
                       {nowy});
        } else {    // none yet, or two of workstations that began at the same moment
            ExecSQL(bezCzekania + R"(
                delete from Konfig where ParGrupa = 'Monitoring' and ParNazwa = 'OstatniWpis')");
            WykonajSQL(*this, bezCzekania + R"(
                insert into Konfig (ParGrupa, ParNazwa, ParWartosc) values ('Monitoring', 'OstatniWpis', {0}))",
                       {nowy});
        }
        if (poprzedni > czas)
            WykonajSQL(*this, bezCzekania + wpisSprzedUpgradu,
                       {FSesjaId, akcjaZegarCofniety, bezTabeli, TdtTools(poprzedni).ToString(13)});
        zapis.Koniec();
    } catch (const Exception&) {
    }
}

int TSLVBazaDanych::RejestrujZmiane(int akcja, const AnsiString& tekst, TSLVTabela tabela, int id, int sklepId,
                                    const AnsiString& komentarz)
{
    if (!GetPolaczenieAktywne())
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);

    WewnSprawdzZegar();
    return WewnZarejestrujZdarzenie(FSesjaId, akcja, tekst, tabela, id, sklepId, komentarz, true);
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
    if (najwczesniejsza != 0 && dokument.CompareDate(najwczesniejsza) >= 0)
        return;
    // Another workstation may have stored an earlier one since.
    WykonajSQL(*this, R"(
        update Konfig set ParWartosc = {0}
        where ParGrupa = 'Monitoring' and ParNazwa = 'PoprzedniaDataDok'
          and (ParWartosc is null or ParWartosc = {1} or ParWartosc > {0}))",
               {dokument.ToString(13).Substring(0, 8), *zapisana});
}
