// Other colours for a whole deck: its themes take the scheme, and the colours that were picked by hand follow it.
#pragma once

#include "service/package/slidefile.h"

// Twelve colours in the order of a scheme. Words that could be read stay readable.
void recolourDeck(SlideFile& deck, const QStringList& scheme);
