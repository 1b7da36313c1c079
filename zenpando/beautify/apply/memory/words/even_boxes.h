// Painted text boxes that are as high as their text needs. In other letters one in a row or a column with others would
// shrink and leave a hole, and one with air below its words would lose it.
#pragma once

#include <QHash>
#include <QSizeF>

class _Slide;

class EvenBoxes
{
public:
    explicit EvenBoxes(_Slide& slide);

    void keep(_Slide& slide) const; // inside the caller's step: they get air instead, and go on growing

private:
    struct Box {
        QSizeF size;
        double air; // above and below its words
        bool isInLine;
    };
    QHash<int, Box> m_boxes; // by their ids
};
