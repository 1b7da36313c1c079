// Gives slides of an open presentation one theme of the service, as one step in the user's list: the theme and its
// fonts are fetched while the slides are recognised and moved onto standard layouts; then they take it one by one.
//
//     auto* change = new theme::KxApplyTheme(presentation, indexes);
//     connect(change, &KxApplyTheme::applyThemeFinished, change, &QObject::deleteLater);
//     if (succeeded(change->apply(data, theme, now)))
//         change->downloadFonts(fonts);
//
// An apply that has started ends with applyThemeFinished(), once and in a later turn; before it comes success(),
// failure() or downloadFailure(). After that nothing more runs, and no step is left open. Deleting the object earlier
// takes everything back.
#pragma once

#include "zenpando/document/designs/templatadata.h"
#include "zenpando/theme/oneclick/apply/themechange.h"
#include "zenpando/theme/template/run/kxchangethemecontroller.h"
#include "zenpando/theme/template/template_units.h"

#include <QJsonArray>
#include <QPointer>

class OpenWork;
class PageKindMapping;
class RepeatedColors;

namespace beautify_ai_recognize
{
class IRecognizeMarkingTag;
}

namespace slide_theme
{
class CollectDcInfo;
class PresentationMonitor;
class ThemeTrans;
} // namespace slide_theme

int themeRecognizeModel(); // 1 by the texts, 2 by pictures of the slides
void collectDocumentFileSize(const _Presentation& presentation, DurationMap& values);

namespace theme
{

struct ApplyThemeOptions {
    bool isTitleUnit = slide_theme::isTitleUnit();
    bool downloadToFile = false;
    int entryKind = 0; // what the reports say of the way that led here
    bool isProfessional = true;
    int recognizeModel = themeRecognizeModel();
    std::shared_ptr<slide_theme::ChangeThemeTimeInfoCollector> timeCollector = {}; // without: one of its own
    const ThemeTemplateOptions* templateOptions = nullptr;                         // without: loaded
};

class KxApplyTheme : public ThemeChange
{
    Q_OBJECT
public:
    static constexpr int oneClickEntry = 1;

    // Indexes count from 0.
    KxApplyTheme(_Presentation* presentation, const std::vector<int>& slideIndexes,
                 const ApplyThemeOptions& options = {});
    ~KxApplyTheme() override;

    void setAppSource(int source) { m_appSource = source; }
    void setCollectResult(bool collect) { m_collectResult = collect; }

    // data: "lists" (the file, unless it is given), "datas", "templateInfo". theme: "fonts", "color", "entrance",
    // "applyTime". Slides that show nothing but their layout are left out. E_FAIL: nothing has changed, and no signal
    // comes.
    virtual HRESULT apply(const QVariantMap& data, const QVariantMap& theme, qint64 startTime,
                          const slide_theme::TemplataData* given = nullptr, bool skipStandardLayout = false);
    // The theme whose number is the parameter "resource_id", with its fonts.
    void requestAndApply(_Presentation* presentation, const QVariantMap& params);

    void requestStandardLayout(); // queues the phase, unless it has begun
    KxChangeThemeController::Counts collectUnitCounts() const;
    // From recognizeFinished() on: what the classifier said of each slide of the document, and the code of its reply.
    const QJsonArray& recognizeResult() const { return m_recognizeResult; }
    int recognizeCode() const { return m_recognizeCode; }

public slots:
    // The change is taken back unless only fonts are missing; then it is the owner's to do so, with a step of his own
    // around it.
    void onCancelApply() override;
    void onStopDownload() override;

    void startStandardLayout();
    void preStandardLayout();
    void addSlideFinish(bool ok);

signals:
    void applyThemeFinished(); // after success(), which comes just before the step is committed, or another end

    void recognizeFinished();
    void standardLayoutFinished();
    void slideFinished(int slideIndex, int status);

    // For a progress window.
    void showSchedule();
    void addSchedulePercent(int slides);
    void updateScheduleExternPercent(int percent);

protected:
    // The first and the last thing inside the step.
    virtual HRESULT prepareSlides(const QVariantMap& theme);
    virtual HRESULT finishDesigns();

    virtual void onTemplateDownloaded(int templateId, const slide_theme::TemplataData& file);
    virtual void applyTemplatePresentation(); // finds the design that gets the theme's fonts and colours
    void showFontPercent(int percent) override { emit updateScheduleExternPercent(percent); }
    void commit() override;

    void setSlideIndexes(std::vector<int> indexes);
    void onAllSlideFinished();
    void fail(const QString& tag, const QString& why);
    void collectStay();

    std::vector<int> m_slideIndexes; // ascending
    QVariantMap m_colors;
    Design* m_templateDesign = nullptr;
    int m_finishedSlides = 0;

private:
    void changePresentation(_Presentation* presentation);
    bool startTemplateDownload(const QVariantMap& data);
    void collectDocumentMetrics();
    void onTemplateInfo(QVariantMap data, const QVariantMap& params);
    void onTemplateReady(int templateId, const slide_theme::TemplataData& file);
    void onTemplateDownloadFailure(int templateId);
    bool needsStandardLayout() const;
    void rememberColors(size_t position); // of m_slideIndexes
    void finishStandardLayout();
    QString moveToStandardLayouts(); // what went wrong, if anything
    void startController();
    void onSlideFinished(int slideIndex, int status);
    std::optional<int> stopWork();         // the number of a theme that was still on its way
    std::function<void()> stopDownloads(); // stops the work, and answers the notice of that theme
    void end(bool keepsSlides, const std::vector<std::function<void()>>& notices); // every end but the good one

    int m_appSource = 2;
    const int m_entryKind;
    const int m_recognizeModel;
    const bool m_downloadToFile;
    const bool m_isProfessional;
    const bool m_isTitleUnit;
    bool m_collectResult = true;
    bool m_standardLayoutStarted = false;

    int m_currentSlideId = -1;
    qint64 m_applyTime = 0;
    QString m_givenTemplateId;
    QString m_entrance;
    QVariantMap m_fonts;
    Design* m_standardDesign = nullptr;

    // The timers write to the collector, and the controller reads the options: they go first.
    std::shared_ptr<slide_theme::ChangeThemeTimeInfoCollector> m_timeCollector;
    std::optional<ScopedDurationTimer> m_totalTimer;
    std::optional<ScopedDurationTimer> m_downloadTimer;
    std::optional<ScopedDurationTimer> m_recognitionTimer;
    std::unique_ptr<ThemeTemplateOptions> m_options;
    std::unique_ptr<OpenWork> m_work;
    std::unique_ptr<slide_theme::ThemeTrans> m_themeTrans;
    std::unique_ptr<RepeatedColors> m_repeatedColors; // as the slides were seen
    std::unique_ptr<slide_theme::CollectDcInfo> m_collectInfo;
    std::unique_ptr<slide_theme::ICloudTemplate> m_cloudTemplate;
    std::unique_ptr<slide_theme::PresentationMonitor> m_monitor;
    std::unique_ptr<PageKindMapping> m_layoutMapper;
    QPointer<beautify_ai_recognize::IRecognizeMarkingTag> m_recognizer;
    QJsonArray m_recognizeResult;
    int m_recognizeCode = -99; // none
    std::unique_ptr<KxChangeThemeController> m_controller;
};

} // namespace theme
