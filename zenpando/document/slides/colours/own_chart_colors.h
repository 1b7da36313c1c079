// The colours that a user gave the parts of a chart, where a change of the slide's look had to give them others.
#pragma once

#include "host/base/result.h"
#include "host/drawing/fill.h"

#include <vector>

class Shape;

namespace BEAUTIFYDOCUMENT
{

HRESULT returnOwnChartColors(Shape& shape); // nothing to do for a shape without a chart

// What a chart shows before its colours are corrected.
class OwnChartColors
{
public:
    explicit OwnChartColors(Shape& shape);
    HRESULT note() const; // after the corrections

private:
    Shape& m_shape;
    std::vector<drawing::Fill> m_fills;
};

} // namespace BEAUTIFYDOCUMENT
