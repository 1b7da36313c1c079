/*
 * Finds photos that have a frame or a caption, and lays these parts around their photo again after
 * it has got a new place. On one slide the parts are recognised by position, size and order; from
 * the former slide to the new one they are followed by id, and the photo by its picture.
 * bringFramesAlong() pairs them up, bringAlong() works out the room for the whole group, and
 * moveTo() sets each part. When the group doesn't fit, the photo itself is made smaller too.
 */
#include "zenpando/beautify/apply/memory/covers/framed_photos.h"

#include "zenpando/beautify/apply/memory/grounds/page_shares.h"
#include "zenpando/beautify/apply/memory/moved_aside.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/shapes/page_art.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/document/slides/readable_texts.h"
#include "zenpando/theme/colour/engine/pictures/picture_papers.h"

#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The shapes stay with their slide; these are only pointers to them. framedPhotosOn() returns only
// entries with at least one frame or caption.
struct FramedPhoto {
    Shape* photo;
    std::vector<Shape*> frames; // from the back
    std::vector<Shape*> captions;
};

double areaOf(const QRectF& place)
{
    return place.width() * place.height();
}

// Turned photos are left out, as all the measuring here is done with upright rectangles.
bool isPhotoOnPage(Shape& shape)
{
    constexpr double smallest = 0.03, largest = 0.5; // of the page
    const double share = page_shares::shareOfPage(shape);
    return isShown(shape) && shape.rotation() == 0 && share > smallest && share < largest &&
           page_shares::pictureOf(shape.drawing());
}

// Paper behind the photo, which looks out on its sides, or a line around it. A card has room for more.
bool isFrameOf(const Shape& photo, Shape& shape)
{
    constexpr double largest = 1.8, mostly = 0.8, smallest = 0.9; // of the photo
    const QRectF place = photo.frame(), frame = seenFrame(shape);
    // In front of the photo only a shape without a fill can be a frame, since a filled one would
    // cover it.
    const bool isBehind = shape.zOrderPosition() < photo.zOrderPosition();
    // For a photo of 200 by 100, paper of 220 by 120 has 1.32 times its area and passes; a card of
    // 300 by 150 has 2.25 times and is too large. The overlap makes sure that the shape lies at
    // the photo and isn't just as big.
    return isShown(shape) && !shape.isPlaceholder() && !shape.drawing().hasText() && !shape.drawing().isPicture() &&
           !shape.drawing().isGroup() && (isBehind || !shape.fill()) && areaOf(frame) < largest * areaOf(place) &&
           areaOf(frame) > smallest * areaOf(place) && areaOf(frame & place) > mostly * areaOf(place);
}

// The first character speaks for the whole text.
float sizeOf(const Shape& text)
{
    return text.textFrame().textRange().characters(0, 1).font().size();
}

// Plain words close above or below the photo, with no others in its column, and clearly smaller than the title beside
// it.
std::vector<Shape*> captionsIn(const QRectF& column, _Slide& slide)
{
    constexpr double close = 24, reach = 2; // points
    constexpr float smaller = 0.7f;
    std::vector<Shape*> captions;
    float largestBeside = 0;
    for (Shape* shape : slide.shapes().range()) {
        if (!isShown(*shape) || !shape->drawing().hasText())
            continue;
        const QRectF words = shapeWordBounds(*shape);
        // Words wholly beside the column are no captions, but their size is what captions are
        // measured against.
        if (words.right() <= column.left() || words.left() >= column.right()) {
            largestBeside = std::max(largestBeside, sizeOf(*shape));
            continue;
        }
        // Positive when the words stand clear above or below, negative when they reach into the
        // column. For a column from 100 to 300 and words from 310 to 330, it is the larger of 10
        // and -230.
        const double gap = std::max(words.top() - column.bottom(), column.top() - words.bottom());
        // A single text in the column that doesn't fit the pattern drops all captions, not just
        // itself.
        if (shape->isPlaceholder() || !isPlainTextShape(shape) || words.left() < column.left() - reach ||
            words.right() > column.right() + reach || gap < -reach || gap > close)
            return {};
        captions.push_back(shape);
    }
    // Beside a text of size 40, a caption of 24 stays and one of 30 goes. With no text beside the
    // photo the limit is 0, so none is left.
    std::erase_if(captions, [&](const Shape* caption) { return sizeOf(*caption) > smaller * largestBeside; });
    return captions;
}

std::vector<FramedPhoto> framedPhotosOn(_Slide& slide)
{
    std::vector<FramedPhoto> found;
    for (Shape* photo : slide.shapes().range()) {
        if (!isPhotoOnPage(*photo))
            continue;
        FramedPhoto one{photo, {}, {}};
        QRectF column = photo->frame();
        for (Shape* shape : slide.shapes().range())
            if (shape != photo && isFrameOf(*photo, *shape)) {
                one.frames.push_back(shape);
                // The column has to include all frames before captions are looked for, as their
                // distance is measured from the outer edge of the paper.
                column |= shape->frame();
            }
        one.captions = captionsIn(column, slide);
        if (!one.frames.empty() || !one.captions.empty())
            found.push_back(std::move(one));
    }
    return found;
}

// The same picture may stand on the slide more than once.
Shape* samePhoto(const Shape& former, _Slide& now, const std::vector<Shape*>& taken)
{
    // Not null, since the former photo has passed isPhotoOnPage().
    const drawing::PictureAtomPtr picture = page_shares::pictureOf(former.drawing());
    std::vector<Shape*> photos = now.shapes().range().shapes();
    std::erase_if(photos, [&](Shape* shape) {
        const drawing::PictureAtomPtr other =
            isShown(*shape) && shape->rotation() == 0 ? page_shares::pictureOf(shape->drawing()) : nullptr;
        // Photos already given to another former one are out, so that two copies of a picture
        // don't end up sharing one.
        return !other || other->digest() != picture->digest() || std::ranges::find(taken, shape) != taken.end();
    });
    // The same id wins among equal pictures; failing that, the first of them is taken.
    const auto same = std::ranges::find(photos, former.id(), &Shape::id);
    return same != photos.end() ? *same : photos.empty() ? nullptr : photos.front();
}

