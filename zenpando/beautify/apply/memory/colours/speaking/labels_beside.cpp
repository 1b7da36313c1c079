/*
 * Remembers which short texts shared their colour with a thing near them, and matches the two
 * again after a change. The constructor reads the things before the change and ties a label to the
 * place of what it is about: something beside it in the same colour or, failing that, something a
 * line leads to. keep looks that place up on the changed slide and recolours the words. drawLines
 * goes the other way and gives bare lines the ink of their labels. Places link the two states, so
 * they have to stand for the same shapes and cells in both.
 */
#include "zenpando/beautify/apply/memory/colours/speaking/labels_beside.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/beautify/apply/memory/colours/kept_looks.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/fill_agents.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include "host/document/slide.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using colored::Paint;
using colored::Thing;
using drawing::Fill;

namespace
{

// A taupe, too, but no dark slate, which is for letters.
std::optional<QRgb> colorOfLabel(const TextRun& run)
{
    const std::optional<QRgb> color = colored::pickedColorOf(run, colored::leastTint);
    return color && (isColored(*color) || isMiddleGrey(*color)) ? color : std::nullopt;
}

// Its first words, picked by hand in one colour. What follows them is plain.
TextRuns labelIn(const Thing& thing)
{
    constexpr int longest = 60; // letters
    if (thing.isOfTable() || thing.ground || thing.words.empty())
        return {};
    const std::optional<QRgb> color = colorOfLabel(thing.words.front());
    // Invisible runs don't end the label, whatever their colour. The first visible run in another
    // colour, or in none, does.
    const auto end = std::ranges::find_if_not(
        thing.words, [&](const TextRun& run) { return !run.isVisible || colorOfLabel(run) == color; });
    TextRuns label(thing.words.begin(), end);
    // One more coloured run after the label and the text is taken for a colourful one, not for a
    // label with plain words behind it. An empty result means that there is no label.
    const bool isLabel = color && std::none_of(end, thing.words.end(), colorOfLabel) &&
                         thing.text.left(colored::lengthOf(label)).trimmed().size() <= longest;
    return isLabel ? label : TextRuns();
}

// The reference points into the thing that was passed in, so that has to outlive it.
const std::optional<Paint>& paintOf(const Thing& thing)
{
    return thing.ground ? thing.ground : thing.stroke;
}

const Thing* thingBeside(const Thing& label, QRgb color, const std::vector<Thing>& things)
{
    constexpr double reach = 24; // points
    const Thing* nearest = nullptr;
    for (const Thing& thing : things) {
        const std::optional<Paint>& paint = paintOf(thing);
        if (&thing == &label || thing.isOfTable() || !paint || differenceBetween(paint->color, color) > colored::same)
            continue;
        const double gap = gapBetween(label.frame, thing.frame);
        // At equal gaps the first thing stays, as a later one has to be strictly nearer.
        if (gap <= reach && (!nearest || gap < gapBetween(label.frame, nearest->frame)))
            nearest = &thing;
    }
    return nearest;
}

// A red line, or red spots at the end of a grey one. Letters are darker than what is drawn.
const Thing* thingPointedAt(const Thing& label, QRgb color, const std::vector<Thing>& things)
{
    constexpr double reach = 12, touching = 6; // points
    const auto isInItsHue = [&](const std::optional<Paint>& paint) {
        return paint && !paint->isOfPage && theme_color::areOfOneFamily(paint->color, color);
    };
    for (const Thing& pointer : things) {
        // The pointer has to be a bare line: no ground, no text, and an end or side within reach
        // of the label.
        if (pointer.isOfTable() || pointer.ground || !pointer.stroke || !pointer.text.trimmed().isEmpty() ||
            gapBetween(label.frame, pointer.frame) > reach)
            continue;
        if (isInItsHue(pointer.line))
            return &pointer;
        // The line itself is in another hue, so what it touches is tried. The first match counts
        // here, not the nearest.
        for (const Thing& thing : things)
            if (&thing != &label && !thing.isOfTable() && isInItsHue(thing.fill) &&
                gapBetween(pointer.frame, thing.frame) <= touching)
                return &thing;
    }
    return nullptr;
}

} // namespace

