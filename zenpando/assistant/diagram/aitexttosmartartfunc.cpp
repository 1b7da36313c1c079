/*
 * Turns the selected text of a slide into a diagram and offers further diagrams as cards. A run
 * begins in start(), and actionAfterDispatchingBubbleId() reads the selection and the wanted
 * structure. Hierarchies are made by HierarchyCards; for the rest, execDiagram() sends the
 * recognized content to the service, and a result is fetched by voucher, then URL, then data
 * service. Both ways meet in onApplyFinish(), which shows the cards or marks the chosen one as
 * done. Errors go through errorUiHandling(), and terminate() stops the work and undoes what was
 * applied.
 */
#include "zenpando/assistant/diagram/aitexttosmartartfunc.h"

#include "host/document/slide.h"
#include "zenpando/assistant/diagram/hierarchycards.h"
#include "zenpando/copilot/channel/copilot_messages.h"
#include "zenpando/diagram/apply/diagram_apply_services.h"
#include "zenpando/diagram/apply/diagram_room.h"
#include "zenpando/diagram/apply/user_content.h"
#include "zenpando/diagram/run/selected_texts.h"
#include "zenpando/diagram/run/texttodiagramrequests.h"
#include "zenpando/document/commontree/diagrams.h"
#include "zenpando/document/commontree/root.h"
#include "zenpando/online/matching/kxapplyrunners.h"
#include "zenpando/online/requests/ai_payload.h"
#include "zenpando/web/utils/service_urls.h"

#include <QCoreApplication>

using ai_text_to_smartart::AITextToSmartArtData;
using ai_text_to_smartart::logTextToSmartArtInfo;
using Func = AITextToSmartArtFunc;

namespace
{

constexpr int nothingFits = 10600; // the service's code

QString translated(const char* text)
{
    return QCoreApplication::translate("AITextToSmartArtFunc", text);
}

struct ErrorNotice {
    const char* text;
    bool enableRetry;
};

// The texts are only marked for translation here, so that the log can keep the original;
// translated() looks them up later. Those that end in a comma and a blank are the ones that allow
// a retry, so keep the two in step.
ErrorNotice noticeOf(ai_text_to_smartart::AITextToSmartArtError code)
{
    using Error = ai_text_to_smartart::AITextToSmartArtError;
    switch (code) {
    case Error::EncryptFailed:
    case Error::NetworkFailed:
        return {QT_TRANSLATE_NOOP("AITextToSmartArtFunc", "Network exception, "), true};
    case Error::NothingSelected:
        return {QT_TRANSLATE_NOOP("AITextToSmartArtFunc",
                                  "There is currently no selection, please select the text box first."),
                false};
    case Error::NotRecognized:
        return {QT_TRANSLATE_NOOP("AITextToSmartArtFunc", "Conversion failed, text not recognized."), false};
    case Error::DownloadFailed:
        return {QT_TRANSLATE_NOOP("AITextToSmartArtFunc", "Network exception, download failed, "), true};
    case Error::AnswerInvalid:
        return {QT_TRANSLATE_NOOP("AITextToSmartArtFunc", "Parsing data failed, "), true};
    case Error::ApplyFailed:
        return {QT_TRANSLATE_NOOP("AITextToSmartArtFunc", "Failed to apply data, "), true};
    case Error::SeveralTexts:
        return {QT_TRANSLATE_NOOP("AITextToSmartArtFunc", "Selection is not recognized, currently only single text "
                                                          "boxes can be transformed."),
                false};
    case Error::NothingFits:
        return {QT_TRANSLATE_NOOP("AITextToSmartArtFunc", "sorry, not conform to the requirements of the current "
                                                          "content, conversion failure."),
                false};
    default:
        return {QT_TRANSLATE_NOOP("AITextToSmartArtFunc",
                                  "Failed to obtain document data or you have operated the software function area"),
                false};
    }
}

DiagramStructureType structureOfTree(const QJsonObject& tree)
{
    using namespace beautify_common_data;
    const QString name = documentDiagramTypeName(tree);
    int index = 0;
    // The bound is tested first, so diagramTypeName() is not asked past the last type. A name that
    // matches none leaves the index at DiagramTypeCount, and structureTypeFromIndex() decides what
    // that means.
    while (index < DiagramTypeCount && diagramTypeName(DiagramType(index)) != name)
        ++index;
    return structureTypeFromIndex(index);
}

QString serviceUrl(const char* path)
{
    return getDomainUrlWithPath(QStringLiteral("pomraapiquarx"), QString::fromLatin1(path));
}

} // namespace

