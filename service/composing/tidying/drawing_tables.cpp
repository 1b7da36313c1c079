/*
 * Enlarges the one table or chart of a slide into the free room, and recolours the heads of tables
 * whose letters can't be told from their fill. growTables checks the slide and starts TableSetter,
 * where collect() must come first: it sorts the other shapes into above, beside and below, and the
 * later steps rely on its rectangles. run() then works out the free rectangle and the growth,
 * through GrowingTable for tables and growChart() for charts, and take() moves the shapes in the
 * shared Drawing. mendHeadsOfTables stands apart: it reads the painted picture and changes the
 * fill of letters in the XML.
 */
#include "service/composing/tidying/growth/page_filler.h"

#include "service/composing/tables/tables.h"
#include "service/matching/fitting/tablefit.h"
#include "service/package/geometry.h"
#include "service/package/inheritance.h"
#include "service/package/markup.h"

namespace
{

using Kind = SlideShape::Kind;

// In points, on a slide of the usual size.
constexpr double largestLetters = 24;
// Each is multiplied by m_scale where it is used, so the distances keep their proportion on slides
// of other sizes.
constexpr double touching = 3, usualGap = 16, belowBoxes = 28;
constexpr double aboveFoot = 12; // more than at the other sides

// Lets the slide's only table or chart take the free room, with what stands beside it. What stands below goes on doing
// so.
class TableSetter : PageFiller
{
public:
    TableSetter(Drawing& drawing, const QImage& bare)
        : PageFiller(drawing, bare)
    {
    }

    // False means that take() wasn't reached, so no shape has moved and heights is unchanged.
    bool run(Heights& heights)
    {
        if (!collect())
            return false;
        // Null rectangles add nothing to a union, so a slide without headline or foot needs no
        // case of its own.
        const QRectF used = m_block | m_foot | m_head;
        QRectF free = freeAround(used);
        if (free.isEmpty()) // it reaches off the page
            return false;
        free.setBottom(std::min(free.bottom() - aboveFoot * m_scale, lowestTable * m_page.height()));
        // Keeps the limits above from cutting into what stands lower already: with a used area
        // ending at 500 and a limit of 480, the bottom stays at 500.
        free |= used;
        if (std::any_of(m_below.begin(), m_below.end(),
                        [&](int shape) { return m_drawing.order.harmed.contains(at(shape).id); }))
            free.setBottom(used.bottom()); // there is no good place for them farther down
        if (!m_beside.isEmpty()) {         // they stay in line with the headline, and keep their lines
            // The used area takes in the headline, so a block narrower than the headline can still
            // widen up to its edges.
            free.setLeft(used.left());
            free.setRight(used.right());
        }
        if (!m_head.isNull()) { // which may stand on a band of the page
            // The gap shrinks to the present one where that is smaller. At scale 1, with a
            // headline ending at 100, a block at 140 may rise to 116, but a block at 108 can't
            // rise at all.
            const double gap = std::min(usualGap * m_scale, m_block.top() - m_head.bottom());
            free.setTop(std::max(m_head.bottom() + gap, freeAround(m_block | m_foot).top()));
        }
        const QRectF& table = m_drawing.letters[m_table];
        // A factor for the whole block, not a height: with 400 free, a foot of 40, a gap of 16 and
        // a block of 200 it is 344 / 200 = 1.72, unless highestBlock() sets a lower one.
        const double high = std::min((free.height() - m_foot.height() - gapBelow()) / m_block.height(), highestBlock());
        // The table gets its share of the block's growth. If the block may go from 600 to 660, a
        // table 400 wide within it may go to 440, and what stands beside it widens by the same
        // factor.
        const QSizeF wider(free.width() / m_block.width() * table.width(), high * table.height());
        if (at(m_table).kind == Kind::Chart)
            return growChart(wider, free, heights);
        GrowingTable growing(m_drawing.slide, at(m_table), m_drawing.order.faceOfCells);
        std::optional<TableGrowth> growth;
        double ofNote = 1;
        // Table and note compete for the same height. Each round grows the table as if the note
        // kept its size, derives the note's growth from that, and tries the table again in what is
        // left. If that fails, the next round starts with a smaller limit.
        for (double most = mostGrown(); !growth;) { // it ends at 1, where the note keeps its size, too
            constexpr double step = 0.02;
            const std::optional<TableGrowth> alone = growing.in(wider, most, m_drawing.order.caution);
            if (!alone)
                return false;
            // The table's growth is one of the bounds here, so at a growth of 1 the note stays at
            // 1 too, nothing more is needed, and the second try gets the same room as the first.
            ofNote = growthOfNote(alone->by, free);
            const double needed = (ofNote - 1) * m_foot.height();
            // The note's extra height is taken from the block, and the table bears its share of
            // it. A note of 40 growing by 1.2 needs 8 more; a table of 150 in a block of 200 gives
            // up 6.
            growth = growing.in({wider.width(), wider.height() - needed * table.height() / m_block.height()}, alone->by,
                                m_drawing.order.caution);
            most = std::max(1.0, alone->by - step);
        }
        // Both calls stand before the condition, so that the second runs even when the first has
        // returned true. Inside the "or" below it would be skipped.
        const bool isOpen = openColumns(at(m_table).node), isAligned = alignNumbers(at(m_table).node);
        // A change to columns or numbers is reason enough to go on, even where the growth alone
        // would be too small to count.
        return (isOpen || isAligned || gains(*growth, table)) && take(*growth, ofNote, free, heights);
    }

private:
    // It takes any form, and its labels grow as far as they have room side by side.
    bool growChart(const QSizeF& room, const QRectF& free, Heights& heights)
    {
        constexpr double most = 1.25, leastArea = 1.08, larger = 1.05;
        // Each side is bounded on its own, so the chart may change its proportions, up to 1.25
        // times its former width and height.
        const QSizeF former = m_drawing.letters[m_table].size(), size = room.boundedTo(most * former);
        const double by = m_drawing.growthOfLabels(m_table, size);
        // Either gain is enough. Sides of 1.03 and 1.04 give an area of 1.07 and fail unless the
        // labels grow by 1.05; sides of 1.1 and 1.03 give 1.13 and pass.
        if (by < larger && size.width() * size.height() < leastArea * former.width() * former.height())
            return false;
        m_drawing.growLabels(m_table, by);
        // A single width and a single height stand for columns and rows, so that take() can treat
        // the chart like a table. The note below keeps its size.
        return take({by, 0, {size.width()}, {size.height()}}, 1, free, heights);
    }

