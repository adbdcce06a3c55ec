#include <set>

#include "USLVDBEr.h"
#include "rtl/Files.h"
#include "rtl/Program.h"
#include "tollib/TMFile.h"
#include "tollib/TdtTools.h"
#include "transakcja.h"
#include "zapytanie.h"

namespace {

constexpr TDateTime waznosc = Minutes(10);        // of a sign of life
constexpr uint32_t przerwaOdswiezania = 15000;    // milliseconds

// ---- Signs of life in the database

struct TZnakZycia {
    int SesjaId;
    TDateTime Czas;    // of the server
    AnsiString Opis;
};

std::vector<TZnakZycia> ZnakiZycia(TSLVBazaDanych& baza)
{
    std::vector<TZnakZycia> znaki;
    for (TZapytanie wiersz(baza, R"(
            select SA.Aktywnosc, SA.SesjaId, S.Stanowisko, U.Identyfikator
            from SesjaAktywna SA, Sesja S, Uzytkownik U
            where SA.SesjaId = S.SesjaId and S.UzId = U.UzId and S.TypAplikacji = {0} and SA.SesjaId >= 0
            order by SA.SesjaId)",
                           {baza.TypAplikacji});
         !wiersz.GetEnd(); wiersz.Next()) {
        const int sesjaId = wiersz.FieldByName("SesjaId")->GetAsInteger();
        const TDateTime czas = wiersz.FieldByName("Aktywnosc")->GetAsDateTime();
        znaki.push_back({sesjaId, czas,
                         Trim(wiersz.FieldByName("Stanowisko")->GetAsString()) + " / " +
                             Trim(wiersz.FieldByName("Identyfikator")->GetAsString()) + " / " + ToText(sesjaId) +
                             " / " + TdtTools(czas).ToString(7)});
    }
    return znaki;
}

// ---- The note of an agent that could not end its session

// Empty on a machine without a programs folder: the note would lie in whatever folder is the current one.
AnsiString SciezkaNotatki()
{
    const AnsiString katalog = TSLVBazaDanych::WczytajSciezkeDoBinariow();
    return katalog[0] == '\\' || katalog[0] == '/' ? katalog + "SlvAgent.snt" : "";
}

AnsiString NastepnaLinia(TMFile& plik)
{
    AnsiString linia;
    return plik.ReadLine(linia) ? Trim(linia) : "";
}

int SesjaZNotatki(const AnsiString& sciezka, const AnsiString& polaczenie)
{
    TMFile notatka;
    notatka.SetPath(sciezka);
    notatka.SetReadOnly(true);
    notatka.Open();
    TdtTools czas;
    czas.FromString(NastepnaLinia(notatka), 13);
    const bool nasza = czas.Value() + waznosc >= Now() && AnsiCompareText(NastepnaLinia(notatka), polaczenie) == 0;
    return nasza ? ToInt(NastepnaLinia(notatka), -1) : -1;
}

// The session that the note gives up, -1 when there is none. A note serves one start, whatever it says.
int ZabierzNotatke(const AnsiString& polaczenie)
{
    const AnsiString sciezka = SciezkaNotatki();
    if (sciezka.IsEmpty() || !Files::Exists(sciezka))
        return -1;
    int sesjaId = -1;
    try {
        sesjaId = SesjaZNotatki(sciezka, Trim(polaczenie));
    } catch (const Exception&) {    // damaged: as if there were none
    }
    try {
        Files::Remove(sciezka);
    } catch (const Exception&) {    // it grows old by itself
    }
    return sesjaId;
}

}    // namespace

void TSLVBazaDanych::RozpocznijOchroneAgenta()
{
    if (!GetPolaczenieAktywne() || FSesjaId < 0)
        throw ESLVDBError(bladBrakPolaczenia, "", nullptr);
    if (MaTransakcje(*FLinkGlowny))
        throw ESLVDBError(bladTransakcjaOtwarta, "", nullptr);
    if (FTylkoDoOdczytu)
        throw ESLVDBError(bladTylkoDoOdczytu, "", nullptr);

    const int oddana = ZabierzNotatke(FNazwaPolaczenia);
    const TDateTime teraz = PobierzCzasSerwera();
    std::vector<int> martwe;
    for (const TZnakZycia& znak : ZnakiZycia(*this)) {
        const bool zPrzyszlosci = znak.Czas >= teraz + 1;    // the server's clock was wrong
        if (!zPrzyszlosci && znak.Czas >= teraz - waznosc && znak.SesjaId != oddana)
            throw ESLVDBError(bladAgentPracuje, znak.Opis, nullptr);
        martwe.push_back(znak.SesjaId);
    }

    PowtarzajPoKolizji(*FLinkGlowny, [&] {
        TTransakcja transakcja(*this);
        for (const int sesjaId : martwe)
            WykonajSQL(*this, "delete from SesjaAktywna where SesjaId = {0}", {sesjaId});
        WykonajSQL(*this,
                   "insert into SesjaAktywna (SesjaId, Aktywnosc, Wylacznosc, IdProcesu) values ({0}, {1}, 0, {2})",
                   {FSesjaId, TdtTools(teraz).ToString(10), ToHex(Program::Id(), 8)});
        transakcja.Koniec();
    });
    FTickOchronyAgenta = Ticks();
}

void TSLVBazaDanych::KontynuujOchroneAgenta()
{
    const uint32_t teraz = Ticks();
    if (FTickOchronyAgenta != 0 && teraz - FTickOchronyAgenta < przerwaOdswiezania)
        return;
    FTickOchronyAgenta = teraz;    // also when it fails: a server in trouble is not asked on every call

    bool jest = false;
    for (const TZnakZycia& znak : ZnakiZycia(*this)) {
        if (znak.SesjaId != FSesjaId || jest)
            throw ESLVDBError(bladAgentDrugiWpis, znak.Opis, nullptr);
        jest = true;
    }
    if (!jest)
        throw ESLVDBError(bladAgentUtracilWpis, "", nullptr);

    TTransakcja transakcja(*this, TTransakcja::WlasnaAlboOtwarta);
    WykonajSQL(*this, "update SesjaAktywna set Aktywnosc = getdate() where SesjaId = {0}", {FSesjaId});
    transakcja.Koniec();
}

void TSLVBazaDanych::AwaryjnieZakonczOchronyAgenta(int sesjaId, const AnsiString& polaczenie)
{
    const AnsiString sciezka = SciezkaNotatki();
    if (sciezka.IsEmpty())
        throw ESLVDBError(bladBrakPliku, "SlvAgent.snt", nullptr);
    TMFile notatka;
    notatka.SetPath(sciezka);
    notatka.Open();
    notatka.Truncate();
    notatka.WriteLine(TdtTools(Now()).ToString(13));
    notatka.WriteLine(Trim(polaczenie));
    notatka.WriteLine(ToText(sesjaId));
}
