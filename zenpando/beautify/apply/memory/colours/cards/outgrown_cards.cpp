/*
 * Makes room for words that run out of their box or off the card beneath them, where they cannot
 * be read on both grounds. First, text shapes that overflow themselves are grown together with
 * similar ones, or their font sizes are unified where growing is not possible. Then textless cards
 * under unfilled text are lengthened, along with the cards level with them. Both steps pass
 * through grow(), which answers S_FALSE, a success code, when there is no room; callers have to
 * tell that from a failure.
 */
#include "zenpando/beautify/apply/memory/colours/cards/outgrown_cards.h"

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/font_sizes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_format.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/colours/ground_contrasts.h"
#include "zenpando/document/slides/slidegrounds.h"
#include "zenpando/document/slides/visible_shapes.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

namespace
{

constexpr double air = 4, same = 1; // points

// Rotated shapes are left out because the code compares and lengthens upright frames. A
// transparent fill would not give the words a ground of its own.
bool isCard(const Shape& shape)
{
    return isShown(shape) && !shape.drawing().hasText() && shape.rotation() == 0 && !shape.isPlaceholder() &&
           shape.fill().kind() == drawing::FillType::Solid && shape.fill().transparency() == 0;
}

class OutgrownCards
{
public:
    explicit OutgrownCards(_Slide& slide)
        : m_slide(slide)
        , m_leaves(collectSlideShapes(slide.shapes(), Collect::Leaves))
    {
    }

    HRESULT fitBoxes() const;
    HRESULT growCards() const;

private:
    std::vector<QRgb> colorsAt(const QRectF& place) const;
    bool isReadOnBoth(const QRectF& card, const QRectF& below) const;
    bool isFree(const QRectF& strip, const Shape& card) const;
    bool looksOutOfBox(const Shape& text) const;
    Shape* cardOutgrownBy(const Shape& text, const QRectF& words, double most) const;
    HRESULT growBelow(const Shape& text, const QRectF& words, double most, double margin) const;
    HRESULT grow(const std::vector<Shape*>& cards, double more) const;

