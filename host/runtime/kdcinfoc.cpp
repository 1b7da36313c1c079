#include "host/runtime/kdcinfoc.h"

#include "host/runtime/folders.h"
#include "host/runtime/runtime.h"
#include "host/runtime/settings.h"

#include <QDateTime>
#include <QFile>
#include <QFileInfo>
#include <QJsonDocument>
#include <QJsonObject>
#include <QUuid>

#include <mutex>

namespace
{
constexpr qint64 LargestFile = 8 * 1024 * 1024;

struct Events {
    std::recursive_mutex lock;
    KDcInfoC::Sink sink;
};

Events& events()
{
    static Events* const events = new Events;
    return *events;
}

// Whole tables of the user's, and what was found in them. No file beside the document needs them.
bool holdsContent(const QString& field)
{
    return field == QLatin1String("ai_request_info") || field == QLatin1String("content_detail");
}

void append(const QByteArray& line)
{
    const QString folder = ovrt::dirs::zavuriData() + QStringLiteral("/events");
    const QString path = folder + QStringLiteral("/events.jsonl");
    if (!QFileInfo::exists(folder))
        makePrivateFolder(folder);
    if (QFileInfo(path).size() > LargestFile) {
        QFile::remove(path + QStringLiteral(".old"));
        QFile::rename(path, path + QStringLiteral(".old"));
    }
    QFile file(path);
    if (file.open(QIODevice::Append))
        file.write(line);
}

QString identifier(const QString& name, QUuid::StringFormat format)
{
    static std::mutex lock;
    const std::lock_guard guard(lock);
    KHostRegistry registry;
    QString value = registry.value(name);
    if (value.isEmpty()) {
        value = QUuid::createUuid().toString(format);
        registry.setValue(name, value);
    }
    return value;
}
} // namespace

KDcInfoC* KDcInfoC::instance()
{
    static KDcInfoC collector;
    return &collector;
}

void KDcInfoC::postGeneralEvent(const QString& name, const QMap<QString, QString>& fields, int, int, int, bool)
{
    QJsonObject event{{QStringLiteral("event"), name},
                      {QStringLiteral("time"), QDateTime::currentDateTimeUtc().toString(Qt::ISODateWithMs)}};
    QJsonObject values;
    for (auto it = fields.begin(); it != fields.end(); ++it)
        values.insert(it.key(), holdsContent(it.key()) ? QString() : it.value());
    event.insert(QStringLiteral("fields"), values);

    Events& own = events();
    const std::lock_guard lock(own.lock);
    if (Runtime::instance())
        append(QJsonDocument(event).toJson(QJsonDocument::Compact) + '\n');
    if (const Sink sink = own.sink)
        sink(name, fields);
}

void KDcInfoC::postGeneralEvent(const QString& name, const QHash<QString, QString>& fields, int, int, int, bool)
{
    QMap<QString, QString> sorted;
    for (auto it = fields.begin(); it != fields.end(); ++it)
        sorted.insert(it.key(), it.value());
    postGeneralEvent(name, sorted);
}

void KDcInfoC::setSink(Sink sink)
{
    const std::lock_guard lock(events().lock);
    events().sink = std::move(sink);
}

QString KDcInfoCDetail::getVersion()
{
    return QStringLiteral(PANDO_VERSION);
}

QString KDcInfoCDetail::getMC()
{
    return QStringLiteral("local");
}

QString KDcInfoCDetail::getHdid()
{
    return identifier(QStringLiteral("hdid"), QUuid::Id128);
}

QString KDcInfoCDetail::getGuid()
{
    return identifier(QStringLiteral("infoGUID"), QUuid::WithBraces);
}

QString KDcInfoCDetail::getUuid()
{
    return identifier(QStringLiteral("uuid"), QUuid::Id128);
}

QString ovolite::deviceID()
{
    return identifier(QStringLiteral("device"), QUuid::Id128);
}

HRESULT _ovo_GetCollectDetail(int kind, QString& value)
{
    switch (kind) {
    case 1:
        value = KDcInfoCDetail::getVersion();
        return S_OK;
    case 2:
        value = KDcInfoCDetail::getMC();
        return S_OK;
    case 4:
        value = KDcInfoCDetail::getGuid();
        return S_OK;
    case 5:
        value = KDcInfoCDetail::getHdid();
        return S_OK;
    case 6:
        value = KDcInfoCDetail::getUuid();
        return S_OK;
    case 8:
        value = ovolite::deviceID();
        return S_OK;
    default:
        return E_INVALIDARG;
    }
}
