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

// Of an item or of an entry in a table of contents; 0 for what is none.
int itemNumberOf(const KPandoBeautifyUnit& part)
{
    const QString& letter = part.unitTypeLetter();
    const bool isItem = isUnitTypeH(letter) || letter == QLatin1String("t");
    return isItem ? part.leafIndex(true).toInt() : 0;
}

DrawingShapes drawingShapesOf(const KPandoBeautifyUnit& unit)
{
    DrawingShapes shapes;
    for (Shape* shape : unit.shapes())
        shapes.push_back(&shape->drawing());
    return shapes;
}

} // namespace

StripeDiagram::StripeDiagram(_Slide* slide, const QString& key)
    : m_units(slide)
{
    if (!slide || key.isEmpty())
        return;
    if (isAiDiagramId(key))
        findDiagramsNow(*slide);
    m_units.buildRecognizedUnits();
    m_diagram = m_units.findUnitByKey(key, true);
}

DrawingShapes StripeDiagram::shapes() const
{
    return m_diagram ? drawingShapesOf(*m_diagram) : DrawingShapes();
}

std::vector<DrawingShapes> StripeDiagram::items() const
{
    std::map<int, DrawingShapes> byNumber;
    if (m_diagram)
        for (const KPandoBeautifyUnit* part : m_diagram->children())
            if (const int number = itemNumberOf(*part); number > 0)
                for (drawing::AbstractShape* shape : drawingShapesOf(*part))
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
