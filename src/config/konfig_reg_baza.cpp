#include <algorithm>

#include "USlvKoRe.h"
#include "obok_transakcji.h"
#include "tollib/TxTools.h"
#include "zapytanie.h"
#include "zmiana_kluczy.h"

namespace {

constexpr int dlugoscDanych = 255;    // characters of a value in one row
constexpr int zawieszony = 10;        // seconds for which only a program that hangs keeps a key

// How a key is found: by its path below the product key (prefix 1), or by its whole path.
struct TAdres {
    explicit TAdres(const AnsiString& klucz)
    {
        const int dlugosc = sizeof(kluczProduktu) - 1;
        if (TxTools(klucz).NCompareFrom(0, kluczProduktu, dlugosc, true) == 0 &&
            (klucz.Length() == dlugosc || klucz[dlugosc] == '\\')) {
            Prefix = 1;
            Sciezka = klucz.Substring(dlugosc + 1);
        } else
            Sciezka = klucz;
    }

    int Prefix = 0;
    AnsiString Sciezka;
};

class TBlokada {
public:
    explicit TBlokada(TSLVCritSectKonfigReg* sekcja) : FSekcja(sekcja)
    {
        if (FSekcja)
            FSekcja->ZablokujDostepDoBazy();
    }
    ~TBlokada()
    {
        if (FSekcja)
            FSekcja->OdblokujDostepDoBazy();
    }
    TBlokada(const TBlokada&) = delete;
    TBlokada& operator=(const TBlokada&) = delete;

private:
    TSLVCritSectKonfigReg* FSekcja;
};

}    // namespace

// One database step: nobody else is at the link meanwhile. A host's transaction may last as long as a person thinks. On
// most engines it locks what it reads, here the same key of all users, so it has no part in the settings.
void TSLVKonfigReg::WBazie(const std::function<void()>& krok)
{
    const TBlokada blokada(FBazaParam->SekcjaKrytyczna);
    ObokTransakcji(*FBazaParam->Link, FBazaParam->RodzajBazyDanych, [&](TMCustomDBLink& link) {
        FLink = &link;
        PowtarzajPoKolizji(link, krok);
    });
}

// Settings of the machine belong to the workstation, whoever uses it; others to one user, or to all.
AnsiString TSLVKonfigReg::ParametryLokalizacjaStanowiskoUzIdSQL() const
{
    const TMCustomDBLink& link = *FLink;
    if (FRootKey == HKEY_LOCAL_MACHINE)
        return ZlozSQL(link, "and KR.Lokalizacja = 0 and KR.Stanowisko = {0} and KR.UzId IS NULL{1}\r\n",
                       {FBazaParam->Stanowisko, KodSQL{TeSameLitery(link, FBazaParam->RodzajBazyDanych, "KR.Stanowisko",
                                                                    FBazaParam->Stanowisko)}});
    if (FTypZapisu == zapisDoBazyUzytkownika)
        return ZlozSQL(link, "and KR.Lokalizacja = 1 and KR.Stanowisko IS NULL and KR.UzId = {0}\r\n",
                       {ToInt(FBazaParam->UzId)});
    return "and KR.Lokalizacja = 1 and KR.Stanowisko IS NULL and KR.UzId IS NULL\r\n";
}

int TSLVKonfigReg::OdczytajRegId(const AnsiString& klucz) const
{
    const TAdres adres(klucz);
    const AnsiString litery = TeSameLitery(*FLink, FBazaParam->RodzajBazyDanych, "KR.Sciezka", adres.Sciezka);
    // A workstation that took over another one's name has the rows of both: the one changed last holds.
    return LiczbaSQL(*FLink,
                     "select KR.RegId from KonfigReg KR\r\n"
                     "where KR.Prefix = {0} and KR.Sciezka = {1}{2}\r\n"
                     "{3}"
                     "order by KR.Zmiana desc, KR.RegId desc",
                     {adres.Prefix, adres.Sciezka, KodSQL{litery}, KodSQL{ParametryLokalizacjaStanowiskoUzIdSQL()}},
                     -1);
}

// Below the empty path lies everything.
AnsiString TSLVKonfigReg::PodkluczeSQL(const AnsiString& sciezka) const
{
    if (sciezka.IsEmpty())
        return "KR.Sciezka <> ''";
    const AnsiString poczatek = "substring(KR.Sciezka, 1, " + ToText(sciezka.Length() + 1) + ")";
    return ZlozSQL(*FLink, "{0} = {1}{2}",
                   {KodSQL{poczatek}, sciezka + "\\",
                    KodSQL{TeSameLitery(*FLink, FBazaParam->RodzajBazyDanych, poczatek, sciezka + "\\")}});
}

bool TSLVKonfigReg::KeyExists(const AnsiString& klucz)
{
    if (CzyDaneZRejestru())
        return Rejestr().KeyExists(klucz);
    int regId = -1;
    WBazie([&] { regId = OdczytajRegId(klucz); });
    return regId >= 0;
}

