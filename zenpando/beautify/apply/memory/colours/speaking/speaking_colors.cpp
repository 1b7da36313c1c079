/*
 * Notes which colours on a slide carry meaning and writes them back to a slide later. The
 * constructor does all the finding: it takes bands, boards, heat maps and hiding boxes out of the
 * list first, so that the later finders judge the rest by itself. What they find is stored by
 * place, not by pointer, because the list of things ends with the constructor. Afterwards keep()
 * restores the general looks and the pale cards, keepSignals() the strongest signals and what the
 * helper objects have noted, and keepLabels() the labels.
 */
#include "zenpando/beautify/apply/memory/colours/speaking/speaking_colors.h"

#include "zenpando/beautify/apply/memory/colours/cards/pale_panels.h"
#include "zenpando/beautify/apply/memory/colours/cards/picture_cards.h"
#include "zenpando/beautify/apply/memory/colours/drawings/checkered_boards.h"
#include "zenpando/beautify/apply/memory/colours/drawings/drawn_looks.h"
#include "zenpando/beautify/apply/memory/colours/speaking/heat_maps.h"
#include "zenpando/beautify/apply/memory/colours/speaking/named_colors.h"
#include "zenpando/beautify/apply/memory/colours/speaking/opposed_words.h"
#include "zenpando/beautify/apply/memory/colours/speaking/signal_colors.h"
#include "zenpando/beautify/apply/memory/colours/speaking/speakers.h"
#include "zenpando/beautify/apply/memory/colours/speaking/speaking_words.h"
#include "zenpando/beautify/apply/memory/picture_marks.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/theme/colour/engine/fill_agents.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/scheme.h"

#include <QColor>
#include <QRectF>

#include <algorithm>
#include <map>
#include <set>
#include <vector>

using namespace BEAUTIFYDOCUMENT;
using namespace colored;
using drawing::Fill;
using theme_color::isAsLightAsTint;
using theme_color::IShapeFillAgent;

namespace
{

using Theme = drawing::SchemeColorInterpreter;
using Place = std::pair<int, int>;

// What a key explains, which has the colours of its samples.
void addExplained(const std::vector<Thing>& things, KeptLooks& key)
{
    // Compares with the samples as they came in, since the key grows in the loop. A place that the
    // key already has keeps its look.
    const KeptLooks samples = key;
    for (const Thing& thing : things)
        if (!thing.isOfTable() && thing.fill &&
            std::ranges::any_of(samples, [&](const auto& sample) { return sample.second.fill == fixed(*thing.fill); }))
            key.emplace(thing.place, lookOf(thing));
}

// The cells of a table that nobody has marked: most are like them, and so are the names of its rows.
std::set<std::pair<int, QRgb>> plainCellsOf(const std::vector<Thing>& things)
{
    // Body cells by table, with or without a ground. Those without one thus count against a
    // majority in the next map, which is by table and colour.
    std::map<int, int> all;
    std::map<std::pair<int, QRgb>, int> alike;
    std::set<std::pair<int, QRgb>> plain;
    for (const Thing& cell : things)
        if (cell.row > 1) {
            ++all[cell.place.first];
            if (cell.ground)
                ++alike[{cell.place.first, cell.ground->color}];
        }
    // A colour is plain if more than half of the body cells have it and one in the first column
    // does, too. Of 12 cells, 7 are enough (14 > 12) and 6 are not (12 > 12), so a table has at
    // most one plain colour.
    for (const Thing& cell : things)
        if (cell.row > 1 && cell.column == 1 && cell.ground)
            if (const std::pair kind(cell.place.first, cell.ground->color); 2 * alike[kind] > all[kind.first])
                plain.insert(kind);
    return plain;
}

// Beautify has put it behind the headline in the deck's colour, which the drawing below it may share.
bool isHeadBand(const Thing& thing, _Slide& slide)
{
    // Outside tables the first number of a place is the id of the shape. The look-up may find
    // none, and both the tag and the name must fit, so a shape with just one of them stays an
    // ordinary thing.
    Shape* shape = thing.isOfTable() ? nullptr : slide.shapes().findById(thing.place.first);
    return shape && shape->tags().value(TagKey::unitType) == QLatin1String("i") &&
           shape->name().startsWith(QLatin1String("Band "));
}

} // namespace

