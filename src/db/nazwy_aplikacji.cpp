#include <map>

#include "USLVDB.h"

namespace {

// Under these names the server sees our programs.
const std::map<int, const char*> programy = {
    {1, "Instalator"},
    {2, "Kopia"},
    {3, "Zaplecze"},
    {4, "Pomocnik"},
    {5, "Kupiec"},
    {6, "Replikacja"},
    {7, "SerwerKasowy"},
    {8, "NarzedzieSQL"},
    {11, "Przegladarka"},
    {13, "Handlowiec"},
    {14, "Agent"},
    {15, "EDI"},
    {17, "Analizy"},
    {18, "AdministratorSQL"},
    {19, "Archiwizator"},
    {20, "CenyFIFO"},
    {21, "SklepInternetowy"},
    {23, "UslugaIntegracji"},
    {24, "ZamykanieDnia"},
    {25, "Usluga"},
    {26, "ImportEksport"},
    {27, "UslugaERP"},
    {28, "Konfigurator"},
    {29, "Monitor"},
    {30, "Kopia2"},
    {32, "OdczytDanych"},
    {33, "Panele"},
    {36, "Gastronomia"},
    {37, "Raporty"},
    {38, "UslugaUrzadzen"},
    {39, "RaportyKupca"},
    {40, "Serwis"},
    {41, "Harmonogram"},
    {42, "PlatformaSklepow"},
    {43, "Zamowienia"},
    {44, "Kaucje"},
    {45, "EFaktury"},
};

}    // namespace

AnsiString TSLVBazaDanych::TypAplikacji2ConnectString(int typAplikacji)
{
    const auto program = programy.find(typAplikacji);
    return AnsiString("SLV7_") + (program == programy.end() ? "Program" + ToText(typAplikacji, 2) : program->second);
}
