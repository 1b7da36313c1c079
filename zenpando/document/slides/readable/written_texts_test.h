// Texts on slides, and the colours in which they are seen.
#pragma once

#include "zenpando/document/base/color_contrast.h"
#include "zenpando/document/shapes/text_colors.h"
#include "zenpando/document/slides/colours/shared_colors.h"
#include "zenpando/document/slides/readable_texts.h"

#include "host/document/cellborders.h"
#include "host/document/shape.h"
#include "host/document/table.h"
#include "host/drawing/contrast.h"
#include "host/package/journal.h"
#include "host/testing/deck.h"

#include <gtest/gtest.h>

#include <tuple>

using namespace BEAUTIFYDOCUMENT;
using drawing::Color;

constexpr QRgb night = 0xFF101830;

inline Font fontOf(const Shape& shape)
{
    return shape.textFrame().textRange().font();
}

// A theme colour is resolved with the theme of the shape's own page. Tests of transparent texts
// blend the result with the ground themselves.
inline QRgb seen(const Shape& shape)
{
    return fontOf(shape).color().toRgb(shape.page().themeAgent().interpreter());
}

inline Shape& write(Deck& made, const QPointF& at, const Color& color)
{
    // The height becomes part of the words: at 20 they are "Words 20". Boxes at different heights
    // thus hold different paragraphs, and two at one height hold equal ones.
    Shape& box = made.textBox("Words " + QString::number(at.y())).at(at.x(), at.y(), 300, 40).lastShape();
    fontOf(box).setSize(14);
    fontOf(box).setColor(color);
    return box;
}
