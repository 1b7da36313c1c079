/*
 * Keeps pictures joined to the panel beside them when that panel changes colour. The constructor
 * finds pairs in which the picture's rim goes on in the panel's colour, and holds them by id.
 * After the change keep() lets the picture take the new colour, by cutting out its old ground;
 * where that would harm the picture, the panel goes back to the picture's ground instead. Texts
 * are measured before and put right at the end, since their ground may have changed.
 */
#include "zenpando/theme/colour/joined_pictures.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/pictures.h"
#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/theme/colour/engine/pictures/panel_art.h"
#include "zenpando/theme/colour/engine/pictures/picture_grounds.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"
#include "zenpando/theme/colour/engine/pictures/seen_parts.h"
#include "zenpando/theme/colour/engine/pictures/tinted_art.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"

#include <QCache>
#include <QPainter>
#include <QPainterPath>

#include <algorithm>
#include <optional>

using namespace BEAUTIFYDOCUMENT;
using drawing::Fill;
using drawing::PictureAtomPtr;

namespace theme_color
{

namespace
{

constexpr int alike = 12; // of 255
// Gives 4 * 48 = 192 places around a picture at the most.
constexpr int steps = 48; // along each side of a picture

std::optional<QRgb> plainColorOf(const Shape& shape)
{
    const Fill fill = shape.fill();
    // A see-through panel shows a mixture with what is below it, so it has no colour of its own to
    // match.
    if (fill.kind() != drawing::FillType::Solid || fill.transparency() > 0)
        return {};
    return fill.color().toRgb(shape.page().themeAgent().interpreter()) | 0xFF000000;
}

bool isPaper(QRgb color) // which has its own rules
{
    constexpr int darkest = 128;
    return !isColored(color) && qGray(color) >= darkest;
}

bool isPlainPicture(const drawing::AbstractShape& shape)
{
    const Fill shown = shape.isPicture() ? shape.picture() : Fill();
    // Tiled pictures, vector pictures and those with effects are passed over: the work below is
    // done on the pixels of one raster image.
    if (!shown.hasBlip() || !shown.isStretched() || !shown.blip().svg().isNull() || !shown.blip().effects().isEmpty())
        return false;
    const PictureAtomPtr atom = shown.blip().blipAtom();
    return atom && atom->image().isRasterImage();
}

// Its user's, not that of a shape which it has taken.
bool hasOwnFill(const drawing::AbstractShape& picture)
{
    // The fill behind a recoloured picture is one that show() may have put there, so it does not
    // count as its user's.
    return picture.api().fill() && !isRecolored(picture.picture().blip().blipAtom());
}

// Places at the picture's rim, in shares of its sides, beyond which the shape lies.
std::vector<QPointF> rimBeside(const Shape& picture, const Shape& shape)
{
    constexpr double beyond = 1.5; // points
    const QRectF frame = picture.frame(), area = shape.frame();
    if (!area.adjusted(-beyond, -beyond, beyond, beyond).intersects(frame))
        return {};
    const QPainterPath form = shapeForm(shape.drawing());
    std::vector<QPointF> places;
    const auto look = [&](const QPointF& place, const QPointF& outwards) {
        // Looks 1.5 points outside the picture's frame, so a shape that just touches it or leaves
        // a hairline gap is still found.
        const QPointF seen =
            frame.topLeft() + QPointF(place.x() * frame.width(), place.y() * frame.height()) + beyond * outwards;
        // The true outline is used where there is one, as a circle leaves the corners of its frame
        // empty.
        if (form.isEmpty() ? area.contains(seen) : form.contains(seen))
            places.push_back(place);
    };
    for (int step = 0; step < steps; ++step) {
        // Samples lie in the middle of each step, from 0.5 / 48 to 47.5 / 48, and so never on a
        // corner.
        const double share = (step + 0.5) / steps;
        look({share, 0}, {0, -1});
        look({share, 1}, {0, 1});
        look({0, share}, {-1, 0});
        look({1, share}, {1, 0});
    }
    return places;
}

QRgb pixelAtRim(const QImage& picture, const QPointF& place)
{
    constexpr int soft = 2; // pixels
    const auto within = [soft](double share, int length) {
        // Stays two pixels inside, clear of softened edges. With 100 pixels, share 0 gives 2 and
        // share 1 gives 97. The halves keep the bounds in order for tiny pictures: with 1 pixel
        // both are 0.
        return std::clamp(int(share * length), std::min(soft, length / 2), std::max(length / 2, length - 1 - soft));
    };
    return picture.pixel(within(place.x(), picture.width()), within(place.y(), picture.height()));
}

auto countOf(QRgb color, const QImage& picture, const std::vector<QPointF>& rim)
{
    return std::ranges::count_if(rim, [&](const QPointF& place) {
        const QRgb pixel = pixelAtRim(picture, place);
        // See-through pixels never match, since their colour depends on what lies behind.
        return qAlpha(pixel) == 255 && differenceBetween(pixel, color) <= alike;
    });
}

bool goesOnIn(QRgb color, const QImage& picture, const std::vector<QPointF>& rim)
{
    constexpr double nearlyAll = 0.8;
    // Up to a fifth of the rim may differ, for instance where the drawing itself reaches the edge.
    // An empty rim counts as going on, as 0 >= 0, so keep() leaves a picture that no longer
    // touches its panel.
    return double(countOf(color, picture, rim)) >= nearlyAll * double(rim.size());
}

// It goes on far beyond a logo that lies on it.
bool isGroundOfPage(const Shape& shape, const SlideBase& page)
{
    constexpr double most = 0.5;
    const QSizeF size = page.size();
    // Only the part on the page counts. On a page of 960 by 540, a shape of 960 by 300 covers
    // 288000 of 518400 and is over half.
    const QRectF seen = shape.frame() & QRectF({}, size);
    return seen.width() * seen.height() > most * size.width() * size.height();
}

// The ground itself: what was chosen for the shape may differ a little.
QRgb groundOf(const QImage& picture, const std::vector<QPointF>& rim)
{
    // Picks the rim pixel that most of the others agree with, so a stray mark at the edge does not
    // win. The rim must not be empty.
    const auto place = std::ranges::max_element(
        rim, {}, [&](const QPointF& one) { return countOf(pixelAtRim(picture, one), picture, rim); });
    return pixelAtRim(picture, *place);
}

QImage seenPixelsOf(const PictureAtomPtr& picture)
{
    return ofSeenPixels(picture->image().toImage()).convertToFormat(QImage::Format_ARGB32);
}

PictureAtomPtr withoutGround(const PictureAtomPtr& picture, QRgb ground)
{
    constexpr int mostKnown = 8;
    static QCache<QByteArray, PictureAtomPtr> known(mostKnown); // each slide asks
    // The same picture on another ground needs another cut, so the ground is part of the key.
    const QByteArray key = picture->digest() + QByteArray::number(ground);
    if (const PictureAtomPtr* made = known.object(key))
        return *made;
    const PictureAtomPtr made = pictureWithOriginal(artOnPanel(seenPixelsOf(picture), ground), *originalOf(picture));
    // The cache owns the copy made here and may drop it later; callers get a pointer of their own
    // to the same atom.
    known.insert(key, new PictureAtomPtr(made));
    return made;
}

// Null for a picture without clear places. A fill behind it would be seen in these.
PictureAtomPtr asClearAs(const PictureAtomPtr& picture, const PictureAtomPtr& art, QRgb ground)
{
    const QImage pixels = seenPixelsOf(picture);
    if (!isSeeThrough(pixels))
        return nullptr;
    QImage whole = on(ground, seenPixelsOf(art));
    QPainter painter(&whole);
    // Keeps the pixels just painted but takes over the alpha of the original, so its clear places
    // are clear again.
    painter.setCompositionMode(QPainter::CompositionMode_DestinationIn);
    painter.drawImage(whole.rect(), pixels);
    // The painter has to let go of the image before it is read.
    painter.end();
    return pictureWithOriginal(whole, *originalOf(picture));
}

void show(Shape& picture, const PictureAtomPtr& atom, const Fill& behind)
{
    Fill shown = picture.drawing().picture();
    shown.mutableBlip().setBlipAtom(atom);
    picture.drawing().setPicture(shown);
    // Picture and fill are set together, because a cut picture without its fill, or a whole one
    // with it, would show the wrong ground.
    picture.setFill(behind);
}

// Where it has to stay as its user knows it, it does, and its ground is what the shape has to take.
std::optional<QRgb> takeGround(Shape& picture, const Shape& shape, QRgb now)
{
    const std::vector<QPointF> rim = rimBeside(picture, shape);
    if (rim.empty())
        return {};
    const Fill none(drawing::FillType::None);
    const PictureAtomPtr whole = originalOf(picture.drawing().picture().blip().blipAtom());
    // The original is put back without a fill first, as an earlier cut would hide the ground that
    // is to be measured.
    show(picture, whole, none);
    const QImage alone = paintAlone(picture);
    const QRgb ground = groundOf(alone, rim);
    // The original already fits the new colour and simply stays, for instance when the panel has
    // returned to its first one.
    if (differenceBetween(ground, now) <= alike)
        return {};
    // Only art in few colours is cut; in a photograph the ground can't be told from the rest.
    // Without a cut the whole picture stays on show and its ground is answered.
    const PictureAtomPtr cut = hasFewColors(opaquePixels(alone)) ? withoutGround(whole, ground) : nullptr;
    if (!cut)
        return ground;
    show(picture, cut, none);
    const QImage art = paintAlone(picture);
    // Compares the drawing on its old ground with the cut one on the new. A dark blue sign cut out
    // for a dark blue panel would lose parts, so the original returns.
    if (losesParts({art, ground}, {art, now}, PartsOf::Drawing)) {
        show(picture, whole, none);
        return ground;
    }
    // With clear places the new colour is painted into the picture itself and nothing goes behind
    // it. Otherwise the panel's own fill shows through the cut. The empty answer means that the
    // panel may keep its colour.
    const PictureAtomPtr clear = asClearAs(whole, cut, now);
    show(picture, clear ? clear : cut, clear ? none : shape.fill());
    return {};
}

} // namespace

JoinedPictures::JoinedPictures(SlideBase& page)
{
    std::vector<std::pair<Shape*, QRgb>> panels;
    const DrawingShapes leaves = collectSlideShapes(page.shapes(), Collect::Leaves);
    for (const drawing::AbstractShape* leaf : leaves)
        if (const std::optional<QRgb> color = leaf->isPicture() || !isShown(leaf->api()) || leaf->api().rotation() != 0
                                                  ? std::nullopt
                                                  : plainColorOf(leaf->api());
            color)
            panels.emplace_back(&leaf->api(), *color);
    for (const drawing::AbstractShape* leaf : leaves) {
        if (!isPlainPicture(*leaf) || hasOwnFill(*leaf) || !isShown(leaf->api()) || leaf->api().rotation() != 0 ||
            hasPaper(leaf->api()))
            continue;
        const bool hasTakenGround = isRecolored(leaf->picture().blip().blipAtom()); // which may be any
        QImage alone;
        // A panel has to touch more than 24 places, half of one side, before it counts as joined.
        size_t longest = steps / 2;
        std::optional<Pair> joined;
        for (const auto& [panel, color] : panels) {
            // White and light grey panels are left out, unless the picture has already taken a
            // ground, which may by now be any colour.
            if (isPaper(color) && !hasTakenGround)
                continue;
            const std::vector<QPointF> rim = rimBeside(leaf->api(), *panel);
            if (rim.size() <= longest)
                continue;
            // Painted once and only when some panel lies close enough.
            if (alone.isNull())
                alone = paintAlone(leaf->api());
            if (goesOnIn(color, alone, rim)) {
                joined = Pair{leaf->id(), panel->id(), color};
                // Raises the bar for the next panels, so the one with the longest shared rim wins
                // and the first one wins a tie.
                longest = rim.size();
            }
        }
        if (joined)
            m_pairs.push_back(*joined);
    }
}

HRESULT JoinedPictures::keep(SlideBase& page) const
{
    std::optional<TextContrasts> texts;
    for (const Pair& pair : m_pairs) {
        Shape* picture = page.shapes().findById(pair.picture);
        Shape* shape = page.shapes().findById(pair.shape);
        // Either shape may be gone since, or the panel may have a gradient or a see-through fill
        // by now; such a pair is passed over.
        const std::optional<QRgb> now = shape ? plainColorOf(*shape) : std::nullopt;
        if (!now || !picture || !isPlainPicture(picture->drawing()) || hasPaper(*picture))
            continue;
        if (hasOwnFill(picture->drawing()))
            picture->setFill(Fill(drawing::FillType::None)); // that of the shape, which it had taken
        if (goesOnIn(*now, paintAlone(*picture), rimBeside(*picture, *shape)))
            continue;
        // Taken once, before the first picture takes another ground, so that the contrasts are
        // those the reader knew.
        if (!texts)
            texts.emplace(page);
        const std::optional<QRgb> ground = takeGround(*picture, *shape, *now);
        // A panel over more than half the page keeps its new colour even if the picture could not
        // take it.
        if (!ground || isGroundOfPage(*shape, page))
            continue;
        // Has to exist before the fill is set and be noted after it.
        const OwnColors own(*shape);
        HRESULT code = shape->setFill(Fill::solid(drawing::Color::fromRgb(*ground)));
        if (succeeded(code))
            code = own.note();
        if (failed(code))
            return code;
    }
    // If no pair needed work, no text was measured and none is touched.
    return texts ? keepTextsReadable(page, *texts) : S_OK;
}

std::vector<QRgb> JoinedPictures::stayingColors(SlideBase& page) const
{
    std::vector<QRgb> colors;
    for (const Pair& pair : m_pairs) {
        const Shape* shape = page.shapes().findById(pair.shape);
        // A panel whose colour has changed since, or which has none any more, does not match and
        // is not listed.
        if (shape && plainColorOf(*shape) == pair.color && !isGroundOfPage(*shape, page))
            colors.push_back(pair.color);
    }
    return colors;
}

} // namespace theme_color
