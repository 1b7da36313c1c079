/*
 * Opens the user's ini stores and looks a store over before its first use in a process. The
 * settings constructors pass a store's name to checkedFile(), which makes the folder, sets a
 * damaged file aside and returns the path for QSettings to open. The registry functions use
 * short-lived KSettings objects, so their values lie in the application's store under one prefix.
 */
#include "host/runtime/settings.h"

#include "host/runtime/folders.h"

#include <QFile>
#include <QFileInfo>
#include <QMutex>
#include <QSet>

namespace
{
constexpr int UserRoot = 3;
const QString registryGroup = QStringLiteral("registry/");

// A store is looked through once in a process before its first use.
QString checkedFile(const QString& name)
{
    static QMutex lock;
    static QSet<QString> checked;

    const QString folder = ovrt::dirs::zavuriData() + QStringLiteral("/settings");
    const QString path = folder + QLatin1Char('/') + name + QStringLiteral(".ini");
    const QMutexLocker guard(&lock);
    // If the folder has gone since the check, the path is checked again, which also makes the
    // folder anew.
    if (checked.contains(path) && QFileInfo::exists(folder))
        return path;
    checked.insert(path);
    makePrivateFolder(folder);

    QFile file(path);
    // Zero bytes count as damage even where QSettings reports no error. A file that does not exist
    // yet cannot be opened, so it counts as having none.
    const bool hasZeros = file.open(QIODevice::ReadOnly) && file.readAll().contains('\0');
    file.close();
    if (hasZeros || QSettings(path, QSettings::IniFormat).status() == QSettings::FormatError)
        setAsideDamagedFile(path);
    return path;
}

const QString applicationFile = QStringLiteral("application");
} // namespace

void setAsideDamagedFile(const QString& path)
{
    const QString aside = path + QStringLiteral(".damaged");
    // QFile::rename() does not replace an existing file, so an older damaged copy has to go first.
    QFile::remove(aside);
    QFile::rename(path, aside);
    qWarning("%s is damaged and was set aside", qUtf8Printable(path));
}

ovrt::KPluginsSettings::KPluginsSettings()
    : QSettings(checkedFile(QStringLiteral("plugins")), QSettings::IniFormat)
{
}

ovrt::KApplicationSettingsSettings::KApplicationSettingsSettings()
    : QSettings(checkedFile(applicationFile), QSettings::IniFormat)
{
}

ovrt::KUWPCommonSettings::KUWPCommonSettings()
    : QSettings(checkedFile(applicationFile), QSettings::IniFormat)
{
    // The group stays open: a key "a" is stored as "common/a" in the same file that KSettings
    // uses.
    beginGroup(QStringLiteral("common"));
}

QString KHostRegistry::value(const QString& name) const
{
    return KSettings().value(registryGroup + name).toString();
}

void KHostRegistry::setValue(const QString& name, const QVariant& value)
{
    KSettings().setValue(registryGroup + name, value);
}

std::unique_ptr<KHostRegistry> _ovo_CreateRegistry(int root)
{
    return root == UserRoot ? std::make_unique<KHostRegistry>() : nullptr;
}

HRESULT _ovo_RegQueryValue(int root, const QString& name, QString& value)
{
    const KSettings settings;
    if (root != UserRoot || !settings.contains(registryGroup + name))
        return E_FAIL;
    value = settings.value(registryGroup + name).toString();
    return S_OK;
}

HRESULT _ovo_RegQueryValueI(int root, const QString& name, int& value)
{
    QString text;
    if (failed(_ovo_RegQueryValue(root, name, text)))
        return E_FAIL;
    bool isNumber = false;
    // "12" gives 12, while "", "12a" and a number beyond the range of int fail before the caller's
    // value is touched.
    const int number = text.toInt(&isNumber);
    if (!isNumber)
        return E_FAIL;
    value = number;
    return S_OK;
}
