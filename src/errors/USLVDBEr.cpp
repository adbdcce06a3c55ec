#include "USLVDBEr.h"

#include <algorithm>

#include "tollib/TMLgTools.h"

namespace {

struct TKawalek {
    const char* klucz;    // null: the same text in every language
    const char* tekst;    // null: the end of the description
};
constexpr char dodatek[] = "";
constexpr TKawalek doklejony = {nullptr, dodatek};    // stands for the exception's extra text

struct TBlad {
    int kod;
    int ikona;
    TKawalek komunikat;
    TKawalek opis[8];
};

// clang-format off
constexpr TBlad bledy[] = {
    {1000, 1, {"Mess", "Zła wersja bazy danych"},
        {{"Descr", "Uzyskano połączenie z niewłaściwą wersją bazy lub z bazą innego programu"}}},
    {1001, 1, {"Mess_00001", "Błąd konfiguracji połączenia"},
        {{"Descr_00001", "Brak lub błędne wpisy w rejestrze definiujące wybrane połączenie do bazy danych"}}},
    {1002, 1, {"Mess_00002", "Połączenie nie jest aktywne"},
        {{"Descr_00002", "Nie ma otwartej sesji połączenia do bazy danych. Operacja niedozwolona w tym stanie"}}},
    {1003, 1, {"Mess_00003", "Nie ma użytkownika o tym identyfikatorze"},
        {{"Descr_00003", "W bazie danych nie znaleziono użytkownika o podanym identyfikatorze"}}},
    {1004, 1, {"Mess_00004", "W bazie danych nie znaleziono użytkownika"},
        {{"Descr_00004", "Wybrany użytkownik został usunięty z bazy danych"}}},
    {1005, 0, {"Mess_00005", "Nie można otworzyć drugiej transakcji"},
        {{"Descr_00005", "Transakcja bazy danych była już otwarta. Operacja została przerwana"}}},
    {1006, 1, {"Mess_00006", "Złe hasło użytkownika"},
        {{"Descr_00006", "Należy podać poprawne hasło"}}},
    {1007, 0, {"Mess_00007", "Nie można zamknąć transakcji"},
        {{"Descr_00007", "Transakcja bazy danych nie była otwarta. Operacja została przerwana"}}},
    {1009, 0, {"Mess_00009", "Grupa parametrów konfiguracji niedostępna"},
        {{"Descr_00009", "Próba zapisu lub odczytu grupy zarezerwowanej dla systemu"}}},
    {1014, 1, {"Mess_00014", "Połączenie z bazą tylko do odczytu"},
        {{"Descr_00014", "Bieżące połączenie z bazą danych jest skonfigurowane tylko do odczytu. Nie można zmieniać zawartości bazy"}}},
    {1015, 0, {"Mess_00015", "Połączenie z bazą jest otwarte"},
        {{"Descr_00015", "Obecnie jest już otwarta sesja połączenia z bazą danych. Operacja niedozwolona w tym stanie"}}},
    {1016, 0, {"Mess_00016", "Błąd odczytu towaru"},
        {{"Descr_00016", "W buforze nie znaleziono towaru i nie powiodła się operacja odczytu towaru z bazy danych"}}},
    {1017, 1, {"Mess_00017", "Nie znaleziono odpowiedniego użytkownika w bazie danych"},
        {{"Descr_00017", "Zły identyfikator lub brak administratora, nie można ustanowić połączenia z bazą danych"}}},
    {1018, 1, {"Mess_00018", "Brak uprawnień do korzystania z programu"},
        {{"Descr_00018", "Używanie tego narzędzia uzależnione jest od posiadania odpowiedniego uprawnienia."}}},
    {1020, 1, {"Mess_00021", "Stara struktura tabel centralnych"},
        {{"Descr_00021", "Nie wykonano upgrade'u struktury bazy w centrali sieci sklepów"}}},
    {1021, 1, {"Mess_00034", "Złe hasło serwisowe"},
        {{"Descr_00026", "Należy podać poprawne hasło"}}},
    {1022, 1, {"Mess_00035", "Brak pliku Serwera Kasowego w 'binariach'"},
        {{"Descr_00027", "W katalogu binariów nie znaleziono programu Serwer Kasowy.\r\n"},
         {"Descr_00028", "Nie można go uruchamiać automatycznie przy starcie systemu operacyjnego."}}},
    {1023, 1, {"Mess_00036", "Brak programu do przeprowadzenia upgrade lub downgrade"},
        {{"Descr_00029", "Nie znaleziono programu narzędziowego "},
         doklejony,
         {"Descr_00030", ", koniecznego do przeprowadzenia tej operacji upgrade lub downgrade. "},
         {"Descr_00031", "Jeżeli program został już ściągnięty ze strony WWW, to należy go umieścić w tym katalogu, "},
         {"Descr_00032", "w którym są programy z serii Selvane 7."}}},
    {1024, 1, {"Mess_00038", "Brak pliku o podanej ścieżce"},
        {{"Descr_00035", "Brak pliku o ścieżce: "},
         doklejony}},
    {1027, 1, {"Mess_00037", "Brak potrzebnego programu, wymaganego do przeprowadzenia operacji"},
        {{"Descr_00033", "Nie znaleziono pliku binarnego "},
         doklejony,
         {"Descr_00034", ", koniecznego do przeprowadzenia tej operacji."}}},
    {1028, 0, {"Mess_00041", "Błąd odczytu flag towaru"},
        {{"Descr_00043", "W buforze nie znaleziono flag towaru i nie powiodła się operacja odczytu flag towaru z bazy danych"}}},
    {1029, 1, {"Mess_00019", "Brak uprawnienia do logowania w Selvane 7"},
        {{"Descr_00019", "Użytkownik nie może logować się do programów z grupy Selvane 7."}}},
    {1030, 1, {"Mess_00042", "Brak pliku Agenta w 'binariach'"},
        {{"Descr_00044", "W katalogu binariów nie znaleziono programu SlvAgent.\r\n"},
         {"Descr_00045", "Nie można go uruchamiać automatycznie przy starcie systemu operacyjnego."}}},
    {1031, 1, {"Mess_00043", "Zabezpieczenie Agenta - na tej bazie pracuje już program SlvAgent"},
        {{"Descr_00046", "W bazie jest już zapis aktywności Agenta\r\n"},
         {"Descr_00047", "(stanowisko/użytkownik/id sesji/ost. czas):\r\n"},
         doklejony,
         {nullptr, "\r\n"},
         {"Descr_00048", "Jeśli istnieje podejrzenie, że w bazie pozostał zapis po programie, "},
         {"Descr_00049", "który nie został prawidłowo zamknięty, to proszę odczekać 10 minut "},
         {"Descr_00050", "i dopiero wtedy ponownie spróbować uruchomić program."}}},
    {1032, 1, {"Mess_00044", "Zabezpieczenie Agenta - utrata własnego wpisu chroniącego wyłączność pracy"},
        {{"Descr_00051", "Przy starcie programu Agent tworzy w bazie zapis, gwarantujący wyłączność pracy\r\n"},
         {"Descr_00052", "na danych tej bazy. Teraz program wykrył, że jego zapis został z bazy usunięty.\r\n"},
         {"Descr_00053", "Program musi przerwać sesję połączenia."}}},
    {1033, 1, {"Mess_00045", "Zabezpieczenie Agenta - pojawienie się drugiego wpisu chroniącego wyłączność pracy"},
        {{"Descr_00054", "Program wykrył w bazie drugi oprócz własnego zapis aktywności Agenta\r\n"},
         {"Descr_00055", "(stanowisko/użytkownik/id sesji/ost. czas):\r\n"},
         doklejony,
         {nullptr, "\r\n"},
         {"Descr_00056", "Program musi przerwać sesję połączenia."}}},
    {1034, 1, {"Mess_00046", "Brak tabel dla listy krajów"},
        {{"Descr_00057", "Nie wykonano upgrade'u struktury bazy. Brakuje tabel i pól potrzebnych dla obsługi wielu krajów."}}},
    {1035, 1, {"Mess_00047", "Brak tabel dla strefy wolnocłowej"},
        {{"Descr_00058", "Nie wykonano upgrade'u struktury bazy. Brakuje tabel i pól potrzebnych dla obsługi strefy wolnocłowej."}}},
    {1036, 1, {"Mess_00048", "Brak tabeli powiązania sklepu z użytkownikami"},
        {{"Descr_00059", "Nie wykonano upgrade'u struktury bazy. Brakuje tabel i pól potrzebnych dla obsługi powiązania użytkownika ze sklepami."}}},
    {1037, 1, {"Mess_00049", "Brak tabeli profili użytkowników"},
        {{"Descr_00060", "Nie wykonano upgrade'u struktury bazy. Brakuje tabel i pól potrzebnych dla obsługi profili użytkowników."}}},
    {1038, 1, {"Mess_00050", "Brak tabeli konfiguracji profili użytkowników"},
        {{"Descr_00061", "Nie wykonano upgrade'u struktury bazy. Brakuje tabel i pól potrzebnych dla obsługi profili użytkowników."}}},
    {1039, 1, {"Mess_00051", "Brak ProfilId w tabeli użytkownik"},
        {{"Descr_00062", "Nie wykonano upgrade'u struktury bazy. Brakuje tabel i pól potrzebnych dla obsługi profili użytkowników."}}},
    {1040, 1, {"Mess_00053", "Brak tabeli sklep-profili sklep-użytkowników"},
        {{"Descr_00064", "Nie wykonano upgrade'u struktury bazy. Brakuje tabel i pól potrzebnych dla obsługi profili użytkowników."}}},
    {1041, 1, {"Mess_00054", "Brak tabeli konfiguracji sklep-profili użytkowników"},
        {{"Descr_00065", "Nie wykonano upgrade'u struktury bazy. Brakuje tabel i pól potrzebnych dla obsługi profili użytkowników."}}},
    {1042, 1, {"Mess_00055", "Brak SklepProfilId w tabeli Sklep-użytkownik"},
        {{"Descr_00066", "Nie wykonano upgrade'u struktury bazy. Brakuje tabel i pól potrzebnych dla obsługi profili użytkowników."}}},
    {1043, 0, {"Mess_00052", "Brak UzId w tabeli sklep-użytkownik"},
        {{"Descr_00063", "Nie wykonano upgrade'u struktury bazy. Brakuje tabel i pól potrzebnych dla obsługi powiązania użytkownika ze sklepami."}}},
    {1044, 0, {"Mess_00056", "Brak tabeli Sprzedaż Hurtowni Danych"},
        {{"Descr_00067", "Nie wykonano upgrade'u struktury bazy. Brakuje tabeli potrzebnych dla hurtowni danych."}}},
    {1045, 0, {"Mess_00057", "Brak tabeli Czas Hurtowni Danych"},
        {{"Descr_00068", "Nie wykonano upgrade'u struktury bazy. Brakuje tabeli potrzebnych dla hurtowni danych."}}},
    {1046, 1, {"Mess_00058", "Brak tabeli opisu wartości początkowych raportów"},
        {{"Descr_00069", "Nie wykonano upgrade'u struktury bazy. Brakuje tabel i pól potrzebnych dla obsługi wartości początkowych raportów."}}},
    {1047, 1, {"Mess_00059", "Brak tabeli wartości początkowych raportów"},
        {{"Descr_00070", "Nie wykonano upgrade'u struktury bazy. Brakuje tabel i pól potrzebnych dla obsługi wartości początkowych raportów."}}},
    {1048, 1, {"Mess_00060", "Brak tabeli opisu wartości początkowych raportów konsolowych"},
        {{"Descr_00071", "Nie wykonano upgrade'u struktury bazy. Brakuje tabel i pól potrzebnych dla obsługi wartości początkowych raportów."}}},
    {1049, 1, {"Mess_00061", "Brak tabeli wartości początkowych raportów konsolowych"},
        {{"Descr_00072", "Nie wykonano upgrade'u struktury bazy. Brakuje tabel i pól potrzebnych dla obsługi wartości początkowych raportów."}}},
    {1050, 0, {"Mess_00062", "Błąd automatycznej aktualizacji struktury bazy danych"},
        {{"Descr_00073", "Nie powiódł się automatyczny upgrade struktury bazy. Użytkownik bazy może mieć niewystarczające uprawnienia. Proszę sprawdzić dalsze szczegóły błędu."}}},
    {1050, 0, {nullptr, "Nie udało się zaktualizować bazy danych"},
        {doklejony}},
    {1051, 0, {"Mess_00063", "Zbyt stara wersja silnika bazy danych"},
        {{"Descr_00074", "Program nie działa na bazach Sybase 5. Proszę wykonać konwersję bazy do którejś z obsługiwanych wersji / producentów."}}},
    {1052, 0, {"Mess_00064", "Wersja runtime silnika bazy danych"},
        {{"Descr_00075", "Program nie działa na silniku Sybase Runtime. Proszę zakupić pełną wersję silnika lub wykonać konwersję do jednej z obsługiwanych wersji bezpłatnych silnika, np. MSSQL Server Express."}}},
    {1056, 1, {"ESLVDBErGetSLVAtMess_00006", "Brak wymaganego upgrade'u wpisów"},
        {{"ESLVDBErGetSLVAtDescr_00008", "Brak w bazie danych wpisu o przeprowadzeniu operacji upgrade wpisów: "},
         doklejony,
         {nullptr, ".\r\n"}}},
    {1057, 1, {"ESLVDBErGetSLVAtMess_00007", "Brak wymaganego upgrade'u struktury"},
        {{"ESLVDBErGetSLVAtDescr_00009", "Brak w bazie danych wpisu o przeprowadzeniu operacji upgrade struktury nr "},
         doklejony,
         {nullptr, ".\r\n"}}},
    {1058, 1, {"ESLVDBErGetSLVAtMess_00008", "Lokalne zabezpieczenie Agenta - powtórne uruchomienie programu?"},
        {{"ESLVDBErGetSLVAtDescr_00010", "Nie można otworzyć logu Agenta. Prawdopodobnie na tym stanowisku jest już uruchomony program SlvAgent."}}},
    {1059, 1, {"ESLVDBErGetSLVAtMess_00009", "Nieznany upgrade'u wpisów"},
        {{"ESLVDBErGetSLVAtDescr_00011", "W bazie danych jest wpis o przeprowadzeniu operacji upgrade: "},
         doklejony,
         {"ESLVDBErGetSLVAtDescr_00012", ", przez którąś z nowszych wersji programu.\r\n"},
         {"ESLVDBErGetSLVAtDescr_00013", "Używana teraz wersja nie potrafi pracować z taką bazą danych!"}}},
    {1060, 1, {"ESLVDBErGetSLVAtMess_00010", "Trwa rozliczanie okresu lub cofanie rozliczeń"},
        {{"ESLVDBErGetSLVAtDescr_00014", "Nie można rozpocząć rozliczania ani cofania rozliczeń w tym samym czasie kiedy podobna operacja jest przeprowadzana"}}},
    {1061, 1, {"ESLVDBErGetSLVAtMess_00011", "Zażądano przerwania rozliczania okresu lub cofania rozliczeń"},
        {{"ESLVDBErGetSLVAtDescr_00015", "Nie można kontynuować rozliczania lub cofania rozliczeń ponieważ zlecono przerwanie tej operacji"}}},
    {1062, 0, {"ESLVDBErGetSLVAtMess", "Niewłaściwa konfiguracja serwera bazy danych - włączone rozróżnianie wielkości liter!"},
        {{"ESLVDBErGetSLVAtDescr", "Popraw konfigurację serwera, wyłącz rozróżnianie wielkości liter w pliku konfiguracyjnym.\r\n"},
         {"ESLVDBErGetSLVAtDescr_00001", "[mysqld]\r\n"},
         {"ESLVDBErGetSLVAtDescr_00002", "lower_case_table_names=1\r\n\r\n"},
         {"ESLVDBErGetSLVAtDescr_00003", "lokalizacja pliku konfiguracyjnego na systemie Linux:\r\n"},
         {"ESLVDBErGetSLVAtDescr_00004", "/etc/mysql/my.cnf  lub /etc/mysql/mariadb.conf.d/50-server.cnf"}}},
    {1063, 1, {"ESLVDBErGetSLVAtMess_00001", "Lokalne zabezpieczenie Shoper - powtórne uruchomienie modułu konfiguracji Shoper?"},
        {{"ESLVDBErGetSLVAtDescr_00005", "Nie można otworzyć logu modułu konfiguracji Shoper. Prawdopodobnie na tym stanowisku jest już uruchomony moduł konfiguracji Shoper."}}},
    {1064, 0, {"ESLVDBErGetSLVAtMess_00002", "Brak uprawnień do zapisu w katalogu"},
        {{"ESLVDBErGetSLVAtDescr_00006", "Nie można zapisać pliku w katalogu: "},
         doklejony}},
    {1065, 0, {nullptr, "Brak danych dla parametru"},
        {{nullptr, "Brak danych dla parametru: "},
         doklejony}},
    {1066, 0, {nullptr, "Błędny odczyt danych dla parametru"},
        {{nullptr, "Błędny odczyt danych dla parametru: "},
         doklejony}},
    {1067, 0, {nullptr, "Błąd wykonania upgrade'u struktury"},
        {{nullptr, "Nie przeszła weryfikacja dokonania zmian w strukturze bazy. Upgrade struktury nr "},
         doklejony,
         {nullptr, ".\r\n"}}},
    {1068, 0, {nullptr, "Błąd generowania UUID"},
        {{nullptr, "Nie udało się uzyskać unikalnego identyfikatora.\r\n"},
         {nullptr, "Błąd zgłoszony przez funkcję "},
         doklejony}},
    {1101, 0, {"Mess_00025", "Za mało parametrów"}, {}},
    {1102, 0, {"Mess_00026", "Nie można skopiować pliku"}, {}},
    {1103, 0, {"Mess_00027", "Nie można przenieść pliku"}, {}},
    {1104, 0, {"Mess_00028", "Nie można usunąć pliku"}, {}},
    {1105, 0, {"Mess_00029", "Nie można uruchomić aplikacji"}, {}},
    {1106, 0, {"Mess_00030", "Brak połączenia z bazą danych"}, {}},
    {1107, 0, {"Mess_00031", "Nie rozłączono z bazą danych"}, {}},
    {1108, 0, {"Mess_00032", "Nie można zmienić katalogu"}, {}},
    {1109, 0, {"Mess_00033", "Nie wolno przy pomocy skryptu zmieniać danych w bazie"},
        {{"Descr_00025", "W kodzie SQL użyto któregoś z zabronionych poleceń: insert, update, delete, create, drop, "
            "truncate, merge."}}},
};
// clang-format on

static_assert(std::ranges::is_sorted(bledy, {}, &TBlad::kod), "a row is found by its number");

// Of two rows with one number the second is for exceptions whose extra text tells the reason.
const TBlad* ZnajdzBlad(int kod, const AnsiString& dodatek)
{
    const auto wiersze = std::ranges::equal_range(bledy, kod, {}, &TBlad::kod);
    return wiersze.empty() ? nullptr : dodatek.IsEmpty() ? &wiersze.front() : &wiersze.back();
}

AnsiString Tekst(const TKawalek& kawalek)
{
    return kawalek.klucz ? TMLgTools::GetString("SlvDB_USLVDBEr", kawalek.klucz, 0, kawalek.tekst) : kawalek.tekst;
}

}    // namespace

