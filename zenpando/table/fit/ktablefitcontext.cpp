/*
 * Runs a fit from its rules to the written table. Each public way in sets up TableFitRules and
 * hands them to fit(), which builds the grid, tidies the texts, lets a TableFitter look for sizes
 * and writes them only when it found some. Without a given room, fitOnSlide plans one and plans
 * again until the table stays in it. The one state shared by all contexts is the cancel flag, set
 * from outside and read while a fit lets events pass. Tidying edits the table before the search,
 * so a fit that fails may leave changed texts behind for the caller's step to take back.
 */
#include "zenpando/table/fit/ktablefitcontext.h"

#include "zenpando/core/services/itablefitting.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/passing_events.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/table/fit/celltidying.h"
#include "zenpando/table/fit/ktableadjusttip.h"
#include "zenpando/table/fit/tablefitter.h"
#include "zenpando/table/fit/target_room.h"
#include "zenpando/table/skin/ktableskin.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slidebase.h"

#include <cmath>
#include <sstream>

namespace
{

constexpr double tolerance = 0.1; // points
constexpr double tenthsOfMillimetrePerPoint = 3.525F;
const QString usualFace = QStringLiteral("微软雅黑");

// One flag for all contexts. Only a fit that lets events pass looks at it and uses it up.
bool isCancelled = false;

bool areNear(const QRectF& a, const QRectF& b)
{
    const auto isNear = [](double one, double other) { return std::abs(one - other) <= tolerance; };
    return isNear(a.left(), b.left()) && isNear(a.top(), b.top()) && isNear(a.width(), b.width()) &&
           isNear(a.height(), b.height());
}

// How a table stands and looks: its measures apart, for they may differ by a hair.
struct TableState {
    std::vector<float> measures;
    std::string look;

    static TableState of(const Shape& shape)
    {
        const Table& table = *shape.table();
        TableState state{{shape.left(), shape.top()}, {}};
        for (int column = 1; column <= table.columnCount(); ++column)
            state.measures.push_back(table.columnWidth(column));
        for (int row = 1; row <= table.rowCount(); ++row)
            state.measures.push_back(table.rowHeight(row));
        // Only the cells are printed, not the rows around them: a row's node holds its height, and
        // as text the smallest difference in it would count.
        std::ostringstream look;
        for (const pugi::xml_node row : table.node().children("a:tr"))
            for (const pugi::xml_node cell : row.children("a:tc"))
                cell.print(look, "", pugi::format_raw);
        state.look = look.str();
        return state;
    }

    bool operator==(const TableState& other) const
    {
        // std::equal gets both ends and so compares the lengths too; a table with another number
        // of rows or columns is never the same.
        return look == other.look &&
               std::equal(measures.begin(), measures.end(), other.measures.begin(), other.measures.end(),
                          [](float a, float b) { return std::abs(a - b) <= tolerance; });
    }
};

QRectF centred(const QSizeF& size, const QRectF& room)
{
    return {room.center() - QPointF(size.width(), size.height()) / 2, size};
}

// A smaller table may have other neighbours, and so another room. It takes one in which it stays.
bool fitOnSlide(TableFitter& fitter, Shape& shape, const QRectF& frame, QRectF& room)
{
    constexpr int mostRooms = 5;
    room = planTableTargetRect(&shape, frame);
    // Each round fits into the room, then plans again as if the table already stood centred there
    // in its new size. When both rooms agree within the tolerance, it is done; otherwise the next
    // is tried. The fifth room is taken even if it would change again, so two rooms that lead to
    // each other can't keep the loop going. `room` is left as the one that was fitted last, which
    // writeTo needs.
    for (int left = mostRooms; !room.isEmpty(); --left) {
        if (!fitter.fitIntoTarget(room.size()))
            return false;
        const QRectF next = planTableTargetRect(&shape, centred(fitter.size(), room));
        if (left == 1 || areNear(next, room))
            return true;
        room = next;
    }
    return false;
}

// The frame as near to its place as it can be. What is too high gets the whole width.
QRectF inside(const QRectF& room, const QRectF& frame)
{
    // The size is cut to the room first, or the upper bound of a clamp could fall below the lower.
    // In a room from 36 to 924, a frame 300 wide at 800 moves to 624.
    QSizeF size = frame.size().boundedTo(room.size());
    if (frame.height() > room.height())
        size.setWidth(room.width());
    return {{std::clamp(frame.left(), room.left(), room.right() - size.width()),
             std::clamp(frame.top(), room.top(), room.bottom() - size.height())},
            size};
}

HRESULT fit(Shape* shape, QRectF room, TableFitRules rules, bool letsEventsPass, bool resetsLetters)
{
    KTableGridModel grid;
    if (failed(grid.build(shape)))
        return E_FAIL;
    // Kept now, for `room` is filled in later and then no longer tells whether the caller gave
    // one.
    const bool isPlanned = room.isEmpty();
    if (grid.headerRowIndex() < 1) {
        room = isPlanned ? inside(planTableTargetRect(shape), shape->frame()) : room;
        return room.isEmpty() ? E_FAIL : areNear(shape->frame(), room) ? S_OK : shape->setFrame(room);
    }
    if (letsEventsPass)
        rules.goesOn = [&presentation = shape->presentation()] {
            // The exchange uses the request up, so one click stops one fit. If the document was
            // closed, the first half is false and the flag stays as it is.
            return BEAUTIFYDOCUMENT::letEventsPass(presentation, KTableAdjustTip::current()) &&
                   !std::exchange(isCancelled, false);
        };
    Table& table = *shape->table();
    const QRectF frame = shape->frame(); // other letters change it at once
    // Texts are changed before the fitter is made, so that it works on the words and letters that
    // will stay.
    HRESULT code = tidyCellTexts(table, grid.headerRowIndex());
    if (succeeded(code) && resetsLetters)
        code = resetCellFormatting(table);
    if (failed(code))
        return code;
    TableFitter fitter(table, grid, rules);
    const bool isDone = isPlanned ? fitOnSlide(fitter, *shape, frame, room) : fitter.fitIntoTarget(room.size());
    return isDone ? fitter.writeTo(room) : E_FAIL;
}

// Some designs want their tables as large as their place.
bool fillsItsPlace(SlideBase& page)
{
    static const QStringList designs{"20202092", "20202306", "20202317", "20202318",
                                     "20202319", "20202320", "20202321"};
    return designs.contains(page.tags().value(TagKey::templateIndex));
}

class TableFitting : public ITableFitting
{
public:
    TableFitting() { setTableFitting(this); }
    ~TableFitting() { setTableFitting(nullptr); }

