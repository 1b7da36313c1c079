// The window in which users choose fonts of their own, and small pictures of a choice.
#pragma once

#include "zenpando/theme/colorsfonts/united/kxpandounitedfontjsapi.h"
#include "zenpando/web/kxquarxnewurlcachedwidget.h"

class KxCustomFontsMgr;

// Opens it for a page, or gives the open one new parameters: "url", its page; "height", 670 without one. The page gets
// all of them, and can answer the caller's.
void showCustomFontDialog(KxWebViewJsApiBase& caller, const QVariantMap& parameters);

// "title" and "font" with its "fonts": a picture of some words in them, as Base64 text of a PNG. Empty without fonts.
QByteArray getCustomFontCardImg(const QVariantMap& card);

class KxCustomFontDialog : public KPomraCommonWebDiaglog
{
    Q_OBJECT

public:
    explicit KxCustomFontDialog(QWidget* parent);

    void setParams(const QVariantMap& parameters);
    void adjustHeight(int height); // stays on the screen

signals:
    void sigCallbackToHostJs(const QString& callback, const QString& param);

protected:
    ovolite::KxCommonJsApi* createJsApi() override;
    void showEvent(QShowEvent* event) override;

private:
    void centerOnMainWindow(bool toBottom);

    QVariantMap m_parameters;
};

class KxCustomFontJsApi : public KxPandoUnitedFontJsApi
{
    Q_OBJECT

public:
    KxCustomFontJsApi(KxWebViewContainer* container, KxCustomFontDialog& dialog);

public slots:
    void adjustViewHieght(KxWebViewJSContext& context); // "height"; spelled so
    void getFontList(KxWebViewJSContext& context);      // "onFetchFontListFinished" brings the lists
    void callbackToHost(KxWebViewJSContext& context);   // "callback", "param": for the page that has opened this one

private:
    KxCustomFontDialog& m_dialog; // it outlives this
    KxCustomFontsMgr* m_fonts;
};
