#include "zenpando/core/jsapifactory.h"

#include "host/runtime/kxloggerlite.h"
#include "zenpando/web/kxwebviewjsapibase.h"

#include <QHash>

namespace {

QHash<QString, const KJsApiFactoryItemBase*>& items()
{
    static auto* all = new QHash<QString, const KJsApiFactoryItemBase*>;
    return *all;
}

} // namespace

KJsApiFactoryItemBase::KJsApiFactoryItemBase(const char* key)
{
    const QString name = QString::fromLatin1(key);
    runAtLoad(
        [this, name] {
            if (items().contains(name))
                KxLoggerLite::writeWarning(QStringLiteral("zenpando"), QStringLiteral("two page APIs for \"%1\"").arg(name));
            items().insert(name, this);
        },
        [name] { items().remove(name); });
}

KxWebViewJsApiBase* createJsApiByKey(const QString& key, KxWebViewContainer* container)
{
    const KJsApiFactoryItemBase* item = items().value(key);
    KxWebViewJsApiBase* api = item ? item->create(container) : nullptr;
    if (api)
        api->setProperty("modelType", key);
    return api;
}

QStringList jsApiKeys()
{
    return items().keys();
}
