#include "zenpando/beautify/apply/memory/colours/cards/tinted_boxes.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"

#include "host/document/shape.h"
#include "host/document/slide.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using colored::Paint;
using colored::Thing;
using drawing::Fill;

bool colored::isTintOfEdge(const Thing& box)
{
    return !box.isOfTable() && box.fill && box.fill->isPicked && isPale(box.fill->color) && box.stroke &&
           !box.stroke->isPicked && !box.stroke->isOfPage &&
           areOfOneHue(box.fill->color, box.stroke->color, otherHue, leastChroma);
}

// One among others like it is marked by its edge, and its ground goes with theirs.
TintedBoxes::TintedBoxes(const std::vector<Thing>& things)
{
    const auto isAmongOthers = [&](const Thing& thing) {
        return std::ranges::any_of(things, [&](const Thing& other) {
            return other.ground && other.ground->color == thing.ground->color &&
                   (!other.stroke || other.stroke->color != thing.stroke->color);
        });
    };
    for (const Thing& thing : things)
        if (!thing.isOfTable() && thing.fill && thing.stroke && colored::isPale(thing.fill->color) &&
            (colored::toneOf(thing.stroke->color) == colored::Tone::Red || colored::isTintOfEdge(thing)) &&
            !isAmongOthers(thing) &&
            areOfOneHue(thing.fill->color, thing.stroke->color, colored::otherHue, colored::leastChroma))
            m_grounds.emplace(thing.place.first, *thing.fill);
}

HRESULT TintedBoxes::keep(_Slide& slide) const
{
    constexpr double pale = 0.8;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    for (const auto& [id, former] : m_grounds) {
        Shape* box = slide.shapes().findById(id);
        const std::optional<Paint> ground = box ? colored::paintOf(box->fill(), theme, 0) : std::nullopt;
        const std::optional<Paint> edge = box ? colored::paintOf(box->line().fill(), theme, 0) : std::nullopt;
        if (!ground || !edge || !colored::isPale(ground->color) || !isColored(edge->color) ||
            hueDistance(ground->color, edge->color) < colored::otherHue)
            continue;
        const OwnColors own(*box);
        if (edge->fill.color().isScheme() && !edge->isOfPage) {
            drawing::Color tint = edge->fill.color().base();
            tint.setBrightness(pale);
            box->setFill(Fill::solid(tint));
        } else if (hueDistance(former.color, edge->color) < colored::otherHue) {
            box->setFill(colored::fixed(former));
        }
        if (const HRESULT code = own.note(); failed(code))
            return code;
    }
    return S_OK;
}
