#include "USLVDB.h"
#include "USlvTBuf.h"
#include "USlvTRes.h"
#include "bez_kompilacji.h"
#include "pamiec_towarow.h"
#include "postep_ladowania.h"
#include "rtl/Exceptions.h"
#include "tollib/TdtTools.h"
#include "typy_aplikacji.h"
#include "zapytanie.h"

namespace {

// Ways of loading, as connections name them.
constexpr int ladujPorzadki = 0, ladujAktywneNajpierw = 1, ladujAktywneBezPorzadkow = 3;
constexpr int sposobNazwa = 6, sposobKod = 8;

// Changes are stamped when they are made, but seen when their transaction ends.
constexpr TDateTime najdluzszaTransakcja = Minutes(10);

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
void PoprawNrDrukarki(TMUpdatableQuery& zapytanie)
{
    (*zapytanie.GetIncoming())[poleNrDrukarki].TrimEnds();
}

}    // namespace

TSLVBuforTowarow::TSLVBuforTowarow(TComponent* wlasciciel, TSLVBazaDanych* baza)
    : TSLVBuforTowarow(wlasciciel, baza, std::make_unique<TPamiecTowarow>())
{
}

TSLVBuforTowarow::TSLVBuforTowarow(TComponent* wlasciciel, TSLVBazaDanych* baza, std::unique_ptr<TPamiecTowarow> pamiec)
    : TMCustomDBLink(wlasciciel), FUQTowary(pamiec->Zapytanie.get()),
      QAsort(pamiec->Slowniki.Zapytanie(slownikAsort)), QJM(pamiec->Slowniki.Zapytanie(slownikJM)),
      QJMCenyJednostkowej(pamiec->Slowniki.Zapytanie(slownikJMCenyJednostkowej)),
      QKategoria(pamiec->Slowniki.Zapytanie(slownikKategoria)), QKraj(pamiec->Slowniki.Zapytanie(slownikKraj)),
      FBazaDanych(baza), FPamiec(std::move(pamiec)),
      FOgraniczoneWczytywanie(baza->Aplikacja.wczytujeMniejTowarow), FUstawienia(*baza)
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

void TSLVBuforTowarow::UstalCzasAktualizacji()
{
    const TZapytanie czas(*FBazaDanych, "select getdate() as Teraz");
    FPoprzedniCzasAktualizacji = FCzasAktualizacji;
    FCzasAktualizacji = czas.FieldByName("Teraz")->GetAsDateTime() - Seconds(1);
}

// One at a time, also when a timer of the program runs inside its progress closure.
void TSLVBuforTowarow::Laduj(const TSLVPostep& postep, void* dane,
                             const std::function<void(const TPostepLadowania& postep)>& praca)
{
    const TCriticalSection::TGuard blokada(FSekcjaKrytyczna);
    if (FLaduje)
        return;
    const TBezLadowania bezNastepnych(*this);
    praca({"SlvDB_USlvTBuf", postep, dane});
}

void TSLVBuforTowarow::WczytajWszystko(TSLVSposobSortowaniaTowarow sposob, const TSLVPostep& postep, void* dane)
{
    Laduj(postep, dane, [&](const TPostepLadowania& p) { WczytajCalosc(sposob, p); });
}

void TSLVBuforTowarow::WczytajZmiany(const TSLVPostep& postep, void* dane)
{
    Laduj(postep, dane, [&](const TPostepLadowania& p) {
        if (!FWczytany)
            return;
        if (FCzasAktualizacji < 0.1)
            WczytajCalosc(TSLVSposobSortowaniaTowarow(0), p);
        else
            WczytajNowsze(p);
    });
}

