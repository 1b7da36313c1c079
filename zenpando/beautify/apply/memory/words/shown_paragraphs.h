// The texts that a slide shows, and their paragraphs, but for headers and footers.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/text/textframe.h"

#include <QRectF>
#include <QString>

#include <vector>

class Shape;
class _Slide;

struct ShownParagraph {
    Shape* shape;
    TextRange range;
    QString words; // without needless blanks, never empty

    QRectF place() const; // on the page
};

BEAUTIFYDOCUMENT::DrawingShapes shownTexts(_Slide& slide);  // all, from the back
std::vector<ShownParagraph> shownParagraphs(_Slide& slide); // the same
