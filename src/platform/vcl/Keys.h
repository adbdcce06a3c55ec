#pragma once
#include "rtl/AnsiString.h"

// A key with the modifiers held: a code below, a capital letter or a digit, plus flags.
using TShortCut = unsigned;
enum : TShortCut {
    scShift = 0x2000, scCtrl = 0x4000, scAlt = 0x8000,
    vkBack = 8, vkTab = 9, vkReturn = 13, vkEscape = 27, vkSpace = 32,
    vkPrior = 33, vkNext, vkEnd, vkHome, vkLeft, vkUp, vkRight, vkDown, vkInsert = 45, vkDelete,
    vkMultiply = 106, vkAdd = 107, vkSubtract = 109, vkDivide = 111,        // of the number pad
    vkF1 = 112, vkF2, vkF3, vkF4, vkF5, vkF6, vkF7, vkF8, vkF9, vkF10, vkF11, vkF12,
    vkSlash = 191, vkOther = 255                    // 255: any without a number of its own, as a comma, Ł or Caps Lock
};

inline namespace vcl {
constexpr TShortCut KeyOnly(TShortCut key) { return key & 0xFF; }
AnsiString ShortCutToText(TShortCut key);           // "Ctrl+P", "F2", "Esc"
}
