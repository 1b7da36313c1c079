/*
 * Shifts texts sideways onto the light area they almost lie on. Shapes are walked in order while
 * the areas met so far are collected, so a text is judged only against what comes before it. The
 * uppermost area that holds most of the text decides: if it is light and no light area holds the
 * words fully, the shortest shift is sought, and it is made only if no other text is in the way.
 */
#include "zenpando/beautify/apply/memory/colours/cards/words_at_edges.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QPainterPath>

#include <algorithm>
#include <vector>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double air = 3; // points beside the letters

bool areAllOn(const QPainterPath& area, const std::vector<QRectF>& lines, double way, double beside)
{
    constexpr double top = 0.25, foot = 0.2; // of a line, without letters
    return std::ranges::all_of(lines, [&](const QRectF& line) {
        return area.contains(
            line.translated(way, 0).adjusted(-beside, top * line.height(), beside, -foot * line.height()));
    });
}

bool isMostlyOn(const QPainterPath& area, const std::vector<QRectF>& lines)
{
    constexpr double most = 0.2; // of a line, at either end
    return std::ranges::all_of(lines, [&](const QRectF& line) {
        const double rim = most * line.width();
        return area.contains(QPointF(line.left() + rim, line.center().y())) &&
               area.contains(QPointF(line.right() - rim, line.center().y()));
    });
}

// The shortest; 0 where none is short enough.
double wayOnto(const QPainterPath& area, const std::vector<QRectF>& lines)
{
    constexpr double step = 1; // point
    // Goes no further than the height of the first line, in the order 1, -1, 2, -2 and so on, so
    // of two equal ways the one to the right wins. There has to be at least one line.
    const double furthest = lines.front().height();
    for (double way = step; way <= furthest; way += step)
        for (const double one : {way, -way})
            if (areAllOn(area, lines, one, air))
                return one;
    return 0;
}

bool isFree(const QRectF& words, const Shape& text, const std::vector<Shape*>& shapes)
{
    return std::ranges::none_of(shapes, [&](const Shape* other) {
        return other != &text && isShown(*other) && other->drawing().hasText() &&
               shapeWordBounds(*other).intersects(words);
    });
}

struct Area {
    QPainterPath form;
    bool isLight;
};

Area areaOf(const Shape& shape, const drawing::SchemeColorInterpreter& theme)
{
    const drawing::Fill fill = shape.fill();
    // Gradients and pictures don't count as light, but they are still areas and can hide a light
    // one below.
    Area area{shapeForm(shape.drawing()),
              fill.kind() == drawing::FillType::Solid && !isDarkColor(fill.color().toRgb(theme))};
    if (area.form.isEmpty())
        area.form.addRect(shape.frame());
    return area;
}

} // namespace

void moveWordsOntoAreas(_Slide& slide)
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const std::vector<Shape*> shapes = slide.shapes().range().shapes();
    std::vector<Area> areas; // below the texts that follow
    for (Shape* shape : shapes) {
        const drawing::Fill fill = shape->fill();
        if (!isShown(*shape))
            continue;
        // A text with a fill of its own becomes an area for those that follow, and isn't moved
        // itself.
        if (fill || shape->drawing().isPicture())
            areas.push_back(areaOf(*shape, theme));
        const std::vector<QRectF> lines =
            !fill && shape->drawing().hasText() ? seenLines(shape->drawing()) : std::vector<QRectF>();
        // Searched from the end, for the uppermost area. Without lines any area would match, which
        // is why empty lines are ruled out below before the result is used.
        const auto upper =
            std::find_if(areas.rbegin(), areas.rend(), [&](const Area& one) { return isMostlyOn(one.form, lines); });
        const auto isOn = [&](const Area& one) { return one.isLight && areAllOn(one.form, lines, 0, 0); };
        if (lines.empty() || upper == areas.rend() || !upper->isLight || std::ranges::any_of(areas, isOn))
            continue;
        const double way = wayOnto(upper->form, lines);
        if (way != 0 && isFree(shapeWordBounds(*shape).translated(way, 0), *shape, shapes))
            shape->setLeft(shape->left() + float(way));
    }
}
