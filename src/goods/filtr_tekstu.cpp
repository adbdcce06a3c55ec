#include "filtr_tekstu.h"

#include "rtl/Exceptions.h"
#include "tollib/TKMQuery.h"
#include "tollib/TxTools.h"

namespace {

// Where only runs of '*' remain single, and a lone '*' asks for at least one character.
void UprosMaske(AnsiString& tekst, AnsiString& maska)
{
    std::string znaki, wzor;
    for (int i = 0; i < maska.Length(); i++)
        if (maska[i] != '*' || maska[i - 1] != '*') {
            znaki += static_cast<char>(tekst[i]);
            wzor += static_cast<char>(maska[i]);
        }
    if (wzor == "*")
        znaki += '?', wzor += '?';
    tekst = AnsiString::FromBytes(std::move(znaki));
    maska = AnsiString::FromBytes(std::move(wzor));
}

}    // namespace

void TSLVFiltrowanieTekstu::UstawSekwencje(const AnsiString& tekst, bool doslownie)
{
    const AnsiString szukane = tekst;    // it may be the search held now
    FTeksty.clear();
    FGrupy.clear();
    if (doslownie) {
        int poczatek = 0;
        DekodujFiltr_PominBialeZnaki(szukane, poczatek);
        Sekwencja = szukane.Substring(poczatek);
        if (!Sekwencja.IsEmpty())
            Dodaj(Sekwencja + "*", AnsiString::OfChar('_', Sekwencja.Length()) + "*", false, false);
        return;
    }
    Sekwencja = Trim(szukane);
    AnsiString fragment, maska;
    bool orowany, wykluczony, odPoczatku, doKonca;
    for (int i = 0;
         DekodujFiltr_KolejnyFragment(Sekwencja, i, fragment, maska, orowany, wykluczony, odPoczatku, doKonca);) {
        if (fragment.IsEmpty())
            continue;
        const AnsiString przed = odPoczatku ? "" : "*", po = doKonca ? "" : "*";
        fragment = przed + fragment + po;
        maska = przed + maska + po;
        UprosMaske(fragment, maska);
        Dodaj(fragment, maska, orowany, wykluczony);
    }
}

void TSLVFiltrowanieTekstu::Dodaj(const AnsiString& tekst, const AnsiString& maska, bool orowany, bool wykluczony)
{
    const size_t numer = FTeksty.size();
    if (numer == 0 || orowany)
        FGrupy.push_back({numer, numer});
    FGrupy.back().Do = numer;
    FTeksty.push_back({tekst, maska, orowany, wykluczony, TWzorzecTekstu(tekst, maska, true)});
}

const TSLVFiltrowanieTekstu::TTekst& TSLVFiltrowanieTekstu::Tekst(int i) const
{
    if (i < 0 || i >= IleTekstow())
        throw EIndex("Wyszukiwanie nie ma tekstu o numerze " + ToText(i));
    return FTeksty[static_cast<size_t>(i)];
}

void TSLVFiltrowanieTekstu::KolejneFlagi(int i, bool& orowany, bool& wykluczony) const
{
    const bool jest = i >= 0 && i < IleTekstow();
    orowany = jest && Tekst(i).Orowany;
    wykluczony = jest && Tekst(i).Wykluczony;
}

bool TSLVFiltrowanieTekstu::ZnajdzGrupeOrowana(int& odTekstu, int& doTekstu, int grupa) const
{
    const bool jest = grupa >= 0 && grupa < static_cast<int>(FGrupy.size());
    odTekstu = jest ? static_cast<int>(FGrupy[static_cast<size_t>(grupa)].Od) : -1;
    doTekstu = jest ? static_cast<int>(FGrupy[static_cast<size_t>(grupa)].Do) : -1;
    return jest;
}

void TSLVFiltrowanieTekstu::DopasujTekstyDoWartosciTekstowej(const AnsiString& wartosc, bool* pasuje, int odTekstu,
                                                             int doTekstu) const
{
    for (int i = odTekstu; i <= doTekstu; i++)
        pasuje[i] = pasuje[i] || Tekst(i).Wzorzec.Pasuje(wartosc.Bytes());
}

