#include "ustawienia_uslugi.h"

#include "USLVDB.h"
#include "USLVDBEr.h"
#include "rtl/Files.h"

const TUstawieniaUslugi slvdb::ustawieniaSerweraKasowego = {"SerKas", "Kastel.exe", bladBrakSerweraKasowego};
const TUstawieniaUslugi slvdb::ustawieniaAgenta = {"Agent", "SlvAgent.exe", bladBrakAgenta};

static TKluczUstawien Klucz(const TUstawieniaUslugi& usluga, const AnsiString& polaczenie)
{
    return KluczMaszyny(AnsiString(usluga.Klucz) + "\\US_" + polaczenie);
}

bool slvdb::OdczytajUstawieniaUslugi(const TUstawieniaUslugi& usluga, const AnsiString& polaczenie,
                                     const std::vector<TPoleOdczytu>& pola)
{
    if (Trim(polaczenie).IsEmpty())
        return false;
    const TRegistrySnapshot stan;
    bool sa = false;
    OdczytajZKlucza(Klucz(usluga, polaczenie), [&](TSLVKonfigReg& klucz) {
        TStringList wartosci;
        klucz.GetValueNames(&wartosci);
        sa = klucz.GetCurrentKey() || wartosci.GetCount() > 0;    // in a database every key opens
    });
    return sa && OdczytajPola(Klucz(usluga, polaczenie), pola);
}

void slvdb::ZapiszUstawieniaUslugi(const TUstawieniaUslugi& usluga, const AnsiString& polaczenie,
                                   const std::vector<TPoleZapisu>& pola)
{
    if (Trim(polaczenie).IsEmpty())
        return;
    if (!Files::Exists(TSLVBazaDanych::WczytajSciezkeDoBinariow() + usluga.Program))
        throw ESLVDBError(usluga.BladBrakuProgramu, "", nullptr);
    TSLVBazaDanych::TestPrzedZapisemLocalMachine(true);
    ZapiszPola(Klucz(usluga, polaczenie), pola);
}
