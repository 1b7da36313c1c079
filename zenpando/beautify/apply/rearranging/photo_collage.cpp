/*
 * Offers collages of two to five photos, with at most one text below them. photosOf picks out the
 * shapes and puts them in reading order, collagesOf fits them into ready layouts and drops those
 * that make them too small, and framesInCollage moves the others to the photos' former left edge
 * and adds the text. Photos are matched with their places by position throughout, so their order
 * must not change on the way. The results are sorted by the area of the photos, the largest first.
 */
#include "zenpando/beautify/apply/rearranging/photo_collage.h"

#include "collage/layouts.h"
#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/beautify/apply/layout/arrangement.h"
#include "zenpando/beautify/apply/layout/unit_objects.h"
#include "zenpando/beautify/apply/rearranging/blocks.h"
#include "zenpando/document/base/geometry.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

double areaOf(const QRectF& place)
{
    return place.width() * place.height();
}

CollageFrame toCollage(const QRectF& place)
{
    return {place.left(), place.top(), place.width(), place.height()};
}

struct Photos {
    std::vector<int> numbers; // of their shapes, as they are read
    QVector<QRectF> places;
    int text = -1;

    double seenArea() const
    {
        const QRectF all = unitedRect(places);
        return coveredShare(all, places) * areaOf(all);
    }
};

// None where something else is among them, or a text that leads to them, or where they stand in a block already.
Photos photosOf(const std::vector<Shape*>& shapes, const std::vector<int>& moving)
{
    constexpr size_t fewest = 2, most = 5;
    Photos found;
    std::vector<int> numbers;
    CollagePictures frames;
    QVector<QRectF> places;
    for (const int number : moving) {
        Shape& shape = *shapes[size_t(number)];
        if (shape.drawing().isPicture() && shape.rotation() == 0 && !isCutOut(shape.drawing())) {
            numbers.push_back(number);
            frames.push_back(toCollage(shape.frame()));
            places.append(shape.frame());
        } else if (found.text < 0 && isFlowingText(shape)) {
            // Only the first text is taken. A second one ends in the branch below, as a turned or
            // cut-out picture does, and gives up the collage.
            found.text = number;
        } else {
            return {};
        }
    }
    // A text whose middle is higher than that of all photos together is taken for one that leads
    // to them, and setting it below would turn the order around.
    if (numbers.size() < fewest || numbers.size() > most || formBlock(places) ||
        (found.text >= 0 && seenPlace(*shapes[size_t(found.text)]).center().y() < unitedRect(places).center().y()))
        return {};
    // Positions refer to the frames collected above, so they are translated back to shape numbers
    // here. Numbers and places stay parallel.
    for (const int position : collageReadingOrder(frames)) {
        found.numbers.push_back(numbers[size_t(position)]);
        found.places.append(shapes[size_t(found.numbers.back())]->frame());
    }
    return found;
}

struct Collage {
    std::vector<QRectF> places;
    double area = 0;
    double least = 1e6; // of any photo's former width
};

std::vector<Collage> collagesOf(const Photos& photos, const QRectF& room)
{
    constexpr double leastSide = 0.72, leastArea = 0.8; // of the former ones
    CollagePictures pictures;
    for (const QRectF& place : photos.places)
        pictures.push_back(CollageFrame::ofSize(place.width(), place.height(), int(pictures.size())));
    std::vector<Collage> found;
    for (const CollageLayout& layout : collageFreeLayouts(toCollage(room), pictures, false).layouts) {
        Collage one;
        for (const CollageFrame& frame : collagePlaces(layout, toCollage(room), 2 * collageSpacing)) {
            // The next place without a photo yet: the first frame of a layout belongs to the first
            // photo, and so on.
            const QRectF& former = photos.places[int(one.places.size())];
            const QRectF cell(frame.x, frame.y, frame.width, frame.height);
            // A cell is filled only as far as the photo's proportions allow. A photo of 400 x 300
            // in a cell of 300 x 300 becomes 300 x 225.
            QRectF place({}, fitSizeToAspect(former.width() / former.height(), cell.size()));
            place.moveCenter(cell.center());
            // As proportions are kept, the share of the width is that of the height, too. 300 of
            // 400 is 0.75, just above the least of 0.72.
            one.least = std::min(one.least, place.width() / former.width());
            one.places.push_back(place);
            one.area += areaOf(place);
        }
        // Both limits are needed: photos that all shrink to 0.75 of their sides keep only 0.56 of
        // their area, so some have to stay larger to reach 0.8.
        if (int(one.places.size()) == photos.places.size() && one.least > leastSide &&
            one.area > leastArea * photos.seenArea())
            found.push_back(one);
    }
    // Stable, so layouts with equal areas stay in the order in which they came.
    std::ranges::stable_sort(found, std::ranges::greater(), &Collage::area);
    return found;
}

} // namespace

std::vector<ShapeFrames> framesInCollage(const std::vector<Shape*>& shapes, const std::vector<int>& moving, QRectF room,
                                         const std::function<double(int text, double width)>& heightOf)
{
    constexpr size_t most = 4;
    constexpr double foot = 0.86;  // of the page's height
    constexpr double air = 0.0125; // of the page's width
    const Photos photos = photosOf(shapes, moving);
    if (photos.numbers.empty())
        return {};
    // With a text, the room ends at 464.4 on a page 540 high, or where the text ended if that was
    // lower, but never beyond the given room.
    if (photos.text >= 0)
        room.setBottom(std::min(room.bottom(), std::max(foot * shapes.front()->page().size().height(),
                                                        seenPlace(*shapes[size_t(photos.text)]).bottom())));
    const double words = photos.text < 0 ? 0 : heightOf(photos.text, room.width());
    const double gap = photos.text < 0 ? 0 : air * shapes.front()->page().size().width();
    const double start =
        std::ranges::min_element(photos.places, {}, [](const QRectF& one) { return one.left(); })->left();
    std::vector<ShapeFrames> found;
    // The height of the text and the gap above it are taken off first, so the photos leave space
    // for both.
    for (const Collage& collage : collagesOf(photos, room.adjusted(0, 0, 0, -words - gap))) {
        if (found.size() == most)
            break;
        ShapeFrames frames(int(shapes.size()));
        QRectF all;
        for (const QRectF& place : collage.places)
            all |= place;
        // Keeps the former left edge where the collage is narrow enough. In a room from 50 to 910,
        // a collage 830 wide that should start at 120 starts at 80 instead, to end at the room's
        // edge.
        const double way = std::max(room.left(), std::min(start, room.right() - all.width())) - all.left();
        all.translate(way, 0);
        for (size_t i = 0; i < collage.places.size(); ++i)
            frames[photos.numbers[i]] = collage.places[i].translated(way, 0);
        // Starts at the left edge of the moved collage, so it has to come after the shift. The
        // margins are added as the frame is larger than its words.
        if (photos.text >= 0)
            frames[photos.text] = QRectF(all.left(), all.bottom() + gap, room.right() - all.left(), words)
                                      .marginsAdded(marginsOf(*shapes[size_t(photos.text)]));
        found.push_back(frames);
    }
    return found;
}
