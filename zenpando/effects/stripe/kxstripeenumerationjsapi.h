// What the page of a diagram of items asks: its animations, colours, style and number of items.
#pragma once

#include "zenpando/scene/diagrampages/kxintelligentlayoutjsapi.h"

#include <QTimer>

class KStripeEnumerationDataService;

class KxStripeEnumerationJsApi : public KxIntelligentLayoutJsApi
{
    Q_OBJECT

public:
    explicit KxStripeEnumerationJsApi(KxWebViewContainer* container);

    void callbackToJS(const QString& function, const QString& text, bool now = true) override; // while it can be seen
    void endPreviewTime() override;

public slots:
    // "templateInfo" is the record of an animation, "data" its files when the page knows them. The end comes as
    // "afterApplyOnlineSlide" ("true", "false") or "downloadTemplateFailed".
    void applyStripeEnum(KxWebViewJSContext& context);
    void applySmartAnim(KxWebViewJSContext& context);          // to the selected items; the page closes then
    void clearSmartAnim(KxWebViewJSContext& context);          // of the whole slide
    void adjustStripeEnumColor(KxWebViewJSContext& context);   // "stripeColor"
    void insertDemoSlides(KxWebViewJSContext& context);        // "templateUrl", "md5"
    void setColorScheme(KxWebViewJSContext& context) override; // "colors": the theme's twelve; "textTint": 1 to 3

    void getAnimationInfo(KxWebViewJSContext& context);
    void getStripeEnumerationAnimationId(KxWebViewJSContext& context);
    void getSelectedObject(KxWebViewJSContext& context);
    void usedAccentColor(KxWebViewJSContext& context);        // such a diagram takes no tint
    void getSlideThumb(KxWebViewJSContext& context) override; // "width", "height"; Base64 text

    void beginPreview(KxWebViewJSContext& context);
    void endPreview(KxWebViewJSContext& context); // soon, unless another one begins

protected:
    QString applyTransactionName() override;
    KOnlineDiagramDataService* getChangeDiagramOnlineDataService() override;
    void onOnlineSlideApplied(bool ok, int option, const QString& callback) override;

private:
    KStripeEnumerationDataService* getStripeEnumerationDataService(); // this page hears its news from now on
    void callBackAfterApply(bool ok);
    void findDiagramAgain();

    QStringList m_diagramKeys; // all that the diagram has had
    QTimer m_previewEnd;
};
