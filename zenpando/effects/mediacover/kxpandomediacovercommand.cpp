/*
 * Shows a web page of cover styles in a drop-down for the selected video. The command's update
 * decides whether it can be opened, and createContentWidget builds the web view that loads the
 * address from dropdownUrl. The page talks back through the script object from createJsApi, whose
 * two closing signals lead to one slot that closes the surrounding popup. When the view is hidden,
 * hideEvent tells the page and ends the style preview on the slide.
 */
#include "zenpando/effects/mediacover/kxpandomediacovercommand.h"

#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/effects/mediacover/kxbeautifymediacover.h"
#include "zenpando/effects/mediacover/kxbeautifymediacoverjsapi.h"
#include "zenpando/effects/mediacover/selected_video.h"
#include "zenpando/web/popuparound.h"
#include "zenpando/web/utils/service_urls.h"

#include "host/runtime/configvalues.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kpopupwidget.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/shell/widgets/waitingwidgets.h"

#include <QUrl>

namespace
{

const KCommandFactoryItem<KxPandoMediaCoverCommand, KxMainWindow> item("KxPandoMediaCoverCommand");
constexpr QSizeF viewSize(298, 377);
const QString pageName = QStringLiteral("kxpando_media_cover_command");

} // namespace

void KxPandoMediaCoverCommand::update()
{
    KxBeautifyCacheCommand<KxGalleryCommand>::update();
    const bool fits = selectedVideo(mainWindow());
    setVisible(fits);
    // A video in a presentation that can't be edited leaves the command visible but disabled.
    setEnabled(fits && BEAUTIFYDOCUMENT::isActivePresentationEditable());
}

QString KxPandoMediaCoverCommand::dropdownUrl()
{
    const QString other = ovrt::zev_value("vivezadavez/plugins/zenpando/mediaCover/dropdown/debugurl").toString();
    // An unset value gives an empty string, which fails this test and leaves the service's own
    // page.
    if (const QUrl url(other); url.isValid() && !url.isEmpty())
        return other;
    return getDomainUrlWithPath("pomraclientweb", "/pomra-beautifypando/v1/videocover/#/videocover/dropdown");
}

QWidget* KxPandoMediaCoverCommand::createContentWidget(QWidget* parent)
{
    auto* view = new KxPandoMediaCoverWebView(parent);
    view->setFixedSize(KQUARXStyle::dpiScaledSize(viewSize).toSize());
    view->init(dropdownUrl(), pageName);
    return view;
}

ovolite::KxCommonJsApi* KxPandoMediaCoverWebView::createJsApi()
{
    auto* api = new KxBeautifyMediaCoverJsApi(webViewContainer());
    // closeWindow is overloaded; the empty qOverload picks the form without arguments.
    connect(api, qOverload<>(&KxBeautifyMediaCoverJsApi::closeWindow), this,
            &KxPandoMediaCoverWebView::onCloseMediaCoverCommand);
    connect(api, &KxBeautifyMediaCoverJsApi::closeMediaCoverCommandWidget, this,
            &KxPandoMediaCoverWebView::onCloseMediaCoverCommand);
    return api;
}

QWidget* KxPandoMediaCoverWebView::createWaitingWidget()
{
    return KPluginLoadWidget::createPluginLoadWidget(this);
}

// The pointer can't leave a tile any more.
void KxPandoMediaCoverWebView::hideEvent(QHideEvent* event)
{
    KBeautifyCommmonWebWidget::hideEvent(event);
    invokeJs(QStringLiteral("notifyHide"), {});
    ZenPandoManager* module = ZenPandoManager::instance();
    if (KxBeautifyMediaCover* covers = module ? module->existingService<KxBeautifyMediaCover>() : nullptr)
        covers->exitPreviewStyle();
}

void KxPandoMediaCoverWebView::onCloseMediaCoverCommand()
{
    // Emitted while the popup is still open, so directly connected listeners run before it closes.
    emit closeMediaCoverCommand();
    if (KPopupWidget* popup = popupAround(this))
        popup->close();
}

void KxPandoMediaCoverWebView::onTimeout()
{
    // The view goes together with its popup, so deletion waits for the event loop and this slot
    // can still return. Without a popup the direct parent is deleted instead.
    if (KPopupWidget* popup = popupAround(this))
        popup->deleteLater();
    else if (parentWidget())
        parentWidget()->deleteLater();
}
