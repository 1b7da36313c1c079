// What the service has read in the text of one box: its kind and its paragraphs.
#pragma once

#include "zenpando/document/description/shaperecognisedatahelper.h"

class QuickTextRecogniseDataHelper : public ShapeRecogniseDataHelper
{
public:
    void parse(const QJsonObject& answer) override;
    void clear() override;

    int countOfLevel(int level) const; // paragraphs; levels from 1

    QString kindLabel;
};
