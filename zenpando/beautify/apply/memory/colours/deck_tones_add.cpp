/*
 * Gathers the colours that one slide shows and the places that show them, so that a later change
 * to a colour can be carried to its other places. A first pass over the things of the slide sorts
 * them by kind into maps from an opaque colour to a list of places, and a second one adds the
 * series of charts. What is left is then thinned out, and colours that carry a meaning of their
 * own are noted in sets beside the maps. The result goes into m_slides as one record, while
 * m_places and m_headlines are filled on the way and may grow even if no record is made.
 */
#include "zenpando/beautify/apply/memory/colours/deck_tones.h"

#include "zenpando/beautify/apply/memory/colours/cards/odd_colors.h"
#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/beautify/apply/memory/colours/slide_tones.h"
#include "zenpando/beautify/apply/memory/colours/speaking/color_samples.h"
#include "zenpando/beautify/apply/memory/colours/speaking/named_colors.h"
#include "zenpando/beautify/apply/memory/colours/speaking/signal_colors.h"
#include "zenpando/beautify/apply/memory/colours/speaking/tellings.h"
#include "zenpando/beautify/apply/memory/colours/title_hues.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/pictures/drawn_logos.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <set>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

// As the heading of a circle or a card.
static bool isRightAbove(const QRectF& words, const QRectF& area)
{
    // The distance counts both ways, so words that dip slightly into the area still pass: a bottom
    // at 140 heads an area that starts at 150 or at 130, but not one at 153.
    constexpr double reach = 12; // points
    return std::abs(area.top() - words.bottom()) <= reach && words.center().x() > area.left() &&
           words.center().x() < area.right();
}

