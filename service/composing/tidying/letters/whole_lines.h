// Lines of code say what they do only as long as they are whole.
#pragma once

#include "service/painting/painters.h"

#include <pugixml.hpp>

constexpr double ofBlankLines = 0.5; // letters, against the others of their text, where lines need the room
void lowerBlankLine(pugi::xml_node paragraph, double letters);

// For each painted line where it would end if its paragraph had gone on in one row up to there.
QVector<double> endsOfWholeLines(const QVector<PaintedLine>& lines);
