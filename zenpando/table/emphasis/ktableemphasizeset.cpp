/*
 * Carries out the changes to the emphases of a table and keeps table, tags and copies in line with
 * each other. The calls that return bool open a step of their own with inStep, while those that
 * return HRESULT do the bare work for a caller that has one open. Nearly all of them go through
 * both kinds, read the emphasis from the tags of the table and look up the copy on the page. Text
 * is compared cell by cell through cellPairs, first collected as a list of changes and only then
 * written. After rows or columns have changed, followCells has to come before reapplyAll, because
 * it reads the old copies that reapplyAll replaces.
 */
#include "zenpando/table/emphasis/ktableemphasizeset.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "host/text/textbody.h"
#include "host/text/textdifference.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/shapes/ktablegridmodel.h"
#include "zenpando/table/editing/table_tags.h"
#include "zenpando/table/emphasis/emphasis_copy.h"

#include <algorithm>

using BEAUTIFYDOCUMENT::inStep;

namespace
{

QString stepName(const char* text, const char* id)
{
    return ovrt::kCachedTr("zenpando_translate", text, id);
}

QString settingStep()
{
    return stepName("set table emphasis", "ZenBeautify_TableEmphaszie");
}

// Having no copy counts as success, so this can be called for each kind without asking first.
HRESULT removeCopy(const KTableAbstractEmphasize& kind, Shape& table)
{
    Shape* copy = kind.findEmphasisCopy(table);
    return copy ? copy->remove() : S_OK;
}

HRESULT remakeCopies(Shape& table)
{
    for (const KTableAbstractEmphasize* kind : KTableAbstractEmphasize::kinds()) {
        const std::optional<TableEmphasis> emphasis = kind->readTableTags(table);
        if (!emphasis)
            continue;
        // Tags without a copy are taken to mean that the copy was deleted, and are dropped.
        // makeMissingCopies reads the same state the other way and creates the copy.
        const HRESULT code =
            kind->findEmphasisCopy(table) ? createEmphasisCopy(*kind, table, *emphasis) : kind->clearTableTags(table);
        if (failed(code))
            return code;
    }
    return S_OK;
}

// A cell of a table and the one that shows it in the copy.
struct CellPair {
    Shape* original;
    Shape* shown;
};

// Matches the cells by position, and gives nothing when the copy no longer has the size of the
// range in the tags, since the positions would then mean different cells. Numbers in the range
// start at 0, those of cell() at 1: for row 3 of the table, firstRow and row are 2, which is row 3
// there and row 1 in the copy.
std::vector<CellPair> cellPairs(const KTableAbstractEmphasize& kind, Shape& table, Shape& copy)
{
    const std::optional<TableEmphasis> emphasis = kind.readTableTags(table);
    const std::optional<CellBlock> cells = emphasis ? kind.cellRange(table, emphasis->index) : std::nullopt;
    const Table& shown = *copy.table();
    if (!cells || cells->endRow - cells->firstRow != shown.rowCount() ||
        cells->endColumn - cells->firstColumn != shown.columnCount())
        return {};
    std::vector<CellPair> pairs;
    for (int row = cells->firstRow; row < cells->endRow; ++row)
        for (int column = cells->firstColumn; column < cells->endColumn; ++column) {
            // A merged area is paired once, by its first cell, and only if it lies wholly inside
            // the range. With columns 2 and 3 merged in a lifted row, column 2 gives a pair and
            // column 3 none.
            const CellBlock area = table.table()->mergeArea(row + 1, column + 1);
            const bool isInside = area.firstRow >= cells->firstRow && area.endRow <= cells->endRow &&
                                  area.firstColumn >= cells->firstColumn && area.endColumn <= cells->endColumn;
            const bool isFirst = area.firstRow == row && area.firstColumn == column;
            if (isInside && isFirst)
                pairs.push_back({table.table()->cell(row + 1, column + 1),
                                 shown.cell(row - cells->firstRow + 1, column - cells->firstColumn + 1)});
        }
    return pairs;
}

QString textOf(const Shape& cell)
{
    return cell.textFrame().textRange().text();
}

// Row by row, with an empty text where there is no cell, so that a position in the list always
// stands for the same cell. changesOfTable and followCells depend on that order.
QStringList textsIn(const Table& table, const CellBlock& cells)
{
    QStringList texts;
    for (int row = cells.firstRow + 1; row <= cells.endRow; ++row)
        for (int column = cells.firstColumn + 1; column <= cells.endColumn; ++column)
            texts.append(table.cell(row, column) ? textOf(*table.cell(row, column)) : QString());
    return texts;
}

// The letters around the changed ones keep their formats, links and fields.
struct TextChange {
    Shape* cell;
    QString text;

