/*
 * Checks picture atoms, the header readers behind them, and how pictures are unpacked, drawn,
 * cropped and kept. The helpers build their input in memory: a colour ramp encoded by Qt, svg text
 * in a common frame, and two metafiles put together record by record. The tests hand these bytes
 * to PictureAtom or straight to VariantImage, then look at sizes, at single pixels, or at whether
 * an image came out. Atoms and the store of late ones belong to the whole process, so the tests
 * that wait for an atom to end use picture sizes of their own and hold it by a weak pointer.
 */
#include "host/drawing/pictureatom.h"

#include "host/document/application.h"
#include "host/drawing/keptpictures.h"

#include "host/testing/deck.h"

#include <QBuffer>
#include <QDir>
#include <QFile>
#include <QTemporaryDir>

#include <gtest/gtest.h>

#include <thread>

using namespace drawing;

namespace
{

// The ramp is scaled to the measures, so each size gives other content and thus another atom. At
// width 30 the last column has red 29 * 255 / 30 = 246.
QImage colorful(int width, int height)
{
    QImage image(width, height, QImage::Format_RGB32);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            image.setPixel(x, y, qRgb(x * 255 / width, y * 255 / height, 90));
    return image;
}

QByteArray encoded(QImage image, const char* format, double dpi)
{
    // An image holds whole dots per metre: 96 dpi becomes 3780, which reads back as 96.01.
    // Comparisons of dpi therefore need some tolerance. The image came by value, so the caller's
    // stays as it was.
    image.setDotsPerMeterX(qRound(dpi / 0.0254));
    image.setDotsPerMeterY(qRound(dpi / 0.0254));
    QByteArray bytes;
    QBuffer buffer(&bytes);
    buffer.open(QIODevice::WriteOnly);
    image.save(&buffer, format);
    return bytes;
}

// An svg has no pixels of its own, so the side asked for decides the size. A null image means that
// the drawing was refused.
QImage drawn(const QByteArray& svg, int side = 20)
{
    return ovpt::VariantImage::fromRawData(svg).toImage({side, side});
}

QByteArray svg(const QByteArray& content)
{
    return "<svg xmlns='http://www.w3.org/2000/svg' xmlns:xlink='http://www.w3.org/1999/xlink' width='20' "
           "height='20'>" +
           content + "</svg>";
}

constexpr QRgb red = 0xFFFF0000;

// Writes the low `size` bytes of each value, lowest first; higher bits are dropped. With size 2,
// 0xCDD7 becomes D7 CD.
QByteArray littleEndian(int size, std::initializer_list<quint32> values)
{
    QByteArray bytes;
    for (const quint32 value : values)
        for (int i = 0; i < size; ++i)
            bytes.append(static_cast<char>(value >> (8 * i)));
    return bytes;
}

// Small files that draw a blue rectangle over 2 × 1 inches, the first one with a red picture in its right half.
constexpr QRgb ink = 0xFF4472C4;

QByteArray windowsMetafile()
{
    // The placing header: the key in two halves, a handle, the box 0, 0, 2880, 1440, then 1440
    // units per inch. That makes 2 × 1 inches, or 192 × 96 pixels at 96 dpi.
    QByteArray file = littleEndian(2, {0xCDD7, 0x9AC6, 0, 0, 0, 2880, 1440, 1440, 0, 0});
    // The header ends with the exclusive or of the ten 16-bit words before it, so this must run
    // before anything else is appended.
    quint32 sum = 0;
    for (int i = 0; i < file.size(); i += 2)
        sum ^= static_cast<uchar>(file[i]) | static_cast<uchar>(file[i + 1]) << 8;
    file += littleEndian(2, {sum});
    // The 18 bytes of the plain header: nine words long, one object, and 42 words as the longest
    // record. That 42 must follow the picture's record if it changes.
    file += littleEndian(2, {1, 9, 0x300, 0, 0, 1, 42, 0, 0});
    // A record starts with its length in 16-bit words, low half first, then its function.
    // Coordinates come in reverse, y before x, so the extent below reads 1440, 2880.
    file += littleEndian(2, {5, 0, 0x020B, 0, 0});                 // the window's origin
    file += littleEndian(2, {5, 0, 0x020C, 1440, 2880});           // and extent
    // Red lies in the lowest byte: the halves 0x7244 and 0x00C4 make 0x00C47244, which is the
    // colour of ink.
    file += littleEndian(2, {7, 0, 0x02FC, 0, 0x7244, 0x00C4, 0}); // a blue brush
    file += littleEndian(2, {4, 0, 0x012D, 0});                    // taken up
    file += littleEndian(2, {7, 0, 0x041B, 1440, 2880, 0, 0});     // the rectangle
    // 14 words here, 20 for the bitmap's header and 8 for its colours and rows give the 42 words
    // of the record. The target starts at x 1440, the middle of the window.
    file += littleEndian(2, {42, 0, 0x0F43, 0x20, 0xCC, 0, 2, 2, 0, 0, 1440, 1440, 0, 1440}); // the picture's place
    file += littleEndian(4, {40, 2, 2, 1 << 16 | 1, 0, 8, 0, 0, 0, 0}); // one bit deep; its colours aren't counted
    file += littleEndian(4, {0x00000000, 0x00FF0000, 0xC0, 0xC0});      // black, red; two red pixels in each row
    return file + littleEndian(2, {3, 0, 0});
}

QByteArray enhancedMetafile()
{
    // Records of this format start with their type and their length in bytes. The four lengths, 24
    // + 12 + 24 + 20, add up to the 80 bytes of records.
    const QByteArray records = littleEndian(4, {39, 24, 1, 0, 0x00C47244, 0}) // a blue brush
                               + littleEndian(4, {37, 12, 1})                 // taken up
                               + littleEndian(4, {43, 24, 0, 0, 192, 96})     // the rectangle
                               + littleEndian(4, {14, 20, 0, 16, 20});
    const auto size = static_cast<quint32>(88 + records.size());
    // 22 numbers make the 88 bytes of the header. The frame of 5080 × 2540 hundredths of a
    // millimetre gives 192 × 96 pixels, and 5 counts the header among the records.
    return littleEndian(4, {1,       88,   0, 0, 192, 96, 0, 0,    5080, 2540, 0x464D4520,
                            0x10000, size, 5, 2, 0,   0,  0, 1920, 1080, 508,  286}) +
           records;
}

} // namespace

