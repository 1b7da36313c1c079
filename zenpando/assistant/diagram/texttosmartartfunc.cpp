/*
 * Turns the selected shape's text into a diagram: the text is split by a service, the reading
 * becomes the body of a match request, and one matching design, drawn at random, is fetched and
 * applied. Control moves through asynchronous answers, so the shape is kept as slide reference and
 * id rather than as a pointer. m_request and m_isApplying tell which stage of an apply is under
 * way. terminate() reads both to know what to cancel, and apply() calls it before starting
 * anything new.
 */
#include "zenpando/assistant/diagram/texttosmartartfunc.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/net/kpomranetwork.h"
#include "host/runtime/kdcinfoc.h"
#include "zenpando/beautify/info/kbeautifyoperations.h"
#include "zenpando/copilot/channel/copilot_messages.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/diagram/gallery/konlinetxttodgmdataservice.h"
#include "zenpando/diagram/gallery/kxpandotxtodgmjsapi.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/online/matching/split_text.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/kxnetworkmanager.h"
#include "zenpando/web/utils/module_version.h"
#include "zenpando/web/utils/service_urls.h"

#include <QCoreApplication>
#include <QJsonDocument>
#include <QRandomGenerator>

using namespace BEAUTIFYDOCUMENT;
using Func = TextToSmartArtFunc;

namespace
{

constexpr int patience = 5000; // ms
// This text and the next also serve as keys: callbackUiRequestFailed() compares its detail with
// them to choose what the user reads, so they have to be passed on unchanged.
const QString nothingSelected = QStringLiteral("didnt select shape");
const QString notRecognized = QStringLiteral("text recongnize failed");

QString serviceUrl(const char* path)
{
    return getDomainUrlWithPath(QStringLiteral("pomraapiquarx"), QString::fromLatin1(path));
}

QString translated(const char* text)
{
    // The context is part of the key under which translations are found, so changing it would
    // bring back the English text.
    return QCoreApplication::translate("TextToSmartArtFunc", text);
}

KOnlineTxtToDgmDataService* dataService()
{
    return ZenPandoManager::instance()->getOnlineTxtToDgmDataService();
}

} // namespace

Func::TextToSmartArtFunc(const ChatCall& call, QObject* parent)
    : AiBeautifyFunc(call, parent)
{
    // Queued, so that onApplyFinish() can't run inside downloadTemplate() while onAddress() is
    // still busy with it.
    connect(dataService(), &KBeautifyOnlineDataServiceBase::applyTemplteFinish, this, &Func::onApplyFinish,
            Qt::QueuedConnection);
}

Func::~TextToSmartArtFunc()
{
    // The callbacks of a pending post capture this object, so the post is cancelled before the
    // object goes. Unlike terminate(), this asks for no undo.
    if (KPomraNetWork* network = m_request != 0 ? getPomraNetWork() : nullptr)
        network->cancel(m_request);
}

QString Func::requestUrl() const
{
    return serviceUrl("/proxy/quibo-beautify/diagram/v1/match/diag/by_cat_name");
}

Shape* Func::text() const
{
    // Looked up afresh each time, because an edit between two answers could leave a stored pointer
    // dangling. The result is null once the slide is gone.
    _Slide* slide = m_slide.slide();
    return slide ? slide->shapes().findById(m_textId) : nullptr;
}

