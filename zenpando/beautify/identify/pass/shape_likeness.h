// When shapes look like parts of the same series, and when sections are built alike.
#pragma once

#include "zenpando/beautify/identify/model/decoration_numbers.h"
#include "zenpando/beautify/identify/model/diagram.h"

namespace identify::diagram
{

constexpr double backdropArea = 300000; // square points: anything larger is the ground that a diagram stands on

bool isSmallDecoration(const OriginalShape& shape);
bool isContentsTitle(const OriginalShape& shape); // the heading of a table of contents, or one of its two characters

bool isNumberTwin(const OriginalShape& a, const OriginalShape& b);                                // "01" and "02"
bool isSameNumberKind(const OriginalShape& a, const OriginalShape& b);                            // "3 kg" and "12 kg"
bool isSameNumberingTemplate(const OriginalShape& a, const OriginalShape& b, NumberParser parse); // "Step 1", "Step 2"
bool isSimilarItem(const OriginalShape& a, const OriginalShape& b);                               // in size and in text
bool isSameStyleItem(const OriginalShape& a, const OriginalShape& b); // texts that are similar in their fonts, too

// The corners of its texts, and one for all other shapes together.
Points sectionAnchors(const Section& section);
bool hasSameArrangement(const Section& a, const Section& b); // the anchors lie in the same directions from the first
bool hasSameArrangements(const Diagram& diagram);            // each section as the first
bool isSameLayout(const Points& a, const Points& b);         // they lie at the same places, but for one shift
// It has sections, all in the same layout, and nothing else: they can be moved about.
bool isUniformDiagram(const Diagram& diagram);

} // namespace identify::diagram
