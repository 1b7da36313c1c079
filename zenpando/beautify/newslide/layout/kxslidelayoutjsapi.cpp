/*
 * Offers a web page other arrangements of a slide's own shapes, draws previews of them and applies
 * the chosen one. The frames go to the page as plain lists and come back the same way, so they are
 * matched with the shapes anew on each call. A preview changes a temporary copy, whereas applying
 * changes the slide itself or a duplicate of it. Both run as an IntelligentLayout step.
 */
#include "zenpando/beautify/newslide/layout/kxslidelayoutjsapi.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shaperange.h"
#include "host/document/slide.h"
#include "zenpando/beautify/apply/layout/arrangement.h"
#include "zenpando/beautify/apply/rearranging/rearranging.h"
#include "zenpando/beautify/newslide/layout/konlinechangelayoutdataservice.h"
#include "zenpando/beautify/pageapi/slide_replacement.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/designs/presentation_files.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Each shape's id, and its frame and columns if it moves: the slide may have others by the time the page sends them
// back.
QVariantList toPage(_Slide& slide, const ShapeFrames& frames)
{
    // Frames and shapes are paired by index, so the slide must still have the shapes, in the same
    // order, for which the frames were made. A shape that stays gives [7], one that moves [7, 60,
    // 160, 400, 120, 1].
    QVariantList places;
    const std::vector<Shape*> shapes = slide.shapes().range().shapes();
    for (int i = 0; i < frames.size(); ++i) {
        QVariantList place{shapes[size_t(i)]->id()};
        if (const ShapeFrame& frame = frames[i]; !frame.isNull())
            place << frame.left() << frame.top() << frame.width() << frame.height() << frame.columns;
        // Wrapped in a QVariant, the list is added as one nested element; appended bare, its
        // values could be spliced into the outer list.
        places.append(QVariant(place));
    }
    return places;
}

// None when a shape that moves is missing. Several shapes of a file may have one id; their order tells them apart.
ShapeFrames fromPage(_Slide& slide, const QVariant& given)
{
    // An id, four sides and the columns make six values; an entry with the id alone stands for a
    // shape that stays.
    const auto moves = [](const QVariant& place) { return place.toList().size() == 6; };
    QVariantList places = given.toList();
    if (std::ranges::none_of(places, moves))
        return {};
    ShapeFrames frames;
    for (const Shape* shape : slide.shapes().range()) {
        const auto place = std::ranges::find_if(
            places, [&](const QVariant& one) { return one.toList().value(0).toInt() == shape->id(); });
        const QVariantList sides = place == places.end() ? QVariantList() : place->toList().mid(1);
        // Without the id, five values remain. Columns from the page are kept within 0 to 2, so 7
        // becomes 2. A shape that the page doesn't name gets a null frame, which keeps the result
        // as long as the slide's list of shapes.
        frames.append(sides.size() == 5 ? ShapeFrame({sides[0].toDouble(), sides[1].toDouble(), sides[2].toDouble(),
                                                      sides[3].toDouble()},
                                                     std::clamp(sides[4].toInt(), 0, 2))
                                        : ShapeFrame());
        // Each entry serves one shape. With two shapes of id 4, the first takes the first entry
        // and the second finds the next.
        if (place != places.end())
            places.erase(place);
    }
    // A moving entry still left here has found no shape, so the whole arrangement is dropped
    // instead of being applied in part. Leftover entries of shapes that stay don't matter.
    return std::ranges::none_of(places, moves) ? frames : ShapeFrames();
}

KOnlineChangeLayoutDataService& layouts()
{
    return *ZenPandoManager::instance()->getOnlineChangeLayoutDataService();
}

} // namespace

void KxSlideLayoutJsApi::getRearrangements(KxWebViewJSContext& context)
{
    layouts().forgetPairs();
    QVariantList all;
    if (_Slide* slide = getActivePresentationSlide(getRelatedSlideIndex()))
        for (const ShapeFrames& frames : rearrangementsOf(*slide))
            all.append(QVariant(toPage(*slide, frames)));
    setResult(context, QVariant(all));
}

void KxSlideLayoutJsApi::getRearrangedPreviewThumb(KxWebViewJSContext& context)
{
    _Slide* slide = layouts().offeredSlide(getActivePresentationSlide(getRelatedSlideIndex()));
    const std::unique_ptr<_Presentation> copy = slide ? createPresentationOfSlides(SlideRange({slide})) : nullptr;
    // Matched against the slide in the deck but applied to the copy, whose shapes have to come in
    // the same order.
    const ShapeFrames frames = slide ? fromPage(*slide, context.getValue("frames")) : ShapeFrames();
    const bool isDone = copy && succeeded(inStep(*copy, Step::IntelligentLayout,
                                                 [&] { return rearrange(*copy->slides().item(1), frames); }));
    context.setResult(isDone
                          ? takePictureAddress(exportSlideRangeThumbnail(copy->slides().range(1), pictureSize(context)))
                          : QString());
}

void KxSlideLayoutJsApi::rearrangeSlide(KxWebViewJSContext& context)
{
    _Slide* slide = getActivePresentationSlide(getRelatedSlideIndex());
    if (!slide)
        return context.setResult(false);
    // Comes before the frames are matched and the slide is duplicated, so that both start from the
    // settled slide.
    settlePendingEdits(*slide);
    const bool addsSlide = context.getValue("addSlide").toBool();
    const auto apply = [&] {
        // Read inside the change, not ahead of it, so that the ids are matched with the shapes as
        // they are when the change runs.
        const ShapeFrames frames = fromPage(*slide, context.getValue("frames"));
        _Slide* changed = addsSlide ? slide->duplicate() : slide;
        if (!changed)
            return E_FAIL;
        // Has to be taken before the shapes move, as noteSizes compares against it afterwards.
        const Arrangement former(*changed);
        HRESULT done = rearrange(*changed, frames);
        if (succeeded(done))
            done = former.noteSizes(*changed);
        return succeeded(done) ? changed->select() : done;
    };
    const auto change = [&] { return inStep(slide->presentation(), Step::IntelligentLayout, apply); };
    // A duplicate leaves the slide as it was, so it takes no turn with earlier layouts. The answer
    // is true only if selecting the changed slide succeeds, too.
    context.setResult(succeeded(addsSlide ? change() : layouts().changeInTurn(*slide, change)));
}
