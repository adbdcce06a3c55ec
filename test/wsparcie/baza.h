#pragma once
#include "USLVDB.h"
#include "wsparcie/serwery.h"
#include "wsparcie/ustawienia.h"

void Polacz(TSLVBazaDanych& baza, const AnsiString& zapisanePolaczenie);
// The values of all rows: fields apart by commas, rows by bars.
AnsiString Wiersze(TSLVBazaDanych& baza, const AnsiString& sql);
// The number of the library's error that the work raises, 0 when none.
int KodBledu(const std::function<void()>& praca);

// The shop through a database object, connected by the saved connection "Sklep".
class TPrzezBaze : public TNaSerwerach {
protected:
    explicit TPrzezBaze(const TProbnaBaza& sklep = Baza());
    AnsiString Wynik(const AnsiString& sql) { return Wiersze(Slv, sql); }

    const TWlasneUstawienia Ustawienia;
    TSLVBazaDanych Slv{typZaplecze, "7.9.1.0", 0};
};

// The same with the structure that this program makes. Each test works in a transaction that is rolled back at its end.
class TPoUpgrade : public TPrzezBaze {
protected:
    TPoUpgrade();
    ~TPoUpgrade() override { Slv.WycofTransakcji(); }
};
