// Cards whose head a picture fills from edge to edge, with its caption below it.
#pragma once

#include "service/composing/rearranging/same_parts/same_parts_cards.h"

// The parts come in rows of so many. False where pictures or words would suffer by it.
bool layHeadedCards(Drawing& drawing, PartCards& cards, int columns, const QRectF& room);
