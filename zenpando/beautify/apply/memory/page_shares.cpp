/*
 * Stateless measurements of shapes, pages and images: which picture a shape shows or a page has as
 * its ground, and what share of a page or of an image's pixels something takes up.
 */
#include "zenpando/beautify/apply/memory/page_shares.h"

#include "zenpando/document/pictures/recolored_pictures.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

using namespace BEAUTIFYDOCUMENT;

namespace page_shares
{

drawing::PictureAtomPtr pictureOf(const drawing::AbstractShape& shape)
{
    // The shape's own picture goes first; a blip in its fill counts only without one, and with
    // neither the result is null.
    const drawing::PictureAtomPtr own = originalOf(shape.picture().blip().blipAtom());
    return own || !shape.api().fill().hasBlip() ? own : shape.api().fill().blip().blipAtom();
}

double shareOfPage(Shape& shape)
{
    const QSizeF page = shape.page().size();
    const QRectF seen = seenFrame(shape) & QRectF({}, page);
    // Cutting the frame to the page keeps the share at 1 or less: 480 by 270 on 960 by 540 gives
    // 0.25. A page without area ends here as 0, before the division.
    return seen.isEmpty() ? 0 : seen.width() * seen.height() / (page.width() * page.height());
}

drawing::PictureAtomPtr groundPictureOf(_Slide& slide)
{
    const drawing::Fill ground = pageOfGround(slide).background().item(1)->fill();
    return ground.hasBlip() ? ground.blip().blipAtom() : nullptr;
}

double shareOf(const QImage& seen, bool (*isMeant)(QRgb pixel))
{
    int count = 0;
    for (int y = 0; y < seen.height(); ++y)
        for (int x = 0; x < seen.width(); ++x)
            count += isMeant(seen.pixel(x, y));
    return seen.isNull() ? 0 : double(count) / (double(seen.width()) * seen.height());
}

bool isLight(QRgb pixel)
{
    return qGray(pixel) > 200;
}

bool isDark(QRgb pixel)
{
    return qGray(pixel) < 100;
}

bool isMostlyDark(const QImage& seen)
{
    constexpr double mostly = 0.5;
    return shareOf(seen, isDark) > mostly;
}

} // namespace page_shares
