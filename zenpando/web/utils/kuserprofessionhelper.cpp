#include "zenpando/web/utils/kuserprofessionhelper.h"

#include "host/net/kdownloadmgr.h"
#include "host/net/kdownloadtask.h"
#include "host/runtime/jsonhelper.h"
#include "host/runtime/kdcinfoc.h"
#include "host/runtime/settings.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/web/utils/kpomrautils.h"
#include "zenpando/web/utils/signing.h"

#include <QDateTime>
#include <QJsonArray>

namespace
{
constexpr qint64 Validity = 7 * 24 * 60 * 60 * 1000LL; // ms
constexpr qint64 RestAfterBadAnswer = 60 * 60 * 1000;  // ms
constexpr int QueryPriority = 2;

const QString settingsGroup = QStringLiteral("kuserprofession");
const QString timestampKey = QStringLiteral("timestamp");
const QString groupsKey = QStringLiteral("groups");
const QString tagKey = QStringLiteral("tag");
const QString md5Key = QStringLiteral("md5");

QString checksum(const QString& groups, const QString& tag, qint64 timestamp)
{
    return QString::fromLatin1(md5Hex((groups + tag + QString::number(timestamp)).toUtf8())).toUpper();
}

QString queryAddress()
{
    const QString device = JsonHelper::variantMapSerialize({{QStringLiteral("hdid"), KDcInfoCDetail::getHdid()}});
    const IKPomraBase* base = getPomraBase();
    return QStringLiteral(
               "%1/proxy/pomra/partner.php/api/startup/v2/pro_recommend/profession_v2?cv=tag_group&rmsp=%2&%3")
        .arg(KPomraUtils::getDomainUrl(QStringLiteral("pomraapiquarx")),
             QStringLiteral("pc_common_client_%1_%2_").arg(KDcInfoCDetail::getVersion(), KDcInfoCDetail::getMC()),
             base ? base->queryArgument(device) : QString());
}
} // namespace

KUserProfessionHelper* KUserProfessionHelper::instance()
{
    ZenPandoManager* module = ZenPandoManager::instance();
    return module ? module->service<KUserProfessionHelper>([] { return new KUserProfessionHelper; }) : nullptr;
}

KUserProfessionHelper::KUserProfessionHelper(QObject* parent)
    : QObject(parent)
{
}

KUserProfessionHelper::~KUserProfessionHelper() = default;

QString KUserProfessionHelper::professionText()
{
    loadProfession();
    return m_tag + QLatin1Char('_') + m_groups;
}

void KUserProfessionHelper::loadProfession()
{
    ovrt::KPluginsSettings settings;
    settings.beginGroup(settingsGroup);
    const qint64 timestamp = settings.value(timestampKey).toLongLong();
    const QStringList groups = settings.value(groupsKey).toStringList();
    const QString storedGroups = groups.size() == 1 ? groups.first() : QString();
    const QString storedTag = settings.value(tagKey).toString();

    m_groups.clear();
    const bool isFresh = timestamp + Validity >= QDateTime::currentMSecsSinceEpoch();
    if (!isFresh || settings.value(md5Key).toString() != checksum(storedGroups, storedTag, timestamp)) {
        queryProfession();
        return;
    }
    if (const IKPomraBase* base = getPomraBase()) {
        m_groups = base->restore(storedGroups);
        m_tag = base->restore(storedTag);
    }
}

void KUserProfessionHelper::queryProfession()
{
    const bool isResting = m_sinceBadAnswer.isValid() && !m_sinceBadAnswer.hasExpired(RestAfterBadAnswer);
    KDownloadMgr* downloads = KDownloadMgr::defaultInstance();
    if (m_query || isResting || !downloads)
        return;

    KDownloadParams params;
    params.setUrl(queryAddress());
    params.setOperation(KDownloadParams::Fetch);
    params.setPriority(QueryPriority);
    m_query = new KDownloadTask(this);
    m_query->attach(downloads->createTask(params), downloads);
    connect(m_query, &KDownloadTask::onSuccess, this, &KUserProfessionHelper::onQueryInfoSuccess);
    connect(m_query, &KDownloadTask::onError, this, &KUserProfessionHelper::onQueryInfoError);
    m_query->run();
}

// Only a good answer is kept: what is stored counts for days.
void KUserProfessionHelper::onQueryInfoSuccess(TASKID, const QString& text)
{
    releaseQuery();
    const QJsonObject answer = JsonHelper::convertStringToQJson(text);
    const QJsonObject data = answer.value(QLatin1String("data")).toObject();
    if (answer.value(QLatin1String("result")).toString() != QLatin1String("ok") || data.isEmpty()) {
        m_sinceBadAnswer.start();
        return;
    }
    m_sinceBadAnswer.invalidate();
    m_groups = data.value(QLatin1String("group")).toVariant().toStringList().join(QLatin1Char(';'));
    m_tag = data.value(QLatin1String("tag")).toString();
    store();
}

void KUserProfessionHelper::onQueryInfoError(TASKID, const KDownloadErrorInfo& error)
{
    releaseQuery();
    if (error.serverStatus != 0) // it was reached and refused
        m_sinceBadAnswer.start();
}

void KUserProfessionHelper::store()
{
    const IKPomraBase* base = getPomraBase();
    if (!base)
        return;
    const qint64 timestamp = QDateTime::currentMSecsSinceEpoch();
    const QString groups = base->protect(m_groups);
    const QString tag = base->protect(m_tag);
    ovrt::KPluginsSettings settings;
    settings.beginGroup(settingsGroup);
    settings.setValue(timestampKey, timestamp);
    settings.setValue(groupsKey, QStringList{groups});
    settings.setValue(tagKey, tag);
    settings.setValue(md5Key, checksum(groups, tag, timestamp));
}

void KUserProfessionHelper::releaseQuery()
{
    if (m_query)
        m_query->deleteLater();
    m_query.clear();
}
