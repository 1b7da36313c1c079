// The eleven looks that tables are offered, from -1 to 9.
#pragma once

#include "zenpando/document/shapes/ktablegridmodel.h"
#include "zenpando/table/skin/tablelook.h"

#include <array>
#include <optional>

constexpr int firstTableSkin = -1;
constexpr int lastTableSkin = 9;

// Ten colours in the order of a theme's: dark 1, light 1, dark 2, light 2 and the accents. The first accent leads.
// Colours are 0xRRGGBB.
using TablePalette = std::array<quint32, 10>;

// The theme's own colours, each with five lighter and darker ones, as the colour picker offers them.
struct TableShades {
    TablePalette base;
    std::array<TablePalette, 5> derived;
};

// Without shades the greys are fixed. The table has a head row.
TableLook paintTableSkin(const Table& table, const KTableGridModel& grid, int skin, const TablePalette& palette,
                         const std::optional<TableShades>& shades = {});
