#include "host/net/kcommonhttpaccess.h"

KCommonHttpAccess::KCommonHttpAccess(QNetworkReply* reply, const QString& callback, int ms)
    : m_reply(reply)
    , m_callback(callback)
{
    m_timer.setSingleShot(true);
    m_timer.setInterval(ms);
    connect(&m_timer, &QTimer::timeout, this, &KCommonHttpAccess::giveUp);
}

KCommonHttpAccess::~KCommonHttpAccess()
{
    if (!m_reply)
        return;
    m_reply->disconnect(this);
    m_reply->abort();
    m_reply->deleteLater();
}

void KCommonHttpAccess::go()
{
    if (m_isRunning)
        return;
    m_isRunning = true;
    m_work.emplace(m_reply ? m_reply->url().toString(QUrl::RemoveQuery) : QString());
    if (!m_reply || m_reply->isFinished()) {
        QTimer::singleShot(0, this, &KCommonHttpAccess::finish);
        return;
    }
    connect(m_reply, &QNetworkReply::finished, this, &KCommonHttpAccess::finish);
    connect(m_reply, &QObject::destroyed, this, &KCommonHttpAccess::finish);
    startTimer();
}

bool KCommonHttpAccess::stopTimer()
{
    const bool wasRunning = m_timer.isActive();
    m_timer.stop();
    return wasRunning;
}

void KCommonHttpAccess::startTimer()
{
    if (m_isRunning && m_timer.interval() > 0)
        m_timer.start();
}

void KCommonHttpAccess::onError(QNetworkReply::NetworkError code)
{
    m_error = code;
}

void KCommonHttpAccess::finish()
{
    if (!m_isRunning)
        return;
    const QPointer<KCommonHttpAccess> self(this);
    if (m_reply && m_reply->isOpen())
        m_body = m_reply->readAll();
    const auto error = m_reply ? m_reply->error() : QNetworkReply::OperationCanceledError;
    if (error != QNetworkReply::NoError)
        onError(error);
    if (self)
        end();
}

void KCommonHttpAccess::giveUp()
{
    m_isTimeout = true;
    if (m_reply) {
        m_reply->disconnect(this);
        m_reply->abort();
    }
    end();
}

void KCommonHttpAccess::end()
{
    m_isRunning = false;
    m_work.reset();
    m_timer.stop();
    if (m_reply)
        m_reply->disconnect(this);
    emit done(this);
}

KxHttpAccess::KxHttpAccess(QNetworkReply* reply, const QString& callback, const QString& type, int ms)
    : KCommonHttpAccess(reply, callback, ms)
    , m_type(type)
{
}
