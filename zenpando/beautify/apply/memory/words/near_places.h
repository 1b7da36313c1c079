// Places that another look has for texts, close to those where they stood.
#pragma once

#include "zenpando/beautify/apply/memory/words/formertext.h"

#include <utility>
#include <vector>

class _Slide;

using KnownText = std::pair<drawing::AbstractShape*, const FormerText*>; // with its former look
using KnownTexts = std::vector<KnownText>;

// It followed its layout, and the new one has nearly the same place for it.
bool isNearby(const FormerText& now, const FormerText& former, const _Slide& slide);

// Beside a text with a place of its own, as the second of two columns may have. Alone it would begin higher or lower.
bool isLevelWithOwnPlace(const KnownText& text, const KnownTexts& texts);

// Words that began level with a picture beside them would begin above or below it, or rise above one beside which all
// of them stood.
bool leavesPictureBeside(const FormerText& now, const FormerText& former, _Slide& slide);

// A heading, or one of two side by side, stood close above a box, and would leave a gap there.
bool leavesBoxBelow(const KnownText& text, const KnownTexts& texts);

// In its former letters, and with the air that its points had, if the lists beside it have room for theirs. A title
// comes no closer to what is drawn before it.
FormerText inPlaceOf(const KnownText& text, const KnownTexts& texts);
