#include "USLVERR.h"
#include "USlvSt73.h"
#include "silniki.h"
#include "tollib/TxTools.h"
#include "zapytanie.h"

namespace {

// The new file lies beside the database's first one and takes its name from it.
struct TNowyPlik {
    AnsiString NazwaLogiczna, Sciezka;    // without number and extension
};

TNowyPlik NowyPlik(TSLVBazaDanych& baza, const AnsiString& grupa)
{
    TZapytanie pierwszy(baza, "SELECT TOP 1 df.name, df.physical_name\r\n"
                              "FROM sys.database_files AS df\r\n"
                              "INNER JOIN sys.filegroups AS fg\r\n"
                              "ON df.data_space_id = fg.data_space_id\r\n"
                              "WHERE fg.type='FG'\r\n"
                              "ORDER BY fg.data_space_id\r\n");
    const std::string sciezka = pierwszy.GetFields(1)->GetAsString().Bytes();
    const size_t nazwa = sciezka.find_last_of(sciezka.find('\\') == std::string::npos ? '/' : '\\') + 1;
    const size_t kropka = sciezka.rfind('.');
    const AnsiString koncowka = "_" + AnsiLowerCase(grupa);
    return {pierwszy.GetFields(0)->GetAsString() + koncowka,
            AnsiString::FromBytes(sciezka.substr(0, kropka > nazwa ? kropka : std::string::npos)) + koncowka};
}

void DodajPlik(TSLVBazaDanych& baza, const AnsiString& nazwaBazy, const AnsiString& grupa)
{
    constexpr int proby = 5;    // a file of that name may lie there from an earlier database
    const TNowyPlik plik = NowyPlik(baza, grupa);
    for (int i = 0; i < proby; ++i) {
        const AnsiString sciezka = plik.Sciezka + (i > 0 ? ToText(i) : "") + ".ndf";
        try {
            WykonajSQL(baza,
                       "ALTER DATABASE {0}\r\n"
                       "ADD FILE\r\n"
                       "(\r\n"
                       "  NAME = {1},\r\n"
                       "  FILENAME = {2},\r\n"
                       "  SIZE = 8MB,\r\n"
                       "  MAXSIZE = UNLIMITED,\r\n"
                       "  FILEGROWTH = 64MB\r\n"
                       ")\r\n"
                       "TO FILEGROUP {3}\r\n",
                       {KodSQL{nazwaBazy}, KodSQL{NazwaWNawiasach(plik.NazwaLogiczna)}, sciezka,
                        KodSQL{NazwaWNawiasach(grupa)}});
            return;
        } catch (const Exception& blad) {
            if (i == proby - 1 || !TStruktura::CzyBladTworzeniaPliku(&blad))
                throw;
        }
    }
}

}    // namespace

void TStruktura::UtworzGrupePlikow(TSLVBazaDanych* baza, const AnsiString& grupa)
{
    if (!baza->Silnik().grupyPlikow)
        return;
    const bool jestGrupa = !TZapytanie(*baza, "SELECT name FROM sys.filegroups where name = {0}", {grupa}).GetEnd();
    const bool jestPlik = !TZapytanie(*baza, "SELECT name FROM sys.database_files WHERE name like '%zasoby'").GetEnd();
    if (jestGrupa && jestPlik)
        return;
    const AnsiString nazwaBazy = NazwaWNawiasach(TZapytanie(*baza, "SELECT DB_NAME()").GetFields(0)->GetAsString());
    if (!jestGrupa)
        WykonajSQL(*baza, "ALTER DATABASE {0}\r\nADD FILEGROUP {1}\r\n",
                   {KodSQL{nazwaBazy}, KodSQL{NazwaWNawiasach(grupa)}});
    DodajPlik(*baza, nazwaBazy, grupa);
}

bool TStruktura::CzyBladTworzeniaPliku(const Exception* wyjatek)
{
    const auto* blad = dynamic_cast<const EMException*>(wyjatek);
    return blad && TxTools(TematyBledu(*blad)).ContainsStr("MODBCDRV/5009", true);
}
