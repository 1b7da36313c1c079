// "common.pomraresource" of the pages: the resource shop of one application, as a popup or in the task pane.
#pragma once

#include "host/web/kxwebviewjsapihandler.h"

class KxPomraResourceHandler : public KxWebViewJSApiHandler
{
    Q_OBJECT

public:
    using KxWebViewJSApiHandler::KxWebViewJSApiHandler;

public slots:
    void openSplitResourceShop(KxWebViewJSContext& context);        // "appId", and what the shop is to get
    void setOpenSplitResourceShopMode(KxWebViewJSContext& context); // "appId", "mode"
    void getOpenSplitResourceShopMode(KxWebViewJSContext& context); // "appId"

signals:
    void beforeOpenResourceShop();
};
