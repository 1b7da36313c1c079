/*
 * Items put their address into a table shared by their type, from which pages' keys are looked up.
 */
#include "zenpando/core/jsapifactory.h"

#include "zenpando/core/keyeditems.h"

// Keeps the pointer, not a copy, so the key must outlive the item.
KJsApiFactoryItemBase::KJsApiFactoryItemBase(const char* key)
    : m_key(key)
{
    KeyedItems<KJsApiFactoryItemBase>::enter(key, this);
}

KxWebViewJsApiBase* createJsApiByKey(const QString& key, KxWebViewContainer* container)
{
    const KJsApiFactoryItemBase* item = KeyedItems<KJsApiFactoryItemBase>::find(key);
    return item ? item->create(container) : nullptr;
}

QStringList jsApiKeys()
{
    return KeyedItems<KJsApiFactoryItemBase>::keys();
}
