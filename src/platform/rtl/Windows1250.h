#pragma once
#include <cstdint>

inline namespace rtl {

// One character of the code page.
struct TCharacter {
    uint16_t Unicode;
    uint8_t Upper, Lower;   // the same letter in the other case
    uint8_t Base;           // without its accent
    uint8_t Order;          // the rest, digits, letters in Polish order; the same for both letter cases
};
extern const TCharacter Windows1250[256];

}    // namespace rtl
