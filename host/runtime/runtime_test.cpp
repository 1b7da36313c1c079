/*
 * Exercises the runtime and what stands on it: folders, services, settings, storage, languages,
 * the log, identity, recent files, shortcuts and applications. Each test makes a TestRuntime,
 * because the code under test finds its state through process-wide functions. Several tests
 * restart it to tell what is kept on disk from what lives in memory only. Some also change the
 * environment or the log's sink, so the order of steps within a test matters.
 */
#include "host/runtime/runtime.h"

#include "host/runtime/appinfo.h"
#include "host/runtime/folders.h"
#include "host/runtime/kappmgr.h"
#include "host/runtime/kdcinfoc.h"
#include "host/runtime/kdesktopshortcut.h"
#include "host/runtime/kxlocalstorage.h"
#include "host/runtime/kxloggerlite.h"
#include "host/runtime/language.h"
#include "host/runtime/recentfiles.h"
#include "host/runtime/settings.h"
#include "host/testing/testruntime.h"

#include <QDate>
#include <QDir>
#include <QFileInfo>
#include <QStandardPaths>

#include <gtest/gtest.h>

TEST(Runtime, foldersAndLeftovers)
{
    // Other tests tidy up the system's folder at the same time.
    const QTemporaryDir own;
    const QByteArray former = qgetenv("TMPDIR");
    // Has to happen before the runtime starts, since both the sweep of leftovers and the new
    // temporary folder ask QDir::temp(), which follows TMPDIR.
    qputenv("TMPDIR", own.path().toLocal8Bit());

    // The number is above the highest process number that Linux gives out, so the folder counts as
    // left by a process that is gone.
    const QString leftover = own.filePath("pando-999999999-abcdef");
    writeFile(leftover + "/picture.png", "x");
    QString temporary;
    {
        TestRuntime runtime;
        EXPECT_FALSE(QFileInfo::exists(leftover));
        temporary = ovrt::dirs::temporary();
        writeFile(temporary + "/a", "x");
        // The mask drops Qt's owner flags and compares those of user, group and other.
        // QTemporaryDir makes its folder for the owner alone, so the data folder has to be just as
        // closed.
        EXPECT_EQ(QFileInfo(ovrt::dirs::zavuriData()).permissions() & 0x0fff,
                  QFileInfo(temporary).permissions() & 0x0fff);
        EXPECT_EQ(ovrt::dirs::zavuriHome(), ovrt::dirs::zavuriData() + "/home");

        QDir().mkpath(runtime.install("frameworks/addons/zenpando/1.0.0.9"));
        QDir().mkpath(runtime.install("frameworks/addons/zenpando/1.0.0.10"));
        QDir().mkpath(runtime.install("frameworks/addons/zenpando/old"));
        EXPECT_EQ(ovrt::dirs::resources("zenpando"), runtime.install("frameworks/addons/zenpando/1.0.0.10"));
        EXPECT_EQ(ovrt::dirs::resources("unknown"), "");
    }
    // The block above has ended the runtime, and its temporary folder goes with it although a file
    // was left inside.
    EXPECT_FALSE(QFileInfo::exists(temporary));
    // An absent variable reads as empty, and is removed again instead of being set to an empty
    // value.
    former.isEmpty() ? qunsetenv("TMPDIR") : qputenv("TMPDIR", former);
}

namespace
{
// Adds its letter to a text of the test when it is destroyed, so the text records the order of
// endings. The text has to live longer than the object.
struct Ending {
    explicit Ending(QString* order, char name)
        : order(order)
        , name(name)
    {
    }
    ~Ending() { *order += name; }
    QString* order;
    char name;
};
// Services are told apart by type alone, so two objects need two types.
struct First : Ending {
    using Ending::Ending;
};
struct Second : Ending {
    using Ending::Ending;
};
} // namespace

