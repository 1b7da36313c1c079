// Content that leaves placeholders or goes into them. All of it stands inside the caller's step.
#pragma once

#include "host/base/result.h"

#include <QMap>
#include <QString>

class Shape;
class _Slide;

// What stands in the layout's placeholders becomes plain shapes that look the same and keep their ids, order and
// effects. Empty placeholders go; date, footer and number stay what they are.
HRESULT detachPlaceholderObjects(_Slide& slide);

HRESULT copyShapeFrame(const Shape& source, Shape& target, bool sizeOnly = false);

// The shape goes once its text has arrived. Headings and details count as body text, whose place takes any number of
// texts, one after the other; all other places take one, and leave the map.
void moveTextToMappedShape(QMap<QString, Shape*>& shapesByUnitType, Shape& shape, const QString& unitType);
