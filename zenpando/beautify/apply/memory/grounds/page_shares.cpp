/*
 * Measures pictures, colours and ornaments on small copies of pictures and small paintings of
 * slides, where a loop over the pixels costs little. Whether a picture is a photo or a drawing
 * rests on how much its brightness varies, and a page of its own on how much of the slide such a
 * picture covers. Shares of colours come from counting pixels. Ornaments are counted by
 * ornamentsOn before and after a change, and areOrnamentsLost compares the two counts.
 */
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/pictures/signs.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/slidepainter.h"

#include <QPainter>

#include <algorithm>
#include <map>

using namespace BEAUTIFYDOCUMENT;

namespace page_shares
{

drawing::PictureAtomPtr pictureOf(const drawing::AbstractShape& shape)
{
    // The shown picture comes first, and the fill is asked only where there is none. The result is
    // null if neither has a picture.
    const drawing::PictureAtomPtr own = originalOf(shownPictureOf(shape).blip().blipAtom());
    return own || !shape.api().fill().hasBlip() ? own : shape.api().fill().blip().blipAtom();
}

// Works out the variance as the mean of the squares less the square of the mean. Half the pixels
// at 110 and half at 130 give 14500 - 14400 = 100, which is plain, while 100 and 140 give 400,
// above the limit of 225. An empty image is plain, which also keeps count from dividing by zero.
static bool isPlain(const QImage& image)
{
    constexpr double plain = 15; // deviation of the brightness, of 255
    double sum = 0, squares = 0;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x) {
            const double gray = qGray(image.pixel(x, y));
            sum += gray;
            squares += gray * gray;
        }
    const double count = double(image.width()) * image.height();
    return count == 0 || squares / count - sum / count * sum / count <= plain * plain;
}

bool isPhoto(const drawing::PictureAtom& picture)
{
    const QImage image = smallCopyOf(picture);
    const QImage withoutRim = image.copy(image.rect().adjusted(1, 1, -1, -1)); // which many programs leave half clear
    // A picture without pixels is plain, so it is no photo.
    return !isSeeThrough(withoutRim) && !isPlain(image);
}

bool isPhotoOrDrawing(const drawing::PictureAtom& picture)
{
    const QImage image = smallCopyOf(picture);
    QImage page(image.size(), QImage::Format_RGB32);
    page.fill(Qt::white);
    // Clear black has the same brightness as black ink, so isPlain would see no difference between
    // letters and their clear ground until both lie on white. The painter is a temporary, so it
    // has ended before the page is read.
    QPainter(&page).drawImage(0, 0, image);
    return !isPlain(page);
}

bool isTexture(const drawing::Fill& fill, const QSizeF& room)
{
    constexpr double most = 0.5; // of the room's sides
    if (!fill.hasBlip() || fill.isStretched())
        return false;
    const QSizeF tile = fill.blip().blipAtom()->naturalSize();
    // Both sides have to be small. In a room of 960 by 540 a tile of 100 by 100 passes, while one
    // of 300 by 300 fails, as 300 isn't below 270.
    return tile.width() * fill.tileHorizontalRatio() < most * room.width() &&
           tile.height() * fill.tileVerticalRatio() < most * room.height();
}

double shareOfPage(Shape& shape)
{
    const QSizeF page = shape.page().size();
    const QRectF frame = theme_color::hasPaper(shape) ? theme_color::frameWithoutPaper(shape) : seenFrame(shape);
    // What hangs over the edge of the page doesn't count: a shape of 480 by 540 that is half
    // outside a page of 960 by 540 has a share of 0.25. An empty page leaves nothing seen, so the
    // division isn't reached.
    const QRectF seen = frame & QRectF({}, page);
    return seen.isEmpty() ? 0 : seen.width() * seen.height() / (page.width() * page.height());
}

drawing::PictureAtomPtr groundPictureOf(_Slide& slide)
{
    const drawing::Fill ground = pageOfGround(slide).background().item(1)->fill();
    return ground.hasBlip() ? ground.blip().blipAtom() : nullptr;
}

