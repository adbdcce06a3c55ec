#include "agent_etykiet.h"

#include <algorithm>

#include "ustawienia_uslugi.h"

namespace {

// clang-format off
constexpr struct {
    const char *kod, *opis;
    bool regulyPromocji;
} akcjeEtykiet[] = {
    {"DMSerwer",       "Domyślny wydruku etykiety",                     false},
    {"DMSerwerHZCJZC", "Etykiety towarów z HZC jednoraz. zmiana ceny",  false},
    {"DMSerwerHZCSP",  "Etykiety towarów z HZC start promocji",         false},
    {"DMSerwerHZCKP",  "Etykiety towarów z HZC koniec promocji",        false},
    {"DMSerwerQNSP",   "Quenlo - etykiety towarów start promocji",      true},
    {"DMSerwerQNKP",   "Quenlo - etykiety towarów koniec promocji",     true},
};
// clang-format on

AnsiString WartoscIlosci(const AnsiString& kod) { return (kod == "DMSerwer" ? AnsiString() : kod) + "PoIleEtykiet"; }

}    // namespace

AnsiString slvdb::OpisAkcjiEtykiety(const AnsiString& kod)
{
    for (const auto& akcja : akcjeEtykiet)
        if (kod == akcja.kod)
            return akcja.opis;
    return "<brak informacji>";
}

AnsiString slvdb::KodAkcjiEtykiety(int numer)
{
    return numer >= 0 && numer < static_cast<int>(std::size(akcjeEtykiet)) ? akcjeEtykiet[numer].kod : "";
}

void TSLVKonfiguracjaAgenta::PrzygotujDomyslneAkcjeEtykiet(TSLVAkcjeEtykiet* akcje, bool zAkcjamiQN)
{
    for (const auto& akcja : akcjeEtykiet)
        if (!akcja.regulyPromocji || zAkcjamiQN)
            (*akcje)[akcja.kod] = std::make_unique<TSLVAgentAkcjaEtykiety>(akcja.kod, "", 1);
}

void TSLVKonfiguracjaAgenta::KopiujAkcjeEtykiet(const TSLVAkcjeEtykiet* zrodlo, TSLVAkcjeEtykiet* cel)
{
    for (const auto& [kod, akcja] : *zrodlo) {
        auto& kopia = (*cel)[kod];
        if (!kopia)
            kopia = std::make_unique<TSLVAgentAkcjaEtykiety>();
        *kopia = *akcja;    // programs may hold a pointer to it
    }
}

void TSLVKonfiguracjaAgenta::DodajAkcjeEtykiety(const AnsiString& kod, const AnsiString& serwerWydruku,
                                                int iloscEtykiet)
{
    AkcjeEtykiet[kod] = std::make_unique<TSLVAgentAkcjaEtykiety>(kod, serwerWydruku, iloscEtykiet);
}

TSLVAgentAkcjaEtykiety* TSLVKonfiguracjaAgenta::PobierzAkcjeEtykiety(const AnsiString& kod) const
{
    const auto akcja = AkcjeEtykiet.find(kod);
    return akcja != AkcjeEtykiet.end() ? akcja->second.get() : nullptr;
}

bool TSLVKonfiguracjaAgenta::OdczytUstawienZRejestru(const AnsiString& polaczenie, AnsiString& uzytkownik, int& przerwa,
                                                     int& ponawianie, bool& nieDrukEtykBezCeny,
                                                     bool& nieDrukEtykBezStanu, bool& drukPrzeceny,
                                                     int& dodacDoBufEtykiet, TSLVAkcjeEtykiet* akcje)
{
    const TSLVKonfiguracjaAgenta domyslna;
    uzytkownik = domyslna.Uzytkownik;
    przerwa = domyslna.Przerwa;
    ponawianie = domyslna.Ponawianie;
    dodacDoBufEtykiet = domyslna.DodacDoBufEtykiet;
    int bezCeny = 0, bezStanu = 0, przeceny = 0;    // other numbers than 1 mean no, too
    std::vector<TPoleOdczytu> pola = {
        {.Nazwa = "Uzytkownik", .Cel = &uzytkownik, .JakZapisany = true},
        {"Ponawianie", &ponawianie, 0, 999},
        {"Przerwa", &przerwa, 0, 999},
        {"NieDrukEtykBezCeny", &bezCeny},
        {"NieDrukEtykBezStanu", &bezStanu},
        {"DrukPrzeceny", &przeceny},
        {"DodacDoBufEtykiet", &dodacDoBufEtykiet, 0, 1},
    };
    for (const auto& [kod, akcja] : *akcje) {
        pola.push_back({.Nazwa = kod, .Cel = &akcja->SerwerWydruku, .JakZapisany = true});
        pola.push_back({WartoscIlosci(kod), &akcja->IloscEtykiet, 0, 999});
    }
    const bool sa = OdczytajUstawieniaUslugi(uslugaAgenta, polaczenie, pola);
    nieDrukEtykBezCeny = bezCeny == 1;
    nieDrukEtykBezStanu = bezStanu == 1;
    drukPrzeceny = przeceny == 1;
    return sa;
}

void TSLVKonfiguracjaAgenta::ZapisUstawienDoRejestru(const AnsiString& polaczenie) const
{
    std::vector<TPoleZapisu> pola = {
        {"Uzytkownik", Uzytkownik},
        {"Ponawianie", Ponawianie},
        {"Przerwa", Przerwa},
        {"NieDrukEtykBezCeny", NieDrukEtykBezCeny},
        {"NieDrukEtykBezStanu", NieDrukEtykBezStanu},
        {"DrukPrzeceny", DrukPrzeceny},
        {"DodacDoBufEtykiet", DodacDoBufEtykiet},
    };
    for (const auto& [kod, akcja] : AkcjeEtykiet) {
        const bool drukowana = !akcja->SerwerWydruku.IsEmpty();
        pola.push_back({kod, akcja->SerwerWydruku, true});
        if (drukowana)
            pola.push_back({WartoscIlosci(kod), akcja->IloscEtykiet});
        else
            pola.push_back({WartoscIlosci(kod), "", true});
    }
    ZapiszUstawieniaUslugi(uslugaAgenta, polaczenie, pola);
}
