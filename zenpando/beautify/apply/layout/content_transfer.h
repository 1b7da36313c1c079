// The user's slide takes the shapes of a template's copy, with his content in them. It stays the same slide: its id,
// notes and place. What finds no place in the template stays as it is. Stands inside the caller's step.
#pragma once

#include "zenpando/beautify/apply/applystate.h"

enum class TakenDesign {
    Nothing,
    Layout,    // with its master
    Background // the layout, and the slide's own ground and colours give way, too
};

// Without pairs units go by their types. The copy is changed on the way.
HRESULT applyTemplateSlideContent(ApplyState& state, _Slide& copy, UnitPairs pairs, TakenDesign design);
