// The steps from the selected texts to the diagram on the slide.
#include "zenpando/diagram/run/kxmultitexttodiagramservice.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/runtime/appinfo.h"
#include "host/shell/ikview.h"
#include "host/shell/widgets/klitecontentdlg.h"
#include "zenpando/beautify/recognition/answers/classifier_answers.h"
#include "zenpando/beautify/recognition/asking/ktextrecognizerunner.h"
#include "zenpando/copilot/channel/kxpandocopilotcert.h"
#include "zenpando/core/kundotransactionguard.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/diagram/apply/diagram_apply_services.h"
#include "zenpando/diagram/apply/diagram_room.h"
#include "zenpando/diagram/apply/user_content.h"
#include "zenpando/diagram/dialog/kxsmartdiagramdialog.h"
#include "zenpando/diagram/run/selected_texts.h"
#include "zenpando/diagram/run/text_items.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/temporary_files.h"
#include "zenpando/document/shapes/shape_geometry.h"
#include "zenpando/online/requests/ai_payload.h"
#include "zenpando/web/utils/host_access.h"
#include "zenpando/web/utils/kxnetworkmanager.h"

#include <QUuid>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;
using Service = KxMultiTextToDiagramService;

namespace
{

// Codes of the future itself carry no text here, so they get a fixed word; for others, such as
// RecognizeFailed, the log shows the message given with the rejection.
QString wordOf(const FutureError& error)
{
    switch (error.code) {
    case FutureError::TimedOut:
        return QStringLiteral("timeout");
    case FutureError::Cancelled:
        return QStringLiteral("cancelled");
    case FutureError::Terminated:
        return QStringLiteral("terminated");
    default:
        return error.message;
    }
}

// The classifier sees a picture of the text: one that doesn't fit the slide, or that runs downwards, it can't read.
bool canBeRecognized(Shape& shape)
{
    constexpr int horizontal = 1;
    // The text's own extent is measured, not the shape's, since words can run out of their box.
    // Words exactly as wide or high as the page still pass.
    const QRectF words = shapeTextBounds(&shape);
    const QSizeF page = shape.page().size();
    return shape.textFrame().orientation() == horizontal && words.width() <= page.width() &&
           words.height() <= page.height();
}

// Takes the data by value because addLook() writes the slide's look into the diagram, and the
// cached recognize result must stay as it was. Without a slide the look is left out; nullopt means
// that the encryption failed.
std::optional<EncryptedData> encrypted(RecognizeData data, _Slide* slide)
{
    if (slide)
        addLook(data.diagram, *slide);
    EncryptedData content{data.itemCount, {}, {}};
    return encryptAiRequestPayload(data.diagram, content.encryptedDiagram, content.encryptedAesKey)
               ? std::optional(content)
               : std::nullopt;
}

} // namespace

// Runs one step unless its result is already there. The cache doesn't look at the input: a filled
// result is returned whatever the step before has handed over, so whoever changes the input has to
// reset the later results too. The result is captured by reference and written when the work
// settles, so it must live as long as the service, as the members of m_results do.
template<class T, class Work>
Future<T> Service::runStage(const char* name, std::optional<T>& result, const Work& work)
{
    if (result) {
        logTextToDiagram(QStringLiteral("[%1] cached").arg(name));
        return Future<T>::resolved(*result);
    }
    logTextToDiagram(QStringLiteral("[%1] started").arg(name));
    QElapsedTimer timer;
    timer.start();
    const Future<T> done = work();
    // The timer is copied with its start time, so the elapsed time covers the whole work. Only a
    // success is stored; a failure leaves the result empty, and the next run does this step again.
    return done.finally(this, [name, timer, &result](const Settled<T>& settled) {
        if (settled.isOk()) {
            logTextToDiagram(QStringLiteral("[%1] succeeded(%2ms): ").arg(name).arg(timer.elapsed()));
            result = settled.value();
            return Future<T>::resolved(settled.value());
        }
        const FutureError& error = settled.error();
        logTextToDiagram(QStringLiteral("[%1] failed(%2ms): <%3> %4")
                             .arg(name)
                             .arg(timer.elapsed())
                             .arg(qint32(error.code))
                             .arg(wordOf(error)));
        return Future<T>::rejected(error);
    });
}