TEST(Pictures, equalBytesAreOneAtom)
{
    const QByteArray bytes = encoded(colorful(30, 20), "png", 96);
    // This constructor copies, so the bytes are equal but lie at another address. The atom must
    // then be found by its digest, while the same array is found by its address.
    const QByteArray copy(bytes.constData(), bytes.size());
    const PictureAtomPtr atom = PictureAtom::fromData(bytes);
    EXPECT_EQ(atom, PictureAtom::fromData(bytes));
    EXPECT_EQ(atom, PictureAtom::fromData(copy));
    EXPECT_EQ(atom->digest().size(), 16);
    EXPECT_NE(atom, PictureAtom::fromImage(colorful(31, 20)));
    EXPECT_FALSE(PictureAtom::fromData({}));

    std::vector<std::thread> workers;
    for (int i = 0; i < 8; ++i)
        workers.emplace_back([&] {
            for (int turn = 0; turn < 50; ++turn) {
                // Three widths for eight threads: they keep asking for the same three contents at
                // once, which exercises the registry's lookups and insertions under contention.
                const PictureAtomPtr own = PictureAtom::fromImage(colorful(10 + turn % 3, 10));
                EXPECT_FALSE(own->image().toImage().isNull());
                // One atom is unpacked by all the workers together, in four sizes.
                EXPECT_FALSE(atom->image().toImage({5 + turn % 4, 5}).isNull());
            }
        });
    for (std::thread& worker : workers)
        worker.join();
}

