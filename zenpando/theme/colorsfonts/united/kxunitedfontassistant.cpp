/*
 * Changes the fonts slide by slide once the download and the recognition of the slides are
 * settled. startApply() sets m_command, and changeWhenReady() goes on only with a command and an
 * empty m_awaited, whichever comes last. From then on m_step is set, and changeNextSlide() queues
 * itself until m_slides is empty. Success, failure and cancelling go through end(), which clears
 * this state before applyFinished is told; discardPendingChanges() alone does the same in silence.
 */
#include "zenpando/theme/colorsfonts/united/kxunitedfontassistant.h"

#include "host/document/presentation.h"
#include "host/text/fontlibrary.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"
#include "zenpando/fulltext/engine/kxfulltextbeautifycommand.h"
#include "zenpando/online/matching/kxmultirecognizerunner.h"
#include "zenpando/web/utils/kxnetworkmanager.h"

#include <QJsonArray>

using BEAUTIFYDOCUMENT::RunnerResult;

namespace
{

constexpr size_t BatchSize = 3;
constexpr int MarkedAsBeautified = 8258; // for whoever listens to the presentation

} // namespace

KxUnitedFontAssistant::KxUnitedFontAssistant(QObject* parent, _Presentation* presentation)
    : QObject(parent)
    , m_presentation(presentation)
{
    if (presentation)
        m_presentationLife = presentation->transactionTool().life();
    connect(&m_fonts, &KFontAssistant::fontDownloadProgress, this, &KxUnitedFontAssistant::downloadProgress);
    connect(&m_fonts, &KFontAssistant::groupFontDownloadSuccess, this, &KxUnitedFontAssistant::downloadSuccess);
    connect(&m_fonts, &KFontAssistant::groupFontDownloadError, this, &KxUnitedFontAssistant::downloadError);
}

KxUnitedFontAssistant::~KxUnitedFontAssistant() = default;

_Presentation* KxUnitedFontAssistant::presentation() const
{
    return m_presentationLife.expired() ? nullptr : m_presentation;
}

int KxUnitedFontAssistant::downloadGroupFonts(int groupId, const QVariantList& fonts, QString* resultJson)
{
    // Comes first because the success can be told inside the download call: an apply started from
    // it must find m_awaited filled, or the slides would change unrecognised.
    requestRecognition();
    return m_fonts.downloadGroupFonts(groupId, fonts, resultJson);
}

void KxUnitedFontAssistant::requestRecognition()
{
    for (KxMultiRecognizeRunner* runner : findChildren<KxMultiRecognizeRunner*>())
        runner->release();
    m_recognitions.clear();
    m_awaited.clear();
    const int count = BEAUTIFYDOCUMENT::getSlideCount(presentation());
    KxNetworkManager* network = KxNetworkManager::instance();
    // Nothing is awaited then, and an apply goes ahead without recognition.
    if (!network)
        return;
    for (int number = 1; number <= count; ++number)
        m_awaited.insert(presentation()->slides().item(number)->id());
    // Seven slides make batches at 0, 1, 2, then 3, 4, 5, then 6; item() counts from 1, hence at +
    // 1.
    for (int first = 0; first < count; first += BatchSize) {
        std::vector<int> positions, ids;
        for (int at = first; at < std::min(count, first + int(BatchSize)); ++at) {
            positions.push_back(at);
            ids.push_back(presentation()->slides().item(at + 1)->id());
        }
        auto* runner = new KxMultiRecognizeRunner(this);
        connect(
            runner, &KxRunnerBase::done, this,
            [this, runner, ids](RunnerResult result, const QJsonDocument& answer) {
                onRecognized(*runner, ids, result, answer);
            },
            Qt::QueuedConnection);
        runner->request("design_tab", network->networkAccessManager(), presentation(), positions,
                        BEAUTIFYDOCUMENT::makeTempPptxObjectKey(), KxMultiRecognizeRunner::Reading::Features);
    }
}

// Slides that nobody could read change as well: their placeholders tell what is a title.
void KxUnitedFontAssistant::onRecognized(KxMultiRecognizeRunner& runner, const std::vector<int>& slides,
                                         RunnerResult result, const QJsonDocument& answer)
{
    const bool isGood = result == RunnerResult::Success && answer["code"].toString() == "2000";
    // The slides of this batch stay in m_awaited, so an apply waits for the new try.
    if (!isGood && result != RunnerResult::NothingToSend && runner.canRetry())
        return runner.retry();
    runner.release();
    for (const QJsonValue entry : isGood ? answer["data"]["slides"].toArray() : QJsonArray()) {
        const QJsonArray readings = entry.toArray();
        const int id = readings.first()["id"].toVariant().toInt();
        if (_Slide* slide = presentation() && m_awaited.contains(id) ? presentation()->slides().findById(id) : nullptr)
            m_recognitions.insert_or_assign(id, KSlideRecognizeData::fromReadings(*slide, readings));
    }
    // The whole batch, with slides that the answer left out: one that stayed would hold back the
    // apply for good.
    for (const int id : slides)
        m_awaited.erase(id);
    changeWhenReady();
}

