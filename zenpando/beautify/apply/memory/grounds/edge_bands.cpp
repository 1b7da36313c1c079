/*
 * Moves words off thin bands that a new look brings to the top, left or bottom edge of the page.
 * The constructor has to run before the look is applied: it records how far each text is from such
 * bands and which shapes the slide has. keepOff then measures again, and move shifts what has come
 * too close, together with its neighbours and marks. It checks the whole group before it changes a
 * frame, so that the group moves as one or stays. A lone text at the top may be made smaller
 * instead.
 */
#include "zenpando/beautify/apply/memory/grounds/edge_bands.h"

#include "zenpando/beautify/apply/memory/words/marks_beside.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textframe.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Stands for no band beside the words. It exceeds any needed gap, so such words lack nothing, and
// a band that appears later counts as closer.
constexpr double farAway = 1000;

std::vector<Shape*> textsOf(_Slide& slide)
{
    std::vector<Shape*> texts;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->hasText() && isShown(leaf->api()) && !shapeWordBounds(leaf->api()).isEmpty())
            texts.push_back(&leaf->api());
    return texts;
}

// Words that stand by themselves: no labels of a drawing.
bool isFree(const Shape& text)
{
    return !text.parentGroup() && !text.fill() && !text.line().isVisible() && text.rotation() == 0;
}

// A wave or a strip along the page hides what the page itself has there.
bool isBelowStrip(const QRectF& band, _Slide& slide)
{
    // On a page 540 high the strip must be lower than 135 and cover nine tenths of the band.
    constexpr double covered = 0.9, highest = 0.25; // of the band, of the page
    return std::ranges::any_of(slide.shapes().range(), [&](const Shape* strip) {
        return !strip->drawing().hasText() && (strip->drawing().isPicture() || strip->fill()) && isShown(*strip) &&
               strip->height() < highest * slide.size().height() && rectFillExceeds(band, strip->frame(), covered);
    });
}

// A text without a fill takes up just the area of its words: the empty rest of its box bars
// nobody's way.
QRectF placeOf(Shape& shape)
{
    return shape.drawing().hasText() && !shape.fill() ? shapeWordBounds(shape) : seenFrame(shape);
}

// To what stands below these words.
double roomBelow(const Shape& text)
{
    // Measured from the centre of the words, so that a box that already reaches into their lower
    // half still counts. The result is negative then: words that end at 50 above a box that begins
    // at 46 have -4. With nothing below, the foot of the page is the limit.
    const QRectF words = shapeWordBounds(text);
    double top = text.page().size().height();
    for (const drawing::AbstractShape* leaf : collectSlideShapes(text.page().shapes(), Collect::Leaves))
        if (const QRectF other = isShown(leaf->api()) ? placeOf(leaf->api()) : QRectF();
            other.top() > words.center().y() && other.left() < words.right() && other.right() > words.left())
            top = std::min(top, other.top());
    return top - words.bottom();
}

// The last of the words that go with these: a subtitle close below them, or themselves.
const Shape& lastInLineBelow(const Shape& title, const std::vector<Shape*>& texts)
{
    constexpr double nearly = 2; // points
    const QRectF words = shapeWordBounds(title);
    // It must be free, have one line, start within 2 points of the title's left side, and begin
    // less than half its own height below the title.
    const auto isSubtitle = [&](const Shape* text) {
        const QRectF below = shapeWordBounds(*text);
        return isFree(*text) && text->textFrame().textRange().lineCount() == 1 && below.top() > words.center().y() &&
               below.top() < words.bottom() + below.height() / 2 && std::abs(below.left() - words.left()) < nearly;
    };
    // A title of several lines is not searched for a subtitle and stands for itself.
    const bool isOneLine = title.textFrame().textRange().lineCount() == 1;
    const auto subtitle = isOneLine ? std::ranges::find_if(texts, isSubtitle) : texts.end();
    return subtitle == texts.end() ? title : **subtitle;
}

// Of the air that letters need above them, their line holds the most already.
double neededGap(const Shape& text, bool isAbove)
{
    // Letters of 28 points need 7 above, raised to 8, and 16.8 beside, cut to 15. The size of the
    // first letter stands for the whole text.
    constexpr double above = 0.25, beside = 0.6, least = 8, most = 15; // of the letters, points
    const double size = text.textFrame().textRange().characters(0, 1).font().size();
    return std::clamp((isAbove ? above : beside) * size, least, most);
}

