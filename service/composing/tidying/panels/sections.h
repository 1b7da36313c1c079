// The points of a list: what gets a panel of its own, with all that belongs to it.
#pragma once

#include "service/reading/reading.h"

struct Section {
    int first = 0, last = 0; // of the text's paragraphs
    bool hasWords = true;    // not only signs, such as "..."
};

std::vector<pugi::xml_node> paragraphsOf(const SlideShape& text); // with empty ones
// What leads to the points stands above them. Empty where its lines are no points.
QVector<Section> sectionsOf(const SlideShape& text);
