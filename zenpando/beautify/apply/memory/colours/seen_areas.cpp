/*
 * Tells whether an area can take another colour without getting lost on the page or making words
 * on it hard to read. Each question compares the contrast in the next colour with a limit, which
 * is lowered to the present contrast where that is weaker. Words are looked for on the whole
 * slide, as they may belong to other shapes than the area.
 */
#include "zenpando/beautify/apply/memory/colours/seen_areas.h"

#include "zenpando/beautify/apply/memory/colours/cards/crossed_bars.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <functional>
#include <optional>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

// What is weak already needn't improve: with a limit of 4.5, a contrast of 3 now asks for 3, while
// one of 7 asks for 4.5.
static bool isClear(QRgb other, QRgb now, QRgb next, float enough)
{
    return drawing::contrast(next, other) >= std::min(enough, drawing::contrast(now, other));
}

bool isSeenIn(_Slide& slide, const Shape& area, QRgb now, QRgb next, float leastOnDark)
{
    // Where no single page colour is found behind the area, it counts as seen.
    const std::optional<QColor> page = SlideGrounds(slide, SlideGrounds::PageAlone).behind(area.frame());
    return !page || isClear(page->rgb(), now, next, isDarkColor(*page) ? leastOnDark : leastSeen);
}

static bool areAllWordsOn(_Slide& slide, const Shape& area, const std::function<bool(const TextRun&)>& isReadable)
{
    const QRectF frame = area.frame();
    const auto beginsOnIt = [&](const drawing::AbstractShape& leaf) {
        return leaf.hasText() && !leaf.api().fill() && frame.intersects(leaf.api().frame()) &&
               std::ranges::any_of(seenLines(leaf), [&](const QRectF& line) { return runsOutOf(area, line); });
    };
    return std::ranges::all_of(
        collectSlideShapes(slide.shapes(), Collect::Leaves),
        [&](const drawing::AbstractShape* leaf) { // they may stand above it in a box of their own
            // Text whose centre lies outside the area and that doesn't begin on it has no say. An
            // area without words passes.
            return (!frame.contains(leaf->api().frame().center()) && !beginsOnIt(*leaf)) ||
                   std::ranges::all_of(textRunsOf(leaf->api()), isReadable);
        });
}

bool areWordsReadOn(_Slide& slide, const Shape& area, QRgb now, QRgb next)
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    return areAllWordsOn(slide, area, [&](const TextRun& run) {
        return run.fill.kind() != drawing::FillType::Solid ||
               isClear(run.fill.color().toRgb(theme), now, next, drawing::readableContrast);
    });
}

bool canWordsTurnOn(_Slide& slide, const Shape& area, QRgb now, QRgb next)
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const auto isReadIn = [&](Color::SchemeColor plain) {
        return drawing::contrast(Color(plain).toRgb(theme), next) >= drawing::readableContrast;
    };
    // One plain colour that reads on the next fill is enough, but only words without a hue may
    // rely on it.
    const bool isReadInOne = isReadIn(Color::Text1) || isReadIn(Color::Background1);
    return areAllWordsOn(slide, area, [&](const TextRun& run) {
        if (run.fill.kind() != drawing::FillType::Solid)
            return true;
        const QRgb color = run.fill.color().toRgb(theme);
        return isClear(color, now, next, drawing::readableContrast) || (isReadInOne && !hasHue(color));
    });
}
