#include "FSLVALgO.h"

#include "FSlvDBPg.h"
#include "USLVDBEr.h"
#include "session/okna/zaplecze.h"
#include "tollib/TxTools.h"
#include "vcl/Dialogs.h"
#include "vcl/Edits.h"

namespace {

// Locked after a minute without activity, logged out after another minute and a half.
class Blokada : public Zaplecze {
protected:
    Blokada()
    {
        Slv.Polacz("Sklep", 1, "admin", "admin", false);
        TSLVAutoLogoutParams parametry;
        parametry.ToLock = 60;
        parametry.FromLockToLogout = 90;
        parametry.WriteCfg(&Slv, false);
        TDmSLVDBGraphEnvResources::BeginAutoLogout(&Slv, false);
        FZegar.OnTimer = [this](TObject*) {
            if (TDmSLVDBGraphEnvResources::AutoLogoutInProgress())
                TDmSLVDBGraphEnvResources::ContinueAutoLogout(Wylogowany);
            else
                TDmSLVDBGraphEnvResources::CheckAutoLogout(&Slv, false);
        };
        FZegar.SetEnabled(true);
        PytanieZegara.OnTimer = [this](TObject*) {
            PytanieZegara.SetEnabled(false);
            Odpowiedz = TxTools::MsgBox("Usunąć?", "", MB_YESNO);
        };
    }
    ~Blokada() override
    {
        FZegar.SetEnabled(false);
        TDmSLVDBGraphEnvResources::EndAutoLogout();
    }

    void NaBlokadzie(const std::function<void(TForm&)>& krok) { D.Then(krok, "TFmSLVAutoLogoutPWD"); }
    void Wroc()
    {
        D.Type("admin");
        D.Key(vkF2);
    }
    // In the window behind it, a password of which the first letters stand there.
    void Dokoncz(const char* haslo)
    {
        D.Then([=, this](TForm&) { D.Type(haslo); }, "TFmSLVDBLogin").Then([this](TForm&) { D.Key(vkF2); });
    }
    static TSubstitute<decltype(Seams::DatabaseDriver)> SerwerOdpowiadaPo(int ms)
    {
        return {Seams::DatabaseDriver, [=, polacz = Seams::DatabaseDriver,
                                        watek = std::this_thread::get_id()](const AnsiString& tekst, int czas) {
                    if (std::this_thread::get_id() != watek)
                        Pause(ms);
                    return polacz(tekst, czas);
                }};
    }
    void ZalogujGdySerwerMilczy()
    {
        const TSubstitute milczy(Seams::DatabaseDriver, [](auto&&...) -> std::unique_ptr<TMDriverConnection> {
            throw EMException(nullptr, "[08001] Connection refused");
        });
        TSLVBazaDanych nowa(typZaplecze, "7.9.131.139", 0);
        EXPECT_EQ(bladBrakPolaczenia, KodBledu([&] { nowa.Polacz("Sklep", 1, "admin", "", false); }));
    }
    // What the timer opened stays open until the next lock, which ends in a logout. The first screen has not quite gone
    // by then.
    void ZablokujNadOknemZegara()
    {
        D.Then([this](TForm&) { D.Type("adm"); });
        NaBlokadzie([this](TForm&) { PytanieZegara.SetEnabled(true); });
        D.Wait(2000);
        NaBlokadzie([this](TForm&) { Wroc(); });
        D.Then([](TForm&) {}, "TFmPozycja").Wait(70'000);
        NaBlokadzie([](TForm&) {});
        D.Wait(1000);
        NaBlokadzie([this](TForm&) {
            EXPECT_EQ(TApplication::lkPassword, Application.GetLock());
            D.Key(vkF10);
        });
    }
    // What the lock screen says, in place of the password and below it.
    static AnsiString Stan(TForm& okno)
    {
        AnsiString stan;
        for (const char* nazwa : {"LblHaslo", "LblErr", "LblAutoClose"})
            if (const auto& tekst = Kontrolka<TLabel>(okno, nazwa); tekst.GetVisible())
                stan += tekst.GetText() + "|";
        return stan;
    }

    bool Wylogowany = false;
    TTimer PytanieZegara{nullptr};    // the program's own
    int Odpowiedz = 0;

private:
    TTimer FZegar{nullptr};
};
NA_SERWERACH(Blokada);

class TFmPozycja : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmPozycja, TFmSLVDBDlgBase)
    using TFmSLVDBDlgBase::TFmSLVDBDlgBase;

protected:
    void Design() override
    {
        TFmSLVDBDlgBase::Design();
        OpiszOkno("", "Pozycja", 300, 60);
    }
};

}    // namespace

