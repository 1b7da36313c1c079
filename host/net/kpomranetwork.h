#pragma once

#include "host/net/downloadfailinfo.h"

#include <QObject>
#include <QStringList>
#include <QVariantMap>

#include <functional>
#include <map>

class KCommonHttpAccess;
class NetworkManager;

// Requests of the template service. Each ends with exactly one of its two callbacks, on the UI thread and never before
// the call has returned; after `cancel`, or when this object goes, with neither.
class KPomraNetWork : public QObject
{
    Q_OBJECT
public:
    enum Method { Get = 1, Post = 2, Delete = 4 };

    using Success = std::function<void(const QByteArray& body)>;
    using Failure = std::function<void(const ovpomraresnetwork::DownloadFailInfo& reason)>;
    using Lines = std::function<void(const QStringList& lines)>; // whole ones
    using Progress = std::function<void(double)>; // 0 to 1
    using Done = std::function<void(bool)>;
    using PluginLoader = std::function<void(const QString& name, Done done, Progress progress)>;

    static KPomraNetWork* instance(); // null when no Runtime runs

    explicit KPomraNetWork(QObject* parent = nullptr);
    ~KPomraNetWork() override;

    // Options: "header", a map; "data", bytes or text that leave as they are. Module name and version identify the
    // caller. The last two values have no effect. Answers a handle for `cancel`, never 0.
    int request(const QString& url, const QVariantMap& options, int method, const QString& module,
                const QString& version, Success success, Failure failure, int ms, int = 0, bool = true);
    int post(const QString& url, const QVariantMap& options, int method, const QString& module, const QString& version,
             Success success, Failure failure, int ms, int = 0, bool = true)
    {
        return request(url, options, method, module, version, std::move(success), std::move(failure), ms);
    }
    // The same for an answer that is told line by line while it arrives; the body that ends it is empty. The time counts
    // anew with each line.
    int stream(const QString& url, const QVariantMap& options, int method, const QString& module,
               const QString& version, Lines lines, Success success, Failure failure, int ms);
    void cancel(int handle);

    // Makes an add-on ready: done once, and no progress after it. A name that nobody knows ends with false.
    void preparePlugin(const QString& name, Done done, Progress progress);
    // Set by the part of the host that loads add-ons.
    void setPluginLoader(PluginLoader loader) { m_loader = std::move(loader); }

private:
    int start(const QString& url, const QVariantMap& options, int method, const Lines& lines, const Success& success,
              const Failure& failure, int ms);

    NetworkManager* m_network;
    std::map<int, KCommonHttpAccess*> m_requests;
    int m_lastHandle = 0;
    PluginLoader m_loader;
};
