/*
 * Runs the life of a deck-wide pass: its presentation and working copies, slide instances,
 * template files and task queue. startBeautify prepares the copies and leaves recognition to a
 * later turn of the event loop. Tasks for slides wait in m_waitingTasks until scheduleTasks hands
 * them to m_tasks, whose gate, mayRunTasks, can end the pass. stop raises m_isInterrupted, after
 * which pushTask and tellPage drop what they are given until clearRunFlags lowers it. Changes to
 * the user's presentation are framed by beginApplyStep and either commitApplyStep or
 * endPendingStep.
 */
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"

#include "host/document/presentation.h"
#include "host/net/networkmanager.h"
#include "host/shell/kxapplication.h"
#include "zenpando/beautify/apply/applystate.h"
#include "zenpando/beautify/apply/deck/krepeatedshapegroups.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/documentopenhelper.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/fulltext/engine/fullbeautifyrequests.h"
#include "zenpando/fulltext/engine/ifullbeautifypage.h"
#include "zenpando/fulltext/engine/kxonlinetemplatedownloadservice.h"
#include "zenpando/fulltext/engine/matching/kxfulltextmatchdownload.h"
#include "zenpando/fulltext/engine/tasks.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

// --- the application's mark ---

namespace
{

// Counts the living marks, so that overlapping controllers share one option. With two of them the
// count goes 0, 1, 2, 1, 0, and the option changes only at the first and last step.
int marks = 0;

void setMark(bool on)
{
    constexpr int deckIsBeautified = 0x4;
    if (kxApp)
        kxApp->setOption(deckIsBeautified, on);
}

} // namespace

FullBeautifyMark::FullBeautifyMark()
{
    if (marks++ == 0)
        setMark(true);
}

FullBeautifyMark::~FullBeautifyMark()
{
    if (--marks == 0)
        setMark(false);
}

// --- life ---

KxFullBeautifyController::KxFullBeautifyController(QObject* parent, bool marksApplication)
    : QObject(parent)
    , m_mark(marksApplication ? std::make_unique<FullBeautifyMark>() : nullptr)
    , m_network(new NetworkManager(this))
    , m_layoutApplyContext(createTextUnitReferenceFile())
    , m_requests(std::make_unique<FullBeautifyRequests>(*this))
{
    // The queue is a member, so the captured pointer is valid for as long as the gate can be
    // asked.
    m_tasks.setGate([this] { return mayRunTasks(); });
}

KxFullBeautifyController::~KxFullBeautifyController()
{
    // The events are posted first because resetState drops the working copy and recognitions they
    // are drawn from.
    if (m_workingCopy) {
        const std::vector<int> dirty = m_workingCopy->dirtySlideIndexes();
        if (!dirty.empty())
            postPageEvents(QStringLiteral("zq_fulltextbeauty_totalapply"), QStringLiteral("total_apply"), dirty);
        std::vector<int> recognised;
        for (const auto& [slide, data] : m_recognitions)
            recognised.push_back(slide);
        postPageEvents(QStringLiteral("zq_fulltextbeauty_pagecount"), QStringLiteral("page_count"), recognised);
    }
    // An uncommitted step is taken back while the presentation is still attached; resetState
    // detaches it.
    endPendingStep();
    resetState();
}

// The weak life token is kept beside the raw pointer, which alone could not show that the
// presentation has been destroyed.
void KxFullBeautifyController::setPresentation(_Presentation* presentation)
{
    m_presentation = presentation;
    m_presentationLife.reset();
    if (presentation)
        m_presentationLife = presentation->transactionTool().life();
}

void KxFullBeautifyController::attachActivePresentation()
{
    if (!presentation())
        setPresentation(getActivePresentation());
}

_Presentation* KxFullBeautifyController::presentation() const
{
    // The order matters: an expired token stops the test before the pointer is followed. With no
    // presentation set the token is empty and counts as expired too.
    return m_presentationLife.expired() || m_presentation->isClosed() ? nullptr : m_presentation;
}

// Both copies are made together and reset together, so a test of m_workingCopy also answers for
// m_priorWorkingCopy.
void KxFullBeautifyController::createDirtyDocuments()
{
    if (m_workingCopy || !presentation())
        return;
    m_workingCopy = std::make_unique<KxDirtyDocument>(m_presentation);
    m_priorWorkingCopy = std::make_unique<KxDirtyDocument>(m_presentation);
}

IFullBeautifyPage* KxFullBeautifyController::page() const
{
    // The page is held as a QObject and implements the interface beside that base, which calls for
    // a dynamic_cast. The QPointer turns null when the page is deleted, and the cast then gives
    // null.
    return dynamic_cast<IFullBeautifyPage*>(m_jsApi.data());
}