TEST(Runtime, servicesEndInReverseOrder)
{
    TestRuntime runtime;
    QString order;
    First* first = Runtime::instance()->service<First>([&] { return std::make_unique<First>(&order, '1'); });
    Runtime::instance()->service<Second>([&] { return std::make_unique<Second>(&order, '2'); });
    // This maker would give null. Getting the first pointer back shows that it was not called and
    // that the object made before is found again.
    EXPECT_EQ(Runtime::instance()->service<First>([&]() -> std::unique_ptr<First> { return nullptr; }), first);
    // Ends both services now, while order still exists: it is declared after the runtime and would
    // otherwise be destroyed before it.
    runtime.restart();
    EXPECT_EQ(order, "21");
}

TEST(Settings, areKept)
{
    TestRuntime runtime;
    {
        ovrt::KPluginsSettings settings;
        settings.beginGroup("zenpando");
        settings.beginGroup("recent");
        // The equals sign, the line break and the brackets all mean something in an ini file, so
        // they only come back if they are escaped there.
        settings.setValue("name", "图=表\n[x]");
    }
    runtime.restart();
    // The two nested groups and the key form one path, which also works without entering the
    // groups.
    EXPECT_EQ(ovrt::KPluginsSettings().value("zenpando/recent/name"), "图=表\n[x]");

    int number = 7;
    // A failed query must leave the number as it was, which is why it starts with a value that is
    // not stored anywhere.
    EXPECT_EQ(_ovo_RegQueryValueI(3, "ICNotSend", number), E_FAIL);
    EXPECT_EQ(number, 7);
    _ovo_CreateRegistry(3)->setValue("ICNotSend", 1);
    EXPECT_EQ(_ovo_RegQueryValueI(3, "ICNotSend", number), S_OK);
    EXPECT_EQ(number, 1);
    EXPECT_FALSE(_ovo_CreateRegistry(2));
}

TEST(Settings, aDamagedFileIsSetAside)
{
    TestRuntime runtime;
    // The length is given because a C text would end at the first zero byte: 8 characters and 3
    // zeros make 11.
    const QByteArray damaged = QByteArray("[a]\nb=1\n\0\0\0", 11);
    writeFile(runtime.user("settings/plugins.ini"), damaged);
    // The first access meets the damage. It finds no keys, and the old bytes are kept unchanged
    // under the new name.
    EXPECT_TRUE(ovrt::KPluginsSettings().allKeys().isEmpty());
    EXPECT_EQ(readFile(runtime.user("settings/plugins.ini.damaged")), damaged);
    // With the damaged file out of the way, the same settings can be written and read again.
    ovrt::KPluginsSettings().setValue("a/b", 2);
    EXPECT_EQ(ovrt::KPluginsSettings().value("a/b"), 2);
}

TEST(LocalStorage, keepsTextsInOneFile)
{
    TestRuntime runtime;
    const QString path = runtime.user("localstorage.db");
    // The file must not be empty, because SQLite takes an empty file for a new database and
    // nothing would be set aside.
    writeFile(path, "this is no database, but it is longer than a header of one would be: " + QByteArray(200, 'x'));
    // Serves as key and as value. It comes back unchanged only because the texts are bound to the
    // statement and not pasted into it.
    const QString odd = "it's \"; DROP TABLE storage; --";
    {
        ovolite::KxLocalStorage storage;
        EXPECT_FALSE(storage.webStorageAdd("a", "b", "1"));
        ASSERT_TRUE(storage.init(path));
        EXPECT_TRUE(storage.init(path));
        EXPECT_TRUE(storage.webStorageAdd(odd, "old", "1"));
        // The same key again replaces the row, so the later read has to find this value and the
        // time "2".
        EXPECT_TRUE(storage.webStorageAdd(odd, odd, "2"));
    }
    EXPECT_TRUE(QFileInfo::exists(path + ".damaged"));

    // A second object has a connection of its own, so what it finds was really written to the
    // file.
    ovolite::KxLocalStorage storage;
    ASSERT_TRUE(storage.init(path));
    QString value = "kept";
    QString time;
    EXPECT_FALSE(storage.webStorageGet("absent", value, time));
    EXPECT_EQ(value, "kept");
    EXPECT_TRUE(storage.webStorageGet(odd, value, time));
    EXPECT_EQ(value, odd);
    EXPECT_EQ(time, "2");
    EXPECT_TRUE(storage.webStorageDel(odd));
    EXPECT_FALSE(storage.webStorageGet(odd, value, time));
}

