#include "zenpando/web/utils/local_folders.h"

#include "host/runtime/folders.h"
#include "host/runtime/settings.h"
#include "host/testing/testruntime.h"
#include "zenpando/web/utils/kpomrautils.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QRegularExpression>

#include <gtest/gtest.h>

TEST(LocalFolders, belongToTheUserAlone)
{
    const TestRuntime runtime;
    const struct {
        QString path;
        QString expected;
    } cases[] = {
        {getOnlineTemplateCacheDir(), runtime.user("user/dododivedod/onlinetemplates/")},
        {getMediaCoverButtonDir(), runtime.user("user/dododivedod/mediacoverBtn/")},
    };
    for (const auto& one : cases) {
        EXPECT_EQ(one.path, one.expected);
        EXPECT_TRUE(QFileInfo(one.path).isDir());
    }
    const QFile::Permissions others = QFile::ReadGroup | QFile::ReadOther;
    EXPECT_FALSE(QFile::permissions(runtime.user("user/dododivedod")) & others);
}

TEST(LocalFolders, aFileWithAnotherDigestIsDeleted)
{
    const TestRuntime runtime;
    const QString path = runtime.user("template.pptx");
    const struct {
        const char* md5;
        bool isGood;
    } cases[] = {
        {"900150983cd24fb0d6963f7d28e17f72", true},
        {"900150983CD24FB0D6963F7D28E17F72", false},
        {"00000000000000000000000000000000", false},
        {"", false},
    };
    for (const auto& one : cases) {
        writeFile(path, "abc");
        EXPECT_EQ(verifyFileMd5(path, one.md5), one.isGood) << one.md5;
        EXPECT_EQ(QFileInfo::exists(path), one.isGood) << one.md5;
    }
    EXPECT_FALSE(verifyFileMd5(runtime.user("absent"), "900150983cd24fb0d6963f7d28e17f72"));
}

TEST(LocalFolders, whatCannotBeDeletedIsMovedAside)
{
    const TestRuntime runtime;
    EXPECT_TRUE(removeOrRenameAside(runtime.user("absent")));
    writeFile(runtime.user("old.pptx"), "x");
    EXPECT_TRUE(removeOrRenameAside(runtime.user("old.pptx")));
    EXPECT_FALSE(QFileInfo::exists(runtime.user("old.pptx")));

    // A folder with content can't be deleted as a file, for the administrator neither.
    writeFile(runtime.user("a.b.pptx/inside"), "x");
    EXPECT_TRUE(removeOrRenameAside(runtime.user("a.b.pptx")));
    EXPECT_FALSE(QFileInfo::exists(runtime.user("a.b.pptx")));
    const QStringList moved = QDir(runtime.user()).entryList({"a_*.tmp"});
    ASSERT_EQ(moved.size(), 1);
    EXPECT_TRUE(QRegularExpression("^a_[0-9a-f]{32}\\.tmp$").match(moved.first()).hasMatch())
        << moved.first().toStdString();
}

TEST(LocalFolders, settingsAndDatabasesStayBelowTheUsersFolder)
{
    const TestRuntime runtime;
    for (const bool ini : {true, false}) {
        KPomraUtils::writeCommonSetting("zenpando", "key", "it's \"quoted\"; ü", ini);
        EXPECT_EQ(KPomraUtils::readCommonSetting("zenpando", "key", ini), "it's \"quoted\"; ü");
        EXPECT_EQ(KPomraUtils::readCommonSetting("zenpando", "absent", ini), "");
    }
    EXPECT_TRUE(QFileInfo::exists(runtime.user("zenpando/common.ini")));
    EXPECT_EQ(KPomraUtils::localStorageDbPath(""), runtime.user("KPomraCommon/localstorage.db"));

    for (const char* name : {"..", "../outside", "/tmp/outside", "a/b", "a\\b", "a\nb"}) {
        KPomraUtils::writeCommonSetting(name, "key", "value", true);
        KPomraUtils::writeCommonSetting(name, "key", "value", false);
        EXPECT_EQ(KPomraUtils::readCommonSetting(name, "key", true), "") << name;
        EXPECT_EQ(KPomraUtils::readCommonSetting(name, "key", false), "") << name;
        EXPECT_EQ(KPomraUtils::localStorageDbPath(name), "") << name;
    }
    EXPECT_FALSE(QFileInfo::exists(runtime.user("../outside")));
    EXPECT_FALSE(QFileInfo::exists(runtime.user("../common.ini")));
}

TEST(LocalFolders, onlySmallFilesAreHashed)
{
    const TestRuntime runtime;
    constexpr int limit = 5 * 1024 * 1024;
    const struct {
        const char* name;
        QByteArray content;
        bool isHashed;
        const char* md5;
    } cases[] = {
        {"abc", "abc", true, "900150983cd24fb0d6963f7d28e17f72"},
        {"limit", QByteArray(limit, '\0'), true, "5f363e0e58a95f06cbe9bbc662c5dfb6"},
        {"above", QByteArray(limit + 1, '\0'), false, "untouched"},
    };
    for (const auto& one : cases) {
        writeFile(runtime.user(one.name), one.content);
        QString md5 = "untouched";
        EXPECT_EQ(KPomraUtils::fileMd5IfSmall(runtime.user(one.name), md5), one.isHashed) << one.name;
        EXPECT_EQ(md5, one.md5) << one.name;
    }
    QString md5 = "untouched";
    EXPECT_TRUE(KPomraUtils::fileMd5IfSmall(runtime.user("absent"), md5));
    EXPECT_EQ(md5, "");
}
