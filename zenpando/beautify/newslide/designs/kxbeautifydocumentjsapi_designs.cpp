/*
 * Answers the calls of a web page about design templates: it unpacks the arguments, passes the
 * work to the data service that ZenPandoManager holds, and sends back a result or a callback. Each
 * call that needs the service fetches it through one getter, which also connects it to this
 * object. Calls that apply online templates share designRequest(), while the local template is
 * applied directly and its outcome reported at once. Most calls do nothing when the page passes no
 * arguments.
 */
#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"

#include "zenpando/beautify/newslide/designs/kdesigntemplatedataservice.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/slide_size.h"

KDesignTemplateDataService* KxBeautifyDocumentJsApi::getDesignTemplateOnlineDataService()
{
    KDesignTemplateDataService* service = ZenPandoManager::instance()->getDesignTemplateDataService();
    connectDataService(service);
    return service;
}

// Has a side effect: besides filling the request it sets this object's own download window mode,
// so that both agree. Build one only for a request that is about to be sent.
DesignRequest KxBeautifyDocumentJsApi::designRequest(const QVariantMap& arguments, bool showsDownloadWindow)
{
    const auto value = [&](const char* key) { return arguments.value(QLatin1String(key)); };
    DesignRequest request;
    // Only a missing key gives WideScreen; a value that is there but is no number becomes 0
    // through toInt().
    request.screenType =
        arguments.value(QStringLiteral("templateScreenType"), int(BEAUTIFYDOCUMENT::WideScreen)).toInt();
    request.usesSourceSlideSize = value("useSourceSlideSize").toBool();
    request.showsDownloadWindow = showsDownloadWindow;
    request.splitType = value("templateSplitType").toInt();
    // A negative index, as when no slide is related, becomes position 0.
    request.position = std::max(getRelatedSlideIndex(), 0);
    request.infoCollect = value("infoCollect").toMap();
    request.asker = showsDownloadWindow ? nullptr : this; // that window goes on, and can try again, without the page
    setShowDownloadWindow(showsDownloadWindow);
    return request;
}

void KxBeautifyDocumentJsApi::getActivedDocumnentBeautifyInfo(KxWebViewJSContext& context)
{
    setResult(context, getDesignTemplateOnlineDataService()->getActivedDocumnentBeautifyInfo());
}

void KxBeautifyDocumentJsApi::getLocalDesignTemplateThumbnails(KxWebViewJSContext& context)
{
    // Here "pageNum" is the number of designs on a page, not the number of the page. Both default
    // to 1, so a call that names neither gets the first design alone.
    if (!context.arguments().isEmpty())
        setResult(context, QVariant(getDesignTemplateOnlineDataService()->localDesignThumbnails(
                               context.getValue("page", 1).toInt(), context.getValue("pageNum", 1).toInt())));
}

void KxBeautifyDocumentJsApi::beautifyDocumentWithLocalTemplate(KxWebViewJSContext& context)
{
    if (context.arguments().isEmpty())
        return;
    // No DesignRequest is built on this path, so the mode that an earlier call may have left has
    // to be reset here.
    setShowDownloadWindow(false);
    const HRESULT code = getDesignTemplateOnlineDataService()->beautifyDocumentWithLocalTemplate(
        context.getValue("templateInfo").toMap());
    onApplyTemplateFinished(succeeded(code));
}

void KxBeautifyDocumentJsApi::beautifyDocumentWithMatchTemplate(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (!arguments.isEmpty())
        getDesignTemplateOnlineDataService()->beautifyDocumentWithMatchTemplate(
            designRequest(arguments, false), context.getValue("templateInfo").toMap(),
            context.getValue("data").toMap());
}

void KxBeautifyDocumentJsApi::beautifyDocumentWithSpecialTemplate(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return;
    KDesignTemplateDataService* service = getDesignTemplateOnlineDataService();
    service->beautifyDocumentWithSpecialTemplate(
        designRequest(arguments, context.getValue("showDownloadWindow").toBool()),
        context.getValue("templateInfo").toMap());
    // The service outlives a single call, and the page may apply templates many times. With a
    // unique connection one signal still gives one "slidesChanged", however often this line has
    // run.
    connect(service, &KDesignTemplateDataService::applyTemplteFinish, this,
            &KxBeautifyDocumentJsApi::onApplyTemplteFinish, Qt::UniqueConnection);
}

void KxBeautifyDocumentJsApi::beautifyDocumentWithSpecialTemplateAndInsertSlides(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return;
    const QVector<int> slides = toNumbers(context.getValue("selectSlideIndex"));
    // Slide numbers outrank slide types: the types are read only when no number was given, so the
    // service never gets both.
    const QStringList types = slides.isEmpty() ? context.getValue("selectSlideType").toStringList() : QStringList();
    getDesignTemplateOnlineDataService()->beautifyDocumentWithSpecialTemplate(
        designRequest(arguments, false), context.getValue("templateInfo").toMap(), slides, types);
}

void KxBeautifyDocumentJsApi::onApplyTemplteFinish(bool)
{
    callbackToJS(QStringLiteral("slidesChanged"), {});
}

void KxBeautifyDocumentJsApi::showBoothPreviewThumbnail(KxWebViewJSContext& context)
{
    const auto number = [&](const char* key) { return context.getValue(key).toInt(); };
    if (!context.arguments().isEmpty())
        emit showPreviewWidget({number("xPos"), number("yPos")}, {number("width"), number("height")},
                               context.getValue("preThumbnailInfo").toMap());
}

void KxBeautifyDocumentJsApi::hideBoothPreviewThumbnail(KxWebViewJSContext&)
{
    emit hidePreviewWidget();
}
