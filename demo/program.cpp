// A small program of the shop: it connects, adds a goods item and leaves. A second connection watches what that does to
// the database. Its argument is the name of the saved connection.
#include <iomanip>
#include <iostream>
#include <thread>

#include "USLVAkc.h"
#include "rtl/Exceptions.h"
#include "tollib/TdtTools.h"
#include "transakcja.h"
#include "zapytanie.h"

namespace {

constexpr char wersja[] = "7.9.131.139";
constexpr int dodanieTowaru = 201, zmianaStruktury = 628;    // actions of the event log
constexpr TSLVTabela towary{1};

int Liczba(TSLVBazaDanych& baza, const AnsiString& sql) { return TZapytanie(baza, sql).GetFields(0)->GetAsInteger(); }

int IleKrokow(TSLVBazaDanych& baza)
{
    return baza.SprawdzCzyJestTabelaONazwie("Struktura_7_3") ? Liczba(baza, "select count(*) from Struktura_7_3") : 0;
}

int IleTabel(TSLVBazaDanych& baza)
{
    TStringList tabele;
    baza.PobierzListeTabel(&tabele);
    return tabele.GetCount();
}

struct TStan {
    int kroki, tabele, uprawnienia, towary;
};

TStan Stan(TSLVBazaDanych& baza)
{
    return {IleKrokow(baza), IleTabel(baza), Liczba(baza, "select count(*) from Uprawnienie where UzId = 1"),
            Liczba(baza, "select count(*) from Towar")};
}

void PokazStan(const char* opis, const TStan& stan)
{
    std::cout << "  " << std::left << std::setw(10) << opis << std::right << std::setw(4) << stan.kroki
              << " structure steps" << std::setw(6) << stan.tabele << " tables" << std::setw(6) << stan.uprawnienia
              << " permissions of ADMIN" << std::setw(6) << stan.towary << " goods\n";
}

// Steps show as soon as they are recorded.
void PokazujKroki(TSLVBazaDanych& podglad, const std::stop_token& koniec)
{
    for (int pokazane = IleKrokow(podglad); !koniec.stop_requested(); Pause(200))
        if (const int kroki = IleKrokow(podglad); kroki > pokazane) {
            std::cout << "  " << std::setw(14) << kroki << " structure steps" << std::setw(6) << IleTabel(podglad)
                      << " tables" << std::endl;
            pokazane = kroki;
        }
}

void DodajTowar(TSLVBazaDanych& baza)
{
    TTransakcja transakcja(baza);
    baza.ExecSQL(R"(
        insert into Towar (Nazwa, Skrot, Kod, AsId, JMId, Stawka, CenaDet, Aktywny, Zmiana)
        values ('Obwarzanek krakowski', 'Obwarzanek', '2000000000213', 1, 1, 500, 2.50, 1, getdate()))");
    const int towId = baza.PobierzAutoId();
    baza.RejestrujZmiane(dodanieTowaru, "Obwarzanek", towary, towId, -1, "");
    transakcja.Koniec();
}

void PokazZdarzenia(TSLVBazaDanych& baza, int sesjaId, int poWpisie)
{
    for (TZapytanie wpis(baza, "select Akcja, Tekst, min(Czas) as Czas, count(*) as Ile from Zmiana where ZmId > " +
                                   ToText(poWpisie) + " and (SesjaId = " + ToText(sesjaId) + " or Akcja = " +
                                   ToText(zmianaStruktury) + ") group by Akcja, Tekst order by min(ZmId)");
         !wpis.GetEnd(); wpis.Next()) {
        const int akcja = wpis.FieldByName("Akcja")->GetAsInteger(), ile = wpis.FieldByName("Ile")->GetAsInteger();
        const AnsiString tekst = wpis.FieldByName("Tekst")->GetAsString();
        std::cout << "  " << TdtTools(wpis.FieldByName("Czas")->GetAsDateTime()).ToString(7).Utf8() << "  "
                  << SLVOpisAkcji(akcja, tekst, false, false).Utf8();
        if (!tekst.IsEmpty())
            std::cout << ". " << SLVOpisAkcji(akcja, tekst, true, false).Utf8();
        std::cout << (ile > 1 ? ", " + std::to_string(ile) + " times\n" : "\n");
    }
}

}    // namespace

int main(int, char** argv)
try {
    const AnsiString polaczenie = argv[1];
    TSLVBazaDanych podglad(typOdczytDanych, wersja, 0);
    podglad.PolaczBezSesji(polaczenie);
    const int ostatniWpis = Liczba(podglad, "select coalesce(max(ZmId), 0) from Zmiana");
    std::cout
        << "\nThe program connects. That brings an older database up to date: first its structure, then its data.\n";
    PokazStan("before", Stan(podglad));

    TSLVBazaDanych baza(typImportEksport, wersja, 0);
    uint32_t czas = Ticks();
    {
        const std::jthread widz([&](const std::stop_token& koniec) { PokazujKroki(podglad, koniec); });
        baza.PolaczBezOkna(polaczenie, "ADMIN", true);
        czas = Ticks() - czas;
    }
    PokazStan("after", Stan(podglad));
    std::cout << "Connected in " << czas / 1000.0 << " s, as " << baza.FNazwiskoUzytkownika.Utf8()
              << ".\n\nIt adds a goods item and leaves. The event log, in the shop's language:\n";

    const int sesjaId = baza.FSesjaId;
    DodajTowar(baza);
    baza.Odlacz();
    PokazZdarzenia(podglad, sesjaId, ostatniWpis);
    return 0;
} catch (const Exception& blad) {
    EMException::ShowExceptionNow(&blad);
    return 1;
}
