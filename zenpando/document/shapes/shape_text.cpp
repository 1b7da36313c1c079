/*
 * Reads, writes and judges the text of shapes through their text frames. Most readers start from
 * getShapeTextRange(), whose null range stands for no text; getShapeText() adds line breaks,
 * groups and template examples on top. Some questions look at the raw letters, where U+000B still
 * stands, others at the text as getShapeText() gives it. Writers return the code of the call that
 * did the work. partedWordsOf() works on the lines as they are laid out, so its answer changes
 * with the size of font and frame.
 */
#include "zenpando/document/shapes/shape_text.h"

#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/prompt_texts.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/scheme.h"
#include "host/text/textbody.h"
#include "host/text/textcontent.h"

#include <QRegularExpression>

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

namespace
{

constexpr QChar lineBreak{0x000B};
constexpr QChar paragraphMark{0x000D};

// Placeholders are not among them: shapeHasText() adds them itself, while isTextlessShape() leaves
// them out, so an empty placeholder is not textless.
bool isPlainType(ShapeType type)
{
    return type == ShapeType::AutoShape || type == ShapeType::Freeform || type == ShapeType::TextBox;
}

// Calls getShapeText() for the members, which comes back here for a group inside the group.
// Members without text are passed over.
QString textOfMembers(Shape& group)
{
    QString all;
    for (Shape* member : group.groupItems())
        if (QString text; succeeded(getShapeText(member, &text)))
            all += text;
    return all;
}

// Where each begins and ends.
std::vector<std::pair<int, int>> addressesIn(const QString& text)
{
    static const QRegularExpression address(QStringLiteral("[^\\s@]+@[^\\s@]+"));
    std::vector<std::pair<int, int>> places;
    if (text.contains(u'@')) // texts are fitted by asking for each size
        for (auto found = address.globalMatch(text); found.hasNext();) {
            const QRegularExpressionMatch one = found.next();
            places.emplace_back(one.capturedStart(), one.capturedEnd());
        }
    return places;
}

bool isInOneColor(const TextRange& range)
{
    return !range.isNull() && range.font().fill().kind() == drawing::FillType::Solid;
}

} // namespace

HRESULT getShapeText(Shape* shape, QString* out, bool keepPresetText)
{
    if (!shape || shape->isFree() || !out)
        return E_FAIL;
    // A group succeeds even when no member has text; the result is then empty.
    if (shape->type() == ShapeType::Group) {
        *out = textOfMembers(*shape);
        return S_OK;
    }
    const TextRange range = getShapeTextRange(shape);
    if (range.isNull())
        return E_FAIL;
    QString text = range.text();
    text.replace(lineBreak, QLatin1Char('\n'));
    // Compared after the line breaks were replaced. An example gives success with an empty text,
    // unlike a shape without text, which fails and leaves the caller's string alone.
    if (!keepPresetText && text == shapePresetText(shape))
        text.clear();
    *out = text;
    return S_OK;
}

TextRange getShapeTextRange(Shape* shape)
{
    if (!shape || shape->hasTextFrame() != TriTrue)
        return {};
    const TextFrame frame = shape->textFrame();
    return frame.hasText() == TriTrue ? frame.textRange() : TextRange();
}

HRESULT setShapeText(Shape* shape, const QString& text)
{
    return shape ? shape->textFrame().textRange().setText(text) : E_FAIL;
}

HRESULT setShapeTextIfDifferent(drawing::AbstractShape* shape, const QString& text)
{
    Shape* api = getApiShape(shape);
    if (!api || text.isEmpty())
        return E_FAIL;
    // The result may be ignored: after a failure the old text stays empty, differs from the new
    // one and gets written. The same goes for a template's example, which reads as empty.
    QString old;
    getShapeText(api, &old);
    return old == text ? S_OK : setShapeText(api, text);
}

HRESULT writeTextParagraph(Shape* shape, const QString& text)
{
    if (text.isEmpty())
        return E_FAIL;
    // A closing mark would open another, empty paragraph, so "Paragraph\r" is written as
    // "Paragraph".
    return setShapeText(shape, text.endsWith(paragraphMark) ? text.chopped(1) : text);
}

bool shapeHasText(Shape* shape)
{
    if (!shape || !(isPlainType(shape->type()) || shape->type() == ShapeType::Placeholder))
        return false;
    // Blanks count as text here. canChangeTextToDiagram() therefore asks for lines with words as
    // well.
    const QString text = getShapeTextRange(shape).text();
    return std::any_of(text.begin(), text.end(), [](QChar c) { return c != paragraphMark && c != QLatin1Char('\n'); });
}

bool isTextlessShape(Shape* shape)
{
    if (!shape)
        return false;
    if (shape->type() == ShapeType::Line)
        return true;
    QString text;
    // Examples are kept for this question, so a shape that shows a template's example is not
    // textless.
    return isPlainType(shape->type()) && (failed(getShapeText(shape, &text, true)) || text.isEmpty()) &&
           shape->fillFormat().type() != FillFormatType::Picture;
}

