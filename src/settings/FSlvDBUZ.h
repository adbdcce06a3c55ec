#pragma once
#include "okno_uslugi.h"

class TSLVEdit;

// One of the day-closing services of this workstation.
struct TSLVUslugaZamykaniaDnia {
    AnsiString NrUslugi;           // "0": the one without a number
    AnsiString NazwaPolaczenia;    // empty: not in use
    AnsiString Uzytkownik;
    int SekundOdczekacStart = 0;
    int SekundOdczekacPoBledzie = 0;
    int MinutPrzerwy = 0;

    bool operator==(const TSLVUslugaZamykaniaDnia&) const = default;
};

// Settings of the day-closing services, picked by number or by connection.
class TFmSLVDBUstawieniaUslugiZamk : public TFmSLVDBUstawieniaUslugi {
    RTL_CLASS(TFmSLVDBUstawieniaUslugiZamk, TFmSLVDBUstawieniaUslugi)
    explicit TFmSLVDBUstawieniaUslugiZamk(TSLVBazaDanych* baza);
    static bool Pokaz(TSLVBazaDanych* baza);    // true when the settings were saved and the window closed
    void AkceptujWszystkieKontrolki() override;

protected:
    void Design() override;
    void Construct() override;
    const AnsiString* CzyjaUsluga() const override { return &FUsluga.NrUslugi; }
    bool CzyGotowa() const override { return !FUsluga.NazwaPolaczenia.IsEmpty() && !FUsluga.Uzytkownik.IsEmpty(); }
    bool CzyMoznaZapisac() const override { return true; }    // an empty one is taken out of use
    void Zapisz(bool wyjscie) override;
    void WykonajPolecenie(const AnsiString& polecenie) override;

private:
    void WczytajUslugi();
    static std::vector<TSLVUslugaZamykaniaDnia> Zapisane();    // those in use
    static TStringList WczytajListeUslug();
    static AnsiString NastepnyNumerUslugi();
    TSLVUslugaZamykaniaDnia* Znajdz(AnsiString TSLVUslugaZamykaniaDnia::*pole, const AnsiString& tekst);
    void PokazUsluge(const TSLVUslugaZamykaniaDnia& usluga);

    AnsiString SprawdzonyNumer();
    void PrzyjmijNumer();
    void PrzyjmijPolaczenie();
    void UwzglednijInneProgramy();
    void SprawdzPrzedZapisem(bool wyjscie);
    bool ZapiszGdyBezZmian();
    static void DopiszDoListy(const AnsiString& numer);

    TSLVEdit *EdNrUslugi = nullptr, *EdUzytkownik = nullptr;
    TSLVComboBox* CbBaza = nullptr;
    TMEditor *MEdOdczekac = nullptr, *MEdProby = nullptr, *MEdKontrola = nullptr;

    std::vector<TSLVUslugaZamykaniaDnia> FUslugi;    // as they are stored
    TSLVUslugaZamykaniaDnia FUsluga;                 // as it is being edited
};
