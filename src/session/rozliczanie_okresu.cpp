#include <optional>

#include "USLVDBEr.h"
#include "nazwy_w_bazie.h"
#include "obok_transakcji.h"
#include "silniki.h"
#include "tollib/TMConfig.h"
#include "tollib/TdtTools.h"
#include "transakcja.h"
#include "ustawienia_w_bazie.h"
#include "zapytanie.h"
#include "zmiana_kluczy.h"

namespace {

constexpr char grupa[] = "OchronaRozlDnia";
constexpr TDateTime najwczesniejsza = 0.1;    // anything below means no date

// ---- One workstation after the other

// Where a serializable transaction also locks the settings beside these: nobody waits for a program that changes those.
template <class TPraca>
void PodKluczem(TSLVBazaDanych& baza, TPraca praca)
{
    std::optional<TZmianaKluczy> zmiana;
    {
        const TBezOchronyOdczytu bezOchrony(baza);
        zmiana.emplace(*baza.FLinkGlowny, baza.FRodzajBazyDanych);
    }
    zmiana->Zajmij(grupa);
    if (!baza.FTylkoDoOdczytu)    // a host's open transaction takes no key, so its end is waited for at the rows
        TZapytanie(baza, "select ParNazwa from Konfig where ParGrupa = 'OchronaRozlDnia' for update");
    if (praca())
        zmiana->Koniec();
}

// The work answers whether it has written something. In the caller's open transaction it runs as it is.
template <class TPraca>
void JedenPoDrugim(TSLVBazaDanych& baza, TPraca praca, const char* izolacja)
{
    if (MaTransakcje(*baza.FLinkGlowny)) {
        praca();
        return;
    }
    PowtarzajPoKolizji(*baza.FLinkGlowny, [&] {
        if (baza.Silnik().zwolnijKlucz)
            return PodKluczem(baza, praca);
        TTransakcja transakcja(baza);
        if (izolacja) {
            const TBezOchronyOdczytu bezOchrony(baza);
            baza.ExecSQL(izolacja);
        }
        if (praca())
            transakcja.Koniec();
    });
}

template <class TPraca>
void JedenPoDrugim(TSLVBazaDanych& baza, TPraca praca)
{
    JedenPoDrugim(baza, praca, baza.Silnik().izolacjaWTransakcji);
}

// ---- The settlement that runs

struct TRozliczanie {
    int SesjaId = -1;    // none runs
    int Zmiana = 0;
    TDateTime NowaData = 0, Start = 0, Podtrzymanie = 0, Teraz = 0;
    bool PustaGrupa = true;
};

constexpr char wpisyORozliczaniu[] =
    "select ParNazwa from Konfig where ParGrupa = 'OchronaRozlDnia' and left(ParNazwa, 5) = 'Teraz'";
constexpr char ileRozliczen[] =
    "select count(*) from Konfig where ParGrupa = 'OchronaRozlDnia' and ParNazwa = 'TerazSesja'";

TDateTime Data(const AnsiString& zapisana)
{
    TdtTools data;
    data.FromString(Trim(zapisana), 13);
    return data.Value();
}

TRozliczanie Rozliczanie(TSLVBazaDanych& baza)
{
    TMConfig wpisy;
    TRozliczanie r{.Teraz = baza.PobierzCzasSerwera()};
    baza.WczytajKonfiguracje(&wpisy, grupa, false);
    const auto liczba = [&](const char* nazwa, int gdyBrak) { return ToInt(wpisy.GetValue(nazwa), gdyBrak); };
    const auto data = [&](const char* nazwa) {
        const TMCfgParam* wpis = wpisy.FindParam(nazwa);
        return wpis ? Data(wpis->GetValue()) : 0;
    };
    r.PustaGrupa = wpisy.Params.GetCount() == 0;
    r.SesjaId = liczba("TerazSesja", -1);
    r.Zmiana = liczba("TerazZmianaO", 0);
    r.NowaData = DateOf(data("TerazNowaData"));
    r.Start = data("TerazStart");
    r.Podtrzymanie = data("TerazPodtrzymanie");
    return r;
}

bool CzyNasze(const TSLVBazaDanych& baza, const TRozliczanie& r)
{
    return r.SesjaId >= 0 && r.SesjaId == baza.FSesjaId;
}

// ---- The hold on settlements that start by themselves

constexpr TUstawienie blokadaDo = {grupa, "BlokadaDo"};
constexpr char odczytBlokady[] = R"(
    select getdate() as Teraz, ParWartosc
    from Konfig
    where ParGrupa = 'OchronaRozlDnia' and ParNazwa = 'BlokadaDo')";

}    // namespace

