// Gives tables one of the skins. A table without a head row stays as it is: S_FALSE.
#pragma once

#include "zenpando/table/skin/table_skins.h"

class Shape;

struct TableSkinOptions {
    bool fromTheme = false;  // greys and accents are those of the slide's theme
    bool checkFrame = false; // a table that was moved or resized since the last check gets the plain grey skin
};

class KTableSkin
{
public:
    // What tables have that were moved or resized.
    static constexpr TablePalette greyPalette{0x000000, 0xFFFFFF, 0x44546A, 0xE7E6E6, 0x646464,
                                              0xED7D31, 0xA5A5A5, 0xFFC000, 0x4472C4, 0x70AD47};
    static inline const QString greyIndex = QStringLiteral("l");

    // A step of its own. The table remembers the leading colour, in which rows are emphasised.
    static HRESULT changeSkin(Shape* table, int skin, const TablePalette& palette,
                              const TableSkinOptions& options = {});
    // Inside the caller's step, without a trace in the table's tags.
    static HRESULT applySkin(Shape* table, int skin, const TablePalette& palette, bool fromTheme = false);

    // What the table remembers of its skin. The colour index is what a page or service calls the colours.
    static HRESULT writeTags(Shape& table, int skin, const QString& colorIndex, const TablePalette& palette);

    // Of a theme's colours, at least ten. Heads are white on the accents: those that are too light become darker.
    static TablePalette paletteOf(const QVector<QColor>& theme);

    // To all tables of a slide that have a skin, inside the caller's step; what stands out of them follows. The colours
    // are those of a theme; at least ten, else E_INVALIDARG.
    static HRESULT recolorTables(SlideBase& page, const QVector<QColor>& colors);
};
