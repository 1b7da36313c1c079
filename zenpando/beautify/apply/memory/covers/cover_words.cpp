/*
 * Collects the texts of a cover that may move together, along with the art and words they must
 * keep clear of, and judges a move by comparing before with after. The constructor settles which
 * shapes are texts and which are obstacles, and that choice then stays fixed, while places()
 * measures the texts anew at each call. So a caller takes places() first, changes the shapes and
 * then hands the old places to isClear(). move() and leaveArtBelow() shift the shapes before they
 * test them, and put nothing back when the test fails.
 */
#include "zenpando/beautify/apply/memory/covers/cover_words.h"

#include "zenpando/beautify/apply/memory/covers/framed_photos.h"
#include "zenpando/beautify/apply/memory/covers/sketches.h"
#include "zenpando/beautify/apply/memory/logos/seen_pages.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/colours/ground_contrasts.h"
#include "zenpando/theme/colour/engine/pictures/reversed_logos.h"

#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

// An empty slide is no such cover, as no subtitle is found on it. A single leaf outside a
// placeholder is enough to refuse.
bool isCoverOfWords(_Slide& slide)
{
    const std::vector<drawing::AbstractShape*> leaves = collectSlideShapes(slide.shapes(), Collect::Leaves);
    const auto isSubtitle = [](const drawing::AbstractShape* leaf) {
        return PlaceholderKind(leaf->api().placeholderKind()) == PlaceholderKind::Subtitle;
    };
    return std::ranges::any_of(leaves, isSubtitle) &&
           std::ranges::all_of(leaves, [](const drawing::AbstractShape* leaf) { return leaf->isPlaceholder(); });
}

std::vector<Shape*> textsOfCover(_Slide& slide)
{
    const std::vector<Shape*> captions = framesAndCaptionsOn(slide); // which stay by their photos
    std::vector<Shape*> texts;
    // Leaves are taken also from within groups. A text of white space alone has no words to place,
    // so it is left out.
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->hasText() && isShown(leaf->api()) && std::ranges::find(captions, &leaf->api()) == captions.end() &&
            !placeholder::isHeaderOrFooter(PlaceholderKind(leaf->api().placeholderKind())) &&
            !leaf->textBody()->text().trimmed().isEmpty())
            texts.push_back(&leaf->api());
    return texts;
}

// A thin one, which a look has put close below them.
static bool isRuleBelow(const QRectF& words, const QRectF& art)
{
    constexpr double close = 30, thickest = 6; // points
    return art.height() <= thickest && art.top() >= words.bottom() && art.top() <= words.bottom() + close &&
           art.left() <= words.right() && art.right() >= words.left();
}

// From side to side, with the words on it.
static bool isBandAtEdge(const Shape& text)
{
    constexpr double highest = 0.2, touching = 1; // of the page, points
    const QSizeF page = text.page().size();
    const QRectF frame = text.frame();
    // On a page 540 high, a filled text 60 high at the very top that reaches both sides is a band;
    // one 120 high is not, as the limit is 108.
    return text.fill() && frame.height() < highest * page.height() && frame.left() < touching &&
           frame.right() > page.width() - touching &&
           (frame.top() < touching || frame.bottom() > page.height() - touching);
}

static constexpr double clearly = 20, hardlyAny = 4; // points
static constexpr double ground = 0.8;                // of either side of the page

// A shape may give several obstacles, one for each of its places. They share the same art
// rectangle, by which the constructor and isClear() later find the strips that belong together.
void CoverWords::addObstacle(Shape& shape)
{
    constexpr int hairline = 12700; // a point
    const bool isFine = visible::isThinLine(shape) && shape.line().width() <= hairline;
    const QRectF art = seenFrame(shape) & QRectF({}, m_slide.size());
    for (const QRectF& place : placesOnPage(shape))
        m_obstacles.push_back({place, isFine ? hardlyAny : clearly, art});
}

