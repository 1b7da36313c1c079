#include "zenpando/web/utils/telemetry.h"

#include "host/runtime/kdcinfoc.h"
#include "zenpando/web/utils/service_urls.h"

#include <QDateTime>

void postTelemetryEvent(const QString& name, EventArgs& args)
{
    if (KDcInfoC* collector = KDcInfoC::instance())
        collector->postGeneralEvent(name, withPluginVersion(args));
}

void postEventWithPluginVersion(const QString& name)
{
    EventArgs args;
    postTelemetryEvent(name, args);
}

EventArgs& withPluginVersion(EventArgs& args)
{
    const QString version = getPluginVersion();
    if (!version.isEmpty())
        args.insert(QStringLiteral("plugin_version"), version);
    return args;
}

EventArgs makeEventArgs(std::initializer_list<std::pair<QString, QString>> pairs)
{
    EventArgs args;
    for (const auto& [name, value] : pairs)
        if (!value.isEmpty())
            args.insert(name, value);
    return args;
}

void updateDuration(DurationMap& durations, const QString& step, DurationChange change, qint64 ms)
{
    const auto entry = durations.find(step);
    if (entry == durations.end()) {
        durations.insert(step, {0, ms});
        return;
    }
    switch (change) {
    case DurationChange::Add:
        entry->total += ms;
        break;
    case DurationChange::Subtract:
        entry->total -= ms;
        break;
    case DurationChange::Start:
        entry->start = QDateTime::currentMSecsSinceEpoch();
        break;
    case DurationChange::Reset:
        *entry = {};
        break;
    }
}

void addDuration(DurationMap& durations, const QString& step, qint64 ms)
{
    updateDuration(durations, step, DurationChange::Add, ms);
}

void durationsToText(const DurationMap& durations, QMap<QString, QString>& texts)
{
    for (auto entry = durations.begin(); entry != durations.end(); ++entry)
        texts.insert(entry.key(), QString::number(entry->total));
}

ScopedDurationTimer::ScopedDurationTimer(DurationMap* durations, const QString& step)
    : m_durations(durations)
    , m_step(step)
{
    if (!durations)
        return;
    DurationEntry& entry = (*durations)[step];
    if (entry.start == 0)
        entry.start = QDateTime::currentMSecsSinceEpoch();
}

ScopedDurationTimer::~ScopedDurationTimer()
{
    if (!m_durations)
        return;
    const auto entry = m_durations->find(m_step);
    if (entry == m_durations->end() || entry->start == 0)
        return;
    entry->total += QDateTime::currentMSecsSinceEpoch() - entry->start;
    entry->start = 0;
}

void ScopedDurationTimer::update(DurationChange change, qint64 ms)
{
    if (m_durations)
        updateDuration(*m_durations, m_step, change, ms);
}
