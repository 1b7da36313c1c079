// The height of a text's words by their width, with its letters as large as now.
#pragma once

#include <map>

class Shape;

class TextHeights
{
public:
    explicit TextHeights(Shape& shape);

    double operator()(double width);

private:
    Shape* m_shape;
    double m_scale;
    std::map<int, double> m_known;
};