CoverWords::CoverWords(_Slide& slide)
    : m_slide(slide)
    , m_texts(textsOfCover(slide))
{
    const QSizeF page = slide.size();
    const std::vector<Shape*> names = namesOnDrawings(slide);
    std::erase_if(m_texts, [&](Shape* text) { return std::ranges::find(names, text) != names.end(); });
    // The walk also comes to the slide itself. Its own shapes are left to the loop further down,
    // which treats texts differently: here any shown shape that is no placeholder is an obstacle,
    // with or without text.
    seen_pages::forEachPage(slide, [&](SlideBase& above) {
        if (&above == &slide)
            return;
        for (drawing::AbstractShape* leaf : collectSlideShapes(above.shapes(), Collect::Leaves))
            if (!leaf->isPlaceholder() && isShown(leaf->api()))
                addObstacle(leaf->api());
    });
    // The test also records: each text taken out of the movable ones becomes an obstacle at the
    // same moment. This has to happen before places() is called below, or these lines would count
    // as words that art may lie behind.
    std::erase_if(m_texts, [this](Shape* text) { // a line of the page's own stays where it is
        const bool isOfPage = text->tags().contains(theme_color::keptLogoTag) || isBandAtEdge(*text);
        if (isOfPage)
            m_obstacles.push_back({shapeWordBounds(*text), clearly});
        return isOfPage;
    });
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (isShown(leaf->api()) && !leaf->hasText() && !leaf->api().isPlaceholder())
            addObstacle(leaf->api());
    // textsOfCover() has left the captions out, so they are added here as obstacles. Frames have
    // no text and came in with the loop above.
    for (const Shape* part : framesAndCaptionsOn(slide))
        if (part->drawing().hasText())
            m_obstacles.push_back({shapeWordBounds(*part), clearly});
    const std::vector<PlacedWords> words = places();
    const auto bearsWords = [&](const QRectF& one) {
        return std::ranges::any_of(words, [&](const QRectF& text) { return one.intersects(text); });
    };
    // So are hills into which words have come down. A photo beside them that fills half of the page is no ground.
    std::vector<QRectF> grounds;
    // One strip that bears words makes the whole art a ground. On a page 960 wide, that takes art
    // wider than 768.
    for (const Obstacle& one : m_obstacles)
        if (one.art.width() > ground * page.width() && bearsWords(one))
            grounds.push_back(one.art);
    // A second pass is needed, since the strips of a ground that don't touch words themselves must
    // go too. Captions and kept lines have an empty art, so they never match a ground by it.
    std::erase_if(m_obstacles, [&](const Obstacle& one) {
        return std::ranges::find(grounds, one.art) != grounds.end() ||
               (one.height() > ground * page.height() && bearsWords(one));
    });
}

// The order is that of texts(), so that entry i of two calls means the same text. isClear() relies
// on this.
std::vector<PlacedWords> CoverWords::places() const
{
    std::vector<PlacedWords> words;
    for (const Shape* text : m_texts)
        words.push_back({shapeWordBounds(*text), seenLines(text->drawing())});
    return words;
}

QRectF CoverWords::place() const
{
    QRectF place;
    for (const QRectF& one : places())
        place |= one;
    return place;
}

// A negative value moves up. After E_FAIL the texts stand at their new tops, so the caller's step
// has to be undone.
HRESULT CoverWords::move(double down) const
{
    const std::vector<PlacedWords> before = places();
    for (Shape* text : m_texts)
        text->setTop(text->top() + float(down));
    return isClear(before) ? S_OK : E_FAIL;
}

HRESULT CoverWords::leaveArtBelow() const
{
    constexpr double gap = 10;
    const std::vector<PlacedWords> words = places();
    const QRectF all = place();
    if (std::ranges::any_of(m_obstacles, [&](const Obstacle& one) { return isRuleBelow(all, one.art); }))
        return S_FALSE; // it would stay alone
    double up = 0;
    // The largest lift that any pair of text and obstacle asks for is applied to all texts. Where
    // words end at 300 and art begins at 290, that is 300 + 10 - 290 = 20 points.
    for (const QRectF& obstacle : m_obstacles) {
        if (!obstacle.intersects(all.adjusted(0, 0, 0, gap)))
            continue;
        // Art that begins above the top of any text can't be left by going up, so nothing is
        // moved.
        if (std::ranges::any_of(words, [&](const QRectF& one) { return obstacle.top() < one.top(); }))
            return S_FALSE;
        for (const QRectF& one : words)
            if (obstacle.intersects(one.adjusted(0, 0, 0, gap)))
                up = std::max(up, one.bottom() + gap - obstacle.top());
    }
    return up > 0 ? move(-up) : S_FALSE;
}

