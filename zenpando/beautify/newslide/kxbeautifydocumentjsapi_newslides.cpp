/*
 * Takes a web page's calls for new slides and hands them to the shared new-slide data service. An
 * insertion from a template first parses the call's arguments and gives up when they are empty,
 * then has newSlideRequest build the request, which also sets the window flag here and two
 * properties on the service. A slot that wants other values must therefore change them after that
 * call. insertMultiOnlineSlideByUrl keeps a callback, which onInsertMultiSlideFinish answers when
 * the service or the download window reports an end. The blank slide goes by the host's own
 * command instead.
 */
#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"

#include "zenpando/beautify/newslide/konlinenewslidedataservice.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/online/downloads/template_cache.h"
#include "zenpando/online/templates/kdownloadwindow.h"
#include "zenpando/web/utils/host_access.h"

#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"

// Connects on every call, and one insertion comes here at least twice (in newSlideRequest and in
// the slot), so connectDataService has to bear a service it already knows.
KOnlineNewSlideDataService* KxBeautifyDocumentJsApi::getNewSlideOnlineDataService()
{
    KOnlineNewSlideDataService* service = ZenPandoManager::instance()->getOnlineNewSlideDataService();
    connectDataService(service);
    return service;
}

// What all slots for new slides read. Reports are to tell where the slides come from.
NewSlideRequest KxBeautifyDocumentJsApi::newSlideRequest(const QVariantMap& arguments, bool showsDownloadWindow)
{
    // A missing key gives an invalid QVariant, which reads as false, an empty text or an empty
    // map, so the page may leave these arguments out.
    const auto value = [&](const char* key) { return arguments.value(QLatin1String(key)); };
    NewSlideRequest request;
    // A negative index, such as -1, becomes 0.
    request.position = std::max(getRelatedSlideIndex(), 0);
    // WideScreen stands in only for a missing key; a value that is no number reads as 0.
    request.screenType =
        arguments.value(QStringLiteral("templateScreenType"), int(BEAUTIFYDOCUMENT::WideScreen)).toInt();
    request.usesSourceFormat = value("useSourceFormat").toBool();
    request.usesSourceSlideSize = value("useSourceSlideSize").toBool();
    request.showsDownloadWindow = showsDownloadWindow;
    request.infoCollect = value("infoCollect").toMap();
    request.channel = value("channel").toString();
    request.subChannel = value("subChannel").toString();
    request.previewData = value("previewData").toMap();
    request.asker = showsDownloadWindow ? nullptr : this; // that window goes on, and can try again, without the page

    // Kept here besides the copy in the request; insertOnlineSlide sets it again afterwards.
    setShowDownloadWindow(showsDownloadWindow);
    KOnlineNewSlideDataService* service = getNewSlideOnlineDataService();
    // The service is shared, so these two properties hold for the latest request. The map is
    // stored as a copy: a package_value that a slot adds to the request later doesn't reach the
    // property.
    service->setProperty("entrance", _getCommandEntrance());
    service->setProperty("newslide_collectInfo", request.infoCollect);
    return request;
}

// Keeps the length and order of the list: "2", "x", 5 gives 2, 0, 5, since an entry that is no
// number reads as 0. A missing value gives an empty vector.
QVector<int> KxBeautifyDocumentJsApi::toNumbers(const QVariant& list)
{
    QVector<int> numbers;
    for (const QVariant& entry : list.toList())
        numbers.append(entry.toInt());
    return numbers;
}

void KxBeautifyDocumentJsApi::insertOnlineSlide(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return;
    const QVariantMap info = arguments.value(QStringLiteral("templateInfo")).toMap();
    const bool showsWindow = context.getValue("showDownloadWindow", true).toBool();
    NewSlideRequest request = newSlideRequest(arguments, showsWindow);
    // Added after the page's infoCollect was taken over, so it replaces a package_value sent by
    // the page.
    request.infoCollect.insert(QStringLiteral("package_value"), QStringLiteral("single"));
    // Must follow newSlideRequest, which sets the flag to showsWindow alone. With the window shown
    // and silentCallback false, the flag here ends up false while the request still says true.
    setShowDownloadWindow(showsWindow && context.getValue("silentCallback", true).toBool());
    // Replaces the previewData from the top level of the arguments, even when templateInfo has
    // none.
    request.previewData = info.value(QStringLiteral("previewData")).toMap();
    getNewSlideOnlineDataService()->insertOnlineSlide(request, info, context.getValue("data").toMap());
}

// Asks for the download window in any case, so the request carries no asker.
void KxBeautifyDocumentJsApi::insertRecentSlide(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (!arguments.isEmpty())
        getNewSlideOnlineDataService()->insertRecentSlide(newSlideRequest(arguments, true),
                                                          context.getValue("templateInfo").toMap(),
                                                          context.getValue("data").toMap());
}

// Without showDownloadWindow no window is asked for, and the request then has this object as its
// asker.
void KxBeautifyDocumentJsApi::insertOnlineSlideByUrl(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (!arguments.isEmpty())
        getNewSlideOnlineDataService()->insertOnlineSlideByUrl(
            newSlideRequest(arguments, context.getValue("showDownloadWindow").toBool()),
            context.getValue("url").toString(), context.getValue("cat", "custom").toString(),
            context.getValue("md5").toString());
}

