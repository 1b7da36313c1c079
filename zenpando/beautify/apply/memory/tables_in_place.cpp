/*
 * Keeps tables readable and in their place when a slide's look changes. The constructor measures
 * the tables of a slide and stores the results by shape id; after the change, keep finds the same
 * ids and compares. It first settles the letters and the head row, then measures again. A table
 * that has grown into something, or breaks more words than before, gets its line spacing back and
 * then smaller letters; one that has grown freely pushes down what stands below it. Between the
 * two, takeSizesFrom can bring in sizes from an earlier measurement.
 */
#include "zenpando/beautify/apply/memory/tables_in_place.h"

#include "zenpando/beautify/apply/memory/words/kept_lines.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/document/table.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textlayout.h"

#include <algorithm>
#include <cmath>

using namespace BEAUTIFYDOCUMENT;

// Growth up to this counts as none, both where keep looks for it and where shrink stops.
static constexpr double tolerance = 2; // points

static HRESULT scaleLetters(Table& table, double factor)
{
    // The ranges of editCells count from 0, while cell and setRowHeight count from 1.
    return table.editCells({0, table.rowCount(), 0, table.columnCount()},
                           [factor](Shape& cell) { return identify::layout::scaleShapeFonts(cell, factor); });
}

// Gives null if no cell has text, which callers have to check. Of cells with equally many letters
// the first one wins.
static const Shape* fullestCellOf(const Table& table)
{
    const Shape* fullest = nullptr;
    int most = 0;
    for (int row = 1; row <= table.rowCount(); ++row)
        for (int column = 1; column <= table.columnCount(); ++column)
            if (const Shape* cell = table.cell(row, column)) // some files have rows with fewer cells
                if (const int letters = cell->textFrame().textRange().text().size(); letters > most) {
                    most = letters;
                    fullest = cell;
                }
    return fullest;
}

// Gives the one size of all letters in the table, or 0 if sizes differ or there are no words. Runs
// of blanks are passed over, as their size can't be seen.
static float sharedSizeIn(const Table& table)
{
    constexpr float same = 0.3f; // points
    float shared = 0;
    for (int row = 1; row <= table.rowCount(); ++row)
        for (int column = 1; column <= table.columnCount(); ++column) {
            const Shape* cell = table.cell(row, column);
            const TextRange text = cell ? cell->textFrame().textRange() : TextRange();
            for (int number = 1; cell && number <= text.runCount(); ++number) {
                const TextRange run = text.run(number);
                const float size = run.font().size();
                if (run.text().trimmed().isEmpty())
                    continue;
                if (shared > 0 && std::abs(size - shared) > same)
                    return 0;
                shared = size;
            }
        }
    return shared;
}

static HRESULT setSize(Table& table, float size)
{
    return table.editCells({0, table.rowCount(), 0, table.columnCount()},
                           [size](Shape& cell) { return cell.textFrame().textRange().font().setSize(size); });
}

// Of the heights of letters; 0 for one in points.
static float spacingIn(const Shape& cell)
{
    // The first paragraph speaks for the whole cell.
    const ParagraphFormat lines = cell.textFrame().textRange().paragraph(1).paragraphFormat();
    return lines.lineRule() == TriTrue ? lines.spaceWithin() : 0;
}

static HRESULT setRowHeights(Table& table, const std::vector<float>& heights)
{
    HRESULT code = S_OK;
    for (int row = 1; row <= int(heights.size()) && !failed(code); ++row)
        code = table.setRowHeight(row, heights[size_t(row - 1)]);
    return code;
}

// Adds up the lines of all cells in the first row and counts a torn-off line twice. So the sum
// also rises when a break gets worse while the number of lines stays: a cell of two lines has 2,
// but 3 if one of them is torn off.
static int headLinesOf(const Table& table)
{
    int lines = 0;
    for (int column = 1; column <= table.columnCount(); ++column) {
        const Shape* cell = table.cell(1, column);
        if (!cell || !cell->drawing().hasText())
            continue;
        const text::TextBody& body = *cell->drawing().textBody();
        for (int number = 0; number < body.layout().lineCount(); ++number)
            lines += isTornOff(body, number) ? 2 : 1;
    }
    return lines;
}

