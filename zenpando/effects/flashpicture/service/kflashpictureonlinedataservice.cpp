/*
 * Answers the carousel page's questions and carries out its changes on the current slide. No
 * carousel is kept between calls: each question and each edit reads it from the slide again. The
 * user's changes pass through edit(), which ends typing, reads the carousel and runs the given
 * function as one named step. The setters for mode, rate and times change the effects first and
 * tag the frames with the new value only if that worked. setConfigStatus() writes its tag without
 * such a step.
 */
#include "zenpando/effects/flashpicture/service/kflashpictureonlinedataservice.h"

#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/slides/view_access.h"
#include "zenpando/effects/flashpicture/frames/flash_tags.h"
#include "zenpando/effects/flashpicture/frames/frame_edits.h"
#include "zenpando/effects/flashpicture/frames/frame_pictures.h"
#include "zenpando/web/utils/file_dialogs.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/drawing/abstractshape.h"
#include "host/runtime/language.h"

#include <QScopedValueRollback>

using namespace BEAUTIFYDOCUMENT;

namespace
{

bool playAfter(bool isChanged)
{
    // The argument is a finished edit, so its step is closed before the view is refreshed. A
    // failed one leaves the view alone.
    if (isChanged)
        refreshActiveView();
    return isChanged;
}

} // namespace

KFlashPictureOnlineDataService* ZenPandoManager::getFlashPictureOnlineDataService()
{
    return service<KFlashPictureOnlineDataService>([] { return new KFlashPictureOnlineDataService; });
}

Carousel KFlashPictureOnlineDataService::loadFlashPictures() const
{
    return readCarousel(getCurrentSlide());
}

int KFlashPictureOnlineDataService::detectLayoutType() const
{
    _Slide* slide = getCurrentSlide();
    // -1 stands for no slide.
    return slide ? findCarouselRoom(*slide).listType() : -1;
}

FlashSettings KFlashPictureOnlineDataService::settings() const
{
    return readFlashSettings(loadFlashPictures());
}

bool KFlashPictureOnlineDataService::configStatus() const
{
    return readConfigStatus(loadFlashPictures());
}

// --- edits ---

bool KFlashPictureOnlineDataService::edit(const char* context, const char* text, const char* id,
                                          const std::function<HRESULT(Carousel&)>& change)
{
    _Presentation* presentation = getActivePresentation();
    if (!presentation || presentation->editFlag() == 0)
        return false;
    sendRightPressToMainWindow(); // a text that is being typed is another step
    // Asked after the press, when the typed text is no longer in the way.
    if (!presentation->transactionTool().readyForUser())
        return false;
    Carousel carousel = loadFlashPictures(); // not that of a trial, which has ended now
    if (carousel.isEmpty())
        return false;
    // Holds while the change deletes shapes, and goes back to the former value on every way out.
    const QScopedValueRollback<bool> busy(m_isBusy, true);
    const HRESULT code = inStep(*presentation, ovrt::kCachedTr(context, text, id), [&] { return change(carousel); });
    // Done after a failure too, since the change may have got part of the way.
    refreshCurrentSlide();
    return succeeded(code);
}

bool KFlashPictureOnlineDataService::addPictures(const QString& pictureId)
{
    // Remembered because the current slide may be another one once the dialog has closed.
    const SlideReference slide(getCurrentSlide());
    const Carousel before = loadFlashPictures();
    const bool isKnown = frameWithId(before.frames + before.spares, pictureId) >= 0;
    // Checked before the dialog, so nobody picks files in vain. Without an id there must be room
    // for one more picture; with an id, it must belong to a shown or a spare frame.
    if (before.isEmpty() || (pictureId.isEmpty() ? before.count() >= mostFlashPictures : !isKnown))
        return false;

    const QStringList paths = showOpenPictureDialog(true).split(QLatin1Char('|'), Qt::SkipEmptyParts);
    std::vector<drawing::PictureAtomPtr> pictures;
    // All files are read before the step begins. One that can't be read refuses the whole choice,
    // and the slide stays as it is.
    for (const QString& path : paths) {
        drawing::PictureAtomPtr picture = drawing::PictureAtom::fromFile(path);
        if (!picture || picture->image().isNull())
            return false;
        pictures.push_back(std::move(picture));
    }
    // No chosen file ends here too, so pictures.front() below has something to give.
    if (pictures.empty() || !slide.slide() || slide.slide() != getCurrentSlide())
        return false;

    return edit("pando_pandouil", "Add Flash Picture", "PndAddFlashPicture", [&](Carousel& carousel) {
        // The id is looked up again, because edit() has read the carousel anew since the check
        // above. A shown frame takes the first file, and further ones are ignored.
        if (const int frame = frameWithId(carousel.frames, pictureId); frame >= 0)
            return showPicture(carousel.frames[frame], pictures.front());
        if (!pictureId.isEmpty()) // the new picture comes after the others, where the spare one was to come
            if (const HRESULT code = deleteSpareFrame(carousel, frameWithId(carousel.spares, pictureId)); failed(code))
                return code;
        // With room for three, five chosen files are cut to the first three. An id always stands
        // for a single picture.
        const int room = pictureId.isEmpty() ? mostFlashPictures - carousel.count() : 1;
        if (room < 1)
            return E_FAIL;
        pictures.resize(std::min(pictures.size(), size_t(room)));
        return addFlashPictures(carousel, pictures);
    });
}

