/*
 * Runs a summary from rows of text to a new slide. start() leads to the access check, then the
 * slide is recognized for its title, the assistant is asked about the table, and its answer is
 * parsed and sent with the recognized page to the beautifier, which inserts the slide. Each step
 * starts the next from its callback. m_work is filled while a run is under way; finish() and
 * abort() empty it, and later answers check it. Failures before the slide stage go through fail(),
 * later ones through onSlideMade(), and both post their reports before finish() tells the caller.
 */
#include "zenpando/copilot/summarize/kxpandosmartsummarizeservice.h"

#include "host/runtime/appinfo.h"
#include "zenpando/copilot/channel/kxpandocopilotcert.h"
#include "zenpando/copilot/summarize/insight.h"
#include "zenpando/copilot/summarize/kxpandoslidebeautifier.h"
#include "zenpando/copilot/summarize/kxpandosmartsummarizereporter.h"
#include "zenpando/diagram/run/texttodiagram_values.h"
#include "zenpando/document/commontree/diagrams.h"
#include "zenpando/document/commontree/root.h"
#include "zenpando/document/commontree/spans.h"

#include <utility>

using Service = KxPandoSmartSummarizeService;
using Beautifier = KxPandoSlideBeautifier;
using namespace beautify_common_data;

namespace
{

const QString product = QStringLiteral("quarx-pando-pc");
const QString intention = QStringLiteral("quarx_pando_form2ppt_new");
const QString analysis = QStringLiteral("vas_form_analysis_prompt");
// Limit for the table's text in the prompt; describeTable() gets it together with all the rows.
constexpr int longestDescription = 750;

// The page of a document; null when it has none.
const Page* pageOf(Root& root, const QJsonObject& tree)
{
    // The page belongs to root, so the pointer is good only as long as root lives and keeps its
    // node.
    return root.fromJson(tree) ? dynamic_cast<const Page*>(root.rootNode.get()) : nullptr;
}

QString titleOf(const Page& page)
{
    // Only direct children of the page are looked at, and the first title wins. A page without one
    // gives an empty title, which is no failure.
    for (const NodePtr& child : page.children())
        if (child->nodeType() == NodeType::Title)
            return static_cast<const Title&>(*child).text;
    return {};
}

// Sorts the assistant's error codes into results. Codes not listed, zero among them, give
// AnalysisFailed, and onInsight() relies on that to tell a known refusal from the rest.
int resultOfRefusal(int error)
{
    switch (error) {
    case 50010: // the content
    case 50011:
    case 50014:
        return Service::Unusable;
    case 50071: // too many requests
    case 50073:
        return Service::QueueBusy;
    case 50072:
    case 50074:
        return Service::ServerBusy;
    default:
        return Service::AnalysisFailed;
    }
}

} // namespace

Service::KxPandoSmartSummarizeService(QObject* parent)
    : QObject(parent)
    , m_cert(new KxPandoCopilotCert(this))
    , m_agent(new KxPandoCopilotAgent(this, product, intention))
    , m_beautifier(new KxPandoSlideBeautifier(this))
{
}

Service::~KxPandoSmartSummarizeService() = default;

void Service::start(const QList<QStringList>& rows, const SummarizeFields& reportInfo, Callback result,
                    Callback progress)
{
    // Marks the run as under way. Retry comes through here again on the same object, so the timer,
    // the answer and the callbacks of the previous run are replaced.
    m_work.emplace("summary");
    m_runTimer.start();
    m_insight.clear();
    m_rows = rows;
    m_result = std::move(result);
    m_progress = std::move(progress);
    // The slide is noted now, before the access check, because the user may move to another one
    // while that is open.
    m_beautifier->takeSelection();
    SummarizeFields fields = reportInfo;
    fields["function_code"] = analysis;
    fields["intention_code"] = intention;
    // The agent keeps the fields, and every report of this run reads them back from there.
    m_agent->setReportInfo(fields);
    logSummarize(QStringLiteral("[summarize]: begin"));
    // Without rows there is nothing to ask. The result is queued, so that the caller gets it after
    // start() has returned, and an abort() in between still prevents it.
    if (rows.isEmpty())
        QMetaObject::invokeMethod(
            this, [this] { finish(Unusable); }, Qt::QueuedConnection);
    else
        checkAccess();
}

