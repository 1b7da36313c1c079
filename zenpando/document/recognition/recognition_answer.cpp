/*
 * Turns one JSON reading of a slide into units with tags, shape ids and text ranges. Both entry
 * points build the units the same way; the full one then goes over the finished list to mark
 * overlying units, fill group maps and set outline types, for which it looks up the shapes' texts
 * on the slide. Each unit keeps the ranges as told in one list, while a second list takes the
 * bullets and moved positions that are worked out here.
 */
#include "zenpando/document/recognition/recognition_answer.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/recognition/paragraph_levels.h"
#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/text/textbody.h"

#include <QJsonArray>
#include <QJsonObject>

#include <algorithm>
#include <array>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int plainRange = 3; // numbers of a range; a fourth member describes its bullet

// Never fails: a member that isn't a number becomes 0, and a value that isn't an array gives an
// empty list. So ['x'] gives {0}, but 'x' alone gives {}.
QVector<int> parseNumbers(const QJsonValue& array)
{
    QVector<int> numbers;
    for (const QJsonValue& number : array.toArray())
        numbers.append(number.toInt());
    return numbers;
}

enum class Parse { Quick, Full };

QMap<QString, QString> parseTags(const QJsonObject& label, Parse parse)
{
    QMap<QString, QString> tags;
    // These three keys are put in even when the label lacks them, with an empty value, so later
    // code can look up the type without a check.
    for (const QString& key : {TagKey::unitIndex, TagKey::unitType, TagKey::diagramModelType})
        tags.insert(key, label[key].toString());
    if (parse == Parse::Full && isTextUnitType(tags[TagKey::unitType]))
        tags.insert(TagKey::unitTextSubType, label[TagKey::unitTextSubType].toString());
    // A relation told as a string reads as 0 here and is left out, like a missing one.
    if (const int related = label[TagKey::unitRelateUnitId].toInt(); related > 0)
        tags.insert(TagKey::unitRelateUnitId, QString::number(related));
    return tags;
}

std::optional<BeautifyUnitExtInfo> parseUnit(const QJsonObject& shape, Parse parse)
{
    if (!shape.contains(QStringLiteral("label")) || !shape.contains(QStringLiteral("shape_id")))
        return std::nullopt;
    BeautifyUnitExtInfo unit;
    unit.tags = parseTags(shape[QStringLiteral("label")].toObject(), parse);
    unit.shapeIds = parseNumbers(shape[QStringLiteral("shape_id")]);
    // The outer array has one entry per shape, at the same position as in shape_id; readOutline
    // relies on that pairing.
    for (const QJsonValue& ofShape : shape[QStringLiteral("text_range")].toArray()) {
        BeautifyTextRanges ranges;
        for (const QJsonValue& range : ofShape.toArray()) {
            // One short range drops the whole unit, not just the range: with [[0, 4, 1], [5, 6]]
            // the second has two members, and the unit is gone.
            if (range.toArray().size() < plainRange)
                return std::nullopt;
            ranges.append(parseTextRange(range.toArray()));
        }
        unit.paragraphs.append(ranges);
    }
    // The copy is the one that readOutline and makeRoomForSplits change; the first list stays as
    // the service told it. The quick way leaves the copy empty.
    if (parse == Parse::Full)
        unit.secondaryParagraphs = unit.paragraphs;
    for (const QJsonValue& group : shape[QStringLiteral("merge_textrange_idxs")].toArray())
        unit.mergeGroups.append(parseNumbers(group));
    unit.withGroup = shape[QStringLiteral("with_group")].toInt();
    unit.layerLevel = shape[QStringLiteral("layerLevel")].toString();
    unit.highlight = shape[QStringLiteral("bHighLight")].toBool();
    unit.compatible = shape[QStringLiteral("bCompatible")].toBool();
    unit.pictureType = shape[QStringLiteral("picture_type")].toString();
    return unit;
}

void markOverlyingUnits(QVector<BeautifyUnitExtInfo>& units)
{
    // with_group holds a shape id. The ids are gathered in a pass of their own because a unit can
    // be named by one that comes later in the list.
    QSet<int> groups;
    for (const BeautifyUnitExtInfo& unit : qAsConst(units))
        if (unit.withGroup != 0)
            groups.insert(unit.withGroup);
    for (BeautifyUnitExtInfo& unit : units)
        unit.overlying = std::any_of(unit.shapeIds.begin(), unit.shapeIds.end(),
                                     [&](int shapeId) { return groups.contains(shapeId); });
}

// Also asks the text for the bullets that the service didn't tell.
OutlineType readOutline(BeautifyUnitExtInfo& unit, _Slide& slide)
{
    std::array<int, 4> counts{}; // by level, from 1
    // Guards the access by shape position below. Surplus range lists are allowed and ignored.
    if (unit.secondaryParagraphs.size() < unit.shapeIds.size())
        return OutlineType::Invalid;
    for (int i = 0; i < unit.shapeIds.size(); ++i) {
        const text::TextBody* body = getShapeTextBody(getDrawingShape(slide.shapes().findById(unit.shapeIds[i])));
        if (!body)
            return OutlineType::Invalid;
        for (BeautifyTextRange& range : unit.secondaryParagraphs[i]) {
            // A level outside 1 to 3 isn't counted, but its range can still get a bullet below.
            // Levels 1, 9 count as a single level 1.
            if (range.outline > 0 && range.outline < int(counts.size()))
                ++counts[size_t(range.outline)];
            // A bullet type of 0 is an answer and stays; a negative one means that nothing was
            // told. A start outside the text has no paragraph to ask.
            if (range.bulletType < 0 && body->paragraphAt(range.start) >= 0)
                range.bulletType = body->paragraphProperties(range.start).bulletKind();
        }
    }
    return outlineTypeFromCounts(counts[1], counts[2], counts[3]);
}

