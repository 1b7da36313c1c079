/*
 * Puts the summary of a selected table or chart behind a toolbar button and shows its course in a
 * toast. A click reports itself, ends text editing and creates a toast that owns the service, so
 * both live and die together. The service gets the rows from collectData(), which the table and
 * chart commands supply, and answers through two callbacks that turn its stages and result codes
 * into toast texts. Cancel, Retry and the closing of the document are wired to the same toast and
 * service.
 */
#include "zenpando/copilot/summarize/kxpandosmartsummarizecommand.h"

#include "host/document/cloudfileentry.h"
#include "host/document/presentation.h"
#include "host/runtime/language.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxview.h"
#include "zenpando/copilot/channel/kcontextbinder.h"
#include "zenpando/copilot/summarize/kxpandosmartsummarizeservice.h"
#include "zenpando/copilot/summarize/summarize_data.h"
#include "zenpando/copilot/summarize/toast/kxpandocopilottoastbase.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/feature_parameters.h"
#include "zenpando/document/base/kscenenotifyfilter.h"

#include <QCoreApplication>
#include <QEvent>
#include <QUuid>
#include <QWidget>

using Command = KxPandoSmartSummarizeCommand;
using Service = KxPandoSmartSummarizeService;

namespace
{

// The objects exist for their constructors' sake: they make each command known to the factory
// under the name given here.
const KCommandFactoryItem<KxPandoSmartSummarizeTableCommand, KxMainWindow>
    tableItem("KxPandoSmartSummarizeTableCommand");
const KCommandFactoryItem<KxPandoSmartSummarizeChartCommand, KxMainWindow>
    chartItem("KxPandoSmartSummarizeChartCommand");

constexpr int toastParameters = 48309;
const QString place = QStringLiteral("object_toolbar");

// Of one request; each has an id of its own.
SummarizeFields buildReportInfo(const QString& source)
{
    // Without an active presentation the two fields about the file are empty and the rest is
    // filled in as usual. Retry calls this again, so its reports carry a new action_id and can be
    // told from those of the first attempt.
    const _Presentation* presentation = getActivePresentation();
    return {{"comp", QCoreApplication::applicationName()},
            {"open_position", place},
            {"ai_type", "ai_shortcut_buttonrequest"},
            {"cloud_file_id", presentation ? cloudFileEntry(*presentation).fileId : QString()},
            {"integritycheckvalue", presentation ? presentation->integrityValue() : QString()},
            {"action_id", QUuid::createUuid().toString(QUuid::Id128)},
            {"request_source", source}};
}

// Reports a button each time it is shown. It is a child of the button and goes with it, while the
// command is held by a QPointer because it may be gone earlier.
class KFilter : public QObject
{
public:
    KFilter(QWidget* button, const KCommand* command)
        : QObject(button)
        , m_command(command)
    {
        button->installEventFilter(this);
    }

protected:
    bool eventFilter(QObject* watched, QEvent* event) override
    {
        if (event->type() == QEvent::Show && m_command)
            report();
        // The event is passed on, so the button still handles its own showing.
        return QObject::eventFilter(watched, event);
    }

private:
    void report() const
    {
        // The filter serves both commands, and the command's name decides which of the two toolbar
        // entries is reported.
        const bool isTable = m_command->commandName() == "SmartSummarizeTable";
        const QString application = QCoreApplication::applicationName();
        postSummarizeEvent(
            "ai_show", {{"rp", "1"}, {"ai_theme", m_command->text()}, {"comp", application}, {"open_position", place}});
        postSummarizeEvent(
            "command_display",
            {{"command", isTable ? "KQuickHelpBarWidget:Table QuickBar|KQuickHelpButton:SmartSummarizeTable"
                                 : "KQuickHelpBarWidget:Chart QuickBar|KQuickHelpButton:SmartSummarizeChart"},
             {"component", application},
             {"type", "5"}});
    }