    // Fills the fields that describe the arrangement. After false they may be half filled and must
    // not be used.
    bool collect()
    {
        const QVector<int> all = m_drawing.outermost();
        const auto isTable = [&](int shape) { return at(shape).kind == Kind::Table || at(shape).kind == Kind::Chart; };
        if (std::count_if(all.begin(), all.end(), isTable) != 1)
            return false;
        m_table = *std::find_if(all.begin(), all.end(), isTable);
        const QRectF table = m_drawing.letters[m_table];
        if (at(m_table).rotation != 0 || at(m_table).node.name() != QByteArray("p:graphicFrame") || table.isEmpty())
            return false;
        m_block = table;
        for (const int shape : all) {
            const QRectF box = m_drawing.shownBox(shape);
            if (shape == m_table)
                continue;
            // The table is shrunk by the tolerance first, so a neighbour that overlaps its edge
            // slightly isn't taken for a mark on it. A turned shape anywhere among the outermost
            // ones ends the attempt, since the moves below work with upright rectangles.
            if (grown(table, -touching * m_scale).intersects(box) || at(shape).rotation != 0)
                return false; // it marks something there
            // At scale 1 and a table ending at 300, a shape starting at 298 is still below it.
            // What is neither below nor above overlaps the table's height and must stand at its
            // side.
            if (box.top() >= table.bottom() - touching * m_scale)
                m_below += shape;
            else if (box.bottom() <= table.top() + touching * m_scale)
                m_head |= box;
            else
                m_beside += shape;
        }
        for (const int shape : qAsConst(m_beside))
            m_block |= m_drawing.shownBox(shape);
        for (const int shape : qAsConst(m_below))
            m_foot |= m_drawing.shownBox(shape);
        // Shapes beside the table can reach higher or lower than it does. The block must still be
        // clear of the headline and the foot, because it is moved and scaled as one piece between
        // them.
        return (m_foot.isNull() || m_foot.top() >= m_block.bottom() - touching * m_scale) &&
               (m_head.isNull() || m_head.bottom() <= m_block.top() + touching * m_scale);
    }

