// One thing that a chat has done to a deck: it asks the service for results, applies one and shows the others as cards.
// The chat hears of each step by a method of its own.
#pragma once

#include "host/addons/aibeautifycopilot.h"

#include <QJsonObject>
#include <QPointer>
#include <QVector>

#include <functional>
#include <initializer_list>
#include <memory>

class QNetworkRequest;
class _Presentation;

namespace copilot_info_collect
{
class ICopilotInfoCollect;
}

namespace slide_theme
{
class CloudFont;
}

// Who has called, and with what. Answers go to the method by a direct call; nobody holds the receiver.
struct ChatCall {
    QPointer<QObject> receiver;
    QString method;
    QVariantMap params;

    void tell(CallState state, const QVariantMap& data) const;
};

class AiBeautifyFunc : public QObject
{
    Q_OBJECT

public:
    enum Type { Colors = 0, Fonts = 1, Skin = 2, SmartArt = 4 };

    AiBeautifyFunc(const ChatCall& call, QObject* parent);
    ~AiBeautifyFunc() override;

    virtual int type() const = 0;
    virtual QString requestUrl() const = 0;
    virtual void setHeaders(QNetworkRequest& request) const;
    virtual void start(); // tells the chat, and goes on in a later turn
    // Fills the body and emits `request`; or tells the chat why not.
    virtual void requestPostBody() = 0;
    // The service's answer. A text says what is wrong with it; the caller tells the chat.
    virtual QString parse(const QJsonObject& reply) = 0;
    virtual void showResults(int defaultId = -1) = 0; // the next cards
    virtual void terminate() = 0;                     // ends what is under way; what has been applied stays
    virtual void discard();                           // takes the result back
    virtual void actionAfterDispatchingBubbleId() {}  // the chat has made the bubble that notifyRequesting asked for
    // The kind of a failure, or what was wrong. The user reads that the network is to blame.
    virtual void callbackUiRequestFailed(const QString& error, const QString& detail = {});

    // True: the chat makes a new bubble first, and then calls onActionAfterDispatchingBubbleId.
    bool notifyRequesting(bool mayAskForBubble = false);
    bool switchResult(const ChatCall& call); // the card "image_id"; from now on this call is answered
    void downloadFonts();                    // those of "lists"

    const QJsonObject& requestBody() const { return m_requestBody; }
    CallState state() const { return m_state; }
    void setState(CallState state) { m_state = state; }
    void setSilent(bool silent) { m_isSilent = silent; }
    void addReportFlags(quint32 flags) { m_reportFlags |= flags; }
    void rewindResultPage() { m_resultCursor -= cardsOnPage; }

    void reportResult(const QString& actionKey, int id, bool success); // id -1: the one that was applied last
    void reportFunctionClick(int id, int kind, const QString& actionKey = {});

signals:
    void request();
    void downloadFontSuccess();
    void downloadFontFailure();

public slots:
    void onBeautifyInterrupted(); // ends the call, too
    void onActionAfterDispatchingBubbleId() { actionAfterDispatchingBubbleId(); }

protected:
    static constexpr int cardsOnPage = 4;
    static constexpr int mostResults = 12;

    virtual bool applyResult(); // "image_id" of the call
    virtual bool apply(int index) = 0;

    _Presentation* presentation() const; // null once it has closed
    const QVariantMap& params() const { return m_call.params; }
    QVariant param(const char* key) const { return m_call.params.value(QLatin1String(key)); }
    bool isTriggerBeautifyChangeBatch() const { return param("isTriggerBeautifyChangeBatch").toBool(); }

    void invokeCallback(const QVariantMap& data) { invokeCallback(m_state, data); }
    void invokeCallback(CallState state, const QVariantMap& data);
    // How far a card's apply is. Only for chats that ask for it, with "flag".
    enum class CardState { Start, End, Error };
    void callbackTriggerGraphicImg(int imageId, CardState state, bool enableRetry = false, const QString& reason = {});
    // Ends the former apply and tells of the new one. False: there is no such result, or the chat has ended the
    // function.
    bool beginApply(int index);
    // The result has been applied: its card is done, or the cards follow the first one.
    void finishApply();
    // How many slides are done, while the first result is applied.
    void showProgress(const QString& text);

    // The next results with a picture, from the first again after the last; a page repeats them only when it may.
    enum class Repeats { Allowed, Never };
    QVector<copilotprotocol::reply::GraphicImg> nextCards(const std::function<QString(int id)>& pictureOf,
                                                          Repeats repeats = Repeats::Allowed);
    void sendCards(const QVector<copilotprotocol::reply::GraphicImg>& cards, const QStringList& subTexts, int defaultId,
                   const QVariantMap& more = {});
    void setResultCount(int count); // as many as are offered
    void logError(const QString& message) const;
    // As the user reads them.
    static QStringList localWords(std::initializer_list<const char*> words);

    copilot_info_collect::ICopilotInfoCollect& infoCollect() const { return *m_infoCollect; }

    QJsonObject m_requestBody;
    QVector<int> m_resultIds; // the first is applied at once
    int m_imageId = -1;       // of the result that is being applied
    int m_lastSuccessId = -1;
    bool m_isApplied = false;     // the user has chosen a card
    bool m_isSilent = false;      // the chat wants to hear of the end only
    bool m_isFirstRequest = true; // no cards were shown yet

private:
    void readPresentation();

    ChatCall m_call;
    CallState m_state = {};
    _Presentation* m_presentation = nullptr;
    std::weak_ptr<const void> m_life;
    int m_resultCursor = 0; // in m_resultIds
    quint32 m_reportFlags = 0;
    std::unique_ptr<copilot_info_collect::ICopilotInfoCollect> m_infoCollect;
    std::unique_ptr<slide_theme::CloudFont> m_fontDownloader;
};
