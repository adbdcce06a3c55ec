/*
 * Checks which processors a program is left with once a TSLVBazaDanych has been constructed. The
 * test prepares registry values and a command line, builds the object, and reads the result back
 * from the system as a bit mask.
 */
#include <sched.h>

#include "rtl/Program.h"
#include "rtl/Registry.h"
#include "wsparcie/baza.h"

namespace {

// The processors that this program may use, as the bits of a number.
uint32_t Procesory()
{
    cpu_set_t zbior;
    sched_getaffinity(0, sizeof zbior, &zbior);
    uint32_t maska = 0;
    for (int i = 0; i < 31; ++i)
        maska |= CPU_ISSET(i, &zbior) ? 1u << i : 0;
    return maska;
}

}    // namespace

// The switch counts before the machine's setting, and that before the program's own default.
TEST(BazaDanych, Procesory)
{
    const TWlasneUstawienia ustawienia;
    const uint32_t wszystkie = Procesory();
    // The expected masks 1, 2 and 4 need processors 0, 1 and 2.
    if ((wszystkie & 7) != 7)
        GTEST_SKIP() << "needs three processors";
    TRegistry rejestr;
    rejestr.RootKey = HKEY_LOCAL_MACHINE;
    rejestr.OpenKey("SOFTWARE\\TOLVAR\\SLVWin\\Instalacja", true);
    rejestr.WriteInteger("AffMask3", 2);
    rejestr.WriteString("AffMask4", "2");

    const std::vector<AnsiString> slowa = Program::Words();
    // For type 3 the registry gives 2. The switch "4" overrides it, "-3" and the colon form fall
    // back to it, and "abc" frees all processors. For type 4 the value is stored as text and is
    // passed over, leaving the default 1.
    const struct {
        int typAplikacji, domyslna;
        std::vector<AnsiString> linia;
        uint32_t maska;
    } przypadki[] = {
        {5, 0, {"program"}, wszystkie},
        {5, 1, {"program"}, 1},
        {3, 1, {"program"}, 2},
        {4, 1, {"program"}, 1},
        {3, 1, {"program", "/Procesor", "4"}, 4},
        {3, 1, {"program", "-procesor", "-3"}, 2},
        {3, 1, {"program", "-procesor:4"}, 2},
        {3, 1, {"program", "-procesor", "abc"}, wszystkie},
    };
    for (const auto& p : przypadki) {
        Program::SetWords(p.linia);
        const TSLVBazaDanych baza(p.typAplikacji, "7.9.1.0", p.domyslna);
        EXPECT_EQ(Procesory(), p.maska) << p.typAplikacji << " " << Program::CommandLine().Utf8();
        // The mask outlasts the object, so it is widened again before the next case.
        Program::UseProcessors(wszystkie);
    }
    Program::SetWords(slowa);
}
