#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "rtl/AnsiString.h"

inline namespace slvdb {

// Makes codes of what a code reader sends: each ends with CR, LF or both.
class TSkladanieKodow {
public:
    explicit TSkladanieKodow(std::function<void(const AnsiString& kod)> onKod) : FOnKod(std::move(onKod)) {}
    // Whatever has come since the last call, also nothing. The time in ticks: a code in pieces comes within a second,
    // and half a code from a plug that was pulled must not stand in front of the next one.
    void Dodaj(std::string_view znaki, uint32_t teraz);
    // The port has just been opened, perhaps in the middle of a code. Its rest is passed over.
    void ZacznijWSrodku(uint32_t teraz);

private:
    const std::function<void(const AnsiString& kod)> FOnKod;
    std::string FPoczatek;    // of a code that has not ended yet
    uint32_t FOstatnio = 0;
    uint32_t FPomijany = 0;    // not 0: no whole code, passed over up to its end or to so long a silence
};

}    // namespace slvdb