TEST(Pictures, headersTellMeasuresAndKind)
{
    struct Case {
        const char* format;
        int type;
        double dpi;
    };
    // The last case has no resolution, so its natural size falls back to 96 dpi: 300 * 72 / 96 =
    // 225 points. At 150 dpi the same pixels give 144.
    for (const Case& one :
         {Case{"png", 6, 150}, Case{"jpeg", 5, 300}, Case{"bmp", 7, 72}, Case{"tiff", 9, 200}, Case{"webp", 9, 0}}) {
        const PictureAtomPtr atom = PictureAtom::fromData(encoded(colorful(300, 150), one.format, one.dpi));
        ASSERT_TRUE(atom) << one.format;
        EXPECT_EQ(atom->type(), one.type) << one.format;
        EXPECT_EQ(atom->image().orgWidth(), 300) << one.format;
        EXPECT_EQ(atom->image().orgHeight(), 150) << one.format;
        EXPECT_NEAR(atom->image().originalDpiX(), one.dpi, 0.6) << one.format;
        EXPECT_NEAR(atom->naturalSize().width(), 300 * 72 / (one.dpi > 0 ? one.dpi : 96), 0.6) << one.format;
        EXPECT_EQ(atom->image().toImage().size(), QSize(300, 150)) << one.format;
    }
    // The height is missing and comes from the view box: 1in is 96 pixels, and 96 * 5 / 10 = 48.
    const PictureAtomPtr drawing = PictureAtom::fromData(
        "<?xml version='1.0'?><svg xmlns='http://www.w3.org/2000/svg' width='1in' viewBox='0 0 10 5'/>");
    EXPECT_EQ(drawing->type(), 11);
    EXPECT_FALSE(drawing->image().isRasterImage());
    EXPECT_EQ(drawing->image().orgHeight(), 48);
    // Bytes that nobody can read still get an atom; it is the image in it that is null.
    EXPECT_TRUE(PictureAtom::fromData("no picture at all")->image().isNull());
}

TEST(Pictures, pngsMayLackTheirLastChunk)
{
    const QImage image = colorful(30, 20);
    const QByteArray whole = encoded(image, "png", 96);
    // The closing chunk of a png has no data and takes 12 bytes: length, name and checksum. Two
    // null images would be equal too, hence the second expectation.
    EXPECT_EQ(ovpt::VariantImage::fromRawData(whole.chopped(12)).toImage(),
              ovpt::VariantImage::fromRawData(whole).toImage());
    EXPECT_FALSE(ovpt::VariantImage::fromRawData(whole.chopped(12)).toImage().isNull());
}

TEST(Pictures, damagedOnesAreOnlyUnreadable)
{
    QByteArray huge = encoded(colorful(8, 8), "png", 96);
    // Byte 16 is the highest one of the width. The image must be null from its header, before
    // memory for the pixels is asked for.
    huge[16] = 0x7F; // two billion pixels wide
    EXPECT_TRUE(ovpt::VariantImage::fromRawData(huge).isNull());
    for (const char* format : {"png", "jpeg", "bmp", "webp"}) {
        const QByteArray bytes = encoded(colorful(40, 40), format, 96);
        // Nothing is expected of the results here; the loops pass when cut or changed bytes are
        // survived.
        for (int length = 0; length < bytes.size(); length += 7)
            ovpt::VariantImage::fromRawData(bytes.left(length)).toImage();
        for (int place = 0; place < std::min(bytes.size(), 200); ++place) {
            QByteArray changed = bytes;
            changed[place] = static_cast<char>(~changed[place]);
            const ovpt::VariantImage image = ovpt::VariantImage::fromRawData(changed);
            // Changed bytes may announce huge measures. The product is taken in 64 bits, and
            // pictures of a million pixels or more aren't unpacked, which bounds the time and
            // memory of the test.
            if (qint64(image.orgWidth()) * image.orgHeight() < 1'000'000)
                image.toImage();
        }
    }
}

