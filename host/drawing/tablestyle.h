// What a table's style says about its cells: from the presentation's own list of table styles, else a built-in one.
#pragma once

#include "host/document/table.h"
#include "host/drawing/theme.h"

#include <array>
#include <optional>

namespace objtable
{

enum class CellEdge { Left, Right, Top, Bottom };

struct CellTextStyle {
    std::optional<bool> bold;
    std::optional<bool> italic;
    std::optional<drawing::Color> color;
    drawing::ShapeStyle::FontKind font = drawing::ShapeStyle::FontKind::None;
};

class TableStyle
{
public:
    explicit TableStyle(const Table& table);

    bool isEmpty() const { return !m_style; } // it says nothing
    // Rows and columns count from 1. References to the theme are resolved by the agent.
    CellTextStyle text(int row, int column) const;
    std::optional<drawing::Fill> fill(int row, int column, const drawing::IThemeAgent& agent) const;
    std::optional<drawing::Outline> border(const CellBlock& cell, CellEdge edge,
                                           const drawing::IThemeAgent& agent) const;
    std::optional<drawing::Fill> background(const drawing::IThemeAgent& agent) const; // behind the whole table

private:
    void findStyle(const Table& table);
    struct Layer {
        pugi::xml_node node; // "a:wholeTbl", "a:firstRow" ...
        CellBlock area;      // the cells that it covers, from 0
    };
    std::vector<Layer> layersOf(int row, int column) const; // the strongest last
    bool isOn(const char* attribute) const;

    const package::Part* m_part = nullptr;
    pugi::xml_node m_style;
    pugi::xml_node m_properties; // "a:tblPr"
    int m_rows = 0;
    int m_columns = 0;
};

} // namespace objtable
