/*
 * Finds logos that a page draws of separate shapes, and paints them as one picture. partsOf
 * collects the small parts near the edges; groups around a short text are taken from them first,
 * and what remains may hold one sign without words, known from another layout or standing alone in
 * a corner. Groups grow by nearness of frames, and each search removes from the shared list what
 * it has taken, so the order of the searches matters. Lists keep the order of drawing, on which
 * names and comparisons rest.
 */
#include "zenpando/document/pictures/drawn_logos.h"

#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/painted_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"

#include "host/document/design.h"
#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QCryptographicHash>

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

// A cross of two bars, 12 x 36 at (12, 0) and 36 x 12 at (0, 12), gives "7 0 7 20 0 7 20 7 ", as
// 20 * 12 / 36 rounds to 7. The same parts in another order give another text. The whole needs a
// width and a height, since both divide.
QByteArray placesInWhole(const std::vector<QRectF>& parts)
{
    constexpr int steps = 20;
    QRectF whole;
    for (const QRectF& part : parts)
        whole |= part;
    QByteArray places;
    for (const QRectF& part : parts)
        for (const double share :
             {(part.left() - whole.left()) / whole.width(), (part.top() - whole.top()) / whole.height(),
              part.width() / whole.width(), part.height() / whole.height()})
            places += QByteArray::number(qRound(steps * share)) + ' ';
    return places;
}

// The centre has to be near a side in both directions: on a page of 960 x 540, within 192 points
// of the left or right and 108 of the top or bottom. The frame must also fit into the page less
// the free margin.
bool isInCorner(const QRectF& frame, const QSizeF& page, double free)
{
    constexpr double zone = 0.2; // of the page
    const double across = frame.center().x() / page.width(), down = frame.center().y() / page.height();
    return std::min(across, 1 - across) < zone && std::min(down, 1 - down) < zone &&
           QRectF({}, page)
               .adjusted(free * page.width(), free * page.height(), -free * page.width(), -free * page.height())
               .contains(frame);
}

