/*
 * Fits a table into a room by trying letter sizes, margins and column widths on the measured
 * texts. The constructor collects the cells and picks a largest and a smallest good letter size.
 * fitIntoTarget starts large, shrinks until the width fits, then the height, and gives back what
 * was taken too much. Trials go through take, which works the column widths out anew, so the
 * passes share their results through m_contentSize, m_margins, m_widths and m_target. Row heights
 * are stored last and writeTo needs them, so a fit must have reached its end before it.
 */
#include "zenpando/table/fit/tablefitter.h"

#include "host/document/shape.h"
#include "host/text/textbody.h"
#include "host/text/textframe.h"
#include "host/text/textstyle.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace
{

constexpr double larger = 2; // the head's letters
constexpr double tolerance = 0.1;
constexpr double slack = 0.5; // a line that fits by a hair may still break
constexpr int fewLetters = 250;
constexpr int manyLetters = 500;
constexpr int manyColumns = 10;
constexpr double endless = 1e6;

// Letters belong to a class by their size: 17 to 20, 12 to 16, up to 11, larger ones.
int classOf(double size)
{
    // Sizes between two classes go to the next larger one: 11.5 counts with 12 to 16. A head of
    // 22, over content of 20, falls into the last class.
    return size <= 11 ? 2 : size <= 16 ? 1 : size <= 20 ? 0 : 3;
}

double characterSpacingForSize(double size)
{
    constexpr double spacings[] = {1.3, 1.2, 0.6, 0};
    return spacings[classOf(size)];
}

double sum(const std::vector<double>& lengths)
{
    return std::accumulate(lengths.begin(), lengths.end(), 0.0);
}

} // namespace

// Indexed by classOf, so the order is that of the classes: letters of 14 are class 1 and get 14 at
// the sides, 8.5 above and below.
const TableFitter::Margins TableFitter::tightMargins[4] = {{17, 10.5}, {14, 8.5}, {8.5, 5}, {0, 0}};

TableFitter::TableFitter(Table& table, const KTableGridModel& grid, const TableFitRules& rules)
    : m_table(table)
    , m_rules(rules)
    , m_rows(table.rowCount())
    , m_columns(table.columnCount())
    , m_headerEnd(std::max(0, grid.headerRowIndex()))
    , m_starts(size_t(m_rows) * m_columns, -1)
    , m_widths(m_columns, 0)
{
    for (int row = 0; row < m_rows; ++row)
        for (int column = 0; column < m_columns; ++column) {
            // The table counts rows and columns from 1, while the merge areas and everything kept
            // here count from 0.
            const CellBlock area = table.mergeArea(row + 1, column + 1);
            const Shape* shape = table.cell(row + 1, column + 1);
            // Of a merged area only the place where it begins gets a cell. The places it covers
            // keep -1 in m_starts, so no text is counted or measured twice.
            if (!shape || area.firstRow != row || area.firstColumn != column)
                continue;
            m_starts[row * m_columns + column] = int(m_cells.size());
            m_cells.push_back({CellText(*shape), area});
            m_textAmount += m_cells.back().text.letters();
        }
    // Needs the amount of text, so it comes after the loop.
    pickBaseSizes();
}

const TableFitter::Cell* TableFitter::cellAt(int row, int column) const
{
    const int start = m_starts[row * m_columns + column];
    return start < 0 ? nullptr : &m_cells[start];
}

const TableFitter::Cell* TableFitter::headOf(int column) const
{
    // Only the last head row counts. Where a cell merged downwards from a row above covers it,
    // cellAt gives null and the column is treated as one without a head.
    const Cell* head = m_headerEnd > 0 ? cellAt(m_headerEnd - 1, column) : nullptr;
    return head && !isWide(*head) ? head : nullptr;
}

template<class Visit>
void TableFitter::forContent(int column, const Visit& visit) const
{
    for (int row = m_headerEnd; row < m_rows; ++row)
        if (const Cell* cell = cellAt(row, column); cell && !isWide(*cell))
            visit(*cell);
}

