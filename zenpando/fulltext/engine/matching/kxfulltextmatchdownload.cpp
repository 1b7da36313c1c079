/*
 * Carries the slides of a run through the part of template matching that the tidy layout and the
 * skin share. startSlideMatch turns a slide into a task of the controller. Section pages are held
 * back until no slide of the run is still in the Created state, then go to matchSections together;
 * other pages are matched in their own task by the derived class. Answers come back through
 * listen, takeMatch stores them in the CommandResult, and end sets the status and wakes the
 * slide's instance. startRun must come first, since it clears the stop and the section flag.
 */
#include "zenpando/fulltext/engine/matching/kxfulltextmatchdownload.h"

#include "host/net/networkmanager.h"
#include "zenpando/beautify/apply/deck/ksliderecognizedata.h"
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"
#include "zenpando/fulltext/engine/kxfulltextslideinstance.h"
#include "zenpando/fulltext/engine/matching/kxchangeskinmatchdownload.h"
#include "zenpando/fulltext/engine/matching/kxtidylayoutmatchdownload.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"
#include "zenpando/online/matching/kxmatchrunner.h"
#include "zenpando/theme/template/kxtaskbase.h"

#include <algorithm>

namespace
{

const QString sectionPage = QStringLiteral("sectionTitle");

class MatchTask : public KxTaskBase
{
public:
    MatchTask(int kind, std::function<void()> work)
        : m_kind(kind)
        , m_work(std::move(work))
    {
    }
    void run() override { m_work(); }
    int kind() const override { return m_kind; }

private:
    int m_kind;
    std::function<void()> m_work;
};

// The two names are the fields to read, as they differ from map to map. A value that is no array
// gives no pairs, and a missing field gives an empty string, so a caller that needs both ids has
// to check them.
FeatureResult::UidPairs pairsIn(const QJsonValue& list, const char* user, const char* design)
{
    FeatureResult::UidPairs pairs;
    for (const QJsonValue pair : list.toArray())
        pairs.append({pair[QLatin1String(user)].toString(), pair[QLatin1String(design)].toString()});
    return pairs;
}

} // namespace

std::unique_ptr<kxFullTextMatchDownload>
kxFullTextMatchDownload::createMatchDownload(int kind, KxFullBeautifyController& controller)
{
    if (kind == KxFullTextBeautifyCommand::TidyLayout)
        return std::make_unique<kxTidyLayoutMatchDownload>(controller);
    if (kind == KxFullTextBeautifyCommand::ChangeSkin)
        return std::make_unique<kxChangeSkinMatchDownload>(controller);
    return nullptr;
}

kxFullTextMatchDownload::kxFullTextMatchDownload(KxFullBeautifyController& controller, int kind, int taskKind)
    : m_controller(controller)
    , m_kind(kind)
    , m_taskKind(taskKind)
    , m_network(new NetworkManager(this))
{
}

// May be called again for the same instances: the unique connection is not doubled. As it is
// queued, the sender of finished returns before sections are matched.
void kxFullTextMatchDownload::startRun(const std::vector<int>& slides)
{
    m_isStopped = false;
    m_areSectionsMatched = false;
    m_slides = slides;
    reset();
    // A slide that fails before its match counts as started.
    for (const int slide : slides)
        if (const KxFullTextSlideInstance* instance = m_controller.slideInstance(slide))
            connect(instance, &KxFullTextSlideInstance::finished, this,
                    &kxFullTextMatchDownload::matchSectionsWhenAllStarted,
                    Qt::ConnectionType(Qt::QueuedConnection | Qt::UniqueConnection));
}

HRESULT kxFullTextMatchDownload::startSlideMatch(CommandResult& result, const QVariantMap& parameters)
{
    if (!prepare(result, parameters))
        return E_FAIL;
    pushTask(m_taskKind, result, [this](CommandResult& slide) {
        if (slide.pageType != sectionPage)
            matchSlide(slide);
        // This slide may be the last one the sections were waiting for, so the check follows
        // whatever its page type is.
        matchSectionsWhenAllStarted();
    });
    return S_OK;
}

void kxFullTextMatchDownload::pushTask(int kind, CommandResult& result, const std::function<void(CommandResult&)>& work)
{
    if (m_isStopped)
        return;
    // The task may run long after this call, so everything is checked again then: either object
    // may be gone, and the run may be stopped or interrupted. The work is then dropped without
    // setting a status.
    const auto run = [self = QPointer(this), slide = QPointer(&result), work] {
        if (self && slide && !self->m_isStopped && !self->m_controller.isInterrupted())
            work(*slide);
    };
    m_controller.pushTask(std::make_unique<MatchTask>(kind, run));
}

