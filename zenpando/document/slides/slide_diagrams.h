// The diagram that a slide was made for, as its tags name it.
#pragma once

#include <QString>
#include <QVariantMap>

class Shape;
class _Slide;

namespace BEAUTIFYDOCUMENT
{

// A key as KBeautifyUnitRoot::findUnitByKey() takes it. Empty when the slide names no diagram.
QString slideDiagramUnitKey(_Slide* slide, const QString& templateCategory);

// "unitType" and "dgmItemCnt" of the diagram that the shape's slide would make; empty and "0" when that isn't known.
void fillDiagramRequestInfo(Shape* shape, QVariantMap* request);

} // namespace BEAUTIFYDOCUMENT
