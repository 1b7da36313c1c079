/*
 * Reads the paragraphs of a shape into ParagraphInfo records and makes either lines of text or a
 * nested outline of them. Both ways start from paragraphList(), so they treat whitespace alike.
 */
#include "zenpando/convert/slide/layout/paragraph_outlines.h"

#include "host/document/shape.h"

#include <algorithm>

using namespace beautify_common_data;

namespace slide_convert
{

QList<ParagraphInfo> paragraphList(const Shape& shape, bool skipsEmpty)
{
    QList<ParagraphInfo> paragraphs;
    const TextRange text = shape.hasTextFrame() ? shape.textFrame().textRange() : TextRange();
    for (int number = 1; !text.isNull() && number <= text.paragraphCount(); ++number) {
        const TextRange range = text.paragraph(number);
        const ParagraphFormat format = range.paragraphFormat();
        QString words = range.text();
        // Left in, the end mark would make an empty paragraph look filled and, being whitespace,
        // count as formatted.
        if (words.endsWith(QChar::CarriageReturn))
            words.chop(1);
        if (skipsEmpty && words.isEmpty())
            continue;
        ParagraphInfo info;
        // The host's levels count from 1. Level 1 gives 0 without a bullet and 1 with one; level 2
        // with a bullet gives 2.
        info.level = format.level() - 1 + (format.bulletKind() != BulletNone ? 1 : 0);
        // The indents are added up because a hanging indent, say 27 and -27, starts its first line
        // at the margin and counts as plain.
        info.formatted = (!words.isEmpty() && words.front().isSpace()) || format.alignment() != AlignLeft ||
                         !qFuzzyIsNull(format.leftIndent() + format.firstLineIndent());
        info.text = words.simplified();
        paragraphs.append(info);
    }
    return paragraphs;
}

QString shapeText(const Shape& shape)
{
    QStringList lines;
    for (const ParagraphInfo& paragraph : paragraphList(shape, true))
        lines.append(paragraph.text);
    return lines.join("\r\n");
}

std::unique_ptr<OutLine> paragraphsOutline(const QList<ParagraphInfo>& paragraphs, const QString& shapeGuid,
                                           const QString& attachmentId)
{
    const auto newEntry = [&] {
        auto entry = std::make_unique<OutLine>();
        entry->addShapeGuid(shapeGuid);
        entry->attachmentId = attachmentId;
        return entry;
    };
    std::unique_ptr<OutLine> outline = newEntry();
    // Entries go in from level 1, below the outline itself: levels 0 and 1 become 1 and 2, whereas
    // 1 and 2 stay.
    const bool countsFromZero =
        std::any_of(paragraphs.begin(), paragraphs.end(), [](const ParagraphInfo& one) { return one.level < 1; });
    for (const ParagraphInfo& paragraph : paragraphs) {
        if (paragraph.text.isEmpty())
            continue;
        std::unique_ptr<OutLine> entry = newEntry();
        entry->text = paragraph.text;
        outline->addAtLevel(std::move(entry), paragraph.level + (countsFromZero ? 1 : 0));
    }
    return outline;
}

std::unique_ptr<OutLine> outlineFromShape(const Shape& shape, const QString& shapeGuid, const QString& attachmentId)
{
    return paragraphsOutline(paragraphList(shape, false), shapeGuid, attachmentId);
}

} // namespace slide_convert
