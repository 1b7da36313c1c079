/*
 * Notes runs of two or more blanks in a slide's shown texts before its look changes, and settles
 * them afterwards. The constructor sorts what blanksOf finds: runs at which a line ended are
 * stored by the words before them, runs that lead a word to its place by shape and letter. Later
 * keepUnseen cuts the former down to one blank, and keepPlaces stretches or narrows the latter by
 * letter spacing. Both look for the blanks anew in the current layout. A text that keepUnseen
 * shortened no longer equals the stored letters, so keepPlaces passes it over.
 */
#include "zenpando/beautify/apply/memory/words/typed_blanks.h"

#include "zenpando/beautify/apply/memory/words/shown_paragraphs.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "host/text/textstyle.h"

#include <QRegularExpression>

#include <cmath>
#include <ranges>

using namespace BEAUTIFYDOCUMENT;

namespace
{

struct Blanks {
    text::TextSpan span;
    // Simplified, so that a run further ahead in the paragraph may shrink without spoiling the
    // match.
    QString before;
    // The letter before the blanks and the one after them are in different lines; never true for
    // blanks that open a paragraph.
    bool endLine;
};

std::vector<Blanks> blanksOf(const text::TextBody& body)
{
    // A run has to follow a visible letter or a paragraph's end and stand before a visible letter:
    // blanks that end a paragraph or open the whole text aren't found.
    static const QRegularExpression several(QStringLiteral("(?<=[\\S\\r]) {2,}(?=\\S)"));
    const QString letters = body.text();
    std::vector<Blanks> found;
    for (auto match = several.globalMatch(letters); match.hasNext();) {
        const QRegularExpressionMatch one = match.next();
        const int start = one.capturedStart(), end = one.capturedEnd();
        const int paragraph = body.paragraph(body.paragraphAt(start)).start;
        found.push_back({{start, end - start},
                         letters.mid(paragraph, start - paragraph).simplified(),
                         start > paragraph && body.layout().lineAt(start - 1) != body.layout().lineAt(end)});
    }
    return found;
}

double leftOf(const text::TextBody& body, int letter)
{
    return body.layout().rectangle(letter, 0).left();
}

// As the dot or bar between an address and a number, with blanks on both sides.
bool areBesideSeparator(const QString& letters, const text::TextSpan& blanks)
{
    const auto isSeparator = [&](int at) {
        // Checked on both sides before the letter itself is read, which also keeps that index
        // inside the text. A paragraph's end is no separator: in "Good \r  bye" it has blanks
        // around it too.
        const auto isBlank = [&](int other) { return other >= 0 && other < letters.size() && letters[other] == ' '; };
        return isBlank(at - 1) && isBlank(at + 1) && letters[at] != '\r' && !letters[at].isLetterOrNumber();
    };
    return isSeparator(blanks.start - 1) || isSeparator(blanks.start + blanks.length);
}

// In a line that begins at the left, and is the only one of its paragraph. Before its first word they may set it off
// from the lines around it, unless other paragraphs go on.
bool leadToPlace(const text::TextBody& body, const text::TextSpan& blanks)
{
    constexpr int fewest = 3; // two may only end a sentence
    const text::TextSpan span = body.paragraph(body.paragraphAt(blanks.start));
    const text::TextLayout& layout = body.layout();
    const text::ParagraphStyle style = text::paragraphStyle(body.paragraphProperties(span.start), nullptr);
    // As many lines as paragraphs means that none of them wraps. Then two blanks are enough at a
    // paragraph's start.
    const bool isSetOff = blanks.start == span.start && layout.lineCount() == body.paragraphCount();
    return (isSetOff || (blanks.start > span.start && blanks.length >= fewest)) &&
           !areBesideSeparator(body.text(), blanks) && !layout.isVertical() && style.alignment == AlignLeft &&
           !style.rightToLeft && layout.lineAt(span.start) == layout.lineAt(span.start + span.length - 1);
}

} // namespace

TypedBlanks::TypedBlanks(_Slide& slide)
{
    for (const drawing::AbstractShape* leaf : shownTexts(slide)) {
        const text::TextBody& body = *leaf->textBody();
        for (const Blanks& blanks : blanksOf(body))
            if (blanks.endLine)
                m_unseen.insert(blanks.before);
            else if (const int word = blanks.span.start + blanks.span.length; leadToPlace(body, blanks.span))
                m_places.push_back({leaf->id(), leaf->api().left(), body.text(), word, leftOf(body, word)});
    }
}

void TypedBlanks::keepUnseen(_Slide& slide) const
{
    if (m_unseen.isEmpty())
        return;
    // From the last run to the first, as each removal shifts the letters behind it. Blanks that
    // end a line again stay as they are.
    for (drawing::AbstractShape* leaf : shownTexts(slide))
        for (const Blanks& blanks : blanksOf(*leaf->textBody()) | std::views::reverse)
            if (!blanks.endLine && m_unseen.contains(blanks.before))
                leaf->textBody()->remove(blanks.span.start, blanks.span.length - 1);
}

void TypedBlanks::keepPlaces(_Slide& slide) const
{
    constexpr double unseen = 20, narrowest = 0.3; // twips, of a blank's width
    for (const Place& place : m_places) {
        Shape* shape = slide.shapes().findById(place.shape);
        // The word's index holds for the same letters, and its distance for a shape that hasn't
        // moved sideways.
        if (!shape || !shape->drawing().hasText() || shape->left() != place.left ||
            shape->drawing().textBody()->text() != place.letters)
            continue;
        text::TextBody& body = *shape->drawing().textBody();
        for (const Blanks& blanks : blanksOf(body)) {
            const int word = blanks.span.start + blanks.span.length;
            const double way = place.from - leftOf(body, word);
            const double width = leftOf(body, word) - leftOf(body, blanks.span.start);
            // Nothing happens within a point, or where under 0.3 of the blanks' width would be
            // left: 400 twips may lose 250, but not 300.
            if (word != place.word || std::abs(way) <= unseen || width + way < narrowest * width ||
                !leadToPlace(body, blanks.span))
                continue;
            // The way is shared among the blanks on top of their own spacing: 300 twips over three
            // blanks add 100 to each. The letters stay the same, so the spans found above remain
            // valid.
            text::PropertySet wider(text::PropertySet::Kind::Run);
            const text::PropertySet own = body.runProperties(blanks.span.start);
            const int spacing = own.has(text::RunSpacing) ? own.get(text::RunSpacing) : 0;
            wider.set(text::RunSpacing, spacing + qRound(way / blanks.span.length));
            body.apply(wider, blanks.span.start, blanks.span.length);
        }
    }
}
