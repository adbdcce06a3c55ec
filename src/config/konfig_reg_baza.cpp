#include "USlvKoRe.h"
#include "silniki.h"
#include "tollib/TxTools.h"
#include "transakcja.h"
#include "zapytanie.h"

namespace {

constexpr int dlugoscDanych = 255;    // characters of a value in one row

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

AnsiString Rowne(const AnsiString& wartosc) { return wartosc.IsEmpty() ? AnsiString(" IS NULL") : " = " + wartosc; }

AnsiString LubNull(const AnsiString& wartosc) { return wartosc.IsEmpty() ? AnsiString("NULL") : wartosc; }

}    // namespace

// Settings of the machine belong to the workstation, whoever uses it.
AnsiString TSLVKonfigReg::StanowiskoSQL() const
{
    return FRootKey == HKEY_LOCAL_MACHINE ? FBazaParam->Link->Literal(FBazaParam->Stanowisko) : AnsiString();
}

AnsiString TSLVKonfigReg::UzIdSQL() const
{
    return FRootKey != HKEY_LOCAL_MACHINE && FTypZapisu == zapisDoBazyUzytkownika ? ToText(ToInt(FBazaParam->UzId))
                                                                                  : AnsiString();
}

AnsiString TSLVKonfigReg::LokalizacjaSQL() const { return FRootKey == HKEY_LOCAL_MACHINE ? "0" : "1"; }

AnsiString TSLVKonfigReg::ParametryLokalizacjaStanowiskoUzIdSQL() const
{
    return WstawDoSQL("and KR.Lokalizacja = {0} and KR.Stanowisko{1} and KR.UzId{2}\r\n",
                      {LokalizacjaSQL(), Rowne(StanowiskoSQL()), Rowne(UzIdSQL())});
}

int TSLVKonfigReg::OdczytajRegId(const AnsiString& klucz) const
{
    const TAdres adres(klucz);
    const TBlokada blokada(FBazaParam->SekcjaKrytyczna);
    // A workstation that took over another one's name has the rows of both: the one changed last holds.
    TZapytanie wynik(*FBazaParam->Link, WstawDoSQL("select KR.RegId from KonfigReg KR\r\n"
                                                   "where KR.Prefix = {0} and KR.Sciezka = {1}\r\n"
                                                   "{2}"
                                                   "order by KR.Zmiana desc, KR.RegId desc",
                                                   {ToText(adres.Prefix), FBazaParam->Link->Literal(adres.Sciezka),
                                                    ParametryLokalizacjaStanowiskoUzIdSQL()}));
    return wynik.GetEnd() ? -1 : wynik.FieldByName("RegId")->GetAsInteger();
}

// Below the empty path lies everything.
AnsiString TSLVKonfigReg::PodkluczeSQL(const AnsiString& sciezka) const
{
    if (sciezka.IsEmpty())
        return "KR.Sciezka <> ''";
    return WstawDoSQL("substring(KR.Sciezka, 1, {0}) = {1}",
                      {ToText(sciezka.Length() + 1), FBazaParam->Link->Literal(sciezka + "\\")});
}

bool TSLVKonfigReg::KeyExists(const AnsiString& klucz)
{
    return CzyDaneZRejestru() ? Rejestr().KeyExists(klucz) : OdczytajRegId(klucz) >= 0;
}

