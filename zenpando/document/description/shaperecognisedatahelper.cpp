#include "zenpando/document/description/shaperecognisedatahelper.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/recognition/recognition_answer.h"

#include <QJsonArray>

void ShapeRecogniseDataHelper::parse(const QJsonObject& answer)
{
    if (!answer.contains("label") || !answer.contains("shape_id"))
        return;
    const QJsonObject label = answer["label"].toObject();
    for (const QString& key : {TagKey::unitIndex, TagKey::unitType})
        unitTags[key] = label[key].toString();
    shapeId = answer["shape_id"].toArray().first().toInt();
    for (const QJsonValue range : answer["text_range"].toArray().first().toArray()) {
        textRanges.append(parseTextRange(range.toArray()));
        textRanges.last().deleteEnter = false; // here paragraphs are only ever split
    }
}

void ShapeRecogniseDataHelper::clear()
{
    shapeId = -1;
    textRanges.clear();
    unitTags.clear();
}
