#include "zenpando/assistant/core/aibeautifyfunc.h"

#include "host/document/presentation.h"
#include "host/document/transactiontool.h"
#include "host/runtime/kxloggerlite.h"
#include "zenpando/copilot/channel/copilotinfocollect.h"
#include "zenpando/theme/oneclick/cloudfont.h"
#include "zenpando/web/utils/request_headers.h"

#include <QCoreApplication>

using copilotprotocol::reply::GraphicImg;

AiBeautifyFunc::AiBeautifyFunc(const ChatCall& call, QObject* parent)
    : QObject(parent)
    , m_call(call)
    , m_infoCollect(copilot_info_collect::createInfoCollect())
{
    m_infoCollect->setSessionInfo(params());
    if (!param("action_key").toString().isEmpty())
        m_reportFlags |= copilot_info_collect::AdjustedUse;
    readPresentation();
}

AiBeautifyFunc::~AiBeautifyFunc() = default;

void AiBeautifyFunc::readPresentation()
{
    m_presentation = static_cast<_Presentation*>(param("presentation").value<void*>());
    m_life = m_presentation ? m_presentation->transactionTool().life() : std::weak_ptr<const void>();
}

_Presentation* AiBeautifyFunc::presentation() const
{
    return m_life.expired() || m_presentation->isClosed() ? nullptr : m_presentation;
}

void AiBeautifyFunc::setHeaders(QNetworkRequest& request) const
{
    request.setRawHeader("X-Requested-With", "XMLHttpRequest");
    request.setRawHeader("Content-Type", "application/json;charset=utf-8");
    setZqClientHeaders(request, QStringLiteral("aigc"));
}

void AiBeautifyFunc::start()
{
    notifyRequesting();
    QMetaObject::invokeMethod(this, [this] { requestPostBody(); }, Qt::QueuedConnection);
}

// --- what the chat hears ---

void ChatCall::tell(CallState state, const QVariantMap& data) const
{
    if (receiver)
        QMetaObject::invokeMethod(receiver, method.toLatin1().constData(), Qt::DirectConnection,
                                  Q_ARG(CallState, state), Q_ARG(QVariantMap, data));
}

void AiBeautifyFunc::invokeCallback(CallState state, const QVariantMap& data)
{
    m_call.tell(state, data);
}

bool AiBeautifyFunc::notifyRequesting(bool mayAskForBubble)
{
    if (m_isApplied || m_isSilent)
        return false;
    m_state = CallState::Requesting;
    const bool asksForBubble = mayAskForBubble && isTriggerBeautifyChangeBatch();
    QVariantMap data = params();
    if (asksForBubble) {
        data["createBubble_callback_object"] = QVariant::fromValue(static_cast<void*>(static_cast<QObject*>(this)));
        data["createBubble_callback_function"] = "onActionAfterDispatchingBubbleId";
    }
    invokeCallback(data);
    return asksForBubble;
}

void AiBeautifyFunc::onBeautifyInterrupted()
{
    invokeCallback({{"interrupted", true}});
}

void AiBeautifyFunc::callbackTriggerGraphicImg(int imageId, CardState state, bool enableRetry, const QString& reason)
{
    if (!params().contains("flag"))
        return;
    KxLoggerLite::writeInfo(QStringLiteral("zenpando"),
                            QStringLiteral("AiBeautifyFunc::callbackTriggerGraphicImg imgid: %1 status: %2 "
                                           "enableRetry: %3 errReason:%4")
                                .arg(imageId)
                                .arg(int(state))
                                .arg(int(enableRetry))
                                .arg(reason));
    QVariantMap data = params();
    data["image_id"] = QString::number(imageId);
    data["state"] = state == CardState::Start ? "start" : state == CardState::End ? "end" : "error";
    if (state == CardState::Error) {
        data["error_reason"] = reason;
        data["enable_retry"] = enableRetry;
    }
    invokeCallback(data);
}

void AiBeautifyFunc::callbackUiRequestFailed(const QString& error, const QString& detail)
{
    const QString message = error.isEmpty() ? detail : error;
    reportFunctionClick(-1, 2);
    logError(message);
    if (m_isFirstRequest)
        invokeCallback(CallState::RequestFailed, params());
    else
        callbackTriggerGraphicImg(m_imageId, CardState::Error, true,
                                  QCoreApplication::translate("QObject", "Network exception"));
}

bool AiBeautifyFunc::beginApply(int index)
{
    if (!m_resultIds.contains(index) || !presentation())
        return false;
    terminate();
    m_imageId = index;
    setState(CallState::Applying);
    const QPointer<AiBeautifyFunc> self(this);
    callbackTriggerGraphicImg(index, CardState::Start);
    return self && presentation();
}

