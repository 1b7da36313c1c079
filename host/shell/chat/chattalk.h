// A talk with the assistant about one document: it finds out what a message means, and an add-on does that to the deck.
// Cards offer other results of the same request. They can be used until the user does something else to the document.
#pragma once

#include "host/addons/aibeautifycopilot.h"
#include "host/addons/copilot.h"
#include "host/base/openwork.h"
#include "host/document/transactiontool.h"

#include <QPointer>
#include <QStringList>

#include <optional>

class CopilotChannel;
class CopilotEntry;
class _Presentation;

struct ChatCards {
    QString text; // above them
    QList<copilotprotocol::reply::GraphicImg> images;
    QString chosen;    // the id of one
    QStringList words; // each asks for something a little different
};

class ChatTalk : public QObject, private ITransactionEvent
{
    Q_OBJECT

public:
    explicit ChatTalk(QObject* parent = nullptr);
    ~ChatTalk() override;

    static IPandoAiBeautifyCopilot* copilot(); // null while no add-on has brought one

    void send(_Presentation& presentation, const QString& message); // ends what is under way
    void stop();
    void retry(); // after `failed`
    bool isBusy() const { return m_work.has_value(); }

    // For the cards that came last, as long as they can be used.
    bool hasResult() const { return m_hasResult; }
    void choose(const QString& image);
    void showMore();
    void ask(const QString& word);
    void keep();
    void discard();                          // the deck is as it was before the message
    void follow(const _Presentation* shown); // cards would change another deck than the one that is seen

signals:
    void busyChanged();
    void said(const QString& text);
    void progressed(const QString& text);
    void failed(const QString& text, bool canRetry);
    void cardsCame(const ChatCards& cards);
    void cardChanged(const QString& image, const QString& state); // "start", "end", "error"
    void cardsEnded();                                            // only `keep` and `discard` are left
    void resultEnded();
    void documentLeft(); // what `retry` does wouldn't be seen

public slots: // called by name
    void onAccess(bool ok, const QVariantMap& info);
    void onSession(const QString& id, const ovcopilot::RErazodoIpcResult& result);
    void onUnderstood(const QString& id, const ovcopilot::RErazodoIpcResult& result);
    void onCallback(CallState state, const QVariantMap& answer);
    void onCallback(const QString& tag, const QVariantMap& answer);
    void onCallback(bool ok);

private:
    void commit(const QString& name) override;
    void undo(int steps) override;

    _Presentation* presentation() const; // null once it is closed
    AiBeatifyIntentionCode function() const;
    bool isAboutSlide() const;
    void begin();
    enum class Outcome { Nothing, Changed };
    void end(Outcome outcome = Outcome::Nothing);
    void fail(const QString& text, bool canRetry = true);
    void failToDo();
    void failToReach();
    void understand();
    void execute();
    void showCards(const QVariantMap& answer);
    bool offerNewDesign();
    void findMore();
    void showSlide(); // that the cards are for
    void onCard(const QString& image, const QString& change);
    bool isResultNewest() const; // nothing came after it
    void takeBack();
    void noteTakenBack(bool wasNewest);
    void bringBack();
    void settleCards();
    void endResult();
    void leaveDocument();
    void followUser();
    QVariantMap with(const QString& key, const QVariant& value) const;

    CopilotEntry* m_entry;
    std::unique_ptr<CopilotChannel> m_channel;
    QString m_session;
    QString m_request; // the id of the call to the assistant that is waited for
    std::optional<OpenWork> m_work;

    quint32 m_document = 0;
    QString m_message;
    QVariantMap m_parameters; // of the function; none before a message was understood
    int m_bubbles = 0;
    bool m_hasResult = false;
    bool m_hasCards = false; // the add-on can still make one of them the result
    bool m_showsMore = false;
    QString m_chosen; // the card that the deck shows
    QString m_started;
    bool m_isCalling = false;                // the add-on works, or takes back, right now
    quint32 m_stepBefore = 0;                // the newest step when the message came
    quint32 m_ownStep = 0;                   // that the function has made
    std::optional<quint32> m_belowTakenBack; // the newest step below that one, which was taken back for another result
};
