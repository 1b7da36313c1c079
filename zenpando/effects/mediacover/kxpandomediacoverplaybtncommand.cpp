/*
 * Turns the cover of the selected video on and off. The checked state and the direction of the
 * next click both come from a tag on the shape, so the command remembers nothing about it itself.
 * A click changes two tags within one step, then refreshes the presentation and reports the new
 * state.
 */
#include "zenpando/effects/mediacover/kxpandomediacoverplaybtncommand.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/effects/mediacover/cover_tags.h"
#include "zenpando/effects/mediacover/selected_video.h"
#include "zenpando/web/utils/zenbeautifyinfocoll.h"

#include "host/addons/mediacover.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"

namespace
{

const KCommandFactoryItem<KxPandoMediaCoverPlayBtnCommand, KxMainWindow> item("KxPandoMediaCoverPlayBtnCommand");

// The two tags are set or removed as a pair. If the first change fails, the second isn't tried and
// the step gets the failure.
HRESULT setCovered(Tags& tags, bool covered)
{
    const QString yes = QStringLiteral("1");
    const HRESULT code = covered ? tags.add(mediaCoverFlagTag, yes) : tags.remove(mediaCoverFlagTag);
    if (failed(code))
        return code;
    return covered ? tags.add(CoverTag::buttonPlace, yes) : tags.remove(CoverTag::buttonPlace);
}

} // namespace

void KxPandoMediaCoverPlayBtnCommand::update()
{
    Shape* video = selectedVideo(mainWindow());
    setVisible(video);
    setEnabled(video && BEAUTIFYDOCUMENT::isActivePresentationEditable());
    setChecked(video && !video->tags().value(mediaCoverFlagTag).isEmpty());
}

void KxPandoMediaCoverPlayBtnCommand::onTriggered()
{
    Shape* video = selectedVideo(mainWindow());
    if (!video)
        return;
    // Read before the step, because the report below needs the direction after the tag has already
    // changed.
    const bool covers = video->tags().value(mediaCoverFlagTag).isEmpty();
    const HRESULT code = BEAUTIFYDOCUMENT::inStep(
        video->presentation(), ovrt::kCachedTr("zenpando_translate", "mask meidia", "ZenPando_MaskMeidia"),
        [&] { return setCovered(video->tags(), covers); });
    if (failed(code))
        return;
    BEAUTIFYDOCUMENT::refreshActivePresentation();
    // Created at the first successful click and kept for later ones.
    if (!m_reports)
        m_reports = new ZenBeautifyInfoColl(this);
    m_reports->postInfo("zq_function", {"video_cover", "ribbon_menu", "play_btn", covers ? "show" : "hide"});
}
