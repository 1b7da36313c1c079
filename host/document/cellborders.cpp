/*
 * Reads and writes a single border line of a table cell as an element of the cell's properties;
 * free shapes and shapes that are no cells are refused both ways.
 */
#include "host/document/cellborders.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shapenode.h"

namespace
{

// The names follow the order of CellBorder, which starts at 1: Bottom (3) gives index 2, a:lnB.
// Change both orders together.
const char* elementOf(CellBorder border)
{
    constexpr const char* names[] = {"a:lnT", "a:lnL", "a:lnB", "a:lnR", "a:lnTlToBr", "a:lnBlToTr"};
    return names[int(border) - int(CellBorder::Top)];
}

} // namespace

std::optional<drawing::Outline> ownBorder(const Shape& cell, CellBorder border)
{
    if (cell.isFree() || !cell.isCell())
        return {};
    const pugi::xml_node line = shapenode::properties(cell.node()).child(elementOf(border));
    return drawing::Fill::elementIn(line) ? std::optional(drawing::Outline::fromElement(line, cell.part()))
                                          : std::nullopt;
}

HRESULT setOwnBorder(Shape& cell, CellBorder border, const drawing::Outline& line)
{
    if (cell.isFree() || !cell.isCell())
        return E_FAIL;
    return cell.presentation().transactionTool().change([&] {
        line.writeTo(cell.journal(), *cell.part(), shapenode::ensureProperties(cell.journal(), cell.node()),
                     elementOf(border));
        return S_OK;
    });
}