Func::AITextToSmartArtFunc(const ChatCall& call, QObject* parent)
    : AiBeautifyFunc(call, parent)
{
}

Func::~AITextToSmartArtFunc()
{
    // Only the runner is stopped here; terminate() would also undo the diagram that has been
    // applied.
    stopApplyFileUrlRunner();
}

QString Func::requestUrl() const
{
    return serviceUrl("/proxy/orvik/api/structppt/s/pomra/generate/diagram");
}

void Func::setHeaders(QNetworkRequest& request) const
{
    ai_text_to_smartart::setAiRequestHeaders(request);
}

// --- what the text holds ---

void Func::start()
{
    // Queued, so that start() returns before anything is reported. With this object as the
    // context, the call is dropped if the object is deleted first.
    QMetaObject::invokeMethod(
        this,
        [this] {
            // The run goes on from here only if notifyRequesting() returns false.
            if (!notifyRequesting(true))
                actionAfterDispatchingBubbleId();
        },
        Qt::QueuedConnection);
}

void Func::actionAfterDispatchingBubbleId()
{
    // This must come before m_data is replaced, since the undo works through the old data's
    // transCountHelper().
    terminate(); // the texts that it has replaced are its sources again
    m_data = std::make_shared<AITextToSmartArtData>();
    // An empty selection is reported as NothingSelected, because noticeOf() has no text of its own
    // for SelectionEmpty and would fall to the general one.
    if (!m_data->init(params()))
        return errorUiHandling(m_data->errorCode() == Error::SelectionEmpty ? Error::NothingSelected
                                                                            : m_data->errorCode());

    const QString key = param("action_key").toString();
    const QString message = param("message").toMap().value(QStringLiteral("content")).toString();
    // An action key decides the structure by itself; the message is searched only without one.
    m_requestedStructure = key.isEmpty() ? structureFromMessage(message) : structureFromActionKey(key);
    m_resolvedStructure = m_requestedStructure;
    if (m_requestedStructure == DiagramStructureType::Hierarchy)
        execHierarchy();
    else
        execTextToSmartArt();
}

ShapeRange Func::sources() const
{
    // Needs m_data, so it is for use after a run has begun; slide() copes without it.
    return ShapeRange(m_data->targetShapes());
}

_Slide* Func::slide() const
{
    return m_data ? m_data->selectionSlide() : nullptr;
}

void Func::execDiagram(const RecognizeData& content)
{
    _Slide* page = slide();
    if (!page || content.diagram.isEmpty())
        return errorUiHandling(Error::NotRecognized);
    setState(CallState::Executing);
    m_hierarchy.reset();
    QJsonObject tree = content.diagram;
    // A structure that was asked for overrides the recognized one. Without one, the type in the
    // tree stands.
    if (m_requestedStructure != DiagramStructureType::None)
        beautify_common_data::setDocumentDiagramType(tree, structureIndexFromType(m_requestedStructure));
    m_resolvedStructure = structureOfTree(tree);
    // The content itself may turn out to be a hierarchy although none was asked for; it then takes
    // the local way and no request is sent.
    if (m_resolvedStructure == DiagramStructureType::Hierarchy)
        return execHierarchy();
    // Added before the encryption, as the service gets the tree only in its encrypted form.
    addLook(tree, *page);
    QString diagram;
    QString key;
    if (!encryptAiRequestPayload(tree, diagram, key))
        return errorUiHandling(Error::EncryptFailed);
    // This assignment replaces the whole body, so the other members have to be set after it.
    m_requestBody = placeMembers({diagramRoom(*page, replaceableTexts(sources())), page->size()});
    m_requestBody["page_num"] = mostResults;
    m_requestBody["page"] = 1;
    m_requestBody["encrypted_diagram"] = diagram;
    m_requestBody["encrypted_aes_key"] = key;
    m_requestBody["deny_cross_match"] = true;
    if (const QString wanted = structureOnServer(m_requestedStructure); !wanted.isEmpty())
        m_requestBody["structure"] = wanted;
    emit request();
}

