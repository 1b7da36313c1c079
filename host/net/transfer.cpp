/*
 * Carries out downloads and uploads and decides when each may run. A Transfer given to the queue's
 * add() is filed by priority and started from a later turn of the event loop. send() makes the
 * request, receive() takes the bytes as they come, and finish() either sends anew for a redirect
 * or a retry, or ends in complete() or fail(). Their signals lead to the queue's remove(), which
 * frees the place and schedules the next start. Handlers of these signals may remove or delete
 * transfers, so lists and flags are settled before a signal goes out.
 */
#include "host/net/transfer.h"

#include "host/net/networkmanager.h"
#include "host/runtime/runtime.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QTimer>

#include <algorithm>

namespace
{
constexpr int MostRedirects = 10;
constexpr int Retries = 2;

// ms without a byte in either direction
int longestSilence(const KDownloadParams& params)
{
    if (params.longestSilence() > 0)
        return params.longestSilence();
    return params.operation() == KDownloadParams::Post ? 10000 : 30000;
}

// May a file that has come for the one serve the other as well?
bool isSameFile(const KDownloadParams& written, const KDownloadParams& wanted)
{
    // What the second download leaves open, an empty checksum or a size of 0, fits whatever was
    // written. What it does name, the first must have named too: a file fetched without a checksum
    // doesn't serve one that asks for it.
    const auto fits = [](const auto& had, const auto& wants) { return wants == decltype(wants){} || had == wants; };
    return written.url() == wanted.url() && fits(written.expectedMd5(), wanted.expectedMd5()) &&
           fits(written.expectedSize(), wanted.expectedSize());
}

int httpStatus(const QNetworkReply& reply)
{
    return reply.attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
}

bool isGood(int status)
{
    return status >= 200 && status < 300;
}
} // namespace

Transfer::Transfer(const KDownloadParams& params, NetworkManager* network)
    : m_params(params)
    , m_network(network)
{
    // The queue compares targets as plain strings, so "a/../b.bin" and "b.bin" must become the
    // same absolute path here. With an empty target the answer is kept in m_body.
    if (params.operation() == KDownloadParams::Fetch && !params.savePath().isEmpty())
        m_target = QDir::cleanPath(QFileInfo(params.savePath()).absoluteFilePath());
    m_triesLeft = params.isRetryEnabled() && params.operation() != KDownloadParams::Store ? Retries : 0;
    connect(network, &QObject::destroyed, this, [this] {
        interrupt();
        emit stopped();
    });
}

Transfer::~Transfer()
{
    interrupt();
}

void Transfer::start()
{
    m_redirects = 0;
    send(QUrl(m_params.url()), false);
    emit started();
}

void Transfer::interrupt()
{
    // abort() emits finished(), which would lead back into finish(), so the connections are cut
    // first. The reply is deleted later because this also runs inside its own signals. Dropping
    // m_file without a commit() discards what was written and leaves an older file at the target
    // as it was.
    if (m_reply) {
        m_reply->disconnect(this);
        m_reply->abort();
        m_reply->deleteLater();
    }
    m_reply = nullptr;
    m_upload.reset();
    m_file.reset();
}

void Transfer::send(const QUrl& url, bool asGet)
{
    interrupt();
    m_body.clear();
    m_received = 0;
    m_hash.reset();

    QNetworkRequest request(url);
    request.setTransferTimeout(longestSilence(m_params));
    request.setAttribute(QNetworkRequest::RedirectPolicyAttribute, QNetworkRequest::ManualRedirectPolicy);
    for (auto it = m_params.headers().begin(); it != m_params.headers().end(); ++it)
        request.setRawHeader(it.key().toLatin1(), it.value().isEmpty() ? QByteArray("") : it.value().toUtf8());

    if (m_params.operation() == KDownloadParams::Fetch || asGet) {
        request.setRawHeader("Accept-Encoding", "identity"); // lengths and checksums are those of the file
        m_reply = m_network->get(request);
    } else {
        const QByteArray verb = m_params.operation() == KDownloadParams::Store ? "PUT" : "POST";
        if (m_params.uploadData().isEmpty() && !m_params.uploadFilePath().isEmpty()) {
            m_upload = std::make_unique<QFile>(m_params.uploadFilePath());
            if (!m_upload->open(QIODevice::ReadOnly)) {
                const QString reason = m_upload->errorString();
                // start() emits started() only after send() has returned; the delay lets failed()
                // come after it. With "this" as context the call lapses when the transfer is
                // deleted first.
                QTimer::singleShot(0, this, [this, reason] { fail(KDownloadErrorInfo::FileError, reason); });
                return;
            }
        }
        if (m_upload)
            m_reply =
                verb == "PUT" ? m_network->put(request, m_upload.get()) : m_network->post(request, m_upload.get());
        else
            m_reply = verb == "PUT" ? m_network->put(request, m_params.uploadData())
                                    : m_network->post(request, m_params.uploadData());
    }

    const bool isUpload = m_params.operation() != KDownloadParams::Fetch;
    connect(m_reply, isUpload ? &QNetworkReply::uploadProgress : &QNetworkReply::downloadProgress, this,
            [this](qint64 done, qint64 total) {
                if (done > 0) // a total that is not known keeps step
                    emit progress(std::max(done, total), done);
            });
    connect(m_reply, &QNetworkReply::readyRead, this, &Transfer::receive);
    connect(m_reply, &QNetworkReply::finished, this, &Transfer::finish);
}

