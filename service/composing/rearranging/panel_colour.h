// The full colour of a deck, for a panel with white words.
#pragma once

#include "service/composing/tidying/drawing.h"

QString colourOfPanel(const Drawing& drawing, const QRectF& panel); // empty where none goes with the ground
