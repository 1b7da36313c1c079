// What the first bytes of a picture say about it, read without decoding.
#pragma once

#include <QByteArray>
#include <QSize>

namespace ovpt
{

constexpr qint64 maximumPixels = 100'000'000;
constexpr qint64 maximumSvgBytes = 64 << 20;

struct PictureHeader {
    enum class Kind { Unreadable, Raster, Svg, Metafile };
    Kind kind = Kind::Unreadable;
    QByteArray format; // "png", "jpeg", "bmp", "gif", "tiff", "webp", "svg", "emf", "wmf" ...
    QSize size;        // pixels; drawings: at 96 dots per inch
    double dpiX = 0;   // 0 when the file states none
    double dpiY = 0;

    // False for pictures that are too large to be decoded.
    bool isDrawable() const
    {
        return kind != Kind::Unreadable && !size.isEmpty() && qint64(size.width()) * size.height() <= maximumPixels;
    }
};

PictureHeader readPictureHeader(const QByteArray& bytes);

} // namespace ovpt
