#include "auto_logout.h"

#include "DSlvDbGE.h"
#include "FSlvDBPg.h"
#include "tollib/TxTools.h"
#include "wsparcie/baza.h"
#include "wsparcie/okna/TDriver.h"

namespace {

// A program whose user may leave. Its timer asks every second whether to lock it.
class AutoLogout : public TPrzezBaze {
protected:
    AutoLogout()
    {
        TDmSLVDBGraphEnvResources::CreateGlobalResources();
        TDmSLVDBGraphEnvResources::OnEkranBlokady = [this](TSLVBazaDanych*, bool automatyczna, int, int sekundy) {
            EXPECT_FALSE(TDmSLVDBGraphEnvResources::UserLogout(&Slv, true));    // it can't be locked itself
            Blokady += AnsiString(automatyczna ? "auto" : "przerwa") + ToText(sekundy) + " ";
            return Wrocil;
        };
        FOstatni = ToInt(Wynik("select max(ZmId) from Zmiana"), 0);
    }
    ~AutoLogout() override
    {
        FZegar.SetEnabled(false);
        TDmSLVDBGraphEnvResources::EndAutoLogout();
        TDmSLVDBGraphEnvResources::OnEkranBlokady = nullptr;
        TDmSLVDBGraphEnvResources::DestroyGlobalResources();
        EXPECT_EQ(std::vector<AnsiString>{}, D.Errors);
    }

    void Zacznij(int doBlokady)
    {
        TSLVAutoLogoutParams parametry;
        parametry.ToLock = doBlokady;
        parametry.FromLockToLogout = 120;
        parametry.FromPauseToLogout = 600;
        parametry.WriteCfg(&Slv, false);
        TDmSLVDBGraphEnvResources::BeginAutoLogout(&Slv, false);
        FZegar.OnTimer = [this](TObject*) {
            if (TDmSLVDBGraphEnvResources::AutoLogoutInProgress())
                TDmSLVDBGraphEnvResources::ContinueAutoLogout(Wylogowany);
            else
                TDmSLVDBGraphEnvResources::CheckAutoLogout(&Slv, false);
        };
        FZegar.SetEnabled(true);
    }
    // Open until the steps given so far are done. After so many milliseconds a timer works once, then asks for the lock.
    void DokumentObokPracyZegara(int kiedy, const TFmSLVDBProgress::TPraca& praca);
    AnsiString Zdarzenia()
    {
        return Wynik("select Akcja from Zmiana where ZmId > " + ToText(FOstatni) + " order by ZmId");
    }

    TDriver D;
    AnsiString Blokady;
    bool Wrocil = false, Wylogowany = false;

private:
    int FOstatni;
    TTimer FZegar{nullptr};
};
NA_SERWERACH(AutoLogout);

// Asks before it closes.
class TFmDokument : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmDokument, TFmSLVDBDlgBase)
    explicit TFmDokument(bool bierzeUdzial) : TFmSLVDBDlgBase(nullptr), FBierzeUdzial(bierzeUdzial) {}

protected:
    bool CzyObslugaAutoLogout() override { return FBierzeUdzial; }
    void Design() override
    {
        TFmSLVDBDlgBase::Design();
        OpiszOkno("", "Dokument", 300, 60);
        DodajPrzyciski({{"OK", "Zapisz", vkF2, Zamknij(mrOk)}});
    }
    bool ZamknijDlaWylogowania() override { return TxTools::MsgBox("Zapisać?", "", MB_YESNO) == IDYES; }

private:
    const bool FBierzeUdzial;
};

void AutoLogout::DokumentObokPracyZegara(int kiedy, const TFmSLVDBProgress::TPraca& praca)
{
    Zacznij(60);
    TTimer zegar(nullptr);
    zegar.SetInterval(kiedy);
    zegar.OnTimer = [&](TObject*) {
        zegar.SetEnabled(false);
        TFmSLVDBProgress::Wykonaj(praca, "Towary", false);
        TDmSLVDBGraphEnvResources::CheckAutoLogout(&Slv, false);
    };
    zegar.SetEnabled(true);
    D.Then([](TForm& dokument) { dokument.SetModalResult(mrOk); }, "TFmDokument");
    New<TFmDokument>(true)->ShowModal();
}

}    // namespace

TEST(AutoLogoutParametry, CzasyToPelnePolMinuty)
{
    for (const auto& [podane, przyjete] :
         {std::pair(29, 0), {45, 30}, {90, 90}, {-45, 0}, {60029, 60000}, {60030, 60000}, {999999, 60000}})
        EXPECT_EQ(przyjete, TSLVAutoLogoutParams::ValidateOne(podane)) << podane;
}