// --- the service's diagrams ---

QString Func::parse(const QJsonObject& reply)
{
    const QJsonArray diagrams = reply["data"]["diagrams"].toArray();
    if (reply["msg"].toString() != QLatin1String("success") && reply["code"].toInt() != nothingFits)
        errorUiHandling(Error::AnswerInvalid, QStringLiteral("msg is unsuccessful"));
    else if (!reply["data"]["diagrams"].isArray() && reply["code"].toInt() != nothingFits)
        errorUiHandling(Error::AnswerInvalid, QStringLiteral("diagrams is null"));
    else if (diagrams.isEmpty())
        errorUiHandling(Error::NothingFits, QStringLiteral("diagrams is null"));
    else {
        m_results = diagrams;
        setResultCount(diagrams.size());
        setState(CallState::ResultsReady);
        apply(m_resultIds.first());
    }
    return {}; // the chat has been told
}

bool Func::applyResult()
{
    bool isNumber = false;
    // An image_id of "2" applies result 2; a missing one or a text that is no number is an error.
    const int id = param("image_id").toInt(&isNumber);
    if (isNumber)
        return apply(id);
    errorUiHandling(Error::ApplyFailed, QStringLiteral("image_id is null"));
    return false;
}

bool Func::apply(int imageId)
{
    // A URL still being fetched for an earlier card is dropped, so that its answer cannot be
    // applied under the new m_imageId.
    stopApplyFileUrlRunner();
    m_imageId = imageId;
    const QPointer<Func> self(this);
    setState(CallState::Applying);
    callbackTriggerGraphicImg(imageId, CardState::Start);
    // The two reports above run foreign code that may delete this object.
    if (!self)
        return false;
    // Hierarchies need no voucher, and m_results does not describe them.
    if (m_hierarchy)
        return m_hierarchy->apply(imageId);
    const QString voucher = m_results.at(imageId)["dl_voucher"].toString();
    if (voucher.isEmpty()) {
        errorUiHandling(Error::ApplyFailed);
        return false;
    }
    startGetApplyFileUrlRunner(voucher);
    return true;
}

void Func::startGetApplyFileUrlRunner(const QString& voucher)
{
    m_urlRunner = new KxGetApplyFileUrlRunner(this);
    connect(m_urlRunner, &KxRunnerBase::done, this, [this](BEAUTIFYDOCUMENT::RunnerResult, const QJsonDocument& reply) {
        // The answer is copied before the runner is released, because "reply" is only a reference.
        // The runner's own result is not looked at; the contents of the answer decide.
        const QJsonObject answer = reply.object();
        stopApplyFileUrlRunner();
        onGetApplyFileUrlRequestDone(answer);
    });
    m_urlRunner->request(voucher, {}, serviceUrl("/proxy/quibo-beautify/beautify/v1/download/pomra_smartgraph"));
}

void Func::stopApplyFileUrlRunner()
{
    if (!m_urlRunner)
        return;
    // Disconnected first, so that "done" cannot reach this object after the release.
    m_urlRunner->disconnect(this);
    m_urlRunner->release();
    m_urlRunner.clear();
}

void Func::onGetApplyFileUrlRequestDone(const QJsonObject& reply)
{
    const QString url = reply["data"]["url"].toString();
    if (reply["result"].toString() != QLatin1String("ok") || url.isEmpty())
        return errorUiHandling(Error::ApplyFailed, QStringLiteral("onGetApplyFileUrlRequestDone url is null"));
    setState(CallState::Executing);
    // The service is made and connected once. Each run has new data, so setData() is needed again
    // before every apply.
    if (!m_dataService) {
        m_dataService = std::make_unique<KTextToSmartArtDataService>(m_data);
        connect(m_dataService.get(), &ZENTextToSmartArtDataService::applyFinish, this, &Func::onApplyFinish,
                Qt::QueuedConnection);
    }
    m_dataService->setData(m_data);
    if (!m_dataService->apply(url))
        errorUiHandling(Error::NothingSelected);
}

