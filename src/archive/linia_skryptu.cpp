#include "linia_skryptu.h"

#include <cctype>

#include "USlvArch.h"
#include "tollib/TxTools.h"

namespace {

const struct {
    TSLVLiniaSkryptu linia;
    const char* slowo;
} slowaKluczowe[] = {
    {lsOpis, "OPIS"},       {lsKopiuj, "KOPIUJ"},     {lsPrzenies, "PRZENIES"}, {lsUsun, "USUN"},
    {lsWykonaj, "WYKONAJ"}, {lsPolacz, "POLACZ"},     {lsRozlacz, "ROZLACZ"},   {lsPrzejdz, "PRZEJDZ"},
    {lsSQLStart, "SQLSTART"}, {lsSQLStop, "SQLSTOP"},
};

// Letters beyond ASCII count; the underscore and the no-break space, with which MariaDB too ends a word, do not.
bool CzyZnakSlowa(unsigned char z) { return std::isalnum(z) || (z >= 0x80 && z != 0xA0); }

// MariaDB runs what stands in /*!50100 ... */ and /*M!100100 ... */: these digits are no part of the word behind them.
bool CzyNumerWersji(const AnsiString& linia, int miejsce)
{
    while (std::isdigit(linia[miejsce]))
        --miejsce;
    if (linia[miejsce] != '!')
        return false;
    if (linia[miejsce - 1] == 'M' || linia[miejsce - 1] == 'm')
        --miejsce;
    return linia[miejsce - 1] == '*' && linia[miejsce - 2] == '/';
}

bool CzyGranicaPrzed(const AnsiString& linia, int miejsce)
{
    return miejsce == 0 || !CzyZnakSlowa(linia[miejsce - 1]) || CzyNumerWersji(linia, miejsce - 1);
}

// Names with their underscores, other characters one by one, and where each begins.
struct TZnakSQL {
    int miejsce;
    AnsiString tekst;
};
std::vector<TZnakSQL> Rozbij(const AnsiString& linia)
{
    std::vector<TZnakSQL> znaki;
    for (int i = 0; i < linia.Length();) {
        const int od = i;
        while (CzyZnakSlowa(linia[i]) || linia[i] == '_')
            ++i;
        if (i == od)
            ++i;
        if (linia[od] > ' ' && linia[od] != 0xA0)
            znaki.push_back({od, AnsiLowerCase(linia.Substring(od, i - od))});
    }
    return znaki;
}

// "truncate(" is a function, "merge join" and "merge union" are hints. With "transaction log truncate" and "truncate_only"
// engines back up a log.
AnsiString BezDozwolonych(AnsiString linia)
{
    const std::vector<TZnakSQL> znaki = Rozbij(linia);
    const auto slowo = [&](size_t i) { return i < znaki.size() ? znaki[i].tekst : AnsiString(); };
    for (size_t i = 0; i < znaki.size(); ++i) {
        const AnsiString &to = znaki[i].tekst, nastepne = slowo(i + 1);
        const bool log = i >= 2 && slowo(i - 1) == "log" && slowo(i - 2) == "transaction" && !(nastepne == "table");
        if (to == "truncate_only" || (to == "truncate" && (nastepne == "(" || log)) ||
            (to == "merge" && (nastepne == "join" || nastepne == "union")))
            for (int j = 0; j < to.Length(); ++j)
                linia.SetChar(znaki[i].miejsce + j, ' ');
    }
    return linia;
}

// The length of the UTF-8 character with which the bytes begin; 0 when they are no such text.
size_t DlugoscZnaku(std::string_view bajty)
{
    const auto bajt = [&](size_t i) { return i < bajty.size() ? static_cast<unsigned char>(bajty[i]) : 0; };
    const size_t dlugosc = bajt(0) < 0x80 ? 1 : bajt(0) < 0xE0 ? 2 : bajt(0) < 0xF0 ? 3 : 4;
    if (dlugosc > 1 && (bajt(0) < 0xC2 || bajt(0) > 0xF4))
        return 0;
    for (size_t i = 1; i < dlugosc; ++i)
        if ((bajt(i) & 0xC0) != 0x80)
            return 0;
    return dlugosc;
}

// Polish words in Windows-1250, such as "RÓŻE", may be valid UTF-8 too, but then give only letters that Windows-1250
// lacks.
bool CzyUtf8(std::string_view bajty)
{
    bool znane = false;
    while (!bajty.empty()) {
        const size_t dlugosc = DlugoscZnaku(bajty);
        if (dlugosc == 0)
            return false;
        znane = znane || (dlugosc > 1 && !(AnsiString(bajty.substr(0, dlugosc)) == "?"));
        bajty.remove_prefix(dlugosc);
    }
    return znane;
}

}    // namespace

