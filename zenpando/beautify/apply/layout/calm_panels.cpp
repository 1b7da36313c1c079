/*
 * Recolours the translucent, wordless template shapes of a slide, and judges by sampling the page
 * whether its pattern shows under or between such shapes. suitPanelsToPage hands them to
 * suitAccentsToPage if nothing else on the slide has an accent, calmPanelsOverArt makes them
 * opaque, and the two bool functions only report. All but the first read the page alone through
 * SlideGrounds and group its colours by shade, each with thresholds of its own. They share no
 * state, but calmPanelsOverArt takes away the transparency that isPanel looks for, so a panel it
 * has recoloured is no longer one for suitPanelsToPage or for a second run.
 */
#include "zenpando/beautify/apply/layout/calm_panels.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/diagrams/visible_accents.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/quiet_colors.h"
#include "zenpando/document/slides/colours/showing_colors.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/document/units/kpandobeautifyunit.h"

#include <algorithm>
#include <cmath>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Without words.
bool isFromTemplate(const drawing::AbstractShape& shape)
{
    const KBeautifyShapeUnit unit(&shape.api());
    return unit.isBeautifyUnit() && unit.isUnitTypeI() && !shape.hasText();
}

bool isPanel(const drawing::AbstractShape& shape)
{
    const drawing::Fill fill = shape.api().fill();
    // The transparency is what calmPanelsOverArt turns into a lighter or deeper shade; an opaque
    // shape has none to turn.
    return isFromTemplate(shape) && fill.kind() == drawing::FillType::Solid && fill.color().transparency() > 0;
}

// The most frequent colour, with how often it or nearly the same one is there.
std::pair<QRgb, double> mainColorOf(const std::vector<QRgb>& ground, int sameShade)
{
    // Starts at a count of 0, which is also the result for an empty ground. Every colour is
    // compared with every other, so 400 samples take 160,000 comparisons. On a tie the earlier
    // colour stays.
    std::pair<QRgb, double> main;
    for (const QRgb color : ground)
        if (const auto count = double(
                std::ranges::count_if(ground, [&](QRgb one) { return differenceBetween(one, color) <= sameShade; }));
            count > main.second)
            main = {color, count};
    return main;
}

// Those of a ground that has just two plain ones, first that of most of it.
std::optional<std::pair<QRgb, QRgb>> plainColorsOf(std::vector<QRgb> ground, int sameShade)
{
    constexpr double leastPatch = 0.1, nearlyAll = 0.9; // of the ground
    // Taken before anything is erased, so that both shares are of the whole ground.
    const double all = double(ground.size());
    // Erases what it has counted, so that the next call finds the runner-up.
    const auto takeMost = [&] {
        const auto [most, count] = mainColorOf(ground, sameShade);
        std::erase_if(ground,
                      [color = most, sameShade](QRgb one) { return differenceBetween(one, color) <= sameShade; });
        return std::pair(most, count / all);
    };
    // Otherwise the shares would be 0 / 0.
    if (ground.empty())
        return {};
    const auto [main, share] = takeMost();
    const auto [other, patches] = takeMost();
    // Of 400 samples, 300 and 70 pass with 0.175 and 0.925 in all, but 300 and 30 don't, as 0.075
    // is too small a patch. A ground of one colour leaves nothing for the second call, which then
    // has a share of 0.
    return patches >= leastPatch && share + patches >= nearlyAll ? std::optional(std::pair(main, other)) : std::nullopt;
}

// On a page of 960 by 540, a square of 70 is a mark, but one of 72 is exactly a hundredth and
// isn't.
bool isMark(const drawing::AbstractShape& shape) // no ground for light words
{
    constexpr double small = 0.01; // of the slide
    const QSizeF size = shape.api().frame().size(), page = shape.api().page().size();
    return isFromTemplate(shape) && size.width() * size.height() < small * page.width() * page.height();
}

// In its area, its edge, or words that don't have the colour of their layout.
bool showsAccent(const Shape& shape)
{
    const auto hasAccent = [](const drawing::Fill& fill) {
        return std::ranges::any_of(colorsOf(fill), visible::isAccent);
    };
    const drawing::Outline line = shape.line();
    // The fill of the line is only fetched once the line is known to be visible.
    return hasAccent(shape.fill()) || (line.isVisible() && hasAccent(*line.fill())) ||
           std::ranges::any_of(textRunsOf(shape), [&](const TextRun& run) { return run.isOwn && hasAccent(run.fill); });
}

// As light as that much of it is over a dark ground. A shade as deep as a tint is pale would be black there.
void shadeLikeTint(drawing::Color& color, double share, QRgb ground, const drawing::SchemeColorInterpreter& theme)
{
    constexpr double step = 0.05, deepest = 0.95;
    const QRgb own = color.toRgb(theme);
    // With a ground of luminance 0.02, a colour of 0.5 and a share of 0.2, this is 0.02 + 0.2 *
    // 0.48 = 0.116.
    const double wanted = std::lerp(drawing::relativeLuminance(ground), drawing::relativeLuminance(own), share);
    // Only a colour darker than its ground gets here. Darkening can't bring it up to the wanted
    // luminance, so it takes the lightness of the blend instead.
    if (drawing::relativeLuminance(own) < wanted)
        color = asLightAs(drawing::blended(qRgba(qRed(own), qGreen(own), qBlue(own), int(255 * share)), ground), color,
                          theme);
    // Darkens step by step until the luminance is low enough, and stops short of the deepest shade
    // even if it isn't.
    for (double way = step; way < deepest && drawing::relativeLuminance(color.toRgb(theme)) > wanted; way += step)
        color.setBrightness(-way);
}

} // namespace

