#include "zenpando/online/requests/kxrunnerbase.h"

#include "host/net/kcommonhttpaccess.h"
#include "zenpando/web/utils/kxnetworkmanager.h"
#include "zenpando/web/utils/request_headers.h"

#include <QDateTime>
#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QNetworkRequest>
#include <QUrl>

#include <algorithm>

using BEAUTIFYDOCUMENT::RunnerResult;

namespace
{

// The next attempt shall open a fresh connection. This ends the manager's network thread and all that runs on it, and
// the manager is shared: as long as others wait for an answer, the old connections stay.
void forgetConnections(QNetworkAccessManager& manager)
{
    const auto replies = manager.findChildren<QNetworkReply*>();
    if (std::none_of(replies.begin(), replies.end(), [](QNetworkReply* reply) { return reply->isRunning(); }))
        manager.clearConnectionCache();
}

} // namespace

KxRunnerBase::KxRunnerBase(QObject* parent)
    : QObject(parent)
{
}

KxRunnerBase::~KxRunnerBase() = default;

void KxRunnerBase::init(const QString& entrance, QNetworkAccessManager* manager, const QString& url, int timeoutMs,
                        const QByteArray& body, const QString& requestId)
{
    if (!entrance.isEmpty())
        m_entrance = entrance;
    m_manager = manager;
    m_url = url;
    m_timeoutMs = timeoutMs;
    m_body = body;
    m_requestId = requestId;
    send();
}

void KxRunnerBase::init(const QString& entrance, QNetworkAccessManager* manager, const QString& url, int timeoutMs,
                        const QJsonObject& body, const QString& requestId)
{
    init(entrance, manager, url, timeoutMs, QJsonDocument(body).toJson(QJsonDocument::Compact), requestId);
}

void KxRunnerBase::get(QNetworkAccessManager* manager, const QString& url, int timeoutMs)
{
    m_gets = true;
    init({}, manager, url, timeoutMs, QByteArray(), {});
}

void KxRunnerBase::retry()
{
    if (!canRetry())
        return;
    ++m_retries;
    send();
}

void KxRunnerBase::release()
{
    deleteLater();
}

qint64 KxRunnerBase::elapsedMs() const
{
    return std::max<qint64>(0, m_finishTime - m_sendTime);
}

bool KxRunnerBase::stopTimer()
{
    return m_access && m_access->stopTimer();
}

void KxRunnerBase::startTimer()
{
    if (m_access)
        m_access->startTimer();
}

void KxRunnerBase::forgetQuestion()
{
    m_access.reset();
    ++m_question;
}

void KxRunnerBase::send()
{
    forgetQuestion();
    m_sendTime = QDateTime::currentMSecsSinceEpoch();
    if (!m_manager || (m_body.isEmpty() && !m_gets)) {
        emit done(RunnerResult::NothingToSend, m_result);
        return;
    }
    QNetworkRequest request(QUrl(m_url, QUrl::TolerantMode));
    prepareRequest(request);
    if (m_sendsLogin)
        applyPomraLoginCookies(request, m_manager);
    QNetworkReply* reply = m_gets ? m_manager->get(request) : m_manager->post(request, m_body);
    m_access = std::make_unique<KxHttpAccess>(reply, QString(), QString(), m_timeoutMs);
    connect(m_access.get(), &KCommonHttpAccess::done, this, &KxRunnerBase::finish);
    // The time begins to run when the caller has finished its own work.
    QMetaObject::invokeMethod(m_access.get(), &KCommonHttpAccess::go, Qt::QueuedConnection);
}

void KxRunnerBase::refuse()
{
    forgetQuestion();
    const auto end = [this, question = m_question] {
        if (question == m_question)
            emit done(RunnerResult::NothingToSend, m_result);
    };
    QMetaObject::invokeMethod(this, end, Qt::QueuedConnection);
}

void KxRunnerBase::answerAtOnce(RunnerResult result)
{
    forgetQuestion();
    emit done(result, {});
}

void KxRunnerBase::prepareBareRequest(QNetworkRequest& request) const
{
    request.setRawHeader("X-Requested-With", "XMLHttpRequest");
    request.setRawHeader("Content-Type", "application/json; charset=utf8");
    if (!m_requestId.isEmpty())
        request.setRawHeader("X-Request-Id", m_requestId.toUtf8());
}

void KxRunnerBase::prepareRequest(QNetworkRequest& request)
{
    prepareBareRequest(request);
    setZqClientHeaders(request, m_entrance);
}

void KxRunnerBase::finish()
{
    if (!KxNetworkManager::instance()) // the program ends; whoever hears of it might only ask again
        return;
    m_finishTime = QDateTime::currentMSecsSinceEpoch();
    const RunnerResult result = readAnswer(*m_access);
    m_access.release()->deleteLater(); // it is the sender
    if (result != RunnerResult::Success && m_manager)
        forgetConnections(*m_manager);
    emit done(result, m_result);
}

RunnerResult KxRunnerBase::readAnswer(const KxHttpAccess& access)
{
    if (access.isTimeout())
        return RunnerResult::Timeout;
    if (access.isNetworkError())
        return RunnerResult::NetworkError;
    const QJsonDocument answer = QJsonDocument::fromJson(access.rawResult());
    if (!answer.isObject())
        return RunnerResult::InvalidAnswer;
    m_result = answer;
    return RunnerResult::Success;
}
