// Pictures that show through a mask: a group of exactly two shapes, of which one is named "normalMask", or that and
// more after a '_'. And who makes one picture of them.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/base/result.h"

#include <QImage>
#include <QString>

class AbstractModel;
class IPicturePowerMixer;
class _Slide;

namespace BEAUTIFYDOCUMENT
{

IPicturePowerMixer* defaultPictureMixer();
IPicturePowerMixer* hostPictureMixer(); // of the beautify tool that the host holds; null without one
// The host's for what is open in it; the default one without a host.
IPicturePowerMixer* pictureMixerFor(const AbstractModel* object);

// The model that the slide's content follows. False: there is none.
bool extractSlideModel(_Slide* slide, QString* type, QString* id);

// Also true for parts of a diagram with another key than the given one.
bool isMaskedPicture(Shape* shape, const QString& modelKey);
// The group may be given, or one of the two. What is not there stays null.
HRESULT splitMaskedPicture(Shape* shape, Shape** picture, Shape** mask);
// One picture takes the place of the masked one; other shapes go the mixer's own way. False: all is as it was.
bool flattenMaskedPicture(Shape* shape, Shape** out, int options = 0);

// The image of the painted shapes takes the shape's place among the others, and that of the painted ones on the page.
// Null when that fails; then all is as it was.
Shape* replaceByPicture(Shape& shape, const DrawingShapes& painted, const QImage& image);

} // namespace BEAUTIFYDOCUMENT