bool KFlashPictureOnlineDataService::deletePicture(const QString& pictureId)
{
    return edit("pando_pandouil", "Delete Flash Picture", "PndDeleteFlashPicture", [&](Carousel& carousel) {
        // Spare frames are asked first, as they go by a way of their own. Any other id is looked
        // up among the shown ones.
        const int spare = frameWithId(carousel.spares, pictureId);
        return spare >= 0 ? deleteSpareFrame(carousel, spare)
                          : deleteFlashPicture(carousel, frameWithId(carousel.frames, pictureId));
    });
}

bool KFlashPictureOnlineDataService::changePictures(int source, int destination)
{
    return edit("zenpando_translate", "change flash picture", "ZenPando_ChangeFlashPicture", [&](Carousel& carousel) {
        const int last = carousel.frames.size(); // what is moved among the spare ones
        // A place behind the shown pictures but within count() becomes the last shown one. With 4
        // shown and a count of 6, 5 becomes 4, while 7 is passed on as it is.
        const int place = destination > carousel.count() ? destination : std::min(destination, last);
        // Places count from 1, frames from 0.
        return moveFlashPicture(carousel, source - 1, place - 1);
    });
}

// These three show at once what they do.
bool KFlashPictureOnlineDataService::setFlashMode(int mode)
{
    return playAfter(
        edit("zenpando_translate", "change flash mode", "ZenPando_ChangeFlashMode", [&](Carousel& carousel) {
            // The other settings are read from the carousel, so only the mode differs.
            FlashSettings settings = readFlashSettings(carousel);
            settings.mode = mode;
            const HRESULT code = setFlashSwitchMode(carousel, settings);
            return failed(code) ? code : tagFrames(carousel, FlashTag::mode, mode);
        }));
}

bool KFlashPictureOnlineDataService::setFlashRate(int rate)
{
    return playAfter(edit("pando_pandouil", "Switching Speed", "PndSwitchingSpeed", [&](Carousel& carousel) {
        // The refusal makes edit() answer false, and the view isn't refreshed.
        if (rate < 1 || rate > FlashSettings::most)
            return E_INVALIDARG;
        // The change goes from the old rate to the new one, so the old one has to be read before
        // setFrameRateTags() replaces it.
        const HRESULT code = changeFlashRate(carousel, readFlashSettings(carousel).rate, rate);
        return failed(code) ? code : setFrameRateTags(carousel, rate);
    }));
}

bool KFlashPictureOnlineDataService::setFlashTimes(int times)
{
    return playAfter(
        edit("zenpando_translate", "change flash time", "ZenPando_ChangeFlashTime", [&](Carousel& carousel) {
            if (times < 1 || times > FlashSettings::most)
                return E_INVALIDARG;
            FlashSettings settings = readFlashSettings(carousel);
            settings.times = times;
            // Gets the full settings with just the number of rounds replaced. The tag follows only
            // on success, so it doesn't name a number that the effects don't have.
            const HRESULT code = applyFlashSettings(carousel, settings);
            return failed(code) ? code : tagFrames(carousel, FlashTag::times, times);
        }));
}

bool KFlashPictureOnlineDataService::setConfigStatus(bool on)
{
    const Carousel carousel = loadFlashPictures();
    // No typing is ended and no view refreshed for this. Without a carousel the answer is false.
    return !carousel.isEmpty() && succeeded(tagFrames(carousel, FlashTag::configStatus, on ? 1 : 0));
}

HRESULT KFlashPictureOnlineDataService::refreshView()
{
    // If the press fails, the view is not refreshed and its code is returned.
    const HRESULT code = sendRightPressToMainWindow();
    return failed(code) ? code : refreshActiveView();
}

void KFlashPictureOnlineDataService::onShapeAboutToBeDeleted(int shapeId)
{
    // Only the carousel's pictures count; other shapes pass without a signal. Whether the service
    // itself is deleting isn't asked here, but isBusy() can tell a caller.
    for (const drawing::AbstractShape* picture : loadFlashPictures().pictures())
        if (picture->id() == shapeId) {
            emit showFlashPictureToolBarTips();
            return;
        }
}
