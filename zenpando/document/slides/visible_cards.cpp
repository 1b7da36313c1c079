/*
 * Gives cards, panels and sheets new fills when a change of colours has made them stand out,
 * vanish or run together. The functions compare a shape's former look with its present one, or
 * with the ground behind it, by contrast limits such as unseen, seen and clear. The three that
 * keep a former look tell whether they set a fill; raiseCard() doesn't tell. keepCardsAlike()
 * works on many shapes at once and starts from the fills they have by then, so it belongs after
 * the changes to single cards.
 */
#include "zenpando/document/slides/visible_cards.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/colours/quiet_colors.h"
#include "zenpando/document/slides/colours/showing_colors.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/elements.h"

#include <algorithm>
#include <map>
#include <tuple>

using drawing::Color;
using drawing::Fill;
using drawing::FillType;

namespace BEAUTIFYDOCUMENT::visible
{

bool bearsOthers(const Shape& shape)
{
    const QRectF frame = shape.frame();
    const DrawingShapes leaves = collectSlideShapes(shape.page().shapes(), Collect::Leaves);
    // The search starts at the shape itself, so leaves that come before it in the list don't
    // count. A group is no leaf: the search then starts at the end and the answer is false.
    // Another shape is borne when its centre lies in the frame, even if it sticks out.
    return std::any_of(std::ranges::find(leaves, &shape.drawing()), leaves.end(), [&](drawing::AbstractShape* other) {
        return &other->api() != &shape && isShown(other->api()) && frame.contains(other->api().frame().center());
    });
}

bool isBox(const Shape& shape)
{
    const std::optional<drawing::Geometry2D> form = shape.drawing().geometry();
    // A shape without a geometry counts as a box.
    return !form || form->presetName() == "rect" || form->presetName() == "roundRect";
}

bool maySink(const Shape& shape, bool isColoredFill)
{
    constexpr double largestPlain = 0.03, largest = 0.15;                                               // of the slide
    const bool isDrawn = shape.type() == ShapeType::Freeform || (!isBox(shape) && !bearsOthers(shape)); // no card
    // A drawn form is measured by what it fills, as its frame may be mostly empty; a box by its
    // frame. Without a coloured fill, a box on 5% of the slide passes and a drawn form of that
    // size doesn't, unless it has text. With a coloured fill both need more than 15%, and text
    // doesn't help.
    const double share = isDrawn ? filledShare(shape) : shareOfPage(shape);
    if (isColoredFill)
        return share > largest;
    return share > (isDrawn ? largest : largestPlain) || shape.drawing().hasText();
}

// A dark label on a photo that goes on from the margin beside it.
static bool isFromMargin(const Shape& label, const Look& before)
{
    const QRectF frame = label.frame();
    return before.color && isDarkColor(*before.color) &&
           std::ranges::none_of(collectSlideShapes(label.page().shapes(), Collect::Leaves),
                                [&](const drawing::AbstractShape* leaf) {
                                    // The picture has to hold the whole label. One that the label
                                    // merely overlaps doesn't count.
                                    return leaf->isPicture() && leaf->api().frame().contains(frame);
                                });
}

// A door in the wall of a plan, or another piece that something lacks: nothing but the page's colour. A label in the
// gap of a line is no card, either.
static bool isGap(const Shape& shape, const Look& before)
{
    // Text normally speaks for a card, so a shape with text passes only if its fill was hardly
    // told from its ground or it came from the margin. A shadow rules a gap out, as it shows the
    // shape even in the page's colour.
    return isPlainDrawing(shape) && isBox(shape) && before.edgeToPage < unseen &&
           !shape.drawing().effects().outerShadow &&
           (!shape.drawing().hasText() || before.fill < clear || isFromMargin(shape, before));
}

bool keepSheet(Shape& shape, const Look& before, const Look& now, const ShapeReader& reader)
{
    // A scheme colour that changed along with the theme is left as it is, unless the shape is
    // covered.
    const bool hasFollowed = before.color != now.color && shape.fill().color().isScheme() && !reader.isCovered();
    const bool isSheet = isLargeArea(shape) && !hasFollowed;
    // Goes on only for a shape that was one with the page and now stands out from it. A contrast
    // of 0 is turned away separately, since it would pass as less than unseen.
    if (before.toPage == 0 || before.toPage >= unseen || now.toPage < unseen || !(isSheet || isGap(shape, before)))
        return false;
    shape.setFill(recolored(shape.fill(), reader.page().color()));
    // The fill now has the page's colour, so an edge that showed before and has faded would leave
    // nothing to see. It takes the text colour instead.
    if (before.edgeToPage >= seen && now.edgeToPage < seen && shape.line().isVisible())
        setLineFill(shape, recolored(*shape.line().fill(), Color(Color::Text1)));
    return true;
}

bool keepPanelQuiet(Shape& shape, const Look& before, const Look& now, const Ground& ground, const ShapeReader& reader)
{
    constexpr double smallest = 0.03, clearest = 0.05; // of the page, of the panel
    constexpr float quiet = 1.12f;
    // Meant for a see-through panel that was lighter than its ground and no longer is, yet shows
    // clearly. Opaque fills, with less than 5% transparency, and panels under 3% of the page are
    // left alone.
    if (before.isColored || !before.isLighter || now.isLighter || shape.fill().kind() != FillType::Solid ||
        shape.fill().transparency() < clearest || now.fill < seen || shareOfPage(shape) < smallest)
        return false;
    shape.setFill(faintFill(shape.fill(), colorThatHides(ground, reader), ground, reader, quiet));
    return true;
}

// Only some of its colours have gone with the page.
static bool isTorn(const Fill& fill, const Ground& ground, const ShapeReader& reader)
{
    const std::vector<Color> colors = changeableColorsOf(fill);
    const auto isSeen = [&](const Color& color) { return contrastOn(ground, color.toRgb(reader.theme())) >= seen; };
    const auto count = std::ranges::count_if(colors, isSeen);
    // Of three colours, one or two must still be seen. A fill with a single colour is never torn.
    return count > 0 && count < std::ssize(colors);
}

// Such as the cab of a lorry.
static bool isPartOfGroup(const Shape& shape)
{
    return shape.parentGroup() && shape.type() == ShapeType::Freeform && !shape.drawing().hasText();
}

bool keepCard(Shape& shape, const Look& before, const Look& now, const Ground& ground, const ShapeReader& reader)
{
    constexpr double smallest = 0.02;               // of the slide
    constexpr float onLight = 1.1f, onDark = 1.17f; // where the same contrast is seen less
    const bool isThinSheet = shape.fill().transparency() > 0.5;
    const Fill fill = shape.fill();
    // The card must have been faint but visible, and must now be lost or torn. If its line was
    // clear and still is, the line alone shows the card and the fill may stay.
    if (before.fill < unseen || before.fill >= seen || (now.fill >= unseen && !isTorn(fill, ground, reader)) ||
        shareOfPage(shape) < smallest || changeableColorsOf(fill).empty() || before.ground != Look::NoGround ||
        std::min(before.line, now.line) >= clear)
        return false;
    // A thin sheet gets its old contrast back. On a light page the old contrast is kept up to 1.1.
    // On a dark one 1.17 is the goal, and a piece of a group may keep more than that, so that it
    // still fits the pieces around it.
    const float wanted = isThinSheet                                 ? before.fill
                         : !reader.isDark(Color(Color::Background1)) ? std::min(before.fill, onLight)
                         : isPartOfGroup(shape)                      ? std::max(before.fill, onDark)
                                                                     : onDark;
    shape.setFill(faintFill(fill, Color(Color::Background1), ground, reader, wanted));
    return true;
}

// Such as the walls around a floor: another box covers most of it.
static bool isRim(const Shape& shape)
{
    constexpr double least = 0.7;
    const QRectF frame = shape.frame();
    const DrawingShapes leaves = collectSlideShapes(shape.page().shapes(), Collect::Leaves);
    return std::any_of(std::ranges::find(leaves, &shape.drawing()), leaves.end(), [&](drawing::AbstractShape* other) {
        const QRectF inner = other->api().frame();
        // The inner box must be opaque and lie wholly inside. In a frame of 100 by 100, one of 90
        // by 80 covers 72% and makes a rim; one of 80 by 80 covers 64% and doesn't.
        return &other->api() != &shape && isShown(other->api()) && other->api().fill().kind() == FillType::Solid &&
               other->api().fill().transparency() <= 0 && frame.contains(inner) &&
               inner.width() * inner.height() > least * frame.width() * frame.height();
    });
}

float raisedOnDark(const Shape& shape, const Look& before)
{
    constexpr float strong = 3, least = 1.4f, clearly = 1.8f;
    // A text card that stood out strongly, at 3 or more, is raised to 1.8; others to 1.4.
    return before.fill >= strong && shape.drawing().hasText() ? clearly : least;
}

void raiseCard(Shape& shape, const Look& before, const Ground& ground, const ShapeReader& reader)
{
    constexpr float onLight = 1.12f, ofRim = 3;
    constexpr double tintOfBubble = 0.8;
    const Color plain = colorThatHides(ground, reader);
    const bool isOnDark = reader.isDark(plain);
    // A rim needs more contrast than a card, or it would run into the floor it surrounds. If no
    // grey reaches that, the shape is treated like any other below.
    if (const auto grey = isOnDark && !before.isColored && isRim(shape)
                              ? colorThatShows(false, ground, reader, ofRim, ofRim)
                              : std::nullopt) {
        shape.setFill(recolored(shape.fill(), *grey));
        return;
    }
    const bool isCard = isBox(shape) || shape.drawing().hasText(); // or a speech bubble, but no wave
    // On a dark ground only shapes that were not lighter than theirs go on, on a light ground only
    // those that were. There the shape must also be a box or have text. Shapes with a shadow or a
    // see-through fill are left alone, and so are those on masters and layouts.
    if (before.isColored || before.isLighter == isOnDark || (!isOnDark && !isCard) || before.ground != Look::NoGround ||
        shape.page().kind() != PageKind::Slide || shape.fill().transparency() > 0 ||
        shape.drawing().effects().outerShadow)
        return;
    if (isOnDark || isBox(shape)) {
        const float wanted = isOnDark ? raisedOnDark(shape, before) : onLight;
        shape.setFill(faintFill(shape.fill(), plain, ground, reader, wanted));
        return;
    }
    // What comes this far is a shape with text that is no box, on a light ground. It gets a pale
    // tint of the accent colour instead of a faint grey.
    Color tint(Color::Accent1);
    tint.setBrightness(tintOfBubble);
    shape.setFill(recolored(shape.fill(), tint));
}

bool wouldJoinAnother(const Shape& card, const Color& next, const ShapeContrasts& before, const ShapeReader& reader)
{
    constexpr float clearly = 0.04f, hardly = 0.02f;
    const std::optional<QRgb> own = before.of(card.id()).color, shade = reader.plainColorOf(Fill::solid(next));
    const auto isToldFromIt = [&](const drawing::AbstractShape* leaf) {
        const std::optional<QRgb> former = before.of(leaf->api().id()).color;
        const std::optional<QRgb> now = reader.plainColorOf(leaf->api().fill());
        // Two shapes would join if their colours were at least 0.04 apart before and would now be
        // less than 0.02 apart. The card can't match itself, as its former colour is compared with
        // the same colour.
        return former && now && drawing::difference(*own, *former) >= clearly &&
               drawing::difference(*shade, *now) < hardly;
    };
    return own && std::ranges::any_of(collectSlideShapes(card.page().shapes(), Collect::Leaves), isToldFromIt);
}

void keepCardsAlike(const std::vector<Shape*>& shapes, const ShapeContrasts& before)
{
    std::map<std::tuple<QRgb, int, int>, std::vector<Shape*>> kinds;
    // Cards are alike when they had the same colour and the same size in whole points: widths of
    // 119.8 and 120.3 both count as 120. Only the former look sorts them, so cards whose fills
    // have since drifted apart still meet here.
    for (Shape* shape : shapes)
        if (const Look look = before.of(shape->id());
            look.color && look.fill < seen && isBox(*shape) && shape->fill().kind() == FillType::Solid)
            kinds[{*look.color, qRound(shape->width()), qRound(shape->height())}].push_back(shape);
    for (const auto& [kind, cards] : kinds) {
        // The card that stood out most before lends its fill; among equals it is the first in the
        // given order. The fill is copied, as its owner is one of the cards in the loop below. A
        // card without a partner keeps its own.
        const Fill fill = (*std::ranges::max_element(cards, {}, [&](const Shape* card) {
                              return before.of(card->id()).fill;
                          }))->fill();
        for (Shape* card : cards)
            if (card->fill() != fill)
                card->setFill(fill);
    }
}

} // namespace BEAUTIFYDOCUMENT::visible
