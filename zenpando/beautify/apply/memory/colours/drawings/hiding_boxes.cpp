#include "zenpando/beautify/apply/memory/colours/drawings/hiding_boxes.h"

#include "zenpando/beautify/apply/memory/colours/drawings/drawn_looks.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <iterator>

using namespace BEAUTIFYDOCUMENT;
using colored::Thing;

// What a panel bears doesn't hide it.
static bool isBehindOthers(const Thing& box, const std::vector<Thing>& things)
{
    constexpr double nearly = 0.8;
    QVector<QRectF> inFront;
    for (const Thing* other = &box + 1; other <= &things.back(); ++other)
        if (!other->isOfTable() && other->ground && !colored::holds(box, *other))
            inFront.push_back(other->frame);
    return coveredShare(box.frame, inFront) >= nearly;
}

// It stands out from a panel below it, whatever the page has there.
static bool isOnAnotherColor(const Thing& box, const std::vector<Thing>& things)
{
    const auto below = std::find_if(
        std::make_reverse_iterator(things.begin() + (&box - things.data())), things.rend(),
        [&](const Thing& other) { return !other.isOfTable() && other.ground && colored::holds(other, box); });
    return below != things.rend() && differenceBetween(below->ground->color, box.ground->color) > 1;
}

HidingBoxes::HidingBoxes(const std::vector<Thing>& things, const SlideGrounds& page)
{
    for (const Thing& thing : things) {
        if (thing.isOfTable() || !thing.ground || thing.stroke || thing.isFreeform || !thing.text.trimmed().isEmpty())
            continue;
        const std::optional<QColor> behind = page.behind(thing.frame);
        if (behind && differenceBetween(behind->rgb(), thing.ground->color) <= 1 && isBehindOthers(thing, things) &&
            !isOnAnotherColor(thing, things))
            m_boxes.insert(thing.place.first);
    }
}

bool HidingBoxes::isOne(const Thing& thing) const
{
    return m_boxes.contains(thing.place.first);
}

HRESULT HidingBoxes::keep(_Slide& slide) const
{
    if (m_boxes.empty())
        return S_OK;
    const SlideGrounds page(slide, SlideGrounds::PageAlone);
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const std::optional<QColor> behind =
            m_boxes.contains(leaf->id()) ? page.behind(leaf->api().frame()) : std::nullopt;
        if (!behind)
            continue;
        const OwnColors own(leaf->api());
        theme_color::ShapeFillAgent(leaf->api()).setForeFill(drawing::Fill::solid(drawing::Color::fromQColor(*behind)));
        if (const HRESULT code = own.note(); failed(code))
            return code;
    }
    return S_OK;
}
