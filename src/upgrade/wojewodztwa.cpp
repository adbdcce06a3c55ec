#include <set>

#include "kroki_danych.h"
#include "ustawienia_w_bazie.h"
#include "zapytanie.h"

namespace {

constexpr const char* wojewodztwa[] = {
    "dolnośląskie",  "kujawsko-pomorskie", "lubelskie", "lubuskie",  "łódzkie", "małopolskie",    "mazowieckie",
    "opolskie",      "podkarpackie",       "podlaskie", "pomorskie", "śląskie", "świętokrzyskie", "warmińsko-mazurskie",
    "wielkopolskie", "zachodniopomorskie",
};

// The texts of contractors, and of the shops' contractors as a head office keeps them.
constexpr struct {
    const char *tabela, *dodatkoweAdresy, *zmiana;
} opisy[] = {
    {"KontrOpis",
     R"(select O.Znaczenie, O.Tekst, I.Tekst as Ile, O.KontrId, 0 as SklepId
        from KontrOpis O, KontrOpis I
        where O.Znaczenie >= 8009 and I.Znaczenie = 61 and I.KontrId = O.KontrId)",
     "update KontrOpis set Tekst = {0} where Znaczenie = {1} and KontrId = {2} and Tekst = {4}"},
    {"SklepKontrOpis",
     R"(select O.Znaczenie, O.Tekst, I.Tekst as Ile, O.SklepKontrId, O.SklepId
        from SklepKontrOpis O, SklepKontrOpis I
        where O.Znaczenie >= 8009 and I.Znaczenie = 61 and I.SklepKontrId = O.SklepKontrId and I.SklepId = O.SklepId)",
     R"(update SklepKontrOpis set Tekst = {0}
        where Znaczenie = {1} and SklepKontrId = {2} and SklepId = {3} and Tekst = {4})"},
};

const char* ZnajdzWojewodztwo(const AnsiString& tekst)    // in any letter case; null when it is none
{
    for (const char* nazwa : wojewodztwa)
        if (AnsiCompareText(tekst, nazwa) == 0)
            return nazwa;
    return nullptr;
}

void UjednolicAdresy(TSLVBazaDanych& baza, const char* tabela)
{
    std::set<AnsiString> inaczejZapisane;
    for (TZapytanie adresy(baza, "select Tekst from {0} where Znaczenie = 115", {KodSQL{tabela}}); !adresy.GetEnd();
         adresy.Next())
        inaczejZapisane.insert(adresy.GetFields(0)->GetAsString());
    for (const AnsiString& tekst : inaczejZapisane)
        // "like" keeps apart what "=" takes for equal on MariaDB: texts with blanks at the end. On PostgreSQL it is the
        // other way round, with letter cases.
        if (const char* nazwa = ZnajdzWojewodztwo(tekst); nazwa && tekst != nazwa)
            WykonajSQL(baza, "update {0} set Tekst = {1} where Znaczenie = 115 and Tekst = {2} and Tekst like {2}",
                       {KodSQL{tabela}, nazwa, tekst});
}

// Each further address has 20 numbers of its own; 61 tells how many there are. A restored shop may hold them twice.
void UjednolicDodatkoweAdresy(TSLVBazaDanych& baza, const char* select, const char* zmiana)
{
    for (TZapytanie adresy(baza, select); !adresy.GetEnd(); adresy.Next()) {
        const int znaczenie = adresy.GetFields(0)->GetAsInteger();
        const AnsiString tekst = adresy.GetFields(1)->GetAsString();
        const int ile = ToInt(adresy.GetFields(2)->GetAsString(), 0);
        const char* nazwa = ZnajdzWojewodztwo(tekst);
        if ((znaczenie - 8009) % 20 == 0 && (znaczenie - 8009) / 20 < ile && nazwa && tekst != nazwa)
            WykonajSQL(
                baza, zmiana,
                {nazwa, znaczenie, adresy.GetFields(3)->GetAsInteger(), adresy.GetFields(4)->GetAsInteger(), tekst});
    }
}

}    // namespace

void slvdb::UjednolicNazwyWojewodztw(TSLVBazaDanych& baza)
{
    if (!TZapytanie(baza, "select ParWartosc from Konfig where ParGrupa = 'Dane_wojewodztwa'").GetEnd())
        return;
    AnsiString lista;
    for (const char* nazwa : wojewodztwa)
        lista += (lista.IsEmpty() ? "" : ";") + AnsiString(nazwa);
    ZapiszUstawienie(baza, {"Dane_wojewodztwa", "Wojewodztwa_0"}, lista);

    for (const auto& opis : opisy) {
        UjednolicAdresy(baza, opis.tabela);
        UjednolicDodatkoweAdresy(baza, opis.dodatkoweAdresy, opis.zmiana);
    }
    constexpr TUstawienie firmy = {"Firma", "Wojewodztwo"};
    if (const char* nazwa = ZnajdzWojewodztwo(OdczytajUstawienie(baza, firmy).value_or("")))
        ZapiszUstawienie(baza, firmy, nazwa);
}
