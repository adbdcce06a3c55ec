#include <climits>
#include <map>
#include <optional>
#include <set>

#include "kroki_danych.h"
#include "nadawanie.h"
#include "rtl/Exceptions.h"
#include "tollib/TMLgTools.h"
#include "tollib/TxTools.h"
#include "ustawienia_upgrade.h"
#include "wykonaj_sql.h"
#include "zapytanie.h"

// The users' e-mail settings become accounts and signatures in tables of their own.

namespace {

constexpr int wspolne = -1;           // stands for the user in what all users share
constexpr int szerokoscNazwy = 60;    // of accounts and signatures

struct TKonto {
    std::map<AnsiString, AnsiString> ustawienia;
    AnsiString grupaHasla;    // where the password stands; it stays inside the database

    AnsiString Tekst(const char* nazwa) const
    {
        const auto ustawienie = ustawienia.find(nazwa);
        return ustawienie == ustawienia.end() ? AnsiString() : ustawienie->second;
    }
    int Liczba(const char* nazwa) const    // 0 when not set, -1 when it is no small number
    {
        const int liczba = ustawienia.contains(nazwa) ? ToInt(Tekst(nazwa), -1) : 0;
        return liczba < SHRT_MIN || liczba > SHRT_MAX ? -1 : liczba;
    }
    bool CzyMiesciSie() const    // in the columns of Email
    {
        return Tekst("Host").Length() <= 120 && Tekst("Port").Length() <= 5 && Tekst("Nadawca").Length() <= 120;
    }
};

struct TPodpis {
    AnsiString tytul;
    std::map<int, AnsiString> tresc;    // pieces by number
    int teId = -1;
};

struct TPodpisy {
    std::map<int, TPodpis> podpisy;
    int domyslny = -1;
    bool domyslnyZeWspolnych = false;
    bool wybor = false;    // the user may choose before sending
};

// The user's number at the end of the group's name; none when it doesn't read.
std::optional<int> UzytkownikGrupy(const AnsiString& grupa)
{
    const int znacznik = grupa.Find("UsId_");
    if (znacznik < 0)
        return wspolne;
    const int uzId = ToInt(grupa.Substring(znacznik + 5), INT_MIN);
    return uzId == INT_MIN ? std::nullopt : std::optional(uzId);
}

class TPrzenoszenieEmail {
public:
    explicit TPrzenoszenieEmail(TSLVBazaDanych& baza) : FBaza(baza) {}

    void Wykonaj()
    {
        if (!CzyPuste("Email") || !CzyPuste("TrescEmail"))
            return;
        Odczytaj();
        // Links that lead nowhere, since there are no accounts and signatures yet.
        FBaza.ExecSQL("delete from PowiazanieUz where RodzajPow in (4000, 4001, 4002, 4004, 4005, 4006)");
        DodajKonta();
        DodajPodpisy();
    }

private:
    bool CzyPuste(const char* tabela)
    {
        return TZapytanie(FBaza, WstawDoSQL("select count(*) from {0}", {tabela})).GetFields(0)->GetAsInteger() == 0;
    }

    void Odczytaj()
    {
        std::set<int> uzytkownicy = {wspolne};
        for (TZapytanie uz(FBaza, "select UzId from Uzytkownik"); !uz.GetEnd(); uz.Next())
            uzytkownicy.insert(uz.GetFields(0)->GetAsInteger());

        TZapytanie konfig(FBaza, R"(
            select ParGrupa, ParNazwa, ParWartosc
            from Konfig
            where ParGrupa like 'KonfigEmail%' or ParGrupa like 'EmailPodpis%'
            order by ParGrupa)");
        for (; !konfig.GetEnd(); konfig.Next()) {
            const AnsiString grupa = konfig.GetFields(0)->GetAsString(), nazwa = konfig.GetFields(1)->GetAsString(),
                             wartosc = konfig.GetFields(2)->GetAsString();
            const std::optional<int> uzId = UzytkownikGrupy(grupa);
            if (!uzId || !uzytkownicy.contains(*uzId))
                continue;
            if (grupa.Find("KonfigEmail") < 0)
                ZapamietajPodpis(FPodpisy[*uzId], nazwa, wartosc);
            else if (nazwa == "Haslo")
                FKonta[*uzId].grupaHasla = grupa;
            else
                FKonta[*uzId].ustawienia[nazwa] = wartosc;
        }
    }