CellLook TableFitter::lookOf(const Cell& cell) const
{
    const bool isOfHead = isHead(cell.area.firstRow);
    const double size = m_contentSize + (isOfHead ? larger : 0);
    // Without a value for bold, writeCell leaves the weight of the text alone. The spacing follows
    // the cell's own size: content of 16 gets 1.2, its head of 18 gets 1.3.
    return {size, m_rules.keepsWeight ? std::nullopt : std::optional(isOfHead), characterSpacingForSize(size),
            m_rules.face};
}

double TableFitter::textWidth(const Cell& cell) const
{
    return m_rules.isOfDesign ? cell.text.estimateTextWidth(lookOf(cell)) : cell.text.width(lookOf(cell));
}

double TableFitter::innerWidth(const Cell& cell) const
{
    // A cell over several columns has their widths together but just one pair of side margins. The
    // result holds for the current m_widths only, so ask again after a pass has changed them.
    return std::accumulate(m_widths.begin() + cell.area.firstColumn, m_widths.begin() + cell.area.endColumn, 0.0) -
           2 * m_margins.side;
}

// --- the format that a table starts with ---

void TableFitter::pickBaseSizes()
{
    const bool hasManyColumns = m_columns > manyColumns;
    // A table of 300 letters in 5 columns starts at 16 and goes down to 12 before harder means are
    // used; with 600 letters it may go down to 10.
    if (m_textAmount < fewLetters) {
        m_largeBaseSize = m_rules.isOfDesign && !hasManyColumns ? 20 : 18;
        m_smallBaseSize = 14;
    } else {
        m_largeBaseSize = hasManyColumns ? 14 : 16;
        m_smallBaseSize = m_textAmount < manyLetters && !hasManyColumns ? 12 : 10;
    }
    m_sizeStep = m_smallBaseSize > 10 ? 1 : 2;
}

// No word is broken, and nothing is narrower than its margins.
std::vector<double> TableFitter::leastWidths() const
{
    // The size of a letter is the floor for columns without text of their own. With letters of 12
    // and side margins of 14 that makes 12 + 28 + 0.5 = 40.5.
    std::vector<double> widths(m_columns, m_contentSize);
    for (const Cell& cell : m_cells)
        if (!isWide(cell))
            widths[cell.area.firstColumn] = std::max(widths[cell.area.firstColumn], cell.text.widestWord(lookOf(cell)));
    for (double& width : widths)
        width += 2 * m_margins.side + slack;
    return widths;
}

void TableFitter::fitColumnsToHead()
{
    // Starts over from the least widths, so what earlier passes gave or took is gone. Content
    // counts only with its widest word here and may wrap, while a head gets a whole line.
    m_widths = leastWidths();
    for (int column = 0; column < m_columns; ++column) {
        const Cell* head = headOf(column);
        if (!head)
            continue;
        const double width = textWidth(*head) + 2 * m_margins.side + slack;
        const bool isSingle = head->text.letters() == 1 && !m_rules.isOfDesign; // it would look lost
        m_widths[column] = std::max(m_widths[column], isSingle ? 2 * width : width);
    }
}

// A head that is much longer than all below it breaks into two lines.
void TableFitter::narrowLongHeadColumns()
{
    constexpr int longHead = 5;
    const std::vector<double> least = leastWidths();
    for (int column = 0; column < m_columns; ++column) {
        const Cell* head = headOf(column);
        if (!head || head->text.letters() < longHead)
            continue;
        const double own = std::min(head->text.width(lookOf(*head)), innerWidth(*head));
        double content = 0;
        forContent(column, [&](const Cell& cell) {
            content = std::max(content, std::min(cell.text.width(lookOf(cell)), innerWidth(cell)));
        });
        const int letters = head->text.letters();
        // The column loses half the head's letters, rounded down, at their average width: 7
        // letters over 70 points give up 3 * 70 / 7 = 30. A column without content passes the
        // first test, which also keeps the division away from zero.
        if (content < 1e-5 || own / content >= 2)
            m_widths[column] = std::max(m_widths[column] - letters / 2 * own / letters, least[column]);
    }
}

// --- measures ---

double TableFitter::width() const
{
    return sum(m_widths);
}

