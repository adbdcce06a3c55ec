#include "USLVDBEr.h"
#include "wsparcie/wsparcie.h"

TEST(Bledy, TekstyKodow)
{
    const struct {
        int kod;
        const char *dodatek, *kodTekst, *tytul, *komunikat, *opis;
        int ikona;
    } kody[] = {
        {1014, "", "SLV/DB/1014", "Błąd obiektu połączenia z bazą", "Połączenie z bazą tylko do odczytu",
         "Bieżące połączenie z bazą danych jest skonfigurowane tylko do odczytu. Nie można zmieniać zawartości bazy", 1},
        {1024, "C:\\Tapety\\tło.png", "SLV/DB/1024", "Błąd obiektu połączenia z bazą", "Brak pliku o podanej ścieżce",
         "Brak pliku o ścieżce: C:\\Tapety\\tło.png", 1},
        {1068, "CoCreateGuid", "SLV/DB/1068", "Błąd obiektu połączenia z bazą", "Błąd generowania UUID",
         "Nie udało się uzyskać unikalnego identyfikatora.\r\nBłąd zgłoszony przez funkcję CoCreateGuid", 0},
        {1002, "niepotrzebny", "SLV/DB/1002", "Błąd obiektu połączenia z bazą", "Połączenie nie jest aktywne",
         "Nie ma otwartej sesji połączenia do bazy danych. Operacja niedozwolona w tym stanie", 1},
        {1101, "x", "SLV/DB/1101", "Błąd wykonywania skryptu", "Za mało parametrów", "", 0},
        {1100, "", "SLV/DB/1100", "Błąd wykonywania skryptu", "Nieznany wyjątek", "Brak opisu", 0},
        {42, "", "SLV/DB/0042", "Błąd obiektu połączenia z bazą", "Nieznany wyjątek", "Brak opisu", 0},
    };
    for (const auto& k : kody) {
        const ESLVDBError blad(k.kod, k.dodatek, nullptr);
        EXPECT_EQ(blad.MacCode(), k.kodTekst) << k.kod;
        EXPECT_EQ(blad.MacTitle(), k.tytul) << k.kod;
        EXPECT_EQ(blad.MacMessage(), k.komunikat) << k.kod;
        EXPECT_EQ(blad.MacDescription(), k.opis) << k.kod;
        EXPECT_EQ(blad.MacIcon(), k.ikona) << k.kod;
    }
}

TEST(Bledy, KopiaZachowujeDodatekIPrzyczyne)
{
    std::unique_ptr<Exception> kopia;
    {
        const EFile przyczyna("dysk pełny");
        const ESLVDBError blad(bladBrakPliku, "a.txt", &przyczyna);
        const std::unique_ptr<ESLVDBError> klon(blad.Clone());
        EXPECT_EQ(klon->MacDescription(), "Brak pliku o ścieżce: ");
        EXPECT_EQ(klon->GetCause(), nullptr);
        kopia = blad.Copy();
    }
    const auto& blad = dynamic_cast<const ESLVDBError&>(*kopia);
    EXPECT_EQ(blad.MacDescription(), "Brak pliku o ścieżce: a.txt");
    ASSERT_TRUE(dynamic_cast<const EFile*>(blad.GetCause()));
    EXPECT_EQ(blad.GetCause()->GetMessage(), "dysk pełny");
    EXPECT_STREQ(blad.what(), "Brak pliku o podanej ścieżce");
}