void KxFullBeautifyController::setSlideIndexes(const std::vector<int>& beautifyDone,
                                               const std::vector<int>& needBeautify)
{
    m_beautifyDone = beautifyDone;
    m_needBeautify = needBeautify;
}

void KxFullBeautifyController::refreshDocumentKey()
{
    m_documentKey = makeTempPptxObjectKey();
}

bool KxFullBeautifyController::setPageSizeParams(const QVariantMap& parameters)
{
    const QSize size(parameters.value(QStringLiteral("width")).toInt(),
                     parameters.value(QStringLiteral("height")).toInt());
    // A width or height of zero or less, or a missing one, is refused and the former size stays:
    // 320 by 0 changes nothing.
    if (size.isEmpty())
        return false;
    m_pageSize = size;
    return true;
}

bool KxFullBeautifyController::startBeautify()
{
    refreshDocumentKey();
    attachActivePresentation();
    createDirtyDocuments();
    // The queued call is bound to this object, so Qt drops it if the controller is deleted first.
    // The result tells whether the call was queued, not whether a presentation was found.
    return QMetaObject::invokeMethod(this, [this] { runMultiSceneMatchRecognize(); }, Qt::QueuedConnection);
}

HRESULT KxFullBeautifyController::restart(const QVariantMap& parameters)
{
    // The flags must be cleared before apply, because pushTask discards tasks while
    // m_isInterrupted is set.
    clearRunFlags();
    return apply(parameters);
}

HRESULT KxFullBeautifyController::stop(const QVariantMap&)
{
    // Set before anything is cancelled, so that whatever the cancelling sets off can neither queue
    // tasks nor reach the page through tellPage.
    m_isInterrupted = true;
    if (m_templateService)
        m_templateService->cancelBulkRequest();
    // Matchers are told to stop and then destroyed; ensureMatcher creates new ones for a later
    // pass.
    for (auto& matcher : m_matchers) {
        if (matcher)
            matcher->setStopped();
        matcher.reset();
    }
    clearTaskList();
    return S_OK;
}

void KxFullBeautifyController::clearRunFlags()
{
    m_isTemplateDownloading = false;
    m_isApplyMode = false;
    m_isInterrupted = false;
    m_isApplying = false;
    m_progressBase = 0;
    m_tasks.resume();
}

void KxFullBeautifyController::resetState()
{
    // When the destructor leads here, the virtual call reaches this class's stop, since the
    // derived part is already gone.
    stop();
    // The instances go before the recognition data, because pushSlideInstanceTasks gave them
    // pointers into it.
    m_instances.clear();
    m_tasks.clear();
    closeTemplateFiles();
    clearRecognitionData();
    m_colors = {};
    // The ids belong to masters of the working presentation and mean nothing once that copy is
    // dropped.
    m_designCopies.clear();
    m_repeatedShapes.reset(); // it knows shapes of the presentation
    m_isRepeatShapePassDone = true;
    m_workingCopy.reset();
    m_priorWorkingCopy.reset();
    setPresentation(nullptr);
}

bool KxFullBeautifyController::hasBeautifiedSlide() const
{
    return std::ranges::any_of(m_beautifyDone, [this](int slide) {
        const KxFullTextSlideInstance* instance = slideInstance(slide);
        return instance && instance->state() == KxFullTextSlideInstance::Applied;
    });
}

void KxFullBeautifyController::updateProgress(double weight, int percent)
{
    // A phase fills its weight's share on top of the phases before it. With weight 0.5, percent 40
    // and a base of 30, the share is 50 and the page sees 20 + 30 = 50. At 100 percent it sees 80,
    // and 80 becomes the new base. Each call with 100 adds the share, so a phase should report it
    // once.
    const int share = int(weight * 100);
    const int shown = std::clamp(std::min(share, int(percent * weight)) + m_progressBase, 0, 100);
    if (percent == 100)
        m_progressBase += share;
    if (IFullBeautifyPage* page = this->page())
        page->notifyDownloadPercent(shown);
}

// --- the step of the write-back ---

void KxFullBeautifyController::beginApplyStep(const QString& name)
{
    // While a step is open a second call changes nothing, and the first name stays.
    if (m_applyStep || name.isEmpty() || !presentation())
        return;
    m_applyStep = std::make_unique<KUndoTransactionGuard>(m_presentation->transactionTool(), name);
    m_isStepCommitted = false;
}

HRESULT KxFullBeautifyController::commitApplyStep()
{
    if (!m_applyStep)
        return S_FALSE;
    // The guard is marked successful before it finishes; one dropped without that mark takes the
    // changes back, which endPendingStep relies on. The guard is gone afterwards even if finishing
    // fails, and applyStepState then stays false.
    m_applyStep->setSuccess();
    const HRESULT code = m_applyStep->finish();
    m_applyStep.reset();
    m_isStepCommitted = succeeded(code);
    return code;
}

