#include "zenpando/document/description/shapejsonexporter.h"

#include "host/document/placeholder.h"
#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"
#include "zenpando/document/description/font_json.h"
#include "zenpando/document/description/textinfohelper.h"

#include <algorithm>
#include <vector>

namespace
{

constexpr double twipsPerPoint = 20;
const QString noText = QStringLiteral("-");

// The place of some characters; points.
QRectF boundsOf(const TextRange& range, int start, int length, bool onPage)
{
    const TextRange part = range.characters(start, length);
    if (onPage)
        return {part.boundLeft(), part.boundTop(), part.boundWidth(), part.boundHeight()};
    const QRectF twips = range.body()->layout().rectangle(start, length);
    return {twips.topLeft() / twipsPerPoint, twips.size() / twipsPerPoint};
}

int firstVisible(const QString& text, int from = 0)
{
    const auto found = std::find_if(text.begin() + from, text.end(), [](QChar c) { return !c.isSpace(); });
    return found == text.end() ? -1 : int(found - text.begin());
}

// Where the words begin. A sign that was typed as a bullet is none of them.
int firstOfWords(const QString& text)
{
    static const QString signs = QStringLiteral("§№☆★○●◎◇◆□■△▲※¤°＃＠·。.⊙-*");
    const int first = firstVisible(text);
    return first >= 0 && signs.contains(text[first]) ? firstVisible(text, first + 1) : first;
}

// What an empty placeholder asks the user for.
QString placeholderPrompt(const Shape& shape)
{
    const auto translated = [](const char* text, const char* id) {
        return ovrt::kCachedTr("pando_pandodata", text, id);
    };
    switch (PlaceholderType(shape.placeholderType())) {
    case PlaceholderType::Title:
    case PlaceholderType::CenterTitle:
        return translated("Click to add title", "PdPLACEHOLDER_ADD_TITLE");
    case PlaceholderType::Body:
        return translated("Click to add text", "PdPLACEHOLDER_ADD_TEXT");
    case PlaceholderType::Subtitle:
        return translated("Click to add subtitle", "PdPLACEHOLDER_ADD_SUBTITLE");
    case PlaceholderType::Object:
        return translated("Click icon to add picture", "PdPLACEHOLDER_ADD_PICTURE");
    default:
        return noText;
    }
}

double spacingInPoints(const text::PropertySet& paragraph, text::ParagraphProperty which, double fontSize)
{
    const text::Spacing spacing = paragraph.spacing(which);
    return spacing.inLines && spacing.value > 0 ? spacing.value * fontSize : spacing.value;
}

double lengthInPoints(const text::PropertySet& paragraph, text::ParagraphProperty which)
{
    return paragraph.has(which) ? paragraph.get(which) / twipsPerPoint : -1;
}

// A picture that stands for the bullet is known by its list.
int bulletStyle(const text::PropertySet& paragraph, int kind)
{
    switch (kind) {
    case BulletCharacter:
        return paragraph.get(text::BulletCharacterProperty);
    case BulletNumbered:
        return paragraph.get(text::BulletNumberingStyle);
    case BulletPicture:
        return paragraph.get(text::BulletListIndex);
    default:
        return -1;
    }
}

// Where a line stands and where its words begin, and its bullet and level.
void addPlace(QJsonObject& json, const TextRange& whole, int start, const QString& line, ShapeJsonExporter::Scale scale,
              bool onPage)
{
    const text::PropertySet paragraph = whole.body()->paragraphProperties(start);
    const int bullet = std::max(0, paragraph.bulletKind());
    json["bulletType"] = bullet;
    json["bulletStyle"] = bulletStyle(paragraph, bullet);
    json["outLine"] = paragraph.level();

    const QRectF bounds = boundsOf(whole, start, line.size(), onPage);
    json["left"] = double(float(bounds.left()) * scale.x);
    json["top"] = double(float(bounds.top()) * scale.y);
    json["width"] = double(float(bounds.width()) * scale.x);
    json["height"] = double(float(bounds.height()) * scale.y);

    const int first = bullet == BulletNone && onPage ? firstOfWords(line) : firstVisible(line);
    double indent = bullet == BulletNone ? -1 : bounds.left();
    if (bullet != BulletNumbered && first >= 0)
        indent = boundsOf(whole, start + first, 1, onPage).left();
    json["indentDistance"] = double(float(indent) * scale.x);
}

void addSpacing(QJsonObject& json, const TextRange& whole, int start, const QString& line,
                ShapeJsonExporter::Scale scale)
{
    const text::PropertySet paragraph = whole.body()->paragraphProperties(start);
    const double fontSize = whole.body()->runProperties(start).size() / twipsPerPoint;
    const ParagraphFormat format = whole.characters(start, line.size()).paragraphFormat();
    json["paraAlignment"] = format.alignment();
    json["firstLineIndent"] = double(format.firstLineIndent() * scale.x);
    json["indent"] = lengthInPoints(paragraph, text::FirstLineIndent);
    json["marginRaw"] = lengthInPoints(paragraph, text::LeftIndent);
    json["marginGraphBefore"] = spacingInPoints(paragraph, text::SpaceBefore, fontSize);
    json["marginGraphAfter"] = spacingInPoints(paragraph, text::SpaceAfter, fontSize);
    if (paragraph.has(text::TextDistance))
        json["marginWenzi"] = paragraph.get(text::TextDistance);

    constexpr QChar wideBlank(0x3000);
    if (!line.startsWith(QLatin1Char(' ')) && !line.startsWith(wideBlank))
        return;
    const bool second = line.startsWith(wideBlank) && line.midRef(1).startsWith(QLatin1Char(' '));
    const QRectF blank = boundsOf(whole, start + second, 1, true);
    json["spaceW"] = blank.width();
    json["spaceH"] = blank.height();
}

} // namespace