void AiBeautifyFunc::finishApply()
{
    m_lastSuccessId = m_imageId;
    if (m_isApplied && !isTriggerBeautifyChangeBatch()) {
        setState(CallState::Applying);
        callbackTriggerGraphicImg(m_imageId, CardState::End);
    } else {
        setState(CallState::ResultsReady);
        showResults();
    }
    m_isFirstRequest = false;
}

void AiBeautifyFunc::showProgress(const QString& text)
{
    if (m_isApplied || m_isSilent)
        return;
    RErazodoFuncContext answer(params());
    answer.setEnableInput(false);
    answer.setReplyStatus(RErazodoReplyStatus::Process);
    answer.setTextBubble(text);
    answer.setBubbleId(param("bubble_id").toString());
    invokeCallback(answer.toReplyJson());
}

// --- cards ---

void AiBeautifyFunc::setResultCount(int count)
{
    m_resultIds.clear();
    m_resultCursor = 0;
    for (int id = 0; id < std::min(count, mostResults); ++id)
        m_resultIds.append(id);
}

QVector<GraphicImg> AiBeautifyFunc::nextCards(const std::function<QString(int id)>& pictureOf, Repeats repeats)
{
    QVector<GraphicImg> cards;
    const int tries = m_resultIds.size() * (repeats == Repeats::Allowed ? cardsOnPage : 1);
    for (int i = 0; i < tries && cards.size() < cardsOnPage; ++i) {
        if (m_resultCursor < 0 || m_resultCursor >= m_resultIds.size())
            m_resultCursor = 0;
        const int id = m_resultIds[m_resultCursor++];
        if (const QString picture = pictureOf(id); !picture.isEmpty())
            cards.append({QString::number(id), picture, {}});
    }
    return cards;
}

void AiBeautifyFunc::sendCards(const QVector<GraphicImg>& cards, const QStringList& subTexts, int defaultId,
                               const QVariantMap& more)
{
    QVariantMap data = params();
    for (auto one = more.begin(); one != more.end(); ++one)
        data[one.key()] = *one;
    if (!m_resultIds.isEmpty())
        data["defaultIdx"] = defaultId == -1 ? m_resultIds.first() : defaultId;
    data["subTexts"] = subTexts;
    data["images"] = QVariant::fromValue(cards.toList());
    invokeCallback(data);
}

bool AiBeautifyFunc::switchResult(const ChatCall& call)
{
    m_call = call;
    m_isApplied = true;
    const QPointer<AiBeautifyFunc> self(this);
    const int id = param("image_id").toInt();
    const bool ok = applyResult();
    if (self)
        reportResult(QStringLiteral("switch"), id, ok);
    return ok;
}

bool AiBeautifyFunc::applyResult()
{
    bool isNumber = false;
    const int index = param("image_id").toInt(&isNumber);
    return isNumber && apply(index);
}

void AiBeautifyFunc::discard()
{
    terminate();
    invokeCallback(CallState::Abandoned, params());
}

QStringList AiBeautifyFunc::localWords(std::initializer_list<const char*> words)
{
    QStringList all;
    for (const char* word : words)
        all.append(QObject::tr(word));
    return all;
}

// --- fonts ---

void AiBeautifyFunc::downloadFonts()
{
    const QVariantList fonts = param("lists").toList();
    if (fonts.isEmpty())
        return emit downloadFontSuccess();
    if (!m_fontDownloader) {
        m_fontDownloader = std::make_unique<slide_theme::CloudFont>();
        connect(m_fontDownloader.get(), &slide_theme::CloudFont::downloadFontSuccess, this,
                &AiBeautifyFunc::downloadFontSuccess);
        connect(m_fontDownloader.get(), &slide_theme::CloudFont::downloadFontFailure, this,
                &AiBeautifyFunc::downloadFontFailure);
    }
    m_fontDownloader->download(fonts);
}

// --- reports ---

void AiBeautifyFunc::reportResult(const QString& actionKey, int id, bool success)
{
    QVariantMap info = params();
    info["infocollect_action_key"] = actionKey;
    info["infocollect_lastSuccessId"] = id == -1 ? m_lastSuccessId : id;
    info["infocollect_result"] = success;
    m_infoCollect->reportResult(info, m_reportFlags);
}

void AiBeautifyFunc::reportFunctionClick(int id, int kind, const QString& actionKey)
{
    QVariantMap info = params();
    info["infocollect_lastSuccessId"] = id;
    info["infocollect_action_key"] = actionKey.isEmpty() ? param("action_key") : actionKey;
    m_infoCollect->reportFunctionClick(info, kind);
}

void AiBeautifyFunc::logError(const QString& message) const
{
    static const QStringList words{"color", "font", "theme", "skin", "text_to_diagram"};
    const QString word = words.value(type());
    KxLoggerLite::writeInfo(QStringLiteral("zenpando"),
                            word.isEmpty() ? message : QStringLiteral("change %1error:  %2").arg(word, message));
}
