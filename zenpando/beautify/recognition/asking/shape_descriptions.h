// What the classifiers are told beside their pictures: a list of pages, each a list of its shapes with their
// paragraphs, measured in the picture. Groups are told as their members. The words go as they are. Of slides also the
// layout is told, and on how many others each shape stands alike.
#pragma once

#include "host/base/result.h"

#include <QJsonArray>
#include <QPointF>
#include <QSize>

#include <vector>

class Shape;
class SlideBase;
class _Presentation;

namespace beautify_ai_recognize
{

constexpr QSize textImageSize(960, 540);

// On failure the output stays as it was. Pages are slides, or a master and its layouts; none may be null.
HRESULT buildSlidesShapeJson(const QSize& imageSize, const std::vector<SlideBase*>& pages, QJsonArray* out);
// A page of nothing but this text, moved back by the offset in points. E_FAIL for what shows no text.
HRESULT buildTextShapeJson(Shape* shape, const QPointF& offset, QJsonArray* out);

bool isShapeExcludedFromRecognition(Shape* shape);
bool isEquationObject(const Shape& shape);
bool isLogoShape(Shape& shape);

std::vector<Shape*> visibleLeafShapes(SlideBase& page); // from the back
QRectF turnedFrame(const Shape& shape);                 // points, around the shape as it is turned

} // namespace beautify_ai_recognize
