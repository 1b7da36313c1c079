// Words that lie on a light area but for their first or last letter, as at the edge of a disc. On a dark page no colour
// could be read on both.
#pragma once

class _Slide;

void moveWordsOntoAreas(_Slide& slide); // on a dark page, before its texts are made readable
