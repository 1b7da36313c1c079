// Copies of a template's shapes that hold one text of the user's: a heading, its lines, and the pictures around them.
// Inside the caller's step.
#pragma once

#include "host/base/result.h"
#include "host/document/shaperange.h"
#include "host/text/textbody.h"

#include <QPointF>
#include <QRectF>

#include <vector>

// A paragraph of the user's, without its mark. The body must outlive the copying.
struct TextLine {
    const text::TextBody* body = nullptr;
    text::TextSpan span;
};
using TextLines = std::vector<TextLine>;

// How the template's pictures lie to its texts; points.
struct GroupLayout {
    enum Fitting { Beside, Around, AsPlaced };

    static GroupLayout of(const ShapeRange& shapes);
    void scale(double factor); // the distances

    Fitting fitting = AsPlaced;
    QPointF reference;     // where the heading begins
    QPointF marginsBefore; // between the picture's edges and the texts'
    QPointF marginsAfter;
    double gap = 0;       // from the picture to the heading beside it
    double textWidth = 0;
    std::vector<QRectF> frames; // of all shapes
};

// The first line is the heading, the others its text. They take on the template's look and keep their links.
HRESULT fillGroupTexts(const ShapeRange& group, const TextLines& lines);
HRESULT deleteTextItems(const ShapeRange& group); // for a heading alone

// The heading begins at the target, and the pictures follow the texts' size. Texts may be as wide as the user's was.
// Answers what the group covers. May be called again for another place or size.
HRESULT placeTemplateGroup(const ShapeRange& group, const GroupLayout& layout, const QPointF& target, double width,
                           QRectF* covered);
