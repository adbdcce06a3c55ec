/*
 * Checks how the text of an automatic operation is split into named parameters, and how operations
 * are kept in a TList and fetched by index.
 */
#include "operacje_automatyczne.h"

#include "tollib/TMConfig.h"
#include "wsparcie/wsparcie.h"

TEST(OperacjeAutomatyczne, ParametryOperacji)
{
    // Names are upper-cased, Polish letters included, and the value starts after the first "=".
    // Entries without a name or without "=" are dropped, and a repeated name keeps its last value.
    const struct {
        const char *tekst, *zbior;
    } przypadki[] = {
        {"a=1; b = 2 ;c", "A=1 B=2"},
        {"=5;x=;x=7", "X=7"},
        {"k=v=w", "K=v=w"},
        {"ścieżka=C:\\Ł;Ścieżka=D:\\", "ŚCIEŻKA=D:\\"},
        {"", ""},
    };
    // Shared by all cases, so decoding must clear what the previous text left.
    TMConfig zbior;
    for (const auto& p : przypadki) {
        const int ile = TSLVCmdLineAutoOp::DekodujParametry(&zbior, p.tekst);
        AnsiString zapis;
        for (int i = 0; i < ile; ++i)
            zapis +=
                (i ? " " : "") + zbior.Params.GetParams(i)->GetName() + "=" + zbior.Params.GetParams(i)->GetValue();
        EXPECT_EQ(zapis, p.zbior) << p.tekst;
    }
}

TEST(OperacjeAutomatyczne, Lista)
{
    TList lista;
    TSLVCmdLineAutoOp::DodajDoListy(&lista, "Raport", "od=1");
    TSLVCmdLineAutoOp::DodajDoListy(&lista, "Koniec", "");
    ASSERT_EQ(TSLVCmdLineAutoOp::IleWLiscie(&lista), 2);
    EXPECT_EQ(TSLVCmdLineAutoOp::KolejnaWLiscie(&lista, 0)->Parametry, "od=1");
    EXPECT_EQ(TSLVCmdLineAutoOp::KolejnaWLiscie(&lista, 1)->Nazwa, "Koniec");
    // An index past either end gives nullptr, so a loop can stop on it.
    EXPECT_EQ(TSLVCmdLineAutoOp::KolejnaWLiscie(&lista, 2), nullptr);
    EXPECT_EQ(TSLVCmdLineAutoOp::KolejnaWLiscie(&lista, -1), nullptr);
    EXPECT_EQ(TSLVCmdLineAutoOp::WyczyscListe(&lista)->GetCount(), 0);
}
