/*
 * Writes a slide that has been read as JSON units, each with a label, the ids of its shapes and,
 * for texts, ranges of characters. unitsJson follows the reading: one UnitWriter gets title,
 * items, notes and objects in turn and remembers which lines it has begun, so the order of the
 * calls decides which unit takes along a typed mark. wholeUnitsJson labels shapes as wholes by
 * their roles, and gives ranges just to the entries of a table of contents. Both end in
 * readingJson, which adds what concerns the slide.
 */
#include "service/reading/units.h"

#include "service/reading/roles.h"
#include "service/reading/texts/points.h"

#include <QImage>
#include <QJsonArray>
#include <QRegularExpression>

#include <algorithm>
#include <map>

namespace
{

using Kind = SlideShape::Kind;

QJsonObject unit(const QString& type, const QString& index, const QJsonArray& ids)
{
    return {{"label", QJsonObject{{"OVO_VQ_UNIT_TYPE", type}, {"OVO_VQ_UNIT_INDEX", index}}},
            {"shape_id", ids},
            {"layerLevel", "1"}};
}

// A bullet or a number that was typed before a text, with the blanks behind it.
QJsonObject typedMark(const QString& typed)
{
    constexpr int bullet = 1, numbered = 2;
    const QString mark = typed.trimmed();
    if (mark.isEmpty())
        return {};
    // rangeOf has skipped the blanks in front, so the difference counts those behind the mark: "1.
    // " gives 2.
    QJsonObject told{{"bulletCustom", mark}, {"spaceNum", typed.size() - mark.size()}, {"bulletType", bullet}};
    if (hasOnlySigns(mark))
        return told;
    told["bulletType"] = numbered;
    told["bulletNum"] = QRegularExpression("\\d+").match(mark).captured().toInt();
    // "3)" gives 3. "a)" and "一、" have no Latin digits, give 0 and are told as no mark at all.
    return told["bulletNum"].toInt() > 0 ? told : QJsonObject(); // letters that count stay as they are
}

// Ends are inclusive, and the mark of a paragraph belongs to the range that reaches it.
QJsonArray rangeOf(const SlideContent& content, const TextPart& first, const TextPart& last, int from, int level)
{
    const SlideLine& line = lineOf(content, first);
    const SlideLine& lastLine = lineOf(content, last);
    // Blanks before the mark are left out, but the range never starts behind its own text.
    while (from < first.start && line.text[from].isSpace())
        ++from;
    const int end = last.start + last.length;
    // Blanks alone behind the text still let the range reach the mark. In "Spring: sow" the part
    // "Spring" ends at 6 - 1 = 5 and is split, while "sow" goes on to 11, the mark.
    const bool endsLine = lastLine.text.midRef(end).trimmed().isEmpty();
    QJsonArray range{line.start + from, lastLine.start + (endsLine ? lastLine.text.size() : end - 1), level};
    QJsonObject more = typedMark(line.text.mid(from, first.start - from));
    if (!endsLine)
        more["split"] = true;
    // The range runs across the marks of paragraphs in between.
    if (first.line != last.line)
        more["delEnter"] = true;
    if (!more.isEmpty())
        range.append(more);
    return range;
}

// On a shape of its own.
bool standsAlone(const SlideContent& content, const TextParts& number)
{
    // The number must be all that its shape says; one typed before other words doesn't count.
    return !number.isEmpty() && textOf(content, number) == content.shapes[number.first().shape].text().trimmed();
}

// AsTyped gives each part a range; Flowing makes one of parts that follow line upon line in the
// same shape.
enum class Lines { AsTyped, Flowing }; // those of one passage

// Used for one slide from start to end. It refers to the content, which must outlive it.
class UnitWriter
{
public:
    explicit UnitWriter(const SlideContent& content)
        : m_content(content)
    {
    }

