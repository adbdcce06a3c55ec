#include <algorithm>
#include <climits>
#include <map>
#include <optional>
#include <set>
#include <utility>

#include "kroki_danych.h"
#include "nadawanie.h"
#include "rtl/Exceptions.h"
#include "silniki.h"
#include "tollib/Driver.h"
#include "tollib/TMLgTools.h"
#include "tollib/TxTools.h"
#include "ustawienia_w_bazie.h"
#include "wylaczny_upgrade.h"
#include "zapytanie.h"

// The users' e-mail settings become accounts and signatures in tables of their own.

namespace {

constexpr int wspolne = -1;           // stands for the user in what all users share
constexpr int szerokoscNazwy = 60;    // of accounts and signatures
constexpr int szerokoscTresci = 255;

// A text of the settings and where it stands. It is copied inside the database, which knows more letters than the
// program; a password never leaves it.
struct TUstawienieEmail {
    AnsiString wartosc, grupa, nazwa;

    AnsiString SQL(const TSLVBazaDanych& baza) const
    {
        return grupa.IsEmpty()
                   ? "''"
                   : ZlozSQL(
                         *baza.FLinkGlowny,
                         "coalesce((select max(ParWartosc) from Konfig where ParGrupa = {0} and ParNazwa = {1}), '')",
                         {grupa, nazwa});
    }
};

struct TKonto {
    std::map<AnsiString, TUstawienieEmail> ustawienia;

