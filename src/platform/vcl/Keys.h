#pragma once
#include "rtl/AnsiString.h"

// A key with the modifiers held: a code below, a capital letter or a digit, plus flags.
using TShortCut = unsigned;
enum : TShortCut {
    scShift = 0x2000, scCtrl = 0x4000, scAlt = 0x8000,
    vkBack = 8, vkTab = 9, vkReturn = 13, vkEscape = 27, vkSpace = 32, vkPrior = 33, vkNext = 34, vkEnd = 35, vkHome = 36,
    vkLeft = 37, vkUp = 38, vkRight = 39, vkDown = 40, vkInsert = 45, vkDelete = 46,
    vkMultiply = 106, vkAdd = 107, vkSubtract = 109, vkDivide = 111,        // of the number pad
    vkF1 = 112, vkF2 = 113, vkF3 = 114, vkF4 = 115, vkF5 = 116, vkF6 = 117, vkF7 = 118, vkF8 = 119, vkF9 = 120, vkF10 = 121,
    vkF12 = 123, vkSlash = 191
};
constexpr TShortCut KeyOnly(TShortCut key) { return key & 0xFF; }

AnsiString ShortCutToText(TShortCut key);           // "Ctrl+P", "F2", "Esc"
