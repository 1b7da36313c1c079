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

namespace infocollect
{
inline bool isEnabled(bool = false)
{
    return false;
}
} // namespace infocollect

namespace product
{
inline bool isDisableGlobalInfocollect(bool = false)
{
    return true;
}
} // namespace product

namespace serverinfo
{
inline QString infoCollectSvr()
{
    return {};
}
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
