#include "zenpando/beautify/apply/layout/unit_paragraphs.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textframe.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/recognition/paragraph_formats.h"
#include "zenpando/document/recognition/recognition_store.h"
#include "zenpando/document/recognition/recognized_ranges.h"
#include "zenpando/document/units/kpandobeautifyunit.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using text::TextSpan;

namespace
{

constexpr QChar paragraphMark{0x000D};
constexpr QChar lineBreak{0x000B};

bool endsLine(QChar c)
{
    return c == paragraphMark || c == lineBreak;
}

// Also with units that hold further shapes.
bool isShared(int shapeId)
{
    const QVector<BeautifyUnitExtInfo>& units = currentRecognition().currentUnit().units;
    return std::ranges::count_if(units, [&](const auto& unit) { return unit.shapeIds.contains(shapeId); }) > 1;
}

class ParagraphReader
{
public:
    ParagraphReader(const KPandoBeautifyUnit& unit, bool joinsList, TakenContent& taken)
        : m_unit(unit)
        , m_taken(taken)
        , m_isBody(joinsList || isTextUnitType(unit.unitTypeLetter()))
    {
    }

    std::vector<UnitParagraph> read()
    {
        if (m_unit.hasTextHost())
            readShape(m_unit.textHost(), m_unit.textRanges(), true);
        else if (m_unit.extInfo().shapeIds.isEmpty())
            readShape(m_unit.shape(), {}, false);
        for (int i = 0; i < m_unit.extInfo().shapeIds.size(); ++i)
            readShape(m_unit.extInfoShape(i), m_unit.extInfo().paragraphs.value(i),
                      isShared(m_unit.extInfo().shapeIds[i]));

        while (!m_paragraphs.empty() && m_paragraphs.back().stretches.empty())
            m_paragraphs.pop_back();
        giveStructure();
        return std::move(m_paragraphs);
    }

private:
    // A formula is more than its letters, and can't stand in another shape. The words of a drawing stay on it.
    void readShape(Shape* shape, BeautifyTextRanges ranges, bool hasOthersWords)
    {
        const bool canMove = shape && !shape->drawing().isEquation() && !shape->tags().contains(TagKey::usersDrawing);
        const text::TextBody* body = canMove ? shape->drawing().textBody() : nullptr;
        if (!body)
            return;
        const QString text = body->text(0, body->length());
        std::vector<TextSpan> spans;
        for (BeautifyTextRange& range : ranges) {
            range.start = std::clamp(range.start, 0, text.size());
            range.end = std::clamp(range.end, -1, text.size() - 1);
            spans.push_back({range.start, std::max(0, range.length())});
            dropBulletUnlessTyped(text.mid(range.start, spans.back().length), range);
        }
        // Ranges that leave words out tell of an older text.
        if (!hasOthersWords && (ranges.isEmpty() || hasWordsOutside(*body, spans)))
            ranges = {BeautifyTextRange{0, text.size() - 1}};

        m_isOpen = false;
        for (const BeautifyTextRange& range : qAsConst(ranges))
            if (range.length() > 0)
                readRange(*shape, text, range);
    }

    void readRange(Shape& shape, const QString& text, const BeautifyTextRange& range)
    {
        m_taken.take(shape, {range.start, range.length()});
        const text::TextBody& body = *shape.drawing().textBody();
        const bool hasOwnBullet = paragraphBulletKind(body.paragraphProperties(range.start)) != BulletNone;
        const bool keepsNumber = !m_isBody && range.bulletType == BulletNumbered && !hasOwnBullet;
        // Lines of one point stay one point.
        const bool splitsLines =
            range.deleteEnter || (isRecognized() && !hasOwnBullet && range.bulletType <= BulletNone);

        int start = range.start + (keepsNumber ? 0 : typedBulletLength(text.mid(range.start, range.length()), range));
        while (start <= range.end) {
            int end = start;
            while (end <= range.end && text[end] != paragraphMark && !(splitsLines && text[end] == lineBreak))
                ++end;
            addStretch(shape, text, {start, end - start}, range);
            m_isOpen = m_isOpen && (end > range.end ? !range.split && !endsLine(text.at(std::min(end, text.size() - 1)))
                                                    : range.deleteEnter && end < range.end);
            start = end + 1;
        }
    }

    void addStretch(Shape& shape, const QString& text, TextSpan span, const BeautifyTextRange& range)
    {
        const bool isAsWritten = !isRecognized() && !m_unit.hasTextHost();
        for (; span.length > 0 && text[span.start + span.length - 1].isSpace(); --span.length) {
        }
        for (; !isAsWritten && span.length > 0 && text[span.start].isSpace(); --span.length)
            ++span.start;
        if (span.length == 0 && (!isAsWritten || m_paragraphs.empty()))
            return;

        if (!m_isOpen) {
            m_paragraphs.push_back({&shape, {}, shape.drawing().textBody()->paragraphProperties(span.start)});
            m_ranges.append(range);
        }
        if (span.length > 0)
            m_paragraphs.back().stretches.push_back(span);
        m_isOpen = true;
    }

    void giveStructure()
    {
        std::vector<text::PropertySet> formats;
        for (const UnitParagraph& paragraph : m_paragraphs)
            formats.push_back(paragraph.format);
        applyUnitTextRanges(formats, m_ranges, {m_isBody, m_unit.extInfoState() == ExtInfoState::SeveralShapes});
        for (size_t i = 0; i < formats.size(); ++i)
            m_paragraphs[i].format = formats[i];
    }

    bool isRecognized() const { return m_unit.extInfoState() != ExtInfoState::None; }

    const KPandoBeautifyUnit& m_unit;
    TakenContent& m_taken;
    bool m_isBody;
    bool m_isOpen = false; // the next stretch goes on with the last paragraph
    std::vector<UnitParagraph> m_paragraphs;
    BeautifyTextRanges m_ranges; // one for each of them
};

} // namespace

std::vector<UnitParagraph> readUnitParagraphs(const KPandoBeautifyUnit& unit, bool joinsList, TakenContent& taken)
{
    return ParagraphReader(unit, joinsList, taken).read();
}