void kxFullTextMatchDownload::matchSectionsWhenAllStarted()
{
    // A slide without an instance can never leave the Created state and would hold up the sections
    // for good, so it counts as started.
    const auto hasStarted = [this](int slide) {
        const KxFullTextSlideInstance* instance = m_controller.slideInstance(slide);
        return !instance || instance->state() != KxFullTextSlideInstance::Created;
    };
    if (m_isStopped || m_areSectionsMatched || !std::ranges::all_of(m_slides, hasStarted))
        return;
    // Set before the matching, because this check runs after slide tasks and finished slides
    // alike, and the sections of a run may go out only once.
    m_areSectionsMatched = true;
    std::vector<CommandResult*> sections;
    for (const int slide : m_slides) {
        CommandResult* result = resultOf(slide);
        if (result && result->pageType == sectionPage && result->status(m_kind) == CommandResult::Waiting)
            sections.push_back(result);
    }
    if (!sections.empty())
        matchSections(sections);
}

// The instance is told only if this result is still its current one; a replaced result just gets
// the status.
void kxFullTextMatchDownload::end(CommandResult& result, Status status)
{
    setStatus(result, status);
    KxFullTextSlideInstance* instance = m_controller.slideInstance(result.slideIndex());
    if (instance && instance->result() == &result)
        instance->onStatusChanged();
}

// A failed request, or an answer that is not "ok", reaches the callback as an undefined value.
// That reads as an empty object or array, so callers can treat it like an answer without a match.
// After a stop the runner is still released, but the callback is not called.
void kxFullTextMatchDownload::listen(KxRunnerBase& runner, const std::function<void(const QJsonValue& data)>& answer)
{
    connect(&runner, &KxRunnerBase::done, this,
            [this, &runner, answer](BEAUTIFYDOCUMENT::RunnerResult result, const QJsonDocument& document) {
                const bool isGood = result == BEAUTIFYDOCUMENT::RunnerResult::Success && document["result"] == "ok";
                runner.release();
                if (!m_isStopped)
                    answer(isGood ? document["data"] : QJsonValue(QJsonValue::Undefined));
            });
}

MatchQuestion kxFullTextMatchDownload::question(const QString& feature, const QVariantMap& parameters) const
{
    return {feature, parameters, {}, m_entrance, m_controller.documentKey()};
}

// Replaces features and pairing as a whole, so nothing of an earlier match stays in them. A
// missing regIndex gives the reading -1. The extras keep incomplete pairs while the units drop
// them: of (a, b) and (c, empty) only the first becomes a unit.
void kxFullTextMatchDownload::takeMatch(CommandResult& result, const QJsonObject& match) const
{
    result.features = FeatureResult::parse(match.toVariantMap());
    result.features->textUnitReferenceFile = m_controller.layoutApplyContext();
    result.pairing = CommandResult::ShapePairing();
    result.pairing->currentReading = match["regIndex"].toInt(-1);
    result.pairing->category = match["cat"].toString();
    result.pairing->extras = pairsIn(match["phUidMap"], "cphUid", "sphUid");
    for (const auto& pair : pairsIn(match["sUidMap"], "csUid", "ssUid"))
        if (!pair.first.isEmpty() && !pair.second.isEmpty())
            result.pairing->units.append(pair);
}

CommandResult* kxFullTextMatchDownload::resultOf(int slide) const
{
    const KxFullTextSlideInstance* instance = m_controller.slideInstance(slide);
    return instance ? instance->result() : nullptr;
}

// A recognition without a store counts as none, so callers may use the store without a check of
// their own.
KSlideRecognizeData* kxFullTextMatchDownload::recognitionOf(const CommandResult& result) const
{
    const KxFullTextSlideInstance* instance = m_controller.slideInstance(result.slideIndex());
    KSlideRecognizeData* recognition = instance ? instance->recognition() : nullptr;
    return recognition && recognition->store ? recognition : nullptr;
}

_Slide* kxFullTextMatchDownload::workingSlideOf(const CommandResult& result) const
{
    const KxDirtyDocument* copy = m_controller.workingCopy();
    return copy ? copy->existingDirtySlide(result.slideIndex()) : nullptr;
}
