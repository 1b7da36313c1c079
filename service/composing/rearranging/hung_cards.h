// Cards that hang below the figures of a row, such as the arrows of a process.
#pragma once

#include "service/composing/rearranging/same_parts_cards.h"

// The figures keep their size and their distances. False where the words would suffer by it.
bool layHungCards(Drawing& drawing, PartCards& cards, const QRectF& room);
