/*
 * Stores the complete file of a picture inside the PNG of its recoloured version, and finds it
 * there again. pictureWithOriginal writes the chunk directly behind the header, and originalIn
 * looks at that one place only. The other functions go through originalIn and fall back to the
 * picture itself when it finds nothing.
 */
#include "zenpando/document/pictures/recolored_pictures.h"

#include "host/drawing/digest.h"

#include <QBuffer>
#include <QHash>
#include <QtEndian>

#include <zlib.h>

using drawing::PictureAtom;
using drawing::PictureAtomPtr;

namespace
{

// Length, name, data, checksum. By the cases of their letters, programs may skip chunks of this name, and keep them.
constexpr char chunkName[] = "ogNl";
constexpr int nameLength = 4, numberLength = 4;
constexpr int afterHeader = 33; // signature and first chunk, which are equally long in all files

// The length counts the data alone, while the checksum covers name and data. Ten bytes of data
// make a chunk of 4 + 4 + 10 + 4 = 22.
QByteArray chunkOf(const QByteArray& data)
{
    const QByteArray body = chunkName + data;
    QByteArray chunk(numberLength, 0);
    qToBigEndian(quint32(data.size()), chunk.data());
    chunk += body;
    QByteArray checksum(numberLength, 0);
    qToBigEndian(quint32(crc32(0, reinterpret_cast<const Bytef*>(body.constData()), uInt(body.size()))),
                 checksum.data());
    return chunk + checksum;
}

// With a palette as its original had, it takes a third of the room.
QImage withPalette(const QImage& image)
{
    constexpr int longest = 256;
    // In this format each pixel can be read as one QRgb. Alpha is part of it, so the same colour
    // at two opacities takes two entries.
    const QImage pixels = image.convertToFormat(QImage::Format_ARGB32);
    QImage indexed(image.size(), QImage::Format_Indexed8);
    indexed.setDotsPerMeterX(image.dotsPerMeterX());
    indexed.setDotsPerMeterY(image.dotsPerMeterY());
    QHash<QRgb, uchar> numbers;
    QVector<QRgb> palette;
    for (int y = 0; y < pixels.height(); ++y) {
        const auto* from = reinterpret_cast<const QRgb*>(pixels.constScanLine(y));
        uchar* to = indexed.scanLine(y);
        for (int x = 0; x < pixels.width(); ++x) {
            auto number = numbers.constFind(from[x]);
            if (number == numbers.constEnd()) {
                // Numbers must fit into a uchar, 0 to 255. At the 257th colour the image goes back
                // as it came, without loss.
                if (palette.size() == longest)
                    return image;
                number = numbers.insert(from[x], uchar(palette.size()));
                palette.append(from[x]);
            }
            to[x] = *number;
        }
    }
    indexed.setColorTable(palette);
    return indexed;
}

QByteArray originalIn(const PictureAtomPtr& picture)
{
    constexpr int start = afterHeader + numberLength + nameLength;
    if (!picture || picture->type() != PictureAtom::Png)
        return {};
    const QByteArray& bytes = picture->data();
    // The length check comes first, so that the name and number below lie within the bytes and the
    // subtraction can't go negative.
    if (bytes.size() < start || bytes.mid(afterHeader + numberLength, nameLength) != chunkName)
        return {};
    // A length that runs past the end of the file counts as no original.
    const quint32 length = qFromBigEndian<quint32>(bytes.constData() + afterHeader);
    return length <= quint32(bytes.size() - start) ? bytes.mid(start, int(length)) : QByteArray();
}

} // namespace

PictureAtomPtr BEAUTIFYDOCUMENT::pictureWithOriginal(const QImage& recolored, const PictureAtom& original)
{
    constexpr int quick = 80; // half as small as could be, in a fifth of the time
    QByteArray bytes;
    QBuffer buffer(&bytes);
    buffer.open(QIODevice::WriteOnly);
    if (!withPalette(recolored).save(&buffer, "png", quick))
        return nullptr;
    // The original goes in with all its own chunks. If it was recoloured itself, originalOf takes
    // off one layer at a time.
    return PictureAtom::fromData(bytes.insert(afterHeader, chunkOf(original.data())));
}

PictureAtomPtr BEAUTIFYDOCUMENT::originalOf(const PictureAtomPtr& picture)
{
    const QByteArray bytes = originalIn(picture);
    const PictureAtomPtr original = PictureAtom::fromData(bytes);
    // Bytes that don't decode to an image give the recoloured picture back.
    return original && !original->image().isNull() ? original : picture;
}

QByteArray BEAUTIFYDOCUMENT::digestOfOriginal(const PictureAtomPtr& picture)
{
    const QByteArray original = originalIn(picture);
    return !original.isEmpty() ? drawing::digestOf(original) : picture ? picture->digest() : QByteArray();
}

bool BEAUTIFYDOCUMENT::isRecolored(const PictureAtomPtr& picture)
{
    return !originalIn(picture).isEmpty();
}