bool Transfer::openFile()
{
    if (m_file)
        return true;
    QDir().mkpath(QFileInfo(m_target).absolutePath());
    // QSaveFile writes beside the target and takes its place only in commit(). When open() fails
    // the object stays, so that the caller can read its error text.
    m_file = std::make_unique<QSaveFile>(m_target);
    return m_file->open(QIODevice::WriteOnly);
}

void Transfer::receive()
{
    const QByteArray data = m_reply->readAll();
    m_received += data.size();
    m_hash.addData(data);
    // Only a 2xx answer reaches the file; the page that comes with a 404 lands in m_body.
    if (m_target.isEmpty() || !isGood(httpStatus(*m_reply))) {
        m_body += data;
        return;
    }
    if (!openFile() || m_file->write(data) != data.size())
        fail(KDownloadErrorInfo::FileError, m_file->errorString());
}

void Transfer::finish()
{
    const int status = httpStatus(*m_reply);
    if (followRedirect(status) || tryAgain(status))
        return;
    // The toolkit does not always count an early end as an error.
    const qint64 announced = m_reply->header(QNetworkRequest::ContentLengthHeader).toLongLong();
    // A missing length reads as 0 and passes. With 1000 bytes announced and 600 received the
    // download is incomplete, and being tested first, this wins over the error that the reply may
    // carry.
    if (m_params.operation() == KDownloadParams::Fetch && isGood(status) && announced > m_received)
        return fail(KDownloadErrorInfo::Incomplete, QStringLiteral("the answer was cut off"));
    if (m_reply->error() != QNetworkReply::NoError) {
        const bool isRefused = m_reply->error() == QNetworkReply::ContentAccessDenied && status == 0;
        return fail(isRefused ? KDownloadErrorInfo::Refused : KDownloadErrorInfo::Network, m_reply->errorString());
    }
    complete();
}

bool Transfer::followRedirect(int status)
{
    const QUrl target = m_reply->attribute(QNetworkRequest::RedirectionTargetAttribute).toUrl();
    if (target.isEmpty() || m_redirects == MostRedirects)
        return false;
    ++m_redirects;
    const bool keepsMethod = status == 307 || status == 308;
    // Only 307 and 308 repeat method and body; a Post answered with 302 goes on as a GET. A
    // relative target is resolved against the address of this reply, not the first one.
    send(m_reply->url().resolved(target), !keepsMethod);
    return true;
}

// Only where nothing has come yet: what was answered once is not asked for again.
bool Transfer::tryAgain(int status)
{
    if (m_reply->error() == QNetworkReply::NoError || m_triesLeft == 0 || status != 0 || m_received > 0 ||
        m_reply->error() == QNetworkReply::ContentAccessDenied)
        return false;
    --m_triesLeft;
    send(QUrl(m_params.url()), false);
    return true;
}

void Transfer::complete()
{
    // Size and checksum are tested before commit(), so wrong content doesn't replace the target. A
    // size of 0 or an empty checksum asks for no test.
    if (m_params.expectedSize() > 0 && m_params.expectedSize() != m_received)
        return fail(KDownloadErrorInfo::WrongContent, QStringLiteral("the file has a wrong size"));
    const QString expected = m_params.expectedMd5().toLower();
    if (!expected.isEmpty() && expected != QLatin1String(m_hash.result().toHex()))
        return fail(KDownloadErrorInfo::WrongContent, QStringLiteral("the file has a wrong checksum"));
    if (!m_target.isEmpty()) {
        // For an empty file receive() had nothing to write, so the file may be opened only now.
        if (!openFile() || !m_file->flush() || !m_file->commit())
            return fail(KDownloadErrorInfo::FileError, m_file->errorString());
        m_file.reset();
    }
    m_isDone = true;
    emit succeeded();
}