TEST(Language, theSettingsChoose)
{
    TestRuntime runtime;
    ovrt::i18n::setLanguage("zh_CN");
    EXPECT_EQ(ovrt::kCachedTr("pando_pandouil", "Delete Slide", "WpDELETESLIDE"), "删除幻灯片");
    // Format 2 is LanguageTag, which turns the underscore into a hyphen.
    EXPECT_EQ(ovrt::i18n::language(2, true), "zh-CN");

    ovrt::i18n::setLanguage("en_US");
    EXPECT_EQ(ovrt::kCachedTr("pando_pandouil", "Delete Slide", "WpDELETESLIDE"), "Delete Slide");
    EXPECT_EQ(ovrt::i18n::userLanguages().first(), "en_US");

    // Files know layouts by these names, whatever the language.
    for (const char* language : {"en_US", "zh_CN", "fr_FR"}) {
        ovrt::i18n::setLanguage(language);
        // French has no catalogue and falls back to the English one, which holds this Chinese name
        // for the layout too.
        EXPECT_EQ(ovrt::kCachedTr("pando_pandocore", "Title Only", "QV_LAYOUT_TITLEONLY"), "仅标题") << language;
        EXPECT_EQ(ovrt::kCachedTr("nowhere", "unknown text", "id"), "unknown text") << language;
    }
    runtime.restart();
    // French was the last choice of the loop, and the restarted runtime reads it from the
    // settings.
    EXPECT_EQ(ovrt::i18n::language(), "fr_FR");
    ovrt::i18n::setLanguage("en_US");
}

TEST(Log, blanksWhatMustNotBeRead)
{
    TestRuntime runtime;
    QString heard;
    // The sink writes to a variable of this test, so it has to be taken away before the test ends.
    KxLoggerLite::setSink([&](auto, const QString&, const QString& text) { heard = text; });
    // A cookie or an authorization is blanked to the end of its line, a quoted value to its
    // closing quote, and a bare one up to the next "&". The last text holds "sig" only inside a
    // word and without a separator after it, so it stays whole.
    const std::pair<const char*, const char*> cases[] = {
        {"GET https://h.example/a?sig=abc&x=1 done", "GET https://h.example/a?... done"},
        {"Cookie: a=1; b=2\nnext", "Cookie: ...\nnext"},
        {"Authorization: Basic abc def", "Authorization: ..."},
        {R"({"token":"abc\"d","id":1})", R"({"token":...,"id":1})"},
        {R"({"header":"{\"X-Pop-Token\":\"abc\",\"n\":1}"})", R"({"header":"{\"X-Pop-Token\":...,\"n\":1}"})"},
        {"id=1&encrypt_data=abc&n=2", "id=1&encrypt_data=...&n=2"},
        {"the design of slide 3", "the design of slide 3"},
    };
    for (const auto& [text, expected] : cases) {
        KxLoggerLite::writeInfo("test", text);
        EXPECT_EQ(heard, expected);
    }
    // The text has 1 + 5000 * 3 bytes. Since 1 + 1365 * 3 is 4096, the cut falls between two
    // characters here, and the limits below leave room for a few bytes less.
    KxLoggerLite::writeError("test", "a" + QString(5000, QChar(0x56fe)));
    EXPECT_LE(heard.toUtf8().size(), 4096);
    EXPECT_GE(heard.toUtf8().size(), 4090);
    EXPECT_EQ(heard.back(), QChar(0x56fe));
    KxLoggerLite::setSink({});

    const QByteArray file = readFile(runtime.user("log/pando-" + QDate::currentDate().toString(Qt::ISODate) + ".log"));
    // The file can be read while the log is open, because each line is flushed. The "I" is the
    // letter of the level Info.
    EXPECT_TRUE(file.contains("I test: the design of slide 3\n"));
    // Five of the cases hide "abc", so one search shows that the file, too, gets the blanked text.
    EXPECT_FALSE(file.contains("abc"));
}

