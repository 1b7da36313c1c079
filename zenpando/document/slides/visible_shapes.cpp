/*
 * Brings back what shapes lost when a slide's colours changed, and hides or calms what came to the
 * fore instead. ShapeContrasts first walks the slide from back to front and stores, by shape id,
 * how each visited shape stood out from its ground. After the change, keepShapesVisible walks in
 * the same order, compares the stored look with the present one and recolours a shape where they
 * disagree. What needs the whole slide, such as marks like their words, equal cards and shared
 * colours, is settled after that walk. The ids must therefore stay the same between both walks.
 */
#include "zenpando/document/slides/visible_shapes.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/drawn_logos.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/quiet_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/colours/showing_colors.h"
#include "zenpando/document/slides/colours/staying_colors.h"
#include "zenpando/document/slides/colours/visible_lines.h"
#include "zenpando/document/slides/colours/visible_marks.h"
#include "zenpando/document/slides/visible_cards.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/elements.h"
#include "host/text/textbody.h"
#include "host/text/textframe.h"

#include <QSet>

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

using drawing::Color;
using drawing::Fill;
using drawing::FillType;

namespace BEAUTIFYDOCUMENT
{

using namespace visible;

namespace
{

// What has the colour of its ground: forgotten things between or below words, the inside of a drawn circle.
void keepHidden(Shape& shape, const Look& before, const Look& now, const Ground& ground, const ShapeReader& reader)
{
    // A look of 0 means that there is no such fill or line, so only what existed and was below
    // unseen counts as hidden. As unseen is above 0, a line that comes to light has a fill to read
    // below.
    const auto comesToLight = [](float former, float present) {
        return former > 0 && former < unseen && present >= unseen;
    };
    // The shadow shows the shape's outline whatever its fill is, so such a shape isn't treated as
    // hidden.
    if (shape.drawing().effects().outerShadow)
        return;
    if (comesToLight(before.fill, now.fill))
        shape.setFill(recolored(shape.fill(), colorThatHides(ground, reader)));
    if (comesToLight(before.line, now.line))
        setLineFill(shape, recolored(*shape.line().fill(), colorThatHides(ground, reader)));
}

// A shadow or a light that ends in the page.
void keepFading(Shape& shape, const Look& before, const Ground& ground, const ShapeReader& reader)
{
    const Fill fill = shape.fill();
    // One bit for each stop that ended in the ground. Those that still do are taken out: with
    // 0b101 before and 0b100 now, 0b001 is left, and only the first stop is mended.
    const quint32 torn = before.fadingStops & ~stopsInColorOf(ground, fill, reader.theme());
    if (torn == 0 || before.fill < unseen || fill.kind() != FillType::Gradient)
        return;
    Fill fading = fill;
    QVector<drawing::GradientStop> stops = fill.stops();
    for (int number = 0; number < stops.size(); ++number)
        if (torn & 1u << number) {
            // The stop keeps its own transparency, so that the gradient fades along the same
            // course in the new colour.
            Color hidden = colorThatHides(ground, reader);
            hidden.setTransparency(stops[number].color.transparency());
            stops[number].color = hidden;
        }
    fading.setStops(stops);
    shape.setFill(fading);
}

// One that was pale all over would be a glaring spot between dark ends.
void keepGlowFaint(Shape& shape, const Look& before, const Ground& ground, const ShapeReader& reader)
{
    constexpr double step = 0.1, darkest = -0.8;
    const Fill fill = shape.fill();
    if (before.fadingStops == 0 || before.fill >= clear || fill.kind() != FillType::Gradient ||
        !reader.isDark(Color(Color::Background1)))
        return;
    Fill faint = fill;
    QVector<drawing::GradientStop> stops = fill.stops();
    for (drawing::GradientStop& stop : stops) {
        const auto isLoud = [&](const Color& color) {
            return contrastOn(ground, color.toRgb(reader.theme())) >= clear;
        };
        if (stop.color.transparency() > 0 || !isLoud(stop.color))
            continue;
        // Starts again from the base, without the stop's own brightness, and tries that first;
        // then it goes darker by 0.1 at a time until the stop is no longer clear on its ground.
        // Stops with some transparency were skipped above.
        Color shade = stop.color.base();
        for (double brightness = 0; isLoud(shade) && brightness > darkest;)
            shade.setBrightness(brightness -= step);
        stop.color = asGrey(shade, reader);
    }
    faint.setStops(stops);
    // A gradient in which nothing was too loud is not written back.
    if (faint != fill)
        shape.setFill(faint);
}

// White dots and rings on a coloured band, which the page's colours would turn dark beside its light words.
bool keepLight(Shape& shape, const Look& before, const Look& now, const Ground& ground, const ShapeReader& reader)
{
    constexpr double largest = 0.03; // of the page
    constexpr float asClear = 0.8f;  // a theme's white is less so
    // Judged by the fill if that was clear, else by the line; the same one is recoloured below.
    const bool isFilled = before.fill >= clear;
    const float former = isFilled ? before.fill : before.line, present = isFilled ? now.fill : now.line;
    if (before.isColored || std::max(before.fill, before.line) < clear || before.isLighter == now.isLighter ||
        present == 0 || shareOfPage(shape) > largest)
        return false;
    // On another colour all that is alike has one ink, as clear as it gets.
    const bool isOnGrey = !ground.empty() && isMiddleGrey(ground[ground.size() / 2]);
    // The new colour has to beat the present contrast. On a middle grey 0.8 of the former is
    // enough: if 5 has become 4.5, the limit is 4, not 4.5. It never falls below seen.
    const float needed = std::max(isOnGrey ? std::min(present, asClear * former) : present, seen);
    // Takes the first of the two plain colours that lies on the same side of the ground as before.
    // If neither is clear enough, the shape is left to the cases after this one.
    for (const auto plain : {Color::Text1, Color::Background1})
        if (const Color color(plain); reader.isLighterThan(ground, color) == before.isLighter &&
                                      contrastOn(ground, color.toRgb(reader.theme())) > needed) {
            if (isFilled)
                shape.setFill(recolored(shape.fill(), color));
            else
                setLineFill(shape, recolored(*shape.line().fill(), color));
            return true;
        }
    return false;
}

// A pale grey bar of a drawn chart, or the mark that explains it: as faint on a dark page, it would be none.
bool keepMark(Shape& shape, const Look& before, const Ground& ground, const ShapeReader& reader)
{
    constexpr float least = 1.25f;
    constexpr double largest = 0.03; // of the page
    // Only for a small, opaque thing without words on the slide itself, light grey and a little
    // darker than its ground, with a contrast from 1.25 up to seen. One whose line was seen as
    // well doesn't need this, and one that bears others is a panel, not a mark.
    if (!before.color || before.isColored || isDarkColor(*before.color) || before.isLighter || before.fill < least ||
        before.fill >= seen || before.line >= seen || !reader.isDark(Color(Color::Background1)) ||
        shape.page().kind() != PageKind::Slide || shape.fill().kind() != FillType::Solid ||
        shape.fill().transparency() > 0 || shape.drawing().hasText() || shareOfPage(shape) > largest ||
        bearsOthers(shape))
        return false;
    const std::optional<Color> color = colorThatShows(false, ground, reader, clear, clear);
    if (color)
        shape.setFill(Fill::solid(*color));
    return color.has_value();
}

// Snow on a mountain, white as the page was: it is told from what it lies on, which has kept its colour.
bool isPartOfDrawing(const Shape& shape, const Look& before, const Look& now, const Ground& ground,
                     const ShapeReader& reader)
{
    constexpr double least = 0.3; // of its ground
    if (!before.color || isDarkColor(*before.color) || now.color != before.color || isBox(shape) ||
        shape.drawing().hasText() || reader.page().kind() != FillType::Solid)
        return false;
    const QRgb page = reader.page().color().toRgb(reader.theme());
    // A sample of the ground counts if it differs from the page and also from the shape, for only
    // such ground tells the shape apart. Of 10 samples 3 are enough. An empty ground would pass as
    // 0 >= 0, but keepShapesVisible leaves before that.
    const auto isThing = [&](QRgb below) {
        return difference(below, page) >= seen && difference(below, *before.color) >= seen;
    };
    return double(std::ranges::count_if(ground, isThing)) >= least * double(ground.size());
}

// Grey ornaments and cards that were hardly seen. Lines as faint as that don't vanish either.
void keepFaint(Shape& shape, const Look& before, const Look& now, const Ground& ground, const ShapeReader& reader)
{
    const auto comesToLight = [](float former, float present) {
        return former > 0 && former < seen && present >= clear;
    };
    // Contrast 1 is no difference, so only the part above 1 is compared. From 1.2, a present 1.1
    // counts as vanished, as 0.1 is less than 0.6 * 0.2 = 0.12; 1.15 doesn't.
    const auto vanishes = [](float former, float present) {
        constexpr float share = 0.6f; // of what stood out
        return former >= unseen && former < seen && present - 1 < share * (former - 1);
    };
    if (before.isColored || isPartOfDrawing(shape, before, now, ground, reader))
        return;
    const Color plain = colorThatHides(ground, reader);
    if (comesToLight(before.fill, now.fill))
        shape.setFill(faintFill(shape.fill(), plain, ground, reader, before.fill));
    // An arrow may become clearer, since it points at something. A faint line is only brought back
    // where the shape had no fill, which could have shown it instead.
    if (now.line > 0 && ((comesToLight(before.line, now.line) && !isArrow(shape)) ||
                         (before.fill == 0 && vanishes(before.line, now.line))))
        setLineFill(shape, faintFill(*shape.line().fill(), plain, ground, reader, before.line));
}

// A dark ground in the theme's colour for texts, when that has become light.
bool hasTurnedAgainstPage(const Shape& shape, const Look& before, const Look& now, const ShapeReader& reader)
{
    // Both looks have to be that of a ground, and of opposite kinds. Only scheme colours count, as
    // these turn with the mapping. The last condition holds where shape and page disagree: a dark
    // ground on a light page, or a light one on a dark page.
    return before.ground != Look::NoGround && now.ground != Look::NoGround && now.ground != before.ground &&
           shape.fill().color().isScheme() &&
           reader.isDark(Color(Color::Background1)) != (now.ground == Look::DarkGround);
}

// On which an orange dash is as dull as on a red card.
bool hasStrongPage(const ShapeReader& reader)
{
    constexpr int strong = 100; // between the channels
    const Fill& page = reader.page();
    return page.kind() == FillType::Solid && chromaOf(page.color().toRgb(reader.theme())) >= strong;
}

// Much of a page in one colour: where it was calm, a glaring one would outshine all else. Boxes of a slide's drawings
// are smaller, or don't reach from side to side.
bool isPanel(const Shape& shape)
{
    constexpr double large = 0.2, wide = 0.8; // of the page
    // On layouts and masters the width doesn't matter. On a slide a band needs 0.8 of it, which is
    // 768 points of 960, unless it covers more than a fifth of the page.
    const bool isBand =
        shape.page().kind() != PageKind::Slide || shape.frame().width() >= wide * shape.page().size().width();
    return shareOfPage(shape) > large || (isBand && isLargeArea(shape));
}

// A pale one with nothing but its own words stands out from a dark page as little as it did from a light one. A small
// block beside a heading is to be seen there, too, but doesn't outshine it.
bool keepPanelCalm(Shape& shape, const Look& before, const Look& now, const std::optional<QRgb>& formerPage,
                   const Ground& ground, const ShapeReader& reader)
{
    constexpr double step = 0.05, darkest = -0.8;
    constexpr double small = 0.03; // of the page
    constexpr int strong = 100;    // between the channels, as of a line marked in yellow
    if (!before.color || chromaOf(*before.color) >= strong || before.fill < unseen || before.fill >= clear ||
        now.fill < clear || !formerPage || isDarkColor(*formerPage) || !reader.isDark(Color(Color::Background1)) ||
        shape.fill().kind() != FillType::Solid || shape.fill().transparency() > 0 || bearsOthers(shape))
        return false;
    const bool isLarge = isPanel(shape);
    const bool isBlock = shareOfPage(shape) < small && isBox(shape) && !shape.drawing().hasText();
    // For a small block a mere tint is enough, provided that its present colour is an accent; a
    // panel must have been coloured.
    const bool hadHue = before.isColored || (isBlock && before.tint > 0 && isAccent(shape.fill().color()));
    if (!hadHue || !(isLarge || isBlock))
        return false;
    // A panel may stand out as much as it did, or up to seen; a small block up to clear, since it
    // is there to be noticed.
    const float most = isLarge ? std::max(before.fill, seen) : clear;
    Color shade = shape.fill().color();
    // The present shade is tried first. A lightened one then skips the way back: from a brightness
    // of 0.4 it goes straight to -0.05, then on to -0.1, until the contrast is low enough.
    for (double brightness = std::min(0.0, shade.brightness());
         contrastOn(ground, shade.toRgb(reader.theme())) > most && brightness > darkest;)
        shade.setBrightness(brightness -= step);
    shape.setFill(Fill::solid(shade));
    return true;
}

bool liesOnPicture(const Shape& shape)
{
    // Goes on to the parent pages, the layout and its master, since what is drawn there lies below
    // everything on the slide.
    for (SlideBase* page = &shape.page(); page; page = page->parentPage())
        for (const drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves)) {
            // The leaves come from back to front, so whatever follows the shape lies above it and
            // can't be its ground.
            if (leaf == &shape.drawing())
                break;
            if ((leaf->isPicture() || leaf->api().fill().hasBlip()) && leaf->api().frame().intersects(shape.frame()))
                return true;
        }
    return false;
}

// Over photos, in the very colour of the page, so that nobody sees where it ends beside them. A sign on one may be as
// white, but has to be seen.
bool keepVeilOfPage(Shape& shape, const Look& before, const std::optional<QRgb>& formerPage, const Ground& ground,
                    const ShapeReader& reader)
{
    const Fill fill = shape.fill();
    // A page that had no single colour never equals the shape's, so the veil needs a plain page
    // before as well as now.
    if (fill.kind() != FillType::Solid || fill.transparency() <= 0 || !before.color || before.color != formerPage ||
        reader.page().kind() != FillType::Solid || !liesOnPicture(shape))
        return false;
    if (isDarkVeilOnPhoto(shape) && !reader.isDark(reader.page().color()))
        return true;
    // The page's colour is only tried here. It stays if the shape may sink, or if it still stands
    // out by the root of its former contrast, kept between lost and clear: 4 asks for 2, as far as
    // these limits allow.
    shape.setFill(recolored(fill, reader.page().color()));
    if (maySink(shape, false) || reader.lookOf(shape, ground).fill >= std::clamp(std::sqrt(before.fill), lost, clear))
        return true;
    // Puts the fill back, as the cases after this one have to see the shape untouched.
    shape.setFill(fill);
    return false;
}

// Settles one shape, from special cases to general ones. The first three calls may each mend
// something without ending the work; after them, the first case that takes charge ends it. What is
// left over is a shape that may have become too faint: it has to reach a limit that depends on its
// kind, and if it doesn't, its fill or its line gets another colour. Reordering the cases would
// hand shapes to a rule that is too coarse for them.
void keepVisible(Shape& shape, const ShapeContrasts& all, const ShapeContrasts::Words& words, const Ground& ground,
                 const ShapeReader& reader)
{
    const Look before = all.of(shape.id());
    keepHidden(shape, before, reader.lookOf(shape, ground), ground, reader);
    keepFading(shape, before, ground, reader);
    keepGlowFaint(shape, before, ground, reader);
    // Measured again, as the calls above may have given the shape another fill or line.
    const Look now = reader.lookOf(shape, ground);
    if ((before.isVeil && !now.isVeil) || (before.isVeilOfDesign && !now.isVeilOfDesign) ||
        hasTurnedAgainstPage(shape, before, now, reader)) {
        shape.setFill(recolored(shape.fill(), Color(Color::Background1)));
        return;
    }
    // The calls are tried from left to right, and the first that returns true has settled the
    // shape; those after it aren't made. Each therefore has to leave the shape as it was when it
    // returns false.
    if (keepVeilOfPage(shape, before, all.page(), ground, reader) || keepPointer(shape, before, now, ground, reader) ||
        keepPatch(shape, before, now, reader) || keepMarkOfCell(shape, before, now, ground, reader) ||
        keepSheet(shape, before, now, reader) || keepCard(shape, before, now, ground, reader) ||
        keepPanelQuiet(shape, before, now, ground, reader) ||
        keepPanelCalm(shape, before, now, all.page(), ground, reader) ||
        keepLight(shape, before, now, ground, reader) || keepMark(shape, before, ground, reader))
        return;
    if (before.tint > 0 && now.fill >= clear && isAccent(shape.fill().color())) {
        if (shape.page().kind() != PageKind::Slide && reader.isDark(Color(Color::Background1))) { // an ornament
            shape.setFill(
                faintFill(shape.fill(), colorThatHides(ground, reader), ground, reader, std::max(before.fill, lost)));
            return;
        }
        // A tint that has turned into the full accent gets its former lightness back: with a tint
        // of 0.6, the accent's base at a brightness of 0.6, then quietened.
        Color paler = shape.fill().color().base();
        paler.setBrightness(before.tint);
        shape.setFill(recolored(shape.fill(), quietTint(paler, *before.color, reader.theme())));
        return;
    }
    // The colour is still a tint, but a louder one than before. Here the former lightness is
    // matched instead of the former brightness, as accents differ in how light they are.
    if (before.tint > 0 && now.color && tintLike(*now.color) > 0 && isAccent(shape.fill().color()) &&
        isLouderGround(*now.color, *before.color)) {
        const Color paler = asLightAs(*before.color, shape.fill().color().base(), reader.theme());
        shape.setFill(recolored(shape.fill(), quietTint(paler, *before.color, reader.theme())));
        return;
    }
    keepFaint(shape, before, now, ground, reader);
    constexpr double large = 0.2; // of the page; a theme's own cards are smaller
    const bool isLarge = shareOfPage(shape) > large || (reader.isDark(Color(Color::Background1)) && isPanel(shape));
    const bool mayGlare = isLarge && now.fill >= unseen; // in the page's colour, it would become a pane on it
    if (before.color && now.color && before.color != now.color && mayGlare && shape.fill().transparency() <= 0)
        if (const std::optional<Color> quiet = quietColor(shape.fill().color(), *before.color, reader.theme())) {
            shape.setFill(Fill::solid(*quiet));
            return;
        }
    if (now.color && now.color != before.color && shape.fill().transparency() <= 0) {
        const Color present = shape.fill().color();
        // Light words come first if the card's former colour bore both kinds. Without words on
        // that colour there is no demand, and the card goes on to the rules below.
        const std::optional<Color> color = words.light > 0 ? bearingColor(present, before, words.light, reader)
                                           : words.dark > 0 && present.isScheme() // else it has turned with its page
                                               ? paleColor(present, words.dark, reader)
                                               : std::nullopt;
        // A card of the theme's doesn't grow dark for its words where it would take the colour of another one.
        const bool joinsAnother =
            color && words.light > 0 && before.isOfTheme && wouldJoinAnother(shape, *color, all, reader);
        if (color && !joinsAnother) {
            shape.setFill(Fill::solid(*color));
            return;
        }
    }
    if (before.fill >= seen && !before.isColored && isBlueGrey(shape.fill(), reader)) {
        Color pale(reader.isDark(Color(Color::Background1)) ? Color::Text1 : Color::Background1);
        pale.setBrightness(-0.25);
        shape.setFill(recolored(shape.fill(), pale));
        return;
    }
    const float former = std::max(before.fill, before.line);
    const bool hasText = shape.drawing().hasText();
    const bool isIcon = !hasText && (reader.isOnCard(shape) || hasStrongPage(reader));
    const bool isLikeCard = !hasText && before.fill >= seen && isForCards(shape.fill().color());
    // White or black on its ground, like chalk; or the frame of words without a card.
    const bool isDrawn = isIcon || isLikeCard || (!before.isColored && (!hasText || before.fill < seen));
    const bool turnsDark = !before.isColored && !before.isLighter && reader.isDark(Color(Color::Background1));
    constexpr float clearLine = 3; // thin ones are lost sooner
    const bool isLine =            // also around the white blades of a windmill
        isDrawn && !hasText && (before.fill == 0 || (before.fill < seen && !isBox(shape)));
    // Examples for a former contrast of 4: a line needs half of it, 2; other drawn things need its
    // root, also 2. For 10, half would be 5, but a line is content with 3. Both are kept from
    // falling below lost.
    const float needed = isLine                             ? std::clamp(former / 2, lost, clearLine)
                         : isDrawn                          ? std::clamp(std::sqrt(former), lost, clear)
                         : turnsDark && before.fill >= seen ? raisedOnDark(shape, before)
                                                            : lost;
    if (former < seen)
        return;
    // Looks once more, because keepFaint may have changed the shape. It is enough if either the
    // fill or the line can be seen.
    if (const Look settled = reader.lookOf(shape, ground); std::max(settled.fill, settled.line) >= needed)
        return;
    if (keepPaleForm(shape, before, ground, reader))
        return;
    // Recolours the part that made the shape visible before. A shape whose fill was fainter than
    // seen is mended by its line.
    const bool wasFilled = before.fill >= seen;
    const Fill fill = wasFilled ? shape.fill() : shape.line().fill().value_or(Fill());
    const std::vector<Color> colors = changeableColorsOf(fill);
    // The dark blue of a page is no colour for what was grey.
    const bool isInColor = !colors.empty() && isColored(colors.front().toRgb(reader.theme())) &&
                           (before.isColored || isAccent(colors.front()));
    if (colors.empty())
        return;
    // A card that may sink isn't given a strong colour; raiseCard lifts it slightly, if at all.
    if (wasFilled && maySink(shape, isInColor)) {
        raiseCard(shape, before, ground, reader);
        return;
    }
    // A thin line first tries a grey made from its own colour. Only if none shows enough is a
    // colour looked for that is as clear as it was, on the same side of the ground.
    std::optional<Color> color = isLine ? greyThatShows(colors.front(), ground, reader, needed) : std::nullopt;
    if (!color)
        color = colorThatShows(isIcon ? before.isColored : isInColor, ground, reader,
                               wasFilled ? before.fill : before.line, std::max(seen, needed), before.isLighter);
    if (!color)
        return;
    if (wasFilled) {
        shape.setFill(recolored(fill, *color));
        return;
    }
    drawing::Outline line = shape.line();
    line.setFill(recolored(fill, *color));
    shape.setLine(line);
}

bool isInOneInk(const Shape& shape)
{
    return shape.fill().kind() == FillType::Solid && shape.line().isVisible() && *shape.line().fill() == shape.fill();
}

// A black half of a disc with a line as black around it is one figure. Colours are shared later.
bool wasInOneInk(const std::vector<SharedColors::Former>& parts)
{
    using Part = SharedColors::Part;
    // Compares the stored colours, from before the change. A part that is missing on either side
    // means that there weren't two to be alike.
    const auto fill = std::ranges::find(parts, Part::Fill, &SharedColors::Former::part);
    const auto line = std::ranges::find(parts, Part::Line, &SharedColors::Former::part);
    return fill != parts.end() && line != parts.end() && fill->color == line->color && !isColored(fill->color);
}

// Seen over its whole length, as far as it was.
void keepOpenLine(Shape& shape, const Look& before, const ShapeReader& reader)
{
    constexpr double largestGap = 12, largestShare = 0.15; // points, of its length
    if (!isOpenLine(shape) || before.pointer)
        return;
    const Fill line = *shape.line().fill();
    const Ground ground = reader.groundAlong(shape);
    // The line may be hidden over a little more of its length than before: 12 points, but at most
    // 0.15 of it. One of 250 by 20 is about 251 long, so 0.05 is added; below 80 points the share
    // of 0.15 is the smaller limit.
    const double length = std::hypot(shape.width(), shape.height());
    const double most = before.hiddenPart + std::min(largestShare, largestGap / std::max(length, 1.0));
    const auto isSeen = [&](const Fill& fill) { return reader.hiddenPartOf(fill, ground) <= most; };
    if (isSeen(line))
        return;
    // The first colour that is seen along the whole line wins, with the text colour before the
    // accents. If none is, the line stays as it is.
    for (const auto other : {Color::Text1, Color::Accent1, Color::Accent2, Color::Accent3, Color::Accent4})
        if (const Fill fill = recolored(line, Color(other)); isSeen(fill))
            return setLineFill(shape, fill);
}

// Visits drawings, tables and SmartArt from back to front. The reader gets a shape only after its
// visit, so that the ground of a shape consists of what lies below it, in the colours that the
// visit has left there. Pictures and other leaves aren't visited, but are passed on, as they are
// ground too. Hidden shapes, and placeholders of layouts and masters, are neither.
template<class Visit>
void forEachFromBack(SlideBase& slide, ShapeReader& reader, Visit visit)
{
    const bool isSlide = slide.kind() == PageKind::Slide;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        if (!isShown(shape) || (!isSlide && shape.isPlaceholder())) // which slides don't show
            continue;
        if (isPlainDrawing(shape) || shape.table() || shape.hasSmartArt() == TriTrue)
            visit(shape);
        reader.passOn(shape);
    }
}

} // namespace

