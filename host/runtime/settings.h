// The user's stored settings. All stores are files in "settings" of the user's data folder; what is written reaches
// the disk with the next turn of the event loop and when the object goes. A damaged file is set aside.
#pragma once

#include "host/base/result.h"

#include <QSettings>
#include <QString>
#include <QVariant>

#include <memory>

namespace ovrt
{
// Settings of the add-ons, in nested groups.
class KPluginsSettings : public QSettings
{
public:
    KPluginsSettings();
};

// Settings of the application itself.
class KApplicationSettingsSettings : public QSettings
{
public:
    KApplicationSettingsSettings();
};

// What the programs of one user share.
class KUWPCommonSettings : public QSettings
{
public:
    KUWPCommonSettings();
};
} // namespace ovrt

using ZEVPluginsSettings = ovrt::KPluginsSettings;
using KSettings = ovrt::KApplicationSettingsSettings;

// Named values of the application below a root; only root 3, the user's, exists.
class KHostRegistry
{
public:
    QString value(const QString& name) const;
    void setValue(const QString& name, const QVariant& value);
};

std::unique_ptr<KHostRegistry> _ovo_CreateRegistry(int root); // null for any other root
// E_FAIL, and the value untouched, when the name is absent or its value no number.
HRESULT _ovo_RegQueryValue(int root, const QString& name, QString& value);
HRESULT _ovo_RegQueryValueI(int root, const QString& name, int& value);

// Moves a file that cannot be read out of the way, as "(name).damaged", so that a new one can take its place.
void setAsideDamagedFile(const QString& path);
