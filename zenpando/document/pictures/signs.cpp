/*
 * Sorts the pictures of a page into signs, banners, drawn lines, emblems and ornaments, by their
 * place and by their pixels. lookOf paints the visible part at a fixed width, measures its edges
 * and caches the result. showsSign and isSoft read that look, and isBanner, isDrawnLine,
 * isMereOrnament and isEmblem build on them. The tests at the edges of the page read the pixels of
 * a small copy instead. Thresholds are shares of the page or of a picture's side, so they hold for
 * pages of any size.
 */
#include "zenpando/document/pictures/signs.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/pictures/strewn_art.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/objectpicture.h"
#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/fill.h"

#include <QCache>

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

namespace
{

constexpr int seenWidth = 320; // in which pictures are looked at

// Scales the whole picture so that its visible part gets the wanted size, then cuts that part out.
// The crop must leave something in both directions, which lookOf sees to before it calls.
QImage seenPartOf(const drawing::Fill& picture, const QSize& size)
{
    constexpr double longest = 2048; // a small part of a large picture is looked at less closely
    const drawing::RelativeRectangle crop = picture.sourceRectangle();
    const QSizeF wanted(size.width() / (1 - crop.left - crop.right), size.height() / (1 - crop.top - crop.bottom));
    // With 0.45 cut off at the left and right, a part 320 wide needs a whole of 3200. That is
    // reduced by 0.64 to 2048, the part is cut out about 205 wide, and the last line enlarges it
    // to 320 again.
    const double scale = std::min(1.0, longest / std::max(wanted.width(), wanted.height()));
    const QSize whole = (scale * wanted).toSize();
    const QImage part = picture.blip()
                            .blipAtom()
                            ->image()
                            .toImageFor(whole)
                            .scaled(whole, Qt::IgnoreAspectRatio, Qt::SmoothTransformation)
                            .convertToFormat(QImage::Format_ARGB32_Premultiplied)
                            .copy(QRect(QPointF(crop.left * whole.width(), crop.top * whole.height()).toPoint(),
                                        (scale * QSizeF(size)).toSize().expandedTo({1, 1})));
    return scale < 1 ? part.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation) : part;
}

// The share of clear edges where they are closest. Letters have many, the outline of a disc or a bar has few.
double densestEdgesIn(const QImage& image)
{
    constexpr int sharp = 48; // of 255
    constexpr int side = 16;
    // Pixels outside the image read as transparent, so the border of an opaque picture counts as
    // an edge.
    const QRect whole = image.rect().adjusted(-1, -1, 1, 1); // with its own outline
    const auto pixel = [&](int x, int y) { return image.valid(x, y) ? image.pixel(x, y) : qRgba(0, 0, 0, 0); };
    const auto isEdge = [&](QRgb one, QRgb other) {
        // Alpha is compared as well, so that a shape on a transparent ground has an outline
        // whatever colour the transparent pixels hold.
        return std::max(differenceBetween(one, other), std::abs(qAlpha(one) - qAlpha(other))) > sharp;
    };
    int densest = 0;
    for (int top = whole.top(); top <= whole.bottom(); top += side)
        for (int left = whole.left(); left <= whole.right(); left += side) {
            int edges = 0;
            for (int y = top; y < top + side; ++y)
                for (int x = left; x < left + side; ++x)
                    edges += isEdge(pixel(x, y), pixel(x - 1, y)) || isEdge(pixel(x, y), pixel(x, y - 1));
            densest = std::max(densest, edges);
        }
    // Squares that hang over the right or lower end are divided by the full 256 too, so a narrow
    // remainder can't look dense.
    return double(densest) / (side * side);
}

struct Look {
    double densestEdges = 0;
    bool isStrewn = false;
    bool isGridOfDots = false;
};

