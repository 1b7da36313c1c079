/*
 * Moves a cover's words down until they end where they ended before the new look, if the title was
 * the lowest text then and still is. The strip they would go through must be free, apart from the
 * rules of the look, which go with them. Lines that had wrapped may then take the title's width,
 * and are lifted if they come too near to it. If the words are not clear of other things at the
 * end, the whole move is undone.
 */
#include "zenpando/beautify/apply/memory/covers/title_at_foot.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

Shape* titleBelowLines(const std::vector<Shape*>& texts)
{
    const auto lowest =
        std::ranges::max_element(texts, {}, [](const Shape* text) { return shapeWordBounds(*text).top(); });
    // The count is asked first, so that the end iterator of an empty list is not read.
    return texts.size() > 1 && (*lowest)->isTitle() ? *lowest : nullptr;
}

// Beside a picture they had less room.
void takeWidthOf(const Shape& title, Shape& lines, _Slide& slide)
{
    const QRectF frame = lines.frame(), words = shapeWordBounds(lines);
    const int count = lines.textFrame().textRange().lineCount();
    // More lines than paragraphs means that some paragraph wraps; without that, a wider frame
    // would gain nothing.
    if (title.width() <= frame.width() || count <= lines.textFrame().textRange().paragraphCount())
        return;
    slide.presentation().transactionTool().change([&] {
        const HRESULT code = lines.setFrame({frame.left(), frame.top(), title.width(), frame.height()});
        lines.drawing().textBody()->layoutNow();
        // Fewer lines end higher in the same frame. Words that ended at 200 and now end at 180 go
        // down by 20, so the distance to the title stays.
        lines.setTop(lines.top() + float(words.bottom() - shapeWordBounds(lines).bottom()));
        const bool isBetter = lines.textFrame().textRange().lineCount() < count;
        // A frame that saves no line or runs into something is given up by this inner step alone;
        // the move around it goes on.
        return !failed(code) && !(isBetter && isFreeOnCover(shapeWordBounds(lines), lines, {&lines})) ? E_FAIL : code;
    });
}

// In its large letters it would stick to them.
void liftOff(const Shape& title, const std::vector<Shape*>& texts)
{
    constexpr double air = 0.25; // of its letters
    const double top =
        shapeWordBounds(title).top() - air * title.textFrame().textRange().characters(0, 1).font().size();
    double lowest = 0;
    for (const Shape* text : texts)
        if (text != &title)
            lowest = std::max(lowest, shapeWordBounds(*text).bottom());
    // All lines go up by the same amount and keep their distances. With a title of 40 points whose
    // words start at 400, the limit is 390; lines that end at 395 rise by 5.
    for (Shape* text : texts)
        if (text != &title && lowest > top)
            text->setTop(text->top() - float(lowest - top));
}

} // namespace

void lowerTitleToFoot(_Slide& former, _Slide& now)
{
    constexpr double least = 0.1; // of the page's height
    const CoverWords cover(now), before(former);
    const Shape* title = titleBelowLines(cover.texts());
    if (!title || !titleBelowLines(before.texts()))
        return;
    const QRectF words = cover.place();
    const double way = before.place().bottom() - words.bottom();
    const std::vector<Shape*> rules = rulesBelow(*title, former, now);
    // On a page 540 high, a way of less than 54 is left alone, and so is a negative one, where the
    // words already end lower than they did.
    if (way < least * now.size().height() ||
        !isFreeOnCover({words.left(), words.bottom() + 1, words.width(), way}, *title, rules))
        return;
    now.presentation().transactionTool().change([&] {
        for (Shape* rule : rules)
            rule->setTop(rule->top() + float(way));
        const CoverWords lowered(now);
        const HRESULT code = lowered.move(way);
        if (failed(code))
            return code;
        for (Shape* text : cover.texts())
            if (text != title)
                takeWidthOf(*title, *text, now);
        // Noted after the frames were widened and before the lift, so that the last check judges
        // the lift against these places.
        const std::vector<PlacedWords> places = lowered.places();
        liftOff(*title, cover.texts());
        return lowered.isClear(places) ? S_OK : E_FAIL;
    });
}
