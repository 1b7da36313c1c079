/*
 * Turns the corners and sizes of a diagram's sections into candidate layouts for a wished number
 * of items. The outer generate checks the limits, lets a Trend make the schemes, sorts them and
 * keeps one for each form. Inside Trend a scheme starts as a copy of m_blank, which holds the
 * items to remove or duplicate; steps between items give its points, which are scaled into the
 * region and centred on the old diagram. Schemes pass through add, which refuses unusable ones and
 * names the rest. The constructor settles the sizes first, because gaps, bounds and scales rest on
 * m_item.
 */
#include "zenpando/beautify/identify/schemes/trend.h"

#include "zenpando/beautify/identify/model/insertion_sort.h"

#include <numeric>
#include <optional>

namespace identify::layout
{

using namespace diagram;

namespace
{

constexpr size_t mostItems = 12;

// The tens of a scheme's name.
enum class Generator { Progression = 0, Grid = 10, Staggered = 20, Removal = 30 };

// Both lead from one top left corner to another, so they include the item itself, and they may
// slant.
struct Steps {
    QPointF inRow;
    QPointF toNextRow;
};

bool isRegularProgression(const Points& points)
{
    Points offsets;
    for (size_t i = 1; i < points.size(); ++i)
        offsets.push_back(points[i] - points[i - 1]);
    return points.size() < mostItems && areAlikeOffsets(offsets);
}

// A slip of the hand is no step.
QPointF snapped(const QPointF& step)
{
    const auto snap = [](double distance) { return std::abs(std::abs(distance) - 1) <= negligible ? 0 : distance; };
    return {snap(step.x()), snap(step.y())};
}

// The last row may lack one item.
bool fillsRows(size_t count, size_t columns)
{
    // Rounded up. Seven items in four columns make two rows with one place free, which is allowed;
    // five columns would leave three free, which is not.
    const size_t rows = (count + columns - 1) / columns;
    return rows == 1 || rows * columns - count < 2;
}

Points gridPoints(const QPointF& first, const Steps& steps, size_t columns, size_t count)
{
    Points points;
    for (size_t i = 0; i < count; ++i)
        points.push_back(first + steps.inRow * double(i % columns) + steps.toNextRow * double(i / columns));
    return points;
}

bool haveOverlap(const Rects& rects)
{
    constexpr double tolerated = 0.02; // of the smaller one
    // Each pair is looked at once. For areas of 10000 and 2500, a shared area of up to 50 still
    // passes.
    for (size_t i = 0; i < rects.size(); ++i)
        for (size_t j = 0; j < i; ++j)
            if (area(rects[i] & rects[j]) > tolerated * std::min(area(rects[i]), area(rects[j])))
                return true;
    return false;
}

// The last digit of a scheme's name: one row, one column, two rows, two columns, three rows, three columns, more.
int formOf(const Points& points)
{
    constexpr int mostNamedLines = 3;
    const GridSignature grid(points.empty() ? Points(1) : points);
    // Rows are asked before columns, so two rows of two give 3, not 4.
    for (int lines = 1; lines <= mostNamedLines; ++lines) {
        if (grid.rowCount() == lines)
            return 2 * lines - 1;
        if (grid.columnCount() == lines)
            return 2 * lines;
    }
    return 2 * mostNamedLines + 1;
}

// The schemes of one diagram for one count of items.
class Trend
{
public:
    Trend(const Diagram& diagram, size_t count, const QRectF& region)
        : m_diagram(diagram)
        , m_corners(sectionCorners(diagram))
        , m_bound(diagramBound(diagram))
        , m_region(region)
    {
        adjustItemCount(count);
    }

    Schemes generate()
    {
        if (m_diagram.shapes.empty()) {
            addProgression();
            addGrids();
            addStaggered();
        } else if (m_blank.duplicateIndexes.empty()) {
            // Without reposition, add skips the limit and the checks, and the scheme stays without
            // points. A count equal to the present one comes here too, with nothing to remove.
            Scheme removal = m_blank;
            removal.reposition = false;
            add(removal, Generator::Removal);
        }
        return m_schemes;
    }

private:
    size_t count() const { return m_blank.itemCount; }

