#include "zenpando/beautify/apply/memory/grounds/ground_sets.h"

#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QCache>

#include <algorithm>
#include <bitset>
#include <vector>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int near = 30; // of 255; colours that pass for one

struct Ground {
    QImage seen;
    std::vector<QRgb> edge;  // a sheet may leave little of what it lies on
    QRgb mostly;             // the colour of its page
    std::bitset<4096> drawn; // colours of what is drawn there, and those next to them
    bool isDrawnOn;          // with lines and shapes, not with a band or a soft light
};

bool isWhite(QRgb pixel)
{
    constexpr int white = 235; // of 255
    return weakestChannel(pixel) > white;
}

// White margins are nobody's.
bool isDrawing(QRgb pixel, QRgb page)
{
    return !isWhite(pixel) && differenceBetween(pixel, page) > 2 * near;
}

size_t stepOf(int red, int green, int blue) // in sixteen steps for each channel
{
    return size_t(red) << 8 | size_t(green) << 4 | size_t(blue);
}

std::bitset<4096> colorsDrawnOn(const QImage& image, QRgb page)
{
    std::bitset<4096> exact, all;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            if (const QRgb pixel = image.pixel(x, y); isDrawing(pixel, page))
                exact.set(stepOf(qRed(pixel) / 16, qGreen(pixel) / 16, qBlue(pixel) / 16));
    for (int red = 0; red < 16; ++red)
        for (int green = 0; green < 16; ++green)
            for (int blue = 0; blue < 16; ++blue)
                for (int side = 0; side < 27 && exact.test(stepOf(red, green, blue)); ++side)
                    all.set(stepOf(std::clamp(red + side / 9 - 1, 0, 15), std::clamp(green + side / 3 % 3 - 1, 0, 15),
                                   std::clamp(blue + side % 3 - 1, 0, 15)));
    return all;
}

bool hasFineParts(const QImage& image)
{
    constexpr double least = 0.04; // of the page
    int edges = 0;
    for (int y = 1; y < image.height(); ++y)
        for (int x = 1; x < image.width(); ++x)
            edges += std::max(differenceBetween(image.pixel(x, y), image.pixel(x - 1, y)),
                              differenceBetween(image.pixel(x, y), image.pixel(x, y - 1))) > near;
    return edges > least * image.width() * image.height();
}

std::vector<QRgb> edgeOf(const QImage& small)
{
    std::vector<QRgb> edge;
    for (int y = 0; y < small.height(); ++y)
        for (int x = 0; x < small.width(); ++x)
            if (x == 0 || y == 0 || x == small.width() - 1 || y == small.height() - 1)
                edge.push_back(small.pixel(x, y));
    return edge;
}

const Ground& groundOf(const drawing::PictureAtom& picture)
{
    constexpr int mostKnown = 64;
    static QCache<QByteArray, Ground> known(mostKnown); // each slide asks for those of all others
    if (const Ground* ground = known.object(picture.digest()))
        return *ground;
    constexpr QSize size(320, 180), small(96, 54);
    const QImage image = picture.image().toImage(size).convertToFormat(QImage::Format_RGB32);
    const QRgb page = page_shares::mostFrequent(image).color;
    auto* ground = new Ground{image, edgeOf(picture.image().toImage(small).convertToFormat(QImage::Format_RGB32)), page,
                              colorsDrawnOn(image, page), hasFineParts(image)};
    known.insert(picture.digest(), ground);
    return *ground;
}

bool haveOneEdge(const Ground& one, const Ground& other)
{
    constexpr double most = 0.7;
    int alike = 0;
    for (size_t i = 0; i < std::min(one.edge.size(), other.edge.size()); ++i)
        alike += !isWhite(one.edge[i]) && differenceBetween(one.edge[i], other.edge[i]) <= near;
    return alike > most * double(one.edge.size());
}

// The same lines, though there are more of them behind a cover. A picture of something has colours of its own.
bool isDrawnInColorsOf(const Ground& one, const Ground& other)
{
    constexpr double mostly = 0.75;
    int drawn = 0, alike = 0;
    for (int y = 0; y < one.seen.height(); ++y)
        for (int x = 0; x < one.seen.width(); ++x)
            if (const QRgb pixel = one.seen.pixel(x, y); isDrawing(pixel, other.mostly)) {
                ++drawn;
                alike += other.drawn.test(stepOf(qRed(pixel) / 16, qGreen(pixel) / 16, qBlue(pixel) / 16));
            }
    return other.isDrawnOn && drawn > 0 && alike > mostly * drawn;
}

// Also a picture on the pages behind a slide that covers them.
drawing::PictureAtomPtr pictureBehind(_Slide& slide)
{
    constexpr double covering = 0.9; // of the page
    drawing::PictureAtomPtr picture;
    for (SlideBase* page = &slide; !picture && page->displayMasterShapes() != TriFalse && page->parentPage();) {
        page = page->parentPage();
        for (Shape* shape : page->shapes().range())
            if (shape->drawing().isPicture() && isShown(*shape) && page_shares::shareOfPage(*shape) > covering)
                picture = page_shares::pictureOf(shape->drawing());
    }
    return picture ? picture : page_shares::groundPictureOf(slide);
}

} // namespace

GroundSet::GroundSet(_Slide& slide)
    : m_slide(slide)
    , m_picture(pictureBehind(slide))
{
}

bool GroundSet::has(_Slide& other) const
{
    if (!m_picture)
        return false;
    const bool areOfPages = m_slide.followMasterBackground() == TriTrue && other.followMasterBackground() == TriTrue;
    if (areOfPages && other.layout() == m_slide.layout() &&
        other.displayMasterShapes() == m_slide.displayMasterShapes())
        return true; // like most slides of a long deck
    const drawing::PictureAtomPtr picture = pictureBehind(other);
    if (!picture || picture->digest() == m_picture->digest())
        return picture != nullptr;
    if (!areOfPages)
        return false;
    const Ground &ground = groundOf(*m_picture), &otherGround = groundOf(*picture);
    return haveOneEdge(ground, otherGround) || isDrawnInColorsOf(ground, otherGround);
}
