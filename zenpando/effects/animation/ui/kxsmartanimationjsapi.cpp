/*
 * Answers the calls of the web page about animations. A slot reads its arguments from the context,
 * asks the data service where needed and writes a result to the same context. Applying an
 * animation has two stages: the call itself returns early, and the service's signals tell the
 * rest. Its beginning closes the popup, and its end is reported to the page by a callback,
 * followed by closeWindow().
 */
#include "zenpando/effects/animation/ui/kxsmartanimationjsapi.h"

#include "zenpando/core/zenpandomanager.h"
#include "zenpando/effects/animation/service/ksmartanimationdataservice.h"
#include "zenpando/effects/animation/service/selected_shapes.h"
#include "zenpando/web/popuparound.h"

#include "host/shell/kpopupwidget.h"

KxSmartAnimationJsApi::KxSmartAnimationJsApi(KxWebViewContainer* container, QWidget* pageWidget)
    : KxBeautifyDocumentJsApi(container, pageWidget)
{
    KSmartAnimationDataService* service = ZenPandoManager::instance()->getSmartAnimationDataService();
    connect(service, &KSmartAnimationDataService::beginApplySmartAnimation, this, &KxSmartAnimationJsApi::closePopup);
    // Unique, because a second connection of the same pair would tell the page twice that the
    // animation was applied.
    connect(service, &KSmartAnimationDataService::applySmartAnimationFinish, this,
            &KxSmartAnimationJsApi::onApplySmartAnimationFinish, Qt::UniqueConnection);
}

// The slots fetch the service through here, so that connectDataService() has run before a request
// is made.
KSmartAnimationDataService* KxSmartAnimationJsApi::getSmartAnimationDataService()
{
    KSmartAnimationDataService* service = ZenPandoManager::instance()->getSmartAnimationDataService();
    connectDataService(service);
    return service;
}

void KxSmartAnimationJsApi::applySmartAnim(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return;
    const QVariantMap record = arguments.value(QStringLiteral("templateInfo")).toMap();
    Json::Value result;
    // A missing "templateInfo" gives an empty map, just as an empty one does, and is answered with
    // an error at once. Otherwise the result stays null here, as the outcome is not known yet.
    if (record.isEmpty()) {
        result["is_ok"] = false;
        result["error"] = "no 'templateInfo' parameter.";
    } else {
        getSmartAnimationDataService()->requestSmartAnimation(record, arguments.value(QStringLiteral("data")).toMap(),
                                                              this);
    }
    setResult(context, result);
}

void KxSmartAnimationJsApi::getSelectedObject(KxWebViewJSContext& context)
{
    Json::Value result;
    // "is_ok" says that the question was answered; an empty selection still gives true, with
    // "exist" false.
    result["is_ok"] = true;
    result["exist"] = hasSelectedShapes();
    setResult(context, result);
}

void KxSmartAnimationJsApi::insertDemoSlides(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    getSmartAnimationDataService()->playDemoSlides(arguments.value(QStringLiteral("templateUrl")).toString(),
                                                   arguments.value(QStringLiteral("md5")).toString(), this);
    setResult(context, QVariantMap{{QStringLiteral("is_ok"), true}, {QStringLiteral("error"), QString()}});
}

void KxSmartAnimationJsApi::getStructureInfo(KxWebViewJSContext& context)
{
    QJsonObject info;
    const bool ok = succeeded(getSmartAnimationDataService()->getStructureInfo(&info));
    // "obj" is sent on failure as well, and is then empty unless the service has put something
    // into it.
    setResult(context, QVariantMap{{QStringLiteral("is_ok"), ok},
                                   {QStringLiteral("error"), QString()},
                                   {QStringLiteral("obj"), info.toVariantMap()}});
}

void KxSmartAnimationJsApi::setWindowHeight(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    // Without arguments toInt() would give 0, which the page did not ask for; only negative
    // heights have a special meaning.
    if (!arguments.isEmpty())
        emit setWidgetHeight(arguments.value(QStringLiteral("height")).toInt());
}

void KxSmartAnimationJsApi::onApplySmartAnimationFinish()
{
    // The page is told before closeWindow() asks for the popup to go. "is_ok" is the text "true"
    // here, not a boolean as in the answers above.
    callbackToJS(QStringLiteral("applyTemplateFinished"),
                 formatResult(QVariantMap{{QStringLiteral("is_ok"), QStringLiteral("true")}}));
    emit closeWindow();
}

void KxSmartAnimationJsApi::closePopup()
{
    // The host widget need not be inside a popup; then there is nothing to close.
    if (KPopupWidget* popup = popupAround(GetHostWidget()))
        popup->close();
}
