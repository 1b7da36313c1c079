/*
 * Records stacking positions in tags and later restacks shapes by them. Writing must come before
 * the shapes are mixed on one page, since a position tells something just among the shapes of its
 * origin. Sorting compares the layer first and the recorded position second.
 */
#include "zenpando/theme/template/shapes/z_order.h"

#include "host/document/shape.h"
#include "host/document/shaperange.h"

#include <algorithm>

namespace
{

// Declared from back to front, because the pairs of placeOf() are compared by this order.
enum class Layer { Master, Untagged, Layout, Slide };

// With several tags the frontmost layer wins: a shape with layout 3 and master 1 is placed as
// layout 3.
std::pair<Layer, int> placeOf(Shape& shape)
{
    for (const auto& [tag, layer] : {std::pair(&ZOrderTag::slide, Layer::Slide),
                                     {&ZOrderTag::layout, Layer::Layout},
                                     {&ZOrderTag::master, Layer::Master}})
        if (shape.tags().contains(*tag))
            return {layer, shape.tags().value(*tag).toInt()};
    return {Layer::Untagged, 0};
}

} // namespace

void writeZOrderTags(const ShapeRange& shapes, const QString& tag)
{
    // An older tag is kept, so a shape that has been copied on still tells its first place.
    for (Shape* shape : shapes)
        if (!shape->tags().contains(tag))
            shape->tags().add(tag, QString::number(std::max(0, shape->zOrderPosition())));
}

void writeSlideZOrderTags(const ShapeRange& shapes)
{
    writeZOrderTags(shapes, ZOrderTag::slide);
}

void clearZOrderTags(const ShapeRange& shapes)
{
    for (Shape* shape : shapes) {
        for (const QString& tag : {ZOrderTag::master, ZOrderTag::layout, ZOrderTag::slide})
            if (shape->tags().contains(tag))
                shape->tags().remove(tag);
        clearZOrderTags(shape->groupItems());
    }
}

bool zOrderLess(Shape* a, Shape* b)
{
    // Master 7 comes before an untagged shape, and that before layout 2.
    return placeOf(*a) < placeOf(*b);
}

void applyZOrder(const ShapeRange& shapes)
{
    std::vector<Shape*> sorted = shapes.shapes();
    std::ranges::stable_sort(sorted, zOrderLess);
    // Each position is read just before its comparison, as earlier moves can have shifted the
    // shape.
    for (int position = 0; position < int(sorted.size()); ++position)
        if (sorted[position]->zOrderPosition() != position)
            sorted[position]->setZOrderPosition(position);
}