    // Tytul_1 is the title of signature 1, Tresc_1_0 the first piece of its text.
    static void ZapamietajPodpis(TPodpisy& podpisy, const AnsiString& nazwa, const AnsiString& wartosc)
    {
        const TxTools slowa(nazwa);
        const auto numer = [&](int slowo) { return ToInt(slowa.SelectWord(slowo, '_'), -1); };
        if (nazwa == "Domyslny")
            podpisy.domyslny = ToInt(wartosc, -1);
        else if (nazwa == "KonfigGlobal")
            podpisy.domyslnyZeWspolnych = ToInt(wartosc, -1) > 0;
        else if (nazwa == "WyborPodp")
            podpisy.wybor = ToInt(wartosc, -1) > 0;
        else if (slowa.SelectWord(0, '_') == "Tytul" && numer(1) >= 0)
            podpisy.podpisy[numer(1)].tytul = wartosc;
        else if (slowa.SelectWord(0, '_') == "Tresc" && numer(1) >= 0 && numer(2) >= 0)
            podpisy.podpisy[numer(1)].tresc[numer(2)] = wartosc;
    }

    void DodajKonta()
    {
        int wspolneKonto = -1;
        for (const auto& [uzId, konto] : FKonta) {    // what is shared comes first
            if (uzId == wspolne) {
                wspolneKonto = DodajKonto(uzId, konto);
                continue;
            }
            int emId = konto.Tekst("Login").IsEmpty() ? -1 : DodajKonto(uzId, konto);
            if (konto.Liczba("KonfigGlobal") > 0)
                emId = wspolneKonto;
            Powiaz(uzId, {4000, 4001, 4002}, emId);
        }
    }

    int DodajKonto(int uzId, const TKonto& konto)    // -1 for one that doesn't fit
    {
        if (!konto.CzyMiesciSie())
            return -1;
        const int wersjaTLS = konto.Liczba("TLSWersja");    // 3 to 5
        const AnsiString login = konto.Tekst("Login");
        const auto tekst = [&](const char* nazwa) { return FBaza.Literal(konto.Tekst(nazwa)); };
        AnsiString wartosci;
        for (const AnsiString& wartosc :
             {UzIdSQL(uzId), FBaza.Literal(login, szerokoscNazwy), FBaza.Literal(login), tekst("Host"), tekst("Port"),
              ToText(konto.Liczba("Uwierzytelnienia")), ToText(konto.Liczba("TLS")),
              ToText(wersjaTLS >= 3 && wersjaTLS <= 5 ? wersjaTLS - 3 : 0), tekst("Nadawca"),
              AnsiString(konto.Liczba("WysylacKopieNaEmail") > 0 ? "1" : "0"), tekst("KopiaNaEmail")})
            wartosci += wartosc + ", ";
        WykonajZKawalkow(FBaza, R"(
            insert into Email (UzId, Nazwa, Login, Host, Port, Auth, TLS, TLSVer, Nadawca, Kopia, KopiaEmail, Aktywny, Zmiana, Haslo)
            select {0}1, getdate(),
                coalesce((select max(ParWartosc) from Konfig where ParGrupa = {1} and ParNazwa = 'Haslo'), ''))",
                   {wartosci, FBaza.Literal(konto.grupaHasla)});
        return FBaza.PobierzAutoId();
    }