bool TSLVKonfigReg::DeleteKey(const AnsiString& klucz)
{
    if (CzyDaneZRejestru())
        return Rejestr().DeleteKey(klucz);
    const TAdres adres(klucz);
    TMCustomDBLink& link = *FBazaParam->Link;
    const TBlokada blokada(FBazaParam->SekcjaKrytyczna);
    TTransakcjaLinku zmiany(link);
    TZapytanie wiersze(link, WstawDoSQL("select KR.RegId from KonfigReg KR\r\n"
                                        "where KR.Prefix = {0} and (KR.Sciezka = {1} OR {2})\r\n"
                                        "{3}",
                                        {ToText(adres.Prefix), link.Literal(adres.Sciezka), PodkluczeSQL(adres.Sciezka),
                                         ParametryLokalizacjaStanowiskoUzIdSQL()}));
    for (; !wiersze.GetEnd(); wiersze.Next()) {
        const AnsiString regId = wiersze.FieldByName("RegId")->ToIntegerSQL();
        link.ExecSQL("delete from KonfigRegParam where RegId = " + regId);
        link.ExecSQL("delete from KonfigReg where RegId = " + regId);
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
    const TBlokada blokada(FBazaParam->SekcjaKrytyczna);
    TZapytanie wiersze(*FBazaParam->Link, WstawDoSQL("select KR.Sciezka from KonfigReg KR\r\n"
                                                     "where KR.Prefix = {0} and {1}\r\n"
                                                     "{2}",
                                                     {ToText(adres.Prefix), PodkluczeSQL(adres.Sciezka),
                                                      ParametryLokalizacjaStanowiskoUzIdSQL()}));
    const int doOdciecia = adres.Sciezka.IsEmpty() ? 0 : adres.Sciezka.Length() + 1;
    for (; !wiersze.GetEnd(); wiersze.Next())
        lista->Add(wiersze.FieldByName("Sciezka")->GetAsString().Substring(doOdciecia));
}

void TSLVKonfigReg::OdczytajZBazyParametry(const AnsiString& klucz, bool tylkoDoOdczytu)
{
    FKlucz = klucz;
    FTylkoDoOdczytu = tylkoDoOdczytu;
    FParametry.clear();
    FRegId = -1;
    FRegId = OdczytajRegId(klucz);
    if (FRegId < 0) {
        FTylkoDoOdczytu = false;    // closing writes what came from the registry
        WczytajParametryZRejestru();
        return;
    }
    const TBlokada blokada(FBazaParam->SekcjaKrytyczna);
    TZapytanie wiersze(*FBazaParam->Link, WstawDoSQL("select KRP.RegId, KRP.Nazwa, KRP.Kolejnosc, KRP.Typ, KRP.Dane\r\n"
                                                     "from KonfigRegParam KRP where KRP.RegId = {0}\r\n"
                                                     "order by KRP.RegId, KRP.Kolejnosc",
                                                     {ToText(FRegId)}));
    for (; !wiersze.GetEnd(); wiersze.Next()) {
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
}

void TSLVKonfigReg::ZapiszDoBazyParametry()
{
    TMCustomDBLink& link = *FBazaParam->Link;
    const TBlokada blokada(FBazaParam->SekcjaKrytyczna);
    TTransakcjaLinku zmiany(link);
    const int regId = FRegId >= 0 ? FRegId : DodajKlucz();
    bool zmieniono = false;
    for (const TParametr& parametr : FParametry)
        if (parametr.Stan != wczytany) {
            ZapiszParametr(regId, parametr);
            zmieniono = true;
        }
    if (zmieniono)
        link.ExecSQL("Update KonfigReg set Zmiana = getdate() where RegId = " + ToText(regId));
    zmiany.Koniec();
    FRegId = regId;
}

int TSLVKonfigReg::DodajKlucz() const
{
    const TAdres adres(FKlucz);
    TMCustomDBLink& link = *FBazaParam->Link;
    link.ExecSQL(WstawDoSQL("insert into KonfigReg (UzId, Prefix, Stanowisko, Lokalizacja, Sciezka, Zmiana)\r\n"
                            "values({0}, {1}, {2}, {3}, {4}, getdate())",
                            {LubNull(UzIdSQL()), ToText(adres.Prefix), LubNull(StanowiskoSQL()), LokalizacjaSQL(),
                             link.Literal(adres.Sciezka)}));
    const TSilnik* silnik = ZnajdzSilnik(FBazaParam->RodzajBazyDanych);
    TZapytanie wynik(link, silnik ? silnik->ostatnieId : "select @@identity as OstatniId");
    return wynik.GetEnd() ? -1 : wynik.GetFields(0)->GetAsInteger();
}

void TSLVKonfigReg::ZapiszParametr(int regId, const TParametr& parametr) const
{
    TMCustomDBLink& link = *FBazaParam->Link;
    const AnsiString wiersz = ToText(regId), nazwa = link.Literal(parametr.Nazwa);
    link.ExecSQL(WstawDoSQL("delete from KonfigRegParam where RegId = {0} and Nazwa = {1}", {wiersz, nazwa}));
    if (parametr.Stan == usuniety)
        return;
    int od = 0, kolejnosc = 0;
    do {
        const AnsiString dane = link.Literal(parametr.Dane.Substring(od, dlugoscDanych));
        link.ExecSQL(WstawDoSQL("insert into KonfigRegParam values ({0}, {1}, {2}, {3}, {4})",
                                {wiersz, nazwa, ToText(kolejnosc++), ToText(parametr.Typ), dane}));
        od += dlugoscDanych;
    } while (od < parametr.Dane.Length());
}
