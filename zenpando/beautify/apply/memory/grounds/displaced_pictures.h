// Pictures for which another look has no good place.
#pragma once

class _Slide;

// One is clearly smaller, or stands above the title that it stood below.
bool displacesPictures(_Slide& former, _Slide& now);
