// What the page of themes asks for, in the window, in the ribbon's drop-down and behind the pane's own page API.
//
// Its owner sets the properties "entrance" and "oneClickFpccombValue" (the name under which the one-click change is
// switched on for this page).
#pragma once

#include "zenpando/beautify/pageapi/kxbeautifydocumentjsapi.h"
#include "zenpando/online/matching/page_data.h"
#include "zenpando/web/kxquarxnewurlcachedwidget.h"

class ChangeThemeSettingsStore;

class KxThemeJsApi : public KxBeautifyDocumentJsApi
{
    Q_OBJECT

public:
    using PageCallback = std::function<void(const QString& function, const QString& data)>;
    // With a callback, the events of this page's own go through it.
    explicit KxThemeJsApi(KxWebViewContainer* container, PageCallback callback = {}, QWidget* pageWidget = nullptr);
    ~KxThemeJsApi() override;

public slots:
    // "templateInfo" (the theme's record), "fonts", "applySelectSlide". The page hears "onDownloadSuccess" or
    // "onDownloadError" with the theme's number, then "applySuccess" or "applyFailure"; "applyDropped" when another
    // change has taken its place.
    void apply(KxWebViewJSContext& context);
    void enableOneKeyApply(KxWebViewJSContext& context);
    void OneKeyApply(KxWebViewJSContext& context); // "id", "resource_name", "moban_type", "file_type" ...

    void webLoadFinish(KxWebViewJSContext& context);
    void getEntrance(KxWebViewJSContext& context);
    void getMasterLayoutInfo(KxWebViewJSContext& context);
    void getRecommendData(KxWebViewJSContext& context);
    void getSlidePageCount(KxWebViewJSContext& context);
    void showHoverPreview(KxWebViewJSContext& context) override; // "id", "moban_type", "urls"
    void stopHoverPreview(KxWebViewJSContext& context);

    void widgetType(KxWebViewJSContext& context);
    void setWidgetType(KxWebViewJSContext& context);
    void titleUnit(KxWebViewJSContext& context);
    void setTitleUnit(KxWebViewJSContext& context);
    void changeThemeWinStatus(KxWebViewJSContext& context);
    void showMaximized(KxWebViewJSContext& context);
    void showMinimized(KxWebViewJSContext& context);
    // These hand their arguments to the page in its other form.
    void showSideWidget(KxWebViewJSContext& context);
    void showSeparateWidget(KxWebViewJSContext& context);
    void showChangeThemePopWidget(KxWebViewJSContext& context) { showSeparateWidget(context); }

    void convertSelectPres(KxWebViewJSContext& context); // a theme from a presentation of the user's own

    // The user's own themes.
    void openCloudDoc(KxWebViewJSContext& context);
    void
    deleteCloudDoc(KxWebViewJSContext& context); // "id", "fileId", "groupId"; asks first. Pages hear "deleteFinish"
    void uploadCloud(KxWebViewJSContext& context);
    void setUploadCloud(KxWebViewJSContext& context);

    void onSelectChange();
    void onApplySuccess();
    void onApplyFailure();
    void onDownloadSuccess(int id);
    void onDownloadError(int id);
    void closeWidget() { emit closeModalWidget(); }

signals:
    void closeModalWidget();
    void closeSideWidget();
    void closePopWidget();
    void setModalWidgetState(WidgetState state);
    void getModalWidgetState(WidgetState* state);
    void stopDownload();
    void toStopHoverPreview();
    void toShowHoverPreview(const QVariantMap& args);

private:
    void sendToPage(const QString& function, const QString& data = {});
    bool readThemeId(); // has it changed?
    void deleteCloudFile(const QString& id, qint64 groupId, qint64 fileId);
    void reportDeleteFinish(const QString& id, const QString& status, bool noFile = false);

    QPointer<ChangeThemeSettingsStore> m_store;
    QString m_themeId;
    PageDataCache m_pageData;
    PageCallback m_pageCallback;
};
