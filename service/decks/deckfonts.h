// Other fonts for a whole deck: its themes take them, and the words that were set in others follow.
#pragma once

#include "service/package/slidefile.h"

struct DeckFonts {
    QString headingLatin;
    QString headingEastAsian;
    QString textLatin;
    QString textEastAsian;

    bool isEmpty() const
    {
        return headingLatin.isEmpty() && headingEastAsian.isEmpty() && textLatin.isEmpty() && textEastAsian.isEmpty();
    }
};

// An empty name leaves what there is. Symbols and letters of one width keep their fonts.
void changeFonts(SlideFile& deck, const DeckFonts& fonts);
