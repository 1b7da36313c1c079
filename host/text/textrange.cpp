/*
 * Presents a span of a text body as a range that can be read, changed, measured and divided into
 * paragraphs, lines and runs. Positions are kept from 0, while items and starts are given to
 * callers from 1. The division rests on two steps: at finds the item at a position, and span gives
 * that item's extent; lines take both from the layout, the others from the body. The body's length
 * includes a mark at its end, which reading and replacing leave out.
 */
#include "host/text/textframe.h"

#include "host/drawing/abstractshape.h"
#include "host/text/textlayout.h"

#include <algorithm>

namespace
{

constexpr double twipsPerPoint = 20;

// Items of the body that a span touches, numbered from 0: [first, end).
struct Touched {
    int first = 0;
    int end = 0;

    int count() const { return std::max(0, end - first); }
};

// An empty span counts as one character, so it still touches the item it stands in. Start 10 and
// length 5 ask for positions 10 and 14.
template<class At>
Touched touched(int start, int length, At&& at)
{
    const int first = at(start);
    return {first, at(start + std::max(length, 1) - 1) + 1};
}

// Moves the rectangle from the shape to the page, then turns twips into points: 1440 become 72.
QRectF bounds(const text::TextBody* body, int start, int length)
{
    if (!body || body->owner().isFree())
        return {};
    // The mark at the end has no width, but its line counts when nothing else does.
    const QRectF inShape = body->layout().rectangle(start, length);
    const QRectF onPage = inShape.translated(body->owner().frame().anchorRectangle().topLeft());
    return {onPage.topLeft() / twipsPerPoint, onPage.size() / twipsPerPoint};
}

} // namespace

TextRange::TextRange(text::TextBody* body, int start, int length)
    : m_body(body)
    , m_start(start)
    , m_length(length)
{
}

QString TextRange::text() const
{
    if (!m_body)
        return {};
    QString text = m_body->text(m_start, m_length);
    // The span reached the body's end, so its last character is the mark. It is no text for the
    // caller.
    if (m_start + text.size() == m_body->length())
        text.chop(1);
    return text;
}

HRESULT TextRange::setText(const QString& text)
{
    if (!m_body)
        return E_FAIL;
    const int whole = m_body->length();
    // One character less than the whole is all but the mark, which counts as the whole text too.
    if (m_start == 0 && m_length >= whole - 1) {
        const HRESULT code = m_body->setText(text);
        m_length = m_body->length();
        return code;
    }
    if (m_start < 0 || m_start >= whole)
        return E_INVALIDARG;
    if (text == this->text())
        return S_OK;
    // Stops before the mark at the end, so that replacing leaves it in place.
    const int oldLength = std::min(m_length, whole - 1 - m_start);
    const HRESULT code = m_body->replace(m_start, oldLength, text);
    // Taken from how the body grew: 3 characters replaced in a body of 20 that then has 22 give 3
    // + 22 - 20 = 5.
    m_length = oldLength + m_body->length() - whole;
    return code;
}

int TextRange::start() const
{
    return m_start + 1;
}

int TextRange::length() const
{
    // Can be less than the stored length, because the end mark is left out.
    return text().size();
}

int TextRange::count() const
{
    return m_body ? m_count : 0;
}

// Spans count from 1 in the whole text; without a length they reach to this range's end.
TextRange TextRange::spanned(int start, int length, Item item) const
{
    if (!m_body)
        return {};
    const int whole = m_body->length();
    // Start 1 with a negative length stands for this range itself, wherever it begins in the body.
    const bool isOwn = start == 1 && length < 0;
    const int first = isOwn ? m_start : start - 1;
    const int end = isOwn ? m_start + m_length : length < 0 ? whole : first + length;
    if (first < 0 || first >= whole)
        return {};
    const Touched items =
        touched(first, std::min(end, whole) - first, [&](int position) { return at(item, position); });
    const text::TextSpan one = span(item, items.first);
    const text::TextSpan last = span(item, items.end - 1);
    // Reaches from the start of the first item to the end of the last, so the result can be larger
    // than what was asked for.
    TextRange range(m_body, one.start, last.start + last.length - one.start);
    range.m_count = items.count();
    return range;
}

TextRange TextRange::numbered(int number, Item item) const
{
    if (!m_body || number < 1)
        return {};
    const Touched items = touched(m_start, m_length, [&](int position) { return at(item, position); });
    if (number > items.count())
        return {};
    const text::TextSpan one = span(item, items.first + number - 1);
    // Lines and runs may reach beyond this range.
    const int start = std::max(one.start, m_start);
    // Cut to this range: a line from 0 to 10 in a range from 5 to 15 gives 5 to 10. An empty range
    // still yields one character.
    return TextRange(m_body, start, std::min(one.start + one.length, m_start + std::max(1, m_length)) - start);
}

int TextRange::countOf(Item item) const
{
    return m_body ? touched(m_start, m_length, [&](int position) { return at(item, position); }).count() : 0;
}

// Needs a body; the callers check for it first.
int TextRange::at(Item item, int position) const
{
    switch (item) {
    case Item::Paragraph:
        return m_body->paragraphAt(position);
    case Item::Line:
        return m_body->layout().lineAt(position);
    case Item::Run:
        return m_body->runAt(position);
    }
    return 0;
}

text::TextSpan TextRange::span(Item item, int number) const
{
    switch (item) {
    case Item::Paragraph:
        return m_body->paragraph(number);
    case Item::Line:
        return m_body->layout().line(number);
    case Item::Run:
        return m_body->run(number);
    }
    return {};
}

TextRange TextRange::paragraphs(int start, int length) const
{
    return spanned(start, length, Item::Paragraph);
}

int TextRange::paragraphCount() const
{
    return countOf(Item::Paragraph);
}

TextRange TextRange::paragraph(int number) const
{
    return numbered(number, Item::Paragraph);
}

TextRange TextRange::lines(int start, int length) const
{
    return spanned(start, length, Item::Line);
}

int TextRange::lineCount() const
{
    return countOf(Item::Line);
}

TextRange TextRange::line(int number) const
{
    return numbered(number, Item::Line);
}

TextRange TextRange::runs(int start, int length) const
{
    return spanned(start, length, Item::Run);
}

int TextRange::runCount() const
{
    return countOf(Item::Run);
}

TextRange TextRange::run(int number) const
{
    return numbered(number, Item::Run);
}

TextRange TextRange::characters(int start, int length) const
{
    // Start counts from 0 within this range. The 1 lets an empty range accept start 0 and give an
    // empty result.
    if (!m_body || start < 0 || start >= std::max(1, m_length))
        return {};
    const int rest = m_length - start;
    return TextRange(m_body, m_start + start, length < 0 ? rest : std::min(length, rest));
}

Font TextRange::font() const
{
    return Font(m_body, m_start, m_length);
}

ParagraphFormat TextRange::paragraphFormat() const
{
    return ParagraphFormat(m_body, m_start, m_length);
}

float TextRange::boundLeft() const
{
    return static_cast<float>(bounds(m_body, m_start, m_length).left());
}

float TextRange::boundTop() const
{
    return static_cast<float>(bounds(m_body, m_start, m_length).top());
}

float TextRange::boundWidth() const
{
    return static_cast<float>(bounds(m_body, m_start, m_length).width());
}

float TextRange::boundHeight() const
{
    return static_cast<float>(bounds(m_body, m_start, m_length).height());
}

HRESULT TextRange::remove()
{
    // The length is cut at the body's end, as the body may have become shorter since the range was
    // made.
    return m_body ? m_body->remove(m_start, std::min(m_length, m_body->length() - m_start)) : E_FAIL;
}
