/*
 * Finds the mixer in charge of an object, recognises a picture with its mask, and exchanges the
 * two for one painted picture. Flattening splits the group, renders both parts in their stacking
 * order and lets replaceByPicture() swap them in one transaction. Where there is no mask, or
 * painting fails, the mixer's convert() decides instead.
 */
#include "zenpando/document/slides/masked_pictures.h"

#include "zenpando/document/base/geometry.h"
#include "zenpando/document/slides/kxpicturepowermixer.h"
#include "zenpando/web/utils/host_access.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/drawing/pictureatom.h"
#include "host/package/package.h"
#include "host/shell/kxapplication.h"

#include <algorithm>

namespace BEAUTIFYDOCUMENT
{

namespace
{

const QString maskName = QStringLiteral("normalMask");

Shape* groupAround(Shape& shape)
{
    return isGroupApiShape(&shape) ? &shape : shape.parentGroup();
}

} // namespace

IPicturePowerMixer* defaultPictureMixer()
{
    static KxPicturePowerMixer mixer;
    return &mixer;
}

IPicturePowerMixer* hostPictureMixer()
{
    IAiBeautifyTool* tool = kxApp ? kxApp->aiBeautifyTool() : nullptr;
    return tool ? tool->pictureMixer() : nullptr;
}

IPicturePowerMixer* pictureMixerFor(const AbstractModel* object)
{
    return object && isPandoApplication(getCoreAppContext()) ? hostPictureMixer() : defaultPictureMixer();
}

bool extractSlideModel(_Slide* slide, QString* type, QString* id)
{
    IPicturePowerMixer* mixer = pictureMixerFor(slide);
    // The pointers are tested before the call because extractModel() takes the slide by reference.
    return slide && type && id && mixer && mixer->extractModel(*slide, type, id);
}

bool isMaskedPicture(Shape* shape, const QString& modelKey)
{
    IPicturePowerMixer* mixer = pictureMixerFor(shape);
    if (!shape || !mixer)
        return false;
    // The key is compared first, so a shape of another diagram counts without being in a group at
    // all.
    if (mixer->hasOtherModelKey(*shape, modelKey))
        return true;
    Shape* picture = nullptr;
    Shape* mask = nullptr;
    return succeeded(splitMaskedPicture(shape, &picture, &mask)) && picture && mask;
}

HRESULT splitMaskedPicture(Shape* shape, Shape** picture, Shape** mask)
{
    const Shape* group = shape && picture && mask ? groupAround(*shape) : nullptr;
    if (!group || group->groupItems().count() != 2)
        return E_FAIL;
    *picture = nullptr;
    *mask = nullptr;
    // "normalMask_1_2" is cut to "normalMask" and matches, "normalMasked" doesn't. If both parts
    // match, the later one is the mask and picture stays null; if neither does, mask stays null.
    // Both cases return S_OK, so callers have to look at the pointers.
    for (Shape* part : group->groupItems())
        (part->name().section(QLatin1Char('_'), 0, 0) == maskName ? *mask : *picture) = part;
    return S_OK;
}

bool flattenMaskedPicture(Shape* shape, Shape** out, int options)
{
    IPicturePowerMixer* mixer = pictureMixerFor(shape);
    if (!shape || !out || !mixer)
        return false;
    Shape* picture = nullptr;
    Shape* mask = nullptr;
    if (failed(splitMaskedPicture(shape, &picture, &mask)) || !mask)
        return mixer->convert(*shape, out, options);
    if (!picture)
        return false;
    // The lower shape has to be painted first, or the picture would cover its mask.
    DrawingShapes parts = {&picture->drawing(), &mask->drawing()};
    if (mask->zOrderPosition() < picture->zOrderPosition())
        std::swap(parts[0], parts[1]);
    QImage image;
    if (failed(mixer->render(parts, &image)))
        return mixer->convert(*shape, out, options);
    // The shape given may be one of the two parts, so the group is taken from the picture.
    Shape* flat = replaceByPicture(*picture->parentGroup(), parts, image);
    if (!flat)
        return false;
    *out = flat;
    return true;
}

Shape* replaceByPicture(Shape& shape, const DrawingShapes& painted, const QImage& image)
{
    const drawing::PictureAtomPtr atom = image.isNull() ? nullptr : drawing::PictureAtom::fromImage(image);
    if (shape.isFree() || !atom)
        return nullptr;
    QRectF place;
    // Joins the outlines of what was painted, since the image covers all of them, including a mask
    // that reaches over the picture's edge.
    for (drawing::AbstractShape* one : painted)
        place |= getShapeOutRect(getApiShape(one));
    const Shape* top = getApiShape(getTopLevelShape(&shape.drawing()));
    Shape* picture = nullptr;
    // Adding, ordering and removing are one change: a failure at any step fails the whole. The old
    // shape goes last, while its position is still needed for the order.
    const HRESULT code = shape.presentation().transactionTool().change([&]() -> HRESULT {
        picture = shape.page().shapes().addPicture(atom, rectTwipsToPoints(place));
        // Out of an outer group it comes to stand right above that.
        const int order = top->zOrderPosition() + (top == &shape ? 0 : 1);
        if (!picture || failed(picture->setZOrderPosition(order)))
            return E_FAIL;
        return shape.remove();
    });
    return failed(code) ? nullptr : picture;
}

} // namespace BEAUTIFYDOCUMENT
