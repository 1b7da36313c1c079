#include "host/shell/chat/chattalk.h"

#include "host/addons/aibeautifytool.h"
#include "host/addons/copilotchannel.h"
#include "host/addons/copilotentry.h"
#include "host/document/application.h"
#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "host/shell/kxapplication.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QScopedValueRollback>
#include <QUuid>

using ovcopilot::RErazodoIpcResult;

namespace
{

QString translated(const char* text)
{
    return ovrt::kCachedTr("pando_pandouil", text);
}

QString newId()
{
    return QUuid::createUuid().toString(QUuid::WithoutBraces);
}

} // namespace

ChatTalk::ChatTalk(QObject* parent)
    : QObject(parent)
    , m_entry(new CopilotEntry(this))
{
}

ChatTalk::~ChatTalk()
{
    leaveDocument();
    if (!m_session.isEmpty())
        m_channel->asyncCall("copilotIpcCall", {"close_session", {}}, nullptr, {});
}

IPandoAiBeautifyCopilot* ChatTalk::copilot()
{
    IAiBeautifyTool* tool = kxApp ? kxApp->aiBeautifyTool() : nullptr;
    return tool ? tool->copilot() : nullptr;
}

_Presentation* ChatTalk::presentation() const
{
    return DocumentCollection::instance().findPresentationById(m_document);
}

AiBeatifyIntentionCode ChatTalk::function() const
{
    return AiBeatifyIntentionCode(m_parameters.value("function_code").toInt());
}

bool ChatTalk::isAboutSlide() const
{
    return function() == AiBeatifyIntentionCode::BeautifySlide || function() == AiBeatifyIntentionCode::SlideDesigns;
}

QVariantMap ChatTalk::with(const QString& key, const QVariant& value) const
{
    QVariantMap parameters = m_parameters;
    parameters.insert(key, value);
    return parameters;
}

// --- from the message to the function ---

void ChatTalk::begin()
{
    m_work.emplace("chat");
    emit busyChanged();
}

// After a failure the newest step may be the user's, who can go on working meanwhile.
void ChatTalk::end(Outcome outcome)
{
    if (!m_work)
        return;
    if (_Presentation* document = outcome == Outcome::Changed ? presentation() : nullptr)
        if (const quint32 top = document->transactionTool().topStep(); top != m_stepBefore)
            m_ownStep = top;
    m_work.reset();
    emit busyChanged();
}

void ChatTalk::fail(const QString& text, bool canRetry)
{
    end();
    emit failed(text, canRetry);
}

void ChatTalk::failToReach()
{
    m_session.clear();
    fail(translated("The assistant can't be reached just now"));
}

void ChatTalk::send(_Presentation& presentation, const QString& message)
{
    if (isBusy())
        stop();
    endResult();
    if (m_document != presentation.id()) {
        leaveDocument();
        m_document = presentation.id();
        presentation.transactionTool().advise(this);
    }
    m_message = message;
    m_parameters.clear();
    m_ownStep = 0;
    begin();
    if (!m_entry->checkAIAccess({}, this, "onAccess"))
        failToReach();
}

void ChatTalk::onAccess(bool ok, const QVariantMap&)
{
    if (!isBusy())
        return;
    if (!ok)
        return fail(translated("Without your agreement the assistant stays off"));
    if (!m_session.isEmpty())
        return understand();
    if (!m_channel)
        m_channel = std::make_unique<CopilotChannel>();
    m_request =
        m_channel->asyncCall("copilotIpcCall", {"get_chat_session", {{"data", QJsonObject()}}}, this, "onSession");
    if (m_request.isEmpty())
        failToReach();
}

void ChatTalk::onSession(const QString& id, const RErazodoIpcResult&)
{
    if (!isBusy() || id != m_request)
        return;
    m_session = m_channel->chatSessionId();
    if (m_session.isEmpty())
        failToReach();
    else
        understand();
}

void ChatTalk::understand()
{
    const QJsonObject message{{"role", "user"}, {"content_type", "text"}, {"content", m_message}};
    const QJsonObject parameters{{"language", ovrt::i18n::language()}};
    const QJsonObject question{{"chat_sess_id", m_session},
                               {"bubble_id", QString::number(++m_bubbles)},
                               {"stream", false},
                               {"intention", true},
                               {"msg_body", QJsonObject{{"message", message}}},
                               {"biz_body", QJsonObject{{"function_parameters", parameters}}}};
    m_request =
        m_channel->asyncCall("copilotIpcCall", {"send_completion_msg", {{"data", question}}}, this, "onUnderstood");
    if (m_request.isEmpty())
        failToReach();
}

