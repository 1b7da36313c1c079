/*
 * Puts a fill with a margin behind a picture by changing its frame and shifting its crop to match,
 * and takes it away again. growTo does this for layPaper and layCard, and notes the rim in a tag
 * as shares of the new frame. frameWithoutPaper works the former frame out from that tag, and
 * takePaperAway sets it. Fill, frame, geometry and tags belong together, so a change to how paper
 * is laid needs its counterpart in the taking away.
 */
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/painted_shapes.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/theme/colour/engine/pictures/picture_halos.h"

#include "host/document/pictureformat.h"
#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <cmath>

using drawing::Color;
using drawing::Fill;
using drawing::Geometry2D;
using drawing::RelativeRectangle;

namespace theme_color
{

namespace
{

// How far the paper reaches beyond the former frame, in shares of its own sides.
const QString rimTag = QStringLiteral("paperRim");
// Tells a card from other paper. hasPaper doesn't look for it or for the card's white fill; it
// knows a card by the rim tag that growTo adds.
const QString cardTag = QStringLiteral("lightCard");

constexpr int seen = 20;       // of 255
// In gapAround a neighbour that overlaps by less than this still counts as beside the picture.
constexpr double touching = 2; // points

// What is seen of the picture stays where it is, as large.
RelativeRectangle cropWithin(Shape& shape, const QRectF& frame)
{
    const QRectF former = shape.frame();
    RelativeRectangle crop = PictureFormat(&shape).sourceRectangle();
    // The share of the picture that one point of the frame shows. An uncropped frame 100 wide has
    // 0.01, so 10 points more on the left make the crop there -0.1, which is an empty rim. The
    // frame must have a width and a height.
    const double perWidth = (1 - crop.left - crop.right) / former.width();
    const double perHeight = (1 - crop.top - crop.bottom) / former.height();
    crop.left += (frame.left() - former.left()) * perWidth;
    crop.right += (former.right() - frame.right()) * perWidth;
    crop.top += (frame.top() - former.top()) * perHeight;
    crop.bottom += (former.bottom() - frame.bottom()) * perHeight;
    constexpr double noise = 5e-5; // else a picture would come back a little softer
    for (double* side : {&crop.left, &crop.top, &crop.right, &crop.bottom})
        *side = std::abs(*side) < noise ? 0 : *side;
    return crop;
}

void setFrameAround(Shape& shape, const QRectF& frame)
{
    Fill picture = shape.drawing().picture();
    // Must come before setFrame, since the crop is worked out from the frame that the shape still
    // has.
    picture.setSourceRectangle(cropWithin(shape, frame));
    picture.setStretchRectangle({});
    shape.drawing().setPicture(picture);
    shape.setFrame(frame);
}

// What has been cut off a picture isn't seen on its rim.
void keepCut(Shape& shape, const RelativeRectangle& cut, const RelativeRectangle& rim)
{
    // Where a side was cropped, a wider frame would only lower its crop and show again what was
    // cut off. With 0.2 cut on the left of a frame 100 wide, 10 points more would leave 0.12.
    // There the old crop is put back, and the rim becomes an inset of 10/110 instead. Sides
    // without a cut or without a rim keep what setFrameAround gave them.
    Fill picture = shape.drawing().picture();
    RelativeRectangle crop = picture.sourceRectangle(), inset;
    for (double RelativeRectangle::*side :
         {&RelativeRectangle::left, &RelativeRectangle::top, &RelativeRectangle::right, &RelativeRectangle::bottom})
        if (cut.*side > 0 && rim.*side > 0) {
            crop.*side = cut.*side;
            inset.*side = rim.*side;
        }
    picture.setSourceRectangle(crop);
    picture.setStretchRectangle(inset);
    shape.drawing().setPicture(picture);
}

// Cut and rim are taken first, as setFrameAround changes what both are read from. The new frame
// may also be smaller than the former one; the shares are then negative, and keepCut leaves those
// sides alone.
void growTo(Shape& picture, const QRectF& frame)
{
    const QRectF former = picture.frame();
    const RelativeRectangle cut = picture.drawing().picture().sourceRectangle();
    const RelativeRectangle rim{
        (former.left() - frame.left()) / frame.width(), (former.top() - frame.top()) / frame.height(),
        (frame.right() - former.right()) / frame.width(), (frame.bottom() - former.bottom()) / frame.height()};
    setFrameAround(picture, frame);
    keepCut(picture, cut, rim);
    QStringList shares;
    // The order of left, top, right and bottom is the one in which frameWithoutPaper reads them.
    for (const double share : {rim.left, rim.top, rim.right, rim.bottom})
        shares << QString::number(share, 'g', 12);
    picture.tags().add(rimTag, shares.join(u' '));
}

Geometry2D roundedBox(const QRectF& frame, double radius)
{
    Geometry2D form("roundRect");
    // In 100000ths of the shorter side: a radius of 8 on a box of 200 by 100 gives 8000.
    form.setAdjust("adj", qRound(100000 * radius / std::min(frame.width(), frame.height())));
    return form;
}

// Round corners would cut into a drawing that runs from one side to the other.
bool isAsWideAsPage(const QRectF& frame, const QSizeF& page)
{
    constexpr double near = 0.5; // points
    return frame.left() < near && frame.right() > page.width() - near;
}

} // namespace

// growTo reckons along the sides of the page and overwrites the stretch rectangle, and taking the
// paper away leaves a plain rectangle. A picture that is turned, flipped, inset or in another form
// would not get back what it had.
bool canHaveRim(const Shape& shape)
{
    const Fill picture = shape.drawing().picture();
    return shape.drawing().geometry() == Geometry2D(Geometry2D::rectangleType) && shape.rotation() == 0 &&
           !shape.drawing().isFlippedHorizontally() && !shape.drawing().isFlippedVertically() &&
           picture.isStretched() && picture.stretchRectangle().isNull() && !shape.drawing().effects().softEdge;
}

bool isRound(const QImage& image, const QRectF& paintedPart)
{
    constexpr double near = 0.04, pole = 0.1; // of its sides; there the outline runs across
    const QRectF disc(paintedPart.left() * image.width(), paintedPart.top() * image.height(),
                      paintedPart.width() * image.width(), paintedPart.height() * image.height());
    const auto isPainted = [&](int x, int y) { return qAlpha(image.pixel(x, y)) > seen; };
    for (int y = int(disc.top() + pole * disc.height()); y < disc.bottom() - pole * disc.height(); ++y) {
        const double down = (y + 0.5 - disc.center().y()) / (disc.height() / 2);
        // Half the width of an ellipse at this height. In a disc of 100 by 100, row 20 has 40.4,
        // so the first painted pixel is expected at 9.6 and may be 4 off. Only the outermost
        // pixels of a row are compared; holes inside don't matter.
        const double half = disc.width() / 2 * std::sqrt(1 - down * down);
        int left = int(disc.left()), right = int(disc.right()) - 1;
        while (left < right && !isPainted(left, y))
            ++left;
        while (left < right && !isPainted(right, y))
            --right;
        if (std::max(std::abs(left - (disc.center().x() - half)), std::abs(right + 1 - (disc.center().x() + half))) >
            near * disc.width())
            return false;
    }
    return true;
}

double gapAround(const QRectF& drawn, const Shape& drawing, double widest)
{
    double gap = widest;
    const auto keepOff = [&](const QRectF& other) {
        // Both are negative where the two overlap in that direction. The larger one counts, since
        // a margin meets its neighbour only when it has bridged both.
        const double across = std::max(other.left() - drawn.right(), drawn.left() - other.right());
        const double down = std::max(other.top() - drawn.bottom(), drawn.top() - other.bottom());
        // What overlaps by two points or more lies behind or upon the picture and sets no limit. A
        // slight overlap makes the gap 0, and no neighbour can widen it.
        if (const double free = std::max(across, down); free > -touching)
            gap = std::clamp(free, 0.0, gap);
    };
    for (const drawing::AbstractShape* leaf :
         BEAUTIFYDOCUMENT::collectSlideShapes(drawing.page().shapes(), BEAUTIFYDOCUMENT::Collect::Leaves))
        if (Shape& other = leaf->api(); &other != &drawing && BEAUTIFYDOCUMENT::isShown(other)) {
            if (drawing.page().kind() != PageKind::Slide && other.isPlaceholder())
                continue;
            if (leaf->hasText())
                std::ranges::for_each(BEAUTIFYDOCUMENT::seenLines(*leaf), keepOff);
            // A text without a fill is kept off by its lines alone, not by its empty frame.
            if (!leaf->hasText() || other.fill())
                keepOff(BEAUTIFYDOCUMENT::seenRect(other));
        }
    return gap;
}

QImage paintAlone(const Shape& shape)
{
    constexpr int longestSide = 480;
    return BEAUTIFYDOCUMENT::paintShapes({&shape.drawing()}, shape.frame(), longestSide)
        .convertToFormat(QImage::Format_ARGB32); // else soft white edges read as dark grey
}

QRectF paintedPart(const QImage& image)
{
    QRect painted;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            if (qAlpha(image.pixel(x, y)) > seen)
                painted |= QRect(x, y, 1, 1);
    // In shares of the image, so that they fit the frame at any size. With nothing painted the
    // result is empty, which layPaper checks.
    return {double(painted.x()) / image.width(), double(painted.y()) / image.height(),
            double(painted.width()) / image.width(), double(painted.height()) / image.height()};
}

QRectF paintedFrame(const Shape& picture, const QRectF& painted)
{
    const QRectF frame = picture.frame();
    return {frame.left() + painted.left() * frame.width(), frame.top() + painted.top() * frame.height(),
            painted.width() * frame.width(), painted.height() * frame.height()};
}

const Fill& paper()
{
    static const Fill light = Fill::solid(Color(Color::Light1));
    return light;
}

const Fill& darkPaper()
{
    static const Fill dark = Fill::solid(Color(Color::Dark1));
    return dark;
}

// A fixed white, while the two above are colours of the theme and change with it.
const Fill& whitePaper()
{
    static const Fill white = Fill::solid(Color::fromRgb(0xFFFFFFFF));
    return white;
}

bool hasPaper(Shape& picture)
{
    // The fills count whoever set them, even without a rim.
    return picture.fill() == paper() || picture.fill() == darkPaper() || picture.tags().contains(rimTag) ||
           hasHalo(picture);
}

bool hasCard(Shape& picture)
{
    return picture.tags().contains(cardTag);
}

void layPaper(Shape& picture, const Fill& paper, const QImage& alone)
{
    constexpr double share = 0.18, least = 5, most = 8; // of the lower side; points
    constexpr double ofSeal = 2;                        // whose own edge ends it
    constexpr double roundness = 1.2;                   // of the margin
    // A halo left here would make takePaperAway stop after removing it, and the paper would stay.
    takeHaloAway(picture);
    picture.setFill(paper);
    const QRectF part = paintedPart(alone);
    // The fill is already set here: such a picture has paper without a margin, and takePaperAway
    // then has only the fill to remove.
    if (part.isEmpty() || !canHaveRim(picture))
        return;
    const QRectF painted = paintedFrame(picture, part);
    const bool isDisc = isRound(alone, part);
    // Painted 20 points high it gets the least, 5; at 40 it gets 7.2; from about 44 on it stays at
    // 8.
    const double wanted = std::clamp(share * std::min(painted.width(), painted.height()), least, most);
    const double gap = gapAround(painted, picture, isDisc ? ofSeal : wanted);
    // What lies beside the page stays there.
    const QRectF frame = (painted.adjusted(-gap, -gap, gap, gap) & QRectF({}, picture.page().size())) | painted;
    growTo(picture, frame);
    picture.drawing().setGeometry(isDisc ? Geometry2D("ellipse") : roundedBox(frame, roundness * gap));
}

void layCard(Shape& picture, const QRectF& frame)
{
    constexpr double radius = 8; // points
    // Here nothing is changed at all, unlike in layPaper.
    if (!canHaveRim(picture))
        return;
    picture.setFill(whitePaper());
    growTo(picture, frame);
    picture.tags().add(cardTag, QStringLiteral("1"));
    if (!isAsWideAsPage(frame, picture.page().size()))
        picture.drawing().setGeometry(roundedBox(frame, radius));
}

QRectF frameWithoutPaper(Shape& picture)
{
    const QRectF frame = picture.frame();
    const QStringList rim = picture.tags().value(rimTag).split(u' ');
    // Without the tag there is no rim to take off, and the present frame is the answer.
    if (rim.size() != 4)
        return frame;
    constexpr double unitsPerPoint = 12700; // in files
    // Rounds to whole units, so that the noise of shares and divisions doesn't move the picture.
    const auto asInFiles = [](double points) { return std::round(points * unitsPerPoint) / unitsPerPoint; };
    return {QPointF(asInFiles(frame.left() + rim[0].toDouble() * frame.width()),
                    asInFiles(frame.top() + rim[1].toDouble() * frame.height())),
            QPointF(asInFiles(frame.right() - rim[2].toDouble() * frame.width()),
                    asInFiles(frame.bottom() - rim[3].toDouble() * frame.height()))};
}

RelativeRectangle cropWithoutPaper(Shape& picture)
{
    return cropWithin(picture, frameWithoutPaper(picture));
}

bool takePaperAway(Shape& picture)
{
    if (!hasPaper(picture))
        return false;
    if (hasHalo(picture)) {
        takeHaloAway(picture);
        return true;
    }
    picture.setFill(Fill(drawing::FillType::None));
    // Without the tag the frame was never changed, so the fill was all there was.
    if (!picture.tags().contains(rimTag))
        return true;
    // Must come before the tag is removed, as the former frame is worked out from it.
    setFrameAround(picture, frameWithoutPaper(picture));
    picture.drawing().setGeometry(Geometry2D(Geometry2D::rectangleType));
    picture.tags().remove(rimTag);
    picture.tags().remove(cardTag);
    return true;
}

} // namespace theme_color
