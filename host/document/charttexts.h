// The words and fonts of the chart in a shape. For other shapes there are none, and changes fail.
#pragma once

#include "host/base/result.h"

#include <QString>

#include <vector>

class Shape;

namespace charttexts
{

struct Run {
    QString text;
    QString latinFont; // faces, never theme references
    QString eastAsianFont;
};

bool hasTitle(const Shape& chart);
std::vector<Run> titleRuns(const Shape& chart); // none when the title is the automatic one

// Of the whole chart, or of its title. An empty name leaves that script as it is; "+mn-lt" and its likes refer to the
// theme.
enum class Element { Area, Title };
struct Fonts {
    QString latin;
    QString eastAsian;
};
Fonts statedFonts(const Shape& chart, Element element); // as written
HRESULT setFonts(Shape& chart, Element element, const Fonts& fonts);

} // namespace charttexts