void KxFullBeautifyController::endPendingStep()
{
    // Does nothing after a commit, because commitApplyStep has already emptied the pointer.
    m_applyStep.reset();
}

// --- tasks ---

bool KxFullBeautifyController::mayRunTasks()
{
    if (m_isInterrupted)
        return false;
    const _Presentation* document = presentation();
    // The raw pointer is still set but presentation() gives null: the document was closed or
    // destroyed during the pass. Having had none at all is no reason to stop.
    const bool isGone = m_presentation && !document;
    const bool isLeaving = document && !document->isHidden() && kxApp && kxApp->coreApplication()->isClosing(*document);
    if (!isGone && !isLeaving && !(document && document->slideShowState() == 1))
        return true;
    stop();
    // stop leaves recognition and thumbnail tasks in the queue, so the rest is cleared here.
    m_tasks.clear();
    // A listener may delete the controller, so no member is touched after this signal.
    emit interrupted();
    return false;
}

void KxFullBeautifyController::pushTask(std::unique_ptr<KxTaskBase> task, bool atFront)
{
    if (!m_isInterrupted)
        m_tasks.push(std::move(task), atFront);
}

void KxFullBeautifyController::scheduleTasks()
{
    // The list is emptied before the loop, so tasks prepared meanwhile go into a fresh one. While
    // interrupted, the waiting tasks are discarded, not kept for later.
    for (auto& task : std::exchange(m_waitingTasks, {}))
        pushTask(std::move(task));
}

void KxFullBeautifyController::clearTaskList()
{
    m_waitingTasks.clear();
    // Releasing an instance leaves it in the map, so the loop's iterators stay valid.
    for (const auto& [slide, instance] : m_instances)
        releaseSlideInstance(slide);
    // The exchange marks the pass as done and tells whether it was still pending. Groups from an
    // unfinished pass are dropped, those of a finished one are kept.
    if (!std::exchange(m_isRepeatShapePassDone, true))
        m_repeatedShapes.reset(); // the next pass looks for them anew
    // The order of the task kinds decides here: those up to and including SlideThumbnailTask
    // survive. A new kind must be placed in the enumeration with this in mind.
    m_tasks.removeIf([](const KxTaskBase& task) { return task.kind() > SlideThumbnailTask; });
}

void KxFullBeautifyController::pushPageMessage(const QJsonObject& message, const QString& function, bool atFront)
{
    // Sent as a task, the message keeps its place among the queued work, whereas tellPage calls
    // the page at once.
    pushTask(std::make_unique<KxFullBeautifyPushTask>(*this, function, message), atFront);
}

void KxFullBeautifyController::tellPage(const QString& function, const QJsonObject& message)
{
    if (IFullBeautifyPage* page = m_isInterrupted ? nullptr : this->page())
        page->callPage(function, QString::fromUtf8(QJsonDocument(message).toJson(QJsonDocument::Compact)));
}

// --- slides ---

void KxFullBeautifyController::createSlideInstances(const std::vector<int>& slides)
{
    for (const int slide : slides) {
        // An existing instance is reused and only set back to Created. Its signal is already
        // connected; a second connection would run onSlideFinished twice for one finish.
        auto& instance = m_instances[slide];
        if (instance) {
            instance->setState(KxFullTextSlideInstance::Created);
            continue;
        }
        instance = std::make_unique<KxFullTextSlideInstance>(*this, slide);
        connect(instance.get(), &KxFullTextSlideInstance::finished, this, &KxFullBeautifyController::onSlideFinished);
    }
}

KxFullTextSlideInstance* KxFullBeautifyController::slideInstance(int index) const
{
    const auto found = m_instances.find(index);
    return found == m_instances.end() ? nullptr : found->second.get();
}

void KxFullBeautifyController::pushSlideInstanceTasks(const std::vector<int>& slides)
{
    for (const int slide : slides) {
        KxFullTextSlideInstance* instance = slideInstance(slide);
        const auto recognition = m_recognitions.find(slide);
        // Slides without an instance or a recognition are passed over silently.
        if (!instance || recognition == m_recognitions.end())
            continue;
        // The instance receives a pointer into m_recognitions, so that entry must stay in place
        // while the instance may use it.
        instance->setRecognition(&recognition->second);
        m_waitingTasks.push_back(std::make_unique<KxFullTextSlideInstancePushTask>(*instance));
    }
}

// What slides share changes with the first of them. A copy that is made after that would bring it in its former state.
void KxFullBeautifyController::pushReadySlides()
{
    std::vector<KxFullTextSlideInstance*> slides;
    for (const int slide : m_needBeautify)
        if (KxFullTextSlideInstance* instance = slideInstance(slide))
            slides.push_back(instance);
    // One slide still in Created holds back all of them. Once none is, commands are pushed in the
    // order of m_needBeautify, up to the first slide that refuses.
    if (std::ranges::count(slides, KxFullTextSlideInstance::Created, &KxFullTextSlideInstance::state) > 0)
        return;
    for (KxFullTextSlideInstance* slide : slides)
        if (!slide->pushCommands())
            return;
}