namespace
{

struct Part {
    drawing::AbstractShape* shape;
    QRectF frame; // as it is seen
    QString words;
    // Stays 0 without words. For a name it is the distance within which takeLogosWithNames looks
    // for neighbours.
    double letters = 0; // height of a line
    bool isDrawn;       // more than words
};

// On a page of 960 x 540 the centre must be within 211.2 points of the left or right or 118.8 of
// the top or bottom, the area below 25920, the width below 384 and the height below 108. Serves
// for single parts and for whole groups.
bool isSmallAtEdge(const QRectF& frame, const QSizeF& page)
{
    constexpr double edgeZone = 0.22, largest = 0.05, widest = 0.4, highest = 0.2; // of the page
    const double aside = edgeZone * page.width(), above = edgeZone * page.height();
    return !QRectF({}, page).adjusted(aside, above, -aside, -above).contains(frame.center()) &&
           frame.width() * frame.height() < largest * page.width() * page.height() &&
           frame.width() < widest * page.width() && frame.height() < highest * page.height();
}

// Lines part or underline words, also in footers.
bool isRule(const Part& part)
{
    // Multiplies instead of dividing, so a line without any width counts as a rule too. A bar of
    // 880 x 1 is one, a box of 16 x 24 isn't.
    constexpr double slimmest = 5;
    return std::max(part.frame.width(), part.frame.height()) >
           slimmest * std::min(part.frame.width(), part.frame.height());
}

bool isPainted(const Shape& shape)
{
    return shape.drawing().isPicture() || shape.fillFormat().visible() == TriTrue || shape.line().isVisible();
}

// Fields, and at most signs beside them.
bool isPageNumber(const QString& apartFromFields, const QString& text)
{
    // Equal texts mean that no field was left out. A field between dashes passes; one after the
    // word "Page" doesn't, because of the letters.
    return apartFromFields != text.simplified() &&
           std::ranges::none_of(apartFromFields, [](QChar sign) { return sign.isLetter(); });
}

// Takes in sizes in whole points and words, but neither places nor colours, so a logo keeps its
// name wherever a layout puts it. A drawn part of another size changes the name, as does another
// order of the parts.
QByteArray nameOf(const std::vector<Part>& parts)
{
    QCryptographicHash name(QCryptographicHash::Sha1);
    for (const Part& part : parts)
        name.addData(part.isDrawn ? QStringLiteral("%1 x %2 %3")
                                        .arg(qRound(part.frame.width()))
                                        .arg(qRound(part.frame.height()))
                                        .arg(part.words)
                                        .toUtf8()
                                  : part.words.toUtf8());
    return name.result();
}

// A painted shape with words in it can be a name as well, and a sign at the same time: a speech
// bubble with a short text makes a logo by itself.
bool isName(const Part& part)
{
    constexpr int longest = 40; // letters
    return !part.words.isEmpty() && part.words.size() <= longest;
}

// Pictures with words beside them come along by themselves.
bool isSign(const Part& part)
{
    return part.isDrawn && !part.shape->isPicture() && !isRule(part);
}

// With the first one, even if it is too thin to meet anything.
std::vector<Part> takeAllNear(size_t first, double near, std::vector<Part>& rest)
{
    // Compares with the frame around everything taken so far, not with single parts, so a part in
    // a gap of the group is taken too. In Qt, rectangles that merely share an edge don't
    // intersect; with a distance of 0 parts have to overlap.
    QRectF around = rest[first].frame;
    std::vector<bool> isNear(rest.size());
    isNear[first] = true;
    // Goes round again after any growth, since a part passed over earlier may now be within reach.
    for (bool grows = true; grows;) {
        grows = false;
        for (size_t i = 0; i < rest.size(); ++i)
            if (!isNear[i] && rest[i].frame.intersects(around.adjusted(-near, -near, near, near))) {
                around |= rest[i].frame;
                isNear[i] = grows = true;
            }
    }
    std::vector<Part> taken, left;
    // Both lists keep the order of drawing. At least the first part leaves the rest, which is what
    // lets the callers' loops end.
    for (size_t i = 0; i < rest.size(); ++i)
        (isNear[i] ? taken : left).push_back(rest[i]);
    rest = std::move(left);
    return taken;
}

QRectF frameOf(const std::vector<Part>& parts)
{
    QRectF frame;
    for (const Part& part : parts)
        frame |= part.frame;
    return frame;
}

// Unlike nameOf, ignores the size: a sign drawn twice as large has the same form.
QByteArray formOf(const std::vector<Part>& parts)
{
    std::vector<QRectF> frames;
    for (const Part& part : parts)
        frames.push_back(part.frame);
    return QCryptographicHash::hash(placesInWhole(frames), QCryptographicHash::Sha1);
}

void eraseAllButDrawn(std::vector<Part>& parts)
{
    std::erase_if(parts, [](const Part& part) { return !part.words.isEmpty() || part.shape->isPicture(); });
}

// The sleepers of a track or the pales of a fence are one ornament, which goes or stays as a whole.
void eraseLongRows(std::vector<Part>& parts, const QSizeF& page)
{
    // Works on a copy, so that parts with words and pictures stay in the list and only pieces of
    // long rows are erased from it.
    std::vector<Part> rest = parts;
    eraseAllButDrawn(rest);
    while (!rest.empty()) {
        const QRectF first = rest.front().frame;
        // The first part is like itself and stays in front, so it is at index 0 when the row is
        // gathered from it.
        const auto unlike = std::ranges::stable_partition(rest, [&](const Part& part) {
            return std::abs(part.frame.width() - first.width()) < 1 &&
                   std::abs(part.frame.height() - first.height()) < 1;
        });
        std::vector<Part> alike(rest.begin(), unlike.begin());
        rest.erase(rest.begin(), unlike.begin());
        // Gaps up to the longer side of a piece are bridged: pieces of 12 x 30 may stand almost 30
        // points apart.
        const std::vector<Part> row = takeAllNear(0, std::max(first.width(), first.height()), alike);
        // Pieces of the same size that are too far away go back, as they may form a row of their
        // own.
        rest.insert(rest.end(), alike.begin(), alike.end());
        if (!isSmallAtEdge(frameOf(row), page))
            std::erase_if(parts, [&](const Part& part) { return std::ranges::count(row, part.shape, &Part::shape); });
    }
}

// Page numbers differ from page to page, and what lies beneath one belongs to it.
std::vector<Part> partsOf(SlideBase& page)
{
    std::vector<Part> parts;
    // Centres of placeholders and page numbers. They never become parts themselves, but remove
    // those that contain them.
    std::vector<QPointF> places;
    for (drawing::AbstractShape* leaf : collectSlideShapes(page.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        if (!isShown(shape) || isOnSpine(shape))
            continue;
        const QString words = leaf->hasText() ? wordsApartFromFields(*leaf->textBody()) : QString();
        const bool hasField = leaf->hasText() && isPageNumber(words, leaf->textBody()->text());
        const bool isDrawn = isPainted(shape);
        if (shape.isPlaceholder() || hasField)
            places.push_back((leaf->hasText() ? shapeWordBounds(shape) : shape.frame()).center());
        else if (isDrawn || !words.isEmpty())
            if (const QRectF frame = isDrawn ? rectTwipsToPoints(drawing::CalcOutRect(*leaf)) : shapeWordBounds(shape);
                !frame.isEmpty() && isSmallAtEdge(frame, page.size())) {
                // Words 40 points high on two lines give letters of 20. Without words the height
                // is 0, whatever the shape's size.
                const size_t lines = words.isEmpty() ? 1 : linesWithWords(*leaf->textBody()).size();
                parts.push_back({leaf, frame, words,
                                 words.isEmpty() ? 0 : shapeWordBounds(shape).height() / double(lines), isDrawn});
            }
    }
    // Before the parts beneath page numbers go: a row that had lost a piece could fall into two,
    // each small enough to stay.
    eraseLongRows(parts, page.size());
    std::erase_if(parts, [&](const Part& part) {
        return std::ranges::any_of(places, [&](const QPointF& place) { return part.frame.contains(place); });
    });
    return parts;
}

// A lighthouse, say, of any proportions. Few would draw one as an ornament.
bool isDrawing(const std::vector<Part>& parts)
{
    // Needs three different fills and at least one part whose geometry differs from the first.
    // Parts without a fill add no colour.
    constexpr size_t fewest = 3; // colours
    std::vector<drawing::Fill> fills;
    for (const Part& part : parts)
        if (const drawing::Fill fill = part.shape->api().fill(); fill && !std::ranges::count(fills, fill))
            fills.push_back(fill);
    const bool hasForms = std::ranges::any_of(
        parts, [&](const Part& part) { return part.shape->geometry() != parts.front().shape->geometry(); });
    return fills.size() >= fewest && hasForms;
}

// A cross of two bars needs no name. Ornaments are several, or loose forms, or mere strokes, or touch the edge of the
// page.
std::vector<Part> signWithoutName(std::vector<Part> rest, const QSizeF& page)
{
    // A group that is a single part, too long, too small or of strokes only is passed over. A
    // second group that passes these tests means ornaments, and then there is no sign at all.
    constexpr double slimmest = 1.5, smallest = 15, touching = 0.5; // points
    constexpr double close = 0.25;                                  // of the sign's width
    eraseAllButDrawn(rest);
    const std::vector<Part> all = rest;
    std::vector<Part> sign;
    while (!rest.empty()) {
        const std::vector<Part> parts = takeAllNear(0, touching, rest);
        const QRectF frame = frameOf(parts);
        // The braces matter: with a list std::minmax returns copies, whereas with two arguments it
        // would return references to temporaries that are gone by the next line.
        const auto [least, longest] = std::minmax({frame.width(), frame.height()});
        const auto isStroke = [](const Part& part) { return !part.shape->api().fill(); };
        if (parts.size() == 1 || (longest > slimmest * least && !isDrawing(parts)) || least < smallest ||
            std::ranges::all_of(parts, isStroke))
            continue;
        if (!sign.empty())
            return {};
        sign = parts;
    }
    if (sign.empty())
        return {};
    const QRectF frame = frameOf(sign);
    const double air = close * frame.width();
    const auto isClose = [&](const Part& part) { return part.frame.intersects(frame.adjusted(-air, -air, air, air)); };
    const double free = isDrawing(sign) ? 0 : 0.01; // an ornament may be cut by the edge
    // The list still holds the parts passed over above. For a sign at 890 that is 36 wide the air
    // is 9, so a dot that ends at 886 is too close: three parts are counted where the sign has
    // two.
    const bool standsAlone = size_t(std::ranges::count_if(all, isClose)) == sign.size();
    return standsAlone && isInCorner(frame, page, free) && isSmallAtEdge(frame, page) ? sign : std::vector<Part>();
}

// Points at the shapes of the page without owning them, so a logo can be used only as long as they
// exist.
DrawnLogo logoOf(const std::vector<Part>& parts, const QByteArray& name)
{
    DrawnLogo logo{name, {}, frameOf(parts)};
    std::ranges::transform(parts, std::back_inserter(logo.parts), &Part::shape);
    return logo;
}

std::vector<DrawnLogo> takeLogosWithNames(std::vector<Part>& rest, const QSizeF& page)
{
    std::vector<DrawnLogo> logos;
    // Searches from the start each time, because takeAllNear replaces the list and with it what
    // the iterator pointed to.
    for (auto name = rest.begin(); (name = std::ranges::find_if(rest, isName)) != rest.end();) {
        const std::vector<Part> all = rest;
        // Kept as an index, which is valid again once the list is restored for the second attempt.
        const size_t first = size_t(name - rest.begin());
        std::vector<Part> parts = takeAllNear(first, name->letters, rest); // as its letters are high
        if (!isSmallAtEdge(frameOf(parts), page)) { // a long line beside the sign comes along by itself
            rest = all;
            parts = takeAllNear(first, 0, rest);
        }
        // Parts that make no logo are gone from the rest as well, so the later search for a sign
        // without a name doesn't meet them.
        if (std::ranges::any_of(parts, isSign) && isSmallAtEdge(frameOf(parts), page))
            logos.push_back(logoOf(parts, nameOf(parts)));
    }
    return logos;
}

// What is drawn beside each name.
std::vector<std::vector<Part>> signsWithNames(SlideBase& page)
{
    // A logo holds only shapes, so its parts are found again in this list to tell which have
    // words. The sign may turn out empty; the caller asks for more than one part.
    const std::vector<Part> all = partsOf(page);
    std::vector<Part> rest = all;
    std::vector<std::vector<Part>> signs;
    for (const DrawnLogo& logo : takeLogosWithNames(rest, page.size())) {
        std::vector<Part>& sign = signs.emplace_back(all);
        std::erase_if(sign, [&](const Part& part) { return !std::ranges::count(logo.parts, part.shape); });
        eraseAllButDrawn(sign);
    }
    return signs;
}

// Covers often show the sign alone, and larger, that other layouts have beside the name.
std::vector<Part> signWithNameElsewhere(std::vector<Part> rest, SlideBase& page)
{
    eraseAllButDrawn(rest);
    // Only a layout has sisters to compare with, so the kind is tested before the master is asked
    // for its layouts.
    if (rest.size() < 2 || page.kind() != PageKind::Layout)
        return {};
    for (CustomLayout* other : page.master()->layouts())
        for (const std::vector<Part>& sign : other == &page ? std::vector<std::vector<Part>>() : signsWithNames(*other))
            for (size_t first = 0; sign.size() > 1 && first + sign.size() <= rest.size(); ++first) {
                const auto start = rest.begin() + std::ptrdiff_t(first);
                const std::vector<Part> alone(start, start + std::ptrdiff_t(sign.size()));
                // Compares runs of parts that follow each other in the order of drawing. A
                // wordless shape drawn between the pieces of the sign keeps it from being found.
                if (formOf(alone) == formOf(sign))
                    return alone;
            }
    return {};
}

} // namespace

std::vector<DrawnLogo> drawnLogosOn(SlideBase& page)
{
    std::vector<Part> rest = partsOf(page);
    std::vector<DrawnLogo> logos = takeLogosWithNames(rest, page.size());
    // Gets a copy of the rest, which is still needed if no other layout knows the sign. A sign is
    // named by its form, so it has one name in all sizes, while logos with words are named by
    // nameOf.
    std::vector<Part> sign = signWithNameElsewhere(rest, page);
    if (sign.empty())
        sign = signWithoutName(std::move(rest), page.size());
    if (!sign.empty())
        logos.push_back(logoOf(sign, formOf(sign)));
    return logos;
}

// Skips partsOf: the caller vouches that the shapes have no words and lie on one page, that of the
// first. Frames may be empty here, as those of upright lines are.
std::vector<Shape*> drawnSignAmong(const std::vector<Shape*>& shapes)
{
    std::vector<Part> parts;
    for (Shape* shape : shapes)
        parts.push_back({&shape->drawing(), rectTwipsToPoints(drawing::CalcOutRect(shape->drawing())), {}, 0, true});
    std::vector<Shape*> sign;
    if (!parts.empty())
        for (const Part& part : signWithoutName(parts, shapes.front()->page().size()))
            sign.push_back(&part.shape->api());
    return sign;
}

bool isDrawnSign(Shape& group)
{
    if (!group.drawing().isGroup())
        return false;
    std::vector<Shape*> parts;
    for (drawing::AbstractShape* leaf : collectRangeShapes(ShapeRange({&group}), Collect::Leaves))
        parts.push_back(leaf->hasText() || leaf->isPicture() ? nullptr : &leaf->api());
    // The test for null has to come first, as drawnSignAmong dereferences each pointer. A group
    // with text or a picture in it is no sign, nor is one with a part left over.
    return !std::ranges::count(parts, nullptr) && drawnSignAmong(parts).size() == parts.size();
}

bool isOnSpine(Shape& label)
{
    constexpr double widest = 0.05, least = 0.9; // of the page
    constexpr double touching = 1;               // points
    const QSizeF page = label.page().size();
    const QRectF place = label.frame();
    const double widestStrip = widest * page.width();
    // On a page 960 points wide a strip may be just under 48 wide, and the label has to reach into
    // that zone, give or take a point.
    const bool isAtSide =
        place.right() < widestStrip + touching || place.left() > page.width() - widestStrip - touching;
    return isAtSide && label.rotation() == 0 &&
           std::ranges::any_of(label.page().shapes().range(), [&](const Shape* other) {
               const QRectF strip = other->frame();
               return other != &label && strip.width() < widestStrip && strip.height() > least * page.height() &&
                      (strip.left() < touching || strip.right() > page.width() - touching) && strip.contains(place) &&
                      other->fill();
           });
}

// With what goes beyond the frames, such as the tip of a speech bubble.
static QRectF paintedArea(const DrawnLogo& logo)
{
    // The rim leaves room around the shapes; paintLogo cuts off what stays unpainted.
    constexpr double rim = 1; // points
    QRectF area;
    for (const drawing::AbstractShape* part : logo.parts)
        area |= rectTwipsToPoints(drawing::CalcOutRect(*part)) | shapeForm(*part).boundingRect();
    return area.adjusted(-rim, -rim, rim, rim);
}

PaintedLogo paintLogo(const DrawnLogo& logo, _Slide& slide)
{
    // A point is 1/72 inch, so a logo of 60 points, rim included, is asked for with 250 pixels on
    // its longer side.
    constexpr double pixelsPerPoint = 300.0 / 72;
    constexpr int seen = 8; // of 255
    const QRectF area = paintedArea(logo);
    const QImage whole =
        paintShapes(logo.parts, area, qRound(pixelsPerPoint * std::max(area.width(), area.height())), &slide)
            .convertToFormat(QImage::Format_ARGB32);
    QRect painted;
    for (int y = 0; y < whole.height(); ++y)
        for (int x = 0; x < whole.width(); ++x)
            if (qAlpha(whole.pixel(x, y)) > seen)
                painted |= QRect(x, y, 1, 1);
    // Also catches an image without pixels, before its size is divided by below.
    if (painted.isEmpty())
        return {};
    // Taken from the image as it came out, since its size in whole pixels needn't match the
    // resolution exactly. The frame thus tells in points where the cropped picture lies on the
    // page.
    const double across = area.width() / whole.width(), down = area.height() / whole.height();
    return {whole.copy(painted),
            {area.left() + painted.left() * across, area.top() + painted.top() * down, painted.width() * across,
             painted.height() * down}};
}

} // namespace BEAUTIFYDOCUMENT
