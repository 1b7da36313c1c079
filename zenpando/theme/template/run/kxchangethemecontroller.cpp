/*
 * Runs a theme change through a task queue, after two preparations that may end in either order:
 * start makes an instance for each slide, and onTemplateDownloaded gets the theme's list of agenda
 * files. When both are in, the slides are numbered and each gets a task. An agenda that needs a
 * file of its own waits for a download and is queued again when that ends. The finished signals of
 * the slides are counted, and the last one leads to finishSlides.
 */
#include "zenpando/theme/template/run/kxchangethemecontroller.h"

#include "host/document/design.h"
#include "host/document/slide.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/theme/oneclick/fetch/contentsfetchctrl.h"
#include "zenpando/theme/template/changethemetimeinfocollector.h"
#include "zenpando/theme/template/download/icloudtemplate.h"
#include "zenpando/theme/template/fonts/theme_fonts.h"
#include "zenpando/theme/template/run/changethemecontext.h"
#include "zenpando/theme/template/run/kxchangethemeslideinstance.h"
#include "zenpando/theme/template/run/push_tasks.h"
#include "zenpando/theme/template/slide/agenda_entries.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using namespace slide_theme;
using Instance = KxChangeThemeSlideInstance;

KxChangeThemeController::KxChangeThemeController(_Presentation* presentation, std::vector<int> slideIndexes,
                                                 std::shared_ptr<ChangeThemeTimeInfoCollector> timeCollector,
                                                 const ThemeTemplateOptions* options)
    : m_slideIndexes(std::move(slideIndexes))
    , m_context(std::make_shared<ChangeThemeContext>(presentation))
    , m_timeCollector(std::move(timeCollector))
    , m_options(options)
{
}

KxChangeThemeController::~KxChangeThemeController() = default;

void KxChangeThemeController::setApplyOptions(const QVariantMap& templateInfo, bool contentTemplatesToFiles,
                                              const QVariantMap& templateColors)
{
    m_applyContext.templateInfo = templateInfo;
    m_applyContext.templateData = templateColors;
    m_contentTemplatesToFiles = contentTemplatesToFiles;
}

HRESULT KxChangeThemeController::start()
{
    // A second call must not make the instances again, as queued tasks may refer to them.
    if (!m_instances.empty())
        return S_FALSE;
    for (const int index : m_slideIndexes) {
        // An index listed twice or without a slide is left out. For the first to be noticed, each
        // index has to enter the context within this loop.
        _Slide* slide = m_context->hasSlide(index) ? nullptr : getSlideByIndex(m_context->presentation(), index + 1);
        if (!slide)
            continue;
        m_context->addSlides({index});
        m_instances.push_back(
            std::make_unique<Instance>(m_context, m_options, index, slide->tags().value(TagKey::slideType)));
        connect(m_instances.back().get(), &Instance::finished, this, &KxChangeThemeController::onSlideFinished);
    }
    if (m_instances.empty())
        return E_FAIL;
    // The task runs in a later turn of the event loop, so no progress is told from inside start.
    m_taskQueue.push(std::make_shared<KxMultiRecognizePushTask>(*this));
    return S_OK;
}

HRESULT KxChangeThemeController::onTemplateDownloaded(const TemplataData& data, const QString& templateId,
                                                      bool isTitleUnit,
                                                      std::unique_ptr<IContentsFetchCtrl> contentsFetch)
{
    if (!data.presentation() || !m_context->presentation())
        return E_FAIL;
    // The theme has to be in the context before any slide task runs, since openTemplate reads it
    // there.
    m_context->setTemplate(data, isTitleUnit);
    m_applyContext.templatePresentation = data.presentation();
    // The member keeps the fetch alive after this call, as its answer may come later.
    m_contentsFetch = std::move(contentsFetch);

    // Without the list, agendas take the theme's own slide or its layout. The user's own themes have no list.
    const auto fetched = [this](QObject*, const ThemeContentsResponseData& contents) {
        // Queued, so that a listener who deletes the controller doesn't do so from inside the
        // fetch or this method. The list is copied, because the response belongs to the caller.
        QMetaObject::invokeMethod(
            this, [this, files = contents.params] { continueWithContents(files); }, Qt::QueuedConnection);
    };
    const auto notFetched = [this, fetched](const ThemeErrorInfo&) { fetched(this, {}); };
    // Mode 0, no fetch object and a fetch that doesn't start all hand on an empty list. Without
    // that m_hasContents would stay false and no slide would get its task.
    if (data.mode() == 0 || !m_contentsFetch ||
        !m_contentsFetch->getContentsAsync(templateId, this, fetched, notFetched))
        notFetched({});
    return S_OK;
}

