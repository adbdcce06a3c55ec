#include "klucz_ustawien.h"

#include <algorithm>

namespace {

std::unique_ptr<TSLVKonfigReg> Magazyn(const TKluczUstawien& klucz, unsigned dostep)
{
    std::unique_ptr<TSLVKonfigReg> magazyn(TSLVKonfigReg::KonfigReg(klucz.Instalacji));
    magazyn->SetRootKey(klucz.Korzen);
    magazyn->Access = dostep;
    return magazyn;
}

void OdczytajPole(TSLVKonfigReg& klucz, const TPoleOdczytu& pole)
{
    const TRegDataType typ = klucz.ValueExists(pole.Nazwa) ? klucz.GetDataType(pole.Nazwa) : rdUnknown;
    if (AnsiString* const* tekst = std::get_if<AnsiString*>(&pole.Cel)) {
        if (typ == rdString)
            **tekst = pole.JakZapisany ? klucz.ReadString(pole.Nazwa) : Trim(klucz.ReadString(pole.Nazwa));
    } else if (typ == rdInteger) {
        const int liczba = klucz.ReadInteger(pole.Nazwa);
        if (int* const* cel = std::get_if<int*>(&pole.Cel))
            **cel = std::clamp(liczba, pole.Od, pole.Do);
        else
            *std::get<bool*>(pole.Cel) = liczba != 0;
    }
}

void ZapiszPole(TSLVKonfigReg& klucz, const TPoleZapisu& pole)
{
    if (const int* liczba = std::get_if<int>(&pole.Wartosc))
        return klucz.WriteInteger(pole.Nazwa, *liczba);
    const AnsiString& tekst = std::get<AnsiString>(pole.Wartosc);
    if (tekst.IsEmpty() && pole.PusteUsun)
        klucz.DeleteValue(pole.Nazwa);
    else
        klucz.WriteString(pole.Nazwa, tekst);
}

}    // namespace

TKluczUstawien slvdb::KluczMaszyny(const AnsiString& podklucz)
{
    return {HKEY_LOCAL_MACHINE, AnsiString(kluczProduktu) + "\\" + podklucz};
}

TKluczUstawien slvdb::KluczUzytkownika(const AnsiString& podklucz)
{
    return {HKEY_CURRENT_USER, AnsiString(kluczProduktu) + "\\" + podklucz};
}

TKluczUstawien slvdb::KluczOkien(const AnsiString& podklucz)
{
    TKluczUstawien klucz = KluczUzytkownika(podklucz);
    klucz.Instalacji = false;
    return klucz;
}

bool slvdb::OdczytajZKlucza(const TKluczUstawien& klucz, const TUzycieKlucza& uzycie)
{
    const TRegistrySnapshot stan;
    const auto magazyn = Magazyn(klucz, dostepDoOdczytu);
    if (!magazyn->OpenKeyReadOnly(klucz.Sciezka))
        return false;
    uzycie(*magazyn);
    magazyn->CloseKey();
    return true;
}

bool slvdb::ZapiszWKluczu(const TKluczUstawien& klucz, const TUzycieKlucza& uzycie, bool utworz)
{
    TRegistryTransaction zmiana;
    const auto magazyn = Magazyn(klucz, dostepDoZapisu);
    if (!magazyn->OpenKey(klucz.Sciezka, utworz) && !utworz && !magazyn->KeyExists(klucz.Sciezka))
        return false;
    uzycie(*magazyn);    // raises when the key could not be opened
    magazyn->CloseKey();
    zmiana.Commit();
    return true;
}

bool slvdb::UsunKlucz(const TKluczUstawien& klucz) { return Magazyn(klucz, dostepDoZapisu)->DeleteKey(klucz.Sciezka); }

bool slvdb::OdczytajPola(const TKluczUstawien& klucz, const std::vector<TPoleOdczytu>& pola)
{
    return OdczytajZKlucza(klucz, [&](TSLVKonfigReg& otwarty) {
        for (const TPoleOdczytu& pole : pola)
            OdczytajPole(otwarty, pole);
    });
}

std::optional<AnsiString> slvdb::OdczytajTekst(const TKluczUstawien& klucz, const AnsiString& nazwa)
{
    std::optional<AnsiString> tekst;
    OdczytajZKlucza(klucz, [&](TSLVKonfigReg& otwarty) {
        if (otwarty.ValueExists(nazwa) && otwarty.GetDataType(nazwa) == rdString)
            tekst = Trim(otwarty.ReadString(nazwa));
    });
    return tekst;
}

bool slvdb::ZapiszPola(const TKluczUstawien& klucz, const std::vector<TPoleZapisu>& pola, bool utworz)
{
    return ZapiszWKluczu(
        klucz,
        [&](TSLVKonfigReg& otwarty) {
            for (const TPoleZapisu& pole : pola)
                ZapiszPole(otwarty, pole);
        },
        utworz);
}
