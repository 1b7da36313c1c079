// White panels behind the charts and lists of a dark page, in the theme's colour for texts. On a light page that is
// dark, and so would they be.
#pragma once

class _Slide;

// Before another look, inside the caller's step: they stay light as what is picked by hand does. `before`: the slide in
// the look that it has.
void nameLightPanels(_Slide& slide, _Slide& before);