TEST(Pictures, drawingsReadNothingFromOutside)
{
    const QTemporaryDir folder;
    const QString secret = folder.filePath(QStringLiteral("secret.png"));
    QImage image(20, 20, QImage::Format_RGB32);
    image.fill(red);
    ASSERT_TRUE(image.save(secret));
    QFile sheet(folder.filePath(QStringLiteral("sheet.css")));
    ASSERT_TRUE(sheet.open(QIODevice::WriteOnly));
    sheet.write("rect { fill: #ff0000 }");
    sheet.close();
    const QByteArray path = secret.toUtf8();
    const QByteArray data = encoded(image, "png", 96).toBase64();
    const QByteArray place = " width='20' height='20'";

    // The same red picture is drawn when it is embedded. Without this proof the transparent pixels
    // below could just mean that images aren't drawn at all.
    EXPECT_EQ(drawn(svg("<image xlink:href='data:image/png;base64," + data + "'" + place + "/>")).pixel(10, 10), red);
    // A plain path, a file address, and a path within an embedded svg, which has to be held to the
    // same rule as the outer one.
    for (const QByteArray& content :
         {QByteArray("<image xlink:href='" + path + "'" + place + "/>"),
          QByteArray("<image href='file://" + path + "'" + place + "/>"),
          QByteArray("<image xlink:href='data:image/svg+xml;base64," +
                     svg("<image xlink:href='" + path + "'" + place + "/>").toBase64() + "'" + place + "/>")})
        EXPECT_EQ(qAlpha(drawn(svg(content)).pixel(10, 10)), 0) << content.constData();
    const QByteArray styled =
        "<?xml-stylesheet type='text/css' href='" + sheet.fileName().toUtf8() + "'?>" + svg("<rect" + place + "/>");
    // Black is the default fill of svg; red would show that the style sheet was read.
    EXPECT_EQ(drawn(styled).pixel(10, 10), 0xFF000000);
}

TEST(Pictures, drawingsCantKeepThePainterBusy)
{
    QByteArray multiplied = "<g id='a0'><rect width='1' height='1'/></g>";
    // Each group uses the one before it twice, so a40 stands for 2^40 rectangles although the text
    // stays short.
    for (int i = 0; i < 40; ++i)
        for (const char* part : {"<g id='a%2'>", "<use xlink:href='#a%1'/>", "<use xlink:href='#a%1'/>", "</g>"})
            multiplied += QString::fromLatin1(part)
                              .replace("%1", QString::number(i))
                              .replace("%2", QString::number(i + 1))
                              .toLatin1();
    const QByteArray deep = QByteArray("<g>").repeated(100'000) + QByteArray("</g>").repeated(100'000);
    const QByteArray circle = "<g id='a'><use xlink:href='#b'/></g><g id='b'><use xlink:href='#a'/></g>";
    const QByteArray entities =
        "<!DOCTYPE svg [<!ENTITY a 'aaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaa'><!ENTITY b '&a;&a;&a;&a;&a;&a;&a;&a;&a;'>"
        "<!ENTITY c '&b;&b;&b;&b;&b;&b;&b;&b;&b;&b;&b;&b;&b;&b;&b;&b;'>]>" +
        svg("<text>&c;&c;&c;&c;</text>");
    EXPECT_TRUE(drawn(svg(multiplied)).isNull());
    EXPECT_TRUE(drawn(svg(circle)).isNull());
    EXPECT_TRUE(drawn(entities).isNull());
    // Depth alone is no reason to refuse: 100,000 nested groups without any repetition must still
    // be drawn.
    EXPECT_FALSE(drawn(svg(deep + "<rect width='20' height='20' fill='red'/>")).isNull());
}

TEST(Pictures, metafilesAreDrawnByTheirConverter)
{
    for (const auto& [format, bytes] : {std::pair("wmf", windowsMetafile()), std::pair("emf", enhancedMetafile())}) {
        const PictureAtomPtr atom = PictureAtom::fromData(bytes);
        EXPECT_EQ(atom->format(), format);
        EXPECT_EQ(atom->image().orgWidth(), 192) << format;
        const QImage image = atom->image().toImage();
        ASSERT_FALSE(image.isNull()) << format;
        EXPECT_EQ(image.pixel(48, 48), ink) << format;
        // The format is a plain character pointer here; the QByteArray makes this a comparison of
        // text and not of addresses.
        EXPECT_EQ(image.pixel(144, 48), format == QByteArray("wmf") ? red : ink) << format;
        EXPECT_EQ(convertBlipToPng(atom)->type(), PictureAtom::Png);
        // 95 bytes end one byte before the wmf's rectangle is complete, and within the first
        // record after the emf's header.
        EXPECT_TRUE(PictureAtom::fromData(bytes.left(95))->image().toImage().isNull()) << format;
    }
}

