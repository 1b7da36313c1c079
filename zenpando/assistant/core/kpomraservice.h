// Runs one function for a chat: sends its request, gives it the answer, and passes on what the user does with the
// results.
#pragma once

#include "zenpando/assistant/core/aibeautifyfunc.h"
#include "zenpando/online/requests/latestrequest.h"

class KPomraService : public QObject
{
    Q_OBJECT

public:
    explicit KPomraService(QObject* parent = nullptr);
    ~KPomraService() override; // what has been applied stays

    // All answer false when there is nothing to do it with, and then the chat hears nothing. Types are those of
    // AiBeautifyFunc.
    bool request(int type, const ChatCall& call, bool silent = false);
    bool apply(int type, const ChatCall& call);
    bool retry(int type);
    bool changeImage(); // the next cards

    void release(); // ends the function; its result stays
    void abandon(); // its result goes
    void reportResult(const QString& actionKey);
    int rewindResultPage();                   // the next cards are the last ones again; answers 0
    void downloadFonts(const ChatCall& call); // the method takes one bool

protected:
    // Null for an unknown type.
    virtual AiBeautifyFunc* createFunc(int type, const ChatCall& call);
    AiBeautifyFunc* currentFunc() const { return m_currentFunc; }
    bool isCurrent(int type) const { return m_currentFunc && m_currentFunc->type() == type; }
    void setCurrentFunc(AiBeautifyFunc* function);

private:
    void innerRequest();
    void onReply(int error, const QByteArray& body);

    QPointer<AiBeautifyFunc> m_currentFunc; // a child
    LatestRequest m_request;
};