// It may have touched them.
bool meetsMore(const std::vector<QRectF>& others, const QRectF& words, const QRectF& before)
{
    // An overlap that was there before may grow by one point in height: 4 may become 5, but not 6.
    // A new one counts at once.
    constexpr double hardly = 1; // points
    return std::ranges::any_of(others, [&](const QRectF& other) {
        const QRectF now = other & words, former = other & before;
        return !now.isEmpty() && (former.isEmpty() || now.height() > former.height() + hardly);
    });
}

} // namespace

EdgeBands::EdgeBands(_Slide& slide)
{
    const std::vector<Shape*> texts = textsOf(slide);
    // m_shapes is still empty here, so bandsOf also counts strips that the user has drawn. Words
    // close to one of these are recorded as close and need not move later.
    for (const Edge edge : {Top, Left, Bottom}) {
        const std::vector<QRectF> bands = bandsOf(slide, edge);
        for (const Shape* text : texts)
            m_gaps[text->id()][edge] = gapTo(bands, shapeWordBounds(*text), edge);
    }
    // Filled after the gaps are measured. From now on bandsOf takes a shape of the slide for a
    // band just if its id is not in here.
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        m_shapes.insert(leaf->api().id());
    // Groups are no leaves, but move looks for marks among the shapes of the top level and needs
    // their ids too.
    for (const Shape* shape : slide.shapes().range())
        m_shapes.insert(shape->id());
}