    HRESULT fitInto(Shape& table, const QRectF& room) override
    {
        return KTableFitContext().fitTableIntoRect(&table, room);
    }
    QSizeF smallestSize(Shape& table) override { return KTableFitContext::measureAdjustedSize(&table); }
};
// Its constructor signs it on when the program or library is loaded, and its destructor signs it
// off; nothing else refers to it.
const TableFitting fitting;

} // namespace

KTableFitContext* ZenPandoManager::getTableFitContext()
{
    return service<KTableFitContext>([] { return new KTableFitContext(true); });
}

void setTableFitCancelRequested(bool cancel)
{
    isCancelled = cancel;
}

bool tableFitCancelRequested()
{
    return isCancelled;
}

HRESULT KTableFitContext::fitTableStructure(Shape* shape, const QRectF& room) const
{
    if (!shape || !shape->table())
        return E_FAIL;
    const TableState before = TableState::of(*shape);
    const HRESULT code = fit(shape, room, {}, m_letsEventsPass, false);
    // The order matters: after a failure the table may be gone with its document, so it is looked
    // at again only when the fit succeeded. A success that changed nothing becomes E_FAIL, which
    // tells the caller that the table was in form already.
    return succeeded(code) && TableState::of(*shape) == before ? E_FAIL : code;
}

HRESULT KTableFitContext::fitTableStructureWithSkin(Shape* shape, const QRectF& room, int skin,
                                                    const TablePalette& palette) const
{
    TableFitRules rules;
    rules.face = usualFace;
    // Null counts as empty too and goes straight on to the skin.
    if (!isEmptyTable(shape))
        if (const HRESULT code = fit(shape, room, rules, m_letsEventsPass, true); failed(code))
            return code;
    TableSkinOptions options;
    options.checkFrame = true;
    return KTableSkin::changeSkin(shape, skin, palette, options);
}

HRESULT KTableFitContext::fitTableIntoRect(Shape* shape, const QRectF& room) const
{
    // In fit() an empty room means that one is to be planned, so it is turned away here, where the
    // caller must name the place.
    if (room.isEmpty())
        return E_FAIL;
    TableFitRules rules;
    rules.keepsWeight = true;
    rules.face = usualFace;
    rules.rowsThatGrow = 4;
    return fit(shape, room, rules, m_letsEventsPass, false);
}

HRESULT KTableFitContext::fitTableOfDesign(Shape* shape, const QRectF& room, const QSizeF& natural,
                                           bool keepsLook) const
{
    // The shape is checked here already, since its page is asked for the design before fit() sees
    // it.
    if (!shape || room.isEmpty())
        return E_FAIL;
    TableFitRules rules;
    rules.isOfDesign = true;
    rules.keepsWeight = keepsLook;
    rules.face = usualFace;
    rules.natural = natural;
    const bool fills = fillsItsPlace(shape->page());
    rules.rowsThatGrow = fills ? 0 : 4;
    rules.growth = fills ? 1 : rules.growth;
    // Letters lose their format exactly when the look isn't kept.
    return fit(shape, room, rules, m_letsEventsPass, !keepsLook);
}

QSizeF KTableFitContext::measureAdjustedSize(Shape* shape)
{
    constexpr int mostCells = 150;
    KTableGridModel grid;
    // A shape of which no grid can be built gets an invalid size, -1 x -1, and not a size of zero.
    if (failed(grid.build(shape)))
        return {};
    QSizeF size(shape->width(), shape->height());
    // Larger tables, say 16 rows by 10 columns, and those without a head aren't measured; they
    // answer with the size they have now. Either way the result is scaled, so 200 points come out
    // as 705.
    if (grid.rowCount() * grid.columnCount() <= mostCells && grid.headerRowIndex() > 0) {
        TableFitRules rules;
        rules.face = usualFace;
        size = TableFitter(*shape->table(), grid, rules).smallestGoodSize(shape->page().size().width());
    }
    return size * tenthsOfMillimetrePerPoint;
}

bool KTableFitContext::isEmptyTable(const Shape* shape)
{
    const Table* table = shape ? shape->table() : nullptr;
    // Without a table the loop doesn't start and the answer is true. Cells that are null are
    // passed over, and blanks alone don't count as text.
    for (int row = 1; table && row <= table->rowCount(); ++row)
        for (int column = 1; column <= table->columnCount(); ++column)
            if (const Shape* cell = table->cell(row, column);
                cell && !cell->textFrame().textRange().text().trimmed().isEmpty())
                return false;
    return true;
}
