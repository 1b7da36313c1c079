#include "zenpando/beautify/singleslide/pages/kxbeautifysingletpwidget.h"

#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxview.h"
#include "host/shell/widgets/waitingwidgets.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/beautify/singleslide/pages/kxbeautifysingletpjsapi.h"
#include "zenpando/web/kwebresourcelocator.h"
#include "zenpando/web/startscripts.h"
#include "zenpando/web/utils/host_access.h"

#include <QApplication>

using Widget = KxBeautifySingleTpWidget;

namespace
{

const QString OwnEntrance = QStringLiteral("pando_rtask_taskbeautify");

} // namespace

void Widget::init(const QString& url, const QString& appId, bool visible, int apiFlag)
{
    KxPomraCommonWebWidget::init(url, appId, visible, apiFlag);
    const KCommand* pane = findCommand(mainWindowOf(this), QStringLiteral("PomraTpFeature"));
    const QVariantMap opening =
        pane ? pane->property("KxTaskPaneContainer_activateItem_params").toMap() : QVariantMap();
    const QString entry = opening["first_entry"].toString();
    addClientScripts(webViewContainer(), entry.isEmpty() ? OwnEntrance : entry);
}

void Widget::takeOpening(const QVariantMap& parameters)
{
    const QString entry = parameters["first_entry"].toString();
    setEntrance(entry == QLatin1String("task") ? OwnEntrance : entry);
    setProperty("klmInfo", parameters);
    callbackToJS(QStringLiteral("KLM_Changed"), parameters);
}

void Widget::setEntrance(const QString& entrance)
{
    changeEntrance(webViewContainer(), entrance);
}

ovolite::KxCommonJsApi* Widget::createJsApi()
{
    return new KxBeautifySingleTpJsapi(webViewContainer(), this);
}

QWidget* Widget::createWaitingWidget()
{
    return KPluginLoadWidget::createPluginLoadWidget(this, QStringLiteral("beautify_slide_tp"));
}

QString Widget::getErrorPage() const
{
    return makeErrorUrlBuilder(1, false);
}

// A pane that has opened by itself leaves the keys to the slide.
void Widget::onLoadedFinished(bool ok)
{
    KxPomraCommonWebWidget::onLoadedFinished(ok);
    KMainWindow* window = mainWindowOf(this);
    if (window && window->getActiveView() && isAncestorOf(QApplication::focusWidget()))
        window->getActiveView()->setFocus();
}

void Widget::showEvent(QShowEvent* event)
{
    if (auto* api = qobject_cast<KxBeautifySingleTpJsapi*>(jsApi()))
        QMetaObject::invokeMethod(api, &KxBeautifySingleTpJsapi::onWidgetShow, Qt::QueuedConnection);
    KxPomraCommonWebWidget::showEvent(event);
    if (const KCommand* pane = findCommand(mainWindowOf(this), QStringLiteral("PomraTpFeature"))) {
        const QString entrance = pane->property("entrance").toString();
        setEntrance(entrance.isEmpty() ? OwnEntrance : entrance);
    }
}

void Widget::hideEvent(QHideEvent* event)
{
    if (auto* api = qobject_cast<KxBeautifySingleTpJsapi*>(jsApi()))
        api->endPreview();
    KxPomraCommonWebWidget::hideEvent(event);
}