// Each paragraph that is to be split gets one more character, and moves all behind it.
void makeRoomForSplits(BeautifyTextRanges& ranges)
{
    // Counts the splits so far, so the ranges must come in text order. With 0-4 to be split and
    // 5-9 behind it, the first becomes 0-5 and the second 6-10.
    int shift = 0;
    for (BeautifyTextRange& range : ranges) {
        range.start += shift;
        range.end += shift;
        // An empty range makes no room, but has already been moved by the splits before it.
        if (!range.split || range.length() <= 0)
            continue;
        ++range.end;
        ++shift;
    }
}

void assignOutlineTypes(SlideRecUnit& reading, _Slide& slide)
{
    const QSet<int> shared = reading.sharedShapes();
    for (BeautifyUnitExtInfo& unit : reading.units) {
        const QString type = unit.tags[TagKey::unitType];
        if (type.isEmpty())
            return; // the outlines behind a unit without type stay unknown
        if (!isTextBearingUnitType(lastPathPart(type)))
            continue;
        const OutlineType outline = readOutline(unit, slide);
        unit.outlineType = outlineTypeName(outline);
        // Another unit holds ranges of the same shape then. makeRoomForSplits sees the splits of
        // one list only, so moving here would put the two units' positions at odds.
        const bool isPart = unit.shapeIds.size() == 1 && shared.contains(unit.shapeIds.front());
        if (outline == OutlineType::Invalid || isPart)
            continue;
        // Positions count within one shape's text, so the shift starts at 0 again for each list.
        for (BeautifyTextRanges& ranges : unit.secondaryParagraphs)
            makeRoomForSplits(ranges);
    }
}

void fillGroupMaps(QVector<BeautifyUnitExtInfo>& units)
{
    for (BeautifyUnitExtInfo& unit : units)
        if (unit.withGroup != 0)
            unit.groupMap.insert(unit.shapeIds.value(0), unit.withGroup);
}

SlideRecUnitInfo parseReading(const QJsonObject& reading, Parse parse)
{
    SlideRecUnitInfo info;
    info.slideType = reading[QStringLiteral("label")].toObject()[TagKey::slideType].toString();
    info.unit.recType = reading[QStringLiteral("recType")].toString();
    // A missing priority is -1, while a missing layoutType is 1, so an empty object still gives a
    // usable reading without units.
    info.unit.priority = reading[QStringLiteral("priority")].toInt(-1);
    info.unit.layoutType = reading[QStringLiteral("layoutType")].toInt(1);
    info.unit.textUneven = reading[QStringLiteral("textUneven")].toInt();
    // Units that are left out leave no gap, so positions in the result can differ from those in
    // the JSON.
    for (const QJsonValue& shape : reading[QStringLiteral("shapes")].toArray())
        if (const std::optional<BeautifyUnitExtInfo> unit = parseUnit(shape.toObject(), parse))
            info.unit.units.append(*unit);
    return info;
}

} // namespace

BeautifyTextRange parseTextRange(const QJsonArray& range)
{
    BeautifyTextRange parsed;
    // Reading past the end of the array gives an undefined value, which turns into -1, so short
    // arrays are fine here; parseUnit is what refuses them.
    parsed.start = range.at(0).toInt(-1);
    parsed.end = range.at(1).toInt(-1);
    parsed.outline = range.at(2).toInt(-1);
    // The fourth member counts only when it is the last: with five members the bullet details are
    // ignored.
    if (range.size() != plainRange + 1)
        return parsed;
    const QJsonObject more = range.at(plainRange).toObject();
    parsed.spaceStart = more[QStringLiteral("spaceStart")].toInt(-1);
    parsed.spaceCount = more[QStringLiteral("spaceNum")].toInt(-1);
    parsed.bulletType = more[QStringLiteral("bulletType")].toInt(-1);
    parsed.bulletStyle = more[QStringLiteral("bulletStyle")].toInt(-1);
    parsed.bulletNumber = more[QStringLiteral("bulletNum")].toInt(-1);
    parsed.customBullet = more[QStringLiteral("bulletCustom")].toString();
    parsed.split = more[QStringLiteral("split")].toBool();
    parsed.deleteEnter = more[QStringLiteral("delEnter")].toBool();
    return parsed;
}

SlideRecUnitInfo parseRecognizedSlideShapes(const QJsonObject& reading, _Slide& slide)
{
    SlideRecUnitInfo info = parseReading(reading, Parse::Full);
    markOverlyingUnits(info.unit.units);
    if (info.unit.recType == QLatin1String("group"))
        fillGroupMaps(info.unit.units);
    // Needs the slide, and changes the second range lists, so it works on units that have been
    // read completely.
    assignOutlineTypes(info.unit, slide);
    return info;
}

SlideRecUnitInfo parseRecognizedSlideShapes(const QJsonObject& reading)
{
    return parseReading(reading, Parse::Quick);
}
