#pragma once
#include "FSLVDBDg.h"
#include "USLVDB.h"
#include "vcl/Labels.h"

class TFmSLVDBProgress;

inline namespace slvdb {

// What the notices about older upgrades share: they name the connection and the upgrade, and can run its program.
class TFmPowiadomienieUpgrade : public TFmSLVDBDlgBase {
    RTL_CLASS(TFmPowiadomienieUpgrade, TFmSLVDBDlgBase)
    TFmPowiadomienieUpgrade(TComponent* wlasciciel, int subwersja, const AnsiString& nazwa,
                            const AnsiString& nazwaPolaczenia)
        : TFmSLVDBDlgBase(wlasciciel), FSubwersja(subwersja), FNazwa(nazwa), FNazwaPolaczenia(nazwaPolaczenia)
    {
    }

protected:
    static constexpr TStylNapisu stan{.Kolor = clMaroon}, rada{.Kolor = clNavy};    // what is wrong; what can be done

    void DodajNaglowek(const char* coWykryto, int goraObrazka);
    AnsiString NazwaProgramu() const { return TSLVBazaDanych::NazwaProgramuUpgrade(FSubwersja, false); }
    void Uruchom(bool downgrade);    // and closes; stays open when there is no such program

    // Long work asks from its own thread: the notice opens on the main one.
    static bool Zapytaj(TFmSLVDBProgress* postep, const std::function<bool()>& pytanie);

private:
    const int FSubwersja;
    const AnsiString FNazwa, FNazwaPolaczenia;
};

}    // namespace slvdb