TablesInPlace::TablesInPlace(_Slide& slide)
{
    for (Shape* shape : slide.shapes().range())
        if (shape->table())
            m_tables.insert(shape->id(), rowsOf(*shape));
}

void TablesInPlace::takeSizesFrom(const TablesInPlace& earlier)
{
    // Applies where the earlier table had one size throughout and the present one has none. The
    // mark isTorn makes keep set that size in all cells first, and the earlier letters become the
    // measure for enlarge.
    for (auto table = m_tables.begin(); table != m_tables.end(); ++table)
        if (const auto former = earlier.m_tables.find(table.key());
            former != earlier.m_tables.end() && former->size > 0 && table->size == 0) {
            table->size = former->size;
            table->letters = former->letters;
            table->isTorn = true;
        }
}

TablesInPlace::Rows TablesInPlace::rowsOf(Shape& shape)
{
    const Table& table = *shape.table();
    // The first and the last cell together span the whole table, as it is shown.
    Rows rows{{}, table.shownFrame(1, 1).united(table.shownFrame(table.rowCount(), table.columnCount()))};
    rows.size = sharedSizeIn(table);
    rows.headLines = headLinesOf(table);
    for (int row = 1; row <= table.rowCount(); ++row) {
        rows.heights.push_back(table.rowHeight(row));
        for (int column = 1; column <= table.columnCount(); ++column)
            if (const Shape* cell = table.cell(row, column)) {
                rows.brokenWords += brokenWordCount(*cell);
                rows.lines += cell->textFrame().textRange().lineCount();
            }
    }
    // The fullest cell stands for the table in letters and spacing. Without any text both keep
    // their initial values.
    if (const Shape* cell = fullestCellOf(table)) {
        rows.letters = ownLettersOf(*cell, shape);
        rows.spacing = spacingIn(*cell);
    }
    return rows;
}

// Its letters get a little smaller, all alike, before a cell breaks that didn't, or between a number and its unit.
HRESULT TablesInPlace::keepHead(Shape& shape, const Rows& before)
{
    constexpr double step = 0.98;
    constexpr int mostSteps = 6;
    Table& table = *shape.table();
    // The sum of head lines may fall or stay, but not rise.
    if (headLinesOf(table) <= before.headLines)
        return S_OK;
    // Six steps of 0.98 take letters of 20 points down to about 17.7. If the head still has too
    // many lines then, E_FAIL ends this change; the result isn't passed on, so keep goes on with
    // the table.
    shape.presentation().transactionTool().change([&] {
        for (int number = 0; number < mostSteps; ++number) {
            HRESULT code = table.editCells({0, 1, 0, table.columnCount()},
                                           [](Shape& cell) { return identify::layout::scaleShapeFonts(cell, step); });
            if (!failed(code))
                code = table.setRowHeight(1, before.heights.front());
            // Each step also sets the former height of the row, so that it isn't left at one that
            // larger letters had needed.
            if (failed(code))
                return code;
            if (headLinesOf(table) <= before.headLines)
                return table.fitRows();
        }
        return E_FAIL;
    });
    return S_OK;
}

