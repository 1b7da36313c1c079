/*
 * Sends the encrypted description of one text shape to the service and passes the diagram it
 * suggests to a callback. A false return means that nothing was sent and the callback won't come;
 * after true, the outcome arrives later as "ok", "timeout" or "fail".
 */
#include "zenpando/online/matching/split_text.h"

#include "host/net/kcommonhttpaccess.h"
#include "zenpando/online/matching/encrypted_parameters.h"
#include "zenpando/web/utils/request_headers.h"
#include "zenpando/web/utils/service_urls.h"

#include <QJsonDocument>
#include <QNetworkAccessManager>

bool requestSplitTextDiagram(QNetworkAccessManager& network, Shape& text, QObject* asker, const SplitTextDone& done,
                             const SplitTextRequest& options)
{
    constexpr int timeoutMs = 3000;
    const QByteArray body = buildMatchRequestParams(&text, options.minParagraphs).toUtf8();
    if (body.isEmpty())
        return false;
    QNetworkRequest request(getDomainUrlWithPath("pomraapiquarx", "/proxy/biz/api/recognition/split_text_diagram"));
    request.setRawHeader("X-Requested-With", "XMLHttpRequest");
    request.setRawHeader("Content-Type", "application/json; charset=utf8");
    if (!options.requestId.isEmpty())
        request.setRawHeader("X-Request-Id", options.requestId);
    setZqClientHeaders(request, "split_txt_diagram");
    auto* access = new KCommonHttpAccess(network.post(request, body), QString(), timeoutMs);
    // The access object belongs to the asker, and the connection ends with the asker too. If the
    // asker goes first, done isn't called.
    access->setParent(asker);
    QObject::connect(access, &KCommonHttpAccess::done, asker, [access, done] {
        access->deleteLater();
        const QJsonDocument reply = QJsonDocument::fromJson(access->rawResult());
        const QJsonObject reading = reply["data"].toObject();
        // The code must be the string "2000", as a number would read as empty. A reply that is no
        // JSON fails here as well.
        const bool ok = !access->isTimeout() && !access->isNetworkError() && reply["code"].toString() == "2000" &&
                        reading.contains("shapes");
        done(ok ? "ok" : access->isTimeout() ? "timeout" : "fail", ok ? reading : QJsonObject());
    });
    access->go();
    return true;
}
