#include <optional>

#include "USLVDB.h"
#include "USlvArch.h"
#include "rtl/Dates.h"
#include "silniki.h"
#include "tollib/TdtTools.h"
#include "tollib/TxTools.h"

namespace {

constexpr char programy[] = "<BINARIA>";

AnsiString WielkieBezOgonkow(const AnsiString& nazwa) { return AnsiUpperCase(TxTools(nazwa).NoPl()); }

// With "/", which other programs and the database servers take too.
AnsiString KatalogProgramow()
{
    AnsiString katalog = Trim(TSLVBazaDanych::WczytajSciezkeDoBinariow());
    while (katalog[katalog.Length() - 1] == '\\')
        katalog = Trim(katalog.Substring(0, katalog.Length() - 1));
    return Replace(katalog, "\\", "/");
}

// What the script has behind the programs folder is the rest of a path, up to the next quote sign.
void UkosnikiZaProgramami(AnsiString& tekst)
{
    for (int i = TxTools(tekst).FindStr(programy, true); i >= 0; i = TxTools(tekst).FindStr(programy, true, i + 1))
        for (int j = i; j < tekst.Length() && tekst[j] != '\'' && tekst[j] != '"'; ++j)
            if (tekst[j] == '\\')
                tekst.SetChar(j, '/');
}

// Does this place stand between apostrophes? Also in a block of code between $$.
bool CzyWTekscie(std::string_view sql, size_t miejsce, TSqlSyntax skladnia)
{
    const TSqlScanner znaki(sql, skladnia);
    if (znaki[miejsce] != TSqlPart::Dollars)
        return znaki[miejsce] == TSqlPart::Text;
    size_t blok = miejsce;
    while (blok > 0 && znaki[blok - 1] == TSqlPart::Dollars)
        --blok;
    blok = sql.find('$', blok + 1) + 1;
    return miejsce >= blok && CzyWTekscie(sql.substr(blok), miejsce - blok, skladnia);
}

// The same for a place of a line. The apostrophes may have been opened in front of it.
bool CzyWTekscie(const TSLVBazaDanych& baza, const AnsiString& przed, const AnsiString& linia, int miejsce)
{
    return CzyWTekscie((przed + linia).Bytes(), static_cast<size_t>(przed.Length() + miejsce), baza.Silnik().skladnia);
}

// There an apostrophe of the value must not end the text.
AnsiString CzescTekstu(const TSLVBazaDanych& baza, const AnsiString& wartosc)
{
    const AnsiString literal = baza.Literal(wartosc);
    return literal.Substring(1, literal.Length() - 2);
}

}    // namespace

void TSLVSkrypt::RozwinSlowaKluczowe(AnsiString& tekst) { Rozwin(tekst, nullptr); }

void TSLVSkrypt::RozwinWSQL(AnsiString& linia, const AnsiString& przed) { Rozwin(linia, &przed); }

void TSLVSkrypt::Rozwin(AnsiString& tekst, const AnsiString* przedWSQL)
{
    UkosnikiZaProgramami(tekst);
    const TdtTools teraz(Now());
    const AnsiString stempel = teraz.ToString(13);
    const struct {
        const char* nazwa;
        std::function<AnsiString()> wartosc;
    } makra[] = {
        {"<PARAMETRY_BAZY>",
         [this] {
             AnsiString wartosc;
             if (OnMakro)
                 OnMakro(this, smParametryBazy, wartosc);
             return wartosc;
         }},
        {"<BAZA>", [this] { return Trim(NazwaPolaczenia); }},
        {"<DATA>", [&] { return stempel.Substring(0, 8); }},
        {"<CZAS>", [&] { return stempel.Substring(8, 4); }},
        {"<DZIEN_TYG>", [&] { return WielkieBezOgonkow(teraz.ToDayOfWeekNamePl(true)); }},
        {"<MIESIAC>", [&] { return WielkieBezOgonkow(teraz.ToMonthNamePl(true)); }},
        {programy, KatalogProgramow},
    };
    for (const auto& [nazwa, wartosc] : makra) {
        int i = TxTools(tekst).FindStr(nazwa, true);
        if (i < 0)
            continue;
        const AnsiString nowe = wartosc();
        while (i >= 0) {
            const bool wTekscie = przedWSQL && Baza && CzyWTekscie(*Baza, *przedWSQL, tekst, i);
            const AnsiString wstaw = wTekscie ? CzescTekstu(*Baza, nowe) : nowe;
            tekst.Delete(i, AnsiString(nazwa).Length());
            tekst.Insert(i, wstaw);
            i = TxTools(tekst).FindStr(nazwa, true, i + wstaw.Length());
        }
    }
}

void TSLVSkrypt::ProcesujParametry(TStrings* lista)
{
    for (int i = 0; i < lista->GetCount(); ++i)
        RozwinSlowaKluczowe((*lista)[i]);
}