void TSLVBuforTowarow::WczytajCalosc(TSLVSposobSortowaniaTowarow sposob, const TPostepLadowania& postep)
{
    FWczytany = true;
    const int strategia = FBazaDanych->FStrategiaLadowania;
    const bool aktywneNajpierw =
        !FOgraniczoneWczytywanie && (strategia == ladujAktywneNajpierw || strategia == ladujAktywneBezPorzadkow);
    TPamiecTowarow nowe;
    try {
        UstalCzasAktualizacji();
        postep.Pokaz(postep.Tekst("FFnProgrFProgres", "Wczytywanie kategorii, asortymentów i jednostek miary..."));
        nowe.Parametry = FUstawienia.Parametry;
        nowe.Slowniki.Wczytaj(*FBazaDanych, nowe.Parametry);

        postep.Pokaz((aktywneNajpierw ? postep.Tekst("str_00006", "Wczytywanie aktywnych towarów")
                                      : postep.Tekst("str_00007", "Wczytywanie towarów")) +
                     "...");
        const TBezKompilacji bezKompilacji(*FBazaDanych);
        TMUpdatableQuery& zapytanie = *nowe.Zapytanie;
        FBazaDanych->PowiazQuery(&zapytanie);
        zapytanie.SetSQL(TekstSQLTowarow(aktywneNajpierw ? sqlAktywne : sqlWszystkie, -1));
        zapytanie.Open();
        PoprawNrDrukarki(zapytanie);
        zapytanie.LoadData(0);
        nowe.PrzyjmijWiersze();
        const AnsiString wczytywanie = aktywneNajpierw ? postep.Tekst("str", "Wczytywanie aktywnych towarów")
                                                       : postep.Tekst("str_00001", "Wczytywanie towarów");
        postep.Wiersze(zapytanie.GetCount(), [&](const AnsiString& ile) { return wczytywanie + ": " + ile; });

        if (aktywneNajpierw) {
            postep.Pokaz(postep.Tekst("FFnProgrFProgres_00001", "Doczytywanie najważniejszych pól towarów usuniętych..."));
            zapytanie.SetSQL(TekstSQLTowarow(sqlNieaktywne, -1));
            zapytanie.OpenUpdates();
            PoprawNrDrukarki(zapytanie);
            postep.Wiersze(static_cast<int>(RowCount(*zapytanie.GetIncoming())), [&](const AnsiString& ile) {
                return postep.Tekst("str_00002", "Doczytywanie najważniejszych pól towarów usuniętych: ") + ile;
            });
            nowe.PrzyjmijZmiany(true);
        }
        // Behind the goods: codes that change in between then belong to goods whose change the next refresh sees.
        if (!FOgraniczoneWczytywanie)
            for (TZapytanie kody(*FBazaDanych, AnsiString(poczatekKodow) +
                                                   "select TowId, Kod as KodDodatkowy from KodDod order by TowId\r\n");
                 !kody.GetEnd(); kody.Next())
                DodajKod(nowe.Kody, kody.GetFields(0)->GetAsInteger(), kody);

        if (CzySaPorzadki()) {
            std::function<void(int)> pokaz = [&](int ile) {
                postep.Pokaz(postep.Tekst("FFnProgrFProgres_00002", "Zakładanie początkowych indeksów: ") + ToText(ile));
            };
            for (const int kolejny : {sposobNazwa, sposobKod, static_cast<int>(sposob)})
                if (kolejny > 0 && kolejny < sposobowSortowania)
                    nowe.Porzadki.Dodaj(nowe, zapytanie.GetPlaces(), static_cast<TSLVSposobSortowaniaTowarow>(kolejny),
                                        std::exchange(pokaz, nullptr));
        }
    } catch (...) {
        FCzasAktualizacji = 0;
        throw;
    }
    FPamiec->Przejmij(nowe);
}

// Was something changed before the last refresh, but by a transaction that ended after it? Then this one reads from that
// change on.
void TSLVBuforTowarow::CofnijDoSpoznionychZmian()
{
    const TDateTime od = FPoprzedniCzasAktualizacji;
    TZapytanie zmiany(*FBazaDanych, "select TowId, Zmiana from Towar where Zmiana >= " +
                                        TdtTools(od - najdluzszaTransakcja).ToDBField(10) + " and Zmiana < " +
                                        TdtTools(od).ToDBField(10));
    for (; !zmiany.GetEnd(); zmiany.Next()) {
        const TDateTime zmiana = zmiany.GetFields(1)->GetAsDateTime();
        int pozycja = -1;
        const bool znana = FPamiec->Idx.Contains(zmiany.GetFields(0)->GetAsInteger(), &pozycja) &&
                           (*FPamiec)[poleZmiana].GetFloat(FUQTowary->GetPlaces()[static_cast<size_t>(pozycja)]) == zmiana;
        if (!znana)
            FPoprzedniCzasAktualizacji = std::min(FPoprzedniCzasAktualizacji, zmiana);
    }
}

