/*
 * Keeps one shared record for a page's call, so whichever copy answers first settles it for the
 * others. Setting a result and losing the last copy both run the same finishing step, which lets
 * one value through.
 */
#include "host/web/kxwebviewjscontext.h"

struct KxWebViewJSContext::Call {
    QVariantMap arguments;
    Answer answer;
    QJsonValue result;
    bool answered = false;

    void finish(const QJsonValue& value)
    {
        if (answered)
            return;
        // Set before the callback runs: a callback that answers again on the same call then
        // returns above instead of sending twice.
        answered = true;
        result = value;
        if (Answer send = std::move(answer))
            send(value);
    }

    ~Call() { finish(QJsonValue()); }
};

KxWebViewJSContext::KxWebViewJSContext()
    : m_call(std::make_shared<Call>())
{
}

KxWebViewJSContext::KxWebViewJSContext(const QVariantMap& arguments, Answer answer)
    : m_call(std::make_shared<Call>())
{
    m_call->arguments = arguments;
    m_call->answer = std::move(answer);
}

const QVariantMap& KxWebViewJSContext::arguments() const
{
    return m_call->arguments;
}

QVariant KxWebViewJSContext::getValue(const QString& key, const QVariant& defaultValue) const
{
    return m_call->arguments.value(key, defaultValue);
}

void KxWebViewJSContext::setResult(const QJsonValue& result)
{
    m_call->finish(result);
}

bool KxWebViewJSContext::isAnswered() const
{
    return m_call->answered;
}

QJsonValue KxWebViewJSContext::result() const
{
    return m_call->result;
}