TEST(Log, keepsSevenDays)
{
    TestRuntime runtime;
    for (int day = 1; day <= 9; ++day)
        writeFile(runtime.user(QString("log/pando-2020-01-0%1.log").arg(day)), "old");
    // Old files are removed only when a day's file is opened. Opening the log anew makes the next
    // line do that, even if today's file was open already.
    KxLoggerLite::open(runtime.user("log"));
    KxLoggerLite::writeInfo("test", "text");
    const QStringList files = QDir(runtime.user("log")).entryList(QDir::Files, QDir::Name);
    EXPECT_EQ(files.size(), 7);
    // Nine old files and today's make ten. The three oldest go, so the fourth of January is the
    // first one left.
    EXPECT_EQ(files.first(), "pando-2020-01-04.log");
}

TEST(Telemetry, staysInALocalFile)
{
    TestRuntime runtime;
    KDcInfoC::instance()->postGeneralEvent("click", QHash<QString, QString>{{"entry", "a\nb"}, {"content_detail", "Peas 42"}}, 0, 0,
                                           1, true);
    const QByteArray file = readFile(runtime.user("events/events.jsonl"));
    // The line break inside the value has to be written as an escape, so that one event stays one
    // line.
    EXPECT_EQ(file.count('\n'), 1);
    // The entry passes through, while the content detail is stored as an empty text.
    EXPECT_TRUE(file.contains(R"("fields":{"content_detail":"","entry":"a\nb"})"));
}

TEST(Identity, isRandomAndStays)
{
    QString first;
    {
        TestRuntime runtime;
        first = KDcInfoCDetail::getHdid();
        runtime.restart();
        // The id is stored, not made at each start, so it is the same after a restart.
        EXPECT_EQ(KDcInfoCDetail::getHdid(), first);
        QString guid;
        EXPECT_EQ(_ovo_GetCollectDetail(4, guid), S_OK);
        QString stored;
        EXPECT_EQ(_ovo_RegQueryValue(3, "infoGUID", stored), S_OK);
        // The same value is reached by two ways, as detail 4 and as "infoGUID" in the registry.
        EXPECT_EQ(guid, stored);
        KUserInformation information;
        EXPECT_EQ(_ovo_GetUserInformation(information), S_OK);
        EXPECT_EQ(information.version, KDcInfoCDetail::getVersion());
    }
    TestRuntime runtime;
    // Another runtime with folders of its own gets another id, so it is not derived from the
    // machine or the user.
    EXPECT_NE(KDcInfoCDetail::getHdid(), first);
}

TEST(RecentFiles, newestFirstAndOnce)
{
    TestRuntime runtime;
    // Two more than the list holds, so 0 and 1 drop out and 101 down to 2 remain.
    for (int i = 0; i < 102; ++i)
        addRecentFile(QString("/home/x/%1.pptx").arg(i));
    // This one is in the list already. It moves to the front, the count stays 100, and 101 becomes
    // the second.
    addRecentFile("/home/x/50.pptx");
    runtime.restart();
    const QList<RecentFile> files = recentFiles(RecentDocuments);
    ASSERT_EQ(files.size(), 100);
    EXPECT_EQ(files[0].name, "50.pptx");
    EXPECT_EQ(files[1].name, "101.pptx");
    EXPECT_EQ(files[0].application, "pando");
    EXPECT_EQ(recentFiles(RecentDocuments, 2).size(), 2);
    EXPECT_TRUE(recentFiles(1).isEmpty());
}

