// The shapes that features work on: the page selects them, and hears when the user does.
#include "zenpando/beautify/pane/api/kxsmartbeautifypanejsapi.h"

#include "host/document/shape.h"
#include "host/shell/ikview.h"
#include "zenpando/beautify/pane/controller/kxrunnercontroller.h"
#include "zenpando/beautify/pane/controller/shape_statistics.h"
#include "zenpando/beautify/pane/kxsmartbeautifypane.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/shapes/shape_format.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/document/units/shape_lookup.h"
#include "zenpando/textbox/styles/styletags.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Caps the ids firstIdsOf hands out, and _updatePane ignores a selection of more shapes than this
// altogether.
constexpr int MostPictures = 9;
const QString TableType = QStringLiteral("β");

bool isPicture(Shape* shape)
{
    return isPictureShape(getDrawingShape(shape));
}

bool isTextLike(const QString& type)
{
    return isUnitOfType(type, "f") || isUnitOfType(type, "a") || isUnitOfType(type, "b");
}

// Takes a vector or a ShapeRange and keeps its order. Ids past the ninth are dropped silently, so
// the result may name fewer shapes than were selected.
template<class Shapes>
QVariantList firstIdsOf(const Shapes& shapes)
{
    QVariantList ids;
    for (const Shape* shape : shapes)
        if (ids.size() < MostPictures)
            ids.append(shape->id());
    return ids;
}

} // namespace

// A type tagged on the shape itself wins; only an untagged shape is looked up by id among the
// types the controller recognised. A null shape or an unknown id gives an empty string.
QString KxSmartBeautifyPaneJsApi::_shapeUnitType(Shape* shape) const
{
    const QString type = shape ? shape->tags().value(TagKey::unitType) : QString();
    return shape && type.isEmpty() ? m_controller.shapeUnitTypes().value(shape->id()) : type;
}

// Among equal ones the last.
Shape* KxSmartBeautifyPaneJsApi::_findLargestUnitShape(const QString& type)
{
    // An empty type finds nothing, and without a current slide the loop runs over an empty range,
    // so both end in null.
    _Slide* slide = type.isEmpty() ? nullptr : currentSlide();
    Shape* largest = nullptr;
    double largestArea = 0;
    for (Shape* shape : slide ? slide->shapes().range() : ShapeRange()) {
        if (isGroupApiShape(shape) || !isUnitOfType(_shapeUnitType(shape), type) ||
            (isTextLike(type) && !isTextboxBeautifiable(*shape)) || (isTableUnitType(type) && !isRealTable(shape)))
            continue;
        // Text is measured by its own bounds, not by its frame: a frame of 400 x 100 whose text
        // covers 50 x 20 counts as 1000 and loses to a text of 100 x 20, which counts as 2000.
        const QRectF bounds = isTextLike(type) ? shapeTextBounds(shape) : shapeRectF(shape);
        // As the start value is 0 and equality suffices, even a shape without area can be chosen.
        // The fuzzy comparison lets a later shape win although rounding left its area a trace
        // smaller.
        if (const double area = bounds.width() * bounds.height();
            area >= largestArea || qFuzzyCompare(area, largestArea)) {
            largest = shape;
            largestArea = area;
        }
    }
    return largest;
}

// A single selected shape of the right type goes before any larger one. The tests for groups, text
// boxes and real tables belong to the search only.
Shape* KxSmartBeautifyPaneJsApi::targetOfType(const QString& type)
{
    Shape* selected = getViewSingleSelectedShape(m_controller.coreView());
    return selected && isUnitOfType(_shapeUnitType(selected), type) ? selected : _findLargestUnitShape(type);
}

std::vector<Shape*> KxSmartBeautifyPaneJsApi::_collectSlidePictureShapes()
{
    _Slide* slide = currentSlide();
    std::vector<Shape*> pictures;
    for (Shape* shape : slide ? slide->shapes().range() : ShapeRange())
        if (isPicture(shape) && _shapeUnitType(shape) == "d")
            pictures.push_back(shape);
    return pictures;
}

