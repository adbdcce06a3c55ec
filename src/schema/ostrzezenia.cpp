// What is wrong with the server or the shop's network, and should be known to whoever logs in.
#include "rtl/Exceptions.h"
#include "rtl/Program.h"
#include "teksty.h"
#include "tollib/TxTools.h"
#include "zapytanie.h"

namespace {

constexpr int upgradeZWarunkami = 131;
constexpr int wydanieBezplatne = 4;     // of Microsoft SQL Server
constexpr int duzaBaza = 9216;          // megabytes; that edition takes 10 GB
constexpr int ostrzezenie = 0x41030;    // OK, above all windows

}    // namespace

void TSLVBazaDanych::JesliTrzebaPokazKomunikatPoZalogowaniu()
{
    if (Program::HasSwitch("pominostrzezenia") || !Aplikacja.ostrzegaPoLogowaniu)
        return;
    PokazKomunikatPrzedUpgradeJesliTrzeba(this, upgradeZWarunkami, true);
    try {
        PokazKomunikatOPrzekroszczeniRozmiaruBazyExpress(this);
    } catch (const EMException&) {    // a server that keeps its size to itself; the connection log says so
    }
}

void TSLVBazaDanych::PokazKomunikatOPrzekroszczeniRozmiaruBazyExpress(TSLVBazaDanych* baza)
{
    if (baza->FRodzajBazyDanych != MSSQLSERVER || SprawdzCzySaAutoNaprawyZCmdLine() ||
        LiczbaSQL(*baza, "SELECT SERVERPROPERTY('EngineEdition') AS EngineEdition") != wydanieBezplatne)
        return;
    // Whole megabytes of each file, without the logs.
    const int rozmiar = LiczbaSQL(*baza, "SELECT SUM(CASE WHEN type_desc = 'ROWS' THEN  (size * 8) / 1024 ELSE 0 END) "
                                         "as RozmiarMB FROM sys.database_files");
    if (rozmiar >= duzaBaza)
        TxTools::MsgBox("Uwaga! Rozmiar bazy danych zbliża się do granicy dopuszczalnego maksymalnego rozmiaru dla "
                        "bezpłatnej wersji silnika 10GB.\n"
                        "Baza może wymagać konserwacji. Skontaktuj się jak najszybciej z Opiekunem Licencji.\n"
                        "Ignorowanie tego komunikatu może doprowadzić do przepełnienia bazy i jej zablokowanie, co "
                        "uniemożliwi dalszą pracę na programie!",
                        TekstBazy("KomTxToolsMsgBoxstrc_str", "Uwaga!"), ostrzezenie);
}
