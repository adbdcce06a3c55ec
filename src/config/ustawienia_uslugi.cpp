#include "ustawienia_uslugi.h"

#include "USLVDB.h"
#include "rtl/Files.h"

static TKluczUstawien Klucz(const TUslugaRodziny& usluga, const AnsiString& polaczenie)
{
    return KluczMaszyny(AnsiString(usluga.kluczPolaczen) + "\\US_" + polaczenie);
}

bool slvdb::OdczytajUstawieniaUslugi(const TUslugaRodziny& usluga, const AnsiString& polaczenie,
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

void slvdb::ZapiszUstawieniaUslugi(const TUslugaRodziny& usluga, const AnsiString& polaczenie,
                                   const std::vector<TPoleZapisu>& pola)
{
    if (Trim(polaczenie).IsEmpty())
        return;
    if (!Files::Exists(TSLVBazaDanych::WczytajSciezkeDoBinariow() + usluga.program + ".exe"))
        throw ESLVDBError(usluga.bladBrakuProgramu, "", nullptr);
    TSLVBazaDanych::TestPrzedZapisemLocalMachine(true);
    ZapiszPola(Klucz(usluga, polaczenie), pola);
}
