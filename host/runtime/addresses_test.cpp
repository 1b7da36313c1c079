#include "host/runtime/addresses.h"

#include "host/runtime/hostconfig.h"
#include "host/runtime/localpaths.h"
#include "host/testing/testruntime.h"

#include <QDir>
#include <QFile>

#include <gtest/gtest.h>

namespace
{
struct AddressCase {
    const char* url;
    bool mayBeOpened;
    bool mayBeAsked;
};
} // namespace

TEST(Addresses, openedAndAsked)
{
    TestRuntime runtime;
    HostConfig::instance().setStandInAddress("http://127.0.0.1:4000");
    const AddressCase cases[] = {
        {"https://example.com/a?b=c", true, true},
        {"HTTPS://EXAMPLE.COM", true, true},
        {"http://example.com", true, false},
        {"http://127.0.0.1:4000/x", true, true},
        {"http://[::1]:4000", true, true},
        {"http://localhost:4000", true, true},
        {"http://a.localhost:4000/key", true, true},
        {"http://127.0.0.1:4001", true, false},
        {"http://127.0.0.1", true, false},
        {"http://localhost.example:4000", true, false},
        {"file:///etc/passwd", false, false},
        {"javascript:alert(1)", false, false},
        {"ftp://example.com", false, false},
        {"https://user@example.com", false, false},
        {"https://user:word@example.com", false, false},
        {"https://example.com/\r\nHost: other", false, false},
        {"https://example.com/\nx", false, false},
        {"https:///path", false, false},
        {"example.com", false, false},
        {"", false, false},
    };
    for (const AddressCase& each : cases) {
        EXPECT_EQ(ovrt::ovsafe::KProcess::checkUrl(each.url), each.mayBeOpened) << each.url;
        EXPECT_EQ(secureUrl(QString(each.url)), each.mayBeAsked) << each.url;
    }
    EXPECT_TRUE(ovrt::ovsafe::KProcess::checkUrl("https://example.com/" + QString(4076, 'a')));
    EXPECT_FALSE(ovrt::ovsafe::KProcess::checkUrl("https://example.com/" + QString(4077, 'a')));
}

TEST(Addresses, onlyPagesOfTheAddonAreTrusted)
{
    TestRuntime runtime;
    const QString resources = runtime.install("frameworks/addons/zenpando/1.0.0.2");
    writeFile(resources + "/mui/page.html", "");
    writeFile(runtime.install("frameworks/addons/other/page.html"), "");
    HostConfig& config = HostConfig::instance();
    config.set(HostConfig::Section::Domains, "pomraclientweb", "http://localhost:4000/web");

    EXPECT_TRUE(isModulePage(QUrl::fromLocalFile(resources + "/mui/page.html")));
    EXPECT_TRUE(isModulePage(QUrl("qrc:/web/a.html")));
    EXPECT_TRUE(isModulePage(QUrl("http://localhost:4000/any/page?x#y")));

    EXPECT_FALSE(isModulePage(QUrl::fromLocalFile(resources + "/../../other/page.html")));
    EXPECT_FALSE(isModulePage(QUrl("qrc:/web/../secret.html")));
    EXPECT_FALSE(isModulePage(QUrl("qrc:/other.html")));
    EXPECT_FALSE(isModulePage(QUrl("http://localhost:4001/any")));
    EXPECT_FALSE(isModulePage(QUrl("https://localhost:4000/any")));
    EXPECT_FALSE(isModulePage(QUrl("https://example.com/web/")));

    // A page server in clear text elsewhere is no page server.
    config.set(HostConfig::Section::Domains, "pomraclientweb", "http://example.com");
    EXPECT_FALSE(isModulePage(QUrl("http://example.com/a")));
    config.set(HostConfig::Section::Domains, "pomraclientweb", "");
    EXPECT_FALSE(isModulePage(QUrl("")));
    EXPECT_FALSE(isModulePage(QUrl("http:///a")));
}

TEST(Addresses, theHostNameOfAnAddress)
{
    EXPECT_EQ(ovolite::getDomainFromUrl("https://www.example.com:8/a"), "www.example.com");
    EXPECT_EQ(ovolite::getDomainFromUrl(".example.com"), "");
    EXPECT_EQ(ovolite::getDomainFromUrl(""), "");
}

TEST(LocalPaths, plainFileNames)
{
    const QString longest(255, 'a');
    for (const QString& name : {QString("a.pptx"), QString("图片 1.png"), QString("..a"), longest})
        EXPECT_TRUE(LocalPaths::plainName(name)) << name.toStdString();
    for (const QString& name :
         {QString(), QString("."), QString(".."), QString("a/b"), QString("a\\b"), QString("a\nb"),
          QString("a") + QChar(0) + "b", longest + "a", QString(86, QChar(0x56fe))})
        EXPECT_FALSE(LocalPaths::plainName(name)) << name.toStdString();
}

TEST(LocalPaths, insideFollowsLinks)
{
    QTemporaryDir temporary;
    const QString folder = temporary.filePath("folder");
    writeFile(folder + "/sub/a.txt", "");
    writeFile(temporary.filePath("other/b.txt"), "");
    writeFile(temporary.filePath("folder2/c.txt"), "");
    QFile::link(temporary.filePath("other"), folder + "/out");
    QFile::link(temporary.filePath("nothing yet"), folder + "/dangling");
    QFile::link(folder, temporary.filePath("link to folder"));

    for (const char* path : {"/sub/a.txt", "/sub", "/new/deep/x.txt", "/sub/../sub/a.txt"})
        EXPECT_TRUE(LocalPaths::inside(folder, folder + path)) << path;
    EXPECT_TRUE(LocalPaths::inside(temporary.filePath("link to folder"), folder + "/sub/a.txt"));
    for (const char* path : {"", "/", "/..", "/../other/b.txt", "/out/b.txt", "/out/new.txt", "/out/../b.txt",
                             "/dangling", "/dangling/x", "2/c.txt", "/new/../../other/b.txt"})
        EXPECT_FALSE(LocalPaths::inside(folder, folder + path)) << path;
    EXPECT_FALSE(LocalPaths::inside("", folder));
}
