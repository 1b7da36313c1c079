/*
 * Carries a POST from sending to its end for the derived requests. post() starts it,
 * onReplyFinished lets the derived parseReply judge the body, and requestFinished tells the
 * listeners, who then read isSuccess() and errorInfo(). A request that cannot be sent ends through
 * the same signal by failUnsent().
 */
#include "zenpando/theme/oneclick/fetch/requestbase.h"

#include "host/net/kcommonhttpaccess.h"
#include "host/runtime/addresses.h"
#include "zenpando/web/utils/kxnetworkmanager.h"
#include "zenpando/web/utils/request_headers.h"

#include <QUrlQuery>

#include <algorithm>

namespace slide_theme
{

ThemeErrorInfo RequestBase::errorInfo(const QString& description) const
{
    // After a time-out parseReply has not run, so the code and message are those held before; the
    // suffix marks the case.
    return {errorCode(), errorMessage() + (m_timedOut ? "&& tiemout" : ""), description};
}

void RequestBase::post(const QNetworkRequest& request, const QByteArray& body)
{
    // A second post() replaces the first, whose listeners hear nothing more of it.
    delete m_access;
    m_success = m_timedOut = false;
    KxNetworkManager* network = KxNetworkManager::instance();
    QNetworkReply* reply = network && secureUrl(request.url()) ? network->post(request, body) : nullptr;
    if (!reply)
        return failUnsent();
    m_access = new KCommonHttpAccess(reply, {}, m_timeoutMs);
    m_access->setParent(this);
    connect(m_access, &KCommonHttpAccess::done, this, &RequestBase::onReplyFinished);
    m_access->go();
}

void RequestBase::failUnsent()
{
    m_success = m_timedOut = false;
    // Queued, so that the caller has returned before it hears of the failure.
    QMetaObject::invokeMethod(this, &RequestBase::requestFinished, Qt::QueuedConnection);
}

void RequestBase::onReplyFinished(KCommonHttpAccess* access)
{
    m_timedOut = access->isTimeout();
    m_success = !m_timedOut && parseReply(access->rawResult());
    delete access;
    if (m_timedOut)
        emit timeout();
    emit requestFinished();
}

QUrl RequestBase::withRmsp(const QString& address, const QString& rmsp)
{
    QUrl url(address);
    url.setQuery(QUrlQuery{{"rmsp", rmsp}});
    return url;
}

void RequestBase::addLogin(QNetworkRequest& request)
{
    if (const KxNetworkManager* network = KxNetworkManager::instance())
        applyPomraLoginCookies(request, network->networkAccessManager());
}

bool RequestBase::has(const QJsonObject& object, std::initializer_list<const char*> keys,
                      std::optional<QJsonValue::Type> type)
{
    // Without a type, a member that is null counts as present.
    return std::ranges::all_of(
        keys, [&](const char* key) { return object.contains(key) && (!type || object[key].type() == *type); });
}

} // namespace slide_theme
