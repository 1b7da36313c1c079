// Bodies that mean something by where their parts stand: only as a whole can they go elsewhere.
#pragma once

#include "service/reading/parts/figures.h"
#include "service/reading/reading.h"

// Texts that stand around the parts of a drawing belong to it. One text apart from it speaks for itself.
bool holdsTogether(const SlideContent& content, const Survey& found);
// Cards, panels and large figures that the user has laid out. `title`: the size of its letters, 0 for none.
bool isArranged(const SlideContent& content, const Reading& reading, double title);
