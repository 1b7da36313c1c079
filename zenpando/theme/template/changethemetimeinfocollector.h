// How long the steps of one change took, and what it counted. All who take part share it; the event goes out when the
// last of them lets it go.
#pragma once

#include "zenpando/web/utils/telemetry.h"

namespace slide_theme
{

class ChangeThemeTimeInfoCollector
{
public:
    explicit ChangeThemeTimeInfoCollector(const QString& eventName);
    ~ChangeThemeTimeInfoCollector(); // posts nothing when nothing was recorded
    ChangeThemeTimeInfoCollector(const ChangeThemeTimeInfoCollector&) = delete;
    ChangeThemeTimeInfoCollector& operator=(const ChangeThemeTimeInfoCollector&) = delete;

    void setValue(const QString& name, int value);
    bool value(const QString& name, QString* text) const; // false, and the text as it was, unless it was set
    DurationMap& durations() { return m_durations; }

private:
    DurationMap m_durations;
    QString m_eventName;
    QMap<QString, QString> m_values;
};

} // namespace slide_theme