// Those in the tint of the page, which turn with it: a door in a wall, but no ring of a target. White ones may as well
// be clouds.
static std::vector<Thing> withoutGaps(const std::vector<Thing>& things, _Slide& seen)
{
    // Lightness from 0 to 1. A page in #F8F8F8 (248 / 255 = 0.973) counts as white and nothing is
    // left out, while one in #F7F7F7 (0.969) still has gaps.
    constexpr double white = 0.97;
    const std::optional<Paint> page =
        paintOf(pageOfGround(seen).background().item(1)->fill(), seen.themeAgent().interpreter(), 0);
    if (!page || QColor(page->color).lightnessF() >= white)
        return things;
    // Copies, so pointers into the list that came in don't point into this one. A gap has exactly
    // the colour of the page, no stroke and no text, and lies in no other thing with a ground.
    std::vector<Thing> others;
    std::ranges::remove_copy_if(things, std::back_inserter(others), [&](const Thing& thing) {
        return thing.ground && thing.ground->color == page->color && !thing.stroke && thing.text.trimmed().isEmpty() &&
               std::ranges::none_of(
                   things, [&](const Thing& other) { return &other != &thing && other.ground && holds(other, thing); });
    });
    return others;
}

// What stands around words that keep their colour, and has it, too.
static void addFramesOfWords(const std::vector<Thing>& things, KeptLooks& kept)
{
    // Needs words that are already in the kept looks: a caption that isn't kept, or is kept
    // without a run in the colour of the line, doesn't hold its frame.
    const auto hasColorOf = [&](const Thing& frame, const Thing& words) {
        const auto look = words.isCaptionOf(frame) ? kept.find(words.place) : kept.end();
        return look != kept.end() && std::ranges::any_of(look->second.words, [&](const TextRun& run) {
                   return run.fill.color().toRgb() == frame.line->color;
               });
    };
    // The index operator adds an entry where there is none and otherwise sets just the line, so a
    // fill or words noted before remain.
    for (const Thing& frame : things)
        if (frame.line && !frame.isOfTable() &&
            std::ranges::any_of(things, [&](const Thing& words) { return hasColorOf(frame, words); }))
            kept[frame.place].line = fixed(*frame.line);
}

// Beside a box that stays red, a red word would take another shade.
static void addWordsLikeBoxes(const std::vector<Thing>& things, KeptLooks& kept)
{
    // Being kept is not enough for a box: its fill must be picked, and its entry must hold that
    // same fill.
    std::set<QRgb> staying;
    for (const Thing& box : things)
        if (const auto look = kept.find(box.place);
            look != kept.end() && box.fill && box.fill->isPicked && look->second.fill == fixed(*box.fill))
            staying.insert(box.fill->color);
    for (const Thing& thing : things) {
        // Cells, things with a ground and those already kept get an empty list here and so drop
        // out below. For the others just the runs in a staying colour remain, but the length noted
        // is that of all their words.
        TextRuns words = thing.isOfTable() || thing.ground || kept.contains(thing.place) ? TextRuns() : thing.words;
        std::erase_if(words, [&](const TextRun& run) {
            const std::optional<QRgb> color = pickedColorOf(run);
            return !color || !staying.contains(*color);
        });
        if (!words.empty())
            kept.emplace(thing.place, KeptLook{.words = std::move(words), .length = lengthOf(thing.words)});
    }
}

// Whatever colours the theme has.
static bool hasDarkGround(_Slide& slide)
{
    // Judges the page alone over the whole size of the slide. Where no colour is known behind it,
    // white is assumed, which makes the ground a light one.
    const SlideGrounds grounds(slide, SlideGrounds::PageAlone);
    return takesLightWords(grounds.behind(QRectF({}, slide.size())).value_or(Qt::white).rgb());
}

