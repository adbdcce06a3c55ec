#include "USlvKoRe.h"

#include <algorithm>

#include "USLVDBEr.h"
#include "tollib/TxfTools.h"

std::function<TSLVKonfigReg*(bool instalacji)> TSLVKonfigReg::OnKonfigReg;

AnsiString slvdb::KonfigRegTypZapisuOpis(TSLVKonfigRegTypZapisu typ)
{
    switch (typ) {
    case zapisDoRejestru:
        return "Do rejestru";
    case zapisDoBazyUzytkownika:
        return "Do bazy dla użytkownika";
    case zapisDoBazyGlobalnie:
        return "Do bazy globalnie";
    }
    return "";
}

TRegDataType slvdb::ParamTypDanychToRegDataType(TSLVParamTypDanych typ)
{
    switch (typ) {
    case typCalkowity:
        return rdInteger;
    case typZmiennoprzecinkowy:
        return rdBinary;
    case typTekst:
        return rdString;
    }
    return rdUnknown;
}

AnsiString slvdb::KonwertujWartoscNaString(TSLVParamTypDanych typ, const void* wartosc)
{
    switch (typ) {
    case typCalkowity:
        return ToText(*static_cast<const int*>(wartosc));
    case typZmiennoprzecinkowy:
        return TxfTools(*static_cast<const double*>(wartosc)).ToString(1, 10);
    case typTekst:
        return *static_cast<const AnsiString*>(wartosc);
    }
    return "";
}

void TSLVCritSectKonfigReg::ZablokujDostepDoBazy()
{
    while (FZablokowany.exchange(true))
        FZablokowany.wait(true);
}

void TSLVCritSectKonfigReg::OdblokujDostepDoBazy()
{
    FZablokowany = false;
    FZablokowany.notify_one();
}

TSLVKonfigReg* TSLVKonfigReg::KonfigReg(bool instalacji)
{
    return OnKonfigReg ? OnKonfigReg(instalacji) : new TSLVKonfigReg;
}

TSLVKonfigReg::TSLVKonfigReg(TSLVKonfigRegBazaParam* param)
    : FBazaParam(param), FTypZapisu(param ? param->TypZapisu : zapisDoRejestru)
{
}

TSLVKonfigReg::~TSLVKonfigReg() = default;

TRegistry& TSLVKonfigReg::Rejestr()
{
    FRejestr.RootKey = FRootKey;
    FRejestr.Access = Access;
    return FRejestr;
}

bool TSLVKonfigReg::OpenKey(const AnsiString& klucz, bool utworz)
{
    if (CzyDaneZRejestru())
        return Rejestr().OpenKey(klucz, utworz);
    OdczytajZBazyParametry(klucz, false);
    return true;
}

bool TSLVKonfigReg::OpenKeyReadOnly(const AnsiString& klucz)
{
    if (CzyDaneZRejestru())
        return Rejestr().OpenKeyReadOnly(klucz);
    OdczytajZBazyParametry(klucz, true);
    return true;
}

void TSLVKonfigReg::CloseKey()
{
    if (CzyDaneZRejestru())
        return FRejestr.CloseKey();
    if (!FTylkoDoOdczytu)
        ZapiszDoBazyParametry();
    FParametry.clear();
}

void TSLVKonfigReg::GetValueNames(TStrings* lista)
{
    if (!lista)
        return;
    if (CzyDaneZRejestru())
        return FRejestr.GetValueNames(*lista);
    lista->Clear();
    for (const TParametr& parametr : FParametry)
        if (parametr.Stan != usuniety)
            lista->Add(parametr.Nazwa);
}

bool TSLVKonfigReg::ValueExists(const AnsiString& nazwa)
{
    return CzyDaneZRejestru() ? FRejestr.ValueExists(nazwa) : ZnajdzParametr(nazwa) != nullptr;
}

bool TSLVKonfigReg::DeleteValue(const AnsiString& nazwa)
{
    if (CzyDaneZRejestru())
        return FRejestr.DeleteValue(nazwa);
    TParametr* parametr = ZnajdzParametr(nazwa, true);
    if (parametr)
        parametr->Stan = usuniety;
    return parametr != nullptr;
}

