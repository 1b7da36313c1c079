// What the page asks on which the user ticks several slides.
#pragma once

#include "zenpando/web/kpomracommonjsapi.h"

class KxNewSlideApplyCtrl;

class KxNewSlideApplyJsApi : public KPomraCommonJsApi
{
    Q_OBJECT

public:
    using KPomraCommonJsApi::KPomraCommonJsApi;

public slots:
    void insertSlides(KxWebViewJSContext& context); // see KxNewSlideApplyCtrl::startApply
    void closePopupWidget(KxWebViewJSContext& context);
    void openThemeWidget(KxWebViewJSContext& context); // "entrance"
    void checkLogin(KxWebViewJSContext& context);      // "callback" hears when that has ended

private:
    QPointer<KxNewSlideApplyCtrl> m_control; // a child
};