TEST(Pictures, smallerVersionsKeepTheKind)
{
    const PictureAtomPtr photo = PictureAtom::fromData(encoded(colorful(800, 600), "jpeg", 300));
    // 800 * 72 / 200 = 288, above the limit of 200. The next size gives 800 * 72 / 288 = 200,
    // which isn't above it.
    EXPECT_TRUE(CanDecreaseDPI(*photo, {200, 150}));  // 288 dpi
    EXPECT_FALSE(CanDecreaseDPI(*photo, {288, 216})); // 200 dpi
    const PictureAtomPtr small = PictureAtom::fromBitmap(
        photo->type(), photo->image().generateRasterImage(ovpt::chooseSystem(0), {400, 300}), photo);
    ASSERT_TRUE(small);
    EXPECT_EQ(small->type(), PictureAtom::Jpeg);
    EXPECT_EQ(small->image().orgWidth(), 400);
    EXPECT_LT(small->data().size(), photo->data().size());
}

TEST(Pictures, cropsShowTheRestOverTheWholeTarget)
{
    // Blue up to x 49, red from 50 to 149, then blue again.
    QImage quarters(200, 100, QImage::Format_RGB32);
    quarters.fill(Qt::blue);
    for (int x = 50; x < 150; ++x)
        for (int y = 0; y < 100; ++y)
            quarters.setPixel(x, y, red);
    const ovpt::VariantImage image(quarters);
    ovpt::ImagePainter painter({100, 100});
    // A quarter off the left and the right leaves just the red part, stretched over the target.
    // Uncropped, x 2 and x 47 would fall on blue.
    painter.drawImage(image, {0, 0, 50, 100}, {0.25, 0, 0.25, 0});
    // Half the height is added above and below, so the picture fills the middle half of the
    // target, y 25 to 75.
    painter.drawImage(image, {50, 0, 50, 100}, {0, -0.5, 0, -0.5});
    painter.end();
    EXPECT_EQ(painter.image().pixel(2, 50), red);
    EXPECT_EQ(painter.image().pixel(47, 50), red);
    EXPECT_EQ(painter.image().pixel(52, 50), 0xFF0000FF);
    EXPECT_EQ(qAlpha(painter.image().pixel(75, 10)), 0); // a margin where the crop is negative
}

TEST(Pictures, makeRoomForOthersWhenManyAreKept)
{
    const std::weak_ptr<const PictureAtom> lately = PictureAtom::fromData(pngOf(plainImage(Qt::cyan, 43, 31)));
    // Zeros after the end of the png make each one cost about 40 MB. Three fit in the store's 128
    // MB; the fourth pushes out what was used longest ago, first of all the small one.
    for (int i = 0; i < 4; ++i)
        PictureAtom::fromData(pngOf(plainImage(Qt::cyan, 200 + i, 31)) + QByteArray(40 << 20, '\0'));
    EXPECT_TRUE(lately.expired());
    // Frees the large ones that are still kept, so that later tests don't carry them.
    letKeptPicturesGo();
}

TEST(Pictures, stayUnpackedUntilTheirDeckCloses)
{
    // The pointer returned ends with this statement, so from here on the store of late ones is
    // what keeps the atom alive.
    const std::weak_ptr<const PictureAtom> lately = PictureAtom::fromData(pngOf(plainImage(Qt::cyan, 41, 31)));
    EXPECT_FALSE(lately.expired());
    for (int i = 1; i < 100; ++i) // somebody goes through the whole deck
        PictureAtom::fromData(pngOf(plainImage(Qt::cyan, 50 + i, 31)));
    EXPECT_FALSE(lately.expired());
    // The deck is new and shows none of these pictures; closing it must empty the store all the
    // same.
    DocumentCollection::instance().close(*DocumentCollection::instance().create());
    EXPECT_TRUE(lately.expired());
}
