#include "host/net/standin.h"

#include "host/runtime/folders.h"
#include "host/runtime/hostconfig.h"
#include "host/runtime/jsonhelper.h"

#include <QCoreApplication>
#include <QElapsedTimer>

StandIn::StandIn()
{
    QObject::connect(&m_process, qOverload<int, QProcess::ExitStatus>(&QProcess::finished), &m_process,
                     [this] { onFinished(); });
}

StandIn::~StandIn()
{
    m_process.disconnect();
    HostConfig::instance().setStandInWaiter({});
    if (m_process.state() == QProcess::NotRunning)
        return;
    HostConfig::instance().setStandInAddress(QString());
    m_process.closeWriteChannel(); // asks it to end
    if (!m_process.waitForFinished(2000)) {
        m_process.kill();
        m_process.waitForFinished(1000);
    }
}

void StandIn::launch()
{
    if (m_process.state() != QProcess::NotRunning)
        return;
    m_address.clear();
    m_process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    m_process.start(
        QCoreApplication::applicationDirPath() + QStringLiteral("/pando-service"),
        {QStringLiteral("--data"), ovrt::dirs::zavuriData(), QStringLiteral("--port"), QString::number(m_port)});
    HostConfig::instance().setStandInWaiter([this] { start(); });
}

void StandIn::onFinished()
{
    if (m_address.isEmpty())
        return; // it never answered; who next asks for its address starts it anew
    HostConfig::instance().setStandInAddress(QString());
    launch();
}

bool StandIn::start()
{
    launch();
    if (!m_address.isEmpty())
        return true;

    QElapsedTimer timer;
    timer.start();
    while (!m_process.canReadLine()) {
        const int left = LongestStart - static_cast<int>(timer.elapsed());
        if (left <= 0 || !m_process.waitForReadyRead(left)) {
            qWarning("the local service does not start: %s", qUtf8Printable(m_process.errorString()));
            return false;
        }
    }
    m_port = JsonHelper::convertByteArrayToQJson(m_process.readLine()).value(QLatin1String("port")).toInt();
    if (m_port <= 0)
        return false;
    m_address = QStringLiteral("http://127.0.0.1:%1").arg(m_port);
    HostConfig::instance().setStandInAddress(m_address);
    return true;
}
