/*
 * Answers each lookup from the process-wide HostConfig and holds no addresses of its own.
 */
#include "host/runtime/kdomainmgr.h"

#include "host/runtime/hostconfig.h"

KDomainMgr* KDomainMgr::instance()
{
    static KDomainMgr manager;
    return &manager;
}

QString KDomainMgr::getDomainUrl(const QString& key) const
{
    return HostConfig::instance().domain(key);
}
