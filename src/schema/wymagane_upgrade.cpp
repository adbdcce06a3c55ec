#include <algorithm>

#include "USLVDBEr.h"
#include "rtl/Dates.h"
#include "starsze_upgrade.h"

TPowiadomieniaUpgrade::TPokaz TPowiadomieniaUpgrade::BrakUpgrade, TPowiadomieniaUpgrade::NieznanyUpgrade;

namespace {

constexpr int wymaganeUpgrade[] = {95, 115, 121, 124, 1240, 126, 128, 129, 130};

// Whether nobody can be asked.
bool CzyBezPytan(const TSLVBazaDanych& baza) { return baza.Aplikacja.bezLudzi || !TPowiadomieniaUpgrade::BrakUpgrade; }

AnsiString Opis(int numer, const AnsiString& nazwa) { return "[" + ToText(numer) + "] " + nazwa; }

// The newest record that this program neither knows nor may ignore; -1 when there is none.
int NieznanyUpgrade(const TSLVBazaDanych& baza)
{
    AnsiString nazwa;
    int i = baza.IleWykrytychUpgrade() - 1;
    while (i >= 0 && (baza.CzyWykrytyUpgradeJestSpoko(i) ||
                      TSLVBazaDanych::ZnajdzZnanyUpgradeWgSubwersji(baza.SubwersjaWykrytegoUpgrade(i), nazwa)))
        --i;
    return i;
}

void SprawdzNieznaneUpgrade(TSLVBazaDanych& baza, TFmSLVDBProgress* postep)
{
    for (int i = NieznanyUpgrade(baza); i >= 0; i = NieznanyUpgrade(baza)) {
        const int numer = baza.SubwersjaWykrytegoUpgrade(i);
        const AnsiString nazwa = baza.NazwaWykrytegoUpgrade(i);
        if (CzyBezPytan(baza))
            throw ESLVDBError(bladNieznanyUpgrade, Opis(numer, nazwa), nullptr);
        if (!TPowiadomieniaUpgrade::NieznanyUpgrade(numer, nazwa, baza.FNazwaPolaczenia, false, postep)) {
            Pause(500);
            Abort();
        }
        baza.WczytajPrzeprowadzoneUpgradeyWpisow();
    }
}

// Starts the upgrade's own program once, then leaves it to the user until the record is there.
void ZapewnijUpgrade(TSLVBazaDanych& baza, int numer, bool tylkoInformacja, const AnsiString& dodatkowyParametr,
                     TFmSLVDBProgress* postep)
{
    AnsiString nazwa;
    if (!TSLVBazaDanych::ZnajdzZnanyUpgradeWgSubwersji(numer, nazwa))
        return;
    for (bool uruchom = !tylkoInformacja; !baza.CzyUpgradeWykryty(numer); uruchom = false) {
        if (CzyBezPytan(baza))
            throw ESLVDBError(bladBrakUpgradeWpisow, Opis(numer, nazwa), nullptr);
        if (uruchom) {
            if (!TSLVBazaDanych::PokazKomunikatPrzedUpgradeJesliTrzeba(&baza, numer, false))
                Abort();
            TSLVBazaDanych::UruchomUpgradeLubDowngrade(numer, false, baza.FNazwaPolaczenia, dodatkowyParametr);
        } else if (!TPowiadomieniaUpgrade::BrakUpgrade(numer, nazwa, baza.FNazwaPolaczenia, tylkoInformacja, postep)) {
            Abort();
        }
        baza.WczytajPrzeprowadzoneUpgradeyWpisow();
    }
}

}    // namespace

void slvdb::SprawdzStarszeUpgrade(TSLVBazaDanych& baza, const AnsiString& dodatkowyParametr, TFmSLVDBProgress* postep)
{
    SprawdzNieznaneUpgrade(baza, postep);
    if (baza.FWersjaBazy == "7.3")
        for (const int numer : wymaganeUpgrade)
            ZapewnijUpgrade(baza, numer, false, dodatkowyParametr, postep);
}

void TSLVBazaDanych::SprawdzCzyUpgradeWykryty(int numer, bool tylkoInformacja, const AnsiString& dodatkowyParametr,
                                              TFmSLVDBProgress* postep)
{
    if (!(FWersjaBazy == "7.2") && !(FWersjaBazy == "7.3"))
        return;
    WczytajPrzeprowadzoneUpgradeyWpisow();
    ZapewnijUpgrade(*this, numer, tylkoInformacja, dodatkowyParametr, postep);
}