    void adjustItemCount(size_t count)
    {
        const size_t present = m_diagram.sections.size();
        m_blank.itemCount = count;
        for (const Section& section : m_diagram.sections)
            m_sizes.push_back(section.rect.size());
        // From the end, so the indexes fall: five sections cut to three give 4, 3. Removed in that
        // order, none shifts the next.
        while (m_sizes.size() > count) {
            m_sizes.pop_back();
            m_blank.removeIndexes.push_back(m_sizes.size());
        }
        // The last two take turns, as their colours may.
        while (m_sizes.size() < count) {
            // Three sections raised to six give the sources 1, 2, 1.
            const size_t source = present == 1 ? 0 : present - 2 + (m_sizes.size() - present) % 2;
            m_sizes.push_back(QSizeF(m_sizes[source]));
            m_blank.duplicateIndexes.push_back(source);
        }
        // Width and height grow separately: 100 by 40 and 80 by 60 give 100 by 60, a size that no
        // item need have.
        m_item = std::accumulate(m_sizes.begin(), m_sizes.end(), QSizeF(0, 0), std::mem_fn(&QSizeF::expandedTo));
    }

    // How the sections follow each other when that many make a row; nothing when they don't do so evenly.
    std::optional<Steps> detectGrid(size_t columns) const
    {
        const size_t present = m_corners.size();
        // Rows are lines with a stride of 1, columns lines with a stride of columns. Both stop at
        // the last section, so an unfinished row is judged by what it has.
        const auto isRegular = [&](size_t first, size_t stride, size_t end) {
            Points line;
            for (size_t i = first; i < std::min(end, present); i += stride)
                line.push_back(m_corners[i]);
            return isRegularProgression(line);
        };
        for (size_t row = 0; row < present; row += columns)
            if (!isRegular(row, 1, row + columns))
                return {};
        for (size_t column = 0; column < columns; ++column)
            if (!isRegular(column, columns, present))
                return {};

        constexpr double withGap = 1.191;
        const QPointF right(withGap * m_item.width(), 0);
        const QPointF down(0, withGap * m_item.height());
        // A single column has no neighbour to measure, so the step is made up: an item 100 wide
        // gets one of 119.1 to the right.
        const QPointF inRow = columns == 1 ? right : snapped(m_corners[1] - m_corners[0]);
        if (columns < present)
            return Steps{inRow, m_corners[columns] - m_corners[0]};
        // With one row only, the next has to run beside it: below a flat row, to the right of a
        // steep one, and both ways at once for a diagonal.
        const double steepness = std::abs(inRow.y()) - std::abs(inRow.x());
        return Steps{inRow, std::abs(steepness) <= negligible ? right + down : steepness > 0 ? right : down};
    }

    // Between the items now; a tenth of an item where they tell none.
    QSizeF estimateGaps() const
    {
        const size_t present = m_corners.size();
        QSizeF gaps(0, 0);
        // There must be at least one section, or the subtraction would wrap around. One or two
        // sections never enter the loop and get the tenth of an item.
        for (size_t columns = present - 1; columns >= 2; --columns) {
            const std::optional<Steps> steps = detectGrid(columns);
            if (!steps)
                continue;
            const QSizeF inRow = QSizeF(steps->inRow.x(), steps->inRow.y()) - m_item;
            const QSizeF betweenRows = QSizeF(steps->toNextRow.x(), steps->toNextRow.y()) - m_item;
            // Where items run downwards first, the row step has no width and the other step
            // supplies it: items of 100 by 60 with steps of (0, 80) and (120, 0) get gaps of 20
            // and 20. With present - 1 columns, a single line can pass too, its last item taken
            // for a second row, so only the gap along the line is used.
            if (columns < present - 1)
                gaps = {inRow.width() < 0 ? betweenRows.width() : inRow.width(),
                        betweenRows.height() < 0 ? inRow.height() : betweenRows.height()};
            else if (std::abs(steps->inRow.y()) <= negligible)
                gaps.setWidth(inRow.width());
            else
                gaps.setHeight(inRow.height());
            break;
        }
        return {gaps.width() > negligible ? gaps.width() : m_item.width() / 10,
                gaps.height() > negligible ? gaps.height() : m_item.height() / 10};
    }

    QRectF boundOf(const Scheme& scheme, size_t first = 0) const
    {
        // Measured with m_item for each item, not with its own size, so that there is room for the
        // largest anywhere.
        QRectF bound;
        for (size_t i = first; i < scheme.points.size(); ++i)
            bound |= QRectF(scheme.points[i], m_item * scheme.scale);
        return bound;
    }

    // A factor on the size the bound has now: a region of 800 by 400 and a bound of 1000 by 400
    // give 0.8. The bound must not be empty.
    double largestScaleFor(const QRectF& bound) const
    {
        return std::min(m_region.width() / bound.width(), m_region.height() / bound.height());
    }

