// "pomra.util" of the pages: plug-ins and desktop shortcuts. What takes long is answered by events and callbacks of the
// page; they are dropped when the page has gone.
#pragma once

#include "host/web/kxwebviewjsapihandler.h"

class KPomraJsUtilHandler : public KxWebViewJSApiHandler
{
    Q_OBJECT

public:
    using KxWebViewJSApiHandler::KxWebViewJSApiHandler;

public slots:
    // "pluginName", "pageType", and whatever the page is to get. Events: "pluginloadProgress", "pluginloadComplete",
    // "pluginloadFailed".
    void openVantixPluginPage(KxWebViewJSContext& context);
    void getPluginFeatureList(KxWebViewJSContext& context); // "pluginName"

    // "callback", "icon", "argument", "shortCutName", "description", "saveIconName", "saveIconPath"
    void creatDesktopShortCut(KxWebViewJSContext& context);
    void resolveDesktopShortCut(KxWebViewJSContext& context); // "shortCutName", "argument"
    void deleteDesktopShortCut(KxWebViewJSContext& context);  // "shortCutName"

private:
    void tellPage(const QString& function, const QVariantMap& values) const;
};
