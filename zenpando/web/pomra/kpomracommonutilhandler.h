// "common.util" of the pages: the host's helpers, and the small applications that can run inside the host.
#pragma once

#include "host/web/kxcommonjsapi.h"

class KPomraCommonUtilHandler : public KxJSApiUtilHandler
{
    Q_OBJECT

public:
    using KxJSApiUtilHandler::KxJSApiUtilHandler;

public slots:
    void canOpenApp(KxWebViewJSContext& context);   // "appId", "dependParams"
    void openApp(KxWebViewJSContext& context);      // "appId", "src", "urlParams", "urlQueryParams", "appParams"
    void isFileExist(KxWebViewJSContext& context);  // "path"; a bare name is looked for on the desktop
    void innerOpenUrl(KxWebViewJSContext& context); // "url", in the user's browser
};