// The selected ones when nothing else is selected, else those of the slide.
std::vector<Shape*> KxSmartBeautifyPaneJsApi::_collectPictureShapes()
{
    std::vector<Shape*> pictures;
    // One shape that is no picture of type "d" discards what was gathered so far: two pictures
    // selected together with a text box give all such pictures of the slide.
    for (Shape* shape : getViewSelectionShapeRange(m_controller.coreView())) {
        if (!isPicture(shape) || _shapeUnitType(shape) != "d")
            return _collectSlidePictureShapes();
        pictures.push_back(shape);
    }
    return pictures.empty() ? _collectSlidePictureShapes() : pictures;
}

void KxSmartBeautifyPaneJsApi::_clearViewSelection()
{
    // _updatePane acts only while this is set, so a selection made here for the page isn't
    // reported back as the user's.
    m_isMouseDown = false;
    if (const IKView* view = m_controller.coreView()) {
        view->diagram()->clear();
        view->diagram()->update();
    }
}

void KxSmartBeautifyPaneJsApi::selectFeatureShape(Shape* shape)
{
    // Without a target both the selection and the remembered id stay as they were.
    if (!shape)
        return;
    _clearViewSelection();
    shape->select();
    m_featureShapeId = shape->id();
}

void KxSmartBeautifyPaneJsApi::selectPicShape(KxWebViewJSContext& context)
{
    if (context.arguments().isEmpty())
        return;
    const bool isCollage = context.getValue("isCollage").toBool();
    // A collage takes the slide's pictures whatever is selected; otherwise the user's own
    // selection may narrow them.
    const std::vector<Shape*> pictures = isCollage ? _collectSlidePictureShapes() : _collectPictureShapes();
    if (pictures.empty())
        return;
    if (!isCollage)
        return selectFeatureShape(pictures.front());
    _clearViewSelection();
    ShapeRange(pictures).select();
    // All pictures are selected, but of 12 only the first 9 ids are kept for getPlacingPicShapeId.
    m_pictureShapeIds = firstIdsOf(pictures);
}

void KxSmartBeautifyPaneJsApi::selectTableShape(KxWebViewJSContext&)
{
    selectFeatureShape(targetOfType(TableType));
}

void KxSmartBeautifyPaneJsApi::selectTextboxShape(KxWebViewJSContext& context)
{
    if (!context.arguments().isEmpty())
        selectFeatureShape(targetOfType(context.getValue("type", "a").toString()));
}

void KxSmartBeautifyPaneJsApi::selectCreativeCropShape(KxWebViewJSContext&)
{
    // An id that isn't on the current slide leaves the selection alone. m_featureShapeId isn't
    // touched in either case.
    if (Shape* shape = findShapeById(currentSlide(), m_creativeCropShapeId)) {
        _clearViewSelection();
        shape->select();
    }
}

void KxSmartBeautifyPaneJsApi::selectDiagramShape(KxWebViewJSContext& context)
{
    if (m_controller.coreView() == getActiveView())
        selectInView(context.getValue("userDiagramId").toString());
}

void KxSmartBeautifyPaneJsApi::getFeatureShapeId(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"shapeId", m_featureShapeId}});
}

void KxSmartBeautifyPaneJsApi::getPlacingPicShapeId(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"shapeIds", m_pictureShapeIds}});
}

void KxSmartBeautifyPaneJsApi::_updatePane()
{
    // The exchange comes first, so the mouse press is used up even if a later condition fails, and
    // one press leads to one update at most.
    if (!std::exchange(m_isMouseDown, false) || !m_pane.isOpen() || currentPresentation() != getActivePresentation())
        return;
    const ShapeRange selected = getSelectionShapeRange();
    if (selected.count() == 0 || selected.count() > MostPictures)
        return;
    if (selected.count() > 1) {
        if (!std::all_of(selected.begin(), selected.end(), isPicture))
            return;
        m_pictureShapeIds = firstIdsOf(selected);
        // No single shape stands for a multiple selection, so getFeatureShapeId answers -1 until
        // one is chosen again.
        m_featureShapeId = -1;
    } else {
        // Items count from 1, so this is the only shape of the selection.
        Shape* shape = selected.item(1);
        const QString type = _shapeUnitType(shape);
        if (!isTextLike(type) && !isUnitTypeDOrJ(type) && !(isTableUnitType(type) && isRealTable(shape)))
            return;
        m_featureShapeId = shape->id();
    }
    // The call carries no ids. The page can fetch them with getFeatureShapeId or
    // getPlacingPicShapeId, so the fields must be set before it.
    callbackToJS("onUpdateSmartBeautifyPane", {});
}
