// Usage events and who sends them.
#pragma once

#include "host/base/result.h"

#include <QHash>
#include <QMap>
#include <QString>

#include <functional>

// Events are written to a local file, one JSON object a line. They leave the machine only where a server for them
// is configured, and none is. Any thread may post.
class KDcInfoC
{
public:
    static KDcInfoC* instance();

    // The numbers and the flag after the fields have no effect.
    void postGeneralEvent(const QString& name, const QMap<QString, QString>& fields, int = 0, int = 0, int = 1,
                          bool = true);
    void postGeneralEvent(const QString& name, const QHash<QString, QString>& fields, int = 0, int = 0, int = 1,
                          bool = true);

    using Sink = std::function<void(const QString& name, const QMap<QString, QString>& fields)>;
    void setSink(Sink sink); // for tests; empty takes it away
};

// Identifiers are random texts, made once for each user and kept in the settings.
class KDcInfoCDetail
{
public:
    static QString getVersion();
    static QString getMC(); // the distribution channel
    static QString getHdid();
    static QString getGuid(); // in braces, with dashes
    static QString getUuid();
    static bool isFirebasePlatform() { return false; }
};

// 1 version, 2 channel, 4 GUID, 5 hdid, 6 uuid, 8 device; E_INVALIDARG for others.
HRESULT _ovo_GetCollectDetail(int kind, QString& value);

namespace ovolite
{
QString deviceID();
}
