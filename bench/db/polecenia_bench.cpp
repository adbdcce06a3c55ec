// What the routing adds to a short statement, the engine's own work left out. The limit is 5 microseconds.
#include <chrono>
#include <cstdio>

#include "USLVDB.h"
#include "rtl/Seams.h"
#include "tollib/Driver.h"

namespace {

// Answers at once.
class TPustePolaczenie : public TMDriverConnection {
    struct TWynik : TMDriverResult {
        void Read(TMRows*) override {}
    };
    AnsiString EngineName() const override { return "PostgreSQL"; }
    bool IsDead() override { return false; }
    void BeginTransaction() override {}
    void EndTransaction(bool) override {}
    std::unique_ptr<TMDriverResult> Execute(const AnsiString&, const TMParams*, int) override
    {
        return std::make_unique<TWynik>();
    }
    void ExecuteRows(const AnsiString&, const TMRows&, int) override {}
};

double Mikrosekundy(TMOdbcLink& link)
{
    const AnsiString sql =
        "update Towar set CenaDet = 12.50, Zmiana = getdate() where TowId = 123 and Nazwa like 'Mleko%'";
    constexpr int powtorzenia = 200000;
    const auto poczatek = std::chrono::steady_clock::now();
    for (int i = 0; i < powtorzenia; ++i)
        link.ExecSQL(sql);
    return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - poczatek).count() / powtorzenia;
}

}    // namespace

int main()
{
    const TSubstitute sterownik(Seams::DatabaseDriver,
                                [](const AnsiString&, int) { return std::make_unique<TPustePolaczenie>(); });
    const TSubstitute sekret(Seams::Secret, [](const AnsiString&) { return AnsiString("x"); });
    TMOdbcLink sam;
    sam.Open();
    const double bez = Mikrosekundy(sam);
    for (const TSLVRodzajBazyDanych rodzaj : {MSSQLSERVER, POSTGRESQL_8_0, MYSQL}) {
        TSLVBazaDanych baza(3, "7.9.1.0", 0);
        baza.FRodzajBazyDanych = rodzaj;
        baza.PrzygotujLinkPrzedPolaczeniem(baza.FLinkGlowny.get());
        baza.FLinkGlowny->Open();
        std::printf("%-22s %.2f us\n", TSLVBazaDanych::NazwaRodzajuBazyDanych(rodzaj).Utf8().c_str(),
                    Mikrosekundy(*baza.FLinkGlowny) - bez);
    }
}
