/*
 * Notes the large opaque accent fills that are seen as pale, each with its colour of that moment,
 * and later replaces those that came out too dark or too loud. The object has to be made before
 * the theme changes and keep called after it, while the shapes still exist, as it holds bare
 * pointers to them. Colours are compared as the theme of the shape's page shows them.
 */
#include "zenpando/theme/colour/pale_grounds.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/quiet_colors.h"
#include "zenpando/theme/colour/color_values.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/contrast.h"

#include <QColor>

using drawing::Color;
using drawing::Fill;

namespace theme_color
{

namespace
{

QRgb seenColorOf(const Shape& shape)
{
    return shape.fill().color().toRgb(shape.page().themeAgent().interpreter());
}

bool isPale(QRgb color)
{
    constexpr float palest = 1.5f; // contrast to white
    return drawing::contrast(color, qRgb(255, 255, 255)) < palest && BEAUTIFYDOCUMENT::tintLike(QColor(color)) > 0;
}

} // namespace

PaleGrounds::PaleGrounds(const std::vector<SlideBase*>& pages)
{
    for (SlideBase* page : pages)
        add(*page);
}

void PaleGrounds::add(SlideBase& page)
{
    // On a page of 960 by 540 points this makes 10368 square points: 200 by 52 is enough, 200 by
    // 50 is not.
    constexpr double smallest = 0.02; // of the page
    const double least = smallest * page.size().width() * page.size().height();
    std::vector<Shape*> grounds = page.shapes().range().shapes();
    // A background that follows the master belongs to the master and counts there, if that is
    // among the pages.
    if (page.followMasterBackground() != TriTrue)
        grounds.push_back(page.background().item(1));
    for (Shape* shape : grounds) {
        const Fill fill = shape->fill();
        const bool isOpaqueAccent =
            fill.kind() == drawing::FillType::Solid && fill.transparency() <= 0 && isAccent(themeIndexOf(fill.color()));
        if (isOpaqueAccent && isPale(seenColorOf(*shape)) && shape->width() * shape->height() >= least)
            m_grounds.emplace_back(shape, seenColorOf(*shape));
    }
}

HRESULT PaleGrounds::keep() const
{
    for (const auto& [shape, former] : m_grounds) {
        const Color color = shape->fill().color();
        const QRgb now = seenColorOf(*shape);
        // A fill is left alone if it is still pale or a lightened accent, but even then it must
        // not be louder than before.
        if ((isPale(now) || color.brightness() > 0) && !BEAUTIFYDOCUMENT::isLouderGround(now, former))
            continue;
        const drawing::SchemeColorInterpreter theme = shape->page().themeAgent().interpreter();
        const Color tint =
            BEAUTIFYDOCUMENT::quietTint(BEAUTIFYDOCUMENT::asLightAs(former, color.base(), theme), former, theme);
        if (const HRESULT code = shape->setFill(Fill::solid(tint)); failed(code))
            return code;
    }
    return S_OK;
}

} // namespace theme_color
