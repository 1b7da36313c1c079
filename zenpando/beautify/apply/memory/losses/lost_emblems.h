// Small drawings that a layout has for the words beside them: a person for a name, a letter for an address.
#pragma once

class _Slide;

// No other layout has it, and its words would stand among others.
bool losesEmblem(_Slide& former, _Slide& now);
