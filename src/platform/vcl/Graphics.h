#pragma once
#include <memory>
#include <vector>

#include "rtl/Classes.h"

class QImage;

// 0x00BBGGRR, or one of the named colours of the desktop below 0.
using TColor = int;
enum : TColor {
    clBlack = 0, clMaroon = 0x000080, clPurple = 0x800080, clNavy = 0x800000, clGray = 0x808080,
    clRed = 0x0000FF, clBlue = 0xFF0000, clWhite = 0xFFFFFF,
    clParent = -1,                                  // whatever lies behind the control
    clBtnFace = -2, clWindow = -3, clWindowText = -4, clGrayText = -5, clHotLight = -6,
    clInfoBk = -7, clInfoText = -8
};

struct TFont {
    AnsiString Name = "Arial";
    double Height = 13;                             // of a letter, in pixels; unrounded, so that scaling can be undone
    bool Bold = false, Italic = false, Underline = false;
    TColor Color = clWindowText;
};
inline namespace vcl {
int TextWidth(const TFont& font, const AnsiString& text);   // of the widest line
}

// A picture, shared between copies. It needs no screen.
class TPicture {
public:
    TPicture() = default;
    // PNG, with so many pixels for each of the design; unreadable data gives an empty picture.
    static TPicture FromData(const void* data, size_t size, double density = 1);

    bool IsEmpty() const { return !FImage; }
    int GetWidth() const;
    int GetHeight() const;
    const QImage& GetImage() const { return *FImage; }   // not for an empty one

private:
    std::shared_ptr<const QImage> FImage;
};

// Pictures by name.
class TMPicList : public TComponent {
    RTL_CLASS(TMPicList, TComponent)
    explicit TMPicList(TComponent* owner) : TComponent(owner) {}
    void Add(const AnsiString& name, const TPicture& picture) { FPictures.emplace_back(name, picture); }
    int GetCount() const { return static_cast<int>(FPictures.size()); }
    const TPicture* FindPicture(const AnsiString& name) const;   // null when missing

private:
    std::vector<std::pair<AnsiString, TPicture>> FPictures;
};