TEST(Shortcuts, startOnlyThisApplication)
{
    TestRuntime runtime;
    QTemporaryDir home;
    // Set before the desktop is asked for, since Qt looks for that folder below HOME.
    qputenv("HOME", home.path().toLocal8Bit());
    const QString desktop = QStandardPaths::writableLocation(QStandardPaths::DesktopLocation);
    const QString program = ovrt::dirs::compactLaunchExePath();
    // Full of characters that mean something in the Exec line of a desktop file or to a shell.
    // They have to come back exactly as they went in.
    const QString argument = "--open \"a\" %f $(x) `y` \\ \n'z'";
    QString error;

    // The description holds a line break followed by "Exec=other". Written as it is, it would add
    // a second command line, so exactly one is counted below.
    ASSERT_TRUE(KDesktopShortcut::createDesktopShortCut(program, argument, "/work", "/i.png", "a\nExec=other",
                                                        desktop + "/My deck.lnk", 0, error))
        << error.toStdString();
    const QByteArray file = readFile(desktop + "/My deck.desktop");
    EXPECT_EQ(file.count("\nExec="), 1);
    // A single percent sign starts a field code in a desktop file, so a literal one is doubled.
    EXPECT_TRUE(file.contains("%%f"));

    KDesktopShortcut::Target target;
    ASSERT_TRUE(KDesktopShortcut::resolveDesktopShortcut("My deck", target, error));
    EXPECT_EQ(target.program, program);
    EXPECT_EQ(target.argument, argument);
    EXPECT_EQ(target.icon, "/i.png");

    EXPECT_FALSE(KDesktopShortcut::createDesktopShortCut("/bin/sh", "", "", "", "", desktop + "/x.lnk", 0, error));
    // The path starts with the desktop folder but leaves it again through "..", and is refused.
    EXPECT_FALSE(KDesktopShortcut::createDesktopShortCut(program, "", "", "", "", desktop + "/../x.lnk", 0, error));
    writeFile(desktop + "/Mail.desktop", "[Desktop Entry]\nExec=mail\n");
    // This file starts another program, so it may not be deleted here and has to be there at the
    // end.
    EXPECT_FALSE(KDesktopShortcut::deleteDesktopShortcut("Mail"));
    EXPECT_TRUE(KDesktopShortcut::deleteDesktopShortcut("My deck"));
    EXPECT_FALSE(QFileInfo::exists(desktop + "/My deck.desktop"));
    EXPECT_TRUE(QFileInfo::exists(desktop + "/Mail.desktop"));
}

TEST(Applications, areKnownFromManifests)
{
    TestRuntime runtime;
    EXPECT_FALSE(KAppMgr::instance()->getApp("shop"));
    EXPECT_FALSE(KAppMgr::instance()->getAppRunner()->run("shop", std::make_shared<KAppContext>()));

    writeFile(runtime.install("frameworks/apps/shop.json"), R"({"id": "shop", "pluginName": "p", "list": [1]})");
    // The restart lets a new runtime come upon the manifest, which was not there when the first
    // one was asked.
    runtime.restart();
    const KAppObj* application = KAppMgr::instance()->getApp("shop");
    ASSERT_TRUE(application);
    EXPECT_EQ(application->text("pluginName"), "p");
    EXPECT_TRUE(application->value("absent").isNull());
    KAppRunner& runner = *KAppMgr::instance()->getAppRunner();
    // The application is known by now, but nothing has been set to start it, so the answer is
    // still false.
    EXPECT_FALSE(runner.run("shop", nullptr));
    // From here the answer of run comes from this function. A null context does not keep it from
    // being called.
    runner.setStart([](const KAppObj& started, const auto&) { return started.id() == "shop"; });
    EXPECT_TRUE(runner.run("shop", nullptr));
}
