#include "zenpando/textbox/styles/quicktextrecognisedatahelper.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/recognition/recognition_answer.h"

#include <QJsonArray>

#include <algorithm>

void QuickTextRecogniseDataHelper::parse(const QJsonObject& answer)
{
    constexpr int deepest = 9;
    if (!answer.contains("label") || !answer.contains("shape_id"))
        return;
    const QJsonObject label = answer["label"].toObject();
    for (const QString& key : {TagKey::unitIndex, TagKey::unitType})
        unitTags[key] = label[key].toString();
    unitType = unitTags[TagKey::unitType];
    shapeId = answer["shape_id"].toInt();
    slideIndex = answer["slide_index"].toInt();
    kindLabel = answer["type"].toString();
    subKind = answer["sub_type"].toString();
    for (const QJsonValue range : answer["text_range"].toArray().first().toArray()) {
        BeautifyTextRange parsed = parseTextRange(range.toArray());
        parsed.outline = std::clamp(parsed.outline, 0, deepest);
        parsed.deleteEnter = false; // here paragraphs are only ever split
        textRanges.append(parsed);
    }
}

void QuickTextRecogniseDataHelper::clear()
{
    ShapeRecogniseDataHelper::clear();
    slideIndex = -1;
    kindLabel.clear();
    subKind.clear();
    unitType.clear();
}

int QuickTextRecogniseDataHelper::countOfLevel(int level) const
{
    return int(std::count_if(textRanges.begin(), textRanges.end(),
                             [level](const BeautifyTextRange& range) { return range.outline == level; }));
}
