#include "USlvKoRe.h"

#include <atomic>
#include <thread>

#include "USLVDBEr.h"
#include "kroki.h"
#include "serwer_kasowy.h"
#include "tollib/TxTools.h"
#include "transakcja.h"
#include "wsparcie/baza.h"
#include "wsparcie/sterownik.h"

namespace {

const AnsiString okna = "SOFTWARE\\TOLVAR\\SLVWin\\Okna";

AnsiString Lista(TSLVKonfigReg& magazyn, void (TSLVKonfigReg::*nazwy)(TStrings*), const AnsiString& poczatek = "")
{
    TStringList lista;
    if (!poczatek.IsEmpty())
        lista.Add(poczatek);
    (magazyn.*nazwy)(&lista);
    lista.Sort();
    return lista.GetDelimitedText();
}

struct TPodgladany {
    TSterownik Sterownik;
};

class KonfigReg : protected TPodgladany, public TPrzezBaze {
protected:
    KonfigReg()
    {
        for (Krok krok : KrokiStruktury())
            if (krok.modId == 1328) {    // its columns of other tables need earlier steps
                std::erase_if(krok.czynnosci, [](const Czynnosc& c) { return !std::holds_alternative<Tabela>(c); });
                WykonajKrok(Slv, krok);
            }
        Slv.ExecSQL("delete from KonfigRegParam");
        Slv.ExecSQL("delete from KonfigReg");
    }
    ~KonfigReg() override { Slv.WycofTransakcji(); }

    std::unique_ptr<TSLVKonfigReg> Magazyn(TRegistryRoot korzen = HKEY_CURRENT_USER,
                                           TSLVKonfigRegTypZapisu typ = zapisDoBazyUzytkownika,
                                           const AnsiString& uzId = "7", const AnsiString& stanowisko = "Kasa1")
    {
        auto magazyn = std::make_unique<TSLVKonfigReg>(
            new TSLVKonfigRegBazaParam{stanowisko, uzId, Slv.FRodzajBazyDanych, typ, &Sekcja, Slv.FLinkGlowny.get()});
        magazyn->SetRootKey(korzen);
        return magazyn;
    }
    void Zapisz(TSLVKonfigReg& magazyn, const AnsiString& klucz, const AnsiString& nazwa, const AnsiString& tekst)
    {
        magazyn.OpenKey(klucz, true);
        magazyn.WriteString(nazwa, tekst);
        magazyn.CloseKey();
    }
    AnsiString Odczytaj(TSLVKonfigReg& magazyn, const AnsiString& klucz, const AnsiString& nazwa)
    {
        magazyn.OpenKeyReadOnly(klucz);
        const AnsiString tekst = magazyn.ValueExists(nazwa) ? magazyn.ReadString(nazwa) : "brak";
        magazyn.CloseKey();
        return tekst;
    }

    TSLVCritSectKonfigReg Sekcja;
    const TSubstitute<std::function<uint32_t()>> Zegar{Seams::Ticks, [teraz = Ticks()] { return teraz; }};
};
NA_SERWERACH(KonfigReg);

}    // namespace

TEST_P(KonfigReg, WartosciWracajaZBazy)
{
    const AnsiString dlugi =
        AnsiString::OfChar('a', 254) + "ż " + AnsiString::OfChar('\'', 255) + AnsiString::OfChar('\\', 89);
    auto magazyn = Magazyn();
    EXPECT_FALSE(magazyn->KeyExists(okna));
    EXPECT_TRUE(magazyn->OpenKey(okna, false));
    magazyn->WriteString("Długi", dlugi);
    magazyn->WriteString("Pusty", "");
    magazyn->WriteString("O'Neil\\", "C:\\Kasy\\");
    magazyn->WriteInteger("Liczba", -12);
    magazyn->WriteBool("Tak", true);
    magazyn->WriteFloat("Ułamek", 0.1);
    magazyn->CloseKey();
    EXPECT_TRUE(magazyn->KeyExists(okna));
    EXPECT_EQ(Wynik("select count(*) from KonfigRegParam where Nazwa like 'D%'"), "3");

    magazyn = Magazyn();
    magazyn->OpenKey(okna, false);
    EXPECT_EQ(magazyn->ReadString("Długi"), dlugi);
    EXPECT_EQ(magazyn->ReadString("Pusty"), "");
    EXPECT_EQ(magazyn->ReadString("O'Neil\\"), "C:\\Kasy\\");
    EXPECT_EQ(magazyn->ReadInteger("Liczba"), -12);
    EXPECT_TRUE(magazyn->ReadBool("Tak"));
    EXPECT_EQ(magazyn->ReadFloat("Ułamek"), 0.1);

    magazyn->WriteInteger("Pusty", 5);
    magazyn->DeleteValue("Długi");
    magazyn->CloseKey();
    magazyn->OpenKey(okna, false);
    EXPECT_EQ(Lista(*magazyn, &TSLVKonfigReg::GetValueNames, "poprzednia"), "Liczba,O'Neil\\,Pusty,Tak,Ułamek");
    EXPECT_EQ(magazyn->GetDataType("Pusty"), rdInteger);
}

