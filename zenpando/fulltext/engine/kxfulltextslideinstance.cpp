/*
 * Takes one slide from its plan to the signal that it was applied or has failed. start() gets the
 * working slide and sets off the matches and downloads of the enabled kinds. Their answers change
 * the status in the shared result and lead to onStatusChanged(), after which the controller may
 * push slides that are ready. pushCommands() queues the commands, and onFinished() closes the pass
 * once the result has ended. createCommands() has to come before start(), since a kind without a
 * command counts as not enabled.
 */
#include "zenpando/fulltext/engine/kxfulltextslideinstance.h"

#include "host/document/presentation.h"
#include "zenpando/fulltext/engine/download/kxchangefontdownload.h"
#include "zenpando/fulltext/engine/kxfullbeautifycontroller.h"
#include "zenpando/fulltext/engine/matching/kxfulltextmatchdownload.h"
#include "zenpando/fulltext/engine/tasks.h"
#include "zenpando/fulltext/engine/workingcopy/kxdirtydocument.h"

using Command = KxFullTextBeautifyCommand;

namespace
{

const QString methodKey = QStringLiteral("method");
const QString textPage = QStringLiteral("text");

} // namespace

KxFullTextSlideInstance::KxFullTextSlideInstance(KxFullBeautifyController& controller, int slideIndex)
    : m_controller(controller)
    , m_slideIndex(slideIndex)
{
}

KxFullTextSlideInstance::~KxFullTextSlideInstance() = default;

QString KxFullTextSlideInstance::pageType() const
{
    // Kept from start() on; before that the controller is asked each time. Without a recognition
    // the kept value is empty.
    return m_recognition && m_pageType.isEmpty() ? m_controller.pageTypeOf(m_slideIndex) : m_pageType;
}

void KxFullTextSlideInstance::setRecognition(KSlideRecognizeData* recognition)
{
    m_recognition = recognition;
    // The kept type came from the former recognition, so it has to be asked for again.
    m_pageType.clear();
}

Command* KxFullTextSlideInstance::commandOfKind(int kind) const
{
    return kind >= 0 && kind < int(m_commands.size()) ? m_commands[kind].get() : nullptr;
}

bool KxFullTextSlideInstance::isEnabled(int kind) const
{
    return commandOfKind(kind) && m_plan.isKindEnabled(kind);
}

void KxFullTextSlideInstance::createCommands()
{
    for (const int kind : m_plan.kinds()) {
        const QVariantMap parameters = m_plan.parameters(kind);
        std::unique_ptr<Command> command = Command::create(parameters.value(methodKey).toString());
        if (!command)
            continue;
        command->setController(&m_controller);
        command->setParameters(parameters);
        connect(command.get(), &Command::finished, this, &KxFullTextSlideInstance::onFinished);
        // The slot follows the command's own type, the index that commandOfKind() and prepare() go
        // by. A command left from an earlier pass is replaced.
        m_commands[command->type()] = std::move(command);
    }
}

void KxFullTextSlideInstance::start()
{
    m_state = Running;
    m_result = std::make_unique<CommandResult>(m_slideIndex);
    m_result->pageType = m_pageType = pageType();
    // Needs the result with its page type, and may disable the tidy layout. That is why the
    // statuses are set after it and not before.
    _Slide* slide = prepareWorkingSlide();
    for (int kind = 0; kind < Command::typeCount; ++kind) // an early answer must not find the others missing
        if (isEnabled(kind))
            setStatus(kind, slide ? CommandResult::Waiting : CommandResult::Failed);
    for (int kind = 0; slide && kind < Command::typeCount; ++kind)
        if (isEnabled(kind))
            prepare(kind, *slide);
    // Needed without a slide too: the enabled kinds have then failed at once, and no later answer
    // would end the pass.
    onStatusChanged();
}

// Skins and layouts begin with the user's own slide, or with its tidy copy; fonts and colours go on with what is there.
_Slide* KxFullTextSlideInstance::prepareWorkingSlide()
{
    KxDirtyDocument* working = m_controller.workingCopy();
    KxDirtyDocument* prior = m_controller.priorWorkingCopy();
    if (!working || !prior)
        return nullptr;
    const bool isRecognised = m_recognition && m_recognition->store;
    // A title page with both kinds loses its old copies in both documents, then its tidy layout,
    // and goes on with the skin alone. A text page keeps both kinds. With the skin alone the copy
    // in the prior document is not removed, so the skin can build on it.
    for (const int kind : {Command::TidyLayout, Command::ChangeSkin}) {
        if (!isEnabled(kind))
            continue;
        // Both kinds rest on what was recognised. Fonts and colours pass this loop by and can do
        // without.
        if (!isRecognised || failed(working->removeDirtySlide(m_slideIndex)))
            return nullptr;
        if (kind == Command::TidyLayout) {
            if (failed(prior->removeDirtySlide(m_slideIndex)))
                return nullptr;
        } else if (m_result->pageType != textPage) {
            m_plan.disableKind(Command::TidyLayout); // the skin brings a layout for them
        } else {
            working->setPriorDocument(prior);
            if (failed(working->copyPriorSlide(m_slideIndex)))
                return nullptr;
        }
    }
    _Slide* slide = working->dirtySlide(m_slideIndex);
    if (isRecognised)
        bindStoreToSlide(slide, m_recognition->store);
    return slide;
}