void TSLVFiltrowanieTekstu::DopasujTekstyDoPolaTekstowego(const TMField* pole, bool* pasuje, int odTekstu,
                                                          int doTekstu) const
{
    DopasujTekstyDoWartosciTekstowej(pole->GetAsString(), pasuje, odTekstu, doTekstu);
}

bool TSLVFiltrowanieTekstu::CzyDopasowanieTekstowOkDlaGrupyOrowanej(const bool* pasuje, int odTekstu,
                                                                    int doTekstu) const
{
    for (int i = odTekstu; i <= doTekstu; i++)
        if (pasuje[i] == Tekst(i).Wykluczony)
            return false;
    return true;
}

AnsiString TSLVFiltrowanieTekstu::KolejnaMaskaLikeDlaSQL(int i) const
{
    const TTekst& tekst = Tekst(i);
    const int styl = TxTools::DBLiterals;
    const bool ukosnik = styl == 2 || styl == 3;    // else brackets hold a wildcard
    // Whatever engine runs this in the end: before an apostrophe stands no lone backslash, which would take it along.
    const std::string specjalne = ukosnik ? "%_\\" : "%_[]\\";
    std::string wzorzec;
    for (int j = 0; j < tekst.Maska.Length(); j++) {
        const char znak = static_cast<char>(tekst.Tekst[j]);
        if (tekst.Maska[j] == '*')
            wzorzec += '%';
        else if (tekst.Maska[j] == '?')
            wzorzec += '_';
        else if (specjalne.find(znak) == std::string::npos)
            wzorzec += znak;
        else if (ukosnik)
            (wzorzec += '\\') += znak;
        else
            ((wzorzec += '[') += znak) += ']';
    }
    return AnsiString::FromBytes(std::move(wzorzec));
}

bool TSLVFiltrowanieTekstu::CzyDodacWarunekSQLDlaWybranychPol(AnsiString& warunek, const TSLVPolaFiltrowane* pola,
                                                              const TSLVPoprawWarunekPola& popraw, int param1,
                                                              int param2) const
{
    warunek = "";
    const int ilePol = pola->GetIleWybranych();
    if (FTeksty.empty() || ilePol < 1)
        return false;
    const bool grupy = FGrupy.size() > 1, wielePol = ilePol > 1;
    const AnsiString wciecie = "      ", wciecieTekstu = wciecie + (grupy ? "  " : "");
    warunek = grupy ? "((" : "";
    for (int i = 0; i < IleTekstow(); i++) {
        const TTekst& tekst = Tekst(i);
        if (i > 0)
            warunek += tekst.Orowany ? ") or\r\n" + wciecie + "(" : " and\r\n" + wciecieTekstu;
        warunek += wielePol ? "(" : "";
        for (int j = 0; j < ilePol; j++) {
            AnsiString wyrazenie = pola->GetWybraneWSQL(j), przyrostek, wzorzec = KolejnaMaskaLikeDlaSQL(i);
            bool zaprzeczenie = tekst.Wykluczony;
            if (popraw)
                popraw(wyrazenie, przyrostek, wzorzec, zaprzeczenie, pola->GetKolejneWybrane(j), param1, param2);
            if (j > 0)
                warunek += (tekst.Wykluczony ? " and\r\n" : " or\r\n") + wciecieTekstu + " ";
            warunek +=
                wyrazenie + (zaprzeczenie ? " not like " : " like ") + TxTools(wzorzec).ToDBField(-1) + przyrostek;
        }
        warunek += wielePol ? ")" : "";
    }
    warunek += AnsiString(grupy ? "))" : "") + "\r\n";
    return true;
}

bool TSLVFiltrowanieTekstu::DekodujFiltr_CzyBialyZnak(unsigned char znak)
{
    return znak == '\t' || znak == '\n' || znak == '\r' || znak == ' ';
}

void TSLVFiltrowanieTekstu::DekodujFiltr_PominBialeZnaki(const AnsiString& tekst, int& pozycja)
{
    while (DekodujFiltr_CzyBialyZnak(tekst[pozycja]))
        pozycja++;
}

