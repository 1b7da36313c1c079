// Which unit of a template's slide gets which of the user's, and their content on its way there. What finds no place is
// left alone; the state tells afterwards what was taken. All of it stands inside the caller's step.
#pragma once

#include "zenpando/beautify/apply/applystate.h"

class KBeautifySlide;

// By type, and within a type in the order of their numbers. Surplus texts and items join the first of their kind; items
// with a value go, where the user has asked for fewer.
HRESULT applyUnitsByMatching(ApplyState& state, const Units& units, KBeautifySlide& copy, const Units& places);

// As the pairs say. Units that share a place stand there in the order of their pairs.
HRESULT applyUnitsByPairs(ApplyState& state, const Units& units, KBeautifySlide& copy, const UnitPairs& pairs);
