// Makes the shapes of a number diagram show a value. See number_diagrams.h for the words.
#pragma once

#include "zenpando/beautify/info/kbeautifyoperations.h"

// All visuals below the unit take the value; their followers are looked for below the anchor, which may be null.
// Visuals whose tags make no sense stay as they are. E_FAIL for a value that is no number; of one beyond 0 to 100 only
// texts show more than the limit. Stands inside the caller's step.
HRESULT applyNumVisuals(const KPandoBeautifyUnit* anchor, const KPandoBeautifyUnit& unit, float value,
                        const ColorLists& colorLists = {});

QString formatNumValue(float value); // two decimals at most
