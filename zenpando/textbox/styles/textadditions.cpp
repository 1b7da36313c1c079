/*
 * Fetches what a style adds to the user's words: an English translation, or one icon file for each
 * text. A request first cancels the one before it, keeps its words as under way and posts them;
 * the reader given to post then takes the reply apart. Results move into the kept members only
 * when they are complete, together with their words, so that hasTranslation and hasIcons can tell
 * whether they fit. The work ends in the signal "finished", and cancel silences whatever is still
 * pending.
 */
#include "zenpando/textbox/styles/textadditions.h"

#include "host/net/kcommonhttpaccess.h"
#include "host/net/kdownloadmgr.h"
#include "host/net/kmultidownloadtasks.h"
#include "host/runtime/codecs.h"
#include "zenpando/online/downloads/template_cache.h"
#include "zenpando/online/matching/encrypted_parameters.h"
#include "zenpando/web/kwebresourcelocator.h"
#include "zenpando/web/utils/kxnetworkmanager.h"
#include "zenpando/web/utils/request_headers.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/signing.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QNetworkRequest>
#include <QSet>
#include <QTimer>

#include <algorithm>

namespace
{

constexpr int translationTimeout = 10000; // ms
constexpr int iconTimeout = 3000;

QString withoutLineEnds(QString text)
{
    return text.remove(QLatin1Char('\r')).remove(QLatin1Char('\n'));
}

// Each text under one fresh key that only the service can unwrap. Empty when that fails.
QJsonObject sealedContent(const QStringList& texts)
{
    CryptoParams params;
    initRecognizeCryptoParams(params);
    // One key serves all texts of a call, and it travels wrapped beside them, so the texts can be
    // opened only by way of "sk".
    const QByteArray key = KAesCodec::generateAesKey(params.keyLength);
    const QByteArray vector(params.ivLength, '\0'); // no key is used twice
    QString wrappedKey;
    if (key.isEmpty() || !KRsaCodec::rsaEncrypt(params.publicKey, key, wrappedKey))
        return {};
    QJsonObject content;
    for (int i = 0; i < texts.size(); ++i) {
        QString sealed;
        // One text that can't be sealed spoils the whole object. The caller sees an empty object
        // and reports failure instead of asking for only some of the icons.
        if (!KAesCodec::aesEncryptCBCMode(key, vector, withoutLineEnds(texts[i]).toUtf8(), sealed))
            return {};
        // The position in the list is the name in the object: three texts go out as "0", "1" and
        // "2".
        content[QString::number(i)] = QString::fromLatin1(encodeUtf8Radix64(sealed));
    }
    return {{"content", content},        {"protocolVersion", getProtocolVersion()},
            {"appId", getServerAppId()}, {"encrypt", 1},
            {"kv", params.keyVersion},   {"sk", QString::fromLatin1(encodeUtf8Radix64(withoutLineEnds(wrappedKey)))}};
}

QByteArray compact(const QJsonObject& object)
{
    return QJsonDocument(object).toJson(QJsonDocument::Compact);
}

} // namespace

void TextAdditions::cancel()
{
    // A new round makes calls queued by "later" void. Deleting the request means that it can no
    // longer signal, and the QPointer then becomes null by itself, so a second cancel does no
    // harm.
    ++m_round;
    delete m_request;
    if (m_downloads) {
        m_downloads->cancel();
        m_downloads->deleteLater(); // it may be the sender
        m_downloads.clear();
    }
}

// Puts the answer off to the event loop, so a caller hears "finished" only after its own request
// call has returned. The round is copied at the call: if it was 3 and a cancel has made it 4,
// nothing is emitted.
void TextAdditions::later(bool ok)
{
    QTimer::singleShot(0, this, [this, ok, round = m_round] {
        if (round == m_round)
            emit finished(ok);
    });
}

void TextAdditions::post(const QString& name, const QNetworkRequest& request, const QByteArray& body, int timeoutMs,
                         Reader read)
{
    KxNetworkManager* network = KxNetworkManager::instance();
    m_request = new KCommonHttpAccess(network ? network->post(request, body) : nullptr, name, timeoutMs);
    m_request->setParent(this);
    connect(m_request, &KCommonHttpAccess::done, this, [this, read](KCommonHttpAccess* access) {
        // Must come before the reader runs. The reader may emit "finished", and a slot may start a
        // new request whose cancel would otherwise delete the object that is just sending this
        // signal.
        m_request.clear();
        access->deleteLater();
        // A timeout or network error reaches the reader as an empty reply, which it handles like
        // an answer without content. So readers need no failure path of their own. The access is
        // still there to be read, as deleteLater waits for the event loop.
        const bool failed = access->isTimeout() || access->isNetworkError();
        (this->*read)(failed ? QByteArray() : access->rawResult());
    });
    m_request->go();
}

// --- translation ---

