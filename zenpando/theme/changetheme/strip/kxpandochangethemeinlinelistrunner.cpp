/*
 * Gets the themes for one position, from the kept answer if it is less than a day old, else from
 * the service. Both ways end in the same done signal with a reply of the same shape, so the
 * receiver need not know which it was. Only a successful reply with at least one theme is kept.
 */
#include "zenpando/theme/changetheme/strip/kxpandochangethemeinlinelistrunner.h"

#include "host/net/networkmanager.h"
#include "host/runtime/jsonhelper.h"
#include "host/runtime/kdcinfoc.h"
#include "zenpando/theme/changetheme/strip/theme_list_cache.h"
#include "zenpando/web/utils/service_urls.h"

#include <QDateTime>

using BEAUTIFYDOCUMENT::RunnerResult;

namespace
{

constexpr qint64 OneDay = 86400000; // ms
constexpr int Timeout = 10000;      // ms
constexpr int MostThemes = 25;

// The service's address may be another at the next start, so this stands for it in what is kept.
const QString BaseMark = QStringLiteral("{service}");

QString serviceUrl(const QString& path = {})
{
    return getDomainUrlWithPath(QStringLiteral("pomraapiquarx"), path);
}

} // namespace

KxPandoChangeThemeInlineListRunner::KxPandoChangeThemeInlineListRunner(const QString& position, QObject* parent)
    : KxRunnerBase(parent)
    , m_position(position)
{
}

// A missing key yields an empty array all the way down, so a reply of another shape counts as one
// without themes.
QJsonArray KxPandoChangeThemeInlineListRunner::itemsOf(const QJsonDocument& reply)
{
    return reply["result"] == QLatin1String("ok") ? reply["data"]["items"].toArray() : QJsonArray();
}

QJsonObject KxPandoChangeThemeInlineListRunner::keptData() const
{
    QString value, stamp;
    readThemeListCache(m_position, value, stamp);
    const QJsonObject data = JsonHelper::convertStringToQJson(value.replace(BaseMark, serviceUrl()));
    const qint64 now = QDateTime::currentMSecsSinceEpoch();
    const qint64 written = stamp.toLongLong();
    // The upper bound drops a stamp from the far future, left by a clock since set back, which
    // would otherwise stay fresh for long. An absent stamp reads as 0 and is too old. What fails
    // is removed.
    if (!data["items"].toArray().isEmpty() && written > now - OneDay && written < now + OneDay)
        return data;
    removeThemeListCache(m_position);
    return {};
}

void KxPandoChangeThemeInlineListRunner::start()
{
    // The signal comes before start returns, so receivers must connect first. Returning before the
    // connection below also keeps an old answer from being written again with a new stamp, which
    // would prolong its day without end.
    if (const QJsonObject data = keptData(); !data.isEmpty()) {
        emit done(RunnerResult::Success, QJsonDocument(QJsonObject{{"result", "ok"}, {"data", data}}));
        return;
    }
    connect(this, &KxRunnerBase::done, this, [this](RunnerResult result, const QJsonDocument& reply) {
        if (result != RunnerResult::Success || itemsOf(reply).isEmpty())
            return;
        // Only the data part is kept; the "ok" around it is put back on reading.
        writeThemeListCache(m_position,
                            JsonHelper::jsonSerialize(reply["data"].toObject()).replace(serviceUrl(), BaseMark),
                            QString::number(QDateTime::currentMSecsSinceEpoch()));
    });
    const QString hdid = KDcInfoCDetail::getHdid();
    const QString path = QStringLiteral("/deliver/meta/v1/rec?rmsp=pc_theme_web_%1_%2_%3")
                             .arg(KDcInfoCDetail::getVersion(), KDcInfoCDetail::getMC(), hdid);
    sendAsUser();
    init(QStringLiteral("changethemedesigntabtemplatelist"), new NetworkManager(this), serviceUrl(path), Timeout,
         QJsonObject{{"hdid", hdid}, {"limit", MostThemes}, {"offset", 0}, {"position", m_position}}, {});
}
