// Empty lines that were typed to leave room for a picture. They are as high as their letters, which change.
#pragma once

#include <QRectF>
#include <QString>

#include <vector>

class _Slide;

class TypedGaps
{
public:
    explicit TypedGaps(_Slide& slide);
    // Inside the caller's step: the words below stand as high as before, as long as the picture does.
    void keep(_Slide& slide) const;

private:
    struct Gap {
        int text; // the ids of the shapes
        int picture;
        QRectF place; // of the picture, points
        QString letters;
        int paragraph; // the one below the gap
        double middle; // of its first line, in points down the slide
    };
    std::vector<Gap> m_gaps;
};