    TUstawienieEmail Ustawienie(const char* nazwa) const
    {
        const auto ustawienie = ustawienia.find(nazwa);
        return ustawienie == ustawienia.end() ? TUstawienieEmail() : ustawienie->second;
    }
    AnsiString Tekst(const char* nazwa) const { return Ustawienie(nazwa).wartosc; }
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
    TUstawienieEmail tytul;
    std::map<int, TUstawienieEmail> tresc;    // pieces by number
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
    bool CzyPuste(const char* tabela) { return LiczbaSQL(FBaza, "select count(*) from {0}", {KodSQL{tabela}}) == 0; }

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
            const TUstawienieEmail ustawienie = {.wartosc = konfig.GetFields(2)->GetAsString(),
                                                 .grupa = konfig.GetFields(0)->GetAsString(),
                                                 .nazwa = konfig.GetFields(1)->GetAsString()};
            const std::optional<int> uzId = UzytkownikGrupy(ustawienie.grupa);
            if (!uzId || !uzytkownicy.contains(*uzId))
                continue;
            if (ustawienie.grupa.Find("KonfigEmail") < 0)
                ZapamietajPodpis(FPodpisy[*uzId], ustawienie);
            else
                FKonta[*uzId].ustawienia[ustawienie.nazwa] = ustawienie;
        }
    }

    // Tytul_1 is the title of signature 1, Tresc_1_0 the first piece of its text.
    static void ZapamietajPodpis(TPodpisy& podpisy, const TUstawienieEmail& ustawienie)
    {
        const AnsiString &nazwa = ustawienie.nazwa, &wartosc = ustawienie.wartosc;
        const TxTools slowa(nazwa);
        const auto numer = [&](int slowo) { return ToInt(slowa.SelectWord(slowo, '_'), -1); };
        if (nazwa == "Domyslny")
            podpisy.domyslny = ToInt(wartosc, -1);
        else if (nazwa == "KonfigGlobal")
            podpisy.domyslnyZeWspolnych = ToInt(wartosc, -1) > 0;
        else if (nazwa == "WyborPodp")
            podpisy.wybor = ToInt(wartosc, -1) > 0;
        else if (slowa.SelectWord(0, '_') == "Tytul" && numer(1) >= 0)
            podpisy.podpisy[numer(1)].tytul = ustawienie;
        else if (slowa.SelectWord(0, '_') == "Tresc" && numer(1) >= 0 && numer(2) >= 0)
            podpisy.podpisy[numer(1)].tresc[numer(2)] = ustawienie;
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
        const auto tekst = [&](const char* nazwa) { return KodSQL{konto.Ustawienie(nazwa).SQL(FBaza)}; };
        WykonajSQL(FBaza, R"(
            insert into Email (UzId, Nazwa, Login, Host, Port, Auth, TLS, TLSVer, Nadawca, Kopia, KopiaEmail, Haslo, Aktywny, Zmiana)
            select {0}, substring({1}, 1, {2}), {1}, {3}, {4}, {5}, {6}, {7}, {8}, {9}, {10}, {11}, 1, getdate())",
                   {UzIdSQL(uzId), tekst("Login"), szerokoscNazwy, tekst("Host"), tekst("Port"),
                    konto.Liczba("Uwierzytelnienia"), konto.Liczba("TLS"),
                    wersjaTLS >= 3 && wersjaTLS <= 5 ? wersjaTLS - 3 : 0, tekst("Nadawca"),
                    konto.Liczba("WysylacKopieNaEmail") > 0 ? 1 : 0, tekst("KopiaNaEmail"), tekst("Haslo")});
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
        WykonajSQL(FBaza, R"(
            insert into TrescEmail (UzId, Nazwa, Aktywny, Zmiana)
            select {0}, substring({1}, 1, {2}), 1, getdate())",
                   {UzIdSQL(uzId), KodSQL{podpis.tytul.SQL(FBaza)}, szerokoscNazwy});
        const int teId = FBaza.PobierzAutoId();
        // Subject, text and signature of an e-mail.
        DodajTekst(teId, 0, 1, TMLgTools::GetString("SlvDB_USLVUpgr", "DodajPodZapiszTenwId", 0, "%TematDomyslny"));
        DodajTekst(teId, 1, 1,
                   TMLgTools::GetString("SlvDB_USLVUpgr", "DodajPodZapiszTenwId_00001", 0, "%TrescDomyslna"));
        KopiujTresc(teId, 2, podpis);
        return teId;
    }

    void DodajTekst(int teId, int znaczenie, int kolejnosc, const TWartoscSQL& tekst)
    {
        WykonajSQL(FBaza, R"(
            insert into TrescEmailTekst (TEId, Kolejnosc, Znaczenie, Tresc)
            select {0}, {1}, {2}, {3})",
                   {teId, kolejnosc, znaczenie, tekst});
    }

    // The pieces of the settings one behind the other, cut anew: only the last one may be shorter than its column.
    void KopiujTresc(int teId, int znaczenie, const TPodpis& podpis)
    {
        int kolejnosc = 0, miejsce = szerokoscTresci;    // left in the row
        AnsiString wiersz;
        const auto zapisz = [&] {
            if (!wiersz.IsEmpty())
                DodajTekst(teId, znaczenie, ++kolejnosc, KodSQL{std::exchange(wiersz, "")});
            miejsce = szerokoscTresci;
        };
        for (const auto& [numer, kawalek] : podpis.tresc)
            for (int od = 0; od < kawalek.wartosc.Length();) {
                const int ile = std::min(miejsce, kawalek.wartosc.Length() - od);
                const AnsiString czesc =
                    "substring(" + kawalek.SQL(FBaza) + ", " + ToText(od + 1) + ", " + ToText(ile) + ")";
                wiersz = wiersz.IsEmpty() ? czesc : PolaczTeksty(FBaza.Silnik(), {wiersz, czesc});
                od += ile;
                miejsce -= ile;
                if (miejsce == 0)
                    zapisz();
            }
        zapisz();
    }

    void Powiaz(int uzId, std::initializer_list<int> rodzaje, int id)
    {
        for (int rodzaj : rodzaje)
            WykonajSQL(FBaza, "insert into PowiazanieUz (UzId, RodzajPow, Id) values ({0}, {1}, {2})",
                       {uzId, rodzaj, id});
    }

    static TWartoscSQL UzIdSQL(int uzId) { return uzId == wspolne ? TWartoscSQL() : uzId; }

    TSLVBazaDanych& FBaza;
    std::map<int, TKonto> FKonta;    // by user
    std::map<int, TPodpisy> FPodpisy;
};

}    // namespace

// E-mail can be set up again by hand, so it doesn't keep the shop from its program.
void slvdb::PrzeniesKonfiguracjeEmail(TSLVBazaDanych& baza)
{
    const TSavepoint przedEmail(baza.FLinkGlowny->GetEngineName(), "PrzedEmail");
    baza.ExecSQL(przedEmail.Set);
    try {
        TPrzenoszenieEmail(baza).Wykonaj();
    } catch (const Exception& blad) {
        if (CzyZajete(blad, baza.Silnik()))    // the upgrade begins anew
            throw;
        baza.ExecSQL(przedEmail.GoBack);
        baza.LogujKomunikat("Nie przeniesiono ustawień e-mail. " + blad.GetMessage());
    }
}
