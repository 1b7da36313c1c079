#include "host/shell/chat/chattalk.h"

#include "host/addons/aibeautifytool.h"
#include "host/addons/copilotchannel.h"
#include "host/addons/copilotentry.h"
#include "host/document/application.h"
#include "host/document/placeholder.h"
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

void addMembers(const ShapeRange& shapes, std::vector<const Shape*>& all)
{
    for (const Shape* shape : shapes)
        if (shape->type() == ShapeType::Group)
            addMembers(shape->groupItems(), all);
        else
            all.push_back(shape);
}

// A title that is selected with other shapes stays what it is, as does the slide's number.
std::vector<const Shape*> selectedShapes(const Selection& selection)
{
    std::vector<const Shape*> all;
    const ShapeRange members = selection.childShapes();
    addMembers(members.count() > 0 ? members : selection.shapes(), all);
    if (all.size() > 1)
        std::erase_if(all, [](const Shape* shape) {
            const PlaceholderKind kind = PlaceholderKind(shape->placeholderKind());
            return placeholder::isTitle(kind) || placeholder::isHeaderOrFooter(kind);
        });
    return all;
}

// What an answer of the add-on means for the call that waits for it. All from `Cards` on end it.
enum class Answer { Progress, NewBubble, CardStarted, Cards, CardDone, CardFailed, Interrupted, Failed, Finished };

Answer kindOf(CallState state, const QVariantMap& answer)
{
    if (answer.contains("createBubble_callback_object"))
        return Answer::NewBubble;
    if (answer.value("interrupted").toBool())
        return Answer::Interrupted;
    const QVariantMap bubble = answer.value("reply_bubble").toMap();
    if (answer.contains("images") || bubble.value("template") == "graphic")
        return Answer::Cards;
    if (bubble.value("template") == "text" && answer.value("reply_status") == "process")
        return Answer::Progress;
    if (state == CallState::Failed || state == CallState::RequestFailed)
        return Answer::Failed;
    if (const QString card = answer.value("state").toString(); answer.contains("image_id") && !card.isEmpty())
        return card == "start" ? Answer::CardStarted : card == "end" ? Answer::CardDone : Answer::CardFailed;
    return answer.value("reply_status") == "finished" ? Answer::Finished : Answer::Progress;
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
    m_belowTakenBack.reset();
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
    if (outcome == Outcome::Nothing)
        bringBack();
    m_work.reset();
    emit busyChanged();
}

void ChatTalk::fail(const QString& text, bool canRetry)
{
    end();
    settleCards();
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
    m_showsMore = false;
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
    for (const Shape* shape : selectedShapes(document->selection())) {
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
        const bool wasNewest = isResultNewest();
        copilot()->TriggerBeautifyStop(m_parameters);
        noteTakenBack(wasNewest);
    }
    end();
    emit progressed({});
    m_hasCards = m_hasCards && isAboutSlide(); // all other functions have gone with the call
    settleCards();
}

void ChatTalk::retry()
{
    _Presentation* document = presentation();
    if (isBusy() || !document)
        return;
    if (m_parameters.isEmpty())
        return send(*document, m_message);
    begin();
    if (function() == AiBeatifyIntentionCode::Diagram) // a former one that has come back stands for the text
        takeBack();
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
    switch (kindOf(state, answer)) {
    case Answer::NewBubble: {
        auto* function = static_cast<QObject*>(answer.value("createBubble_callback_object").value<void*>());
        const QByteArray method = answer.value("createBubble_callback_function").toByteArray();
        if (function)
            QMetaObject::invokeMethod(function, method, Qt::DirectConnection);
        return;
    }
    case Answer::Cards:
        return showCards(answer);
    case Answer::CardStarted:
    case Answer::CardDone:
    case Answer::CardFailed:
        return onCard(answer.value("image_id").toString(), answer.value("state").toString());
    case Answer::Interrupted:
        return fail(translated("That was interrupted"));
    case Answer::Failed: {
        const QString text = answer.value("text").toString();
        return fail(text.isEmpty() ? translated("That can't be done just now") : text,
                    answer.value("enableRetry", true).toBool());
    }
    case Answer::Finished:
        return end();
    case Answer::Progress:
        break;
    }
    const QVariantMap bubble = answer.value("reply_bubble").toMap();
    if (bubble.value("template") == "text")
        emit progressed(bubble.value("bubble_data").toString());
    else if (answer.contains("total"))
        emit progressed(
            translated("Slide %1 of %2").arg(answer.value("index").toInt()).arg(answer.value("total").toInt()));
    else if (state == CallState::Requesting)
        emit progressed(translated("One moment..."));
}

// The first result has no card yet: what happens to it is told in words.
void ChatTalk::onCard(const QString& image, const QString& change)
{
    const bool isOver = change != "start", isDone = change == "end";
    if (!m_hasResult) {
        if (isDone)
            end(Outcome::Changed);
        else if (isOver)
            fail(translated("That can't be done just now"));
        return;
    }
    m_started = isOver ? QString() : image;
    if (isDone)
        m_chosen = image;
    if (isOver)
        end(isDone ? Outcome::Changed : Outcome::Nothing);
    emit cardChanged(image, change);
    if (isOver)
        settleCards();
}

