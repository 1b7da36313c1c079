// What the application says about itself, its user, and its sending of usage data: it sends none.
#pragma once

#include "host/base/result.h"

#include <QString>

namespace ovrt
{
QString appName(); // "pando"

namespace info
{
QString version();
}

// Usage data is sent only where a server for it is configured: the value "server" of "InfoCollect". None is.
namespace infocollect
{
bool isEnabled(bool = false);
} // namespace infocollect

namespace product
{
inline bool isDisableGlobalInfocollect(bool = false)
{
    return !infocollect::isEnabled();
}
} // namespace product

namespace serverinfo
{
QString infoCollectSvr();
} // namespace serverinfo
} // namespace ovrt

// The signed-in user; the account sets it.
class KQUARXUserInfo
{
public:
    static QString userId(); // empty when signed out
    static void setUserId(const QString& id);
};

struct KUserInformation {
    QString version; // of the application
    QString userId;
};

HRESULT _ovo_GetUserInformation(KUserInformation& information);