void ChatTalk::onUnderstood(const QString& id, const RErazodoIpcResult& result)
{
    if (!isBusy() || id != m_request)
        return;
    if (result.code != 0 || result.map["msg_failed"].toBool())
        return failToReach();
    const QJsonObject answer = QJsonDocument::fromJson(result.map["data"].toString().toUtf8()).object();
    const QJsonObject call = answer["biz_body"].toObject();
    const int code = call["function_code"].toString().toInt();
    if (code == 0) {
        end();
        emit said(answer["msg_body"]["message"]["content"].toString());
        return;
    }
    m_parameters = call["function_parameters"].toObject().toVariantMap();
    m_parameters["function_code"] = code;
    m_parameters["funcCode"] = QString::number(code);
    execute();
}

void ChatTalk::execute()
{
    _Presentation* document = presentation();
    if (!document || !copilot())
        return fail(translated("That can't be done just now"));
    const _Slide* slide = document->selection().currentSlide();
    QVariantList shapes;
    int texts = 0;
    for (const Shape* shape : document->selection().shapes()) {
        shapes.append(shape->id());
        texts += shape->textFrame().hasText() ? 1 : 0;
    }
    const QVariantMap call{{"presentation", QVariant::fromValue(static_cast<void*>(document))},
                           {"message", m_message},
                           {"bubble_id", QString::number(++m_bubbles)},
                           {"msg_seq", QString::number(m_bubbles)},
                           {"flag", true}, // tell of each card
                           {"task_id", newId()},
                           {"chat_sess_id", m_session},
                           {"SelectSlideID", slide ? slide->id() : -1},
                           {"SelectShapeIDs", shapes},
                           {"SelectionTextCount", texts},
                           {"isLLM", false}};
    for (auto pair = call.begin(); pair != call.end(); ++pair)
        m_parameters[pair.key()] = pair.value();
    m_stepBefore = document->transactionTool().topStep();
    if (!copilot()->ExecCopilotAction(this, "onCallback", m_parameters) && isBusy())
        fail(translated("That can't be done just now"));
}

void ChatTalk::stop()
{
    if (!isBusy())
        return;
    m_request.clear();
    if (copilot() && !m_parameters.isEmpty()) {
        const QScopedValueRollback calling(m_isCalling, true);
        copilot()->TriggerBeautifyStop(m_parameters);
    }
    end();
    emit progressed({});
}

void ChatTalk::retry()
{
    _Presentation* document = presentation();
    if (isBusy() || !document)
        return;
    if (m_parameters.isEmpty())
        return send(*document, m_message);
    begin();
    if (isAboutSlide() || !copilot() || !copilot()->TriggerBeautifyRetry(with("key", "pomra_retry")))
        execute();
}

// --- what the add-on tells ---

void ChatTalk::onCallback(CallState state, const QVariantMap& answer)
{
    if (state == CallState::Abandoned) // also while another card is on its way
        return takeBack();
    if (!isBusy())
        return;
    if (auto* function = static_cast<QObject*>(answer.value("createBubble_callback_object").value<void*>())) {
        const QByteArray method = answer.value("createBubble_callback_function").toByteArray();
        QMetaObject::invokeMethod(function, method, Qt::DirectConnection);
        return;
    }
    if (answer.value("interrupted").toBool())
        return fail(translated("That was interrupted"));

    const QVariantMap bubble = answer.value("reply_bubble").toMap();
    const bool isText = bubble.value("template") == "text";
    if (answer.contains("images") || bubble.value("template") == "graphic")
        return showCards(answer);
    if (isText && answer.value("reply_status") == "process") {
        emit progressed(bubble.value("bubble_data").toString());
        return;
    }
    switch (state) {
    case CallState::Failed:
    case CallState::RequestFailed: {
        const QString text = answer.value("text").toString();
        return fail(text.isEmpty() ? translated("That can't be done just now") : text,
                    answer.value("enableRetry", true).toBool());
    }
    case CallState::Applying: {
        const QString image = answer.value("image_id").toString(), change = answer.value("state").toString();
        if (change != "start")
            end(change == "end" ? Outcome::Changed : Outcome::Nothing);
        if (m_hasResult) // else it is the first result, which has no card yet
            emit cardChanged(image, change);
        return;
    }
    default:
        break;
    }
    if (isText)
        emit progressed(bubble.value("bubble_data").toString());
    else if (answer.contains("total"))
        emit progressed(
            translated("Slide %1 of %2").arg(answer.value("index").toInt()).arg(answer.value("total").toInt()));
    else if (state == CallState::Requesting)
        emit progressed(translated("One moment..."));
    if (answer.value("reply_status") == "finished")
        end();
}

