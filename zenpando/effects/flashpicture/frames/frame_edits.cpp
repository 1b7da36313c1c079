/*
 * Adding, deleting and setting aside work at the end of carousel.frames: a new frame is copied,
 * filled, appended and laid out, and a picture that is to go is first moved into the last frame,
 * which then leaves. Two numberings run side by side, the index in carousel.frames and the place
 * in the show; playedFrames links them, and orderForShow turns a wanted show into an order for
 * arrangeFramePictures. Adding and deleting read the settings first, call keepOneRound before they
 * touch the timeline, and end with finishEdit. After a failed HRESULT the steps that follow are
 * skipped.
 */
#include "zenpando/effects/flashpicture/frames/frame_edits.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"
#include "zenpando/effects/flashpicture/frames/carousel_show.h"
#include "zenpando/effects/flashpicture/frames/flash_tags.h"
#include "zenpando/effects/flashpicture/frames/frame_boxes.h"
#include "zenpando/effects/flashpicture/frames/frame_pictures.h"

#include "host/document/shape.h"
#include "host/document/shapelinks.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"

#include <QRegularExpression>

#include <algorithm>
#include <functional>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// The picture comes first and the related shapes keep their order, so one index means the same
// part in two frames. stackFrame pairs shapes by it, and duplicateFirstFrame takes the front one
// as the new picture. The list is never empty, which heightsOf needs.
DrawingShapes shapesOf(const FlashPictureFrame& frame)
{
    DrawingShapes shapes{frame.pictureShape};
    shapes.insert(shapes.end(), frame.relatedShapes.begin(), frame.relatedShapes.end());
    return shapes;
}

std::pair<int, int> heightsOf(const FlashPictureFrame& frame)
{
    const DrawingShapes shapes = shapesOf(frame);
    const auto [lowest, highest] = std::minmax_element(shapes.begin(), shapes.end(), [](auto* a, auto* b) {
        return a->api().zOrderPosition() < b->api().zOrderPosition();
    });
    return {(*lowest)->api().zOrderPosition(), (*highest)->api().zOrderPosition()};
}

HRESULT putAbove(drawing::AbstractShape& shape, const drawing::AbstractShape& below)
{
    return shape.api().setZOrderPosition(below.api().zOrderPosition() + 1);
}

// Where each frame lies on the whole of the one before, so does the new one. Else pictures lie above pictures, and what
// belongs to them above its likes.
HRESULT stackFrame(const FlashPictureFrame& added, const FlashPictureFrames& others)
{
    const FlashPictureFrame& last = others.last();
    const DrawingShapes models = shapesOf(last);
    const DrawingShapes shapes = shapesOf(added);
    const size_t count = std::min(models.size(), shapes.size());
    // With frames at heights 1, 2 and 3, 4 the last one's lowest (3) is above the highest before
    // it (2), so they are layers. With 1, 3 and 2, 4 they interlock, and each new shape goes right
    // above its model. A single frame tells nothing and counts as no layer.
    const bool areLayers = others.size() > 1 && heightsOf(last).first > heightsOf(others[others.size() - 2]).second;
    if (!areLayers) {
        for (size_t i = 0; i < count; ++i)
            if (const HRESULT code = putAbove(*shapes[i], *models[i]); failed(code))
                return code;
        return S_OK;
    }
    // Indices are sorted, not shapes, so that models and copies stay paired. The new frame starts
    // above the top shape of the last one and repeats its inner order from the bottom: models at 3
    // and 4 give 5 and 6.
    std::vector<size_t> order(count);
    for (size_t i = 0; i < count; ++i)
        order[i] = i;
    std::sort(order.begin(), order.end(), [&](size_t a, size_t b) {
        return models[a]->api().zOrderPosition() < models[b]->api().zOrderPosition();
    });
    const drawing::AbstractShape* below = models[order.back()];
    for (const size_t i : order) {
        if (const HRESULT code = putAbove(*shapes[i], *below); failed(code))
            return code;
        below = shapes[i];
    }
    return S_OK;
}

// "Frame 1" becomes "Frame 4" where there are three.
QString nameAfter(const QString& name, int count)
{
    static const QRegularExpression ownNumber(QStringLiteral("\\d+$"));
    const QString number = ownNumber.match(name).captured();
    return name.chopped(number.size()) + (number.isEmpty() ? QString() : QString::number(number.toInt() + count));
}

// Without effects, and with a picture that is still the first one's.
HRESULT duplicateFirstFrame(const Carousel& carousel, FlashPictureFrame* out)
{
    DrawingShapes copies;
    for (drawing::AbstractShape* shape : shapesOf(carousel.frames.first())) {
        Shape* copy = shape->api().duplicate();
        if (!copy || failed(removeLinkAndDescription(*copy)) ||
            failed(copy->setName(nameAfter(shape->api().name(), carousel.frames.size()))))
            return E_FAIL;
        copies.push_back(&copy->drawing());
    }
    out->pictureShape = copies.front();
    out->relatedShapes.assign(copies.begin() + 1, copies.end());
    // The new frame isn't in carousel.frames yet, so the last one that stackFrame sees is its
    // predecessor. If it were appended before, it would be compared with itself.
    const HRESULT code = removeShapesEffectsFromSlide(carousel.slide, copies);
    return failed(code) ? code : stackFrame(*out, carousel.frames);
}

