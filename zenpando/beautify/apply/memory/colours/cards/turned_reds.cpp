/*
 * Gives a red thing and its like their colours back where a change has swapped red and not red
 * between them. The constructor looks for the first such pair and records each place that has
 * either colour in its fill, line or words. keep() then walks the slide twice: first it collects
 * what those places have now and decides whether all of them have turned, then it exchanges the
 * colours. It is all or nothing, for one pair of colours on a slide.
 */
#include "zenpando/beautify/apply/memory/colours/cards/turned_reds.h"

#include "zenpando/beautify/apply/memory/colours/speaking/signal_colors.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/slide.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using colored::Thing;

using Theme = drawing::SchemeColorInterpreter;

// An outline counts only where there is no fill or the fill is the page's own.
static std::optional<QRgb> colorOf(const Thing& thing)
{
    for (const std::optional<colored::Paint>* paint : {&thing.fill, &thing.line})
        if (*paint && !(*paint)->isOfPage)
            return (*paint)->color;
    return {};
}

// None for words in several colours.
static std::optional<QRgb> colorOf(const TextRuns& words, const Theme* theme)
{
    // Stays empty for words without runs, too; keep() relies on that before it takes the first
    // run.
    std::optional<QRgb> color;
    for (const TextRun& run : words) {
        if (run.fill.kind() != drawing::FillType::Solid)
            return {};
        // Made opaque, so that runs which differ only in transparency count as one colour.
        const QRgb own = run.fill.color().toRgb(theme) | 0xFF000000;
        if (color && color != own)
            return {};
        color = own;
    }
    return color;
}

TurnedReds::TurnedReds(const std::vector<Thing>& things)
{
    for (const Thing& red : things) {
        const std::optional<QRgb> one = red.isOfTable() ? std::nullopt : colorOf(red);
        if (!one || !colored::isReddish(*one))
            continue;
        // The partner must be alike, clearly different in hue and not reddish itself, so that
        // afterwards "reddish or not" tells the two apart.
        const auto isOther = [&](const Thing& other) {
            const std::optional<QRgb> next = other.isOfTable() ? std::nullopt : colorOf(other);
            return next && colored::hasOtherHue(*one, *next) && !colored::isReddish(*next) && red.isLike(other);
        };
        if (const auto other = std::ranges::find_if(things, isOther); other != things.end()) {
            m_red = *one;
            m_other = *colorOf(*other);
            break;
        }
    }
    if (m_red == 0)
        return;
    // Places are matched by exact colour. A place without a colour equals neither of the two and
    // isn't recorded. Cells of tables are, though they can't form the pair.
    const auto note = [this](auto& all, const Thing& thing, const std::optional<QRgb>& color) {
        if (color == m_red || color == m_other)
            all.emplace(thing.place, *color);
    };
    for (const Thing& thing : things) {
        note(m_fills, thing, thing.fill ? std::optional(thing.fill->color) : std::nullopt);
        note(m_lines, thing, thing.line ? std::optional(thing.line->color) : std::nullopt);
        note(m_words, thing, colorOf(thing.words, nullptr));
    }
}

void TurnedReds::keep(_Slide& slide) const
{
    if (m_red == 0)
        return;
    const Theme theme = slide.themeAgent().interpreter();
    // Each map has two keys at most, the former red and the former other colour, and keeps the
    // first paint found for each.
    std::map<QRgb, drawing::Fill> fills, lines, words; // by the former colours
    bool isTurned = true;
    const auto note = [&](const auto& all, const auto& place, const std::optional<drawing::Fill>& now, auto& found) {
        const auto former = all.find(place);
        const auto paint = former == all.end() ? std::nullopt : colored::paintOf(now, theme, 0);
        if (!paint)
            return;
        // What had the other colour must be reddish now, and what was red must not be. For red and
        // blue that have become blue and red both hold; a single place that kept its kind calls
        // the exchange off.
        isTurned = isTurned && colored::isReddish(paint->color) == (former->second == m_other);
        found.emplace(former->second, *now);
    };
    colored::forEachThing(slide, [&](const auto& place, const Shape*, const theme_color::IShapeFillAgent& agent) {
        note(m_fills, place, agent.getForeFill(), fills);
        note(m_lines, place, agent.getLineFill(), lines);
        if (const TextRuns runs = agent.textRuns(); colorOf(runs, &theme))
            note(m_words, place, runs.front().fill, words);
    });
    // Either none or both: the exchange looks up the opposite colour with at(), which throws if
    // that is absent. Words alone don't start an exchange; a fill or a line has to have turned.
    const auto areBoth = [](const auto& found) { return found.empty() || found.size() == 2; };
    if (!isTurned || (fills.empty() && lines.empty()) || !areBoth(fills) || !areBoth(lines) || !areBoth(words))
        return;
    // None for what has no plain colour any more, such as the gradient of another theme.
    const auto turned = [&](const auto& all, const auto& place, const std::optional<drawing::Fill>& now,
                            const auto& found) {
        const auto former = all.find(place);
        return former != all.end() && colored::paintOf(now, theme, 0)
                   ? std::optional(found.at(former->second == m_red ? m_other : m_red))
                   : std::nullopt;
    };
    // The new paints come from the maps, not from the other shape, which may have been changed
    // already in this pass.
    colored::forEachThing(slide, [&](const auto& place, const Shape*, theme_color::IShapeFillAgent& agent) {
        if (const auto fill = turned(m_fills, place, agent.getForeFill(), fills))
            agent.setForeFill(*fill);
        if (const auto line = turned(m_lines, place, agent.getLineFill(), lines))
            agent.setOutline(*line);
        TextRuns runs = agent.textRuns();
        // Words in several colours are left alone, as they have no single one to exchange.
        if (const auto ink = colorOf(runs, &theme) ? turned(m_words, place, runs.front().fill, words) : std::nullopt) {
            for (TextRun& run : runs) {
                run.fill = *ink;
                run.isOwn = true;
            }
            agent.setTextFills(runs);
        }
    });
}
