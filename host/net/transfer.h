// One running download or upload, and the line in which they wait. The tasks of the public classes stand before it.
#pragma once

#include "host/base/openwork.h"
#include "host/net/kdownloadparams.h"

#include <QCryptographicHash>
#include <QNetworkReply>
#include <QObject>
#include <QPointer>
#include <QSaveFile>

#include <map>
#include <memory>
#include <vector>

class NetworkManager;
class QFile;

class Transfer : public QObject
{
    Q_OBJECT
public:
    Transfer(const KDownloadParams& params, NetworkManager* network);
    ~Transfer() override;

    const KDownloadParams& params() const { return m_params; }
    QString target() const { return m_target; } // the file it writes, or empty
    bool canStartAgain() const { return m_params.operation() != KDownloadParams::Post; }

    void start();
    void interrupt(); // back to the beginning, without a word

    bool isDone() const { return m_isDone; }
    QByteArray body() const { return m_body; }
    const KDownloadErrorInfo& error() const { return m_error; }

signals:
    void started();
    void progress(qint64 total, qint64 done);
    void succeeded();
    void failed();
    void stopped(); // the library ends

private:
    void send(const QUrl& url, bool asGet);
    bool openFile();
    void receive();
    void finish();
    bool followRedirect(int status);
    bool tryAgain(int status);
    void complete();
    void fail(int code, const QString& message);

    KDownloadParams m_params;
    QPointer<NetworkManager> m_network;
    QString m_target;
    QPointer<QNetworkReply> m_reply;
    std::unique_ptr<QFile> m_upload;
    std::unique_ptr<QSaveFile> m_file;
    QCryptographicHash m_hash{QCryptographicHash::Md5};
    QByteArray m_body;
    qint64 m_received = 0;
    int m_redirects = 0;
    int m_triesLeft = 0;
    bool m_isDone = false;
    KDownloadErrorInfo m_error;
};

// Six at a time, the higher priority first. Of two for one file the second waits; when the first has succeeded and
// was the same download, its file serves both.
class TransferQueue : public QObject
{
    Q_OBJECT
public:
    static constexpr int AtOnce = 6;

    static TransferQueue* instance(); // null when no Runtime runs

    ~TransferQueue() override; // ends all of them as stopped

    void add(Transfer* transfer); // starts in a later turn
    void remove(Transfer* transfer);

private:
    void schedule();
    void startNext();
    void serveTwins();
    bool isTargetBusy(const Transfer& transfer) const;

    std::vector<Transfer*> m_waiting;
    std::vector<Transfer*> m_running;
    std::map<Transfer*, OpenWork> m_work;               // of both
    std::vector<std::pair<QString, KDownloadParams>> m_written; // files just written, and by which download
    bool m_isScheduled = false;
};
