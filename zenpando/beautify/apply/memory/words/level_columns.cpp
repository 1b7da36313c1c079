/*
 * Finds texts in a row with equal letters, and after a change makes them equal again. The
 * constructor groups the columns of a slide and notes their letters, line counts and tops. keep()
 * looks them up by id, and passes over a row where one is gone, reads differently or has moved out
 * of level. makeAlike() must come before keepFirstLines(), since smaller letters change the line
 * counts that the latter compares.
 */
#include "zenpando/beautify/apply/memory/words/level_columns.h"

#include "zenpando/beautify/apply/memory/words/lent_margins.h"
#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"

#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/text/textbody.h"
#include "host/text/textstyle.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr double nearly = 0.98;

// The first letter stands for the whole text.
double sizeOf(const drawing::AbstractShape& leaf) // as it is seen
{
    return leaf.api().textFrame().textRange().characters(0, 1).font().size();
}

double lineReductionOf(const drawing::AbstractShape& leaf)
{
    return leaf.textBody()->frameStyle().lineReduction;
}

bool areLevel(const drawing::AbstractShape& one, const drawing::AbstractShape& other)
{
    constexpr double same = 1; // points
    const QRectF left = one.api().frame(), right = other.api().frame();
    return std::abs(left.top() - right.top()) < same && !left.intersects(right) &&
           one.api().textFrame().anchor() == other.api().textFrame().anchor();
}

bool areAlike(const drawing::AbstractShape& one, const drawing::AbstractShape& other)
{
    const double left = sizeOf(one), right = sizeOf(other);
    // Beside 24 points the bound is 23.52, so 23.6 still counts as alike and 23.5 does not.
    return areLevel(one, other) && std::min(left, right) > nearly * std::max(left, right) &&
           lineReductionOf(one) == lineReductionOf(other);
}

bool isColumn(const drawing::AbstractShape& leaf)
{
    constexpr int fewestLines = 2;
    const Shape& shape = leaf.api();
    return leaf.hasText() && isShown(shape) && !shape.isTitle() && shape.rotation() == 0 &&
           !placeholder::isHeaderOrFooter(PlaceholderKind(shape.placeholderKind())) &&
           leaf.textBody()->paragraphCount() >= fewestLines;
}

void makeAlike(const std::vector<drawing::AbstractShape*>& columns)
{
    constexpr double step = 0.97;
    constexpr int mostSteps = 8;
    if (std::ranges::all_of(columns, [&](const drawing::AbstractShape* column) {
            return column == columns.front() || areAlike(*columns.front(), *column);
        }))
        return;
    // Eight steps of 3 % leave about 78 % of the size, even if some reduction remains then.
    for (drawing::AbstractShape* column : columns) // rather smaller letters than lines that are closer in one
        for (int number = 0; number < mostSteps && lineReductionOf(*column) > 0; ++number)
            identify::layout::scaleShapeFonts(column->api(), step);
    // Measured after the steps above, as these may have made another column the smallest.
    const double smallest =
        sizeOf(**std::ranges::min_element(columns, {}, [](const auto* one) { return sizeOf(*one); }));
    // From 24 to 18 the scale is 0.75. Columns within two percent of the smallest stay as they
    // are.
    for (drawing::AbstractShape* column : columns)
        if (const double size = sizeOf(*column); smallest < nearly * size)
            identify::layout::scaleShapeFonts(column->api(), smallest / size);
}

int lineCount(const drawing::AbstractShape& leaf)
{
    return leaf.api().textFrame().textRange().lineCount();
}

// Its words stay where they begin, or about their middle.
void breakInto(int lines, drawing::AbstractShape& leaf)
{
    constexpr double step = 0.02, most = 0.4; // of its width
    Shape& shape = leaf.api();
    TextFrame frame = shape.textFrame();
    const QStringList before = marginsOf(frame);
    const int alignment = frame.textRange().paragraphFormat().alignment();
    // Half of the loss goes to the left in centred text, all of it in right-aligned text, none in
    // others.
    const double left = alignment == AlignCenter ? 0.5 : alignment == AlignRight ? 1 : 0;
    const float marginLeft = frame.marginLeft(), marginRight = frame.marginRight();
    const int broken = brokenWordCount(shape);
    const HRESULT code = shape.presentation().transactionTool().change([&] {
        // On a width of 110 the steps are 2.2 points, up to about 44.
        for (double share = step; share <= most && lineCount(leaf) < lines; share += step) {
            const double less = share * shape.width();
            frame.setMargins(float(marginLeft + left * less), frame.marginTop(), float(marginRight + (1 - left) * less),
                             frame.marginBottom());
        }
        // A step may go past the wanted number of lines or split a word; then the change fails and
        // no margins are noted.
        return lineCount(leaf) == lines && brokenWordCount(shape) <= broken ? S_OK : E_FAIL;
    });
    if (succeeded(code))
        noteLentMargins(shape, before);
}

} // namespace

LevelColumns::LevelColumns(_Slide& slide)
{
    std::vector<drawing::AbstractShape*> rest = collectSlideShapes(slide.shapes(), Collect::Leaves);
    std::erase_if(rest, [](const drawing::AbstractShape* leaf) { return !isColumn(*leaf); });
    while (!rest.empty()) {
        const drawing::AbstractShape* first = rest.front();
        std::vector<Column> row;
        // Compared with the first only. That one always joins its own row, so rest gets shorter
        // each time and the loop ends.
        std::erase_if(rest, [&](const drawing::AbstractShape* leaf) {
            const bool isOfRow = leaf == first || areAlike(*first, *leaf);
            if (isOfRow)
                row.push_back(
                    {leaf->id(), leaf->textBody()->text(), lineCount(*leaf), shapeWordBounds(leaf->api()).top()});
            return isOfRow;
        });
        // A text without a partner has nothing to follow.
        if (row.size() > 1)
            m_rows.push_back(row);
    }
}

void LevelColumns::keep(_Slide& slide) const
{
    for (const std::vector<Column>& row : m_rows) {
        std::vector<drawing::AbstractShape*> columns;
        // Filled in the order of the row, and used only at the same size, so that one index serves
        // both in keepFirstLines().
        for (const Column& column : row)
            if (Shape* shape = slide.shapes().findById(column.id);
                shape && shape->drawing().hasText() && shape->drawing().textBody()->text() == column.letters)
                columns.push_back(&shape->drawing());
        if (columns.size() != row.size() || std::ranges::any_of(columns, [&](const drawing::AbstractShape* column) {
                return column != columns.front() && !areLevel(*columns.front(), *column);
            }))
            continue; // they are arranged in another way
        makeAlike(columns);
        keepFirstLines(row, columns);
    }
}

void LevelColumns::keepFirstLines(const std::vector<Column>& row, const std::vector<drawing::AbstractShape*>& columns)
{
    constexpr double same = 2; // points
    // The first anchor stands for all, since areLevel() asks for equal ones. On the bottom, a lost
    // line moves the beginning down.
    if (columns.front()->api().textFrame().anchor() != AnchorBottom)
        return;
    // Only a partner that began level with it and still has its lines is a reason to break anew.
    // The column itself never is, having too few.
    for (size_t i = 0; i < row.size(); ++i)
        for (size_t other = 0; other < row.size() && lineCount(*columns[i]) < row[i].lines; ++other)
            if (std::abs(row[i].top - row[other].top) < same && lineCount(*columns[other]) == row[other].lines)
                breakInto(row[i].lines, *columns[i]);
}