struct Part {
    Shape* former;
    Shape* now;
};

std::vector<Part> partsOn(_Slide& now, const std::vector<Shape*>& former)
{
    std::vector<Part> parts;
    for (Shape* shape : former)
        if (Shape* same = now.shapes().findById(shape->id()); same && isShown(*same))
            parts.push_back({shape, same});
    return parts;
}

// Only words of other shapes are in the way, with 12 points around the place. Pictures and art are
// not tested. The page has to hold the place with the same gap.
bool isRoomFor(const QRectF& place, const std::vector<const Shape*>& own, _Slide& slide)
{
    constexpr double gap = 12; // points
    const QRectF around = place.adjusted(-gap, -gap, gap, gap);
    return QRectF({}, slide.size()).contains(around) &&
           std::ranges::none_of(slide.shapes().range(), [&](const Shape* shape) {
               return std::ranges::find(own, shape) == own.end() && isShown(*shape) && shape->drawing().hasText() &&
                      shapeWordBounds(*shape).intersects(around);
           });
}

bool areSame(const QRectF& one, const QRectF& other)
{
    constexpr double same = 0.5; // points
    return (one.topLeft() - other.topLeft()).manhattanLength() < same && std::abs(one.width() - other.width()) < same &&
           std::abs(one.height() - other.height()) < same;
}

HRESULT moveTo(const QRectF& place, const Part& part, Shape& photo, const Shape& formerPhoto)
{
    const HRESULT code = areSame(part.now->frame(), place) ? S_OK : moveAside(*part.now, place);
    // A part that has changed sides relative to the photo is set to the photo's position in the
    // order, so that paper doesn't come to cover it. One on the right side is left alone.
    const bool wasBehind = part.former->zOrderPosition() < formerPhoto.zOrderPosition();
    const bool isBehind = part.now->zOrderPosition() < photo.zOrderPosition();
    return failed(code) || wasBehind == isBehind ? code : part.now->setZOrderPosition(photo.zOrderPosition());
}

// A light card that either look has laid below the photo is no part of it.
HRESULT bringAlong(const FramedPhoto& before, Shape& photo, const std::vector<Part>& parts)
{
    _Slide& slide = static_cast<_Slide&>(photo.page());
    const QRectF former = theme_color::frameWithoutPaper(*before.photo), place = theme_color::frameWithoutPaper(photo);
    QRectF all = former;
    std::vector<const Shape*> own{&photo};
    for (const Part& part : parts) {
        all |= part.former->frame();
        own.push_back(part.now);
    }
    // The whole group follows the photo's change in place and size: a caption 30 below a photo
    // that has doubled would come to lie 60 below it.
    QRectF room = mapRectBetweenFrames(all, place, former);
    // A photo that has stayed in place needs no such test, as its parts return to where they were.
    if (!areSame(place, former) && !isRoomFor(room, own, slide)) {
        // Without room around the photo, the group goes into the photo's own new place, keeping
        // its proportions. A group of 200 by 250 in a place of 200 by 200 becomes 160 by 200,
        // centred.
        room = QRectF({}, all.size().scaled(place.size(), Qt::KeepAspectRatio));
        room.moveCenter(place.center());
        if (const HRESULT code =
                photo.setFrame(mapRectBetweenFrames(photo.frame(), mapRectBetweenFrames(former, room, all), place));
            failed(code))
            return code;
    }
    // Parts are mapped from their former frames, not their present ones, so whatever the new look
    // did to them has no effect.
    for (const Part& part : parts)
        if (const HRESULT code =
                moveTo(mapRectBetweenFrames(part.former->frame(), room, all), part, photo, *before.photo);
            failed(code))
            return code;
    return S_OK;
}

} // namespace

// The photos themselves aren't in the list. A caption that stands close to two photos, above one
// and below the other, can be in it twice.
std::vector<Shape*> framesAndCaptionsOn(_Slide& slide)
{
    std::vector<Shape*> parts;
    for (const FramedPhoto& one : framedPhotosOn(slide)) {
        parts.insert(parts.end(), one.frames.begin(), one.frames.end());
        parts.insert(parts.end(), one.captions.begin(), one.captions.end());
    }
    return parts;
}

HRESULT bringFramesAlong(_Slide& former, _Slide& now)
{
    std::vector<Shape*> taken;
    for (const FramedPhoto& before : framedPhotosOn(former)) {
        Shape* photo = samePhoto(*before.photo, now, taken);
        std::vector<Part> parts = partsOn(now, before.frames);
        const std::vector<Part> captions = partsOn(now, before.captions);
        parts.insert(parts.end(), captions.begin(), captions.end());
        // A photo that has gone, or one that has lost all its parts, is passed over and is no
        // failure.
        if (!photo || parts.empty())
            continue;
        // Recorded only once it is used, so a photo without parts stays available for the next
        // former one.
        taken.push_back(photo);
        HRESULT code = bringAlong(before, *photo, parts);
        std::vector<Shape*> words;
        std::ranges::transform(captions, std::back_inserter(words), &Part::now);
        // Only captions are passed on, as frames hold no words.
        if (!failed(code) && !words.empty())
            code = keepNewTextsReadable(now, ShapeRange(words));
        // Photos handled before a failure keep their changes; nothing is undone here.
        if (failed(code))
            return code;
    }
    return S_OK;
}