std::vector<double> TableFitter::neededHeights() const
{
    std::vector<double> heights(m_rows, 0);
    const auto needed = [&](const Cell& cell) {
        return cell.text.height(lookOf(cell), innerWidth(cell)) + 2 * m_margins.edge;
    };
    for (const Cell& cell : m_cells)
        if (cell.area.endRow - cell.area.firstRow == 1)
            heights[cell.area.firstRow] = std::max(heights[cell.area.firstRow], needed(cell));
    // Cells of a single row had to come first, because a cell over several rows adds only what
    // these lack, and adds it to its last row. If it needs 60 and its two rows have 20 and 25, the
    // second grows to 40.
    for (const Cell& cell : m_cells) {
        const auto first = heights.begin() + cell.area.firstRow;
        const auto end = heights.begin() + cell.area.endRow;
        if (const double missing = needed(cell) - std::accumulate(first, end, 0.0); missing > 0)
            *(end - 1) += missing;
    }
    return heights;
}

double TableFitter::height() const
{
    return sum(neededHeights());
}

QSizeF TableFitter::size() const
{
    // The row heights are the stored ones, unlike in height(), which measures anew. Before a first
    // fit has reached its end they are missing and count as 0.
    return {width(), sum(m_heights)};
}

bool TableFitter::isWiderThanTarget() const
{
    return width() > m_target.width() + tolerance;
}

bool TableFitter::isTallerThanTarget() const
{
    return height() > m_target.height() + tolerance;
}

bool TableFitter::isTooLarge(Direction direction) const
{
    return direction == Across ? isWiderThanTarget() : isTallerThanTarget();
}

// --- the passes ---

// Columns give up what they have beyond their longest words, each by how much that is. While it helps, only heads wrap.
void TableFitter::squeeze()
{
    const double over = width() - m_target.width();
    if (over <= 0)
        return;
    const std::vector<double> least = leastWidths();
    // The widths at which no content wraps, capped at what the columns have now, because this pass
    // only takes away.
    std::vector<double> whole = least;
    for (int column = 0; column < m_columns; ++column) {
        forContent(column, [&](const Cell& cell) {
            whole[column] = std::max(whole[column], cell.text.width(lookOf(cell)) + 2 * m_margins.side + slack);
        });
        whole[column] = std::min(whole[column], m_widths[column]);
    }
    // If the one-line widths fit into the target, columns stop there. Else they may go down to
    // their widest words, and the table can still be too wide afterwards.
    const std::vector<double>& kept = sum(whole) <= m_target.width() ? whole : least;
    const double spare = width() - sum(kept);
    // Columns lose in proportion: 30 too much, with 40 and 20 to spare, takes 20 and 10. The cap
    // of 1 holds them at their floor when there is less to spare than needed.
    for (int column = 0; column < m_columns && spare > 0; ++column)
        m_widths[column] -= (m_widths[column] - kept[column]) * std::min(1.0, over / spare);
}

// Columns whose text wraps get the width that is left over, by how much they say.
void TableFitter::shareSpareWidth()
{
    struct Share {
        int column;
        double letters = 0;
        double need = 0;
    };
    std::vector<Share> open;
    double letters = 0;
    for (int column = 0; column < m_columns; ++column) {
        Share share{column};
        forContent(column, [&](const Cell& cell) {
            share.letters += cell.text.letters();
            share.need = std::max(share.need, cell.text.width(lookOf(cell)) - innerWidth(cell));
        });
        if (share.need > tolerance) {
            open.push_back(share);
            letters += share.letters;
        }
    }
    double spare = m_target.width() - width();
    while (!open.empty() && spare > tolerance) {
        const auto partOf = [&](const Share& share) { return spare * share.letters / letters; };
        // A column whose part covers its need takes just that and leaves, and the rest is divided
        // anew. With 100 spare, let A have 10 letters and lack 20, and B have 30 and lack 200: A's
        // part would be 25, so it takes 20.5, and B gets the other 79.5.
        const auto full =
            std::find_if(open.begin(), open.end(), [&](const Share& one) { return partOf(one) >= one.need + slack; });
        if (full == open.end()) {
            for (const Share& share : open)
                m_widths[share.column] += partOf(share);
            return;
        }
        m_widths[full->column] += full->need + slack;
        spare -= full->need + slack;
        letters -= full->letters;
        open.erase(full);
    }
}

