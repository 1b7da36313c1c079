// Leaves what was recognised in an adapter's current slide with the service, which answers a key for it.
#pragma once

#include "zenpando/online/requests/kxrunnerbase.h"

#include <QSharedPointer>

class KxSmartBeautifyAdapter;

class KxMemRecognizeRunner : public KxRunnerBase
{
    Q_OBJECT

public:
    explicit KxMemRecognizeRunner(KxSmartBeautifyAdapter& owner); // hears the end, until this is disconnected

    void start(const QSharedPointer<QNetworkAccessManager>& network, const QString& requestId);
    void finishWith(const QString& structureKey); // one that is known already; the owner isn't told
    bool isFinished() const { return m_isFinished; }
    QString structureKey() const { return m_structureKey; } // empty after a failure

private:
    void _onDone(BEAUTIFYDOCUMENT::RunnerResult result, const QJsonDocument& answer);

    KxSmartBeautifyAdapter& m_owner;
    QSharedPointer<QNetworkAccessManager> m_network;
    qint64 m_slideKey = 0;
    QString m_structureKey;
    bool m_isFinished = false;
};
