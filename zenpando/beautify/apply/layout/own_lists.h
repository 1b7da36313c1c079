// A list that gets another place in its deck's own look stays as its user marked and graded it.
#pragma once

#include "zenpando/document/recognition/paragraph_formats.h"

struct UnitParagraph;

// The template says where its points stand, and how large the highest ones are: its formats, one for each paragraph,
// take the marks, the faces, the proportion of the levels and the slant from the user's.
void keepOwnList(BEAUTIFYDOCUMENT::TextLook& formats, const std::vector<UnitParagraph>& paragraphs, const Shape& place);

// In the template's look it has that one's marks, too. But dots stay dots, numbers go on counting as they did, and
// lower levels are no more than a step smaller than the highest, unless they were.
void keepOwnOrder(BEAUTIFYDOCUMENT::TextLook& formats, const std::vector<UnitParagraph>& paragraphs);