// What can't be painted may be anything.
Look lookOf(const Shape& shape)
{
    constexpr int mostKnown = 256;
    constexpr double mostCut = 0.9;                   // of the picture
    static QCache<QByteArray, Look> known(mostKnown); // each slide asks
    const drawing::Fill picture = shownPictureOf(shape.drawing());
    const drawing::RelativeRectangle crop = picture.sourceRectangle();
    const QRectF frame = shape.frame();
    if (!picture.hasBlip() || !picture.blip().blipAtom() || frame.isEmpty() || crop.left + crop.right > mostCut ||
        crop.top + crop.bottom > mostCut)
        return {};
    // The height follows the frame and not the file, so a stretched picture is judged as
    // stretched: 200 by 50 points are looked at as 320 by 80. The limits keep extreme frames from
    // giving no rows or far too many.
    const QSize size(seenWidth, std::clamp(int(seenWidth * frame.height() / frame.width()), 1, 4 * seenWidth));
    // Whatever changes the painted pixels must be in the key. The width is constant, so the height
    // stands for the size.
    const QByteArray key = picture.blip().blipAtom()->digest() + QStringLiteral("%1 %2 %3 %4 %5")
                                                                     .arg(crop.left)
                                                                     .arg(crop.top)
                                                                     .arg(crop.right)
                                                                     .arg(crop.bottom)
                                                                     .arg(size.height())
                                                                     .toLatin1();
    if (const Look* look = known.object(key))
        return *look;
    const QImage seen = seenPartOf(picture, size);
    // An image that couldn't be painted gets the highest density, so it can pass for a sign and is
    // never soft.
    const Look look = seen.isNull() ? Look{1} : Look{densestEdgesIn(seen), isStrewn(seen), isGridOfDots(seen)};
    // The cache owns the new copy and may drop it later, so callers get a value and no pointer.
    known.insert(key, new Look(look));
    return look;
}

// Some programs write pictures as boxes that a picture fills.
bool isFilledByPicture(const drawing::AbstractShape& shape)
{
    // Real pictures get an empty fill here and so answer false; showsSign asks about them
    // separately.
    const drawing::Fill fill = shape.isPicture() ? drawing::Fill() : shape.ownFill();
    return fill.hasBlip() && fill.isStretched();
}

} // namespace

drawing::Fill shownPictureOf(const drawing::AbstractShape& shape)
{
    // An object without a stored picture falls through to the shape's own.
    const drawing::PictureAtomPtr ofObject = shape.isEmbeddedObject() ? shape.storedPicture() : nullptr;
    return ofObject ? drawing::Fill::picture(ofObject) : shape.picture();
}

HRESULT setShownPicture(drawing::AbstractShape& shape, const drawing::Fill& picture)
{
    return shape.isEmbeddedObject() ? setObjectPicture(shape.api(), picture.blip().blipAtom())
                                    : shape.setPicture(picture);
}

// Place and size are checked before lookOf, which has to paint the picture when the cache doesn't
// know it.
bool showsSign(const Shape& shape)
{
    constexpr double smallest = 0.001, largest = 0.3; // of the page
    constexpr double mostHidden = 0.05;               // of the picture, beyond the page
    constexpr double slimmest = 30;                   // more is a rule
    constexpr double denseAsLetters = 0.2;
    const drawing::AbstractShape& drawn = shape.drawing();
    if (shape.isPlaceholder() || (!drawn.isPicture() && !drawn.isEmbeddedObject() && !isFilledByPicture(drawn)))
        return false;
    const QRectF page({}, shape.page().size()), frame = shape.frame(), seen = frame & page;
    const double area = frame.width() * frame.height(), seenArea = seen.width() * seen.height();
    const double share = seenArea / (page.width() * page.height());
    // An empty frame has a share of 0 and ends here. On a page of 960 by 540, the seen area must
    // lie between 518 and 155520 square points.
    if (share <= smallest || share >= largest || seenArea < (1 - mostHidden) * area ||
        frame.width() >= slimmest * frame.height() || frame.height() >= slimmest * frame.width())
        return false;
    const Look look = lookOf(shape);
    // More than 0.2 takes at least 52 edge pixels in one square, which the two sides of a single
    // bar, 32, don't reach.
    return look.densestEdges > denseAsLetters && !look.isStrewn;
}

