// What a web address must be before anything is opened, sent or trusted.
#pragma once

#include <QString>
#include <QUrl>

namespace ovrt::ovsafe
{
class KProcess
{
public:
    // Before any address is opened: http or https, a host, no user name, no control characters, 4096 characters.
    static bool checkUrl(const QString& url);
};
} // namespace ovrt::ovsafe

// Before the host sends any request: passes `checkUrl` and is https, or http to this machine at a port that the
// configured domains name.
bool secureUrl(const QUrl& url);
bool secureUrl(const QString& url);

// Is this a page of the add-on, which may have its page API? One of its resource folder, of "qrc:/web/", or of the
// configured page server.
bool isModulePage(const QUrl& url);

// Does the host belong to a configured service? Login cookies and headers go nowhere else.
bool isServiceHost(const QUrl& url);

// "localhost", "*.localhost", 127.0.0.1 or ::1.
bool isThisMachine(const QString& host);

namespace ovolite
{
QString getDomainFromUrl(const QString& text); // the host name; empty for a text that is no address
}
