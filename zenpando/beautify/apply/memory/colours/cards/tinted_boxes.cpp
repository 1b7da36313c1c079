/*
 * Remembers pale boxes that go with their edges, and mends their grounds after the colours have
 * changed. The constructor reads the slide as it was and notes, by shape id, the former ground
 * and, if there is one, the marked step whose colour the edge had. keep() finds these shapes
 * again, takes the edge's new colour or the step's, and fills the box with a tint of it or with
 * the former ground. It compares against final colours, so edges and steps must have theirs before
 * it runs.
 */
#include "zenpando/beautify/apply/memory/colours/cards/tinted_boxes.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/own_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using colored::Paint;
using colored::Thing;
using drawing::Fill;

// The ground has to be picked by hand while the edge is neither picked nor the page's own: only
// then can a change of theme move the edge and leave the ground behind. A pale blue box inside an
// outline in a blue accent is such a case.
bool colored::isTintOfEdge(const Thing& box)
{
    return !box.isOfTable() && box.fill && box.fill->isPicked && isPale(box.fill->color) && box.stroke &&
           !box.stroke->isPicked && !box.stroke->isOfPage &&
           areOfOneHue(box.fill->color, box.stroke->color, otherHue, leastChroma);
}

// One among others like it is marked by its edge, and its ground goes with theirs.
TintedBoxes::TintedBoxes(const std::vector<Thing>& things)
{
    // A thing never matches itself here, since its own edge can't differ from itself.
    const auto isAmongOthers = [&](const Thing& thing) {
        return std::ranges::any_of(things, [&](const Thing& other) {
            return other.ground && other.ground->color == thing.ground->color &&
                   (!other.stroke || other.stroke->color != thing.stroke->color);
        });
    };
    // At least two likes are needed, all in one fill other than the step's. Of one yellow and two
    // grey boxes only the yellow one is marked: each grey one sees a yellow and a grey like. Of
    // just two boxes neither is.
    const auto isMarkedAmongLikes = [&](const Thing& step) { // lamps are all in other colours
        colored::Things likes;
        for (const Thing& other : things)
            if (&other != &step && !other.isOfTable() && other.fill && other.isLike(step))
                likes.push_back(&other);
        return likes.size() > 1 && std::ranges::all_of(likes, [&](const Thing* other) {
                   return other->fill->color == likes.front()->fill->color && other->fill->color != step.fill->color;
               });
    };
    colored::Things steps;
    for (const Thing& thing : things)
        if (!thing.isOfTable() && thing.fill && thing.fill->isPicked && isMarkedAmongLikes(thing))
            steps.push_back(&thing);
    // The edge has to be picked by hand and match the step's fill exactly; the first such step
    // wins. 0 means that there is none.
    const auto stepOf = [&](const Thing& note) {
        const auto step = std::ranges::find_if(steps, [&](const Thing* other) {
            return other != &note && note.stroke->isPicked && other->fill->color == note.stroke->color;
        });
        return step == steps.end() ? 0 : (*step)->place.first;
    };
    for (const Thing& thing : things) {
        if (thing.isOfTable() || !thing.fill || !thing.stroke || !colored::isPale(thing.fill->color) ||
            !areOfOneHue(thing.fill->color, thing.stroke->color, colored::otherHue, colored::leastChroma) ||
            isAmongOthers(thing))
            continue;
        // A box is kept for any of three reasons: its edge has a marked step's colour, the edge is
        // red, or the ground was picked to go with it. Other pale boxes are left to the rest of
        // the change.
        const int step = stepOf(thing);
        if (step || colored::toneOf(thing.stroke->color) == colored::Tone::Red || colored::isTintOfEdge(thing))
            m_boxes.emplace(thing.place.first, Box{*thing.fill, step});
    }
}

HRESULT TintedBoxes::keep(_Slide& slide) const
{
    constexpr double pale = 0.8;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    const auto areApart = [](const Paint& one, const Paint& other) { // beyond the shades of one accent
        return differenceBetween(one.color, other.color) > colored::same &&
               one.fill.color().getScheme() != other.fill.color().getScheme();
    };
    // Shapes are looked up anew, as they may be gone. Without the box there is neither ground nor
    // edge and it is skipped; without the step the box goes by its edge alone.
    for (const auto& [id, known] : m_boxes) {
        Shape* box = slide.shapes().findById(id);
        const Shape* step = known.step ? slide.shapes().findById(known.step) : nullptr;
        const std::optional<Paint> ground = box ? colored::paintOf(box->fill(), theme, 0) : std::nullopt;
        std::optional<Paint> edge = box ? colored::paintOf(box->line().fill(), theme, 0) : std::nullopt;
        const std::optional<Paint> ofStep = step ? colored::paintOf(step->fill(), theme, 0) : std::nullopt;
        // The step overrules the edge only if it is coloured and the two have come apart; shades
        // of one accent still count as together.
        const bool followsStep = edge && ofStep && isColored(ofStep->color) && areApart(*ofStep, *edge);
        if (followsStep)
            edge = ofStep;
        // Nothing is to be mended where the ground is no longer pale, the edge has no colour, or
        // both still share a hue. A box that follows its step skips the last test, because its
        // edge is about to change too.
        if (!ground || !edge || !colored::isPale(ground->color) || !isColored(edge->color) ||
            (!followsStep && hueDistance(ground->color, edge->color) < colored::otherHue))
            continue;
        // Made before the first change to the box, while note() comes after the last one; keep
        // that order around new changes.
        const OwnColors own(*box);
        if (followsStep)
            theme_color::ShapeFillAgent(*box).setOutline(edge->fill);
        // An edge in a scheme colour gives a tint that follows the theme, with the box's present
        // transparency. A fixed edge brings the former ground back if the hues agree, as pink
        // under red. Otherwise the fill stays as it is.
        if (edge->fill.color().isScheme() && !edge->isOfPage) {
            drawing::Color tint = edge->fill.color().base();
            tint.setBrightness(pale);
            tint.setTransparency(box->fill().transparency());
            box->setFill(Fill::solid(tint));
        } else if (hueDistance(known.ground.color, edge->color) < colored::otherHue) {
            box->setFill(colored::fixed(known.ground));
        }
        if (const HRESULT code = own.note(); failed(code))
            return code;
    }
    return S_OK;
}
