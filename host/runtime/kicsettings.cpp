/*
 * Looks switches up in the Switches section of HostConfig at each call. Only a JSON boolean counts
 * there: a 1 or a "true" in quotes answers the default.
 */
#include "host/runtime/kicsettings.h"

#include "host/runtime/hostconfig.h"

bool KicSettings::querySwitch(const QString& name, bool defaultValue) const
{
    return querySwitchWithType(name, QString(), defaultValue);
}

bool KicSettings::querySwitchWithType(const QString& name, const QString& type, bool defaultValue) const
{
    return HostConfig::instance().value(HostConfig::Section::Switches, type, name).toBool(defaultValue);
}

KicWrapper* KicWrapper::instance()
{
    static KicWrapper wrapper;
    return &wrapper;
}
