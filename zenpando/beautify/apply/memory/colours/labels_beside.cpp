/*
 * Ties short labels to the thing nearby that shares their colour, and lets them share it again
 * after a change. The constructor has to see the things in their old colours and stores only pairs
 * of places. keep() then looks up what paint each partner has now and gives it to the words of the
 * label.
 */
#include "zenpando/beautify/apply/memory/colours/labels_beside.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/slides/shared_colors.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/slide.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using colored::Paint;
using colored::Thing;
using drawing::Fill;

namespace
{

// In a single one, picked by hand.
std::optional<QRgb> colorOfLabel(const Thing& thing)
{
    constexpr int longest = 40; // letters
    if (thing.isOfTable() || thing.ground || thing.words.empty() || thing.text.trimmed().size() > longest)
        return {};
    // The first run sets the colour and the other visible ones must match it. If it has no picked
    // colour, the result is empty either way.
    const std::optional<QRgb> color = colored::pickedColorOf(thing.words.front());
    const bool isOne = std::ranges::all_of(
        thing.words, [&](const TextRun& run) { return !run.isVisible || colored::pickedColorOf(run) == color; });
    return isOne ? color : std::nullopt;
}

const Thing* thingBeside(const Thing& label, QRgb color, const std::vector<Thing>& things)
{
    constexpr double reach = 24; // points
    const Thing* nearest = nullptr;
    for (const Thing& thing : things) {
        // A thing without a ground, such as a connecting line, is known by the colour of its line.
        const std::optional<Paint>& paint = thing.ground ? thing.ground : thing.line;
        if (&thing == &label || thing.isOfTable() || !paint || differenceBetween(paint->color, color) > colored::same)
            continue;
        const double gap = gapBetween(label.frame, thing.frame);
        // A gap of exactly 24 still counts. Of two things at 10 and 6 points the one at 6 wins,
        // and at equal gaps the earlier one stays.
        if (gap <= reach && (!nearest || gap < gapBetween(label.frame, nearest->frame)))
            nearest = &thing;
    }
    return nearest;
}

} // namespace

LabelsBeside::LabelsBeside(const std::vector<Thing>& things)
{
    for (const Thing& thing : things)
        if (const std::optional<QRgb> color = colorOfLabel(thing))
            if (const Thing* beside = thingBeside(thing, *color, things))
                m_labels.emplace(thing.place, beside->place);
}

void LabelsBeside::keep(_Slide& slide) const
{
    if (m_labels.empty())
        return;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    std::map<std::pair<int, int>, Paint> present;
    // A pass of its own, because a label may come before its partner in the walk and needs the
    // partner's paint by then. As above, the fill goes before the line.
    colored::forEachThing(slide, [&](const auto& place, const Shape*, const theme_color::IShapeFillAgent& agent) {
        std::optional<Paint> paint = colored::paintOf(agent.getForeFill(), theme);
        if (!paint)
            paint = colored::paintOf(agent.getLineFill(), theme);
        if (paint)
            present.emplace(place, *paint);
    });
    colored::forEachThing(slide, [&](const auto& place, const Shape*, theme_color::IShapeFillAgent& agent) {
        const auto label = m_labels.find(place);
        const auto beside = label == m_labels.end() ? present.end() : present.find(label->second);
        if (beside == present.end())
            return;
        TextRuns words = agent.textRuns();
        // Words that already match their partner closely enough are dropped from the list, so they
        // keep their exact fill; a label with no run left is not written at all.
        std::erase_if(words, [&](const TextRun& run) {
            return run.fill.kind() != drawing::FillType::Solid ||
                   differenceBetween(run.fill.color().toRgb(theme), beside->second.color) <= colored::same;
        });
        for (TextRun& run : words)
            run.fill = beside->second.fill;
        if (!words.empty())
            agent.setTextFills(words);
    });
}
