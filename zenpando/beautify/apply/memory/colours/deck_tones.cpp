/*
 * Brings together what the slides of a deck have each made of the same former colour. keep lets
 * all slides vote before it changes any, condenses the votes into an OfDeck, and then goes slide
 * by slide through families of shades, single colours and the followers of these. A Present stands
 * for one slide's things under their former colours: it is asked what they have become, and its
 * share gives them a colour. An S_FALSE lets the next choice have its turn, while a failure ends
 * the whole run. tellApart belongs after keep, on the finished slides.
 */
#include "zenpando/beautify/apply/memory/colours/deck_tones.h"

#include "zenpando/beautify/apply/memory/colours/slide_tones.h"
#include "zenpando/beautify/apply/memory/colours/speaking/signal_colors.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/theme/colour/engine/huecolormap.h"

#include "host/document/shape.h"
#include "host/document/slide.h"

#include <algorithm>
#include <optional>
#include <set>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

// An area that looked like the theme's colour for words may have stayed as it was: its frame in that one does so, too.
HRESULT DeckTones::shareColorsOfPage(const Known& known) const
{
    Present present(*known.slide, known.ofPage);
    for (const auto& [former, places] : known.ofPage)
        if (present.hasContentStayed(former, *this))
            if (const HRESULT code =
                    present.share(former, *present.sharedColorFor(former), *this, Sharing::Content, false);
                failed(code))
                return code;
    return S_OK;
}

// What each colour has become, on each slide.
using Found = std::map<QRgb, std::vector<std::pair<Color, QRgb>>>;

// Those that one colour has mostly become, in any shade.
static std::map<QRgb, std::pair<Color, QRgb>> mostOf(const Found& found)
{
    // Votes go by hue, but the winner is one concrete colour, the first with the most votes. If
    // three slides found a blue, a lighter blue and a green, the first blue has 2 of 3 votes and
    // wins. Two of four are no majority, and a single slide decides nothing for the deck. No list
    // may be empty here, as the largest element is dereferenced.
    std::map<QRgb, std::pair<Color, QRgb>> main;
    for (const auto& [former, colors] : found) {
        const auto votesFor = [&, &all = colors](const auto& one) {
            return std::ranges::count_if(all, [&](const auto& other) { return areOfOneHue(one.second, other.second); });
        };
        const auto most = std::ranges::max_element(colors, {}, votesFor);
        if (votesFor(*most) > 1 && 2 * votesFor(*most) > std::ssize(colors))
            main.emplace(former, *most);
    }
    return main;
}

// The verdict of the whole deck, built once in each run of keep. No colour is both in usual and in
// staying, and dress has only those that neither of them has. The constructor leaves ofCharts
// empty; keep fills it afterwards.
struct DeckTones::OfDeck {
    OfDeck(const Found& found, const Found& ofDress);

    std::map<QRgb, Color> usual; // on most slides
    std::map<QRgb, Color> dress; // of what comes back, where the slides have found several
    std::set<QRgb> staying;      // on most slides
    std::set<QRgb> ofCharts;     // which say the same on other slides
};

DeckTones::OfDeck::OfDeck(const Found& found, const Found& ofDress)
{
    constexpr int otherShade = 10; // degrees; yellow words become amber on a light page
    // A colour of the theme counts as new even in the former hue. One by hand has to be 10 degrees
    // away: a yellow of 50 degrees that is at 42 now is staying, at 38 it has a usual successor.
    for (const auto& [former, most] : mostOf(found))
        if (most.first.isScheme() || hueDistance(most.second, former) >= otherShade)
            usual.emplace(former, most.first);
        else
            staying.insert(former);
    for (const auto& [former, most] : mostOf(ofDress))
        if (most.first.isScheme() && !usual.contains(former) && !staying.contains(former))
            dress.emplace(former, most.first);
}

// And has stayed so. Else its heading goes with it.
bool DeckTones::isToldApart(const Known& known, QRgb former, const Present& present) const
{
    return known.apart.contains(former) && present.hasContentStayed(former, *this);
}