    // The limit for the growth of the cells' letters, at least 1. With cells of 12 and scale 1, a
    // headline of 20 allows 17, so 1.42; without a headline 24 / 12 = 2 is cut to 1.7.
    double mostGrown() const
    {
        constexpr double most = 1.7, ofHeadline = 0.85;
        const Passages& title = m_drawing.order.drawing.title;
        const double headline = title.isEmpty() ? 0 : lineOf(m_drawing.content, title.first().parts.first()).size;
        const double largest =
            std::min(largestLetters * m_scale, headline > 0 ? ofHeadline * headline : largestLetters * m_scale);
        // The inner maximum keeps the upper bound from falling below 1, as std::clamp requires
        // ordered bounds. The divisor is held at 1 or more for cells with a tiny or zero size.
        return std::clamp(largest / std::max(1.0, at(m_table).cellSize), 1.0,
                          std::min(most, std::max(1.0, m_drawing.largestGrowthOf({m_table}))));
    }

    // Not more than the present distance, so growth can close a wide gap but doesn't open a narrow
    // one. It can be slightly negative where the foot overlaps the block within the tolerance.
    double gapBelow() const
    {
        const double most = m_beside.isEmpty() ? usualGap : belowBoxes;
        return m_foot.isNull() ? 0 : std::min(most * m_scale, m_foot.top() - m_block.bottom());
    }

    // Boxes beside it would seem half empty.
    double highestBlock() const
    {
        constexpr double withBoxes = 1.12;
        const auto isBox = [&](int shape) { return at(shape).isPainted && at(shape).hasText(); };
        // Infinity leaves the limit to the free height, as run() takes the smaller of the two.
        return std::any_of(m_beside.begin(), m_beside.end(), isBox) ? withBoxes
                                                                    : std::numeric_limits<double>::infinity();
    }

    // Reads the paragraph of the first line, so the shape must have a line. Without a setting, "l"
    // is assumed.
    QString alignmentOf(int text) const
    {
        return Inheritance(m_drawing.slide, at(text).node)
            .ofParagraph(at(text).lines.first().paragraph, "algn")
            .as_string("l");
    }

    bool isNote() const { return m_below.size() == 1 && m_drawing.isPlainText(m_below.first()); }

    // Its lines stay as they are, and it says less than the table.
    double growthOfNote(double ofTable, const QRectF& free) const
    {
        // The factor for the note's letters, 1 where there is no single plain text below or it may
        // not grow.
        if (!isNote() || m_drawing.order.mayNotGrow(at(m_below.first()).id))
            return 1;
        const SlideShape& note = at(m_below.first());
        const QRectF& words = m_drawing.letters[m_below.first()];
        const double atLeft = words.right() - free.left(), atRight = free.right() - words.left();
        const QString align = alignmentOf(m_below.first());
        // Growth keeps the aligned edge or the centre in place, so the room depends on the
        // alignment. For centred words from 200 to 300 in a room from 0 to 600, the nearer side
        // decides: 2 * 300 - 100 = 500.
        const double widest = align == "ctr" ? 2 * std::min(atLeft, atRight) - words.width()
                              : align == "r" ? atLeft
                                             : atRight;
        // The last bound keeps the note's letters from passing those of the table: cells of 12
        // growing by 1.3 reach 15.6, so a note of 14 may grow by 1.11.
        return std::max(1.0, std::min({widest / words.width(), ofTable,
                                       ofTable * at(m_table).cellSize / std::max(1.0, note.size())}));
    }

