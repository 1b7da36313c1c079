// Before slides can be changed, the service says what they are: three in each request, three requests at a time.
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"

#include "host/document/presentation.h"
#include "zenpando/beautify/apply/deck/krepeatedshapegroups.h"
#include "zenpando/beautify/pane/controller/slide_features.h"
#include "zenpando/beautify/pane/kxsmartbeautifyservice.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/slides/slide_kinds.h"
#include "zenpando/document/units/kbeautifyslide.h"
#include "zenpando/fulltext/engine/ifullbeautifypage.h"
#include "zenpando/fulltext/engine/kxfulltextslideinstance.h"
#include "zenpando/fulltext/engine/tasks.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"
#include "zenpando/online/matching/kxmultirecognizerunner.h"
#include "zenpando/online/matching/kxtopicvectorrecognizerunner.h"

#include <QJsonArray>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int slidesInRequest = 3;
constexpr int requestsAtOnce = 3;

// Most of a deck that was beautified before has no decorations of its own that could repeat.
bool isMostlyBeautified(int count, int beautified)
{
    // Whole-number division sets the limits. Of 10 slides, 8 beautified give 8 / 2 = 4 and count
    // as most, 7 give 7 / 3 = 2 and do not. Of 5 slides, 3 are enough (3 / 2 = 1). Of 2 slides,
    // both must be beautified.
    const int others = count - beautified;
    // Settles both extremes first and keeps the division below from dividing by zero.
    if (others == 0 || beautified == 0)
        return others == 0;
    const int ratio = beautified / others;
    return ratio >= (count < 3 ? 2 : count < 6 ? 1 : 4);
}

QVariantList requestedFeatures(_Slide& slide, const RecognitionStore& store)
{
    // Needs its name: an unnamed scope would end on this line, before the flags are read.
    const KRecognitionStoreScope inForce(store);
    QVariantList features;
    for (const QString& name :
         featureNames(slideFeatureFlags(slide) & (FeatureSmartLayout | FeatureCollage | FeatureTable)))
        features.append(name);
    return features;
}

} // namespace

// Asks about the presentation as a whole and hands the answer to the page unread, whether it
// succeeded or not. It is independent of the recognition of single slides below.
void KxFullBeautifyController::runMultiSceneMatchRecognize()
{
    ZenPandoManager* module = ZenPandoManager::instance();
    KxSmartBeautifyService* service = module ? module->getSmartBeautifyService() : nullptr;
    if (!service || !presentation() || m_isInterrupted)
        return;
    auto* runner = new KxTopicVectorRecognizeRunner(this);
    // Connected before the request goes out, so no answer can be missed. The page is looked up
    // when the answer comes, since it may have gone by then.
    connect(runner, &KxRunnerBase::done, this, [this, runner](RunnerResult result, const QJsonDocument& answer) {
        runner->release();
        if (IFullBeautifyPage* page = this->page())
            page->onMultiSceneMatchResult(result, answer);
    });
    runner->requestSceneMatch(m_network, *m_presentation, 0, entrance(), m_documentKey,
                              service->documentId(m_presentation));
}

// --- asking ---

HRESULT KxFullBeautifyController::startMultiRecognize(const std::vector<int>& slides)
{
    // One slide with a source is enough. Those without one are sorted out in sendRecognition and
    // end as NoResult.
    if (!presentation() || !m_workingCopy || slides.empty() ||
        std::ranges::none_of(slides, [this](int slide) { return m_workingCopy->sourceSlide(slide); }))
        return E_FAIL;
    std::vector<int> unknown = slides;
    // Any status counts as known, also Requested, so no slide is asked about twice. If all are
    // known, nothing is sent and the call still succeeds.
    std::erase_if(unknown, [this](int slide) { return m_recognitionStatus.contains(slide); });
    // Drops what an earlier call still had waiting. Requests already under way go on.
    m_waitingRecognitions.clear();
    // Eight unknown slides become groups of 3, 3 and 2.
    for (size_t first = 0; first < unknown.size(); first += slidesInRequest) {
        const size_t last = std::min(first + slidesInRequest, unknown.size());
        m_waitingRecognitions.emplace_back(unknown.begin() + first, unknown.begin() + last);
    }
    // Fills the free places: with one request running, two more start. The loop counts for itself
    // because a runner enters m_recognitionRunners in sendRecognition, not when its task is
    // pushed.
    for (int running = m_recognitionRunners.size(); running < requestsAtOnce; ++running)
        startNextRecognitionTask();
    return S_OK;
}

void KxFullBeautifyController::startNextRecognitionTask()
{
    if (m_waitingRecognitions.empty())
        return;
    // Copied, because the erase destroys the element at the front.
    const std::vector<int> slides = m_waitingRecognitions.front();
    m_waitingRecognitions.erase(m_waitingRecognitions.begin());
    pushTask(std::make_unique<KxFullBeautifyMultiRecognizePushTask>(*this, slides));
}