// The order of the steps matters: each removal from the list changes what later finders compare,
// and several members are built from m_kept, which must be complete by then.
SpeakingColors::SpeakingColors(_Slide& slide, _Slide& seen, LineStrengths lines)
    : m_wasDark(isPageDark(seen))
    , m_lines(std::move(lines))
{
    const Theme theme = seen.themeAgent().interpreter();
    const std::vector<Thing> all = thingsOf(slide, theme);
    // Gets the whole list, before gaps, bands and boards are taken out.
    m_figures = InkedFigures(all, seen);
    std::vector<Thing> things = withoutGaps(all, seen);
    // A band leaves the list whether its fill is kept or not, so that no finder below compares the
    // drawing with it.
    std::erase_if(things, [&](const Thing& thing) {
        const bool isBand = isHeadBand(thing, slide);
        if (isBand && thing.fill && !thing.fill->isPicked) // the same colour of each theme, on all slides
            m_kept.emplace(thing.place, KeptLook{.fill = thing.fill->fill});
        return isBand;
    });
    KeptLooks fields = boardsAmong(things, theme);
    // Merging leaves out places that are there already, so a thing that is both on a board and in
    // a heat map keeps its look from the board.
    fields.merge(heatMapsAmong(things, theme));
    std::erase_if(things, [&](const Thing& thing) { return fields.contains(thing.place); });
    m_kept.insert(fields.begin(), fields.end());
    // An assignment, which would wipe earlier entries: signals may be added only after it.
    m_signals = fields;
    m_hiding = HidingBoxes(things, seen);
    std::erase_if(things, [&](const Thing& thing) { return m_hiding.isOne(thing); });
    // From here on the list must not change any more, as Speakers refers to it and hands out
    // pointers into it.
    const Dress dress(seen);
    const Speakers speakers(things, dress);
    // Places instead of pointers, because keep() needs them after the list is gone. It darkens
    // these if a light page has become a dark one.
    for (const auto& turning : {speakers.opposites(), panelsBesideGreyOnes(things)})
        std::ranges::transform(turning, std::back_inserter(m_darkOnDark), &Thing::place);
    const NamedColors named(things);
    const SignalColors warning(things, dress, named, speakers.warnings());
    const ColorSamples samples(things, named, slide);
    const auto isTelling = [&](const Thing& thing) { return warning.isOne(thing) || samples.isOne(thing); };
    const PictureMarks marks(things, dress, slide);
    const OpposedWords opposed(things, dress);
    const SpeakingWords speaking(things, dress, named, marks.colors(), hasDarkGround(seen));
    // A box or line in the colour of speaking words stays with them, or the two would no longer
    // match. Cells are left to the other finders.
    const auto isWordedElsewhere = [&](const Thing& thing) {
        const auto isShared = [&](const std::optional<Paint>& paint) { return paint && speaking.has(paint->color); };
        return !thing.isOfTable() && (isShared(thing.fill) || isShared(thing.line));
    };
    const std::set<std::pair<int, QRgb>> plain = plainCellsOf(things);
    for (const Thing& thing : things) {
        const bool isPlain = thing.ground && plain.contains({thing.place.first, thing.ground->color});
        // A plain cell is passed over even if a finder has named it, or a whole table would count
        // as marked. It still goes on to the search for words below, so a coloured word in it can
        // stay.
        if (!isPlain && (speakers.isOne(thing) || isTelling(thing) || marks.isOne(thing) || isWordedElsewhere(thing))) {
            const bool hasOwnGround = isTelling(thing) || marks.isFramedNote(thing);
            const KeptLook& kept = m_kept.emplace(thing.place, lookOf(thing, hasOwnGround)).first->second;
            // Signals take over the fill and the line but not the words, which are in m_kept
            // alone.
            if (hasOwnGround || speakers.isStep(thing))
                m_signals.emplace(thing.place, KeptLook{.fill = kept.fill, .line = kept.line});
            continue;
        }
        // The first search that finds anything wins: a wordmark before opposed words, and these
        // before single speaking ones.
        TextRuns words = wordmarkIn(thing);
        if (words.empty())
            words = opposed.of(thing);
        if (words.empty())
            words = speaking.of(thing);
        if (!words.empty())
            m_kept.emplace(thing.place, KeptLook{.words = std::move(words), .length = lengthOf(thing.words)});
    }

    for (const Thing& thing : things)
        if (samples.isOne(thing) && !thing.isOfTable())
            m_samples.emplace(thing.place, KeptLook{.fill = fixed(*thing.ground)});
    // Replaces an entry that the loop over all things may have made, where the other steps leave
    // the earlier one in place.
    for (const Thing* landmark : drawnLandmarks(things)) // a river's name is as blue, though others share that colour
        m_signals.insert_or_assign(landmark->place, lookOf(*landmark));
    // Adds the ground as a fill to both maps, but a card that already has an entry keeps that one.
    for (const Thing* card : cardsOfPictures(things, seen))
        for (KeptLooks* kept : {&m_kept, &m_signals})
            kept->emplace(card->place, KeptLook{.fill = fixed(*card->ground)});
    // Has to come before the frames: a red box that stays makes a red word stay, and that word in
    // turn the red line around it.
    addWordsLikeBoxes(things, m_kept);
    addFramesOfWords(things, m_kept);

    // Calm colours, content colours and accents read m_kept, so they come after the last addition
    // to it. Content colours also need m_drawn, which is why that is built first.
    m_calm = CalmColors(things, m_kept, dress);
    m_oddOnes = OddColors(things);
    m_oddWords = OddWords(things, theme);
    m_loneOnes = LoneHues(things, dress);
    m_answers = AnswerColors(things);
    m_paleSets = PaleSets(things, seen);
    m_ramps = ShadeRamps(things, m_wasDark);
    m_drawn = DrawnThings(things, dress, named, seen);
    m_content = ContentColors(things, dress, m_kept, m_drawn, seen);
    m_labels = LabelsBeside(things);
    m_relations = ColorRelations(things, dress, seen);
    m_accents = AccentsApart(things, m_kept);
    m_edges = LineRelations(things);
    m_gradients = GradientHues(things, slide, theme);
    m_reds = TurnedReds(things);

    // The first card of each group, at the same index as the group's looks in m_paleCards. Both
    // must grow together.
    std::vector<const Thing*> first;
    for (const Thing& thing : things) {
        if (thing.isOfTable() || !thing.fill || !thing.fill->isPicked || !isAsLightAsTint(thing.fill->color))
            continue;
        const auto row = std::ranges::find_if(first, [&](const Thing* one) { return one->isLike(thing); });
        // If no group fits, this is the number of groups so far and thus the index of the one
        // added next: with two groups it is 2, the third.
        const auto number = size_t(row - first.begin());
        if (row == first.end()) {
            first.push_back(&thing);
            m_paleCards.emplace_back();
        }
        m_paleCards[number].emplace(thing.place, lookOf(thing, isTelling(thing)));
    }
    // A group whose first card has no words is taken for the samples of a key, and things in the
    // same fills join it.
    for (size_t number = 0; number < first.size(); ++number)
        if (first[number]->words.empty())
            addExplained(things, m_paleCards[number]);
}