ShapeRange Service::sources() const
{
    return ShapeRange(m_data->targetShapes());
}

void Service::runStages()
{
    m_work.emplace(QStringLiteral("making a diagram"));
    // The undo guard holds the preview. Without it a cached apply result would let the run end as
    // Previewing with no diagram on the slide; the earlier results stay valid.
    if (!m_undoGuard)
        m_results.apply.reset(); // it is gone
    // A failed step skips the others and goes straight to onRunFinished(), which therefore sees
    // successes and failures alike.
    runStage("recognize", m_results.recognize, [this] { return recognizeSelection(); })
        .then(this,
              [this](const RecognizeData& data) {
                  return runStage("refine", m_results.refine, [this, data] { return refine(data); });
              })
        .then(this,
              [this](const EncryptedData& content) {
                  return runStage("match", m_results.match, [this, content] {
                      reportRemind("loading");
                      emit statusChanged(Matching);
                      // The place is measured only when the match is really made, and kept in a
                      // member because the fetch step needs it even in a run where the match comes
                      // from the cache.
                      if (_Slide* slide = m_data->selectionSlide())
                          m_place = {diagramRoom(*slide, replaceableTexts(sources())), slide->size()};
                      return m_requests.requestMatch(content, m_place);
                  });
              })
        .then(this, [this](const QVector<TemplateInfo>& templates) { return selectTemplate(templates); })
        .then(this,
              [this](const TemplateInfo& chosen) {
                  // A filled fetch result wins over the chosen template, so moving on to another
                  // design works only if fetch and apply are cleared along with the change of
                  // index.
                  return runStage("fetch", m_results.fetch,
                                  [this, chosen] { return m_requests.requestDownloadToken(chosen, m_place); });
              })
        .then(this,
              [this](const TemplateInfo& chosen) {
                  return runStage("apply", m_results.apply, [this, chosen] {
                      // The download belongs to the apply step: when applying has failed, a retry
                      // loads the file again from the address that fetch has kept.
                      return m_requests.download(chosen.downloadUrl).then(this, [this, chosen](const QByteArray& file) {
                          return applyDownloadedDiagram(chosen, file);
                      });
                  });
              })
        .finally(this, [this](const Settled<TemplateInfo>& result) { onRunFinished(result); });
}

// --- recognize ---

Future<RecognizeData> Service::recognizeSelection()
{
    // Only a single text goes to the classifier. Several texts pass on an empty result if the
    // assistant is enabled, so that refine() can offer it; otherwise the run ends here with
    // SeveralTexts.
    if (Shape* text = singleTextShape(sources())) {
        emit statusChanged(Recognizing);
        return recognizeSplitText(*text).then(this,
                                              [this](const RecognizeData& data) { return checkRecognizeResult(data); });
    }
    return textToDiagramLLMEnabled() ? Future<RecognizeData>::resolved({})
                                     : Future<RecognizeData>::rejected({SeveralTexts, {}});
}

Future<RecognizeData> Service::recognizeSplitText(Shape& shape)
{
    using beautify_ai_recognize::KTextRecognizeRunner;
    // Not a failure: the empty result goes on to checkRecognizeResult(), which can still build an
    // outline from the paragraphs.
    if (!canBeRecognized(shape))
        return Future<RecognizeData>::resolved({});
    // A runner left from an earlier run is released first, so that at most one is held.
    if (m_recognizer)
        m_recognizer->release();
    m_recognizer = new KTextRecognizeRunner(this);
    const Promise<RecognizeData> promise;
    connect(m_recognizer, &KxRunnerBase::done, this, [this, promise](RunnerResult result, const QJsonDocument& reply) {
        const KxRunnerTimerPauseGuard pause;
        // The member is emptied before the release, so that a later run doesn't release the same
        // runner a second time.
        std::exchange(m_recognizer, nullptr)->release();
        RecognizeData data;
        // The code is only a reason kept in reserve: the promise is resolved even after a network
        // error, so that the paragraphs get their chance. After Success it is RecognizeFailed as
        // well, which counts only if the reply yields no items.
        data.code =
            result != RunnerResult::Success && result != RunnerResult::SlideChanged ? NetworkFailed : RecognizeFailed;
        if (result == RunnerResult::Success) {
            beautify_ai_recognize::ClassifierAnswerContext context(m_data->presentation());
            beautify_ai_recognize::buildTextDiagramData(context, reply, &data.diagram, &data.itemCount);
        }
        promise.resolve(data);
    });
    const Future<RecognizeData> future = promise.future();
    // Started after the handler is connected, so that an early answer still reaches the promise.
    m_recognizer->start(QStringLiteral("texttodiagram"), KxNetworkManager::instance()->networkAccessManager(),
                        m_data->presentation(), &shape, makeTempPptxObjectKey());
    return future;
}