bool slvdb::CzytajLinieSkryptu(TMFile& plik, AnsiString& linia)
{
    if (!plik.ReadLine(linia, "\r\n"))
        return false;
    std::string bajty = linia.Bytes();
    if (bajty.starts_with("\xEF\xBB\xBF"))
        bajty.erase(0, 3);
    linia = CzyUtf8(bajty) ? AnsiString(std::string_view{bajty}) : AnsiString::FromBytes(bajty);
    return true;
}

int TSLVSkrypt::ParsujLinie(TStrings* parametry, const AnsiString& linia)
{
    parametry->Clear();
    AnsiString slowo;
    const auto dodaj = [&](bool takzePuste) {
        if (takzePuste || !slowo.IsEmpty())
            parametry->Add(slowo);
        slowo = "";
    };
    const AnsiString znaki = Trim(linia);
    bool wCudzyslowie = false;
    for (int i = 0; i < znaki.Length(); ++i) {
        const unsigned char z = znaki[i] == '\t' ? ' ' : znaki[i];
        if (z == '"' && wCudzyslowie && znaki[i + 1] == '"') {
            slowo += "\"";
            ++i;
        } else if (z == '"') {
            dodaj(wCudzyslowie);
            wCudzyslowie = !wCudzyslowie;
        } else if (wCudzyslowie || (z != ' ' && z != ';')) {
            slowo += AnsiString::OfChar(z);
        } else {
            dodaj(false);
            if (z == ';')
                break;
        }
    }
    dodaj(false);
    if (parametry->GetCount() == 0)
        return lsPusta;

    const AnsiString pierwsze = AnsiUpperCase(Trim(TxTools((*parametry)[0]).NoPl()));
    parametry->Delete(0);
    for (const auto& [kod, nazwa] : slowaKluczowe)
        if (pierwsze == nazwa)
            return kod;
    return lsNieznana;
}

bool TSLVSkrypt::CzyLiniaZaczynaSieOdSlowa(const AnsiString& linia, const AnsiString& slowo)
{
    const AnsiString tekst = Trim(linia), szukane = Trim(slowo);
    const int dlugosc = szukane.Length();
    return dlugosc > 0 && TxTools(tekst).NCompare(szukane, dlugosc, true) == 0 && !CzyZnakSlowa(tekst[dlugosc]);
}

bool TSLVSkrypt::CzyLiniaZawieraSlowo(const AnsiString& linia, const AnsiString& slowo)
{
    const AnsiString tekst = Trim(linia), szukane = Trim(slowo);
    const TxTools znaki(tekst);
    for (int i = znaki.FindStr(szukane, true); i >= 0; i = znaki.FindStr(szukane, true, i + szukane.Length()))
        if (CzyGranicaPrzed(tekst, i) && !CzyZnakSlowa(tekst[i + szukane.Length()]))
            return true;
    return false;
}

bool slvdb::CzyZmieniaDane(const AnsiString& linia)
{
    const AnsiString reszta = BezDozwolonych(linia);
    for (const char* slowo : {"INSERT", "UPDATE", "DELETE", "CREATE", "DROP", "TRUNCATE", "MERGE"})
        if (TSLVSkrypt::CzyLiniaZawieraSlowo(reszta, slowo))
            return true;
    return false;
}

AnsiString slvdb::NazwaPliku(const AnsiString& sciezka)
{
    int od = sciezka.Length();
    while (od > 0 && sciezka[od - 1] != '\\' && sciezka[od - 1] != '/')
        --od;
    return sciezka.Substring(od);
}
