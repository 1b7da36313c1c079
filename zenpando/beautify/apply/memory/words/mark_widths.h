// Marks of lists that are written in the face of their words. In another one a dot may be so wide that it touches them.
#pragma once

#include <QHash>

class _Slide;

class MarkWidths
{
public:
    explicit MarkWidths(_Slide& slide);
    void keep(_Slide& slide) const; // inside the caller's step

private:
    QHash<int, double> m_gaps; // the least in each text, in sizes of its letters
};