bool isTextChangedFromPreset(Shape* shape)
{
    QString text;
    getShapeText(shape, &text);
    // An empty text counts as changed when the shape has no example to compare with.
    return !text.isEmpty() || shapePresetText(shape).isEmpty();
}

int countTextSegments(Shape* shape)
{
    const TextRange range = getShapeTextRange(shape);
    const QString text = range.text();
    // "one\rtwo\v\rsix" gives 1 + 2 + 1 = 4. The null check comes first because the count starts
    // at 1.
    return range.isNull() ? 0 : 1 + text.count(paragraphMark) + text.count(lineBreak);
}

std::vector<int> partedWordsOf(const Shape& shape)
{
    constexpr ushort firstOfEastAsian = 0x2E80;
    const TextRange text = shape.textFrame().textRange();
    const QString letters = text.text();
    const auto isOfWord = [&](int at) {
        return at > -1 && at < letters.size() && letters[at].isLetterOrNumber() &&
               letters[at].unicode() < firstOfEastAsian;
    };
    static const QString endings = QStringLiteral(".,:;!?)");
    const auto belongsToWord = [&](int at) { return isOfWord(at) || endings.contains(letters.at(at)); };
    const std::vector<std::pair<int, int>> addresses = addressesIn(letters);
    const auto isInAddress = [&](int at) {
        // A line that begins with the first letter of an address does not part it.
        return std::ranges::any_of(addresses, [at](const auto& one) { return one.first < at && at < one.second; });
    };
    std::vector<int> parted;
    // Starts at the second line, as nothing stands before the first. Line starts count from 1,
    // places in the string from 0. "Hello" broken after "Hel" gives place 3; a break after the
    // hyphen of "well-known" gives none, because a hyphen is not of a word. A full stop pushed to
    // the next line counts, too.
    for (int number = 2; number <= text.lineCount(); ++number)
        if (const int start = text.line(number).start() - 1;
            (isOfWord(start - 1) && belongsToWord(start)) || isInAddress(start))
            parted.push_back(start);
    return parted;
}

int brokenWordCount(const Shape& shape)
{
    return int(partedWordsOf(shape).size());
}

bool hasMultipleParagraphs(drawing::AbstractShape* shape)
{
    const text::TextBody* body = getShapeTextBody(shape);
    return body && body->paragraphCount() > 1;
}

bool canChangeTextToDiagram(Shape* shape)
{
    return shapeHasText(shape) && countShapeTextLines(getDrawingShape(shape)) > 0;
}

HRESULT getShapeTextColor(Shape* shape, QColor* out)
{
    const TextRange range = getShapeTextRange(shape);
    if (!isInOneColor(range) || !out)
        return E_FAIL;
    *out = QColor(range.font().color().toRgb(shape->page().themeAgent().interpreter()));
    return S_OK;
}

HRESULT setShapeTextColor(Shape* shape, const drawing::Color& color, double transparency)
{
    // Comes before the range is asked for, so leaving the colour alone succeeds even for a shape
    // without text.
    if (color.getScheme() == drawing::Color::LeaveUnchanged)
        return S_OK;
    const TextRange range = getShapeTextRange(shape);
    if (!isInOneColor(range))
        return E_FAIL;
    drawing::Color wanted = color;
    if (transparency > 0)
        wanted.setTransparency(transparency);
    return range.font().setColor(wanted);
}

int fontSizeWholePoints(const text::PropertySet& format)
{
    constexpr int twipsPerPoint = 20;
    // 359 twips give 360, which is 18 points, but 358 give 340: one missing twip is forgiven, two
    // are not.
    return (format.size() + 1) / twipsPerPoint * twipsPerPoint; // sizes that miss a whole one by rounding count as it
}

QString wordsApartFromFields(const text::TextBody& body)
{
    QString words;
    for (const text::TextParagraph& paragraph : text::TextContent::read(body.node(), 0).paragraphs) {
        // With "#" for a field, "Page 9" and "Page 10" both read "Page #" when the number is a
        // field.
        for (const text::TextPiece& piece : paragraph.pieces)
            words += piece.kind == text::TextPiece::Field ? QStringLiteral("#") : piece.text;
        words += u' ';
    }
    return words.simplified();
}

HRESULT setTextFrameModes(Shape* shape)
{
    if (!shape || shape->hasTextFrame() != TriTrue)
        return E_FAIL;
    TextFrame frame = shape->textFrame();
    // The wrap is left as it was when the first step fails.
    const HRESULT code = frame.setAutoSize(FitShrinkText);
    return failed(code) ? code : frame.setWordWrap(true);
}

} // namespace BEAUTIFYDOCUMENT
