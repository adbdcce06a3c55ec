#include <limits>

#include "USLVDB.h"
#include "USlvTBuf.h"
#include "USlvTRes.h"
#include "bez_kompilacji.h"
#include "pamiec_towarow.h"
#include "postep_ladowania.h"
#include "rtl/Exceptions.h"
#include "select_towarow.h"
#include "tollib/TdtTools.h"
#include "typy_aplikacji.h"
#include "zapytanie.h"

namespace {

// Ways of loading, as connections name them.
constexpr int ladujPorzadki = 0, ladujAktywneNajpierw = 1, ladujAktywneBezPorzadkow = 3;

constexpr char poczatekKodow[] = "/* Bufor towarow - wczytywanie kodow dodatkowych */\r\n";

void DodajKod(TSLVBufTowIdxKodDod& kody, int towId, const TKMQuery& zapytanie)
{
    const AnsiString kod = Trim(zapytanie.FieldByName("KodDodatkowy")->GetAsString());
    if (!kod.IsEmpty())
        kody.AddCode(towId, kod);
}

// All codes of the goods in the statement, in place of those held. A goods without any has one row with null.
void PrzyjmijKody(TSLVBufTowIdxKodDod& kody, TKMQuery& zapytanie)
{
    TMacSetOfIntegers towary;
    for (zapytanie.First(); !zapytanie.GetEnd(); zapytanie.Next()) {
        const int towId = zapytanie.FieldByName("TowId")->GetAsInteger();
        if (!towary.Contains(towId)) {
            towary.Add(towId);
            kody.RemoveCodes(towId);
        }
        DodajKod(kody, towId, zapytanie);
    }
}

AnsiString SQLKodowZmienionych(const TSLVBazaDanych& baza, TDateTime od)
{
    const bool dawneZlaczenia = baza.FRodzajBazyDanych == SYBASE_ASE;    // it knows no "outer join"
    return AnsiString(poczatekKodow) + "select T.TowId, KD.Kod as KodDodatkowy\r\n" +
           (dawneZlaczenia ? "from Towar T, KodDod KD\r\nwhere T.TowId *= KD.TowId\r\nand   T.Zmiana >= "
                           : "from Towar T left outer join KodDod KD on (T.TowId = KD.TowId)\r\nwhere T.Zmiana >= ") +
           TdtTools(od).ToDBField(10) + "\r\n";
}

// Some engines fill fixed-length texts up with blanks.
void PoprawNrDrukarki(TMUpdatableQuery& zapytanie) { (*zapytanie.GetIncoming())[poleNrDrukarki].TrimEnds(); }

// The drivers hand over the first row of a statement only when they have the last: goods that come in parts let a
// program show how far the load is. Goods that are held already stay as they are.
void WczytajCzesciami(TPamiecTowarow& towary, const TSelectTowarow& select,
                      TSLVBuforTowarow::TJakiTekstSQLTowarow jakie, const std::function<void(int ile)>& postep)
{
    constexpr int czesc = 5000;
    TMUpdatableQuery& zapytanie = *towary.Zapytanie;
    int64_t ostatni = std::numeric_limits<int>::min();
    for (int ile = czesc, razem = 0; ile == czesc; razem += ile) {
        postep(razem);
        zapytanie.SetSQL(select.Tekst(jakie, "T.TowId > " + ToText(ostatni), "T.TowId", czesc));
        zapytanie.GetActive() ? zapytanie.OpenUpdates() : zapytanie.Open();
        PoprawNrDrukarki(zapytanie);
        const TMColumn& towId = (*zapytanie.GetIncoming())[poleTowId];
        ile = static_cast<int>(towId.GetCount());
        if (ile > 0)
            ostatni = towId.GetInteger(towId.GetCount() - 1);
        towary.PrzyjmijZmiany(true);
    }
}

}    // namespace

TSLVBuforTowarow::TSLVBuforTowarow(TComponent* wlasciciel, TSLVBazaDanych* baza)
    : TSLVBuforTowarow(wlasciciel, baza, std::make_unique<TPamiecTowarow>())
{
}

TSLVBuforTowarow::TSLVBuforTowarow(TComponent* wlasciciel, TSLVBazaDanych* baza, std::unique_ptr<TPamiecTowarow> pamiec)
    : TMCustomDBLink(wlasciciel), FUQTowary(pamiec->Zapytanie.get()), QAsort(pamiec->Slowniki.Zapytanie(slownikAsort)),
      QJM(pamiec->Slowniki.Zapytanie(slownikJM)),
      QJMCenyJednostkowej(pamiec->Slowniki.Zapytanie(slownikJMCenyJednostkowej)),
      QKategoria(pamiec->Slowniki.Zapytanie(slownikKategoria)), QKraj(pamiec->Slowniki.Zapytanie(slownikKraj)),
      FBazaDanych(baza), FPamiec(std::move(pamiec)), FOgraniczoneWczytywanie(baza->Aplikacja.wczytujeMniejTowarow),
      FUstawienia(*baza), FOdswiezanie(*baza)
{
    baza->PowiazQuery(FUQTowary);
    Open();
}