    HRESULT make() const { return text::writeDifference(*cell->textFrame().body(), text); }
};

using TextChanges = std::vector<TextChange>;

// The table has the last word here: whatever a copy says differently is overwritten. Cells that
// agree are left out, so an empty list means there is nothing to do.
TextChanges changesOfCopies(Shape& table)
{
    TextChanges changes;
    for (const KTableAbstractEmphasize* kind : KTableAbstractEmphasize::kinds())
        if (Shape* copy = kind->findEmphasisCopy(table))
            for (const CellPair& pair : cellPairs(*kind, table, *copy))
                if (const QString text = textOf(*pair.original); text != textOf(*pair.shown))
                    changes.push_back({pair.shown, text});
    return changes;
}

// Where no cell says what its copy did, the copy shows another row or column: an undo has left it behind.
TextChanges changesOfTable(Shape& copy, const QStringList& formerTexts)
{
    TextChanges changes;
    Shape* table = copy.table() ? findEmphasizedTable(copy) : nullptr;
    if (!table)
        return changes;
    const KTableAbstractEmphasize& kind = KTableAbstractEmphasize::kindFor(copy.tags().value(TagKey::emphasisKind));
    const int columns = copy.table()->columnCount();
    bool isItsOwn = false;
    for (const CellPair& pair : cellPairs(kind, *table, copy)) {
        // The place of the cell in the list of textsIn: row 1, column 2 of a copy with four
        // columns gives 0 * 4 + 2 - 1 = 1. Merged cells leave gaps among the pairs, so counting
        // the pairs wouldn't do.
        const int number =
            (Table::numberOf(pair.shown->node().parent()) - 1) * columns + Table::numberOf(pair.shown->node()) - 1;
        const QString text = textOf(*pair.shown);
        // A place beyond the list gives an empty text.
        const QString former = formerTexts.value(number);
        // One cell of the table that still says what the copy said before is enough to show that
        // both mean the same row or column.
        isItsOwn = isItsOwn || textOf(*pair.original) == former;
        if (text != former)
            changes.push_back({pair.original, text});
    }
    return isItsOwn ? changes : TextChanges();
}

} // namespace

HRESULT KTableEmphasizeSet::followCells(Shape& table)
{
    const auto follow = [&](const KTableAbstractEmphasize& kind, TableEmphasis emphasis) -> HRESULT {
        Shape* copy = kind.findEmphasisCopy(table);
        const QStringList shown = copy ? textsOfCopy(*copy) : QStringList();
        // Whether the row or column at this index now reads exactly as the copy does, cell for
        // cell; a different number of cells is a mismatch too.
        const auto says = [&](int index) {
            const std::optional<CellBlock> cells = kind.cellRange(table, index);
            return cells && textsIn(*table.table(), *cells) == shown;
        };
        // The present index is asked first, so an emphasis stays where it is even if another row
        // has the same texts.
        if (shown.isEmpty() || says(emphasis.index))
            return S_OK;
        // The larger of the two counts serves both kinds; indexes beyond the end only try the last
        // row or column again. After a row was inserted above index 2, its texts are found at 3
        // and the tag becomes 3. Among equal rows the first is taken.
        for (int index = 1; index <= std::max(table.table()->rowCount(), table.table()->columnCount()); ++index)
            if (says(index))
                return kind.writeTags(table, {index, emphasis.style}, *copy);
        return S_OK; // it has gone: the one in its place stands out
    };
    for (const KTableAbstractEmphasize* kind : KTableAbstractEmphasize::kinds())
        if (const std::optional<TableEmphasis> emphasis = kind->readTableTags(table))
            if (const HRESULT code = follow(*kind, *emphasis); failed(code))
                return code;
    return S_OK;
}

bool KTableEmphasizeSet::setEmphasis(Shape* table, const QString& typeName, const TableEmphasis& emphasis)
{
    // Only the size of the table is checked here. Index and style are handed on, and a failure of
    // createEmphasisCopy makes the result false.
    if (!table || !canBeEmphasized(*table))
        return false;
    return succeeded(inStep(table->presentation(), settingStep(), [&] {
        return createEmphasisCopy(KTableAbstractEmphasize::kindFor(typeName), *table, emphasis);
    }));
}

bool KTableEmphasizeSet::clearEmphasis(Shape* table, const QString& typeName)
{
    // Any table will do, even one that has since shrunk below two rows or columns, so that its
    // tags can still be cleared.
    if (!table || !table->table())
        return false;
    const KTableAbstractEmphasize& kind = KTableAbstractEmphasize::kindFor(typeName);
    const QString name = stepName("clear table emphasis", "ZenBeautify_TableEmphaszieClear");
    return succeeded(inStep(table->presentation(), name, [&] {
        // The tags go only after the copy is gone; if its removal fails, the table still knows its
        // emphasis.
        const HRESULT code = removeCopy(kind, *table);
        return failed(code) ? code : kind.clearTableTags(*table);
    }));
}

TableEmphasis KTableEmphasizeSet::emphasisInfo(Shape& table, const QString& typeName)
{
    const KTableAbstractEmphasize& kind = KTableAbstractEmphasize::kindFor(typeName);
    // Tags alone don't count: once the copy has been deleted, the answer is zeros, although the
    // table may still carry them.
    return kind.findEmphasisCopy(table) ? kind.readTableTags(table).value_or(TableEmphasis()) : TableEmphasis();
}

