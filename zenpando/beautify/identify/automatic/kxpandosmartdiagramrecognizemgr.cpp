/*
 * Searches the current slide for diagrams in the background and keeps each result for as long as
 * it fits its slide. A slide waits in m_pending until runRecognize hands it to the thread pool and
 * notes it in m_running; onRunEnded then moves it to m_results, where the find methods look.
 * Commits, undo and closing remove entries through drop, which also disowns passes that are still
 * under way. The answer of a pass comes back by a queued call, and noteOpenWork must follow
 * changes of the waiting or running entries.
 */
#include "zenpando/beautify/identify/automatic/kxpandosmartdiagramrecognizemgr.h"

#include "zenpando/beautify/identify/pass/shape_likeness.h"
#include "zenpando/core/zenpandobeautifytool.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/shapes/drawing_shapes.h"
#include "zenpando/web/utils/telemetry.h"

#include "host/base/events.h"
#include "host/document/application.h"
#include "host/document/shape.h"
#include "host/runtime/kxloggerlite.h"
#include "host/shell/kxapplication.h"

using namespace BEAUTIFYDOCUMENT;
using namespace identify::diagram;

namespace
{

void log(const QString& text)
{
    KxLoggerLite::writeInfo(QStringLiteral("zenpando"), text);
}

void logRejected(const KxSmartDiagramRecognizeData& data)
{
    // Reasons are logged only when no diagram was accepted at all.
    if (data.diagrams.empty())
        for (const Diagram& diagram : data.identify.rejected)
            log(QStringLiteral("identify::diagram::Identify::identify: ") + diagram.reason);
}

void postRecognizeEvent(const KxSmartDiagramRecognizeData& data)
{
    // A slide with neither an accepted nor a rejected diagram sends no event.
    if (data.diagrams.empty() && data.identify.rejected.empty())
        return;
    QString reasons;
    for (const Diagram& diagram : data.identify.rejected)
        reasons += diagram.reason + QLatin1String("\r\n");
    EventArgs args = makeEventArgs({{"plugin_name", "zenpando"},
                                    {"through_time", QString::number(data.elapsedMs)},
                                    {"version", "1.0"},
                                    {"diagram_size", QString::number(data.diagrams.size())},
                                    {"abandoneds_text", reasons}});
    // The details describe the first diagram only; truth values are sent as 0 or 1.
    if (!data.diagrams.empty()) {
        const Diagram& first = data.diagrams.front();
        args.insert("auto_diagram_size", QString::number(isUniformDiagram(first)));
        args.insert("section_size", QString::number(first.sections.size()));
        args.insert("has_decoration", QString::number(!first.shapes.empty()));
    }
    postTelemetryEvent(QStringLiteral("pomra_diagram_auto_recognize"), args);
}

bool tagDiagrams(_Slide& slide, const std::vector<RecognizedDiagram>& diagrams)
{
    // Stops at the first failure, so the diagrams after it stay untagged. An empty list counts as
    // success.
    return std::ranges::all_of(diagrams, [&](const RecognizedDiagram& diagram) {
        return succeeded(tagRecognizedDiagram(slide, diagram, RecognizedBy::LocalRules));
    });
}

RecognizedUnit* unitAmong(std::vector<RecognizedUnit>& units, int shapeId)
{
    const auto found = std::ranges::find(units, shapeId, &RecognizedUnit::shapeId);
    return found == units.end() ? nullptr : &*found;
}

} // namespace

KxPandoSmartDiagramRecognizeMgr* KxPandoSmartDiagramRecognizeMgr::instance()
{
    ZenPandoManager* module = ZenPandoManager::instance();
    // There is no manager once the application is quitting, so callers must be ready for null.
    if (!module || module->isQuitting())
        return nullptr;
    return module->service<KxPandoSmartDiagramRecognizeMgr>([] { return new KxPandoSmartDiagramRecognizeMgr; });
}

KxPandoSmartDiagramRecognizeMgr::KxPandoSmartDiagramRecognizeMgr()
{
    // Queued signals can carry this type only after it is registered, so it happens before any
    // pass is started.
    qRegisterMetaType<RecognizeDataPointer>("RecognizeDataPointer");
    connect(ZenPandoManager::instance(), &ZenPandoManager::quitBegins, this,
            &KxPandoSmartDiagramRecognizeMgr::onAppQuit);
    setRecognizedDiagrams(this);
}

KxPandoSmartDiagramRecognizeMgr::~KxPandoSmartDiagramRecognizeMgr()
{
    onAppQuit();
}

void KxPandoSmartDiagramRecognizeMgr::onAppQuit()
{
    // Runs when quitting begins and again from the destructor, where it finds nothing left to
    // drop. The interface is withdrawn first, so that nobody asks through it for results that are
    // on their way out.
    setRecognizedDiagrams(nullptr);
    m_pending.clear();
    drop([](auto&) { return true; });
}