void KxFullBeautifyController::releaseSlideInstance(int index)
{
    KxFullTextSlideInstance* instance = slideInstance(index);
    if (!instance)
        return;
    // Commands are stopped before they and their result are released.
    instance->stopCommands();
    instance->releaseCommands();
    instance->releaseResult();
}

int KxFullBeautifyController::countFinishedSlides(const std::vector<int>& slides) const
{
    return int(std::ranges::count_if(slides, [this](int slide) {
        const KxFullTextSlideInstance* instance = slideInstance(slide);
        return instance && instance->isDone();
    }));
}

bool KxFullBeautifyController::allSlidesFinished(const std::vector<int>& slides) const
{
    // A slide without an instance counts as finished here but is not counted by
    // countFinishedSlides. For two slides of which one has a finished instance and the other has
    // none, this gives true and the count is 1. An empty list gives true.
    return std::ranges::all_of(slides, [this](int slide) {
        const KxFullTextSlideInstance* instance = slideInstance(slide);
        return !instance || instance->isDone();
    });
}

int KxFullBeautifyController::templatePageIndexOf(int slide) const
{
    const auto typeOf = [this](int index) {
        const KxFullTextSlideInstance* instance = slideInstance(index);
        return instance ? instance->pageType() : QString();
    };
    const QString type = typeOf(slide);
    if (type.isEmpty())
        return -1;
    int number = 1;
    // Numbering goes on from the latest finished slide of the same type whose index is not 1. If
    // that index is 3 and slides 2, 5 and 7 are still needed with types A, B and A, slide 2 gets 4
    // and slide 7 gets 5. The instance can be followed without a test, since a missing one has an
    // empty type and never matches.
    for (auto done = m_beautifyDone.rbegin(); done != m_beautifyDone.rend(); ++done)
        if (typeOf(*done) == type && slideInstance(*done)->templatePageIndex() != 1) {
            number = slideInstance(*done)->templatePageIndex() + 1;
            break;
        }
    for (const int other : m_needBeautify) {
        if (other == slide)
            return number;
        number += typeOf(other) == type;
    }
    // The slide has a page type but is not among those to beautify.
    return -1;
}

void KxFullBeautifyController::recordTemplatePageIndex(int slide, int index)
{
    if (KxFullTextSlideInstance* instance = slideInstance(slide))
        instance->setTemplatePageIndex(index);
}

// --- matchers and template files ---

kxFullTextMatchDownload* KxFullBeautifyController::matcher(int kind) const
{
    // Out-of-range kinds give null, so callers need not check the kind first.
    return kind >= 0 && kind < int(m_matchers.size()) ? m_matchers[kind].get() : nullptr;
}

void KxFullBeautifyController::ensureMatcher(const QVariantMap& parameters)
{
    const int kind =
        KxFullTextBeautifyCommand::typeFromName(parameters.value(QStringLiteral("method")).toString());
    // An existing matcher is left alone, so a new "entranceName" has no effect on it until stop
    // has removed it.
    if (kind < 0 || kind >= int(m_matchers.size()) || m_matchers[kind])
        return;
    m_matchers[kind] = kxFullTextMatchDownload::createMatchDownload(kind, *this);
    const QVariant name = parameters.value(QStringLiteral("entranceName"));
    if (m_matchers[kind])
        m_matchers[kind]->setEntrance(name.isNull() ? entrance() : name.toString());
}

void KxFullBeautifyController::prepareMatchers(const std::vector<int>& slides)
{
    for (const auto& matcher : m_matchers)
        if (matcher)
            matcher->startRun(slides);
}

_Presentation* KxFullBeautifyController::templateFile(const QString& path, const QString& password)
{
    if (path.isEmpty())
        return nullptr;
    // Files are cached by path alone, so the password matters only when the file is first opened.
    // The returned presentation belongs to the cache entry and must not be used after
    // removeTemplateFile or closeTemplateFiles. A failed opening leaves no entry, and the next
    // call tries again.
    auto& file = m_templateFiles[path];
    if (!file)
        file = std::make_unique<DocumentOpenHelper>(path, password);
    _Presentation* opened = file->presentation();
    if (!opened)
        m_templateFiles.erase(path); // the file may still come
    return opened;
}

void KxFullBeautifyController::removeTemplateFile(const QString& path)
{
    m_templateFiles.erase(path);
}

void KxFullBeautifyController::closeTemplateFiles()
{
    m_templateFiles.clear();
}
