// The user's words go into a text of a template and take on its look. His own shapes are only read.
#pragma once

#include "zenpando/beautify/apply/applystate.h"

// The texts of all sources, one below the other, take the place of the example. Links, raised letters and languages
// stay as he wrote them. S_FALSE: there is nothing to write, or the place can't hold text.
HRESULT applyUnitText(ApplyState& state, const Units& sources, KPandoBeautifyUnit& place);

// To be told of all texts before the first one is written: those side by side have headings all or none.
void noteHeadings(ApplyState& state, const Units& sources, const KPandoBeautifyUnit& place);