bool hasPageOfItsOwn(_Slide& slide)
{
    constexpr double nearly = 0.9;
    const auto fillsPage = [](const drawing::AbstractShape* leaf) {
        return pictureOf(*leaf) && shareOfPage(leaf->api()) > nearly;
    };
    // The flag is asked first, since groundPictureOf also finds a picture that the slide merely
    // inherits. Leaves are measured by area: 912 by 540 on a page of 960 by 540 is 0.95 and fills
    // it, 912 by 500 is 0.88 and doesn't.
    return (slide.followMasterBackground() != TriTrue && groundPictureOf(slide)) ||
           std::ranges::any_of(collectSlideShapes(slide.shapes(), Collect::Leaves), fillsPage);
}

double shareOf(const QImage& seen, bool (*isMeant)(QRgb pixel))
{
    int count = 0;
    for (int y = 0; y < seen.height(); ++y)
        for (int x = 0; x < seen.width(); ++x)
            count += isMeant(seen.pixel(x, y));
    return seen.isNull() ? 0 : double(count) / (double(seen.width()) * seen.height());
}

bool isLight(QRgb pixel)
{
    // Brightness from 100 to 200 is neither light nor dark. Green weighs most in qGray and blue
    // least: pure yellow comes to 215 and is light, pure red to 87 and is dark.
    return qGray(pixel) > 200;
}

bool isDark(QRgb pixel)
{
    return qGray(pixel) < 100;
}

bool isMostlyDark(const QImage& seen)
{
    constexpr double mostly = 0.5;
    return shareOf(seen, isDark) > mostly;
}

double brightnessOf(_Slide& slide)
{
    const QImage seen = drawing::paintSlide(slide, smallPage, {.paintsText = false});
    std::vector<int> grays;
    for (int y = 0; y < seen.height(); ++y)
        for (int x = 0; x < seen.width(); ++x)
            grays.push_back(qGray(seen.pixel(x, y)));
    std::ranges::sort(grays);
    // The median is a brightness that the page really has. With 300 white and 276 black pixels it
    // is 255, where the mean would be about 133.
    return grays.empty() ? 0 : grays[grays.size() / 2];
}

ColorShare mostFrequent(const QImage& art, int darkest)
{
    std::map<QRgb, int> colors;
    for (int y = 0; y < art.height(); ++y)
        for (int x = 0; x < art.width(); ++x)
            if (qGray(art.pixel(x, y)) >= darkest)
                ++colors[art.pixel(x, y) & 0xfff8f8f8];
    const auto most = std::ranges::max_element(colors, {}, [](const auto& one) { return one.second; });
    // The share is of the whole picture, including pixels that were too dark to count. With
    // nothing counted, colour and share are both 0.
    return most == colors.end() ? ColorShare{}
                                : ColorShare{most->first, double(most->second) / art.width() / art.height()};
}

Ornaments ornamentsOn(_Slide& slide, bool countsOwnShapes)
{
    constexpr QSize size(96, 54);
    constexpr int visible = 6, clear = 40; // of 255
    const QImage page = drawing::paintSlide(slide, size, {.paintsText = false, .paintsOwnShapes = countsOwnShapes});
    const auto differ = [](QRgb one, QRgb other, int least) { return differenceBetween(one, other) > least; };
    const QRgb ground = mostFrequent(page).color;
    Ornaments found;
    // Rows and columns start at 1, because each pixel is compared with its left and upper
    // neighbours. A plain band over the lowest 10 rows gives an area of 95 * 10 = 950 and 95
    // edges, those along its top.
    for (int y = 1; y < page.height(); ++y)
        for (int x = 1; x < page.width(); ++x) {
            const QRgb pixel = page.pixel(x, y);
            found.area += differ(pixel, ground, clear);
            found.edges += differ(pixel, page.pixel(x - 1, y), visible) || differ(pixel, page.pixel(x, y - 1), visible);
        }
    return found;
}

bool areOrnamentsLost(const Ornaments& before, const Ornaments& present)
{
    constexpr double muchLess = 0.4;
    constexpr int fewEdges = 60, smallArea = 400; // of some 5000 pixels
    // One of the two losses is enough. An area of 950 is lost below 380, while 60 edges or fewer
    // before the change are too few to tell by.
    return (before.edges > fewEdges && present.edges < muchLess * before.edges) ||
           (before.area > smallArea && present.area < muchLess * before.area);
}

} // namespace page_shares