TRegDataType TSLVKonfigReg::GetDataType(const AnsiString& nazwa)
{
    return CzyDaneZRejestru() ? FRejestr.GetDataType(nazwa) : ParamTypDanychToRegDataType(Parametr(nazwa).Typ);
}

int TSLVKonfigReg::ReadInteger(const AnsiString& nazwa)
{
    return CzyDaneZRejestru() ? FRejestr.ReadInteger(nazwa) : ToInt(Dane(nazwa, typCalkowity));
}

bool TSLVKonfigReg::ReadBool(const AnsiString& nazwa) { return ReadInteger(nazwa) != 0; }

double TSLVKonfigReg::ReadFloat(const AnsiString& nazwa)
{
    if (CzyDaneZRejestru())
        return FRejestr.ReadFloat(nazwa);
    TxfTools liczba;
    liczba.FromString(Dane(nazwa, typZmiennoprzecinkowy), 10, false);
    return liczba.Value();
}

AnsiString TSLVKonfigReg::ReadString(const AnsiString& nazwa)
{
    return CzyDaneZRejestru() ? FRejestr.ReadString(nazwa) : Dane(nazwa, typTekst);
}

void TSLVKonfigReg::WriteInteger(const AnsiString& nazwa, int wartosc)
{
    if (CzyDaneZRejestru())
        FRejestr.WriteInteger(nazwa, wartosc);
    else
        Ustaw(nazwa, typCalkowity, &wartosc);
}

void TSLVKonfigReg::WriteBool(const AnsiString& nazwa, bool wartosc) { WriteInteger(nazwa, wartosc); }

void TSLVKonfigReg::WriteFloat(const AnsiString& nazwa, double wartosc)
{
    if (CzyDaneZRejestru())
        FRejestr.WriteFloat(nazwa, wartosc);
    else
        Ustaw(nazwa, typZmiennoprzecinkowy, &wartosc);
}

void TSLVKonfigReg::WriteString(const AnsiString& nazwa, const AnsiString& wartosc)
{
    if (CzyDaneZRejestru())
        FRejestr.WriteString(nazwa, wartosc);
    else
        Ustaw(nazwa, typTekst, &wartosc);
}

bool TSLVKonfigReg::GetKeyInfo(TRegKeyInfo& informacje)
{
    return CzyDaneZRejestru() && FRejestr.GetKeyInfo(informacje);
}

const void* TSLVKonfigReg::GetCurrentKey() { return CzyDaneZRejestru() ? FRejestr.GetCurrentKey() : nullptr; }

TSLVKonfigReg::TParametr* TSLVKonfigReg::ZnajdzParametr(const AnsiString& nazwa, bool zUsunietymi)
{
    const auto parametr = std::ranges::find(FParametry, nazwa, &TParametr::Nazwa);
    return parametr != FParametry.end() && (zUsunietymi || parametr->Stan != usuniety) ? &*parametr : nullptr;
}

const TSLVKonfigReg::TParametr& TSLVKonfigReg::Parametr(const AnsiString& nazwa)
{
    const TParametr* parametr = ZnajdzParametr(nazwa);
    if (!parametr)
        throw ESLVDBError(bladBrakParametru, nazwa, nullptr);
    return *parametr;
}

const AnsiString& TSLVKonfigReg::Dane(const AnsiString& nazwa, TSLVParamTypDanych typ)
{
    const TParametr& parametr = Parametr(nazwa);
    if (parametr.Typ != typ)
        throw ESLVDBError(bladTypParametru, nazwa, nullptr);
    return parametr.Dane;
}

void TSLVKonfigReg::Ustaw(const AnsiString& nazwa, TSLVParamTypDanych typ, const void* wartosc)
{
    TParametr* parametr = ZnajdzParametr(nazwa, true);
    if (!parametr)
        parametr = &FParametry.emplace_back(nazwa);
    parametr->Typ = typ;
    parametr->Dane = KonwertujWartoscNaString(typ, wartosc);
    parametr->Stan = zmieniony;
}
