// The page API of pages in the popup of a gallery that starts anew each time. Before anything that takes the focus from
// the popup, the page is taken out of it, so that it lives on.
#pragma once

#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"

class KxBeautifyDocumentRestartCommandJsApi : public KxBeautifyDocumentJsApi
{
    Q_OBJECT

public:
    explicit KxBeautifyDocumentRestartCommandJsApi(KxWebViewContainer* container, QWidget* pageWidget = nullptr);

public slots:
    void login(KxWebViewJSContext& context);
    void navigateOnNewWidget(KxWebViewJSContext& context);
    void navigateOnNewWidgetCef(KxWebViewJSContext& context);
    void registeredNotifySlideChange(KxWebViewJSContext& context); // "callback"
    void notifySlideChange();
    void changeOnlineLayout(KxWebViewJSContext& context); // closes the popup in any case
    void insertOnlineSlide(KxWebViewJSContext& context);
    void insertRecentSlide(KxWebViewJSContext& context);
    void insertOnlineSlideByUrl(KxWebViewJSContext& context) override;
    void insertMultiOnlineSlideByType(KxWebViewJSContext& context);

private:
    void detachFromPopup();

    QString m_slideChangeCallback;
};
