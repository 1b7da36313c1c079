// A diagram of items as its colours are given: which text stands on what, which shapes carry the picture and which are
// small marks beside it. Reads only.
#pragma once

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/base/result.h"

#include <QRectF>
#include <QString>

#include <vector>

class Shape;
class _Slide;

struct TextBackgroundPair {
    Shape* text = nullptr;
    Shape* background = nullptr; // or none
};

struct StripeEnumItem {
    std::vector<TextBackgroundPair> texts;      // headings and texts
    std::vector<TextBackgroundPair> shapeTexts; // numbers, and other shapes with text
    std::vector<Shape*> shapes;
    std::vector<Shape*> minorShapes; // thin lines and tiny marks that touch none of the others
};

struct StripeEnumLayout {
    StripeEnumLayout(_Slide* slide, const QString& diagramKey)
        : slide(slide)
        , diagramKey(diagramKey)
    {
    }

    _Slide* slide;
    QString diagramKey;
    std::vector<TextBackgroundPair> titleTexts; // beside the diagram
    std::vector<StripeEnumItem> items;          // those with parts
    std::vector<QRectF> itemAreas;              // points; of all items
    bool hasFullAreaShape = false;              // one shape covers the whole of its item
};

// Fills an empty record. E_FAIL when the slide has no such diagram.
HRESULT analyzeStripeEnumLayout(StripeEnumLayout& layout);
