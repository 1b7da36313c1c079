/*
 * Remembers which filled shapes with words lay on others of a clearly different colour, and after
 * a change parts those that have come to look alike. The constructor records the pairs and the
 * former colours, and keep compares them with the present ones. What moves is not one shape but a
 * group, made up of the recorded shapes that went from the same former colour to the same present
 * one. Each group gets the first candidate that is seen on the page and stays apart from its
 * partners in all pairs.
 */
#include "zenpando/beautify/apply/memory/colours/cards/raised_marks.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/slidegrounds.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <map>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;
using drawing::Fill;

// The mark must be somewhat smaller, and it may hang over the edge. A number of 42 x 42 with 25 x
// 25 of it on a box has about 35% there, which is enough.
static bool liesOn(const colored::Thing& mark, const colored::Thing& below)
{
    constexpr double largest = 0.9, least = 0.15; // of the lower one, and of the mark itself
    const auto areaOf = [](const QRectF& frame) { return frame.width() * frame.height(); };
    return areaOf(mark.frame) <= largest * areaOf(below.frame) &&
           areaOf(mark.frame & below.frame) >= least * areaOf(mark.frame);
}

RaisedMarks::RaisedMarks(const std::vector<colored::Thing>& things)
{
    constexpr float clearly = 0.2f;
    const auto isArea = [](const colored::Thing& thing) {
        return !thing.isOfTable() && !thing.isLarge && thing.ground && thing.ground->fill.transparency() <= 0;
    };
    // Reads the ground unchecked, so it may be used only on what has passed isArea.
    const auto asKnown = [](const colored::Thing& thing) { return Thing{thing.place.first, thing.ground->color}; };
    for (auto mark = things.begin(); mark != things.end(); ++mark) {
        if (!isArea(*mark))
            continue;
        // Areas without words are recorded too. They make no pair as marks, but they can lie below
        // one, and they must move along with their group.
        m_all.push_back(asKnown(*mark));
        if (mark->text.trimmed().isEmpty())
            continue;
        // Only things earlier in the list count as lying below, so no two things are paired both
        // ways. Colours that were already alike make no pair, as there is nothing to keep.
        for (auto below = things.begin(); below != mark; ++below)
            if (isArea(*below) && liesOn(*mark, *below) &&
                drawing::difference(mark->ground->color, below->ground->color) >= clearly)
                m_pairs.push_back({asKnown(*mark), asKnown(*below)});
    }
}

// Greys for what had no hue.
static std::vector<Color> colorsLike(QRgb former, const drawing::SchemeColorInterpreter& theme)
{
    if (isColored(former))
        return accentsLike(former, theme);
    std::vector<Color> greys;
    // The order is one of preference, since keep takes the first that fits.
    for (const auto& [name, brightness] :
         {std::pair(Color::Background1, -0.25), {Color::Text1, -0.25}, {Color::Background1, -0.5}})
        greys.emplace_back(name).setBrightness(brightness);
    return greys;
}

HRESULT RaisedMarks::keep(_Slide& slide) const
{
    constexpr float melted = 0.1f, leastSeen = 1.5f; // difference; contrast to the page
    if (m_pairs.empty())
        return S_OK;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    // Read once before any fill is set, so the groups stay the same while they are painted. Shapes
    // that are gone or have no paint are missing here, and their pairs are dropped, as changeOf
    // and hasStayed need an entry.
    std::map<int, QRgb> present;
    for (const Thing& thing : m_all)
        if (const Shape* shape = slide.shapes().findById(thing.shape))
            if (const auto paint = colored::paintOf(shape->fill(), theme, 0))
                present.emplace(thing.shape, paint->color);
    const auto isGone = [&](const Pair& pair) {
        return !present.contains(pair.mark.shape) || !present.contains(pair.below.shape);
    };
    std::vector<Pair> pairs = m_pairs;
    std::erase_if(pairs, isGone);

    using Change = std::pair<QRgb, QRgb>; // from the former colour
    const auto changeOf = [&](const Thing& thing) { return Change(thing.color, present.at(thing.shape)); };
    const auto hasStayed = [&](const Thing& thing) {
        return differenceBetween(thing.color, present.at(thing.shape)) <= colored::same;
    };
    std::vector<Change> moving;
    // The mark moves, unless it has kept its colour; then what lies below has come to it and moves
    // instead. Several pairs may ask for the same change, which is noted once.
    for (const auto& [mark, below] : pairs)
        if (drawing::difference(present.at(mark.shape), present.at(below.shape)) < melted)
            if (const Change change = changeOf(hasStayed(mark) ? below : mark);
                std::ranges::find(moving, change) == moving.end())
                moving.push_back(change);

    const QRgb page = SlideGrounds(slide, SlideGrounds::PageAlone).behind({{}, slide.size()}).value_or(Qt::white).rgb();
    for (const Change& change : moving) {
        const auto standsOut = [&](const Color& color) {
            const QRgb next = color.toRgb(theme) | 0xFF000000;
            // Pairs outside this group pass. In the others at least half of the former difference
            // must be left, so 0.4 before asks for 0.2 now.
            const auto isApart = [&](const Thing& one, const Thing& other) {
                return changeOf(one) != change || drawing::difference(next, present.at(other.shape)) >=
                                                      drawing::difference(one.color, other.color) / 2;
            };
            return drawing::contrast(next, page) >= leastSeen && std::ranges::all_of(pairs, [&](const Pair& pair) {
                       return isApart(pair.mark, pair.below) && isApart(pair.below, pair.mark);
                   });
        };
        const std::vector<Color> colors = colorsLike(change.first, theme);
        const auto next = std::ranges::find_if(colors, standsOut);
        // Without a fitting candidate the group keeps the colour that the look gave it.
        if (next == colors.end())
            continue;
        // Goes through all recorded shapes and not just the pairs, so that shapes which were alike
        // before and after the change remain alike.
        for (const Thing& thing : m_all) {
            if (!present.contains(thing.shape) || changeOf(thing) != change)
                continue;
            Shape& shape = *slide.shapes().findById(thing.shape);
            // Has to be made before the fill is set, and note called after it.
            const OwnColors own(shape);
            shape.setFill(Fill::solid(*next));
            if (const HRESULT code = own.note(); failed(code))
                return code;
        }
    }
    return S_OK;
}
