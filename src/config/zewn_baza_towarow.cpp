#include "zewn_baza_towarow.h"

#include <iterator>

#include "USLVHAS.h"
#include "klucz_ustawien.h"
#include "nazwy_w_bazie.h"
#include "rtl/System.h"
#include "tollib/TMLgTools.h"
#include "tollib/TdtTools.h"
#include "transakcja.h"
#include "ustawienia_w_bazie.h"
#include "zapytanie.h"

namespace {

using TUstawienia = TSLVUstawieniaZewnBazyTowarow;

constexpr char grupaKatalogu[] = "ZewnBazaTow", grupaEuroPlatform[] = "EuroPlatf_KonfAPI";
constexpr TUstawienie opcjaDemo = {grupaKatalogu, "NorvexDemo"};

// ---- Kinds

struct TRodzaj {
    const char* krotkaNazwa;
    const char *kluczNazwy, *nazwa;
    const char *kluczOpisu, *opis;
    const char* protokol = nullptr;    // null: no usual address
    const char *ustawienieHosta = nullptr, *host = nullptr, *sciezka = nullptr;
};
// clang-format off
constexpr TRodzaj rodzaje[] = {    // by TSLVRodzajZewnBazy
    {"Selvane",      "NazwaZewreturn",       "zewnętrzna baza Selvane",
                     "NazwaRodreturn",       "połączenie z zewnętrzną bazą Selvane / Dunmere"},
    {"CKT Lewiatan", "NazwaZewreturn_00001", "serwis CKT Lewiatan",
                     "NazwaRodreturn_00001", "połączenie z serwisem CKT Lewiatan",
                     "http://",  "CKTLewiatan", "ckt.example",    "/cktwebservice"},
    {"Tamrix",       "NazwaZewreturn_00002", "serwis Tamrix",
                     "NazwaRodreturn_00002", "połączenie z serwisem Tamrix",
                     "https://", "Tamrix",      "tamrix.example", "/api/v1"},
    {"EuroPlatform", "NazwaZewreturn_00003", "serwis EuroPlatform",
                     "NazwaRodreturn_00003", "połączenie z serwisem EuroPlatform"},
    {"Makro",        "NazwaZewreturn_00004", "serwis Makro",
                     "NazwaRodreturn_00004", "połączenie z serwisem Makro",
                     "https://", "Makro",       "makro.example",  "/api/v1.0"},
};
// clang-format on

const TRodzaj* ZnajdzRodzaj(int rodzaj)
{
    return rodzaj >= 0 && rodzaj < std::ssize(rodzaje) ? &rodzaje[rodzaj] : nullptr;
}

AnsiString TekstKatalogu(const char* klucz, const char* polski)
{
    return TMLgTools::GetString("SlvDB_FSlvDBTw_001", klucz, 0, polski);
}

// ---- Rows

const struct {
    const char* nazwa;
    AnsiString TUstawienia::*pole;
} teksty[] = {
    {"Polaczenie", &TUstawienia::Polaczenie}, {"Adres", &TUstawienia::Polaczenie}, {"Login", &TUstawienia::Login},
    {"BasicLogin", &TUstawienia::Login},      {"Haslo", &TUstawienia::Haslo},
};
const struct {
    const char* nazwa;
    int TUstawienia::*pole;
    int rodzaj;    // the one that has it
} akcje[] = {
    {"AkcjaImpKodowDod", &TUstawienia::AkcjaImpKodowDod, zewnBazaSLV},
    {"AkcjaNaAsort", &TUstawienia::AkcjaNaAsort, zewnTamrix},
    {"AkcjaNaProduc", &TUstawienia::AkcjaNaProduc, zewnTamrix},
    {"AkcjaNaZdjecia", &TUstawienia::AkcjaNaZdjecia, zewnTamrix},
};

// A change of these settings. One workstation at a time gets past the row of the oldest step, which is always there;
// else two that save at once would leave the rows of both.
class TZmianaKatalogu : public TTransakcja {
public:
    explicit TZmianaKatalogu(TSLVBazaDanych& baza, TRodzaj rodzaj = WlasnaAlboOtwarta) : TTransakcja(baza, rodzaj)
    {
        baza.ExecSQL("update Struktura_7_3 set ModId = ModId where ModId = 1150");
    }
};

void Wstaw(TSLVBazaDanych& baza, const AnsiString& grupa, const AnsiString& nazwa, const AnsiString& wartosc)
{
    constexpr int zawszeSieMiesci = 40, najwiecej = 255;
    if (wartosc.Length() > najwiecej)    // said in the user's language; the server would say it in its own
        ZglosZaDlugieUstawienie(nazwa);
    WykonajSQL(baza, "insert into Konfig (ParGrupa, ParNazwa, ParWartosc) values ({0}, {1},{2})",
               {grupa, nazwa, wartosc});
    if (wartosc.Length() > zawszeSieMiesci &&
        LiczbaSQL(baza, "select count(*) from Konfig where ParGrupa = {0} and ParNazwa = {1} and ParWartosc = {2}",
                  {grupa, nazwa, wartosc}) == 0)
        ZglosZaDlugieUstawienie(nazwa);
}

bool OdczytajWiersze(TUstawienia& ustawienia, TZapytanie&& wiersze)
{
    const bool sa = !wiersze.GetEnd();
    for (; !wiersze.GetEnd(); wiersze.Next())
        ustawienia.OdczytajParametr(wiersze.FieldByName("ParNazwa")->GetAsString(),
                                    wiersze.FieldByName("ParWartosc")->GetAsString());
    return sa;
}

bool OdczytajGrupe(TUstawienia& ustawienia, const char* grupa)    // portions of a token come in their order
{
    return OdczytajWiersze(
        ustawienia,
        {*ustawienia.BazaDanych, "select * from Konfig where ParGrupa = {0} order by ParNazwa asc", {grupa}});
}

struct TObecnePolaczenie {
    bool Jest, Demo;
};
TObecnePolaczenie ObecnePolaczenie(TSLVBazaDanych& baza)
{
    TZapytanie zapisane(baza, R"(
        select
        (select top 1 ParWartosc from Konfig where ParGrupa = {0} and ParNazwa = 'Polaczenie') as Polaczenie,
        (select top 1 ParWartosc from Konfig where ParGrupa = {0} and ParNazwa = 'RodzajPolaczenia') as RodzajPolaczenia,
        (select top 1 ParWartosc from Konfig where ParGrupa = {0} and ParNazwa = 'NorvexDemo') as Demo)",
                        {grupaKatalogu});
    const int rodzaj = ToInt(zapisane.FieldByName("RodzajPolaczenia")->GetAsString(), 0);
    const bool demo = !zapisane.FieldByName("Demo")->GetIsNull();
    const bool adres = !Trim(zapisane.FieldByName("Polaczenie")->GetAsString()).IsEmpty();
    return {(adres || rodzaj == zewnEuroPlatform) && !(demo && rodzaj == zewnTamrix), demo};
}

