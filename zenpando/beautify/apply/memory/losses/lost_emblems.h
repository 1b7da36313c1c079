// Small drawings that a layout has for the words beside them: a person for a name, a letter for an address.
#pragma once

class _Slide;

// No other layout has it, and its words would stand among others.
bool losesEmblem(_Slide& former, _Slide& now);
// A single letter, number or sign on the panel of a cover or an end: it would be one of their lines.
bool losesLargeSign(_Slide& former, _Slide& now);
