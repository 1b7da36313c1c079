/*
 * Keeps one web window of themes that several commands share. instance() builds it on demand and
 * loads its page; showFor() then passes on the entrance, moves the window over the current main
 * window and shows it. The page is told of each hiding, and of a showing unless an error page
 * stood there.
 */
#include "zenpando/theme/changetheme/window/kxpandochangethemepopwidget.h"

#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/theme/changetheme/pageapi/kxthemejsapi.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/service_urls.h"

kxPandoChangeThemePopWidget* kxPandoChangeThemePopWidget::instance(bool create)
{
    // The window is a child of a main window and dies with it. The QPointer then turns null, and
    // the next call with create builds another.
    static QPointer<kxPandoChangeThemePopWidget> window;
    if (create && !window && currentMainWindow()) {
        window = new kxPandoChangeThemePopWidget(currentMainWindow(), webDialogSizeForScreen(true));
        window->init(withLanguages(getChangeThemeModalUrl()), "pando_change_theme_KxThemeModalCommand");
    }
    return window;
}

kxPandoChangeThemePopWidget::kxPandoChangeThemePopWidget(QWidget* parent, const QSize& size)
    : KxQuarxNewUrlCachedWidget(parent, QStringLiteral("pop_change_theme"))
{
    setMinimumSize(size);
    resize(size);
    // Queued, so the check doesn't run in the middle of the removal.
    connect(kxApp->coreApplication(), &IKApplication::documentRemoved, this,
            &kxPandoChangeThemePopWidget::closeWithoutDocuments, Qt::QueuedConnection);
}

void kxPandoChangeThemePopWidget::showFor(KCommand* command, const QString& entrance)
{
    // Kept on the window too, because createJsApi() reads it from there if the interface is made
    // later.
    setProperty("entrance", entrance);
    setCommand(command);
    // An interface that exists holds its own copy, which would still name the last entrance.
    if (jsApi())
        jsApi()->setProperty("entrance", entrance);
    invokeJs("updateEntrance", entranceText(entrance));
    // The user may have gone to another main window since. The flags are passed along because
    // setParent() without them would make this a plain child inside that window; it also hides the
    // widget, so showing comes last.
    if (KMainWindow* window = currentMainWindow(); window && window != parentWidget())
        setParent(window, windowFlags());
    webViewContainer()->setProperty("extra", QVariantMap());
    showCenteredIfModal(this);
}

ovolite::KxCommonJsApi* kxPandoChangeThemePopWidget::createJsApi()
{
    auto* api = new KxThemeJsApi(webViewContainer(), {}, this);
    api->setProperty("entrance", property("entrance"));
    api->setProperty("oneClickFpccombValue", "pop");
    // Hidden and not deleted, so the window can be shown again.
    connect(api, &KxThemeJsApi::closeModalWidget, this, &QWidget::hide);
    return api;
}

void kxPandoChangeThemePopWidget::showEvent(QShowEvent* event)
{
    // Asked before the base class handles the event, so that nothing it does to the page alters
    // the answer.
    const bool keepsPage = !isErrorPageShown();
    KxQuarxNewUrlCachedWidget::showEvent(event);
    activateWindow();
    if (keepsPage)
        callbackToJS("notifyDisplay", {});
}

void kxPandoChangeThemePopWidget::hideEvent(QHideEvent* event)
{
    callbackToJS("notifyHidden", {});
    KxQuarxNewUrlCachedWidget::hideEvent(event);
}

void kxPandoChangeThemePopWidget::closeWithoutDocuments()
{
    const auto* window = qobject_cast<KMainWindow*>(parentWidget());
    // One removed document isn't enough: the main window must have no active presentation left.
    if (isVisible() && window && !window->activePresentation())
        close();
}
