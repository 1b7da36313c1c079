/*
 * Before a slide is changed, the constructor records the fill colours of cards that can be told
 * apart by them, under the trimmed words on each card. After the change, keep looks for texts that
 * begin with those words and gives each wordless accent part of the template the colour of the
 * nearest one. The constructor must run while the old shapes still stand, and keep once the new
 * ones do. When the cards or the template don't fit this picture, the slide is left as it is.
 */
#include "zenpando/beautify/apply/layout/item_colors.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/colours/showing_colors.h"
#include "zenpando/document/units/kpandobeautifyunit.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>
#include <cmath>
#include <vector>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;

namespace
{

// A single card passes the comparison with itself, so this bound is what keeps it out of the
// record.
constexpr size_t fewest = 2;

bool isInAccent(const Shape& shape)
{
    const Fill fill = shape.fill();
    return fill.kind() == drawing::FillType::Solid && visible::isAccent(fill.color());
}

bool areAsLarge(const Shape& one, const Shape& other)
{
    // Cards of 120 by 80 and 120.8 by 79.5 count as alike, while 122 by 80 is too wide.
    constexpr double same = 1; // points
    return std::abs(one.width() - other.width()) <= same && std::abs(one.height() - other.height()) <= same;
}

// Panels and marks beside the words, all in one accent.
std::vector<Shape*> partsOfTemplate(_Slide& slide)
{
    std::vector<Shape*> parts;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const KBeautifyShapeUnit unit(&leaf->api());
            unit.isBeautifyUnit() && unit.isUnitTypeI() && !leaf->hasText() && isInAccent(leaf->api()))
            parts.push_back(&leaf->api());
    // Without parts the predicate is never called, so front() isn't reached on an empty list.
    const auto isInFirstOne = [&](const Shape* part) {
        return part->fill().color().getScheme() == parts.front()->fill().color().getScheme();
    };
    // One part in another scheme colour empties the whole result, so a template with several
    // accents keeps them.
    return std::ranges::all_of(parts, isInFirstOne) ? parts : std::vector<Shape*>();
}

} // namespace

ItemColors::ItemColors(_Slide& slide)
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    std::vector<const Shape*> cards;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->hasText() && !leaf->textBody()->text().trimmed().isEmpty() && isInAccent(leaf->api()))
            cards.push_back(&leaf->api());
    const auto isToldFrom = [&](const Shape* one, const Shape* other) {
        return one == other || (areAsLarge(*one, *other) &&
                                !areOfOneHue(one->fill().color().toRgb(theme), other->fill().color().toRgb(theme)));
    };
    // One pair of unequal size or of the same hue drops the whole record: blue, green, blue leaves
    // m_colors empty.
    for (const Shape* card : cards)
        if (!std::ranges::all_of(cards, [&](const Shape* other) { return isToldFrom(card, other); }))
            return;
    if (cards.size() >= fewest)
        for (const Shape* card : cards)
            m_colors.emplace(card->drawing().textBody()->text().trimmed(), card->fill().color().base());
}

HRESULT ItemColors::keep(_Slide& slide) const
{
    if (m_colors.empty())
        return S_OK;
    // A text may match two entries: with cards "Plan" and "Plan B", the latter's text counts for
    // both, giving three items for two colours and so no change.
    std::vector<std::pair<QRectF, Color>> items;
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->hasText())
            for (const auto& [words, color] : m_colors)
                if (leaf->textBody()->text().trimmed().startsWith(words))
                    items.emplace_back(leaf->api().frame(), color);
    const std::vector<Shape*> parts = partsOfTemplate(slide);
    // The first test also keeps the divisor from being zero, as m_colors isn't empty here. Three
    // items go with six parts, but not with seven.
    if (items.size() != m_colors.size() || parts.size() % items.size() != 0)
        return S_OK;
    for (Shape* part : parts) {
        const auto item =
            std::ranges::min_element(items, {}, [&](const auto& one) { return gapBetween(part->frame(), one.first); });
        const Color former = part->fill().color();
        Color color = item->second;
        // The part's own transforms go onto the card's base colour in their former order, so that
        // a lighter panel stays a variant of its new colour.
        for (const drawing::ColorTransform& own : former.transforms())
            color.addTransform(own.kind, own.value);
        if (const HRESULT code = part->setFill(Fill::solid(color)); failed(code))
            return code;
    }
    return S_OK;
}