    void DodajPodpisy()
    {
        AnsiString zWyborem;
        for (auto& [uzId, podpisy] : FPodpisy) {
            for (auto& [numer, podpis] : podpisy.podpisy)
                podpis.teId = DodajPodpis(uzId, podpis);
            if (uzId == wspolne)
                continue;
            const TPodpisy& zrodlo =
                podpisy.domyslnyZeWspolnych && FPodpisy.contains(wspolne) ? FPodpisy.at(wspolne) : podpisy;
            if (const auto domyslny = zrodlo.podpisy.find(podpisy.domyslny);
                podpisy.domyslny > 0 && domyslny != zrodlo.podpisy.end())
                Powiaz(uzId, {4004, 4005, 4006}, domyslny->second.teId);
            if (podpisy.wybor)
                zWyborem += (zWyborem.IsEmpty() ? "" : ", ") + ToText(uzId);
        }
        if (!zWyborem.IsEmpty())
            NadajUprawnienia(FBaza, {346}, "U.UzId in (" + zWyborem + ")");
    }

    int DodajPodpis(int uzId, const TPodpis& podpis)
    {
        WykonajZKawalkow(FBaza, "insert into TrescEmail (UzId, Nazwa, Aktywny, Zmiana) values ({0}, {1}, 1, getdate())",
                   {UzIdSQL(uzId), FBaza.Literal(podpis.tytul, szerokoscNazwy)});
        const int teId = FBaza.PobierzAutoId();
        AnsiString tresc;
        for (const auto& [numer, kawalek] : podpis.tresc)
            tresc += kawalek;
        // Subject, text and signature of an e-mail.
        const AnsiString teksty[] = {
            TMLgTools::GetString("SlvDB_USLVUpgr", "DodajPodZapiszTenwId", 0, "%TematDomyslny"),
            TMLgTools::GetString("SlvDB_USLVUpgr", "DodajPodZapiszTenwId_00001", 0, "%TrescDomyslna"),
            tresc,
        };
        for (int znaczenie = 0; znaczenie < std::ssize(teksty); ++znaczenie)
            ZapiszTekst(teId, znaczenie, teksty[znaczenie]);
        return teId;
    }

    void ZapiszTekst(int teId, int znaczenie, const AnsiString& tekst)
    {
        int kolejnosc = 0;
        for (const AnsiString& kawalek : PodzielTekst(tekst))
            WykonajZKawalkow(FBaza,
                       "insert into TrescEmailTekst (TEId, Kolejnosc, Znaczenie, Tresc) values ({0}, {1}, {2}, {3})",
                       {ToText(teId), ToText(++kolejnosc), ToText(znaczenie), FBaza.Literal(kawalek)});
    }

    void Powiaz(int uzId, std::initializer_list<int> rodzaje, int id)
    {
        for (int rodzaj : rodzaje)
            WykonajZKawalkow(FBaza, "insert into PowiazanieUz (UzId, RodzajPow, Id) values ({0}, {1}, {2})",
                       {ToText(uzId), ToText(rodzaj), ToText(id)});
    }

    static AnsiString UzIdSQL(int uzId) { return uzId == wspolne ? AnsiString("null") : ToText(uzId); }

    TSLVBazaDanych& FBaza;
    std::map<int, TKonto> FKonta;    // by user
    std::map<int, TPodpisy> FPodpisy;
};

}    // namespace

// E-mail can be set up again by hand, so it doesn't keep the shop from its program.
void PrzeniesKonfiguracjeEmail(TSLVBazaDanych& baza)
{
    const bool transactSQL = baza.FRodzajBazyDanych == MSSQLSERVER || baza.FRodzajBazyDanych == SYBASE_ASE;
    baza.ExecSQL(transactSQL ? "save transaction PrzedEmail" : "savepoint PrzedEmail");
    try {
        TPrzenoszenieEmail(baza).Wykonaj();
    } catch (const Exception& blad) {
        baza.ExecSQL(transactSQL ? "rollback transaction PrzedEmail" : "rollback to savepoint PrzedEmail");
        baza.LogujKomunikat("Nie przeniesiono ustawień e-mail. " + blad.GetMessage());
    }
}
