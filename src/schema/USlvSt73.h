#pragma once
#include "rodzaj_bazy.h"
#include "rtl/AnsiString.h"

// Texts of structure changes for one engine kind. Types are written once, as for SQL Server: numeric(9) is an id, identity
// an id that the database gives. Only texts are made here; names go into them as they stand.
class TStruktura {
public:
    // Columns: name, type and attributes, a comma after each; an attribute holds no comma. An empty key name makes no key.
    static AnsiString UtworzTabeleSQL(TSLVRodzajBazyDanych rodzaj, const AnsiString& tabela, const AnsiString& kolumny,
                                      const AnsiString& klucz, const AnsiString& kolumnyKlucza, const AnsiString& grupaPlikow);
    static AnsiString AlterTableSQL(TSLVRodzajBazyDanych rodzaj, const AnsiString& tabela, const AnsiString& kolumna,
                                    const AnsiString& definicja);
    static AnsiString UtworzFKSQL(TSLVRodzajBazyDanych rodzaj, const AnsiString& tabela, const AnsiString& klucz,
                                  const AnsiString& kolumny, const AnsiString& tabelaObca, const AnsiString& kolumnyObce);
    // The statement does nothing when an index of that name exists, on whatever table.
    static AnsiString UtworzIndexSQL(TSLVRodzajBazyDanych rodzaj, const AnsiString& indeks, const AnsiString& tabela,
                                     const AnsiString& kolumny, const AnsiString& grupaPlikow);
};