TEST_P(KonfigReg, BrakWartosciIInnyTyp)
{
    auto magazyn = Magazyn();
    magazyn->OpenKey(okna, true);
    magazyn->WriteString("Nazwa", "5");
    EXPECT_EQ(KodBledu([&] { magazyn->ReadInteger("Nazwa"); }), bladTypParametru);
    EXPECT_EQ(KodBledu([&] { magazyn->ReadString("nazwa"); }), bladBrakParametru);
    EXPECT_EQ(KodBledu([&] { magazyn->GetDataType("Inna"); }), bladBrakParametru);
    EXPECT_FALSE(magazyn->DeleteValue("Inna"));
    EXPECT_TRUE(magazyn->DeleteValue("Nazwa"));
    EXPECT_TRUE(magazyn->DeleteValue("Nazwa"));
    EXPECT_FALSE(magazyn->ValueExists("Nazwa"));
    magazyn->WriteInteger("Nazwa", 5);
    EXPECT_TRUE(magazyn->ReadBool("Nazwa"));
    TRegKeyInfo informacje;
    EXPECT_FALSE(magazyn->GetKeyInfo(informacje));
    EXPECT_EQ(magazyn->GetCurrentKey(), nullptr);
}

TEST_P(KonfigReg, PierwszeOtwarciePrzenosiZRejestru)
{
    TRegistry rejestr;
    rejestr.OpenKey(okna, true);
    rejestr.WriteString("Napis", "żółty");
    rejestr.WriteExpandString("Folder", "%TEMP%");
    rejestr.WriteInteger("Liczba", 3);
    rejestr.WriteFloat("Ułamek", 2.5);
    auto magazyn = Magazyn();
    EXPECT_EQ(Odczytaj(*magazyn, okna, "Napis"), "żółty");    // read-only, and written to the database all the same

    rejestr.DeleteKey(okna);
    magazyn->OpenKeyReadOnly(okna);
    EXPECT_EQ(Lista(*magazyn, &TSLVKonfigReg::GetValueNames), "Folder,Liczba,Napis,Ułamek");
    EXPECT_EQ(magazyn->ReadString("Folder"), "%TEMP%");
    EXPECT_EQ(magazyn->ReadInteger("Liczba"), 3);
    EXPECT_EQ(magazyn->ReadFloat("Ułamek"), 2.5);
    magazyn->WriteInteger("Liczba", 4);
    magazyn->CloseKey();
    magazyn->OpenKey(okna, false);
    EXPECT_EQ(magazyn->ReadInteger("Liczba"), 3);
}

TEST_P(KonfigReg, ProgramDecydujeGdzieLezaUstawienia)
{
    {
        const TSubstitute wBazie(TSLVKonfigReg::OnKonfigReg, [&](bool) { return Magazyn().release(); });
        TSLVBazaDanych::ZapiszDomyslnePolaczenie("Sklep");
        EXPECT_EQ(TSLVBazaDanych::WczytajDomyslnePolaczenie(), "Sklep");

        TSLVKonfiguracjaSerKas kasa;    // every key opens there, and yet not every connection has settings
        for (int i = 0; i < 2; i++)
            EXPECT_FALSE(kasa.OdczytUstawienZRejestru("Sklep", kasa.Uzytkownik, kasa.Ponawianie, kasa.Kolejkowanie,
                                                      kasa.Katalog));
    }
    EXPECT_EQ(TSLVBazaDanych::WczytajDomyslnePolaczenie(), "");
    EXPECT_EQ(Wynik("select Sciezka from KonfigReg order by RegId"), "OstatniePolaczenie|SerKas\\US_Sklep");
}

TEST_P(KonfigReg, StanowiskaMajaWlasneUslugi)
{
    Ustawienia.Folder.Zapisz("Kastel.exe", "");
    const TSubstitute program(Seams::ProgramPath, [this] { return Ustawienia.Folder.Sciezka("Selvane.exe"); });
    AnsiString stanowisko;
    const TSubstitute wBazie(TSLVKonfigReg::OnKonfigReg, [&](bool) {
        return Magazyn(HKEY_CURRENT_USER, zapisDoBazyGlobalnie, "7", stanowisko).release();
    });
    TSLVKonfiguracjaSerKas kasa;
    for (const char* nazwa : {"Kasa1", "Kasa2"}) {
        stanowisko = nazwa;
        EXPECT_FALSE(
            kasa.OdczytUstawienZRejestru("Sklep", kasa.Uzytkownik, kasa.Ponawianie, kasa.Kolejkowanie, kasa.Katalog));
        kasa.Uzytkownik = nazwa;
        kasa.ZapisUstawienDoRejestru("Sklep");
    }
    stanowisko = "Kasa1";
    EXPECT_TRUE(
        kasa.OdczytUstawienZRejestru("Sklep", kasa.Uzytkownik, kasa.Ponawianie, kasa.Kolejkowanie, kasa.Katalog));
    EXPECT_EQ(kasa.Uzytkownik, "Kasa1");
}

