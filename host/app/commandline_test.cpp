/*
 * Starts the built program as a child process and judges it by what a caller sees: exit code,
 * output, error text and the files it leaves. Every test keeps its files in a temporary folder of
 * its own and passes their paths as arguments or inside a script. The script test depends on its
 * order: the first run saves the deck that the second one opens, and both run while PANDO_HOME
 * points into the folder.
 */
#include "host/document/presentation.h"
#include "host/document/shape.h"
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

// Both streams are read only after the child has ended, so they are whole; the wait has no time
// limit.
Answer pando(const QStringList& arguments)
{
    // QCoreApplication::applicationDirPath() needs an application object, so this comes before the
    // path is asked for.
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
    // The page is 16:9, so the fixed width of 960 gives a height of 960 × 9 / 16 = 540.
    EXPECT_EQ(picture.size(), QSize(960, 540));
    // The deck has two slides, so the numbers, which start at 1, have to stop at 2.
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
        // Opening fails before anything is saved, so no target may appear.
        EXPECT_FALSE(QFile::exists(target));
    }
    EXPECT_EQ(pando({"--version"}).output, "pando " PANDO_VERSION "\n");
    EXPECT_EQ(pando({"--help"}).code, 0);
}

TEST(CommandLine, playsAScriptInTheWholeApplication)
{
    testApplication();
    const QTemporaryDir folder;
    const auto in = [&folder](const QString& name) { return folder.filePath(name); };
    QImage red(80, 60, QImage::Format_RGB32);
    red.fill(Qt::red);
    ASSERT_TRUE(red.save(in("red.png")));
    writeFile(in("garden.txt"), QStringLiteral("# a comment\n"
                                               "select shape 1\n"
                                               "type \"The garden's year\"\n"
                                               "answer %1\n"
                                               "run InsertPicture\n"
                                               "drag 3 40 -10\n"
                                               "picture window %2\n"
                                               "undo\n"
                                               "save %3\n")
                                    .arg(in("red.png"), in("window.png"), in("garden.pptx"))
                                    .toUtf8());
    // A child inherits the environment of this process, so both runs get this folder. It is unset
    // before the checks, as an ASSERT may leave the test early.
    qputenv("PANDO_HOME", in("home").toUtf8());
    const Answer played = pando({"--run", in("garden.txt")});
    writeFile(in("wrong.txt"), "run NoSuchCommand\n");
    const Answer failed = pando({in("garden.pptx"), "--run", in("wrong.txt")});
    qunsetenv("PANDO_HOME");

    ASSERT_EQ(played.code, 0) << played.errors.toStdString();
    EXPECT_GT(QImage(in("window.png")).width(), 1000);
    const std::unique_ptr<_Presentation> saved = _Presentation::open(in("garden.pptx"));
    ASSERT_TRUE(saved);
    Shapes& shapes = saved->slides().item(1)->shapes();
    EXPECT_EQ(shapes.item(1)->textFrame().textRange().text(), "The garden's year");
    // The undo reaches back over the drag alone: the text and the picture are still there.
    ASSERT_EQ(shapes.count(), 3);
    EXPECT_NEAR(shapes.item(3)->frame().center().x(), saved->pageSetup().width() / 2, 1); // the drag was taken back

    // A step that fails ends the script with code 1, and the message names the line, counted from
    // 1, and its words.
    EXPECT_EQ(failed.code, 1);
    EXPECT_TRUE(failed.errors.contains("line 1 (run NoSuchCommand): no such command")) << failed.errors.toStdString();
}
