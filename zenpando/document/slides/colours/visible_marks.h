// The marks of lists in a colour of their own, which their words may have lost meanwhile.
#pragma once

#include "zenpando/document/slides/shapereader.h"

#include <set>

namespace BEAUTIFYDOCUMENT::visible
{

// Hidden ones stay hidden. `followed` gets the colours of those that take that of their words.
void keepMarks(Shape& shape, const Look& before, const Ground& ground, const ShapeReader& reader,
               std::set<QRgb>& followed);

// Coloured ones do so together, in all lists, also where the ground is lighter below some lines.
void followWords(Shape& shape, const Look& before, const std::set<QRgb>& followed, const ShapeReader& reader);

} // namespace BEAUTIFYDOCUMENT::visible
