/*
 * Gives photos of a cover their former crop within the place that the new look has for them.
 * Pictures of both slides are matched by the digest of their image, and the first match on the
 * former slide is taken. A picture that shows clearly less than before, or a strip that was cut
 * off, gets the old source rectangle and then a frame in the old proportions; one without the
 * other would stretch it.
 */
#include "zenpando/beautify/apply/memory/covers/regained_crops.h"

#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"

#include "host/document/pictureformat.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>
#include <optional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

std::vector<Shape*> picturesOn(_Slide& slide)
{
    std::vector<Shape*> pictures = slide.shapes().range().shapes();
    // Frames without a size are left out, as regainForm divides by the width of the former one.
    std::erase_if(pictures, [](const Shape* shape) {
        return !isShown(*shape) || !shape->drawing().isPicture() || shape->rotation() != 0 || shape->frame().isEmpty();
    });
    return pictures;
}

double partShown(Shape& picture)
{
    // Crops of 0.2 at the left and right give 0.6. Negative ones count as 0, so air around a
    // picture adds nothing.
    const drawing::RelativeRectangle crop = theme_color::cropWithoutPaper(picture);
    return (1 - std::max(crop.left, 0.0) - std::max(crop.right, 0.0)) *
           (1 - std::max(crop.top, 0.0) - std::max(crop.bottom, 0.0));
}

// What the user had cut off comes to light.
bool showsMoreThan(Shape& former, Shape& now)
{
    constexpr double little = 0.03; // of the picture
    const drawing::RelativeRectangle before = theme_color::cropWithoutPaper(former);
    const drawing::RelativeRectangle present = theme_color::cropWithoutPaper(now);
    // Every side is compared by itself, for a crop that has merely shifted leaves partShown
    // unchanged. With 0.6 cut off at the left before and 0.4 now, 0.2 comes to light.
    return std::max({before.left - present.left, before.top - present.top, before.right - present.right,
                     before.bottom - present.bottom}) > little;
}

// As large as there is room, with a margin to the page's edges, unless it reaches from one to the other.
QRectF placeWithin(const QRectF& room, const QSizeF& proportions, const QSizeF& page)
{
    constexpr double margin = 0.04, most = 0.25, touching = 1; // of the page's width, of the room's; points
    const bool isWider = proportions.width() * room.height() > proportions.height() * room.width();
    const bool isAtLeft = room.left()<touching, isAtRight = room.right()> page.width() - touching;
    // In a room 500 wide at the edge of a page of 960 this is 38.4. In one 40 wide the share of
    // the room limits it to 10, which leaves 20 for the picture.
    const double air = isWider && (isAtLeft || isAtRight) ? std::min(margin * page.width(), most * room.width()) : 0;
    const QSizeF size = proportions.scaled(room.size() - QSizeF(2 * air, 0), Qt::KeepAspectRatio);
    QRectF place({}, size);
    place.moveCenter(room.center());
    if (!isWider && isAtRight)
        place.moveRight(room.right());
    else if (!isWider && isAtLeft)
        place.moveLeft(room.left());
    return place;
}

// A round picture stays round where the look's place for it has the same proportions, free on the page.
void regainForm(const Shape& former, Shape& now)
{
    constexpr double alike = 0.1, touching = 1; // of its width, points
    const std::optional<drawing::Geometry2D> form = former.drawing().geometry(), present = now.drawing().geometry();
    const QRectF place = now.frame(), page({}, now.page().size());
    const double height = place.width() * former.height() / former.width();
    // A form that the look itself chose is kept; just a plain rectangle gives way to the former
    // one.
    if (form && present && *present == drawing::Geometry2D("rect") && *form != *present &&
        std::abs(place.height() - height) < alike * height &&
        page.adjusted(touching, touching, -touching, -touching).contains(place))
        now.drawing().setGeometry(*form);
}

} // namespace

HRESULT regainCrops(_Slide& former, _Slide& now)
{
    constexpr double most = 0.9; // of what was seen
    const std::vector<Shape*> before = picturesOn(former);
    for (Shape* picture : picturesOn(now)) {
        const drawing::PictureAtomPtr atom = page_shares::pictureOf(picture->drawing());
        const auto own = std::ranges::find_if(before, [&](const Shape* one) {
            const drawing::PictureAtomPtr same = page_shares::pictureOf(one->drawing());
            return atom && same && same->digest() == atom->digest();
        });
        if (own == before.end())
            continue;
        // Comes before the test of the crop, as a picture that keeps its crop may still have lost
        // its form.
        regainForm(**own, *picture);
        if (partShown(*picture) > most * partShown(**own) && !showsMoreThan(**own, *picture))
            continue;
        const QRectF room = picture->frame() & QRectF({}, now.size());
        // A picture that lies wholly off the page has no room to be fitted into and stays as it
        // is.
        if (room.isEmpty())
            continue;
        HRESULT code = PictureFormat(picture).setSourceRectangle((*own)->drawing().picture().sourceRectangle());
        if (!failed(code))
            code = picture->setFrame(placeWithin(room, (*own)->frame().size(), now.size()));
        if (failed(code))
            return code;
    }
    return S_OK;
}
