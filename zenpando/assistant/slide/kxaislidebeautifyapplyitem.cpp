/*
 * Takes one design through two chains of requests: one for its picture, and one that has the file
 * made, gets its address, downloads it and puts it in place of the slide. Failed requests and
 * downloads in the second chain meet in tryAgain(), which starts it over once. If the file was
 * asked for with the picture, the first chain hands its voucher to the second. Finished or
 * replaced runners go through release(), so that their late signals don't disturb the next step.
 */
#include "zenpando/assistant/slide/kxaislidebeautifyapplyitem.h"

#include "zenpando/assistant/slide/kxaislidebeautifycontroller.h"
#include "zenpando/online/downloads/kxtemplatedownloadrunner.h"
#include "zenpando/online/matching/kxapplyrunners.h"
#include "zenpando/web/utils/kxnetworkmanager.h"

#include <QFile>
#include <QJsonDocument>

#include <utility>

using Item = KxAiSlideBeautifyApplyItem;

namespace
{

constexpr int downloadTimeoutMs = 30000; // of silence

QJsonObject dataOf(const QJsonDocument& reply)
{
    // Any reply that isn't "ok" becomes an empty object, so callers need only look for empty
    // fields.
    return reply["result"] == "ok" ? reply["data"].toObject() : QJsonObject();
}

} // namespace

Item::KxAiSlideBeautifyApplyItem(KxAiSlideBeautifyController& owner, const QJsonObject& design)
    : QObject(&owner)
    , m_owner(owner)
    , m_design(design)
    , m_params(owner.params())
{
}

Item::~KxAiSlideBeautifyApplyItem()
{
    if (!m_localFile.isEmpty())
        QFile::remove(m_localFile);
}

// It may be the one that calls.
template<class Runner>
void Item::release(Runner*& runner)
{
    if (Runner* former = std::exchange(runner, nullptr)) {
        // Deletion waits for the event loop, so the runner is disconnected first: nothing it still
        // emits reaches this item.
        former->disconnect();
        former->deleteLater();
    }
}

// --- the picture ---

void Item::startThumbnail(bool withFile)
{
    // The controller calls this again for the same items as it moves on, so a request under way or
    // finished, even without a picture, isn't repeated.
    if (m_thumbRunner || m_isThumbDone)
        return;
    m_thumbRetries = 1;
    m_wantsFile = withFile;
    requestThumbnail(withFile);
}

void Item::requestThumbnail(bool withFile)
{
    auto* runner = new KxApplyRunner(this);
    m_thumbRunner = runner;
    connect(runner, &KxRunnerBase::done, this, &Item::onThumbnail);
    KxApplyRunner::Task task = m_owner.taskFor(m_design);
    task.generateThumbnail = true;
    task.generateFile = withFile;
    runner->request(KxNetworkManager::instance()->networkAccessManager(), task, m_owner.entrance(),
                    m_owner.requestKey());
}

void Item::onThumbnail(RunnerResult result, const QJsonDocument& reply)
{
    release(m_thumbRunner);
    const QJsonObject data = result == RunnerResult::Success ? dataOf(reply) : QJsonObject();
    m_thumbUrl = data["small_thumb_url"].toString();
    const bool isRefused = reply["refused"].toBool(); // the slide doesn't fit the design, nor will it
    // With 1 retry, the first failure asks again and leaves 0, and the second is final. The retry
    // asks for the picture alone; m_wantsFile stays set, so the file is then fetched through
    // apply().
    if (m_thumbUrl.isEmpty() && !isRefused && m_thumbRetries-- > 0)
        return requestThumbnail(false);
    m_isThumbDone = true;
    // True also for a reply without a picture. The controller counts unanswered items in a row to
    // notice a silent service.
    m_isAnswered = result == RunnerResult::Success;
    // cancel() may have cleared the wish meanwhile; then only the picture is reported.
    if (std::exchange(m_wantsFile, false)) {
        if (const QString voucher = data["dl_voucher"].toString(); !voucher.isEmpty())
            requestAddress(voucher);
        else if (isRefused)
            emit applyDone(false, result);
        else
            apply();
    }
    emit getImgUrlDone();
}

// --- the file ---

void Item::apply()
{
    m_applyRetries = 1;
    if (m_localFile.isEmpty())
        requestFile();
    else
        QMetaObject::invokeMethod(this, &Item::applyFile, Qt::QueuedConnection);
}

// Leaves the picture's request running, since the card is still wanted.
void Item::cancel()
{
    m_wantsFile = false;
    release(m_applyRunner);
    release(m_download);
}

void Item::requestFile()
{
    release(m_applyRunner);
    auto* runner = new KxApplyRunner(this);
    m_applyRunner = runner;
    connect(runner, &KxRunnerBase::done, this, &Item::onFileMade);
    KxApplyRunner::Task task = m_owner.taskFor(m_design);
    task.generateFile = true;
    runner->request(KxNetworkManager::instance()->networkAccessManager(), task, m_owner.entrance(),
                    m_owner.requestKey());
}

void Item::onFileMade(RunnerResult result, const QJsonDocument& reply)
{
    if (result != RunnerResult::Success)
        return tryAgain(result);
    const QString voucher = dataOf(reply)["dl_voucher"].toString();
    // No data at all is an invalid answer; data without a voucher means that the service had
    // nothing to send. Both are tried again.
    if (voucher.isEmpty())
        return tryAgain(dataOf(reply).isEmpty() ? RunnerResult::InvalidAnswer : RunnerResult::NothingToSend);
    requestAddress(voucher);
}

void Item::requestAddress(const QString& voucher)
{
    release(m_applyRunner);
    auto* runner = new KxGetApplyFileUrlRunner(this);
    m_applyRunner = runner;
    connect(runner, &KxRunnerBase::done, this, &Item::onAddress);
    runner->request(voucher, m_owner.requestKey());
}

void Item::onAddress(RunnerResult result, const QJsonDocument& reply)
{
    release(m_applyRunner);
    const QString url = result == RunnerResult::Success ? dataOf(reply)["url"].toString() : QString();
    // A success without an address is turned into InvalidAnswer, because Success in `applyDone`
    // stands for a failure of the slide itself.
    if (url.isEmpty())
        return tryAgain(result == RunnerResult::Success ? RunnerResult::InvalidAnswer : result);
    release(m_download);
    m_download = new KxTemplateDownloadRunner(this);
    connect(m_download, &KxTemplateDownloadRunner::success, this, [this](int, const QString& path) {
        release(m_download);
        m_localFile = path;
        applyFile();
    });
    connect(m_download, &KxTemplateDownloadRunner::failure, this, [this] { tryAgain(RunnerResult::NetworkError); });
    m_download->download(0, url, {}, downloadTimeoutMs, true);
}

void Item::tryAgain(RunnerResult result)
{
    release(m_applyRunner);
    release(m_download);
    // Starts over with a new file, not at the step that failed. apply() sets the count to 1, so
    // the second failure ends in `applyDone`.
    if (m_applyRetries-- > 0)
        requestFile();
    else
        emit applyDone(false, result);
}

void Item::applyFile()
{
    const bool isApplied = m_owner.replaceSlide(m_localFile);
    // Forgetting the path makes the next apply() fetch a new file. After a success the file is
    // kept and can be applied again without a request.
    if (!isApplied) { // it may be damaged
        QFile::remove(m_localFile);
        m_localFile.clear();
    }
    emit applyDone(isApplied, RunnerResult::Success);
}
