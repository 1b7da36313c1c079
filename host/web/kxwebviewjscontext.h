// One call of a page: arguments in, one JSON answer out. Copies stand for the same call; when the last copy goes
// without an answer, the page gets null.
#pragma once

#include <QJsonValue>
#include <QVariantMap>

#include <functional>
#include <memory>

class KxWebViewJSContext
{
public:
    using Answer = std::function<void(const QJsonValue& result)>;

    KxWebViewJSContext(); // for calls from C++: valid, empty, its answer goes nowhere
    KxWebViewJSContext(const QVariantMap& arguments, Answer answer);

    const QVariantMap& arguments() const;
    QVariant getValue(const QString& key, const QVariant& defaultValue = {}) const;

    // The first answer counts.
    void setResult(const QJsonValue& result);
    bool isAnswered() const;
    QJsonValue result() const;

private:
    struct Call;
    std::shared_ptr<Call> m_call;
};

Q_DECLARE_METATYPE(KxWebViewJSContext)
