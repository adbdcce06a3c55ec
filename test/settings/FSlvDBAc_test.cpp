#include "FSlvDBAc.h"

#include "ui/okna.h"

using BrakUprawnien = Okna;

TEST_F(BrakUprawnien, MowiCzegoNieWolno)
{
    for (const auto& [autostart, tytul] : {std::pair(false, "Brak uprawnień w systemie do zapisu konfiguracji"),
                                           {true, "Brak uprawnień do zmiany autostartu programów"}}) {
        D.Then([&](TForm& okno) {
            EXPECT_EQ(tytul, okno.GetText());
            D.Key(vkEscape);
        });
        TFmSLVDBNoUserPrivileges::Pokaz(autostart);
    }
}