// ---- Keys

AnsiString KluczHasel() { return Secrets::Get("HasloKlucz"); }
AnsiString KluczTokenow() { return Secrets::Get("TokenKlucz"); }

AnsiString SekretDemo(const char* nazwa)
{
    try {
        return TUstawienia::DekodujTokenDbajacOWielkoscLiter(Secrets::Get(nazwa));
    } catch (const EFile&) {    // not every installation has the demo
        return "";
    }
}

bool CzyJestDemo() { return !SekretDemo("TokenDemo").IsEmpty() && !SekretDemo("ZnakDemo").IsEmpty(); }

}    // namespace

AnsiString slvdb::NazwaRodzajuZewnBazy(TSLVRodzajZewnBazy rodzaj)
{
    const TRodzaj* znany = ZnajdzRodzaj(rodzaj);
    return znany ? TekstKatalogu(znany->kluczOpisu, znany->opis) : "";
}

AnsiString slvdb::NazwaZewnBazy(TSLVRodzajZewnBazy rodzaj, bool krotka)
{
    const TRodzaj* znany = ZnajdzRodzaj(rodzaj);
    if (!znany)
        return "";
    return krotka ? znany->krotkaNazwa : TekstKatalogu(znany->kluczNazwy, znany->nazwa);
}

AnsiString slvdb::AdresHTTPZewnBazy(TSLVRodzajZewnBazy rodzaj)
{
    const TRodzaj* znany = ZnajdzRodzaj(rodzaj);
    if (!znany || !znany->protokol)
        return "";
    const AnsiString host = OdczytajTekst(KluczMaszyny("KatalogTowarow"), znany->ustawienieHosta).value_or("");
    return znany->protokol + (host.IsEmpty() ? znany->host : host) + znany->sciezka;
}

