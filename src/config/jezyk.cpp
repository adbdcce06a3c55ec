#include <map>

#include "USLVDB.h"
#include "klucz_ustawien.h"
#include "rtl/Exceptions.h"
#include "rtl/Files.h"
#include "rtl/Program.h"
#include "rtl/Seams.h"
#include "teksty.h"
#include "tollib/TMFile.h"
#include "tollib/TdtTools.h"
#include "tollib/TxTools.h"

namespace {

const char polski[] = "PL";    // the language of the texts in the code

struct TZasobJezykowy {
    std::unique_ptr<TMLgTools> Narzedzie = std::make_unique<TMLgTools>();    // without a file: the texts in the code
    TDateTime CzasPliku = 0;                                                 // of the file that was read, and a second
};

std::map<AnsiString, TZasobJezykowy> zasoby;    // by code; the empty one stands for the texts in the code
AnsiString uzywany, domyslny;

// Empty when the texts were read, else what was wrong.
AnsiString WczytajTeksty(TMLgTools& narzedzie, const AnsiString& kod)
{
    const TBusyCursor klepsydra;
    const AnsiString plik = "\"" + narzedzie.GetFilePath() + "\"";
    try {
        int blad = 0;
        if (!narzedzie.LoadStringsFromFile(true, true, &blad))
            return TekstBazy("TSLVBazaLangUsestr", "Błąd odczytu pliku językowego") + plik + " - " +
                   TekstBazy("TSLVBazaLangUsestr_00001", "kod błędu: ") + ToText(blad);
        if (AnsiCompareText(Trim(narzedzie.GetLanguage()), kod) != 0 ||
            AnsiCompareText(Trim(narzedzie.GetProduct()), "SlvWin") != 0)
            return TekstBazy("TSLVBazaLangUsestr_00002", "Błąd odczytu pliku językowego") + plik + " - " +
                   TekstBazy("TSLVBazaLangUsestr_00003", "niewłaściwy produkt lub język.");
        return "";
    } catch (const std::exception&) {
        return TekstBazy("TSLVBazaLangUsestr_00004", "Wystąpił nieznany błąd przy próbie odczytu pliku językowego") +
               plik;
    }
}

void ZapiszBlad(const AnsiString& plikLogu, const AnsiString& blad)
{
    try {
        TMFile log;
        log.SetPath(plikLogu);
        log.Open();
        log.SetPointer(log.GetSize());
        log.WriteLine(TdtTools(Now()).ToString(7) + ": " + blad);
    } catch (const Exception&) {    // a folder that may not be written must not stop the change of language
    }
}

void WczytajPlik(TZasobJezykowy& zasob, const AnsiString& kod, const AnsiString& sciezka)
{
    const AnsiString plik = sciezka + ".mlg";
    const TDateTime czas = Files::Time(plik);
    if (zasob.Narzedzie->GetFilePath() == plik && zasob.CzasPliku >= czas)
        return;
    auto nowe = std::make_unique<TMLgTools>();
    nowe->SetFilePath(plik);
    if (const AnsiString blad = WczytajTeksty(*nowe, kod); !blad.IsEmpty())
        return ZapiszBlad(sciezka + ".log", blad);
    zasob.Narzedzie = std::move(nowe);
    zasob.CzasPliku = czas + Seconds(1);
}

// The caller makes the answer the language in use, since a newer file replaces the tool.
TMLgTools* ZnajdzLubWczytajJezyk(const AnsiString& kod)
{
    TZasobJezykowy& zasob = zasoby[kod];
    // A language file names its own language under this key.
    if (!kod.IsEmpty() && kod != TekstBazy("TSLVZasoZnajdzLuifAJezyk", polski))
        for (const AnsiString& folder :
             {TSLVBazaDanych::OkreslSciezkeDoSterownikow(), TSLVBazaDanych::WczytajSciezkeDoBinariow()})
            if (const AnsiString sciezka = folder + "SlvWin" + kod; Files::Exists(sciezka + ".mlg")) {
                WczytajPlik(zasob, kod, sciezka);
                break;
            }
    return zasob.Narzedzie.get();
}

AnsiString KodZLiniiPolecen()
{
    const TxTools linia(Program::CommandLine());
    int miejsce = linia.FindStr("-lang:", true);
    if (miejsce < 0)
        miejsce = linia.FindStr("/lang:", true);
    if (miejsce < 0)
        return "";
    return TSLVBazaDanych::LangValidate(Trim(linia.GetText().Substring(miejsce + 6)), 0);
}

AnsiString KodZUstawien()
{
    try {
        return TSLVBazaDanych::LangValidate(OdczytajTekst(KluczMaszyny("Instalacja"), "Language").value_or(""), 0);
    } catch (const Exception&) {    // a program must start without its settings, too
        return "";
    }
}

void ZakonczWydrukWInnymJezyku() { TMLgTools::LgDBPrintDocOnly = TMLgTools::IsPrintingDocInLg = false; }

}    // namespace

void TSLVBazaDanych::LangInit()
{
    if (TMLgTools::LgDB)
        return;
    TMLgTools::LgDB = ZnajdzLubWczytajJezyk("");
    domyslny = KodZLiniiPolecen();
    if (domyslny.IsEmpty())
        domyslny = KodZUstawien();
    if (domyslny.IsEmpty())
        domyslny = polski;
    LangUse(domyslny);
}

void TSLVBazaDanych::LangUse(const AnsiString& kod)
{
    LangInit();
    ZakonczWydrukWInnymJezyku();
    uzywany = LangValidate(kod, 0);
    if (uzywany.IsEmpty())
        uzywany = domyslny;
    EMException::Language = uzywany == polski ? 0 : 1;
    TMLgTools::LgDB = ZnajdzLubWczytajJezyk(uzywany);
}

AnsiString TSLVBazaDanych::LangValidate(const AnsiString& tekst, int od)
{
    for (const char* kod : {"EN", polski})
        if (TxTools(tekst).NCompareFrom(od, kod, 2, true) == 0)
            return kod;
    return "";
}

AnsiString TSLVBazaDanych::LangUsed() { return uzywany; }

AnsiString TSLVBazaDanych::DefaultLang() { return domyslny; }

void TSLVBazaDanych::LangFree()
{
    TMLgTools::LgDB = nullptr;
    uzywany = domyslny = "";
    zasoby.clear();
    ZakonczWydrukWInnymJezyku();
}

void TSLVBazaDanych::PrzygotujZasobyJezykoweDlaWydruku(const AnsiString& kod)
{
    AnsiString jezyk = LangValidate(kod, 0);
    if (jezyk.IsEmpty())
        jezyk = polski;
    TMLgTools::IsPrintingDocInLg = false;
    if (jezyk == uzywany)
        return;
    if (!TMLgTools::LgDBPrintDocOnly && jezyk != polski) {
        TMLgTools::LgDB = ZnajdzLubWczytajJezyk(jezyk);
        TMLgTools::LgDBPrintDocOnly = true;
    }
    TMLgTools::IsPrintingDocInLg = true;
}
