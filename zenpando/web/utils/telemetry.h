// Events that features report, and the times that their steps take.
#pragma once

#include <QHash>
#include <QMap>
#include <QString>

#include <initializer_list>
#include <utility>

using EventArgs = QHash<QString, QString>;

// The module's version is added to the arguments and stays there.
void postTelemetryEvent(const QString& name, EventArgs& args);
void postEventWithPluginVersion(const QString& name);
EventArgs& withPluginVersion(EventArgs& args);

// Pairs without a value are left out.
EventArgs makeEventArgs(std::initializer_list<std::pair<QString, QString>> pairs);

struct DurationEntry {
    qint64 start = 0; // ms since the epoch; 0 while the step is not being timed
    qint64 total = 0; // ms
};
using DurationMap = QMap<QString, DurationEntry>;

enum class DurationChange { Add, Subtract, Start, Reset };
// A step that is not there yet begins with the value as its total, whatever the change.
void updateDuration(DurationMap& durations, const QString& step, DurationChange change, qint64 ms = 0);
void addDuration(DurationMap& durations, const QString& step, qint64 ms);
void durationsToText(const DurationMap& durations, QMap<QString, QString>& texts); // the totals

// Times a step while it lives. Of several for one step the first to end counts. A null map: does nothing.
class ScopedDurationTimer
{
public:
    ScopedDurationTimer(DurationMap* durations, const QString& step);
    ~ScopedDurationTimer();
    ScopedDurationTimer(const ScopedDurationTimer&) = delete;
    ScopedDurationTimer& operator=(const ScopedDurationTimer&) = delete;

    void update(DurationChange change, qint64 ms = 0);

private:
    DurationMap* m_durations;
    QString m_step;
};