// Those of the pages behind the slide, and what the look has laid on it.
std::vector<QRectF> EdgeBands::bandsOf(_Slide& slide, Edge edge) const
{
    constexpr double thickest = 0.06, touching = 1; // of the page's side, points
    std::vector<QRectF> art = artBeside(slide, {});
    // Before the slide's own new shapes are added, as a strip among these would cover itself and
    // be dropped.
    std::erase_if(art, [&](const QRectF& one) { return isBelowStrip(one, slide); });
    for (const drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (!m_shapes.contains(leaf->api().id()) && !leaf->hasText() && isShown(leaf->api()))
            art.push_back(seenFrame(leaf->api()));
    const QSizeF page = slide.size();
    // On 960 by 540 a left band ends before 57.6, a top band before 32.4, and a bottom band begins
    // after 507.6. Besides, a left band may not be wider than high, and the others must be.
    std::erase_if(art, [&](const QRectF& one) {
        const bool isAtEdge =
            edge == Left  ? one.left() < touching && one.right() < thickest * page.width()
            : edge == Top ? one.top() < touching && one.bottom() < thickest * page.height()
                          : one.bottom() > page.height() - touching && one.top() > (1 - thickest) * page.height();
        return !isAtEdge || (one.width() > one.height()) == (edge == Left);
    });
    return art;
}

double EdgeBands::gapTo(const std::vector<QRectF>& bands, const QRectF& words, Edge edge)
{
    double gap = farAway;
    for (const QRectF& band : bands) {
        // A band that ends before the words begin, seen along its edge, is no obstacle. For the
        // others the gap is negative where they overlap: words that begin at 12 beside a band that
        // ends at 14 have -2.
        const bool isBeside = edge == Left ? band.top() < words.bottom() && band.bottom() > words.top()
                                           : band.left() < words.right() && band.right() > words.left();
        if (isBeside)
            gap = std::min(gap, edge == Top    ? words.top() - band.bottom()
                                : edge == Left ? words.left() - band.right()
                                               : band.top() - words.bottom());
    }
    return gap;
}

// Smaller, a title of two lines has room between the band and what stands below it.
bool EdgeBands::shrink(Shape& text, const std::vector<QRectF>& bands, const std::vector<QRectF>& others)
{
    // Twelve steps lead down to about 78 percent of the size.
    constexpr double step = 0.98;
    constexpr int mostSteps = 12;
    const QRectF before = shapeWordBounds(text);
    return succeeded(text.presentation().transactionTool().change([&] {
        for (int number = 0; number < mostSteps; ++number) {
            if (const HRESULT code = identify::layout::scaleShapeFonts(text, step); failed(code))
                return code;
            // The next line measures the words, so their new size has to be laid out first.
            text.drawing().textBody()->layoutNow();
            const double lack = neededGap(text, true) - gapTo(bands, shapeWordBounds(text), Top);
            text.setTop(text.top() + float(std::max(0.0, lack)));
            if (!meetsMore(others, shapeWordBounds(text), before))
                return S_OK;
        }
        // Still in the way at the smallest size: the step fails and shrink returns false.
        return E_FAIL;
    }));
}

bool EdgeBands::move(_Slide& slide, Edge edge) const
{
    constexpr double furthest = 0.03, inLine = 12; // of the page's width, points
    const std::vector<QRectF> bands = bandsOf(slide, edge);
    // To the side of the words that faces the edge, so that one comparison with reach serves all
    // three edges.
    const auto distanceOf = [&](const QRectF& words) { // of where they begin, from the edge
        return edge == Top ? words.top() : edge == Left ? words.left() : slide.size().height() - words.bottom();
    };
    const std::vector<Shape*> texts = textsOf(slide);
    double way = 0, reach = 0;
    std::vector<const Shape*> subtitles;
    for (const Shape* text : texts) {
        const QRectF words = shapeWordBounds(*text);
        const double gap = gapTo(bands, words, edge);
        double lack = neededGap(*text, edge != Left) - gap;
        // At the top, the room counts from the last line that comes along. With a gap of -4 and 10
        // points of room, a lack of 12 is cut to 7, which leaves 3 above and 3 below. If the room
        // is too small for the letters, the full lack stays, and the check for collisions below
        // decides.
        const Shape& last = edge == Top && lack > 0 ? lastInLineBelow(*text, texts) : *text;
        if (edge == Top && lack > 0)
            if (const double room = roomBelow(last); room > -gap) // enough for its letters
                lack = std::min(lack, (room - gap) / 2);          // it comes no closer to what stands below it
        // Words that were already this close before the look stay. A text that was not recorded
        // has 0 here and counts just if a band overlaps it.
        if (lack <= 0 || gap >= m_gaps.value(text->id(), {0, 0, 0})[edge])
            continue;
        // A label or a filled box would leave its drawing, so the whole edge is given up.
        if (!isFree(*text))
            return false;
        // The greatest lack becomes the way for the whole group, which keeps its parts in line.
        way = std::max(way, lack);
        reach = std::max(reach, distanceOf(words) + inLine);
        subtitles.push_back(&last);
    }
    // At most 28.8 points on a page 960 wide, also for moves up or down.
    if (way == 0 || way > furthest * slide.size().width())
        return false;
    const QPointF by = edge == Top ? QPointF(0, way) : edge == Left ? QPointF(way, 0) : QPointF(0, -way);
    std::vector<Shape*> moving;
    for (Shape* text : texts)
        if (isFree(*text) &&
            (distanceOf(shapeWordBounds(*text)) <= reach || std::ranges::find(subtitles, text) != subtitles.end()))
            moving.push_back(text);
    // Taken before marks join: a title with a dot is still alone and may get smaller.
    const bool isAlone = moving.size() == 1;
    std::vector<Shape*> drawn = slide.shapes().range().shapes();
    // Shapes that the look has brought, the band itself among them, must not move along as marks.
    std::erase_if(drawn, [&](const Shape* one) { return !m_shapes.contains(one->id()); });
    // Goes through a copy, because the loop adds to moving, which could invalidate its iterators.
    for (const Shape* text : std::vector(moving))
        for (Shape* mark : marksBeside(*text, drawn)) // which are level with it
            if (std::ranges::find(moving, mark) == moving.end())
                moving.push_back(mark);
    std::vector<QRectF> others, pictures;
    // What stays where it is. A leaf of a group is looked up by its shape at the top level, since
    // that is what moves.
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        const QRectF place = placeOf(leaf->api());
        if (!isShown(leaf->api()) || place.isEmpty() ||
            std::ranges::find(moving, &getTopLevelShape(leaf)->api()) != moving.end())
            continue;
        others.push_back(place);
        if (leaf->isPicture())
            pictures.push_back(place);
    }
    const QRectF page({}, slide.size());
    for (Shape* shape : moving) {
        const QRectF words = placeOf(*shape), moved = words.translated(by);
        // A picture that holds the words entirely may stay behind them, but one that they only
        // partly overlap stops the move.
        const auto meetsPart = [&](const QRectF& picture) { // of a logo, say, whose letters are there or not
            return picture.intersects(words) && !picture.contains(words);
        };
        if (!page.contains(moved) || std::ranges::any_of(pictures, meetsPart))
            return false;
        // No frame has been changed so far, so a refusal leaves the group as it was.
        if (meetsMore(others, moved, words))
            return edge == Top && isAlone && shrink(*moving.front(), bands, others);
    }
    for (Shape* shape : moving)
        shape->setFrame(shape->frame().translated(by));
    return !moving.empty();
}

void EdgeBands::keepOff(_Slide& slide) const
{
    // Each edge measures anew and sees what the one before has moved. The result is not used: an
    // edge without room does not keep the next from its turn.
    for (const Edge edge : {Top, Left, Bottom})
        move(slide, edge);
}
