/*
 * Takes a document through one change of theme, from the request to a committed or dropped step.
 * requestAndApply() fetches the theme's description, apply() opens the step and starts the
 * download, and the controller then works on the slides until onAllSlideFinished() does the work
 * for the whole deck. Success leaves through commit(), the other outcomes through end(). m_work
 * marks a change under way, m_themeTrans holds its step, and m_hasEnded shuts the object for good.
 * Listeners may cancel or delete the object inside a signal, so code that emits goes on only if
 * goesOnAfter() allows it.
 */
#include "zenpando/theme/oneclick/apply/kxapplytheme.h"

#include "host/base/openwork.h"
#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/slide.h"
#include "host/runtime/kxloggerlite.h"
#include "zenpando/beautify/apply/memory/colours/look_colors.h"
#include "zenpando/beautify/apply/memory/colours/repeated_colors.h"
#include "zenpando/beautify/recognition/irecognizemarkingtag.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/steps.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/theme/changetheme/apply/theme_parts.h"
#include "zenpando/theme/colour/alike_logos.h"
#include "zenpando/theme/oneclick/collectdcinfo.h"
#include "zenpando/theme/oneclick/fetch/contentsfetchctrl.h"
#include "zenpando/theme/oneclick/presentationmonitor.h"
#include "zenpando/theme/oneclick/themetrans.h"
#include "zenpando/theme/template/changethemetimeinfocollector.h"
#include "zenpando/theme/template/download/icloudtemplate.h"
#include "zenpando/theme/template/download/requesttemplateinfo.h"
#include "zenpando/theme/template/fonts/theme_fonts.h"
#include "zenpando/theme/template/pages/pagekindmapping.h"
#include "zenpando/theme/template/slide/ornaments.h"
#include "zenpando/theme/template/themetemplateoptions.h"

#include <QDateTime>
#include <QFileInfo>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using namespace slide_theme;

void collectDocumentFileSize(const _Presentation& presentation, DurationMap& values)
{
    // An empty path means there is no file to measure, so no value is recorded at all.
    if (!presentation.path().isEmpty())
        addDuration(values, QStringLiteral("user_document_file_size"), QFileInfo(presentation.fullName()).size());
}