void Service::checkAccess()
{
    const SummarizeFields fields = m_agent->reportInfo();
    const QVariantMap parameters{
        {"comp", ovrt::appName()},
        {"ai_type", fields.value("ai_type")},
        {"open_position", fields.value("open_position")},
        {"entryId", "pando_tableSummarizeAIEntry_visible"},
        {"csource", copilotSource(product, intention, QStringLiteral("pc_pando_ai_form2ppt"))},
        {"product_name", product},
        {"intention_code", intention},
    };
    // Without anybody to ask, the answer comes inside the call.
    m_cert->checkAIAccess(parameters, [this](bool ok, int reason) {
        // Queued for the same reason: onAccess() then runs after the call in either case.
        QMetaObject::invokeMethod(
            this, [this, ok, reason] { onAccess(ok, reason); }, Qt::QueuedConnection);
    });
}

void Service::onAccess(bool ok, int reason)
{
    // The user may have cancelled while the access question was open.
    if (!m_work)
        return;
    if (!ok) {
        const QString why = QStringLiteral("%1[%2]").arg(aiAccessStateName(reason)).arg(reason);
        logSummarize(QStringLiteral("[certificate] : certificate failed %1").arg(why));
        return fail(AccessRefused, "certificate_error", why);
    }
    m_progress(Analysing);
    // The session is requested before recognition, so both can proceed side by side. After a Retry
    // recognize() may have nothing left to do, and whenRecognized() then answers at once.
    m_agent->requestChatSession();
    m_beautifier->recognize();
    m_beautifier->whenRecognized([this](const QJsonObject& tree) { onTitleKnown(tree); });
}

void Service::onTitleKnown(const QJsonObject& tree)
{
    // The tree is needed here for the title alone. It is asked for again when the slide is made,
    // so nothing of root has to be kept.
    Root root;
    if (const Page* page = pageOf(root, tree))
        return requestInsight(titleOf(*page));
    logSummarize(QStringLiteral("[recognize] : recognize failed"));
    fail(Beautifier::RecognizeFailed, "theme_error");
}

void Service::requestInsight(const QString& title)
{
    // The answer comes later through onInsight(), unless abort() drops the agent's messages first.
    m_agent->sendCompletionMsg(analysis,
                               {{"sheet_name", title}, {"describle", describeTable(m_rows, longestDescription)}},
                               [this](int error, const QString& content) { onInsight(error, content); });
}

void Service::onInsight(int error, const QString& content)
{
    // A listed code ends the run even if text came with it: 50071 gives QueueBusy. Code 0 maps to
    // AnalysisFailed, so with text it passes this test, and without text it ends the run as
    // AnalysisFailed.
    const int refusal = resultOfRefusal(error);
    if (content.isEmpty() || refusal != AnalysisFailed) {
        logSummarize(QStringLiteral("[insight] : insight failed %1").arg(error));
        return fail(refusal, "ai_request_error", QString::number(error));
    }
    // Kept for the reports at the end, including the one that abort() posts.
    m_insight = content;
    const QList<TextSection> sections = parseInsight(content);
    if (sections.isEmpty()) {
        logSummarize(QStringLiteral("[insight] : parse failed, %1 letters").arg(content.size()));
        return fail(AnalysisFailed, "ai_result_error", content);
    }
    // Measures the slide's making alone, while m_runTimer covers the whole run.
    m_slideTimer.start();
    m_progress(GeneratingSlide);
    beautifyWithInsight(sections);
}