KxSmartDiagramRecognizeData* KxPandoSmartDiagramRecognizeMgr::findData(quint32 docId, int slideId)
{
    const auto found = m_results.find({docId, slideId});
    if (found == m_results.end())
        return nullptr;
    // An outdated result counts as missing but is not removed here. The queued call removes it and
    // then searches the current slide, if that has no entry yet.
    if (found->second->fitsSlide())
        return found->second.data();
    // Not every change is told: the result may be of a preview that has been taken back.
    QMetaObject::invokeMethod(this, &KxPandoSmartDiagramRecognizeMgr::onSelectionSlideChanged, Qt::QueuedConnection);
    return nullptr;
}

KxSmartDiagramRecognizeData* KxPandoSmartDiagramRecognizeMgr::findDataForSlide(const _Slide& slide)
{
    return findData(slide.presentation().id(), slide.id());
}

RecognizedUnit* KxPandoSmartDiagramRecognizeMgr::findRecognizedShape(quint32 docId, int slideId, int shapeId)
{
    KxSmartDiagramRecognizeData* data = findData(docId, slideId);
    if (!data)
        return nullptr;
    for (RecognizedDiagram& diagram : data->units) {
        // Units outside the groups are looked at first, then group by group. The pointer leads
        // into the stored result and is good only as long as that is.
        if (RecognizedUnit* unit = unitAmong(diagram.others, shapeId))
            return unit;
        for (std::vector<RecognizedUnit>& group : diagram.groups)
            if (RecognizedUnit* unit = unitAmong(group, shapeId))
                return unit;
    }
    return nullptr;
}

void KxPandoSmartDiagramRecognizeMgr::removeSlideResult(quint32 docId, int slideId)
{
    drop([&](const auto& data) { return data.docId == docId && data.slideId == slideId; });
}

void KxPandoSmartDiagramRecognizeMgr::recognizeSlideNow(_Slide& slide, bool keepRejected)
{
    if (slide.isFree())
        return;
    const auto data = RecognizeDataPointer::create(slide, LoadOptions{.skipSpecialShapes = false}, keepRejected);
    // The pass runs on the calling thread, so the result can be read as soon as this returns. It
    // replaces an earlier result, and a background pass for the same slide loses its entry and is
    // ignored when it ends.
    data->runPass();
    onRecognizeFinished(data, true);
}

bool KxPandoSmartDiagramRecognizeMgr::tagRecognizedSlide(quint32 docId, int slideId, _Slide& slide)
{
    // The result is looked up by the ids, while the tags go to the slide passed in, which may be a
    // copy. The answer is false without a fitting result, without a diagram, or when the first one
    // is of a template.
    const KxSmartDiagramRecognizeData* data = findData(docId, slideId);
    return data && !data->diagrams.empty() && data->diagrams.front().tagVersion != TagVersion::Template &&
           tagDiagrams(slide, data->units);
}

bool KxPandoSmartDiagramRecognizeMgr::markSlideDiagramTags(_Slide& slide)
{
    if (slide.isFree() || isSlideTagged(slide))
        return false;
    if (const KxSmartDiagramRecognizeData* data = findDataForSlide(slide))
        return tagDiagrams(slide, data->units);
    // Without a stored result a pass runs here, on the calling thread. Its findings serve for the
    // tags and are then thrown away, not kept in m_results.
    KxSmartDiagramRecognizeData fresh(slide);
    fresh.runPass();
    return tagDiagrams(slide, fresh.units);
}

void KxPandoSmartDiagramRecognizeMgr::onRecognizeFinished(const RecognizeDataPointer& data, bool announce)
{
    // getOrRecognizeSlide passes false, so what it stores is neither logged nor reported.
    if (announce) {
        logRejected(*data);
        postRecognizeEvent(*data);
    }
    // Hidden presentations go without a notice.
    drop([&](const auto& one) { return one.isClosed() || (one.docId == data->docId && one.slideId == data->slideId); });
    // The drop has also taken this pass out of m_running, so the slide is in one list only. The
    // caller's pointer keeps the data alive in between.
    m_results[{data->docId, data->slideId}] = data;
}

void KxPandoSmartDiagramRecognizeMgr::onSelectionSlideChanged()
{
    // instance() is null while quitting, and then no new search may start.
    _Slide* slide = instance() ? getCurrentSlide() : nullptr;
    if (!slide)
        return;
    // This must come before the test for known slides, or an outdated result would pass for a good
    // one and the slide would not be searched again.
    drop([](auto& data) { return !data.fitsSlide(); });
    const SlideKey key{slide->presentation().id(), slide->id()};
    if (m_results.contains(key) || m_running.contains(key) || m_pending.contains(key))
        return;
    m_pending.append(key);
    noteOpenWork();
    QMetaObject::invokeMethod(this, &KxPandoSmartDiagramRecognizeMgr::runRecognize, Qt::QueuedConnection);
}

