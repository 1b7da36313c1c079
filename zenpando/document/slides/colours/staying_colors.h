// Shapes that keep the colours that their user gave them, as what they belong to or show does.
#pragma once

#include "zenpando/document/slides/shapereader.h"

namespace BEAUTIFYDOCUMENT::visible
{

// The picture has kept its colours, too. Where the line begins on the page, it is to be seen there as well: a yellow
// one on a page that has become white in the nearest amber that is.
bool keepPointer(Shape& shape, const Look& before, const Look& now, const Ground& ground, const ShapeReader& reader);

// It hides a part of a picture, which has kept its colours.
bool keepPatch(Shape& shape, const Look& before, const Look& now, const ShapeReader& reader);

// A grey field that marks a cell, on cells that have stayed light on a page that has turned dark: it would be a hole,
// and no words go on from one to the other.
bool keepMarkOfCell(Shape& shape, const Look& before, const Look& now, const Ground& ground, const ShapeReader& reader);

// A tooth or a sheet of paper, drawn on a dark page, which would be something else in black. On a light one its edge
// shows it, or a little more of its hue. White icons without either turn with the page.
bool keepPaleForm(Shape& shape, const Look& before, const Ground& ground, const ShapeReader& reader);

} // namespace BEAUTIFYDOCUMENT::visible