// Which frame shows now what a frame is to show, when the pictures are to come in this order; the places count in the
// present show.
QVector<int> orderForShow(const Carousel& carousel, const QVector<int>& wanted, const QVector<int>& played)
{
    const QVector<int> places = playedFrames(carousel.layout, carousel.frames.size());
    QVector<int> order(places.size());
    // Say the places are 2, 0, 1 and the pictures are to come as 0, 1, 2 of a show that played 0,
    // 1, 2. Then order[2] = 0, order[0] = 1 and order[1] = 2, which makes 1, 2, 0.
    for (int i = 0; i < places.size(); ++i)
        order[places[i]] = played[wanted[i]];
    return order;
}

QVector<int> numbersBelow(int count)
{
    QVector<int> numbers;
    for (int i = 0; i < count; ++i)
        numbers.append(i);
    return numbers;
}

using ShowIn = std::function<HRESULT(const FlashPictureFrame&)>;

// The new frame is the last of the list. In a strip the others have moved on, and so their pictures change places until
// all come in the same order as before, and the new one after them.
HRESULT appendFrame(Carousel& carousel, const ShowIn& show)
{
    const int count = carousel.frames.size();
    // Read before the list grows and the layout may turn into a Pair. Afterwards playedFrames
    // would answer for the new show, and the order that is to be kept would be lost.
    QVector<int> played = playedFrames(carousel.layout, count);
    FlashPictureFrame added;
    HRESULT code = duplicateFirstFrame(carousel, &added);
    if (succeeded(code))
        code = show(added);
    if (failed(code))
        return code;
    // The picture is already in, so a failure up to here leaves list and layout as they were.
    // applyFrameLayout takes the last of the list for the new one, and orderForShow reads the
    // layout, so both have to be set first.
    carousel.frames.append(added);
    if (count == 1) // of whatever layout it was
        carousel.layout = FlashLayout::Pair;
    code = applyFrameLayout(carousel);
    played.append(count);
    if (succeeded(code))
        code = arrangeFramePictures(carousel, orderForShow(carousel, numbersBelow(count + 1), played));
    return failed(code) ? code : playLastFrame(carousel);
}

// In the show and in the room that it takes. Its picture is there still.
HRESULT leaveOutLastFrame(Carousel& carousel)
{
    // The frame must still be the last of the list here, as these steps take it for the one that
    // goes; the callers take it off afterwards. Its related shapes are removed only when the
    // others have closed up. The pointers to them are dropped even after a failure.
    HRESULT code = relayoutRelatedShapesAfterDelete(carousel);
    if (succeeded(code))
        code = compactPictureGeometry(carousel);
    if (succeeded(code))
        code = stopBeforeLastFrame(carousel);
    for (drawing::AbstractShape* shape : carousel.frames.last().relatedShapes)
        if (succeeded(code))
            code = shape->api().remove();
    carousel.frames.last().relatedShapes.clear();
    return code;
}

HRESULT setSparesAside(Carousel& carousel, int filled)
{
    HRESULT code = carousel.frames.size() > filled ? keepOneRound(carousel) : S_OK;
    // Frames are taken from the back and put at the front of the spares, which so keep their
    // order: of five frames with two filled, 4, 3 and 2 go in turn and the spares begin 2, 3, 4.
    // After a failure the frame has still changed lists, and the loop ends.
    while (succeeded(code) && carousel.frames.size() > filled) {
        code = leaveOutLastFrame(carousel);
        const FlashPictureFrame spare = carousel.frames.takeLast();
        if (succeeded(code))
            code = removeShapesEffectsFromSlide(carousel.slide, {spare.pictureShape});
        if (succeeded(code))
            code = spare.pictureShape->api().setVisible(false);
        carousel.spares.prepend(spare);
    }
    return code;
}

// To be called when the list is final, so that numbers and settings reach the new frames too. The
// layout is written again because appendFrame may have made a Pair of a single frame.
HRESULT finishEdit(const Carousel& carousel, const FlashSettings& settings)
{
    HRESULT code = numberFrames(carousel);
    if (succeeded(code))
        code = applyFlashSettings(carousel, settings);
    return failed(code) ? code : carousel.slide->tags().add(FlashTag::layout, QString::number(int(carousel.layout)));
}

} // namespace

HRESULT addFlashPictures(Carousel& carousel, const std::vector<drawing::PictureAtomPtr>& pictures)
{
    // Has to come before keepOneRound and the new effects, which change the timeline; finishEdit
    // then puts the same settings on all frames.
    const FlashSettings settings = readFlashSettings(carousel);
    HRESULT code = keepOneRound(carousel);
    for (const drawing::PictureAtomPtr& picture : pictures)
        if (succeeded(code))
            code = appendFrame(carousel, [&](const FlashPictureFrame& frame) { return showPicture(frame, picture); });
    return failed(code) ? code : finishEdit(carousel, settings);
}

