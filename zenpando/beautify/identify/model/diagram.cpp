/*
 * Manages which records a diagram's pointers lead to, and measures and compares diagrams. Sections
 * and the diagram's own list hold bare pointers; detach() leads them over to copies in m_records,
 * and copying a diagram that owns its records detaches the copy at once. Bounds and areas are
 * taken from each section's stored rect, so updateBound() has to follow a change of its shapes
 * before they are asked for. Whether a shape belongs to a diagram is decided by its address, not
 * by its content.
 */
#include "zenpando/beautify/identify/model/diagram.h"

#include "zenpando/document/units/recognized_units.h"

#include <algorithm>

namespace identify::diagram
{

void Section::updateBound()
{
    // Uniting a null rectangle with another gives the other, so the origin isn't drawn into the
    // bound. Without shapes the bound stays null.
    rect = {};
    for (const OriginalShape* shape : shapes)
        rect |= shape->rect;
}

bool Section::holds(const OriginalShape* shape) const
{
    return std::ranges::find(shapes, shape) != shapes.end();
}

int Section::textCount() const
{
    return int(std::ranges::count_if(shapes, &OriginalShape::hasText));
}

Diagram::Diagram(const Diagram& other)
    : sections(other.sections)
    , shapes(other.shapes)
    , status(other.status)
    , reason(other.reason)
    , tagVersion(other.tagVersion)
{
    // The pointers copied above lead into the other diagram's m_records and would dangle once it
    // is gone.
    if (other.m_ownsShapes)
        detach();
}

// Points each entry at a fresh copy, and moves marked along when it names the same shape, so
// numberShape stays one of its section's shapes. The copy drops attached, which would lead back to
// the old records.
void Diagram::copyRecords(ShapeList& list, OriginalShape** marked)
{
    for (OriginalShape*& shape : list) {
        OriginalShape* copy = m_records.append(*shape);
        copy->attached = nullptr;
        if (marked && *marked == shape)
            *marked = copy;
        shape = copy;
    }
}

void Diagram::detach()
{
    // Sets the flag and tells its former value, so a second call copies nothing.
    if (std::exchange(m_ownsShapes, true))
        return;
    for (Section& section : sections)
        copyRecords(section.shapes, &section.numberShape);
    copyRecords(shapes);
}

Diagram Diagram::detached() const
{
    Diagram copy = *this;
    copy.detach();
    return copy;
}

Section& Diagram::appendCopyOf(size_t section)
{
    Section& copy = sections.emplace_back(Section(sections[section]));
    copyRecords(copy.shapes, &copy.numberShape);
    return copy;
}

ShapeList Diagram::sectionShapes() const
{
    ShapeList all;
    for (const Section& section : sections)
        all.insert(all.end(), section.shapes.begin(), section.shapes.end());
    return all;
}

ShapeList Diagram::allShapes() const
{
    ShapeList all = sectionShapes();
    all.insert(all.end(), shapes.begin(), shapes.end());
    return all;
}

// A detached diagram holds copies, so the records it was built from all count as free for it.
bool isFreeShape(const OriginalShape* shape, const Diagram* diagram)
{
    return !diagram ||
           (std::ranges::none_of(diagram->sections, [&](const Section& section) { return section.holds(shape); }) &&
            std::ranges::find(diagram->shapes, shape) == diagram->shapes.end());
}

ShapeList freeShapes(const ShapeList& pool, const Diagram* diagram)
{
    ShapeList free = pool;
    std::erase_if(free, [&](const OriginalShape* shape) { return !isFreeShape(shape, diagram); });
    return free;
}

Rects rectsOf(const ShapeList& shapes)
{
    Rects rects;
    for (const OriginalShape* shape : shapes)
        rects.push_back(shape->rect);
    return rects;
}

Rects sectionRects(const Diagram& diagram)
{
    Rects rects;
    for (const Section& section : diagram.sections)
        rects.push_back(section.rect);
    return rects;
}

QRectF diagramBound(const Diagram& diagram)
{
    QRectF bound;
    for (const Section& section : diagram.sections)
        bound |= section.rect;
    for (const OriginalShape* shape : diagram.shapes)
        bound |= shape->rect;
    return bound;
}

double largestSectionArea(const Diagram& diagram)
{
    double largest = 0;
    for (const Section& section : diagram.sections)
        largest = std::max(largest, area(section.rect));
    return largest;
}

int totalTextLength(const Diagram& diagram)
{
    int length = 0;
    for (const OriginalShape* shape : diagram.sectionShapes())
        length += shape->text.size();
    return length;
}

// The margin of 5 characters lets the order run in a circle. With equal section counts, take text
// lengths 0, 4 and 8 and largest areas 300, 200 and 100: the first beats the second and the second
// the third by area, yet the third beats the first by text. Sort with insertionSort, not with a
// standard sort.
bool isBetterResult(const Diagram& a, const Diagram& b)
{
    constexpr int clearlyMoreText = 5;
    if (a.sections.size() != b.sections.size())
        return a.sections.size() > b.sections.size();
    if (const int more = totalTextLength(a) - totalTextLength(b); std::abs(more) >= clearlyMoreText)
        return more > 0;
    return largestSectionArea(a) > largestSectionArea(b);
}

RecognizedDiagram recognizedUnitsOf(const Diagram& diagram)
{
    const auto unitsOf = [](const ShapeList& shapes) {
        std::vector<RecognizedUnit> units;
        for (const OriginalShape* shape : shapes)
            units.push_back({shape->unitType, shape->unitIndex, shape->id, shape->role});
        return units;
    };
    RecognizedDiagram units;
    for (const Section& section : diagram.sections)
        units.groups.push_back(unitsOf(section.shapes));
    units.others = unitsOf(diagram.shapes);
    return units;
}

} // namespace identify::diagram