bool isDarkVeilOnPhoto(Shape& shape)
{
    constexpr double rim = 2; // points
    const Fill fill = shape.fill();
    // The alpha is set to full so that the colour is judged by itself, however thin the veil is.
    if (fill.kind() != FillType::Solid || fill.transparency() <= 0 ||
        !takesLightWords(fill.color().toRgb(shape.page().themeAgent().interpreter()) | 0xFF000000))
        return false;
    // A veil may stick out by 2 points on each side: one of 960 by 540 needs a picture from 2 to
    // 958 across and from 2 to 538 down.
    const QRectF own = shape.frame().adjusted(rim, rim, -rim, -rim);
    const DrawingShapes leaves = collectSlideShapes(shape.page().shapes(), Collect::Leaves);
    // Stops at the shape itself, so a picture above it doesn't count. Unlike in liesOnPicture, one
    // picture has to contain the veil, and shapes filled with a picture don't do.
    return std::any_of(leaves.begin(), std::ranges::find(leaves, &shape.drawing()), [&](drawing::AbstractShape* below) {
        return below->isPicture() && below->api().frame().contains(own);
    });
}

float contrastOnGround(const std::vector<QRgb>& ground, QRgb color)
{
    return contrastOn(ground, color);
}

// Has to run before the colours change. Tables are stored by the contrasts of their rules,
// SmartArt by its faintest line, other shapes by their whole look. Words are stored by the colour
// of the card below them, not by the card, so all cards of one colour share their demands.
ShapeContrasts::ShapeContrasts(SlideBase& slide)
{
    ShapeReader reader(slide);
    std::map<QRgb, int> letters;
    // Stays empty for a page in a gradient or a picture. The alpha is set to full because the
    // value is compared with other colours as a whole.
    if (reader.page().kind() == FillType::Solid)
        m_page = reader.page().color().toRgb(reader.theme()) | 0xFF000000;
    forEachFromBack(slide, reader, [&](Shape& shape) {
        const Ground ground = reader.groundOf(shape);
        Look look;
        if (const Table* table = shape.table()) {
            m_rules.insert(shape.id(), contrastsOfRules(*table, ground, reader));
        } else if (shape.hasSmartArt() == TriTrue) {
            look.line = faintestLine(shape, reader);
        } else {
            look = reader.lookOf(shape, ground);
            if (isOpenLine(shape))
                look.hiddenPart = reader.hiddenPartOf(*shape.line().fill(), reader.groundAlong(shape));
        }
        m_looks.insert(shape.id(), look);
        if (isPlainDrawing(shape))
            m_parts.insert(shape.id(), SharedColors::partsOf(shape, ground, m_page, reader.theme()));
        for (const TextRun& run : textRunsOf(shape))
            if (run.fill.kind() == FillType::Solid)
                letters[run.fill.color().toRgb(reader.theme())] += run.length;
        if (const auto card = reader.cardOfWords(shape)) {
            if (card->second.dark > 0)
                m_darkWords.insert(shape.id(), card->first);
            Words& words = m_cards[card->first];
            // The highest demand of any text on this colour is kept, for light and dark words
            // apart.
            words = {std::max(words.light, card->second.light), std::max(words.dark, card->second.dark)};
        }
    });
    // Pictures aren't visited by the walk above. A drawing in dark lines asks for a pale card just
    // as dark words do.
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const auto card =
                leaf->isPicture() && isShown(leaf->api()) ? reader.cardOfDrawing(leaf->api()) : std::nullopt)
            m_cards[card->first].dark = std::max(m_cards[card->first].dark, card->second.dark);
    const auto usual = std::ranges::max_element(letters, {}, &std::pair<const QRgb, int>::second);
    // The colour with the most letters is that of plain text, and is dropped from the words'
    // colours that shapes may share. With 39 letters it is kept, as so few may be a label meant to
    // match something.
    constexpr int fewest = 40; // else it is that of a label
    if (usual != letters.end() && usual->second >= fewest)
        for (std::vector<SharedColors::Former>& parts : m_parts) // it says nothing
            std::erase_if(parts, [&](const SharedColors::Former& one) {
                return one.part == SharedColors::Part::Words && one.color == usual->first;
            });
}

