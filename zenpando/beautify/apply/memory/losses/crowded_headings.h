// A new look has put the heading close to a band or a drawing of the user's.
#pragma once

class _Slide;

bool crowdsHeading(_Slide& former, _Slide& now); // which stood clearly apart from it