void TSLVBuforTowarow::WczytajNowsze(const TPostepLadowania& postep)
{
    const TDateTime czas = FCzasAktualizacji;
    try {
        UstalCzasAktualizacji();
        postep.Pokaz(postep.Tekst("FFnProgrFProgres_00003",
                                  "Wczytywanie kategorii, asortymentów, krajów i jednostek miary..."));
        TSlownikiTowarow slowniki;
        slowniki.Wczytaj(*FBazaDanych, FPamiec->Parametry);

        postep.Pokaz(postep.Tekst("FFnProgrFProgres_00005", "Wczytywanie zmienionych towarów..."));
        CofnijDoSpoznionychZmian();
        const TBezKompilacji bezKompilacji(*FBazaDanych);
        FUQTowary->SetSQL(TekstSQLTowarow(sqlZmienione, -1));
        FUQTowary->OpenUpdates();
        PoprawNrDrukarki(*FUQTowary);
        const int ile = static_cast<int>(RowCount(*FUQTowary->GetIncoming()));
        postep.Wiersze(ile, [&](const AnsiString& n) {
            return postep.Tekst("str_00003", "Wczytywanie zmienionych towarów: ") + n;
        });

        std::unique_ptr<TZapytanie> kody;
        if (!FOgraniczoneWczytywanie) {
            postep.Pokaz(postep.Tekst("FFnProgrFProgres_00004", "Wczytywanie zmian w kodach dodatkowych..."));
            kody = std::make_unique<TZapytanie>(*FBazaDanych,
                                                SQLKodowZmienionych(*FBazaDanych, FPoprzedniCzasAktualizacji));
        }
        postep.Wiersze(
            ile,
            [&](const AnsiString& n) {
                return postep.Tekst("str_00004", "Aktualizacja danych i indeksów: ") + n +
                       postep.Tekst("str_00005", " z ") + ToText(ile);
            },
            true);

        // From here on nothing asks the server or the program.
        FPamiec->PrzejmijSlowniki(slowniki);
        if (kody)
            PrzyjmijKody(FPamiec->Kody, *kody);
        FPamiec->PrzyjmijZmiany();
    } catch (...) {
        if (FCzasAktualizacji > 0)    // else a setting changed meanwhile that the goods must be read anew for
            FCzasAktualizacji = czas;
        throw;
    }
}

void TSLVBuforTowarow::WczytajTowar(int towId, TDateTime kiedy)
{
    const auto wczytaj = [&](const TPostepLadowania&) {
        const bool znana = kiedy > 1 && kiedy < FCzasAktualizacji;
        if (!FPamiec->CzySaWiersze() || towId < 0 || znana)
            return;
        TSlownikiTowarow slowniki;
        slowniki.Wczytaj(*FBazaDanych, FPamiec->Parametry);
        const TBezKompilacji bezKompilacji(*FBazaDanych);
        FUQTowary->SetSQL(TekstSQLTowarow(sqlJedenTowar, towId));
        FUQTowary->OpenUpdates();
        PoprawNrDrukarki(*FUQTowary);
        if (!FOgraniczoneWczytywanie) {
            TZapytanie kody(*FBazaDanych, AnsiString(poczatekKodow) +
                                              "select TowId, Kod as KodDodatkowy from KodDod where TowId = " + ToText(towId));
            FPamiec->Kody.RemoveCodes(towId);
            PrzyjmijKody(FPamiec->Kody, kody);
        }
        FPamiec->PrzejmijSlowniki(slowniki);
        FPamiec->PrzyjmijZmiany();
    };
    Laduj({}, nullptr, wczytaj);
}
