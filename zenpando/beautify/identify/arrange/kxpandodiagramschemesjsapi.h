// Serves the page that shows the arrangements of the current slide's diagram. The painting ends with it.
#pragma once

#include "zenpando/web/kpomracommonjsapi.h"

class KxPandoSmartDiagramRecognizeLayout;

class KxPandoDiagramSchemesJsApi : public KPomraCommonJsApi
{
    Q_OBJECT

public:
    using KPomraCommonJsApi::KPomraCommonJsApi;

public slots:
    // Answers {"current", "itemCount", "aspect", "schemes": [{"scheme", "count"}]}; the list is empty without room.
    // Then "callback" gets {"scheme", "base64"} for each picture, and the event "schemesFinished" follows. Pictures
    // have one pixel for a point of the slide, whatever "width" and "height" say.
    void getSchemes(KxWebViewJSContext& context);
    void applyScheme(KxWebViewJSContext& context); // "scheme"; answers {"result"}

private:
    void onSchemesFinished();

    QPointer<KxPandoSmartDiagramRecognizeLayout> m_layout;
};