void TextAdditions::requestTranslation(const QString& text)
{
    cancel();
    m_text = text;
    const QByteArray app = secretNamed("translate.app");
    const QByteArray key = secretNamed("translate.sign");
    if (app.isEmpty() || key.isEmpty()) { // the words are shown a second time as they are
        m_source = m_translation = text;
        // Goes through "later" although the result is already there, so that the signal does not
        // come inside this call.
        return later(true);
    }
    const QString from = QStringLiteral("auto");
    const QString to = QStringLiteral("en");
    const QString time = QString::number(currentSecsSinceEpoch());
    // The signature covers the same text, languages and time that the body carries. The time is
    // read once for both; a second reading could differ and the two would no longer match.
    const QString signedText = QStringLiteral("=content") + text + "from" + from + "to" + to + time;
    QNetworkRequest request(QUrl(getDomainUrlWithPath(QStringLiteral("tessavon"), QStringLiteral("/v1/translate"))));
    request.setRawHeader("appkey", app);
    request.setHeader(QNetworkRequest::ContentTypeHeader,
                      "application/x-www-form-urlencoded"); // as the service knows it
    const QJsonObject body{{"content", text},
                           {"from", from},
                           {"to", to},
                           {"timestamp", time},
                           {"sign", QString::fromLatin1(md5Hex(key + signedText.toUtf8()))}};
    post(QStringLiteral("getTranslateInfo"), request, compact(body), translationTimeout,
         &TextAdditions::parseTranslateReply);
}

void TextAdditions::parseTranslateReply(const QByteArray& reply)
{
    constexpr int good = 200;
    const QJsonDocument answer = QJsonDocument::fromJson(reply);
    // A reply that is no JSON, or has no code, reads as code 0 and so gives empty content.
    const QString content = answer["code"].toInt() == good ? answer["data"]["content"].toString() : QString();
    m_source = m_text;
    // The words themselves stand in for a missing translation. It is kept for these words and
    // reported as a success, so a style with a translation still appears when the service is down.
    m_translation = content.isEmpty() ? m_text : content;
    emit finished(true);
}

// --- icons ---

void TextAdditions::requestAiIconList(const QStringList& texts)
{
    cancel();
    m_texts = texts;
    // An empty list and a failed sealing both end here as an empty object and are reported as a
    // failure in a later turn.
    const QJsonObject body = texts.isEmpty() ? QJsonObject() : sealedContent(texts);
    if (body.isEmpty())
        return later(false);
    QNetworkRequest request(QUrl(makeApiUrl(ApiPath::AiIcons, ApiProxy::Easy)));
    request.setRawHeader("Content-Type", "application/json");
    KxNetworkManager* network = KxNetworkManager::instance();
    applyPomraLoginCookies(request, network ? network->networkAccessManager() : nullptr);
    post(QStringLiteral("getAiIconList"), request, compact(body), iconTimeout, &TextAdditions::parseAiIconFileUrls);
}

void TextAdditions::parseAiIconFileUrls(const QByteArray& reply)
{
    const QJsonDocument answer = QJsonDocument::fromJson(reply);
    // Cleared before the reply is looked at, so a bad reply leaves too few files and fails in the
    // count below.
    m_files.clear();
    if (answer["result"].toString().toLower() == QLatin1String("ok")) {
        for (const QJsonValue record : answer["data"]["fetchResults"].toArray()) {
            const QString url = record["mb_url"].toString();
            const qint64 id = record["id"].toVariant().toLongLong();
            // Records without an address are passed over, and those beyond the number of texts are
            // ignored: for three texts, a fourth address is not taken.
            if (!url.isEmpty() && int(m_files.size()) < m_texts.size())
                m_files.push_back(
                    {QString::number(id), record["md5"].toString().toLower(), url, onlineTemplateLocalPath(url)});
        }
    }
    if (int(m_files.size()) < m_texts.size()) {
        emit finished(false);
        return;
    }
    downloadAiIconFiles();
}

void TextAdditions::downloadAiIconFiles()
{
    const QString tag = QStringLiteral("getAiIconFiles");
    auto* downloads = new KMultiDownloadTasks(tag, this);
    QSet<QString> asked;
    for (const IconFile& file : m_files) {
        // Two points may share an icon. Its file is then fetched once, and a file already in the
        // cache with the right checksum is not fetched at all.
        if (asked.contains(file.localPath) || isTemplateCached(file.localPath, file.md5))
            continue;
        asked.insert(file.localPath);
        downloads->append(
            KDownloadMgr::defaultInstance()->createTask(templateDownload(file.url, file.localPath, tag, file.md5)));
    }
    // Nothing was started, so the task list can be deleted at once and the icons taken straight
    // away.
    if (asked.isEmpty()) {
        delete downloads;
        return takeIcons();
    }
    m_downloads = downloads;
    connect(downloads, &KMultiDownloadTasks::onSuccess, this, [this, downloads] {
        // The signal can arrive while other tasks are still open; only the one that finds them all
        // done goes on.
        if (!downloads->bAllTaskDone())
            return;
        downloads->deleteLater();
        m_downloads.clear();
        takeIcons();
    });
    connect(downloads, &KMultiDownloadTasks::onError, this, [this] {
        // The first error ends the remaining downloads too. Icons kept from an earlier request
        // stay, as m_icons is written only in takeIcons.
        cancel();
        emit finished(false);
    });
    downloads->run();
}

void TextAdditions::takeIcons()
{
    // Words and files change together, and only when each file is on disk. Otherwise hasIcons
    // could say yes for icons that belong to other words.
    m_itemTexts = m_texts;
    m_icons = m_files;
    emit finished(true);
}
