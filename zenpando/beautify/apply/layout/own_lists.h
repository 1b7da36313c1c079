// A list that gets another place in its deck's own look stays as its user marked and graded it.
#pragma once

#include "zenpando/document/recognition/paragraph_formats.h"

struct UnitParagraph;

// The template says where its points stand, and how large the highest ones are: its formats, one for each paragraph,
// take the marks, the faces, the proportion of the levels and the slant from the user's.
void keepOwnList(BEAUTIFYDOCUMENT::TextLook& formats, const std::vector<UnitParagraph>& paragraphs, const Shape& place);
