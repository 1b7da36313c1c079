// Cards, panels and sheets in other colours: which may sink into their ground, and how far the others stand out from
// it.
#pragma once

#include "zenpando/document/slides/shapereader.h"

#include <vector>

namespace BEAUTIFYDOCUMENT::visible
{

bool bearsOthers(const Shape& shape);
bool isBox(const Shape& shape);

// Words stay readable on a card that nobody sees any more; a large one in another colour would be too much.
bool maySink(const Shape& shape, bool isColoredFill);

// A sheet that goes on what is the page elsewhere, over a photo or a band.
bool keepSheet(Shape& shape, const Look& before, const Look& now, const ShapeReader& reader);

// A grey that let a dark page shine through would be a dull slab on a light one.
bool keepPanelQuiet(Shape& shape, const Look& before, const Look& now, const Ground& ground, const ShapeReader& reader);

// A pale card that melts into its ground would leave bites in what it covers, unless it has an edge.
bool keepCard(Shape& shape, const Look& before, const Look& now, const Ground& ground, const ShapeReader& reader);

// On a dark page. Strong boxes and ovals with words would leave these loose between arrows; a panel is to stay dark
// behind what lies on it.
float raisedOnDark(const Shape& shape, const Look& before);

// A black card on a page that has turned as dark, or a white box on one as light, stands out from it a little. Of a
// speech bubble the outline says something, too: a grey that shows it would be dull.
void raiseCard(Shape& shape, const Look& before, const Ground& ground, const ShapeReader& reader);

// Which were told apart by their colours, as three steps in shades of one blue.
bool wouldJoinAnother(const Shape& card, const drawing::Color& next, const ShapeContrasts& before,
                      const ShapeReader& reader);

// Equal cards in one faint colour, some of which lie on art that is as faint: all take that of the clearest.
void keepCardsAlike(const std::vector<Shape*>& shapes, const ShapeContrasts& before);

} // namespace BEAUTIFYDOCUMENT::visible
