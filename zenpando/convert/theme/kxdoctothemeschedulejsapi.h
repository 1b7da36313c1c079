// What the page of the style clone asks, and what it hears: "selectFileFinish", "resizeFinish", "updateCurrentState".
#pragma once

#include "zenpando/convert/theme/kxdocfileconvertapply.h"
#include "zenpando/web/kxwebviewjsapibase.h"

namespace doc_to_theme
{

class KxDocToThemeScheduleDialog;

class KxDocToThemeScheduleJsapi : public KxWebViewJsApiBase
{
    Q_OBJECT

public:
    KxDocToThemeScheduleJsapi(KxWebViewContainer* container, KxDocToThemeScheduleDialog& dialog);

    void runFileSelection(bool fromPage); // without the page the choice starts the change
    bool hasStarted() const { return m_flow != nullptr; }

public slots: // of the page; none reads an argument
    void selectFile(KxWebViewJSContext& context);
    void startButtonClick(KxWebViewJSContext& context);
    void startStyleClone(KxWebViewJSContext& context);
    void webLoadFinish(KxWebViewJSContext& context);
    void getUserInfo(KxWebViewJSContext& context);
    void cancel(KxWebViewJSContext& context);
    void retry(KxWebViewJSContext& context);
    void notifyFinish(KxWebViewJSContext& context); // the user keeps the result
    void cancelApply(KxWebViewJSContext& context);  // or not

signals:
    void sigCancel();
    void sigRetry();
    void sigDisplayFinish(bool isAccepted);

private:
    void tryStart();
    void showErrorToast(const QString& message);

    KxDocToThemeScheduleDialog& m_dialog;
    KxDocFileConvertApply* m_flow = nullptr; // a child of the dialog
    QString m_path;
    qint64 m_size = 0;
    bool m_isStartWanted = false;
    bool m_isPageLoaded = false;
};

} // namespace doc_to_theme
