#include "zenpando/beautify/apply/memory/words/level_columns.h"

#include "zenpando/beautify/identify/schemes/item_operations.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"

#include "host/document/placeholder.h"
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

} // namespace

LevelColumns::LevelColumns(_Slide& slide)
{
    std::vector<drawing::AbstractShape*> rest = collectSlideShapes(slide.shapes(), Collect::Leaves);
    std::erase_if(rest, [](const drawing::AbstractShape* leaf) { return !isColumn(*leaf); });
    while (!rest.empty()) {
        const drawing::AbstractShape* first = rest.front();
        std::vector<Column> row;
        std::erase_if(rest, [&](const drawing::AbstractShape* leaf) {
            const bool isOfRow = leaf == first || areAlike(*first, *leaf);
            if (isOfRow)
                row.push_back({leaf->id(), leaf->textBody()->text()});
            return isOfRow;
        });
        if (row.size() > 1)
            m_rows.push_back(row);
    }
}

void LevelColumns::keep(_Slide& slide) const
{
    constexpr double step = 0.97;
    constexpr int mostSteps = 8;
    for (const std::vector<Column>& row : m_rows) {
        std::vector<drawing::AbstractShape*> columns;
        for (const Column& column : row)
            if (Shape* shape = slide.shapes().findById(column.id);
                shape && shape->drawing().hasText() && shape->drawing().textBody()->text() == column.letters)
                columns.push_back(&shape->drawing());
        if (columns.size() != row.size() || std::ranges::any_of(columns, [&](const drawing::AbstractShape* column) {
                return column != columns.front() && !areLevel(*columns.front(), *column);
            }))
            continue; // they are arranged in another way
        if (std::ranges::all_of(columns, [&](const auto* column) { return areAlike(*columns.front(), *column); }))
            continue;
        for (drawing::AbstractShape* column : columns) // rather smaller letters than lines that are closer in one
            for (int number = 0; number < mostSteps && lineReductionOf(*column) > 0; ++number)
                identify::layout::scaleShapeFonts(column->api(), step);
        const double smallest =
            sizeOf(**std::ranges::min_element(columns, {}, [](const auto* one) { return sizeOf(*one); }));
        for (drawing::AbstractShape* column : columns)
            if (const double size = sizeOf(*column); smallest < nearly * size)
                identify::layout::scaleShapeFonts(column->api(), smallest / size);
    }
}