// Changes nothing until all shapes have been looked at, since a single table, chart or accent
// elsewhere calls it off. Panels and marks are sorted out first, so their own accents don't count.
HRESULT suitPanelsToPage(_Slide& slide)
{
    std::vector<Shape*> added;
    for (drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        if (isPanel(*shape) || isMark(*shape))
            added.push_back(&shape->api());
        else if (shape->api().table() || shape->api().hasChart() || showsAccent(shape->api()))
            return S_OK; // these have the theme's accents, too
    }
    return added.empty() ? S_OK : suitAccentsToPage(slide, ShapeRange(added));
}

HRESULT calmPanelsOverArt(_Slide& slide)
{
    constexpr int samples = 400, sameShade = 6; // the latter of 255
    constexpr double light = 0.5;               // luminance
    const SlideGrounds page(slide, SlideGrounds::PageAlone);
    DrawingShapes panels = collectSlideShapes(slide.shapes(), Collect::Leaves);
    std::erase_if(panels, [](const drawing::AbstractShape* shape) { return !isPanel(*shape); });
    std::optional<std::pair<QRgb, QRgb>> colors;
    // The first panel with a plain ground of two colours behind it decides for all of them, so
    // that they stay alike.
    for (size_t i = 0; i < panels.size() && !colors; ++i)
        colors = plainColorsOf(page.colorsBehind(QPolygonF(panels[i]->api().frame()), samples), sameShade);
    if (!colors)
        return S_OK;
    const QRgb ground = colors->first;
    for (drawing::AbstractShape* shape : panels) { // all alike
        drawing::Color color = shape->api().fill().color();
        // Read before it is cleared below, as it says how far the colour has to move.
        const double way = color.transparency();
        color.setTransparency(0);
        // A transparency of 0.8 becomes a brightness of 0.8 on a light ground, and a share of 0.2
        // of the colour on a dark one.
        if (drawing::relativeLuminance(ground) > light)
            color.setBrightness(way);
        else
            shadeLikeTint(color, 1 - way, ground, slide.themeAgent().interpreter());
        // Stops at the first failure; panels set before it keep their new fill.
        if (const HRESULT code = shape->api().setFill(drawing::Fill::solid(color)); failed(code))
            return code;
    }
    return S_OK;
}

bool hasScrapsBetweenPanels(_Slide& slide)
{
    constexpr int steps = 40;                  // along each side
    constexpr int sameShade = 3, clearly = 12; // of 255
    QVector<QRectF> panels, marks;
    for (const drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (isFromTemplate(*shape) && shape->api().fillFormat().visible() == TriTrue)
            (isMark(*shape) ? marks : panels).append(shape->api().frame());
    const QRectF all = unitedRect(panels);
    QPolygonF below, between;
    // Takes the centres of a grid of 40 by 40 over the area that the panels span. The remainder
    // gives the column and the whole division the row: 41 is column 1, row 1, so x is 1.5 / 40 of
    // the width from the left.
    for (int i = 0; i < steps * steps; ++i) {
        const QPointF point(all.left() + (i % steps + 0.5) * all.width() / steps,
                            all.top() + (i / steps + 0.5) * all.height() / steps);
        const auto hides = [&](const QRectF& one) { return one.contains(point); };
        // Points on a mark go to neither side. Without panels nothing is below, and the answer is
        // no.
        if (std::ranges::any_of(panels, hides))
            below << point;
        else if (std::ranges::none_of(marks, hides))
            between << point;
    }
    const SlideGrounds page(slide, SlideGrounds::PageAlone);
    const auto showsDrawing = [&](const QPolygonF& points) {
        // Shades up to 3 apart have been counted as one here, so two plain colours that differ by
        // 4 to 12 are still taken for a soft shade.
        const auto colors = points.isEmpty() ? std::nullopt : plainColorsOf(page.colorsAt(points), sameShade);
        return colors && differenceBetween(colors->first, colors->second) > clearly; // else it is a soft shade
    };
    return showsDrawing(below) && showsDrawing(between);
}

// True if a panel lies over a second colour that stands out strongly from the main one behind it
// and is itself mostly of one shade.
bool hasPanelAcrossBand(_Slide& slide)
{
    constexpr int samples = 400;
    constexpr int clearly = 100, sameShade = 12; // of 255
    constexpr double leastPatch = 0.06, nearlyAll = 0.7;
    const SlideGrounds page(slide, SlideGrounds::PageAlone);
    const auto lies = [&](const drawing::AbstractShape* shape) {
        if (!isFromTemplate(*shape) || isMark(*shape))
            return false;
        std::vector<QRgb> ground = page.colorsBehind(QPolygonF(shape->api().frame()), samples);
        // Has to come before the erasing, which shrinks the ground to what is far from its main
        // colour.
        const double least = leastPatch * double(ground.size());
        const QRgb most = mainColorOf(ground, sameShade).first;
        std::erase_if(ground, [&](QRgb one) { return differenceBetween(one, most) < clearly; });
        // Of 400 samples, more than 24 must be far off. If 40 are, more than 28 of these must be
        // nearly alike, so a motley picture doesn't count as a band.
        return double(ground.size()) > least &&
               mainColorOf(ground, sameShade).second > nearlyAll * double(ground.size());
    };
    return std::ranges::any_of(collectSlideShapes(slide.shapes(), Collect::Leaves), lies);
}
