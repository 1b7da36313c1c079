/*
 * Gives a shape a picture as its fill and crops it so that it covers the frame. The entry points
 * differ in where the picture comes from, a shape, a picture atom or the partner in a swap, and
 * each ends in one helper that tests the frame and changes it in a transaction. Links and
 * descriptions follow once the pictures are in place.
 */
#include "zenpando/effects/animation/pictures/picture_frames.h"

#include "zenpando/document/shapes/drawing_shapes.h"

#include "host/document/pictureformat.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shapelinks.h"
#include "host/drawing/abstractshape.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

bool takesPicture(drawing::AbstractShape& frame)
{
    return !frame.isFree() && !frame.hasMedia() && !frame.isGroup() && frame.geometry() &&
           !frame.api().frame().isEmpty();
}

HRESULT cover(drawing::AbstractShape& frame, const drawing::Blip& picture)
{
    if (picture.isNull() || !takesPicture(frame))
        return E_FAIL;
    return frame.api().presentation().transactionTool().change([&] {
        drawing::Fill fill = frame.picture();
        // A frame that has a picture fill keeps its other settings; an empty one starts from the
        // blip's own atom.
        if (!fill)
            fill = drawing::Fill::picture(picture.blipAtom());
        fill.setBlip(picture);
        // The old crop was made for the former picture, so it is emptied before cropToFill works
        // out a new one.
        fill.setSourceRectangle({});
        fill.setStretchRectangle({});
        fill.setStretched(true);
        const HRESULT code = frame.setPicture(fill);
        return failed(code) ? code : frame.api().picture().cropToFill();
    });
}

} // namespace

HRESULT replaceShapePicture(drawing::AbstractShape* source, drawing::AbstractShape* frame)
{
    Shape* from = getApiShape(source);
    Shape* to = getApiShape(frame);
    if (!from || !to || isMediaShape(source) || source->hasMedia() || source->hasText())
        return E_FAIL;
    const HRESULT code = cover(*frame, source->picture().blip());
    // Between two presentations the picture alone goes over, and its result is the answer.
    if (failed(code) || &from->presentation() != &to->presentation())
        return code;
    return to->takeLinkAndDescription(*from);
}

HRESULT setShapePictureCropToFit(drawing::AbstractShape* frame, const drawing::PictureAtomPtr& picture)
{
    if (!getApiShape(frame) || !picture)
        return E_FAIL;
    drawing::Blip blip;
    // An SVG goes in with an image made from it; any other picture leaves the vector part null.
    blip.setSvg(picture->type() == drawing::PictureAtom::Svg
                    ? drawing::Svg(picture, drawing::PictureAtom::fromImage(picture->image().toImage()))
                    : drawing::Svg(nullptr, picture));
    return cover(*frame, blip);
}

HRESULT swapShapePictures(drawing::AbstractShape& one, drawing::AbstractShape& other)
{
    if (&one == &other)
        return S_FALSE;
    // Held before the first cover overwrites it, else both frames would end with the same picture.
    const drawing::Blip first = one.picture().blip();
    HRESULT code = cover(one, other.picture().blip());
    if (succeeded(code))
        code = cover(other, first);
    return failed(code) ? code : swapLinksAndDescriptions(one.api(), other.api());
}
