// A slide described as JSON for the recognition services: its place, size and background, and what each shape is, looks
// like and says.
#pragma once

#include "host/base/result.h"

#include <QJsonObject>

#include <optional>

class Shape;
class _Presentation;
class _Slide;

struct SlideDescriptionOptions {
    bool maskText = true;           // letters go out in place of words
    bool filterDecorations = false; // lines, shapes without text, sounds, and all tags but those of units
    bool keepEmptyParagraphs = true;
    // Whether each shape has its mark already. When it is given, the description says so, and whether there are
    // diagrams.
    std::optional<bool> allShapesTagged;
};

// E_FAIL without a slide; shapes that can't be described are left out. hasDiagram is only ever set to true, and only
// when the description tells of diagrams.
HRESULT buildSlideDescriptionJson(_Presentation* presentation, _Slide* slide, const SlideDescriptionOptions& options,
                                  QJsonObject* out, bool* hasDiagram = nullptr);

// "fillType" and "fillParams" of a page's background.
QJsonObject backgroundFillJson(const Shape& background);

// Whether a service has to look at a picture itself to know what it shows: one without text, also inside of groups.
bool shapeHasTextlessPicture(Shape& shape);
bool slideHasTextlessPicture(_Slide& slide);
