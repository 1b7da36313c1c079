// A dot, a bar or a sign that somebody has drawn right beside a line of words. It is level with them.
#pragma once

#include <QHash>

#include <vector>

class Shape;
class _Slide;

std::vector<Shape*> marksBeside(const Shape& text, std::vector<Shape*> shapes); // among these, with all their parts

// Those of titles. A look may have a title a little higher or lower than it was.
class LevelMarks
{
public:
    explicit LevelMarks(_Slide& slide); // as it is before the change

    void follow(_Slide& slide) const; // inside the caller's step, where there is room

private:
    static double wayDown(Shape& mark, const Shape& title);

    int m_title = 0;           // its id
    QHash<int, double> m_ways; // from the middle of its words down to theirs
};
