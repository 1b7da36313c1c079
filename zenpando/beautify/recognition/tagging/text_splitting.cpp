/*
 * Splits one text box by duplicating the shape for each piece and cutting every duplicate down to
 * its own text, then cutting down or removing the shape itself. Spans are character offsets into
 * the whole text, and they stay valid because the shape keeps its full text until the last copy is
 * made. The checks of shape, ranges, rest and overlaps come before the first change. The changes
 * run inside one call of the transaction tool, where a failing code from a step ends the work and
 * makes the answer empty.
 */
#include "zenpando/beautify/recognition/tagging/text_splitting.h"

#include "zenpando/document/shapes/shape_geometry.h"

#include "host/animation/timeline.h"
#include "host/document/fillformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/transactiontool.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textlayout.h"

#include <algorithm>

using text::TextBody;
using text::TextSpan;

namespace beautify_ai_recognize
{

namespace
{

constexpr QChar lineBreak(0x000B);

int endOf(const TextSpan& span)
{
    return span.start + span.length;
}

// Spans are half open, so {0, 3} and {3, 2} only touch and don't overlap. An empty span doesn't
// overlap itself, which splitTextShape uses to find empty parts.
bool overlap(const TextSpan& one, const TextSpan& other)
{
    return one.start < endOf(other) && other.start < endOf(one);
}

bool isLineEnd(QChar letter)
{
    return letter == QChar::CarriageReturn || letter == lineBreak;
}

bool canBeSplit(Shape& shape)
{
    constexpr int horizontal = 1;
    // These states have more than two values, so each is compared with the one that is wanted; a
    // mixed state is refused too.
    const bool isBare = shape.textFrame().hasText() == TriTrue && shape.fillFormat().visible() == TriFalse &&
                        shape.lineFormat().visible() == TriFalse;
    // A page that is no slide fails the cast and is refused, as the timeline is asked of the
    // slide.
    auto* slide = dynamic_cast<_Slide*>(&shape.page());
    return slide && isBare && !shape.parentGroup() && shape.rotation() == 0 && shape.verticalFlip() != TriTrue &&
           shape.textFrame().orientation() == horizontal && shape.textFrame().columnCount() <= 1 &&
           !shape.drawing().isEquation() && !slide->timeline().animates(shape.id());
}

// With the blanks and typed signs beside it on its lines, and without line ends at its two sides.
TextSpan toLineEdges(const QString& whole, const TextSpan& span, const std::vector<TextSpan>& others)
{
    // Growth stops at the ends of the text, at a line end and at a character of another part. In
    // "Name: Ada" with the piece {6, 3}, the rest {0, 4} grows over the colon and the blank to {0,
    // 6}.
    const auto isFree = [&](int at) {
        return at >= 0 && at < whole.size() && !isLineEnd(whole[at]) &&
               std::ranges::none_of(others, [&](const TextSpan& other) {
                   return overlap(other, {at, 1});
               });
    };
    int start = span.start, end = endOf(span);
    while (isFree(start - 1))
        --start;
    while (isFree(end))
        ++end;
    return {start, end - start};
}

TextSpan withoutLineEnds(const QString& whole, const TextSpan& span)
{
    // A piece may reach one past the text, so its end is cut back first. In "One\rTwo" the piece
    // {3, 5} becomes {4, 3}. A piece of line ends alone becomes empty, and splitTextShape refuses
    // it.
    int start = span.start, end = std::min(endOf(span), whole.size());
    while (start < end && isLineEnd(whole[start]))
        ++start;
    while (end > start && isLineEnd(whole[end - 1]))
        --end;
    return {start, end - start};
}

QRectF placeOf(const Shape& shape, const TextSpan& span)
{
    return BEAUTIFYDOCUMENT::boundsOf(shape.textFrame().textRange().characters(span.start, span.length));
}

// How many entries of the paragraph's list stand before the first paragraph that stays.
int entriesBefore(const TextBody& body, int paragraph, int first)
{
    const auto listOf = [](const text::PropertySet& format) {
        return std::tuple(format.level(), format.bulletKind(), format.get(text::BulletListIndex));
    };
    const text::PropertySet own = body.paragraphProperties(body.paragraph(paragraph).start);
    int count = 0;
    for (int number = paragraph - 1; number >= 0; --number) {
        const text::PropertySet other = body.paragraphProperties(body.paragraph(number).start);
        // Deeper entries and empty paragraphs, which hold only their end, neither count nor
        // interrupt the list.
        if (other.level() > own.level() || body.paragraph(number).length == 1)
            continue;
        // At the same or a higher level, another kind of list ends the search.
        if (listOf(other) != listOf(own))
            break;
        // Only paragraphs that will be removed count. With five entries kept from index 2 on,
        // index 2 and index 3 both get 2, so the entries of one list share one start number.
        count += number < first;
    }
    return count;
}

// Has to run before removeAllBut, since it counts paragraphs that are deleted there. The kept span
// must not be empty.
HRESULT keepNumbers(TextBody& body, const TextSpan& kept)
{
    const int first = body.paragraphAt(kept.start);
    // Goes upwards, so that entriesBefore, which looks at the paragraphs above, still reads
    // formats that are unchanged here.
    for (int number = body.paragraphAt(endOf(kept) - 1); number >= first; --number) {
        const TextSpan paragraph = body.paragraph(number);
        const text::PropertySet format = body.paragraphProperties(paragraph.start);
        const int before = format.bulletKind() == BulletNumbered ? entriesBefore(body, number, first) : 0;
        if (before == 0)
            continue;
        text::PropertySet counted(text::PropertySet::Kind::Paragraph);
        counted.setBulletKind(BulletNumbered);
        counted.set(text::BulletNumberingStyle, format.get(text::BulletNumberingStyle));
        // A start below 1 is taken as 1: with two removed entries the list then starts at 3.
        counted.set(text::BulletStartNumber, std::max(1, format.get(text::BulletStartNumber)) + before);
        if (const HRESULT code = body.apply(counted, paragraph.start, paragraph.length); failed(code))
            return code;
    }
    return S_OK;
}

// Letters that were shrunk to fit would grow in a box with less text.
HRESULT stopFitting(TextBody& body)
{
    // The sizes are gathered while the text is still fitted, and written back once fitting is off.
    // At full scale the list stays empty.
    std::vector<std::pair<TextSpan, float>> shown;
    for (int number = 0; body.shownFontScale() < 1 && number < body.runCount(); ++number)
        shown.emplace_back(body.run(number), Font(&body, body.run(number).start, body.run(number).length).size());
    HRESULT code = TextFrame(&body).setAutoSize(FitNone);
    for (const auto& [run, size] : shown)
        if (succeeded(code) && size > 0)
            code = Font(&body, run.start, run.length).setSize(size);
    return code;
}

// A paragraph keeps its format only when those before it go whole.
HRESULT removeAllBut(TextBody& body, const TextSpan& kept)
{
    // The tail goes first, because removing the head would shift the offsets of the kept span. The
    // body's last character is spared.
    if (const HRESULT code = body.remove(endOf(kept), body.length() - 1 - endOf(kept)); failed(code))
        return code;
    const int paragraph = body.paragraph(body.paragraphAt(kept.start)).start;
    // Read before the head is removed, while this offset still points at the paragraph in which
    // the kept text starts.
    const text::PropertySet format = body.paragraphProperties(paragraph);
    if (const HRESULT code = body.remove(0, kept.start); failed(code))
        return code;
    constexpr int clearMissingValues = 2;
    text::PropertySet first = format;
    if (paragraph < kept.start) { // the middle of a paragraph has no bullet
        first.setBulletKind(BulletNone);
        first.set(text::FirstLineIndent, 0);
    }
    return body.apply(first, 0, body.paragraph(0).length, clearMissingValues);
}

HRESULT cutDownTo(Shape& shape, const TextSpan& kept, const QRectF& place)
{
    TextFrame frame = shape.textFrame();
    TextBody& body = *frame.body();
    const QRectF whole = shape.frame();
    // Sizes and numbers depend on the whole text, so both are settled before anything is removed.
    // Anchoring at the top keeps the lines in place when the height changes below.
    if (failed(stopFitting(body)) || failed(keepNumbers(body, kept)) || failed(removeAllBut(body, kept)) ||
        failed(frame.setAnchor(AnchorTop)))
        return E_FAIL;
    constexpr double unseen = 1.5; // points
    // After the removal the kept text starts at 0, whatever its offset was.
    const double lines = placeOf(shape, {0, kept.length}).height();
    if (body.layout().lineCount() > 1 && std::abs(lines - place.height()) > unseen)
        return E_FAIL; // they wrap or stand otherwise now
    // The width stays, so the lines keep their room to wrap in; only the height follows the text.
    const double height = lines + frame.marginTop() + frame.marginBottom();
    if (const HRESULT code = shape.setFrame({whole.topLeft(), QSizeF(whole.width(), height)}); failed(code))
        return code;
    // Measured again after the resize. If the letters should start at (100, 200) and now start at
    // (100, 180), the shape moves down by 20.
    return shape.setFrame(shape.frame().translated(place.topLeft() - placeOf(shape, {0, kept.length}).topLeft()));
}

// The place is measured on the source shape, which must still hold its whole text. Null makes
// splitTextShape fail the whole change.
Shape* copyOfPiece(Shape& shape, const TextSpan& piece, int zOrder)
{
    Shape* copy = shape.duplicate();
    const bool isMade = copy && succeeded(copy->detachPlaceholder()) && succeeded(copy->setZOrderPosition(zOrder)) &&
                        succeeded(cutDownTo(*copy, piece, placeOf(shape, piece)));
    return isMade ? copy : nullptr;
}

} // namespace

// The answer is one span, so it may enclose pieces. In "A, B, C" with the piece {3, 1} it is {0,
// 7}, which splitTextShape refuses as an overlap.
TextSpan restOfText(const QString& whole, const std::vector<TextSpan>& pieces)
{
    static const QString separators = QStringLiteral(",;:|/·，；：、｜");
    int start = -1, end = -1;
    for (int at = 0; at < whole.size(); ++at) {
        if (whole[at].isSpace() || separators.contains(whole[at]) ||
            std::ranges::any_of(pieces, [&](const TextSpan& piece) {
                return overlap(piece, {at, 1});
            }))
            continue;
        start = start < 0 ? at : start;
        end = at + 1;
    }
    return start < 0 ? TextSpan() : TextSpan{start, end - start};
}

std::vector<Shape*> splitTextShape(Shape& shape, const std::vector<TextSpan>& pieces)
{
    if (pieces.empty() || !canBeSplit(shape))
        return {};
    const QString whole = shape.textFrame().textRange().text();
    std::vector<TextSpan> parts;
    for (const TextSpan& piece : pieces) {
        // Subtracting the start avoids a sum that could overflow. The extra 1 admits the end of
        // the last paragraph.
        if (piece.start < 0 || piece.length <= 0 || piece.length > whole.size() + 1 - piece.start)
            return {};
        parts.push_back(withoutLineEnds(whole, piece));
    }
    const TextSpan rest = restOfText(whole, parts);
    // The rest goes last, so parts[i] still belongs to pieces[i] and parts.back() is what the
    // shape keeps.
    if (rest.length > 0)
        parts.push_back(toLineEdges(whole, rest, parts));
    // A count of 0 means an empty part, and 2 or more means that parts share characters.
    for (const TextSpan& part : parts) // one that isn't empty overlaps itself
        if (std::ranges::count_if(parts, [&](const TextSpan& other) { return overlap(part, other); }) != 1)
            return {};

    std::vector<Shape*> copies;
    const HRESULT code = shape.presentation().transactionTool().change([&] {
        for (size_t i = 0; i < pieces.size(); ++i) {
            // Copies stack directly above the shape in the order of the pieces: at position 4 it
            // gets copies at 5, 6 and so on.
            copies.push_back(copyOfPiece(shape, parts[i], shape.zOrderPosition() + int(i) + 1));
            if (!copies.back())
                return HRESULT(E_FAIL);
        }
        return rest.length > 0 ? cutDownTo(shape, parts.back(), placeOf(shape, parts.back())) : shape.remove();
    });
    return failed(code) ? std::vector<Shape*>() : copies;
}

} // namespace beautify_ai_recognize
