#pragma once
#include <atomic>
#include <functional>
#include <memory>
#include <vector>

#include "rtl/Registry.h"

class TMCustomDBLink;
class TSLVBazaDanych;

enum TSLVParamTypDanych { typCalkowity = 0, typZmiennoprzecinkowy = 1, typTekst = 2 };

enum TSLVKonfigRegTypZapisu { zapisDoRejestru = 0, zapisDoBazyUzytkownika = 1, zapisDoBazyGlobalnie = 2 };

constexpr char kluczProduktu[] = "SOFTWARE\\TOLVAR\\SLVWin";               // the family's settings lie below it
constexpr unsigned dostepDoOdczytu = 0x20219, dostepDoZapisu = 0x2021F;    // for TSLVKonfigReg::Access

inline namespace slvdb {

AnsiString KonfigRegTypZapisuOpis(TSLVKonfigRegTypZapisu typ);
TRegDataType ParamTypDanychToRegDataType(TSLVParamTypDanych typ);
// The pointer leads to an int, a double or an AnsiString, as the type says.
AnsiString KonwertujWartoscNaString(TSLVParamTypDanych typ, const void* wartosc);

}    // namespace slvdb

// Keeps the stores, and the host, that use one link from meeting on it. Any thread may release it. Whoever holds it
// must not ask for it again.
class TSLVCritSectKonfigReg {
public:
    void ZablokujDostepDoBazy();    // waits until it is free
    void OdblokujDostepDoBazy();
    bool CzyDostepDoBazyZablokowany() const { return FZablokowany; }

private:
    std::atomic<bool> FZablokowany = false;
};

// What a store needs to keep its keys in the database.
struct TSLVKonfigRegBazaParam {
    AnsiString Stanowisko;        // this workstation's name
    AnsiString UzId = "-1";       // whole number
    int RodzajBazyDanych = -1;    // TSLVRodzajBazyDanych
    TSLVKonfigRegTypZapisu TypZapisu = zapisDoRejestru;
    TSLVCritSectKonfigReg* SekcjaKrytyczna = nullptr;    // may be null; not owned, nor is the link
    TMCustomDBLink* Link = nullptr;
};

// The family's settings: keys with typed values, as in the registry. They lie there, or in the tables KonfigReg and
// KonfigRegParam; a key that has no row yet moves from the registry into the database when it is opened and closed.
// On a read-only connection that move is refused, so there the host should keep to the registry. What is saved in the
// database stays there, also when the host has a transaction open on the link and takes it back; where the account has
// no second connection, it belongs to that transaction.
// A missing value raises, so does one of another type: ask ValueExists and GetDataType first.
class TSLVKonfigReg {
public:
    // A new store, the caller's to free. True for settings of the installation (connections, services, workstation,
    // language), false for those of its windows and lists. OnKonfigReg, set by the host, decides where each kind lies;
    // else the registry: the user's, unless SetRootKey(HKEY_LOCAL_MACHINE) chooses the workstation's.
    static TSLVKonfigReg* KonfigReg(bool instalacji);
    static std::function<TSLVKonfigReg*(bool instalacji)> OnKonfigReg;

    explicit TSLVKonfigReg(TSLVKonfigRegBazaParam* param = nullptr);    // owns the parameters; null: in the registry
    TSLVKonfigReg(const TSLVKonfigReg&) = delete;
    TSLVKonfigReg& operator=(const TSLVKonfigReg&) = delete;
    ~TSLVKonfigReg();

    unsigned Access = 0xF003F;    // set before opening
    void SetRootKey(TRegistryRoot korzen) { FRootKey = korzen; }

    // In the database every key opens, and changes are written by CloseKey alone: without it they are lost.
    bool OpenKey(const AnsiString& klucz, bool utworz);
    bool OpenKeyReadOnly(const AnsiString& klucz);
    void CloseKey();
    bool KeyExists(const AnsiString& klucz);
    bool DeleteKey(const AnsiString& klucz);    // with its subkeys; true when there was something to delete
    // The registry gives the direct subkeys; the database adds those of every depth to the list, such as "Okna\Towary".
    void GetKeyNames(TStrings* lista);

    void GetValueNames(TStrings* lista);
    bool ValueExists(const AnsiString& nazwa);
    bool DeleteValue(const AnsiString& nazwa);
    TRegDataType GetDataType(const AnsiString& nazwa);
    int ReadInteger(const AnsiString& nazwa);
    bool ReadBool(const AnsiString& nazwa);
    double ReadFloat(const AnsiString& nazwa);
    AnsiString ReadString(const AnsiString& nazwa);
    void WriteInteger(const AnsiString& nazwa, int wartosc);
    void WriteBool(const AnsiString& nazwa, bool wartosc);
    void WriteFloat(const AnsiString& nazwa, double wartosc);
    void WriteString(const AnsiString& nazwa, const AnsiString& wartosc);

    bool GetKeyInfo(TRegKeyInfo& informacje);    // false in the database
    const void* GetCurrentKey();                 // null in the database

    // The workstation gets a new name: may it, and do its settings in the database go along? Asks the user when another
    // workstation's settings already bear that name.
    static bool CzyDozwolonaZmianaNazwyStanowiska(TSLVBazaDanych* baza, const AnsiString& stara,
                                                  const AnsiString& nowa);
    static void KomunikatDlaPytajnika();    // explains the option of keeping settings in the database

private:
    enum TStan { wczytany, zmieniony, usuniety, zRejestru };
    struct TParametr {
        AnsiString Nazwa;    // exact case
        TSLVParamTypDanych Typ;
        AnsiString Dane;
        TStan Stan;
    };

    bool CzyDaneZRejestru() const { return FTypZapisu == zapisDoRejestru; }
    TRegistry& Rejestr();    // with the root and access set here
    TParametr* ZnajdzParametr(const AnsiString& nazwa, bool zUsunietymi = false);
    const TParametr& Parametr(const AnsiString& nazwa);
    const AnsiString& Dane(const AnsiString& nazwa, TSLVParamTypDanych typ);
    void Ustaw(const AnsiString& nazwa, TSLVParamTypDanych typ, const void* wartosc);

    // Database mode: config/konfig_reg_baza.cpp
    void WBazie(const std::function<void()>& krok);
    AnsiString ParametryLokalizacjaStanowiskoUzIdSQL() const;
    AnsiString PodkluczeSQL(const AnsiString& sciezka) const;
    AnsiString NazwaBlokady(const AnsiString& klucz) const;
    int OdczytajRegId(const AnsiString& klucz) const;
    void OdczytajZBazyParametry(const AnsiString& klucz, bool tylkoDoOdczytu);
    void WczytajParametryZBazy();
    void WczytajParametryZRejestru();
    void ZapiszDoBazyParametry();
    void ZapiszZmiany();
    bool UsunZBazy(const AnsiString& klucz);
    void SprawdzDlugosci() const;
    int DodajKlucz() const;
    bool CzyZapisany(int regId, const AnsiString& nazwa) const;
    void ZapiszParametr(int regId, const TParametr& parametr) const;

    std::unique_ptr<TSLVKonfigRegBazaParam> FBazaParam;
    TMCustomDBLink* FLink = nullptr;    // of the database step: the host's, or one beside its open transaction
    const TSLVKonfigRegTypZapisu FTypZapisu;
    TRegistryRoot FRootKey = HKEY_CURRENT_USER;
    TRegistry FRejestr;

    // The open key in the database
    AnsiString FKlucz;
    bool FTylkoDoOdczytu = false;
    int FRegId = -1;    // its row, -1 = none yet
    std::vector<TParametr> FParametry;
};
