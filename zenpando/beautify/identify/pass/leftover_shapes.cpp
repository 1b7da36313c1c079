/*
 * Gives shapes that no series has claimed to the diagram they lie on. absorbFreeShapes moves them
 * from a pool into sections, by contact with the section or its shapes. attachFreeShapes works
 * from the share of a shape's area that lies inside: first for single sections, then for the bound
 * of the whole diagram, where the shares needed come from neededShare.
 */
#include "zenpando/beautify/identify/pass/leftover_shapes.h"

#include "zenpando/beautify/identify/pass/shape_likeness.h"

#include <algorithm>

namespace identify::diagram
{

namespace
{

bool liesOnSection(const OriginalShape& shape, const Section& section)
{
    constexpr double iconSide = 100;
    const QRectF& rect = shape.rect;
    // Without text, lying in the section's rectangle is not enough: the shape must be under 100 on
    // both sides and lie on one of the section's shapes.
    if (!shape.hasText())
        return rect.width() < iconSide && rect.height() < iconSide &&
               std::ranges::any_of(section.shapes,
                                   [&](const OriginalShape* one) { return liesWithin(rect, one->rect); });
    return liesWithin(rect, section.rect) || std::ranges::any_of(section.shapes, [&](const OriginalShape* one) {
               return one->hasText() && one->rect.intersects(rect);
           });
}

double shareInside(const QRectF& rect, const QRectF& bound)
{
    return area(rect & bound) / area(rect);
}

void attachContainedShapes(const ShapeList& all, Diagram& diagram)
{
    for (OriginalShape* shape : freeShapes(all, &diagram)) {
        const auto takes = [&](const Section& section) { return shareInside(shape->rect, section.rect) >= 0.81; };
        // A shape that two overlapping sections both hold to 81 percent goes to neither, and is
        // left for the diagram as a whole.
        if (!shape->hasText() && std::ranges::count_if(diagram.sections, takes) == 1)
            std::ranges::find_if(diagram.sections, takes)->addShape(shape);
    }
}

// How much of a shape must lie inside the bound of a diagram to be part of it.
double neededShare(const QRectF& rect, const QRectF& bound)
{
    const bool isLine = rect.width() <= 2 || rect.height() <= 2;
    const bool hasCornerInside = bound.contains(rect.topLeft()) || bound.contains(rect.topRight()) ||
                                 bound.contains(rect.bottomLeft()) || bound.contains(rect.bottomRight());
    // Small shapes at the rim need less: 20 by 20 (400) needs 0.2, 50 by 50 (2500) needs 0.4, and
    // 60 by 60 (3600) needs 0.5.
    if (hasCornerInside) {
        if (isLine || area(rect) >= 3600)
            return 0.5;
        return area(rect) < 600 ? 0.2 : 0.4;
    }
    if (isLine)
        return 0.4;
    const bool cutsThrough = rect.top() <= bound.top() && rect.bottom() >= bound.bottom() &&
                             rect.left() > bound.left() && rect.right() < bound.right();
    // An upright shape 500 high through a bound 300 high has 0.6 inside and is taken; a bar lying
    // across in the same proportion misses 0.64.
    return cutsThrough ? 0.49 : 0.64;
}

void absorbOverlappingShapes(const ShapeList& all, Diagram& diagram)
{
    ShapeList outside = freeShapes(all, &diagram);
    std::erase_if(outside,
                  [](OriginalShape* shape) { return area(shape->rect) >= backdropArea || isContentsTitle(*shape); });
    // Absorbed shapes may widen the bound and bring others within reach, so it is measured anew
    // until a round takes nothing.
    for (;;) {
        const QRectF bound = diagramBound(diagram);
        const auto absorbed = std::ranges::stable_partition(outside, [&](const OriginalShape* shape) {
            return shareInside(shape->rect, bound) < neededShare(shape->rect, bound);
        });
        if (absorbed.empty())
            return;
        // Copy before erasing: absorbed is a range inside outside, not a list of its own.
        diagram.shapes.insert(diagram.shapes.end(), absorbed.begin(), absorbed.end());
        outside.erase(absorbed.begin(), absorbed.end());
    }
}

} // namespace

void absorbFreeShapes(Diagram& diagram, ShapeList& pool)
{
    for (Section& section : diagram.sections) {
        // Runs backwards so that erasing skips no shape. What a section takes is gone for the
        // sections after it, so their order decides between two that match.
        for (size_t i = pool.size(); i-- > 0;) {
            if (liesOnSection(*pool[i], section)) {
                section.addShape(pool[i]);
                pool.erase(pool.begin() + std::ptrdiff_t(i));
            }
        }
    }
}

void attachFreeShapes(const ShapeList& all, Diagram& diagram)
{
    // Sections choose first; what they take is no longer free when the diagram absorbs the rest.
    attachContainedShapes(all, diagram);
    absorbOverlappingShapes(all, diagram);
}

} // namespace identify::diagram
