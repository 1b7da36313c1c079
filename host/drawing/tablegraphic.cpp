/*
 * Answers the painter's questions straight from the table, caching nothing; rows and columns come
 * in counted from 0 and go to the table counted from 1.
 */
#include "host/drawing/tablegraphic.h"

#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"

namespace objtable
{

drawing::AbstractShape* TableGraphic::cell(int row, int column) const
{
    const CellBlock area = m_table.mergeArea(row + 1, column + 1);
    // The block itself counts from 0, so it compares with the arguments as they are.
    if (area.isEmpty() || area.firstRow != row || area.firstColumn != column)
        return nullptr;
    Shape* cell = m_table.cell(row + 1, column + 1);
    return cell ? &cell->drawing() : nullptr;
}

QRectF TableGraphic::cellRectangle(int row, int column) const
{
    // An inch is 914400 EMU or 1440 twips, which gives 635.
    constexpr double emuPerTwip = 635;
    const QRectF emu = m_table.cellRectangle(row + 1, column + 1);
    return {emu.x() / emuPerTwip, emu.y() / emuPerTwip, emu.width() / emuPerTwip, emu.height() / emuPerTwip};
}

QString TableGraphic::styleId() const
{
    return QString::fromUtf8(m_table.node().child("a:tblPr").child("a:tableStyleId").text().get());
}

int TableGraphic::parts() const
{
    struct Switch {
        const char* name;
        Part part;
    };
    constexpr Switch switches[] = {{"firstRow", HeaderRow}, {"lastRow", TotalRow},   {"firstCol", FirstColumn},
                                   {"lastCol", LastColumn}, {"bandRow", BandedRows}, {"bandCol", BandedColumns}};
    // The bits add up: a header row with banded rows gives 1 | 16 = 17.
    int parts = 0;
    for (const Switch& one : switches)
        if (m_table.node().child("a:tblPr").attribute(one.name).as_bool())
            parts |= one.part;
    return parts;
}

} // namespace objtable
