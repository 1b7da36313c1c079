// Edits that clean the texts of a table before it is fitted. Words, links and fields stay.
#pragma once

#include "host/base/result.h"

class Table;

// Takes blanks from the ends of all texts, and the breaks out of the head; a blank takes their place between words.
HRESULT tidyCellTexts(Table& table, int headRow);
// Letters lose what was set for them by hand, but for links, fields, languages and a raised or lowered place.
HRESULT resetCellFormatting(Table& table);
