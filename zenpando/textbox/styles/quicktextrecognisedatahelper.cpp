/*
 * Turns the service's answer about one box into a kind and paragraph ranges with bounded levels;
 * an answer without label or shape_id changes nothing.
 */
#include "zenpando/textbox/styles/quicktextrecognisedatahelper.h"

#include <algorithm>

void QuickTextRecogniseDataHelper::parse(const QJsonObject& answer)
{
    constexpr int deepest = 9;
    if (!answer.contains("label") || !answer.contains("shape_id"))
        return;
    ShapeRecogniseDataHelper::parse(answer);
    shapeId = answer["shape_id"].toInt(); // here it is no list
    kindLabel = answer["type"].toString();
    // The base class has to parse first, as this corrects its ranges: level 12 becomes 9, and -1
    // becomes 0.
    for (BeautifyTextRange& range : textRanges)
        range.outline = std::clamp(range.outline, 0, deepest);
}

void QuickTextRecogniseDataHelper::clear()
{
    ShapeRecogniseDataHelper::clear();
    kindLabel.clear();
}

int QuickTextRecogniseDataHelper::countOfLevel(int level) const
{
    return int(std::count_if(textRanges.begin(), textRanges.end(),
                             [level](const BeautifyTextRange& range) { return range.outline == level; }));
}
