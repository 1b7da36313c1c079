// Small helpers of the page layer. Each has a neutral answer where the application lacks something.
#pragma once

#include <QByteArray>
#include <QColor>
#include <QHash>
#include <QString>
#include <QVariantMap>

class QWidget;

namespace KPomraUtils
{
// The base address of a service; "client-mall" lies behind the template service.
QString getDomainUrl(const QString& key);

QString makeRmspValue(const QString& moduleTag); // who asks: "pc_(tag)_app_(version)_(channel)_(device)"
QString generateTraceId();                       // 32 hex digits
QString getMemberIdentity();                     // the user's memberships joined by "#"
bool isInAbTestGroup(bool withDate);             // half of all devices, always the same or anew each day

QByteArray variantToJson(const QVariant& value); // compact
QColor commonThemePaletteColor(const QString& entry, const QColor& otherwise = {});
bool isDarkSkin();
bool isPandoApp();
bool isQuarxApp();

QString normalizeCookieDomain(const QString& urlOrDomain);

// Below the user's data folder. Folders and groups are plain names; for others the answer is empty and nothing is
// written.
QString localStorageDbPath(const QString& folder); // no name: "KPomraCommon"
QString readCommonSetting(const QString& group, const QString& key, bool fromIni);
void writeCommonSetting(const QString& group, const QString& key, const QString& value, bool toIni);

// False, and the text untouched, above 5 MiB. The text is empty for a file that can't be read.
bool fileMd5IfSmall(const QString& path, QString& md5);

QVariantMap screenInfo(const QWidget* widget); // "dpi" (1.0 at 96), "width", "height"

bool addSkinSubPackage(const QString& name, const QString& path, const QString& extra = {});
void registerLocalUrlConfig(const QString& plugin); // pages may then name the add-on's resources

// "component" is the application unless the values name another. Marked events are posted under a common name, too.
void postCommonEvent(const QString& name, QHash<QString, QString> values);
} // namespace KPomraUtils

QString colorToHexRgb(const QColor& color); // "#rrggbb"