// Three lines of a head become two.
void TableFitter::widenThreeLineHeads()
{
    for (int column = 0; column < m_columns; ++column) {
        const Cell* head = headOf(column);
        if (!head || head->text.lines(lookOf(*head), innerWidth(*head)) != 3)
            continue;
        const CellLook look = lookOf(*head);
        // The width is asked again for each column, so what one head has taken is no longer there
        // for the next.
        if (width() + look.size + look.spacing <= m_target.width())
            m_widths[column] += look.size + look.spacing;
    }
}

void TableFitter::take(double size, const Margins& margins, Direction direction)
{
    // Size and margins come first, as all widths below follow from them. With Across the columns
    // stay as wide as their heads ask, so that the caller can see whether they fit. With Down they
    // are pressed into the target, and wrapped columns share what is left.
    m_contentSize = size;
    m_margins = margins;
    fitColumnsToHead();
    narrowLongHeadColumns();
    if (direction == Down) {
        squeeze();
        shareSpareWidth();
    }
}

// With `keepsGoodSize` it ends at the smallest letters that are taken gladly. False when it was given up.
bool TableFitter::shrinkFont(Direction direction, bool keepsGoodSize)
{
    const Margins least{2, m_rules.isOfDesign ? 2.0 : 0.5};
    while (isTooLarge(direction)) {
        if (m_rules.goesOn && !m_rules.goesOn())
            return false;
        // The worse direction sets the pace, whichever one was asked for.
        const double over = std::max(width() / m_target.width(), height() / m_target.height());
        double more = over >= 2 ? 2 : over >= 1.5 ? 1 : 0;
        // Tables far too large skip sizes, but not past the smallest good size while a plain step
        // still stays within it. From 14, with a step of 1 and a smallest good size of 12, a table
        // twice too large would land at 11, so it goes to 13 instead.
        if (!m_rules.isOfDesign && m_contentSize - m_sizeStep >= m_smallBaseSize &&
            m_contentSize - m_sizeStep - more < m_smallBaseSize)
            more = 0;
        const double size = m_contentSize - m_sizeStep - more;
        // Letters of 1 are the end, whether the table fits or not. So true means that the work
        // wasn't given up, not that the table fits.
        if (size < 1) {
            take(1, {1, 1}, Down);
            return true;
        }
        if (keepsGoodSize && size < m_smallBaseSize) {
            take(m_smallBaseSize, tightMargins[classOf(m_smallBaseSize)], direction);
            return true;
        }
        // Without keepsGoodSize the margins drop to their least at once, and the columns are
        // squeezed at each size in either direction.
        take(size, keepsGoodSize ? tightMargins[classOf(size)] : least, keepsGoodSize ? direction : Down);
    }
    return true;
}

void TableFitter::shrinkMargins(Direction direction)
{
    const bool isSmall = m_smallBaseSize <= 10;
    const Margins step{isSmall ? 3.25 : 4, isSmall ? 2 : m_rules.isOfDesign ? 3.25 : 4};
    const Margins least{2, isSmall ? 1 : m_rules.isOfDesign ? 2 : 0.5};
    while (isTooLarge(direction)) {
        Margins next = m_margins;
        if (direction == Across)
            next.side -= step.side;
        else
            next.edge -= step.edge;
        // A step that would go below the least isn't taken at all: with small letters, 8.5 at the
        // sides becomes 5.25, then 2, and stays there.
        if (next.side < least.side || next.edge < least.edge)
            return;
        // Side margins are part of the column widths, so these are worked out again, and take
        // leaves the squeeze to its caller when it works Across. Margins above and below change
        // only the heights, which the loop's test measures anew.
        if (direction == Across) {
            take(m_contentSize, next, direction);
            squeeze();
        } else {
            m_margins = next;
        }
    }
}

bool TableFitter::shrink(Direction direction)
{
    // The gentle means come first: good letters, wrapped heads, narrower margins. A table that is
    // too tall with its smallest good letters already goes straight to the last means below.
    if (isTooLarge(direction) && (direction == Across || m_contentSize > m_smallBaseSize)) {
        if (!shrinkFont(direction, true))
            return false;
        // Heads in several lines are better than letters that nobody can read.
        if (direction == Across)
            squeeze();
        shrinkMargins(direction);
    }
    return shrinkFont(direction, false);
}

