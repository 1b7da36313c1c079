// What a slide shows of its layout and master.
#pragma once

#include <QRectF>

#include <vector>

class SlideBase;

namespace BEAUTIFYDOCUMENT
{

// Places of the shapes there that stand beside this one, in points. What it lies on already is its ground.
std::vector<QRectF> artBeside(const SlideBase& slide, const QRectF& place);

} // namespace BEAUTIFYDOCUMENT