std::optional<QRgb> ShapeContrasts::cardOfDarkWords(int shapeId) const
{
    const auto card = m_darkWords.find(shapeId);
    return card == m_darkWords.end() ? std::nullopt : std::optional(*card);
}

// Needs a snapshot taken of the same slide before its colours changed. The walk mends each shape
// on the ground that the shapes below it have left, so one pass from back to front is enough for
// them. Tables and SmartArt only have their lines kept.
HRESULT keepShapesVisible(SlideBase& slide, const ShapeContrasts& before)
{
    if (slide.isFree())
        return E_FAIL;
    // Comes before the reader is built, as it may change the page that shapes are measured
    // against.
    HRESULT code = keepGroundQuiet(slide, before.page());
    ShapeReader reader(slide);
    SharedColors shared(reader.theme(), reader.page().kind() == FillType::Solid
                                            ? std::optional(reader.page().color().toRgb(reader.theme()) | 0xFF000000)
                                            : std::nullopt);
    QHash<QRgb, QRgb> turned; // cards whose dark words have got another colour
    // Notes which cards bore dark words that are no longer nearly black. The key is the card's
    // former colour; the value is the present colour of the first run. If several texts share a
    // card colour, the last one noted counts.
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const auto card = before.cardOfDarkWords(leaf->api().id()))
            if (const TextRuns runs = textRunsOf(leaf->api()); !runs.empty() && !reader.areNearly(0xFF000000, runs))
                turned.insert(*card, runs.front().fill.color().toRgb(reader.theme()) | 0xFF000000);
    const bool isLightAsBefore =
        before.page() && !isDarkColor(*before.page()) && !reader.isDark(Color(Color::Background1));
    const auto isPale = [](QRgb card) { return drawing::contrast(card, 0xFFFFFFFF) < clear; };
    // True if a card needn't stay pale for words that were dark. That holds if the new words are
    // coloured, the card has no single colour, or the words are readable on it, but not for a pale
    // card on a page that is light as before.
    const auto staysTurned = [&](QRgb former, const std::optional<QRgb>& color) { // else they will be dark again
        const auto words = turned.constFind(former);
        return words != turned.constEnd() && !(isLightAsBefore && isPale(former)) &&
               (isColored(*words) || !color || drawing::contrast(*color, *words) >= drawing::readableContrast);
    };
    const QSet<int> ofLogos = partsOfDrawnLogos(slide);
    std::vector<OwnColors> own;
    std::vector<Shape*> drawings;
    std::set<QRgb> marks;
    forEachFromBack(slide, reader, [&](Shape& shape) {
        const Ground ground = reader.groundOf(shape);
        // After a failure the walk goes on, but no further shape is changed.
        if (ground.empty() || failed(code))
            return;
        const Look former = before.of(shape.id());
        if (Table* table = shape.table()) {
            code = keepRules(*table, before.rulesOf(shape.id()), ground, reader);
            return;
        }
        if (shape.hasSmartArt() == TriTrue)
            return keepLines(shape, former.line, reader);
        own.emplace_back(shape);
        drawings.push_back(&shape);
        ShapeContrasts::Words words = former.color ? before.wordsOn(*former.color) : ShapeContrasts::Words();
        if (former.color && staysTurned(*former.color, reader.lookOf(shape, ground).color))
            words.dark = 0;
        // Asked before keepVisible, which may recolour the fill and leave the line behind. If the
        // two were one ink before and after the change, the line then follows the fill.
        const bool isWhole = isInOneInk(shape) && wasInOneInk(before.partsOf(shape.id()));
        keepVisible(shape, before, words, ground, reader);
        if (isWhole && !isInOneInk(shape) && shape.fill().kind() == FillType::Solid)
            setLineFill(shape, shape.fill());
        keepOpenLine(shape, former, reader);
        keepMarks(shape, former, ground, reader, marks);
        // Pointers and parts of drawn logos stay out of the shared colours, since a match with
        // other shapes would override what they have.
        if (!former.pointer && !ofLogos.contains(shape.id()))
            shared.add(shape, before.partsOf(shape.id()), ground, words.light > 0);
    });
    // Waits for the end of the walk, when the marks of all shapes are known. Equal cards are
    // matched before the shared colours are applied, and the shapes' own colours are noted last,
    // when nothing changes them any more.
    for (Shape* shape : drawings)
        followWords(*shape, before.of(shape->id()), marks, reader);
    keepCardsAlike(drawings, before);
    shared.keep();
    for (const OwnColors& colors : own)
        if (!failed(code))
            code = colors.note();
    return code;
}

// A smaller pass for marks that had the colour of their words, with the same snapshot as
// keepShapesVisible. It leaves cards, lines and tables alone, and can follow when only the words
// have got other colours.
HRESULT keepMarksLikeWords(SlideBase& slide, const ShapeContrasts& before)
{
    if (slide.isFree())
        return E_FAIL;
    ShapeReader reader(slide);
    forEachFromBack(slide, reader, [&](Shape& shape) {
        // A new set for each shape, so that words follow the marks of their own shape only, not
        // those of the whole slide as in keepShapesVisible.
        std::set<QRgb> followed;
        const Look former = before.of(shape.id());
        if (former.areMarksLikeWords)
            keepMarks(shape, former, reader.groundOf(shape), reader, followed);
        followWords(shape, former, followed, reader);
    });
    return S_OK;
}

} // namespace BEAUTIFYDOCUMENT
