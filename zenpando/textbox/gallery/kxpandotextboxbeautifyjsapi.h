// What the page with text box styles asks for. It hears "onHoverSuccess" when a style is shown or has failed: with the
// id of the style that the box has now.
#pragma once

#include "zenpando/scene/pages/kxscenejsapi.h"

class KxPandoTextboxBeautifyJsApi : public KxSceneJsApi
{
    Q_OBJECT

public:
    explicit KxPandoTextboxBeautifyJsApi(KxWebViewContainer* container);
    ~KxPandoTextboxBeautifyJsApi() override;

public slots:
    void templateHover(KxWebViewJSContext& context); // "templateID", "fontSize"
    void templateLeave(KxWebViewJSContext& context);
    void templateClick(KxWebViewJSContext& context); // as templateHover; the style is kept
    void getCurrentTemplateInfo(KxWebViewJSContext& context);
    void hoverSuccess();
};