// A design may have given them another size on purpose.
HRESULT TablesInPlace::enlarge(Shape& shape, const Rows& before)
{
    constexpr double clearly = 1.05, most = 1.3, sameSize = 0.3;
    const Shape* cell = fullestCellOf(*shape.table());
    if (!cell || before.letters.size == 0)
        return S_OK;
    const double size = shownSizeOf(*cell);
    // Compares how wide the letters run, since two fonts of one size can differ in that. Letters
    // of 10 points whose former font ran 1.2 times as wide are wanted at 12; at 1.03 they stay at
    // 10, and at 1.5 the limit gives 13.
    const double ratio = before.letters.width / letterWidthOf(*cell);
    const double wanted = before.letters.size * (ratio > clearly ? std::min(ratio, most) : 1);
    // Applies to letters whose size was shown before and now differs by more than 0.3. Such a
    // table isn't scaled at all.
    const bool isOfDesign = before.letters.areShown && std::abs(size - before.letters.size) > sameSize;
    if (!isOfDesign && std::abs(wanted - size) > sameSize) {
        HRESULT code = scaleLetters(*shape.table(), wanted / size);
        // Letters made larger than they were may need more room. Shrink then takes back as much as
        // is needed, but stops at the former size.
        if (!failed(code) && wanted > before.letters.size)
            code = shrink(shape, before, before.letters.size);
        if (failed(code))
            return code;
    }
    noteOwnLetters(before.letters, *cell, shape);
    return S_OK;
}

// A design may set all lines further apart.
HRESULT TablesInPlace::keepSpacing(Shape& shape, const Rows& before)
{
    Table& table = *shape.table();
    const Shape* fullest = fullestCellOf(table);
    const float present = fullest ? spacingIn(*fullest) : 0;
    // Spacing is only ever reduced. A former value of 0 means there was none to compare, as with a
    // distance in points.
    if (before.spacing == 0 || present <= before.spacing)
        return S_OK;
    const HRESULT code = table.editCells({0, table.rowCount(), 0, table.columnCount()}, [&](Shape& cell) {
        // Cells with another spacing than the fullest one are left alone, since theirs differs
        // from what the rest of the table has.
        return spacingIn(cell) == present
                   ? cell.textFrame().textRange().paragraphFormat().setSpaceWithin(before.spacing)
                   : S_OK;
    });
    // The rows were made for the wider lines, so their former heights are set again.
    return failed(code) ? code : setRowHeights(table, before.heights);
}

// Letters that were only to grow get no smaller than they were, and take no more lines.
HRESULT TablesInPlace::shrink(Shape& shape, const Rows& before, std::optional<double> smallest)
{
    constexpr double step = 0.95;
    constexpr int mostSteps = 6;
    Table& table = *shape.table();
    // Measures anew before each step, because smaller letters change line breaks and row heights.
    // Six steps of 0.95 take 12 points to about 8.8. S_OK after the last one says that no edit
    // failed, not that the table fits.
    for (int number = 0; number < mostSteps; ++number) {
        const Rows now = rowsOf(shape);
        if (now.frame.height() <= before.frame.height() + tolerance && now.brokenWords <= before.brokenWords &&
            (!smallest || now.lines <= before.lines))
            return S_OK;
        const Shape* cell = fullestCellOf(table);
        const double size = cell ? shownSizeOf(*cell) : 0;
        // The last step is cut so that it lands on the smallest size: from 12.5 with a limit of 12
        // the factor is 0.96 instead of 0.95. At the limit the factor is 1 and the loop ends.
        const double factor = smallest && size > 0 ? std::max(step, *smallest / size) : step;
        if (factor >= 1)
            return S_OK;
        HRESULT code = scaleLetters(table, factor);
        if (!failed(code))
            code = setRowHeights(table, before.heights);
        if (failed(code))
            return code;
    }
    return S_OK;
}