// What the classifier has missed is not to get lost: then the text's own paragraphs count.
Future<RecognizeData> Service::checkRecognizeResult(RecognizeData data)
{
    Shape* text = singleTextShape(sources());
    if (text && !holdsAllWords(data.diagram, *text)) {
        // outlineOfText() replaces the whole data, so the classifier's code is carried over by
        // hand. If the outline is empty too, a network error is then still reported as one.
        const int code = data.code;
        data = outlineOfText(*text);
        data.code = code;
    } else if (text) {
        tellSteps(data, *text);
    }
    // With the assistant enabled even an empty result passes, because refine() can still ask the
    // user about it.
    if ((data.itemCount >= 1 && !data.diagram.isEmpty()) || textToDiagramLLMEnabled())
        return Future<RecognizeData>::resolved(data);
    // Code 0 means that the classifier was never asked, for instance for vertical text; a
    // rejection needs a real outcome, so it becomes RecognizeFailed.
    const quint32 code = data.code == 0 ? quint32(RecognizeFailed) : quint32(data.code);
    return Future<RecognizeData>::rejected({code, QStringLiteral("recognize failed")});
}

// --- refine ---

Future<EncryptedData> Service::refine(const RecognizeData& data)
{
    constexpr int fewestItems = 2;
    const bool asksAssistant = textToDiagramLLMEnabled();
    // A diagram needs some structure to be worth matching. One item with the assistant enabled
    // leads to the question; one item without it is encrypted and matched as it is.
    if (data.itemCount < fewestItems && asksAssistant)
        return remindRefine();
    if (const std::optional<EncryptedData> content = encrypted(data, m_data->selectionSlide()))
        return Future<EncryptedData>::resolved(*content);
    // Reached only when the encryption has failed; with the assistant the user gets the question
    // here as well.
    return asksAssistant ? remindRefine()
                         : Future<EncryptedData>::rejected({RefineFailed, QStringLiteral("llm disabled")});
}