// Expects as many entries as there are texts, in the same order, taken from places() before the
// change.
bool CoverWords::isClear(const std::vector<PlacedWords>& before) const
{
    constexpr double rim = 0.04;       // of the page
    constexpr double nearlyAll = 0.98; // of a line
    const QSizeF size = m_slide.size();
    const QRectF page =
        QRectF({}, size).adjusted(rim * size.width(), rim * size.height(), -rim * size.width(), -rim * size.height());
    const std::vector<PlacedWords> now = places();
    for (size_t i = 0; i < now.size(); ++i) {
        // Only the bounds are compared, not the lines. A text that has kept them isn't tested
        // itself, but those that moved are still tested against it below.
        if (now[i] == before[i])
            continue;
        const auto isBelowThem = [&](const Obstacle& one) { // hills, unless their crest runs through a line
            QVector<QRectF> hills;
            for (const Obstacle& part : m_obstacles)
                if (part.art == one.art && one.art.width() > ground * size.width())
                    hills.push_back(part);
            // The strips of one wide art are taken together, since a line may lie across several
            // of them. Each line has to be covered almost wholly; then the words stand on the
            // hills and don't run over their edge.
            return std::ranges::all_of(now[i].lines,
                                       [&](const QRectF& line) { return coveredShare(line, hills) > nearlyAll; });
        };
        const auto isNewlyHit = [&](const Obstacle& one) {
            const auto isNear = [&](const PlacedWords& words, double aside, double above) {
                return std::ranges::any_of(words.lines, [&](const QRectF& line) {
                    return one.intersects(line.adjusted(-aside, -above, aside, above));
                });
            };
            // Two ways to be hit: art comes within 4 points of a line on any side, or within its
            // own air to the left or right. Art with an air of 20 that is now 15 points beside a
            // line is a hit if it was 30 away, but not if it was 15 away already.
            const bool isHit = (isNear(now[i], hardlyAny, hardlyAny) && !isNear(before[i], 0, 0)) ||
                               (isNear(now[i], one.air, 0) && !isNear(before[i], one.air, 0));
            return isHit && !isBelowThem(one);
        };
        // An obstacle that held the whole text before is its card, and must still hold all of it.
        const auto isLeft = [&](const QRectF& card) { return card.contains(before[i]) && !card.contains(now[i]); };
        // On a page of 960 by 540 the rim is 38.4 points at the sides and 21.6 above and below. A
        // text that has moved must lie within it, even if it didn't before.
        if (!page.contains(now[i]) || std::ranges::any_of(m_obstacles, isNewlyHit) ||
            std::ranges::any_of(m_obstacles, isLeft))
            return false;
        // Texts that overlapped before may go on doing so.
        for (size_t other = 0; other < now.size(); ++other)
            if (other != i && now[other].intersects(now[i]) && !before[other].intersects(before[i]))
                return false;
    }
    return true;
}

std::vector<Shape*> rulesBelow(const Shape& title, _Slide& former, _Slide& now)
{
    const QRectF words = shapeWordBounds(title);
    std::vector<Shape*> rules = now.shapes().range().shapes();
    // A shape counts as new when the former slide has none with its id. The title is measured
    // where it stands now.
    std::erase_if(rules, [&](const Shape* shape) {
        return shape->isPlaceholder() || shape->drawing().hasText() || former.shapes().findById(shape->id()) ||
               !isRuleBelow(words, shape->frame());
    });
    return rules;
}

bool isFreeOnCover(const QRectF& room, const Shape& mover, const std::vector<Shape*>& but)
{
    std::vector<QRectF> grounds = artBeside(mover.page(), {});
    std::vector<QRectF> others;
    bool isBehind = true;
    for (drawing::AbstractShape* leaf : collectSlideShapes(mover.page().shapes(), Collect::Leaves)) {
        Shape& shape = leaf->api();
        // This comes before the skip, so that the mover ends the part behind it even when it is
        // hidden or among the exceptions. It relies on leaves that come from back to front.
        isBehind &= &shape != &mover;
        if (!isShown(shape) || std::ranges::find(but, &shape) != but.end())
            continue;
        if (leaf->hasText())
            others.push_back(shapeWordBounds(shape));
        else
            (isBehind ? grounds : others).push_back(seenFrame(shape));
    }
    const auto meets = [&](const QRectF& one) { return one.intersects(room); };
    // Words, and art in front of the mover, may not touch the room at all. Art behind it may, if
    // it holds the room completely; an edge running through it is refused.
    return std::ranges::none_of(others, meets) &&
           std::ranges::none_of(grounds, [&](const QRectF& one) { return meets(one) && !one.contains(room); });
}