TEST_P(KonfigReg, UstawieniaUzytkownikaIStanowiska)
{
    Zapisz(*Magazyn(HKEY_CURRENT_USER, zapisDoBazyUzytkownika, "7"), okna, "Czyje", "siódmego");
    Zapisz(*Magazyn(HKEY_CURRENT_USER, zapisDoBazyGlobalnie, "7"), okna, "Czyje", "wspólne");
    Zapisz(*Magazyn(HKEY_LOCAL_MACHINE, zapisDoBazyUzytkownika, "7", "Kasa1"), okna, "Czyje", "kasy");
    // clang-format off
    const struct {
        TRegistryRoot korzen;
        TSLVKonfigRegTypZapisu typ;
        const char *uzId, *stanowisko, *czyje;
    } odczyty[] = {
        {HKEY_CURRENT_USER,  zapisDoBazyUzytkownika, "7", "Kasa2", "siódmego"},
        {HKEY_CURRENT_USER,  zapisDoBazyUzytkownika, "8", "Kasa1", "brak"},
        {HKEY_CURRENT_USER,  zapisDoBazyGlobalnie,   "8", "Kasa2", "wspólne"},
        {HKEY_LOCAL_MACHINE, zapisDoBazyGlobalnie,   "8", "Kasa1", "kasy"},
        {HKEY_LOCAL_MACHINE, zapisDoBazyGlobalnie,   "7", "Kasa2", "brak"},
    };
    // clang-format on
    for (const auto& o : odczyty)
        EXPECT_EQ(Odczytaj(*Magazyn(o.korzen, o.typ, o.uzId, o.stanowisko), okna, "Czyje"), o.czyje)
            << o.uzId << o.stanowisko;
    EXPECT_THROW(Magazyn(HKEY_CURRENT_USER, zapisDoBazyUzytkownika, "7 or 1=1")->KeyExists(okna), EConvert);
}

TEST_P(KonfigReg, PodkluczeNaKazdymPoziomie)
{
    auto magazyn = Magazyn();
    for (const char* klucz : {"\\Towary", "\\Towary\\Kolumny", "_Towary", "\\Tow_ry", "\\Tow_ry\\100%", ""})
        Zapisz(*magazyn, okna + klucz, "A", "1");
    Zapisz(*magazyn, "software\\tolvar\\slvwin\\Inne", "A", "1");
    Zapisz(*magazyn, "SOFTWARE\\ODBC\\sklep", "A", "obcy");
    Zapisz(*magazyn, "SOFTWARE\\ODBC\\kiosk", "A", "drugi obcy");
    EXPECT_EQ(Odczytaj(*magazyn, "SOFTWARE\\ODBC\\sklep", "A"), "obcy");

    const auto podklucze = [&](const AnsiString& klucz) {
        magazyn->OpenKeyReadOnly(klucz);
        return Lista(*magazyn, &TSLVKonfigReg::GetKeyNames, "było");
    };
    EXPECT_EQ(podklucze(okna), "było,Tow_ry,Tow_ry\\100%,Towary,Towary\\Kolumny");
    EXPECT_EQ(podklucze(okna + "\\Tow_ry"), "100%,było");
    EXPECT_EQ(podklucze("SOFTWARE\\ODBC"), "było,kiosk,sklep");

    EXPECT_TRUE(magazyn->DeleteKey(okna + "\\Tow_ry"));
    EXPECT_FALSE(magazyn->DeleteKey(okna + "\\Tow_ry"));
    EXPECT_EQ(podklucze("SOFTWARE\\TOLVAR\\SLVWin"), "było,Inne,Okna,Okna\\Towary,Okna\\Towary\\Kolumny,Okna_Towary");
    EXPECT_TRUE(magazyn->DeleteKey(okna));
    EXPECT_EQ(podklucze("SOFTWARE\\TOLVAR\\SLVWin"), "było,Inne,Okna_Towary");
}