    _Slide& m_slide;
    // In drawing order; cardOutgrownBy() walks it backwards from a text to find what lies beneath.
    DrawingShapes m_leaves;
    // Filled by the first call of colorsAt() and then reused, which is why it is mutable in const
    // methods.
    mutable std::optional<SlideGrounds> m_grounds; // most slides need none
};

std::vector<QRgb> OutgrownCards::colorsAt(const QRectF& place) const
{
    constexpr int samples = 100;
    if (!m_grounds) {
        m_grounds.emplace(m_slide, SlideGrounds::PageAlone);
        for (const drawing::AbstractShape* leaf : m_leaves)
            if (isShown(leaf->api()) && !visible::isOpenLine(leaf->api())) // it may end at the card, or below it
                m_grounds->add(leaf->api());
    }
    return m_grounds->colorsBehind(place, samples);
}

// One and the same plain ink must be readable on both grounds. On a pale card over a white page
// dark ink does it, so nothing needs to grow; on a dark card over white, dark ink fails above and
// light ink fails below.
bool OutgrownCards::isReadOnBoth(const QRectF& card, const QRectF& below) const
{
    const drawing::SchemeColorInterpreter theme = m_slide.themeAgent().interpreter();
    return std::ranges::any_of(std::array{Color::Text1, Color::Background1}, [&](auto plain) {
        const QRgb ink = Color(plain).toRgb(theme);
        return contrastOnGround(colorsAt(card), ink) >= drawing::readableContrast &&
               contrastOnGround(colorsAt(below), ink) >= drawing::readableContrast;
    });
}

// Nothing is seen there but words that begin on the card.
bool OutgrownCards::isFree(const QRectF& strip, const Shape& card) const
{
    constexpr double rim = 0.02, nearlyAll = 0.95; // of the page's height, of the strip
    constexpr int alike = 32;                      // of 255
    const std::vector<QRgb> colors = colorsAt(strip);
    const QRgb middle = colors.empty() ? 0 : colors[colors.size() / 2];
    const auto isSame = [middle](QRgb color) { return differenceBetween(color, middle) <= alike; };
    // On a page 540 points high, the strip must end at 529.2 or higher. The middle sample serves
    // as the reference colour, and 95 of 100 samples have to be near it, so a thin line across the
    // strip is tolerated but not a picture.
    return strip.bottom() <= (1 - rim) * m_slide.size().height() &&
           double(std::ranges::count_if(colors, isSame)) >= nearlyAll * double(colors.size()) &&
           std::ranges::none_of(m_leaves, [&](const drawing::AbstractShape* leaf) {
               const QRectF words = leaf->hasText() && isShown(leaf->api()) ? shapeWordBounds(leaf->api()) : QRectF();
               // Words that start on the card are the ones it grows for, so they do not block it.
               return words.intersects(strip) &&
                      !card.frame().adjusted(-same, -same, same, same).contains(words.topLeft());
           });
}

// All or none.
HRESULT OutgrownCards::grow(const std::vector<Shape*>& cards, double more) const
{
    // All strips are tested before any frame changes. Each starts 4 points below its card and is
    // as high as the growth, so a grown card still has 4 free points beneath it.
    if (!std::ranges::all_of(cards, [&](const Shape* card) {
            const QRectF frame = card->frame();
            return isFree({frame.left(), frame.bottom() + air, frame.width(), more}, *card);
        }))
        return S_FALSE;
    for (Shape* card : cards)
        if (const HRESULT code = card->setFrame(card->frame().adjusted(0, 0, 0, more)); failed(code))
            return code;
    return S_OK;
}

// A word may be a letter too long for its box, or a line too many. A caption stands below its sign.
bool OutgrownCards::looksOutOfBox(const Shape& text) const
{
    constexpr double over = 2, most = 2.5; // points, of its height
    const QRectF box = text.frame(), words = shapeWordBounds(text);
    const QRectF below(words.left(), box.bottom(), words.width(), words.bottom() - box.bottom());
    // The centre of the words must be inside the box, which excludes captions set below a sign. In
    // a box 40 points high, words of 60 may have outgrown it, but words of 100 or more are taken
    // as placed that way.
    return below.height() > over && box.contains(words.center()) && words.height() < most * box.height() &&
           !isReadOnBoth(words & box, below);
}

// Like boxes stay alike: they grow to their words, or where there is no room, all words shrink.
HRESULT OutgrownCards::fitBoxes() const
{
    DrawingShapes texts = m_leaves;
    std::erase_if(texts, [](const drawing::AbstractShape* leaf) {
        return !leaf->hasText() || !isShown(leaf->api()) || leaf->api().rotation() != 0 ||
               leaf->api().frame().isEmpty() || !getShapeTextFont(&leaf->api());
    });
    DrawingShapes outgrown = texts;
    std::erase_if(outgrown, [&](const drawing::AbstractShape* leaf) { return !looksOutOfBox(leaf->api()); });
    // Ends because the first box always matches its own size and height, so each round removes at
    // least that one.
    while (!outgrown.empty()) {
        const float size = getShapeTextFont(&outgrown.front()->api())->size();
        DrawingShapes alike;
        // Picks from all texts, not just the outgrown ones, so that boxes whose words still fit
        // change along with their equals.
        std::ranges::copy_if(texts, std::back_inserter(alike), [&](const drawing::AbstractShape* leaf) {
            return getShapeTextFont(&leaf->api())->size() == size &&
                   std::ranges::any_of(outgrown, [&](const drawing::AbstractShape* other) {
                       return std::abs(other->api().height() - leaf->api().height()) < same;
                   });
        });
        std::erase_if(outgrown, [&](const drawing::AbstractShape* leaf) {
            return std::ranges::find(alike, leaf) != alike.end();
        });
        double more = 0;
        std::vector<Shape*> boxes;
        for (drawing::AbstractShape* leaf : alike) {
            const QRectF box = leaf->api().frame(), words = shapeWordBounds(leaf->api());
            // Words may spill at the top as well. For a box from 100 to 130 with words from 98 to
            // 136, the bottom asks for 10 more points but the full height for 12, and the larger
            // one counts.
            more = std::max({more, air + words.bottom() - box.bottom(), air + words.height() - box.height()});
            if (leaf->api().fill())
                boxes.push_back(&leaf->api());
        }
        // One box without a fill is enough to send the whole group to the common font size, as
        // does a lack of room for any of them.
        HRESULT code = boxes.size() == alike.size() ? grow(boxes, more) : S_FALSE;
        if (code == S_FALSE)
            code = unifyAutoFitFontSize(alike);
        if (failed(code))
            return code;
    }
    return S_OK;
}

// The card on which so much of the words' height lies, if they end below it.
Shape* OutgrownCards::cardOutgrownBy(const Shape& text, const QRectF& words, double most) const
{
    constexpr double over = 2; // points
    // Goes from the text towards the back. The first card that the words really overlap decides:
    // if it does not bear them, cards further down are not tried.
    for (auto leaf = std::ranges::find(m_leaves, &text.drawing()); leaf != m_leaves.begin();) {
        Shape& card = (*--leaf)->api();
        const QRectF place = card.frame();
        // Trimming 2 points at the top and bottom keeps a card that the words barely touch from
        // counting.
        if (!isCard(card) || !place.intersects(words.adjusted(0, over, 0, -over)))
            continue;
        // For words from 100 to 200 and a share of 0.7, the card has to end at 170 or lower, and
        // above 200 to have been outgrown.
        const bool bearsThem = place.left() <= words.left() + over && place.right() >= words.right() - over &&
                               place.top() <= words.top() + over &&
                               place.bottom() - words.top() >= most * words.height();
        return bearsThem && place.bottom() < words.bottom() ? &card : nullptr;
    }
    return nullptr;
}

HRESULT OutgrownCards::growBelow(const Shape& text, const QRectF& words, double most, double margin) const
{
    const Shape* card = cardOutgrownBy(text, words, most);
    if (!card)
        return S_FALSE;
    const QRectF former = card->frame();
    const double more = words.bottom() + margin - former.bottom();
    // Words that can be read on the card and below it need no change, even though they cross its
    // edge.
    if (isReadOnBoth(former, {former.left(), former.bottom() + same, former.width(), more}))
        return S_FALSE;
    // Holds the card itself and those with the same top and bottom within a point, so that a row
    // of cards stays level. If one of them has no room, none grows.
    std::vector<Shape*> level;
    for (const drawing::AbstractShape* other : m_leaves)
        if (const QRectF frame = other->api().frame(); isCard(other->api()) &&
                                                       std::abs(frame.top() - former.top()) < same &&
                                                       std::abs(frame.bottom() - former.bottom()) < same)
            level.push_back(&other->api());
    return grow(level, more);
}

HRESULT OutgrownCards::growCards() const
{
    constexpr double mostWords = 0.7, partOfLine = 0.3; // of their height
    for (const drawing::AbstractShape* leaf : m_leaves) {
        const Shape& text = leaf->api();
        // Text with a fill of its own has its box as ground, which fitBoxes() deals with.
        if (!leaf->hasText() || !isShown(text) || text.rotation() != 0 || text.fill())
            continue;
        HRESULT code = growBelow(text, shapeWordBounds(text), mostWords, air);
        // Lines are tried after the whole text, since each may lie on another card. A smaller
        // share is enough for them and no margin is added. Once a call fails, the rest are skipped
        // and the code is kept.
        for (const QRectF& line : seenLines(*leaf)) // such as those of code, on bands of their own
            if (!failed(code))
                code = growBelow(text, line, partOfLine, 0);
        if (failed(code))
            return code;
    }
    return S_OK;
}

} // namespace

HRESULT growCardsToWords(_Slide& slide)
{
    const OutgrownCards cards(slide);
    // Has to come first: it may change font sizes and box heights, and growCards() measures the
    // words anew after that.
    const HRESULT code = cards.fitBoxes();
    return failed(code) ? code : cards.growCards();
}