void KxFullBeautifyController::sendRecognition(std::vector<int> slides)
{
    // Tested again, since another pass may have asked for these slides while the task was waiting.
    std::erase_if(slides, [this](int slide) { return m_recognitionStatus.contains(slide); });
    std::vector<int> positions;
    for (const int slide : slides) {
        // Marked before the request is sent, so calls made in the meantime leave these slides out.
        m_recognitionStatus.insert(slide, RecognitionStatus::Requested);
        // The host counts slides from 1, the request from 0: slide 1 is position 0.
        if (const _Slide* source = m_workingCopy ? m_workingCopy->sourceSlide(slide) : nullptr)
            positions.push_back(source->index() - 1);
    }
    // No request means no answer that would start the next group, so both things that an answer
    // does are done here.
    if (positions.empty()) {
        startNextRecognitionTask();
        return markUnrecognized(slides);
    }
    auto* runner = new KxMultiRecognizeRunner(this);
    m_recognitionRunners.insert(runner);
    connect(runner, &KxRunnerBase::done, this,
            [this, runner, slides](RunnerResult result, const QJsonDocument& answer) {
                // The runner leaves the set first and the next group starts before this answer is
                // read, which keeps the places filled. markUnrecognized must come last: it gives
                // an empty result to those slides that readRecognition has left without one.
                m_recognitionRunners.remove(runner);
                runner->release();
                startNextRecognitionTask();
                // Compared as text, so the code may arrive as a number or as a string. After any
                // other answer the slides go on without a recognition.
                if (result == RunnerResult::Success && answer["code"].toVariant().toString() == "2000")
                    readRecognition(answer["data"]["slides"].toArray());
                markUnrecognized(slides);
            });
    runner->request(entrance(), m_network, presentation(), positions, m_documentKey,
                    KxMultiRecognizeRunner::Reading::Texts);
}

// --- answers ---

void KxFullBeautifyController::readRecognition(const QJsonArray& slides)
{
    const KxRunnerTimerPauseGuard pause;
    for (const QJsonValue one : slides) {
        const QJsonArray readings = one.toArray();
        const QJsonValue first = readings[0];
        // Matched by slide id and not by place in the answer. An empty array or a first reading
        // without a label gives -1, and the entry is skipped.
        const int index =
            first["label"].isUndefined() || !m_workingCopy ? -1 : m_workingCopy->indexOfSourceSlide(first["id"].toInt());
        _Slide* slide = index < 0 ? nullptr : m_workingCopy->sourceSlide(index);
        if (!slide)
            continue;
        KSlideRecognizeData data = KSlideRecognizeData::fromReadings(*slide, readings);
        // Needs the store that fromReadings has just filled, and must be done before data is moved
        // away.
        data.requestedFeatures = requestedFeatures(*slide, data.store);
        m_recognitions.insert_or_assign(index, std::move(data));
        m_recognitionStatus.insert(index, RecognitionStatus::Recognised);
    }
}

// An empty result is still an entry in m_recognitions, so allRecognized holds and a failed request
// cannot stall the pass. Recognised slides are left as they are, but are dispatched from here as
// well.
void KxFullBeautifyController::markUnrecognized(const std::vector<int>& slides)
{
    for (const int slide : slides)
        if (!m_recognitions.contains(slide)) {
            m_recognitions[slide] = {};
            m_recognitionStatus.insert(slide, RecognitionStatus::NoResult);
        }
    dispatchRecognizedSlides(slides);
}

// Gives all listed slides an empty result without asking the service, so a later
// startMultiRecognize has nothing to send for them. Stricter than that method: a single slide
// without a source makes it fail.
HRESULT KxFullBeautifyController::skipRecognition(const std::vector<int>& slides)
{
    if (!presentation() || !m_workingCopy || slides.empty() ||
        std::ranges::any_of(slides, [this](int slide) { return !m_workingCopy->sourceSlide(slide); }))
        return E_FAIL;
    clearRecognitionData();
    for (const int slide : slides) {
        m_recognitions[slide] = {};
        m_recognitionStatus.insert(slide, RecognitionStatus::Recognised);
    }
    return S_OK;
}

void KxFullBeautifyController::clearRecognitionData()
{
    m_waitingRecognitions.clear();
    // The exchange empties the member before the loop, and disconnecting keeps late answers from
    // writing into the cleared data.
    for (KxMultiRecognizeRunner* runner : std::exchange(m_recognitionRunners, {})) {
        runner->disconnect(this);
        runner->release();
    }
    // Must come before the clear below, so that no instance is left with a recognition that no
    // longer exists.
    for (const auto& [slide, instance] : m_instances)
        instance->setRecognition(nullptr);
    m_recognitions.clear();
    m_recognitionStatus.clear();
}