    // More width alone doesn't count, as it would only spread the same letters.
    bool gains(const TableGrowth& growth, const QRectF& table) const
    {
        constexpr double larger = 1.05, higher = 1.08;
        return growth.by >= larger || growth.size().height() >= higher * table.height();
    }

    bool take(const TableGrowth& growth, double ofNote, const QRectF& free, Heights& heights)
    {
        const QRectF table = m_drawing.letters[m_table];
        const double wide = growth.size().width() / table.width(), high = growth.size().height() / table.height();
        QRectF block({}, QSizeF(m_block.width() * wide, m_block.height() * high));
        const double all = block.height() + gapBelow() + ofNote * m_foot.height();
        // The block stays where it is if it fits, else it is shifted just far enough. From 100,
        // widened to 700 in a room from 40 to 760, it moves to 60. The inner maximum keeps the
        // bounds ordered if the block is wider than the room.
        block.moveLeft(std::clamp(m_block.left(), free.left(), std::max(free.left(), free.right() - block.width())));
        block.moveTop(std::clamp(m_block.top(), free.top(), std::max(free.top(), free.bottom() - all)));
        const QTransform move = transformBetween(m_block, block);
        for (const int shape : qAsConst(m_beside))
            put(shape, move.mapRect(m_drawing.shownBox(shape)));
        // The foot keeps its old place while the block leaves the gap above it, and is pushed down
        // otherwise: a foot at 360 under a block now ending at 380 moves to 396 with a gap of 16.
        const double foot =
            std::max(block.bottom() + gapBelow(), std::min(m_foot.top(), free.bottom() - ofNote * m_foot.height()));
        for (const int shape : qAsConst(m_below)) {
            const QRectF box = m_drawing.shownBox(shape);
            if (isNote())
                continue;
            // All of them move down by the same distance, so their places relative to each other
            // stay. Their widths follow the table's, their heights don't.
            put(shape,
                {move.map(box.topLeft()).x(), box.top() + foot - m_foot.top(), box.width() * wide, box.height()});
            keepIn(free, shape);
        }
        if (isNote())
            putNote(m_below.first(), ofNote, move, foot, free);
        m_drawing.boxes[m_table] = m_drawing.letters[m_table] = move.mapRect(table);
        if (at(m_table).kind == Kind::Table) {
            m_drawing.raised[m_table] = growth.by;
            m_drawing.tables.insert(m_table, growth);
            heights.insert(at(m_table).id, growth.size().height() + 0.3 * at(m_table).cellSize);
        }
        // Must come after the moves above, as it reads the new places of what stands below.
        setAreaAround(std::accumulate(m_below.begin(), m_below.end(), block,
                                      [&](const QRectF& all, int shape) { return all | m_drawing.shownBox(shape); }));
        return true;
    }

    // Bare words keep their size, and begin where their place does.
    void put(int shape, const QRectF& place)
    {
        if (at(shape).kind == Kind::Text && at(shape).isPainted) {
            m_drawing.place(shape, place);
            return;
        }
        // What is shown can differ from the frame. The new place is found for the shown part, and
        // the frame is carried along by the same transform.
        const QRectF was = m_drawing.shownBox(shape);
        const double by = at(shape).kind == Kind::Text ? 1 : scaleBetween(was.size(), place.size());
        const QRectF now =
            at(shape).kind == Kind::Text ? QRectF(place.topLeft(), was.size()) : centredIn(place, was.size() * by);
        m_drawing.place(shape, transformBetween(was, now).mapRect(m_drawing.boxes[shape]));
    }

    // What reached past the table's end has less room there than the table gains.
    static double startWithin(const QRectF& free, const QRectF& box)
    {
        // Where the box is wider than the room, the left edge wins and the rest reaches over at
        // the right.
        return std::max(free.left(), std::min(box.left(), free.right() - box.width()));
    }

    void keepIn(const QRectF& free, int shape)
    {
        const QRectF shown = m_drawing.shownBox(shape);
        m_drawing.place(shape, m_drawing.boxes[shape].translated(startWithin(free, shown) - shown.left(), 0));
    }