    QPointer<const KCommand> m_command;
};

// Turns the final code into the toast's last state. Codes 5 to 9 are the values of
// KxPandoSlideBeautifier::Result, which the service passes on unchanged, so the numbers here have
// to follow that enum. Retry is offered for 4 to 8, where another attempt may go better, but not
// for 1 to 3. For example, a failed download arrives as 6 and shows "Acquiring resource failed"
// with Retry.
void showOutcome(KxPandoCopilotToastBase& toast, int code)
{
    // The context has to stay the same as in the translation files, since a text is looked up by
    // context and source together.
    const auto text = [](const char* source) {
        return QCoreApplication::translate("KxPandoSmartSummarizeCommand", source);
    };
    constexpr bool canRetry = true;
    switch (code) {
    case 0:
        toast.close();
        break;
    case 1:
        toast.showError(text("Unable to analyze this data"), !canRetry);
        break;
    case 2:
        toast.showError(text("Queue is busy"), !canRetry);
        break;
    case 3:
        toast.showError(text("Server is busy"), !canRetry);
        break;
    case 4:
    case 7:
        toast.showError(text("AI analyse failed"), canRetry);
        break;
    case 5:
    case 6:
        toast.showError(text("Acquiring resource failed"), canRetry);
        break;
    case 8:
        toast.showError(text("Generating slide failed"), canRetry);
        break;
    case 9:
        toast.showSuccess(text("Slide generate success, please check the result"));
        break;
    default:
        break;
    }
}

void showProgress(KxPandoCopilotToastBase& toast, int stage)
{
    // Other stages leave the toast as it is.
    if (stage == Service::Analysing)
        toast.showLoading(QCoreApplication::translate("KxPandoSmartSummarizeCommand", "AI analysing"));
    else if (stage == Service::GeneratingSlide)
        toast.showLoading(QCoreApplication::translate("KxPandoSmartSummarizeCommand", "Generating slide"));
}

} // namespace

Command::KxPandoSmartSummarizeCommand(KxMainWindow* window, QObject* parent)
    : KTriggerCommand(window, parent)
{
}

QString Command::customTip() const
{
    return ovrt::kCachedTr("zenpando_translate", "Summarize: a new slide with what the figures show");
}

void Command::syncCommandInfo(QWidget* button)
{
    // The filter becomes a child of the button, so a repeated call finds the button no longer
    // empty and doesn't add a second filter, which would report each showing twice.
    if (button && button->children().isEmpty())
        new KFilter(button, this);
}

void Command::onTriggered()
{
    // The click and the run that follows share these fields, so their reports carry the same
    // action_id.
    const SummarizeFields reportInfo = buildReportInfo("request");
    postSummarizeEvent("ai_clickrequest", reportInfo, {{"preset_menu", text()}, {"rp", "1"}});
    startSummarize(reportInfo);
}

void Command::startSummarize(const SummarizeFields& reportInfo)
{
    KxMainWindow* window = kxApp->findRelativeMainWindowX(this);
    if (!window)
        return;
    // Editing ends before the rows are read by collectData() below.
    if (KxView* view = window->getActiveView())
        view->endInPlaceEditing();
    KxPandoCopilotToastBase* toast = createCopilotToast(
        jsonBool(toastParameters, QStringLiteral("summarizeCardToast"), false), window, "SmartSummaryToast");
    auto* service = new Service(toast); // it goes with the toast
    // Used for the first run and for each Retry on the same service; only the report fields
    // differ. The pointers are captured bare, which holds because the service belongs to the toast
    // and Retry is a signal of that toast.
    const auto start = [this, toast, service](const SummarizeFields& fields) {
        service->start(collectData(), fields, KContextBinder(toast, [toast](int code) { showOutcome(*toast, code); }),
                       KContextBinder(toast, [toast](int stage) { showProgress(*toast, stage); }));
    };
    connect(toast, &KxPandoCopilotToastBase::sigCancel, service, &Service::abort);
    connect(toast, &KxPandoCopilotToastBase::sigPrivacy, service, &Service::onPrivacyClicked);
    // The presentation is remembered from the start and only compared by address, as another
    // document's closing must not end this run.
    const auto endWithDocument = [toast, service, document = getActivePresentation()](const _Presentation* closing) {
        if (closing != document)
            return;
        // A run that has already ended must not be aborted, or it would be reported as cancelled
        // on top of its real result.
        if (service->isRunning())
            service->abort();
        toast->close(); // its Retry would take another presentation
    };
    if (const KSceneNotifyFilter* documents = ZenPandoManager::instance()->sceneNotifyFilter())
        connect(documents, &KSceneNotifyFilter::documentCloses, toast, endWithDocument);
    // The command is the receiver here, so the connection ends with it, as start uses its
    // collectData().
    connect(toast, &KxPandoCopilotToastBase::sigRetry, this, [start] { start(buildReportInfo("fail_retry")); });
    start(reportInfo);
}

void KxPandoSmartSummarizeTableCommand::update()
{
    // Runs on the same selected shape that collectData() reads, so the button shows when there is
    // text to send.
    setVisible(hasTextInTable(BEAUTIFYDOCUMENT::getFirstSelectedShape()));
}

QList<QStringList> KxPandoSmartSummarizeTableCommand::collectData() const
{
    return tableRows(BEAUTIFYDOCUMENT::getFirstSelectedShape());
}

QList<QStringList> KxPandoSmartSummarizeChartCommand::collectData() const
{
    return chartRows(BEAUTIFYDOCUMENT::getFirstSelectedShape());
}
