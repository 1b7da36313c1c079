/*
 * Keeps a figure in a colour of its own noticeable among equal texts. The constructor groups texts
 * by shape and by the size of their largest visible words, and records one whose hue the others
 * lack. After the recolouring, keep() compares the leading colours again and turns those others
 * that now share its hue to the plain text colour. The odd figure itself is never written to.
 */
#include "zenpando/beautify/apply/memory/colours/cards/odd_words.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/slide.h"

#include <algorithm>
#include <map>
#include <optional>

using namespace BEAUTIFYDOCUMENT;
using colored::Thing;

namespace
{

// The largest words, which are seen first.
TextRuns::const_iterator leadingOf(const TextRuns& words)
{
    // Hidden runs count as size 0, and the first of equally large runs wins. Without any runs this
    // is end(), which has to be tested before use.
    return std::ranges::max_element(words, {}, [](const TextRun& run) { return run.isVisible ? run.size : 0; });
}

std::optional<QRgb> leadingColorOf(const TextRuns& words, const drawing::SchemeColorInterpreter& theme)
{
    const auto leading = leadingOf(words);
    // Gradients and other fills have no single colour to compare, so such texts take no part.
    return leading != words.end() && leading->fill.kind() == drawing::FillType::Solid
               ? std::optional(leading->fill.color().toRgb(theme) | 0xFF000000)
               : std::nullopt;
}

bool haveOtherHue(QRgb odd, QRgb other)
{
    // A grey has no hue worth measuring, so it counts as different from any coloured figure.
    return !isColored(other) || hueDistance(odd, other) >= colored::otherHue;
}

} // namespace

OddWords::OddWords(const std::vector<Thing>& things, const drawing::SchemeColorInterpreter& theme)
{
    constexpr size_t fewest = 2; // others
    std::vector<std::pair<const Thing*, QRgb>> texts;
    for (const Thing& thing : things)
        if (const std::optional<QRgb> color = thing.isOfTable() ? std::nullopt : leadingColorOf(thing.words, theme))
            texts.emplace_back(&thing, *color);
    for (const auto& [odd, color] : texts) {
        Odd found{odd->place, {}};
        std::optional<QRgb> ofOthers;
        bool isOdd = isColored(color);
        // Each text is tried as the odd one against the rest. Both have a leading run here, since
        // texts without one were left out above, so the results of leadingOf can be read directly.
        for (const auto& [other, its] : texts)
            if (other != odd && other->isNearlyLike(*odd) &&
                leadingOf(other->words)->size == leadingOf(odd->words)->size) {
                found.others.push_back(other->place);
                ofOthers = ofOthers.value_or(its);
                // One other that shares the hue, or that differs from the first of the others,
                // rules the candidate out for good.
                isOdd = isOdd && haveOtherHue(color, its) && differenceBetween(*ofOthers, its) <= colored::same;
            }
        if (isOdd && found.others.size() >= fewest)
            m_odd.push_back(std::move(found));
    }
}

void OddWords::keep(_Slide& slide) const
{
    if (m_odd.empty())
        return;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    std::map<Place, QRgb> present;
    colored::forEachThing(slide, [&](const Place& place, const Shape*, const theme_color::IShapeFillAgent& agent) {
        if (const std::optional<QRgb> color = leadingColorOf(agent.textRuns(), theme))
            present.emplace(place, *color);
    });
    std::vector<Place> joined;
    for (const auto& [own, others] : m_odd) {
        const auto now = present.find(own);
        // Each of the others is judged alone, so one that kept another hue is left as it is. If
        // the odd figure has turned grey or has no solid colour now, none is changed.
        for (const Place& other : others)
            if (const auto its = present.find(other); now != present.end() && its != present.end() &&
                                                      isColored(now->second) && !haveOtherHue(now->second, its->second))
                joined.push_back(other);
    }
    colored::forEachThing(slide, [&](const Place& place, Shape*, theme_color::IShapeFillAgent& agent) {
        if (std::ranges::find(joined, place) == joined.end())
            return;
        TextRuns words = agent.textRuns();
        // A copy, because the runs are erased and refilled below. Only runs with this same fill
        // become plain, so a caption in another colour beside the figure is not among those passed
        // on.
        const drawing::Fill former = leadingOf(words)->fill;
        std::erase_if(words, [&](const TextRun& run) { return run.fill != former; });
        for (TextRun& run : words)
            run.fill = drawing::Fill::solid(drawing::Color(drawing::Color::Text1));
        agent.setTextFills(words);
    });
}