// Two tills ask something in the middle of a sale: both open the same dialog, and both save its new place.
TEST_P(KonfigReg, TransakcjaProgramuNieObejmujeUstawien)
{
    TSLVBazaDanych inna(typZaplecze, "7.9.1.0", 0);
    ::Polacz(inna, "Sklep");
    const auto wTransakcji = [&](const char* klucz, TSLVKonfigRegTypZapisu typ) {
        auto pierwszy = Magazyn(HKEY_CURRENT_USER, typ, "7");
        TSLVKonfigReg drugi(
            new TSLVKonfigRegBazaParam{"Kasa2", "8", inna.FRodzajBazyDanych, typ, nullptr, inna.FLinkGlowny.get()});
        Slv.StartTransakcji();
        inna.StartTransakcji();
        for (TSLVKonfigReg* magazyn : {pierwszy.get(), &drugi})
            Odczytaj(*magazyn, okna + klucz, "A");
        Zapisz(*pierwszy, okna + klucz, "A", "Łódź");
        Zapisz(drugi, okna + klucz, "B", "2");
        EXPECT_EQ(Odczytaj(*pierwszy, okna + klucz, "A"), "Łódź");
        EXPECT_TRUE(Slv.GetCzyWTransakcji());
        Slv.WycofTransakcji();
        inna.KoniecTransakcji();
    };
    for (const char* klucz : {"\\Nowe", "\\Nowe", "\\Inne"}) {
        wTransakcji(klucz, zapisDoBazyUzytkownika);
        wTransakcji(klucz, zapisDoBazyGlobalnie);
    }
    EXPECT_EQ(Odczytaj(*Magazyn(), okna + "\\Nowe", "A"), "Łódź");
    EXPECT_EQ(Wynik("select count(*) from KonfigReg"), "6");
    EXPECT_EQ(Wynik("select count(*) from KonfigRegParam"), "8");
}

// Another thread stores a document while a window saves its place: it begins before the settings' first statement, if
// it can.
TEST_P(KonfigReg, TransakcjaInnegoWatkuNieObejmujeUstawien)
{
    std::atomic<bool> zaczeta = false, zapisane = false;
    bool pierwsze = true;
    std::thread watek;
    const TSubstitute obok(Slv.FLinkGlowny->OnQuery, [&, dalej = Slv.FLinkGlowny->OnQuery](auto&&... polecenie) {
        if (std::exchange(pierwsze, false)) {
            watek = std::thread([&] {
                Slv.FLinkGlowny->StartTransaction();
                zaczeta = true;
                zapisane.wait(false);
                Slv.FLinkGlowny->Rollback();
            });
            for (int i = 0; i < 20 && !zaczeta; ++i)
                Pause(10);
        }
        dalej(polecenie...);
    });
    Zapisz(*Magazyn(), okna, "A", "1");
    zapisane = true;
    zapisane.notify_one();
    watek.join();
    EXPECT_EQ(Odczytaj(*Magazyn(), okna, "A"), "1");
}

// It refuses all statements until its thread ends it.
TEST_P(KonfigReg, UtraconaTransakcjaNieWstrzymujeUstawien)
{
    for (const char* wartosc : {"1", "2"}) {
        if (wartosc[0] == '1')    // taken back by the engine; the second one went with its connection
            Slv.FLinkGlowny->StartTransaction();
        Slv.FLinkGlowny->SetTransactionLost(EMException(nullptr, "przerwana"));
        EXPECT_NO_THROW(Zapisz(*Magazyn(), okna, "A", wartosc));
        EXPECT_THROW(Slv.ExecSQL("update Towar set Zmiana = Zmiana where TowId = -1"), EMException);
        Slv.FLinkGlowny->Rollback();
        EXPECT_EQ(Odczytaj(*Magazyn(), okna, "A"), wartosc);
    }
}

// Where no second connection can be had. Another thread ends its transaction while the setting is stored in it.
TEST_P(KonfigReg, TransakcjaInnegoWatkuNieKonczySieWSrodkuZapisu)
{
    Zapisz(*Magazyn(), okna, "A", "1");
    const TSubstitute odmowa(Seams::DatabaseDriver, [](auto&&...) -> std::unique_ptr<TMDriverConnection> {
        throw EMException(nullptr, "too many connections");
    });
    Slv.FLinkGlowny->StartTransaction();
    std::thread watek;
    const TSubstitute wSrodku(Slv.FLinkGlowny->OnQuery, [&, dalej = Slv.FLinkGlowny->OnQuery](
                                                            TMCustomDBLink* link, AnsiString& sql, auto&&... reszta) {
        if (!watek.joinable() && sql.Find("delete from KonfigRegParam") >= 0) {
            watek = std::thread([&] { Slv.FLinkGlowny->Rollback(); });
            Pause(100);
        }
        dalej(link, sql, reszta...);
    });
    EXPECT_NO_THROW(Zapisz(*Magazyn(), okna, "A", "2"));
    watek.join();
    EXPECT_EQ(Odczytaj(*Magazyn(), okna, "A"), "1");
}

