// Finds out what the texts and objects of a slide are to each other. Only lengths, marks and places count, so a
// description with masked words is read as its file is.
#pragma once

#include "service/reading/reading.h"

Reading recognise(const SlideContent& content);
// The points of one text, whatever stands around it.
Reading recogniseText(const SlideContent& content, int shape);
