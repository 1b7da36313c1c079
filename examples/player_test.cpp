// The steps that the scripts of this folder rely on.
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <QApplication>
#include <QProcess>
#include <QTemporaryDir>

#include <gtest/gtest.h>

namespace
{

// What the program says while it plays the script on the sample talk; `saved` gets what that has saved as "after.pptx".
std::string play(const QByteArray& script, QByteArray* saved = nullptr)
{
    const QString programs = testApplication().applicationDirPath();
    const QTemporaryDir folder;
    // The program opens this copy by its bare name, because the folder is also its working
    // directory; "after.pptx" lands there too.
    writeFile(folder.filePath("talk.pptx"), readFile(sampleTalk()));
    writeFile(folder.filePath("play.steps"), script);
    layKeys(folder.filePath("home"));
    // Made after the folder and so destroyed before it: a process that outlives the wait is killed
    // before its files are removed.
    QProcess program;
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("PANDO_HOME", folder.filePath("home"));
    environment.remove("PANDO_TEST_SERVICE"); // here it is the one that users have
    program.setProcessEnvironment(environment);
    // Both streams come back as one text, so a test that expects "" also demands silence on the
    // error stream.
    program.setProcessChannelMode(QProcess::MergedChannels);
    program.setWorkingDirectory(folder.path());
    program.start(programs + "/pando", {"talk.pptx", "--run", "play.steps"});
    EXPECT_TRUE(program.waitForFinished(400000));
    // This catches a crash but doesn't look at the exit code. What a script stumbled over shows in
    // the returned text.
    EXPECT_EQ(program.exitStatus(), QProcess::NormalExit);
    // Has to be read here, since the folder and all in it go when this function returns.
    if (saved)
        *saved = readFile(folder.filePath("after.pptx"));
    return program.readAll().toStdString();
}

} // namespace

TEST(Player, waitsForAPageAndGoesOnInItsModalWindow)
{
    EXPECT_EQ(play("tab Insert\n"
                   "push Smart Diagram\n"
                   "wait for .diagram\n"
                   "hover .diagram\n"
                   "wait for .diagram:hover\n"),
              "");
}

TEST(Player, selectsByKindOrSaysWhatIsMissing)
{
    // Steps that succeed print nothing, so the one message also proves the fourteen lines before
    // it. Lines count from 1, and the video is asked for on the fifteenth.
    EXPECT_EQ(play("select slide 8\nselect pictures\nselect first picture\n"
                   "select slide 10\nselect first table\n"
                   "select slide 11\nselect first chart\n"
                   "select slide 4\nselect first list\ntype Points\nexpect shape \"Content 2\" Points\n"
                   "select first title\ntype Heading\nexpect shape \"Title 1\" Heading\n"
                   "select first video\n"),
              "line 15 (select first video): the slide has no video\n");
}

TEST(OtherLayouts, areOfferedAnewAfterAnUndo)
{
    QByteArray saved;
    EXPECT_EQ(play("select slide 4\ntab Home\nrun SlideLayout\nclick .offer.ready\nwait for .offer.ready\n"
                   "undo\nclick \".offer.ready:nth-child(3)\"\nwait for .now\nsave after.pptx\n",
                   &saved),
              "");
    // The package is looked into directly, so the test sees what was written to the file, not what
    // the program shows.
    const QByteArray slide = partsOf(saved)["ppt/slides/slide4.xml"];
    EXPECT_TRUE(slide.contains("Fresh food close to home"));
    EXPECT_FALSE(slide.contains("Click here")) << "the user's words stand in the places, not beside them";
}
