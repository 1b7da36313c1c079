#include "zenpando/beautify/singleslide/pages/kxbeautifysinglepanevy.h"

#include "host/shell/widgets/skinned.h"
#include "host/shell/widgets/waitingwidgets.h"
#include "host/web/kxwebviewcontainer.h"
#include "zenpando/beautify/singleslide/pages/kxbeautifysingletpjsapi.h"
#include "zenpando/beautify/singleslide/pages/single_slide_pages.h"
#include "zenpando/theme/changetheme/changetheme_entries.h"
#include "zenpando/web/startscripts.h"

#include <QVBoxLayout>

KxBeautifySingleTpWebWidgetVy::KxBeautifySingleTpWebWidgetVy(QWidget* parent)
    : KPomraCommonWebWidget(parent)
{
}

void KxBeautifySingleTpWebWidgetVy::init(const QString& url, const QString& appId, bool visible, int apiFlag)
{
    KPomraCommonWebWidget::init(url, appId, visible, apiFlag);
    addClientScripts(webViewContainer(), QStringLiteral("pando_rtask_taskbeautify"));
}

ovolite::KxCommonJsApi* KxBeautifySingleTpWebWidgetVy::createJsApi()
{
    return new KxBeautifySingleTpJsapi(webViewContainer(), this);
}

QWidget* KxBeautifySingleTpWebWidgetVy::createWaitingWidget()
{
    return new KSkeletonWaitingWidget(this, QStringLiteral("beautify_slide_tp"));
}

void KxBeautifySingleTpWebWidgetVy::showEvent(QShowEvent* event)
{
    KPomraCommonWebWidget::showEvent(event);
    if (auto* api = qobject_cast<KxBeautifySingleTpJsapi*>(jsApi()))
        QMetaObject::invokeMethod(api, &KxBeautifySingleTpJsapi::onWidgetShow, Qt::QueuedConnection);
}

void KxBeautifySingleTpWebWidgetVy::hideEvent(QHideEvent* event)
{
    if (auto* api = qobject_cast<KxBeautifySingleTpJsapi*>(jsApi()))
        api->endPreview();
    KPomraCommonWebWidget::hideEvent(event);
}

KxBeautifySinglePaneVy::KxBeautifySinglePaneVy(QWidget* parent)
    : QWidget(parent)
{
    setMinimumWidth(scaled(320));
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    auto* page = new KxBeautifySingleTpWebWidgetVy(this);
    layout->addWidget(page);
    const QString url = pageServerUrl("/single/#/floatwin/pocket?type=title");
    page->init(url.isEmpty() ? url : withLanguages(url), QStringLiteral("Single Slide"));
}