void TSLVBazaDanych::PoczatekRozliczaniaOkresu(int zmiana, TDateTime nowaData)
{
    if (!GetPolaczenieAktywne() || FSesjaId < 0)
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
    if (FTylkoDoOdczytu)
        throw ESLVDBError(bladTylkoDoOdczytu, "", nullptr);
    const auto rozpocznij = [&] {
        // Where everyday transactions don't exclude each other, a host's own neither: who comes second waits for the
        // end of the first one's transaction, and reads behind it.
        if (Silnik().izolacjaWTransakcji)
            ZajmijKlucz(*FLinkGlowny, Silnik(), grupa);
        const TRozliczanie trwajace = Rozliczanie(*this);
        if (trwajace.SesjaId >= 0)
            throw ESLVDBError(bladTrwaRozliczanie, "", nullptr);
        // Damaged ones. Where there were none, they would be those of a host's transaction that has just ended.
        if (!Silnik().zwolnijKlucz || !trwajace.PustaGrupa)
            UsunWpisyORozliczaniuOkresuWTransakcji();
        const AnsiString teraz = TdtTools(trwajace.Teraz).ToString(13);
        DodajUstawienie(*this, {grupa, "TerazSesja"}, ToText(FSesjaId));
        DodajUstawienie(*this, {grupa, "TerazStart"}, teraz);
        DodajUstawienie(*this, {grupa, "TerazPodtrzymanie"}, teraz);
        DodajUstawienie(*this, {grupa, "TerazZmianaO"}, ToText(zmiana));
        DodajUstawienie(*this, {grupa, "TerazNowaData"}, TdtTools(nowaData).ToString(13));
        // A host's open transaction may have started one, while this one waited for its end to add the rows.
        if (Silnik().zwolnijKlucz && LiczbaSQL(*this, ileRozliczen) > 1)
            throw ESLVDBError(bladTrwaRozliczanie, "", nullptr);
        return true;
    };
    // MariaDB's keys don't end with a transaction, but with the connection beside it.
    if (GetCzyWTransakcji() && Silnik().zwolnijKlucz)
        ObokTransakcji(*FLinkGlowny, FRodzajBazyDanych, [&](TMCustomDBLink& obok) {
            if (&obok != FLinkGlowny.get())
                ZajmijKlucz(obok, Silnik(), grupa);
        });
    JedenPoDrugim(*this, rozpocznij, nullptr);
}

void TSLVBazaDanych::PodtrzymanieRozliczaniaOkresu()
{
    JedenPoDrugim(*this, [&] {
        const TRozliczanie trwajace = Rozliczanie(*this);
        if (!CzyNasze(*this, trwajace))
            throw ESLVDBError(bladPrzerwaneRozliczanie, "", nullptr);
        ZmienUstawienie(*this, {grupa, "TerazPodtrzymanie"}, TdtTools(trwajace.Teraz).ToString(13));
        return true;
    });
}

void TSLVBazaDanych::KoniecRozliczaniaOkresu()
{
    JedenPoDrugim(*this, [&] {
        const bool nasze = CzyNasze(*this, Rozliczanie(*this));
        if (nasze)
            UsunWpisyORozliczaniuOkresuWTransakcji();
        return nasze;
    });
}

void TSLVBazaDanych::AwaryjnieUbijRozliczanieOkresu()
{
    JedenPoDrugim(*this, [&] {
        UsunWpisyORozliczaniuOkresuWTransakcji();
        return true;
    });
}

void TSLVBazaDanych::UsunWpisyORozliczaniuOkresuWTransakcji()
{
    if (!Silnik().zwolnijKlucz) {
        ExecSQL("delete from Konfig where ParGrupa = 'OchronaRozlDnia' and ParNazwa like 'Teraz%'");
        return;
    }
    // A range of names would lock the row behind it as well, and wait for a program that is just changing that one.
    // Without the limit the engine may go through the whole table, and wait at any row.
    std::vector<AnsiString> nazwy;
    for (TZapytanie wpis(*this, wpisyORozliczaniu); !wpis.GetEnd(); wpis.Next())
        nazwy.push_back(wpis.GetFields(0)->GetAsString());
    for (const AnsiString& nazwa : nazwy)
        WykonajSQL(*this, "delete from Konfig where ParGrupa = {0} and ParNazwa = {1} limit 1", {grupa, nazwa});
}

bool TSLVBazaDanych::CzyTrwaRozliczanieOkresu(int& zmiana, TDateTime& nowaData, int& sesjaId, TDateTime& start,
                                              TDateTime& podtrzymanie, TDateTime& teraz)
{
    const TRozliczanie r = Rozliczanie(*this);
    zmiana = r.Zmiana;
    nowaData = r.NowaData;
    sesjaId = r.SesjaId;
    start = r.Start;
    podtrzymanie = r.Podtrzymanie;
    teraz = r.Teraz;
    return sesjaId >= 0;
}

bool TSLVBazaDanych::CzyJestBlokadaAutomatycznegoRozliczaniaOkresu(TDateTime& doKiedy)
{
    doKiedy = 0;
    const TZapytanie blokada(*this, odczytBlokady);
    if (blokada.GetEnd())
        return false;
    const AnsiString zapisana = blokada.FieldByName("ParWartosc")->GetAsString();
    const TDateTime koniec = Data(zapisana);
    if (koniec > blokada.FieldByName("Teraz")->GetAsDateTime())
        doKiedy = koniec;
    else if (!FTylkoDoOdczytu)    // only this waits for others; it leaves another one that was set meanwhile
        JedenPoDrugim(*this, [&] {
            WykonajSQL(*this, "delete from Konfig where ParGrupa = {0} and ParNazwa = 'BlokadaDo' and ParWartosc = {1}",
                       {grupa, zapisana});
            return true;
        });
    return doKiedy >= najwczesniejsza;
}

void TSLVBazaDanych::UstawBlokadeAutomatycznegoRozliczaniaOkresu(TDateTime doKiedy)
{
    const AnsiString nowa = doKiedy < najwczesniejsza ? AnsiString() : TdtTools(doKiedy).ToString(13);
    JedenPoDrugim(*this, [&] {
        const TZapytanie blokada(*this, odczytBlokady);
        const bool jest = !blokada.GetEnd();
        if (jest == !nowa.IsEmpty() && nowa == Trim(blokada.FieldByName("ParWartosc")->GetAsString()))
            return false;
        if (!jest)
            DodajUstawienie(*this, blokadaDo, nowa);
        else if (nowa.IsEmpty())
            UsunUstawienie(*this, blokadaDo);
        else
            ZmienUstawienie(*this, blokadaDo, nowa);
        return true;
    });
}
