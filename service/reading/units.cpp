#include "service/reading/units.h"

#include <QJsonArray>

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

// Ends are inclusive, and the mark of a paragraph belongs to the range that reaches it.
QJsonArray rangeOf(const SlideLine& line, const TextPart& part, int from)
{
    const int end = part.start + part.length;
    if (line.text.midRef(end).trimmed().isEmpty())
        return {line.start + from, line.start + line.text.size(), line.level};
    return {line.start + from, line.start + end - 1, line.level, QJsonObject{{"split", true}}};
}

class UnitWriter
{
public:
    explicit UnitWriter(const SlideContent& content)
        : m_content(content)
    {
    }

    // Clients lose what no range holds, so the first part of a line takes along what was typed before it.
    void addText(const QString& type, const QString& index, const Passages& passages)
    {
        std::map<int, QJsonArray> ranges; // by shape
        for (const Passage& passage : passages)
            for (const TextPart& part : passage.parts) {
                const SlideLine& line = lineOf(m_content, part);
                const bool isFirst = !m_begun.contains({part.shape, part.line});
                m_begun.insert({part.shape, part.line});
                ranges[part.shape].append(rangeOf(line, part, isFirst ? 0 : part.start));
            }
        QJsonArray ids, texts;
        for (const auto& [shape, list] : ranges) {
            ids.append(m_content.shapes[shape].id);
            texts.append(list);
        }
        QJsonObject entry = unit(type, index, ids);
        entry["text_range"] = texts;
        if (!ids.isEmpty())
            m_units.append(entry);
    }

    void addObject(const SlideObject& object)
    {
        static const std::map<Kind, QString> letters = {
            {Kind::Picture, "d"}, {Kind::Table, "β"}, {Kind::Chart, "α"}, {Kind::Diagram, "η"}, {Kind::Media, "θ"}};
        for (const int shape : object.shapes)
            if (const auto letter = letters.find(m_content.shapes[shape].kind); letter != letters.end())
                m_units.append(
                    unit(letter->second, QString::number(++m_counts[letter->second]), {m_content.shapes[shape].id}));
    }

    QJsonArray units() const { return m_units; }

private:
    const SlideContent& m_content;
    QJsonArray m_units;
    QSet<QPair<int, int>> m_begun; // lines
    QHash<QString, int> m_counts;
};

} // namespace

QJsonObject unitsJson(const SlideContent& content, const Reading& reading, int slideId)
{
    UnitWriter writer(content);
    writer.addText("a", "1", reading.title);
    writer.addText("b", "1", reading.subtitle);
    writer.addText("e", "1", reading.number);
    writer.addText("f", "2", reading.lead);
    for (int i = 0; i < reading.items.size(); ++i) {
        const SlideItem& item = reading.items[i];
        const QString index = QString("1_%1").arg(i + 1);
        if (reading.items.size() == 1) {
            writer.addText("f", "1", item.passages());
        } else if (reading.type == "contents") {
            writer.addText("l_t", index, item.passages());
        } else {
            writer.addText("l_h_a", index + "_1", item.heading);
            writer.addText("l_h_f", index + "_1", item.detail);
        }
    }
    Passages captions;
    for (const SlideObject& object : reading.objects)
        captions += object.caption;
    writer.addText("f", "3", reading.note);
    writer.addText("f", "4", captions);
    writer.addText("f", "5", reading.byline);
    for (const SlideObject& object : reading.objects)
        writer.addObject(object);
    return {{"id", slideId},
            {"isAI", 1},
            {"label", QJsonObject{{"OVO_VQ_SLIDE_TYPE", reading.type}}},
            {"recType", "normal"},
            {"priority", 0},
            {"layoutType", reading.items.size() > 1 ? 2 : 1},
            {"textUneven", 0},
            {"shapes", writer.units()}};
}
