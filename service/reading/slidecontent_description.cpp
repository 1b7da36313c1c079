#include "service/reading/slidecontent.h"

#include <QJsonArray>

namespace
{

using Kind = SlideShape::Kind;

enum ShapeType { Group = 6, Embedded = 7, Line = 9, Linked = 10, Control = 12, Picture = 13, Media = 16 };
enum FillType { NoFill = 0, PictureFill = 6 };
enum BulletType { NoBullet = 0, NumberBullet = 2 };
const QVector<int> letteredStyles{0, 1, 8, 9, 10, 11};
constexpr int titleLayout = 1;
constexpr int sectionLayout = 33;

Kind kindOf(const QJsonObject& shape)
{
    static const QHash<int, Kind> kinds{{Group, Kind::Group},  {Embedded, Kind::Other}, {Line, Kind::Line},
                                        {Linked, Kind::Other}, {Control, Kind::Other},  {Picture, Kind::Picture},
                                        {Media, Kind::Media}};
    if (shape["hasTable"].toBool())
        return Kind::Table;
    if (shape["hasChart"].toBool())
        return Kind::Chart;
    if (shape["hasSmartArt"].toBool())
        return Kind::Diagram;
    if (shape.contains("oleFormat"))
        return Kind::Other;
    return shape.contains("picture") ? Kind::Picture : kinds.value(shape["shapeType"].toInt(), Kind::Text);
}

QRectF boxIn(const QJsonValue& entry)
{
    return {entry["left"].toDouble(), entry["top"].toDouble(), entry["width"].toDouble(), entry["height"].toDouble()};
}

SlideLine readLine(const QJsonValue& entry)
{
    SlideLine line;
    line.text = entry["charCount"].toInt() > 0 ? entry["data"].toString() : QString();
    line.level = 1 + std::clamp(entry["outLine"].toInt(), 0, 8);
    const int bullet = entry["bulletType"].toInt();
    line.mark = bullet == NoBullet ? Mark::None : bullet == NumberBullet ? Mark::Number : Mark::Bullet;
    line.isLettered = bullet == NumberBullet && letteredStyles.contains(entry["bulletStyle"].toInt(-1));
    line.margin = std::max(0.0, entry["marginRaw"].toDouble());
    line.box = boxIn(entry);
    takeFonts(line, entry["font"].toArray(), "fontSize", "fillForeRGB");
    return line;
}

// Breaks and paragraph marks are told alike. Where paragraphs keep a distance, a line without it follows a break.
bool followsBreak(const QJsonValue& before, const QJsonValue& entry)
{
    const double distance = before["marginGraphAfter"].toDouble() + entry["marginGraphBefore"].toDouble();
    const double gap = boxIn(entry).top() - boxIn(before).bottom();
    return distance >= 2 && before["charCount"].toInt() > 0 && before["outLine"] == entry["outLine"] &&
           !boxIn(entry).isEmpty() && std::abs(gap) < distance / 5;
}

QVector<SlideLine> readLines(const QJsonArray& entries)
{
    QVector<SlideLine> lines;
    int start = 0;
    for (int i = 0; i < entries.size(); ++i) {
        SlideLine line = readLine(entries[i]);
        line.start = start;
        line.followsBreak = i > 0 && followsBreak(entries[i - 1], entries[i]);
        start += line.text.size() + 1;
        if (!line.text.trimmed().isEmpty())
            lines.append(line);
    }
    // Among words a masked sign by itself was a blank that kept its line.
    if (lines.size() > 1)
        lines.erase(std::remove_if(lines.begin(), lines.end(), [](auto& line) { return line.text == "*"; }),
                    lines.end());
    return lines;
}

QVector<TableCell> readCells(const QJsonArray& ranges)
{
    constexpr int most = 1000; // rows or columns
    QVector<TableCell> cells;
    for (const QJsonValue range : ranges) {
        const auto number = [&](const char* name) { return std::clamp(range[name].toInt(), 0, most); };
        TableCell cell{number("rowBegin"), number("colBegin"), 1, 1, {}};
        cell.rows = std::max(1, number("rowEnd") - cell.row + 1);
        cell.columns = std::max(1, number("colEnd") - cell.column + 1);
        for (const QJsonValue line : range["text"].toArray())
            cell.lines += line["data"].toString();
        cells.append(cell);
    }
    return cells;
}

SlideShape readShape(const QJsonObject& entry)
{
    SlideShape shape;
    shape.id = entry["shapeID"].toInt(-1);
    shape.kind = kindOf(entry);
    shape.isFilm = shape.kind == Kind::Media && entry["mediaType"].toInt() == 0;
    shape.box = boxIn(entry);
    shape.rotation = entry["rotation"].toDouble();
    const int fill = entry["background"]["bgFill"]["fillType"].toInt();
    shape.isPainted = fill != NoFill || entry["background"]["bgLine"]["lineType"].toInt() != NoFill;
    if (entry.contains("placeholderType"))
        shape.placeholder = placeholderName(entry["placeholderType"].toInt());
    shape.unitType = entry["tag"]["OVO_VQ_UNIT_TYPE"].toString();
    shape.unitIndex = unitIndexOf(shape.unitType, entry["tag"]["OVO_VQ_UNIT_INDEX"].toString(),
                                  entry["tag"]["OVO_VQ_UNIT_ID"].toString());
    const QJsonValue likes = entry["elsewhere"];
    shape.likes = {likes["slides"].toInt(), likes["sameText"].toInt()};
    shape.cells = readCells(entry["cellRange"].toArray());
    if (shape.kind == Kind::Text && !entry["isEmptyPlaceholder"].toBool())
        shape.lines = readLines(entry["text"].toArray());
    if (shape.kind == Kind::Text && fill == PictureFill)
        shape.kind = Kind::Other;
    return shape;
}

} // namespace

