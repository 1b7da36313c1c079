// Whether a slide can take another arrangement, and whether one that it took is for it.
#pragma once

#include <QRectF>
#include <QStringList>

class _Slide;

// Arrows, and labelled boxes in labelled boxes, tell what belongs to what. No arrangement has a place for that.
bool isDrawnFigure(_Slide& slide);

// A layout is for the slide only when everything that it says is there, where the deck has its content, nothing lies
// on something else, numbers stay, and what its pictures show can still be made out.
class LayoutCheck
{
public:
    explicit LayoutCheck(_Slide& slide); // before it takes the layout
    bool isFulfilled() const;

private:
    _Slide& m_slide;
    QStringList m_words;
    QRectF m_room;
    int m_overlaps;
    double m_objects;
    int m_numbers;
};
