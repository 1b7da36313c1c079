// The bytes of a picture, shared by everything that shows it. One atom for each content in the process,
// so pictures are equal when their atoms are the same object. It never changes and outlives every document.
// Any thread may read it.
#pragma once

#include "host/drawing/variantimage.h"

#include <QByteArray>
#include <QImage>
#include <QSizeF>

#include <memory>

namespace drawing
{

class PictureAtom;
using PictureAtomPtr = std::shared_ptr<const PictureAtom>;

class PictureAtom
{
public:
    enum Type : int { Unknown = 1, Jpeg = 5, Png = 6, Bitmap = 7, PngFromBitmap = 8, Other = 9, Svg = 11 };

    static PictureAtomPtr fromData(const QByteArray& bytes); // null for no bytes
    static PictureAtomPtr fromFile(const QString& path);
    // Png or bitmap; quality as QImage takes it.
    static PictureAtomPtr fromImage(const QImage& image, Type type = Png, int quality = 100);
    // A smaller version of an older picture, encoded as that one was.
    static PictureAtomPtr fromBitmap(int type, const ovpt::NativeBitmap& bitmap, const PictureAtomPtr& old);

    ~PictureAtom();
    PictureAtom(const PictureAtom&) = delete;

    const QByteArray& data() const { return m_bytes; }
    const QByteArray& digest() const { return m_digest; } // 16 bytes
    Type type() const { return m_type; }
    QByteArray format() const { return m_image.format(); } // "png", "jpeg", "gif", "emf" ...; empty when unknown
    QByteArray contentType() const;                        // "image/png"
    QByteArray suffix() const;                             // of files that hold it: "png"
    const ovpt::VariantImage& image() const { return m_image; }

    // Pixels × 72 / dpi; a dpi below 1 counts as 96.
    QSizeF naturalSize() const;

private:
    PictureAtom(const QByteArray& bytes, const QByteArray& digest);

    QByteArray m_bytes;
    QByteArray m_digest;
    ovpt::VariantImage m_image;
    Type m_type = Unknown;
};

// Another atom with the picture as png; the same one when it is a png already. Null when it can't be read.
PictureAtomPtr convertBlipToPng(const PictureAtomPtr& atom);

// True when the picture has more than 200 dots per inch at the size it is shown at.
bool CanDecreaseDPI(const PictureAtom& atom, const QSizeF& shownPoints);

} // namespace drawing
