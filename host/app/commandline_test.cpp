#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <QApplication>
#include <QProcess>
#include <QTemporaryDir>

#include <gtest/gtest.h>

namespace
{

struct Answer {
    int code;
    QString output;
    QString errors;
};

Answer pando(const QStringList& arguments)
{
    testApplication();
    QProcess process;
    process.start(QCoreApplication::applicationDirPath() + "/pando", arguments);
    process.waitForFinished(-1);
    return {process.exitCode(), process.readAllStandardOutput(), process.readAllStandardError()};
}

} // namespace

TEST(CommandLine, convertsWithoutWindows)
{
    const QTemporaryDir folder;
    const QString path = folder.filePath("deck.pptx");
    Deck built = deck().slide().shape("A").slide();
    writeFile(path, built.saved());

    const QString copy = folder.filePath("copy.pptx");
    EXPECT_EQ(pando({path, "--save-as", copy, "--pictures", folder.filePath("pictures")}).code, 0);
    EXPECT_EQ(partsOf(readFile(copy)), partsOf(readFile(path)));
    const QImage picture(folder.filePath("pictures/slide-2.png"));
    EXPECT_EQ(picture.size(), QSize(960, 540));
    EXPECT_FALSE(QFile::exists(folder.filePath("pictures/slide-3.png")));
}

TEST(CommandLine, saysInOneLineWhatWentWrong)
{
    const QTemporaryDir folder;
    const QString broken = folder.filePath("broken.pptx");
    writeFile(broken, "no archive");
    const QString target = folder.filePath("x.pptx");
    for (const QString& path : {broken, folder.filePath("missing.pptx")}) {
        const Answer answer = pando({path, "--save-as", target});
        EXPECT_NE(answer.code, 0);
        EXPECT_EQ(answer.errors.count('\n'), 1) << answer.errors.toStdString();
        EXPECT_TRUE(answer.errors.contains(path));
        EXPECT_FALSE(QFile::exists(target));
    }
    EXPECT_EQ(pando({"--version"}).output, "pando " PANDO_VERSION "\n");
    EXPECT_EQ(pando({"--help"}).code, 0);
}
