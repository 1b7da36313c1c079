/*
 * Finds the format, kind, pixel size and resolution of a picture from its bytes, without unpacking
 * pixels in the readers written here. readPictureHeader compares the leading bytes with known
 * signatures and passes the whole array to the matching reader; what matches none goes to Qt's own
 * detection, and an unrecognised picture yields a default header. The binary readers take their
 * numbers through Bytes, which gives 0 beyond the end, so a cut file leads to zero measures and
 * not to reads outside. A resolution stays 0 where the file gives no usable unit.
 */
#include "host/drawing/pictureheader.h"

#include <QBuffer>
#include <QImageReader>
#include <QtEndian>
#include <QXmlStreamReader>

#include <cmath>

namespace ovpt
{

namespace
{

constexpr double centimetresPerInch = 2.54;
constexpr double metresPerInch = 0.0254;
constexpr double screenDpi = 96;

// Reads numbers at places that may lie outside.
class Bytes
{
public:
    // `start` shifts all places, for a tiff block inside a photo, whose offsets count from its own
    // beginning. The array is held by reference and must outlive the reader.
    Bytes(const QByteArray& bytes, bool bigEndian, int start = 0)
        : m_bytes(bytes)
        , m_bigEndian(bigEndian)
        , m_start(start)
    {
    }

    // Places are 64 bits wide, so offsets of up to 32 bits taken from a file can be added without
    // wrapping around.
    bool holds(qint64 place, int count) const { return place >= 0 && m_start + place + count <= m_bytes.size(); }
    quint8 byte(qint64 place) const { return number<quint8>(place); }
    quint16 u16(qint64 place) const { return number<quint16>(place); }
    qint16 s16(qint64 place) const { return static_cast<qint16>(u16(place)); }
    quint32 u32(qint64 place) const { return number<quint32>(place); }
    qint32 s32(qint64 place) const { return static_cast<qint32>(u32(place)); }

private:
    template<class Number>
    Number number(qint64 place) const
    {
        // A number that is only partly inside counts as 0 too.
        if (!holds(place, sizeof(Number)))
            return 0;
        const char* data = m_bytes.constData() + m_start + place;
        return m_bigEndian ? qFromBigEndian<Number>(data) : qFromLittleEndian<Number>(data);
    }