    // Clients lose what no range holds, so the first part of a line takes along what was typed before it.
    void addText(const QString& type, const QString& index, const Passages& passages, Lines lines = Lines::AsTyped)
    {
        // A list and not a map, as a map would sort the shapes by their index.
        std::vector<std::pair<int, QJsonArray>> ranges; // by shape, in the order of reading
        const auto rangesOf = [&](int shape) -> QJsonArray& {
            // The reference holds until the next shape is added, so it is used at once and not
            // kept.
            const auto found = std::ranges::find(ranges, shape, &std::pair<int, QJsonArray>::first);
            return found == ranges.end() ? ranges.emplace_back(shape, QJsonArray()).second : found->second;
        };
        // True between two parts that can't share a range: in another shape, or not in the very
        // next line.
        const auto endsRange = [&](const TextPart& part, const TextPart& next) {
            return lines == Lines::AsTyped || next.shape != part.shape || next.line != part.line + 1;
        };
        const auto levelIn = [&](const Passage& passage) { return lineOf(m_content, passage.parts.first()).level; };
        // In many decks the lines have none, and margins alone tell what is below what.
        const bool tellsLevels = std::any_of(passages.begin(), passages.end(),
                                             [&](auto& one) { return levelIn(one) != levelIn(passages.first()); });
        for (const Passage& passage : passages)
            for (auto first = passage.parts.begin(); first != passage.parts.end();) {
                // adjacent_find stops at the last part before a break. Without a break it gives
                // the end, which min turns back into the last part, so that it can be read and
                // first moves on by at least one.
                const auto last =
                    std::min(std::adjacent_find(first, passage.parts.end(), endsRange), &passage.parts.last());
                // Whoever writes a line first gets it from 0, with its bullet or number; a later
                // part of that line starts at its own text. It is enough to note the last line of
                // a range, since a later part can go on from there.
                const bool isFirst = !m_begun.contains({first->shape, first->line});
                m_begun.insert({last->shape, last->line});
                // If the lines differ in level, their own levels count; otherwise the level of the
                // passage is added to the one they share.
                rangesOf(first->shape)
                    .append(rangeOf(m_content, *first, *last, isFirst ? 0 : first->start,
                                    tellsLevels ? lineOf(m_content, *first).level : levelIn(passage) + passage.level));
                first = last + 1;
            }
        // Both lists run in step: the first list of ranges belongs to the first id.
        QJsonArray ids, texts;
        for (const auto& [shape, list] : ranges) {
            ids.append(m_content.shapes[shape].id);
            texts.append(list);
        }
        QJsonObject entry = unit(type, index, ids);
        entry["text_range"] = texts;
        // Without passages there is no unit, so callers pass on empty parts unchecked.
        if (!ids.isEmpty())
            m_units.append(entry);
    }

    // One that stands on a shape of its own is an ornament of its item: designs bring their own.
    void addNumber(const QString& index, const TextParts& number)
    {
        // A number typed in front of its text gets no unit here; addText takes it along with the
        // line.
        if (standsAlone(m_content, number))
            m_units.append(unit("l_h_i", index, {m_content.shapes[number.first().shape].id}));
    }

    // Figures, boxes of code and embedded objects are told as diagrams: they move as a whole.
    void addObject(const SlideObject& object)
    {
        static const QMap<Kind, QString> letters = {
            {Kind::Picture, "d"}, {Kind::Table, "β"}, {Kind::Chart, "α"}, {Kind::Media, "θ"}};
        const QString letter = letters.value(kindOf(m_content, object), "η");
        QJsonArray ids;
        for (const int shape : object.shapes)
            ids.append(m_content.shapes[shape].id);
        m_units.append(unit(letter, QString::number(++m_objects), ids));
    }

    QJsonArray units() const { return m_units; }

private:
    const SlideContent& m_content;
    QJsonArray m_units;
    // Pairs of shape and line, kept across all calls of addText.
    QSet<QPair<int, int>> m_begun; // lines
    int m_objects = 0;             // of all kinds, so that their numbers tell the order of reading
};

// More than one item makes layoutType 2, else it is 1.
QJsonObject readingJson(const Reading& reading, int slideId, const QString& kind, const QJsonArray& units)
{
    return {{"id", slideId},   {"isAI", 1},      {"label", QJsonObject{{"OVO_VQ_SLIDE_TYPE", reading.type}}},
            {"recType", kind}, {"priority", 0},  {"layoutType", reading.items.size() > 1 ? 2 : 1},
            {"textUneven", 0}, {"shapes", units}};
}

// The letter of the type, then that of a text's subtype.
QString lettersOf(const Element& element, const SlideShape& shape)
{
    // "fb" is a text of subtype "b"; a single letter has no subtype.
    static const std::map<Role, QString> letters = {
        {Role::Title, "a"},      {Role::Subtitle, "b"}, {Role::SectionNumber, "e"}, {Role::Author, "fb"},
        {Role::Date, "fc"},      {Role::Contact, "fd"}, {Role::Year, "fe"},         {Role::Company, "fg"},
        {Role::Background, "i"}, {Role::Logo, "j"},     {Role::Picture, "d"},       {Role::Table, "β"},
        {Role::Chart, "α"},      {Role::Media, "θ"}};
    if (const auto found = letters.find(element.role); found != letters.end())
        return found->second;
    // Roles without a letter above go by what the shape holds, with a picture as the last resort.
    return shape.hasText() ? "fa" : shape.kind == Kind::Diagram ? "η" : "d";
}

// One range for each entry, from the start of its first line to the mark of its last.
QJsonObject entryUnit(const SlideContent& content, const SlideItem& item, int number)
{
    // The item must have at least one passage.
    const TextPart first = item.passages().first().parts.first(), last = item.passages().last().parts.last();
    const SlideLine& line = lineOf(content, last);
    QJsonObject entry = unit("l_h_f", QString("1_%1_1").arg(number), {content.shapes[first.shape].id});
    QJsonArray ranges, ofShapes;
    // The start is that of the whole line, with any number typed there. The end is the line's
    // length, thus its mark.
    ranges.append(QJsonArray{lineOf(content, first).start, line.start + line.text.size(), 1});
    ofShapes.append(ranges);
    entry["text_range"] = ofShapes;
    return entry;
}

} // namespace