// Names one row of KonfigReg to other programs.
AnsiString TSLVKonfigReg::NazwaBlokady(const AnsiString& klucz) const
{
    return AnsiUpperCase(klucz + " " + ParametryLokalizacjaStanowiskoUzIdSQL());
}

bool TSLVKonfigReg::DeleteKey(const AnsiString& klucz)
{
    if (CzyDaneZRejestru())
        return Rejestr().DeleteKey(klucz);
    bool usuniete = false;
    WBazie([&] { usuniete = UsunZBazy(klucz); });
    return usuniete;
}

bool TSLVKonfigReg::UsunZBazy(const AnsiString& klucz)
{
    const TAdres adres(klucz);
    TMCustomDBLink& link = *FLink;
    TZmianaKluczy zmiany(link, FBazaParam->RodzajBazyDanych);
    TZapytanie wiersze(link,
                       "select KR.RegId, KR.Sciezka from KonfigReg KR\r\n"
                       "where KR.Prefix = {0} and (KR.Sciezka = {1}{2} OR {3})\r\n"
                       "{4}"
                       "order by KR.Sciezka",
                       {adres.Prefix, adres.Sciezka,
                        KodSQL{TeSameLitery(link, FBazaParam->RodzajBazyDanych, "KR.Sciezka", adres.Sciezka)},
                        KodSQL{PodkluczeSQL(adres.Sciezka)}, KodSQL{ParametryLokalizacjaStanowiskoUzIdSQL()}});
    for (; !wiersze.GetEnd(); wiersze.Next()) {
        const AnsiString sciezka = wiersze.FieldByName("Sciezka")->GetAsString();
        zmiany.Zajmij(NazwaBlokady(adres.Prefix ? AnsiString(kluczProduktu) + "\\" + sciezka : sciezka), zawieszony);
    }
    for (wiersze.First(); !wiersze.GetEnd(); wiersze.Next()) {
        const int regId = wiersze.FieldByName("RegId")->GetAsInteger();
        WykonajSQL(link, "delete from KonfigRegParam where RegId = {0}", {regId});
        WykonajSQL(link, "delete from KonfigReg where RegId = {0}", {regId});
    }
    zmiany.Koniec();
    return wiersze.GetCount() > 0;
}

void TSLVKonfigReg::GetKeyNames(TStrings* lista)
{
    if (!lista)
        return;
    if (CzyDaneZRejestru())
        return FRejestr.GetKeyNames(*lista);
    const TAdres adres(FKlucz);
    const int doOdciecia = adres.Sciezka.IsEmpty() ? 0 : adres.Sciezka.Length() + 1;
    WBazie([&] {
        for (TZapytanie wiersze(
                 *FLink,
                 "select KR.Sciezka from KonfigReg KR\r\n"
                 "where KR.Prefix = {0} and {1}\r\n"
                 "{2}",
                 {adres.Prefix, KodSQL{PodkluczeSQL(adres.Sciezka)}, KodSQL{ParametryLokalizacjaStanowiskoUzIdSQL()}});
             !wiersze.GetEnd(); wiersze.Next())
            lista->Add(wiersze.FieldByName("Sciezka")->GetAsString().Substring(doOdciecia));
    });
}

void TSLVKonfigReg::OdczytajZBazyParametry(const AnsiString& klucz, bool tylkoDoOdczytu)
{
    FKlucz = klucz;
    FTylkoDoOdczytu = tylkoDoOdczytu;
    FRegId = -1;
    WBazie([this] { WczytajParametryZBazy(); });
    if (FRegId >= 0)
        return;
    FTylkoDoOdczytu = false;    // closing writes what came from the registry
    WczytajParametryZRejestru();
}

void TSLVKonfigReg::WczytajParametryZBazy()
{
    FParametry.clear();
    FRegId = OdczytajRegId(FKlucz);
    if (FRegId < 0)
        return;
    for (TZapytanie wiersze(*FLink,
                            "select KRP.RegId, KRP.Nazwa, KRP.Kolejnosc, KRP.Typ, KRP.Dane\r\n"
                            "from KonfigRegParam KRP where KRP.RegId = {0}\r\n"
                            "order by KRP.RegId, KRP.Kolejnosc",
                            {FRegId});
         !wiersze.GetEnd(); wiersze.Next()) {
        const AnsiString nazwa = wiersze.FieldByName("Nazwa")->GetAsString();
        const AnsiString dane = wiersze.FieldByName("Dane")->GetAsString();
        if (TParametr* parametr = ZnajdzParametr(nazwa))
            parametr->Dane += dane;
        else
            FParametry.push_back(
                {nazwa, TSLVParamTypDanych(wiersze.FieldByName("Typ")->GetAsInteger()), dane, wczytany});
    }
}

