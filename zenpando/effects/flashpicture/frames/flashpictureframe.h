// A carousel: pictures of a slide that take turns in the show. Each stands in a frame, together with the shapes that
// belong to it: a mount, a small copy, a dot. In a stack the frames lie on each other, in a strip side by side; there
// the picture in the middle is the one that is shown.
//
// The frames are read from the slide for each call and are good for as long as its shapes stay the same. Edits stand
// inside the caller's step, which takes a failure back.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/base/result.h"

#include <QString>
#include <QVector>

class Shape;
class _Slide;

// As the slide's tag has it.
enum class FlashLayout : int {
    Unknown = -1,
    Stack = 0,
    Row = 1,
    Column = 2,
    Pair = 4 // a stack that began with one picture
};
constexpr bool isStrip(FlashLayout layout)
{
    return layout == FlashLayout::Row || layout == FlashLayout::Column;
}
FlashLayout flashLayoutOf(const QString& name); // "stack", "horizontal", "vertical"

struct FlashPictureFrame {
    QString unitId;    // by which pages name it
    int playOrder = 0; // from 1
    drawing::AbstractShape* pictureShape = nullptr;
    BEAUTIFYDOCUMENT::DrawingShapes relatedShapes; // of the same kinds in the same order in each frame
};
using FlashPictureFrames = QVector<FlashPictureFrame>;

struct Carousel {
    _Slide* slide = nullptr;
    FlashLayout layout = FlashLayout::Unknown;
    FlashPictureFrames frames; // by their numbers: as they lie, from the lowest, the left or the top
    // Those that nobody has filled yet. They keep the template's picture and lie hidden, else they would
    // cover the user's; the show knows nothing of them.
    FlashPictureFrames spares;

    bool isEmpty() const { return frames.isEmpty(); }
    int count() const { return frames.size() + spares.size(); }
    BEAUTIFYDOCUMENT::DrawingShapes pictures() const;
    BEAUTIFYDOCUMENT::DrawingShapes shapes() const; // pictures, each followed by what belongs to it
};
constexpr int mostFlashPictures = 10;

// The positions of the frames in the order in which their pictures are shown.
QVector<int> playedFrames(FlashLayout layout, int count);
int frameWithId(const FlashPictureFrames& frames, const QString& unitId); // -1 for an unknown one

// A photo that fills the slide by itself, behind all else. Null without one.
drawing::AbstractShape* groundPicture(_Slide& slide);

// The slide's carousel; an empty one when it has none.
Carousel readCarousel(_Slide* slide);
// The same of some of its shapes, in a layout that is known.
Carousel collectFlashPictureFrames(_Slide& slide, const BEAUTIFYDOCUMENT::DrawingShapes& shapes, FlashLayout layout);
bool isFlashPictureUnitType(const QString& unitType); // "x_h_d" of a picture, "x_h_i" of what belongs to one
// What is a picture and nothing more. Films and sounds show one, too.
bool isPlainPicture(const drawing::AbstractShape& shape);

HRESULT numberFrames(const Carousel& carousel);                              // by their places in the list, from 1
HRESULT tagFrames(const Carousel& carousel, const QString& name, int value); // their pictures
HRESULT setFrameRateTags(const Carousel& carousel, int rate);                // and what belongs to them