// Only notes the selection and asks for the split. The body is built in the answer, and `request`
// is emitted from there, or the failure callback is called instead.
void Func::requestPostBody()
{
    Shape* selected = getCoreSelectedShape();
    if (!selected)
        return callbackUiRequestFailed({}, nothingSelected);
    _Slide* slide = querySlideInterface(selected);
    m_slide = SlideReference(slide);
    m_textId = selected->id();
    // Without a slide there is no presentation to work on and m_steps stays null, which
    // terminate() allows for.
    if (slide)
        m_steps = std::make_unique<ai_text_to_smartart::TransCountHelper>(slide->presentation());

    const auto answer = [this](const QString&, const QJsonObject& reading) {
        QVariantMap info;
        // Found again by id instead of capturing `selected`, which may have been deleted while the
        // answer was on its way.
        Shape* shape = text();
        if (!shape || failed(KBeautifyOperations::instance().getTextToSmartArtInfo(*shape, reading, info)))
            return callbackUiRequestFailed({}, notRecognized);
        // Kept for onAddress(), so that the design is filled from the same reading it was matched
        // with.
        m_reading = reading;
        const QString kind = param("smartart").toString();
        // A missing or empty "smartart" parameter falls back to the list category.
        m_requestBody = QJsonObject{{"cat_name", kind.isEmpty() ? QStringLiteral("列表") : kind},
                                    {"position", "pando"},
                                    {"zq_client_type", "personal"},
                                    {"zq_client_entrance", "smartdiagram"},
                                    {"zq_client_version", KDcInfoCDetail::getVersion()},
                                    {"appId", "pc"},
                                    {"aspectRatio", "16:9"},
                                    {"aspectRatioAdapt", "16:9"},
                                    {"diagramInfo", QJsonObject::fromVariantMap(info)}};
        emit request();
    };
    QNetworkAccessManager* network = KxNetworkManager::instance()->networkAccessManager();
    if (!network || !requestSplitTextDiagram(*network, *selected, this, answer))
        callbackUiRequestFailed({}, notRecognized);
}

// Returns the error text; an empty string means success. By then the cards have been sent and the
// first apply has been started.
QString Func::parse(const QJsonObject& reply)
{
    if (!reply["data"].isObject())
        return QStringLiteral("data is null");
    if (!reply["data"]["fetchResults"].isArray())
        return QStringLiteral("fetchResults is null");
    m_results = reply["data"]["fetchResults"].toArray();
    // Ends here on an empty list, so the draw below has at least one index to choose from: 3
    // results give 0, 1 or 2.
    if (m_results.isEmpty())
        return QStringLiteral("records is empty");
    setResultCount(m_results.size());
    // The cards go out before apply(), whose first callback already refers to a result by its
    // index.
    showResults(-1);
    apply(QRandomGenerator::global()->bounded(m_results.size()));
    return {};
}

void Func::showResults(int)
{
    RErazodoBubbleData bubble;
    bubble.type = RErazodoBubbleTemplate::Graphic;
    bubble.graphic.title = translated("Converted to icon for you.");
    bubble.graphic.content = translated("The following are more recommended icon types, you can choose by yourself:");
    // The ids are positions in m_results, the same numbers that apply() takes as its index.
    bubble.graphic.images =
        nextCards([this](int id) { return m_results.at(id)["thumbUrl"].toString(); }, Repeats::Never);

    RErazodoDecisionPanel panel;
    panel.positive.text = QStringLiteral("应用");
    panel.negative.text = QStringLiteral("弃用");
    RErazodoCustomButton again;
    again.text = QStringLiteral("重试");
    again.actionKey = QStringLiteral("retry");
    again.side = QStringLiteral("left");
    again.styleType = QStringLiteral("button");
    panel.customButtons.append(again);

    RErazodoFuncContext answer(params());
    answer.setBubble(bubble);
    answer.setNeedDecision(true);
    answer.setDecisionPanel(panel);
    answer.setEnableInput(false);
    answer.setEnableInteractive(true);
    answer.setReplyStatus(RErazodoReplyStatus::Finished);
    answer.setBubbleId(param("bubble_id").toString());
    invokeCallback(answer.toReplyJson());
}

// In place of the former one.
bool Func::apply(int index)
{
    if (index < 0 || index >= m_results.size())
        return false;
    // Has to come before the new state is set: it cancels by the old m_request and m_isApplying
    // and undoes the former diagram, so that two designs don't pile up.
    terminate();
    // Set before anything can go wrong, since fail() marks the card with this index.
    m_imageId = index;
    callbackTriggerGraphicImg(index, CardState::Start);
    KPomraNetWork* network = getPomraNetWork();
    if (!network) {
        fail(QStringLiteral("getPomraNetWork failed"));
        return false;
    }
    const QString rmsp = KPomraUtils::makeRmspValue(QStringLiteral("zenpando"));
    // The detour through QVariant also accepts an id sent as a string: "123" becomes 123, where
    // QJsonValue::toInt() would give 0.
    const QJsonObject body{{"ids", QJsonArray{m_results.at(index)["sid"].toVariant().toInt()}}, {"rmsp", rmsp}};
    const QVariantMap options{{"data", QJsonDocument(body).toJson(QJsonDocument::Compact)},
                              {"header", QVariantMap{{"Content-Type", "application/json"}}},
                              {"bRawData", true},
                              {"plgName", "zenpando"}};
    // Both callbacks set m_request back to 0, so that a finished post isn't cancelled later.
    m_request = network->post(
        serviceUrl("/proxy/smart-mb/api/feature/v1/file_urls/pomra_2smartart") + "?rmsp=" + rmsp, options,
        KPomraNetWork::Post, getModuleBaseName(), getModuleFileVersion(),
        [this](const QByteArray& reply) { onAddress(reply); },
        [this](const ovpomraresnetwork::DownloadFailInfo& reason) {
            m_request = 0;
            fail(reason.errorMsg);
        },
        patience);
    // Says only that the post was started; the outcome reaches the chat later as the card state
    // End or Error.
    return true;
}

