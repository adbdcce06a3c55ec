#include "USLVDB.h"
#include "USLVDBEr.h"
#include "rtl/Dates.h"
#include "rtl/Files.h"
#include "rtl/Seams.h"
#include "uruchomienie.h"

namespace {

AnsiString ZnajdzProgramUpgrade(int numer)
{
    for (const bool zPodkatalogiem : {true, false})
        for (const AnsiString& katalog :
             {TSLVBazaDanych::OkreslSciezkeDoSterownikow(), TSLVBazaDanych::WczytajSciezkeDoBinariow()}) {
            const AnsiString sciezka = katalog + TSLVBazaDanych::NazwaProgramuUpgrade(numer, zPodkatalogiem);
            // A machine without a programs folder gives relative places: they are not ours.
            if ((katalog[0] == '\\' || katalog[0] == '/') && Files::Exists(sciezka))
                return sciezka;
        }
    throw ESLVDBError(bladBrakProgramuUpgrade, TSLVBazaDanych::NazwaProgramuUpgrade(numer, false), nullptr);
}

}    // namespace

AnsiString TSLVBazaDanych::NazwaProgramuUpgrade(int numer, bool zPodkatalogiem)
{
    const AnsiString nazwa = "Up72_" + ToText(numer);
    return (zPodkatalogiem ? "Up72\\" + nazwa + "\\" : AnsiString()) + nazwa + ".exe";
}

// Whether the program did its work, its record in the database tells.
void TSLVBazaDanych::UruchomUpgradeLubDowngrade(int numer, bool downgrade, const AnsiString& polaczenie,
                                                const AnsiString& dodatkowyParametr)
{
    std::vector<AnsiString> slowa{ZnajdzProgramUpgrade(numer), downgrade ? "-d" : "-u", polaczenie};
    if (const AnsiString dodatek = Trim(dodatkowyParametr); !dodatek.IsEmpty())
        slowa.insert(slowa.end(), {"-a", dodatek});

    const TBusyCursor kursor;
    try {
        UruchomIZaczekaj(slowa);
        Pause(500);
    } catch (const Exception& blad) {
        throw ESLVDBError(bladUruchomieniaAplikacji, "", &blad);
    }
}
