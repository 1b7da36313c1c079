/*
 * Tries other arrangements of a lone text on the real shapes and measures what the text layout
 * makes of them. Both functions note how the text looked before, set trial frames inside a
 * transaction that ends with E_FAIL, and hand out only the frames they found. The layout measures
 * in twips and the frames in points, so heights are divided by 20 on the way. Room and places are
 * those of the words alone, and withMargins turns them into frames of shapes.
 */
#include "zenpando/beautify/apply/rearranging/lone_text.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "host/text/textstyle.h"
#include "zenpando/beautify/apply/memory/words/kept_lines.h"
#include "zenpando/beautify/apply/rearranging/blocks.h"
#include "zenpando/document/shapes/shape_text.h"

#include <algorithm>

namespace
{

constexpr double twipsPerPoint = 20;

// Of the page's height. Words that end above it leave the page crowded above and empty below.
constexpr double highestEnd = 0.58;

QRectF withMargins(const QRectF& words, const Shape& text)
{
    return words.marginsAdded(marginsOf(text));
}

struct Fitting {
    explicit Fitting(const Shape& text)
        : letters(text.drawing().textBody()->shownFontScale())
        , tightness(text.drawing().textBody()->frameStyle().lineReduction)
    {
    }
    double letters, tightness;
};

// In its present frame, in letters that are no smaller and lines that are no closer.
bool fits(const Shape& text, const Fitting& former)
{
    // The layout is brought up to date before anything is read, as it would otherwise describe the
    // former frame. With a former scale of 0.9 the letters need more than 0.895. Former letters
    // above full size need only be about full size now.
    constexpr double hair = 0.005, pixel = 15; // of the letters; twips
    text::TextBody& body = *text.drawing().textBody();
    body.layoutNow();
    const Fitting now(text);
    return now.letters > std::min(1.0, former.letters) - hair && now.tightness < former.tightness + hair &&
           body.textRectangle().height() <= body.outerRectangle().height() + pixel;
}

// The second column begins with a point like the first one, and both are about as long.
bool partsWell(const text::TextBody& body)
{
    constexpr double least = 0.3; // of the lines
    const text::TextLayout& layout = body.layout();
    for (int line = 1; line < layout.lineCount(); ++line) {
        // Lines go downwards within a column, so the first one that is higher than the line before
        // it begins the second column. If there is none, everything stands in one column and the
        // text isn't parted.
        if (layout.lineRectangle(line).top() >= layout.lineRectangle(line - 1).top())
            continue;
        const int start = layout.line(line).start;
        const text::PropertySet first = body.paragraphProperties(0), point = body.paragraphProperties(start);
        // The line has to be the start of its paragraph, or a point would be torn between the
        // columns. Of 10 lines, 4 and 6 are even enough, 2 and 8 are not.
        return body.paragraph(body.paragraphAt(start)).start == start &&
               point.get(text::OutlineLevel) == first.get(text::OutlineLevel) &&
               point.bulletKind() == first.bulletKind() &&
               std::min(line, layout.lineCount() - line) >= least * layout.lineCount();
    }
    return false;
}

double firstLineOf(const Shape& text) // its height, in points
{
    return text.drawing().textBody()->layout().lineRectangle(0).height() / twipsPerPoint;
}

int pointsIn(const text::TextBody& body)
{
    int count = 0;
    for (int number = 0; number < body.paragraphCount(); ++number)
        count += !body.isBlank(number);
    return count;
}

} // namespace

HRESULT ShapeFrame::setColumns(Shape& text) const
{
    constexpr double gap = 0.035; // of the page's width
    text::TextBody* body = text.drawing().textBody();
    if (!body)
        return E_FAIL;
    // Changes a copy of the present style, so that its other settings stay. On a page 960 wide the
    // gap is 33.6 points, or 672 twips.
    text::FrameStyle style = body->frameStyle();
    style.columns = columns;
    style.columnGap = gap * text.page().size().width() * twipsPerPoint;
    return body->setFrameStyle(style);
}