void KxUnitedFontAssistant::startApply(int groupId)
{
    discardPendingChanges();
    m_groupId = groupId;
    const FontGroup* group = m_fonts.group(groupId);
    if (!group || group->pending || group->fonts.empty())
        return end(QStringLiteral("FontGroup(%1) : font does not exist").arg(groupId));
    m_work.emplace("giving the slides other fonts");
    m_command = group->command();
    changeWhenReady();
}

void KxUnitedFontAssistant::changeWhenReady()
{
    if (!m_command || m_step || !m_awaited.empty())
        return;
    emit beforeApplyTemplate();
    // A listener may have cancelled, which clears the command.
    if (!m_command)
        return;
    if (!presentation())
        return end(QStringLiteral("cancel"));
    // Kept open through the turns of all slides, so they make one undo step.
    m_step = std::make_unique<KUndoTransactionGuard>(
        presentation()->transactionTool(),
        KxFullTextBeautifyCommand::undoTextOfType(KxFullTextBeautifyCommand::ChangeFont));
    m_slides.clear();
    // Ids in reverse: slides 11, 12, 13 are stored as 13, 12, 11, and pop_back() takes 11 first.
    // Ids and not pointers, as a slide can be deleted between two turns.
    for (const _Slide* slide : presentation()->slides().range())
        m_slides.insert(m_slides.begin(), slide->id());
    m_slideCount = int(m_slides.size());
    changeNextSlide();
}

void KxUnitedFontAssistant::changeNextSlide()
{
    if (!presentation())
        return end(QStringLiteral("cancel"));
    if (m_slides.empty()) {
        markFullTextBeautified(*presentation());
        m_step->setSuccess();
        const HRESULT code = m_step->finish();
        if (failed(code))
            return end(QStringLiteral("FontGroup(%1) : Error(%2) : Others").arg(m_groupId).arg(code));
        presentation()->notices().sendNotify(MarkedAsBeautified);
        // Before end(), which clears the command.
        addRecentFontNames(m_command->values());
        return end({});
    }
    // Counted before the slide is taken off: of 5 slides with 3 left, 5 - 3 + 1 = 3 is next.
    const int number = m_slideCount - int(m_slides.size()) + 1;
    const int id = m_slides.back();
    m_slides.pop_back();
    emit slideFontProcessing(number, m_slideCount);
    if (!m_step)
        return;
    // A slide deleted meanwhile is passed over but still counts as progress.
    if (_Slide* slide = presentation()->slides().findById(id)) {
        const auto record = m_recognitions.find(id);
        if (record != m_recognitions.end())
            record->second.selectTagRecord();
        const SlideRecContext* recognition = record == m_recognitions.end() ? nullptr : record->second.store.get();
        if (const HRESULT code = changeShapesFont({}, slide, *m_command, recognition); failed(code))
            return end(
                QStringLiteral("FontGroup(%1) : Error(%2) : Slides::Item(%3)").arg(m_groupId).arg(code).arg(number));
    }
    // The second half of the scale: 5 slides report 6 to 10, as 1 to 5 stand for the recognition.
    emit applyProgress(m_slideCount + number);
    // m_run differs once this apply was dropped, so a leftover turn cannot drive a newer one,
    // which has an m_step too.
    const auto goOn = [this, run = m_run] {
        if (run == m_run && m_step)
            changeNextSlide();
    };
    QMetaObject::invokeMethod(this, goOn, Qt::QueuedConnection);
}

// The step goes first, so that whoever hears of the end finds the presentation free.
void KxUnitedFontAssistant::end(const QString& error)
{
    discardPendingChanges();
    // The group id is copied, since a new startApply() may change m_groupId before this is told.
    const auto tell = [this, error, group = m_groupId] { emit applyFinished(group, error); };
    QMetaObject::invokeMethod(this, tell, Qt::QueuedConnection);
}

void KxUnitedFontAssistant::cancelApply()
{
    // Without a command nothing waits or runs, and applyFinished is not told a second time.
    if (m_command)
        end(QStringLiteral("cancel"));
}

void KxUnitedFontAssistant::discardPendingChanges()
{
    ++m_run;
    m_command.reset();
    m_step.reset(); // one that isn't finished is taken back
    m_slides.clear();
    m_work.reset();
}
