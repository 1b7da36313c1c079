/*
 * Answers questions about the active view, its selection and its slide, and turns counts and
 * request codes into short texts. Most functions look up the view, slide or operations anew at
 * each call and keep nothing between calls, so a missing one shows in the result at once. The
 * functions for diagrams made from text check their arguments and hand the work to the beautify
 * operations.
 */
#include "zenpando/document/slides/view_access.h"

#include "zenpando/core/services/ibeautifyoperations.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/embedded_objects.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/document/units/kpandorecognizedunit.h"
#include "zenpando/document/units/shape_lookup.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/shell/ikview.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxview.h"
#include "host/text/textbody.h"

#include <QCoreApplication>
#include <QMouseEvent>

namespace BEAUTIFYDOCUMENT
{

HRESULT getViewSelectedShapes(KMainWindow* window, ShapeRange* out)
{
    if (!window || !out)
        return E_INVALIDARG;
    const KxView* view = window->getActiveView();
    if (!view)
        return S_FALSE;
    const Selection& selection = view->presentation().selection();
    // With members chosen inside a group, shapes() would not give those members, so the flag
    // decides which range is read.
    const ShapeRange shapes =
        selection.alternativeRangeFlag() == TriTrue ? selection.childShapes() : selection.shapes();
    // S_FALSE is no failure code, and the caller's range is left as it was. Callers have to tell
    // it from S_OK before they use the range.
    if (shapes.count() == 0)
        return S_FALSE;
    *out = shapes;
    return S_OK;
}

ViewEditContext* getViewEditContext()
{
    IKView* view = getActiveView();
    return view ? &view->editContext() : nullptr;
}

bool selectInView(const QString& id)
{
    // The units are built afresh from the slide, as the key can be looked up only among units that
    // exist. A unit that is found settles the answer: if selecting its shapes fails, the id is not
    // tried.
    KBeautifySlide units(getActiveViewSlide());
    units.buildUnits();
    if (KPandoBeautifyUnit* unit = units.findUnitByKey(id, true))
        return succeeded(selectUnitShapes({unit}));
    ViewEditContext* context = getViewEditContext();
    return context && context->select(id);
}

QRect shapeRectInView(IKView* view, Shape* shape)
{
    QRectF place = shape ? shape->drawing().frame().anchorRectangle() : QRectF();
    // mapRect() changes the place itself, so it has to run before toRect() reads it. The condition
    // sees to that order.
    return view && shape && !shape->isFree() && view->mapRect(place, IKView::PageToView) ? place.toRect() : QRect();
}

// A rectangle of 100 by 50 pixels goes into the mapping as 99 by 49, and the result is rounded to
// whole pixels.
QRect mapRectToView(IKView* view, const QRect& rectangle)
{
    // From its first pixels to its last ones, so it comes out one pixel smaller.
    QRectF place(rectangle.topLeft(), rectangle.bottomRight());
    return view && rectangle.isValid() && view->mapRect(place, IKView::ViewToWidget) ? place.toRect() : QRect();
}

CurrentSlideState getCurrentSlideState(IKView* view, bool countAll)
{
    CurrentSlideState state;
    state.slide = view ? querySlideInterface(view->page()) : nullptr;
    if (!state.slide)
        return state;
    state.index = state.slide->index();
    for (Shape* shape : state.slide->shapes().range()) {
        if (!countAll && (isTextlessShape(shape) || isUnknownOleObject(shape)))
            continue;
        ++state.shapeCount;
        const text::TextBody* body = getShapeTextBody(getDrawingShape(shape));
        // A body with fewer than two characters counts as empty. A shape without a body, such as a
        // picture, is not empty by this test and goes on to the check for preset text.
        const bool isEmpty = body && body->length() < 2;
        // One shape with content is enough. The flag stays set for the rest of the loop, which
        // goes on for the sake of the count.
        state.hasContent = state.hasContent || (!isEmpty && !KBeautifyShapeUnit(shape).isPresetTextUnchanged());
    }
    return state;
}

HRESULT refreshActiveView()
{
    const IKView* view = getActivePresentation() ? getActiveView() : nullptr;
    if (!view)
        return E_FAIL;
    view->view().playEffects();
    return S_OK;
}

HRESULT sendRightPressToMainWindow()
{
    KMainWindow* window = currentMainWindow();
    if (!window)
        return E_FAIL;
    QMouseEvent press(QEvent::MouseButtonPress, QPointF(), Qt::RightButton, Qt::NoButton, Qt::NoModifier);
    // sendEvent() delivers the press before it returns and doesn't take it over, so it may live on
    // the stack.
    QCoreApplication::sendEvent(window, &press);
    return S_OK;
}

QString getActiveViewKey()
{
    const _Presentation* presentation = getActivePresentation();
    const _Slide* slide = getActiveViewSlide();
    return presentation && slide ? QStringLiteral("%1_%2").arg(presentation->id()).arg(slide->id()) : QString();
}

int getSlideMasterId(_Slide* slide)
{
    const _Master* master = slide ? slide->master() : nullptr;
    return master ? master->id() : -1;
}

QString countKindName(int count)
{
    if (count <= 0)
        return QStringLiteral("none");
    return count == 1 ? QStringLiteral("single") : QStringLiteral("multiple");
}

QString itemCountBucket(int count)
{
    if (count <= 0)
        return QStringLiteral("all");
    if (count <= 2)
        return QStringLiteral("1-2");
    // 3, 4 and 5 stand for themselves; 6 and more share one text.
    return count < 6 ? QString::number(count) : QStringLiteral("ge6");
}

QString hostActionText(int operation)
{
    static const char* const names[] = {"",        "newSlide", "matchSlide",  "changeNum", "changeStyle",
                                        "useTemp", "newFile",  "smartDiagram"};
    // The position in the list is the code, so a new name belongs at the end. 7 gives
    // "smartDiagram", while 0, 8 and negative codes give an empty text.
    return operation > 0 && operation < int(std::size(names)) ? QLatin1String(names[operation]) : QString();
}

UseSourceFormat readUseSourceFormat(const QVariantMap& arguments)
{
    const QVariant value = arguments.value(QStringLiteral("useSourceFormat"));
    // An empty text has to be caught here: toBool() would make it false, and the request would
    // seem to ask for the target's format.
    if (!value.isValid() || (value.type() == QVariant::String && value.toString().isEmpty()))
        return SourceFormatNotGiven;
    return value.toBool() ? UsesSourceFormat : UsesTargetFormat;
}

HRESULT getTextToSmartArtInfo(Shape* shape, const QJsonObject& recognition, QVariantMap* out)
{
    IBeautifyOperations* operations = beautifyOperations();
    return operations && shape && out ? operations->getTextToSmartArtInfo(*shape, recognition, *out) : E_FAIL;
}

HRESULT getShapeTextToSmartArtInfo(Shape* shape, QVariantMap* out)
{
    IBeautifyOperations* operations = beautifyOperations();
    return operations && shape && out ? operations->getTextShapeSmartArtInfo(*shape, *out) : E_FAIL;
}

HRESULT textToSmartArtItemCount(Shape* shape, int* count)
{
    QVariantMap info;
    const HRESULT code = getShapeTextToSmartArtInfo(shape, &info);
    if (failed(code))
        return code;
    // "seq" is preferred where both are there. The count lies in the chosen structure under "cpl",
    // then "cnt". Without either structure the count becomes -1 and the call fails, but when the
    // info itself can't be had the count is left untouched.
    for (const QString& structure : {QStringLiteral("seq"), QStringLiteral("stp")}) {
        if (!info.contains(structure))
            continue;
        const QVariantMap items = info.value(structure).toMap().value(QStringLiteral("cpl")).toMap();
        *count = items.value(QStringLiteral("cnt")).toInt();
        return code;
    }
    *count = -1;
    return E_FAIL;
}

QString recognizedUnitGraphicType(drawing::AbstractShape* shape)
{
    const KPandoRecognizedUnit unit(getApiShape(shape));
    return shape && unit.isBeautifyUnit() ? graphicTypeAbove(unit.unitType()) : QString();
}

HRESULT buildCommonDataTree(Shape* shape, const QJsonObject& recognition, QJsonObject* out)
{
    IBeautifyOperations* operations = beautifyOperations();
    return operations && shape && out ? operations->buildCommonDataTree(*shape, recognition, *out) : E_FAIL;
}

} // namespace BEAUTIFYDOCUMENT
