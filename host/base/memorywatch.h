// Tells when the machine runs short of memory, once each time.
#pragma once

#include <QObject>
#include <QString>

class MemoryWatch : public QObject
{
    Q_OBJECT
public:
    // The report is a text like the kernel's own.
    explicit MemoryWatch(QObject* parent = nullptr, const QString& report = QStringLiteral("/proc/meminfo"));

    void look(); // happens by itself every ten seconds

signals:
    void memoryIsShort();

private:
    QString m_report;
    bool m_wasShort = false;
};
