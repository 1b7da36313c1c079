/*
 * Connects the pages of covers with the one KxBeautifyMediaCover: slots unpack the arguments,
 * leave the work to it and send readings or results back as maps. A page should ask for the style
 * id first, because that call also remembers the selected video and the life of its presentation.
 * Texts and font sizes sent later go to this remembered video, while style, background and poster
 * go to the one selected at that time. Changes that need arguments are ignored when none come.
 */
#include "zenpando/effects/mediacover/kxbeautifymediacoverjsapi.h"

#include "zenpando/core/jsapifactory.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/units/scenemodel.h"
#include "zenpando/effects/mediacover/cover_tags.h"
#include "zenpando/effects/mediacover/kxbeautifymediacover.h"
#include "zenpando/effects/mediacover/play_buttons.h"
#include "zenpando/effects/mediacover/selected_video.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/runtime/language.h"

namespace
{

const KJsApiFactoryItem<KxBeautifyMediaCoverJsApi> item("mediaCover");
const SceneModel model("mediaCover", {.page = "/pomra-beautifypando/v1/videocover/#/videocover/edit"});

// A page shows this for a video without a size, and the painter has the same number of its own;
// the two must stay equal, or the page would show another size than the cover has.
const QString usualFontSize = QStringLiteral("18");
// Black is what a page reads when no colour is set; white is what is set when a page sends none.
const QString black = QStringLiteral("000000");
const QString white = QStringLiteral("FFFFFF");

KxBeautifyMediaCover& covers()
{
    return *ZenPandoManager::instance()->getBeautifyMediaCover();
}

// The values are listed in the order of the fields of CoverStyle, so a change there must be
// followed here. Pages say "font" and "btn" for text and button. A part that the page leaves out
// becomes an empty map.
CoverStyle styleIn(const QVariantMap& arguments)
{
    return {arguments["id"].toString(), arguments["font"].toMap(), arguments["btn"].toMap(),
            arguments["filter"].toMap()};
}

QString orElse(const QString& text, const QString& otherwise)
{
    return text.isEmpty() ? otherwise : text;
}

} // namespace

void KxBeautifyMediaCoverJsApi::setMediaCoverStyle(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return;
    // After a failure there is neither a message nor the signal to close, so the page stays open.
    if (failed(covers().setMediaCoverStyle(styleIn(arguments))))
        return;
    covers().showSuccessToast();
    emit closeMediaCoverCommandWidget();
}

Shape* KxBeautifyMediaCoverJsApi::shownVideo() const
{
    // The life comes first: m_shownVideo is a bare pointer and may be asked isFree() only while
    // its presentation lives. Before getMediaCoverStyleId has been called the life is already
    // expired, so the result is null.
    return !m_shownLife.expired() && !m_shownVideo->isFree() ? m_shownVideo : nullptr;
}

void KxBeautifyMediaCoverJsApi::getMediaCoverStyleId(KxWebViewJSContext& context)
{
    // Replaces what was remembered, even when nothing is selected: then the life is emptied too,
    // and shownVideo() returns null.
    m_shownVideo = selectedVideo();
    m_shownLife = m_shownVideo ? m_shownVideo->presentation().transactionTool().life() : std::weak_ptr<const void>();
    if (m_shownVideo)
        setResult(context, QVariantMap{{"id", covers().selectedShapeTag(CoverTag::styleId)}});
}

void KxBeautifyMediaCoverJsApi::previewMediaCoverStyle(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (!arguments.isEmpty())
        covers().previewStyle(styleIn(arguments));
}

void KxBeautifyMediaCoverJsApi::exitPreviewMediaCoverStyle(KxWebViewJSContext& context)
{
    if (!parseContextArgs(context).isEmpty())
        covers().exitPreviewStyle();
}

void KxBeautifyMediaCoverJsApi::getMediaCoverText(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"content", covers().coverText()}});
}

void KxBeautifyMediaCoverJsApi::setMediaCoverText(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    // A missing "content" counts as an empty text, not as a call to ignore.
    if (!arguments.isEmpty())
        covers().setCoverText(arguments["content"].toString(), shownVideo());
}