bool TSLVFiltrowanieTekstu::DekodujFiltr_CzySlowoKluczowe(const AnsiString& tekst, int& pozycja,
                                                          const AnsiString& slowo, bool bezWielkosciLiter,
                                                          bool wymagajPrzed, bool wymagajPo)
{
    const int za = pozycja + slowo.Length();
    if (slowo.IsEmpty() || pozycja < 0 || za > tekst.Length())
        return false;
    if (za < tekst.Length() && !DekodujFiltr_CzyBialyZnak(tekst[za]))
        return false;
    const AnsiString tutaj = tekst.Substring(pozycja, slowo.Length());
    if (bezWielkosciLiter ? !(AnsiUpperCase(tutaj) == AnsiUpperCase(slowo)) : !(tutaj == slowo))
        return false;
    if (wymagajPrzed) {    // what separates the words is not looked at
        int przed = pozycja - 2;
        while (przed >= 0 && DekodujFiltr_CzyBialyZnak(tekst[przed]))
            przed--;
        if (przed < 0)
            return false;
    }
    if (wymagajPo) {
        int po = za + 1;
        DekodujFiltr_PominBialeZnaki(tekst, po);
        if (po >= tekst.Length())
            return false;
    }
    pozycja = za;
    return true;
}

void TSLVFiltrowanieTekstu::DekodujFiltr_AnalizujPrefiksy(const AnsiString& tekst, int& pozycja, bool& wykluczony,
                                                          bool& odPoczatku)
{
    wykluczony = odPoczatku = false;
    for (;; pozycja++) {
        bool& prefiks = tekst[pozycja] == '-' ? wykluczony : odPoczatku;
        if ((tekst[pozycja] != '-' && tekst[pozycja] != '^') || prefiks)    // a second one belongs to the text
            return;
        prefiks = true;
    }
}

bool TSLVFiltrowanieTekstu::DekodujFiltr_KolejnyFragment(const AnsiString& tekst, int& pozycja,
                                                         AnsiString& tekstFragmentu, AnsiString& maska, bool& orowany,
                                                         bool& wykluczony, bool& odPoczatku, bool& doKonca)
{
    pozycja = std::max(pozycja, 0);
    DekodujFiltr_PominBialeZnaki(tekst, pozycja);
    orowany = DekodujFiltr_CzySlowoKluczowe(tekst, pozycja, "OR", false, true, true);
    DekodujFiltr_PominBialeZnaki(tekst, pozycja);
    DekodujFiltr_AnalizujPrefiksy(tekst, pozycja, wykluczony, odPoczatku);

    std::string znaki, wzor;
    bool wCudzyslowie = false, zwykly = false;    // zwykly: the last character was neither a quote nor behind a '\'
    for (; pozycja < tekst.Length() && (wCudzyslowie || !DekodujFiltr_CzyBialyZnak(tekst[pozycja])); pozycja++) {
        zwykly = false;
        if (tekst[pozycja] == '"') {
            wCudzyslowie = !wCudzyslowie;
            continue;
        }
        if (tekst[pozycja] == '\\' && pozycja + 1 < tekst.Length())
            pozycja++;
        else
            zwykly = true;
        znaki += static_cast<char>(tekst[pozycja]);
        wzor += zwykly && tekst[pozycja] == '*' ? '*' : '_';
    }
    doKonca = zwykly && znaki.ends_with('^');
    if (doKonca) {
        znaki.pop_back();
        wzor.pop_back();
    }
    tekstFragmentu = AnsiString::FromBytes(std::move(znaki));
    maska = AnsiString::FromBytes(std::move(wzor));
    return pozycja < tekst.Length() || !tekstFragmentu.IsEmpty();
}

bool TSLVFiltrowanieTekstu::CzyWartoscTekstowaPasujeDoTekstu(const AnsiString& wartosc, const AnsiString& tekst,
                                                             const AnsiString& maska)
{
    return TWzorzecTekstu(tekst, maska, false).Pasuje(wartosc.Bytes());
}