    static void rescale(Scheme& scheme, double scale, const QPointF& fixed)
    {
        // The points need the old scale, so the new one is stored last. Going from 1 to 0.5 around
        // 100 takes 200 to 150.
        for (QPointF& point : scheme.points)
            point = (point - fixed) * (scale / scheme.scale) + fixed;
        scheme.scale = scale;
    }

    // On the middle of the diagram, as far as the region lets it.
    void centre(Scheme& scheme) const
    {
        const QRectF bound = boundOf(scheme);
        QRectF moved = bound;
        moved.moveCenter(m_bound.center());
        // In a region from 0 to 800, a bound 300 wide around 700 would start at 550 and is pulled
        // back to 500. Where it is too large, the left and top edges win.
        moved.moveLeft(std::max(m_region.left(), std::min(moved.left(), m_region.right() - moved.width())));
        moved.moveTop(std::max(m_region.top(), std::min(moved.top(), m_region.bottom() - moved.height())));
        for (QPointF& point : scheme.points)
            point += moved.topLeft() - bound.topLeft();
    }

    // With a scale of 0 when the items don't fill such rows.
    Scheme continued(const Steps& steps, size_t columns) const
    {
        Scheme scheme = m_blank;
        if (!fillsRows(count(), columns)) {
            scheme.scale = 0;
            return scheme;
        }
        scheme.points = gridPoints(m_corners.front(), steps, columns, count());
        rescale(scheme, std::min(1.0, largestScaleFor(boundOf(scheme))), m_corners.front());
        centre(scheme);
        return scheme;
    }

    // Where the new items would begin a row, another length of the rows may let them be larger.
    Scheme predict(const Steps& steps, size_t columns) const
    {
        Scheme best = continued(steps, columns);
        // The places in the rows already begun: five items in three columns have six, so a sixth
        // only fills the gap and the rows keep their length.
        const size_t places = (m_corners.size() + columns - 1) / columns * columns;
        if (count() <= places)
            return best;
        for (size_t more = columns + 1; more <= count(); ++more)
            if (Scheme other = continued(steps, more); other.scale > best.scale)
                best = std::move(other);
        // Shorter rows win ties as well, unlike the longer ones above. Asking for a scale above 0
        // keeps refused lengths out when the best so far is itself a refused one.
        for (size_t fewer = columns - 1; fewer >= 1; --fewer)
            if (Scheme other = continued(steps, fewer); other.scale > 0 && other.scale >= best.scale - negligible)
                best = std::move(other);
        return best;
    }

    std::optional<Scheme> fitByRows(size_t rows) const
    {
        // Rounded up: seven items in three rows need three columns and leave two places free, so
        // there is no such grid.
        const size_t columns = (count() - 1) / rows + 1;
        if (columns > 1 && columns * rows - count() >= 2)
            return {};
        const QSizeF gaps = estimateGaps();
        const auto scaleAlong = [](double room, size_t items, double size, double gap) {
            const double needed = double(items) * size + double(items - 1) * gap;
            // Where room is short, a tenth of an item is added to the need: four items of 120 with
            // gaps of 20 need 540, so a room of 500 gives 500 / 552, about 0.91.
            return room > needed ? 1 : room / (needed + size / 10);
        };
        Scheme scheme = m_blank;
        scheme.scale = std::min(scaleAlong(m_region.width(), columns, m_item.width(), gaps.width()),
                                scaleAlong(m_region.height(), rows, m_item.height(), gaps.height()));
        const QSizeF step = (m_item + gaps) * scheme.scale;
        scheme.points = gridPoints({}, {{step.width(), 0}, {0, step.height()}}, columns, count());
        centre(scheme);
        return scheme;
    }

    void addProgression()
    {
        // Longest rows first, so a plain line is read as one row of all its items. The first fit
        // ends the search.
        for (size_t columns = m_corners.size(); columns >= 1; --columns)
            if (const std::optional<Steps> steps = detectGrid(columns))
                return add(predict(*steps, columns), Generator::Progression);
    }

    void addGrids()
    {
        constexpr double largestChangeOfAspect = 7.999;
        for (size_t rows = 1; rows <= count(); ++rows) {
            const std::optional<Scheme> grid = fitByRows(rows);
            if (!grid)
                continue;
            const QRectF bound = boundOf(*grid);
            // A diagram of 800 by 200 has an aspect of 4, a grid of 300 by 600 one of 0.5; that is
            // a change of 8, and the grid is left out.
            const double change = (m_bound.width() / m_bound.height()) / (bound.width() / bound.height());
            if (change > 1 / largestChangeOfAspect && change < largestChangeOfAspect)
                add(*grid, Generator::Grid);
        }
    }

