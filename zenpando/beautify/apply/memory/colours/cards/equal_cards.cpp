/*
 * Notes which shapes look equal before a change, and gives them one fill again where the change
 * has torn them apart. Only ids are stored: keep() reads the fills from the changed slide, so a
 * set comes together in one of its present colours and not in its former one. All torn sets and
 * their grounds are gathered before the first fill is written.
 */
#include "zenpando/beautify/apply/memory/colours/cards/equal_cards.h"

#include "zenpando/beautify/apply/memory/colours/drawings/street_maps.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/document/slides/visible_shapes.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <tuple>

using namespace BEAUTIFYDOCUMENT;
using colored::Thing;
using theme_color::ShapeFillAgent;

// Boxes of words, as high or as wide as each other. Each may have an edge in a colour of its own, or none.
static bool areNotes(const Thing& one, const Thing& other)
{
    return one.hasGroundOf(other) && !one.words.empty() && !other.words.empty() && one.hasSideOf(other);
}

// Gradients are compared with gradients alone and never pass by the looser rules for notes, bars
// and streets.
static bool areEqual(const Thing& one, const Thing& other)
{
    if (one.gradient || other.gradient)
        return one.gradient == other.gradient && one.isLike(other);
    return areNotes(one, other) || (one.hasColorsOf(other) &&
                                    (one.isLike(other) || one.isInLineWith(other) || colored::areStreets(one, other)));
}

EqualCards::EqualCards(const std::vector<Thing>& things)
{
    colored::Things cards;
    for (const Thing& thing : things)
        if (!thing.isOfTable() && (thing.ground || thing.gradient))
            cards.push_back(&thing);
    for (colored::Things& set : colored::heapsOf(std::move(cards), areEqual)) {
        // The pointers lead into one vector, so their order is that of the things.
        std::ranges::sort(set); // where as many have each colour, the lowest one tells
        if (set.size() > 1)
            std::ranges::transform(set, std::back_inserter(m_sets.emplace_back()),
                                   [](const Thing* card) { return card->place.first; });
    }
}

// Below those without words. Cards on a photo may sink into it, as their words are seen.
static std::map<const Shape*, std::vector<QRgb>> groundsOf(const std::vector<std::vector<Shape*>>& sets, _Slide& slide)
{
    constexpr int samples = 60;
    std::map<const Shape*, std::vector<QRgb>> found;
    // The shapes asked for get empty entries first; the walk over the leaves then fills those it
    // meets.
    for (const std::vector<Shape*>& set : sets)
        for (const Shape* shape : set)
            if (!shape->drawing().hasText())
                found[shape];
    if (found.empty())
        return found;
    SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        // The colours are taken before the leaf joins the grounds, or it would be found lying on
        // itself.
        if (const auto shape = found.find(&leaf->api()); shape != found.end())
            shape->second = grounds.colorsBehind(QPolygonF(leaf->api().frame()), samples);
        grounds.add(leaf->api());
    }
    return found;
}

// In the colour that most of them have, of those in which the fewest are lost: a disc may lie beside the sheet on which
// the others are.
HRESULT EqualCards::keep(_Slide& slide, const std::set<const Shape*>& leading) const
{
    std::vector<std::vector<Shape*>> torn;
    for (const std::vector<int>& set : m_sets) {
        std::vector<Shape*> cards;
        // Shapes that have gone or have no fill now drop out, and the rest of the set is still
        // kept together.
        for (const int id : set)
            if (Shape* shape = slide.shapes().findById(id); shape && ShapeFillAgent(*shape).getForeFill())
                cards.push_back(shape);
        // With no cards left nothing is compared, so front() is never called on an empty list.
        if (std::ranges::any_of(cards, [&](const Shape* card) { return card->fill() != cards.front()->fill(); }))
            torn.push_back(std::move(cards));
    }
    const std::map<const Shape*, std::vector<QRgb>> grounds = groundsOf(torn, slide);
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const auto isLostIn = [&](const drawing::Fill& fill, const Shape* card) {
        constexpr float lost = 1.2f;
        const auto ground = grounds.find(card);
        // Cards with words have no entry in the grounds and so never count as lost, nor does a
        // fill that is not solid.
        return ground != grounds.end() && !ground->second.empty() && fill.kind() == drawing::FillType::Solid &&
               contrastOnGround(ground->second, fill.color().toRgb(theme)) < lost;
    };
    for (const std::vector<Shape*>& cards : torn) {
        // Compared in this order: a leading card, then the fewest lost, then the most cards in
        // that fill. A colour that two of three have, but in which one is lost, gives (-1, 2) and
        // yields to (0, 1). Between equals the first card wins.
        const drawing::Fill shared =
            (*std::ranges::max_element(cards, {}, [&](const Shape* one) {
                const drawing::Fill fill = one->fill();
                return std::tuple(
                    leading.contains(one),
                    -std::ranges::count_if(cards, [&](const Shape* card) { return isLostIn(fill, card); }),
                    std::ranges::count_if(cards, [&](const Shape* card) { return card->fill() == fill; }));
            }))->fill();
        for (Shape* card : cards) {
            // A card that would sink in the shared colour keeps its own, so a set may stay apart
            // here.
            if (card->fill() == shared || isLostIn(shared, card))
                continue;
            // Made while the card still has its former fill; note() follows once the new one is
            // set.
            const OwnColors own(*card);
            card->setFill(shared);
            // Stops at the first failure, with the cards before it already in their new fill.
            if (const HRESULT code = own.note(); failed(code))
                return code;
        }
    }
    return S_OK;
}
