// What the add-on tells of its work.
#include "host/shell/chat/chattalk.h"

#include "host/document/presentation.h"
#include "host/runtime/language.h"

namespace
{

QString translated(const char* text)
{
    return ovrt::kCachedTr("pando_pandouil", text);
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
            failToDo();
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
    if (offerNewDesign())
        return;
    m_hasCards = false; // the slide's designs are forgotten
    const QString text = answer.value("error_message").toString();
    text.isEmpty() ? failToDo() : fail(text);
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
    if (m_ownStep == 0)
        cards.chosen.clear(); // whatever the function says: the deck is as it was
    else if (showsMore && !isAboutSlide())
        cards.chosen = m_chosen; // which may stand on another page
    m_chosen = cards.chosen;
    m_started.clear();
    m_hasResult = m_hasCards = true;
    emit cardsCame(cards);
}

// The first design is on the slide before the pictures of the others are there, which have failed or were stopped.
// Beside cards a new step is the user's.
bool ChatTalk::offerNewDesign()
{
    _Presentation* document = isAboutSlide() ? presentation() : nullptr;
    const quint32 top = document ? document->transactionTool().topStep() : 0;
    if (m_hasCards || top <= m_stepBefore || top == m_ownStep)
        return false;
    end(Outcome::Changed);
    m_chosen.clear();
    m_started.clear();
    m_hasResult = true;
    m_hasCards = false;
    emit cardsCame({translated("The slide has a new design."), {}, {}, {}});
    settleCards();
    return true;
}