namespace theme
{

namespace
{

const QString logTag = QStringLiteral("zenpando convert");
const QString workName = QStringLiteral("a change of theme");

std::vector<int> eachOnce(std::vector<int> indexes)
{
    // std::unique drops only equal neighbours, hence the sort: {4, 1, 4} becomes {1, 4}.
    std::ranges::sort(indexes);
    indexes.erase(std::unique(indexes.begin(), indexes.end()), indexes.end());
    return indexes;
}

// A deck that keeps its arrangement as a whole keeps the faces that its lines were broken for.
HRESULT takeFontsOfOthers(_Presentation& document)
{
    const std::vector<_Slide*> kept = slidesInOwnArrangement(document);
    // With 3 of 10 slides kept, those 3 follow the theme's fonts. With 10 of 10 the comparison is
    // false and the fonts stay as they are.
    return int(kept.size()) < document.slides().count() ? followThemeFonts(kept) : S_OK;
}

// On a page of the theme, but arranged as they were.
HRESULT hideOrnamentsOfReturned(_Presentation& document, const Design* theme)
{
    // The first failure sticks: the remaining slides are passed over and the caller gets that
    // code.
    HRESULT code = S_OK;
    for (_Slide* slide : document.slides().all())
        if (!failed(code) && slide->design() == theme && slide->tags().contains(recoloredCopy))
            code = theme_template::hideOrnamentsInTheWay(*slide);
    return code;
}

} // namespace

// Template options of the caller are copied, otherwise defaults are made and then loaded.
// m_collectInfo starts out empty but not null, so it can be used before apply() replaces it.
KxApplyTheme::KxApplyTheme(_Presentation* presentation, const std::vector<int>& slideIndexes,
                           const ApplyThemeOptions& options)
    : m_slideIndexes(eachOnce(slideIndexes))
    , m_entryKind(options.entryKind)
    , m_recognizeModel(options.recognizeModel)
    , m_downloadToFile(options.downloadToFile)
    , m_isProfessional(options.isProfessional)
    , m_isTitleUnit(options.isTitleUnit)
    , m_timeCollector(options.timeCollector
                          ? options.timeCollector
                          : std::make_shared<ChangeThemeTimeInfoCollector>("pomra_changetheme_upload"))
    , m_options(std::make_unique<ThemeTemplateOptions>(options.templateOptions ? *options.templateOptions
                                                                               : ThemeTemplateOptions()))
    , m_collectInfo(std::make_unique<CollectDcInfo>(QVariantMap(), 0))
{
    m_totalTimer.emplace(&m_timeCollector->durations(), QStringLiteral("total_time"));
    if (!options.templateOptions)
        loadThemeTemplateOptions(*m_options);
    // Comes last because the controller built there takes the time collector and a plain pointer
    // to m_options, which must outlive it.
    changePresentation(presentation);
}

KxApplyTheme::~KxApplyTheme()
{
    // Set before the work stops, so that a fail() or a cancel caused by the stopping returns at
    // once.
    m_hasEnded = true;
    stopWork();
}

void KxApplyTheme::changePresentation(_Presentation* presentation)
{
    setPresentation(presentation);
    m_monitor = std::make_unique<PresentationMonitor>();
    m_monitor->setPresentation(presentation);
    connect(m_monitor.get(), &PresentationMonitor::destroyed, this, [this] {
        // Everything that works on the document goes immediately. The failure is told later,
        // outside the monitor's signal, and only if a change was under way.
        m_presentationLife.reset();
        delete m_recognizer;
        m_controller.reset();
        if (m_work)
            later([this] { fail(logTag, QStringLiteral("the document was closed")); });
    });

    m_controller =
        std::make_unique<KxChangeThemeController>(presentation, m_slideIndexes, m_timeCollector, m_options.get());
    connect(m_controller.get(), &KxChangeThemeController::finished, this, &KxApplyTheme::onSlideFinished);
    connect(m_controller.get(), &KxChangeThemeController::allFinished, this, &KxApplyTheme::onAllSlideFinished);
    connect(m_controller.get(), &KxChangeThemeController::progressed, this, &KxApplyTheme::progressed);
    connect(m_controller.get(), &KxChangeThemeController::failure, this,
            [this] { fail(logTag, QStringLiteral("no slide took the theme")); });
}

void KxApplyTheme::setSlideIndexes(std::vector<int> indexes)
{
    // The controller must get the list before the move, which leaves indexes without a dependable
    // content.
    m_controller->setSlideIndexes(indexes);
    m_slideIndexes = std::move(indexes);
}

// --- the start ---

HRESULT KxApplyTheme::apply(const QVariantMap& data, const QVariantMap& theme, qint64 startTime,
                            const TemplataData* given, bool skipStandardLayout)
{
    // S_OK only means that the work has begun; the outcome comes through signals. E_FAIL is
    // returned without any signal, also for a second call while a step is open.
    _Presentation* document = presentation();
    if (!document || m_hasEnded || m_themeTrans)
        return E_FAIL;
    // Indexes count from 0 and item() from 1, so index 0 asks for item(1). Indexes without a slide
    // and slides that show only their layout drop out, and if none is left the call fails before a
    // step is opened.
    std::vector<int> indexes = m_slideIndexes;
    std::erase_if(indexes, [&](int index) {
        _Slide* slide = document->slides().item(index + 1);
        return !slide || showsOnlyItsLayout(*slide);
    });
    if (indexes.empty())
        return E_FAIL;
    setSlideIndexes(indexes);

    // False with a step of the caller's around this one.
    document->transactionTool().readyForUser();
    if (document->textEditState() != 0)
        document->selection().unselect();
    // Kept as an id because positions and pointers may not survive the change.
    // onAllSlideFinished() selects this slide again; -1 stands for no current slide.
    m_currentSlideId = document->selection().currentSlide() ? document->selection().currentSlide()->id() : -1;
    m_themeTrans = std::make_unique<ThemeTrans>(document);
    m_themeTrans->begin(stepName(Step::ChangeTheme));
    std::vector<_Slide*> slides;
    for (const int index : m_slideIndexes)
        slides.push_back(document->slides().item(index + 1));
    // Must see the slides before anything below changes them, since keep() uses it once they have
    // the theme.
    m_repeatedColors = std::make_unique<RepeatedColors>(slides);
    // Has to be replaced before the download starts, because the download's signals are connected
    // to this very object.
    m_collectInfo = std::make_unique<CollectDcInfo>(data.value("templateInfo").toMap(), startTime);
    // A given file needs no download. On failure the open step is dropped, which also lets apply()
    // be called again.
    if (failed(prepareSlides(theme)) || (!given && !startTemplateDownload(data))) {
        m_themeTrans.reset();
        return E_FAIL;
    }

    // After requestAndApply() there is already one. The new one is made before the old one is
    // released, so the work stays marked throughout.
    m_work = std::make_unique<OpenWork>(workName);
    // A missing or zero applyTime falls back to startTime, as it does for calls from
    // onTemplateInfo().
    m_applyTime = theme.value("applyTime").toLongLong() != 0 ? theme.value("applyTime").toLongLong() : startTime;
    m_fonts = theme.value("fonts").toMap();
    m_entrance = theme.value("entrance").toString();
    collectDocumentMetrics();
    m_downloadTimer.emplace(&m_timeCollector->durations(), QStringLiteral("download_theme_time"));
    m_controller->setApplyOptions(data.value("datas").toMap(), m_downloadToFile, theme.value("color").toMap());

    // The file is copied into the call, as the caller's pointer need not last that long. Template
    // id 0 later tells onTemplateDownloaded() to use m_givenTemplateId.
    if (given) {
        m_givenTemplateId = data.value("datas").toMap().value("id").toString();
        later([this, file = *given] { onTemplateReady(0, file); });
    }
    if (!m_slideIndexes.empty() && skipStandardLayout)
        later([this] { startController(); });
    else if (!m_slideIndexes.empty())
        requestStandardLayout();
    return S_OK;
}

// Runs inside the open step and before the download. A failure code from here makes apply() drop
// the step.
HRESULT KxApplyTheme::prepareSlides(const QVariantMap&)
{
    return S_OK;
}

void KxApplyTheme::collectDocumentMetrics()
{
    DurationMap& values = m_timeCollector->durations();
    collectDocumentFileSize(*presentation(), values);
    // Relies on apply() having removed the indexes without a slide, as the result of item() is
    // used unchecked.
    for (const int index : m_slideIndexes) {
        Shapes& shapes = presentation()->slides().item(index + 1)->shapes();
        addDuration(values, QStringLiteral("shape_count"), qint64(collectSlideShapes(shapes, Collect::Leaves).size()));
    }
}

void KxApplyTheme::requestAndApply(_Presentation* presentation, const QVariantMap& params)
{
    // m_themeTrans doesn't exist until the reply is in, so m_work is what turns away a second
    // request in the meantime.
    if (m_hasEnded || m_work)
        return;
    m_applyTime = QDateTime::currentMSecsSinceEpoch();
    m_collectInfo = std::make_unique<CollectDcInfo>(params, 0);
    m_work = std::make_unique<OpenWork>(workName);
    changePresentation(presentation);
    if (!goesOnAfter(&KxApplyTheme::showSchedule))
        return;

    // Owned by this object in case no reply comes. When one does, deleteLater() is needed because
    // the request is still emitting its signal.
    auto* request = new RequestTemplateInfo(this);
    connect(request, &RequestTemplateInfo::requestFinish, this, [=, this](const QVariantMap& reply) {
        request->deleteLater();
        later([=, this] { onTemplateInfo(reply, params); });
    });
    request->request(params.value("resource_id").toInt());
}

void KxApplyTheme::onTemplateInfo(QVariantMap data, const QVariantMap& params)
{
    const QVariantList files = data.value("lists").toList();
    if (files.isEmpty())
        return fail(logTag, QStringLiteral("the theme is not known"));
    // apply() reads the parameters back under this key for its CollectDcInfo.
    data.insert("templateInfo", params);
    const QVariantList fonts = files.first().toMap().value("extra").toMap().value("font_list").toList();
    QVariantMap theme;
    if (!fonts.isEmpty())
        theme.insert("fonts", QVariantMap{{"lists", fonts}});
    // apply() fails silently, so the failure is told here. The fonts are fetched only once the
    // change has started.
    if (failed(apply(data, theme, m_applyTime)))
        return fail(logTag, QStringLiteral("the apply did not start"));
    downloadFonts(fonts);
}

// --- the theme's file ---

bool KxApplyTheme::startTemplateDownload(const QVariantMap& data)
{
    // The signals are connected before takeReply(), so an answer given during that call isn't
    // lost. later() holds it back until apply() has set its timer and the other fields.
    m_cloudTemplate = createCloudTemplate(m_downloadToFile);
    ICloudTemplate* download = m_cloudTemplate.get();
    connect(download, &ICloudTemplate::downloadSuccess, this,
            [this](int id, const TemplataData& file) { later([=, this] { onTemplateReady(id, file); }); });
    connect(download, &ICloudTemplate::downloadFailure, this,
            [this](int id) { later([=, this] { onTemplateDownloadFailure(id); }); });
    connect(download, &ICloudTemplate::startCloudTemplateDownloadCollectDcInfo, m_collectInfo.get(),
            &CollectDcInfo::startResourceDownload);
    connect(download, &ICloudTemplate::postCloudTemplateDownloadResult, m_collectInfo.get(),
            &CollectDcInfo::postResourceDownloadResult);
    return download->takeReply(data);
}

void KxApplyTheme::onTemplateReady(int templateId, const TemplataData& file)
{
    m_downloadTimer.reset();
    if (!goesOnAfter(&KxApplyTheme::progressed, StageTemplateDownloaded, 0.05))
        return;
    // A file without a presentation counts as a failed download, so downloadSuccess is not emitted
    // for it.
    if (!file.presentation())
        return onTemplateDownloadFailure(templateId);
    if (!goesOnAfter(&KxApplyTheme::downloadSuccess, templateId))
        return;
    // The download takes time and the signals above run foreign code, so the document is checked
    // again just before the change.
    if (!presentation() || presentation()->slideShowState() != 0)
        return fail(logTag, QStringLiteral("the document can't be changed now"));
    if (goesOnAfter(&KxApplyTheme::showSchedule))
        onTemplateDownloaded(templateId, file);
}

void KxApplyTheme::onTemplateDownloadFailure(int templateId)
{
    // A missing file is told as downloadFailure and not as failure, so listeners can tell the two
    // apart.
    if (goesOnAfter(&KxApplyTheme::progressed, StageTemplateDownloaded, 0.05))
        end(false, {[=, this] { emit downloadFailure(templateId); }});
}

void KxApplyTheme::onTemplateDownloaded(int templateId, const TemplataData& file)
{
    const qint64 fileSize = restoreDocumentThemeData(file, m_restoreData, m_timeCollector.get());
    addDuration(m_timeCollector->durations(), QStringLiteral("theme_file_size"), fileSize);
    const QString id = templateId != 0 ? QString::number(templateId) : m_givenTemplateId;
    if (!m_controller || failed(m_controller->onTemplateDownloaded(
                             file, id, m_isTitleUnit, std::make_unique<ContentsFetchCtrl>(m_isProfessional))))
        fail(logTag, QStringLiteral("the theme was not taken"));
}

// --- the slides ---

void KxApplyTheme::startController()
{
    // This call was queued, so the controller may be gone by now. If the change has already ended,
    // fail() does nothing.
    if (!m_controller || failed(m_controller->start()))
        fail(logTag, QStringLiteral("m_changeThemeController is null"));
}

void KxApplyTheme::onSlideFinished(int slideIndex, int status)
{
    // Counted before the signals, so the number is right even if a listener stops the change. With
    // 4 slides each one reports 0.05, together 0.2.
    ++m_finishedSlides;
    if (goesOnAfter(&KxApplyTheme::progressed, StageSlideApplied, 0.2 / double(m_slideIndexes.size())) &&
        goesOnAfter(&KxApplyTheme::addSchedulePercent, 1))
        emit slideFinished(slideIndex, status);
}

void KxApplyTheme::applyTemplatePresentation()
{
    // Reads the design from the first chosen slide, so it is meaningful only after the slides have
    // taken the theme, and the list must not be empty.
    m_templateDesign = presentation()->slides().item(m_slideIndexes.front() + 1)->design();
}

void KxApplyTheme::onAllSlideFinished()
{
    _Presentation* document = presentation();
    if (!document)
        return fail(logTag, QStringLiteral("the document was closed"));
    if (_Slide* current = document->findSlideById(m_currentSlideId))
        current->select();
    applyTemplatePresentation();
    applyThemeTemplateParts(m_templateDesign, m_entrance, m_finishedSlides, m_applyTime, m_fonts, m_colors);
    // The chain runs from left to right and stops at the first failure, so fonts and ornaments are
    // looked at only after the slides have been brought back. A failure here drops the whole step.
    if (const FormerSlides* former = m_controller->applyContext().former.get())
        if (failed(former->bringBackLosers(*document, m_templateDesign->master())) ||
            failed(takeFontsOfOthers(*document)) || failed(hideOrnamentsOfReturned(*document, m_templateDesign)))
            return fail(logTag, QStringLiteral("a slide can't keep its arrangement"));
    if (m_repeatedColors && failed(m_repeatedColors->keep()))
        return fail(logTag, QStringLiteral("equal things can't have one colour"));
    theme_color::layPapersAlike(document->slides().all());
    if (m_collectResult)
        m_collectInfo->collectLoad(m_entryKind == oneClickEntry, QStringLiteral("success"));
    refreshPresentation(document);

    // From here on a cancel or a stop keeps the slides: end() then commits the step instead of
    // dropping it.
    m_isApplied = true;
    m_totalTimer.reset();
    if (!goesOnAfter(&KxApplyTheme::templateApplyFinish, document))
        return;
    // While fonts are awaited the step stays open and nothing is committed here.
    if (awaitsFonts())
        emit switchFontPercent();
    else if (goesOnAfter(&KxApplyTheme::progressed, StageFinished, 1.0))
        commit();
}

KxChangeThemeController::Counts KxApplyTheme::collectUnitCounts() const
{
    return m_controller ? m_controller->countPages() : KxChangeThemeController::Counts();
}

// --- the end ---

HRESULT KxApplyTheme::finishDesigns()
{
    // Runs before the step is committed, so removing the unused design belongs to the same step as
    // the slides.
    if (m_standardDesign && !m_standardDesign->isFree() && !m_standardDesign->master().isUsed())
        m_standardDesign->remove();
    return S_OK;
}

void KxApplyTheme::commit()
{
    if (!presentation() || failed(finishDesigns()))
        return fail(logTag, QStringLiteral("the change could not be completed"));
    // Set before success goes out, so a listener that cancels in response finds the change already
    // ended.
    m_hasEnded = true;
    // The owner's step around this one is committed on success, and may take this object with it.
    const QPointer self(this);
    // As locals both outlive this object if a listener deletes it. They are released in reverse
    // order, the step before the work.
    const std::unique_ptr<OpenWork> work = std::move(m_work);
    const std::unique_ptr<ThemeTrans> step = std::move(m_themeTrans);
    emit success();
    step->commit();
    if (self)
        emit applyThemeFinished();
}

std::optional<int> KxApplyTheme::stopWork()
{
    delete m_recognizer;
    m_controller.reset();
    stopFontDownload();
    // The count is returned only if a download was really stopped; an empty result tells
    // stopDownloads() to stay silent.
    if (m_cloudTemplate && m_cloudTemplate->stop())
        return m_cloudTemplate->itemCount();
    return {};
}

// The order matters: the flag blocks a second end, the work stops, the step is settled, and only
// then do listeners hear of it. They therefore find the document in its final state.
void KxApplyTheme::end(bool keepsSlides, const std::vector<std::function<void()>>& notices)
{
    m_hasEnded = true;
    const std::unique_ptr<OpenWork> work = std::move(m_work);
    stopWork();
    // Keeping the slides also takes a living document and tidy designs. Whatever was not committed
    // here is dropped by the reset.
    if (m_themeTrans && keepsSlides && presentation() && succeeded(finishDesigns()))
        m_themeTrans->commit();
    m_themeTrans.reset();

    const QPointer self(this);
    // Any notice may delete this object, so each one is preceded by a check.
    for (const std::function<void()>& notice : notices)
        if (self)
            notice();
    if (self)
        emit applyThemeFinished();
}

void KxApplyTheme::fail(const QString& tag, const QString& why)
{
    // Only the first failure counts; those that arrive after an end are neither logged nor told.
    if (m_hasEnded)
        return;
    KxLoggerLite::writeError(tag, why);
    end(false, {[this] { emit failure(); }});
}

std::function<void()> KxApplyTheme::stopDownloads()
{
    // stopWork() runs now, while the caller is still building the notices. Only the signal waits
    // until end() has settled the step.
    return [this, id = stopWork()] {
        if (id)
            emit downloadFailure(*id);
    };
}

void KxApplyTheme::onCancelApply()
{
    if (m_hasEnded)
        return;
    if (m_collectResult)
        m_collectInfo->collectLoad(m_entryKind == oneClickEntry, QStringLiteral("cancel"));
    // Listeners are told failure even when the slides already have the theme and keep it.
    end(m_isApplied, {stopDownloads(), [this] { emit failure(); }});
}

void KxApplyTheme::onStopDownload()
{
    if (m_hasEnded)
        return;
    collectStay();
    // Unlike a cancel, this emits no failure: listeners hear downloadFailure if a download was
    // stopped, and then applyThemeFinished.
    end(m_isApplied, {stopDownloads()});
}

void KxApplyTheme::collectStay()
{
    m_collectInfo->collectStay(m_entryKind == oneClickEntry);
}

} // namespace theme
