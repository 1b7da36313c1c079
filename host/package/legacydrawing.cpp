// These drawings are no proper XML, so they are searched as text.
#include "host/package/legacydrawing.h"

#include "host/package/journal.h"

#include <QRegularExpression>

#include <algorithm>
#include <cmath>

namespace package
{

namespace
{

constexpr double emuPerPoint = 12700;
const QLatin1String idStart("_x0000_s");
const QLatin1String controlType("#_x0000_t201");
const QStringList sides{"left", "top", "width", "height"};

// The first one with this name.
QRegularExpressionMatch attribute(const QString& shape, const char* name)
{
    // Takes the whole name after a space, so "id" isn't found within "o:spid". The value ends at
    // the same kind of quote that opened it.
    static const QRegularExpression any(QStringLiteral("\\s(?<name>[\\w:]+)=([\"'])(?<value>[^<>]*?)\\2"));
    for (auto matches = any.globalMatch(shape); matches.hasNext();)
        if (const QRegularExpressionMatch match = matches.next(); match.capturedRef("name") == QLatin1String(name))
            return match;
    return {};
}

QString valueOf(const QString& shape, const char* name)
{
    return attribute(shape, name).captured("value");
}

QString nameOf(const QString& declaration)
{
    return declaration.section(':', 0, 0).trimmed();
}

// "36pt" gives 36 * 12700 = 457200. A number without a known unit counts as pixels, and text that
// is no number gives 0.
double emuOf(const QString& length)
{
    static const QHash<QString, double> units{{"pt", emuPerPoint}, {"in", 914400}, {"cm", 360000},
                                              {"mm", 36000},       {"pc", 152400}, {"px", 9525}};
    constexpr double farthest = 1e10;
    const QString unit = length.right(2);
    const double emu =
        units.contains(unit) ? length.chopped(2).toDouble() * units[unit] : length.toDouble() * units["px"];
    // The limit keeps absurd lengths within a range that later arithmetic can bear.
    return std::isfinite(emu) ? std::round(std::clamp(emu, -farthest, farthest)) : 0;
}

QRectF placeOf(const QString& shape)
{
    // In the order of the list of sides. What the style doesn't name stays 0, and a negative width
    // or height becomes 0.
    double values[4] = {};
    for (const QString& declaration : valueOf(shape, "style").split(';'))
        if (const int side = sides.indexOf(nameOf(declaration)); side >= 0)
            values[side] = emuOf(declaration.section(':', 1).trimmed());
    return {values[0], values[1], std::max(0.0, values[2]), std::max(0.0, values[3])};
}

QString placed(QString shape, const QRectF& place)
{
    const QRegularExpressionMatch style = attribute(shape, "style");
    // A shape that is already there keeps its style letter for letter.
    if (!style.hasMatch() || placeOf(shape) == place)
        return shape;
    QStringList declarations;
    for (const QString& declaration : style.captured("value").split(';', Qt::SkipEmptyParts))
        if (!sides.contains(nameOf(declaration)))
            declarations << declaration;
    const double values[] = {place.x(), place.y(), place.width(), place.height()};
    // Five decimals of a point are about an eighth of an EMU, so reading the text back rounds to
    // the same whole number. 457200 is written as 36.00000pt.
    for (int side = 0; side < sides.size(); ++side)
        declarations << sides[side] + ':' + QString::number(values[side] / emuPerPoint, 'f', 5) + "pt";
    return shape.replace(style.capturedStart("value"), style.capturedLength("value"), declarations.join(';'));
}

// An element that isn't closed reaches up to the next one.
int lengthOfElement(const QStringRef& text)
{
    const QLatin1String end("</v:shape>");
    const int head = text.indexOf('>');
    // A self-closing element ends with its own head; looking for an end tag would run on into what
    // follows.
    if (head > 0 && text[head - 1] == '/')
        return head + 1;
    const int found = text.indexOf(end);
    return found < 0 ? text.size() : found + end.size();
}

} // namespace

LegacyDrawing::LegacyDrawing(Part& page)
    : m_page(page)
    , m_part(page.firstTarget(QStringLiteral("/vmlDrawing")))
{
    if (!m_part)
        return;
    const QByteArray bytes = m_part->bytes();
    m_text = QString::fromLatin1(bytes.constData(), bytes.size());
    static const QRegularExpression opening(QStringLiteral("<v:shape\\s"));
    std::vector<int> starts;
    for (auto match = opening.globalMatch(m_text); match.hasNext();)
        starts.push_back(match.next().capturedStart());
    // The end of the text serves as one more start, so that the last shape has a limit too.
    starts.push_back(m_text.size());
    for (size_t index = 0; index + 1 < starts.size(); ++index) {
        m_shapes.push_back(
            {starts[index], lengthOfElement(m_text.midRef(starts[index], starts[index + 1] - starts[index]))});
        const QString shape = textOf(int(index));
        // A shape can be found by either id. When two shapes claim the same one, the first keeps
        // it.
        for (const char* name : {"o:spid", "id"})
            if (const QString id = valueOf(shape, name); !id.isEmpty() && !m_indexes.contains(id))
                m_indexes.insert(id, int(index));
    }
}

// Both "_x0000_s1026" and "1026" give 1026. Other names and negative numbers give 0.
int LegacyDrawing::numberOf(const QString& shapeId)
{
    return std::max(0, shapeId.midRef(shapeId.startsWith(idStart) ? idStart.size() : 0).toInt());
}

int LegacyDrawing::indexOf(const QString& shapeId) const
{
    const int number = numberOf(shapeId);
    // Numbers are looked up in their long form, so either spelling finds the shape; other names
    // are looked up as they stand.
    return m_indexes.value(number > 0 ? idStart + QString::number(number) : shapeId, -1);
}

QString LegacyDrawing::textOf(int index) const
{
    return index < 0 ? QString() : m_text.mid(m_shapes[index].start, m_shapes[index].length);
}

Part* LegacyDrawing::picture(const QString& shapeId) const
{
    const QString shape = textOf(indexOf(shapeId));
    const int image = shape.indexOf(QLatin1String("<v:imagedata"));
    // Without a drawing the shape's text is empty, so this returns before the missing part is
    // used.
    if (image < 0)
        return nullptr;
    // Read from the image element onwards, so that ids on earlier elements aren't taken for the
    // picture's.
    const QString id = valueOf(shape.mid(image), "o:relid");
    return m_part->target(id.isEmpty() ? valueOf(shape.mid(image), "r:id") : id);
}

QRectF LegacyDrawing::place(const QString& shapeId) const
{
    return placeOf(textOf(indexOf(shapeId)));
}

void LegacyDrawing::writeControls(Journal& journal, const QHash<QString, QRectF>& places) const
{
    if (m_shapes.empty())
        return;
    QHash<int, QRectF> byIndex;
    // Unknown ids all land on -1, which no shape has, so their places are ignored.
    for (auto each = places.begin(); each != places.end(); ++each)
        byIndex.insert(indexOf(each.key()), *each);

    QString text;
    int done = 0;
    bool hasShapes = false;
    for (int index = 0; index < int(m_shapes.size()); ++index) {
        // Whatever stands between the shapes is copied unchanged.
        text += m_text.midRef(done, m_shapes[index].start - done);
        done = m_shapes[index].start + m_shapes[index].length;
        const QString shape = textOf(index);
        // Only controls go when they have no place given; shapes of other types stay as they are.
        if (!byIndex.contains(index) && valueOf(shape, "type") == controlType)
            continue;
        text += byIndex.contains(index) ? placed(shape, byIndex[index]) : shape;
        hasShapes = true;
    }
    text += m_text.midRef(done);
    if (hasShapes) {
        journal.setBytes(*m_part, text.toLatin1());
        return;
    }
    // Walks a copy of the list, because removing a relationship changes the original.
    for (const Relationship& each : std::vector(m_page.relationships()))
        if (m_page.targetOf(each) == m_part)
            journal.removeRelationship(m_page, each.id);
}

} // namespace package
