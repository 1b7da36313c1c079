// What the pane beside the slide asks. It follows the document: its page hears of another slide, and of an edit when
// that has changed what the page shows. While the pane is hidden, or a text is being typed, that waits.
#pragma once

#include "zenpando/beautify/singleslide/beautifyslideinfo.h"
#include "zenpando/beautify/singleslide/pages/kxbeautifysingleslidejsapibase.h"

#include <optional>

class KxNewSlideApplyCtrl;

class KxBeautifySingleTpJsapi : public KxBeautifySingleSlideJsApiBase
{
    Q_OBJECT

public:
    KxBeautifySingleTpJsapi(KxWebViewContainer* container, QWidget* pageWidget);

    void init() override;
    void endPreview() { service().endPreview(); }

public slots:
    void previewWithPic(KxWebViewJSContext& context); // "picFileUrl"; "callback" gets {"errorCode"}
    void cancelPreview(KxWebViewJSContext& context);
    void applyWithDoc(KxWebViewJSContext& context); // a design as in beautifySlideWithTheme
    void cancelApply(KxWebViewJSContext& context);
    void onScriptReady(KxWebViewJSContext& context); // again: the page wants everything anew
    void addData(KxWebViewJSContext& context);       // options of the service, for all pages
    void uploadTimeInfo(KxWebViewJSContext& context);

    void getFunctionSupport(KxWebViewJSContext& context);
    void getObjectBeautifyCardInfo(KxWebViewJSContext& context); // {"existShapeList"}: numbers of ObjectFeature
    void turnToPomraFeaturePage(KxWebViewJSContext& context);    // "featureType"; answers {"is_ok"}

    void getNewSlideData(KxWebViewJSContext& context); // {"user_slide_key"}
    void popupNewSlideWidget(KxWebViewJSContext& context);
    void insertSlides(KxWebViewJSContext& context); // see KxNewSlideApplyCtrl::startApply

    void onWidgetShow();
    void onSelectSlideChange();

private:
    void onSelectShapeChange();
    void onSlideEdited(const QString& step); // empty: an undo
    void onShowEnded();
    void catchUp();
    void onApplyEnded(bool isApplied);
    void scheduleUpdateView(RefreshReason reason);
    void onUpdateView();
    BeautifySlideInfo currentSlideInfo() const;
    bool isSlideInfoChanged() const;
    bool isShown() const;
    void initJaveScriptServiceData();

    QString m_previewCallback;
    KTimeSpan m_pageTimes;
    std::optional<BeautifySlideInfo> m_slideInfo; // as the page knows it
    QPointer<QWidget> m_newSlidePopup;
    QPointer<KxNewSlideApplyCtrl> m_newSlides; // a child
    RefreshReason m_updateReason = RefreshReason::SlideChange;
    bool m_updatePending = false;   // something was missed
    bool m_updateScheduled = false; // for the end of this turn
    bool m_hasMissedNews = false;   // while a design was on its way
};
