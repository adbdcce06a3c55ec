#include "USLVAkc.h"
#include "wsparcie/wsparcie.h"

TEST(Akcje, NazwaIPodpisWpisu)
{
    const struct {
        int kod;
        const char *wpis, *nazwa, *podpis;
    } akcje[] = {
        {0, "", "Wykrycie zmiany czasu serwera bazy", "Poprzedni wpis monitoringu: "},
        {1, "x", "Początek sesji", ""},
        {102, " 23 ", "Zmiana stawki VAT towaru", " 23 "},
        {137, "anna", "Zmiana hasła prepaid", "Identyfikator: anna"},
        {201, "ABC", "Dodanie nowego towaru", "Skrót: 'ABC'"},
        {304, " \t", "Poprawa kontrahenta", ""},
        {304, " 5", "Poprawa kontrahenta", "Grupowa zmiana - id:  5"},
        {423, "święto", "Automatyczne przesunięcie daty dokumentu", "Powód/zmiana: święto"},
        {629, " 20260131235900 ", "Naprawa okresu zamkniętego", "Naprawa stanów partii na koniec dnia: 2026-01-31"},
        {629, "wczoraj", "Naprawa okresu zamkniętego", "Naprawa stanów partii na koniec dnia: ???"},
        {780, "x", "Powiadomienie o subskrypcji", "x"},
        {1017, "x", "Autoryzacja wykonania raportu okresowego", "x"},
    };
    for (const auto& a : akcje)
        for (bool pustyGdyBrak : {false, true}) {
            EXPECT_EQ(SLVOpisAkcji(a.kod, a.wpis, false, pustyGdyBrak), a.nazwa) << a.kod;
            EXPECT_EQ(SLVOpisAkcji(a.kod, a.wpis, true, pustyGdyBrak), a.podpis) << a.kod;
        }
}

TEST(Akcje, NieznanyKod)
{
    for (int kod : {-1, 11, 630, 1018, 5000}) {
        EXPECT_EQ(SLVOpisAkcji(kod, "x", false, false), "Nieznany kod operacji") << kod;
        EXPECT_EQ(SLVOpisAkcji(kod, "x", false, true), "") << kod;
        EXPECT_EQ(SLVOpisAkcji(kod, "x", true, false), "") << kod;
    }
}
