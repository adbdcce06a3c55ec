#include "vcl/Keys.h"

AnsiString vcl::ShortCutToText(TShortCut key)
{
    static constexpr struct {
        TShortCut Key;
        const char* Text;
    } names[] = {
        {vkBack, "Backspace"}, {vkTab, "Tab"},     {vkReturn, "Enter"}, {vkEscape, "Esc"}, {vkSpace, "Spacja"},
        {vkPrior, "PgUp"},     {vkNext, "PgDn"},   {vkEnd, "End"},      {vkHome, "Home"},  {vkLeft, "Lewo"},
        {vkUp, "Góra"},        {vkRight, "Prawo"}, {vkDown, "Dół"},     {vkInsert, "Ins"}, {vkDelete, "Del"},
        {vkMultiply, "*"},     {vkAdd, "+"},       {vkSubtract, "-"},   {vkDivide, "/"},   {vkSlash, "?"},
    };
    const TShortCut bare = KeyOnly(key);
    if (bare == 0)
        return {};
    AnsiString text;
    if (key & scCtrl)
        text += "Ctrl+";
    if (key & scAlt)
        text += "Alt+";
    if (key & scShift)
        text += "Shift+";
    for (const auto& name : names)
        if (name.Key == bare)
            return text + name.Text;
    if (bare >= vkF1 && bare < vkF1 + 24)
        return text + "F" + ToText(static_cast<int>(bare - vkF1 + 1));
    return text + AnsiString::OfChar(static_cast<unsigned char>(bare));
}
