// Starts the local stand-in of the online services, which ends with this object or with the process. When it dies
// before, it is started again at the same address.
#pragma once

#include <QProcess>
#include <QString>

class StandIn
{
public:
    static constexpr int LongestStart = 20000; // ms; the first start makes keys

    StandIn();
    ~StandIn();
    StandIn(const StandIn&) = delete;
    StandIn& operator=(const StandIn&) = delete;

    // Starts the program and lets the application get on; who first asks for a service's address waits for it.
    void launch();
    // Waits until it answers and enters its address in the configuration. False when it cannot be started.
    bool start();
    qint64 processId() const { return m_process.processId(); }
    QString address() const { return m_address; } // empty when it does not run

private:
    void onFinished();

    QProcess m_process;
    QString m_address;
    int m_port = 0;
};