// Letters shrink in large steps. What was too much they get back.
void TableFitter::takeBack(double largest)
{
    while (m_contentSize + 1 <= largest) {
        const double size = m_contentSize;
        take(size + 1, m_margins, Down);
        if (isWiderThanTarget() || isTallerThanTarget()) {
            // The trial has replaced the widths, so the size that fitted is taken once more. From
            // 13 with a largest size of 16: 14 fits, 15 doesn't, and 14 is restored.
            take(size, m_margins, Down);
            return;
        }
    }
}

// Margins went for the sake of one direction. What is left of the room gives some back.
void TableFitter::widenMargins()
{
    const Margins wanted = tightMargins[classOf(m_contentSize)];
    // A column has two side margins, so 24 points left over 4 columns give 3 to each.
    const double side = std::min(wanted.side - m_margins.side, (m_target.width() - width()) / (2 * m_columns));
    if (side > 0) {
        // Columns grow by exactly what their margins take, so the inner widths stay and no line
        // breaks anew.
        m_margins.side += side;
        for (double& one : m_widths)
            one += 2 * side;
    }
    const double edge = std::min(wanted.edge - m_margins.edge, (m_target.height() - height()) / (2 * m_rows));
    m_margins.edge += std::max(0.0, edge);
}

bool TableFitter::fitIntoTarget(const QSizeF& room)
{
    constexpr Margins roomy[] = {{25, 17}, {20, 14}, {14, 8.5}, {0, 0}};
    constexpr double hardlyLarger = 10;
    m_target = room;
    const bool isTight = m_rules.natural && room.width() - m_rules.natural->width() < hardlyLarger &&
                         room.height() - m_rules.natural->height() < hardlyLarger;
    const double size = isTight ? m_smallBaseSize : m_largeBaseSize;
    // The width is settled first, because the heights depend on how the texts wrap in their
    // columns.
    take(size, roomy[classOf(size)], Across);
    if (!shrink(Across))
        return false;
    if (!isWiderThanTarget()) { // else not even the smallest letters would help
        // Wrapped columns get the spare width before the height is judged, since fewer lines may
        // spare the letters.
        shareSpareWidth();
        if (!shrink(Down))
            return false;
        if (m_contentSize < size)
            takeBack(size);
        widenThreeLineHeads();
        widenMargins();
    }
    // Runs even when the width didn't fit, because it also stores the row heights.
    growTowardsTarget();
    return !m_rules.goesOn || m_rules.goesOn();
}

// Tables with many rows take some of the room that is left. They only grow.
void TableFitter::growTowardsTarget()
{
    constexpr double least = 1; // what is worth it
    const auto factor = [&](double now, double whole) {
        // With a growth of 0.5, a width of 400 in a room of 500 becomes 450, a factor of 1.125.
        const double more = (whole - now) * m_rules.growth;
        return m_rows > m_rules.rowsThatGrow && more > least && now > 0 ? (now + more) / now : 1.0;
    };
    const double wider = factor(width(), m_target.width());
    for (double& one : m_widths)
        one *= wider;
    // Measured after the columns have grown, since their texts may need fewer lines now.
    m_heights = neededHeights();
    const double higher = factor(sum(m_heights), m_target.height());
    for (double& one : m_heights)
        one = std::max(least, one * higher);
}

QSizeF TableFitter::smallestGoodSize(double room)
{
    // This trial overwrites the target, letters, margins and widths of an earlier fit, so
    // fitIntoTarget has to run again before writeTo. The width may come out larger than the room,
    // as columns don't go below their widest words.
    m_target = {room, endless};
    take(m_smallBaseSize, tightMargins[classOf(m_smallBaseSize)], Down);
    return {width(), height()};
}

// --- into the document ---

// Centred, unless the texts are long, of very different length, or have bullets.
bool TableFitter::columnNeedsLeftAlign(int column) const
{
    constexpr int shortText = 10;
    constexpr double many = 0.3;
    std::vector<int> lengths;
    bool isLong = false;
    forContent(column, [&](const Cell& cell) {
        lengths.push_back(cell.text.letters());
        isLong |= cell.text.hasBullets() || cell.text.wraps(lookOf(cell), innerWidth(cell));
    });
    if (isLong || lengths.empty())
        return isLong;
    const int longest = *std::max_element(lengths.begin(), lengths.end());
    const int half = (longest + 1) / 2;
    const auto count = [&](auto condition) { return std::count_if(lengths.begin(), lengths.end(), condition); };
    // With lengths of 12, 12, 6 and 5, half of the longest is 6. One text is shorter than that and
    // two of four are no longer, which is more than 0.3, so the column reads from the left.
    return longest > shortText && count([half](int length) { return length < half; }) > 0 &&
           double(count([half](int length) { return length <= half; })) / double(lengths.size()) > many;
}