// The windows of one sale share a second connection. Where it has died, the next one opens another.
TEST_P(KonfigReg, DrugiePolaczenieNaTransakcje)
{
    Zapisz(*Magazyn(), okna, "A", "0");
    const auto zWycofaniem = [&](int okienka, int zerwane) {
        Sterownik.Zapomnij();
        Slv.StartTransakcji();
        for (int i = 1; i <= okienka; i++) {
            Zapisz(*Magazyn(), okna, "A", ToText(i));
            if (i == zerwane)
                Sterownik.OdmowPrzy(1, true);
        }
        Slv.WycofTransakcji();
        EXPECT_EQ(Odczytaj(*Magazyn(), okna, "A"), ToText(okienka));
        return Sterownik.Ile("wait_timeout = ceil") + Sterownik.Ile("set lock_timeout to");
    };
    EXPECT_EQ(zWycofaniem(3, 0), 1);
    EXPECT_EQ(zWycofaniem(4, 2), 2);
}

TEST_P(KonfigReg, TransakcjaZajmujeUstawienia)
{
    Zapisz(*Magazyn(), okna, "A", "1");
    Slv.StartTransakcji();
    Slv.ExecSQL("update KonfigRegParam set Dane = '2'");
    Zapisz(*Magazyn(), okna, "A", "3");    // waits for the row, then has a part in the transaction
    EXPECT_EQ(Odczytaj(*Magazyn(), okna, "A"), "3");
    Slv.WycofTransakcji();
    EXPECT_EQ(Odczytaj(*Magazyn(), okna, "A"), "1");
}

// The account may have one connection only. To ask for another at every window would take time, unless that costs none.
TEST_P(KonfigReg, BezDrugiegoPolaczenia)
{
    std::atomic<uint32_t> czas = Ticks() - 3'600'000;
    const TSubstitute zegar(Seams::Ticks, [&] { return czas.load(); });
    constexpr int polacz = -1;
    const auto zWycofaniem = [&](const char* wartosc, int odmowPoMs) {
        const TSubstitute sterownik(
            Seams::DatabaseDriver, [&, prawdziwy = Seams::DatabaseDriver](auto&&... polaczenie) {
                if (odmowPoMs == polacz)
                    return prawdziwy(polaczenie...);
                czas += static_cast<uint32_t>(odmowPoMs);
                throw EMException(nullptr, "too many connections");
            });
        Slv.StartTransakcji();
        for (int i = 0; i < 2; i++)
            Zapisz(*Magazyn(), okna, "A", wartosc);
        EXPECT_EQ(Odczytaj(*Magazyn(), okna, "A"), wartosc);
        Slv.WycofTransakcji();
        return Odczytaj(*Magazyn(), okna, "A");
    };
    Zapisz(*Magazyn(), okna, "A", "0");
    EXPECT_EQ(zWycofaniem("1", 0), "0");
    EXPECT_EQ(zWycofaniem("2", polacz), "2");    // the server was only restarted
    EXPECT_EQ(zWycofaniem("3", 600), "2");
    EXPECT_EQ(zWycofaniem("4", polacz), "2");
    czas += 61'000;
    EXPECT_EQ(zWycofaniem("5", polacz), "5");
}

TEST_P(KonfigReg, DrugiePolaczenieJakPierwsze)
{
    Zapisz(*Magazyn(), okna, "A", "pierwsza");
    const bool maria = GetParam() == MYSQL;
    const AnsiString pierwsza = maria ? Baza().Nazwa : "public", druga = Baza().Nazwa + "_druga";
    const auto wykonaj = [&](const AnsiString& sql) { Slv.FLinkGlowny->DoExecSQL(sql, nullptr); };
    const auto wybierz = [&](const AnsiString& nazwa) {
        wykonaj(maria ? "use " + nazwa : "set search_path to " + nazwa + ", public");
    };
    wykonaj((maria ? "create database " : "create schema ") + druga);
    for (const char* tabela : {"KonfigReg", "KonfigRegParam"})
        wykonaj("create table " + druga + "." + tabela + (maria ? " like " : " (like ") + pierwsza + "." + tabela +
                (maria ? "" : " including all)"));
    wybierz(druga);
    Slv.DostosujLinkPoPolaczeniu(Slv.FLinkGlowny.get());    // makes our functions there
    Slv.StartTransakcji();
    Zapisz(*Magazyn(), okna, "A", "druga");
    Slv.WycofTransakcji();
    EXPECT_EQ(Odczytaj(*Magazyn(), okna, "A"), "druga");
    wybierz(pierwsza);
    EXPECT_EQ(Odczytaj(*Magazyn(), okna, "A"), "pierwsza");
    wykonaj(maria ? "drop database " + druga : "drop schema " + druga + " cascade");

    Slv.StartTransakcji();
    Slv.FTylkoDoOdczytu = true;
    EXPECT_EQ(KodBledu([&] { Zapisz(*Magazyn(), okna, "A", "zakazana"); }), bladTylkoDoOdczytu);
    EXPECT_EQ(Odczytaj(*Magazyn(), okna, "A"), "pierwsza");
    Slv.FTylkoDoOdczytu = false;
}