void ChatTalk::onCallback(const QString&, const QVariantMap& answer)
{
    const QString text = answer.value("error_message").toString();
    if (isBusy())
        fail(text.isEmpty() ? translated("That can't be done just now") : text);
}

void ChatTalk::onCallback(bool ok)
{
    if (isBusy() && !ok)
        fail(translated("The fonts can't be fetched just now"));
    else
        end();
}

void ChatTalk::showCards(const QVariantMap& answer)
{
    ChatCards cards;
    const QVariantMap graphic = answer.value("reply_bubble").toMap().value("bubble_data").toMap();
    cards.text = answer.value("title", graphic.value("title")).toString();
    if (graphic.isEmpty()) {
        cards.images = answer.value("images").value<QList<copilotprotocol::reply::GraphicImg>>();
        cards.chosen = answer.value("defaultIdx").toString();
    } else {
        for (const QVariant& image : graphic.value("images").toList())
            cards.images.append({image.toMap()["id"].toString(), image.toMap()["src"].toString(), {}});
        cards.chosen = graphic.value("default_selected_id").toString();
    }
    cards.words = answer.value("subTexts").toStringList();
    end(Outcome::Changed);
    m_hasResult = true;
    emit cardsCame(cards);
}

// --- the cards ---

void ChatTalk::choose(const QString& image)
{
    if (isBusy() || !m_hasResult || !copilot())
        return;
    begin();
    if (!copilot()->TriggerBeautifyApply(this, "onCallback", with("image_id", image)) && isBusy()) {
        end();
        emit cardChanged(image, "error");
    }
}

void ChatTalk::showMore()
{
    if (isBusy() || !m_hasResult || !copilot())
        return;
    begin();
    const bool isDone = isAboutSlide() ? copilot()->TriggerBeautifyChangeBatch(this, "onCallback", m_parameters)
                                       : copilot()->TriggerBeautifyChangeImages(this, "onCallback", m_parameters);
    if (!isDone)
        end();
}

// The word counts now, not those of the message.
void ChatTalk::ask(const QString& word)
{
    if (isBusy() || !m_hasResult || !copilot())
        return;
    for (const char* key : {"color", "style", "changefont"})
        m_parameters.remove(key);
    m_parameters["action_key"] = word;
    begin();
    if (!copilot()->TriggerBeautifyChangeBatch(this, "onCallback", m_parameters))
        end();
}

void ChatTalk::keep()
{
    if (!m_hasResult || isBusy())
        return;
    if (copilot())
        copilot()->TriggerBeautifyReport(m_parameters, "use");
    endResult();
}

void ChatTalk::discard()
{
    if (!m_hasResult || isBusy())
        return;
    if (copilot()) {
        const QScopedValueRollback calling(m_isCalling, true);
        copilot()->TriggerBeautifyAbandon(m_parameters);
    }
    endResult();
}

// Only what the function has done itself, and while nothing came after it.
void ChatTalk::takeBack()
{
    _Presentation* document = presentation();
    if (!document || m_ownStep == 0 || document->transactionTool().topStep() != m_ownStep)
        return;
    const QScopedValueRollback calling(m_isCalling, true);
    document->transactionTool().undo();
    m_ownStep = 0;
}

void ChatTalk::endResult()
{
    if (!std::exchange(m_hasResult, false))
        return;
    emit resultEnded();
}

// --- the user does something else ---

void ChatTalk::commit(const QString&)
{
    followUser();
}

void ChatTalk::undo(int)
{
    followUser();
}

void ChatTalk::followUser()
{
    if (!isBusy() && !m_isCalling)
        endResult();
}

void ChatTalk::leaveDocument()
{
    if (_Presentation* former = presentation())
        former->transactionTool().unadvise(this);
    m_document = 0;
}
