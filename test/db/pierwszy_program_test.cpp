/*
 * Runs the example from the documentation as an ordinary function, with main renamed around the
 * include, on a sample shop saved as "Sklep", and compares what it prints.
 */
#include "wsparcie/baza.h"

// The example of the documentation, as it stands there.
#define main PierwszyProgram
#include "../doc/pierwszy_program.cpp"
#undef main

namespace {

class Przyklad : public TNaSerwerach {};
NA_SERWERACH(Przyklad);

}    // namespace

TEST_P(Przyklad, PierwszyProgram)
{
    const TWlasneUstawienia ustawienia;
    const TProbnaBaza sklep(GetParam());
    sklep.ZapiszPolaczenie("Sklep");
    char program[] = "program", polaczenie[] = "Sklep";
    char* slowa[] = {program, polaczenie};
    testing::internal::CaptureStdout();
    PierwszyProgram(2, slowa);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "Mleko 3,2% 1 l\nMleko 2% 1 l\nSer żółty\n");
}