HRESULT DeckTones::keep() const
{
    // Nothing is shared until this first loop is through, so no slide's vote is coloured by what
    // the deck has decided for another.
    std::vector<std::pair<const Known*, Present>> slides;
    Found found, ofDress;
    std::set<QRgb> ofCharts;
    for (const Known& known : m_slides) {
        if (known.slide->isFree())
            continue;
        // The reference holds only for this turn: the next emplace_back may move all elements.
        const Present& present = slides.emplace_back(&known, Present(*known.slide, known.tones, known.greys)).second;
        for (const auto& [former, places] : known.tones) {
            // The theme's colour is kept as such, to be resolved by whichever slide takes it, and
            // beside it how it looks on this one. The alpha is set to full, so that votes compare
            // opaque colours.
            if (const std::optional<Color> main = present.mainOf(former))
                found[former].emplace_back(*main, main->toRgb(known.slide->themeAgent().interpreter()) | 0xFF000000);
            // One slide whose chart has kept the colour is enough: outside of families, share then
            // gives the content of all slides the former colour itself, whatever the votes say.
            if (present.isKeptInChart(former))
                ofCharts.insert(former);
            // An empty result must not make an entry, since mostOf needs at least one colour in
            // each.
            if (auto dress = present.dressIn(former, m_places); !dress.empty())
                std::ranges::move(dress, std::back_inserter(ofDress[former]));
        }
    }
    OfDeck ofDeck(found, ofDress);
    ofDeck.ofCharts = std::move(ofCharts);
    // Read before the second loop, while the headlines still have what their own slides have
    // found.
    const std::map<QRgb, Color> headlines = colorsOfHeadlines();
    for (auto& [known, present] : slides) {
        Present areas(*known->slide, known->areas);
        const Present heads(*known->slide, known->cells);
        std::set<QRgb> ofFamilies;
        // Families go first and as a whole. Their colours are noted, so that the loop over single
        // ones doesn't pull one shade away from the others.
        for (const std::vector<QRgb>& family : present.familiesOfContent(*this)) {
            ofFamilies.insert(family.begin(), family.end());
            if (const HRESULT code = shareInFamily(family, *known, ofDeck, areas, present); failed(code))
                return code;
        }
        for (const auto& [former, places] : known->tones) {
            if (!present.mainOf(former) || ofFamilies.contains(former))
                continue;
            bool says = known->telling.contains(former) || isToldApart(*known, former, present);
            const bool stays = says || ofDeck.ofCharts.contains(former);
            std::optional<Color> leading = leadOfAreas(former, stays, present, areas);
            // The cell of a table leads only where no large area does, and only words. A marked
            // colour then loses its say and may go with the cell; stays was taken before that and
            // isn't touched.
            if (const std::optional<Color> head = heads.mainOf(former);
                !leading && head && head->isScheme() && present.isOfWordsAlone(former)) {
                leading = head;
                says = says && !known->marked.contains(former);
            }
            if (const HRESULT code = share(former, says, ofDeck, leading, present); failed(code))
                return code;
        }
        // From here on, things follow what has just been shared, so these steps can't come before
        // the loops above. Headlines come last and have the final word over the earlier ones. A
        // slide without a title gives S_FALSE, which is no failure. If a step does fail, keep
        // takes nothing back of what it has already changed.
        if (const HRESULT code = shareColorsOfPage(*known); failed(code))
            return code;
        if (const HRESULT code = present.followAreas(); failed(code))
            return code;
        if (const HRESULT code = known->title ? present.followTitle(*known->title) : S_FALSE; failed(code))
            return code;
        if (const HRESULT code = present.followFellows(areas, *this); failed(code))
            return code;
        if (const HRESULT code = present.followCards(); failed(code))
            return code;
        if (const HRESULT code = followHeadlines(*known, headlines, present); failed(code))
            return code;
    }
    return S_OK;
}

HRESULT DeckTones::tellApart() const
{
    for (const Known& known : m_slides) {
        if (known.slide->isFree())
            continue;
        // Large areas join the small things of the same former colour in a copy, so that both are
        // told apart from others as one. Known itself keeps them separate.
        Tones all = known.tones;
        for (const auto& [former, areas] : known.areas)
            all[former].insert(all[former].end(), areas.begin(), areas.end());
        if (const HRESULT code = Present(*known.slide, all, known.greys).tellApart(*this); failed(code))
            return code;
    }
    return S_OK;
}

