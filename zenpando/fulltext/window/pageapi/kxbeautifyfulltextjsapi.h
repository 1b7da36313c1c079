// What the page of the window calls, and the events that it gets: all as "statusChanged" with {"status", ...}. Calls
// that name a "callback" answer there, once; the others at once. Slides count from 1.
#pragma once

#include "zenpando/fulltext/window/frame/kxbeautifyfullcommonjsapi.h"
#include "zenpando/fulltext/window/pageapi/kxbeautifyfulltextguard.h"
#include "zenpando/fulltext/window/steps/kxcontroller.h"
#include "zenpando/online/matching/page_data.h"
#include "zenpando/web/utils/resource_report.h"

#include <optional>

class KxBeautifyFullTextDialog;

class KxBeautifyFullTextJsApi : public KxBeautifyFullCommonJsApi
{
    Q_OBJECT

public:
    using Controller = fulltext_beautify::KxController;

    KxBeautifyFullTextJsApi(KxWebViewContainer* container, KxBeautifyFullTextDialog& dialog);
    ~KxBeautifyFullTextJsApi() override;

    bool isSaved() const;   // nothing would be lost: no run is under way, and what was changed is saved
    bool isStarted() const; // there is something to save
    bool hasDocument() const { return m_controller->sourcePresentation() != nullptr; } // until it is closed
    void openFeedbackPage(const QString& address);

public slots:
    // The run.
    void analyze(KxWebViewJSContext& context);
    void start(KxWebViewJSContext& context); // "applyThemeBeautify": 0 with a new theme, 1 without
    void stop(KxWebViewJSContext& context);
    void finish(KxWebViewJSContext& context); // the page shows the result. "true": there is one that can be saved

    // What there is.
    void isBlankDoc(KxWebViewJSContext& context); // "true": it follows no theme yet
    void getEntrance(KxWebViewJSContext& context);
    void getThemeColor(KxWebViewJSContext& context);
    void getData(KxWebViewJSContext& context);         // "index": the slide's kind
    void getEncryptToken(KxWebViewJSContext& context); // "data"
    void getRecommendData(KxWebViewJSContext& context);
    void getRecognizeData(KxWebViewJSContext& context);  // "index", "callback"
    void getSlideThumbnail(KxWebViewJSContext& context); // "index", "width", "height", "type", "format", "callback"

    // One change at a time.
    void applyTheme(KxWebViewJSContext& context);            // "templateInfo", "fonts", "color", "callback"
    void applyThemeFont(KxWebViewJSContext& context);        // "fonts", "callback"
    void applyThemeColor(KxWebViewJSContext& context);       // "colors"
    void applySingleSlideTheme(KxWebViewJSContext& context); // "index", "followTheme", "callback"
    void beautifySlide(KxWebViewJSContext& context);         // "index", "url", "callback"

    void renderingSlideThumbnail(KxWebViewJSContext& context); // "rendering_type": what the page has drawn

private:
    struct Recommendation {
        QVariantList tags;
        slide_theme::ThemeTemplateFetchData theme;
    };

    void notify(const QString& status, const QVariantMap& data = {});
    void onScriptReady();
    void onStatusChanged(Controller::Status status, const QVariantMap& data);
    void onProgressChanged(int slideIndex, Controller::Status status);

    // Answers and refusals.
    static void refuse(KxWebViewJSContext& context, const QString& reason);
    void answerPage(const QString& callback, const QVariantMap& answer);
    fulltext_beautify::Answer answerOf(KxWebViewJSContext& context, const QString& what, bool enablesSave);
    QVariantMap recognizeAnswer(int slideIndex, const QJsonObject& slide);

    // The theme that the service recommends.
    static Future<QJsonObject> postPomraJson(const QString& path, const QVariantMap& body, const QVariantMap& headers);
    Future<Recommendation> fetchRecommendedTemplate();
    static Future<Recommendation> fetchTemplateDownloadInfo(Recommendation found, const QJsonObject& item);
    void requestRecommendedTheme();

    // Pictures.
    void showFirstSlide();
    Future<QString> makeSlideImage(int slideIndex, const QSize& size, const QString& format, bool isUsersSlide);
    void onThumbnailDelivered(bool isUsersSlide, int slideIndex);
    bool isThemeChanged() const;

    // Saving and closing.
    void setSaveState(bool enable);
    void notifySaving(bool enable, const QString& progress, bool saveAs);
    void save(bool saveAs, bool closes);
    void runSave(const QString& path, int format, bool closes);
    void endSave(ResourceApply end, bool saveAs);
    bool askForPath(QString& path, int& format) const;
    void onCloseShow();
    void onCloseClicked(int answer);

    KxBeautifyFullTextDialog& m_dialog;
    std::shared_ptr<slide_theme::ChangeThemeTimeInfoCollector> m_themeEvent;
    KxBeautifyFullTextGuard m_guard;
    Controller* m_controller;                                  // a child
    std::vector<std::function<void()>> m_pendingNotifications; // until the page's script is ready
    std::optional<Recommendation> m_recommendedTheme;
    PageDataCache m_pageData;
    QSize m_thumbnailSize;
    int m_deliveredThumbnails = 0;
    bool m_isScriptReady = false;
    bool m_isThemeRequested = false;
    bool m_startsWithTheme = false; // as soon as it is there
    bool m_isBlank = false;
    bool m_isFirstQuery = true; // of the data for recommendations: it reads the user's own document
    bool m_isSaved = false;
    bool m_isStarted = false;
};
