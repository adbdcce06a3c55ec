#include "FSlvDBPg.h"

#include "klucz_ustawien.h"
#include "rtl/Exceptions.h"
#include "ui/okna.h"
#include "vcl/Buttons.h"
#include "vcl/Dialogs.h"
#include "vcl/Edits.h"

namespace {

class Postep : public Okna {
protected:
    // Was the work finished, and did the user see a window? One that was seen keeps its place.
    static AnsiString Wykonaj(const TFmSLVDBProgress::TPraca& praca, bool moznaPrzerwac = false)
    {
        UsunKlucz(KluczOkien("Okna\\ProgressDB"));
        const bool udana = TFmSLVDBProgress::Wykonaj(praca, "Upgrade", moznaPrzerwac);
        const bool widziane = OdczytajZKlucza(KluczOkien("Okna\\ProgressDB"), [](TSLVKonfigReg&) {});
        return AnsiString(udana ? "udana" : "nieudana") + (widziane ? ", okno" : "");
    }
    static TFmSLVDBProgress::TPraca Czekaj(int milisekundy)
    {
        return [milisekundy](TFmSLVDBProgress*) { Pause(milisekundy); };
    }

    // Works once, a second from now.
    struct TPracujacyZegar : TTimer {
        explicit TPracujacyZegar(int milisekundy, const char* wynik = "udana") : TTimer(nullptr)
        {
            OnTimer = [this, milisekundy, wynik](TObject*) {
                SetEnabled(false);
                EXPECT_EQ(wynik, Wykonaj(Czekaj(milisekundy)));
            };
            SetEnabled(true);
        }
    };
};

}    // namespace

