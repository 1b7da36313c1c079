// The page API of everything that shows pairs of fonts: the drop-down and the tab of the themes' pane.
#pragma once

#include "zenpando/beautify/pageapi/kxsmartbeautifyjsapibase.h"

class KxThemeFontsBeautifyController;

class KxThemeFontsBeautifyJsApi : public KxSmartBeautifyJsApiBase
{
    Q_OBJECT

public:
    explicit KxThemeFontsBeautifyJsApi(KxWebViewContainer* container, QWidget* pageWidget = nullptr);
    ~KxThemeFontsBeautifyJsApi() override;

    // Does text change that has a face of its own? All pages share the answer.
    static bool isReplaceAllText();

public slots:
    // See the controller for the arguments. The page hears "onDownloadProgress" {"id", "percent"}, then
    // "onDownloadSuccess" or "onDownloadError"; "callback" hears {"isFinished"} of a preview.
    void apply(KxWebViewJSContext& context);
    void preview(KxWebViewJSContext& context);
    void stopPreview(KxWebViewJSContext& context);
    void previewByPicture(KxWebViewJSContext&) {} // pages of other applications call it

    void getFontSwitchData(KxWebViewJSContext& context);
    void setFontSwitchData(KxWebViewJSContext& context); // "replaceAllText"; other pages hear "notifySwitchData"
    void getEntrance(KxWebViewJSContext& context);
    void showSideWidget(KxWebViewJSContext& context);
    void closeDropdownWindow(KxWebViewJSContext& context);

    // The page closes for them, and opens again.
    void showCustomFontDlg(KxWebViewJSContext& context);
    void modifyOrdeleteCustomScheme(KxWebViewJSContext& context);

signals:
    void sendShowWindow();

private:
    void endPreviews();
    void tellPreview(const QImage& slide);
    void tellFonts(const QString& event, QVariantMap data, int groupId);

    KxThemeFontsBeautifyController* m_controller; // a child
    QString m_callback;
};
