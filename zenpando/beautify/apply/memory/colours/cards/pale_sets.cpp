/*
 * Remembers sets of pale boxes, rooms with visible walls and marks behind words before a change,
 * and brings them back into order after it. The constructor must run while the old colours are
 * there. It keeps shape ids, and keep looks them up again and passes over those it no longer
 * finds. In keep the sets come first, because walls are then compared with the fills that stay.
 */
#include "zenpando/beautify/apply/memory/colours/cards/pale_sets.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/contrast.h"

#include <algorithm>

using colored::Paint;
using colored::Thing;
using theme_color::ShapeFillAgent;

namespace
{

bool isPaleBox(const Thing& thing)
{
    return !thing.isOfTable() && !thing.text.trimmed().isEmpty() && thing.ground &&
           thing.ground->fill.transparency() <= 0 && colored::isPale(thing.ground->color);
}

bool hasWalls(const Thing& box)
{
    return box.stroke && drawing::contrast(box.stroke->color, box.ground->color) >= drawing::visibleContrast;
}

// With a wall between them, which may be a gap.
bool doTouch(const Thing& one, const Thing& other)
{
    constexpr double wall = 6; // points
    // Only one of the two grows, so a gap must stay under 6 points, and an overlap may be up to 6.
    // Rooms 146 high, of which one ends at 260 and the next begins at 264, share a strip of 2 by
    // 146 and touch. Two that meet just at a corner share no more than 12 either way and do not.
    const QRectF common = one.frame.adjusted(-wall, -wall, wall, wall) & other.frame;
    return std::min(common.width(), common.height()) <= 2 * wall &&
           std::max(common.width(), common.height()) > 2 * wall;
}

bool isMark(const Thing& thing)
{
    return !thing.isOfTable() && thing.text.trimmed().isEmpty() && thing.fill && thing.fill->isPicked &&
           colored::isPale(thing.fill->color);
}

bool writesOn(const Thing& text, const Thing& mark)
{
    return !text.isOfTable() && !text.text.trimmed().isEmpty() && !text.ground &&
           text.frame.contains(mark.frame.center());
}

} // namespace

PaleSets::PaleSets(const std::vector<Thing>& things, _Slide& slide)
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    colored::Things boxes, picked;
    for (const Thing& thing : things)
        if (isPaleBox(thing))
            boxes.push_back(&thing);
    for (const Thing* box : boxes) {
        if (box->ground->isPicked)
            picked.push_back(box);
        // Rooms need no picked fill, just a wall that is seen and another pale box beside them.
        if (hasWalls(*box) &&
            std::ranges::any_of(boxes, [&](const Thing* other) { return other != box && doTouch(*box, *other); }))
            m_rooms.push_back(box->place.first);
    }
    // The search starts at the mark, so only words later in the list count.
    for (auto thing = things.begin(); thing != things.end(); ++thing)
        if (isMark(*thing) &&
            std::any_of(thing, things.end(), [&](const Thing& other) { return writesOn(other, *thing); }))
            m_marks.push_back(thing->place.first);
    const auto belongTogether = [](const Thing& one, const Thing& other) {
        return one.isLike(other) || doTouch(one, other);
    };
    for (const colored::Things& set : colored::heapsOf(std::move(picked), belongTogether)) {
        if (set.size() < 2)
            continue;
        std::vector<Box>& kept = m_sets.emplace_back();
        for (const Thing* box : set)
            if (Shape* shape = slide.shapes().findById(box->place.first))
                kept.push_back(
                    {box->place.first, *box->ground, colored::paintOf(ShapeFillAgent(*shape).getLineFill(), theme, 0)});
    }
}

void PaleSets::keep(_Slide& slide) const
{
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    for (const std::vector<Box>& set : m_sets) {
        std::vector<std::pair<Shape*, const Box*>> dark;
        for (const Box& box : set)
            if (Shape* shape = slide.shapes().findById(box.id))
                if (const std::optional<Paint> now = colored::paintOf(ShapeFillAgent(*shape).getForeFill(), theme, 0);
                    now && !colored::isPale(now->color))
                    dark.emplace_back(shape, &box);
        // Where more than half have turned dark, they stay so. Of four boxes, one or two dark ones
        // get their old fill back, three do not. A box that is gone still counts towards the size,
        // as one that is not dark.
        if (2 * dark.size() > set.size())
            continue;
        for (const auto& [shape, box] : dark) {
            ShapeFillAgent agent(*shape);
            agent.setForeFill(colored::fixed(box->fill));
            if (box->line)
                agent.setOutline(colored::fixed(*box->line));
        }
    }
    keepWalls(slide, theme);
    keepMarks(slide, theme);
}

void PaleSets::keepMarks(_Slide& slide, const drawing::SchemeColorInterpreter& theme) const
{
    constexpr double palest = 0.8;
    const QRgb words = drawing::Color(drawing::Color::Text1).toRgb(theme) | 0xFF000000;
    for (const int id : m_marks) {
        Shape* shape = slide.shapes().findById(id);
        const std::optional<Paint> now =
            shape ? colored::paintOf(ShapeFillAgent(*shape).getForeFill(), theme, 0) : std::nullopt;
        // Left as they are: colours that are not of the scheme, marks on which the text colour can
        // be read, and marks darker than that colour, since a tint would bring them nearer to
        // light words.
        if (!now || !now->fill.color().isScheme() ||
            drawing::contrast(now->color, words) >= drawing::readableContrast ||
            drawing::relativeLuminance(words) > drawing::relativeLuminance(now->color))
            continue;
        // The base drops any brightness the fill had, so the tint is reckoned from the scheme
        // colour itself.
        drawing::Color pale = now->fill.color().base();
        pale.setBrightness(palest);
        ShapeFillAgent(*shape).setForeFill(drawing::Fill::solid(pale));
    }
}

void PaleSets::keepWalls(_Slide& slide, const drawing::SchemeColorInterpreter& theme) const
{
    for (const int id : m_rooms) {
        Shape* shape = slide.shapes().findById(id);
        if (!shape)
            continue;
        ShapeFillAgent agent(*shape);
        const std::optional<Paint> fill = colored::paintOf(agent.getForeFill(), theme, 0);
        const std::optional<Paint> line = colored::paintOf(agent.getLineFill(), theme, 0);
        // A wall that fades into its fill takes the text or the background colour, whichever
        // stands out more. With equal contrast it is the text colour, which comes first.
        if (fill && line && drawing::contrast(line->color, fill->color) < drawing::visibleContrast)
            agent.setOutline(drawing::Fill::solid(std::ranges::max(
                {drawing::Color(drawing::Color::Text1), drawing::Color(drawing::Color::Background1)}, {},
                [&](const drawing::Color& color) { return drawing::contrast(color.toRgb(theme), fill->color); })));
    }
}
