// Lines of code say what they do only as long as they are whole.
#pragma once

#include "service/painting/painters.h"

// For each painted line where it would end if its paragraph had gone on in one row up to there.
QVector<double> endsOfWholeLines(const QVector<PaintedLine>& lines);