TSLVBuforTowarow::~TSLVBuforTowarow() { Close(); }

TMCustomResultSet* TSLVBuforTowarow::CreateResultSet(TKMQuery* query) { return new TSLVWynikListyTowarow(this, query); }

bool TSLVBuforTowarow::CzySaPorzadki() const
{
    const int strategia = FBazaDanych->FStrategiaLadowania;
    return !FOgraniczoneWczytywanie && (strategia == ladujPorzadki || strategia == ladujAktywneNajpierw);
}

void TSLVBuforTowarow::WczytajWszystko(TSLVSposobSortowaniaTowarow sposob, const TSLVPostep& postep, void* dane)
{
    const TCriticalSection::TGuard blokada(FSekcjaKrytyczna);
    FOdswiezanie.Laduj([&] { WczytajCalosc(sposob, {"SlvDB_USlvTBuf", postep, dane}); });
}

void TSLVBuforTowarow::WczytajZmiany(const TSLVPostep& postep, void* dane)
{
    const TCriticalSection::TGuard blokada(FSekcjaKrytyczna);
    if (!FOdswiezanie.CzyBylo() || (FPamiec->CzySaWiersze() && FOdswiezanie.CzyCzeka()))
        return;
    FOdswiezanie.Laduj([&] {
        const TPostepLadowania p("SlvDB_USlvTBuf", postep, dane);
        FOdswiezanie.CzyCzytacWszystko() || !FPamiec->CzySaWiersze() ? WczytajCalosc(sposobTowId, p) : WczytajNowsze(p);
    });
}

void TSLVBuforTowarow::WczytajCalosc(TSLVSposobSortowaniaTowarow sposob, const TPostepLadowania& postep)
{
    TPamiecTowarow nowe;
    FOdswiezanie.Calosc([&] {
        postep.Pokaz(postep.Tekst("FFnProgrFProgres", "Wczytywanie kategorii, asortymentów i jednostek miary..."));
        nowe.Parametry = FUstawienia.Parametry;
        nowe.Slowniki.Wczytaj(*FBazaDanych, nowe.Parametry);
        WczytajWiersze(nowe, postep);
        // Behind the goods: codes that change in between then belong to goods whose change the next refresh sees.
        if (!FOgraniczoneWczytywanie)
            for (TZapytanie kody(*FBazaDanych, AnsiString(poczatekKodow) +
                                                   "select TowId, Kod as KodDodatkowy from KodDod order by TowId\r\n");
                 !kody.GetEnd(); kody.Next())
                DodajKod(nowe.Kody, kody.GetFields(0)->GetAsInteger(), kody);
        if (CzySaPorzadki())
            ZalozPorzadki(nowe, sposob, postep);
    });
    FPamiec->Przejmij(nowe);
}

void TSLVBuforTowarow::WczytajWiersze(TPamiecTowarow& nowe, const TPostepLadowania& postep)
{
    const int strategia = FBazaDanych->FStrategiaLadowania;
    const bool aktywneNajpierw =
        !FOgraniczoneWczytywanie && (strategia == ladujAktywneNajpierw || strategia == ladujAktywneBezPorzadkow);
    const AnsiString wczytywanie = aktywneNajpierw ? postep.Tekst("str", "Wczytywanie aktywnych towarów")
                                                   : postep.Tekst("str_00001", "Wczytywanie towarów");
    postep.Pokaz(wczytywanie + "...");
    const TBezKompilacji bezKompilacji(*FBazaDanych);
    const TSelectTowarow select(*FBazaDanych, FOgraniczoneWczytywanie, FUstawienia.SumowaneMagazyny, nowe.Parametry);
    FBazaDanych->PowiazQuery(nowe.Zapytanie.get());
    WczytajCzesciami(nowe, select, aktywneNajpierw ? sqlAktywne : sqlWszystkie,
                     [&](int ile) { postep.Pokaz(wczytywanie + ": " + ToText(ile)); });
    if (!aktywneNajpierw)
        return;

    postep.Pokaz(postep.Tekst("FFnProgrFProgres_00001", "Doczytywanie najważniejszych pól towarów usuniętych..."));
    WczytajCzesciami(nowe, select, sqlNieaktywne, [&](int ile) {
        postep.Pokaz(postep.Tekst("str_00002", "Doczytywanie najważniejszych pól towarów usuniętych: ") + ToText(ile));
    });
}

