// Page APIs by the key of the model that a page edits. Who adds one with a key puts one static item beside it.
#pragma once

#include "host/addons/runatload.h"

#include <QString>
#include <QStringList>

class KxWebViewContainer;
class KxWebViewJsApiBase;

class KJsApiFactoryItemBase
{
public:
    explicit KJsApiFactoryItemBase(const char* key); // enters itself; a later item of the same key replaces it
    virtual ~KJsApiFactoryItemBase() = default;
    virtual KxWebViewJsApiBase* create(KxWebViewContainer* container) const = 0; // with the property "modelType" = key

protected:
    const char* m_key;
};

template<class Api>
class KJsApiFactoryItem : public KJsApiFactoryItemBase
{
public:
    using KJsApiFactoryItemBase::KJsApiFactoryItemBase;
    KxWebViewJsApiBase* create(KxWebViewContainer* container) const override
    {
        auto* api = new Api(container);
        api->setProperty("modelType", QString::fromLatin1(m_key));
        return api;
    }
};

// Null for an unknown or empty key.
KxWebViewJsApiBase* createJsApiByKey(const QString& key, KxWebViewContainer* container);
QStringList jsApiKeys();
