// What a slide shows, and would no longer show in another look.
#pragma once

#include "service/reading/slidecontent.h"

// Also one that stands on several slides may be more than an ornament.
bool losesPictures(const SlideContent& before, const SlideContent& after);

// Forms and lines that are no panels or marks of words: the points of a curve, say.
bool losesDrawing(const SlideContent& before, const SlideContent& after);

// What stays where it was, such as a remark in a box, would lie across the edge of a new panel.
bool crossesPanels(const SlideContent& before, const SlideContent& after);

// A picture that hung there, such as a banner or a photo up to the page's sides, would stand in the middle.
bool leavesEdge(const SlideContent& before, const SlideContent& after);
