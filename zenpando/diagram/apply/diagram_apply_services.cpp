#include "zenpando/diagram/apply/diagram_apply_services.h"

#include "host/document/fillformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "zenpando/beautify/apply/layout/shape_replacement.h"
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/diagram/apply/diagram_room.h"
#include "zenpando/diagram/apply/user_content.h"
#include "zenpando/document/shapes/shape_placement.h"
#include "zenpando/document/shapes/shape_text.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

// As large as the old diagram's room allows, in the new one's proportions.
QRectF virtualFrameRect(const ShapeRange& diagram, const ShapeRange& old)
{
    const QRectF bounds = old.outerRectangle();
    const QRectF room = diagramFrameRect(old, bounds.center()).value_or(bounds);
    QRectF frame(QPointF(), diagram.outerRectangle().size().scaled(room.size(), Qt::KeepAspectRatio));
    frame.moveCenter(room.center());
    return frame;
}

} // namespace

HRESULT KInsertSmartArtDataService::settle(Arrival& arrival)
{
    ShapeRange empty = emptyTexts(arrival.sources);
    HRESULT code = fitDiagramIntoArea(arrival.diagram, diagramRoom(arrival.slide, joined(empty, arrival.diagram)));
    if (succeeded(code) && empty.count() > 0)
        code = empty.remove();
    return failed(code) ? code : removeEmptyPlaceholders(arrival.slide);
}

HRESULT KDiagramToDiagramSmartartDataService::settle(Arrival& arrival)
{
    HRESULT code = copyPictureFills(arrival.slide, arrival.diagram);
    if (failed(code))
        return code;
    TakenContent taken;
    for (Shape* picture : sourcesOfPictures(arrival.sources, arrival.diagram))
        taken.take(*picture);
    DiagramWords words(arrival.diagram);
    const QStringList counters = countersIn(arrival.sources);
    std::vector<Shape*> old;
    for (Shape* shape : arrival.sources) {
        QString text; // none while it is still the template's example
        if (succeeded(getShapeText(shape, &text)) && !text.trimmed().isEmpty()) {
            const bool hidesPicture = shape->fillFormat().type() == FillFormatType::Picture && !taken.isTouched(*shape);
            if (hidesPicture || words.take(*shape, counters) != DiagramWords::Taken::All)
                return E_FAIL;
            taken.take(*shape);
        }
        if (!taken.holdsContent(*shape))
            old.push_back(shape);
    }
    ShapeRange leaving(old);
    if (old.empty())
        return E_FAIL;
    if (leaving.count() == arrival.sources.count()) {
        const std::optional<QRectF> room = diagramFrameRect(leaving, leaving.outerRectangle().center());
        code = layoutShapesInRect(virtualFrameRect(arrival.diagram, leaving), arrival.diagram, true);
        if (succeeded(code))
            code = writeVirtualFrame(arrival.diagram, room.value_or(leaving.outerRectangle()));
    } else { // the user's pictures stay, and it stands beside them
        code = fitDiagramIntoArea(arrival.diagram, diagramRoom(arrival.slide, joined(leaving, arrival.diagram)));
    }
    if (succeeded(code))
        code = takeTextMarks(leaving, arrival.diagram);
    if (succeeded(code))
        code = stackAbove(arrival.diagram, *old.front());
    return failed(code) ? code : leaving.remove();
}

HRESULT KPictureToDiagramDataService::settle(Arrival& arrival)
{
    ShapeRange taken = sourcesOfPictures(arrival.sources, arrival.diagram);
    HRESULT code = copyPictureFills(arrival.slide, arrival.diagram);
    if (succeeded(code))
        code = fitDiagramIntoArea(arrival.diagram, diagramRoom(arrival.slide, joined(taken, arrival.diagram)));
    if (succeeded(code) && taken.count() > 0)
        code = stackAbove(arrival.diagram, *taken.item(1));
    return failed(code) || taken.count() == 0 ? code : taken.remove();
}
