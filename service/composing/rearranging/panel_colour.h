// The full colour of a deck, for a panel with white words: one that the page shows, or a new one on bare paper.
#pragma once

#include "service/composing/tidying/drawing.h"

QString colourOfPanel(const Drawing& drawing, const QRectF& panel); // empty where none goes with the ground
