// Painted text boxes that are as high as their text needs, in a row or a column with others. In other letters one of
// them would shrink and leave a hole.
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
    QHash<int, QSizeF> m_sizes; // by their ids
};
