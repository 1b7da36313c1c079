/*
 * Turns the selected text into a diagram previewed on the slide, steered by the buttons of a
 * toast. start() reads the selection, run() signs in where needed and begins the stages, and
 * statusChanged tells the toast how things stand. m_work marks work under way, during which
 * retry(), change() and confirm() do nothing. m_undoGuard holds the open preview: confirm() keeps
 * what it covers, endPreview() takes it back.
 */
#include "zenpando/diagram/run/kxmultitexttodiagramservice.h"

#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/transactiontool.h"
#include "host/runtime/language.h"
#include "host/shell/ikview.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/diagram/run/kxtexttodiagramtoast.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/web/utils/service_urls.h"

using namespace BEAUTIFYDOCUMENT;
using Service = KxMultiTextToDiagramService;

Service::KxMultiTextToDiagramService(QObject* parent)
    : QObject(parent)
{
}

Service::~KxMultiTextToDiagramService() = default; // what is previewed goes, too

void startMultiTextToDiagram(const QString& openPosition)
{
    using Toast = KxTextToDiagramToast;
    // Allows one toast at a time: the pointer turns null when the toast is deleted, and until then
    // further calls return at once.
    static QPointer<Toast> current;
    QWidget* view = findMainWindowFrameWidget(IKView::SlideFrame);
    if (current || !view)
        return;
    auto* toast = new Toast(view);
    current = toast;
    // The toast owns the service, so closing it for good also ends the service and an open
    // preview.
    auto* service = new Service(toast);
    QObject::connect(toast, &Toast::stopClicked, service, &Service::stop);
    QObject::connect(toast, &Toast::retryClicked, service, &Service::retry);
    QObject::connect(toast, &Toast::cancelClicked, service, &Service::cancel);
    QObject::connect(toast, &Toast::changeClicked, service, &Service::change);
    QObject::connect(toast, &Toast::confirmClicked, service, &Service::confirm);
    // All connections are made before start(), which can report a missing text or a missing
    // account before it returns.
    QObject::connect(service, &Service::statusChanged, toast, &Toast::onStatusChanged);
    service->start({{"ai_type", "tosmartart"},
                    {"open_position", openPosition},
                    {"plug_version", getPluginVersion()},
                    {"plug_version_name", getModuleAppTag()}});
}

void Service::start(const ReportInfo& report)
{
    postReportEvent("ai_funcclick", report);
    m_reportInfo = report;
    m_reportInfo["request_source"] = "request";
    m_data = std::make_shared<ai_text_to_smartart::AITextToSmartArtData>();
    // Kept as a member because retry() may have to read the words of this selection anew.
    m_selection = ai_text_to_smartart::describeSelection();
    if (!m_data->init(m_selection))
        return setStatus(TextMissing);
    if (_Presentation* presentation = m_data->presentation(); presentation->textEditState() != 0)
        presentation->selection().setShapes(presentation->selection().shapes()); // the caret leaves
    run();
}

void Service::run()
{
    logTextToDiagram(QStringLiteral("========="));
    m_totalTimer.start();
    KPomraAccount* account = getPomraAccount();
    if (account && account->isSignedIn())
        return runStages();
    if (!account)
        return setStatus(NetworkFailed);
    // Set before signIn(), so that clicks are ignored until the answer is there, and cleared in
    // the answer before the stages begin.
    m_work.emplace(QStringLiteral("signing in"));
    // The answer may come after the toast and this service have gone, hence the guarded pointer.
    // The account is fetched again then, since the one from before may no longer be there.
    account->signIn({{"loginSrc", "texttodiagram"}}, [self = QPointer(this)] {
        if (!self)
            return;
        self->m_work.reset();
        if (const KPomraAccount* now = getPomraAccount(); now && now->isSignedIn())
            self->runStages();
        else
            self->setStatus(NetworkFailed);
    });
}

// --- the user's decisions ---

void Service::stop()
{
    logTextToDiagram(QStringLiteral("stop clicked"));
    reportRemindClick("loading", "discontinue");
    if (!m_resultReport.isEmpty())
        postReportEvent("ai_finishreqeust", m_resultReport,
                        {{"scene", "finish"}, {"total_duration", QString::number(m_totalTimer.elapsed())}});
}

void Service::retry()
{
    if (m_work)
        return; // a second click on a button that is about to go; so below
    m_reportInfo["request_source"] = "fail_retry";
    logTextToDiagram(QStringLiteral("retry clicked"));
    reportRemindClick("preview", "retry");
    emit statusChanged(Hidden);
    // The preview goes before isUnchanged() is asked, so the comparison sees the document without
    // the diagram. Unchanged words keep their results and their place among the templates.
    endPreview();
    if (m_data->presentation() && !m_data->isUnchanged()) { // what was found is about other words
        m_data->init(m_selection);
        m_results = {};
        m_templateIndex = 0;
    }
    run();
}

