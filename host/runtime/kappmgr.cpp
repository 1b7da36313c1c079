#include "host/runtime/kappmgr.h"

#include "host/runtime/folders.h"
#include "host/runtime/jsonhelper.h"
#include "host/runtime/runtime.h"

#include <QDir>
#include <QFile>

QString KAppContext::switchMapToString(const QVariantMap& parameters)
{
    return JsonHelper::variantMapSerialize(parameters);
}

bool KAppObj::isAvailable() const
{
    return m_manifest.value(QLatin1String("available")).toBool(true);
}

QVariant KAppObj::value(const char* key, const QVariant& defaultValue) const
{
    const QJsonValue value = m_manifest.value(QLatin1String(key));
    return value.isUndefined() ? defaultValue : value.toVariant();
}

QString KAppObj::text(const char* key, const QString& defaultValue) const
{
    return m_manifest.value(QLatin1String(key)).toString(defaultValue);
}

bool KAppRunner::run(const QString& appId, const std::shared_ptr<KAppContext>& context, const QString&, int)
{
    KAppMgr* manager = KAppMgr::instance();
    const KAppObj* application = manager ? manager->getApp(appId) : nullptr;
    return application && application->isAvailable() && m_start && m_start(*application, context);
}

KAppMgr* KAppMgr::instance()
{
    Runtime* runtime = Runtime::instance();
    if (!runtime)
        return nullptr;
    return runtime->service<KAppMgr>(
        [] { return std::make_unique<KAppMgr>(ovrt::dirs::frameworks() + QStringLiteral("/apps")); });
}

KAppMgr::KAppMgr(const QString& manifests)
{
    const QDir folder(manifests);
    for (const QString& name : folder.entryList({QStringLiteral("*.json")}, QDir::Files)) {
        QFile file(folder.filePath(name));
        if (!file.open(QIODevice::ReadOnly))
            continue;
        const KAppObj application(JsonHelper::convertByteArrayToQJson(file.readAll()));
        if (!application.id().isEmpty())
            m_applications.emplace(application.id(), application);
    }
}

const KAppObj* KAppMgr::getApp(const QString& appId) const
{
    const auto found = m_applications.find(appId);
    return found == m_applications.end() ? nullptr : &found->second;
}
