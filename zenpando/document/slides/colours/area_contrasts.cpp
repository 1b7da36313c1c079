#include "zenpando/document/slides/colours/area_contrasts.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/document/slides/visible_shapes.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <array>
#include <vector>

using drawing::Color;
using drawing::Fill;

namespace BEAUTIFYDOCUMENT
{

namespace
{

using Ground = std::vector<QRgb>;

constexpr float told = 1.2f; // as contrastOnGround counts

bool isPlain(const Fill& fill)
{
    return fill.kind() == drawing::FillType::Solid && fill.transparency() <= 0;
}

Fill lineOf(const Shape& shape)
{
    return shape.line().isVisible() ? shape.line().fill().value_or(Fill()) : Fill();
}

bool isLighterThan(const Ground& ground, QRgb color)
{
    const float own = drawing::relativeLuminance(color);
    const auto darker =
        std::ranges::count_if(ground, [&](QRgb below) { return drawing::relativeLuminance(below) < own; });
    return 2 * darker > std::ssize(ground);
}

// From the back. What is visited may change: it is painted for those in front of it.
template<class Visit>
void forEachArea(SlideBase& page, Visit visit)
{
    constexpr int samples = 100;
    SlideGrounds grounds(page, SlideGrounds::PageAlone);
    for (drawing::AbstractShape* leaf : collectSlideShapes(page.shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        if (!isShown(shape) || (page.kind() != PageKind::Slide && shape.isPlaceholder()))
            continue;
        if (isPlain(shape.fill()) || isPlain(lineOf(shape))) {
            const QRectF frame({}, leaf->frame().boundingRectangle(nullptr).size());
            if (const Ground ground = grounds.colorsBehind(shapeToPage(*leaf).map(QPolygonF(frame)), samples);
                !ground.empty())
                visit(shape, ground);
        }
        grounds.add(shape);
    }
}

// In another shade of its colour, as far from the ground as it was. One near black can't become much darker.
Fill apart(const Fill& fill, const Ground& ground, float former, bool isLighter,
           const drawing::SchemeColorInterpreter& theme)
{
    constexpr double step = 0.05, most = 0.6;
    constexpr float clear = 1.6f;
    for (const double direction : isLighter ? std::array{1.0, -1.0} : std::array{-1.0, 1.0})
        for (double change = step; change <= most; change += step) {
            Color shade = fill.color();
            shade.setBrightness(std::clamp(shade.brightness() + direction * change, -1.0, 1.0));
            if (contrastOnGround(ground, shade.toRgb(theme)) >= std::min(former, clear))
                return Fill::solid(shade);
        }
    return fill;
}

} // namespace

AreaContrasts::AreaContrasts(SlideBase& page)
    : m_page(page)
{
    const drawing::SchemeColorInterpreter theme = page.themeAgent().interpreter();
    forEachArea(page, [&](const Shape& shape, const Ground& ground) {
        const auto add = [&](const Fill& fill, QHash<int, Area>& areas) {
            const QRgb color = isPlain(fill) ? fill.color().toRgb(theme) : 0;
            if (const float contrast = isPlain(fill) ? contrastOnGround(ground, color) : 0; contrast >= told)
                areas.insert(shape.id(), {contrast, isLighterThan(ground, color)});
        };
        add(shape.fill(), m_fills);
        add(lineOf(shape), m_lines);
    });
}

HRESULT AreaContrasts::keep() const
{
    if (m_fills.isEmpty() && m_lines.isEmpty())
        return S_OK;
    const drawing::SchemeColorInterpreter theme = m_page.themeAgent().interpreter();
    HRESULT code = S_OK;
    forEachArea(m_page, [&](Shape& shape, const Ground& ground) {
        const auto kept = [&](const Fill& fill, const QHash<int, Area>& areas) {
            const auto former = areas.find(shape.id());
            return former == areas.end() || !isPlain(fill) ||
                           contrastOnGround(ground, fill.color().toRgb(theme)) >= told
                       ? fill
                       : apart(fill, ground, former->contrast, former->isLighter, theme);
        };
        if (const Fill fill = kept(shape.fill(), m_fills); !failed(code) && fill != shape.fill())
            code = shape.setFill(fill);
        if (const Fill fill = kept(lineOf(shape), m_lines); !failed(code) && fill != lineOf(shape)) {
            drawing::Outline line = shape.line();
            line.setFill(fill);
            code = shape.setLine(line);
        }
    });
    return code;
}

} // namespace BEAUTIFYDOCUMENT