void KxBeautifyDocumentJsApi::insertNewSlidePage(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return;
    const QString url = context.getValue("mb_url").toString();
    const QString md5 = context.getValue("md5").toString().toLower();
    // An empty md5 can't vouch for a cached file, so it counts as not cached and the download
    // window is asked for.
    const bool isCached = !md5.isEmpty() && isTemplateCached(onlineTemplateLocalPath(url), md5);
    // The request is built from an empty map: the screen type falls back to WideScreen and the
    // source format to false, whatever the page sent.
    getNewSlideOnlineDataService()->insertOnlineSlideByUrl(newSlideRequest({}, !isCached), url,
                                                           QStringLiteral("custom"), md5);
    closeSurroundingPopup();
}

void KxBeautifyDocumentJsApi::insertMultiOnlineSlide(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return;
    NewSlideRequest request = newSlideRequest(arguments, context.getValue("showDownloadWindow").toBool());
    request.infoCollect.insert(QStringLiteral("package_value"), QStringLiteral("single"));
    getNewSlideOnlineDataService()->insertMultiOnlineSlide(request, context.getValue("templateInfo").toMap(),
                                                           toNumbers(context.getValue("selectSlideIndex")),
                                                           context.getValue("data").toMap());
}

void KxBeautifyDocumentJsApi::insertMultiOnlineSlideByType(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return;
    // Unlike in the other two multi-slide slots, the window is asked for unless the page says
    // false.
    NewSlideRequest request = newSlideRequest(arguments, context.getValue("showDownloadWindow", true).toBool());
    request.infoCollect.insert(QStringLiteral("package_value"), QStringLiteral("package"));
    getNewSlideOnlineDataService()->insertMultiOnlineSlideByType(
        request, context.getValue("templateId").toInt(), context.getValue("selectSlideType").toStringList(),
        context.getValue("deleteCacheKey").toString(), context.getValue("transferData").toString());
}

void KxBeautifyDocumentJsApi::insertMultiOnlineSlideByUrl(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return;
    NewSlideRequest request = newSlideRequest(arguments, context.getValue("showDownloadWindow").toBool());
    request.infoCollect.insert(QStringLiteral("package_value"), QStringLiteral("single"));
    // One callback is held at a time: a further call puts its own in place of one still waiting.
    m_insertCallback = context.getValue("callback").toString();
    KOnlineNewSlideDataService* service = getNewSlideOnlineDataService();
    using Service = KOnlineNewSlideDataService;
    using Api = KxBeautifyDocumentJsApi;
    // Connected before the insertion starts, so an end reported during that call isn't missed. The
    // service outlives the call, and UniqueConnection keeps a second insertion from making the
    // slot run twice for one signal.
    connect(service, &Service::applyTemplteFinish, this, &Api::onInsertMultiSlideFinish, Qt::UniqueConnection);
    connect(service, &Service::downloadTemplateFailed, this, &Api::onInsertMultiSlideFinish, Qt::UniqueConnection);
    service->insertMultiOnlineSlideByUrl(request, context.getValue("templateInfos").toList(),
                                         context.getValue("files").toList(), context.getValue("data").toList(),
                                         context.getValue("animEffect").toMap());
    // The window's object may be absent, and then there is no cancel to listen for.
    if (KDownloadWindowJsApi* window = KDownloadWindow::jsApi())
        connect(window, &KDownloadWindowJsApi::cancelDownload, this, &Api::onInsertMultiSlideFinish,
                Qt::UniqueConnection);
}

// Finish, failure and cancel all come here and give the page the same empty result. The callback
// is taken out before it is called, so of several signals the first answers and the rest find
// nothing to do. The connections stay in place after that.
void KxBeautifyDocumentJsApi::onInsertMultiSlideFinish()
{
    if (const QString callback = std::exchange(m_insertCallback, {}); !callback.isEmpty())
        callbackToJS(callback, formatResult(QString()));
}

void KxBeautifyDocumentJsApi::insertLocalSlide(KxWebViewJSContext& context)
{
    const QVariantMap arguments = parseContextArgs(context);
    if (arguments.isEmpty())
        return;
    // True leaves the request without an asker, so it isn't tied to the page whose popup is closed
    // right after.
    getNewSlideOnlineDataService()->insertLocalSlide(newSlideRequest(arguments, true),
                                                     context.getValue("templateInfo").toMap());
    closeSurroundingPopup();
}

// Needs no arguments and no data service. Without an action target, or when the host has no such
// command, nothing happens and the page isn't told.
void KxBeautifyDocumentJsApi::insertBlankSlide(KxWebViewJSContext&)
{
    IActionTarget* target = getActionTarget(qobject_cast<KMainWindow*>(mainWindowOf(hostWindow())));
    const OvoCommandId newSlide = kxApp->findOvoCmd(kxApp->getAppType(), QStringLiteral("NewSlide"));
    if (target && !newSlide.isNull())
        target->execute(newSlide.id, newSlide.parameter, {}, nullptr);
}

void KxBeautifyDocumentJsApi::getRecentThumbnails(KxWebViewJSContext& context)
{
    if (!context.arguments().isEmpty())
        setResult(context, QVariant(getNewSlideOnlineDataService()->getRecentThumbnails(
                               context.getValue("templateScreenType", int(BEAUTIFYDOCUMENT::WideScreen)).toInt())));
}

void KxBeautifyDocumentJsApi::getLocalThumbnails(KxWebViewJSContext& context)
{
    if (context.arguments().isEmpty())
        return;
    // Missing measures give a size of 0 by 0, while a missing page or pageNum counts as 1.
    const QSize size(context.getValue("thumbWidth").toInt(), context.getValue("thumbHeight").toInt());
    setResult(context, QVariant(getNewSlideOnlineDataService()->getLocalThumbnails(
                           context.getValue("templateScreenType", int(BEAUTIFYDOCUMENT::WideScreen)).toInt(), size,
                           context.getValue("page", 1).toInt(), context.getValue("pageNum", 1).toInt())));
}