// ---- Reading

bool TSLVUstawieniaZewnBazyTowarow::Odczytaj(const int* rodzaj)
{
    int czytany = rodzaj ? *rodzaj : RodzajPolaczenia;
    bool sa = false;
    if (!rodzaj || czytany != zewnEuroPlatform) {
        CzyscDane();
        RodzajPolaczenia = czytany;
        sa = OdczytajGrupe(*this, grupaKatalogu);    // the kind with its settings, in one statement
        if (!rodzaj)
            czytany = RodzajPolaczenia;
    }
    if (czytany == zewnEuroPlatform) {
        CzyscDane();
        sa = OdczytajGrupe(*this, grupaEuroPlatform);
    }
    RodzajPolaczenia = czytany;
    Haslo = DekodowanieHasla(Login, Haslo, czytany != zewnMakro);
    if (czytany == zewnEuroPlatform && !Token.IsEmpty())
        Token = DekodowanieHasla(Secrets::Get("KatalogKlucz"), Token, false);
    if (czytany == zewnMakro)
        Token = DekodujTokenDbajacOWielkoscLiter(Token);
    if (czytany == zewnTamrix)
        Polaczenie = AdresHTTPZewnBazy(zewnTamrix);
    return sa;
}

void TSLVUstawieniaZewnBazyTowarow::OdczytZapisanyRodzajPolaczenia()
{
    OdczytajWiersze(
        *this,
        {*BazaDanych, "select * from Konfig where ParGrupa = {0} and ParNazwa = 'RodzajPolaczenia'", {grupaKatalogu}});
}

void TSLVUstawieniaZewnBazyTowarow::OdczytajParametr(const AnsiString& nazwa, const AnsiString& wartosc)
{
    for (const auto& tekst : teksty)
        if (nazwa == tekst.nazwa)
            this->*tekst.pole = wartosc;
    for (const auto& akcja : akcje)
        if (nazwa == akcja.nazwa)
            this->*akcja.pole = ToInt(wartosc, 0);
    if (nazwa == "RodzajPolaczenia")
        RodzajPolaczenia = ToInt(wartosc, 0);
    if (nazwa == "SzukacWgKoduDod")
        SzukacWgKoduDod = ToInt(wartosc, 1) == 1;
    if (nazwa.Find("Token_") >= 0)
        Token += wartosc;
}

bool TSLVBazaDanych::OdczytajKonfPolaczeniaZewnBazyTowarow(AnsiString& polaczenie, AnsiString& login, AnsiString& haslo,
                                                           AnsiString& token, int& rodzaj)
{
    TSLVUstawieniaZewnBazyTowarow ustawienia(this);
    ustawienia.Odczytaj(nullptr);
    polaczenie = ustawienia.Polaczenie;
    login = ustawienia.Login;
    haslo = ustawienia.Haslo;
    token = ustawienia.RodzajPolaczenia == zewnTamrix ? "" : ustawienia.Token;    // programs have their own
    rodzaj = ustawienia.RodzajPolaczenia;
    const bool zLoginem = rodzaj == zewnBazaSLV || rodzaj == zewnCKTLewiatan || rodzaj == zewnMakro;
    return !zLoginem || !(polaczenie.IsEmpty() || login.IsEmpty() || haslo.IsEmpty());
}

