#include "zenpando/document/description/shaperecognisedatahelper.h"

#include "zenpando/document/tag_keys.h"

#include <QJsonArray>

namespace
{

// [start, end, level], and sometimes an object that tells of blanks and bullets.
BeautifyTextRange readRange(const QJsonArray& entry)
{
    constexpr int withDetails = 4;
    BeautifyTextRange range;
    range.start = entry[0].toInt(-1);
    range.end = entry[1].toInt(-1);
    range.outline = entry[2].toInt(-1);
    if (entry.size() != withDetails)
        return range;
    const QJsonObject details = entry[3].toObject();
    range.spaceStart = details["spaceStart"].toInt(-1);
    range.spaceCount = details["spaceNum"].toInt(-1);
    range.bulletType = details["bulletType"].toInt(-1);
    range.bulletStyle = details["bulletStyle"].toInt(-1);
    range.bulletNumber = details["bulletNum"].toInt(-1);
    range.customBullet = details["bulletCustom"].toString();
    range.split = details["split"].toBool();
    return range;
}

} // namespace

void ShapeRecogniseDataHelper::parse(const QJsonObject& answer)
{
    if (!answer.contains("label") || !answer.contains("shape_id"))
        return;
    const QJsonObject label = answer["label"].toObject();
    for (const QString& key : {TagKey::unitIndex, TagKey::unitType})
        unitTags[key] = label[key].toString();
    shapeId = answer["shape_id"].toArray().first().toInt();
    for (const QJsonValue range : answer["text_range"].toArray().first().toArray())
        textRanges.append(readRange(range.toArray()));
}

void ShapeRecogniseDataHelper::clear()
{
    shapeId = -1;
    textRanges.clear();
    unitTags.clear();
}