TEST_P(Blokada, PodNiaOknaCzekajaZTymCoWpisano)
{
    D.Then([&](TForm&) { D.Type("adm"); });
    NaBlokadzie([&](TForm&) {
        D.Close();    // does nothing
        D.Type("zle");
        D.Key(vkF2);
    });
    D.Wait(200);
    NaBlokadzie([&](TForm& okno) {
        EXPECT_EQ("Nieprawidłowe hasło.|", Stan(okno));
        D.Key(vkF2);    // takes no attempt
        D.Key(vkF2);
        D.Type("ad");
    });
    D.Wait(2500);
    NaBlokadzie([&](TForm& okno) {
        EXPECT_EQ("Hasło:|Automatyczne zamknięcie okna za: 1 min 30 s|", Stan(okno));    // longer by the error
        PrzemianujAdmina("SZEF");
        D.Type("min");
        D.Key(vkF2);
    });
    Dokoncz("in");
    Slv.WeryfikacjaHasla(1);
    EXPECT_FALSE(Wylogowany);
    PrzemianujAdmina("ADMIN");
}

TEST_P(Blokada, HasloPodczasPracyZegara)
{
    PytanieZegara.OnTimer = [this](TObject*) {
        PytanieZegara.SetEnabled(false);
        D.TypeAhead("m");
        TFmSLVDBProgress::Wykonaj([](TFmSLVDBProgress*) { Pause(2000); }, "Towary", false);
    };
    D.Then([&](TForm&) { D.Type("adm"); });
    NaBlokadzie([&](TForm&) {
        D.Type("ad");
        PytanieZegara.SetEnabled(true);
    });
    D.Then(
        [&](TForm&) {
            D.Type("in");
            D.Key(vkF2);
        },
        "TFmSLVDBProgress");
    Dokoncz("in");
    Slv.WeryfikacjaHasla(1);
}

TEST_P(Blokada, PoPomylceMoznaOdRazuPisacDalej)
{
    D.Then([&](TForm&) { D.Type("adm"); });
    NaBlokadzie([&](TForm&) {
        D.Type("admn");
        D.Key(vkF2);
        D.Type("a");
    });
    D.Wait(200);
    NaBlokadzie([&](TForm&) {
        D.Type("dmin");
        D.Key(vkF2);
    });
    D.Wait(1000);
    NaBlokadzie(
        [&](TForm& okno) { EXPECT_EQ("Trwa sprawdzanie hasła.", Kontrolka<TLabel>(okno, "LblUwaga2").GetText()); });
    for (const char* jeszczeRaz : {"a", "d", "m", "i", "n", "a", "d"}) {
        D.Wait(200);
        NaBlokadzie([=, this](TForm&) { D.Type(jeszczeRaz); });
    }
    D.Then([](TForm&) {}, "TFmSLVDBLogin").Wait(600);
    Dokoncz("in");
    Slv.WeryfikacjaHasla(1);
}

TEST_P(Blokada, PoCzasieWylogowuje)
{
    Podglad.ExecSQL("delete from Zmiana");
    const uint32_t start = Ticks();
    D.Then([&](TForm&) { D.Type("adm"); });
    EXPECT_THROW(Slv.WeryfikacjaHasla(1), EAbort);
    EXPECT_TRUE(Wylogowany || TDmSLVDBGraphEnvResources::AutoLogoutInProgress());
    EXPECT_NEAR(60 + 90, (Ticks() - start) / 1000, 4);
    EXPECT_EQ("7|9", Wynik("select Akcja from Zmiana order by ZmId"));
    TDmSLVDBGraphEnvResources::BeginAutoLogout(&Slv, false);    // the next user isn't thrown out
    EXPECT_FALSE(TDmSLVDBGraphEnvResources::AutoLogoutInProgress());
}

