// Gives slides a theme, one in each turn of the event loop, inside a step that its owner keeps open.
//
// After setApplyOptions it needs two calls, in any order: start, once the slides have their kinds, and
// onTemplateDownloaded. Then each slide is "finished", and "allFinished" or "failure" ends it. Deleting it stops it at
// any time, also from its own signals.
#pragma once

#include "zenpando/theme/oneclick/ioneclickthemeschedule.h"
#include "zenpando/theme/oneclick/theme_records.h"
#include "zenpando/theme/template/run/taskqueue.h"
#include "zenpando/theme/template/slide/template_slide.h"

#include <map>
#include <optional>

class KxChangeThemeSlideInstance;

namespace slide_theme
{
class ChangeThemeContext;
class ChangeThemeTimeInfoCollector;
class IContentsFetchCtrl;
class ICloudTemplate;
} // namespace slide_theme

class KxChangeThemeController : public slide_theme::IOneClickThemeSchedule
{
    Q_OBJECT
public:
    // Indexes count from 0. The options outlive the controller; null stands for the defaults.
    KxChangeThemeController(_Presentation* presentation, std::vector<int> slideIndexes,
                            std::shared_ptr<slide_theme::ChangeThemeTimeInfoCollector> timeCollector,
                            const ThemeTemplateOptions* options);
    ~KxChangeThemeController() override;

    void setSlideIndexes(std::vector<int> indexes) { m_slideIndexes = std::move(indexes); } // before the start
    void setApplyOptions(const QVariantMap& templateInfo, bool contentTemplatesToFiles,
                         const QVariantMap& templateColors);

    // E_FAIL: nothing will follow.
    HRESULT start();
    HRESULT onTemplateDownloaded(const slide_theme::TemplataData& data, const QString& templateId, bool isTitleUnit,
                                 std::unique_ptr<slide_theme::IContentsFetchCtrl> contentsFetch);

    struct PageCounts {
        int pages = 0;
        int removed = 0;
        int overlapping = 0;
    };
    struct Counts {
        PageCounts text;
        PageCounts other;
    };
    Counts countPages() const;

    // For its slides.
    slide_theme::ChangeThemeTimeInfoCollector& timeCollector() const { return *m_timeCollector; }
    theme_template::TemplateApplyContext& applyContext() { return m_applyContext; }
    // True: the slide is run again when the file has come, or has failed to.
    bool downloadSlideTemplate(KxChangeThemeSlideInstance& asker, const slide_theme::ThemeTemplateParam& file);

signals:
    void finished(int slideIndex, int status); // 1 applied, 2 failed
    void allFinished();
    void failure(); // no slide could be changed, or the document was closed

private:
    friend class KxMultiRecognizePushTask;

    // One address is asked once, whichever slides wait for it.
    struct ContentsDownload {
        std::unique_ptr<slide_theme::ICloudTemplate> downloader;
        std::vector<std::pair<KxChangeThemeSlideInstance*, int>> askers; // with their numbers of items
        std::optional<QString> key;                                      // once it has ended; empty: it failed
    };

    bool report(OneClickThemeScheduleStage stage, double share); // false: a listener has deleted this
    void continueWithContents(const slide_theme::ThemeTemplateParams& files);
    void pushSlideTasksIfReady();
    std::vector<KxChangeThemeSlideInstance*> buildSlideTasks();
    void pushSlideTask(KxChangeThemeSlideInstance& instance);
    bool startDownload(ContentsDownload& download, const slide_theme::ThemeTemplateParam& file);
    void onDownloadEnded(ContentsDownload& download, const QString& key);
    void onSlideFinished(int slideIndex, int status);
    bool finishSlides();

    slide_theme::TaskQueue m_taskQueue;
    std::vector<int> m_slideIndexes;
    std::shared_ptr<slide_theme::ChangeThemeContext> m_context;
    std::shared_ptr<slide_theme::ChangeThemeTimeInfoCollector> m_timeCollector;
    const ThemeTemplateOptions* m_options;
    theme_template::TemplateApplyContext m_applyContext;
    std::unique_ptr<slide_theme::IContentsFetchCtrl> m_contentsFetch;
    std::map<QString, ContentsDownload> m_downloads;
    std::vector<std::unique_ptr<KxChangeThemeSlideInstance>> m_instances; // in the caller's order
    bool m_contentTemplatesToFiles = true;
    bool m_hasSlides = false;
    bool m_hasContents = false;
    size_t m_finishedCount = 0;
};