// The records keep a pointer to the slide, which therefore has to outlive them. The order of the
// steps matters: colours written about go first, telling ones are picked from what remains, and
// the maps are moved away at the very end.
void DeckTones::add(_Slide& slide, const std::vector<colored::Thing>& things, const NamedColors& named)
{
    Tones tones, areas, cells, ofPage, tints;
    std::vector<Place> greys;
    std::set<QRgb> marked;
    const drawing::SchemeColorInterpreter theme = slide.themeAgent().interpreter();
    m_places.add(things);
    // Of several runs with the same largest size the first one counts. A headline without text
    // gives end(), which has to be ruled out before its fill is read.
    if (const drawing::AbstractShape* headline = headlineShapeOf(slide)) {
        const TextRuns words = textRunsOf(headline->api()); // a line below it may have another colour
        const auto largest = std::ranges::max_element(words, {}, &TextRun::size);
        if (largest != words.end() && Present::isPlain(largest->fill) && isColored(largest->fill.color().toRgb(theme)))
            m_headlines.push_back({&slide,
                                   {headline->id(), Part::Words, largest->start, largest->length},
                                   largest->fill.color().toRgb(theme) | 0xFF000000});
    }
    // Words that an earlier look has given an accent may have another shade of it, to be read.
    const auto placesOfWords = [&](QRgb color, bool hasAccents) -> std::vector<Place>& {
        // Without accents the predicate fails for every entry, so the words go under their exact
        // colour. The reference may be to an entry that was just created empty, which the caller
        // has to fill at once.
        const auto known = std::ranges::find_if(
            tones, [&](const auto& one) { return hasAccents && theme_color::areOfOneFamily(one.first, color); });
        return known != tones.end() ? known->second : tones[color];
    };
    // The caller has to make sure that the thing has a ground. A width or height counts as equal
    // if it differs by less than half a point.
    const auto isStepOfPanels = [&](const colored::Thing& thing) { // which have their own ways
        return std::ranges::any_of(things, [&](const colored::Thing& panel) {
            return panel.isLarge && panel.ground && panel.ground->color == thing.ground->color &&
                   (qRound(panel.frame.width() - thing.frame.width()) == 0 ||
                    qRound(panel.frame.height() - thing.frame.height()) == 0);
        });
    };
    const auto isInHueOf = [](QRgb card, QRgb words) { // a taupe has none
        // A card as pale as a tint has little chroma, so it is measured by leastTint instead of
        // leastHue.
        return areOfOneHue(card, words, colored::otherHue, theme_color::isAsLightAsTint(card) ? leastTint : leastHue);
    };
    std::set<int> openings; // which show the page, and hide what lies below them
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->showsBackground())
            openings.insert(leaf->id());
    // Gives the id of the card that the words belong to, or 0 for none. Words with a ground of
    // their own need no card.
    const auto cardBelow = [&](const colored::Thing& words, QRgb color) {
        if (words.ground)
            return 0;
        int card = 0;
        // The words have to be an element of things itself, not a copy, as the loop ends at their
        // address. Later things overrule earlier ones: a grey plate that covers a blue card sets
        // the card back to 0.
        for (const colored::Thing* other = things.data(); other != &words; ++other)
            if (!other->isOfTable() && other->frame.contains(words.frame.center())) {
                if (other->ground)
                    card = isInHueOf(other->ground->color, color) ? other->place.first : 0;
                else if (openings.contains(other->place.first))
                    card = 0;
            }
        if (card)
            return card;
        // Words that lie on no card may still be the heading above one. Here the whole list is
        // searched, including what comes after the words.
        const auto headed = std::ranges::find_if(things, [&](const colored::Thing& area) {
            return !area.isOfTable() && area.ground && theme_color::isAsLightAsTint(area.ground->color) &&
                   isInHueOf(area.ground->color, color) && isRightAbove(words.frame, area.frame);
        });
        return headed == things.end() ? 0 : headed->place.first;
    };
    const QSet<int> ofLogos = partsOfDrawnLogos(slide);
    // These are pointers into things, which must not be changed while they are in use.
    colored::Things pickedOnes;
    for (const colored::Thing& thing : things)
        if (thing.ground && thing.ground->isPicked)
            pickedOnes.push_back(&thing);
    colored::Things staying = colored::drawnLandmarks(things); // a river stays blue, and so does its name
    std::ranges::copy(colored::bodiesAmong(pickedOnes), std::back_inserter(staying));
    const ColorSamples samples(things, named, slide);
    for (const colored::Thing& thing : things) {
        const int shape = thing.place.first;
        // What is skipped here gets no place in the maps, though m_places has it already.
        if (ofLogos.contains(shape) || samples.isOne(thing) || std::ranges::find(staying, &thing) != staying.end())
            continue;
        if (thing.isOfTable()) {
            // One cell stands for all cells in its colour. The lookup creates the empty entry that
            // the next line fills, and this first cell also decides whether an amber is a mark:
            // one that first appears in row 1 isn't.
            if (thing.fill && Present::isPlain(thing.fill->fill) && cells[thing.fill->color].empty()) {
                cells[thing.fill->color].push_back({shape, Part::Cell, thing.place.second});
                if (thing.row > 1 && colored::toneOf(thing.fill->color) == colored::Tone::Amber)
                    marked.insert(thing.fill->color);
            }
            continue;
        }
        // Sorts a plain paint with a hue by whether it comes from the page; anything else, a
        // missing paint included, is dropped.
        const auto addPaint = [&](const std::optional<colored::Paint>& paint, Part part) {
            if (paint && Present::isPlain(paint->fill) && hasHue(paint->color))
                (paint->isOfPage ? ofPage : tones)[paint->color].push_back(
                    {.shape = shape, .part = part, .frame = thing.frame});
        };
        if (!thing.isLarge && thing.ground && !isStepOfPanels(thing))
            addPaint(thing.ground, Part::Fill);
        // Tints are taken from large things too, and may have enough hue to be among the tones as
        // well. That is sorted out after the loop.
        if (thing.ground && thing.ground->isPicked && colored::isPale(thing.ground->color) &&
            chromaOf(thing.ground->color) >= leastTint)
            tints[thing.ground->color].push_back({.shape = shape, .part = Part::Fill, .frame = thing.frame});
        if (!thing.isLarge && thing.ground && !thing.ground->isOfPage && !hasHue(thing.ground->color))
            greys.push_back({.shape = shape, .part = Part::Fill, .frame = thing.frame});
        if (thing.isLarge && thing.ground && !thing.ground->isOfPage && Present::isPlain(thing.ground->fill) &&
            hasHue(thing.ground->color))
            areas[thing.ground->color].push_back({.shape = shape, .part = Part::Fill, .frame = thing.frame});
        // A line in the hue of its own ground follows the ground, so it isn't listed on its own.
        // Without a stroke the 0 is harmless, as addPaint ignores an empty paint.
        if (!thing.ground || !areOfOneHue(thing.ground->color, thing.stroke ? thing.stroke->color : 0)) // else an edge
            addPaint(thing.stroke, Part::Line);
        for (const TextRun& run : thing.words) {
            if (!run.isOwn || !run.isVisible || run.showsLinkColor || !Present::isPlain(run.fill))
                continue;
            const QRgb color = run.fill.color().toRgb(theme) | 0xFF000000;
            const int name = run.fill.color().getScheme();
            const Place words{shape,
                              Part::Words,
                              run.start,
                              run.length,
                              thing.ground ? std::optional(thing.ground->color) : std::nullopt,
                              thing.frame,
                              cardBelow(thing, color)};
            // Words in a scheme colour other than Text2 are left out, and so are words without a
            // hue.
            if (hasHue(color) && !run.fill.color().isScheme())
                placesOfWords(color, thing.hasAccents).push_back(words);
            else if (hasHue(color) && name == Color::Text2)
                ofPage[color].push_back(words);
        }
    }
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->api().hasChart() == TriTrue)
            for (const auto& [number, color] : Present::seriesOf(leaf->api()))
                if (const QRgb seen = color.toRgb(theme) | 0xFF000000; hasHue(seen))
                    tones[seen].push_back({leaf->id(), Part::Series, number});
    // This has to come before the telling colours are chosen, since those are looked up among the
    // tones that remain.
    for (Tones* all : {&tones, &areas, &cells}) // whatever they have to be on other slides
        std::erase_if(*all, [&](const auto& tone) { return named.isWritten(tone.first); });
    const std::optional<Color> title = Present::colorOfTitle(slide);
    const auto isOfWords = [](const Place& place) { return place.part == Part::Words; };
    std::set<QRgb> telling;
    for (const auto& [color, places] : tones)
        if (colored::toneOf(color) != colored::Tone::None)
            telling.insert(color);
    // The Dress is built only if there is something to test. A signal colour that the art has too,
    // and that just words show here, tells nothing.
    if (!telling.empty())
        std::erase_if(telling, [&, dress = colored::Dress(slide)](QRgb color) {
            return dress.hasArtIn(color) && std::ranges::all_of(tones[color], isOfWords);
        });
    // Named colours are added after that step, so that it can't take them out again.
    for (const auto& [color, places] : tones)
        if (named.has(color))
            telling.insert(color);
    std::set<QRgb> apart;
    for (const colored::Things& set : colored::setsInColorsOfTheirOwn(things, [](const auto&) { return true; }))
        for (const colored::Thing* one : set)
            apart.insert(one->fill->color);
    for (const colored::Things& scale : {colored::barsOfScales(things), colored::runsOfHeat(things)})
        for (const colored::Thing* step : scale)
            telling.insert(step->ground->color);
    // Tones that can't be told from a colour of the page are listed under both, so that they can
    // go with either.
    for (auto& [color, places] : ofPage)
        for (const auto& [picked, alike] : tones)
            if (differenceBetween(picked, color) <= colored::same)
                places.insert(places.end(), alike.begin(), alike.end());
    // Each tint is compared with the first one. An empty map never gets here, so begin() is valid.
    const auto isInOneHue = [&](const auto& tint) {
        return areOfOneHue(tint.first, tints.begin()->first, colored::otherHue, leastTint);
    };
    if (!std::ranges::all_of(tints, isInOneHue))
        tints.clear();
    // Tints with a full hue are dropped only now, because they had to take part in the test for
    // one hue.
    std::erase_if(tints, [](const auto& tint) { return hasHue(tint.first); }); // among the tones
    // Areas and greys alone make no record, as they only accompany the other maps.
    if (!tones.empty() || !ofPage.empty() || !tints.empty() || !cells.empty())
        m_slides.push_back({&slide, std::move(tones), std::move(areas), std::move(cells), std::move(ofPage),
                            std::move(tints), std::move(greys),
                            title ? std::optional(title->toRgb(theme) | 0xFF000000) : std::nullopt, std::move(telling),
                            std::move(marked), std::move(apart)});
}