Future<EncryptedData> Service::remindRefine()
{
    // Counts UTF-16 units over all source texts together, not words. Zero is refused as
    // TextMissing; a length equal to the maximum still passes.
    int length = 0;
    for (const QString& text : shapeTexts(sources()))
        length += text.size();
    const QString message = QStringLiteral("word count: %1").arg(length);
    if (length == 0)
        return Future<EncryptedData>::rejected({TextMissing, message});
    if (length > textToDiagramMaxWordCount())
        return Future<EncryptedData>::rejected({TextTooLong, message});
    // The toast makes room for the question; the next status that shows something brings it back.
    emit statusChanged(Hidden);
    postReportEvent("ai_remind", m_reportInfo, {{"model", "llm"}, {"remind_content", "content"}});
    // No dialog in this state: the run goes on as if the user had chosen the original text, and is
    // reported that way.
    if (isPandoPlaying(this)) {
        reportRemindClick("content", "original");
        return localRefine();
    }
    // The question must not come up over another document. ClosedByUser makes the toast close
    // without a message.
    if (m_data->presentation() != getActivePresentation())
        return Future<EncryptedData>::rejected({ClosedByUser, QStringLiteral("another document is open")});

    // exec() runs its own event loop, in which this service can be deleted. After it no member may
    // be touched before the pointer has been checked.
    const QPointer<Service> self(this);
    KLiteContentDlg question(findMainWindowFrameWidget(IKView::SlideFrame));
    question.setTitle(tr("Smart Refine"));
    question.setContent(tr("The current content has no hierarchy, the use of intelligent extraction to optimize the "
                           "content logic, the effect is better."));
    question.setButtonTexts(tr("Smart Refine"), tr("Use Origin Text"));
    m_work.reset(); // the user's turn
    const int answer = question.exec();
    if (!self)
        return Future<EncryptedData>::rejected({FutureError::Cancelled, {}});
    // Taken up again only after the check above, since it writes to a member; from here on the run
    // counts as open work again.
    m_work.emplace(QStringLiteral("making a diagram"));

    if (answer == KLiteContentDlg::SecondButton) {
        reportRemindClick("content", "original");
        return localRefine();
    }
    // Whatever is neither of the two buttons, such as closing the dialog, counts as cancelling the
    // whole run and not as a choice of the original text.
    if (answer != KLiteContentDlg::FirstButton) {
        reportRemindClick("content", "cancel");
        return Future<EncryptedData>::rejected({ClosedByUser, QStringLiteral("cancelled by refine dialog")});
    }
    reportRemindClick("content", "point");
    postReportEvent("ai_open", m_reportInfo);
    postReportEvent("ai_click", m_reportInfo);
    // Filled only once the user has agreed to the assistant. onRunFinished() takes a report that
    // isn't empty as the sign that the assistant's part has to be reported too.
    m_resultReport = m_reportInfo;
    m_resultReport["action_id"] = QUuid::createUuid().toString(QUuid::Id128);
    m_resultReport["request_id"] = makeRequestId();
    m_resultReport["product_name"] = textToDiagramProduct;
    m_resultReport["function_code"] = "recognize_diagram";
    m_resultReport["intention_code"] = textToDiagramIntention;
    return verifyAiAccess().then(this, [this](const Nothing&) { return refineWithAi(); });
}

Future<EncryptedData> Service::localRefine()
{
    // Without a slide the data stays empty and the next check rejects it, so encrypted() gets a
    // real slide here.
    _Slide* slide = m_data->selectionSlide();
    const RecognizeData data = slide ? diagramOfTexts(*slide, sources()) : RecognizeData();
    if (data.diagram.isEmpty())
        return Future<EncryptedData>::rejected({RefineFailed, QStringLiteral("generate Diagram node failed")});
    const std::optional<EncryptedData> content = encrypted(data, slide);
    return content ? Future<EncryptedData>::resolved(*content)
                   : Future<EncryptedData>::rejected({RefineFailed, QStringLiteral("encrypt error")});
}

Future<Nothing> Service::verifyAiAccess()
{
    constexpr int loginRequired = 2106;
    const QVariantMap parameters{
        {"comp", ovrt::appName()},
        {"ai_type", m_reportInfo.value("ai_type")},
        {"open_position", m_reportInfo.value("open_position")},
        {"entryId", "pando_texttodiagramAIEntry_visible"},
        {"csource",
         copilotSource(textToDiagramProduct, textToDiagramIntention, QStringLiteral("pc_pomra_lumeo_ttsmartart"))},
        {"product_name", textToDiagramProduct},
        {"intention_code", textToDiagramIntention},
    };
    const Promise<Nothing> promise;
    auto* cert = new KxPandoCopilotCert(this);
    // The callback holds the promise and the cert but not the service. The cert is deleted later
    // rather than at once because it is still running this very call.
    cert->checkAIAccess(parameters, [promise, cert](bool ok, int state) {
        cert->deleteLater();
        if (ok)
            return promise.resolve({});
        const KPomraAccount* account = getPomraAccount();
        const bool isSignedIn = account && account->isSignedIn();
        // A demand to sign in from someone who is signed in already is treated as a passing fault:
        // state 2106 with an account signed in gives NetworkFailed, where the toast offers a
        // retry. The same state without a sign-in, or another state, gives AccessRefused.
        promise.reject({state == loginRequired && isSignedIn ? NetworkFailed : AccessRefused,
                        QStringLiteral("%1[%2]").arg(aiAccessStateName(state)).arg(state)});
    });
    return promise.future();
}

