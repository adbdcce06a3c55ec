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
        if (!TxTools(tekst).ContainsStr(nazwa, true))
            continue;
        const AnsiString nowe = wartosc();
        if (!przedWSQL || !Baza) {
            TxTools zamiana(tekst);
            zamiana.Str2Str(nazwa, nowe, true);
            tekst = zamiana.GetText();
            continue;
        }
        // Between apostrophes the value is a part of the text: an apostrophe of its own must not end it.
        const AnsiString literal = Baza->Literal(nowe), wTekscie = literal.Substring(1, literal.Length() - 2);
        const int dlugosc = AnsiString(nazwa).Length();
        const TSkladniaSQL skladnia = ZnajdzSilnik(Baza->FRodzajBazyDanych)->skladnia;
        for (int i = TxTools(tekst).FindStr(nazwa, true); i >= 0;) {
            const std::string calosc = (*przedWSQL + tekst).Bytes();
            const AnsiString& wstaw =
                TSkaner(calosc, skladnia)[static_cast<size_t>(przedWSQL->Length() + i)] == ::tekst ? wTekscie : nowe;
            tekst.Delete(i, dlugosc);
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