void Func::onAddress(const QByteArray& reply)
{
    m_request = 0;
    // A reply that isn't a JSON object gives an empty map, hence an empty "msg", and so ends in
    // fail() like a refusal.
    const QVariantMap answer = QJsonDocument::fromJson(reply).object().toVariantMap();
    if (answer.value(QStringLiteral("msg")).toString() != QLatin1String("success"))
        return fail(answer.value(QStringLiteral("msg")).toString());
    TextDiagramRequest request;
    request.text = text();
    request.reading = m_reading;
    request.templateInfo = m_results.at(m_imageId).toObject().toVariantMap();
    request.files = answer.value(QStringLiteral("data")).toList();
    request.showDownloadWindow = false;
    request.asker = this;
    // Set before the download starts, because onApplyFinish() returns at once without it. The
    // direct call below would then be dropped, and the card would get neither End nor Error.
    m_isApplying = true;
    if (failed(dataService()->downloadTemplate(request)))
        onApplyFinish(false);
}

// The service works for others, too.
void Func::onApplyFinish(bool ok)
{
    // Reading and clearing in one step accepts one finish per download. A second one, or one that
    // arrives after terminate() has cleared the flag, changes nothing.
    if (!std::exchange(m_isApplying, false))
        return;
    if (!ok)
        return fail(QStringLiteral("download error"));
    // Reached only after a successful apply; terminate() later takes back what m_steps has
    // counted.
    m_steps->onTransactionCommit();
    m_lastSuccessId = m_imageId;
    callbackTriggerGraphicImg(m_imageId, CardState::End);
}

// Can be called at any stage, also twice in a row: whatever isn't under way is skipped.
void Func::terminate()
{
    if (KPomraNetWork* network = m_request != 0 ? getPomraNetWork() : nullptr)
        network->cancel(m_request);
    m_request = 0;
    // Cleared before the cancel, so that a finish which the cancel may set off isn't taken for a
    // result.
    if (std::exchange(m_isApplying, false))
        dataService()->onCancelTemplateDownload();
    if (m_steps)
        m_steps->undoCounted();
}

// For failures after the cards were sent: it marks the card of m_imageId. Failures before that go
// through callbackUiRequestFailed().
void Func::fail(const QString& message)
{
    logError(message);
    reportFunctionClick(-1, 2);
    callbackTriggerGraphicImg(m_imageId, CardState::Error, true);
}

void Func::callbackUiRequestFailed(const QString& error, const QString& detail)
{
    const QString text = detail == nothingSelected ? QStringLiteral("当前没有选中内容，请先选中文本框。")
                         : detail == notRecognized ? QStringLiteral("转换失败，未识别到文本。")
                                                   : QString();
    // Empty means that the detail is neither of the two known ones, so the base class reports it.
    // The known ones become a text bubble that leaves the input enabled, and `error` isn't used
    // for them.
    if (text.isEmpty())
        return AiBeautifyFunc::callbackUiRequestFailed(error, detail);
    RErazodoFuncContext answer(params());
    answer.setTextBubble(text);
    answer.setEnableInput(true);
    answer.setReplyStatus(RErazodoReplyStatus::Finished);
    answer.setBubbleId(param("bubble_id").toString());
    invokeCallback(answer.toReplyJson());
    logError(detail);
}
