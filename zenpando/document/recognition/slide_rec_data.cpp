/*
 * Turns the readings of a SlideRecContext into the JSON array "slideRecData" and back. Writing
 * goes down from reading to unit to ranges, with toJson overloads for numbers, ranges and nested
 * lists; reading goes the same way through listOf, which takes a reader for the elements. Absent
 * or mistyped values become 0, false, an empty string or an empty list instead of an error. The
 * two directions differ for groups: withGroup is written as a number, but is read into groupMap,
 * and just for readings of type "group".
 */
#include "zenpando/document/recognition/slide_rec_data.h"

#include "zenpando/document/recognition/slidereccontext.h"

#include <QJsonArray>
#include <QJsonObject>

namespace
{

QJsonValue toJson(int number)
{
    return number;
}

QJsonValue toJson(const BeautifyTextRange& range)
{
    return QJsonObject{{"startPos", range.start},
                       {"endPos", range.end},
                       {"outLine", range.outline},
                       {"spaceStart", range.spaceStart},
                       {"spaceNum", range.spaceCount},
                       {"bulletType", range.bulletType},
                       {"bulletStyle", range.bulletStyle},
                       {"bulletNum", range.bulletNumber},
                       {"bSplit", range.split},
                       {"bulletCustom", range.customBullet}};
}

// Calls itself for nested lists, so mergeGroups becomes an array of arrays of numbers. The
// overload for int has to be declared before this template, since an int brings no
// argument-dependent lookup that could find a later one.
template<typename Element>
QJsonValue toJson(const QVector<Element>& elements)
{
    QJsonArray array;
    for (const Element& element : elements)
        array.append(toJson(element));
    return array;
}

QJsonObject unitRecordToJson(const BeautifyUnitExtInfo& unit)
{
    QJsonArray tags;
    for (auto tag = unit.tags.begin(); tag != unit.tags.end(); ++tag)
        tags.append(QJsonObject{{"key", tag.key()}, {"value", tag.value()}});
    QJsonObject object{{"tags", tags},
                       {"shapeIds", toJson(unit.shapeIds)},
                       {"textRanges", toJson(unit.paragraphs)},
                       {"textRanges2", toJson(unit.secondaryParagraphs)},
                       {"mergeTextrangeIdxs", toJson(unit.mergeGroups)},
                       {"overlying", unit.overlying},
                       {"outline_type", unit.outlineType}};
    // The reader tells an absent key from a present one, so 0, which stands for no group, is left
    // out instead of written.
    if (unit.withGroup != 0)
        object.insert("with_group", unit.withGroup);
    return object;
}

QJsonObject slideRecordToJson(const SlideRecUnit& reading)
{
    QJsonArray units;
    for (const BeautifyUnitExtInfo& unit : reading.units)
        units.append(unitRecordToJson(unit));
    return {{"index", reading.index},     {"priority", reading.priority},     {"layoutType", reading.layoutType},
            {"recType", reading.recType}, {"textUneven", reading.textUneven}, {"units", units}};
}

// The element type comes from what the reader returns: with readRanges as reader the result is a
// list of range lists. Anything that is not an array gives an empty list.
template<typename Read>
auto listOf(const QJsonValue& array, Read read)
{
    QVector<decltype(read(array))> list;
    for (const QJsonValue element : array.toArray())
        list.append(read(element));
    return list;
}

QVector<int> readNumbers(const QJsonValue& array)
{
    return listOf(array, [](const QJsonValue& number) { return number.toInt(); });
}

BeautifyTextRanges readRanges(const QJsonValue& array)
{
    return listOf(array, [](const QJsonValue& range) {
        return BeautifyTextRange{.start = range["startPos"].toInt(),
                                 .end = range["endPos"].toInt(),
                                 .outline = range["outLine"].toInt(),
                                 .spaceStart = range["spaceStart"].toInt(),
                                 .spaceCount = range["spaceNum"].toInt(),
                                 .bulletType = range["bulletType"].toInt(),
                                 .bulletStyle = range["bulletStyle"].toInt(),
                                 .bulletNumber = range["bulletNum"].toInt(),
                                 .split = range["bSplit"].toBool(),
                                 .customBullet = range["bulletCustom"].toString()};
    });
}

// The caller passes in whether the reading is of type "group", as the unit's own JSON doesn't say
// so. Without that type or without "with_group", groupMap and overlying keep their defaults even
// if "overlying" is there.
BeautifyUnitExtInfo readUnitExtInfo(const QJsonValue& object, bool isOfGroupReading)
{
    BeautifyUnitExtInfo unit;
    for (const QJsonValue tag : object["tags"].toArray())
        unit.tags.insert(tag["key"].toString(), tag["value"].toString());
    unit.shapeIds = readNumbers(object["shapeIds"]);
    unit.paragraphs = listOf(object["textRanges"], readRanges);
    unit.secondaryParagraphs = listOf(object["textRanges2"], readRanges);
    const QJsonValue merged = object["mergeTextrangeIdxs"];
    // The list is accepted under two spellings of its key. The first, which the writer uses, wins
    // when it holds an array.
    unit.mergeGroups = listOf(merged.isArray() ? merged : object["merge_textrange_idxs"], readNumbers);
    unit.outlineType = object["outline_type"].toString();
    if (isOfGroupReading && !object["with_group"].isUndefined()) {
        // Needs shapeIds, so it comes after they are read. A unit without shapes is entered under
        // id 0.
        unit.groupMap.insert(unit.shapeIds.value(0), object["with_group"].toInt());
        unit.overlying = object["overlying"].toBool();
    }
    return unit;
}

SlideRecUnit readSlideRecUnit(const QJsonValue& object)
{
    // Read ahead of the other members because the units are parsed differently for "group", and in
    // the initializer below they come before recType.
    const QString type = object["recType"].toString();
    const auto readUnit = [&](const QJsonValue& unit) { return readUnitExtInfo(unit, type == QLatin1String("group")); };
    return {.index = object["index"].toInt(),
            .priority = object["priority"].toInt(),
            .layoutType = object["layoutType"].toInt(),
            .units = listOf(object["units"], readUnit),
            .recType = type,
            .textUneven = object["textUneven"].toInt()};
}

} // namespace

// A "slideRecData" that is already in the request is replaced, not extended.
void writeSlideRecData(const SlideRecContext& store, QJsonObject& request)
{
    QJsonArray readings;
    for (const SlideRecUnit& reading : store.readings())
        readings.append(slideRecordToJson(reading));
    request.insert("slideRecData", readings);
}

// A request without the member empties the store's readings.
void readSlideRecData(SlideRecContext& store, const QJsonObject& request)
{
    store.setReadings(listOf(request["slideRecData"], readSlideRecUnit));
}