    const QByteArray& m_bytes;
    bool m_bigEndian;
    int m_start;
};

PictureHeader readPng(const QByteArray& bytes)
{
    const Bytes file(bytes, true);
    // The first chunk follows the 8 bytes of signature; after its length and name, width and
    // height lie at 16 and 20.
    PictureHeader header{PictureHeader::Kind::Raster, "png",
                         QSize(static_cast<int>(file.u32(16)), static_cast<int>(file.u32(20)))};
    // A chunk is its length, name, data and checksum, so the step is 12 plus the length. It is at
    // least 12 even for an empty chunk, so the loop ends.
    for (qint64 chunk = 8; file.holds(chunk, 12); chunk += 12 + qint64(file.u32(chunk))) {
        const QByteArray name = bytes.mid(static_cast<int>(chunk) + 4, 4);
        // The resolution has to stand before the pixel data, so the search can stop here.
        if (name == "IDAT")
            break;
        if (name == "pHYs" && file.byte(chunk + 16) == 1) {
            // The unit 1 is the metre. 3780 dots per metre give 96.012, rounded to 96.01.
            header.dpiX = std::round(file.u32(chunk + 8) * metresPerInch * 100) / 100;
            header.dpiY = std::round(file.u32(chunk + 12) * metresPerInch * 100) / 100;
        }
    }
    return header;
}

// The first directory of a tiff file, which photos carry too.
void readTiffDirectory(const QByteArray& bytes, int start, PictureHeader& header)
{
    const bool bigEndian = bytes.mid(start, 2) == "MM";
    const Bytes file(bytes, bigEndian, start);
    const qint64 directory = file.u32(4);
    const int entries = file.u16(directory);
    double x = 0;
    double y = 0;
    // Inches hold when the file has no entry for the unit.
    int unit = 2;
    for (int i = 0; i < entries; ++i) {
        const qint64 entry = directory + 2 + 12 * i;
        if (!file.holds(entry, 12))
            break;
        // A short value fills just the first two bytes of its field. Read as four bytes in a
        // big-endian file, 300 would come out as 300 * 65536.
        const bool isShort = file.u16(entry + 2) == 3;
        const quint32 value = isShort ? file.u16(entry + 8) : file.u32(entry + 8);
        // Here the value is the offset of a numerator and a denominator; a denominator of 0 gives
        // 0.
        const auto ratio = [&] { return file.u32(value + 4) ? double(file.u32(value)) / file.u32(value + 4) : 0; };
        switch (file.u16(entry)) {
        case 256:
            header.size.setWidth(static_cast<int>(value));
            break;
        case 257:
            header.size.setHeight(static_cast<int>(value));
            break;
        case 282:
            x = ratio();
            break;
        case 283:
            y = ratio();
            break;
        case 296:
            unit = static_cast<int>(value);
            break;
        }
    }
    // Applied after the loop, since the unit's entry comes behind the resolutions. 100 dots per
    // centimetre become 254 dpi; an unknown unit gives 0.
    const double factor = unit == 2 ? 1 : unit == 3 ? centimetresPerInch : 0;
    header.dpiX = x * factor;
    header.dpiY = y * factor;
}

PictureHeader readTiff(const QByteArray& bytes)
{
    PictureHeader header{PictureHeader::Kind::Raster, "tiff"};
    readTiffDirectory(bytes, 0, header);
    return header;
}

PictureHeader readJpeg(const QByteArray& bytes)
{
    const Bytes file(bytes, true);
    PictureHeader header{PictureHeader::Kind::Raster, "jpeg"};
    // Skips the two bytes that open the file; from there on it goes from segment to segment.
    qint64 place = 2;
    while (file.holds(place, 4)) {
        if (file.byte(place) != 0xFF) {
            ++place;
            continue;
        }
        const int marker = file.byte(place + 1);
        // These markers have no length behind them. A second 0xFF is mere filling and may be the
        // start of the real marker, so the step is a single byte.
        if (marker == 0xFF || marker == 0x01 || (marker >= 0xD0 && marker <= 0xD8)) {
            place += marker == 0xFF ? 1 : 2;
            continue;
        }
        const int length = file.u16(place + 2);
        const QByteArray name = bytes.mid(static_cast<int>(place) + 4, 5);
        if (marker == 0xE0 && name.startsWith("JFIF")) {
            const int unit = file.byte(place + 11);
            // Unit 0 gives just the proportion of the two numbers, so no dpi can be taken from
            // them.
            const double factor = unit == 1 ? 1 : unit == 2 ? centimetresPerInch : 0;
            header.dpiX = file.u16(place + 12) * factor;
            header.dpiY = file.u16(place + 14) * factor;
        }
        // Used when the JFIF segment hasn't given a resolution. The tiff block starts after the
        // marker, the length and the six bytes of "Exif" with its zeros, hence 10.
        if (marker == 0xE1 && name.startsWith("Exif") && header.dpiX == 0) {
            // A header of its own, so that a size in the photo's directory can't pass for the size
            // of the jpeg.
            PictureHeader photo;
            readTiffDirectory(bytes, static_cast<int>(place) + 10, photo);
            header.dpiX = photo.dpiX;
            header.dpiY = photo.dpiY;
        }
        // The frame headers, which hold height before width. 0xC4, 0xC8 and 0xCC lie in the same
        // range but are no frames.
        if (marker >= 0xC0 && marker <= 0xCF && marker != 0xC4 && marker != 0xC8 && marker != 0xCC) {
            header.size = QSize(file.u16(place + 7), file.u16(place + 5));
            break;
        }
        // The length counts its own two bytes but not the marker's. Even a length of 0 moves the
        // place on.
        place += 2 + length;
    }
    return header;
}

PictureHeader readBitmap(const QByteArray& bytes)
{
    const Bytes file(bytes, false);
    PictureHeader header{PictureHeader::Kind::Raster, "bmp"};
    // The oldest kind of header is 12 bytes long, has 16-bit measures and no resolution.
    if (file.u32(14) == 12) {
        header.size = QSize(file.u16(18), file.u16(20));
        return header;
    }
    // A negative height means that the rows run from top to bottom; the size needs the amount
    // alone.
    header.size = QSize(file.s32(18), std::abs(file.s32(22)));
    header.dpiX = std::round(file.s32(38) * metresPerInch * 100) / 100;
    header.dpiY = std::round(file.s32(42) * metresPerInch * 100) / 100;
    return header;
}

PictureHeader readGif(const QByteArray& bytes)
{
    const Bytes file(bytes, false);
    return {PictureHeader::Kind::Raster, "gif", QSize(file.u16(6), file.u16(8))};
}

PictureHeader readEnhancedMetafile(const QByteArray& bytes)
{
    const Bytes file(bytes, false);
    // The frame counts in 1/100 millimetre.
    const auto pixels = [&](int from, int to) {
        // Converted to double before subtracting, as the difference of two 32-bit edges may not
        // fit in 32 bits. 5080 gives 5080 / 2540 * 96 = 192 pixels.
        return static_cast<int>(std::lround((double(file.s32(to)) - file.s32(from)) / 2540 * screenDpi));
    };
    return {PictureHeader::Kind::Metafile, "emf", QSize(pixels(24, 32), pixels(28, 36))};
}

PictureHeader readMetafile(const QByteArray& bytes)
{
    const Bytes file(bytes, false);
    PictureHeader header{PictureHeader::Kind::Metafile, "wmf"};
    if (file.u32(0) == 0x9AC6CDD7) {
        // At least 1, so that a file with 0 units doesn't divide by zero.
        const double unitsPerInch = std::max<int>(file.u16(14), 1);
        const auto pixels = [&](int from, int to) {
            return static_cast<int>(std::lround(std::abs(file.s16(to) - file.s16(from)) / unitsPerInch * screenDpi));
        };
        header.size = QSize(pixels(6, 10), pixels(8, 12));
        return header;
    }
    // Without the placing header only the window that the records draw in is known; its unit is a twip at best.
    constexpr int setWindowExtent = 0x020C;
    // Records follow the 18 bytes of header and count their length in 16-bit words. Three words
    // hold the length and the function; anything shorter ends the search, which would otherwise
    // stand still at 0.
    for (qint64 record = 18; file.holds(record, 6) && file.u32(record) >= 3; record += qint64(file.u32(record)) * 2) {
        if (file.u16(record + 4) != setWindowExtent)
            continue;
        const auto pixels = [](int twips) {
            return static_cast<int>(std::lround(std::abs(twips) / 1440.0 * screenDpi));
        };
        // The height is stored before the width. 1440 twips give 96 pixels, and small extents are
        // raised to one pixel.
        header.size = QSize(pixels(file.s16(record + 8)), pixels(file.s16(record + 6))).expandedTo(QSize(1, 1));
        break;
    }
    return header;
}

// "12.5mm" in pixels; −1 for shares of something unknown.
double svgLength(const QString& text)
{
    // The empty unit must stay last, as every text ends with it. "12.5mm" gives 12.5 * 96 / 25.4 =
    // 47.2, while "50%" reaches the empty unit, fails as a number and gives −1.
    static const std::pair<const char*, double> units[] = {
        {"px", 1}, {"pt", 96.0 / 72}, {"pc", 16}, {"mm", 96 / 25.4}, {"cm", 96 / 2.54}, {"in", 96}, {"", 1}};
    for (const auto& [unit, factor] : units) {
        if (!text.endsWith(QLatin1String(unit)))
            continue;
        bool ok = false;
        const double number = text.left(text.size() - static_cast<int>(qstrlen(unit))).trimmed().toDouble(&ok);
        return ok && number > 0 ? number * factor : -1;
    }
    return -1;
}

PictureHeader readSvg(const QByteArray& bytes)
{
    QXmlStreamReader reader(bytes);
    // Names are compared as written, so a prefix that isn't declared doesn't stop the reader.
    reader.setNamespaceProcessing(false);
    if (!reader.readNextStartElement())
        return {};
    const QString name = reader.qualifiedName().toString();
    if (name != QLatin1String("svg") && !name.endsWith(QLatin1String(":svg")))
        return {};
    const QXmlStreamAttributes attributes = reader.attributes();
    double width = svgLength(attributes.value(QLatin1String("width")).trimmed().toString());
    double height = svgLength(attributes.value(QLatin1String("height")).trimmed().toString());
    // The numbers may be separated by commas, blanks or both: "0,0 10 5" gives four parts.
    const QStringList box =
        attributes.value(QLatin1String("viewBox")).toString().replace(',', ' ').simplified().split(' ');
    const double boxWidth = box.size() == 4 ? box[2].toDouble() : 0;
    const double boxHeight = box.size() == 4 ? box[3].toDouble() : 0;
    if (boxWidth > 0 && boxHeight > 0) {
        // With neither measure given, the box's width is taken and the height follows from it
        // below. With one given, the other keeps the box's proportions: a width of 96 with a box
        // of 10 × 5 gives 48.
        if (width < 0 && height < 0)
            width = boxWidth;
        if (width < 0)
            width = height * boxWidth / boxHeight;
        if (height < 0)
            height = width * boxHeight / boxWidth;
    }
    const auto pixels = [](double length) {
        // Unknown lengths become 100 pixels. The cap comes before the conversion, so that huge
        // numbers still fit in an int.
        return std::max(1, static_cast<int>(std::lround(std::min(length < 0 ? 100 : length, 1e6))));
    };
    return {PictureHeader::Kind::Svg, "svg", QSize(pixels(width), pixels(height))};
}

// Formats without a reader of their own here.
PictureHeader readOther(const QByteArray& bytes)
{
    // QBuffer wants an array it could write to, hence a copy of the const one.
    QByteArray copy = bytes;
    QBuffer buffer(&copy);
    buffer.open(QIODevice::ReadOnly);
    const QByteArray format = QImageReader::imageFormat(&buffer);
    static const QByteArrayList readable = {"webp", "ico", "pbm",  "pgm", "ppm", "xbm",
                                            "xpm",  "tga", "icns", "jp2", "cur"};
    // Formats outside the list are left unrecognised even if Qt has a reader for them.
    if (!readable.contains(format))
        return {};
    buffer.seek(0);
    return {PictureHeader::Kind::Raster, format, QImageReader(&buffer, format).size()};
}

bool looksLikeMarkup(const QByteArray& bytes)
{
    // Comments or a document type may precede the root, so a good stretch is searched. An xml
    // declaration is enough to pass; readSvg then checks the root itself.
    const QByteArray start = bytes.left(4096);
    return start.contains("<svg") || start.contains(":svg") || start.startsWith("<?xml") ||
           start.startsWith("\xEF\xBB\xBF<?xml");
}

} // namespace

PictureHeader readPictureHeader(const QByteArray& bytes)
{
    if (bytes.startsWith("\x89PNG\r\n\x1A\n"))
        return readPng(bytes);
    if (bytes.startsWith("\xFF\xD8\xFF"))
        return readJpeg(bytes);
    if (bytes.startsWith("GIF8"))
        return readGif(bytes);
    // Two letters are a weak sign; the length also makes sure that the fields for the measures are
    // there.
    if (bytes.startsWith("BM") && bytes.size() > 26)
        return readBitmap(bytes);
    // The lengths are given because a zero byte would otherwise end the text early.
    if (bytes.startsWith(QByteArray("II*\0", 4)) || bytes.startsWith(QByteArray("MM\0*", 4)))
        return readTiff(bytes);
    if (bytes.startsWith(QByteArray("\1\0\0\0", 4)) && bytes.mid(40, 4) == " EMF")
        return readEnhancedMetafile(bytes);
    if (bytes.startsWith("\xD7\xCD\xC6\x9A") || bytes.startsWith(QByteArray("\1\0\x09\0\0", 5)) ||
        bytes.startsWith(QByteArray("\2\0\x09\0\0", 5)))
        return readMetafile(bytes);
    // Comes after the binary signatures, since it searches for text anywhere in the first 4096
    // bytes and not just at the start.
    if (looksLikeMarkup(bytes))
        return readSvg(bytes);
    return readOther(bytes);
}

} // namespace ovpt