TEST_P(KonfigReg, NieudanyZapisNicNieZostawia)
{
    auto magazyn = Magazyn();
    magazyn->OpenKey(okna, true);
    magazyn->WriteString("A", "1");
    for (int n = 1; n <= 9; n++) {
        Sterownik.OdmowPrzy(n);
        EXPECT_THROW(magazyn->CloseKey(), EMException) << n;
        EXPECT_FALSE(Slv.GetCzyWTransakcji()) << n;
        EXPECT_FALSE(Sekcja.CzyDostepDoBazyZablokowany()) << n;
        EXPECT_EQ(Wynik("select count(*) from KonfigReg"), "0") << n;
    }
    magazyn->CloseKey();
    EXPECT_EQ(Odczytaj(*magazyn, okna, "A"), "1");
    EXPECT_EQ(Wynik("select count(*) from KonfigReg"), "1");

    const AnsiString zaDlugi = AnsiString::OfChar('a', 256);
    EXPECT_THROW(Zapisz(*magazyn, okna, zaDlugi, "1"), Exception);
    EXPECT_THROW(Zapisz(*magazyn, okna + zaDlugi, "A", "1"), Exception);
    EXPECT_THROW(Zapisz(*Magazyn(HKEY_LOCAL_MACHINE, zapisDoBazyGlobalnie, "7", zaDlugi), okna, "A", "1"), Exception);
    EXPECT_EQ(Wynik("select count(*) from KonfigRegParam"), "1");
}

TEST_P(KonfigReg, KluczZmienionyMiedzyOtwarciemAZamknieciem)
{
    TRegistry rejestr;
    rejestr.OpenKey(okna, true);
    rejestr.WriteString("A", "z rejestru");
    rejestr.WriteString("B", "z rejestru");
    auto pierwszy = Magazyn(), drugi = Magazyn(), czytajacy = Magazyn();
    pierwszy->OpenKey(okna, true);
    drugi->OpenKey(okna, true);
    czytajacy->OpenKeyReadOnly(okna);
    pierwszy->WriteString("A", "pierwszy");
    pierwszy->DeleteValue("B");
    pierwszy->WriteString("C", "pierwszy");
    drugi->WriteString("C", "drugi");
    drugi->WriteString("D", "drugi");
    pierwszy->CloseKey();
    drugi->CloseKey();
    czytajacy->CloseKey();
    EXPECT_EQ(Wynik("select Nazwa, Dane from KonfigRegParam order by Nazwa"),
              "A,pierwszy|B,z rejestru|C,drugi|D,drugi");

    drugi->OpenKey(okna, false);
    drugi->WriteString("E", "drugi");
    EXPECT_TRUE(pierwszy->DeleteKey(okna));
    drugi->CloseKey();
    EXPECT_EQ(Wynik("select Nazwa, Dane from KonfigRegParam"), "E,drugi");
    EXPECT_EQ(Wynik("select count(*) from KonfigReg"), "1");
}

TEST_P(KonfigReg, StanowiskaZapisujaJednoczesnieNoweKlucze)
{
    constexpr int klucze = 25;
    std::vector<std::thread> stanowiska;
    for (const char* nazwa : {"A", "B", "C"})
        stanowiska.emplace_back([this, nazwa] {
            const auto link = Baza().Polacz();
            Slv.RodzajBazyDanychDostosujLink(link.get());
            TSLVKonfigReg magazyn(new TSLVKonfigRegBazaParam{
                .RodzajBazyDanych = Slv.FRodzajBazyDanych, .TypZapisu = zapisDoBazyGlobalnie, .Link = link.get()});
            for (int i = 0; i < klucze; i++) {
                Zapisz(magazyn, okna + "\\" + ToText(i), nazwa, "1");
                Zapisz(magazyn, okna + "\\" + ToText(i), "Wspólna", nazwa);
            }
        });
    for (std::thread& stanowisko : stanowiska)
        stanowisko.join();
    EXPECT_EQ(Wynik("select count(*) from KonfigReg"), ToText(klucze));
    EXPECT_EQ(Wynik("select count(*) from KonfigRegParam"), ToText(4 * klucze));
}

