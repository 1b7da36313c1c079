/*
 * Measures how light, white or ornamented a slide is before and after its change of look, by
 * painting small images and counting pixels or edges. Slides of our own design are exempt from the
 * checks of bareness, ornaments and dark richness. becomesBare joins most of the measures: it asks
 * first about dark pages at the start or end, then about white pages with few words. How rich a
 * slide is can also be judged against the rest of its deck.
 */
#include "zenpando/beautify/apply/memory/losses/plainer_pages.h"

#include "zenpando/beautify/apply/memory/colours/look_colors.h"
#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/beautify/apply/memory/losses/lost_photos.h"
#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/slides/slide_kinds.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/slidepainter.h"
#include "host/text/textbody.h"

#include <QHash>

#include <algorithm>
#include <vector>

using namespace BEAUTIFYDOCUMENT;
using namespace page_shares;

namespace
{

double whiteShareOf(_Slide& slide)
{
    constexpr QSize size(64, 36);
    constexpr int white = 240; // of 255
    const QImage seen = drawing::paintSlideOnce(slide, size);
    int count = 0;
    for (int y = 0; y < seen.height(); ++y)
        for (int x = 0; x < seen.width(); ++x) {
            const QRgb pixel = seen.pixel(x, y);
            // The weakest channel decides, so a strong tint such as pure yellow isn't white
            // although two of its channels are full.
            count += weakestChannel(pixel) > white;
        }
    // An image that couldn't be painted counts as having no white.
    return seen.isNull() ? 0 : double(count) / (double(seen.width()) * seen.height());
}

bool hasWordsAlone(_Slide& slide, int mostLetters)
{
    constexpr double picture = 0.1; // of the page
    int letters = 0;
    // Any visible shape without text that covers more than a tenth of the page ends the search. A
    // slide with no letters at all fails too.
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->hasText())
            letters += leaf->textBody()->text().simplified().size();
        else if (isShown(leaf->api()) && shareOfPage(leaf->api()) > picture)
            return false;
    return letters > 0 && letters <= mostLetters;
}

// Than most others of its deck, beside what is its own.
bool showsMore(_Slide& slide)
{
    constexpr double clearly = 1.4;
    QHash<const CustomLayout*, int> known; // most slides of a long deck change nothing of their layout's page
    // The count is shared between slides only if they take ground, shapes and colours from the
    // layout unchanged; others are painted on their own.
    const auto edgesOf = [&](_Slide& one) {
        const bool isAsLayout = one.followMasterBackground() == TriTrue && one.displayMasterShapes() != TriFalse &&
                                !one.hasOwnColorMapping() && !one.hasOwnColorScheme();
        if (isAsLayout && known.contains(one.layout()))
            return known.value(one.layout());
        const int edges = ornamentsOn(one, false).edges;
        if (isAsLayout)
            known.insert(one.layout(), edges);
        return edges;
    };
    const int edges = edgesOf(slide);
    // With 150 edges here, a slide with 110 counts as alike (154) and one with 100 doesn't (140).
    // The slide shows more if few are alike.
    return isOfFew(slide, [&](_Slide& other) { return clearly * edgesOf(other) >= edges; });
}

} // namespace

bool onlyTheNewCanBeDark(_Slide& former, _Slide& now)
{
    constexpr double mostly = 0.5;
    const auto isOnLight = [](_Slide& slide) {
        // Without text and the slide's own shapes, what is left is the ground and what the parent
        // pages draw.
        return shareOf(drawing::paintSlide(slide, smallPage, {.paintsText = false, .paintsOwnShapes = false}),
                       isLight) > mostly;
    };
    return isOnLight(former) && !isOnLight(now) && !isPlainAndLight(former, true);
}

bool becomesWhiter(_Slide& former, _Slide& now)
{
    constexpr double clearly = 0.25; // of the page
    // A page that was half white must be more than three quarters white now.
    return whiteShareOf(former) < whiteShareOf(now) - clearly;
}

bool becomesBare(_Slide& former, _Slide& now)
{
    constexpr double bare = 0.7; // of the page
    constexpr int fewLetters = 150, fewOnCover = 280;
    const QString type = now.tags().value(TagKey::slideType);
    const bool isAtEnd = isFirstOrLast(now);
    if (isOfOurDesign(former))
        return false;
    // Has to precede the test for white, which a dark page would fail.
    if (isAtEnd && hasPageOfItsOwn(former) && hasWordsAlone(now, fewOnCover) && isRicherInTheDark(former, now))
        return true;
    const bool losesGroundWithOthers = isOnPictureOfDeck(former);
    if (losesGroundWithOthers || !hasWordsAlone(now, fewLetters) || whiteShareOf(now) <= bare)
        return false;
    // A slide without a type is treated as text, unless it is the first or last.
    const bool isText = !isAtEnd && (type.isEmpty() || type == QLatin1String("text"));
    // If the page has become whiter, that is enough except for text. If it was about as white
    // before, it must have lost ornaments that set it apart in its deck.
    return becomesWhiter(former, now) ? !isText : showsMore(former) && !showsMore(now);
}

bool losesOrnaments(_Slide& former, _Slide& now)
{
    return !isOfOurDesign(former) && areOrnamentsLost(ornamentsOn(former, false), ornamentsOn(now, false));
}

bool isRicherInTheDark(_Slide& former, _Slide& now)
{
    constexpr int manyEdges = 250, largeArea = 250; // of some 5000 pixels
    const auto isDark = [](_Slide& slide) {
        return isMostlyDark(drawing::paintSlide(slide, smallPage, {.paintsText = false}));
    };
    // A plain dark picture as ground has nothing to lose, so it is sorted out before the ornaments
    // are counted.
    if (isOfOurDesign(former) || !isDark(former) || !isDark(now) || (groundPictureOf(former) && isPlainAndDark(former)))
        return false;
    const Ornaments before = ornamentsOn(former, true), present = ornamentsOn(now, true);
    // Either measure is enough: fine drawings show in the edges, broad ones in the area.
    return before.edges > present.edges + manyEdges || before.area > present.area + largeArea;
}
