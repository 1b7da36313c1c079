// What the text recognition services answered about one shape: the unit that it is, and the paragraphs found in it.
#pragma once

#include "zenpando/document/recognition/beautifyunitextinfo.h"

#include <QJsonObject>

class ShapeRecogniseDataHelper
{
public:
    virtual ~ShapeRecogniseDataHelper() = default;

    // Adds to what is there; an answer without label or shape changes nothing.
    virtual void parse(const QJsonObject& answer);
    virtual void clear();

    int shapeId = -1;
    BeautifyTextRanges textRanges; // in the order of the answer
    QMap<QString, QString> unitTags;
};
