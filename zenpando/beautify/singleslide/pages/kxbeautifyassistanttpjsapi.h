// What the page of the assistant asks: the way to each of the beautify features. The page hears "slideStateChange"
// ("1" with slides, "0" without any) and "viewTypeChanged" ("1" for the normal view).
#pragma once

#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"

class KxBeautifyAssistantTpJsapi : public KxBeautifyDocumentJsApi
{
    Q_OBJECT

public:
    KxBeautifyAssistantTpJsapi(KxWebViewContainer* container, QWidget* pageWidget);

public slots:
    void onScriptReady(KxWebViewJSContext& context); // the page wants to hear all that it has missed, and all news
    void turnToSingleBeautify(KxWebViewJSContext& context);
    void turnToChangeTheme(KxWebViewJSContext& context);
    void oneKeyChangeTheme(KxWebViewJSContext& context);
    void oneKeyBeautifySingleSlide(KxWebViewJSContext& context);
    void turnToFullTextBeautify(KxWebViewJSContext& context);
    void turnToPomraFeaturePage(KxWebViewJSContext& context); // "featureType"; answers {"is_ok"}
    void getCommandSupport(KxWebViewJSContext& context);      // "AiFullBeautify", then the features for objects

private:
    void onSlideStateChange(bool empty);
    void onViewTypeChanged(int type);
    void onJsReady();
    void send(const QString& event, const QString& data);

    QList<bool> m_pendingStates; // in their order
    bool m_ready = false;
};
