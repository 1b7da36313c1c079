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

} // namespace

void writeSlideRecData(const SlideRecContext& store, QJsonObject& request)
{
    QJsonArray readings;
    for (const SlideRecUnit& reading : store.readings())
        readings.append(slideRecordToJson(reading));
    request.insert("slideRecData", readings);
}
