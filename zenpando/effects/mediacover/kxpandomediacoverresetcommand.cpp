/*
 * Gives the selected video its film's first frame as cover and undoes cropping and distortion. A
 * click ends a running preview, then sets the cover and refits the frame within one step, so a
 * single undo takes back both. Success is reported as an event, failure shows a warning.
 */
#include "zenpando/effects/mediacover/kxpandomediacoverresetcommand.h"

#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/pictures/picture_crops.h"
#include "zenpando/effects/mediacover/kxbeautifymediacover.h"
#include "zenpando/effects/mediacover/selected_video.h"
#include "zenpando/web/utils/telemetry.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/klitetoastwidget.h"

namespace
{

const KCommandFactoryItem<KxPandoMediaCoverResetCommand, KxMainWindow> item("KxPandoMediaCoverResetCommand");

// The whole film in the middle of the place that the video had.
HRESULT fitInto(Shape& video, const QRectF& place)
{
    const HRESULT code = BEAUTIFYDOCUMENT::resetMediaPicture(&video, true);
    if (failed(code))
        return code;
    // The proportions that the shape has after the reset are kept. A film of 480 by 270 in a place
    // of 200 by 200 becomes 200 by 112.5 around the same centre.
    QRectF frame(QPointF(), video.frame().size().scaled(place.size(), Qt::KeepAspectRatio));
    frame.moveCenter(place.center());
    return video.setFrame(frame);
}

} // namespace

void KxPandoMediaCoverResetCommand::update()
{
    const bool fits = selectedVideo(mainWindow());
    setVisible(fits);
    setEnabled(fits && BEAUTIFYDOCUMENT::isActivePresentationEditable());
}

void KxPandoMediaCoverResetCommand::onTriggered()
{
    Shape* video = selectedVideo(mainWindow());
    if (!video)
        return;
    // Copied first, because the reset may change the frame it is taken from.
    const QRectF place = video->frame();
    KxBeautifyMediaCover* covers = ZenPandoManager::instance()->getBeautifyMediaCover();
    // Ends before the step, which would otherwise start from the previewed style instead of the
    // video's own.
    covers->exitPreviewStyle();
    const HRESULT code = BEAUTIFYDOCUMENT::inStep(
        video->presentation(), ovrt::kCachedTr("zenpando_translate", "reset meidia", "ZenPando_ResetMeidia"), [&] {
            // If the first frame can't be set, the frame of the shape isn't touched.
            const HRESULT done = covers->setCoverFrame(KxBeautifyMediaCover::FirstFrame, video);
            return failed(done) ? done : fitInto(*video, place);
        });
    if (succeeded(code))
        return postEventWithPluginVersion(QStringLiteral("zq_videocover_reset"));
    auto* notice = new KLiteToastWidget(mainWindow());
    notice->setMessageType(KLiteToastWidget::Warning);
    notice->setText(ovrt::kCachedTr("zenpando_translate", "The video's first picture can't be read"));
    notice->show(mainWindow());
}