    void addStaggered()
    {
        if (count() != 3 && count() != 5)
            return;
        // Three or five items leave one place free in two rows, which fitByRows accepts, so there
        // is a value to take.
        Scheme scheme = *fitByRows(2);
        const size_t secondRow = count() - count() / 2;
        // With items of 100 and gaps of 20 at full scale, the third item stands under a row of 220
        // and moves by 60 to its middle.
        const double shift = (boundOf(scheme).width() - boundOf(scheme, secondRow).width()) / 2;
        for (size_t i = secondRow; i < count(); ++i)
            scheme.points[i].rx() += shift;
        add(scheme, Generator::Staggered);
    }

    // Fewer items don't fill the region to its edges.
    void limitSize(Scheme& scheme) const
    {
        constexpr double share = 0.9;
        // A bound 950 wide in a region of 1000 gets 0.9 * 1000 / 950, about 0.947, if the width
        // decides, and becomes 900 wide.
        if (!scheme.removeIndexes.empty() && scheme.scale >= 1)
            rescale(scheme, std::min(1.0, share * largestScaleFor(boundOf(scheme))), m_bound.center());
    }

    bool isUsable(const Scheme& scheme) const
    {
        constexpr double unreadableSize = 9;
        constexpr double largestAspect = 10;
        const auto getsTooSmall = [&](const OriginalShape* shape) {
            // The small addend lets a text that should land on 9 pass in spite of rounding: size
            // 18 at a scale of 0.5 stays, at 0.45 it would have 8.1 and the scheme is refused.
            return shape->hasText() && shape->fontSize * scheme.scale + 1e-6 <= unreadableSize;
        };
        if (scheme.scale <= 0 || std::ranges::any_of(m_diagram.sectionShapes(), getsTooSmall))
            return false;
        const QRectF bound = boundOf(scheme);
        if (bound.width() > largestAspect * bound.height() || bound.height() > largestAspect * bound.width())
            return false;
        Rects items;
        for (size_t i = 0; i < count(); ++i)
            items.emplace_back(scheme.points[i], m_sizes[i] * scheme.scale);
        // Overlaps speak against a scheme only if the sections do not overlap already.
        return !haveOverlap(items) || haveOverlap(sectionRects(m_diagram));
    }

    void add(Scheme scheme, Generator generator)
    {
        if (scheme.reposition) {
            limitSize(scheme);
            if (!isUsable(scheme))
                return;
        }
        // Five items in two staggered rows are named 5-23: 20 for the generator and 3 for two
        // rows.
        scheme.name = QStringLiteral("%1-%2").arg(count()).arg(int(generator) + formOf(scheme.points));
        m_schemes.push_back(std::move(scheme));
    }

    const Diagram& m_diagram;
    const Points m_corners;
    const QRectF m_bound;
    const QRectF m_region;
    Scheme m_blank;              // with the changes of the items, without places
    std::vector<QSizeF> m_sizes; // of the items after those changes
    QSizeF m_item;               // each of them fits into it
    Schemes m_schemes;
};

} // namespace

Points sectionCorners(const Diagram& diagram)
{
    Points corners;
    for (const Section& section : diagram.sections)
        corners.push_back(section.rect.topLeft());
    return corners;
}

bool generate(const Diagram& diagram, size_t itemCount, const QRectF& region, Schemes& schemes)
{
    // Empty sections or an empty region would spoil the divisions by which scales and aspects are
    // found.
    if (diagram.sections.empty() || diagram.sections.size() > mostItems || itemCount < 1 || itemCount > mostItems ||
        region.isEmpty() || std::ranges::any_of(sectionRects(diagram), &QRectF::isEmpty))
        return false;
    Schemes made = Trend(diagram, itemCount, region).generate();
    // Sorted before forms are compared, because the first scheme of a form is the one that stays.
    insertionSort(made, schemeBefore);
    std::vector<GridSignature> forms;
    for (Scheme& scheme : made) {
        if (GridSignature form(scheme.points); std::ranges::find(forms, form) == forms.end()) {
            forms.push_back(std::move(form));
            schemes.push_back(std::move(scheme));
        }
    }
    // The caller's list may have held schemes before, so only the forms found now are counted.
    return !forms.empty();
}

} // namespace identify::layout
