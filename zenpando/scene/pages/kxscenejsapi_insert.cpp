/*
 * Passes a page's wish for online slides to the shared service and tells the page once how it
 * ended. beginInsertion closes an older request and ties a guard object to the service's signals,
 * and insertionRequest turns the page's arguments into what the service takes. The first end that
 * arrives goes to endInsertion, which deletes the guard, and with it those connections, before the
 * callback gets its digit.
 */
#include "zenpando/scene/pages/kxscenejsapi.h"

#include "zenpando/beautify/newslide/konlinenewslidedataservice.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"

void KxSceneJsApi::insertMultiOnlineSlideByUrl(KxWebViewJSContext& context)
{
    const QVariantMap arguments = context.arguments();
    if (arguments.isEmpty())
        return;
    KOnlineNewSlideDataService* service = beginInsertion(arguments);
    service->insertSceneSlidesByUrl(insertionRequest(arguments), arguments.value("templateInfos").toList(),
                                    arguments.value("files").toList(), arguments.value("data").toMap());
}

NewSlideRequest KxSceneJsApi::insertionRequest(const QVariantMap& arguments)
{
    // This is a copy, so the arguments stay as they came. A "package_value" that the page sent
    // itself is overwritten.
    QVariantMap reported = arguments.value("infoCollect").toMap();
    reported.insert("package_value", "single");
    return {.position = getRelatedSlideIndex(),
            .screenType = arguments.value("templateScreenType", 2).toInt(),
            .usesSourceFormat = arguments.value("useSourceFormat").toBool(),
            .usesSourceSlideSize = arguments.value("useSourceSlideSize").toBool(),
            .showsDownloadWindow = arguments.value("showDownloadWindow").toBool(),
            .infoCollect = reported,
            .channel = arguments.value("channel").toString(),
            .subChannel = arguments.value("subChannel").toString(),
            .asker = this};
}

// The service works for everybody: its next end is this page's only when the page's request is still the present one.
KOnlineNewSlideDataService* KxSceneJsApi::beginInsertion(const QVariantMap& arguments)
{
    // A page that still waits for an earlier request gets its "0" now. This has to run before
    // m_insertionCallback is replaced below, or the answer would go to the new callback.
    endInsertion(false);
    setShowDownloadWindow(arguments.value("showDownloadWindow").toBool());
    m_insertionCallback = arguments.value("callback").toString();
    // The context of the four connections below: deleting it cuts them together. As a child of the
    // page API it goes with it at the latest.
    m_insertion = new QObject(this);
    KOnlineNewSlideDataService* service = ZenPandoManager::instance()->getOnlineNewSlideDataService();
    connectDataService(service);
    const auto end = [this, service](bool ok) { endInsertion(ok && service->isFor(this)); };
    using Service = KOnlineNewSlideDataService;
    connect(service, &Service::applyTemplteFinish, m_insertion, end);
    connect(service, &Service::downloadTemplateFailed, m_insertion, [end] { end(false); });
    connect(service, &Service::downloadFailedWithMessage, m_insertion, [end] { end(false); });
    connect(service, &Service::requestCancelled, m_insertion, [end] { end(false); });
    return service;
}

void KxSceneJsApi::endInsertion(bool ok)
{
    // The QPointer is null once the guard is deleted, so a further end of the same request stops
    // here and the callback isn't called twice.
    if (!m_insertion)
        return;
    delete m_insertion;  // at once: the service may still have something to say when the page is gone
    if (ok && command()) // the slide view shows the new one, and so will the page
        command()->setProperty("relatedSlideIndex", BEAUTIFYDOCUMENT::getCurrentSlideIndex());
    callbackToJS(m_insertionCallback, ok ? "1" : "0");
}