// Its timer is due again before the work is done.
TEST_P(Blokada, PoCzasieWylogowujeTezGdyProgramStalePracuje)
{
    const uint32_t start = Ticks();
    PytanieZegara.OnTimer = [&](TObject*) {
        Pause(1500);
        PytanieZegara.SetEnabled(Ticks() - start < 300'000);
    };
    D.Then([&](TForm&) { D.Type("adm"); });
    NaBlokadzie([&](TForm&) {
        PytanieZegara.SetInterval(50);
        PytanieZegara.SetEnabled(true);
    });
    EXPECT_THROW(Slv.WeryfikacjaHasla(1), EAbort);
    EXPECT_NEAR(60 + 90, (Ticks() - start) / 1000, 5);
}

TEST_P(Blokada, KonczyProby)
{
    const auto pokaz = [&](int proby) { return TFmSLVAutoLogoutPWD::Pokaz(&Slv, false, proby, 0); };
    EXPECT_FALSE(pokaz(0));
    const uint32_t start = Ticks();
    for (int i = 0; i < 3; i++) {
        NaBlokadzie([&](TForm&) {
            D.Type("zle");
            D.Key(vkF2);
        });
        D.Wait(200);
    }
    EXPECT_FALSE(pokaz(2));
    EXPECT_NEAR(4000, Ticks() - start, 500);    // guessing gets no faster by typing on at once
    Wpisz("admin", vkF10);
    EXPECT_FALSE(pokaz(3));

    Podglad.ExecSQL("update Uzytkownik set Aktywny = 0 where UzId = 1");
    Wpisz("admin", vkF2);
    D.Wait(200);
    NaBlokadzie([&](TForm& okno) { EXPECT_EQ("Wystąpił błąd podczas weryfikacji hasła.|", Stan(okno)); });
    EXPECT_FALSE(pokaz(3));
    Podglad.ExecSQL("update Uzytkownik set Aktywny = 1 where UzId = 1");
}

TEST_P(Blokada, PoPowrocieSerweraMoznaPracowacDalej)
{
    const int sesjaId = Slv.FSesjaId;
    const auto uwaga = [](TForm& okno) { return Kontrolka<TLabel>(okno, "LblUwaga2").GetText(); };
    D.Then([&](TForm&) { D.Type("adm"); });
    NaBlokadzie([&](TForm&) {
        Sterownik.OdmowPrzy(1, true);
        EXPECT_FALSE(Slv.SprawdzCzyPolaczenieAktywne());    // as the program's timers do
        Sterownik.OdmowPrzy(1, true);
        Wroc();
    });
    D.Wait(200);
    NaBlokadzie([&](TForm& okno) { EXPECT_EQ("Serwer bazy danych nie odpowiada. Poczekaj chwilę.", uwaga(okno)); });
    D.Wait(6000);
    NaBlokadzie([&](TForm& okno) {
        EXPECT_EQ("Aby kontynuować pracę, należy wpisać hasło.", uwaga(okno));
        Wroc();
    });
    Dokoncz("in");
    Slv.WeryfikacjaHasla(1);
    EXPECT_EQ(sesjaId, Slv.FSesjaId);
}

// Whoever typed it once more, because nothing happened, may have gone.
TEST_P(Blokada, HasloWpisaneGdyPolaczenieWisialoJejNieZdejmuje)
{
    const auto polacz = Seams::DatabaseDriver;
    const auto watek = std::this_thread::get_id();
    const TSubstitute wisi(Seams::DatabaseDriver, [&](const AnsiString& tekst, int czas) {
        if (std::this_thread::get_id() == watek) {
            Kontrolka<TSLVEdit>(*Application.GetActiveForm(), "EdHaslo").SetText("ad");    // its first letters
            D.TypeAhead("min");
            Pause(95'000);
        }
        return polacz(tekst, czas);
    });
    D.Then([&](TForm&) { D.Type("adm"); });
    NaBlokadzie([&](TForm&) {
        Sterownik.OdmowPrzy(1, true);
        EXPECT_FALSE(Slv.SprawdzCzyPolaczenieAktywne());
        Wroc();
    });
    D.Wait(96'000).Then([](TForm&) { EXPECT_TRUE(Application.GetLocked()); });
    NaBlokadzie([&](TForm& okno) {
        EXPECT_EQ("", Kontrolka<TSLVEdit>(okno, "EdHaslo").GetText());
        Wroc();
    });
    Dokoncz("in");
    Slv.WeryfikacjaHasla(1);
}

TEST_P(Blokada, HasloWpisanePodczasDlugiejPracyZegaraJejNieZdejmuje)
{
    const auto powoli = SerwerOdpowiadaPo(500);    // else that may be between two works
    // The latter ones twice, one behind the other.
    for (const auto& [naraz, przerwa] : {std::pair{40'000, 1}, {25'000, 1}, {25'000, 300}}) {
        bool pierwsza = true;
        PytanieZegara.SetInterval(przerwa);
        PytanieZegara.OnTimer = [&](TObject*) {
            Pause(naraz);
            PytanieZegara.SetEnabled(pierwsza && naraz < 30'000);
            if (std::exchange(pierwsza, false))
                Wroc();    // typed meanwhile
        };
        D.Then([&](TForm&) { D.Type("adm"); });
        NaBlokadzie([&](TForm&) { PytanieZegara.SetEnabled(true); });
        D.Wait(55'000).Then([](TForm&) { EXPECT_TRUE(Application.GetLocked()); });
        NaBlokadzie([&](TForm&) { Wroc(); });
        Dokoncz("in");
        Slv.WeryfikacjaHasla(1);
    }
}

// Without F2, which somebody else may press later.
TEST_P(Blokada, HasloWpisanePodczasDlugiejPracyZegaraNieZostajeWPolu)
{
    PytanieZegara.OnTimer = [&](TObject*) {
        PytanieZegara.SetEnabled(false);
        Pause(40'000);
        D.Type("admin");
    };
    D.Then([&](TForm&) { D.Type("adm"); });
    NaBlokadzie([&](TForm&) { PytanieZegara.SetEnabled(true); });
    D.Wait(45'000);
    NaBlokadzie([&](TForm&) { D.Key(vkF2); });
    D.Wait(3000).Then([](TForm&) { EXPECT_TRUE(Application.GetLocked()); });
    NaBlokadzie([&](TForm&) { Wroc(); });
    Dokoncz("in");
    Slv.WeryfikacjaHasla(1);
}

// It waits below the work's window.
TEST_P(Blokada, HasloWpisaneNaPoczatkuDlugiejPracyZegaraJejNieZdejmuje)
{
    PytanieZegara.OnTimer = [&](TObject*) {
        PytanieZegara.SetEnabled(false);
        TFmSLVDBProgress::Wykonaj([](TFmSLVDBProgress*) { Pause(40'000); }, "Towary", false);
    };
    D.Then([&](TForm&) { D.Type("adm"); });
    NaBlokadzie([&](TForm&) { PytanieZegara.SetEnabled(true); });
    D.Then([&](TForm&) { Wroc(); }, "TFmSLVDBProgress");
    D.Wait(45'000).Then([](TForm&) { EXPECT_TRUE(Application.GetLocked()); });
    NaBlokadzie([&](TForm&) { Wroc(); });
    Dokoncz("in");
    Slv.WeryfikacjaHasla(1);
}

// Neither the question nor the connection takes that long, but both together do.
TEST_P(Blokada, HasloSprzedPolMinutyJejNieZdejmuje)
{
    const TSubstitute powoli(Seams::DatabaseDriver, [polacz = Seams::DatabaseDriver,
                                                     watek = std::this_thread::get_id()](auto&&... polaczenie) {
        Pause(std::this_thread::get_id() == watek ? 20'000 : 15'000);
        return polacz(polaczenie...);
    });
    D.Then([&](TForm&) { D.Type("adm"); });
    NaBlokadzie([&](TForm&) {
        Sterownik.OdmowPrzy(1, true);
        EXPECT_FALSE(Slv.SprawdzCzyPolaczenieAktywne());
        Wroc();
    });
    D.Wait(40'000).Then([](TForm&) { EXPECT_TRUE(Application.GetLocked()); });
    NaBlokadzie([&](TForm&) { Wroc(); });
    Dokoncz("in");
    Slv.WeryfikacjaHasla(1);
}

// It was right, and he typed on. Then the program stood still, and he may have gone.
TEST_P(Blokada, PoDlugiejPracyZegaraTrzebaWpisacHasloJeszczeRaz)
{
    const auto powoli = SerwerOdpowiadaPo(500);    // else it opens before he types on
    int klawisze = 0;
    PytanieZegara.SetInterval(100);
    PytanieZegara.OnTimer = [&](TObject*) {
        if (++klawisze < 15)
            return D.Type("a");
        PytanieZegara.SetEnabled(false);
        Pause(40'000);
    };
    D.Then([&](TForm&) { D.Type("adm"); });
    NaBlokadzie([&](TForm&) {
        Wroc();
        PytanieZegara.SetEnabled(true);
    });
    D.Wait(45'000).Then([](TForm&) { EXPECT_TRUE(Application.GetLocked()); });
    NaBlokadzie([&](TForm&) { Wroc(); });
    Dokoncz("in");
    Slv.WeryfikacjaHasla(1);
}

// The program reads it only when the work is done, just behind the countdown's end.
TEST_P(Blokada, HasloWpisaneWCzasiePodczasPracyZegaraLiczySie)
{
    TTimer klawisze(nullptr);
    klawisze.SetInterval(20);
    klawisze.OnTimer = [&](TObject*) {
        klawisze.SetEnabled(false);
        Wroc();
    };
    PytanieZegara.OnTimer = [&](TObject*) {
        PytanieZegara.SetEnabled(false);
        Pause(2500);
        klawisze.SetEnabled(true);
    };
    D.Then([&](TForm&) { D.Type("adm"); });
    NaBlokadzie([](TForm&) {});
    D.Wait(88'000);
    NaBlokadzie([&](TForm&) { PytanieZegara.SetEnabled(true); });
    Dokoncz("in");
    Slv.WeryfikacjaHasla(1);
}

TEST_P(Blokada, HasloWpisaneWCzasieLiczySieChocOdpowiedzPrzychodziPoNim)
{
    const auto powoli = SerwerOdpowiadaPo(2500);
    D.Then([&](TForm&) { D.Type("adm"); });
    NaBlokadzie([](TForm&) {});
    D.Wait(89'000);
    NaBlokadzie([&](TForm&) { Wroc(); });
    Dokoncz("in");
    Slv.WeryfikacjaHasla(1);
}

// The account may be limited to it.
TEST_P(Blokada, WystarczaJednoPolaczenie)
{
    D.Then([&](TForm&) { D.Type("adm"); });
    NaBlokadzie([&](TForm&) {
        Seams::DatabaseDriver = [](auto&&...) -> std::unique_ptr<TMDriverConnection> {
            throw EMException(nullptr, "[08001] FATAL:  too many connections");
        };
        Wroc();
    });
    Dokoncz("in");
    Slv.WeryfikacjaHasla(1);
}

TEST_P(Blokada, LogowanieDoInnejBazyJejNieZdejmuje)
{
    TSLVBazaDanych inna{typZaplecze, "7.9.131.139", 0};
    const auto polacz = [&](TForm&) {
        inna.Polacz("Sklep", 1, "admin", "admin", false);
        EXPECT_TRUE(inna.GetPolaczenieAktywne());
        EXPECT_TRUE(Application.GetLocked());
    };
    D.Then([&](TForm&) { D.Type("adm"); });
    NaBlokadzie(polacz);
    NaBlokadzie([&](TForm&) { D.Key(vkF10); });
    D.Then(polacz, "TFmSLVDBLogin");    // his windows are still there
    D.Then([&](TForm&) { inna.Polacz("Sklep", 1, "admin", "", false); }, "TFmSLVDBLogin");
    Wpisz("admin", vkF2);
    EXPECT_THROW(Slv.WeryfikacjaHasla(1), EAbort);
}

// Else nobody could type his password, or somebody else would answer.
TEST_P(Blokada, PytanieZegaraCzekaZaNia)
{
    const auto zapytaj = [&](TForm&) { PytanieZegara.SetEnabled(true); };
    D.Then([&](TForm&) { D.Type("adm"); });
    NaBlokadzie(zapytaj);
    D.Wait(2000);
    NaBlokadzie([&](TForm&) { Wroc(); });
    D.Answer("YES", "Usunąć?");
    Dokoncz("in");
    Slv.WeryfikacjaHasla(1);
    EXPECT_EQ(IDYES, Odpowiedz);

    D.Then([&](TForm&) { D.Type("adm"); });
    NaBlokadzie(zapytaj);
    D.Wait(2000);
    NaBlokadzie([&](TForm&) { D.Key(vkF10); });
    EXPECT_THROW(Slv.WeryfikacjaHasla(1), EAbort);
    EXPECT_EQ(IDNO, Odpowiedz);
}

// The lock screen closes a calendar that was left open, and the window's handlers ask something.
TEST_P(Blokada, PytanieOknaPodNiaTezCzeka)
{
    const auto okno = New<TFmPozycja>(nullptr);
    auto& data = *new TDateTimePicker(okno.get(), okno.get());
    auto& lista = *new TListBox(okno.get(), okno.get());
    TStringList ceny;
    ceny.SetText("Detal\nHurt");
    lista.SetItems(ceny);
    data.OnCloseUp = [&](TObject*) { lista.SetItemIndex(1); };
    lista.OnChange = [&](TObject*) { Odpowiedz = TxTools::MsgBox("Przecenić?", "", MB_YESNO); };
    D.Then([&](TForm&) {
        data.SetFocus();
        D.Key(vkDown | scAlt);
    });
    NaBlokadzie([&](TForm&) { Wroc(); });
    D.Answer("YES", "Przecenić?");
    D.Then([](TForm& pozycja) { pozycja.SetModalResult(mrOk); }, "TFmPozycja");
    EXPECT_EQ(mrOk, okno->ShowModal());
    EXPECT_EQ(IDYES, Odpowiedz);
}

// The program's timer may destroy a window that waits behind the lock screen, and one that lies below a question.
TEST_P(Blokada, ZniszczoneOknoNiePrzeszkadza)
{
    std::unique_ptr<TFmPozycja> pozycja;
    int wynik = 0;
    PytanieZegara.OnTimer = [&](TObject*) {
        PytanieZegara.SetEnabled(false);
        pozycja = New<TFmPozycja>(nullptr);
        wynik = pozycja->ShowModal();
    };
    D.Then([&](TForm&) { D.Type("adm"); });
    NaBlokadzie([&](TForm&) { PytanieZegara.SetEnabled(true); });
    D.Wait(2000);
    NaBlokadzie([&](TForm&) {
        EXPECT_TRUE(pozycja);
        pozycja.reset();
        Wroc();
    });
    D.Then(
        [&](TForm&) {
            EXPECT_EQ(mrCancel, wynik);
            PytanieZegara.SetEnabled(true);
        },
        "TFmSLVDBLogin");
    D.Then([&](TForm&) { TxTools::MsgBox("Usunąć?", "", MB_YESNO); }, "TFmPozycja");
    D.Then([&](TForm&) { pozycja.reset(); }, "TFmSLVMessageBox");
    D.Wait(70'000);    // it can still be locked
    NaBlokadzie([&](TForm&) { Wroc(); });
    D.Answer("YES", "Usunąć?");
    Dokoncz("in");
    Slv.WeryfikacjaHasla(1);
}

TEST_P(Blokada, PoOdmowieWylogowaniaWracaTakzeNadOknemZegara)
{
    struct TFmUparta : TFmPozycja {
        using TFmPozycja::TFmPozycja;
        bool ZamknijDlaWylogowania() override { return false; }
    };
    PytanieZegara.OnTimer = [&](TObject*) {
        PytanieZegara.SetEnabled(false);
        New<TFmUparta>(nullptr)->ShowModal();
    };
    ZablokujNadOknemZegara();
    D.Wait(3000);
    NaBlokadzie([&](TForm&) { Wroc(); });
    D.Then([](TForm& okno) { okno.SetModalResult(mrOk); }, "TFmPozycja");
    Dokoncz("in");
    Slv.WeryfikacjaHasla(1);
}

TEST_P(Blokada, OknoOtwarteZaNiaPytaPrzyNastepnymWylogowaniu)
{
    PytanieZegara.OnTimer = [&](TObject*) {
        PytanieZegara.SetEnabled(false);
        New<TFmPozycja>(nullptr)->ShowModal();
        Odpowiedz = TxTools::MsgBox("Zapisać?", "", MB_YESNO);
    };
    ZablokujNadOknemZegara();
    D.Answer("YES", "Zapisać?");
    EXPECT_THROW(Slv.WeryfikacjaHasla(1), EAbort);
    EXPECT_EQ(IDYES, Odpowiedz);
}

// Whoever sits there answers what the work asks that stores a closing document, and nothing else.
TEST_P(Blokada, NadPracaZamykanegoOknaPytaTylkoOna)
{
    struct TFmZapisywana : TFmPozycja {
        explicit TFmZapisywana(TTimer& pytanie) : TFmPozycja(nullptr), PytanieZegara(pytanie) {}
        bool ZamknijDlaWylogowania() override
        {
            PytanieZegara.SetEnabled(true);
            const auto zapisz = [](TFmSLVDBProgress*) {
                Pause(5000);
                EXPECT_EQ(IDYES, TxTools::MsgBox("Ktoś go zmienił. Nadpisać?", "", MB_YESNO));
            };
            return TFmSLVDBProgress::Wykonaj(zapisz, "Zapis", false) && TFmPozycja::ZamknijDlaWylogowania();
        }
        TTimer& PytanieZegara;
    };
    D.Then([&](TForm&) {
        EXPECT_TRUE(TDmSLVDBGraphEnvResources::UserLogout(&Slv, false));
        ZalogujGdySerwerMilczy();
        EXPECT_TRUE(Application.GetLocked());    // his document is still open
    });
    NaBlokadzie([&](TForm&) { D.Key(vkF10); });
    D.Answer("YES", "Nadpisać?");
    New<TFmZapisywana>(PytanieZegara)->ShowModal();
    EXPECT_EQ(IDNO, Odpowiedz);
}

// Both wait until somebody restores the program.
TEST_P(Blokada, OknaZegaraNieWyprzedzajaJejPoPrzywroceniu)
{
    PytanieZegara.OnTimer = [&](TObject*) {
        PytanieZegara.SetEnabled(false);
        const auto zamowienie = New<TForm>(nullptr);
        zamowienie->SetClientSize(300, 60);
        EXPECT_EQ(mrCancel, zamowienie->ShowModal());
        Odpowiedz = TxTools::MsgBox("Usunąć?", "", MB_YESNO);
    };
    D.Then([&](TForm&) {
        D.Type("adm");
        Application.SetMinimized(true);
    });
    D.Wait(70'000).Then([&](TForm&) { PytanieZegara.SetEnabled(true); });
    D.Wait(2000).Then([&](TForm&) {
        Application.SetMinimized(false);
        EXPECT_EQ(IDNO, TxTools::MsgBox("Są nowe ceny. Pokazać?", "", MB_YESNO));
    });
    NaBlokadzie([&](TForm&) { Wroc(); });
    Dokoncz("in");
    Slv.WeryfikacjaHasla(1);
    EXPECT_EQ(IDNO, Odpowiedz);
}

TEST_P(Blokada, HasloWpisaneZarazPoPrzywroceniuProgramuLiczySie)
{
    PytanieZegara.SetInterval(20);    // sooner than the screen looks at the time
    PytanieZegara.OnTimer = [&](TObject*) {
        PytanieZegara.SetEnabled(false);
        Wroc();
    };
    D.Then([&](TForm&) {
        D.Type("adm");
        Application.SetMinimized(true);
    });
    D.Wait(100'000).Then([&](TForm&) {
        Application.SetMinimized(false);
        PytanieZegara.SetEnabled(true);
    });
    Dokoncz("in");
    Slv.WeryfikacjaHasla(1);
}

// The question must not answer itself, nor the error go before anybody has read it.
TEST_P(Blokada, CoProgramMowiPoZamknieciuOknaCzekaTakzeGdyJestZminimalizowany)
{
    D.Then([](TForm&) { Application.SetMinimized(true); });
    D.Answer("YES", "Zapisać?");
    D.Answer("YES", "Ktoś go zmienił. Nadpisać?");
    D.Then([](TForm&) {}, "TFmSLVErrorDetails").Wait(3000);
    Blad("Nie ma miejsca na dysku");
    EXPECT_EQ(mrCancel, New<TFmPozycja>(nullptr)->ShowModal());
    EXPECT_EQ(IDYES, TxTools::MsgBox("Zapisać?", "", MB_YESNO));
    const auto zapisz = [](TFmSLVDBProgress*) {
        EXPECT_EQ(IDYES, TxTools::MsgBox("Ktoś go zmienił. Nadpisać?", "", MB_YESNO));
    };
    EXPECT_TRUE(TFmSLVDBProgress::Wykonaj(zapisz, "Zapis", false));
    const Exception blad("Nie ma miejsca na dysku");
    EMException::ShowExceptionNow(&blad);
    Application.SetMinimized(false);
}

// The program doesn't wait until the windows have closed, nor does it begin the automatic logout anew.
TEST_P(Blokada, LogowanieZarazPoNiejJaKonczy)
{
    for (int i = 0; i < 2; i++) {
        D.Then([&](TForm&) {
            EXPECT_TRUE(TDmSLVDBGraphEnvResources::UserLogout(&Slv, false));
            Slv.Polacz("Sklep", 1, "admin", "", false);
        });
        NaBlokadzie([&](TForm&) { D.Key(vkF10); });
        D.Then([](TForm&) {}, "TFmSLVDBLogin").Wait(3000);
        Wpisz("admin", vkF2);
        D.Wait(3000);
    }
    D.Then([&](TForm&) { D.Close(); }, "TFmPozycja");
    New<TFmPozycja>(nullptr)->ShowModal();
    EXPECT_FALSE(Wylogowany);
}

// The program's own windows take no part and stay open. Nobody reaches them before he has logged in.
TEST_P(Blokada, NadWlasnymiOknamiProgramuLogujeSieNastepny)
{
    DodajAnne();
    const auto okno = New<TForm>(nullptr);
    okno->SetClientSize(300, 60);
    auto& pole = *new TEdit(okno.get(), okno.get());
    PytanieZegara.OnTimer = [&](TObject*) {
        if (std::exchange(Wylogowany, false))
            Slv.ZmianaUzytkownika();
    };
    PytanieZegara.SetEnabled(true);

    D.Then([&](TForm&) { EXPECT_TRUE(TDmSLVDBGraphEnvResources::UserLogout(&Slv, false)); });
    NaBlokadzie([&](TForm&) { D.Key(vkF10); });
    D.Then([&](TForm&) { D.Key(vkEscape); }, "TFmSLVDBLogin").Then([&](TForm&) { D.Type("obcy"); });
    NaBlokadzie([&](TForm&) { D.Key(vkF10); });
    D.Then([](TForm&) {}, "TFmSLVDBLogin");
    Wpisz("anna", vkDown);
    Wpisz("zle");
    Blad("Złe hasło użytkownika");
    Wpisz("Tajne 7");
    D.Then([&](TForm&) {
        EXPECT_EQ("Anna 60 PL", Kto());
        EXPECT_TRUE(TDmSLVDBGraphEnvResources::UserLogout(&Slv, false));
        TSLVBazaDanych(typZaplecze, "7.9.131.139", 0).Polacz("Sklep", 1, "admin", "admin", false);
        EXPECT_TRUE(Application.GetLocked());
        Slv.ZmianaUzytkownika();    // at once, as a button may do
    });
    NaBlokadzie([&](TForm&) { D.Key(vkF10); });
    Wpisz("admin", vkDown);
    Wpisz("admin");
    D.Wait(3000).Then([&](TForm&) {
        EXPECT_EQ("Administrator 0 1 60 PL", Kto());
        D.Type("nowa");
        okno->SetModalResult(mrOk);
    });
    EXPECT_EQ(mrOk, okno->ShowModal());
    EXPECT_EQ("nowa", pole.GetText());
}

// That there is no such file, the dialog says in a loop of the toolkit's.
TEST_P(Blokada, OknoPlikowCzekaNaWlascicielaANieNaNastepnego)
{
    const auto okno = New<TForm>(nullptr);
    okno->SetClientSize(300, 60);
    bool odRazu = false;
    const auto zaloguj = [&] { Slv.Polacz("Sklep", 1, "admin", "admin", false); };
    PytanieZegara.OnTimer = [&](TObject*) {
        PytanieZegara.SetEnabled(false);
        if (TDmSLVDBGraphEnvResources::UserLogout(&Slv, false) && odRazu)
            zaloguj();
    };
    const auto wybierz = [&](TForm&) { EXPECT_FALSE(TOpenDialog(nullptr).Execute()); };
    const auto pomylSie = [&] {
        PytanieZegara.SetEnabled(true);
        D.Type("nie ma takiego");
        D.Key(vkReturn);
    };
    D.Then(wybierz).InDialog(pomylSie);
    NaBlokadzie([&](TForm&) { Wroc(); });
    D.InDialog([&] { D.Key(vkReturn); }).InDialog([&] { D.Key(vkEscape); });
    for (int i = 0; i < 2; i++) {
        D.Then(wybierz).InDialog(pomylSie);
        NaBlokadzie([&](TForm&) { D.Key(vkF10); });
        D.Then([&](TForm&) {
            zaloguj();
            odRazu = true;
        });
    }
    D.Then([](TForm& form) { form.SetModalResult(mrOk); });
    EXPECT_EQ(mrOk, okno->ShowModal());
}

// They stay open without a connection when nobody can log in.
TEST_P(Blokada, NadWlasnymiOknamiProgramLaczySieNaNowo)
{
    const auto okno = New<TForm>(nullptr);
    okno->SetClientSize(300, 60);
    const auto wyloguj = [&] {
        EXPECT_TRUE(TDmSLVDBGraphEnvResources::UserLogout(&Slv, false));
        EXPECT_FALSE(TDmSLVDBGraphEnvResources::ContinueAutoLogout(Wylogowany));
    };
    TSLVBazaDanych centrala(typZaplecze, "7.9.131.139", 0);
    centrala.Polacz("Sklep", 1, "admin", "admin", false);

    D.Then([&](TForm&) {
        wyloguj();
        const auto raport = New<TFmPozycja>(nullptr);
        raport->SetModalResult(mrOk);
        EXPECT_EQ(mrOk, raport->ShowModal());
        EXPECT_FALSE(raport->GetAsks());    // its timers would, above the next lock
        Slv.Polacz("Sklep", 1, "admin", "", false);
        EXPECT_FALSE(Application.GetLocked());
    });
    NaBlokadzie([&](TForm&) { D.Key(vkF10); });
    D.Then(
         [&](TForm&) {
             TDmSLVDBGraphEnvResources::CheckAutoLogout(&centrala, false);
             PytanieZegara.SetEnabled(true);
         },
         "TFmSLVDBLogin")
        .Wait(2000);
    Dokoncz("admin");

    // Some programs make an object for each login, on a timer, and begin only once.
    for (const bool wchodzi : {true, false}) {
        D.Then([&, wchodzi](TForm&) {
            wyloguj();
            const auto naZegarze = Application.BeginEvent(nullptr);
            TSLVBazaDanych nowa(typNarzedzieSQL, "7.9.131.139", 0);
            try {
                nowa.Polacz("Sklep", 1, "admin", "admin", false);
            } catch (const EAbort&) {
            }
            EXPECT_EQ(wchodzi, nowa.GetPolaczenieAktywne());
            EXPECT_FALSE(Application.GetLocked());
        });
        NaBlokadzie([&](TForm&) { D.Key(vkF10); });
        Wpisz(AnsiLowerCase(Slv.HasloDealera()), wchodzi ? vkReturn : vkEscape);
    }

    D.Then([&](TForm&) {
        wyloguj();
        ZalogujGdySerwerMilczy();
        okno->SetModalResult(mrOk);
    });
    NaBlokadzie([&](TForm&) { D.Key(vkF10); });
    EXPECT_EQ(mrOk, okno->ShowModal());
    EXPECT_FALSE(Application.GetLocked());
    EXPECT_EQ(IDNO, Odpowiedz);    // what he did before his session begins would be nobody's
}

// Whether the timer's call began before the lock or after it. The program has no other window of the library.
TEST_P(Blokada, OknoZegaraJejNieZdejmuje)
{
    int pokazane = 0;
    PytanieZegara.OnTimer = [&](TObject*) {
        PytanieZegara.SetEnabled(false);
        EXPECT_TRUE(pokazane > 0 || TDmSLVDBGraphEnvResources::UserLogout(&Slv, false));
        const auto okno = New<TForm>(nullptr);
        okno->SetClientSize(300, 60);
        okno->ShowModal();
        PytanieZegara.SetEnabled(++pokazane < 2);
    };
    PytanieZegara.SetEnabled(true);
    NaBlokadzie([&](TForm&) { D.Key(vkF10); });
    const auto zamknij = [](TForm& okno) {
        EXPECT_TRUE(Application.GetLocked());
        okno.SetModalResult(mrOk);
    };
    D.Then(zamknij, "TForm").Then(zamknij, "TForm");
    while (pokazane < 2)
        Application.HandleMessage();
}

TEST_P(Blokada, WlasneOknoLogowaniaJaKonczy)
{
    D.Then([&](TForm&) { EXPECT_TRUE(TDmSLVDBGraphEnvResources::UserLogout(&Slv, false)); });
    NaBlokadzie([&](TForm&) { D.Key(vkF10); });
    New<TFmPozycja>(nullptr)->ShowModal();
    D.Then([&](TForm& okno) {
        EXPECT_FALSE(Application.GetLocked());
        okno.SetModalResult(mrOk);
    });
    const auto okno = New<TForm>(nullptr);
    okno->SetClientSize(300, 60);
    EXPECT_EQ(mrOk, okno->ShowModal());
}

// It would take the keys of another program. Nor does a lock screen come before it.
TEST_P(Blokada, LogowaniePoNiejCzekaNaPrzywrocenieProgramu)
{
    TTimer powrot(nullptr);
    powrot.SetInterval(600'000);
    powrot.OnTimer = [&](TObject*) { Application.SetMinimized(false); };
    powrot.SetEnabled(true);
    Application.SetMinimized(true);
    EXPECT_EQ(mrCancel, New<TFmPozycja>(nullptr)->ShowModal());
    D.Then([&](TForm& okno) {
        EXPECT_FALSE(Application.GetMinimized());
        EXPECT_EQ("Identyfikacja użytkownika", okno.GetText());
    });
    Wpisz("admin", vkF2);
    Slv.Polacz("Sklep", 1, "admin", "", false);
    EXPECT_TRUE(Slv.GetPolaczenieAktywne());
}
