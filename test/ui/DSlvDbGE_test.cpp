#include "FSlvMBox.h"
#include "rtl/Exceptions.h"
#include "tollib/TMThread.h"
#include "ui/okna.h"
#include "vcl/Buttons.h"

using WspolneZasoby = Okna;

TEST_F(WspolneZasoby, MajaObrazkiMalychPrzyciskow)
{
    TDmSLVDBGraphEnvResources* zasoby = TDmSLVDBGraphEnvResources::GlobalResources();
    TDmSLVDBGraphEnvResources::CreateGlobalResources();
    EXPECT_EQ(zasoby, DmSLVDBGraphEnvResources);
    const TMPicList& obrazki = *zasoby->PicList_SmallButtons;
    ASSERT_EQ(18, obrazki.GetCount());
    EXPECT_EQ(20, obrazki.FindPicture("Finances")->GetWidth());
    const auto okno = New<TForm>(nullptr);
    TSLVSpeedButton przycisk(okno.get(), okno.get());
    EXPECT_TRUE(TDmSLVDBGraphEnvResources::WskazIkonkiDlaPrzycisku(&przycisk, false));
    EXPECT_FALSE(TDmSLVDBGraphEnvResources::WskazIkonkiDlaPrzycisku(&przycisk, false));
    EXPECT_TRUE(TDmSLVDBGraphEnvResources::WskazIkonkiDlaPrzycisku(&przycisk, true));
}

TEST_F(WspolneZasoby, KomunikatyWatkuObslugujeOnSam)
{
    AnsiString przyjete;
    TMThread watek;
    watek.OnProcedure = [&](TMThread*) {
        for (const char* kto : {"pierwszy ", "drugi "})    // the second one takes its place
            TDmSLVDBGraphEnvResources::BeginMsgBoxSynchronizationForCurrentThread(
                [&przyjete, kto](int& wynik, const AnsiString& tekst, const AnsiString&, int) {
                    przyjete += kto + tekst;
                    wynik = IDNO;
                });
        przyjete += " " + ToText(TxTools::MsgBox("Zamknąć?", "", MB_YESNO));
        TDmSLVDBGraphEnvResources::EndMsgBoxSynchronizationForCurrentThread();
        TxTools::MsgBox("Okno w złym wątku", "", MB_OK);
    };
    watek.SetAlive(true);
    watek.Join();
    EXPECT_EQ("drugi Zamknąć? 7", przyjete);
    EXPECT_THROW(std::rethrow_exception(watek.GetError()), Exception);
    D.Answer("YES", "Zamknąć?");
    EXPECT_EQ(IDYES, TxTools::MsgBox("Zamknąć?", "", MB_YESNO));
    TDmSLVDBGraphEnvResources::DestroyGlobalResources();
    EXPECT_FALSE(TxTools::OnMsgBox);
}

TEST_F(WspolneZasoby, OknaCzekajaNaPrzywrocenieProgramu)
{
    // A timer of the program opens a second window while the first one waits.
    AnsiString kolejnosc;
    const auto pytaj = [&](const char* tekst) {
        TxTools::MsgBox(tekst, "", MB_OK);
        kolejnosc += tekst;
    };
    TTimer drugi(nullptr), powrot(nullptr);
    drugi.OnTimer = [&](TObject*) {
        drugi.SetEnabled(false);
        pytaj("drugie ");
    };
    powrot.SetInterval(5000);
    powrot.OnTimer = [&](TObject*) { Application.SetMinimized(false); };
    for (TTimer* zegar : {&drugi, &powrot})
        zegar->SetEnabled(true);
    Application.SetMinimized(true);
    D.Answer("OK", "drugie").Answer("OK", "pierwsze");
    pytaj("pierwsze ");
    EXPECT_EQ("drugie pierwsze ", kolejnosc);

    Application.SetMinimized(true);
    EXPECT_FALSE(TDmSLVDBGraphEnvResources::WaitForAppRestoreBeforeShowingModalForm(
        nullptr, [](bool& czekac) { czekac = false; }));
    Application.SetMinimized(false);
}
