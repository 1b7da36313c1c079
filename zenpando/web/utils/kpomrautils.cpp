#include "zenpando/web/utils/kpomrautils.h"

#include "host/addons/kpluginmanager.h"
#include "host/runtime/addresses.h"
#include "host/runtime/folders.h"
#include "host/runtime/kdcinfoc.h"
#include "host/runtime/localpaths.h"
#include "host/runtime/settings.h"
#include "host/shell/kxapplication.h"
#include "host/shell/widgets/kskin.h"
#include "zenpando/core/moduleresources.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/web/utils/local_folders.h"
#include "zenpando/web/utils/service_urls.h"
#include "zenpando/web/utils/signing.h"

#include <QDateTime>
#include <QDir>
#include <QFileInfo>
#include <QJsonDocument>
#include <QRandomGenerator>
#include <QScreen>
#include <QWidget>
#include <QWindow>

namespace
{
constexpr qint64 LargestHashedFile = 5 * 1024 * 1024;
constexpr double StandardDpi = 96.0;

const QString mirrorMark = QStringLiteral("ababab_kpomra_kdc_all_event_efefef");

QString commonIni(const QString& group)
{
    return QStringLiteral("%1/%2/common.ini").arg(ovrt::dirs::zavuriData(), group);
}

// Of the first widget up from here that has a window of its own.
const QScreen* screenOf(const QWidget* widget)
{
    while (widget && !widget->windowHandle())
        widget = widget->parentWidget();
    return widget ? widget->windowHandle()->screen() : nullptr;
}
} // namespace

namespace KPomraUtils
{
QString getDomainUrl(const QString& key)
{
    if (key == QLatin1String("client-mall"))
        return getDomainUrlWithPath(QStringLiteral("pomraapiquarx"), QStringLiteral("/proxy/client-mall"));
    return getDomainUrlWithPath(key, {});
}

QString makeRmspValue(const QString& moduleTag)
{
    return QStringLiteral("pc_%1_app_%2_%3_%4")
        .arg(moduleTag, KDcInfoCDetail::getVersion(), KDcInfoCDetail::getMC(), KDcInfoCDetail::getHdid());
}

QString generateTraceId()
{
    QStringList parts{QString::number(QRandomGenerator::global()->bounded(1000000)), KDcInfoCDetail::getHdid()};
    if (const KPomraAccount* user = getPomraAccount())
        parts.append(user->userId());
    parts.append(QString::number(QDateTime::currentMSecsSinceEpoch()));
    return QString::fromLatin1(md5Hex(parts.join(QLatin1Char('_')).toUtf8()));
}

QString getMemberIdentity()
{
    const KPomraAccount* user = getPomraAccount();
    return user ? QStringList(user->memberships().keys()).join(QLatin1Char('#')) : QString();
}

bool isInAbTestGroup(bool withDate)
{
    QString text = KDcInfoCDetail::getHdid();
    if (withDate)
        text += QDate::currentDate().toString(QStringLiteral("yyyy-MM-dd"));
    return md5Hex(text.toUtf8()).right(2).toInt(nullptr, 16) < 128;
}

QByteArray variantToJson(const QVariant& value)
{
    return QJsonDocument::fromVariant(value).toJson(QJsonDocument::Compact);
}

QColor commonThemePaletteColor(const QString& entry, const QColor& otherwise)
{
    return KDrawHelper::getColorFromTheme(QStringLiteral("CommonThemePalette"), entry, otherwise, true);
}

bool isDarkSkin()
{
    return KDrawHelper::getHintFromTheme(QStringLiteral("PomraBaseConfig"), QStringLiteral("is-dark-skin")) != 0;
}

bool isPandoApp()
{
    return isHostApp("pando");
}

bool isQuarxApp()
{
    return isHostApp("quarx");
}

QString normalizeCookieDomain(const QString& urlOrDomain)
{
    const QString host = ovolite::getDomainFromUrl(urlOrDomain);
    if (!host.isEmpty())
        return host;
    return urlOrDomain.startsWith(QLatin1Char('.')) ? urlOrDomain.mid(1) : urlOrDomain;
}

QString localStorageDbPath(const QString& folder)
{
    const QString name = folder.isEmpty() ? QStringLiteral("KPomraCommon") : folder;
    if (!LocalPaths::plainName(name))
        return {};
    const QString path = ovrt::dirs::zavuriData() + QLatin1Char('/') + name;
    QDir().mkpath(path);
    return path + QStringLiteral("/localstorage.db");
}

QString readCommonSetting(const QString& group, const QString& key, bool fromIni)
{
    if (!LocalPaths::plainName(group))
        return {};
    if (fromIni)
        return QSettings(commonIni(group), QSettings::IniFormat).value(key).toString();
    ovrt::KPluginsSettings settings;
    settings.beginGroup(group);
    return settings.value(key).toString();
}

void writeCommonSetting(const QString& group, const QString& key, const QString& value, bool toIni)
{
    if (!LocalPaths::plainName(group))
        return;
    if (toIni) {
        QSettings(commonIni(group), QSettings::IniFormat).setValue(key, value);
        return;
    }
    ovrt::KPluginsSettings settings;
    settings.beginGroup(group);
    settings.setValue(key, value);
}

bool fileMd5IfSmall(const QString& path, QString& md5)
{
    if (QFileInfo(path).size() > LargestHashedFile)
        return false;
    md5 = fileMd5(path);
    return true;
}

QVariantMap screenInfo(const QWidget* widget)
{
    const QScreen* screen = screenOf(widget);
    if (!screen)
        return {};
    return {{QStringLiteral("dpi"), screen->logicalDotsPerInch() / StandardDpi},
            {QStringLiteral("width"), screen->availableGeometry().width()},
            {QStringLiteral("height"), screen->availableGeometry().height()}};
}

bool addSkinSubPackage(const QString& name, const QString& path, const QString& extra)
{
    KSkin* skin = kxApp ? kxApp->skin() : nullptr;
    return skin && skin->addSubPackage(name, path, extra);
}

void registerLocalUrlConfig(const QString& plugin)
{
    KLocalUrlConfigMgr* addresses = ovolite::GetLocalUrlConfigMgr();
    const KPluginManager* plugins = KPluginManager::getInstance();
    const QString folder = plugins ? plugins->getPluginResourcePath(plugin) : QString();
    if (addresses && !folder.isEmpty()) // else the root of the disk would be registered
        addresses->registerFolder(plugin, folder + QLatin1Char('/'));
}

void postCommonEvent(const QString& name, QHash<QString, QString> values)
{
    KDcInfoC* collector = KDcInfoC::instance();
    if (!collector)
        return;
    QString& component = values[QStringLiteral("component")];
    if (component.isEmpty())
        component = QCoreApplication::applicationName().toLower();
    collector->postGeneralEvent(name, values);

    if (values.value(mirrorMark) != QLatin1String("1"))
        return;
    values.insert(QStringLiteral("sub_event_id"), name);
    collector->postGeneralEvent(QStringLiteral("pomra_commonality_data_pomrasvr"), values);
}
} // namespace KPomraUtils

QString colorToHexRgb(const QColor& color)
{
    return color.name(QColor::HexRgb);
}

void ZenPandoManager::addSkinPackage()
{
    KPomraUtils::addSkinSubPackage(QStringLiteral("zenpando"), getModuleResourceDir() + QStringLiteral("/mui/ovuip"));
}
