// Several blanks where a line ended, which nobody saw: lines end elsewhere in another look, and a gap would tear them.
// And those that bring the next word to its place: into a circle, or below the one above.
#pragma once

#include <QSet>
#include <QString>

#include <vector>

class _Slide;

class TypedBlanks
{
public:
    explicit TypedBlanks(_Slide& slide);
    // Both inside the caller's step.
    void keepUnseen(_Slide& slide) const; // one is left of them
    void keepPlaces(_Slide& slide) const;

private:
    struct Place {
        int shape;
        float left; // of the shape, points
        QString letters;
        int word;    // its first letter
        double from; // the shape's left, twips
    };
    QSet<QString> m_unseen; // by the words before them in their paragraph
    std::vector<Place> m_places;
};
