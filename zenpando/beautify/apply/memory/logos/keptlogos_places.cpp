/*
 * Finds places on the slide for kept logos, so that those which belong together stay together.
 * standingTogetherWith gathers the group around one logo, as pointers into m_logos that hold while
 * that list isn't changed. placesTogether takes a group and tries the old places first, asking
 * isAsFreeAsBefore about each part. That check counts drawn pixels through shareDrawnIn, so that
 * empty corners of a picture don't matter. If one part can't stay, the whole group looks for
 * another place.
 */
#include "zenpando/beautify/apply/memory/logos/keptlogos.h"

#include "zenpando/beautify/apply/memory/logos/free_places.h"
#include "zenpando/beautify/apply/memory/logos/taken_places.h"
#include "zenpando/document/base/color_contrast.h"

#include "host/document/slide.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

// A name, its sign and the line below them stand close together in a ground. So do the logos of partners in a layout.
std::vector<const KeptLogos::Logo*> KeptLogos::standingTogetherWith(const Logo& logo, const QSizeF& page) const
{
    const auto standsAlone = [&](const Logo& one) { return one.isCut || isAcross(one.frame, page); };
    const auto goesWith = [&](const Logo& other) {
        return logo.isInGround ? other.isInGround && other.source == logo.source
                               : !other.isInGround && !standsAlone(logo) && !standsAlone(other);
    };
    const auto thicknessOf = [](const Logo& one) { return std::min(one.frame.width(), one.frame.height()); };
    std::vector<const Logo*> parts{&logo};
    // The list grows while it is walked, so the loop goes by index; iterators would break at
    // push_back. A third logo is found through the second even where it is far from the first.
    for (size_t at = 0; at < parts.size(); ++at)
        for (const Logo& other : m_logos) {
            // In a ground they are drawn as one, with more air the larger they are.
            const double near = logo.isInGround
                                    ? std::max(closeTogether, std::min(thicknessOf(*parts[at]), thicknessOf(other)))
                                    : closeTogether;
            // Two parts of a ground that are 40 and 30 thick may lie nearly 30 points apart,
            // others less than 18. Without the search in parts, neighbours would add one another
            // for ever.
            if (const QRectF around = parts[at]->frame.adjusted(-near, -near, near, near);
                goesWith(other) && other.frame.intersects(around) && std::ranges::find(parts, &other) == parts.end())
                parts.push_back(&other);
        }
    return parts;
}

// Of all that is drawn in the picture: around a sign that lies aslant there is much air.
static double shareDrawnIn(const QRectF& part, const drawing::PictureAtom& picture, const QRectF& place, QRgb ground)
{
    constexpr int side = 100;                // pixels
    constexpr int painted = 60, unlike = 40; // of 255
    const QImage image = picture.image().toImage({side, side}).convertToFormat(QImage::Format_ARGB32);
    // Each axis has its own scale, as the picture is read as a square. In a place of 200 by 50, a
    // part 20 wide and 50 high becomes 10 by 100 pixels.
    const QTransform toImage = QTransform::fromScale(side / place.width(), side / place.height());
    const QRect area = toImage.mapRect(part.translated(-place.topLeft())).toRect();
    int inside = 0, all = 0;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            if (const QRgb pixel = image.pixel(x, y);
                qAlpha(pixel) > painted && (ground == 0 || differenceBetween(pixel, ground) > unlike)) {
                ++all;
                inside += area.contains(x, y);
            }
    // Where nothing counts as drawn, nothing can be hidden either, and there is no division by
    // zero.
    return all == 0 ? 0 : double(inside) / all;
}

// What stood as close to it isn't in its way there.
bool KeptLogos::isAsFreeAsBefore(const Logo& logo, const QRectF& place, _Slide& slide, std::vector<QRectF> taken) const
{
    constexpr double same = 2, gap = 4; // points
    constexpr double hardly = 0.02;     // of the logo
    // The logo must have a picture here, as its blip is dereferenced. If no ground is known for
    // it, the colour is 0 and shareDrawnIn goes by opacity alone.
    const drawing::PictureAtom& picture = *logo.picture.blip().blipAtom();
    const QRgb ground = m_groundsOfMarks.value(picture.digest());
    const auto wasThere = [&](const QRectF& one) {
        return std::ranges::any_of(
            m_taken, [&](const QRectF& former) { return former.adjusted(-same, -same, same, same).contains(one); });
    };
    // A neighbour that was there before may stay closer than the gap of 4 points, if it covers
    // less than 2 % of what is drawn. Something new in the same spot stays in the list and counts
    // in full.
    std::erase_if(taken, [&](const QRectF& one) {
        return wasThere(one) && (!one.intersects(place) || shareDrawnIn(one & place, picture, place, ground) < hardly);
    });
    // Added after the list is thinned, so a large disc counts even where something else stood
    // before.
    for (const Disc& disc : largeDiscs(slide))
        taken.insert(taken.end(), disc.begin(), disc.end());
    return isFree(place, taken, gap);
}

QHash<const KeptLogos::Logo*, QRectF> KeptLogos::placesTogether(const std::vector<const Logo*>& drawn,
                                                                const QPointF& way, _Slide& slide,
                                                                const std::vector<QRectF>& taken) const
{
    QHash<const Logo*, QRectF> places;
    QRectF former;
    for (const Logo* part : drawn)
        former |= part->frame;
    // Stripes are let off for the old place alone; the search for a free place goes by the full
    // list again.
    std::vector<QRectF> inTheWay = taken;
    if (isAcross(former, slide.size())) // beside it a stripe would leave no room for all of it
        std::erase_if(inTheWay, [&](const QRectF& one) {
            return isStripeAtEdge(one, slide.size()) &&
                   (one.width() > one.height()) == (former.width() > former.height());
        });
    for (const Logo* part : drawn)
        if (way.isNull() && isAsFreeAsBefore(*part, part->frame, slide, inTheWay))
            places.insert(part, part->frame);
    // Places for some of the parts aren't enough, as the group would be torn apart.
    if (places.size() == int(drawn.size()))
        return places;
    places.clear();
    const QRectF whole = former.translated(way);
    Parts parts;
    for (const Logo* part : drawn) {
        // Shares of the group's frame, so they hold at another size too. Logos at 690, 440 (80 by
        // 60) and 784, 450 (120 by 45) make a frame of 214 by 60, in which the second begins at 94
        // / 214 = 0.44 and 10 / 60 = 0.17.
        const QRectF frame = part->frame.translated(way - whole.topLeft());
        parts.push_back({frame.left() / whole.width(), frame.top() / whole.height(), frame.width() / whole.width(),
                         frame.height() / whole.height()});
    }
    const std::optional<QRectF> place = freePlaceOffDiscs(whole, slide, taken, 0, parts);
    // Without a free place the result stays empty, and callers have to expect that. The parts are
    // in the order of drawn, so one index serves both.
    for (size_t at = 0; place && at < drawn.size(); ++at)
        places.insert(drawn[at], placeOfPart(parts[at], *place));
    return places;
}