void Service::beautifyWithInsight(const QList<TextSection>& sections)
{
    // The first callback has been delivered by now, so this one doesn't push it out of the
    // beautifier's single place. The sections are captured by value, as the callback may come
    // after this method has returned.
    m_beautifier->whenRecognized([this, sections](const QJsonObject& tree) {
        Root root;
        const Page* page = pageOf(root, tree);
        if (!page) {
            logSummarize(QStringLiteral("[beautify] : recognize failed"));
            return onSlideMade(Beautifier::RecognizeFailed, {});
        }
        // The summary is built from the recognized page before it takes that page's place in root.
        // The assignment below destroys the old page, so page must not be used after it.
        std::unique_ptr<Page> summary = buildSummaryPage(*page);
        summary->addChild(buildInsightDiagram(sections));
        root.rootNode = std::move(summary);
        QJsonObject document;
        root.toJson(document);
        m_beautifier->requestBeautify(intention, document,
                                      [this](int code, const QString& taskId) { onSlideMade(code, taskId); });
    });
}

void Service::onSlideMade(int code, const QString& taskId)
{
    const bool isMade = code == Beautifier::Applied;
    // RecognizeFailed has no reason text of its own and is reported with an empty one.
    const QString reason = code == Beautifier::RequestFailed    ? "search_error"
                           : code == Beautifier::DownloadFailed ? "download_error"
                           : code == Beautifier::ApplyFailed    ? "beautify_error"
                                                                : "";
    postSummarizeEvent("ai_funcresult", m_agent->reportInfo(),
                       {{"duration", QString::number(m_slideTimer.elapsed())},
                        {"content_detail", QStringLiteral("{\"task_id\":\"%1\"}").arg(taskId)},
                        {"func_name", "beautify"},
                        {"result", isMade ? "success" : "fail"},
                        {"fail_reason", reason}});
    // newSlideId() files the current slide as the summary's own, so it is asked only after a
    // success and before finish() lets others act.
    KxPandoSmartSummarizeReporter* reporter = isMade ? KxPandoSmartSummarizeReporter::instance() : nullptr;
    const QString scene = isMade ? "finish" : "beautify_error";
    postFinish(
        {{"slide_id", reporter ? reporter->newSlideId() : QString()}, {"content_detail", m_insight}, {"scene", scene}});
    reportResultUse(scene, isMade ? "use" : "discontinue");
    finish(code);
}

void Service::fail(int result, const QString& scene, const QString& detail)
{
    SummarizeFields fields{{"scene", scene}};
    if (!detail.isEmpty())
        fields["content_detail"] = detail;
    // The reports go out first, because finish() calls back into code that may begin a new run and
    // replace the timer and the fields.
    postFinish(fields);
    reportResultUse(scene, "discontinue");
    finish(result);
}

void Service::finish(int result)
{
    if (!m_work)
        return;
    // The run counts as ended before the callback is called. A second finish() stops at the test
    // above, so a run gives one result at most.
    m_work.reset();
    m_result(result);
}

void Service::abort()
{
    logSummarize(QStringLiteral("[summarize] : canceled"));
    // With m_work empty, a queued onAccess() or finish() does nothing. The caller isn't told
    // through m_result; the agent and the beautifier drop their callbacks as well. If no answer
    // has come yet, m_insight is empty in the report.
    m_work.reset();
    m_agent->dropMessages();
    m_beautifier->cancel();
    postFinish({{"content_detail", m_insight}, {"scene", "discontinue"}});
    reportResultUse("discontinue", "abandon");
    reportFuncClick("cancel");
}

void Service::onPrivacyClicked()
{
    reportFuncClick("privacy policy");
}

// --- reports ---

void Service::postFinish(SummarizeFields fields)
{
    // The fields are taken by value, so the duration can be added without touching the caller's.
    fields["afterprocess_duration"] = QString::number(m_runTimer.elapsed());
    postSummarizeEvent("ai_finishrequest", m_agent->reportInfo(), fields);
}

void Service::reportResultUse(const QString& scene, const QString& answer)
{
    postSummarizeEvent("ai_resultuse", m_agent->reportInfo(),
                       {{"open_position", "object_toolbar"},
                        {"page_name", "ai_analyse_preview_source"},
                        {"scene", scene},
                        {"function_code", analysis},
                        {"intention_code", intention},
                        {"answer_use", answer}});
}

void Service::reportFuncClick(const QString& button)
{
    postSummarizeEvent("ai_funcclick", m_agent->reportInfo(),
                       {{"page_name", "ai_analyse_preview_source"}, {"button_writing", button}});
}
