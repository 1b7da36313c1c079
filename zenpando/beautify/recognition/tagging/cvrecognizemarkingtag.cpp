/*
 * Works as a small state machine: goOn does one step a turn, either asking about a batch or
 * painting and uploading one slide, and queues itself again. Finished uploads collect in
 * m_uploaded; replies are matched to their slides by position and written as tags. The counts of
 * open uploads and batches tell when the run is complete. A failed upload, reply or write ends the
 * whole run, after which steps still queued do nothing.
 */
#include "zenpando/beautify/recognition/tagging/cvrecognizemarkingtag.h"

#include "zenpando/beautify/recognition/answers/classifier_answers.h"
#include "zenpando/beautify/recognition/asking/krecognizerunner.h"
#include "zenpando/beautify/recognition/tagging/recognition_tags.h"
#include "zenpando/document/slides/slide_tests.h"

#include "host/document/presentation.h"
#include "host/runtime/kxloggerlite.h"

using BEAUTIFYDOCUMENT::RunnerResult;

namespace beautify_ai_recognize
{

namespace
{

// The most uploads that are open at once; questions to the classifier don't count against it.
constexpr int lanes = 8;
constexpr int timeoutMs = 10000;
const QString entrance = QStringLiteral("cvRecognizeMarkingTag");

void logRecognizeFailure(const QString& what)
{
    KxLoggerLite::writeError(QStringLiteral("zenpando CvRecognize"), "CvRecognize recognize fail: " + what);
}

// Empty for a reply that has an answer for each slide. Answers hold the user's words: they stay out of it.
QString flawOf(RunnerResult result, const QJsonDocument& reply, int slides, const QString& url)
{
    if (result != RunnerResult::Success)
        return QStringLiteral("RunnerResult : %1, url: %2.").arg(int(result)).arg(url);
    if (reply["msg"] != QLatin1String("success"))
        return QStringLiteral("%1, url: %2.").arg(reply["msg"].toString(), url);
    // Answers are matched to slides by position alone, so with one missing the later ones would
    // land on the wrong slides.
    const int count = answersOf(reply).size();
    if (count != slides)
        return QStringLiteral("data size is %1, requestRecognizeSlideNum is %2. ").arg(count).arg(slides);
    return {};
}

} // namespace

CvRecognizeMarkingTag::CvRecognizeMarkingTag(QObject* parent, DurationMap* durations, int appSource, SplitTexts split)
    : MarkingTagBase(parent, durations)
    , m_appSource(appSource)
    , m_split(split)
{
}

bool CvRecognizeMarkingTag::start(_Presentation* presentation, const std::vector<int>& slides)
{
    // Cleared even if no slide takes part, so that slideResult never offers answers of an earlier
    // run. m_lastResult stays until the next reply.
    m_uploadCursor = 0;
    m_openUploads = m_openBatches = 0;
    m_uploaded.clear();
    m_answers.clear();
    if (!beginRun(presentation, slides, Tagged::Take))
        return false;
    QMetaObject::invokeMethod(this, &CvRecognizeMarkingTag::goOn, Qt::QueuedConnection);
    return true;
}

QJsonValue CvRecognizeMarkingTag::slideResult(_Presentation* asked, int number) const
{
    if (!asked || asked != presentation())
        return {};
    if (number > 0) {
        const _Slide* slide = asked->slides().item(number);
        return slide && m_answers.contains(slide->id()) ? m_answers[slide->id()] : QJsonValue();
    }
    // One entry for each slide of the presentation, so that positions follow the slide order. A
    // slide without an answer gives an empty object here, not null.
    QJsonArray all;
    for (const _Slide* slide : asked->slides().all())
        all.append(m_answers.value(slide->id()));
    return all;
}

KRecognizeRunner* CvRecognizeMarkingTag::createRunner()
{
    return new KRecognizeRunner(this, m_appSource, UploadType::ObjectStorage, timeoutMs, recognizeImageSize);
}

// Does one thing that is due, and comes again in the next turn while there may be more.
void CvRecognizeMarkingTag::goOn()
{
    // A step that was queued before the run ended still arrives, and must not start anything.
    if (!isRunning())
        return;
    if (!presentation())
        return finishRecognition(false);
    const bool areAllBegun = m_uploadCursor == m_slides.size();
    const bool areAllUploaded = areAllBegun && m_openUploads == 0;
    // A full batch goes before further uploads; a smaller rest waits until no upload is open. Of
    // 30 slides, 24 are asked about first and the last 6 once all are uploaded.
    if (m_uploaded.size() >= batchSize || (areAllUploaded && !m_uploaded.empty()))
        recognizeNextBatch();
    else if (!areAllBegun && m_openUploads < lanes)
        uploadNextSlide();
    else if (areAllUploaded && m_openBatches == 0)
        return finishRecognition(true);
    else
        return;
    // Reached only after a step was taken. While there is nothing to do but wait, the next
    // finished upload or reply calls goOn instead.
    QMetaObject::invokeMethod(this, &CvRecognizeMarkingTag::goOn, Qt::QueuedConnection);
}

void CvRecognizeMarkingTag::uploadNextSlide()
{
    // The cursor moves on even if the slide is gone, or the run would never count all slides as
    // begun.
    const SlideReference slide = m_slides[m_uploadCursor++];
    if (!slide.slide())
        return;
    KRecognizeRunner* runner = createRunner();
    connect(runner, &KRecognizeRunner::uploadFinish, this, [this, runner, slide](const QVector<QString>& keys) {
        runner->release();
        onUploadFinish(keys, slide);
    });
    // For an upload, done counts as failure whatever its result says; success comes through
    // uploadFinish.
    connect(runner, &KxRunnerBase::done, this, [this] { finishRecognition(false); });
    ++m_openUploads;
    const KxRunnerTimerPauseGuard pause;
    if (!runner->uploadSlideImages(entrance, presentation(), {slide.slide()->index()}))
        finishRecognition(false);
}

void CvRecognizeMarkingTag::onUploadFinish(const QVector<QString>& keys, const SlideReference& slide)
{
    --m_openUploads;
    // An empty list gives an empty key here instead of an access out of range.
    m_uploaded.push_back({slide, keys.value(0)});
    goOn();
}

void CvRecognizeMarkingTag::recognizeNextBatch()
{
    Batch batch;
    QVector<QString> keys;
    std::vector<int> numbers;
    // Takes all that wait and drops slides deleted meanwhile. Batch, keys and numbers must stay
    // parallel, and the numbers are read only now because slides may have moved since the upload.
    for (const Upload& upload : std::exchange(m_uploaded, {})) {
        if (!upload.slide.slide())
            continue;
        batch.push_back(upload.slide);
        keys += upload.objectKey;
        numbers.push_back(upload.slide.slide()->index());
    }
    if (batch.empty())
        return;
    KRecognizeRunner* runner = createRunner();
    connect(runner, &KxRunnerBase::done, this, [this, runner, batch](RunnerResult result, const QJsonDocument& reply) {
        runner->release();
        onRecognizeFinish(result, reply, batch, runner->url());
    });
    ++m_openBatches;
    if (!runner->recognizeUploaded(entrance, networkManager(), presentation(), keys, numbers))
        finishRecognition(false);
}

void CvRecognizeMarkingTag::onRecognizeFinish(RunnerResult result, const QJsonDocument& reply, const Batch& batch,
                                              const QString& url)
{
    const KxRunnerTimerPauseGuard pause;
    --m_openBatches;
    // Set before the checks, so that resultCode also tells of a failed reply.
    m_lastResult = int(result);
    if (const QString flaw = flawOf(result, reply, int(batch.size()), url); !flaw.isEmpty()) {
        logRecognizeFailure(flaw);
        return finishRecognition(false);
    }
    const QJsonArray answers = answersOf(reply);
    for (int i = 0; i < answers.size(); ++i)
        if (_Slide* slide = batch[size_t(i)].slide(); slide && !markSlide(*slide, answers[i].toObject()))
            return finishRecognition(false);
    goOn();
}

bool CvRecognizeMarkingTag::markSlide(_Slide& slide, QJsonObject answer)
{
    ClassifierAnswerContext context(&slide.presentation());
    annotateShapeIds(context, slide, answer, recognizeImageSize);
    m_answers.insert(slide.id(), answer);
    // Slides that are fully tagged take part so that their answers can be asked for, but their
    // tags are left alone. S_FALSE from markSlideTags counts as success, so an answer that yields
    // no plan doesn't end the run.
    return isCompletelyBeautifiedSlide(slide) || succeeded(markSlideTags(slide, answer, m_split, m_durations));
}

} // namespace beautify_ai_recognize
