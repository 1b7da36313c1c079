#include "zenpando/beautify/apply/memory/colours/cards/crossed_bars.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

bool crosses(const QRectF& line, const QRectF& bar)
{
    constexpr double least = 0.25, most = 0.75; // of its height: less is a rule below the letters
    const QRectF common = line & bar;
    return bar.height() < 2 * line.height() && 2 * common.width() > line.width() &&
           common.height() > least * line.height() && common.height() < most * line.height();
}

// Where it stays pale, the bar does, too.
bool isOnCard(const Shape& bar, const std::vector<const Shape*>& others)
{
    return std::ranges::any_of(
        others, [&](const Shape* other) { return other != &bar && other->frame().contains(bar.frame()); });
}

} // namespace

void darkenCrossedBars(_Slide& slide)
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    std::vector<std::pair<int, int>> crossed;
    std::vector<const Shape*> bars; // below the texts that follow
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const Shape& shape = leaf->api();
        const drawing::Fill fill = shape.fill();
        if (!isShown(shape))
            continue;
        if (leaf->hasText() && !leaf->textBody()->text().trimmed().isEmpty()) {
            const std::vector<QRectF> lines = fill || bars.empty() ? std::vector<QRectF>() : seenLines(*leaf);
            for (const Shape* bar : bars)
                if (std::ranges::any_of(lines, [&](const QRectF& line) { return crosses(line, bar->frame()); }) &&
                    !isOnCard(*bar, bars))
                    crossed.emplace_back(bar->id(), 0);
        } else if (fill.kind() == drawing::FillType::Solid && colored::isPale(fill.color().toRgb(theme))) {
            bars.push_back(&shape);
        }
    }
    colored::darkenPaleThings(crossed, slide);
}
