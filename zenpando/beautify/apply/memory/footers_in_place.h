// A footer that a new look would write across a chart, a table or a picture stays where it was.
#pragma once

#include <QHash>
#include <QRectF>

class Shape;
class _Slide;

class FootersInPlace
{
public:
    explicit FootersInPlace(_Slide& slide);

    void keep(_Slide& slide) const; // inside the caller's step

private:
    struct Place {
        QRectF frame;
        int alignment;
    };
    static Place placeOf(const Shape& footer);

    QHash<int, Place> m_places; // by the ids of their shapes
};