void KxPandoSmartDiagramRecognizeMgr::runRecognize()
{
    // Each queued call takes one key, but onAppQuit may have emptied the list since the call was
    // queued.
    if (m_pending.isEmpty())
        return;
    const SlideKey key = m_pending.takeFirst();
    // Presentation and slide are looked up again by their ids, since either may be gone after the
    // wait. A result may also have been stored meanwhile by a direct request, and then no pass is
    // started.
    const _Presentation* presentation = DocumentCollection::instance().findPresentationById(key.docId);
    _Slide* slide = presentation ? presentation->findSlideById(key.slideId) : nullptr;
    if (slide && isSlideTagged(*slide)) {
        log(QStringLiteral("KxPandoSmartDiagramRecognizeMgr::recognizeCurSlide: already has beautify tag"));
    } else if (slide && !m_results.contains(key)) {
        const auto data = RecognizeDataPointer::create(*slide);
        auto run = std::make_unique<KxSmartDiagramRecognize>(data);
        connect(run.get(), &KxSmartDiagramRecognize::finished, this, &KxPandoSmartDiagramRecognizeMgr::onRunEnded,
                Qt::QueuedConnection);
        // The pool has the job from here on. Noting it in m_running afterwards is early enough,
        // because its end arrives by a queued call, which cannot run before this function is done.
        if (ovolite::KThreadPool::globalInstance()->queue(run.release()))
            m_running[key] = data;
    }
    // Needed on the paths without a pass too, since taking the key may have emptied the list.
    noteOpenWork();
}

void KxPandoSmartDiagramRecognizeMgr::onRunEnded(const RecognizeDataPointer& data)
{
    const auto run = m_running.find({data->docId, data->slideId});
    // No entry means that the pass was dropped while it ran. A different pointer under the same
    // key means that a newer pass has taken its place, which the key alone would not show.
    if (run == m_running.end() || run->second != data)
        return;
    onRecognizeFinished(data, true);
    kxApp->deferredEvents()->wake(); // commands may have something to work on now
}

void KxPandoSmartDiagramRecognizeMgr::onDocClosed(uint docId)
{
    drop([docId](const auto& data) { return data.docId == docId; });
}

void KxPandoSmartDiagramRecognizeMgr::onTransUndo(int steps)
{
    emit transUndo(steps);
    // An undo drops everything without asking, whereas a commit drops only what it touched. The
    // current slide is searched again at once, others when they become the current one.
    drop([](auto&) { return true; });
    onSelectionSlideChanged();
}

void KxPandoSmartDiagramRecognizeMgr::onTransCommit()
{
    drop([](const auto& data) { return data.wasTouched(); });
    onSelectionSlideChanged();
}

// Works on running passes and results alike. A pass on the pool is not stopped by this; onRunEnded
// no longer finds its entry and ignores the answer.
void KxPandoSmartDiagramRecognizeMgr::drop(const std::function<bool(KxSmartDiagramRecognizeData&)>& isOutdated)
{
    std::vector<RecognizeDataPointer> dropped; // those who hear of their end find the lists in order
    for (Runs* runs : {&m_running, &m_results}) {
        std::erase_if(*runs, [&](const auto& run) {
            const bool goes = isOutdated(*run.second);
            if (goes)
                dropped.push_back(run.second);
            return goes;
        });
    }
    noteOpenWork();
}

void KxPandoSmartDiagramRecognizeMgr::noteOpenWork()
{
    // The work is open exactly while a slide waits or a pass runs. A second call in the same state
    // changes nothing.
    if (m_pending.isEmpty() && m_running.empty())
        m_work.reset();
    else if (!m_work)
        m_work.emplace(QStringLiteral("the search for diagrams"));
}

QString firstShapeTagValue(_Slide& slide, const QString& key)
{
    // The first shape with a value decides, even if later ones carry another; without any the
    // answer is empty.
    for (drawing::AbstractShape* shape : collectSlideShapes(slide.shapes(), Collect::Leaves))
        if (const QString value = getApiShape(shape)->tags().value(key); !value.isEmpty())
            return value;
    return {};
}

bool isSlideTagged(_Slide& slide)
{
    // The flag is the quick test, and the tags are read only when it is there. A flag alone does
    // not make a slide tagged: the tags must also give something that readTags accepts.
    return !firstShapeTagValue(slide, TagKey::beautifyFlag).isEmpty() &&
           KxSmartDiagramRecognizeData(slide).readTags(slide);
}

QString getDiagramTagSource()
{
    _Slide* slide = getCurrentSlide();
    KxPandoSmartDiagramRecognizeMgr* manager = KxPandoSmartDiagramRecognizeMgr::instance();
    const KxSmartDiagramRecognizeData* data = slide && manager ? manager->findDataForSlide(*slide) : nullptr;
    // A fitting result of the local rules wins over the tags. Otherwise a tag version of 2.0 on
    // the slide gives the second answer, and all else the last one, also when there is no slide.
    if (data && !data->diagrams.empty() && data->diagrams.front().tagVersion == TagVersion::LocalRules)
        return QStringLiteral("auto_other");
    if (slide && firstShapeTagValue(*slide, TagKey::tagVersion) == QLatin1String("2.0"))
        return QStringLiteral("pomra");
    return QStringLiteral("zq");
}

bool ZenPandoInterface::isRecognizedDiagramShape(quint32 docId, int slideId, int shapeId)
{
    // Null once onAppQuit has withdrawn the manager; the answer is then false.
    IRecognizedDiagrams* diagrams = recognizedDiagrams();
    return diagrams && diagrams->findRecognizedShape(docId, slideId, shapeId);
}
