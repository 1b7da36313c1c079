#pragma once

#include <QString>

// Named switches, each with an optional type. An absent one, or one that is no yes or no, answers the default.
class KicSettings
{
public:
    bool querySwitch(const QString& name, bool defaultValue) const;
    bool querySwitchWithType(const QString& name, const QString& type, bool defaultValue) const;
};

class KicWrapper
{
public:
    static KicWrapper* instance();
    KicSettings* settings() { return &m_settings; }

private:
    KicSettings m_settings;
};