bool KxFullBeautifyController::allRecognized(const std::vector<int>& slides) const
{
    return std::ranges::all_of(slides, [this](int slide) { return m_recognitions.contains(slide); });
}

// Empty for a slide that was not recognised, so comparisons with a type such as "text" fail for
// it. If the source slide still exists, slideTypeToLayOut has the last word on the type.
QString KxFullBeautifyController::pageTypeOf(int slide) const
{
    const auto found = m_recognitions.find(slide);
    const SlideRecContext* store = found == m_recognitions.end() ? nullptr : found->second.store.get();
    if (!store)
        return {};
    const QString recognized = store->slideType(store->slideId());
    _Slide* source = m_workingCopy ? m_workingCopy->sourceSlide(slide) : nullptr;
    return source ? slideTypeToLayOut(*source, recognized) : recognized;
}

// --- on to the slides ---

HRESULT KxFullBeautifyController::recognizeAndRun(const std::vector<int>& slides)
{
    if (m_isInterrupted) // nothing would follow
        return E_FAIL;
    if (const HRESULT code = startMultiRecognize(slides); failed(code))
        return code;
    // Slides known from an earlier pass bring no new answer, so they have to be pushed here. The
    // others follow through dispatchRecognizedSlides.
    pushSlideInstanceTasks(slides);
    scheduleTasks();
    return S_OK;
}

void KxFullBeautifyController::dispatchRecognizedSlides(const std::vector<int>& slides)
{
    if (m_isInterrupted)
        return;
    if (m_isRepeatShapePassDone) {
        std::vector<int> wanted = slides; // an earlier pass may have asked for others
        std::erase_if(wanted, [this](int slide) { return std::ranges::count(m_needBeautify, slide) == 0; });
        pushSlideInstanceTasks(wanted);
        scheduleTasks();
    } else if (allRecognized(m_repeatShapeSample)) {
        // Answers arrive in groups, so this is reached with the one that completes the sample.
        // Until then the wanted slides wait.
        extractRepeatedShapes();
    }
}

bool KxFullBeautifyController::needsRepeatShapePass(std::vector<int>* sample) const
{
    constexpr int most = 24;
    const int type = KxFullTextBeautifyCommand::typeFromName(m_method);
    // Once m_repeatedShapes exists, the pass is not repeated.
    if (m_repeatedShapes || !presentation() || !m_workingCopy || type < 0 ||
        type > KxFullTextBeautifyCommand::ChangeSkin)
        return false;
    int beautified = 0;
    // Looks at indexes 0 to 23 and passes over those without a source. The sample is filled even
    // if the answer turns out to be false, so callers may use it just when it is true.
    for (int index = 0; index < most; ++index) {
        _Slide* slide = m_workingCopy->sourceSlide(index);
        if (!slide)
            continue;
        sample->push_back(index);
        const KBeautifySlide unit(slide);
        // Adds 1 at most, also when both the slide and its master are beautified.
        beautified += unit.isBeautifySlide() || unit.isBeautifyMaster();
    }
    return sample->size() >= 2 && !isMostlyBeautified(int(sample->size()), beautified);
}

void KxFullBeautifyController::startRepeatShapePass(const std::vector<int>& sample)
{
    m_repeatedShapes = std::make_unique<KRepeatedShapeGroups>();
    m_repeatShapeSample = sample;
    // Makes dispatchRecognizedSlides collect answers for the sample instead of starting slides.
    m_isRepeatShapePassDone = false;
    // With all results at hand no answer would come to trigger the extraction, so it is called
    // directly.
    if (allRecognized(sample))
        extractRepeatedShapes();
    else
        startMultiRecognize(sample);
}

void KxFullBeautifyController::extractRepeatedShapes()
{
    // Set first, because the answers to the recognition started below must go on to the slides and
    // not come back here.
    m_isRepeatShapePassDone = true;
    QVector<int> textSlides;
    for (const int slide : m_repeatShapeSample)
        if (pageTypeOf(slide) == QLatin1String("text"))
            textSlides.append(slide);
    bool found = false;
    // A repetition needs two text slides. With fewer nothing is collected, but the wanted slides
    // are still started below.
    if (textSlides.size() > 1 && presentation()) {
        const KxRunnerTimerPauseGuard pause;
        found = m_repeatedShapes->collect(*m_presentation, m_recognitions, textSlides);
    }
    if (failed(recognizeAndRun(m_needBeautify))) // its slides have gone meanwhile
        onSlideAllfinished(m_method);
    // The page gets "1" or "0", and hears nothing if there were too few text slides to compare.
    if (IFullBeautifyPage* page = this->page(); page && textSlides.size() > 1)
        page->callPage(QStringLiteral("extractRepeatShapesFinished"), QString::number(found));
}