ShapeFrame inTwoColumns(Shape& text, const QRectF& room)
{
    constexpr int fewest = 5;
    constexpr double step = 6;
    constexpr double least = 0.5, most = 0.75; // of its height in one
    const text::TextBody& body = *text.drawing().textBody();
    if (text.textFrame().columnCount() > 1 || text.textFrame().autoSize() == FitGrowShape || pointsIn(body) < fewest ||
        body.paragraphProperties(0).get(text::RightToLeft) > 0)
        return {};
    // All of these are measured before the first trial frame is set, as they are what the trials
    // are compared with.
    const Fitting former(text);
    const double inOne = body.textRectangle().height() / twipsPerPoint;
    const int broken = BEAUTIFYDOCUMENT::brokenWordCount(text), whole = wholeParagraphCount(body);
    const bool isTorn = hasTornLine(body);
    ShapeFrame found;
    text.presentation().transactionTool().change([&] {
        ShapeFrame tried({room.topLeft(), QSizeF(room.width(), least * inOne)}, 2);
        text.setFrame(withMargins(tried, text));
        if (failed(tried.setColumns(text)))
            return E_FAIL;
        // A text 300 high in one column is tried at 150, 156 and so on up to 222, and the lowest
        // height that passes is kept. A room lower than half the text allows no trial at all.
        for (; found.isNull() && tried.height() <= std::min(room.height(), most * inOne);
             tried.setHeight(tried.height() + step)) {
            text.setFrame(withMargins(tried, text));
            // A torn line or broken words are accepted only as far as the text had them before.
            if (fits(text, former) && partsWell(body) && wholeParagraphCount(body) >= whole &&
                BEAUTIFYDOCUMENT::brokenWordCount(text) <= broken && (isTorn || !hasTornLine(body)))
                found = ShapeFrame(withMargins(tried, text), 2);
        }
        return E_FAIL; // this was a trial
    });
    // Also gives a null frame where nothing was found, as its bottom is 0. On a page 540 high the
    // frame has to reach down to 313.2.
    return found.bottom() < highestEnd * text.page().size().height() ? ShapeFrame() : found;
}

std::pair<ShapeFrame, ShapeFrame> besideEachOther(Shape& title, Shape& text, const QRectF& room, bool isFromRight)
{
    constexpr double shareOfTitle = 0.3, gap = 0.05; // of the room's width
    constexpr int mostLines = 2;
    // In a room 860 wide the title gets 258, the gap 43 and the text 559. From the right, both
    // keep their widths and change sides.
    QRectF head(room.topLeft(), QSizeF(shareOfTitle * room.width(), room.height()));
    QRectF words(room);
    words.setLeft(head.right() + gap * room.width());
    if (isFromRight) {
        head.moveRight(room.right());
        words.moveLeft(room.left());
    }
    std::pair<ShapeFrame, ShapeFrame> found;
    text.presentation().transactionTool().change([&] {
        const Fitting former[] = {Fitting(title), Fitting(text)};
        const int broken = BEAUTIFYDOCUMENT::brokenWordCount(text);
        title.setFrame(withMargins(head, title));
        text.setFrame(withMargins(words, text));
        // The title may have no broken word at all in its narrow part, the text no more than
        // before.
        if (!fits(title, former[0]) || !fits(text, former[1]) || BEAUTIFYDOCUMENT::brokenWordCount(title) > 0 ||
            BEAUTIFYDOCUMENT::brokenWordCount(text) > broken || title.textFrame().textRange().lineCount() > mostLines)
            return E_FAIL;
        // Up to here both were as high as the room. Now they end with their words, which the next
        // test needs to see whether the page stays empty below.
        for (auto [shape, place] : {std::pair(&title, &head), {&text, &words}})
            place->setHeight(shape->drawing().textBody()->textRectangle().height() / twipsPerPoint);
        if (words.bottom() < highestEnd * text.page().size().height())
            return E_FAIL;
        // Brings the middles of both first lines to one height: with lines of 40 and 24, the text
        // moves down by 8. Where the text has the higher line, nothing moves.
        words.translate(0, std::max(0.0, (firstLineOf(title) - firstLineOf(text)) / 2));
        found = {withMargins(head, title), withMargins(words, text)};
        return E_FAIL; // this was a trial
    });
    return found;
}