TEST_P(AutoLogout, UstawieniaSieciTylkoZCentrali)
{
    const auto zapisane = [this] {
        return Wynik("select ParNazwa, ParWartosc from Konfig where ParGrupa = 'AutoLogout' order by ParNazwa");
    };
    TSLVAutoLogoutParams parametry;
    parametry.ToLock = 100;
    parametry.GlobalOverride = true;
    parametry.WriteCfg(&Slv, true);
    EXPECT_EQ("FromLockToLogout,0|FromPauseToLogout,0|GlobalOverride,1|ToLock,90", zapisane());
    parametry.ReadCfg(&Slv, false);
    EXPECT_FALSE(parametry.GlobalOverride);
    parametry.ReadCfg(&Slv, true);
    EXPECT_TRUE(parametry.GlobalOverride);
    EXPECT_EQ(90, parametry.ToLock);

    TDmSLVDBGraphEnvResources::OnUstawieniaAutoLogout = [](TSLVAutoLogoutParams* edytowane, bool, bool, bool) {
        edytowane->ToLock = 300;
        return true;
    };
    TDmSLVDBGraphEnvResources::ShowAutoLogoutParams(&Slv, true, true, false);
    TDmSLVDBGraphEnvResources::OnUstawieniaAutoLogout = nullptr;
    EXPECT_EQ("FromLockToLogout,0|FromPauseToLogout,0|GlobalOverride,0|ToLock,300", zapisane());
}