// A program that stands still while it saves keeps the key of its own user.
TEST_P(KonfigReg, TenSamKluczInnegoUzytkownikaNieCzeka)
{
    const auto link = Baza().Polacz();
    link->ExecSQL(GetParam() == MYSQL ? "set innodb_lock_wait_timeout = 30" : "set lock_timeout to '30s'");
    TSLVKonfigReg obok(
        new TSLVKonfigRegBazaParam{"Kasa2", "8", Slv.FRodzajBazyDanych, zapisDoBazyUzytkownika, nullptr, link.get()});
    Slv.FLinkGlowny->OnQuery = [&, dalej = Slv.FLinkGlowny->OnQuery](auto zrodlo, AnsiString& sql, auto parametry,
                                                                     TMQueryContext kontekst, auto blad) {
        dalej(zrodlo, sql, parametry, kontekst, blad);
        if (kontekst == qcAfterExecSQL && sql.Find("insert into KonfigRegParam") == 0) {
            EXPECT_NO_THROW(Zapisz(obok, okna, "A", "2"));
        }
    };
    Zapisz(*Magazyn(), okna, "A", "1");
    EXPECT_EQ(Wynik("select UzId from KonfigReg order by UzId"), "7|8");
}

TEST_P(KonfigReg, NoweKluczeObokDziennika)
{
    std::atomic<bool> koniec = false;
    std::thread dziennik([&] {
        while (!koniec)
            EXPECT_NO_THROW(Slv.RejestrujZmianeSzybko(200, "wpis", bezTabeli, -1, -1));
    });
    const auto magazyn = Magazyn();
    for (int i = 0; i < 20; ++i) {
        const AnsiString klucz = okna + "\\" + ToText(i);
        EXPECT_NO_THROW(Zapisz(*magazyn, klucz, "Nr", ToText(i)));
        EXPECT_EQ(ToText(i), Odczytaj(*magazyn, klucz, "Nr"));
    }
    koniec = true;
    dziennik.join();
}

TEST_P(KonfigReg, RozneLiteryToRozneNazwy)
{
    auto magazyn = Magazyn();
    for (const char* nazwa : {"Laka", "Łąka", "laka"})
        Zapisz(*magazyn, okna, nazwa, nazwa);
    EXPECT_EQ(Odczytaj(*magazyn, okna, "Laka"), "Laka");
    EXPECT_EQ(Odczytaj(*magazyn, okna, "Łąka"), "Łąka");
    EXPECT_EQ(Odczytaj(*magazyn, okna, "laka"), "laka");
    for (const char* klucz : {"\\Laka", "\\Łąka", "\\Łąka\\Kolumny"})
        Zapisz(*magazyn, okna + klucz, "A", klucz);
    EXPECT_TRUE(magazyn->DeleteKey(okna + "\\Laka"));
    EXPECT_EQ(Odczytaj(*magazyn, okna + "\\Łąka", "A"), "\\Łąka");
    EXPECT_EQ(Odczytaj(*magazyn, okna + "\\Łąka\\Kolumny", "A"), "\\Łąka\\Kolumny");
    Zapisz(*Magazyn(HKEY_LOCAL_MACHINE, zapisDoBazyGlobalnie, "7", "Kasa1"), okna, "A", "1");
    EXPECT_EQ(Odczytaj(*Magazyn(HKEY_LOCAL_MACHINE, zapisDoBazyGlobalnie, "7", "Kąsa1"), okna, "A"), "brak");
}

TEST_P(KonfigReg, CzekaNaZwolnienieBazy)
{
    Sekcja.ZablokujDostepDoBazy();
    std::atomic<bool> gotowe = false;
    std::thread watek([&] {
        Magazyn()->KeyExists(okna);
        gotowe = true;
    });
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    EXPECT_FALSE(gotowe);
    Sekcja.OdblokujDostepDoBazy();
    watek.join();
    EXPECT_FALSE(Sekcja.CzyDostepDoBazyZablokowany());
}