void KxFullTextSlideInstance::prepare(int kind, _Slide& slide)
{
    Command& command = *m_commands[kind];
    command.setSlide(&slide, m_recognition);
    const QVariantMap parameters = m_plan.parameters(kind);
    switch (kind) {
    case Command::TidyLayout:
    case Command::ChangeSkin: {
        // Set anew for each start, as the plan may have lost or gained the skin since.
        command.setSkinFollows(kind == Command::TidyLayout && isEnabled(Command::ChangeSkin));
        kxFullTextMatchDownload* matcher = m_controller.matcher(kind);
        if (!matcher || failed(matcher->startSlideMatch(*m_result, parameters)))
            setStatus(kind, CommandResult::Failed);
        return;
    }
    case Command::ChangeFont:
        // Made and connected once and kept for later passes; connecting again would report each
        // font group twice.
        if (!m_fontDownload) {
            m_fontDownload = std::make_unique<kxChangeFontDownload>();
            connect(m_fontDownload.get(), &kxChangeFontDownload::groupFontDownloadSuccess, this,
                    [this](int groupId) { onFontsFetched(groupId, true); });
            connect(m_fontDownload.get(), &kxChangeFontDownload::groupFontDownloadError, this,
                    [this](int groupId) { onFontsFetched(groupId, false); });
            connect(m_fontDownload.get(), &kxChangeFontDownload::groupFontDownloadProgress, this,
                    [this](int groupId, int percent) { emit fontDownload(groupId, percent, 1); });
        }
        // Set before the download starts, so that an answer given during start() is not
        // overwritten with Downloading.
        setStatus(kind, CommandResult::Downloading);
        if (failed(m_fontDownload->start(parameters)))
            setStatus(kind, CommandResult::Failed);
        return;
    case Command::ChangeColor:
        setStatus(kind, CommandResult::Ready);
        return;
    }
}

void KxFullTextSlideInstance::setStatus(int kind, CommandResult::Status status)
{
    m_result->setStatus(kind, status);
}

void KxFullTextSlideInstance::onFontsFetched(int groupId, bool ok)
{
    // A download can answer after releaseResult() or an interruption; there is no status left to
    // change then.
    if (!m_result || m_controller.isInterrupted())
        return;
    if (ok)
        m_result->fontGroupIndex = groupId;
    setStatus(Command::ChangeFont, ok ? CommandResult::Ready : CommandResult::PreparationFailed);
    onStatusChanged();
    emit fontDownload(groupId, ok ? 100 : 0, ok);
}

void KxFullTextSlideInstance::onStatusChanged()
{
    if (m_state == Running && m_result && m_result->allEnded()) // sections wait until all others have begun or ended
        m_controller.pushTask(std::make_unique<SlideFinishedTask>(*this));
    m_controller.pushReadySlides();
}

bool KxFullTextSlideInstance::pushCommands()
{
    // True means that nobody has to come back for this slide: it is done, or its commands are in
    // the queue.
    if (isDone())
        return true;
    if (m_state != Running || !m_result || !m_result->allReady())
        return false;
    // Queued in the order of the types, so a layout or skin is in place before fonts and colours
    // are changed on the same slide.
    for (int kind = 0; kind < Command::typeCount; ++kind) {
        const CommandResult::Status status = m_result->status(kind);
        // Queued kinds are passed over, which makes a repeated call harmless. A kind that failed
        // while it was prepared is final and does not hold up the others.
        if (!isEnabled(kind) || CommandResult::isFinal(status) || status == CommandResult::Queued)
            continue;
        setStatus(kind, CommandResult::Queued);
        m_controller.pushTask(std::make_unique<ApplyBeautifyTask>(*m_commands[kind], *m_result));
    }
    return true;
}

void KxFullTextSlideInstance::onFinished(int slideIndex)
{
    // Runs after each command. Of two, the first finds the result still open and returns; the
    // second goes on. The state then leaves Running, so the signal comes once.
    if (m_state != Running || !m_result || m_controller.isInterrupted() || !m_result->allEnded())
        return;
    // The plan is used up: another start needs kinds enabled anew.
    m_plan.disableAllKinds();
    m_state = m_result->overallStatus() == CommandResult::Applied ? Applied : Failed;
    emit finished(slideIndex, m_state);
}

void KxFullTextSlideInstance::stopCommands()
{
    // Commands already queued stay in the queue; apply() returns at once for a stopped one.
    for (const auto& command : m_commands)
        if (command)
            command->stop();
    if (m_fontDownload)
        m_fontDownload->stop();
}

void KxFullTextSlideInstance::releaseCommands()
{
    for (auto& command : m_commands)
        command.reset();
}

void KxFullTextSlideInstance::releaseResult()
{
    m_result.reset();
}
