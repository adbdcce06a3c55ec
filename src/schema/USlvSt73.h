#pragma once
#include "nazwy_zmian.h"

inline namespace slvdb {

// Texts of structure changes for one engine kind. Types are written once, as for SQL Server: numeric(9) is an id,
// identity an id that the database gives. Names go into the statements as they stand.
class TStruktura {
public:
    // Texts: schema/teksty_ddl.cpp
    // Columns: name, type and attributes, a comma after each; an attribute holds no comma. An empty key name makes no
    // key.
    static AnsiString UtworzTabeleSQL(TSLVRodzajBazyDanych rodzaj, const AnsiString& tabela, const AnsiString& kolumny,
                                      const AnsiString& klucz, const AnsiString& kolumnyKlucza,
                                      const AnsiString& grupaPlikow);
    static AnsiString AlterTableSQL(TSLVRodzajBazyDanych rodzaj, const AnsiString& tabela, const AnsiString& kolumna,
                                    const AnsiString& definicja);
    static AnsiString UtworzFKSQL(TSLVRodzajBazyDanych rodzaj, const AnsiString& tabela, const AnsiString& klucz,
                                  const AnsiString& kolumny, const AnsiString& tabelaObca,
                                  const AnsiString& kolumnyObce);
    // The statement does nothing when an index of that name exists, on whatever table.
    static AnsiString UtworzIndexSQL(TSLVRodzajBazyDanych rodzaj, const AnsiString& indeks, const AnsiString& tabela,
                                     const AnsiString& kolumny, const AnsiString& grupaPlikow);

    // Width of text columns: schema/szerokosc_kolumn.cpp
    // 0 when there is no such column, INT_MAX when it has no limit.
    static int SprawdzRozmiarKolumnyVarchar(TMOdbcLink* link, TSLVRodzajBazyDanych rodzaj, const AnsiString& kolumna,
                                            const AnsiString& tabela);
    // Only widens.
    static void ZmienRozmiarKolumnyVarchar(TMOdbcLink* link, TSLVRodzajBazyDanych rodzaj, const AnsiString& kolumna,
                                           const AnsiString& tabela, int rozmiar, bool notNull);

    // A group of files of its own for long texts and pictures, where the engine knows such groups:
    // schema/grupy_plikow.cpp
    static void UtworzGrupePlikow(TSLVBazaDanych* baza, const AnsiString& grupa);
    // Could the server not make the file? False for null.
    static bool CzyBladTworzeniaPliku(const Exception* wyjatek);
};

}    // namespace slvdb