Future<EncryptedData> Service::refineWithAi()
{
    // Also brings back the toast that was hidden for the question.
    emit statusChanged(Refining);
    _Slide* slide = m_data->selectionSlide();
    QJsonObject texts = slide ? tellTexts(*slide, sources()) : QJsonObject();
    if (slide)
        addLook(texts, *slide);
    return m_requests.requestLlmRecognize(texts, m_resultReport);
}

// --- the rest ---

Future<TemplateInfo> Service::selectTemplate(const QVector<TemplateInfo>& templates)
{
    // Not a cached step, so the index is read anew in each run, even when the list itself comes
    // from the cache.
    m_hasAlternatives = templates.size() > 1;
    // Wraps round after the last design: with 3 templates index 3 becomes 0 and index 4 becomes 1.
    m_templateIndex %= templates.size();
    return Future<TemplateInfo>::resolved(templates[m_templateIndex]);
}

Future<TemplateInfo> Service::applyDownloadedDiagram(const TemplateInfo& chosen, const QByteArray& file)
{
    KTextToSmartArtDataService applying(m_data);
    // The preview has to be open before the file is applied, so that the diagram becomes part of
    // what can be taken back. If either call fails, endPreview() clears up and the step counts as
    // ApplyFailed.
    if (beginPreview() && applying.apply(file))
        return Future<TemplateInfo>::resolved(chosen);
    endPreview();
    return Future<TemplateInfo>::rejected({ApplyFailed, QStringLiteral("apply failed")});
}

void Service::onRunFinished(const Settled<TemplateInfo>& result)
{
    m_work.reset();
    // Copied afresh each time, so that a failed run doesn't report the template of the one before.
    m_resourceReport = m_reportInfo;
    const QString time = QString::number(m_totalTimer.elapsed());
    if (!result.isOk()) {
        // With fetch cleared, a retry asks for a new address. After other failures, such as
        // ApplyFailed, the address is kept.
        if (result.error().code == FetchFailed)
            m_results.fetch.reset(); // an address that gives nothing may be too old
        const QString reason = outcomeName(result.error().code);
        logTextToDiagram(QStringLiteral("failed: %1ms").arg(time));
        if (!m_resultReport.isEmpty()) {
            postReportEvent("ai_funcresult", m_resultReport, {{"result", "fail"}, {"fail_reason", reason}});
            postReportEvent("ai_finishreqeust", m_resultReport, {{"scene", reason}, {"total_duration", time}});
        }
        postReportEvent("ai_resource_hover", m_resourceReport, {{"show_result", "fail"}, {"fail_reason", reason}});
        // If the presentation has gone, the error no longer matters to anyone: Closed takes its
        // place, so that no message is shown.
        return setStatus(m_data->presentation() ? int(result.error().code) : int(Closed));
    }
    m_appliedTemplate = result.value();
    m_resourceReport["rid"] = QString::number(m_appliedTemplate.id);
    m_resourceReport["resource_key"] = QString::number(m_appliedTemplate.resourceKeyId);
    m_resourceReport["resource_name"] = m_appliedTemplate.name;
    m_resourceReport["download_key"] = m_appliedTemplate.downloadKey;
    logTextToDiagram(QStringLiteral("succeeded: %1ms").arg(time));
    postReportEvent("ai_resource_hover", m_resourceReport, {{"show_result", "success"}});
    // Comes last, when the applied template and its report are complete for whatever the user
    // decides next.
    setStatus(Previewing);
}

// The window goes on with what is known of the texts. This object ends meanwhile.
void Service::openChangeDialog()
{
    KMainWindow* window = currentMainWindow();
    if (!window || !m_results.refine)
        return;
    sources().select(); // the window is about what is selected
    // The command is made before Closed is emitted, because it needs the refined content from a
    // member. After the signal only the local window and command are used, as the service may be
    // on its way out.
    KCommand* command = makeChangeCommand(window, *m_results.refine);
    emit statusChanged(Closed);
    KxSmartDiagramDialog::open(window, command);
}
