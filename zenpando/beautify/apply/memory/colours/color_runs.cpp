/*
 * Learns from the gradients of a master and its layouts which place of the theme leads each other
 * place, then derives from a coming scheme a colour for such a place. The constructor reads the
 * design once into m_former and m_leading, and inStep only looks things up there, so the object
 * has to be built while the master still has its former colours.
 */
#include "zenpando/beautify/apply/memory/colours/color_runs.h"

#include "zenpando/document/designs/theme_colors.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/fill_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <vector>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

namespace
{

bool isAccent(int slot)
{
    return slot >= Color::Accent1 && slot <= Color::Accent6;
}

// Of the theme's colours; fixed ones tell nothing about it.
std::vector<int> placesOf(const drawing::Fill& gradient, const drawing::SchemeColorMapping& mapping)
{
    std::vector<int> places;
    for (const Color& color : colorsOf(gradient))
        if (color.isScheme())
            places.push_back(mapping.mapColor(color.getScheme()));
    return places;
}

} // namespace

ColorRuns::ColorRuns(_Master& master)
    : m_former(themeColorsOfModel(&master))
{
    std::vector<SlideBase*> pages{&master};
    pages.insert(pages.end(), master.layouts().begin(), master.layouts().end());
    for (SlideBase* page : pages)
        for (const drawing::AbstractShape* leaf : collectSlideShapes(page->shapes(), Collect::Leaves)) {
            const drawing::Fill fill = leaf->api().fill();
            if (fill.kind() != drawing::FillType::Gradient)
                continue;
            // A gradient from place Dark2 to Accent3 notes Accent3 for Dark2. Without an accent
            // the first place leads, itself included, which inStep takes as no run. emplace keeps
            // the first entry, so the master's gradients win over those of layouts.
            const std::vector<int> places = placesOf(fill, page->colorMapping());
            const auto accent = std::ranges::find_if(places, isAccent);
            for (const int place : places)
                if (!isAccent(place))
                    m_leading.emplace(place, accent == places.end() ? places.front() : *accent);
        }
}

QColor ColorRuns::inStep(int slot, const QVector<QColor>& coming) const
{
    const auto leading = m_leading.find(slot);
    if (leading == m_leading.end() || leading->second == slot)
        return coming[Color::Accent1];
    const QColor base = coming[isAccent(leading->second) ? leading->second : int(Color::Accent1)];
    const QColor &first = m_former[leading->second], &former = m_former[slot];
    constexpr int full = 360;
    // A grey base has hue -1, taken as 0. Adding 360 keeps a step backwards above zero: 10 - 30 +
    // 360 gives 340, and 350 + 30 wraps to 20.
    const int hue = (std::max(0, base.hslHue()) + hueStep(first.rgb(), former.rgb()) + full) % full;
    return QColor::fromHslF(double(hue) / full, std::min(base.hslSaturationF(), former.hslSaturationF()),
                            std::clamp(base.lightnessF() + former.lightnessF() - first.lightnessF(), 0., 1.));
}
