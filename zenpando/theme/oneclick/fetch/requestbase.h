// One POST to a theme service. It ends once, in a later turn; deleting it aborts the request without a word.
#pragma once

#include "zenpando/theme/oneclick/theme_records.h"

#include <QJsonObject>
#include <QNetworkRequest>
#include <QPointer>

class KCommonHttpAccess;

namespace slide_theme
{

class RequestBase : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    virtual qint64 errorCode() const = 0;
    virtual QString errorMessage() const = 0;
    bool isTimedOut() const { return m_timedOut; }
    bool isSuccess() const { return m_success; } // the answer came, and was good in all its parts
    ThemeErrorInfo errorInfo(const QString& description) const;

    void setTimeout(int ms) { m_timeoutMs = ms; }

signals:
    void requestFinished();
    void timeout(); // comes before the other

protected:
    virtual bool parseReply(const QByteArray& body) = 0;
    void post(const QNetworkRequest& request, const QByteArray& body);
    void failUnsent();

    static QUrl withRmsp(const QString& address, const QString& rmsp);
    static void addLogin(QNetworkRequest& request);
    // Has the object all these members, each of this type?
    static bool has(const QJsonObject& object, std::initializer_list<const char*> keys,
                    std::optional<QJsonValue::Type> type = {});

private:
    void onReplyFinished(KCommonHttpAccess* access);

    QPointer<KCommonHttpAccess> m_access;
    int m_timeoutMs = 10000;
    bool m_success = false;
    bool m_timedOut = false;
};

} // namespace slide_theme
