// A program with windows, as far as their tests need one: settings of its own, the shared resources, a user.
#pragma once
#include "DSlvDbGE.h"
#include "USLVRc.h"
#include "tollib/TxTools.h"
#include "vcl/Lists.h"
#include "wsparcie/okna/TDriver.h"
#include "wsparcie/ustawienia.h"

class Okna : public testing::Test {
protected:
    Okna()
    {
        TSLVBazaDanych::FKonfiguracjaWlasnosciInterfejsu.UstawDomyslne();
        TDmSLVDBGraphEnvResources::CreateGlobalResources();
        Pause(60'000);    // nothing of the tests before is recent any more
    }
    ~Okna() override
    {
        TDmSLVDBGraphEnvResources::DestroyGlobalResources();
        EXPECT_EQ(Oczekiwane, D.Errors);
        EXPECT_EQ(0u, D.GetStepsLeft());
    }

    static void Powieksz(int czcionka)
    {
        TSLVBazaDanych::KonfiguracjaElementuInterfejsu(elementCzcionkaPodstawowa)->UstawWielkoscCzcionki(czcionka);
    }

    const TWlasneUstawienia Ustawienia;
    TDriver D;
    std::vector<AnsiString> Oczekiwane;    // errors that the user must have seen
};

template <class T>
T& Kontrolka(TForm& okno, const char* nazwa)
{
    return dynamic_cast<T&>(*okno.FindComponent(nazwa));
}

// By keyboard: opens the list, chooses an entry, from 0, and goes on to the next field.
inline void WybierzZListy(TDriver& d, TForm& okno, const char* lista, int pozycja)
{
    auto& pole = Kontrolka<TSLVComboBox>(okno, lista);
    pole.SetFocus();
    pole.SetDroppedDown(true);
    d.Key(vkHome);
    for (int i = 0; i < pozycja; i++)
        d.Key(vkDown);
    d.Keys({vkReturn, vkTab});
}