TEST_P(AutoLogout, ZamykaOknaTegoKtoNieWrocil)
{
    Zacznij(60);
    D.Wait(50'000).Then([this](TForm&) { D.Key(vkRight); });    // the user is still there
    D.Wait(55'000).Then([this](TForm&) { EXPECT_EQ("", Blokady); });
    EXPECT_EQ(IDCANCEL, TxTools::MsgBox("Usunąć?", "", MB_YESNOCANCEL));
    EXPECT_EQ("auto120 ", Blokady);
    EXPECT_EQ("7|9", Zdarzenia());
}

// Somebody scans without touching a key, once for long work. Then he leaves, and only a timer works.
TEST_P(AutoLogout, CzytnikToPracaUzytkownikaAZegarNie)
{
    Zacznij(60);
    Wrocil = true;
    const auto dokument = New<TFmDokument>(true);
    TTimer zegar(nullptr);
    zegar.SetInterval(10'000);
    int razy = 0;
    const auto pracuj = [&](int milisekundy) {
        zegar.SetEnabled(false);
        TFmSLVDBProgress::Wykonaj([milisekundy](TFmSLVDBProgress*) { Pause(milisekundy); }, "Towary", false);
        zegar.SetEnabled(true);
    };
    zegar.OnTimer = [&](TObject*) {
        if (++razy < 10) {
            Application.CountAsInput();
            if (razy == 5)
                pracuj(70'000);
            return;
        }
        if (razy == 10) {
            EXPECT_EQ("", Blokady);
        }
        pracuj(1000);
        if (razy == 17)
            dokument->SetModalResult(mrOk);
    };
    zegar.SetEnabled(true);
    dokument->ShowModal();
    EXPECT_FALSE(Blokady.IsEmpty());
}

TEST_P(AutoLogout, KtoOdpowiedzialPracyZegaraNaNiaCzeka)
{
    D.Answer("YES", "Pobrać?").Wait(75'000);
    DokumentObokPracyZegara(50'000, [](TFmSLVDBProgress*) {
        TxTools::MsgBox("Pobrać?", "", MB_YESNO);
        Pause(70'000);
    });
    EXPECT_EQ("", Blokady);
}

// What he types reaches his document only once the work has ended.
TEST_P(AutoLogout, KtoPiszePodczasPracyZegaraNieOdszedl)
{
    D.Wait(59'000).Then([this](TForm&) { D.Type("1"); }, "TFmSLVDBProgress").Wait(5000);
    DokumentObokPracyZegara(58'000, [](TFmSLVDBProgress*) { Pause(4000); });
    EXPECT_EQ("", Blokady);
}

// A program that looks at the keys itself, as for its own statistics.
TEST_P(AutoLogout, WidziPiszacegoTakzeGdyProgramSamSledziKlawisze)
{
    Zacznij(60);
    Application.OnMessage = [](unsigned) {};
    D.Wait(50'000).Then([this](TForm&) { D.Key(vkRight); });    // the user is still there
    D.Wait(55'000).Then([this](TForm&) { EXPECT_EQ("", Blokady); });
    EXPECT_EQ(IDCANCEL, TxTools::MsgBox("Usunąć?", "", MB_YESNOCANCEL));
    EXPECT_EQ("auto120 ", Blokady);
    EXPECT_EQ(0u, D.GetStepsLeft());    // not before
}

// Whoever sits there after the lock screen may answer what a window asks before it closes, and nothing else.
TEST_P(AutoLogout, ObcyNieDosiegaOkien)
{
    TTimer pytanie(nullptr);
    int odpowiedz = 0;
    pytanie.OnTimer = [&](TObject*) {
        pytanie.SetEnabled(false);
        odpowiedz = TxTools::MsgBox("Usunąć?", "", MB_YESNO);
    };
    Zacznij(0);
    const auto dokument = New<TFmDokument>(true);
    const auto obcy = [this] {
        D.Key(vkF2);
        D.Close();
    };
    D.Then([&](TForm&) {
        EXPECT_TRUE(TDmSLVDBGraphEnvResources::UserLogout(&Slv, false));
        obcy();
    });
    const auto haslo = [&](TForm&) { D.Type("nowa konwalia"); };    // the question opened under his hands
    D.Then(haslo, "TFmSLVMessageBox").Then([&](TForm&) { pytanie.SetEnabled(true); });
    D.Wait(1500).Then([&](TForm&) { D.Type("konwalia"); });
    D.Wait(3000).Answer("NO", "Zapisać?");    // it waits for whoever sits there
    D.Then([&](TForm&) {
        EXPECT_EQ(IDNO, odpowiedz);
        EXPECT_FALSE(TDmSLVDBGraphEnvResources::AutoLogoutInProgress());
        obcy();
        Wrocil = true;
    });
    D.Wait(2000).Then([&](TForm&) {
        EXPECT_EQ("przerwa600 auto120 ", Blokady);
        D.Key(vkF2);
    });
    EXPECT_EQ(mrOk, dokument->ShowModal());
}

TEST_P(AutoLogout, ZamykaDokumentKtoryTylkoNaToPozwala)
{
    Zacznij(0);
    D.Then([&](TForm&) { EXPECT_TRUE(TDmSLVDBGraphEnvResources::UserLogout(&Slv, false)); });
    D.Wait(3000).Answer("YES", "Zapisać?");
    EXPECT_EQ(mrCancel, New<TFmDokument>(true)->ShowModal());
}

// It can't be closed, and nobody else gets it.
TEST_P(AutoLogout, OknoKtoreNieBierzeUdzialuCzekaNaWlasciciela)
{
    Zacznij(0);
    const auto osobne = New<TFmDokument>(false);
    D.Then([&](TForm&) { EXPECT_EQ(mrOk, osobne->ShowModal()); });
    D.Then([&](TForm&) { EXPECT_EQ(IDCANCEL, TxTools::MsgBox("Usunąć?", "", MB_YESNOCANCEL)); }, "TFmDokument");
    D.Then([&](TForm&) {
        EXPECT_TRUE(TDmSLVDBGraphEnvResources::UserLogout(&Slv, false));
        Wrocil = true;
    });
    D.Wait(1500).Then([&](TForm&) { D.Key(vkF2); }, "TFmDokument");
    D.Wait(3000).Then(
        [&](TForm&) {
            EXPECT_EQ("przerwa600 auto120 ", Blokady);
            D.Key(vkF2);
        },
        "TFmDokument");
    D.Then([&](TForm&) { D.Key('T'); });
    EXPECT_EQ(IDYES, TxTools::MsgBox("Wydrukować?", "", MB_YESNOCANCEL));
}

TEST_P(AutoLogout, NiePrzeszkadzaPracy)
{
    Zacznij(30);
    {
        int polecenia = 0;
        std::atomic<bool> praca = false;    // until its end the connection is its own
        const auto trasa = Slv.FLinkGlowny->OnQuery;
        const TSubstitute licz(Slv.FLinkGlowny->OnQuery, [&](auto&&... operacja) {
            polecenia += praca;
            trasa(operacja...);
        });
        const auto dluga = [&praca](TFmSLVDBProgress*) {
            praca = true;
            Pause(200'000);
            praca = false;
        };
        EXPECT_TRUE(TFmSLVDBProgress::Wykonaj(dluga, "Upgrade", false));
        EXPECT_EQ(0, polecenia);
    }
    EXPECT_EQ("", Blokady);
    Wrocil = true;
    EXPECT_FALSE(TDmSLVDBGraphEnvResources::UserLogout(&Slv, false));
    EXPECT_EQ("przerwa600 ", Blokady);
    EXPECT_EQ("8", Zdarzenia());
}

// He has said that he leaves.
TEST_P(AutoLogout, PrzerwaBlokujeTakzeBezPolaczenia)
{
    Zacznij(0);
    Wrocil = true;
    Slv.FLinkGlowny->Close();
    EXPECT_FALSE(TDmSLVDBGraphEnvResources::UserLogout(&Slv, false));
    EXPECT_EQ("przerwa600 ", Blokady);
}

// Whoever left may have been asked something.
TEST_P(AutoLogout, BlokujePraceKtoraCzekaNaOdpowiedz)
{
    Zacznij(30);
    Wrocil = true;
    D.Then([](TForm&) {}, "TFmSLVMessageBox").Wait(32'000).Answer("YES", "Zapisać?");
    const auto pyta = [](TFmSLVDBProgress*) { EXPECT_EQ(IDYES, TxTools::MsgBox("Zapisać?", "", MB_YESNO)); };
    EXPECT_TRUE(TFmSLVDBProgress::Wykonaj(pyta, "Upgrade", false));
    EXPECT_EQ("auto120 ", Blokady);
}

TEST_P(AutoLogout, PrzestawionyZegarNieBlokuje)
{
    Zacznij(60);
    const auto zegar = Seams::Now;
    const TSubstitute cofniety(Seams::Now, [&] { return zegar() - Minutes(60); });
    EXPECT_FALSE(TDmSLVDBGraphEnvResources::CheckAutoLogout(&Slv, false));
    EXPECT_EQ("", Blokady);
}

// Otherwise nobody would ever be locked out any more.
TEST_P(AutoLogout, NieudanaBlokadaWylogowuje)
{
    Zacznij(60);
    TDmSLVDBGraphEnvResources::OnEkranBlokady = [](TSLVBazaDanych*, bool, int, int) -> bool {
        throw Exception("Nie ma nazwy użytkownika");
    };
    const auto zamknij = [this](TForm&) { D.Key(vkReturn); };
    D.Then(zamknij, "TFmSLVErrorDetails").Then(zamknij, "TFmSLVErrorDetails");
    const Exception dawny("Cena jest ujemna");
    EMException::ShowExceptionNow(&dawny);
    EXPECT_TRUE(TDmSLVDBGraphEnvResources::UserLogout(&Slv, false));
    EXPECT_TRUE(TDmSLVDBGraphEnvResources::AutoLogoutInProgress());
    EXPECT_EQ("8|9", Zdarzenia());

    // Whoever comes doesn't see the errors of the one who left.
    int numer = 0, flagi = 0;
    AnsiString tytul, komunikat, szczegoly;
    const auto ostatni = [&] {
        DmSLVDBGraphEnvResources->ExDlg->ShowSingleError(numer, tytul, komunikat, szczegoly, flagi);
        return flagi & TMExceptionDialog::HasEarlier;
    };
    EXPECT_EQ(0, ostatni());
    TDmSLVDBGraphEnvResources::EndAutoLogout();
    komunikat = "";
    ostatni();
    EXPECT_EQ("", komunikat);
}

TEST_P(AutoLogout, BlokujeTakzeGdyNieMaBazy)
{
    Zacznij(60);
    Slv.Odlacz();
    Pause(61'500);
    EXPECT_TRUE(TDmSLVDBGraphEnvResources::CheckAutoLogout(&Slv, false));
    EXPECT_TRUE(TDmSLVDBGraphEnvResources::AutoLogoutInProgress());
    EXPECT_FALSE(TDmSLVDBGraphEnvResources::CheckAutoLogout(&Slv, false));
    EXPECT_FALSE(TDmSLVDBGraphEnvResources::ContinueAutoLogout(Wylogowany));
    EXPECT_TRUE(Wylogowany);
    EXPECT_FALSE(TDmSLVDBGraphEnvResources::AutoLogoutInProgress());
    D.Answer("YES", "Wydrukować raport?");    // before the program logs out
    EXPECT_EQ(IDYES, TxTools::MsgBox("Wydrukować raport?", "", MB_YESNO));
}
