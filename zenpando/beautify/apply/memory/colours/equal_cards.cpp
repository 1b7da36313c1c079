/*
 * Brings cards back to one fill where they looked alike before a change. The constructor sorts
 * filled things with words into sets by their look and keeps only the ids of their shapes; keep()
 * finds these shapes again and gives each set its most frequent fill. So the object has to be
 * built before the colours change, and keep() called afterwards.
 */
#include "zenpando/beautify/apply/memory/colours/equal_cards.h"

#include "zenpando/document/slides/own_colors.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"

#include <algorithm>

using colored::Thing;

// Both need a ground, as it is read unchecked; the constructor sorts out things without one first.
static bool areEqual(const Thing& one, const Thing& other)
{
    const auto haveSame = [](const std::optional<colored::Paint>& a, const std::optional<colored::Paint>& b) {
        return a.has_value() == b.has_value() && (!a || a->color == b->color);
    };
    return one.isLike(other) && one.ground->color == other.ground->color && haveSame(one.line, other.line);
}

EqualCards::EqualCards(const std::vector<Thing>& things)
{
    std::vector<std::pair<Thing, std::vector<int>>> sets;
    for (const Thing& thing : things) {
        if (thing.isOfTable() || thing.words.empty() || !thing.ground)
            continue;
        // Compared with the first of each set, so that a set can't drift from card to card.
        const auto set = std::ranges::find_if(sets, [&](const auto& one) { return areEqual(one.first, thing); });
        if (set != sets.end())
            set->second.push_back(thing.place.first);
        else
            sets.push_back({thing, {thing.place.first}});
    }
    for (auto& [first, cards] : sets)
        if (cards.size() > 1)
            m_sets.push_back(std::move(cards));
}

// In the colour that most of them have.
HRESULT EqualCards::keep(_Slide& slide) const
{
    for (const std::vector<int>& set : m_sets) {
        std::vector<std::pair<Shape*, drawing::Fill>> cards;
        for (const int id : set)
            if (Shape* shape = slide.shapes().findById(id))
                if (const std::optional<drawing::Fill> fill = theme_color::ShapeFillAgent(*shape).getForeFill())
                    cards.emplace_back(shape, *fill);
        const auto countOf = [&](const auto& card) {
            return std::ranges::count_if(cards, [&](const auto& other) { return other.second == card.second; });
        };
        // Of the fills A, B, B the usual one is B; of A, B, found once each, it is the first.
        // Without any card this is the end, which the loop below then never reads.
        const auto usual = std::ranges::max_element(cards, {}, countOf);
        for (const auto& [shape, fill] : cards)
            if (fill != usual->second) {
                const BEAUTIFYDOCUMENT::OwnColors own(*shape);
                shape->setFill(usual->second);
                if (const HRESULT code = own.note(); failed(code))
                    return code;
            }
    }
    return S_OK;
}
