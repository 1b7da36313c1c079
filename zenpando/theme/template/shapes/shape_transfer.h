// The shapes of masters, layouts and slides that make a look, copied onto a new layout or master with their stacking
// tags. Nothing to copy is no failure. All of it stands inside the caller's step.
#pragma once

#include "host/base/result.h"
#include "host/document/shaperange.h"

class _Slide;

bool isItemJUnit(Shape& shape); // a decoration that belongs to a picture
bool isObjectUnit(Shape& shape, bool countPictures);
// Whatever its tags say: it is or holds a table, chart, diagram, formula, recording or embedded object.
bool holdsUsersObject(Shape& shape);

enum class Placeholders { Leave, Take };

HRESULT copyLayoutShapes(SlideBase& source, SlideBase& target, Placeholders placeholders); // of a layout or master
HRESULT copySlideLayoutShapes(_Slide& slide, SlideBase& target, Placeholders placeholders);
HRESULT masterShapesOfSlide(_Slide& slide, ShapeRange* range, Placeholders placeholders); // those that it shows
HRESULT copyMasterShapesOfSlide(_Slide& slide, SlideBase& target, Placeholders placeholders);

// Decorations are the shapes without words that are no objects and belong to no diagram.
struct DecorationTransfer {
    bool copyToTarget = false;
    bool removeFromSource = false;
    bool keepPictures = true; // they stay on the slide, unless they are tagged as decoration
    Placeholders placeholders = Placeholders::Leave;
};
HRESULT copyDecorationShapes(_Slide& source, SlideBase& target, const DecorationTransfer& transfer);

// The shapes that are tagged as decoration.
ShapeRange itemShapesRange(_Slide& source);
HRESULT copyItemShapes(_Slide& source, SlideBase& target);
HRESULT deleteItemShapes(_Slide& source);