void Transfer::fail(int code, const QString& message)
{
    m_error = {code, m_reply ? httpStatus(*m_reply) : 0, message, m_params.url()};
    interrupt();
    emit failed();
}

TransferQueue* TransferQueue::instance()
{
    Runtime* runtime = Runtime::instance();
    return runtime ? runtime->service<TransferQueue>() : nullptr;
}

TransferQueue::~TransferQueue()
{
    // The lists are emptied before the first signal, and each transfer is disconnected before its
    // own, so remove() doesn't run from here. A handler of stopped() may delete transfers further
    // on, hence the QPointers.
    std::vector<QPointer<Transfer>> left(m_running.begin(), m_running.end());
    left.insert(left.end(), m_waiting.begin(), m_waiting.end());
    m_running.clear();
    m_waiting.clear();
    m_work.clear();
    for (const QPointer<Transfer>& transfer : left) {
        if (!transfer)
            continue;
        transfer->disconnect(this);
        transfer->interrupt();
        emit transfer->stopped();
    }
}

void TransferQueue::add(Transfer* transfer)
{
    const auto isLower = [&](const Transfer* other) {
        return other->params().priority() < transfer->params().priority();
    };
    // Equals keep the order in which they came: a 5 added to 9, 5, 1 gives 9, 5, 5, 1.
    m_waiting.insert(std::find_if(m_waiting.begin(), m_waiting.end(), isLower), transfer);
    m_work.emplace(transfer, QUrl(transfer->params().url()).toString(QUrl::RemoveQuery));
    connect(transfer, &Transfer::succeeded, this, [this, transfer] { remove(transfer); });
    connect(transfer, &Transfer::failed, this, [this, transfer] { remove(transfer); });
    connect(transfer, &Transfer::stopped, this, [this, transfer] { remove(transfer); });
    schedule();
}

void TransferQueue::remove(Transfer* transfer)
{
    transfer->disconnect(this);
    m_work.erase(transfer);
    std::erase(m_waiting, transfer);
    if (std::erase(m_running, transfer) == 0)
        return;
    if (transfer->isDone() && !transfer->target().isEmpty())
        m_written.push_back({transfer->target(), transfer->params()});
    schedule();
}

void TransferQueue::serveTwins()
{
    // Collected first, told afterwards: a handler of succeeded() may remove or delete others,
    // which would break a loop over m_waiting. For the same reason each is looked up again before
    // its signal.
    std::vector<QPointer<Transfer>> twins;
    for (const auto& [target, params] : std::exchange(m_written, {})) {
        for (Transfer* transfer : m_waiting) {
            // Whoever asked for the file first may have taken it away already.
            if (transfer->target() == target && isSameFile(params, transfer->params()) && QFileInfo::exists(target))
                twins.emplace_back(transfer);
        }
    }
    for (const QPointer<Transfer>& twin : twins) {
        if (twin && std::find(m_waiting.begin(), m_waiting.end(), twin) != m_waiting.end())
            emit twin->succeeded();
    }
}

void TransferQueue::schedule()
{
    // Calls within one turn share one startNext(), so transfers added together are compared by
    // priority before the first of them starts.
    if (m_isScheduled)
        return;
    m_isScheduled = true;
    QTimer::singleShot(0, this, &TransferQueue::startNext);
}

bool TransferQueue::isTargetBusy(const Transfer& transfer) const
{
    return !transfer.target().isEmpty() && std::any_of(m_running.begin(), m_running.end(), [&](const Transfer* other) {
        return other->target() == transfer.target();
    });
}

void TransferQueue::startNext()
{
    // Cleared first, so that a schedule() called by a handler below gets another turn.
    m_isScheduled = false;
    serveTwins();
    const auto isReady = [this](const Transfer* transfer) { return !isTargetBusy(*transfer); };
    while (m_running.size() < AtOnce) {
        // One whose target is busy is passed over and a later one may start before it; remove()
        // schedules a new look when a running one ends.
        const auto next = std::find_if(m_waiting.begin(), m_waiting.end(), isReady);
        if (next == m_waiting.end())
            return;
        Transfer* transfer = *next;
        m_waiting.erase(next);
        m_running.push_back(transfer);
        transfer->start();
    }
}
