/*
 * Sorts a page's shapes into backgrounds and decorations by unit type, size and place, and removes
 * backgrounds or shapes of given unit types. canBeBackground() first decides by type or kind
 * whether a shape comes into question, then its frame is measured against the page. Removal builds
 * on the same collecting: groups come apart first, so that a background can go without its
 * neighbours, and the slide is then searched anew. The layout's backgrounds go last and only on
 * request.
 */
#include "zenpando/document/slides/slide_backgrounds.h"

#include "zenpando/document/base/unit_types.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/shapes/shape_text.h"
#include "zenpando/document/units/shape_lookup.h"
#include "zenpando/document/units/unit_tags.h"

#include "host/document/design.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/shell/widgets/kquarxstyle.h"

#include <QStringList>

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

namespace
{

// The poster of a video is none.
bool isPictureWithData(drawing::AbstractShape& shape)
{
    if (!shape.isPicture() || isMediaShape(&shape))
        return false;
    // hasBlip() has to come first, since the blip is read only behind it.
    const drawing::Fill picture = shape.picture();
    return picture.hasBlip() && picture.blip().blipAtom();
}

// A known unit type decides alone, so a textless shape of type "t" is out and one with words of
// type "d" is in. The shape's kind counts only when it has no type.
bool canBeBackground(Shape& shape, const SlideRecContext* recognition)
{
    const QString type = readUnitTypeAndTextSubtype(&shape, recognition, true).type;
    if (!type.isEmpty())
        return type == QLatin1String("d") || type == QLatin1String("i");
    return shape.type() == ShapeType::Picture || shape.type() == ShapeType::VectorPicture || isTextlessShape(&shape);
}

// The middle half of the slide in both directions.
QRectF middleOf(const QSizeF& page)
{
    // For 960 × 540 points this spans 240 to 720 across and 135 to 405 down.
    return {page.width() / 4, page.height() / 4, page.width() / 2, page.height() / 2};
}

} // namespace

DrawingShapes collectSlidePictures(_Slide* slide)
{
    const double smallest = KQUARXStyle::dpiScaled(56);
    DrawingShapes pictures;
    for (Shape* shape : slide ? slide->shapes().range() : ShapeRange())
        if (isPictureWithData(shape->drawing()) && shape->width() >= smallest && shape->height() >= smallest)
            pictures.push_back(&shape->drawing());
    return pictures;
}

static constexpr double backgroundShare = 0.65; // of the slide

BackgroundShapes collectBackgroundAndDecorations(_Slide* slide, const SlideRecContext* recognition, bool ofLayout)
{
    BackgroundShapes found;
    // Without a slide the page stays null even when the layout is asked for, and the result is
    // empty.
    SlideBase* page = ofLayout && slide ? slide->parentPage() : slide;
    if (!page)
        return found;
    const QSizeF size = page->size();
    for (drawing::AbstractShape* shape : collectSlideShapes(page->shapes(), Collect::Leaves)) {
        if (!canBeBackground(*getApiShape(shape), recognition))
            continue;
        // On 960 × 540, a shape of 960 × 400 takes 74 % of the page and is a background. One of 50
        // × 50 in the corner has its centre at (25, 25), outside the middle, and is a decoration.
        // A small shape centred in the middle is neither.
        const QRectF frame = shapeRectF(getApiShape(shape));
        if (rectFillExceeds(QRectF(QPointF(0, 0), size), frame, backgroundShare))
            found.backgrounds.push_back(shape);
        else if (!middleOf(size).contains(frame.center()))
            found.decorations.push_back(shape);
    }
    return found;
}

static bool holdsTitle(Shape* group, const SlideRecContext* recognition)
{
    return std::ranges::any_of(collectRangeShapes(ShapeRange({group}), Collect::Leaves), [&](auto* leaf) {
        return isTitleOrSubTitleUnitType(readUnitTypeAndTextSubtype(getApiShape(leaf), recognition, true).type);
    });
}

HRESULT removeBackgroundShapes(_Slide* slide, const SlideRecContext* recognition, bool withLayout)
{
    // Searches at the time of the call, so it works on the shapes as they stand after the
    // ungrouping below.
    const auto removeBackgrounds = [&](const SlideRecContext* known, bool ofLayout) {
        return makeShapeRange(collectBackgroundAndDecorations(slide, known, ofLayout).backgrounds, false).remove();
    };
    if (!slide)
        return E_FAIL;
    // Carries the first failure through all steps: once it is set, nothing more is ungrouped or
    // removed.
    HRESULT code = S_OK;
    // Other groups stay: a drawing that comes apart would lose what has neither words nor a picture.
    for (const DrawingShapes found = collectBackgroundAndDecorations(slide, recognition, false).backgrounds;
         drawing::AbstractShape* shape : found)
        if (Shape* group = getApiShape(shape)->parentGroup(); group && succeeded(code))
            code = ungroupWithAncestors(group);
    // Comes second, for groups without a background of their own that are large only as a whole.
    for (Shape* shape : slide->shapes().range())
        if (succeeded(code) && isGroupApiShape(shape) &&
            rectFillExceeds(QRectF({}, slide->size()), shapeRectF(shape), backgroundShare) &&
            holdsTitle(shape, recognition))
            code = shape->ungroup(nullptr);
    if (succeeded(code))
        code = removeBackgrounds(recognition, false);
    if (succeeded(code) && withLayout)
        code = removeBackgrounds(nullptr, true); // only the slide was recognised
    return code;
}

HRESULT deleteShapesOfUnitTypes(_Slide* slide, const SlideRecContext* recognition, const QStringList& types)
{
    // Nothing to do isn't an error here, unlike in removeBackgroundShapes().
    if (!slide || !recognition)
        return S_FALSE;
    // Gathered first and removed together, so the collection isn't changed while it is walked.
    // Shapes without a type stay, even if the list holds an empty string.
    DrawingShapes unwanted;
    for (drawing::AbstractShape* shape : collectSlideShapes(slide->shapes(), Collect::Leaves))
        if (const QString type = readUnitTypeAndTextSubtype(getApiShape(shape), recognition, true).type;
            !type.isEmpty() && types.contains(type))
            unwanted.push_back(shape);
    return makeShapeRange(unwanted, false).remove();
}

} // namespace BEAUTIFYDOCUMENT