QJsonObject unitsJson(const SlideContent& content, const Reading& reading, int slideId, const QString& kind)
{
    // One writer for the whole slide, as its memory of begun lines and its count of objects must
    // last through all calls.
    UnitWriter writer(content);
    writer.addText("a", "1", reading.title);
    writer.addText("b", "1", reading.subtitle);
    writer.addText("e", "1", reading.number);
    // The plain texts have fixed numbers, whether or not the others occur: 1 for a single item, 2
    // for the lead, 3 for the note, 4 for captions and 5 for the byline.
    writer.addText("f", "2", reading.lead);
    for (int i = 0; i < reading.items.size(); ++i) {
        const SlideItem& item = reading.items[i];
        const QString index = QString("1_%1").arg(i + 1);
        writer.addNumber(index + "_1", item.number);
        // One item alone is no list: its heading and detail together become the plain text 1. In
        // contents they stay together as well, but as one entry each.
        if (reading.items.size() == 1) {
            writer.addText("f", "1", item.passages(), Lines::Flowing);
        } else if (reading.type == "contents") {
            writer.addText("l_t", index, item.passages(), Lines::Flowing);
        } else {
            writer.addText("l_h_a", index + "_1", item.heading, Lines::Flowing);
            writer.addText("l_h_f", index + "_1", item.detail, Lines::Flowing);
        }
    }
    // The captions of all objects make one text, so they are gathered before anything is written.
    Passages captions;
    for (const SlideObject& object : reading.objects)
        captions += object.caption;
    writer.addText("f", "3", reading.note);
    writer.addText("f", "4", captions);
    writer.addText("f", "5", reading.byline);
    for (const SlideObject& object : reading.objects)
        writer.addObject(object);
    return readingJson(reading, slideId, kind, writer.units());
}

QJsonObject wholeUnitsJson(const SlideContent& content, const Reading& reading, int slideId)
{
    const SlideRoles roles = rolesOf(content, reading, {});
    Elements elements = roles.elements;
    // The cards' shapes come behind the others, as plain text. One that is in both lists keeps its
    // first role, because the loop below skips what has been told.
    for (const Elements& card : roles.cards)
        for (const Element& element : card)
            elements.append({Role::Text, element.shape, {}});

    QJsonArray entries;
    // Shapes that are done. The entries fill it first, so that a box with contents isn't labelled
    // a second time as a whole.
    QSet<int> told;
    // For other types the loop doesn't run, and all shapes are told by their roles.
    for (int i = 0; reading.type == "contents" && i < reading.items.size(); ++i) {
        const SlideItem& item = reading.items[i];
        entries.append(entryUnit(content, item, i + 1));
        told.insert(item.passages().first().parts.first().shape);
        if (!standsAlone(content, item.number))
            continue;
        const int number = item.number.first().shape;
        entries.append(unit("l_h_i", QString("1_%1_1").arg(i + 1), {content.shapes[number].id}));
        told.insert(number);
    }
    QJsonArray units;
    QHash<QString, int> counts;
    for (const Element& element : qAsConst(elements)) {
        if (told.contains(element.shape))
            continue;
        told.insert(element.shape);
        const SlideShape& shape = content.shapes[element.shape];
        // Numbers run by type and not by subtype: an author "fb" and then a date "fc" become "f" 1
        // and "f" 2.
        const QString letters = lettersOf(element, shape), type = letters.left(1);
        QJsonObject entry = unit(type, QString::number(++counts[type]), {shape.id});
        if (letters.size() > 1) {
            QJsonObject label = entry["label"].toObject();
            label["OVO_VQ_UNIT_TEXT_SUBTYPE"] = letters.mid(1);
            entry["label"] = label;
        }
        units.append(entry);
    }
    // Collected first because they claim their shapes, but written last.
    for (const QJsonValue entry : qAsConst(entries))
        units.append(entry);
    return readingJson(reading, slideId, QStringLiteral("normal"), units);
}