TEST_P(KonfigReg, ZmianaNazwyStanowiska)
{
    int odpowiedz = IDNO, pytania = 0;
    const TSubstitute okno(TxTools::OnMsgBox, [&](int& wynik, const AnsiString&, const AnsiString&, int) {
        wynik = odpowiedz;
        pytania++;
    });
    const auto zmien = [&](const char* stara, const char* nowa) {
        return TSLVKonfigReg::CzyDozwolonaZmianaNazwyStanowiska(&Slv, stara, nowa);
    };
    const auto czyje = [&](const AnsiString& stanowisko) {
        return Odczytaj(*Magazyn(HKEY_LOCAL_MACHINE, zapisDoBazyGlobalnie, "7", stanowisko), okna, "A");
    };
    Zapisz(*Magazyn(HKEY_LOCAL_MACHINE, zapisDoBazyGlobalnie, "7", "Kasa1"), okna, "A", "pierwszej");
    Zapisz(*Magazyn(HKEY_LOCAL_MACHINE, zapisDoBazyGlobalnie, "7", "Kasa2"), okna, "A", "drugiej");

    EXPECT_TRUE(zmien("Kasa1", "Biuro"));    // this user's settings are in the registry
    EXPECT_EQ(czyje("Kasa1"), "pierwszej");
    Slv.FKonfigRegTypZapisu = zapisDoBazyGlobalnie;
    EXPECT_TRUE(zmien("Kasa1", "Biuro"));
    EXPECT_EQ(czyje("Biuro"), "pierwszej");
    EXPECT_EQ(pytania, 0);

    EXPECT_FALSE(zmien("Biuro", "Kasa2"));
    EXPECT_EQ(czyje("Kasa2"), "drugiej");
    odpowiedz = IDYES;
    Zapisz(*Magazyn(HKEY_LOCAL_MACHINE, zapisDoBazyGlobalnie, "7", "Biuro"), okna + "\\Kasy", "A", "tylko pierwszej");
    EXPECT_TRUE(zmien("Biuro", "Kasa2"));
    EXPECT_EQ(czyje("Kasa2"), "drugiej");    // the other one's settings hold, and get what it lacks
    EXPECT_EQ(Wynik("select Stanowisko, Sciezka from KonfigReg order by RegId"),
              "Biuro,Okna|Kasa2,Okna|Kasa2,Okna\\Kasy");
    EXPECT_EQ(pytania, 2);
    EXPECT_THROW(zmien("Kasa2", AnsiString::OfChar('a', 256).Utf8().c_str()), Exception);

    EXPECT_TRUE(zmien("Kasa2", "KASA2"));    // letter case alone
    EXPECT_TRUE(zmien("KASA2", "Kąsa2"));    // these are other letters
    EXPECT_EQ(czyje("Kąsa2"), "drugiej");
    EXPECT_EQ(pytania, 2);
    EXPECT_FALSE(zmien("Kąsa2", ""));
}

// The program asks for settings by the name that holds now, so the name must not be lost among those of the old one.
TEST_P(KonfigReg, NowaNazwaStanowiskaObowiazujeTezPoStarcie)
{
    {
        const TSubstitute wBazie(TSLVKonfigReg::OnKonfigReg, [&](bool) {
            return Magazyn(HKEY_CURRENT_USER, zapisDoBazyGlobalnie, "7", Slv.FNazwaStanowiska).release();
        });
        Slv.FKonfigRegTypZapisu = zapisDoBazyGlobalnie;
        for (const char* nazwa : {"Kasa1", "Biuro"}) {
            Slv.ZmienNazweStanowiska(nazwa);
            Slv.OdswiezNazweStanowiska();
            EXPECT_EQ(Slv.FNazwaStanowiska, nazwa);
        }
        {
            const TSubstitute bezPrawa(Seams::MachineReadOnly, true);
            EXPECT_THROW(Slv.ZmienNazweStanowiska("Inna"), EAbort);
        }
        EXPECT_EQ(Wynik("select distinct Stanowisko from KonfigReg"), "Biuro");
        Sterownik.OdmowPrzy(1, true);
        EXPECT_EQ(TSLVBazaDanych::OdczytajNazweStanowiska(), "Biuro");
    }
    EXPECT_EQ(TSLVBazaDanych::OdczytajNazweStanowiska(), "Biuro");
}

// A program that hangs while it saves keeps its lock.
TEST_P(KonfigReg, KluczZajetyZbytDlugoToBlad)
{
    auto magazyn = Magazyn();
    Zapisz(*magazyn, okna, "Lewy", "1");
    AnsiString blokada;
    for (const AnsiString& tekst : Sterownik.Teksty())
        if (tekst.Find("Zajety") >= 0)
            blokada = tekst;
    TSLVBazaDanych inny(typZaplecze, "7.9.1.0", 0);
    ::Polacz(inny, "Sklep");
    inny.StartTransakcji();
    EXPECT_EQ(Wiersze(inny, blokada), "1");

    const int limit = Slv.FLinkGlowny->GetQueryTimeout();
    Slv.FLinkGlowny->SetQueryTimeout(1);
    try {
        Zapisz(*magazyn, okna, "Lewy", "2");
        ADD_FAILURE();
    } catch (const Exception& blad) {
        EXPECT_GE(blad.GetMessage().Find("zmienia je inny program"), 0) << blad.what();
    }
    inny.Odlacz();
    Slv.FLinkGlowny->SetQueryTimeout(limit);
    Zapisz(*magazyn, okna, "Lewy", "3");
    EXPECT_EQ(Odczytaj(*magazyn, okna, "Lewy"), "3");
}
