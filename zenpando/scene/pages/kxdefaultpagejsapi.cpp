/*
 * Registers the page API under the key "null", which KxSceneCommand falls back to, and hands a
 * page's request for several online slides to the service that beginInsertion returns; a call
 * without arguments starts nothing.
 */
#include "zenpando/scene/pages/kxdefaultpagejsapi.h"

#include "zenpando/beautify/newslide/konlinenewslidedataservice.h"
#include "zenpando/core/jsapifactory.h"

static const KJsApiFactoryItem<KxDefaultPageJsApi> item("null");

void KxDefaultPageJsApi::insertMultiOnlineSlideByUrl(KxWebViewJSContext& context)
{
    const QVariantMap arguments = context.arguments();
    if (arguments.isEmpty())
        return;
    KOnlineNewSlideDataService* service = beginInsertion(arguments);
    service->insertMultiOnlineSlideByUrl(insertionRequest(arguments), arguments.value("templateInfos").toList(),
                                         arguments.value("files").toList(), arguments.value("data").toList());
}
