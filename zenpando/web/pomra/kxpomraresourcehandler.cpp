#include "zenpando/web/pomra/kxpomraresourcehandler.h"

#include "zenpando/web/pomra/pageanswers.h"
#include "zenpando/web/pomra/resource_shop.h"

namespace
{
void answer(KxWebViewJSContext& context, const QJsonValue& result)
{
    context.setResult(
        okAnswer({{QStringLiteral("errormsg"), QStringLiteral("ok")}, {QStringLiteral("result"), result}}));
}

// Empty, and the call answered, when the page names none.
QString appIdOf(KxWebViewJSContext& context)
{
    const QString appId = context.getValue(QStringLiteral("appId")).toString();
    if (appId.isEmpty())
        context.setResult(errorAnswer(QStringLiteral("appId can not be empty.")));
    return appId;
}
} // namespace

void KxPomraResourceHandler::openSplitResourceShop(KxWebViewJSContext& context)
{
    const QString appId = appIdOf(context);
    if (appId.isEmpty())
        return;
    emit beforeOpenResourceShop();
    answer(context, ::openSplitResourceShop(appId, context.arguments()));
}

void KxPomraResourceHandler::setOpenSplitResourceShopMode(KxWebViewJSContext& context)
{
    const QString appId = appIdOf(context);
    if (appId.isEmpty())
        return;
    const QString mode = QStringLiteral("mode");
    if (!context.arguments().contains(mode)) {
        context.setResult(errorAnswer(QStringLiteral("mode can not be empty.")));
        return;
    }
    setSplitResourceShopMode(appId, context.getValue(mode).toInt());
    answer(context, true);
}

void KxPomraResourceHandler::getOpenSplitResourceShopMode(KxWebViewJSContext& context)
{
    const QString appId = appIdOf(context);
    if (!appId.isEmpty())
        answer(context, splitResourceShopMode(appId));
}
