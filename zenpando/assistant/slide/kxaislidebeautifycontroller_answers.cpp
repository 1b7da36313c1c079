// What the chat hears, and what is reported.
#include "zenpando/assistant/slide/kxaislidebeautifycontroller.h"

#include "zenpando/assistant/slide/kxaislidebeautifyapplyitem.h"
#include "zenpando/beautify/pane/controller/kxrunnercontroller.h"
#include "zenpando/copilot/channel/copilotinfocollect.h"

#include <utility>

using Controller = KxAiSlideBeautifyController;

// The chat may call again from inside.
void Controller::answer(const std::function<void(const ChatCall&)>& tell)
{
    // Emptying m_call before tell runs lets a call made from inside store itself without being
    // wiped afterwards. It also makes the answer final, since a second one finds no receiver.
    const ChatCall call = std::exchange(m_call, {});
    if (call.receiver)
        tell(call);
}

void Controller::sendCards()
{
    QList<copilotprotocol::reply::GraphicImg> images;
    const int count = int(m_cards.size());
    // The smaller bound keeps a card from showing twice, and with no cards the modulo is never
    // reached. The page wraps round: 6 cards, a page of 4 and a start of 4 give the places 4, 5,
    // 0, 1.
    for (int i = 0; i < std::min(m_pageSize, count); ++i) {
        const int index = m_cards[size_t((m_pageStart + i) % count)];
        // The id is the place in m_items, not in m_cards, because apply() looks up "image_id"
        // there.
        images.append({QString::number(index), m_items[size_t(index)]->thumbUrl(), {}});
    }
    if (images.isEmpty())
        return fail(m_silentCount > 0 ? Problem::NoAnswer : Problem::NothingFits);
    // From here on stop() keeps the items and the runner for the next call instead of resetting
    // them.
    m_hasSentCards = true;
    const QString actionKey = m_call.params.value("action_key").toString();
    if (!actionKey.isEmpty())
        reportFunctionClick(actionKey, 1);
    const QVariantMap cards{{"images", QVariant::fromValue(images)},
                            {"defaultIdx", m_currentImage < 0 ? QString() : QString::number(m_currentImage)},
                            {"action_key", actionKey}};
    const CallState state = m_mode == Mode::NextCards ? CallState::ChangingImages : CallState::ResultsReady;
    answer([&](const ChatCall& call) { call.tell(state, cards); });
}

void Controller::sendApplyState(const QString& state, RunnerResult result)
{
    QVariantMap notice{{"state", state}};
    for (const char* key : {"image_id", "msg_seq", "bubble_id"})
        notice[key] = m_call.params.value(key);
    // The start is not the final answer, so m_call has to stay for the "end" or "error" that
    // follows. The copy outlives a call made from inside that replaces m_call.
    if (state == "start")
        return ChatCall(m_call).tell(CallState::Applying, notice);
    notice["result"] = state == "end" ? "1" : "0";
    notice["reply_status"] = "finished";
    // An "error" sent with the default result, as for a stale slide or a cancelled choice, gets
    // neither a reason nor a retry.
    if (result != RunnerResult::Success) {
        notice["error_reason"] = tr("Network Error");
        notice["enable_retry"] = true;
    }
    answer([&](const ChatCall& call) { call.tell(CallState::Applying, notice); });
}

void Controller::fail(Problem problem)
{
    QVariantMap notice{{"reply_status", "error"}};
    if (problem == Problem::NothingFits)
        notice["error_message"] = tr("Sorry, we havent found a suitable beautification plan yet.");
    // Reported before the reset, because without items reportFunctionClick() does nothing.
    reportFunctionClick(m_call.params.value("action_key").toString(), 2);
    // Comes before the answer, or it would wipe what a new call from inside the receiver has just
    // set up. m_call survives it, so there is still someone to tell.
    reset();
    answer([&](const ChatCall& call) {
        QMetaObject::invokeMethod(call.receiver, call.method.toLatin1().constData(), Qt::DirectConnection,
                                  Q_ARG(QString, QString()), Q_ARG(QVariantMap, notice));
    });
}

void Controller::reset()
{
    for (Item* item : std::exchange(m_items, {})) { // one of them may be the one that calls
        // Disconnected first, so that nothing the cancelling emits comes back to this controller.
        item->disconnect(this);
        item->cancel();
        item->deleteLater();
    }
    m_cards.clear();
    m_triedCount = 0;
    m_silentCount = 0;
    m_currentItem = nullptr;
    if (KxRunnerController* runner = std::exchange(m_runner, nullptr)) {
        runner->disconnect(this);
        runner->unadviseTransactionSink();
        runner->cancelRecognition();
        runner->cancelMatch();
        runner->deleteLater();
    }
    m_slideKey.clear();
    m_recognitionKey.clear();
    m_currentImage = -1;
    m_pageStart = 0;
    m_nextPage = 1;
    m_totalPages = -1;
    m_isMatching = false;
    m_hasSentCards = false;
    m_isStale = false;
}

// --- reports ---

void Controller::reportResult(const QString& actionKey, int index, bool success)
{
    // The index is -1 while no design has been applied, and then nothing is reported.
    if (index < 0 || index >= int(m_items.size()))
        return;
    QVariantMap info = m_items[size_t(index)]->params();
    info["infocollect_result"] = success;
    info["infocollect_action_key"] = actionKey;
    info["infocollect_lastSuccessId"] = index;
    info["infocollect_curSource"] = m_items[size_t(index)]->design();
    m_infoCollect->reportResult(info, m_reportFlags);
}

void Controller::reportFunctionClick(const QString& actionKey, int kind)
{
    if (m_items.empty())
        return;
    QVariantMap info = m_call.params;
    info["infocollect_action_key"] = actionKey;
    info["infocollect_lastSuccessId"] = -1;
    m_infoCollect->reportFunctionClick(info, kind);
}

void Controller::reportCurrentResult(const QString& actionKey)
{
    reportResult(actionKey, m_currentImage, true);
    // The flags count for one report and are cleared even if there was no current design to
    // report.
    m_reportFlags = 0;
}
