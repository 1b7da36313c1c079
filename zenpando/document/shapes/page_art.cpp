/*
 * Answers questions about the look of shapes and pages, and finds the rectangles that art takes
 * up. The tests for logos and drawn rules share isDrawnOnPlain, which judges a picture by a tiny
 * copy of it. The functions for places return rectangles in points; artBeside climbs from a page
 * to its layout and master, and allArtBeside adds the tagged shapes of the slide itself. Frames go
 * through thickened before they are intersected, as lines would otherwise drop out.
 */
#include "zenpando/document/shapes/page_art.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/drawing/geometry2d.h"
#include "host/drawing/pictureatom.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace BEAUTIFYDOCUMENT
{

// Climbs through the groups, since a member can be visible itself while a group around it is
// hidden.
bool isShown(const Shape& shape)
{
    const Shape* group = shape.parentGroup();
    return shape.visible() != TriFalse && (!group || isShown(*group));
}

bool hasOwnWords(SlideBase& page)
{
    return std::ranges::any_of(collectSlideShapes(page.shapes(), Collect::Leaves), [](drawing::AbstractShape* leaf) {
        return leaf->hasText() && !leaf->api().isPlaceholder();
    });
}

bool isDrawnOnly(Shape& shape)
{
    // Looks at the leaves, so one word in one member is enough to make a whole group answer false.
    return std::ranges::none_of(
        collectRangeShapes(ShapeRange({&shape}), Collect::Leaves), [](const drawing::AbstractShape* leaf) {
            return leaf->hasText() || leaf->isPicture() || leaf->hasTable() || leaf->hasChart() ||
                   leaf->hasSmartArt() || leaf->hasMedia() || leaf->isEmbeddedObject() || leaf->isEquation();
        });
}

bool isArrow(const Shape& shape)
{
    const drawing::Outline line = shape.line();
    return line.isVisible() &&
           (line.headEndType() != drawing::LineEndType::None || line.tailEndType() != drawing::LineEndType::None);
}

bool hasFormOfArrow(const Shape& shape)
{
    const std::optional<drawing::Geometry2D> form = shape.drawing().geometry();
    const QString name = form ? form->presetName() : QString();
    // Preset names such as "rightArrow" and "leftRightArrow" match, "rightArrowCallout" doesn't.
    // Without a geometry the name is empty and the answer false.
    return name.endsWith("Arrow") || name == "chevron" || name == "homePlate";
}

bool isBlockArrow(const Shape& shape)
{
    const std::optional<drawing::Geometry2D> form = shape.drawing().geometry();
    // Chevrons and home plates are left out here, unlike in hasFormOfArrow.
    return form && form->presetName().endsWith("Arrow") && !shape.drawing().hasText();
}

// Something is drawn on it, and its corners are clear or have one colour: photos end in many.
static bool isDrawnOnPlain(const drawing::AbstractShape& picture)
{
    constexpr int side = 24, clear = 16, alike = 20; // pixels, of 255
    const drawing::PictureAtomPtr atom = picture.picture().blip().blipAtom();
    const QImage image = atom ? atom->image().toImage({side, side}).convertToFormat(QImage::Format_ARGB32) : QImage();
    if (image.isNull())
        return false;
    const QRect rim = image.rect();
    // The top left pixel is the ground. Two nearly clear pixels are alike whatever their colours;
    // otherwise the alpha must be the same and the colours close.
    const auto isGround = [&, ground = image.pixel(0, 0)](QRgb pixel) {
        return (qAlpha(ground) < clear && qAlpha(pixel) < clear) ||
               (qAlpha(ground) == qAlpha(pixel) && differenceBetween(ground, pixel) < alike);
    };
    // With four bytes for each pixel the rows have no padding, so the image can be read as one run
    // of pixels.
    const auto* pixels = reinterpret_cast<const QRgb*>(image.constBits());
    // At least one pixel must differ from the ground, so a picture in a single colour is not drawn
    // on plain.
    return !std::all_of(pixels, pixels + image.width() * image.height(), isGround) &&
           std::ranges::all_of(std::array{rim.topRight(), rim.bottomLeft(), rim.bottomRight()},
                               [&](const QPoint& corner) { return isGround(image.pixel(corner)); });
}

// All conditions must hold. On a page of 960 x 540 a picture of 120 x 60 has a share of 1.4 %, and
// its centre must lie less than 211.2 points from the left or right edge or less than 118.8 from
// the top or bottom. Up to 15 % of its width and of its height may hang over the page. From 5 % to
// 8 % of the page it must also be drawn on plain ground, as small photos reach that size, too.
bool isLogo(const Shape& shape)
{
    constexpr double smallest = 0.001, surely = 0.05, largest = 0.08; // of the page
    constexpr double slimmest = 9;                                    // more is a rule
    constexpr double edgeZone = 0.22;                                 // of each side
    constexpr double mostly = 0.85;                                   // on the page
    const QRectF frame = shape.frame();
    const QRectF page({}, shape.page().size());
    const double share = frame.width() * frame.height() / (page.width() * page.height());
    const QRectF seen = frame & page;
    const double aside = edgeZone * page.width(), above = edgeZone * page.height();
    return shape.drawing().isPicture() && !shape.isPlaceholder() && !shape.parentGroup() && shape.rotation() == 0 &&
           !page.adjusted(aside, above, -aside, -above).contains(frame.center()) && share > smallest &&
           share < largest && seen.width() > mostly * frame.width() && seen.height() > mostly * frame.height() &&
           frame.width() < slimmest * frame.height() && frame.height() < 2 * frame.width() &&
           (share < surely || isDrawnOnPlain(shape.drawing()));
}

bool isDrawnRule(const Shape& shape)
{
    constexpr double slimmest = 9;
    // The braces matter: they make minmax return copies, where two plain temporaries would leave
    // dangling references.
    const auto [shorter, longer] = std::minmax({double(shape.width()), double(shape.height())});
    // 450 x 50 is just slim enough. The cheap tests come first, as the last one has to scale the
    // picture.
    return shape.drawing().isPicture() && !shape.isPlaceholder() && longer >= slimmest * shorter &&
           isDrawnOnPlain(shape.drawing());
}

// Climbs until a page has a background of its own or no parent. A slide that follows a layout that
// follows its master gives the master.
SlideBase& pageOfGround(SlideBase& page)
{
    return page.followMasterBackground() == TriTrue && page.parentPage() ? pageOfGround(*page.parentPage()) : page;
}

// Goes by the theme colours for background and text as this page maps them, not by the fill that
// its background has.
bool isPageDark(SlideBase& page)
{
    const drawing::SchemeColorInterpreter theme = page.themeAgent().interpreter();
    const auto lightness = [&](drawing::Color::SchemeColor color) {
        return drawing::relativeLuminance(drawing::Color(color).toRgb(theme));
    };
    return lightness(drawing::Color::Background1) < lightness(drawing::Color::Text1);
}

QRectF thickened(const QRectF& frame)
{
    // A line from (0, 100) to (200, 100) becomes 200 x 1 with its top at 99.5: the centre stays.
    const double width = std::max(frame.width(), 1.0), height = std::max(frame.height(), 1.0);
    return {frame.center() - QPointF(width, height) / 2, QSizeF(width, height)};
}

// It lies in the ellipse that its frame holds.
static bool isRound(const drawing::AbstractShape& shape)
{
    static const QByteArrayList forms{"ellipse", "donut", "arc", "blockArc", "pie", "chord"};
    return shape.geometry() && forms.contains(shape.geometry()->presetName());
}

// Hills from side to side, over whose lower parts words may stand. None for other forms.
static std::vector<QRectF> columnsOfHills(const drawing::AbstractShape& shape)
{
    constexpr double narrowest = 0.5; // of the page
    constexpr int count = 24, mostPoints = 100;
    const std::optional<drawing::Geometry2D> form = shape.geometry();
    const QSizeF page = shape.api().page().size();
    // Only custom forms at least half as wide as the page are cut into columns; an empty result
    // makes placesOnPage go on with the frame.
    if (!form || !form->isCustom() || shape.api().frame().width() < narrowest * page.width())
        return {};
    const QPainterPath outline = form->outlines(shape.frame().boundingRectangle(nullptr).size()).whole();
    if (outline.elementCount() > mostPoints)
        return {};
    // The outline is made in the shape's own coordinates; the mapping brings it to the page.
    const QPainterPath hills = shapeToPage(shape).map(outline);
    std::vector<QRectF> columns;
    for (int number = 0; number < count; ++number) {
        // On a page 960 wide each column is 40 wide. It keeps the bounds of what the form fills
        // there, so a low hill gives a low rectangle.
        QPainterPath column;
        column.addRect(number * page.width() / count, 0, page.width() / count, page.height());
        if (const QRectF place = hills.intersected(column).boundingRect(); !place.isEmpty())
            columns.push_back(place);
    }
    return columns;
}

std::vector<QRectF> placesOnPage(Shape& shape)
{
    constexpr double small = 100; // points; its corners don't matter
    constexpr int strips = 24;
    const QRectF page({}, shape.page().size()), frame = seenFrame(shape);
    std::vector<QRectF> places = columnsOfHills(shape.drawing());
    if (!places.empty())
        return places;
    // Strips are worked out for an upright ellipse, so turned shapes get their whole frame.
    if (!isRound(shape.drawing()) || shape.rotation() != 0 || std::min(frame.width(), frame.height()) < small)
        return {thickened(frame) & page};
    const double height = frame.height() / strips;
    for (int strip = 0; strip < strips; ++strip) {
        // Each strip is as wide as the ellipse at the strip's wider edge, so no part of the disc
        // sticks out. For a disc of 240 x 240 strip 0 has fromMiddle 0.917 and is about 96 wide;
        // strips 11 and 12 have 0 and the full 240; strip 23 mirrors strip 0.
        const int widest = strip < strips / 2 ? strip + 1 : strip; // its edge next to the middle
        const double fromMiddle = 1 - 2.0 * widest / strips;
        const double half = std::sqrt(1 - fromMiddle * fromMiddle) * frame.width() / 2;
        const QRectF place = QRectF(frame.center().x() - half, frame.top() + strip * height, 2 * half, height) & page;
        if (!place.isEmpty())
            places.push_back(place);
    }
    return places;
}

std::vector<QRectF> artBeside(const SlideBase& slide, const QRectF& place)
{
    std::vector<QRectF> art;
    // Ends at the first page that hides the shapes of its parent: a layout that hides those of its
    // master still gives its own to the slide.
    for (const SlideBase* page = &slide; page->displayMasterShapes() != TriFalse && page->parentPage();
         page = page->parentPage()) {
        for (drawing::AbstractShape* shape : collectSlideShapes(page->parentPage()->shapes(), Collect::Leaves)) {
            const QRectF frame = thickened(shapeRectF(getApiShape(shape)));
            // Placeholders of layouts and masters don't show on slides.
            if (!shape->isPlaceholder() && isShown(*getApiShape(shape)) && !frame.intersects(place))
                art.push_back(frame);
        }
    }
    return art;
}

std::vector<QRectF> allArtBeside(SlideBase& slide, const QRectF& place)
{
    std::vector<QRectF> art = artBeside(slide, place);
    // The tag is looked for on outermost shapes, the places are taken from their leaves.
    for (Shape* shape : slide.shapes().range())
        if (shape->tags().contains(artOnSlideTag) && isShown(*shape))
            for (const drawing::AbstractShape* leaf : collectRangeShapes(ShapeRange({shape}), Collect::Leaves))
                if (const QRectF frame = thickened(leaf->api().frame()); !frame.intersects(place))
                    art.push_back(frame);
    return art;
}

} // namespace BEAUTIFYDOCUMENT
