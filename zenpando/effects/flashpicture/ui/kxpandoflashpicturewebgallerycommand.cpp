/*
 * Provides the ribbon command that opens a web gallery of carousel templates and decides when a
 * bubble points to it. update counts the slide's pictures, sets whether the command is enabled and
 * may show the bubble. A new button allows the bubble, and showing it or opening the gallery rules
 * it out again. The gallery's view creates the KxFlashPictureJsApi for its page and closes the
 * popup when that reports a finished application.
 */
#include "zenpando/effects/flashpicture/ui/kxpandoflashpicturewebgallerycommand.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/slides/slide_backgrounds.h"
#include "zenpando/effects/flashpicture/frames/flashpictureframe.h"
#include "zenpando/effects/flashpicture/ui/kxflashpicturejsapi.h"
#include "zenpando/effects/flashpicture/ui/kxpandoflashpicturetips.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/web/popuparound.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/telemetry.h"

#include "host/shell/commandbutton.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/web/kxwebviewcontainer.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

const KCommandFactoryItem<KxPandoFlashPictureWebGalleryCommand, KxMainWindow>
    item("KxPandoFlashPictureWebGalleryCommand");
constexpr QSize ViewSize(428, 551);
constexpr int NormalView = 9;
constexpr int manyPictures = 3; // from so many on a carousel is worth a hint

} // namespace

void KxPandoFlashPictureWebGalleryCommand::update()
{
    // The calls below ask for the current slide and the active view, which say nothing about a
    // command in another window.
    if (mainWindow() != currentMainWindow())
        return;
    KPomraCommonCommand<KxGalleryCommand>::update();
    _Slide* slide = getCurrentSlide();
    const DrawingShapes pictures = collectSlidePictures(slide);
    const drawing::AbstractShape* ground = slide ? groundPicture(*slide) : nullptr;
    // The background picture doesn't count. With three plain pictures, one of them the background,
    // the count is 2: the command is enabled, but there is no tip.
    const auto count = std::count_if(pictures.begin(), pictures.end(),
                                     [&](auto* one) { return isPlainPicture(*one) && one != ground; });
    setEnabled(count > 0 && getActiveWindowViewType() == NormalView && canChangeActivePresentation());
    if (!isEnabled() || count < manyPictures || !m_mayShowTips)
        return;
    m_mayShowTips = KxPandoFlashPictureTips::isWelcome(); // once it isn't, the settings are read no more
    // If the switch is off, the flag stays set and a later update asks again.
    if (m_mayShowTips && querySwitchByKind(QStringLiteral("carousel_bubble"), SwitchKind::SceneRecommend, true))
        showTips();
}

QWidget* KxPandoFlashPictureWebGalleryCommand::createPocketWidget(QWidget* parent)
{
    auto* button = new KCefPopupMenuButton(parent);
    button->setDefaultCommand(this);
    button->setTriggerAble(isTriggerable());
    m_pocket = button;
    // Each new button allows the tip anew; update still checks how often it was shown.
    m_mayShowTips = true;
    return button;
}

void KxPandoFlashPictureWebGalleryCommand::showTips()
{
    // Leaves before the flag is cleared, so a button that isn't visible yet gets its tip at a
    // later update.
    if (!m_pocket || !m_pocket->isVisible())
        return;
    m_mayShowTips = false;
    auto* tips = new KxPandoFlashPictureTips(m_pocket, mainWindow());
    // Opening the gallery closes the tip, which would otherwise stay beside it until its time is
    // up.
    connect(this, &KxPandoFlashPictureWebGalleryCommand::createExtendedWidgetMessage, tips, &QWidget::close);
    tips->showBelowButton();
}

QWidget* KxPandoFlashPictureWebGalleryCommand::createContentWidget(QWidget* parent)
{
    auto* view = new KxPandoFlashPictureWebGalleryView(parent);
    view->setFixedSize(view->sizeHint());
    const QString url = getDomainUrlWithPath(QStringLiteral("pomraclientweb"),
                                             QStringLiteral("/pomra-beautifypando/v1/mulpicanim/#/mulpicanim/popup"));
    // An empty address is passed on as it is, so that no languages are appended to nothing.
    view->init(url.isEmpty() ? url : withLanguages(url), QStringLiteral("kxpando_flash_picture_web_gallery_command"));
    EventArgs args = makeEventArgs({{QStringLiteral("btn_name"), QStringLiteral("entrance")}});
    postTelemetryEvent(QStringLiteral("zq_flashdiagram_ribbon_btn"), args);
    return view;
}

void KxPandoFlashPictureWebGalleryCommand::onContentWidgetAttached(QWidget*)
{
    // Whoever has opened the gallery needs no tip for this button any more.
    m_mayShowTips = false;
    emit createExtendedWidgetMessage();
}

QSize KxPandoFlashPictureWebGalleryView::sizeHint() const
{
    return KQUARXStyle::dpiScaledSize(ViewSize).toSize();
}

ovolite::KxCommonJsApi* KxPandoFlashPictureWebGalleryView::createJsApi()
{
    if (webViewContainer())
        webViewContainer()->disableScrollBar();
    auto* api = new KxFlashPictureJsApi(webViewContainer());
    // closeWindow is overloaded with the one taken over from the base class, so the version
    // without parameters has to be picked explicitly.
    connect(api, &KxFlashPictureJsApi::applyFlashPictureFinish, this,
            qOverload<>(&KxPandoFlashPictureWebGalleryView::closeWindow));
    return api;
}

void KxPandoFlashPictureWebGalleryView::closeWindow()
{
    if (KPopupWidget* popup = popupAround(this))
        popup->close();
}
