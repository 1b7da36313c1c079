/*
 * Gives one shape on a slide its colours in the new theme. changeShapeUnitColor sends charts and
 * tables to their own functions and other plain shapes through changePlainShapeColor, which
 * settles the fill first, then the line, the text and the bullets. That order matters, because
 * text is measured against the ground it has after the fill has changed, and a bullet against the
 * colour its text ended up with. What a shape looked like before has to be read before the first
 * change. Finally the shape is added as a cover to context.picture, which the table code samples
 * for cells that let their ground through.
 */
#include "zenpando/theme/colour/engine/unit_colors.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/designs/layoutkinds.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/quiet_colors.h"
#include "zenpando/document/slides/visible_shapes.h"
#include "zenpando/theme/colour/engine/updatethemecolor.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/document/smartart.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace theme_color
{

namespace
{

// The layout decides what counts. On title and section pages it is titles and subtitles. On
// contents pages a type ending in i is judged by its subtype alone and never reaches the title
// check. Other types there, and those on end pages, must be titles. With further layouts the
// answer is false.
bool isHeading(Shape& shape, LayoutKind layoutKind)
{
    const QString type = shape.tags().value(TagKey::unitType);
    if (layoutKind == LayoutKind::Title || layoutKind == LayoutKind::SectionHeader)
        return isTitleOrSubTitleUnitType(type);
    if (layoutKind == LayoutKind::Contents && type.endsWith(u'i'))
        return shape.tags().value(TagKey::unitSubType) == u'd'; // an item's number
    return (layoutKind == LayoutKind::Contents || layoutKind == LayoutKind::End) && isTitleUnitType(type);
}

// A bullet has the colour of its paragraph's first letter, but doesn't lie on that letter's highlight.
void keepBulletsReadable(ChangeThemeColorContext& context, Shape& shape)
{
    const SchemeColorInterpreterEx& scheme = context.schemeColors;
    text::TextBody* body = shape.drawing().textBody(); // for each run there is one
    // Only a highlighted run in a solid colour that begins its paragraph matters, since the bullet
    // takes its colour from there.
    for (const TextRun& run : ShapeFillAgent(shape).textRuns()) {
        if (!run.highlight || run.fill.kind() != drawing::FillType::Solid ||
            body->paragraph(body->paragraphAt(run.start)).start != run.start)
            continue;
        const text::PropertySet present = body->paragraphProperties(run.start);
        // Passes over paragraphs without a bullet, and those whose bullet has a colour of its own
        // that doesn't follow the text.
        if (present.bulletKind() <= 0 || (present.has(text::BulletColor) && present.get(text::BulletColorFollows) != 1))
            continue;
        const ColorClusters ground = context.groundOfText(shape)();
        const auto contrastOf = [&](const drawing::Color& color) {
            return weightedContrast(color.toRgb(scheme), ground);
        };
        // Without a known ground there is nothing to measure against, and a bullet that is seen
        // well enough goes on following its text.
        if (ground.empty() || contrastOf(run.fill.color()) >= drawing::visibleContrast)
            continue;
        text::PropertySet set(text::PropertySet::Kind::Paragraph);
        // Takes whichever of the two stands out more from the ground, and Text1 if they are equal.
        // White words on a dark highlight on a white page, for example, get a bullet in the darker
        // of both.
        set.put(text::BulletColor,
                std::ranges::max({drawing::Color(drawing::Color::Text1), drawing::Color(drawing::Color::Background1)},
                                 {}, contrastOf));
        body->apply(set, run.start, run.length);
    }
}

// A white sheet lets fade what lies below it. On a dark page only a dark one does.
bool isWhiteVeil(const ChangeThemeColorContext& context, const Shape& shape)
{
    constexpr double mostTransparent = 0.5;
    const drawing::Fill fill = shape.fill();
    // An opaque sheet hides what is below and doesn't count, nor does one more than half
    // transparent: 0.5 still passes, 0.6 doesn't. Alpha is set to full so that the colour alone is
    // compared with white.
    return fill.kind() == drawing::FillType::Solid && fill.transparency() > 0 &&
           fill.transparency() <= mostTransparent && !shape.drawing().hasText() &&
           drawing::contrast(fill.color().toRgb(context.schemeColors) | 0xFF000000, qRgb(255, 255, 255)) < 1.1f;
}

// What a drawing on a clear or white ground consists of, if that is one colour.
std::optional<QRgb> inkOf(const QImage& picture)
{
    constexpr int opaque = 100, few = 64, alike = 24;
    constexpr double most = 0.5; // of what is coloured
    std::vector<QRgb> inks;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            if (const QRgb pixel = picture.pixel(x, y); qAlpha(pixel) >= opaque && isColored(pixel))
                inks.push_back(pixel | 0xFF000000);
    if (int(inks.size()) < few)
        return {};
    // The middle one by greyness is a colour that really occurs, where an average of two inks
    // could be one that doesn't. nth_element puts it in place without sorting the rest.
    std::ranges::nth_element(inks, inks.begin() + long(inks.size() / 2), {}, [](QRgb ink) { return qGray(ink); });
    const QRgb middle = inks[inks.size() / 2];
    const auto same = std::ranges::count_if(inks, [&](QRgb ink) { return differenceBetween(ink, middle) <= alike; });
    // More than half must be close to the middle: of 100 coloured pixels 51 are enough, 50 are
    // not.
    return double(same) > most * double(inks.size()) ? std::optional(middle) : std::nullopt;
}

// The accents were chosen for small things.
void keepQuiet(const ChangeThemeColorContext& context, Shape& shape, const std::optional<QRgb>& former)
{
    // The shape already has its new fill here, while former is the colour it had before. Only a
    // colour listed in largeFills is toned down, and if quietColor has no answer the new fill
    // stays.
    const drawing::Fill fill = shape.fill();
    if (!former || !context.largeFills.contains(*former) || fill.kind() != drawing::FillType::Solid)
        return;
    if (const auto quiet = quietColor(fill.color(), *former, context.schemeColors))
        shape.setFill(drawing::Fill::solid(*quiet));
}

// A bar that goes on in the colour of the drawing above it. That one can't change, and both are seen as one.
bool continuesPicture(Shape& shape)
{
    constexpr double alongside = 0.8; // of the shape
    constexpr int alike = 24;         // of 255
    constexpr double reach = 3;       // points
    constexpr QSize enough(160, 160);
    const std::optional<QRgb> color = colorPickedFor(shape);
    if (!color || !isColored(*color) || shape.drawing().hasText())
        return false;
    const QRectF frame = seenFrame(shape);
    return std::ranges::any_of(
        collectSlideShapes(shape.page().shapes(), Collect::Leaves), [&](const drawing::AbstractShape* leaf) {
            const drawing::PictureAtomPtr atom = leaf->isPicture() ? leaf->picture().blip().blipAtom() : nullptr;
            // The drawing's frame is widened by 3 points, so a bar that merely touches it has an
            // area in common with it.
            const QRectF common =
                atom ? seenFrame(leaf->api()).adjusted(-reach, -reach, reach, reach) & frame : QRectF();
            // One direction is enough. A bar of 400 by 20 right below a drawing as wide shares 400
            // by 3 with it: the height falls short of 16, but the width passes 320. This comes
            // before the image is read, which costs far more.
            if (common.isEmpty() ||
                (common.width() < alongside * frame.width() && common.height() < alongside * frame.height()))
                return false;
            const std::optional<QRgb> ink = inkOf(atom->image().toImage(enough).convertToFormat(QImage::Format_ARGB32));
            return ink && differenceBetween(*ink, *color) <= alike;
        });
}

// White words that turn dark on their card, or dark ones light, are to begin the next look as they were.
void changeTextColor(ChangeThemeColorContext& context, Shape& shape, UpdateThemeColor& update, bool recolour)
{
    // The first run stands for the whole text. Without runs both readings are the same.
    const auto ink = [&] {
        const TextRuns runs = textRunsOf(shape);
        return runs.empty() ? QRgb(0) : runs.front().fill.color().toRgb(context.schemeColors) | 0xFF000000;
    };
    // Made before the update, while the shape still has its former colours. They are noted only if
    // the text has visibly changed.
    const OwnColors own(shape);
    const QRgb former = ink();
    update.updateTextColor(context.groundOfText(shape), recolour);
    if (drawing::contrast(former, ink()) >= drawing::visibleContrast)
        own.note();
}

void changePlainShapeColor(ChangeThemeColorContext& context, Shape& shape)
{
    writeColorLog("ChangeThemeColorImpl::ChangeShapeColorImpl::operator ()", "start shape processing");
    ShapeFillAgent agent(shape);
    UpdateThemeColor update(context, agent);
    // In this mode fills and lines stay, and headings alone are checked for contrast.
    if (context.params.applyType == UpdateThemeColorParams::TextOnly) {
        if (isHeading(shape, LayoutKind(context.layoutKind)))
            update.checkTextContrast(context.groundOfText(shape));
        return;
    }

    if (context.schemeColors.isDarkBackground() && isWhiteVeil(context, shape)) {
        drawing::Color dark(drawing::Color::Background1);
        dark.setTransparency(shape.fill().transparency());
        shape.setFill(drawing::Fill::solid(dark));
        return;
    }
    const bool followsHues = context.params.applyType == UpdateThemeColorParams::FromTag;
    // Has to be read before the fill changes, as keepQuiet needs the old colour.
    const std::optional<QRgb> former = colorPickedFor(shape);
    const bool staysAsItIs = (followsHues && continuesPicture(shape)) ||
                             (!context.schemeColors.isDarkBackground() && isDarkVeilOnPhoto(shape));
    // The first case that fits wins. A shape that covers the slide is treated as background even
    // when the other shapes follow the hue map.
    const bool hasNewFill = staysAsItIs                  ? false
                            : context.coversSlide(shape) ? update.toBackgroundColor()
                            : followsHues                ? update.byHueMap(FillPart::Shape)
                                          : update.toContrastColor(FillPart::Shape, context.groundBehind(shape));
    keepQuiet(context, shape, former);
    if (followsHues)
        update.byHueMap(FillPart::Line);
    else
        update.toContrastColor(FillPart::Line, context.lastGround(shape));
    // The text is recoloured for a new fill only if that fill can be seen; otherwise it still lies
    // on what is behind the shape.
    changeTextColor(context, shape, update, hasNewFill && !FillSummary(shape.fill()).isInvisible());
    keepBulletsReadable(context, shape);
}

} // namespace

// Gives a colour for solid fills set by value. A scheme colour follows the theme, so it doesn't
// count as picked, and alpha is set to full to make results comparable.
std::optional<QRgb> colorPickedFor(const Shape& shape)
{
    const drawing::Fill fill = shape.fill();
    const bool isPicked = fill.kind() == drawing::FillType::Solid && !fill.color().isScheme();
    return isPicked ? std::optional(fill.color().toRgb() | 0xFF000000) : std::nullopt;
}

// The answers have more than two values, so whatever isn't TriTrue counts as no.
bool isPlainShape(const Shape& shape)
{
    return shape.hasTable() != TriTrue && shape.hasChart() != TriTrue && shape.hasSmartArt() != TriTrue;
}

// SmartArt is not plain, so it passes the first three branches untouched and just gets its grounds
// shaded. Pictures and embedded objects are left out while checkBackground is set.
void changeShapeUnitColor(ChangeThemeColorContext& context, Shape& shape)
{
    const bool isPictureOrObject = shape.drawing().isPicture() || shape.drawing().isEmbeddedObject();
    if (shape.hasChart() == TriTrue)
        changeChartColor(context, shape);
    else if (shape.hasTable() == TriTrue)
        changeTableColor(context, shape);
    else if (isPlainShape(shape) && !(context.checkBackground && isPictureOrObject))
        changePlainShapeColor(context, shape);
    if (context.params.applyType != UpdateThemeColorParams::TextOnly && shape.hasSmartArt() == TriTrue)
        shadeSmartArtGrounds(shape, context.schemeColors.isDarkBackground());
    context.picture.addCover(shape);
}

} // namespace theme_color
