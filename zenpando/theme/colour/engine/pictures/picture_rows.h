// How the pictures of a page stand to each other: those in one row or column are seen as a set.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include <QRectF>

class Shape;

namespace theme_color
{

double distanceBetween(const QRectF& one, const QRectF& other); // less than nothing where they overlap

bool areInOneRow(const QRectF& one, const QRectF& other);
bool areInOneRow(const Shape& one, const Shape& other);
bool areInOneColumn(const Shape& one, const Shape& other);
bool isNearlyInRow(const Shape& one, const Shape& other);
bool isNearlyInColumn(const Shape& one, const Shape& other);
bool beginsBelow(const QRectF& picture, const QRectF& words); // at its left edge

BEAUTIFYDOCUMENT::DrawingShapes opaquePicturesBut(const std::vector<Shape*>& pictures); // of their page
bool isOpaquePicture(const drawing::AbstractShape& leaf);
bool hasOwnGround(drawing::AbstractShape& picture); // a photo that fills its frame, which is seen on any page
bool isNearPhotos(Shape& picture);                  // that fill their frames
bool isOneOfPhotos(Shape& picture);                 // in a row

} // namespace theme_color
