#pragma once

inline namespace slvdb {

// Kinds of permission from the first to the last; a single number is a range of one. By default none.
struct TZakresUprawnien {
    int pierwszy = 0, ostatni = -1;

    constexpr TZakresUprawnien() = default;
    constexpr TZakresUprawnien(int rodzaj) : pierwszy(rodzaj), ostatni(rodzaj) {}
    constexpr TZakresUprawnien(int pierwszy, int ostatni) : pierwszy(pierwszy), ostatni(ostatni) {}
};

}    // namespace slvdb