// The registry keeps what it has.
void TSLVKonfigReg::WczytajParametryZRejestru()
{
    FRejestr.RootKey = FRootKey;
    if (!FRejestr.OpenKeyReadOnly(FKlucz))
        return;
    TStringList nazwy;
    FRejestr.GetValueNames(nazwy);
    for (const AnsiString& nazwa : nazwy)
        switch (FRejestr.GetDataType(nazwa)) {
        case rdString:
        case rdExpandString:
            WriteString(nazwa, FRejestr.ReadString(nazwa));
            break;
        case rdInteger:
            WriteInteger(nazwa, FRejestr.ReadInteger(nazwa));
            break;
        case rdBinary:
            WriteFloat(nazwa, FRejestr.ReadFloat(nazwa));
            break;
        case rdUnknown:
            break;
        }
    FRejestr.CloseKey();
    for (TParametr& parametr : FParametry)
        parametr.Stan = zRejestru;
}

void TSLVKonfigReg::ZapiszDoBazyParametry()
{
    if (FRegId >= 0 && std::ranges::all_of(FParametry, [](const auto& p) { return p.Stan == wczytany; }))
        return;
    SprawdzDlugosci();
    WBazie([this] { ZapiszZmiany(); });
}

void TSLVKonfigReg::ZapiszZmiany()
{
    TMCustomDBLink& link = *FLink;
    TZmianaKluczy zmiany(link, FBazaParam->RodzajBazyDanych);
    zmiany.Zajmij(NazwaBlokady(FKlucz), zawieszony);
    int regId = OdczytajRegId(FKlucz);    // another program may have made or deleted the key meanwhile
    const bool nowy = regId < 0;
    if (nowy)
        regId = DodajKlucz();
    bool zmieniono = false;
    for (const TParametr& parametr : FParametry)
        if (parametr.Stan != wczytany && (parametr.Stan != zRejestru || nowy || !CzyZapisany(regId, parametr.Nazwa))) {
            ZapiszParametr(regId, parametr);
            zmieniono = true;
        }
    if (zmieniono)
        WykonajSQL(link, "Update KonfigReg set Zmiana = getdate() where RegId = {0}", {regId});
    zmiany.Koniec();
    FRegId = regId;
}

void TSLVKonfigReg::SprawdzDlugosci() const
{
    if (TAdres(FKlucz).Sciezka.Length() > dlugoscDanych)
        ZglosZaDlugieUstawienie(FKlucz);
    if (FRootKey == HKEY_LOCAL_MACHINE && FBazaParam->Stanowisko.Length() > dlugoscDanych)
        ZglosZaDlugieUstawienie(FBazaParam->Stanowisko);
    for (const TParametr& parametr : FParametry)
        if (parametr.Nazwa.Length() > dlugoscDanych)
            ZglosZaDlugieUstawienie(parametr.Nazwa);
}

int TSLVKonfigReg::DodajKlucz() const
{
    const TAdres adres(FKlucz);
    const bool maszyny = FRootKey == HKEY_LOCAL_MACHINE;
    const bool uzytkownika = !maszyny && FTypZapisu == zapisDoBazyUzytkownika;
    const KodSQL brak{"NULL"};
    const std::scoped_lock kolejka(FLink->InUse);    // else the number may be that of another thread's row
    WykonajSQL(*FLink,
               "insert into KonfigReg (UzId, Prefix, Stanowisko, Lokalizacja, Sciezka, Zmiana)\r\n"
               "values({0}, {1}, {2}, {3}, {4}, getdate())",
               {uzytkownika ? TWartoscSQL(ToInt(FBazaParam->UzId)) : brak, adres.Prefix,
                maszyny ? TWartoscSQL(FBazaParam->Stanowisko) : brak, maszyny ? 0 : 1, adres.Sciezka});
    const TSilnik* silnik = ZnajdzSilnik(FBazaParam->RodzajBazyDanych);
    return LiczbaSQL(*FLink, silnik ? silnik->ostatnieId : "select @@identity as OstatniId", {}, -1);
}

bool TSLVKonfigReg::CzyZapisany(int regId, const AnsiString& nazwa) const
{
    return LiczbaSQL(*FLink, "select count(*) from KonfigRegParam where RegId = {0} and Nazwa = {1}", {regId, nazwa}) >
           0;
}

void TSLVKonfigReg::ZapiszParametr(int regId, const TParametr& parametr) const
{
    TMCustomDBLink& link = *FLink;
    WykonajSQL(link, "delete from KonfigRegParam where RegId = {0} and Nazwa = {1}", {regId, parametr.Nazwa});
    if (parametr.Stan == usuniety)
        return;
    int od = 0, kolejnosc = 0;
    do {
        WykonajSQL(link, "insert into KonfigRegParam values ({0}, {1}, {2}, {3}, {4})",
                   {regId, parametr.Nazwa, kolejnosc++, parametr.Typ, parametr.Dane.Substring(od, dlugoscDanych)});
        od += dlugoscDanych;
    } while (od < parametr.Dane.Length());
}