std::map<QRgb, Color> DeckTones::colorsOfHeadlines() const
{
    constexpr size_t fewest = 3;
    std::map<QRgb, std::vector<Color>> found;
    std::map<QRgb, size_t> counts;
    for (const auto& [slide, words, former] : m_headlines) {
        Shape* shape = slide->isFree() ? nullptr : slide->shapes().findById(words.shape);
        const std::optional<Color> now = shape ? Present::colorAt(*shape, words) : std::nullopt;
        // Counted before any test, so headlines that are gone or have kept their hue weigh against
        // a majority. Of 5 in one colour, 3 in the same accent win, as 6 is more than 5; of 6 they
        // don't.
        ++counts[former];
        const QRgb seen = now ? now->toRgb(slide->themeAgent().interpreter()) : 0;
        // Only a colour equal to its own base may vote: followHeadlines derives the lighter shades
        // from it. One in the former hue is no change that others would have to follow.
        if (now && now->isScheme() && *now == now->base() && isColored(seen) && !areOfOneHue(seen, former))
            found[former].push_back(*now);
    }
    std::map<QRgb, Color> colors;
    for (const auto& [former, all] : found) {
        const auto votesFor = [&all = all](const Color& one) { return size_t(std::ranges::count(all, one)); };
        const Color most = *std::ranges::max_element(all, {}, votesFor);
        if (votesFor(most) >= fewest && 2 * votesFor(most) > counts[former])
            colors.emplace(former, most);
    }
    return colors;
}

HRESULT DeckTones::followHeadlines(const Known& known, const std::map<QRgb, Color>& headlines, Present& present) const
{
    const auto isGreen = [](QRgb color) { return colored::toneOf(color) == colored::Tone::Green; };
    if (headlines.empty() || std::ranges::any_of(known.telling, isGreen)) // beside an amber and a red
        return S_FALSE;
    constexpr int ofDrawing = 4; // colours that stay, and all its others with them
    // From four colours that have stayed, shades of a headline's colour are left alone; things in
    // exactly that colour still go with it.
    const bool isDrawing = std::ranges::count_if(known.tones, [&](const auto& tone) {
                               return present.hasContentStayed(tone.first, *this);
                           }) >= ofDrawing;
    Present areas(*known.slide, known.areas);
    for (const auto& [head, next] : headlines)
        for (const auto& [tones, things] : {std::pair(&known.areas, &areas), {&known.tones, &present}})
            for (const auto& [former, places] : *tones) {
                const bool isTint = former != head && theme_color::areShadesOfOne(head, former);
                const bool says = isToldApart(known, former, *things) ||
                                  (known.telling.contains(former) && colored::isReddish(former));
                // Skipped are other colours that are no shade of the head, those that still tell
                // things apart, telling ones that are reddish, and those without a main colour
                // now. Whether the next colour is taken is asked of present for large areas too,
                // so that they don't run into the small things beside them.
                if ((former != head && (!isTint || isDrawing)) || says || !things->mainOf(former) ||
                    present.isTaken(former, next))
                    continue;
                const Color color = isTint ? things->asLightAs(former, next) : next;
                if (const HRESULT code = things->share(former, color, *this, Sharing::LikeHeadlines, false);
                    failed(code))
                    return code;
            }
    for (const auto& [head, next] : headlines)
        if (const HRESULT code = present.followInTablesAndCharts(head, next); failed(code))
            return code;
    Present tints(*known.slide, known.tints);
    // Pale cards are matched by hue alone, within 30 degrees and from a chroma of 12, and each
    // stays as light as it was.
    for (const auto& [head, next] : headlines)
        for (const auto& [former, places] : known.tints)
            if (areOfOneHue(head, former, colored::otherHue, leastTint))
                if (const HRESULT code = tints.leave(former, tints.asLightAs(former, next)); failed(code))
                    return code;
    return S_OK;
}

std::optional<Color> DeckTones::nextOfFamily(const std::vector<QRgb>& family, const OfDeck& ofDeck,
                                             const Present& areas, const Present& present)
{
    // An area of any member comes before what the deck has found for any other: if only the second
    // has an area, its colour leads, even where the first has a usual one. Taken colours are
    // passed over, and within each loop the order of the family decides.
    for (const QRgb former : family)
        if (const std::optional<Color> ofArea = areas.mainOf(former); ofArea && !present.isTaken(former, *ofArea))
            return ofArea;
    for (const QRgb former : family)
        if (const auto usual = ofDeck.usual.find(former);
            usual != ofDeck.usual.end() && !present.isTaken(former, usual->second))
            return usual->second;
    return {};
}

