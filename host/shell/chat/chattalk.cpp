/*
 * Carries one message at a time from the user to a change of the deck. Sending runs through
 * access, session and understanding to execute, mostly with each step going on in the callback of
 * the one before; an answer without a function is only passed on as talk. m_request holds the id
 * of the call being waited for, m_parameters the function that was found, and m_work exists while
 * something runs. Failures go through fail, which ends the work before it tells. Stop and retry
 * judge by m_parameters how far the message had come.
 */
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
    // Groups are replaced by what is in them, however deep, so the list holds no group itself.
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
    // A title selected alone stays in the list; a title with two pictures leaves the two pictures.
    if (all.size() > 1)
        std::erase_if(all, [](const Shape* shape) {
            const PlaceholderKind kind = PlaceholderKind(shape->placeholderKind());
            return placeholder::isTitle(kind) || placeholder::isHeaderOrFooter(kind);
        });
    return all;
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
    // onSession reads the id from m_channel, so where there is an id there is a channel. Nobody
    // receives the answer.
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
    // Looked up by id every time instead of kept as a pointer, so callers have to reckon with
    // null.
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
    // Without work it does nothing, so ending twice emits busyChanged once.
    if (!m_work)
        return;
    // m_stepBefore was the newest step when execute called the function; only a different one now
    // counts as the result's own.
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
    // Ended first, since retry refuses while the talk is busy: whoever hears failed can offer it
    // at once.
    end();
    settleCards();
    emit failed(text, canRetry);
}

void ChatTalk::failToDo()
{
    fail(translated("That can't be done just now"));
}

void ChatTalk::failToReach()
{
    // Without an id the next message asks for a new session in onAccess.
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
    // Empty parameters mark a message not understood yet: retry then sends it anew, and stop has
    // no function to stop.
    m_parameters.clear();
    m_ownStep = 0;
    m_showsMore = false;
    // Work has to begin before access is asked for, as onAccess ignores an answer while nothing
    // runs.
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
    // Stop clears m_request and a newer call replaces it, so an answer that comes late matches
    // nothing and is dropped.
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
    // The code comes as text. A missing or unreadable one turns into 0, which here means that the
    // assistant only talks.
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
        return failToDo();
    const _Slide* slide = document->selection().currentSlide();
    QVariantList shapes;
    int texts = 0;
    for (const Shape* shape : selectedShapes(document->selection())) {
        shapes.append(shape->id());
        texts += shape->textFrame().hasText() ? 1 : 0;
    }
    // An initializer list is evaluated in order, so bubble_id and msg_seq get the same number:
    // with m_bubbles at 4, both are "5".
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
    // Written over what a former run left, so a retry works with the present selection and a new
    // task_id, while the function's other parameters stay.
    for (auto pair = call.begin(); pair != call.end(); ++pair)
        m_parameters[pair.key()] = pair.value();
    // Taken before the call, so that end can tell a step made since then from one that was there.
    m_stepBefore = document->transactionTool().topStep();
    // isBusy is asked after the call: if the work has ended within it, there is nothing left to
    // fail.
    if (!copilot()->ExecCopilotAction(this, "onCallback", m_parameters) && isBusy())
        failToDo();
}

void ChatTalk::stop()
{
    if (!isBusy())
        return;
    m_request.clear();
    if (copilot() && !m_parameters.isEmpty()) {
        const QScopedValueRollback calling(m_isCalling, true);
        // Asked before the call, because noteTakenBack needs to know how things stood before the
        // stop.
        const bool wasNewest = isResultNewest();
        copilot()->TriggerBeautifyStop(m_parameters);
        noteTakenBack(wasNewest);
    }
    emit progressed({});
    if (offerNewDesign())
        return;
    end();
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
    if (isAboutSlide() && m_hasResult)
        return findMore(); // nothing else fails beside a design that is there
    m_showsMore = false;
    begin();
    if (function() == AiBeatifyIntentionCode::Diagram) // a former one that has come back stands for the text
        takeBack();
    // A function about the slide is executed anew; the others first get a retry of their own, and
    // execute steps in when there is no copilot or it declines.
    if (isAboutSlide() || !copilot() || !copilot()->TriggerBeautifyRetry(with("key", "pomra_retry")))
        execute();
}
