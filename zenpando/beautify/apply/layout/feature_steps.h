// What the features of a service's answer do before, during and after the matching of units. Without features all of
// them do nothing. They stand inside the caller's step. A template file that can't be had leaves its units to the
// ordinary matching.
#pragma once

#include "zenpando/beautify/apply/applystate.h"

class KBeautifySlide;

// Each diagram that a text is to become is filled on a slide of its own.
HRESULT prepareDiagramSlides(ApplyState& state, bool takesDesign);

// The same for each group of a heading and its content. What neither a group nor a pair names is one more group.
HRESULT prepareTitleContentSlides(ApplyState& state, bool takesDesign, const UnitPairs& pairs);

HRESULT releaseFeatureResultSlides(ApplyState& state); // those slides go

// Pairs without a unit of the user's ask for a grey picture, which he can replace later.
HRESULT addPicturePlaceholders(ApplyState& state, UnitPairs& pairs, KBeautifySlide& units);

// The template shows the pictures that the service chose for it.
HRESULT applyCropPictures(ApplyState& state, KBeautifySlide& copy);

HRESULT placeTitleContentShapes(ApplyState& state, KBeautifySlide& copy); // the groups, where the hints say

// Once the units are filled: collages, crops, and the icons that the service chose.
HRESULT applyFeatureEntries(ApplyState& state, KBeautifySlide& copy);
