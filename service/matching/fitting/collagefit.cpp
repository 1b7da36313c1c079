/*
 * Puts the user's pictures into the frames of a collage and takes a layout in which each of them
 * keeps enough. fitCollage() orders the pictures, takes their sizes, has candidatesFor() list the
 * layouts and tries these in turn; position i in the order, the sizes and the frames is the same
 * picture throughout. Templates serve when photos may be cut, else a named pattern or free
 * layouts. bestCollage() needs no slide, only sizes, and falls back to whole pictures.
 */
#include "service/matching/fitting/collagefit.h"

#include "service/matching/fitting/objectfit.h"
#include "service/package/geometry.h"

namespace
{

constexpr double leastFilled = 0.45;  // of its frame, by a picture that isn't cut
constexpr double mostUneven = 0.0025; // the sides of a frame are rounded

QSizeF turned(const SlideShape& picture, const QSizeF& size)
{
    return liesOnSide(picture) ? size.transposed() : size;
}

CollagePictures sizesOf(const SlideContent& content, const QVector<int>& pictures, bool areWhole)
{
    CollagePictures sizes;
    for (const int position : pictures) {
        const SlideShape& picture = content.shapes[position];
        const QSizeF size = turned(picture, areWhole ? wholeSizeOf(picture) : picture.box.size());
        sizes.push_back(CollageFrame::ofSize(size.width(), size.height()));
    }
    return sizes;
}

// By rows, unless they are a collage already.
QVector<int> inOrder(const SlideContent& content, QVector<int> pictures, bool keepsOrder)
{
    // Sorted first, so the order in which they were passed doesn't matter. collageReadingOrder()
    // gives positions in places, not shapes: {2, 0, 1} for the shapes {3, 5, 8} becomes {8, 3, 5}.
    std::sort(pictures.begin(), pictures.end());
    if (keepsOrder)
        return pictures;
    CollagePictures places;
    for (const int position : pictures) {
        const QRectF box = content.shapes[position].bounds();
        places.push_back({box.x(), box.y(), box.width(), box.height()});
    }
    QVector<int> ordered;
    for (const int position : collageReadingOrder(places))
        ordered += pictures[position];
    return ordered;
}

struct Candidate {
    CollageLayout layout;
    QString scheme;
};

QVector<Candidate> candidatesFor(const CollageWish& wish, const QSizeF& room, const CollagePictures& sizes)
{
    const CollageFrame area = CollageFrame::ofSize(room.width(), room.height());
    const QString count = QString::number(sizes.size()) + '-';
    QVector<Candidate> found;
    // A named pattern counts only when nothing is cut. Its layouts bear the wished scheme as it
    // is, so they return before the sieve below.
    if (!wish.crops && !wish.name.isEmpty()) {
        for (const CollageLayout& layout : collagePatternLayouts(area, wish.name.toStdString(), sizes).layouts)
            found += Candidate{layout, wish.schema};
        return found;
    }
    const CollageLayoutSet set = wish.crops ? collageTemplateLayouts(area, sizes) : collageFreeLayouts(area, sizes);
    for (const CollageLayout& layout : set.layouts) {
        // Layouts without a code are named by count and turn, such as 4-1 and 4-2 for four
        // pictures. That happens before the sieve, else the third would no longer be 4-3.
        const QString scheme =
            layout.code.empty() ? count + QString::number(found.size() + 1) : QString::fromStdString(layout.code);
        found += Candidate{layout, scheme};
    }
    if (!wish.schema.isEmpty())
        found.erase(
            std::remove_if(found.begin(), found.end(), [&](const Candidate& one) { return one.scheme != wish.schema; }),
            found.end());
    return found;
}

} // namespace

BestCollage bestCollage(const CollagePictures& photos, const QSizeF& room)
{
    const CollageFrame area = CollageFrame::ofSize(room.width(), room.height());
    for (const CollageLayout& layout : collageTemplateLayouts(area, photos).layouts) {
        const std::vector<CollageFrame> frames = collagePlaces(layout, area, collageSpacing);
        // With both ends given, std::equal also refuses a layout with more or fewer frames than
        // photos. A photo of 3:2 in a frame of 2:1 gives 1.33, and the inverse, 0.75, is the part
        // that stays.
        const bool fits =
            std::equal(frames.begin(), frames.end(), photos.begin(), photos.end(), [](auto& frame, auto& photo) {
                const double ratio = frame.width / frame.height / (photo.width / photo.height);
                return std::min(ratio, 1 / ratio) >= leastKeptOfPhoto;
            });
        if (fits)
            return {layout, false};
    }
    const CollageLayoutSet whole = collageFreeLayouts(area, photos);
    return whole.layouts.empty() ? BestCollage() : BestCollage{whole.layouts.front(), true};
}

// objects is written only when a layout is found; after a failure it still holds what the caller
// had in it.
std::optional<PlannedCollage> fitCollage(const SlideContent& content, const Reading& reading, const Place& place,
                                         const Stage& stage, QVector<PlannedObject>& objects)
{
    const CollageWish& wish = stage.collage;
    QVector<int> pictures;
    for (const SlideObject& object : reading.objects)
        pictures += object.shapes.first();
    const QVector<int> ordered = inOrder(content, pictures, wish.keepsOrder);
    const CollagePictures sizes = sizesOf(content, ordered, !wish.crops);
    const QRectF& room = place.box;

    // Whoever has chosen the layout has seen it, in about this size.
    const double leastSide = collageLeastSide * content.scale() * (wish.schema.isEmpty() ? 1 : 0.6);
    int rank = 0;
    for (const Candidate& candidate : candidatesFor(wish, room.size(), sizes)) {
        const std::vector<CollageFrame> frames =
            collagePlaces(candidate.layout, {room.x(), room.y(), room.width(), room.height()}, collageSpacing);
        QVector<PlannedObject> planned;
        bool fits = frames.size() == sizes.size();
        for (int i = 0; fits && i < ordered.size(); ++i) {
            const QRectF frame(frames[i].x, frames[i].y, frames[i].width, frames[i].height);
            const QSizeF size(sizes[i].width, sizes[i].height);
            const double ratio = frame.width() / frame.height() / (size.width() / size.height());
            const double kept = std::min(ratio, 1 / ratio);
            // pictures still has the order of reading.objects, since inOrder() sorts a copy, so
            // the position found here is that of the object.
            PlannedObject object{place, pictures.indexOf(ordered[i]), frame, false, {}};
            object.place.index = QString::number(i + 1);
            object.isWhole = !wish.crops;
            object.isCropped = wish.crops && stage.croppable.contains(ordered[i]);
            // A whole picture of 300 by 300 in a frame of 400 by 300 has kept = 0.75 and shrinks
            // to 300 by 300. It then fills just that part of the frame, so one number serves both
            // limits below.
            if (!object.isCropped && 1 - kept > mostUneven)
                object.box = centredIn(frame, size.scaled(frame.size(), Qt::KeepAspectRatio));
            const double least = !wish.schema.isEmpty() ? 0 : object.isCropped ? leastKeptOfPhoto : leastFilled;
            fits = kept >= least && std::min(object.box.width(), object.box.height()) >= leastSide;
            planned += object;
        }
        // rank grows only for layouts that fit, as the first test ends the condition for the
        // others: a wished rank of 2 skips two of these and takes the third.
        if (!fits || rank++ < (wish.schema.isEmpty() ? wish.rank : 0))
            continue;
        objects = planned;
        return PlannedCollage{!wish.crops, QString::fromStdString(candidate.layout.name), candidate.scheme, room};
    }
    return {};
}
