/*
 * Gives the title of a cover the line breaks that suit its former slide. regainTitleLine handles
 * one that stood on a single line and is broken now: it widens the frame, or else shrinks the
 * letters until two lines are enough. keepAirBesideTitle handles one that now runs close to a
 * shape without text, by narrowing the frame or moving the words back to the left. Attempts run
 * inside a transaction and report E_FAIL if the line count or the comparison with the places noted
 * beforehand doesn't come out right.
 */
#include "zenpando/beautify/apply/memory/covers/regained_title.h"

#include "zenpando/beautify/apply/memory/covers/cover_words.h"
#include "zenpando/beautify/apply/memory/titles_of_deck.h"
#include "zenpando/beautify/apply/memory/words/seencontent.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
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

static Shape* titleOf(const std::vector<Shape*>& texts)
{
    const auto title = std::ranges::find_if(texts, &Shape::isTitle);
    return title == texts.end() ? nullptr : *title;
}

static int lineCount(const Shape& shape) // as it is seen: the former slide may be the user's own
{
    return shape.drawing().hasText() ? int(linesWithWords(*shape.drawing().textBody()).size()) : 0;
}

// Its words stay where they begin, or about their middle.
static QRectF widestFrame(const Shape& title)
{
    constexpr double rim = 0.06; // of the page
    const double width = title.page().size().width(), left = rim * width, right = width - left;
    const int alignment = title.textFrame().textRange().paragraphFormat().alignment();
    QRectF frame = title.frame();
    if (alignment == AlignCenter) {
        const double half = std::min(frame.center().x() - left, right - frame.center().x());
        return frame.adjusted(-std::max(0.0, half - frame.width() / 2), 0, std::max(0.0, half - frame.width() / 2), 0);
    }
    if (alignment == AlignRight)
        frame.setLeft(std::min(frame.left(), left));
    else
        frame.setRight(std::max(frame.right(), right));
    return frame;
}

static double sizeOf(const Shape& shape)
{
    return shape.textFrame().textRange().characters(0, 1).font().size();
}

// In the look's large letters it takes more, and needn't be larger than it was.
static HRESULT takeTwoLines(Shape& title, double formerSize)
{
    constexpr double step = 0.95;
    while (lineCount(title) > 2) {
        // Looks one step ahead, so the letters don't fall below their former size. From 60 with a
        // former 50 it tries 57, 54.15 and 51.44, and gives up before 48.87.
        if (step * sizeOf(title) < formerSize)
            return E_FAIL;
        if (const HRESULT code = identify::layout::scaleShapeFonts(title, step); failed(code))
            return code;
        // The next line count reads the layout, which has to know the new size first.
        title.drawing().textBody()->layoutNow();
    }
    return S_OK;
}

void regainTitleLine(_Slide& former, _Slide& now)
{
    const Shape* before = titleOf(textsOfCover(former));
    const CoverWords cover(now);
    Shape* title = titleOf(cover.texts());
    if (title)
        title->drawing().textBody()->layoutNow();
    // Spaces and manual breaks don't matter in the comparison of the words, since simplified()
    // turns each run of them into one space.
    if (!before || !title || lineCount(*before) > 1 || lineCount(*title) < 2 ||
        before->textFrame().textRange().text().simplified() != title->textFrame().textRange().text().simplified())
        return;
    const HRESULT widened = now.presentation().transactionTool().change([&] {
        const std::vector<PlacedWords> places = cover.places();
        const HRESULT code = title->setFrame(widestFrame(*title));
        return !failed(code) && lineCount(*title) == 1 && cover.isClear(places) ? S_OK : E_FAIL;
    });
    // Two lines are accepted as they are; the letters shrink only for three or more.
    if (failed(widened) && lineCount(*title) > 2)
        now.presentation().transactionTool().change([&] { return takeTwoLines(*title, sizeOf(*before)); });
}

// Where that stands beside the words, up to which they may run.
static double edgeOfPhotoBeside(const Shape& title, double least)
{
    const QRectF words = shapeWordBounds(title);
    // Where nothing is nearer, this distance itself is returned, which the caller takes as enough
    // air. Any shown shape without text counts, not just pictures, if it begins right of the words
    // and shares some of their height.
    double edge = words.right() + least;
    for (Shape* shape : title.page().shapes().range())
        if (const QRectF other = seenFrame(*shape); isShown(*shape) && !shape->drawing().hasText() &&
                                                    other.left() > words.right() && other.top() < words.bottom() &&
                                                    other.bottom() > words.top())
            edge = std::min(edge, other.left());
    return edge;
}

// To where it began, with the words and rules in line with it.
static HRESULT moveBackWithWords(const Shape& title, const Shape& before, _Slide& former)
{
    constexpr double nearly = 2; // points
    const double left = shapeWordBounds(title).left(), way = shapeWordBounds(before).left() - left;
    // A negative way leads to the left. A title that has moved less than 2 points to the right, or
    // stands in line with art, stays.
    if (way > -nearly || isInLineWithArt(title))
        return S_FALSE;
    const CoverWords cover(static_cast<_Slide&>(title.page()));
    const std::vector<PlacedWords> places = cover.places();
    for (Shape* shape : title.page().shapes().range()) {
        // Texts are compared by their words, as margins set these off from the frame, and other
        // shapes by the frame. Of those others, only ones that the former slide doesn't have move
        // along. The left edge was read before the loop, so it still holds once the title itself
        // has moved.
        const bool isText = std::ranges::find(cover.texts(), shape) != cover.texts().end();
        const bool isOfLook = !shape->isPlaceholder() && !former.shapes().findById(shape->id());
        if ((isText || isOfLook) &&
            std::abs((isText ? shapeWordBounds(*shape) : shape->frame()).left() - left) < nearly)
            shape->setLeft(shape->left() + float(way));
    }
    return cover.isClear(places) ? S_OK : E_FAIL;
}

// Users write them into plain text boxes, too.
static const Shape* formerTitle(const Shape& title, _Slide& former)
{
    const std::vector<Shape*> texts = textsOfCover(former);
    const auto wordsOf = [](const Shape* text) { return text->textFrame().textRange().text().simplified(); };
    // The same words come first, whatever shape they are in; the former title shape is the
    // fallback and may be missing.
    const auto same = std::ranges::find(texts, wordsOf(&title), wordsOf);
    return same == texts.end() ? titleOf(texts) : *same;
}

void keepAirBesideTitle(_Slide& former, _Slide& now)
{
    constexpr double least = 24; // points
    const CoverWords cover(now);
    Shape* title = titleOf(cover.texts());
    const Shape* before = title ? formerTitle(*title, former) : nullptr;
    if (!before || title->textFrame().textRange().paragraphFormat().alignment() != AlignLeft)
        return;
    const double edge = edgeOfPhotoBeside(*title, least);
    if (edge >= shapeWordBounds(*title).right() + least)
        return;
    now.presentation().transactionTool().change([&] {
        // With as many lines as before, narrowing would add one too many, so only the move back is
        // left.
        if (lineCount(*title) >= lineCount(*before))
            return moveBackWithWords(*title, *before, former);
        const std::vector<PlacedWords> places = cover.places();
        QRectF frame = title->frame();
        // With a photo at 560 the frame ends at 536 at most. Whether the words then need more
        // lines than before is checked after that.
        frame.setRight(std::min(frame.right(), edge - least));
        const HRESULT code = title->setFrame(frame);
        return !failed(code) && lineCount(*title) <= lineCount(*before) && cover.isClear(places) ? S_OK : E_FAIL;
    });
}
