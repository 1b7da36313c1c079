#include "host/net/networkmanager.h"

#include "host/net/kxproxysetting.h"
#include "host/runtime/addresses.h"

#include <QNetworkReply>
#include <QNetworkRequest>
#include <QPointer>
#include <QSslConfiguration>
#include <QTimer>

#include <algorithm>

namespace
{
// The answer to a request that is not sent: fails in a later turn, like any other.
class RefusedReply : public QNetworkReply
{
public:
    RefusedReply(QNetworkAccessManager::Operation operation, const QNetworkRequest& request, QObject* parent)
        : QNetworkReply(parent)
    {
        setOperation(operation);
        setRequest(request);
        setUrl(request.url());
        setOpenMode(QIODevice::ReadOnly);
        QTimer::singleShot(0, this,
                           [this] { fail(ContentAccessDenied, QStringLiteral("this request may not be sent")); });
    }

    void abort() override { fail(OperationCanceledError, QStringLiteral("cancelled")); }

protected:
    qint64 readData(char*, qint64) override { return -1; }

private:
    void fail(NetworkError code, const QString& message)
    {
        if (isFinished())
            return;
        setError(code, message);
        setFinished(true);
        const QPointer<RefusedReply> self(this);
        emit errorOccurred(code);
        if (self)
            emit finished();
    }
};

const QByteArray loginHeaders[] = {"cookie", "x-pop-token"};

bool isLoginHeader(const QByteArray& name)
{
    return std::find(std::begin(loginHeaders), std::end(loginHeaders), name.toLower()) != std::end(loginHeaders);
}

bool hasLogin(const QNetworkRequest& request)
{
    const QList<QByteArray> names = request.rawHeaderList();
    return std::any_of(names.begin(), names.end(), isLoginHeader);
}

// A line break in a value would begin a header of its own.
bool hasControlCharacters(const QNetworkRequest& request)
{
    const QList<QByteArray> names = request.rawHeaderList();
    return std::any_of(names.begin(), names.end(), [&](const QByteArray& name) {
        const QByteArray value = request.rawHeader(name);
        return std::any_of(value.begin(), value.end(),
                           [](char c) { return (c >= 0 && c < ' ' && c != '\t') || c == 127; });
    });
}

// The resolver of this system may not know the names, but they mean this machine.
void dialLocalName(QNetworkRequest& request)
{
    QUrl url = request.url();
    if (!url.host().endsWith(QLatin1String(".localhost")))
        return;
    QByteArray host = url.host().toLatin1();
    if (url.port() != -1)
        host += ':' + QByteArray::number(url.port());
    request.setRawHeader("Host", host);
    url.setHost(QStringLiteral("127.0.0.1"));
    request.setUrl(url);
}
} // namespace

NetworkManager::NetworkManager(QObject* parent)
    : QNetworkAccessManager(parent)
{
    KxProxySetting::instance(); // its factory serves all managers
}

QNetworkReply* NetworkManager::createRequest(Operation operation, const QNetworkRequest& original, QIODevice* data)
{
    if (!secureUrl(original.url()) || hasControlCharacters(original))
        return new RefusedReply(operation, original, this);

    QNetworkRequest request = original;
    const bool mayLogIn = isServiceHost(request.url());
    bool hasContentType = true;
    for (const QByteArray& name : original.rawHeaderList()) {
        const bool isEmpty = original.rawHeader(name).isEmpty();
        if (isEmpty && name.toLower() == "content-type")
            hasContentType = false;
        if (isEmpty || (!mayLogIn && isLoginHeader(name)))
            request.setRawHeader(name, QByteArray());
        if (isEmpty && name.toLower() == "accept-encoding")
            request.setRawHeader(name, "identity");
    }
    if (!hasContentType && operation == PostOperation) {
        // The toolkit adds a type of its own to a plain POST, but not to a custom one.
        operation = CustomOperation;
        request.setAttribute(QNetworkRequest::CustomVerbAttribute, "POST");
    }
    if (!request.attribute(QNetworkRequest::RedirectPolicyAttribute).isValid())
        request.setAttribute(QNetworkRequest::RedirectPolicyAttribute, QNetworkRequest::UserVerifiedRedirectPolicy);
    QSslConfiguration security = request.sslConfiguration();
    security.setPeerVerifyMode(QSslSocket::VerifyPeer);
    request.setSslConfiguration(security);
    dialLocalName(request);

    QNetworkReply* reply = QNetworkAccessManager::createRequest(operation, request, data);
    watchRedirects(reply, hasLogin(request));
    watchSize(reply);
    return reply;
}

void NetworkManager::watchRedirects(QNetworkReply* reply, bool hasLogin)
{
    connect(reply, &QNetworkReply::redirected, reply, [reply, hasLogin](const QUrl& target) {
        // Nobody elsewhere sends requests into this machine.
        const bool comesIn = isThisMachine(target.host()) && !isThisMachine(reply->url().host());
        if (secureUrl(target) && !comesIn && (!hasLogin || isServiceHost(target)))
            emit reply->redirectAllowed();
        else
            reply->abort();
    });
}

void NetworkManager::watchSize(QNetworkReply* reply)
{
    const qint64 largest = m_largestBody;
    connect(reply, &QNetworkReply::metaDataChanged, reply, [reply, largest] {
        if (reply->header(QNetworkRequest::ContentLengthHeader).toLongLong() > largest)
            reply->abort();
    });
    connect(reply, &QNetworkReply::downloadProgress, reply, [reply, largest](qint64 received) {
        if (received > largest) // of a length that was not announced
            reply->abort();
    });
}