// ---- Writing

void TSLVUstawieniaZewnBazyTowarow::Zapisz()
{
    TZmianaKatalogu zmiana(*BazaDanych, TTransakcja::Wlasna);
    ZapiszWiersze();
    if (RodzajPolaczenia == zewnMakro)
        ZapiszNowyTokenWBazie(BazaDanych, Token);
    zmiana.Koniec();
}

void TSLVUstawieniaZewnBazyTowarow::ZapiszBezTokenu()
{
    TZmianaKatalogu zmiana(*BazaDanych, TTransakcja::Wlasna);
    ZapiszWiersze();
    zmiana.Koniec();
}

void TSLVUstawieniaZewnBazyTowarow::ZapiszWiersze() const
{
    const auto zapisz = [this](const char* nazwa, const AnsiString& wartosc) {
        ZapiszParametr(BazaDanych, grupaKatalogu, nazwa, wartosc, true);
    };
    zapisz("RodzajPolaczenia", ToText(RodzajPolaczenia));
    ZapiszParametr(BazaDanych, grupaKatalogu, "BrakPolaczenia", "", false);
    if (RodzajPolaczenia != zewnEuroPlatform) {
        zapisz("Polaczenie", Polaczenie);
        zapisz("Login", Login);
        zapisz("Haslo", ZakodowanieHasla(Login, Haslo, RodzajPolaczenia != zewnMakro));
    }
    if (RodzajPolaczenia == zewnBazaSLV)
        zapisz("SzukacWgKoduDod", SzukacWgKoduDod ? "1" : "0");
    for (const auto& akcja : akcje)
        if (akcja.rodzaj == RodzajPolaczenia)
            zapisz(akcja.nazwa, ToText(this->*akcja.pole));
}

void TSLVUstawieniaZewnBazyTowarow::ZapiszParametr(TSLVBazaDanych* baza, const AnsiString& grupa,
                                                   const AnsiString& nazwa, const AnsiString& wartosc, bool wstaw)
{
    WykonajSQL(*baza, "delete from Konfig where ParGrupa = {0} and ParNazwa = {1}", {grupa, nazwa});
    if (wstaw)
        Wstaw(*baza, grupa, nazwa, wartosc);
}

void TSLVUstawieniaZewnBazyTowarow::ZapiszDlugiToken(TSLVBazaDanych* baza, const AnsiString& grupa,
                                                     const AnsiString& zakodowany)
{
    constexpr int czesc = 255;
    TZmianaKatalogu zmiana(*baza);
    WykonajSQL(*baza, "delete from Konfig where ParGrupa = {0}\r\n and ParNazwa like {1}", {grupa, "Token_%"});
    for (int i = 0; i * czesc < zakodowany.Length(); i++)
        Wstaw(*baza, grupa, "Token_" + ToText(i, 3), zakodowany.Substring(i * czesc, czesc));
    zmiana.Koniec();
}

void TSLVUstawieniaZewnBazyTowarow::ZapiszNowyTokenWBazie(TSLVBazaDanych* baza, const AnsiString& token)
{
    ZapiszDlugiToken(baza, grupaKatalogu, KodujTokenDbajacOWielkoscLiter(token));
}