// A band that comes back has the theme's colour, and what this slide alone shows in the former one may have kept it.
std::optional<Color> DeckTones::leadOfAreas(QRgb former, bool stays, const Present& present, Present& areas) const
{
    const std::optional<Color> main = areas.mainOf(former);
    if (!main || !main->isScheme() || !areas.hasContentStayed(former, *this))
        return main;
    // The area itself has stayed although its colour has a successor in the theme. Either it can
    // still be moved there, and the small things follow, or these are led to the colour that the
    // area shares. An S_FALSE from share counts as not moved.
    const bool isFree = !stays && !present.isTaken(former, *main) && !areas.isTaken(former, *main);
    return isFree && areas.share(former, *main, *this, Sharing::Content, false) == S_OK ? main
                                                                                        : areas.sharedColorFor(former);
}

// All take the new hue of the leading one, each as light as it was, or none does.
HRESULT DeckTones::shareInFamily(const std::vector<QRgb>& family, const Known& known, const OfDeck& ofDeck,
                                 const Present& areas, Present& present) const
{
    const std::optional<Color> next = nextOfFamily(family, ofDeck, areas, present);
    const auto stays = [&](QRgb former) {
        return known.telling.contains(former) || isToldApart(known, former, present) ||
               ofDeck.ofCharts.contains(former);
    };
    const auto canFollow = [&](QRgb former) {
        return !stays(former) && theme_color::areShadesOfOne(family.front(), former) &&
               present.canContentBecome(former, present.asLightAs(former, *next), *this);
    };
    // The test for next has to come first, because canFollow dereferences it. One member that
    // stays, is no shade of the first or can't bear its new shade holds back the whole family.
    const bool follows = next && next->isScheme() && std::ranges::all_of(family, canFollow);
    // What comes back on slides takes the deck's colour first, where there is one, even if the
    // family doesn't follow. The content comes second, with its shade of the leading colour or
    // else what this slide shares.
    for (const QRgb former : family) {
        const auto usual = ofDeck.usual.find(former);
        HRESULT code = usual == ofDeck.usual.end()
                           ? S_FALSE
                           : present.share(former, usual->second, *this, Sharing::Dress, stays(former));
        if (!failed(code)) {
            const Color color = follows ? present.asLightAs(former, *next) : *present.sharedColorFor(former);
            code = present.share(former, color, *this, Sharing::Content, stays(former));
        }
        if (failed(code))
            return code;
    }
    return S_OK;
}

HRESULT DeckTones::share(QRgb former, bool says, const OfDeck& ofDeck, const std::optional<Color>& ofArea,
                         Present& present) const
{
    const bool isOfChart = ofDeck.ofCharts.contains(former);
    // The leading area is the first choice. With S_FALSE nothing has come of it, and the choices
    // below have their turn; success and failure both end here.
    if (ofArea && !isOfChart && !present.isTaken(former, *ofArea))
        if (const HRESULT code = present.share(former, *ofArea, *this, Sharing::Content, says); code != S_FALSE)
            return code;
    const bool staysInWords = ofDeck.staying.contains(former) && present.isOfWordsAlone(former);
    const auto dress = isOfChart ? ofDeck.dress.end() : ofDeck.dress.find(former);
    // Split in two: what comes back takes the deck's colour, and only the rest is brought to one
    // colour of this slide.
    if (dress != ofDeck.dress.end() && present.hasContentStayed(former, *this)) {
        const HRESULT code = present.share(former, dress->second, *this, Sharing::Dress, false);
        return failed(code) ? code
                            : present.share(former, *present.sharedColorFor(former), *this, Sharing::AllButDress, says);
    }
    const auto usual = ofDeck.usual.find(former);
    const bool isFree = usual != ofDeck.usual.end() && !present.isTaken(former, usual->second);
    if (!isOfChart && usual != ofDeck.usual.end() && !isFree && present.isDressedIn(former, usual->second, m_places))
        if (const HRESULT code = present.share(former, usual->second, *this, Sharing::Dress, says); failed(code))
            return code; // a headline goes with the mark beside it
    // A colour in staying is never in usual, so words that stay are shared with all their places.
    // If the usual colour is taken on this slide, the dress has had its chance above, and only the
    // content gets the slide's own colour here.
    const Color color = isOfChart || staysInWords ? Color::fromRgb(former)
                        : isFree                  ? usual->second
                                                  : *present.sharedColorFor(former);
    const bool isOfContent = isOfChart || (usual != ofDeck.usual.end() && !isFree);
    const HRESULT code = present.share(former, color, *this, isOfContent ? Sharing::Content : Sharing::All, says);
    if (code != S_FALSE || !isFree || !present.hasContentStayed(former, *this))
        return code;
    // Boxes that wouldn't bear their words in it have stayed, and so do the arrows between them.
    return present.share(former, *present.sharedColorFor(former), *this, Sharing::Content, says);
}
