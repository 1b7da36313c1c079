/*
 * Pairs the title of a slide with what it was on the former slide and measures the way back to its
 * former place. titlesOf makes these pairs for a deck, and callers may put another way into them
 * before moveWithText. That one moves the title and, where needed, the texts below it inside one
 * transaction, and fails the step if the result collides with art, loses words, leaves too little
 * room below or breaks up a common left edge.
 */
#include "zenpando/beautify/apply/memory/titleindeck.h"

#include "zenpando/beautify/apply/memory/words/formertext.h"
#include "zenpando/beautify/apply/memory/words/seencontent.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/seen_rects.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textstyle.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

size_t linesOf(const Shape& shape)
{
    return shape.drawing().hasText() ? seenLines(shape.drawing()).size() : 0;
}

// With a frame at 50 and a margin of 7.2, words begin at 57.2. A blank bullet with an indent of
// 360 twips, which are 18 points, makes that 75.2. Only the first paragraph counts.
double leftOf(const Shape& shape)
{
    if (!shape.drawing().hasText())
        return shape.left();
    const double start = shape.left() + shape.textFrame().marginLeft();
    const text::PropertySet look = shape.drawing().textBody()->paragraphProperties(0);
    const bool hasBlank = look.bulletKind() > BulletNone && look.get(text::BulletCharacterProperty) == ' ';
    return hasBlank ? start + twipsToPoints(look.get(text::LeftIndent)) : start;
}

std::vector<Shape*> wordsInLineBelow(const Shape& title)
{
    constexpr double nearly = 2; // points
    std::vector<Shape*> words;
    for (Shape* shape : title.page().shapes().range())
        if (!placeholder::isHeaderOrFooter(PlaceholderKind(shape->placeholderKind())) && shape->drawing().hasText() &&
            !shape->drawing().isEquation() && shape->top() > title.top() &&
            std::abs(leftOf(*shape) - leftOf(title)) < nearly)
            words.push_back(shape);
    return words;
}

std::vector<Shape*> textsInLineBelow(const Shape& title)
{
    std::vector<Shape*> texts = wordsInLineBelow(title);
    std::erase_if(texts, [](const Shape* text) { return !text->isPlaceholder(); });
    return texts;
}

// A title placeholder on the former slide is taken whatever it says. A shape with the same id must
// also have the same letters.
const Shape* formerTitle(const Shape& title, _Slide& former)
{
    if (title.drawing().isEquation()) // its picture keeps the frame that it has
        return nullptr;
    if (const Shape* place = titlePlaceholderOf(former.shapes()))
        return place;
    const Shape* box = former.shapes().findById(title.id());
    const bool isSame = box && title.drawing().hasText() && box->drawing().hasText() &&
                        FormerText::lettersOf(box->drawing()) == FormerText::lettersOf(title.drawing());
    return isSame ? box : nullptr; // several may have become one title
}

// Starts with the distance to the foot of the page and narrows it by shapes that overlap the words
// sideways and have their middle below that of the words. With words down to 100 on a page of 540
// it is 440; a shape at 130 makes it 30. It is negative where a shape reaches up into the words.
double gapBelow(const Shape& title)
{
    const QRectF words = shapeWordBounds(title);
    double gap = title.page().size().height() - words.bottom();
    for (const drawing::AbstractShape* leaf : collectSlideShapes(title.page().shapes(), Collect::Leaves)) {
        const QRectF place = &leaf->api() != &title && isShown(leaf->api()) ? seenRect(leaf->api()) : QRectF();
        if (place.center().y() > words.center().y() && place.left() < words.right() && place.right() > words.left())
            gap = std::min(gap, place.top() - words.bottom());
    }
    return gap;
}

bool TitleInDeck::wasLevelWith(const TitleInDeck& other) const
{
    constexpr double same = 2; // points
    const QPointF apart = other.former - former;
    return std::max(std::abs(apart.x()), std::abs(apart.y())) < same;
}

bool TitleInDeck::isAway() const
{
    constexpr double seen = 5; // points
    return std::max(std::abs(way.x()), std::abs(way.y())) > seen;
}

bool TitleInDeck::hasGoneOut() const
{
    constexpr double seen = 5; // points
    // The way points back, so a positive x means that the title now begins further left than
    // before.
    return way.x() > seen && title->width() > before->width() + seen;
}

// Where its words stand: their height, and the side or the middle that they are aligned by.
static QPointF placeOf(const Shape& title)
{
    // Wider letters alone should not look like a move: centred words from 300 to 660 that now go
    // from 280 to 680 still have their middle at 480.
    const QRectF words = shapeWordBounds(title);
    const int alignment = title.textFrame().textRange().paragraphFormat().alignment();
    return {alignment == AlignCenter  ? words.center().x()
            : alignment == AlignRight ? words.right()
                                      : words.left(),
            words.center().y()};
}

