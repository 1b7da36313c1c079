// What the forms of drawn shapes mean for the words and things on them.
#pragma once

#include "service/reading/slidecontent.h"

#include <optional>

// Where words have room in it, which is less than its box. `words`: those that stand in it.
QRectF roomInForm(const SlideShape& shape, const QRectF& box, const QRectF& words);

// What words beside it can meet of it: circles and rhombs leave the corners of their box free.
QRectF besideWords(const QString& form, const QRectF& box, const QRectF& words);

// Where a speech bubble points to; none for other shapes.
std::optional<QPointF> tipOf(const SlideShape& shape, const pugi::xml_node& node);
void pointAt(const pugi::xml_node& bubble, const QRectF& box, const QPointF& tip);

// To what stands beside it, or below and above it.
bool isArrow(const SlideShape& shape);
bool pointsAlong(const SlideShape& shape, Qt::Orientation way);

// A box on which things can be moved. On other forms, such as the outline of a country, each has its place.
bool isPanel(const SlideShape& shape);