std::optional<KTableEmphasizeSet::Offer> KTableEmphasizeSet::tableInfo(Shape* table)
{
    KTableGridModel grid;
    if (failed(grid.build(table)))
        return {};
    const int head = grid.headerRowIndex();
    // Without a head row there are no rows to offer, as those of an emphasis are counted from
    // below it.
    const int bodyRows = head < 1 ? 0 : grid.rowCount() - head;
    const CellBlock selected = table->table()->selectedCells();
    // The last selected row counts. With one head row and a selection ending in row 3 this gives
    // 2; a selection of only the head row gives 0, and the last row is offered instead.
    const int row = selected.endRow - head;
    return Offer{bodyRows, grid.columnCount(), head >= 1 && row > 0 ? row : bodyRows,
                 selected.endColumn >= 1 ? selected.endColumn : grid.columnCount()};
}

bool KTableEmphasizeSet::setEmphasisColor(Shape* table, const QString& color)
{
    if (!table)
        return false;
    Shape* selected = BEAUTIFYDOCUMENT::getFirstSelectedShape();
    // A selected copy, of whichever table, ends the call with true before anything is changed.
    if (selected && findEmphasizedTable(*selected))
        return true;
    return succeeded(inStep(table->presentation(), settingStep(), [&] {
        // Stored as a decimal number of at most 24 bits: "FF8000" becomes 16744448. Digits above
        // the lower six are cut off, and text that is no hexadecimal number gives 0.
        const QString number = QString::number(color.toUInt(nullptr, 16) & 0xFFFFFF);
        const HRESULT code = color.isEmpty() ? table->tags().remove(TagKey::tableEmphasisColor)
                                             : table->tags().add(TagKey::tableEmphasisColor, number);
        return failed(code) ? code : remakeCopies(*table);
    }));
}

bool KTableEmphasizeSet::reapplyAll(Shape* table)
{
    return table && succeeded(inStep(table->presentation(), settingStep(), [&] { return remakeCopies(*table); }));
}

HRESULT KTableEmphasizeSet::moveCopies(Shape& table, const QPointF& distance, const ShapeRange& moved)
{
    for (const KTableAbstractEmphasize* kind : KTableAbstractEmphasize::kinds()) {
        Shape* copy = kind->findEmphasisCopy(table);
        // Copies that were moved together with the table, or already lie over their cells, must
        // not be shifted a second time.
        const bool isThere = std::find(moved.begin(), moved.end(), copy) != moved.end();
        if (!copy || isThere || liesOverItsCells(*kind, table, *copy))
            continue;
        if (const HRESULT code = copy->setFrame(copy->frame().translated(distance)); failed(code))
            return code;
    }
    return S_OK;
}

// The tags of the table stay, so makeMissingCopies can build the copies again from them.
HRESULT KTableEmphasizeSet::removeCopies(Shape& table)
{
    for (const KTableAbstractEmphasize* kind : KTableAbstractEmphasize::kinds())
        if (const HRESULT code = removeCopy(*kind, table); failed(code))
            return code;
    return S_OK;
}

HRESULT KTableEmphasizeSet::makeMissingCopies(Shape& table)
{
    for (const KTableAbstractEmphasize* kind : KTableAbstractEmphasize::kinds()) {
        const std::optional<TableEmphasis> emphasis = kind->readTableTags(table);
        if (emphasis && !kind->findEmphasisCopy(table))
            if (const HRESULT code = createEmphasisCopy(*kind, table, *emphasis); failed(code))
                return code;
    }
    return S_OK;
}

// Has to run while the copy is still on the page, since its tags and its place in the stacking
// order lead to the table. S_FALSE is no failure; it says that there was no table to change.
HRESULT KTableEmphasizeSet::forgetCopy(Shape& copy)
{
    Shape* table = findEmphasizedTable(copy);
    return table ? KTableAbstractEmphasize::kindFor(copy.tags().value(TagKey::emphasisKind)).clearTableTags(*table)
                 : S_FALSE;
}

QStringList KTableEmphasizeSet::textsOfCopy(Shape& shape)
{
    const Table* table = findEmphasizedTable(shape) ? shape.table() : nullptr;
    return table ? textsIn(*table, {0, table->rowCount(), 0, table->columnCount()}) : QStringList();
}

bool KTableEmphasizeSet::syncText(Shape& shape, const QStringList& formerTexts)
{
    // A copy has no identifier of its own under this tag, because writeTags clears its tags and
    // names the table under another one. That is how the two directions are told apart.
    const bool isTable = shape.table() && !shape.tags().value(TagKey::tableBeautify).isEmpty();
    const TextChanges changes = isTable ? changesOfCopies(shape) : changesOfTable(shape, formerTexts);
    // Asked before the step begins, so that equal texts leave no empty step to undo.
    if (changes.empty())
        return true;
    const QString name = stepName("sysc_table_emphaszie_text", "ZenBeautify_SyncTableEmphaszieText");
    return succeeded(inStep(shape.presentation(), name, [&] {
        for (const TextChange& change : changes)
            if (const HRESULT code = change.make(); failed(code))
                return code;
        return S_OK;
    }));
}