ESLVDBError::ESLVDBError(int kod, const AnsiString& dodatek, const Exception* przyczyna)
    : ESLVExceptionBase(kod, przyczyna), FDodatek(dodatek)
{
}

int ESLVDBError::MacIcon() const
{
    const TBlad* blad = ZnajdzBlad(GetKod(), FDodatek);
    return blad ? blad->ikona : 0;
}

AnsiString ESLVDBError::MacTitle() const
{
    return GetKod() >= 1100
               ? TMLgTools::GetString("SlvDB_USLVDBEr", "return_00002", 0, "Błąd wykonywania skryptu")
               : TMLgTools::GetString("SlvDB_USLVDBEr", "return_00001", 0, "Błąd obiektu połączenia z bazą");
}

ESLVDBError* ESLVDBError::Clone() const { return new ESLVDBError(GetKod(), "", nullptr); }

void ESLVDBError::Assign(const EMException* zrodlo)
{
    ESLVExceptionBase::Assign(zrodlo);
    if (const auto* blad = dynamic_cast<const ESLVDBError*>(zrodlo))
        FDodatek = blad->FDodatek;
}

AnsiString ESLVDBError::GetSLVCodePrefix() const { return "DB"; }

void ESLVDBError::GetSLVAttributes(AnsiString& komunikat, AnsiString& opis) const
{
    const TBlad* blad = ZnajdzBlad(GetKod(), FDodatek);
    if (!blad)
        return;
    komunikat = Tekst(blad->komunikat);
    opis = "";
    for (const TKawalek& kawalek : blad->opis) {
        if (!kawalek.tekst)
            break;
        opis += kawalek.tekst == dodatek ? FDodatek : Tekst(kawalek);
    }
}