// Looks at the whole image without any crop, and asks for more than showsSign does: 98 of 256
// pixels. A null image has no edges and gives false.
bool showsLetters(const QImage& picture)
{
    constexpr double denseAsSmallWords = 0.38;
    const QImage small =
        picture.scaledToWidth(seenWidth, Qt::SmoothTransformation).convertToFormat(QImage::Format_ARGB32_Premultiplied);
    return densestEdgesIn(small) > denseAsSmallWords && !isOfLongLines(small);
}

// The limits of showsSign apply on top. On a page of 960 by 540, lowest asks for 21.6 points, but
// a banner 960 wide must be higher than 32, since thirty times as wide as high is too slim for a
// sign.
bool isBanner(const Shape& shape)
{
    constexpr double narrowest = 0.8, lowest = 0.04, nearEdge = 0.02; // of the page
    const QSizeF page = shape.page().size();
    const QRectF frame = shape.frame();
    const bool isAtEdge = frame.top() < nearEdge * page.height() || frame.bottom() > (1 - nearEdge) * page.height();
    return isAtEdge && frame.width() >= narrowest * page.width() && frame.height() >= lowest * page.height() &&
           shape.rotation() == 0 && showsSign(shape);
}

bool isDrawnLine(const Shape& shape)
{
    constexpr double narrowest = 0.8, highest = 0.05; // of the page
    const QSizeF page = shape.page().size();
    const QRectF frame = shape.frame();
    const drawing::PictureAtomPtr atom =
        shape.drawing().isPicture() ? shape.drawing().picture().blip().blipAtom() : nullptr;
    return atom && frame.width() >= narrowest * page.width() && frame.height() < highest * page.height() &&
           isSeeThrough(smallCopyOf(*atom)) && !isSoft(shape);
}

// Less than 0.03 means at most 7 edge pixels in any square. An opaque picture can't be soft, as
// its own border already gives more.
bool isSoft(const Shape& picture)
{
    constexpr double few = 0.03;
    return lookOf(picture).densestEdges < few;
}

// Touching is enough: the page is drawn in by a point, so a frame that starts at 0 already lies
// beyond it. One upright and one level edge must both be reached.
bool fillsCorner(const Shape& picture)
{
    constexpr double near = 1; // points
    const drawing::PictureAtomPtr atom = picture.drawing().picture().blip().blipAtom();
    const QRectF frame = picture.frame();
    const QRectF inner = QRectF({}, picture.page().size()).adjusted(near, near, -near, -near);
    return (frame.left() < inner.left() || frame.right() > inner.right()) &&
           (frame.top() < inner.top() || frame.bottom() > inner.bottom()) && atom && !isSeeThrough(smallCopyOf(*atom));
}

bool isCutByPage(const Shape& picture)
{
    constexpr double near = 1;    // points
    constexpr double least = 0.2; // of a side
    constexpr int painted = 60;   // of 255
    const QRectF frame = picture.frame();
    const QRectF inner = QRectF({}, picture.page().size()).adjusted(near, near, -near, -near);
    const drawing::Fill shown = picture.drawing().picture();
    const drawing::PictureAtomPtr atom = shown.blip().blipAtom();
    // A frame that stays clear of the edges leaves the image null, which ends the function two
    // lines on without reading pixels.
    const QImage whole = atom && !inner.contains(frame) ? smallCopyOf(*atom) : QImage();
    // The crop is applied first, so that the outermost rows and columns are those seen on the page
    // and not those of the file.
    const QImage seen = whole.copy(shown.sourceRectangle().appliedTo(QRectF(whole.rect())).toRect() & whole.rect());
    if (seen.isNull() || !isSeeThrough(seen))
        return false;
    // Takes a strip one pixel wide. In a column of 100 pixels, more than 20 must be painted.
    const auto runsOff = [&](const QRect& side) {
        int count = 0;
        for (int y = side.top(); y <= side.bottom(); ++y)
            for (int x = side.left(); x <= side.right(); ++x)
                count += qAlpha(seen.pixel(x, y)) > painted;
        return count > least * side.width() * side.height();
    };
    const int right = seen.width() - 1, bottom = seen.height() - 1;
    return (frame.left() < inner.left() && runsOff({0, 0, 1, bottom + 1})) ||
           (frame.top() < inner.top() && runsOff({0, 0, right + 1, 1})) ||
           (frame.right() > inner.right() && runsOff({right, 0, 1, bottom + 1})) ||
           (frame.bottom() > inner.bottom() && runsOff({0, bottom, right + 1, 1}));
}

