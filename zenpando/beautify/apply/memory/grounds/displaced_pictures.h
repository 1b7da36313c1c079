// Pictures for which another look has no good place.
#pragma once

class _Slide;

// One is clearly smaller, or stands above the title that it stood below, unless a former look had put it there.
bool displacesPictures(_Slide& former, _Slide& now);
