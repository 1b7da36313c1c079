// Empty lines that were typed to leave room for a picture, and points that stand beside a drawing each. In other
// letters the lines above them get higher or fewer.
#pragma once

#include <QRectF>
#include <QString>

#include <optional>
#include <vector>

class Shape;
class _Slide;

namespace drawing
{
class AbstractShape;
}

class TypedGaps
{
public:
    explicit TypedGaps(_Slide& slide);
    // Inside the caller's step: the words there stand as high as before, as long as the picture does.
    void keep(_Slide& slide) const;

private:
    struct Gap {
        int text; // the ids of the shapes
        int picture;
        QRectF place; // of the picture, points
        QString letters;
        int paragraph; // the one below the gap
        double middle; // of its first line, in points down the slide
        // The same of the whole text's: points keep their distances, wherever all of them stand.
        std::optional<double> first = {};
    };
    struct Part { // of a drawing
        const Shape* shape;
        QRectF seen;
    };
    void findPoints(const drawing::AbstractShape& leaf, std::vector<Part> parts);

    std::vector<Gap> m_gaps;
};
