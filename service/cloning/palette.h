// The colours and faces that a presentation really shows, as those of a theme.
#pragma once

#include "service/cloning/sourcedeck.h"

struct Palette {
    QStringList colors;       // "#rrggbb", in the order of `Theme::schemeNames`
    bool isWorkedOut = false; // from what is seen; else they are the deck's own scheme
    bool isDark = false;      // only when worked out: texts take the light colours
};
Palette paletteOf(const SourceDeck& deck);

struct FacePair {
    QString latin;
    QString asian; // empty when no letter of the deck tells
};
struct Faces {
    FacePair titles;
    FacePair texts;
};
Faces facesOf(const SourceDeck& deck);
