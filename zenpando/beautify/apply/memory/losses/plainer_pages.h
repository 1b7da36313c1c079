// Pages that are lighter, whiter or emptier in the new look.
#pragma once

class _Slide;

// A sheet on a wall or a photo would leave the slide as light as it was.
bool onlyTheNewCanBeDark(_Slide& former, _Slide& now);

bool becomesWhiter(_Slide& former, _Slide& now);
// A cover or an end lives by its ground: few words on a white page are none, nor in the dark where a photo was. Pages
// of text are the clearer without it.
bool becomesBare(_Slide& former, _Slide& now);
bool losesOrnaments(_Slide& former, _Slide& now);
// Dark as the new look, with a photo or drawings behind its content that the look has nothing for.
bool isRicherInTheDark(_Slide& former, _Slide& now);