bool KxChangeThemeController::report(OneClickThemeScheduleStage stage, double share)
{
    // The pointer turns null if a listener deletes the controller during the signal. On false,
    // callers have to return at once without touching a member.
    const QPointer self(this);
    emit progressed(stage, share);
    return self;
}

void KxChangeThemeController::continueWithContents(const ThemeTemplateParams& files)
{
    // Only the first answer counts. A later one would replace the list while slides may be using
    // it.
    if (m_hasContents || !report(StageTemplateLoaded, 0.05))
        return;
    m_context->setContentsTemplates(files);
    m_hasContents = true;
    pushSlideTasksIfReady();
}

void KxChangeThemeController::pushSlideTasksIfReady()
{
    // Reached from both preparations, and passed only by the later one. The flags are tested
    // before report, so the stage isn't told too early.
    if (!m_hasSlides || !m_hasContents || !report(StageSlidesClassified, 0.1))
        return;
    for (Instance* instance : buildSlideTasks())
        pushSlideTask(*instance);
}

// Also where an entry was worded anew on one of them.
static bool isSameAgenda(const QStringList& one, const QStringList& other)
{
    const auto common = std::ranges::count_if(one, [&](const QString& entry) { return other.contains(entry); });
    // More than half of the longer list has to be shared. Of 4 entries each, 3 in common give 6 >
    // 4 and pass, while 2 give 4 > 4 and don't. Two empty lists are equal, so agendas without
    // readable entries count as the same.
    return one == other || 2 * common > std::max(one.size(), other.size());
}

// Sections and agendas come last. Agendas count on from one to the next, unless the same one comes again, or they say
// where they begin.
std::vector<Instance*> KxChangeThemeController::buildSlideTasks()
{
    std::vector<Instance*> pages;
    std::vector<Instance*> sections;
    // All numbers are worked out before the first slide task is queued, so they come from the
    // slides as the user left them.
    const QHash<int, int> sectionNumbers = m_context->sectionNumbers();
    std::vector<std::pair<QStringList, int>> agendas; // their entries, and how many stand on others before them
    int itemCount = 0;
    // Agendas are counted in the order of the instances, which is the caller's order of indexes.
    for (const std::unique_ptr<Instance>& instance : m_instances) {
        const bool isSection = instance->pageKind() == QLatin1String("sectionTitle");
        const bool isAgenda = instance->pageKind() == QLatin1String("contents");
        // A section that has no entry among the numbers gets 0.
        if (const _Slide* slide = isSection ? m_context->slide(instance->slideIndex()) : nullptr)
            instance->setSectionNumber(sectionNumbers.value(slide->id()));
        if (isAgenda) {
            const int items = m_context->contentsItemCount(instance->slideIndex());
            instance->setContentsItemCount(items);
            const QStringList entries = m_context->contentsEntries(instance->slideIndex());
            const auto known =
                std::ranges::find_if(agendas, [&](const auto& agenda) { return isSameAgenda(agenda.first, entries); });
            // If an agenda of 4 items comes first, comes again, and is followed by a different
            // one, their offsets are 0, 0 and 4.
            const int offset = known == agendas.end() ? itemCount : known->second;
            _Slide* slide = m_context->slide(instance->slideIndex());
            const int first = slide ? theme_template::firstNumberOf(*slide) : 0;
            // A number found on the slide goes before the count: a first number of 5 means that 4
            // entries stand before it. 0 stands for none found.
            instance->setContentsOffset(first > 0 ? first - 1 : offset);
            if (known == agendas.end()) {
                agendas.emplace_back(entries, offset);
                itemCount += items;
            }
        }
        (isSection || isAgenda ? sections : pages).push_back(instance.get());
    }
    pages.insert(pages.end(), sections.begin(), sections.end());
    return pages;
}

void KxChangeThemeController::pushSlideTask(Instance& instance)
{
    m_taskQueue.push(std::make_shared<KxChangeThemeSlideInstancePushTask>(*this, instance));
}

bool KxChangeThemeController::downloadSlideTemplate(Instance& asker, const ThemeTemplateParam& file)
{
    // A std::map doesn't move its elements when others are added, so the callbacks may hold this
    // reference as long as the entry exists.
    ContentsDownload& download = m_downloads[file.storageUrl];
    // A downloader that is set means the address was asked before. A failed start is noted as an
    // ended download with an empty key.
    if (!download.downloader && !startDownload(download, file))
        download.key = QString();
    download.askers.emplace_back(&asker, file.itemCount);
    // No further signal will come for a download that has ended, so its end is played again for
    // the new asker. Queued, it comes after the asker's run has returned.
    if (download.key)
        QMetaObject::invokeMethod(
            this, [this, &download] { onDownloadEnded(download, *download.key); }, Qt::QueuedConnection);
    return true;
}

