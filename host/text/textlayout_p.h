// What measuring and painting of a layout share.
#pragma once

#include "host/drawing/scheme.h"
#include "host/text/textflow.h"
#include "host/text/textlayout.h"

#include <QPainterPath>
#include <QTransform>

#include <map>

namespace text
{

struct LetterPart {
    QPainterPath path; // of a glyph: shared by all places where it stands
    QPointF place;
};

// The letters of one piece on one line, without fill.
struct Letters {
    const FlowPiece* piece = nullptr;
    std::vector<LetterPart> parts; // many small areas are filled faster than one large
    QRectF box;                    // from the line's top to its bottom
    QRectF gradientBox;            // a gradient spans the line's text, whatever runs that has

    QPainterPath whole() const;
};

struct TextLayout::Private {
    explicit Private(const TextLayoutInput& given);

    TextLayoutInput input;
    QRectF frame;       // the area less its margins
    QTransform toFrame; // from the lines' space to the shape
    QTransform fromFrame;
    TextFlow flow;

    QTextLine textLine(const FlowLine& line) const;
    // Where a place between characters lies on its line. "end" tells which of two lines a break belongs to.
    double placeOf(const FlowLine& line, int position) const;
    QRectF rectangleOf(const FlowLine& line, int start, int end) const; // in the lines' space

    const std::vector<Letters>& letters(size_t line) const; // made once
    mutable std::vector<std::optional<std::vector<Letters>>> lettersOfLines;

    // One area for each colour: between neighbours that are filled one by one the page would shine through.
    std::map<QRgb, QPainterPath> highlights(const drawing::SchemeColorInterpreter& interpreter) const;
};

} // namespace text
