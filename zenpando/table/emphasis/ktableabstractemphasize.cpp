/*
 * Knows which cells of a table an emphasis takes and how a table and its copies find each other
 * again. The link is made of tags only: writeTags gives the table an identifier and stores the
 * same one in the copy, and findEmphasizedTable searches the page for it, using the stacking order
 * to tell duplicates apart. The two kinds, rows and columns, share this code and differ in their
 * tags, their styles and their cellRange. No pointer between table and copy is kept, so each
 * question walks the shapes of the page again.
 */
#include "zenpando/table/emphasis/ktableabstractemphasize.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "zenpando/document/shapes/ktablegridmodel.h"
#include "zenpando/table/editing/table_tags.h"

#include <QUuid>

namespace
{

// From the first to the last cell of a line that isn't merged across it; merged ones between them go along.
struct Span {
    int first = 0;
    int end = 0;

    // Numbers count from 0 and have to come in ascending order. An end of 0 means that nothing was
    // added yet; after 0 and 3 the span is 0 to 4, with 1 and 2 inside.
    void add(int number)
    {
        if (end == 0)
            first = number;
        end = number + 1;
    }
};

} // namespace

KTableAbstractEmphasize::KTableAbstractEmphasize(const char* typeName, const QString& indexTag, const QString& styleTag,
                                                 int firstStyle)
    : m_typeName(QString::fromLatin1(typeName))
    , m_indexTag(indexTag)
    , m_styleTag(styleTag)
    , m_firstStyle(firstStyle)
{
}

const KTableAbstractEmphasize::Kinds& KTableAbstractEmphasize::kinds()
{
    // Built at the first call and alive until the program ends, so pointers and references to the
    // kinds may be kept.
    static const KTableHorizontalEmphasize rows;
    static const KTableVerticalEmphasize columns;
    static const Kinds kinds{&rows, &columns};
    return kinds;
}

const KTableAbstractEmphasize& KTableAbstractEmphasize::kindFor(const QString& typeName)
{
    return *kinds()[kinds()[1]->typeName() == typeName ? 1 : 0];
}

// The index tag alone decides whether there is an emphasis; a style that is no number reads as 0.
std::optional<TableEmphasis> KTableAbstractEmphasize::readTableTags(Shape& table) const
{
    if (!table.tags().contains(m_indexTag))
        return {};
    return TableEmphasis{table.tags().value(m_indexTag).toInt(), table.tags().value(m_styleTag).toInt()};
}

HRESULT KTableAbstractEmphasize::clearTableTags(Shape& table) const
{
    // The index goes first: once it is removed, readTableTags finds no emphasis, even if removing
    // the style fails.
    const HRESULT code = table.tags().remove(m_indexTag);
    return failed(code) ? code : table.tags().remove(m_styleTag);
}

HRESULT KTableAbstractEmphasize::writeTags(Shape& table, const TableEmphasis& emphasis, Shape& copy) const
{
    Tags& tags = table.tags();
    // An identifier that is already there stays, as the copy of the other kind may refer to it.
    if (tags.value(TagKey::tableBeautify).isEmpty())
        if (const HRESULT code = tags.add(TagKey::tableBeautify, "smartTable" + QUuid::createUuid().toString());
            failed(code))
            return code;
    const QString id = tags.value(TagKey::tableBeautify);
    // All five calls run, in this order, before the first result is looked at; a failure doesn't
    // stop those after it, and the first one is returned. The copy is cleared before it gets its
    // own two tags.
    for (const HRESULT code :
         {tags.add(m_indexTag, QString::number(emphasis.index)), tags.add(m_styleTag, QString::number(emphasis.style)),
          copy.tags().clear(), copy.tags().add(TagKey::emphasizedTable, id),
          copy.tags().add(TagKey::emphasisKind, m_typeName)})
        if (failed(code))
            return code;
    return S_OK;
}

Shape* KTableAbstractEmphasize::findEmphasisCopy(Shape& table) const
{
    for (Shape* shape : table.page().shapes().range())
        if (shape->tags().value(TagKey::emphasisKind) == m_typeName && findEmphasizedTable(*shape) == &table)
            return shape;
    return nullptr;
}

KTableHorizontalEmphasize::KTableHorizontalEmphasize()
    : KTableAbstractEmphasize("horizontal", TagKey::tableEmphasisRow, TagKey::tableEmphasisRowStyle, 1)
{
}

std::optional<CellBlock> KTableHorizontalEmphasize::cellRange(Shape& shape, int index) const
{
    KTableGridModel grid;
    if (failed(grid.build(&shape)) || grid.headerRowIndex() < 1 || index < 0)
        return {};
    // With one head row and five rows, index 2 gives row 3 and index 9 gives row 5. Index 0 is let
    // through and means the head row itself.
    const int row = std::min(grid.headerRowIndex() + index, grid.rowCount());
    Span columns;
    for (int column = 1; column <= grid.columnCount(); ++column)
        if (!grid.spansRows(row, column))
            columns.add(column - 1);
    // Grid numbers start at 1, those of the block at 0 with an open end. If each cell is merged
    // across the row, the span is empty and the first column stands in.
    return CellBlock{row - 1, row, columns.first, std::max(1, columns.end)};
}

KTableVerticalEmphasize::KTableVerticalEmphasize()
    : KTableAbstractEmphasize("vertical", TagKey::tableEmphasisColumn, TagKey::tableEmphasisColumnStyle, 4)
{
}

// Unlike rows, columns need no head row and count from the table's first; a head row is lifted out
// along with the rest.
std::optional<CellBlock> KTableVerticalEmphasize::cellRange(Shape& shape, int index) const
{
    KTableGridModel grid;
    if (failed(grid.build(&shape)) || index < 1)
        return {};
    const int column = std::min(index, grid.columnCount());
    Span rows;
    for (int row = 1; row <= grid.rowCount(); ++row)
        if (!grid.spansColumns(row, column))
            rows.add(row - 1);
    return CellBlock{rows.first, std::max(1, rows.end), column - 1, column};
}

bool canBeEmphasized(const Shape& shape)
{
    const Table* table = shape.table();
    return table && table->rowCount() >= 2 && table->columnCount() >= 2;
}

Shape* findEmphasizedTable(Shape& copy)
{
    const QString id = copy.tags().value(TagKey::emphasizedTable);
    Shape* nearest = nullptr;
    if (id.isEmpty())
        return nullptr;
    for (Shape* shape : copy.page().shapes().range()) { // from the back
        if (shape == &copy)
            break;
        // A later match replaces an earlier one, so the last before the copy wins. A table that
        // has shrunk to a single row or column is passed over.
        if (shape->tags().value(TagKey::tableBeautify) == id && canBeEmphasized(*shape))
            nearest = shape;
    }
    return nearest;
}

int countEmphasisCopies(Shape& table)
{
    int count = 0;
    // Counts both kinds; shapes that are no copies give null and add nothing.
    for (Shape* shape : table.page().shapes().range())
        count += findEmphasizedTable(*shape) == &table;
    return count;
}
