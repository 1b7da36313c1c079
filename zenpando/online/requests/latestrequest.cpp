#include "zenpando/online/requests/latestrequest.h"

#include "host/net/kcommonhttpaccess.h"
#include "host/net/networkmanager.h"

#include <QNetworkRequest>

LatestRequest::LatestRequest(QObject* parent)
    : QObject(parent)
    , m_network(new NetworkManager)
{
}

LatestRequest::~LatestRequest()
{
    m_access.reset();
    m_network->deleteLater(); // one of its replies may be the sender
}

void LatestRequest::post(const QNetworkRequest& request, const QByteArray& body, int timeoutMs)
{
    m_access = std::make_unique<KCommonHttpAccess>(m_network->post(request, body), QString(), timeoutMs);
    connect(m_access.get(), &KCommonHttpAccess::done, this, &LatestRequest::finish);
    m_access->go();
}

void LatestRequest::cancel()
{
    m_access.reset();
}

bool LatestRequest::stopTimer()
{
    return m_access && m_access->stopTimer();
}

void LatestRequest::startTimer()
{
    if (m_access)
        m_access->startTimer();
}

void LatestRequest::finish()
{
    KCommonHttpAccess* access = m_access.release();
    access->deleteLater(); // it is the sender
    emit finished(access->isTimeout() ? QNetworkReply::TimeoutError : access->networkError(), access->rawResult());
}
