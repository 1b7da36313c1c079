// What the page of animations asks: the selection, an animation for it, and the presentation that shows them all.
#pragma once

#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"

class KSmartAnimationDataService;

class KxSmartAnimationJsApi : public KxBeautifyDocumentJsApi
{
    Q_OBJECT

public:
    explicit KxSmartAnimationJsApi(KxWebViewContainer* container, QWidget* pageWidget = nullptr);

public slots:
    // "templateInfo": the animation's record; "data": its files, when the page knows them. How it ends is told by events.
    void applySmartAnim(KxWebViewJSContext& context);
    void getSelectedObject(KxWebViewJSContext& context); // answers "exist"
    void insertDemoSlides(KxWebViewJSContext& context);  // "templateUrl", "md5"
    void getStructureInfo(KxWebViewJSContext& context);  // answers "obj": "type" and "feature" of the selection
    void setWindowHeight(KxWebViewJSContext& context);   // "height"; below 0: all that there is
    void onApplySmartAnimationFinish();

signals:
    void setWidgetHeight(int height);

private:
    void closePopup();
    KSmartAnimationDataService* getSmartAnimationDataService(); // this page hears its news from now on
};
