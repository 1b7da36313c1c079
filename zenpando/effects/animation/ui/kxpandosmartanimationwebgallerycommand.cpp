/*
 * Puts a web page with animations into a drop-down of the ribbon. The command makes the button
 * and, separately, the content; the view loads the page and gives it an API object to call. What
 * the entry control reports is kept in a flag, and update() turns it into visibility. Creating the
 * content also marks the gallery as known, which ends the bubble that createPocketWidget() may
 * have hung on the button. When the API object emits closeWindow(), the view closes the popup
 * around itself.
 */
#include "zenpando/effects/animation/ui/kxpandosmartanimationwebgallerycommand.h"

#include "zenpando/document/base/active_document.h"
#include "zenpando/effects/animation/service/selected_shapes.h"
#include "zenpando/effects/animation/ui/animation_events.h"
#include "zenpando/effects/animation/ui/kxpandosmartanimationtips.h"
#include "zenpando/effects/animation/ui/kxsmartanimationjsapi.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/service_urls.h"

#include "host/runtime/configvalues.h"
#include "host/shell/commandbutton.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxsubwindow.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/shell/widgets/waitingwidgets.h"

namespace
{

const KCommandFactoryItem<KxPandoSmartAnimationWebGalleryCommand, KxMainWindow>
    item("KxPandoSmartAnimationWebGalleryCommand");
const QString entryKey = QStringLiteral("cmd/tab/smartAnimation");
constexpr QSize ViewSize(760, 568);
constexpr int NormalView = 9;

} // namespace

KxPandoSmartAnimationWebGalleryCommand::KxPandoSmartAnimationWebGalleryCommand(KMainWindow* window, QObject* parent)
    : KPomraCommonCommand<KxGalleryCommand>(window, parent)
    , m_isHidden(ovrt::oventrycontrol::isEntryNeedHide(entryKey))
{
    // The slot is passed by name, so a renamed onEntryControlUpdate() would still compile. The
    // constructor has read the present state already; the watch covers later changes.
    ovrt::oventrycontrol::addWatch(entryKey, this, QStringLiteral("onEntryControlUpdate"));
}

void KxPandoSmartAnimationWebGalleryCommand::onEntryControlUpdate(bool hide, const QString&, const QString&)
{
    // Only the flag changes here. The command takes it over at its next update().
    m_isHidden = hide;
}

void KxPandoSmartAnimationWebGalleryCommand::update()
{
    setVisible(!m_isHidden);
    // While hidden, neither the base class nor the selection is asked, and the enabled state stays
    // as it was.
    if (m_isHidden)
        return;
    KPomraCommonCommand<KxGalleryCommand>::update();
    setEnabled(canAnimateSelection() && BEAUTIFYDOCUMENT::getActiveWindowViewType() == NormalView);
}

QWidget* KxPandoSmartAnimationWebGalleryCommand::createPocketWidget(QWidget* parent)
{
    auto* button = new KCefPopupMenuButton(parent);
    button->setDefaultCommand(this);
    button->setTriggerAble(isTriggerable());
    // The setting is checked first, so the switch is not queried once the gallery is known. Nobody
    // keeps the bubble's pointer: it deletes itself when closed, and otherwise goes with the main
    // window, its parent.
    if (!isSmartAnimationKnown() &&
        querySwitchByKind(QStringLiteral("smartanimation_bubble"), SwitchKind::SceneRecommend, true))
        new KxPandoSmartAnimationTips(button, mainWindow());
    return button;
}

QWidget* KxPandoSmartAnimationWebGalleryCommand::createContentWidget(QWidget* parent)
{
    postGalleryDisplayEvent();
    auto* view = new KxPandoSmartAnimationWebGalleryView(parent);
    view->setFixedSize(view->sizeHint());
    const QString url = getDomainUrlWithPath(QStringLiteral("pomraclientweb"),
                                             QStringLiteral("/pomra-beautifypando/v1/smartanim/#/smartanim/animlist"));
    // An empty address is passed on as it is, without languages added to it.
    view->init(url.isEmpty() ? url : withLanguages(url), QStringLiteral("kxpando_smart_animation_web_gallery_command"));
    // Opening the gallery counts as knowing it. A bubble still waiting for its button to show will
    // find this setting and close.
    setSmartAnimationKnown();
    return view;
}

QSize KxPandoSmartAnimationWebGalleryView::sizeHint() const
{
    return KQUARXStyle::dpiScaledSize(ViewSize).toSize();
}

void KxPandoSmartAnimationWebGalleryView::hideEvent(QHideEvent* event)
{
    KBeautifyCommmonWebWidget::hideEvent(event);
    invokeJs(QStringLiteral("notifyHide"), {});
}

ovolite::KxCommonJsApi* KxPandoSmartAnimationWebGalleryView::createJsApi()
{
    auto* api = new KxSmartAnimationJsApi(webViewContainer(), this);
    // closeWindow() has overloads on both sides, so qOverload<>() picks the ones without
    // parameters.
    connect(api, qOverload<>(&KxSmartAnimationJsApi::closeWindow), this,
            qOverload<>(&KxPandoSmartAnimationWebGalleryView::closeWindow));
    return api;
}

QWidget* KxPandoSmartAnimationWebGalleryView::createWaitingWidget()
{
    return KPluginLoadWidget::createPluginLoadWidget(this);
}

void KxPandoSmartAnimationWebGalleryView::closeWindow()
{
    // The popup is expected two levels up, as the parent of the view's parent. If either level is
    // missing, nothing is closed.
    QWidget* popup = parentWidget() ? parentWidget()->parentWidget() : nullptr;
    if (popup)
        popup->close();
}
