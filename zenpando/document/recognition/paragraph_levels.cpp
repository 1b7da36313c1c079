#include "zenpando/document/recognition/paragraph_levels.h"

#include "host/text/textbody.h"

#include <algorithm>
#include <array>

namespace BEAUTIFYDOCUMENT
{

namespace
{

constexpr int deepestLevel = 9; // of a range

bool isBlank(const QString& text)
{
    const QString blanks = QStringLiteral(" \n\v\r");
    return std::all_of(text.begin(), text.end(), [&](QChar c) { return blanks.contains(c); });
}

// Spans of the paragraphs that hold more than blanks.
std::vector<text::TextSpan> filledParagraphs(const text::TextBody& body)
{
    std::vector<text::TextSpan> spans;
    for (int number = 0; number < body.paragraphCount(); ++number) {
        const text::TextSpan span = body.paragraph(number);
        if (!isBlank(body.text(span.start, span.length)))
            spans.push_back(span);
    }
    return spans;
}

int levelAt(const text::TextBody& body, int position)
{
    return std::max(0, body.paragraphProperties(position).level());
}

} // namespace

OutlineType outlineTypeFromCounts(int first, int second, int third)
{
    if (first <= 0)
        return OutlineType::Invalid;
    if (second <= 0)
        return first == 1 ? OutlineType::One : OutlineType::Multi;
    if (first > 1)
        return OutlineType::MultiMulti;
    if (second > 1)
        return OutlineType::OneMulti;
    return third > 0 ? OutlineType::OneOneOne : OutlineType::OneOne;
}

QString outlineTypeName(OutlineType type)
{
    static const char* const names[] = {"invalid",   "one",         "multi",      "one_one",
                                        "one_multi", "multi_multi", "one_one_one"};
    return QLatin1String(names[static_cast<int>(type)]);
}

OutlineType outlineTypeOfText(const text::TextBody& body)
{
    std::array<int, deepestLevel> counts{};
    for (int number = 0; number < body.paragraphCount(); ++number)
        ++counts[static_cast<size_t>(levelAt(body, body.paragraph(number).start))];
    return outlineTypeFromCounts(counts[0], counts[1], counts[2]);
}

float collectLevelFontSizes(const text::TextBody* body, QMap<int, float>* sizes, int maximumLevel)
{
    sizes->clear();
    if (!body)
        return -1;
    for (const text::TextSpan& span : filledParagraphs(*body))
        if (const int level = levelAt(*body, span.start); level <= maximumLevel && !sizes->contains(level))
            sizes->insert(level, static_cast<float>(body->runProperties(span.start).size()));
    return sizes->isEmpty() ? -1 : sizes->first();
}

HRESULT applyLevelFontSizes(text::TextBody* body, const QMap<int, float>& sizes, int maximumLevel, float minimumSize)
{
    if (!body)
        return S_FALSE;
    for (const text::TextSpan& span : filledParagraphs(*body)) {
        const auto wanted = sizes.find(std::min(levelAt(*body, span.start), maximumLevel));
        if (wanted == sizes.end())
            continue;
        const int size = static_cast<int>(std::max(minimumSize, *wanted));
        if (size == body->runProperties(span.start).size())
            continue;
        text::PropertySet format; // the size alone: what else the user emphasised stays
        format.setSize(size);
        if (const HRESULT code = body->apply(format, span.start, span.length); failed(code))
            return code;
    }
    return S_OK;
}

bool insertParagraphBreaks(text::TextBody* body, BeautifyTextRanges* ranges)
{
    if (!body)
        return false;
    int inserted = 0;
    for (BeautifyTextRange& range : *ranges) {
        if (range.start < 0 || range.end < range.start)
            continue;
        range.start += inserted;
        range.end += inserted;
        if (!range.split || range.end >= body->length() - 1 ||
            failed(body->insert(range.end + 1, QString(QChar::CarriageReturn))))
            continue;
        range.split = false;
        ++range.end;
        ++inserted;
    }
    return inserted > 0;
}

std::optional<OutlineType> setParagraphLevels(text::TextBody* body, const BeautifyTextRanges& ranges)
{
    if (!body)
        return std::nullopt;
    std::array<int, deepestLevel + 1> counts{};
    for (const BeautifyTextRange& range : ranges) {
        const int number = body->paragraphAt(range.start);
        if (number < 0)
            return std::nullopt;
        if (range.outline <= 0)
            continue;
        const int level = std::min(range.outline, deepestLevel);
        ++counts[static_cast<size_t>(level)];
        const text::TextSpan span = body->paragraph(number);
        text::PropertySet format(text::PropertySet::Kind::Paragraph);
        format.setLevel(level - 1);
        if (failed(body->apply(format, span.start, span.length)))
            return std::nullopt;
    }
    return outlineTypeFromCounts(counts[1], counts[2], counts[3]);
}

} // namespace BEAUTIFYDOCUMENT