    void putNote(int note, double by, const QTransform& move, double top, const QRectF& free)
    {
        const QRectF words = m_drawing.letters[note], frame = m_drawing.boxes[note];
        const QString align = alignmentOf(note);
        QRectF now({}, words.size() * by);
        now.moveTop(top);
        // The transform follows the block, so the note keeps its alignment to the table: its left
        // edge, centre or right edge is mapped, whichever the words hold on to.
        now.moveLeft(move.map(words.topLeft()).x());
        if (align == "ctr")
            now.moveLeft(move.map(words.center()).x() - now.width() / 2);
        else if (align == "r")
            now.moveLeft(move.map(words.topRight()).x() - now.width());
        now.moveLeft(startWithin(free, now));
        m_drawing.letters[note] = now;
        // The distance between frame and words grows with the letters: 10 becomes 12 at a growth
        // of 1.2.
        m_drawing.boxes[note] = {now.topLeft() - (words.topLeft() - frame.topLeft()) * by, frame.size() * by};
        m_drawing.raised[note] *= by;
        m_drawing.parted.insert(note);
    }

    // Indexes of shapes in the drawing; -1 until collect() has found the table.
    int m_table = -1;
    QVector<int> m_beside, m_below;
    // take() leaves this and the foot as they were, so gapBelow() gives the same answer before,
    // during and after the moves.
    QRectF m_block;        // the table, with what stands beside it
    QRectF m_head, m_foot; // what stands above, and stays there, and below
};

} // namespace

// Declines without a bare picture, on covers, on slides with grounds, and where the caution is
// high enough to keep the letters as they are.
bool Drawing::growTables(Heights& heights)
{
    if (bare.isNull() || !order.drawing.grounds.isEmpty() || order.drawing.isCover() || order.caution >= keepsLetters)
        return false;
    return TableSetter(*this, withClearRules(order.inks.groundOf(shownArea()))).run(heights);
}

// Judges by the painted pixels whether the first row can be read, and gives its letters a readable
// colour if not. Returns whether a run was changed.
bool Drawing::mendHeadsOfTables()
{
    constexpr double faint = 1.9; // contrast
    constexpr double inner = 0.8; // of the row's height, without its rules
    bool changes = false;
    for (const int shape : qAsConst(body)) {
        // For other shapes the node is null; pugixml then answers with null children and a false
        // attribute, so the check below skips them.
        const pugi::xml_node table = at(shape).kind == Kind::Table ? tableOf(at(shape).node) : pugi::xml_node();
        const pugi::xml_node head = table.child("a:tr");
        const QColor fill = order.inks.theme().fillIn(head.child("a:tc").child("a:tcPr"));
        if (!table.child("a:tblPr").attribute("firstRow").as_bool() || !fill.isValid() || fill.alpha() < 255)
            continue;
        const QRectF box = order.users.bounds.value(idOf(at(shape).node), at(shape).box);
        // The height is given in EMU: 457200 are 36 points, of which the upper 28.8 are looked at.
        const QRectF row(box.left(), box.top(), box.width(), inner * head.attribute("h").as_double() / emuPerPoint);
        const QImage& painted = order.users.picture;
        const QRect pixels = transformBetween(page, painted.rect()).mapRect(row).toAlignedRect() & painted.rect();
        // Without pixels there is nothing to judge, so the start value already counts as readable
        // and the row stays as it is.
        double clearest = pixels.isEmpty() ? faint : 1;
        // QRect's bottom and right are the last pixels inside, hence the "<=". One pixel with
        // enough contrast is enough to leave the whole row alone.
        for (int y = pixels.top() + 2; y <= pixels.bottom(); ++y) // below what lies above the table
            for (int x = pixels.left() + 2; x <= pixels.right() - 2; ++x)
                clearest = std::max(clearest, contrast(painted.pixelColor(x, y), fill));
        if (clearest >= faint)
            continue;
        for (const pugi::xml_node run : descendants(head, "a:r")) {
            setFill(lettersOf(run), order.inks.readable("tx1", fill));
            changes = true;
        }
    }
    return changes;
}
