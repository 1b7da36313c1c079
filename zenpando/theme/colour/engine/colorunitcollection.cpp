/*
 * Sorts the shapes of a slide into plain ones and diagrams. Recognition yields shape ids, which
 * are mapped to a diagram and perhaps a section; one walk over the leaves then puts the live
 * shapes into these places, and a last one lists the units. Building can write to the slide, since
 * newly recognized diagrams are tagged.
 */
#include "zenpando/theme/colour/engine/colorunitcollection.h"

#include "zenpando/beautify/identify/identify.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/units/recognized_units.h"
#include "zenpando/theme/colour/engine/fill_agents.h"

#include "host/document/shape.h"
#include "host/document/slide.h"

#include <QHash>

using namespace BEAUTIFYDOCUMENT;
using identify::diagram::Diagram;
using identify::diagram::Diagrams;

namespace theme_color
{

namespace
{

Diagrams identifyDiagrams(_Slide& slide)
{
    Diagrams diagrams;
    identify::diagram::Identify identification(&slide, &diagrams);
    identification.loadShapes();
    identification.identifySubset(diagrams, collectSlideShapeIdMap(slide));
    // Full recognition runs only when the pass over the shape id map has found nothing, and only
    // its results are tagged.
    if (diagrams.empty()) {
        identification.identifyDiagrams(diagrams);
        for (const Diagram& diagram : diagrams)
            tagRecognizedDiagram(slide, recognizedUnitsOf(diagram), RecognizedBy::LocalRules);
    }
    // Done while "identification" still exists; the returned list outlives it.
    for (Diagram& diagram : diagrams)
        diagram.detach();
    return diagrams;
}

bool areTwins(const Shape& one, const Shape& other)
{
    constexpr double tolerance = 0.1; // of the size
    const QSizeF size = one.frame().size();
    // The tolerance is taken from the first shape's size: if that is 100 wide, the other may be 90
    // to 110. Swapping the two can change the answer.
    const QSizeF difference = size - other.frame().size();
    return one.type() == other.type() && one.fill() == other.fill() &&
           std::abs(difference.width()) <= tolerance * size.width() &&
           std::abs(difference.height()) <= tolerance * size.height();
}

bool isTwinOfAny(const Shape& shape, const ShapeList& others)
{
    return FillSummary(shape.fill()).hasColors() &&
           std::ranges::any_of(others, [&](const Shape* other) { return areTwins(*other, shape); });
}

} // namespace

// Shapes of no section come first, then section after section, so the whole list need not run from
// back to front.
ShapeList DiagramUnit::allShapes() const
{
    ShapeList all = shapes;
    for (const ShapeList& section : sections)
        all.insert(all.end(), section.begin(), section.end());
    return all;
}

ColorUnitCollection ColorUnitCollection::buildFromSlide(_Slide& slide)
{
    struct Place {
        size_t diagram;
        std::optional<size_t> section;
    };
    QHash<int, Place> members; // by the shapes' ids
    std::vector<DiagramUnit> diagrams;
    for (const Diagram& diagram : identifyDiagrams(slide)) {
        for (const identify::diagram::OriginalShape* shape : diagram.shapes)
            members.insert(shape->id, {diagrams.size()});
        // Sections are entered after the loose shapes: an id in both ends up in its section, as
        // the later insert replaces the first.
        for (size_t section = 0; section < diagram.sections.size(); ++section)
            for (const identify::diagram::OriginalShape* shape : diagram.sections[section].shapes)
                members.insert(shape->id, {diagrams.size(), section});
        // The sections get their number now, still empty, because the walk over the leaves reaches
        // them by index.
        diagrams.push_back({.sections = std::vector<ShapeList>(diagram.sections.size()),
                            .hasNewestTags = diagram.tagVersion == identify::diagram::TagVersion::Service});
    }

    ColorUnitCollection collection;
    std::vector<Shape*> foremost(diagrams.size());
    for (drawing::AbstractShape* leaf : collectSlideShapes(slide.shapes(), Collect::Leaves)) {
        Shape* shape = collection.leaves.emplace_back(getApiShape(leaf));
        if (const auto place = members.constFind(shape->id()); place != members.cend()) {
            DiagramUnit& diagram = diagrams[place->diagram];
            (place->section ? diagram.sections[*place->section] : diagram.shapes).push_back(shape);
            // Overwritten by each further member, so the last one, the foremost, remains.
            foremost[place->diagram] = shape;
        }
    }
    // Must run before the units are built, which moves the diagrams away.
    for (DiagramUnit& diagram : diagrams) {
        const ShapeList own = diagram.allShapes();
        diagram.lacksItem = std::ranges::any_of(collection.leaves, [&](Shape* shape) {
            return std::ranges::count(own, shape) == 0 && isTwinOfAny(*shape, own);
        });
    }
    // Leaves A, D1, B, D2, C, with D1 and D2 in one diagram, give the units A, B, diagram, C. One
    // leaf alone matches "foremost", so a diagram is moved only once; one without leaves gives no
    // unit.
    for (Shape* shape : collection.leaves) {
        if (const auto place = members.constFind(shape->id()); place == members.cend())
            collection.units.emplace_back(shape);
        else if (foremost[place->diagram] == shape)
            collection.units.emplace_back(std::move(diagrams[place->diagram]));
    }
    return collection;
}

} // namespace theme_color
