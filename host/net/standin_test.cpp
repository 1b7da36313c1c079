#include "host/net/standin.h"

#include "host/net/kcommonhttpaccess.h"
#include "host/net/networkmanager.h"
#include "host/runtime/hostconfig.h"
#include "host/runtime/kdomainmgr.h"
#include "host/testing/testruntime.h"

#include <gtest/gtest.h>

#include <csignal>

TEST(LocalService, startsAnswersAndSharesItsKeys)
{
    TestRuntime runtime;
    {
        StandIn service;
        service.launch();
        EXPECT_EQ(service.address(), "");
        const QString base = KDomainMgr::instance()->getDomainUrl("pomraapiquarx"); // waits
        ASSERT_NE(base, "");
        EXPECT_EQ(base, service.address());
        EXPECT_TRUE(service.start());
        EXPECT_EQ(HostConfig::instance().secret("aes").size(), 32);
        EXPECT_GT(HostConfig::instance().secret("rsa.page").size(), 300);

        NetworkManager manager;
        KCommonHttpAccess access(manager.get(QNetworkRequest(QUrl(base + "/standin/seen"))), {}, 5000);
        bool isDone = false;
        QObject::connect(&access, &KCommonHttpAccess::done, [&] { isDone = true; });
        access.go();
        ASSERT_TRUE(waitUntil([&] { return isDone; }));
        EXPECT_FALSE(access.isNetworkError());
    }
    EXPECT_EQ(KDomainMgr::instance()->getDomainUrl("pomraapiquarx"), "");
}

TEST(LocalService, comesBackAtItsAddressWhenItDies)
{
    TestRuntime runtime;
    StandIn service;
    ASSERT_TRUE(service.start());
    const QString address = service.address();
    EXPECT_LT(QUrl(address).port(), 32768); // others are given away while it is gone
    const qint64 first = service.processId();
    ::kill(static_cast<pid_t>(first), SIGKILL);
    ASSERT_TRUE(waitUntil([&] { return service.processId() != 0 && service.processId() != first; }));
    EXPECT_EQ(KDomainMgr::instance()->getDomainUrl("pomraapiquarx"), address);
}