// What stood clear below it goes down with its foot, where there is room. A table above may have moved both.
static void keepAirBelow(const Shape& table, const QRectF& former, const QRectF& now)
{
    constexpr double enough = 0.6, widest = 12; // of the former air; points
    constexpr double rim = 0.06;                // of the page's height
    // The former frame is moved to the present top first, so that a table which was merely shifted
    // doesn't count as grown.
    const QRectF before = former.translated(0, now.top() - former.top());
    // On a page 540 high, the foot is at 507.6.
    const double way = now.bottom() - before.bottom(), foot = (1 - rim) * table.page().size().height();
    std::vector<Shape*> below;
    std::vector<QRectF> others;
    bool isClose = false;
    for (Shape* shape : table.page().shapes().range()) {
        const QRectF place = seenFrame(*shape);
        if (shape == &table || !isShown(*shape))
            continue;
        const double air = place.top() - before.bottom();
        // What began above the table's former foot, reaches into the bottom rim or is a header or
        // footer stays where it is, but can stand in the way of the rest.
        if (air < 0 || place.bottom() > foot || // such as a page number
            placeholder::isHeaderOrFooter(PlaceholderKind(shape->placeholderKind()))) {
            others.push_back(place);
            continue;
        }
        below.push_back(shape);
        // With 10 of air and a growth of 5, 5 are left, which is less than 6, so things have to
        // move. Air beyond 12 adds nothing: from 30, anything down to 7.2 will do. Only shapes
        // within the table's width are asked, but all those below move together and keep their
        // distances.
        isClose |=
            place.left() < now.right() && place.right() > now.left() && air - way < enough * std::min(air, widest);
    }
    if (!isClose)
        return;
    table.presentation().transactionTool().change([&] {
        for (Shape* shape : below) {
            const QRectF place = seenFrame(*shape), lower = place.translated(0, way);
            // A shape that was already overlapped before the move is no new hit.
            const auto isHit = [&](const QRectF& one) { return one.intersects(lower) && !one.intersects(place); };
            // One shape without room fails the whole change, not just its own move. The air is a
            // nicety, so the result isn't passed on to keep.
            if (lower.bottom() > foot || std::ranges::any_of(others, isHit))
                return E_FAIL;
            if (const HRESULT code = shape->setFrame(shape->frame().translated(0, way)); failed(code))
                return code;
        }
        return S_OK;
    });
}

HRESULT TablesInPlace::keep(_Slide& slide) const
{
    for (Shape* shape : slide.shapes().range()) {
        const auto before = m_tables.find(shape->id());
        const Table* table = shape->table();
        // Row heights are compared and set one by one, so a table that has gained or lost rows
        // can't be matched and is left as it is.
        if (!table || before == m_tables.end() || table->rowCount() != int(before->heights.size()))
            continue;
        // One size for all cells has to come first, because enlarge takes the fullest cell as the
        // measure for the whole table.
        HRESULT code = before->isTorn ? setSize(*shape->table(), before->size) : S_OK;
        if (!failed(code))
            code = shape->table()->fitRows();
        if (!failed(code))
            code = enlarge(*shape, *before);
        if (!failed(code))
            code = keepHead(*shape, *before);
        if (failed(code))
            return code;
        // Measured after letters and head are settled, since both change the height.
        const Rows now = rowsOf(*shape);
        const auto isReached = [&](Shape* other) { // a note may have begun right below the last line
            const QRectF place = seenFrame(*other);
            // For a table that stood from 100 to 300, a note at 290 to 330 counts when the table
            // now overlaps it. A mark at 150 to 190 doesn't, as it already stood within the table.
            return other != shape && place.intersects(now.frame) && place.top() > before->frame.center().y() &&
                   place.bottom() > before->frame.bottom();
        };
        const bool hasGrown = now.frame.height() > before->frame.height() + tolerance;
        // A table that already ran over the edge of the page is in the way only if it now ends
        // lower than it did.
        const bool isInTheWay = now.frame.bottom() > std::max(slide.size().height(), before->frame.bottom()) ||
                                std::ranges::any_of(slide.shapes().range(), isReached);
        // Growth alone is accepted if nothing is in the way and no more words break than before.
        if (!(hasGrown && isInTheWay) && now.brokenWords <= before->brokenWords) {
            if (hasGrown)
                keepAirBelow(*shape, before->frame, now.frame);
            continue;
        }
        // Spacing goes first because it costs no letter size. What is still too high after that is
        // shrunk, this time without a smallest size.
        code = keepSpacing(*shape, *before);
        if (!failed(code))
            code = shrink(*shape, *before, {});
        if (failed(code))
            return code;
    }
    return S_OK;
}
