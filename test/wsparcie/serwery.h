// One test body on PostgreSQL and MariaDB, which "narzedzia/serwery start" starts for the build folder:
//
//   class Ceny : public TNaSerwerach {};
//   NA_SERWERACH(Ceny);
//   TEST_P(Ceny, Podwyzka) { Link().ExecSQL("update Towar set CenaDet = CenaDet + 1"); ... }
#pragma once
#include <memory>

#include "rodzaj_bazy.h"
#include "tollib/TMOdbcLink.h"
#include "wsparcie/wsparcie.h"

// A database of a test's own, dropped at the end, and an ODBC data source of the same name.
class TProbnaBaza {
public:
    enum TZawartosc { pusta, sklep };    // the sample shop, as it stands before the upgrade
    explicit TProbnaBaza(TSLVRodzajBazyDanych rodzaj, TZawartosc zawartosc = sklep);
    ~TProbnaBaza();
    TProbnaBaza(const TProbnaBaza&) = delete;
    TProbnaBaza& operator=(const TProbnaBaza&) = delete;

    std::unique_ptr<TMOdbcLink> Polacz() const;
    void ZapiszPolaczenie(const AnsiString& nazwa) const;    // in the machine's registry; see TWlasneUstawienia

    static constexpr char Uzytkownik[] = "slv", Haslo[] = "slv";
    const TSLVRodzajBazyDanych Rodzaj;
    const AnsiString Nazwa;
};

// All tests of a program share one shop for each engine. One that changes tables makes a TProbnaBaza of its own.
class TNaSerwerach : public testing::TestWithParam<TSLVRodzajBazyDanych> {
protected:
    static TProbnaBaza& Baza();
    TMOdbcLink& Link();    // connected at first use, closed after the test

private:
    std::unique_ptr<TMOdbcLink> FLink;
};

#define NA_SERWERACH(Zestaw)                                                                                           \
    INSTANTIATE_TEST_SUITE_P(, Zestaw, testing::Values(POSTGRESQL_8_0, MYSQL),                                         \
                             [](const auto& info) { return info.param == MYSQL ? "MariaDB" : "PostgreSQL"; })