QJsonObject ShapeJsonExporter::textAttribute(const TextFrame& frame) const
{
    if (frame.hasText() != TriTrue && !m_options.includeEmptyText)
        return {};
    return {{"verticalAnchor", frame.anchor()},
            {"horizontalAnchor", frame.horizontalAnchor()},
            {"textOrientation", frame.orientation()},
            {"textAutoSize", frame.autoSize()},
            {"marginLeft", double(frame.marginLeft())},
            {"marginRight", double(frame.marginRight())},
            {"marginTop", double(frame.marginTop())},
            {"marginBottom", double(frame.marginBottom())},
            {"wordWrap", int(frame.wordWrap() == TriTrue)}};
}

HRESULT ShapeJsonExporter::exportShapeText(QJsonArray* out, int minParagraphs, Scale scale) const
{
    return m_shape ? exportText(*m_shape, out, minParagraphs, scale, Measure::OnPage) : E_FAIL;
}

HRESULT ShapeJsonExporter::exportLayoutText(QJsonArray* out, Scale scale) const
{
    return m_shape ? exportText(*m_shape, out, -1, scale, Measure::InShape) : E_FAIL;
}

HRESULT ShapeJsonExporter::exportText(const Shape& shape, QJsonArray* out, int minParagraphs, Scale scale,
                                      Measure measure) const
{
    if (shape.hasTextFrame() != TriTrue)
        return E_FAIL;
    const TextRange whole = shape.textFrame().textRange();
    if (whole.isNull())
        return E_FAIL;
    if (shape.textFrame().hasText() != TriTrue && !m_options.includeEmptyText)
        return measure == Measure::OnPage ? exportInheritedText(shape, out, scale) : E_FAIL;

    int filled = 0;
    for (const Line& line : linesOf(whole.text())) {
        filled += !line.text.isEmpty();
        if (!line.text.isEmpty() || m_options.keepEmptyParagraphs)
            out->append(exportLine(shape, whole, line, scale, measure));
    }
    if (!out->isEmpty())
        for (; filled < minParagraphs; ++filled)
            out->append(out->first());
    return S_OK;
}

// The text that shows in an empty placeholder comes from its layout.
HRESULT ShapeJsonExporter::exportInheritedText(const Shape& shape, QJsonArray* out, Scale scale) const
{
    const Shape* source = shape.placeholderSource();
    if (!source)
        return E_FAIL;
    const QString text = source->textFrame().textRange().text();
    out->append(QJsonObject{{"charCount", text.size()},
                            {"data", text},
                            {"left", double(shape.left() * scale.x)},
                            {"top", double(shape.top() * scale.y)},
                            {"width", double(shape.width() * scale.x)},
                            {"height", double(shape.height() * scale.y)}});
    return S_OK;
}

std::vector<ShapeJsonExporter::Line> ShapeJsonExporter::linesOf(QString text)
{
    const QChar mark(QChar::CarriageReturn);
    text.replace(QChar(0x000B), mark);
    const bool isEmpty = text.isEmpty() || text == mark;
    std::vector<Line> lines;
    int start = 0;
    for (const QString& line : text.split(mark)) {
        lines.push_back({line, start, isEmpty});
        start += line.size() + 1;
    }
    return lines;
}

// What is sent of a line's words. Without words an empty placeholder says what it asks for.
QJsonObject ShapeJsonExporter::lineText(const Shape& shape, const Line& line) const
{
    if (!line.text.isEmpty()) {
        TextDataType type = TextDataType::Other;
        const QString sent = m_options.maskText ? TextInfoHelper(line.text, m_options.isOnLastSlide).desensitize(&type)
                                                : TextNotDesensitized(line.text).desensitize(&type);
        return {{"data", sent}, {"dataType", int(type)}};
    }
    QJsonObject json{{"dataType", int(TextDataType::Other)}};
    if (!m_options.includeEmptyText || !line.isInEmptyText)
        json["data"] = noText;
    else if (shape.isPlaceholder())
        json["data"] = placeholderPrompt(shape);
    return json;
}

QJsonObject ShapeJsonExporter::exportLine(const Shape& shape, const TextRange& whole, const Line& line, Scale scale,
                                          Measure measure) const
{
    const bool onPage = measure == Measure::OnPage;
    QJsonObject json = lineText(shape, line);
    json["charCount"] = line.text.size();
    if (!line.text.isEmpty() && (m_options.rawText || !onPage))
        json["data"] = line.text;
    addPlace(json, whole, line.start, line.text, scale, onPage);
    if (!line.text.isEmpty() || m_options.includeEmptyText)
        json["font"] = exportFontRuns(shape, whole.characters(line.start, line.text.size()));
    if (onPage)
        addSpacing(json, whole, line.start, line.text, scale);
    return json;
}

QJsonArray ShapeJsonExporter::cellParagraphs(const Shape& table, const QString& text) const
{
    QJsonArray paragraphs;
    for (const Line& line : linesOf(text)) {
        QJsonObject json = lineText(table, line);
        json.remove("dataType");
        paragraphs.append(json);
    }
    return paragraphs;
}
