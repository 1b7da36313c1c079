// A pale bar on which a line of text lies with the upper or lower half of its letters alone, or a pale area from which
// one runs out onto the page, as from the sea on a map. On a dark page no colour could be read on both, so they turn
// dark with it.
#pragma once

class _Slide;

void darkenCrossedBars(_Slide& slide); // on a dark page, before its texts are made readable