QString placeholderName(int type)
{
    static const QHash<int, QString> names{{1, "title"},   {3, "title"},   {5, "title"},   {4, "subTitle"},
                                           {13, "footer"}, {14, "footer"}, {15, "footer"}, {16, "footer"}};
    return names.value(type, "body");
}

QString layoutName(int type)
{
    return type == titleLayout ? "title" : type == sectionLayout ? "sectionTitle" : "";
}

void takeFonts(SlideLine& line, const QJsonArray& fonts, const char* sizeKey, const char* inkKey)
{
    int longest = -1, bold = 0;
    for (const QJsonValue font : fonts) {
        const int length = font["length"].toInt(line.text.size());
        bold += font["bold"].toInt() == 1 ? length : 0;
        if (length <= longest)
            continue;
        longest = length;
        line.size = font[sizeKey].toDouble();
        line.face = font["name"].toString();
        if (const QString color = font[inkKey].toString(); !color.isEmpty())
            line.ink = QColor('#' + color.mid(2, 6));
    }
    line.bold = bold > 0 && bold >= line.text.trimmed().size() - 1;
}

SlideContent readDescription(const QJsonObject& description)
{
    const QJsonValue slide = description["slide"];
    SlideContent content;
    content.size = {slide["width"].toDouble(), slide["height"].toDouble()};
    content.index = slide["slideIndex"].toInt(1);
    content.count = description["slideCount"].toInt(1);
    for (const QJsonValue colour : description["deckColors"].toArray())
        if (const QColor one(colour.toString()); one.isValid())
            content.deckColours += one;
    const QJsonValue tags = slide["tag"];
    content.type = tags["OVO_VQ_SLIDE_TYPE"].toString();
    content.templateId = tags["OVO_VQ_TEMPLATE_CATEGORY"].toString() + tags["OVO_VQ_TEMPLATE_INDEX"].toString();
    content.layout = layoutName(slide["slideLayout"].toInt());
    for (const QJsonValue entry : slide["shapes"].toArray()) {
        content.hasControls |= entry["shapeType"] == Control;
        const int position = content.shapes.size();
        content.shapes.append(readShape(entry.toObject()));
        for (const QJsonValue member : entry["group"].toArray()) {
            content.shapes.append(readShape(member.toObject()));
            content.shapes.last().group = position;
            content.shapes.last().likes = content.shapes[position].likes;
        }
    }
    return content;
}

SlideContent readShapeDescription(const QJsonObject& shape)
{
    SlideContent content;
    content.shapes.append(readShape(shape));
    return content;
}