LabelsBeside::LabelsBeside(const std::vector<Thing>& things)
{
    // Lines are noted whether a label stands beside them or not, since drawLines also recolours
    // those that merely shared the colour of a labelled one.
    for (const Thing& thing : things)
        if (!thing.isOfTable() && !thing.ground && thing.line && thing.text.trimmed().isEmpty())
            m_lines.emplace(thing.place, thing.line->color);
    for (const Thing& thing : things)
        if (TextRuns label = labelIn(thing); !label.empty()) {
            // Made opaque, so that the alpha of the text plays no part when it is compared with
            // paints.
            const QRgb color = label.front().fill.color().toRgb() | 0xFF000000;
            const Thing* beside = thingBeside(thing, color, things);
            // A thing beside the label in its very colour goes before one at the end of a line.
            // Which of the two it was is kept as isShade, and keep is more lenient with shades.
            if (const Thing* about = beside ? beside : thingPointedAt(thing, color, things))
                m_labels.emplace(thing.place, Label{about->place, paintOf(*about)->color, !beside, std::move(label),
                                                    colored::lengthOf(thing.words)});
        }
}

void LabelsBeside::keep(_Slide& slide) const
{
    if (m_labels.empty())
        return;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    // Gathered in a pass of its own, because a label may come before the thing it is about.
    std::map<std::pair<int, int>, Paint> present;
    colored::forEachThing(slide, [&](const auto& place, const Shape*, const theme_color::IShapeFillAgent& agent) {
        std::optional<Paint> paint = colored::paintOf(agent.getForeFill(), theme, colored::leastTint);
        if (!paint)
            paint = colored::paintOf(agent.getLineFill(), theme, colored::leastTint);
        if (paint)
            present.emplace(place, *paint);
    });
    colored::forEachThing(slide, [&](const auto& place, const Shape*, theme_color::IShapeFillAgent& agent) {
        const auto label = m_labels.find(place);
        const auto about = label == m_labels.end() ? present.end() : present.find(label->second.about);
        if (about == present.end())
            return;
        const Paint& now = about->second;
        const Label& former = label->second;
        TextRuns words = agent.textRuns();
        // Runs are told by their positions. With another length of text, the remembered ones could
        // colour the wrong letters, so such a label is left alone.
        if (colored::lengthOf(words) != former.length)
            return;
        // What follows the label is dropped from the list and so keeps the colour it has now.
        std::erase_if(words, [&](const TextRun& run) { return run.start >= colored::lengthOf(former.words); });
        const auto isAsBefore = [&](const TextRun& run) {
            const QRgb own = former.words.front().fill.color().toRgb();
            return !run.isVisible || (run.fill.kind() == drawing::FillType::Solid &&
                                      differenceBetween(run.fill.color().toRgb(theme), own) == 0);
        };
        if (now.color == former.color && !now.isPicked && std::ranges::all_of(words, isAsBefore))
            return; // both go on following the theme
        // The thing kept its colour but the words lost theirs, or one of them is picked by hand:
        // the former runs are put back as they were.
        if (now.color == former.color)
            return agent.setTextFills(former.words);
        std::erase_if(words, [&](const TextRun& run) {
            // A run without a solid fill counts as being in the new colour already, which takes it
            // off the list and leaves its fill untouched.
            const QRgb color = run.fill.kind() == drawing::FillType::Solid ? run.fill.color().toRgb(theme) : now.color;
            // A shade needs no more than the family of the new colour. A label that had the colour
            // itself must come within the tolerance or take it over.
            return differenceBetween(color, now.color) <= colored::same ||
                   (former.isShade && theme_color::areOfOneFamily(color, now.color));
        });
        for (TextRun& run : words)
            run.fill = now.fill;
        if (!words.empty())
            agent.setTextFills(words);
    });
}

HRESULT LabelsBeside::drawLines(_Slide& slide) const
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    // Where several labels shared a former colour, the first one with a coloured ink decides for
    // all lines that had it.
    std::map<QRgb, Paint> inks; // by the former colours
    colored::forEachThing(slide, [&](const auto& place, const Shape*, const theme_color::IShapeFillAgent& agent) {
        const auto label = m_labels.find(place);
        if (label == m_labels.end() || label->second.isShade || !m_lines.contains(label->second.about))
            return;
        const TextRuns words = agent.textRuns();
        const auto ink = words.empty() ? std::nullopt : colored::paintOf(words.front().fill, theme);
        if (ink && isColored(ink->color))
            inks.emplace(label->second.color, *ink);
    });
    HRESULT code = S_OK;
    colored::forEachThing(slide, [&](const auto& place, Shape* shape, theme_color::IShapeFillAgent& agent) {
        const auto line = m_lines.find(place);
        const auto ink = line == m_lines.end() ? inks.end() : inks.find(line->second);
        const auto now = ink == inks.end() ? std::nullopt : colored::paintOf(agent.getLineFill(), theme);
        // After a failure the remaining lines are passed over, and the first error is what the
        // caller gets.
        if (failed(code) || !now || !colored::hasOtherHue(now->color, ink->second.color))
            return;
        // Made before the outline is set, while note is called after it; keep this order.
        const OwnColors own(*shape);
        agent.setOutline(ink->second.fill);
        code = own.note();
    });
    return code;
}