int TableFitter::alignmentOf(const Cell& cell, const std::vector<bool>& readsFromLeft) const
{
    if (isHead(cell.area.firstRow))
        return AlignCenter;
    // A cell over several columns can't follow one of them, so its own wrapping decides.
    if (isWide(cell))
        return cell.text.wraps(lookOf(cell), innerWidth(cell)) ? AlignLeft : AlignCenter;
    return readsFromLeft[cell.area.firstColumn] ? AlignLeft : AlignCenter;
}

HRESULT TableFitter::writeCell(const Cell& cell, int alignment) const
{
    constexpr double twips = 20;
    Shape* shape = m_table.cell(cell.area.firstRow + 1, cell.area.firstColumn + 1);
    text::TextBody* body = shape ? shape->textFrame().body() : nullptr;
    // A cell without a text body counts as success, so that it doesn't end the edit for the cells
    // after it.
    if (!body)
        return S_OK;
    text::FrameStyle frame = body->frameStyle();
    frame.margins = QMarginsF(m_margins.side, m_margins.edge, m_margins.side, m_margins.edge) * twips;
    frame.anchor = AnchorMiddle;
    HRESULT code = body->setFrameStyle(frame);

    const CellLook look = lookOf(cell);
    text::PropertySet letters(text::PropertySet::Kind::Run);
    letters.setSize(int(std::lround(look.size * twips)));
    letters.set(text::RunSpacing, int(std::lround(look.spacing * twips)));
    if (look.bold)
        letters.set(text::RunBold, *look.bold);
    for (const quint32 face : {text::RunLatinFace, text::RunEastAsianFace})
        if (!look.face.isEmpty())
            letters.setText(face, look.face);
    if (succeeded(code))
        code = body->apply(letters, 0, body->length());

    text::PropertySet paragraph(text::PropertySet::Kind::Paragraph);
    paragraph.setSpacing(text::SpaceBefore, {0, false});
    paragraph.setSpacing(text::SpaceAfter, {0, false});
    paragraph.setSpacing(text::LineSpacing, {1.2, true});
    paragraph.set(text::RightIndent, 0);
    // Bullets hang in these indents, so texts that have them keep theirs.
    for (const quint32 indent : {text::LeftIndent, text::FirstLineIndent})
        if (!cell.text.hasBullets())
            paragraph.set(indent, 0);
    paragraph.set(text::ParagraphAlignment, alignment);
    return failed(code) ? code : body->apply(paragraph, 0, body->length());
}

HRESULT TableFitter::writeTo(const QRectF& room) const
{
    std::vector<bool> readsFromLeft;
    for (int column = 0; column < m_columns; ++column)
        readsFromLeft.push_back(columnNeedsLeftAlign(column));
    const HRESULT code = m_table.editCells([&] {
        // The first failure ends all three loops and becomes the result of the edit.
        HRESULT code = S_OK;
        for (int column = 0; column < m_columns && succeeded(code); ++column)
            code = m_table.setColumnWidth(column + 1, float(m_widths[column]));
        for (int row = 0; row < m_rows && succeeded(code); ++row)
            code = m_table.setRowHeight(row + 1, float(m_heights[row]));
        for (size_t i = 0; i < m_cells.size() && succeeded(code); ++i)
            code = writeCell(m_cells[i], alignmentOf(m_cells[i], readsFromLeft));
        return code;
    });
    if (failed(code))
        return code;
    Shape& shape = m_table.shape();
    // The size is asked after the edit, because the new columns and rows have changed it.
    const QPointF corner = room.center() - QPointF(shape.width(), shape.height()) / 2;
    constexpr double hair = 0.01;
    HRESULT moved = S_OK;
    if (std::abs(shape.left() - corner.x()) > hair)
        moved = shape.setLeft(float(corner.x()));
    return succeeded(moved) && std::abs(shape.top() - corner.y()) > hair ? shape.setTop(float(corner.y())) : moved;
}
