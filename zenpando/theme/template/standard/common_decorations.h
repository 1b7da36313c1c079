// A logo, an ornament or a ground that people have put on every slide by hand belongs on the layout or master.
#pragma once

#include "zenpando/theme/template/pages/pagerecord.h"

class SlideBase;

namespace theme_template
{

enum class DeleteMatched { Nowhere, OnTextPages, OnAllPages };

// Each shape without text that all the pages have is copied to the target. When that has succeeded it goes from the
// pages with these indexes (from 0, ascending). Stands inside the caller's step.
void moveCommonDecorations(const PageRecords& pages, const std::vector<int>& slideIndexes, SlideBase& target,
                           DeleteMatched deleteMatched);

// What a page's picture shows is the outermost group of its shape. Null when that is gone, or is no mere decoration.
Shape* decorationShape(const PageRecord& page, int shapeId);

// A bar on both sides of a logo is one, though only one part of it may be alike on all pages. So is a band with a
// coloured part that bears words, or with a logo on it, and what is drawn to a picture.
bool belongsToWhatStays(const Shape& shape, const std::vector<Shape*>& leaving);

} // namespace theme_template
