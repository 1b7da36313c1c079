// The box that was seen first, as the head above the names of a chart: dark on a light page, among paler ones. On a
// dark page it would sink behind them, and takes the accent most like its own colour. One as strong as letters that
// others outshine takes the colour of these. Among several colours each says something by its own, unless it has sunk.
#pragma once

#include "zenpando/beautify/apply/memory/colours/colored_things.h"

#include "host/base/result.h"

#include <vector>

class _Slide;

class LeadingBoxes
{
public:
    LeadingBoxes(_Slide& slide, const std::vector<colored::Thing>& things); // before a change
    HRESULT keep(_Slide& slide) const;                                      // when all has its colours but the words

private:
    class Boxes;
    static bool hasSunk(const Shape& box, const Boxes& boxes, const std::vector<Shape*>& others); // behind them
    bool takeAccent(Shape& box, const Boxes& boxes, const std::vector<Shape*>& others) const;
    bool takeColorOfLetters(Shape& box, const Boxes& boxes, const std::vector<Shape*>& others) const;
    HRESULT drawLines(_Slide& slide) const; // in that of letters

    QRgb m_color = 0;     // of the leading ones
    float m_strength = 0; // of those that are alone in it
    bool m_areInSeveralColors = false;
    std::vector<int> m_leading, m_others;
    std::vector<int> m_lines; // in their colour, as the arrows that lead to them
};
