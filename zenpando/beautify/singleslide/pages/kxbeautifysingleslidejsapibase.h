// What both pages for single slides share: the worker that beautifies the slide, what the page hears of that slide
// ("notifyTabChange", "notifyUploadFinish"), and the ways to apply a design or a theme. An apply answers the page's
// callback once, with {"errorCode"}.
#pragma once

#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"
#include "zenpando/beautify/singleslide/ktimespan.h"
#include "zenpando/beautify/singleslide/kxpandobeautifysingleslideservice.h"

class KxBeautifySingleApplyCtrl;

class KxBeautifySingleSlideJsApiBase : public KxBeautifyDocumentJsApi
{
    Q_OBJECT

public:
    KxBeautifySingleSlideJsApiBase(KxWebViewContainer* container, QWidget* pageWidget);
    ~KxBeautifySingleSlideJsApiBase() override;

    static bool isBeautifyRunning(); // for any page

public slots:
    // "beautifySingle": a design by its "id", or its file by "docFileUrl" and "fontInfos", or with a theme
    // "templateSid", a list; and "follow_user_layout". "themeTemplateInfo": the whole presentation takes that theme;
    // answers when it has begun.
    void beautifySlideWithTheme(KxWebViewJSContext& context);
    void getRecommendData(KxWebViewJSContext& context); // the first slide's words, encrypted
    void checkLogin(KxWebViewJSContext& context);       // offers to sign in; "callback" hears when that has ended
    void forceBeautifySlidePage(KxWebViewJSContext& context);

protected:
    KxPandoBeautifySingleSlideService& service() { return *m_service; }
    bool isScriptReady() const { return m_scriptReady; }
    void setScriptReady();
    void applyWithDocument(const QVariantMap& design, const QString& callback);
    void cancelApplyOfPage(); // it gets no answer
    void expectAnswer(const QString& callback) { m_callback = callback; }
    void callbackResult(const QString& function, const QVariantMap& result);
    void notifyTabChange(); // when the slide is another one, or has other content
    void forgetDataKey();
    void tellNoSlide();
    QString pageType() const; // as the page's address says, for reports

private:
    void notifySkeletonData();
    void sendTabChange();
    void sendUploadFinish();
    void addEncryptedSlide(QVariantMap& event) const;
    void applyTheme(const QVariantMap& theme, const QVariantMap& designs);
    void onSingleBeautifyFinish(StatusCode status);
    void onFullTextSingleBeautifyFinish(StatusCode status);
    void replyErrorCode(StatusCode status);
    void endRunning();

    KxPandoBeautifySingleSlideService* m_service;     // a child
    KxBeautifySingleApplyCtrl* m_applyCtrl = nullptr; // a child
    QString m_callback;
    QString m_lastDataKey;
    bool m_hasToldSlide = false;
    KTimeSpan m_applySpan;
    bool m_scriptReady = false;
};
