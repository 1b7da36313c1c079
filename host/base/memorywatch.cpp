/*
 * Reads the memory report on a timer and signals when memory goes from enough to short. The state
 * of the last look decides whether a shortage is new; a report that can't be opened leaves that
 * state as it was.
 */
#include "host/base/memorywatch.h"

#include <QFile>
#include <QTimer>

#include <utility>

namespace
{
constexpr int Pause = 10000;       // ms
constexpr double LeastFree = 0.05; // share of all memory

// Kilobytes; 0 for a name that the report doesn't hold.
double amount(const QByteArray& report, const QByteArray& name)
{
    for (const QByteArray& line : report.split('\n'))
        if (line.startsWith(name + ':'))
            return line.mid(name.size() + 1).simplified().split(' ').first().toDouble();
    return 0;
}
} // namespace

MemoryWatch::MemoryWatch(QObject* parent, const QString& report)
    : QObject(parent)
    , m_report(report)
{
    auto* timer = new QTimer(this);
    connect(timer, &QTimer::timeout, this, &MemoryWatch::look);
    timer->start(Pause);
}

void MemoryWatch::look()
{
    QFile file(m_report);
    if (!file.open(QIODevice::ReadOnly))
        return;
    const QByteArray report = file.readAll();
    // Missing names count as 0, and 0 < 0 is false, so an empty report is not a shortage.
    const bool isShort = amount(report, "MemAvailable") < LeastFree * amount(report, "MemTotal");
    // The exchange stands first so that it runs at every look; behind `isShort` it would be
    // skipped when memory recovers, and later shortages would go untold.
    if (!std::exchange(m_wasShort, isShort) && isShort)
        emit memoryIsShort();
}
