// A theme made of somebody's presentation: the bare theme, in the colours, faces and dress of that one.
#pragma once

#include "service/cloning/palette.h"

// `number`: the theme's own, by which clients tell themes apart.
QByteArray themeFileOf(const SourceDeck& deck, const Palette& palette, const Faces& faces, const QByteArray& bareTheme,
                       int number);