TEST_F(Postep, KrotkaPracaNiePokazujeOkna)
{
    EXPECT_EQ("udana", Wykonaj(nullptr));
    EXPECT_EQ("udana", Wykonaj(Czekaj(100)));
    EXPECT_EQ("udana", Wykonaj(Czekaj(2000)));
    const uint32_t przed = Ticks();
    D.Then([&](TForm& okno) {
         EXPECT_EQ(1, okno.GetWidth());
         EXPECT_TRUE(Screen::GetBusy());
         D.Key('P' | scCtrl);    // what can't be seen can't be interrupted
     })
        .Wait(4000)
        .Then([&](TForm& okno) {
            EXPECT_EQ(457, okno.GetWidth());
            EXPECT_EQ("Upgrade", Kontrolka<TLabel>(okno, "Lbl2").GetText());
            D.Close();    // not before the work has ended
        });
    EXPECT_EQ("udana, okno", Wykonaj(Czekaj(10'000), true));
    EXPECT_NEAR(10'000, Ticks() - przed, 300);
    D.Then([&](TForm& okno) { EXPECT_EQ(457, okno.GetWidth()); });
    EXPECT_EQ("udana, okno", Wykonaj(Czekaj(500)));    // the window stays for the next work
}

TEST_F(Postep, OknaPracyOtwierajaSieWGlownymWatku)
{
    AnsiString odpowiedzi;
    D.Answer("YES", "Kontynuować?");
    D.Then(
        [&](TForm&) {
            EXPECT_FALSE(Screen::GetBusy());    // the user is to answer
            D.Key(vkReturn);
        },
        "TFmSLVMessageBox");
    EXPECT_EQ("udana", Wykonaj([&](TFmSLVDBProgress* postep) {
                  odpowiedzi += ToText(TxTools::MsgBox("Kontynuować?", "Upgrade", MB_YESNO));
                  postep->WykonajWWatkuGlownym(
                      [&] { odpowiedzi += ToText(TxTools::MsgBox("Gotowe", "Upgrade", MB_OK)); });
              }));
    EXPECT_EQ("61", odpowiedzi);
}

TEST_F(Postep, OknoCzekaNaOdpowiedzNaKomunikatProgramu)
{
    TTimer zegar(nullptr);
    zegar.OnTimer = [&](TObject*) {
        zegar.SetEnabled(false);
        const TForm& postep = *Application.GetActiveForm();
        TxTools::MsgBox("Nowe zamówienie", "Sklep", MB_OK);
        EXPECT_EQ(1, postep.GetWidth());
    };
    zegar.SetEnabled(true);
    D.Wait(6000).Then([&](TForm&) { D.Key(vkReturn); }, "TFmSLVMessageBox").Wait(600).Then([](TForm& okno) {
        EXPECT_EQ(457, okno.GetWidth());
    });
    EXPECT_EQ("udana, okno", Wykonaj(Czekaj(10'000)));
}

// He can't know that a timer works, until its window can be seen.
TEST_F(Postep, PisaniePodczasPracyZegaraTrafiaDoOkna)
{
    for (const auto& [praca, tekst] : {std::pair(2000, "172"), std::pair(6000, "17")}) {
        const auto okno = New<TForm>(nullptr);
        okno->SetClientSize(300, 60);
        TSLVEdit pole(nullptr, okno.get());
        TTimer zegar(nullptr);
        zegar.OnTimer = [&, praca = praca](TObject*) {
            zegar.SetEnabled(false);
            if (praca < 4000)
                Application.CountAsInput();    // nor when his scan has begun it
            EXPECT_EQ(praca > 4000 ? "udana, okno" : "udana", Wykonaj(Czekaj(praca)));
        };
        zegar.SetEnabled(true);
        D.Then([&](TForm&) { D.Type("1"); }).Wait(1500);
        D.Then([&](TForm&) { D.Type("7"); }, "TFmSLVDBProgress").Wait(praca - 1500);
        D.Then([&](TForm&) { D.Type("2"); }, "TFmSLVDBProgress").Wait(2000);
        D.Then([&, tekst = tekst](TForm&) {
            EXPECT_EQ(tekst, pole.GetText());
            okno->SetModalResult(mrOk);
        });
        okno->ShowModal();
    }
}

TEST_F(Postep, OknoNiePrzecinaPisanejLiczby)
{
    const auto okno = New<TForm>(nullptr);
    okno->SetClientSize(300, 60);
    TSLVEdit pole(nullptr, okno.get());
    const TPracujacyZegar zegar(8000, "udana, okno");
    D.Wait(4800);
    for (const char* cyfra : {"1", "2", "3", "4"})
        D.Then([this, cyfra](TForm&) { D.Type(cyfra); }, "TFmSLVDBProgress").Wait(200);
    D.Wait(6000).Then([&](TForm&) {
        EXPECT_EQ("1234", pole.GetText());
        okno->SetModalResult(mrOk);
    });
    okno->ShowModal();
}

TEST_F(Postep, KliknieciaPodczasPracyZegaraCzekajaZKlawiszami)
{
    const auto okno = New<TForm>(nullptr);
    okno->SetClientSize(300, 60);
    TSLVEdit pole(nullptr, okno.get()), drugie(nullptr, okno.get());
    drugie.SetBounds(0, 30, 100, 23);
    const TPracujacyZegar zegar(2000);
    D.Then([&](TForm&) {
         EXPECT_FALSE(TOpenDialog(nullptr).Execute());    // leaves the window as it was
         D.Type("1");
     })
        .Choose("")
        .Wait(1500);
    D.Then(
         [&](TForm&) {
             D.Click(drugie);
             D.Type("7");
             EXPECT_EQ("1", pole.GetText() + drugie.GetText());
         },
         "TFmSLVDBProgress")
        .Wait(2000);
    D.Then([&](TForm&) {
        EXPECT_EQ("1|7", pole.GetText() + "|" + drugie.GetText());
        okno->SetModalResult(mrOk);
    });
    okno->ShowModal();
}

// Once the work has ended, the program asks for the code that was read meanwhile. A click comes right behind that.
TEST_F(Postep, KlikniecieCzekaZaIlosciaWpisanaPoKodzie)
{
    const auto okno = New<TForm>(nullptr);
    okno->SetClientSize(300, 60);
    TSLVEdit pole(nullptr, okno.get()), drugie(nullptr, okno.get());
    drugie.SetBounds(0, 30, 100, 23);
    const TPracujacyZegar zegar(2000);
    D.Then([&](TForm&) { D.Type("1"); }).Wait(1500);
    D.Then([](TForm&) { Application.CodeAwaited = Ticks(); }, "TFmSLVDBProgress").Wait(1700);
    D.Then([&](TForm&) {
         D.Type("2");
         EXPECT_EQ("1", pole.GetText());
         Application.CodeAwaited = 0;
         D.Click(drugie);
         D.Type("7");
     }).Then([&](TForm&) {
        EXPECT_EQ("12|7", pole.GetText() + "|" + drugie.GetText());
        Application.CodeAwaited = Ticks() - 1;
        D.Type("8");
        EXPECT_EQ("7", drugie.GetText());
    });
    D.Wait(600).Then([&](TForm&) {
        EXPECT_EQ("78", drugie.GetText()) << "the program asks no more";
        okno->SetModalResult(mrOk);
    });
    okno->ShowModal();
}

TEST_F(Postep, PrzyciskWcisnietyGdyZaczynaSiePracaZegaraDziala)
{
    const auto okno = New<TForm>(nullptr);
    okno->SetClientSize(300, 60);
    TSLVCheckBox zapisz(nullptr, okno.get());
    int razy = 0;
    zapisz.OnClick = [&](TObject*) { razy++; };
    const TPracujacyZegar zegar(2000);
    D.Then([&](TForm&) { D.Press(zapisz); }).Wait(1500);
    D.Then([&](TForm&) { D.Release(zapisz); }, "TFmSLVDBProgress").Wait(2000);
    D.Then([&](TForm&) {
        EXPECT_EQ(1, razy);
        okno->SetModalResult(mrOk);
    });
    okno->ShowModal();
}

TEST_F(Postep, DrugieKliknieciePrzyciskuNieZamykaOknaPokazanegoPonownie)
{
    const auto okno = New<TForm>(nullptr);
    okno->SetClientSize(300, 60);
    TSLVCheckBox zapisz(nullptr, okno.get());
    int razy = 0;
    zapisz.OnClick = [&](TObject*) {
        razy++;
        okno->SetModalResult(mrOk);
    };
    const TPracujacyZegar zegar(2000);
    D.Wait(1500).Then(
        [&](TForm&) {
            D.Click(zapisz);
            D.Click(zapisz);
        },
        "TFmSLVDBProgress");
    D.Wait(2000).Then([&](TForm&) { okno->SetModalResult(mrCancel); });
    EXPECT_EQ(mrOk, okno->ShowModal());
    EXPECT_EQ(mrCancel, okno->ShowModal());
    EXPECT_EQ(1, razy);
}

TEST_F(Postep, UzytkownikPrzerywaPrace)
{
    bool kazano = false, wykonane = false;
    D.Wait(4500).Then([&](TForm& f) {
        auto& okno = dynamic_cast<TFmSLVDBProgress&>(f);
        D.Key('P' | scCtrl);
        EXPECT_FALSE(okno.StatBar->ButtonByName("Przerwij").GetEnabled());
    });
    EXPECT_EQ("nieudana, okno", Wykonaj(
                                    [&](TFmSLVDBProgress* postep) {
                                        while (!postep->CzyZakonczyc())
                                            Pause(100);
                                        kazano = true;
                                        postep->WykonajWWatkuGlownym([&] { wykonane = true; });
                                    },
                                    true));
    EXPECT_TRUE(kazano);
    EXPECT_FALSE(wykonane);
}

// What can't be interrupted can be left while it has not begun.
TEST_F(Postep, CzekaniaNaInnyProgramMoznaZaniechac)
{
    const auto przerwij = [](TForm & f) -> auto&
    {
        return dynamic_cast<TFmSLVDBProgress&>(f).StatBar->ButtonByName("Przerwij");
    };
    bool zaniechane = false;
    D.Wait(4500)
        .Then([&](TForm& okno) {
            EXPECT_EQ("Inny program...", Kontrolka<TLabel>(okno, "Lbl2").GetText());
            EXPECT_TRUE(przerwij(okno).GetVisible());
        })
        .Wait(1000)
        .Then([&](TForm& okno) {
            EXPECT_EQ("Upgrade", Kontrolka<TLabel>(okno, "Lbl2").GetText());
            EXPECT_FALSE(przerwij(okno).GetVisible());
            D.Key('P' | scCtrl);
        })
        .Wait(1000)
        .Then([&](TForm&) { D.Key('P' | scCtrl); });
    EXPECT_EQ("nieudana, okno", Wykonaj([&](TFmSLVDBProgress*) {
                  EXPECT_TRUE(TFmSLVDBProgress::Czekanie("Inny program..."));
                  Pause(5000);
                  EXPECT_TRUE(TFmSLVDBProgress::Czekanie(""));
                  Pause(1000);
                  while (TFmSLVDBProgress::Czekanie("Inny program..."))
                      Pause(100);
                  zaniechane = true;
                  Abort();
              }));
    EXPECT_TRUE(zaniechane);
    EXPECT_TRUE(TFmSLVDBProgress::Czekanie("Inny program..."));    // nobody to ask on this thread
}

TEST_F(Postep, BladJestPokazanyRazAPracaNieudana)
{
    const auto zglos = [] { throw Exception("Tabela jest zajęta"); };
    const TFmSLVDBProgress::TPraca prace[] = {
        [&](TFmSLVDBProgress*) { zglos(); },
        [&](TFmSLVDBProgress* postep) { postep->WykonajWWatkuGlownym(zglos); },
    };
    for (const auto& praca : prace) {
        D.Then(
            [&](TForm& okno) {
                EXPECT_EQ("Tabela jest zajęta", Kontrolka<TSLVMemo>(okno, "MemMessage").GetText());
                D.Key(vkReturn);
            },
            "TFmSLVErrorDetails");
        EXPECT_EQ("nieudana", Wykonaj(praca));
    }
    EXPECT_EQ("nieudana", Wykonaj([](TFmSLVDBProgress*) { Abort(); }));    // nobody needs to be told
}

// The window of work that ended in the meantime must not wait for ever.
TEST_F(Postep, PracaKonczySieGdyProgramJestZminimalizowany)
{
    TTimer powrot(nullptr);
    powrot.SetInterval(20'000);
    powrot.OnTimer = [&](TObject*) { Application.SetMinimized(false); };
    powrot.SetEnabled(true);
    Application.SetMinimized(true);
    EXPECT_EQ("udana", Wykonaj(Czekaj(3000)));
}
