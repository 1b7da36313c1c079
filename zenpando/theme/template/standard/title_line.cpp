/*
 * Turns a title that was set in several boxes on one line into a single text, and takes away blank
 * lines that push a title's words onto another text. For the joining, piecesOfLine collects boxes
 * and strokes level with the title, joined cuts them down to the unbroken run around it, and
 * standOnBar can still call it off. joinTexts then writes the run into the title's own body, after
 * which the title takes the room of the whole run and the other pieces are removed. The limits for
 * sizes and gaps are multiples of the title's first letter, so they grow with it.
 */
#include "zenpando/theme/template/standard/title_line.h"

#include "host/animation/timeline.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/theme/template/slide/leftovers.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace theme_template
{

namespace
{

struct Piece {
    Shape* shape;
    QRectF rect; // of the words, or of a stroke
    bool isStroke;
};

// What comes with the title may as well be a part of it.
bool waitsForClick(_Slide& slide, const Shape& shape)
{
    return std::ranges::any_of(slide.timeline().mainSequence().effects(), [&](const AnimationEffect* effect) {
        return effect->target() == &shape && effect->triggerType() == animation::Trigger::OnClick;
    });
}

// With letters of 40 points a stroke is less than 10 wide and between about 13.3 and 80 high,
// which leaves out wide rules and tall dividers.
bool isStroke(Shape& shape, double size)
{
    const QRectF frame = shape.frame();
    return !shape.drawing().isGroup() && !shape.drawing().isPicture() && !shape.drawing().hasText() &&
           frame.width() < size / 4 && frame.height() > size / 3 && frame.height() < 2 * size;
}

bool isLineOfTitle(Shape& shape, double size)
{
    // Beside a title of 40 points, texts from 24 to 68 points pass, judged by their first
    // character alone.
    constexpr double smallest = 0.6, largest = 1.7; // beside the title's letters
    if (!isPlainTextShape(&shape) || shape.rotation() != 0 || shape.textFrame().textRange().lineCount() != 1)
        return false;
    const double own = shape.textFrame().textRange().characters(0, 1).font().size();
    return own >= smallest * size && own <= largest * size;
}

// What stands level with the title, from the left.
std::vector<Piece> piecesOfLine(_Slide& slide, Shape& title, double size)
{
    // The title goes in first because its middle is read from the front; the sort at the end may
    // move it.
    std::vector<Piece> pieces{{&title, seenRect(title), false}};
    const double middle = pieces.front().rect.center().y();
    for (Shape* shape : slide.shapes().range()) {
        // The title is in the list already, and its empty rectangle makes the next test skip it.
        const QRectF rect = shape == &title ? QRectF() : seenRect(*shape);
        if (rect.isEmpty() || std::abs(rect.center().y() - middle) > size / 2 || shape->hasLink() ||
            waitsForClick(slide, *shape))
            continue;
        if (const bool stroke = isStroke(*shape, size); stroke || isLineOfTitle(*shape, size))
            pieces.push_back({shape, rect, stroke});
    }
    std::ranges::sort(pieces, {}, [](const Piece& piece) { return piece.rect.left(); });
    return pieces;
}

// Those that follow each other closely around the title. A stroke before the first text is an ornament, one behind the
// last is left from a further piece.
std::vector<Piece> joined(const std::vector<Piece>& line, const Shape& title, double size)
{
    const auto belongs = [size](const Piece& left, const Piece& right) {
        const double gap = right.rect.left() - left.rect.right();
        // At 40 points two texts may overlap by less than 20 and stand less than 48 apart; where
        // one of the two is a stroke, less than 72.
        return gap > -size / 2 && gap < (left.isStroke || right.isStroke ? 1.8 : 1.2) * size;
    };
    // The title is sure to be found, as piecesOfLine puts it in. Both walks start from it and stop
    // at the first gap that is too wide.
    const auto own = std::ranges::find(line, &title, &Piece::shape);
    auto first = own;
    auto last = own;
    while (first != line.begin() && belongs(first[-1], *first))
        --first;
    while (last + 1 != line.end() && belongs(*last, last[1]))
        ++last;
    // Ends at the title at the latest, since that is no stroke. A stroke at the other end stays in
    // the run, so that it is removed with the pieces.
    while (first->isStroke)
        ++first;
    return {first, last + 1};
}

// Drawn on the slide itself for these pieces, it stays, and so do they.
bool standOnBar(const std::vector<Piece>& pieces, _Slide& slide, double size)
{
    constexpr double highest = 3; // beside the letters
    // The run is sorted, so two points at its ends, on the height of the first piece, tell whether
    // one bar spans all of it.
    const double left = pieces.front().rect.left(), right = pieces.back().rect.right();
    const double middle = pieces.front().rect.center().y();
    return std::ranges::any_of(collectSlideShapes(slide.shapes(), Collect::Leaves), [&](drawing::AbstractShape* leaf) {
        const QRectF bar = leaf->api().frame();
        return leaf->api().fill() && !leaf->hasText() && !leaf->isPicture() && isShown(leaf->api()) &&
               bar.height() < highest * size && bar.contains({left, middle}) && bar.contains({right, middle});
    });
}

int lengthOfWords(const text::TextBody& body)
{
    // The last character that the body counts is left out here, and joinTexts keeps it, too.
    // Blanks at the end do not count either: "Costs  " gives 5, and blanks alone give 0.
    const QString text = body.text(0, body.length() - 1);
    return int(std::find_if_not(text.rbegin(), text.rend(), [](QChar c) { return c.isSpace(); }).base() - text.begin());
}

// Take "Analysis", a stroke and the title "Costs". The first text is copied to 0 and `at` becomes
// 8, " | " goes in there and `at` becomes 11, and the title's own five letters are passed over,
// which gives 16. A separator waits in `between` until a text follows, so none is put at the start
// or the end.
HRESULT joinTexts(const std::vector<Piece>& pieces, text::TextBody& body)
{
    const int ownLength = lengthOfWords(body); // pieces are put in on both sides
    HRESULT code = S_OK;
    int at = 0;
    QString between;
    for (const Piece& piece : pieces) {
        if (piece.isStroke) {
            between = QStringLiteral(" | ");
            continue;
        }
        const text::TextBody& source = *piece.shape->drawing().textBody();
        const int length = &source == &body ? ownLength : lengthOfWords(source);
        if (!between.isEmpty())
            code = body.insert(at, between);
        at += between.size();
        if (succeeded(code) && &source != &body)
            code = body.insertCopy(at, source, {0, length});
        if (failed(code))
            return code;
        at += length;
        between = QStringLiteral(" ");
    }
    // Behind `at` now lie the title's own trailing blanks, which pieces inserted after its words
    // have pushed to the end.
    const int rest = body.length() - 1 - at;
    return rest > 0 ? body.remove(at, rest) : S_OK;
}

} // namespace

void joinTitleLine(_Slide& slide, Shape& title)
{
    const double size = title.drawing().textBody() ? getShapeTextRange(&title).characters(0, 1).font().size() : 0;
    if (size <= 0 || title.parentGroup() || !isLineOfTitle(title, size))
        return;
    const std::vector<Piece> pieces = joined(piecesOfLine(slide, title, size), title, size);
    if (pieces.size() < 2 || standOnBar(pieces, slide, size))
        return;
    // The pieces go last because joinTexts reads their bodies, and the frames are united while all
    // of them still exist.
    slide.presentation().transactionTool().change([&] {
        QRectF frame;
        for (const Piece& piece : pieces)
            frame |= piece.shape->frame();
        HRESULT code = joinTexts(pieces, *title.drawing().textBody());
        if (succeeded(code))
            code = title.setFrame(frame);
        for (const Piece& piece : pieces)
            if (succeeded(code) && piece.shape != &title)
                code = piece.shape->remove();
        return code;
    });
}

void dropLinesAboveTitle(_Slide& slide)
{
    Shape* title = titlePlaceholderOf(slide.shapes());
    if (!title || !title->drawing().hasText() || title->drawing().isEquation())
        return;
    const QString text = title->drawing().textBody()->text();
    const auto isBlank = [](QChar c) { return c.isSpace(); };
    const auto words = std::ranges::find_if_not(text, isBlank);
    const auto isBreak = [](QChar c) { return c == QChar::CarriageReturn || c == QChar(0x000B); };
    // Searches backwards from the first word. With two carriage returns, two blanks and "Harvest",
    // the base of the result is at 2, so the two breaks go and the indent stays.
    const auto lastBreak = std::find_if(std::make_reverse_iterator(words), text.rend(), isBreak);
    const QRectF place = shapeWordBounds(*title);
    const auto isUnderWords = [&](const drawing::AbstractShape* leaf) {
        return &leaf->api() != title && leaf->hasText() && isShown(leaf->api()) &&
               shapeWordBounds(leaf->api()).intersects(place);
    };
    if (lastBreak != text.rend() &&
        std::ranges::any_of(collectSlideShapes(slide.shapes(), Collect::Leaves), isUnderWords))
        title->textFrame().textRange().characters(0, int(lastBreak.base() - text.begin())).remove();
}

} // namespace theme_template