void TSLVBuforTowarow::ZalozPorzadki(TPamiecTowarow& nowe, TSLVSposobSortowaniaTowarow sposob,
                                     const TPostepLadowania& postep)
{
    std::function<void(int)> pokaz = [&](int ile) {
        postep.Pokaz(postep.Tekst("FFnProgrFProgres_00002", "Zakładanie początkowych indeksów: ") + ToText(ile));
    };
    for (const TSLVSposobSortowaniaTowarow kolejny : {sposobNazwa, sposob})
        if (kolejny > 0 && kolejny < sposobowSortowania && kolejny != sposobKod)    // a list by code has a row for each
            nowe.Porzadki.Dodaj(nowe, nowe.Zapytanie->GetPlaces(), kolejny, std::exchange(pokaz, nullptr));
}

void TSLVBuforTowarow::WczytajNowsze(const TPostepLadowania& postep)
{
    TSlownikiTowarow slowniki;
    std::unique_ptr<TZapytanie> kody;
    const auto czytaj = [&] {
        postep.Pokaz(
            postep.Tekst("FFnProgrFProgres_00003", "Wczytywanie kategorii, asortymentów, krajów i jednostek miary..."));
        slowniki.Wczytaj(*FBazaDanych, FPamiec->Parametry);

        postep.Pokaz(postep.Tekst("FFnProgrFProgres_00005", "Wczytywanie zmienionych towarów..."));
        FOdswiezanie.CofnijDoSpoznionych(
            {"Towar", "TowId", "Kod, Nazwa, Stawka, Aktywny, CenaEw, CenaDet, CenaHurt, CenaNoc, CenaDod"}, *FUQTowary,
            [&](const TMRows& wiersze, size_t i) { return UstawSieNaTowarze(wiersze[0].AsInteger(i)); });
        OtworzZmiany(sqlZmienione, -1);
        const int ile = static_cast<int>(RowCount(*FUQTowary->GetIncoming()));
        postep.Wiersze(ile, [&](const AnsiString& n) {
            return postep.Tekst("str_00003", "Wczytywanie zmienionych towarów: ") + n;
        });

        if (!FOgraniczoneWczytywanie) {
            postep.Pokaz(postep.Tekst("FFnProgrFProgres_00004", "Wczytywanie zmian w kodach dodatkowych..."));
            kody = std::make_unique<TZapytanie>(*FBazaDanych, SQLKodowZmienionych(*FBazaDanych, FOdswiezanie.GetOd()));
        }
        postep.Wiersze(
            ile,
            [&](const AnsiString& n) {
                return postep.Tekst("str_00004", "Aktualizacja danych i indeksów: ") + n +
                       postep.Tekst("str_00005", " z ") + ToText(ile);
            },
            true);
    };
    FOdswiezanie.Nowsze(czytaj, [&] {    // here nothing asks the server or the program
        FPamiec->PrzejmijSlowniki(slowniki);
        if (kody)
            PrzyjmijKody(FPamiec->Kody, *kody);
        FPamiec->PrzyjmijZmiany();
    });
}

// The goods then wait in the query.
void TSLVBuforTowarow::OtworzZmiany(TJakiTekstSQLTowarow jakie, int towId)
{
    const TBezKompilacji bezKompilacji(*FBazaDanych);
    FUQTowary->SetSQL(TekstSQLTowarow(jakie, towId));
    FUQTowary->OpenUpdates();
    PoprawNrDrukarki(*FUQTowary);
}

void TSLVBuforTowarow::WczytajTowar(int towId, TDateTime kiedy)
{
    const TCriticalSection::TGuard blokada(FSekcjaKrytyczna);
    if (!FPamiec->CzySaWiersze() || towId < 0 || FOdswiezanie.CzyPrzeczytano(kiedy))
        return;
    FOdswiezanie.Laduj([&] {
        TSlownikiTowarow slowniki;
        slowniki.Wczytaj(*FBazaDanych, FPamiec->Parametry);
        OtworzZmiany(sqlJedenTowar, towId);
        if (!FOgraniczoneWczytywanie) {
            TZapytanie kody(*FBazaDanych,
                            AnsiString(poczatekKodow) +
                                "select TowId, Kod as KodDodatkowy from KodDod where TowId = " + ToText(towId));
            FPamiec->Kody.RemoveCodes(towId);
            PrzyjmijKody(FPamiec->Kody, kody);
        }
        FPamiec->PrzejmijSlowniki(slowniki);
        FPamiec->PrzyjmijZmiany();
    });
}
