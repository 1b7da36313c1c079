// What a list keeps that takes another arrangement in its deck's own look.
#pragma once

#include "zenpando/document/recognition/paragraph_formats.h"

#include <vector>

class Shape;
struct UnitParagraph;

// The marks of its points, unless the place has some of its own, and subpoints that are no smaller than they were. One
// format for each paragraph.
void keepOwnList(BEAUTIFYDOCUMENT::TextLook& formats, const std::vector<UnitParagraph>& paragraphs, const Shape& place);
