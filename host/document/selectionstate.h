// What was selected, by lasting names, so that undo can bring it back.
#pragma once

#include <QVector>

struct SelectionState {
    QVector<int> slides;       // ids, the current one last
    QVector<int> shapes;       // ids on the current slide, group members included
    int textShape = 0;         // shape whose text is being edited; 0 = none
    int textStart = 0;
    int textLength = 0;

    bool operator==(const SelectionState& other) const
    {
        return slides == other.slides && shapes == other.shapes && textShape == other.textShape
               && textStart == other.textStart && textLength == other.textLength;
    }
};
