#include "wsparcie/baza.h"

#define main ProgramListy
#include "../demo/lista_towarow.cpp"
#undef main

class PrzykladListy : public TNaSerwerach {};
NA_SERWERACH(PrzykladListy);

TEST_P(PrzykladListy, SzukaWNazwach)
{
    const TWlasneUstawienia ustawienia;
    const TProbnaBaza sklep(GetParam());
    sklep.ZapiszPolaczenie("Sklep");
    char program[] = "program", polaczenie[] = "Sklep", szukane[] = "chleb -żytni OR mleko OR 1,5";
    char* slowa[] = {program, polaczenie, szukane};
    testing::internal::CaptureStdout();
    ProgramListy(3, slowa);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "Świeże  Chleb pszenny 500 g  2000000000022  3.49  \n"
                                                      "Świeże  Mleko 2% 1 l  2000000000046  2.99  \n"
                                                      "Świeże  Mleko 3,2% 1 l  2000000000053  3.29  \n"
                                                      "Trwałe  Woda 1,5 l  2000000000091  1.99  \n");
}
