/*
 * Paints shapes into one image and puts such an image on a page, either as a new picture or in
 * place of the shapes it shows. Conversion runs through render() and then replaceByPicture(),
 * which does the actual exchange. Results are handed out after the last step has succeeded, so a
 * caller's variables keep their values on failure.
 */
#include "zenpando/document/slides/kxpicturepowermixer.h"

#include "zenpando/core/zenpandobeautifytool.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/masked_pictures.h"
#include "zenpando/document/units/kpandobeautifyunit.h"
#include "zenpando/document/units/unit_key.h"

#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/geometry2d.h"
#include "host/drawing/pictureatom.h"
#include "host/drawing/slidepainter.h"
#include "host/shell/kxview.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Pictures with more than this are made smaller when they are compressed.
constexpr double sharpDotsPerInch = 200;

// A picture cut to another form than a rectangle doesn't count as plain, nor does one without a
// geometry, so convert() takes both.
bool isPlainPicture(const drawing::AbstractShape& shape)
{
    const std::optional<drawing::Geometry2D> form = shape.geometry();
    return shape.isPicture() && form && form->geometryType() == drawing::Geometry2D::rectangleType;
}

// A single line of text is enough to refuse: in an image the words could no longer be edited.
bool showsOnlyPicture(drawing::AbstractShape* shape)
{
    return KPandoBeautifyUnit(getApiShape(shape)).isPictureFillShape() && countShapeTextLines(shape) == 0;
}

} // namespace

IPicturePowerMixer* ZenPandoBeautifyTool::pictureMixer()
{
    // One mixer serves all tools and outlives them; callers must not delete it.
    static KxPicturePowerMixer mixer;
    return &mixer;
}

HRESULT KxPicturePowerMixer::render(const std::vector<drawing::AbstractShape*>& shapes, QImage* image)
{
    if (!image || shapes.empty())
        return E_INVALIDARG;
    const auto isGone = [](const drawing::AbstractShape* shape) { return !shape || shape->isFree(); };
    // One null or removed shape fails the whole call, before anything is painted.
    if (std::any_of(shapes.begin(), shapes.end(), isGone))
        return E_FAIL;
    const QImage painted = drawing::paintShapes(shapes, sharpDotsPerInch);
    if (painted.isNull())
        return E_FAIL;
    *image = painted;
    return S_OK;
}

bool KxPicturePowerMixer::insert(KxView* view, const QImage& image, const QRectF& points, Shape** out)
{
    SlideBase* page = view ? view->page() : nullptr;
    if (!page || !out || image.isNull())
        return false;
    Shape* picture = page->shapes().addPicture(drawing::PictureAtom::fromImage(image), points);
    if (!picture)
        return false;
    *out = picture;
    return true;
}

bool KxPicturePowerMixer::convert(Shape& shape, Shape** out, int)
{
    if (!out || shape.isFree() || !shape.takesTags() || isPlainPicture(shape.drawing()))
        return false;
    drawing::GroupShape* group = shape.drawing().asGroup();
    // Groups are judged by their leaves, through all levels; a shape outside a group is its own
    // single leaf.
    const DrawingShapes leaves =
        group ? collectGroupChildren(*group, Collect::Leaves) : DrawingShapes{&shape.drawing()};
    if (leaves.empty() || !std::all_of(leaves.begin(), leaves.end(), showsOnlyPicture))
        return false;
    QImage image;
    if (failed(render(leaves, &image)))
        return false;
    Shape* picture = replaceByPicture(shape, leaves, image);
    if (!picture)
        return false;
    *out = picture;
    return true;
}

bool KxPicturePowerMixer::hasOtherModelKey(Shape& shape, const QString& key)
{
    const QString own = unitKey(getDrawingShape(&shape));
    // A shape without a key has no other one, whatever is asked. With an empty key given, any
    // shape that has a key answers true.
    return !own.isEmpty() && own != key;
}
