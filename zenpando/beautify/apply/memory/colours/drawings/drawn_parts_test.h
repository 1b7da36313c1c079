// Drawings of several parts.
#pragma once

#include "zenpando/beautify/apply/memory/changed_colors_test.h"
#include "zenpando/document/base/tag_keys.h"

#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/contrast.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

using drawing::Color;
using drawing::Fill;

// One shape of a scene. As an aggregate it can be written as a braced list that ends after the
// colour, which gives a rectangle without text.
struct DrawnPart {
    QRectF frame;
    QRgb color;
    const char* form = "rect";
    const char* text = "";
};

// Starts from the shape's present line, so whatever else was set on it stays.
inline void setLine(Shape& shape, const Color& color)
{
    drawing::Outline line = shape.line();
    line.setFill(Fill::solid(color));
    // A point has 12700 EMU, so this is a line of 2 points.
    line.setWidth(2 * 12700); // points
    shape.setLine(line);
}

// The result has the order of the list, so tests can use one index for a part and its shape.
inline std::vector<Shape*> draw(Deck& made, const std::vector<DrawnPart>& parts)
{
    std::vector<Shape*> shapes;
    for (const DrawnPart& part : parts) {
        shapes.push_back(&made.shape().text(part.text).lastShape());
        shapes.back()->setFrame(part.frame);
        shapes.back()->drawing().setGeometry(drawing::Geometry2D(QByteArray(part.form)));
        shapes.back()->setFill(Fill::solid(Color::fromRgb(part.color)));
    }
    return shapes;
}

inline drawing::Geometry2D freeForm()
{
    pugi::xml_document outline;
    // pugixml doesn't resolve namespaces, so the prefixes need no declaration.
    outline.load_string("<p:spPr><a:custGeom><a:pathLst><a:path w='4' h='4'><a:moveTo><a:pt x='0' y='1'/></a:moveTo>"
                        "<a:lnTo><a:pt x='3' y='0'/></a:lnTo><a:lnTo><a:pt x='4' y='4'/></a:lnTo><a:close/></a:path>"
                        "</a:pathLst></a:custGeom></p:spPr>");
    return drawing::Geometry2D::readFrom(outline.first_child());
}

// As a dark look does.
inline void darken(Deck& made, const std::vector<Shape*>& shapes, QRgb page = 0xFF0F1830)
{
    // A failed ASSERT leaves only this function, and the test that called it goes on.
    ASSERT_EQ(changeColors(made,
                           [&] {
                               made.on(1).setFollowMasterBackground(false);
                               made.on(1).background().item(1)->setFill(Fill::solid(Color::fromRgb(page)));
                               for (size_t i = 0; i < shapes.size(); ++i)
                                   shapes[i]->setFill(Fill::solid(accent(1 + int(i) % 6)));
                               return made.on(1).setColorMapping(drawing::SchemeColorMapping::dark());
                           }),
              S_OK);
}

// Shared by several scenes, where a repeated colour ties a key to its map.
constexpr QRgb lawn = 0xFFD5E8C8, road = 0xFF8C9196, blue = 0xFF2E75B6, red = 0xFFC0392B, navy = 0xFF27455F;
