/*
 * Turns the shapes of a slide into the records that the pass reads. The slide's own shapes go into
 * the member list, and texts hidden by groups are then taken out again. Shapes of the layout,
 * charts and tables go into lists of the caller instead, so they never mix with what the pass
 * works on.
 */
#include "zenpando/beautify/identify/identify.h"

#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"

using namespace BEAUTIFYDOCUMENT;

namespace identify::diagram
{

Identify::Identify(_Slide* slide, Diagrams* result, LoadOptions options)
    : m_slide(slide)
    , m_result(result)
    , m_options(options)
{
}

void Identify::identify()
{
    loadShapes();
    // Without a place for the result only the loading is done.
    if (m_result)
        identifyDiagrams(*m_result);
}

void Identify::loadShapes()
{
    // Does nothing once releaseSlide has been called.
    if (m_slide)
        loadSlideShapes(*m_slide);
}

void Identify::loadSlideShapes(_Slide& slide)
{
    for (Shape* shape : slide.shapes().range())
        shapes.addShape(*shape, {m_options.contentShapesOnly, m_options.skipSpecialShapes});
    // Has to wait for the whole loop, because a group covers texts that stand below it and were
    // loaded earlier.
    if (m_options.dropShapesUnderGroups)
        dropShapesUnderGroups(slide);
}

void Identify::dropShapesUnderGroups(_Slide& slide)
{
    for (Shape* group : slide.shapes().range()) {
        if (group->type() != ShapeType::Group || group->visible() != TriTrue)
            continue;
        const int zOrder = group->zOrderPosition();
        const QRectF cover = drawingShapeRect(&group->drawing());
        // Only a text outside groups, lower than this group and wholly inside its rectangle goes.
        // One that sticks out at an edge stays, as do the members of groups.
        shapes.removeIf([&](const OriginalShape& shape) {
            return shape.hasText() && shape.parentZOrder == topLevel && shape.zOrder < zOrder &&
                   cover.contains(shape.rect);
        });
    }
}

void Identify::loadLayoutShapes(_Slide& slide, OriginalShapes& list) const
{
    // Of the options only contentShapesOnly is passed on; the others keep the defaults of
    // addShape's own options.
    if (CustomLayout* layout = slide.layout())
        for (Shape* shape : layout->shapes().range())
            list.addShape(*shape, {.contentShapesOnly = m_options.contentShapesOnly});
}

void Identify::loadGridShapes(_Slide& slide, OriginalShapes& list)
{
    for (Shape* shape : slide.shapes().range()) {
        if (shape->visible() != TriTrue || (shape->hasChart() != TriTrue && shape->hasTable() != TriTrue))
            continue;
        // The space that is really taken up: a table of 200 by 100 turned by 90 degrees covers 100
        // by 200.
        const QRectF rect = rotatedBoundingRect(shape->frame(), shape->rotation());
        if (!rect.isEmpty())
            list.append({.id = shape->id(),
                         .text = QStringLiteral("gird"),
                         .rect = rect,
                         .zOrder = shape->zOrderPosition(),
                         .parentZOrder = 0,
                         .fontSize = 12});
    }
}

} // namespace identify::diagram
