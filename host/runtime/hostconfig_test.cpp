#include "host/runtime/hostconfig.h"

#include "host/runtime/configvalues.h"
#include "host/runtime/kdomainmgr.h"
#include "host/runtime/kfpccomb.h"
#include "host/runtime/kicsettings.h"
#include "host/testing/testruntime.h"

#include <QFileInfo>

#include <gtest/gtest.h>

using Section = HostConfig::Section;

TEST(Config, aLaterLayerWinsByKey)
{
    TestRuntime runtime;
    writeFile(runtime.install("config.json"),
              R"({"values": {"PANDOBeautify": {"version": "a", "extra": "installed"}, "support": {"new": true}}})");
    writeFile(runtime.user("config.json"), R"({"values": {"PandoBeautify": {"version": "b"}}})");
    runtime.restart();

    EXPECT_EQ(ovrt::ovcmc::value("PANDOBeautify", "version"), "b");
    EXPECT_EQ(ovrt::ovcmc::value("pandobeautify", "extra"), "installed");
    EXPECT_TRUE(ovrt::ovcmc::support("BeautifyDocument")); // built in
    EXPECT_TRUE(ovrt::ovcmc::support("new"));

    HostConfig::instance().set(Section::Values, "PANDObeautify", "version", "c");
    EXPECT_EQ(ovrt::ovcmc::value("PANDOBeautify", "version"), "c");
    HostConfig::instance().reset();
    EXPECT_EQ(ovrt::ovcmc::value("PANDOBeautify", "version"), "b");
}

TEST(Config, absentAndUnfitValuesAnswerTheDefault)
{
    TestRuntime runtime;
    writeFile(runtime.user("config.json"), R"({
        "values": {"G": {"text": "yes", "number": 3}},
        "switches": {"": {"odd": "true"}, "type.a": {"off": false}},
        "items": {"7": {"n": 2, "t": "x", "b": true, "o": ["beautify"]}, "8": {}},
        "online": {"g": {"nothing": null}}})");
    runtime.restart();

    EXPECT_EQ(ovrt::ovcmc::value("no such group", "x"), "");
    EXPECT_EQ(ovrt::ovcmc::value("G", "number"), "3");
    bool ok = true;
    EXPECT_FALSE(ovrt::ovcmc::boolValue("G", "text", &ok));
    EXPECT_FALSE(ok);

    KicSettings& switches = *KicWrapper::instance()->settings();
    EXPECT_TRUE(switches.querySwitch("odd", true));
    EXPECT_FALSE(switches.querySwitch("odd", false));
    EXPECT_FALSE(switches.querySwitchWithType("off", "type.a", true));
    EXPECT_TRUE(switches.querySwitchWithType("off", "type.b", true));

    QVariant out = "kept";
    EXPECT_FALSE(ovrt::onlineparams::getParam_extra("pc_pando_beautify", "changeThemeOneClick", out));
    EXPECT_EQ(out, "kept");
    EXPECT_TRUE(ovrt::onlineparams::getParam_extra("g", "nothing", out));
    EXPECT_TRUE(out.isNull());

    const auto block = KFpccomb::getInstance()->getData(60, 7);
    ASSERT_TRUE(block);
    EXPECT_EQ(block->entries["n"].type, KFpccombEntry::Number);
    EXPECT_EQ(block->entries["t"].type, KFpccombEntry::Text);
    EXPECT_EQ(block->entries["b"].type, KFpccombEntry::YesNo);
    EXPECT_EQ(block->entries["o"].value.toStringList(), QStringList("beautify"));
    EXPECT_FALSE(KFpccomb::getInstance()->getData(8));
    EXPECT_FALSE(KFpccomb::getInstance()->getData(61, 7));
}

TEST(Config, aDamagedLayerIsLeftOut)
{
    TestRuntime runtime;
    writeFile(runtime.user("config.json"), R"({"values": )");
    runtime.restart();
    EXPECT_TRUE(ovrt::ovcmc::support("BeautifyDocument"));
}

TEST(Config, domainsNameTheStandInWhereNoServerIsGiven)
{
    TestRuntime runtime;
    const KDomainMgr& domains = *KDomainMgr::instance();
    EXPECT_EQ(domains.getDomainUrl("pomraapiquarx"), "");
    EXPECT_TRUE(HostConfig::instance().wantsStandIn());

    HostConfig::instance().setStandInAddress("http://127.0.0.1:4000");
    HostConfig::instance().set(Section::Domains, "aiquarx", "https://ai.example");
    EXPECT_EQ(domains.getDomainUrl("pomraapiquarx"), "http://127.0.0.1:4000");
    EXPECT_EQ(domains.getDomainUrl("aiquarx"), "https://ai.example");
    EXPECT_EQ(domains.getDomainUrl("personallocal"), "");
    EXPECT_EQ(domains.getDomainUrl(""), "");
}

namespace
{
class Watcher : public QObject
{
    Q_OBJECT
public:
    Q_INVOKABLE void onEntryControlUpdate(bool hide, const QString& key, const QString&)
    {
        heard += key + (hide ? "+" : "-");
    }
    QString heard;
};
} // namespace

TEST(Config, watchersHearOfTheirEntryWhileTheyLive)
{
    TestRuntime runtime;
    HostConfig& config = HostConfig::instance();
    auto watcher = std::make_unique<Watcher>();
    ovrt::oventrycontrol::addWatch("cmd/a", watcher.get(), "onEntryControlUpdate");

    config.set(Section::Entries, "cmd/b", true);
    config.set(Section::Entries, "cmd/a", false); // shown before and after
    config.set(Section::Entries, "cmd/a", true);
    EXPECT_TRUE(ovrt::oventrycontrol::isEntryNeedHide("cmd/a"));
    config.reset();
    EXPECT_EQ(watcher->heard, "cmd/a+cmd/a-");

    watcher.reset();
    config.set(Section::Entries, "cmd/a", true);
}

TEST(Config, pathsAreKeptForTheUser)
{
    TestRuntime runtime;
    const QString path = "vivezadavez/plugins/zenpando/autosavetemplate";
    EXPECT_EQ(ovrt::zev::value(path, 5), 5);
    EXPECT_TRUE(ovrt::zev::flushWrite(path, true));
    runtime.restart();
    EXPECT_EQ(ovrt::zev::flushRead(path, false), true);

    // Addresses for trying out pages lead to trusted pages only.
    const QString debug = "vivezadavez/plugins/zenpando/change_theme/debug_url";
    ovrt::zev::flushWrite(debug, "https://elsewhere.example/page");
    EXPECT_EQ(ovrt::zev::value(debug, "none"), "none");
}

TEST(Config, secretsAreReadWhenTheyAppear)
{
    TestRuntime runtime;
    const HostConfig& config = HostConfig::instance();
    EXPECT_EQ(config.secret("aes"), "");
    writeFile(runtime.user("secrets.json"), R"({"aes": "one", "rsa.page": {"public": "P", "private": "Q"}})");
    EXPECT_EQ(config.secret("aes"), "one");
    EXPECT_EQ(config.secret("rsa.page"), "P");
    EXPECT_EQ(config.secret("unknown"), "");
}

#include "hostconfig_test.moc"