void TSLVUstawieniaZewnBazyTowarow::UsunDaneLogowania(TSLVBazaDanych* baza, int rodzaj)
{
    TZmianaKatalogu zmiana(*baza);
    TSLVUstawieniaZewnBazyTowarow zapisane(baza);
    zapisane.RodzajPolaczenia = -1;
    zapisane.OdczytZapisanyRodzajPolaczenia();
    if (rodzaj < 0 || rodzaj == zapisane.RodzajPolaczenia)
        WykonajSQL(*baza, "delete from Konfig where ParGrupa = {0}", {grupaKatalogu});
    ZapiszParametr(baza, grupaKatalogu, "BrakPolaczenia", "0", true);
    zmiana.Koniec();
}

void TSLVUstawieniaZewnBazyTowarow::UstawDomyslniePolaczenieZNorvex(TSLVBazaDanych* baza, const AnsiString& token)
{
    try {
        if (ObecnePolaczenie(*baza).Jest)
            return;
        TZmianaKatalogu zmiana(*baza, TTransakcja::Wlasna);
        const TObecnePolaczenie obecne = ObecnePolaczenie(*baza);    // another workstation may have been faster
        if (obecne.Jest)
            return;
        TSLVUstawieniaZewnBazyTowarow domyslne(baza);
        if (obecne.Demo)
            domyslne.UsunOpcjeDemoNorvex();
        domyslne.RodzajPolaczenia = zewnTamrix;
        domyslne.Polaczenie = AdresHTTPZewnBazy(zewnTamrix);
        domyslne.Token = token;
        domyslne.ZapiszWiersze();
        zmiana.Koniec();
    } catch (const Exception&) {    // the program starts without a catalogue
    }
}

// ---- Passwords and tokens

AnsiString TSLVUstawieniaZewnBazyTowarow::ZakodowanieHasla(const AnsiString& login, const AnsiString& haslo,
                                                           bool jakUzytkownika) const
{
    return ZaszyfrujTekst(haslo, KluczHasel(), jakUzytkownika ? AnsiUpperCase(login) : login);
}

AnsiString TSLVUstawieniaZewnBazyTowarow::DekodowanieHasla(const AnsiString& login, const AnsiString& zakodowane,
                                                           bool jakUzytkownika) const
{
    return zakodowane.IsEmpty()
               ? ""
               : OdszyfrujTekst(zakodowane, KluczHasel(), jakUzytkownika ? AnsiUpperCase(login) : login);
}

AnsiString TSLVUstawieniaZewnBazyTowarow::KodujTokenDbajacOWielkoscLiter(const AnsiString& token)
{
    return ZaszyfrujTekst(token, KluczHasel(), KluczTokenow());
}

AnsiString TSLVUstawieniaZewnBazyTowarow::DekodujTokenDbajacOWielkoscLiter(const AnsiString& zakodowany)
{
    return zakodowany.IsEmpty() ? "" : OdszyfrujTekst(zakodowany, KluczHasel(), KluczTokenow());
}

// ---- The demo

AnsiString TSLVUstawieniaZewnBazyTowarow::DekodujToken(const AnsiString& token) const
{
    if (!Trim(token).IsEmpty())
        return token;
    return CzyJestDemo() ? SekretDemo("TokenDemo") : "";
}

bool TSLVUstawieniaZewnBazyTowarow::CzyTokenDemoNorvex(const AnsiString& token)
{
    return CzyJestDemo() && (Trim(token).IsEmpty() || token == AnsiLowerCase(SekretDemo("ZnakDemo")));
}

TDateTime TSLVUstawieniaZewnBazyTowarow::CzyWybranaOpcjaDemoNorvex(TSLVBazaDanych* baza)
{
    try {
        const std::optional<AnsiString> wybrana = OdczytajUstawienie(*baza, opcjaDemo);
        if (!wybrana)
            return 0;
        TdtTools czas;
        czas.FromString(*wybrana, 7);
        return czas.Value();
    } catch (const Exception&) {    // unreadable counts as not chosen
        return 0;
    }
}

void TSLVUstawieniaZewnBazyTowarow::UsunOpcjeDemoNorvex() { UsunUstawienie(*BazaDanych, opcjaDemo); }