bool KxChangeThemeController::startDownload(ContentsDownload& download, const ThemeTemplateParam& file)
{
    const auto arrived = [this, &download, url = file.storageUrl](int, const TemplataData& data) {
        // The data is stored under the address before the askers are queued, because the same
        // address is handed to them as their key.
        m_applyContext.contentsTemplates.insert(url, data);
        onDownloadEnded(download, url);
    };
    const auto lost = [this, &download] { onDownloadEnded(download, {}); };
    download.downloader = createCloudTemplate(m_contentTemplatesToFiles);
    ICloudTemplate* downloader = download.downloader.get();
    // A file without its theme's number is told of as if it were a theme.
    for (const auto signal : {&ICloudTemplate::downloadContentSuccess, &ICloudTemplate::downloadSuccess})
        connect(downloader, signal, this, arrived, Qt::QueuedConnection);
    // The signals are connected before takeReply, so none is missed. They are queued, so even an
    // answer given during that call arrives after downloadSlideTemplate has entered the asker.
    for (const auto signal : {&ICloudTemplate::downloadContentFailure, &ICloudTemplate::downloadFailure})
        connect(downloader, signal, this, lost, Qt::QueuedConnection);

    const QVariantMap entry{{"id", file.templateId},          {"item_count", file.itemCount},
                            {"storage_url", file.storageUrl}, {"md5", file.md5},
                            {"file_size", file.fileSize},     {"extra", QVariantMap{{"file_key", QString()}}}};
    return downloader->takeReply({{"lists", QVariantList{entry}}});
}

void KxChangeThemeController::onDownloadEnded(ContentsDownload& download, const QString& key)
{
    download.key = key;
    // The askers are taken out first, so each wait is answered once. The loop reads its own copy,
    // which lasts even if a listener deletes the controller, and the download with it.
    for (const auto& [asker, itemCount] : std::exchange(download.askers, {})) {
        if (!report(StageSlideQueued, 0))
            return;
        // After a failure the entry goes, so the agenda finds no file on its next run and carries
        // on without one instead of asking again.
        if (key.isEmpty())
            m_context->contentsTemplates().remove(itemCount);
        else if (const auto file = m_context->contentsTemplates().value(itemCount))
            file->keyText = key;
        pushSlideTask(*asker);
    }
}

void KxChangeThemeController::onSlideFinished(int slideIndex, int status)
{
    const QPointer self(this);
    emit finished(slideIndex, status);
    // The pointer is tested before the counter is touched. A waiting agenda sends no signal, so
    // the count can't be full before it is done.
    if (!self || ++m_finishedCount != m_instances.size())
        return;
    if (finishSlides())
        emit allFinished();
    else
        emit failure();
}

bool KxChangeThemeController::finishSlides()
{
    _Presentation* presentation = m_context->presentation();
    const auto isApplied = [](const auto& instance) { return instance->status() == Instance::Applied; };
    if (!presentation || std::ranges::none_of(m_instances, isApplied))
        return false;

    // An applied slide has passed openTemplate, which succeeds only with a design, so the pointer
    // isn't null here.
    Design& design = *m_context->templateDesign();
    std::vector<int> indexes;
    for (const std::unique_ptr<Instance>& instance : m_instances) {
        _Slide* slide = m_context->slide(instance->slideIndex());
        if (!slide)
            continue;
        // Read anew, since the slide may have moved since the start. Slide indexes count from 1,
        // the list from 0.
        indexes.push_back(slide->index() - 1);
        // What could not be laid out anew still gets the design, with its content where it is.
        if (!isApplied(instance))
            inStep(*presentation, Step::ChangeTheme,
                   [&] { return applyTemplateSlideOfKind(m_applyContext, *slide, design, {}, {m_options}); });
    }
    design.setPreserved(false);
    // Comes after the loop, so that slides which took the design only there get the fonts too.
    applyThemeFontsToSlides(*presentation, indexes);
    m_timeCollector->setValue(QStringLiteral("page_count"), int(m_slideIndexes.size()));
    return true;
}

KxChangeThemeController::Counts KxChangeThemeController::countPages() const
{
    Counts counts;
    for (const std::unique_ptr<Instance>& instance : m_instances) {
        // Slides that were not recognised fall under the others. A failed slide counts as a page,
        // but its outcome was cleared, so it adds nothing to the two other sums.
        PageCounts& kind = instance->pageKind() == QLatin1String("text") ? counts.text : counts.other;
        ++kind.pages;
        kind.removed += instance->outcome().removedFlag;
        kind.overlapping += instance->outcome().overlapFlag;
    }
    return counts;
}