void Func::onApplyFinish(bool ok)
{
    // The text has no room in this form; it may have in another.
    if (!ok && m_hierarchy && !m_isApplied && m_imageId + 1 < HierarchyCards::count()) {
        apply(m_imageId + 1);
        return;
    }
    if (!ok)
        return errorUiHandling(Error::ApplyFailed, QStringLiteral("onApplyFinish false"));
    m_lastSuccessId = m_imageId;
    if (!param("action_key").toString().isEmpty())
        reportFunctionClick(m_lastSuccessId, 1);
    // A chosen card gets its end mark; a first result brings up the cards, with the form that
    // worked as the default.
    setState(m_isApplied ? CallState::Applying : CallState::ResultsReady);
    if (m_isApplied)
        callbackTriggerGraphicImg(m_imageId, CardState::End);
    else
        showResults(m_imageId);
}

// --- hierarchies ---

void Func::execHierarchy()
{
    setState(CallState::Executing);
    if (!m_data->isSingleSelection())
        return errorUiHandling(Error::SeveralTexts);
    m_hierarchy = std::make_unique<HierarchyCards>(m_data);
    // Queued, because onApplyFinish() may call apply() on the same cards again, which should not
    // happen inside their own signal.
    connect(m_hierarchy.get(), &HierarchyCards::applied, this, &Func::onApplyFinish, Qt::QueuedConnection);
    connect(m_hierarchy.get(), &HierarchyCards::unavailable, this,
            [this](const QString& reason) { errorUiHandling(Error::NetworkFailed, reason); });
    // The ids are needed by the next line, so the count is set first.
    setResultCount(HierarchyCards::count());
    apply(m_resultIds.first());
}

// --- what the chat sees ---

void Func::showResults(int defaultId)
{
    // The pictures come from the source of the current results: m_hierarchy is set exactly when
    // the forms are the results.
    const auto pictureOf = [this](int id) {
        return m_hierarchy ? HierarchyCards::picture(id) : m_results.at(id)["thumb_url"].toString();
    };
    sendCards(nextCards(pictureOf, Repeats::Never), structureSubTexts(), defaultId,
              {{"TextToSmartArtTitle", structureResultTitle(m_resolvedStructure)},
               {"TextToSmartArtContent",
                translated("The following are more recommended icon types, you can choose by yourself:")}});
}

void Func::terminate()
{
    // Everything that could still change the slide is stopped before the undo. This also runs at
    // the start of the first run, when neither the service nor m_data exists yet.
    stopApplyFileUrlRunner();
    if (m_dataService)
        m_dataService->cancelDownload();
    m_hierarchy.reset();
    if (m_data && m_data->transCountHelper())
        m_data->transCountHelper()->undoCounted();
}

void Func::callbackUiRequestFailed(const QString& error, const QString&)
{
    // Every failed request is shown as a network error, which allows a retry; its own text goes
    // only to the log.
    errorUiHandling(Error::NetworkFailed, error);
}

void Func::errorUiHandling(Error code, const QString& info)
{
    const QString details = QStringLiteral(" info:errorCode: %1 %2").arg(int(code)).arg(info);
    // Once m_isApplied is set, the error belongs to the chosen card and leaves the rest of the
    // chat as it is. Otherwise the whole call is reported as failed.
    if (m_isApplied) {
        logTextToSmartArtInfo(QStringLiteral("AITextToSmartArtFunc::errorUiHandling"),
                              QStringLiteral("Replacement failed") + details);
        return callbackTriggerGraphicImg(m_imageId, CardState::Error, true, translated("Replacement failed"));
    }
    const ErrorNotice notice = noticeOf(code);
    logTextToSmartArtInfo(QStringLiteral("AITextToSmartArtFunc::errorUiHandling"),
                          QString::fromLatin1(notice.text) + details);
    QVariantMap data = params();
    data["text"] = translated(notice.text);
    data["enableRetry"] = notice.enableRetry;
    // Only an error that allows a retry carries the status Finished; the others send 0.
    data["replyStatus"] = notice.enableRetry ? int(RErazodoReplyStatus::Finished) : 0;
    invokeCallback(CallState::Failed, data);
}
