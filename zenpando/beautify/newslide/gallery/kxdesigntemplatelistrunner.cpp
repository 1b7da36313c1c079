/*
 * Gets the list of designs for a screen type, from local storage if a list at most a day old is
 * there, else from the service. Either way the answer leaves through done() in the same form, so
 * the receiver can't tell them apart. Good answers are stored on arrival, one list for each screen
 * type.
 */
#include "zenpando/beautify/newslide/gallery/kxdesigntemplatelistrunner.h"

#include "host/runtime/kxlocalstorage.h"
#include "zenpando/web/utils/local_folders.h"
#include "zenpando/web/utils/service_urls.h"

#include <QDateTime>

using BEAUTIFYDOCUMENT::RunnerResult;

namespace
{

constexpr qint64 oneDay = 86400000; // ms
constexpr int timeout = 10000;      // ms

// The service's address may be another at the next start, so this stands for it in what is kept.
const QString baseMark = QStringLiteral("{service}");

QString serviceUrl()
{
    return getDomainUrlWithPath(QStringLiteral("pomraapiquarx"), {});
}

// Screen type 2 gives "template_gallery_v4_2".
QString keyOf(int screenType)
{
    return QStringLiteral("template_gallery_v4_%1").arg(screenType);
}

// Empty when nothing usable is kept. A list that is too old or isn't a JSON array is deleted as
// well. A time that isn't a number reads as 0 and so counts as too old.
QJsonArray keptSlides(int screenType)
{
    QString value;
    QString time;
    if (!initWebLocalStorage() || !webLocalStorage()->webStorageGet(keyOf(screenType), value, time))
        return {};
    // Puts the service's present address back where keep() had left the mark.
    const QJsonDocument kept = QJsonDocument::fromJson(value.replace(baseMark, serviceUrl()).toUtf8());
    if (kept.isArray() && QDateTime::currentMSecsSinceEpoch() - time.toLongLong() <= oneDay)
        return kept.array();
    webLocalStorage()->webStorageDel(keyOf(screenType));
    return {};
}

// The time stored is that of the answer. Reading the list doesn't renew it, so it ends a day after
// it was fetched.
void keep(int screenType, const QJsonArray& slides)
{
    const QString text = QString::fromUtf8(QJsonDocument(slides).toJson(QJsonDocument::Compact));
    if (initWebLocalStorage())
        webLocalStorage()->webStorageAdd(keyOf(screenType), QString(text).replace(serviceUrl(), baseMark),
                                         QString::number(QDateTime::currentMSecsSinceEpoch()));
}

} // namespace

bool KxDesignTemplateListRunner::isGood(const QJsonDocument& reply)
{
    // A reply that isn't an object yields an undefined value here and so isn't good.
    return reply["result"] == QLatin1String("ok");
}

QJsonArray KxDesignTemplateListRunner::slidesOf(const QJsonDocument& reply)
{
    // Missing keys give an empty array, not an error.
    return reply["data"]["slides"].toArray();
}

// May emit done() before it returns, so receivers have to connect first. An empty kept list counts
// as none, and the service is asked.
void KxDesignTemplateListRunner::request(QNetworkAccessManager* network, int screenType, const QString& ratioText)
{
    if (const QJsonArray slides = keptSlides(screenType); !slides.isEmpty()) {
        emit done(RunnerResult::Success,
                  QJsonDocument(QJsonObject{{"result", "ok"}, {"data", QJsonObject{{"slides", slides}}}}));
        return;
    }
    // Connected after the return above, so a list from storage isn't stored again with a new time.
    connect(this, &KxRunnerBase::done, this, [screenType](RunnerResult result, const QJsonDocument& reply) {
        if (result == RunnerResult::Success && isGood(reply))
            keep(screenType, slidesOf(reply));
    });
    const QJsonObject body{{"appId", "quarx_pc"},
                           {"protocolVersion", "2.0"},
                           {"clientVersion", getClientVersion()},
                           {"page", 1},
                           {"pageNum", 24},
                           {"aspectRatio", ratioText},
                           {"aspectRatioAdapt", ratioText},
                           {"withMasterThumb", false},
                           {"withColorSchemes", false},
                           {"withSupporting", false},
                           {"withTags", true}};
    init(QStringLiteral("moredesign"), network, makeApiUrl(ApiPath::StyleTemplates, ApiProxy::Ai), timeout, body, {});
}
