/*
 * Finds one unit of a slide by its key and hands out its drawing shapes, as a whole or item by
 * item. The constructor does the work in order: for a key that isAiDiagramId() accepts it has the
 * slide searched if need be, then it builds the units and keeps a pointer to the one with the key.
 * The lists of shapes are read from those units and are empty when no unit was found.
 * keepFoundDiagrams() works apart from this and has the search write its tags.
 */
#include "zenpando/effects/stripe/stripediagram.h"

#include "zenpando/beautify/identify/automatic/kxpandosmartdiagramrecognizemgr.h"
#include "zenpando/document/units/unit_key.h"

#include "host/document/shape.h"

#include <map>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The search runs beside the user's work and may not have come to the slide yet.
void findDiagramsNow(_Slide& slide)
{
    KxPandoSmartDiagramRecognizeMgr* search = KxPandoSmartDiagramRecognizeMgr::instance();
    if (search && !search->findDataForSlide(slide) && !isSlideTagged(slide))
        search->recognizeSlideNow(slide, false);
}

bool isEntry(const KPandoBeautifyUnit& part)
{
    return part.unitTypeLetter() == QLatin1String("t");
}

// Of an item or of an entry in a table of contents; 0 for what is none.
int itemNumberOf(const KPandoBeautifyUnit& part)
{
    const QString& letter = part.unitTypeLetter();
    const bool isItem = isUnitTypeH(letter) || isEntry(part);
    return isItem ? part.leafIndex(true).toInt() : 0;
}

DrawingShapes drawingShapesOf(const KPandoBeautifyUnit& unit)
{
    DrawingShapes shapes;
    for (Shape* shape : unit.shapes())
        shapes.push_back(&shape->drawing());
    return shapes;
}

// In a table of contents the numbers stand beside their entries without belonging to them.
bool isMarkOf(const QRectF& entry, const QRectF& mark)
{
    // With an entry 20 points high whose left edge is at 100, a mark may be up to 40 wide and
    // high. It must cross the entry's middle height, begin left of 100 and end right of 60.
    const double reach = 2 * entry.height();
    return mark.width() <= reach && mark.height() <= reach && mark.top() <= entry.center().y() &&
           mark.bottom() >= entry.center().y() && mark.left() < entry.left() && mark.right() > entry.left() - reach;
}

} // namespace

StripeDiagram::StripeDiagram(_Slide* slide, const QString& key)
    : m_units(slide)
{
    if (!slide || key.isEmpty())
        return;
    // Before the units are built, since the lookup sees only what they hold at that moment.
    if (isAiDiagramId(key))
        findDiagramsNow(*slide);
    m_units.buildRecognizedUnits();
    m_diagram = m_units.findUnitByKey(key, true);
}

DrawingShapes StripeDiagram::shapes() const
{
    return m_diagram ? drawingShapesOf(*m_diagram) : DrawingShapes();
}

DrawingShapes StripeDiagram::withMarks(const KPandoBeautifyUnit& item) const
{
    DrawingShapes shapes = drawingShapesOf(item);
    if (!isEntry(item) || !item.shape())
        return shapes;
    for (const KPandoBeautifyUnit* other : m_units.findChildUnits({}, {}, {}))
        if (other->isUnitTypeI() && other->shape() && isMarkOf(item.shape()->frame(), other->shape()->frame()))
            shapes.push_back(&other->shape()->drawing());
    return shapes;
}

std::vector<DrawingShapes> StripeDiagram::collectStripeItems() const
{
    // Sorts the items and joins parts with the same number: parts numbered 2, 1 and 2 give two
    // lists, that of 1 first.
    std::map<int, DrawingShapes> byNumber;
    if (m_diagram)
        for (const KPandoBeautifyUnit* part : m_diagram->children())
            if (const int number = itemNumberOf(*part); number > 0)
                for (drawing::AbstractShape* shape : withMarks(*part))
                    byNumber[number].push_back(shape);
    std::vector<DrawingShapes> items;
    for (const auto& [number, shapes] : byNumber)
        items.push_back(shapes);
    return items;
}

void keepFoundDiagrams(_Slide& slide)
{
    if (KxPandoSmartDiagramRecognizeMgr* search = KxPandoSmartDiagramRecognizeMgr::instance())
        search->markSlideDiagramTags(slide);
}
