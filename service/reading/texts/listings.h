// Commands, code and what programs answer: their lines mean what they do by where they stand.
#pragma once

#include "service/reading/slidecontent.h"

// For each line of the text whether it belongs to a listing. Empty where none does.
QVector<bool> linesOfListings(const SlideShape& text);
bool hasListing(const SlideShape& text);

// Most of its lines have columns made of blanks or tabs, in letters of many widths: no code, whatever signs they hold.
bool isTypedAsTable(const SlideShape& text);

bool isTypedInColumns(const QString& line); // such as a name and, behind tabs or many blanks, its amount
