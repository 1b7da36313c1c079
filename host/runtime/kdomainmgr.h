#pragma once

#include <QString>

// The base addresses of the online services by domain key.
class KDomainMgr
{
public:
    static KDomainMgr* instance();
    QString getDomainUrl(const QString& key) const; // empty when none is configured
};