void Service::cancel()
{
    // Only reports the click; the preview goes with the service when the toast, its parent, is
    // deleted.
    logTextToDiagram(QStringLiteral("cancel clicked"));
    reportRemindClick("preview", "cancel");
}

void Service::change()
{
    if (m_work)
        return;
    logTextToDiagram(QStringLiteral("change clicked"));
    reportRemindClick("preview", "change");
    endPreview();
    if (changesOnDialog())
        return openChangeDialog();
    // Only what belongs to the rejected template is dropped; the other results stay for the next
    // one. With m_templateIndex at 0, the next run works with 1.
    m_results.fetch.reset();
    m_results.apply.reset();
    if (!m_hasAlternatives)
        return setStatus(NothingMatches);
    reportRemind("loading");
    emit statusChanged(Matching);
    ++m_templateIndex;
    run();
}

void Service::confirm()
{
    if (m_work)
        return;
    reportRemindClick("preview", "use");
    if (m_undoGuard) {
        // setSuccess() must come before finish() and reset(), because a guard without it takes its
        // edits back.
        m_undoGuard->setSuccess();
        const HRESULT code = m_undoGuard->finish();
        m_undoGuard.reset();
        if (failed(code)) {
            // After a failed finish() nothing counts as applied, and the return skips the pane and
            // the reports of success.
            m_results.apply.reset();
            return setStatus(ApplyFailed);
        }
    }
    IKPomraCore* core = getPomraCore();
    if (IFeaturePane* pane = core ? core->featurePane() : nullptr; pane && pane->isAvailable(0))
        pane->open(currentMainWindow(), {{"autoPop", false},
                                         {"pluginName", getModuleAppTag()},
                                         {"func", "pomra_beautify"},
                                         {"targetid", "TpReleatedDiagramV2"},
                                         {"second_func", "smartart"},
                                         {"first_entry", "starttosmartart"},
                                         {"second_entry", "insert"}});
    logTextToDiagram(QStringLiteral("finished"));
    emit statusChanged(Confirmed);

    if (!m_resultReport.isEmpty()) {
        postReportEvent("ai_funcresult", m_resultReport,
                        {{"result", "success"},
                         {"rid", QString::number(m_appliedTemplate.id)},
                         {"resource_key", QString::number(m_appliedTemplate.resourceKeyId)},
                         {"resource_name", m_appliedTemplate.name}});
        postReportEvent("ai_finishreqeust", m_resultReport,
                        {{"scene", "finish"}, {"total_duration", QString::number(m_totalTimer.elapsed())}});
    }
    if (!m_resourceReport.isEmpty())
        postReportEvent("ai_resource_click", m_resourceReport, {{"show_result", "success"}, {"act", "download"}});
}

// --- the preview ---

// It ends before anything else that the user does to the document, and the toast with it.
bool Service::beginPreview()
{
    // A former preview is taken back first, so that two guards are never open on the same
    // document.
    endPreview();
    _Presentation* presentation = m_data->presentation();
    if (!presentation || presentation->isBusy())
        return false;
    TransactionTool& tool = presentation->transactionTool();
    m_undoGuard =
        std::make_unique<KUndoTransactionGuard>(tool, ovrt::kCachedTr("zenpando_translate", "TextToSmartart"));
    // The transaction tool may outlive this service, so the function checks that the service is
    // still there. The preview ends before Closed goes out, so the toast hears of it when the
    // slide is already as it was.
    tool.setEnder([self = QPointer(this)] {
        if (!self)
            return;
        self->endPreview();
        emit self->statusChanged(Closed);
    });
    return true;
}

void Service::endPreview()
{
    // Destroying the guard without setSuccess() rolls its edits back. Without a guard this does
    // nothing, so it can be called at any time.
    m_undoGuard.reset();
}

// --- reports ---

QString Service::modelName() const
{
    // The same click is thus reported with "small" before m_resultReport is filled and with "llm"
    // afterwards.
    return m_resultReport.isEmpty() ? QStringLiteral("small") : QStringLiteral("llm");
}

void Service::setStatus(int status)
{
    if (status == Previewing)
        reportRemind("preview");
    emit statusChanged(status);
}

void Service::reportRemind(const QString& content) const
{
    postReportEvent("ai_remind", m_reportInfo, {{"model", modelName()}, {"remind_content", content}});
}

void Service::reportRemindClick(const QString& content, const QString& function) const
{
    postReportEvent(
        "ai_remindclick", m_reportInfo,
        {{"is_autopoint", "no"}, {"remind_content", content}, {"func_name", function}, {"model", modelName()}});
}