void KxBeautifyMediaCoverJsApi::getFontSize(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"fontSize", orElse(covers().fontSize(), usualFontSize)}});
}

void KxBeautifyMediaCoverJsApi::setFontSize(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (!arguments.isEmpty())
        covers().setFontSize(orElse(arguments["fontSize"].toString(), usualFontSize), shownVideo());
}

void KxBeautifyMediaCoverJsApi::getMediaCoverBg(KxWebViewJSContext& context)
{
    // Only the colour has a substitute; the transparency is empty when the video has no such tag.
    setResult(context, QVariantMap{{"rgb", orElse(covers().backgroundColor(), black)},
                                   {"transparency", covers().selectedShapeTag(CoverTag::opacity)}});
}

void KxBeautifyMediaCoverJsApi::setMediaCoverBg(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return;
    // The colour is set in any case, the transparency only if the page has sent one. These are two
    // calls and so two steps for undo.
    covers().setBackgroundColor(orElse(arguments["rgb"].toString(), white));
    if (const QString opacity = arguments["transparency"].toString(); !opacity.isEmpty())
        covers().setTransparency(opacity);
}

void KxBeautifyMediaCoverJsApi::getPictureAsMediaCover(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"picture", QVariantMap{{"pictureContent", covers().coverPictureDataUrl()}}}});
}

void KxBeautifyMediaCoverJsApi::getThumbnailPictureAsMediaCover(KxWebViewJSContext& context)
{
    // The zeros are the answer when there is no picture, since coverThumbnailDataUrl then leaves
    // them alone.
    int width = 0;
    int height = 0;
    const QString picture = covers().coverThumbnailDataUrl(&width, &height);
    setResult(context,
              QVariantMap{{"picture", QVariantMap{{"pictureContent", picture}, {"width", width}, {"height", height}}}});
}

void KxBeautifyMediaCoverJsApi::addPictureAsMediaCover(KxWebViewJSContext& context)
{
    // S_FALSE is a success among HRESULTs, so the code is compared with S_OK itself: a picked
    // picture gives "isOK", a closed dialog "cancelled", and a failure neither.
    const HRESULT code = covers().setCoverFrame(KxBeautifyMediaCover::PictureFile);
    // This object may be gone by now.
    setResult(context, QVariantMap{{"isOK", code == S_OK}, {"cancelled", code == S_FALSE}});
}

void KxBeautifyMediaCoverJsApi::resetPictureAsMediaCover(KxWebViewJSContext& context)
{
    Shape* video = selectedVideo();
    // The preview holds a transaction guard of its own, so it is ended before the step below opens
    // and not by setCoverFrame in the midst of it.
    covers().exitPreviewStyle();
    // The outer step joins the first frame and the plain background, so that the reset is one
    // change. If the frame cannot be set, the background is left as it was and the failure is
    // passed on to the page.
    const HRESULT code =
        video ? BEAUTIFYDOCUMENT::inStep(video->presentation(),
                                         ovrt::kCachedTr("zenpando_translate", "reset meidia", "ZenPando_ResetMeidia"),
                                         [&] {
                                             const HRESULT done =
                                                 covers().setCoverFrame(KxBeautifyMediaCover::FirstFrame);
                                             return failed(done) ? done : covers().resetBackground();
                                         })
              : E_FAIL;
    setResult(context, QVariantMap{{"isOK", succeeded(code)}});
}

void KxBeautifyMediaCoverJsApi::getLocalMediaCoverBtnResDirPath(KxWebViewJSContext& context)
{
    setResult(context, QVariantMap{{"downloadPath", folderOfPlayButtons()}});
}

void KxBeautifyMediaCoverJsApi::getPreShapeId(KxWebViewJSContext& context)
{
    // The id is -1 until a page has set one.
    setResult(context, QVariantMap{{"id", m_preShapeId}});
}

void KxBeautifyMediaCoverJsApi::setPreShapeId(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    // An "id" that is missing or no number is stored as 0, not as -1.
    if (!arguments.isEmpty())
        m_preShapeId = arguments["id"].toInt();
}
