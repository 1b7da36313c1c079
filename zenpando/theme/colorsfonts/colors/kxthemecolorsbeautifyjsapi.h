// The page API of everything that shows colour schemes: the drop-down, the tab of the themes' pane, and the dialogs
// that make new ones.
#pragma once

#include "zenpando/beautify/pageapi/kxsmartbeautifyjsapibase.h"
#include "zenpando/web/kxquarxnewurlcachedwidget.h"

class KxThemeColorsBeautifyController;

class KxThemeColorsBeautifyJsApi : public KxSmartBeautifyJsApiBase
{
    Q_OBJECT

public:
    explicit KxThemeColorsBeautifyJsApi(KxWebViewContainer* container, QWidget* pageWidget = nullptr);

    KxThemeColorsBeautifyController* controller() const { return m_controller; }
    void endPreviews(); // nothing during an apply

public slots:
    // See the controller for the arguments; "callback" hears {"isFinished"} of a preview. "isRefreshThumb": the list of
    // slides paints again.
    void apply(KxWebViewJSContext& context);
    void preview(KxWebViewJSContext& context); // with the two switches as they are
    void stopPreview(KxWebViewJSContext& context);
    void changeBeautifyMode(KxWebViewJSContext& context); // what was previewed is worth nothing any more

    void getThemeColorSwitchData(KxWebViewJSContext& context);
    void setThemeColorSwitchData(KxWebViewJSContext& context); // "smartChangeColor", "changeTitleColor"
    void getDocumentData(KxWebViewJSContext& context);         // "preview_id": the theme of the slide on the screen
    void getEntrance(KxWebViewJSContext& context);
    void isShowGuideWidget(KxWebViewJSContext& context);
    void notShowGuideWidget(KxWebViewJSContext& context);

    void showMoreThemeColor(KxWebViewJSContext& context);
    void showSelectColorDialog(KxWebViewJSContext& context);
    void showPictureColorDialog(KxWebViewJSContext& context);
    void showSideWidget(KxWebViewJSContext& context); // this page closes
    void showThemeColorsWindow(KxWebViewJSContext& context);
    void reloadOnlineWebDialog(KxWebViewJSContext& context);
    void showMaximized(KxWebViewJSContext& context);
    void showMinimized(KxWebViewJSContext& context);

    void onBeautifyWebDialogHide();

signals:
    void setModalWidgetState(WidgetState state);
    void getModalWidgetState(WidgetState* state);
    void reloadWebDialog();
    void sendShowWindow();

private:
    void tellPreview(const QImage& slide);

    KxThemeColorsBeautifyController* m_controller; // a child
    QString m_callback;
};
