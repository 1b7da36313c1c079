// The drawing face of a table: what the painter asks for. Twips, from the table's top-left corner.
#pragma once

#include "host/document/table.h"

#include <QRectF>
#include <QString>

namespace drawing
{
class AbstractShape;
}

namespace objtable
{

class TableGraphic
{
public:
    explicit TableGraphic(Table& table)
        : m_table(table)
    {
    }

    Table& table() const { return m_table; }
    int rowCount() const { return m_table.rowCount(); }
    int columnCount() const { return m_table.columnCount(); }
    // Null for cells that a merged one covers.
    drawing::AbstractShape* cell(int row, int column) const; // from 0
    QRectF cellRectangle(int row, int column) const;         // of the whole merged area
    QString styleId() const;

    enum Part { HeaderRow = 1, TotalRow = 2, FirstColumn = 4, LastColumn = 8, BandedRows = 16, BandedColumns = 32 };
    int parts() const; // which parts of the style are switched on

private:
    Table& m_table;
};

} // namespace objtable