HRESULT deleteFlashPicture(Carousel& carousel, int frame)
{
    const int count = carousel.frames.size();
    if (count < 2 || frame < 0 || frame >= count)
        return E_INVALIDARG;
    const FlashSettings settings = readFlashSettings(carousel);
    const QVector<int> played = playedFrames(carousel.layout, count);

    // The last frame takes the picture that is to go, the others those that stay, as they will be shown then.
    QVector<int> order(count, frame);
    // Of three frames played as 0, 1, 2, number 1 is to go. The order starts as 1, 1, 1, and 0 and
    // 2 stay. If two frames play as 0, 1, it becomes 0, 2, 1, so the last frame ends up with
    // picture 1. The places are asked for one frame fewer, since that is the show that remains.
    QVector<int> staying = played;
    staying.removeOne(frame);
    const QVector<int> places = playedFrames(carousel.layout, count - 1);
    for (int i = 0; i < places.size(); ++i)
        order[places[i]] = staying[i];

    HRESULT code = keepOneRound(carousel);
    if (succeeded(code))
        code = arrangeFramePictures(carousel, order);
    if (succeeded(code))
        code = leaveOutLastFrame(carousel);
    if (succeeded(code))
        code = carousel.frames.last().pictureShape->api().remove();
    carousel.frames.removeLast();
    return failed(code) ? code : finishEdit(carousel, settings);
}

HRESULT deleteSpareFrame(Carousel& carousel, int spare)
{
    if (spare < 0 || spare >= carousel.spares.size())
        return E_INVALIDARG;
    return carousel.spares.takeAt(spare).pictureShape->api().remove();
}

HRESULT removeFrameCompanions(drawing::AbstractShape& picture)
{
    const Carousel carousel = readCarousel(querySlideInterface(&picture.api()));
    const auto frame = std::ranges::find(carousel.frames, &picture, &FlashPictureFrame::pictureShape);
    // S_FALSE, with nothing changed, for a shape that isn't the picture of a frame in the show,
    // such as a related shape.
    if (frame == carousel.frames.end())
        return S_FALSE;
    DrawingShapes gone = frame->relatedShapes;
    const ShapeRange selected = getSelectionShapeRange();
    Carousel left = carousel;
    // Other selected frames count as gone too, since the same deletion takes them. Otherwise, with
    // all of them selected, the spares would stay behind. The picture itself isn't put among the
    // shapes to remove here: the user's own deletion takes it.
    left.frames.erase(std::remove_if(left.frames.begin(), left.frames.end(),
                                     [&](const FlashPictureFrame& one) {
                                         Shape* shape = &one.pictureShape->api();
                                         return one.pictureShape == &picture ||
                                                std::ranges::find(selected, shape) != selected.end();
                                     }),
                      left.frames.end());
    for (const FlashPictureFrame& spare : left.isEmpty() ? carousel.spares : FlashPictureFrames())
        gone.push_back(spare.pictureShape);
    for (drawing::AbstractShape* shape : gone)
        if (const HRESULT code = shape->isFree() ? S_OK : shape->api().remove(); failed(code))
            return code;
    return left.isEmpty() ? S_OK : openOnFirstPicture(left);
}

HRESULT moveFlashPicture(const Carousel& carousel, int from, int to)
{
    const int count = carousel.frames.size();
    if (from < 0 || to < 0 || from >= count || to >= count)
        return E_INVALIDARG;
    // With four pictures, from 0 to 2 gives 1, 2, 0, 3. Where both places are the same, each frame
    // is told to keep its own picture and nothing is swapped.
    QVector<int> wanted = numbersBelow(count);
    wanted.move(from, to);
    const QVector<int> played = playedFrames(carousel.layout, count);
    const HRESULT code = arrangeFramePictures(carousel, orderForShow(carousel, wanted, played));
    return failed(code) ? code : numberFrames(carousel);
}

HRESULT fillFramesWithPictures(Carousel& carousel, const DrawingShapes& pictures)
{
    const size_t fewest = isStrip(carousel.layout) ? 2 : 1; // a single picture makes no strip
    // Five frames and three pictures leave two spares; three frames and five pictures fill three
    // and append two. The places are read only after this, because they depend on how many frames
    // are left. Without pictures nothing is set aside or filled.
    HRESULT code = pictures.size() < fewest ? S_OK : setSparesAside(carousel, int(pictures.size()));
    const QVector<int> places = playedFrames(carousel.layout, carousel.frames.size());
    const size_t fitting = std::min(pictures.size(), size_t(places.size()));
    for (size_t i = 0; succeeded(code) && i < fitting; ++i)
        code = showPictureOf(carousel.frames[places[int(i)]], *pictures[i]);
    for (size_t i = fitting; succeeded(code) && i < pictures.size(); ++i)
        code =
            appendFrame(carousel, [&](const FlashPictureFrame& frame) { return showPictureOf(frame, *pictures[i]); });
    return failed(code) ? code : numberFrames(carousel);
}
