#include "zenpando/core/jsapifactory.h"

#include "zenpando/core/keyeditems.h"
#include "zenpando/web/kxwebviewjsapibase.h"

KJsApiFactoryItemBase::KJsApiFactoryItemBase(const char* key)
{
    KeyedItems<KJsApiFactoryItemBase>::enter(key, this);
}

KxWebViewJsApiBase* createJsApiByKey(const QString& key, KxWebViewContainer* container)
{
    const KJsApiFactoryItemBase* item = KeyedItems<KJsApiFactoryItemBase>::find(key);
    KxWebViewJsApiBase* api = item ? item->create(container) : nullptr;
    if (api)
        api->setProperty("modelType", key);
    return api;
}

QStringList jsApiKeys()
{
    return KeyedItems<KJsApiFactoryItemBase>::keys();
}