// The page cuts it at both of its edges, and it ends in plain ground.
static bool growsOutOfCorner(const Shape& picture)
{
    constexpr int seen = 24;                       // of 255
    constexpr double leastCut = 0.2, rough = 0.02; // of a side
    // This also makes sure that the atom exists, which the next line relies on.
    if (!fillsCorner(picture))
        return false;
    const QImage image = smallCopyOf(*picture.drawing().picture().blip().blipAtom());
    const QSizeF page = picture.page().size();
    const QPointF middle = picture.frame().center();
    const int right = image.width() - 1, bottom = image.height() - 1;
    // The half of the page in which the middle lies decides which sides are the outer ones. At the
    // bottom left of an image of 100 by 60, column is 0 and row is 59, so the ground is read at
    // the opposite corner, (99, 0).
    const int column = middle.x() < page.width() / 2 ? 0 : right, row = middle.y() < page.height() / 2 ? 0 : bottom;
    const QRgb ground = image.pixel(right - column, bottom - row);
    const auto inkAlong = [&](const QRect& side) {
        double ink = 0;
        for (int y = side.top(); y <= side.bottom(); ++y)
            for (int x = side.left(); x <= side.right(); ++x)
                ink += differenceBetween(image.pixel(x, y), ground) > seen;
        return ink / (side.width() * side.height());
    };
    // The two outer sides must carry ink and the two inner ones hardly any, so a photo that runs
    // on to its inner sides fails.
    return inkAlong({column, 0, 1, bottom + 1}) > leastCut && inkAlong({0, row, right + 1, 1}) > leastCut &&
           inkAlong({right - column, 0, 1, bottom + 1}) < rough && inkAlong({0, bottom - row, right + 1, 1}) < rough;
}

bool isMereOrnament(const Shape& picture)
{
    return isSoft(picture) || lookOf(picture).isGridOfDots || growsOutOfCorner(picture);
}

bool isBesideEmblem(const QRectF& words, const Shape& emblem)
{
    const QRectF frame = emblem.frame();
    // One of the two differences is the distance and the other is negative. For an emblem from 100
    // to 150 and words from 170 to 400 they are 20 and -300. When both overlap sideways the larger
    // one is negative too, and gap >= 0 turns it down.
    const double gap = std::max(words.left() - frame.right(), frame.left() - words.right());
    return gap >= 0 && gap < frame.width() && words.height() < frame.height() && words.top() < frame.center().y() &&
           words.bottom() > frame.top();
}

// Holds only on layouts, and only beside a placeholder that isn't the title. On a page of 960 by
// 540 the area must lie between 2592 and 41472 square points, so 60 by 60 fits and 40 by 40
// doesn't.
bool isEmblem(const Shape& picture)
{
    constexpr double smallest = 0.005, largest = 0.08; // of the page
    SlideBase& page = picture.page();
    const QRectF frame = picture.frame();
    const double share = frame.width() * frame.height() / (page.size().width() * page.size().height());
    return page.kind() == PageKind::Layout && picture.drawing().isPicture() && !picture.isPlaceholder() &&
           share > smallest && share < largest && QRectF({}, page.size()).contains(frame) && !isLogo(picture) &&
           !isMereOrnament(picture) && std::ranges::any_of(page.shapes().range(), [&](const Shape* words) {
               return words->isPlaceholder() && !words->isTitle() && isBesideEmblem(words->frame(), picture);
           });
}

} // namespace BEAUTIFYDOCUMENT
