/*
 * Adjusts the texts of a slide to the fonts and places of a new theme. Before the change, texts
 * with spare room get their frame modes, and the feet of texts outside placeholders are noted.
 * Afterwards texts are laid out anew, words are kept whole and frames that reach too low are cut,
 * with the noted feet as the limit.
 */
#include "zenpando/theme/template/slide/text_fitting.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "zenpando/beautify/apply/memory/words/regained_sizes.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/theme/template/slide/leftovers.h"

#include <QRegularExpression>

#include <algorithm>
#include <map>

using namespace BEAUTIFYDOCUMENT;

namespace theme_template
{

namespace
{

std::vector<Shape*> textsOf(_Slide& slide)
{
    std::vector<Shape*> texts;
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (leaf->hasText() && leaf->textBody() && !isHeaderOrFooter(leaf->api()))
            texts.push_back(&leaf->api());
    return texts;
}

void keepOnSlide(Shape& shape, double formerFoot)
{
    const double height = shape.page().size().height();
    // On a page 540 points high the limit lies between 513 and 540. A text that reached 530 may do
    // so again, one that reached 600 is held at 540, and one without a noted foot comes with 0 and
    // is held at 513.
    const double lowest = std::clamp(formerFoot, 0.95 * height, height);
    const bool hasGrownOff = shape.textFrame().autoSize() == FitGrowShape && shape.frame().bottom() > height;
    if (shape.parentGroup() || shape.rotation() != 0 || shape.top() > 0.7 * height ||
        !(isPlainTextShape(&shape) || hasGrownOff) || seenRect(shape).bottom() <= lowest)
        return;
    if (shape.textFrame().autoSize() == FitNone) // a panel may have grown with them
        trimEmptyLastParagraphs(shape);
    QRectF frame = shape.frame();
    frame.setBottom(lowest);
    if (succeeded(setTextFrameModes(&shape)))
        shape.setFrame(frame);
}

// Below longer lines.
bool endsWithSingleWord(const QString& letters, const std::vector<text::TextSpan>& lines)
{
    constexpr double shorter = 0.5;
    if (lines.size() < 2)
        return false;
    const text::TextSpan& last = lines.back();
    const int longest = std::ranges::max_element(lines, {}, &text::TextSpan::length)->length;
    // After a line of 20 letters, a last line of 6 without a blank counts and one of 10 doesn't.
    // In scripts that set no blanks between words, the length alone decides.
    return last.length < shorter * longest && !letters.mid(last.start, last.length).contains(QLatin1Char(' '));
}

} // namespace

void fitShapeTextToBoxes(_Slide& slide)
{
    for (Shape* shape : textsOf(slide)) {
        QRectF room;
        QRectF taken;
        if (getTextBodyRects(&shape->drawing(), &room, &taken) && room.width() > taken.width() &&
            room.height() > taken.height())
            setTextFrameModes(shape);
    }
}

TextFeet textFeetOf(_Slide& slide)
{
    TextFeet feet;
    for (Shape* shape : textsOf(slide))
        if (!shape->isPlaceholder()) // these get other places
            feet.insert(shape->id(), std::max(shape->frame().bottom(), seenRect(*shape).bottom()));
    return feet;
}

void refitTexts(_Slide& slide, const TextFeet& before)
{
    for (Shape* shape : textsOf(slide)) {
        // The new fonts must be laid out before words are checked, and the foot is measured last,
        // since keeping words whole may change how low the text reaches.
        shape->drawing().textBody()->layoutNow();
        keepWordsWhole(*shape);
        keepOnSlide(*shape, before.value(shape->id()));
    }
}

HRESULT limitFontSize(Shape& shape, float largest)
{
    text::TextBody* body = shape.drawing().textBody();
    if (!body || largest <= 0)
        return S_FALSE;
    if (const HRESULT code = shape.textFrame().setAutoSize(FitNone); failed(code)) // sizes read as they are written
        return code;
    std::map<float, int> letters;
    for (int number = 0; number < body->runCount(); ++number)
        letters[Font(body, body->run(number).start, body->run(number).length).size()] += body->run(number).length;
    // The size with the most letters sets the factor for all: 100 letters at 24 and 10 at 40, with
    // a limit of 18, give 0.75, so the 40 becomes 30 and stays above the limit. Of sizes with
    // equally many letters the smallest counts.
    const auto usual = std::ranges::max_element(letters, {}, [](const auto& size) { return size.second; });
    return usual == letters.end() || usual->first <= largest
               ? S_FALSE
               : identify::layout::scaleShapeFonts(shape, largest / usual->first);
}

void keepTypedLines(Shape& title)
{
    constexpr double step = 0.95, smallest = 0.68, smallestForRest = 0.8, smallestForWord = 0.85;
    constexpr int longestRest = 2, longest = 120;
    static const QRegularExpression blanks(QStringLiteral("(?<=^|[\\r\\v])[ \\x{3000}]+|[ \\x{3000}]+(?=[\\r\\v])|"
                                                          "(?<=\\r)\\s*\\r"));
    text::TextBody& body = *title.drawing().textBody();
    if (!title.drawing().hasText() || body.length() > longest)
        return;
    trimEmptyLastParagraphs(title);
    // Positions shift with each removal, so the text is searched anew every time. A removal that
    // leaves the length as it was would be found again without end, hence the return.
    for (QRegularExpressionMatch found; (found = blanks.match(body.text())).hasMatch();)
        if (const int before = body.length();
            failed(body.remove(found.capturedStart(), found.capturedLength())) || body.length() >= before)
            return;
    body.layoutNow();
    const std::vector<text::TextSpan> lines = linesWithWords(body);
    const int typed = body.text().trimmed().count(QRegularExpression(QStringLiteral("[\\r\\v]+"))) + 1;
    // A short line counts where the one before it broke without a blank, inside a word or in a
    // script that has none. One that the user typed follows a break and doesn't count.
    const bool hasRest = std::ranges::any_of(lines, [&](const text::TextSpan& line) {
        return line.length <= longestRest && line.start > 0 && !body.text().at(line.start - 1).isSpace();
    });
    const bool hasSingleWord = endsWithSingleWord(body.text(), lines);
    if (std::ssize(lines) <= typed || (typed == 1 && !hasRest && !hasSingleWord))
        return;
    // In steps of 0.95 this allows seven tries down to 0.698 for several typed lines, four down to
    // 0.815 for a rest, and three down to 0.857 for a single word.
    const double least = typed > 1 ? smallest : hasRest ? smallestForRest : smallestForWord;
    double best = 1;
    title.presentation().transactionTool().change([&] {
        size_t fewest = lines.size();
        for (double scale = step; scale >= least; scale *= step) {
            if (failed(identify::layout::scaleShapeFonts(title, step)) || failed(body.layoutNow()))
                break;
            // Only a smaller count replaces the best, so the largest letters with the fewest lines
            // win: if three lines become 3, 2 and 2 in the first steps, 0.9025 is kept.
            if (const size_t count = linesWithWords(body).size(); count < fewest) {
                fewest = count;
                best = scale;
            }
        }
        return E_FAIL; // it was only tried
    });
    if (best < 1)
        identify::layout::scaleShapeFonts(title, best);
}

void trimEmptyLastParagraphs(Shape& shape)
{
    static const QRegularExpression blankEnd(QStringLiteral("\r\\s+\\z"));
    text::TextBody* body = shape.drawing().textBody();
    const int start = body ? body->text().indexOf(blankEnd) : -1;
    // One character stays as the end of the text: six letters and three breaks match at 6 of 9,
    // and two breaks go. A text of nothing but breaks matches at 0 and is left alone.
    if (start > 0)
        body->remove(start, body->length() - 1 - start);
}

} // namespace theme_template
