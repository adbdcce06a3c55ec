#include "vcl/Graphics.h"

#include <QFontMetrics>
#include <QGuiApplication>
#include <QImage>
#include <QPalette>
#include <cmath>

#include "rtl/Exceptions.h"
#include "vcl/Toolkit.h"

QString vcl::ToQt(const AnsiString& text) { return QString::fromStdString(text.Utf8()); }

AnsiString vcl::FromQt(const QString& text) { return AnsiString(std::string_view(text.toStdString())); }

QFont vcl::ToQt(const TFont& font)
{
    QFont result(ToQt(font.Name));
    result.setPixelSize(std::max(1, static_cast<int>(std::lround(font.Height))));
    result.setBold(font.Bold);
    result.setItalic(font.Italic);
    result.setUnderline(font.Underline);
    result.setHintingPreference(QFont::PreferFullHinting);      // whole pixels for each letter
    return result;
}

QColor vcl::ToQt(TColor color)
{
    const QPalette palette = QGuiApplication::palette();
    switch (color) {
    case clParent: return {};
    case clBtnFace: return palette.color(QPalette::Window);
    case clWindow: return palette.color(QPalette::Base);
    case clWindowText: return palette.color(QPalette::WindowText);
    case clGrayText: return palette.color(QPalette::Disabled, QPalette::WindowText);
    case clHotLight: return palette.color(QPalette::Link);
    case clInfoBk: return palette.color(QPalette::ToolTipBase);
    case clInfoText: return palette.color(QPalette::ToolTipText);
    default: return QColor(color & 0xFF, color >> 8 & 0xFF, color >> 16 & 0xFF);
    }
}

QPixmap vcl::ToQt(const TPicture& picture, const TFont& beside)
{
    if (picture.IsEmpty())
        return {};
    QPixmap pixmap = QPixmap::fromImage(picture.GetImage());
    pixmap.setDevicePixelRatio(pixmap.devicePixelRatio() * TFont().Height / beside.Height);
    return pixmap;
}

Qt::Alignment vcl::ToQt(TAlignment alignment)
{
    return alignment == taCenter ? Qt::AlignHCenter : alignment == taRightJustify ? Qt::AlignRight : Qt::AlignLeft;
}

int vcl::TextWidth(const TFont& font, const AnsiString& text)
{
    Application.Start();
    const QFontMetrics metrics(ToQt(font));
    int width = 0;
    for (const QString& line : ToQt(text).split('\n'))
        width = std::max(width, metrics.horizontalAdvance(line));
    return width;
}

TPicture TPicture::FromData(const void* data, size_t size, double density)
{
    TPicture picture;
    QImage image = QImage::fromData(static_cast<const uchar*>(data), static_cast<int>(size), "PNG");
    image.setDevicePixelRatio(density);
    if (!image.isNull())
        picture.FImage = std::make_shared<const QImage>(std::move(image));
    return picture;
}

int TPicture::GetWidth() const { return FImage ? qRound(FImage->deviceIndependentSize().width()) : 0; }

int TPicture::GetHeight() const { return FImage ? qRound(FImage->deviceIndependentSize().height()) : 0; }

const TPicture* TMPicList::FindPicture(const AnsiString& name) const
{
    for (const auto& [own, picture] : FPictures)
        if (AnsiCompareText(own, name) == 0)
            return &picture;
    return nullptr;
}
