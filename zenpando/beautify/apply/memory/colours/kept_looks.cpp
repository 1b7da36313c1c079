/*
 * Notes the look of single things and writes it back later. lookOf() gathers fill, line and picked
 * words of one thing, the caller files that under its place, and bringBack() walks the slide and
 * looks each place up. Places without an entry are left alone, and entries whose place is gone do
 * nothing.
 */
#include "zenpando/beautify/apply/memory/colours/kept_looks.h"

#include "zenpando/theme/colour/engine/fill_agents.h"

#include <algorithm>

using BEAUTIFYDOCUMENT::TextRun;
using BEAUTIFYDOCUMENT::TextRuns;

namespace colored
{

int lengthOf(const TextRuns& runs)
{
    // Counts on runs in order of position: a last run at 5 with 6 letters gives 11.
    return runs.empty() ? 0 : runs.back().start + runs.back().length;
}

KeptLook lookOf(const Thing& thing, bool hasTellingGround)
{
    KeptLook look{.length = lengthOf(thing.words)};
    // The ground is what gets stored in both cases, so a thing with a fill must have its ground
    // set too.
    if (thing.fill || (thing.ground && hasTellingGround))
        look.fill = fixed(*thing.ground);
    if (thing.line && !thing.isOfTable())
        look.line = fixed(*thing.line);
    std::ranges::copy_if(thing.words, std::back_inserter(look.words),
                         [](const TextRun& run) { return run.isOwn && !run.fill.color().isScheme(); });
    return look;
}

void fixWords(TextRuns& words, const drawing::SchemeColorInterpreter& theme)
{
    for (TextRun& run : words)
        if (run.fill.kind() == drawing::FillType::Solid) {
            run.fill = drawing::Fill::solid(drawing::Color::fromRgb(run.fill.color().toRgb(theme)));
            run.isOwn = true;
        }
}

void bringBack(const KeptLooks& looks, _Slide& slide)
{
    if (looks.empty())
        return;
    forEachThing(slide, [&](const std::pair<int, int>& place, Shape*, theme_color::IShapeFillAgent& agent) {
        const auto found = looks.find(place);
        if (found == looks.end())
            return;
        const KeptLook& former = found->second;
        if (former.fill && agent.getForeFill() != former.fill)
            agent.setForeFill(*former.fill);
        if (former.line && agent.getLineFill() != former.line)
            agent.setOutline(*former.line);
        // Runs are addressed by position, so they fit only a text of the same length: if 11
        // letters have become 15, the words keep their present colours.
        if (!former.words.empty() && lengthOf(agent.textRuns()) == former.length)
            agent.setTextFills(former.words);
    });
}

} // namespace colored
