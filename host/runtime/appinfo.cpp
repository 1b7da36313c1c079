/*
 * Answers what the program is called, which version it has, whether usage data is sent and who is
 * signed in. Only the user id is stored here: one process-wide record behind a mutex that reader
 * and writer both take, so threads may call them freely.
 */
#include "host/runtime/appinfo.h"

#include "host/runtime/configvalues.h"
#include "host/runtime/kdcinfoc.h"

#include <mutex>

namespace
{
struct User {
    std::mutex lock;
    QString id;
};

User& user()
{
    // Never deleted, so calls during the destruction of other statics still find a live mutex.
    static User* const user = new User;
    return *user;
}
} // namespace

QString ovrt::appName()
{
    return QStringLiteral("pando");
}

QString ovrt::info::version()
{
    return KDcInfoCDetail::getVersion();
}

bool ovrt::infocollect::isEnabled(bool)
{
    return !serverinfo::infoCollectSvr().isEmpty();
}

QString ovrt::serverinfo::infoCollectSvr()
{
    return ovcmc::value(QStringLiteral("InfoCollect"), QStringLiteral("server"));
}

QString KQUARXUserInfo::userId()
{
    const std::lock_guard lock(user().lock);
    return user().id;
}

void KQUARXUserInfo::setUserId(const QString& id)
{
    const std::lock_guard lock(user().lock);
    user().id = id;
}

HRESULT _ovo_GetUserInformation(KUserInformation& information)
{
    information = {ovrt::info::version(), KQUARXUserInfo::userId()};
    return S_OK;
}
