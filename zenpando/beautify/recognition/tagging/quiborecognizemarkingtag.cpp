/*
 * Sends off all batches in start and counts the slides as the replies come in, in whatever order.
 * markBatch checks a reply, finds each slide by its id and writes its tags; the text it returns is
 * empty if all went well. Any flaw ends the whole run, though tags written by then stay. The run
 * succeeds once the count reaches the number of slides.
 */
#include "zenpando/beautify/recognition/tagging/quiborecognizemarkingtag.h"

#include "zenpando/beautify/recognition/tagging/recognition_tags.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/recognition/slidereccontext.h"
#include "zenpando/online/matching/kxmultirecognizerunner.h"

#include "host/runtime/kxloggerlite.h"

#include <QJsonArray>

using namespace BEAUTIFYDOCUMENT;

namespace beautify_ai_recognize
{

namespace
{

QString codeOf(const QJsonDocument& reply)
{
    // Read as a variant, so that the number 2000 and the string "2000" both pass the comparison in
    // flawOf.
    return reply["code"].toVariant().toString();
}

void logError(const QJsonDocument& reply, const QString& reason)
{
    KxLoggerLite::writeError(QStringLiteral("zenpando convert"),
                             "quibo recognize error, error code: " + codeOf(reply) + " reason: " + reason);
}

// Empty for a reply that has an entry for each slide.
QString flawOf(RunnerResult result, const QJsonDocument& reply, int slides)
{
    if (result != RunnerResult::Success)
        return QStringLiteral("rs is not success");
    if (codeOf(reply) != QLatin1String("2000"))
        return QStringLiteral("resultCode != 2000");
    if (reply["data"].isUndefined())
        return QStringLiteral("json not contain data");
    if (reply["data"]["slides"].isUndefined())
        return QStringLiteral("json not contain slides");
    // What is no array becomes an empty one, and so ends as a count of zero.
    const int count = reply["data"]["slides"].toArray().size();
    if (count == 0)
        return QStringLiteral("slide size is zero");
    return count == slides ? QString() : QStringLiteral("slide size is %1, requested %2").arg(count).arg(slides);
}

} // namespace

QuiboRecognizeMarkingTag::QuiboRecognizeMarkingTag(QObject* parent, DurationMap* durations)
    : MarkingTagBase(parent, durations)
{
}

bool QuiboRecognizeMarkingTag::start(_Presentation* presentation, const std::vector<int>& slides)
{
    if (!beginRun(presentation, slides, Tagged::Skip))
        return false;
    // Set back only after beginRun has silenced the earlier runners, so no late reply of theirs
    // can add to it.
    m_processedSlides = 0;
    requestBatches();
    return true;
}

void QuiboRecognizeMarkingTag::requestBatches()
{
    // 50 slides make batches from 0, 24 and 48, the last of two slides. The run is tested each
    // time because a runner that fails during its request would already have ended it.
    for (size_t first = 0; first < m_slides.size() && isRunning(); first += batchSize) {
        Batch batch;
        std::vector<int> positions;
        for (size_t i = first; i < std::min(first + batchSize, m_slides.size()); ++i) {
            batch.insert(m_slides[i].slide()->id(), m_slides[i]);
            // The runner is given positions from 0, while index() counts from 1.
            positions.push_back(m_slides[i].slide()->index() - 1);
        }
        auto* runner = new KxMultiRecognizeRunner(this);
        connect(runner, &KxRunnerBase::done, this,
                [this, runner, batch](RunnerResult result, const QJsonDocument& reply) {
                    runner->release();
                    _onRecRequestDone(result, reply, batch);
                });
        runner->request(QStringLiteral("standard_layout"), networkManager(), presentation(), positions,
                        makeTempPptxObjectKey(), KxMultiRecognizeRunner::Reading::Features);
    }
}

void QuiboRecognizeMarkingTag::_onRecRequestDone(RunnerResult result, const QJsonDocument& reply, const Batch& batch)
{
    const KxRunnerTimerPauseGuard pause;
    if (const QString flaw = markBatch(result, reply, batch); !flaw.isEmpty()) {
        logError(reply, flaw);
        return finishRecognition(false);
    }
    // The batch counts in full, also where a slide was gone or had no readings; otherwise the sum
    // would never reach the number of slides.
    m_processedSlides += size_t(batch.size());
    if (m_processedSlides == m_slides.size())
        finishRecognition(true);
}

QString QuiboRecognizeMarkingTag::markBatch(RunnerResult result, const QJsonDocument& reply, Batch batch)
{
    if (!presentation())
        return QStringLiteral("doc is nullptr");
    if (const QString flaw = flawOf(result, reply, batch.size()); !flaw.isEmpty())
        return flaw;
    const QJsonArray slides = reply["data"]["slides"].toArray();
    for (int i = 0; i < slides.size(); ++i) {
        const QJsonArray readings = slides[i].toArray();
        // No readings for a slide is logged but is no failure: the slide gets no tags here and the
        // others go on.
        if (readings.isEmpty()) {
            logError(reply, "slide json size is zero, Index is " + QString::number(i));
            continue;
        }
        if (readings.first()["label"].isUndefined() || readings.first()["id"].isUndefined())
            return QStringLiteral("slide json not contain label or id");
        // toInt gives 0 for what is no number, so the test below catches unreadable ids as well.
        const int id = readings.first()["id"].toVariant().toInt();
        if (id == 0)
            return QStringLiteral("json slide id is zero");
        // An id is taken out of the batch when it is used. A second entry for the same slide
        // therefore fails here, just like an id that was never asked about.
        if (!batch.contains(id))
            return "get slide by id error id is " + QString::number(id);
        _Slide* slide = batch.take(id).slide();
        // Deleted while the request was out, which is no flaw of the reply.
        if (!slide)
            continue;
        SlideRecContext store;
        store.loadShapes(*slide, readings);
        const ScopedDurationTimer timer(m_durations, markTagTime);
        if (failed(markSlideTagsFromRecords(*slide, store)))
            return QStringLiteral("tags can't be written");
    }
    return {};
}

} // namespace beautify_ai_recognize