std::vector<TitleInDeck> titlesOf(const std::vector<SlideBeforeAndNow>& slides)
{
    std::vector<TitleInDeck> titles;
    for (const SlideBeforeAndNow& slide : slides) {
        Shape* title = titlePlaceholderOf(slide.now->shapes());
        const Shape* before = title ? formerTitle(*title, *slide.former) : nullptr;
        // Another number of lines or another alignment would shift the point that placeOf
        // measures, without the title having moved.
        if (!before || !title->drawing().hasText() || !before->drawing().hasText() || title->rotation() != 0 ||
            before->rotation() != 0 || linesOf(*title) != linesOf(*before) ||
            title->textFrame().textRange().paragraphFormat().alignment() !=
                before->textFrame().textRange().paragraphFormat().alignment())
            continue;
        const QPointF former = placeOf(*before);
        titles.push_back({slide, title, before, former, former - placeOf(*title)});
    }
    return titles;
}

bool hasGapBelow(const TitleInDeck& one)
{
    constexpr double least = 0.5; // of the former one
    return gapBelow(*one.title) >= least * gapBelow(*one.before);
}

// Not onto the art of the new look.
static HRESULT moveBesideArt(Shape& text, const QRectF& frame)
{
    constexpr double air = 6; // points
    const std::vector<QRectF> art = allArtBeside(text.page(), shapeWordBounds(text));
    if (const HRESULT code = text.setFrame(frame); failed(code))
        return code;
    // With 6 points of air, art that ends at 90 forbids words that begin at 95. The frame is
    // already set by then, so the caller has to fail its step to undo it.
    const QRectF words = shapeWordBounds(text).adjusted(-air, -air, air, air);
    const bool isFree = std::ranges::none_of(art, [&](const QRectF& place) { return place.intersects(words); });
    return isFree ? S_OK : E_FAIL;
}

// What a text was that stood below the title; null for others.
static const Shape* formerTextBelow(const TitleInDeck& one, const Shape& text)
{
    if (&text == one.title || !text.isPlaceholder() || !text.drawing().hasText() ||
        placeholder::isHeaderOrFooter(PlaceholderKind(text.placeholderKind())))
        return nullptr;
    const Shape* own = one.slide.former->shapes().findById(text.id());
    return own && own->top() > one.before->top() ? own : nullptr;
}

// How much begins where the title begins, and did so before.
static ptrdiff_t countInLine(const TitleInDeck& one)
{
    constexpr double nearly = 12; // points: a text begins a little right of its frame
    return std::ranges::count_if(one.slide.now->shapes().range(), [&](const Shape* shape) {
        const Shape* own = shape == one.title ? nullptr : one.slide.former->shapes().findById(shape->id());
        return own && isShown(*shape) && std::abs(leftOf(*own) - leftOf(*one.before)) < nearly &&
               std::abs(leftOf(*shape) - leftOf(*one.title)) < nearly;
    });
}

static HRESULT moveAll(const TitleInDeck& one)
{
    constexpr double seen = 0.5; // points
    _Slide& slide = *one.slide.now;
    // Both are taken before anything moves: the words to compare with at the end, and the texts
    // that are in line with the title at its present place.
    const SeenContent content(slide);
    const std::vector<Shape*> inLineBelow = textsInLineBelow(*one.title);
    QRectF frame = one.title->frame().translated(one.way);
    if (one.hasGoneOut())
        frame = {one.before->left(), frame.top(), one.before->width(), frame.height()};
    if (const HRESULT code = moveBesideArt(*one.title, frame); failed(code))
        return code;
    // Measured with the title already moved. If it is now too close to the texts, they take their
    // former frames; otherwise they follow it sideways only, and keep their height.
    if (!hasGapBelow(one)) { // the text below has gone to a place of the design as well
        for (Shape* text : slide.shapes().range())
            if (const Shape* own = formerTextBelow(one, *text))
                if (const HRESULT code = moveBesideArt(*text, own->frame()); failed(code))
                    return code;
    } else if (std::abs(one.way.x()) > seen) {
        for (Shape* text : inLineBelow)
            if (const HRESULT code = moveBesideArt(*text, text->frame().translated(one.way.x(), 0)); failed(code))
                return code;
    }
    return hasGapBelow(one) && content.wordsLostIn(SeenContent(slide)).isEmpty() ? S_OK : E_FAIL;
}

void moveWithText(const TitleInDeck& one, bool keepsInLine)
{
    // Counted before the move and again after it, so that the title doesn't leave others that
    // began in line with it. Without keepsInLine the limit is 0, which any count meets.
    const ptrdiff_t inLine = keepsInLine ? countInLine(one) : 0;
    one.slide.now->presentation().transactionTool().change([&] {
        const HRESULT code = moveAll(one);
        return failed(code) || countInLine(one) >= inLine ? code : E_FAIL;
    });
}
