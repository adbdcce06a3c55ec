#pragma once
#include "rtl/AnsiString.h"

using extended = double;

// Works on one number. No number is written with an exponent, thousands or "-0".
class TxfTools {
public:
    explicit TxfTools(double number = 0) : FNumber(number) {}
    double Value() const { return FNumber; }

    double Round(int decimals) const;               // halves away from zero, judged on the decimal notation
    double RoundUp(int decimals) const;             // the same

    // Kind 0 for people: comma, no trailing zeros. Kind 1 for machines: point; from 10 decimals on the shortest exact text.
    AnsiString ToString(int kind, int decimals) const;
    AnsiString ToDBField(int, int decimals) const;  // for machines, whatever the kind

    // Comma or point, blanks around. False and value 0 when it is no number; never raise. The other two do nothing.
    bool FromString(const AnsiString& text, int, bool);
    bool FromDBField(const AnsiString& text);

private:
    double FNumber;
};
using TfTools = TxfTools;