void ChatTalk::onCallback(const QString&, const QVariantMap& answer)
{
    if (!isBusy())
        return;
    m_hasCards = false; // the slide's designs are forgotten
    const QString text = answer.value("error_message").toString();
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
    for (const QVariant& title : {answer.value("title"), answer.value("TextToSmartArtTitle"), graphic.value("title")})
        if (cards.text.isEmpty())
            cards.text = title.toString();
    if (graphic.isEmpty()) {
        cards.images = answer.value("images").value<QList<copilotprotocol::reply::GraphicImg>>();
        cards.chosen = answer.value("defaultIdx").toString();
    } else {
        for (const QVariant& image : graphic.value("images").toList())
            cards.images.append({image.toMap()["id"].toString(), image.toMap()["src"].toString(), {}});
        cards.chosen = graphic.value("default_selected_id").toString();
    }
    cards.words = answer.value("subTexts").toStringList();
    const bool showsMore = std::exchange(m_showsMore, false);
    // Without a new result a new step is the user's, who can go on working meanwhile.
    end(showsMore || cards.chosen.isEmpty() ? Outcome::Nothing : Outcome::Changed);
    if (cards.images.isEmpty() && m_hasResult) // those that are there stay
        return settleCards();
    if (showsMore)
        cards.chosen = m_chosen; // which may stand on another page
    else if (m_ownStep == 0)
        cards.chosen.clear(); // whatever the function says: the deck is as it was
    m_chosen = cards.chosen;
    m_started.clear();
    m_hasResult = m_hasCards = true;
    emit cardsCame(cards);
}

// --- the cards ---

void ChatTalk::choose(const QString& image)
{
    if (isBusy() || !m_hasCards || !copilot())
        return;
    begin();
    if (!copilot()->TriggerBeautifyApply(this, "onCallback", with("image_id", image)) && isBusy()) {
        end();
        emit cardChanged(image, "error");
    }
}

void ChatTalk::showMore()
{
    if (isBusy() || !m_hasCards || !copilot())
        return;
    m_showsMore = true;
    begin();
    const bool isDone = isAboutSlide() ? copilot()->TriggerBeautifyChangeBatch(this, "onCallback", m_parameters)
                                       : copilot()->TriggerBeautifyChangeImages(this, "onCallback", m_parameters);
    if (!isDone)
        end();
}

// The word counts now, not those of the message.
void ChatTalk::ask(const QString& word)
{
    if (isBusy() || !m_hasCards || !copilot())
        return;
    for (const char* key : {"color", "style", "changefont"})
        m_parameters.remove(key);
    m_parameters["action_key"] = word;
    m_showsMore = false;
    m_hasCards = false; // they go with their function
    begin();
    const bool wasNewest = isResultNewest();
    const bool isDone = copilot()->TriggerBeautifyChangeBatch(this, "onCallback", m_parameters);
    noteTakenBack(wasNewest);
    if (!isDone && isBusy())
        fail(translated("That can't be done just now"));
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
    takeBack(); // after a stop nobody else does
    endResult();
}

void ChatTalk::follow(const _Presentation* shown)
{
    if (isBusy() || (shown && shown == presentation()))
        return;
    endResult();
    emit documentLeft();
}

bool ChatTalk::isResultNewest() const
{
    _Presentation* document = presentation();
    return document && m_ownStep != 0 && document->transactionTool().topStep() == m_ownStep;
}

// Only what the function has done itself, and while nothing came after it.
void ChatTalk::takeBack()
{
    if (!isResultNewest())
        return;
    const QScopedValueRollback calling(m_isCalling, true);
    TransactionTool& tool = presentation()->transactionTool();
    tool.undo();
    m_ownStep = 0;
    m_belowTakenBack = tool.topStep();
}

// Some functions take their result with them when they end.
void ChatTalk::noteTakenBack(bool wasNewest)
{
    _Presentation* document = presentation();
    if (document && isBusy() && wasNewest && !isResultNewest())
        m_belowTakenBack = document->transactionTool().topStep();
}

// No other result came in its place, nor has the user done anything.
void ChatTalk::bringBack()
{
    _Presentation* document = m_belowTakenBack ? presentation() : nullptr;
    if (!document || document->transactionTool().topStep() != m_belowTakenBack)
        return;
    const QScopedValueRollback calling(m_isCalling, true);
    if (document->transactionTool().redo() == S_OK)
        m_ownStep = document->transactionTool().topStep();
}

// A call has ended without new cards.
void ChatTalk::settleCards()
{
    if (!m_hasResult)
        return;
    if (const QString image = std::exchange(m_started, {}); !image.isEmpty())
        emit cardChanged(image, image == m_chosen ? "end" : "");
    if (m_hasCards)
        return;
    if (isResultNewest())
        emit cardsEnded();
    else
        endResult(); // there is nothing left to keep or discard
}

void ChatTalk::endResult()
{
    m_hasCards = false;
    if (std::exchange(m_hasResult, false))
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
