#include "host/net/kpomranetwork.h"

#include "host/base/guard.h"
#include "host/net/kcommonhttpaccess.h"
#include "host/net/networkmanager.h"
#include "host/runtime/runtime.h"

#include <QTimer>

#include <memory>

using ovpomraresnetwork::DownloadFailInfo;

namespace
{
QNetworkReply* send(NetworkManager& network, const QString& url, const QVariantMap& options, int method)
{
    QNetworkRequest request{QUrl(url)};
    const QVariantMap headers = options.value(QStringLiteral("header")).toMap();
    for (auto it = headers.begin(); it != headers.end(); ++it) {
        const QByteArray value = it.value().toString().toUtf8();
        request.setRawHeader(it.key().toLatin1(), value.isEmpty() ? QByteArray("") : value);
    }
    const QByteArray data = options.value(QStringLiteral("data")).toByteArray();
    if (method == KPomraNetWork::Get)
        return network.get(request);
    if (method == KPomraNetWork::Delete)
        return network.sendCustomRequest(request, "DELETE", data);
    if (!request.hasRawHeader("Content-Type"))
        request.setRawHeader("Content-Type", "application/json");
    return network.post(request, data);
}

DownloadFailInfo reasonOf(const KCommonHttpAccess& access, const QNetworkReply* reply)
{
    DownloadFailInfo reason;
    reason.errorCode = access.isTimeout() ? QNetworkReply::TimeoutError : QNetworkReply::OperationCanceledError;
    reason.errorMsg = QStringLiteral("the time is over");
    if (!access.isTimeout() && reply) {
        reason.errorCode = reply->error();
        reason.errorMsg = reply->errorString();
        reason.httpStatusCode = reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
    }
    reason.description = reason.errorMsg;
    reason.content = access.rawResult();
    return reason;
}

QStringList linesOf(const QByteArray& text)
{
    return QString::fromUtf8(text).split(QLatin1Char('\n'), Qt::SkipEmptyParts);
}

// What is complete so far. The body of a refusal stays for whoever hears of the failure.
QStringList wholeLines(QNetworkReply& reply)
{
    constexpr int firstRefusal = 400;
    QByteArray text;
    if (reply.attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt() < firstRefusal)
        while (reply.canReadLine())
            text += reply.readLine();
    return linesOf(text);
}
} // namespace

KPomraNetWork* KPomraNetWork::instance()
{
    Runtime* runtime = Runtime::instance();
    return runtime ? runtime->service<KPomraNetWork>() : nullptr;
}

KPomraNetWork::KPomraNetWork(QObject* parent)
    : QObject(parent)
    , m_network(new NetworkManager(this))
{
}

KPomraNetWork::~KPomraNetWork()
{
    for (const auto& [handle, access] : m_requests)
        delete access;
}

int KPomraNetWork::request(const QString& url, const QVariantMap& options, int method, const QString&, const QString&,
                           Success success, Failure failure, int ms, int, bool)
{
    return start(url, options, method, {}, success, failure, ms);
}

int KPomraNetWork::stream(const QString& url, const QVariantMap& options, int method, const QString&, const QString&,
                          Lines lines, Success success, Failure failure, int ms)
{
    return start(url, options, method, lines, success, failure, ms);
}

int KPomraNetWork::start(const QString& url, const QVariantMap& options, int method, const Lines& lines,
                         const Success& success, const Failure& failure, int ms)
{
    const int handle = ++m_lastHandle;
    const QPointer<QNetworkReply> reply = send(*m_network, url, options, method);
    auto* access = new KCommonHttpAccess(reply, QString(), ms);
    m_requests.emplace(handle, access);
    if (lines && reply)
        connect(reply, &QNetworkReply::readyRead, access, [access, reply, lines] {
            if (const QStringList whole = wholeLines(*reply); !whole.isEmpty()) {
                access->startTimer();
                callGuarded("lines of an answer", [&] { lines(whole); });
            }
        });
    connect(access, &KCommonHttpAccess::done, this, [this, handle, access, reply, lines, success, failure] {
        m_requests.erase(handle);
        access->deleteLater();
        // The callback may delete this object, so everything it needs is taken first.
        if (!access->isTimeout() && !access->isNetworkError()) {
            const QByteArray body = access->rawResult();
            if (lines && !body.isEmpty())
                callGuarded("lines of an answer", [&] { lines(linesOf(body)); });
            if (success)
                callGuarded("answer of a request", [&] { success(lines ? QByteArray() : body); });
            return;
        }
        if (failure)
            callGuarded("failure of a request", [reason = reasonOf(*access, reply), failure] { failure(reason); });
    });
    access->go();
    return handle;
}

void KPomraNetWork::cancel(int handle)
{
    const auto found = m_requests.find(handle);
    if (found == m_requests.end())
        return;
    found->second->disconnect(this);
    found->second->deleteLater();
    m_requests.erase(found);
}

void KPomraNetWork::preparePlugin(const QString& name, Done done, Progress progress)
{
    const auto isDone = std::make_shared<bool>(false);
    const Done doneOnce = [isDone, done](bool isReady) {
        if (std::exchange(*isDone, true) || !done)
            return;
        callGuarded("end of preparing an add-on", [&] { done(isReady); });
    };
    const Progress progressBefore = [isDone, progress](double part) {
        if (!*isDone && progress)
            callGuarded("progress of preparing an add-on", [&] { progress(part); });
    };
    QTimer::singleShot(0, this, [this, name, doneOnce, progressBefore] {
        if (m_loader)
            m_loader(name, doneOnce, progressBefore);
        else
            doneOnce(false);
    });
}