// Restores m_kept first, so that a pale card among those already counts as unchanged below and can
// bring back the rest of its group.
void SpeakingColors::keep(_Slide& slide) const
{
    bringBack(m_kept, slide);
    if (!m_wasDark && isPageDark(slide))
        darkenPaleThings(m_darkOnDark, slide);
    for (const KeptLooks& cards : m_paleCards) {
        size_t unchanged = 0;
        forEachThing(slide, [&](const Place& place, const Shape*, const IShapeFillAgent& agent) {
            const auto card = cards.find(place);
            unchanged += card != cards.end() && agent.getForeFill() == card->second.fill;
        });
        // A group turns as a whole or not at all. If 2 of 5 cards still have their old fill, all 5
        // get their looks back; with 0 or 5 there is no mixture to mend. A card that is gone from
        // the slide counts as changed.
        if (unchanged > 0 && unchanged < cards.size())
            bringBack(cards, slide);
    }
}

// Writes the stored signals first and then lets the helpers work on the result. From m_hiding on,
// the first failure ends the work and is returned, while what was written before it remains.
HRESULT SpeakingColors::keepSignals(_Slide& slide) const
{
    bringBack(m_signals, slide);
    m_calm.keep(slide);
    m_ramps.keep(slide);
    m_oddOnes.keep(slide);
    m_loneOnes.keep(slide);
    m_paleSets.keep(slide);
    m_answers.keep(slide);
    HRESULT code = m_hiding.keep(slide);
    if (!failed(code))
        code = m_drawn.keep(slide);
    if (!failed(code))
        code = m_content.keep(slide);
    if (!failed(code))
        code = m_lines.keep(slide);
    // These four report no failure, so the code returned at the end is that of the edges.
    if (!failed(code)) {
        m_relations.keep(slide);
        m_accents.keep(slide);
        m_gradients.keep(slide);
        m_reds.keep(slide);
        code = m_edges.keep(slide);
    }
    return code;
}

// Not part of keepSignals(): whoever wants the labels to stay has to call this as well.
void SpeakingColors::keepLabels(_Slide& slide) const
{
    m_labels.keep(slide);
}
