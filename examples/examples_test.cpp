// Every script of this folder, played in the program as a person would: nothing is lost, and one undo brings all back.
#include "host/testing/belongings.h"
#include "host/testing/deck.h"
#include "host/testing/testruntime.h"

#include <QApplication>
#include <QDir>
#include <QProcess>
#include <QTemporaryDir>

#include <gtest/gtest.h>

namespace
{

// One row is one test. Rows fill the members by position, so a new member belongs at the end, or
// the rows have to change too.
struct Example {
    const char* script;
    const char* talk; // see sampleTalk
    // Selects the slide and also names the part, such as slide4.xml, that is searched for
    // `written`.
    int slide;
    int steps = 1;            // of the undo list; more than one when the script first inserts what it works on
    // An entry must equal the reported loss in full; a part of it excuses nothing.
    QStringList replaced;     // what the feature is there to replace, such as "word 03"
    // Has to end with a line break, since the script follows directly.
    const char* before = "";  // steps that bring what the slide lacks
    const char* written = ""; // what the slide's part says afterwards
};

// Inserting the diagram is an undo step of its own, so the rows that begin with this have 2 steps.
constexpr auto smartDiagram = "tab Insert\nrun SmartDiagram\nclick .diagram\nclick \"#insert\"\n";

// One row a line, in the order of the alphabet.
const Example examples[] = {
    {"add-diagram-item", "en-16x9", 13},
    {"add-slide", "en-16x9", 4},
    {"add-slide", "zh-4x3-branded", 4},
    {"adjust-collage", "photos", 3, 2},
    {"animate-cover", "en-16x9", 4, 2},
    {"animate-cover", "zh-4x3-branded", 1, 2},
    {"animate-items", "en-16x9", 4, 2, {}, smartDiagram},
    {"animate-items", "zh-4x3-branded", 13},
    {"animate-numbers", "en-16x9", 4, 2},
    {"animate-pictures", "en-16x9", 8},
    {"animate-points", "en-16x9", 4},
    {"animate-points", "zh-4x3-branded", 4},
    {"animate-title", "en-16x9", 4, 2},
    {"apply-design", "en-16x9", 4},
    {"apply-design", "zh-4x3-branded", 4},
    {"beautify-deck", "en-16x9", 7},
    {"beautify-slide", "en-16x9", 4},
    {"beautify-slide", "en-16x9", 8},
    {"beautify-slide", "film", 3},
    {"beautify-slide", "zh-4x3-branded", 10},
    {"change-colours", "en-16x9", 4},
    {"change-colours", "zh-4x3-branded", 1},
    {"change-fonts", "en-16x9", 4},
    {"change-layout", "en-16x9", 4},
    {"change-layout", "zh-4x3-branded", 4},
    {"change-theme", "en-16x9", 1},
    {"chat-colours", "en-16x9", 11},
    {"chat-colours", "zh-4x3-branded", 4},
    {"chat-diagram", "en-16x9", 4},
    {"chat-fonts", "en-16x9", 4},
    {"chat-hierarchy", "en-16x9", 4},
    {"chat-look", "en-16x9", 4},
    {"chat-look", "zh-4x3-branded", 4},
    {"chat-slide", "en-16x9", 4},
    {"colour-items", "en-16x9", 4, 2, {}, smartDiagram},
    {"colours-from-picture", "en-16x9", 8},
    {"count-number", "en-16x9", 3},
    {"crop-picture", "photos", 6},
    {"deck-layout", "zh-4x3-branded", 8},
    {"deck-to-theme", "en-16x9", 1},
    {"delete-animation", "en-16x9", 4, 3},
    {"diagram-gallery", "en-16x9", 5},
    {"diagram-style", "en-16x9", 4, 2},
    {"emphasise-row", "en-16x9", 10},
    {"emphasise-row", "zh-4x3-branded", 10},
    {"fit-table", "en-16x9", 10, 2},
    {"fit-table", "zh-4x3-branded", 10, 2},
    {"highlight-items", "en-16x9", 4, 2, {}, smartDiagram},
    {"insert-diagram", "en-16x9", 4},
    {"insert-diagram", "zh-4x3-branded", 8},
    {"insert-table", "en-16x9", 4},
    {"insert-table", "zh-4x3-branded", 8},
    {"insert-timeline", "en-16x9", 4},
    {"insert-timeline", "zh-4x3-branded", 8},
    {"list-icons", "en-16x9", 4},
    {"list-icons", "zh-4x3-branded", 8},
    {"make-collage", "photos", 4},
    {"make-collage", "photos", 5},
    {"new-slide", "en-16x9", 4},
    {"new-slide", "zh-4x3-branded", 4},
    {"number-diagram", "en-16x9", 4},
    {"number-diagram", "zh-4x3-branded", 8},
    {"one-click-theme", "en-16x9", 4},
    {"one-click-theme", "zh-4x3-branded", 1},
    {"outline-level", "en-16x9", 4, 3},
    {"outline-level", "zh-4x3-branded", 4, 3},
    {"own-fonts", "en-16x9", 4, 1, {}, "", "typeface=\"Caladea\""},
    {"picture-carousel", "photos", 4},
    {"pictures-to-diagram", "en-16x9", 8, 2, {}, "select first picture\nrun DuplicateObject\n"},
    {"quick-design", "en-16x9", 4},
    {"quick-design", "zh-4x3-branded", 8},
    {"rearrange-diagram", "zh-4x3-branded", 13},
    {"several-slides", "en-16x9", 4},
    {"several-slides", "zh-4x3-branded", 4},
    {"slide-pane", "en-16x9", 8},
    {"slide-window", "zh-4x3-branded", 4},
    {"summarize-chart", "en-16x9", 11},
    {"summarize-table", "en-16x9", 10},
    {"summarize-table", "zh-4x3-branded", 10},
    {"table-skin", "en-16x9", 10},
    {"table-skin", "zh-4x3-branded", 10},
    {"text-to-diagram", "en-16x9", 4},
    {"text-to-diagram", "zh-4x3-branded", 6},
    {"theme-and-slides", "en-16x9", 4},
    {"theme-strip", "en-16x9", 1},
    {"tidy-table", "en-16x9", 10},
    {"tidy-table", "zh-4x3-branded", 10},
    {"title-style", "en-16x9", 4},
    {"title-style", "zh-4x3-branded", 1},
    {"video-cover", "film", 2},
};

// GoogleTest takes no hyphens in names, and no name twice. "make-collage" is there for slides 4
// and 5 of "photos", so the slide belongs in the name: make_collage_photos_4 and
// make_collage_photos_5.
QString nameOf(const Example& example)
{
    return QStringLiteral("%1_%2_%3").arg(example.script, example.talk).arg(example.slide).replace('-', '_');
}

// GoogleTest finds this by its name, in the namespace of Example, and uses it in messages. Without
// it the bytes of the struct would be printed.
void PrintTo(const Example& example, std::ostream* out)
{
    *out << nameOf(example).toStdString();
}

QDir scripts()
{
    // Relative to the test program, so it doesn't matter from where the tests are started. The
    // filter works on entryInfoList, not on filePath.
    return QDir(testApplication().applicationDirPath() + "/../example-scripts", "*.steps");
}

} // namespace

class Examples : public testing::TestWithParam<Example>
{
};

// The program runs once and saves three times: after the script, after the undos and after the
// redos. The files are then compared with the talk. An ASSERT stands where going on would make no
// sense, such as after a run that didn't finish; an EXPECT lets the later checks report as well.
TEST_P(Examples, loseNothingAndGoByUndo)
{
    const Example& example = GetParam();
    // Declared before the process and so destroyed after it: on an early return QProcess kills the
    // program before the folder is deleted.
    const QTemporaryDir folder;
    const QByteArray script = readFile(scripts().filePath(example.script + QStringLiteral(".steps")));
    ASSERT_FALSE(script.isEmpty());
    writeFile(folder.filePath("talk.pptx"), readFile(sampleTalk(example.talk)));
    // With 2 steps the end is undo, undo, save undone.pptx, redo, redo, save redone.pptx. If the
    // script takes more steps than its row says, undone.pptx still differs from the talk and the
    // test fails. The added line breaks let the script end with or without one.
    writeFile(folder.filePath("play.steps"), "select slide " + QByteArray::number(example.slide) + "\n" +
                                                 example.before + script + "\nsave after.pptx\n" +
                                                 QByteArray("undo\n").repeated(example.steps) + "save undone.pptx\n" +
                                                 QByteArray("redo\n").repeated(example.steps) + "save redone.pptx\n");

    layKeys(folder.filePath("home"));

    QProcess program;
    // Begins as a copy of the test's own, because setProcessEnvironment replaces everything and
    // the program would lose such things as PATH.
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("PANDO_HOME", folder.filePath("home"));
    environment.remove("PANDO_TEST_SERVICE"); // here it is the one that users have
    program.setProcessEnvironment(environment);
    // Brings standard error into readAll, so that a message there fails the test too.
    program.setProcessChannelMode(QProcess::MergedChannels);
    program.setWorkingDirectory(folder.path());
    program.start(QCoreApplication::applicationDirPath() + "/pando", {"talk.pptx", "--run", "play.steps"});
    // 400 seconds. The result is also false when the program couldn't be started.
    ASSERT_TRUE(program.waitForFinished(400000));
    EXPECT_EQ(program.readAll().toStdString(), "");
    // Asked before the exit code, which means something only after a normal exit.
    ASSERT_EQ(program.exitStatus(), QProcess::NormalExit);
    ASSERT_EQ(program.exitCode(), 0);

    const auto file = [&](const char* name) { return readFile(folder.filePath(name + QStringLiteral(".pptx"))); };
    QStringList lost = lostBetween(file("talk"), file("after"));
    for (const QString& replaced : example.replaced)
        lost.removeAll(replaced);
    EXPECT_EQ(lost.join(", ").toStdString(), "");
    // A script without effect would pass the checks for loss, undo and redo.
    EXPECT_FALSE(partsOf(file("after")) == partsOf(file("talk"))) << "nothing has changed";
    const QString slide = QStringLiteral("ppt/slides/slide%1.xml").arg(example.slide);
    EXPECT_TRUE(partsOf(file("after"))[slide].contains(example.written)) << example.written;
    EXPECT_TRUE(partsOf(file("undone")) == partsOf(file("talk"))) << "undo doesn't give the file back";
    EXPECT_TRUE(partsOf(file("redone")) == partsOf(file("after"))) << "redo doesn't give the result back";
}

// The names come out as All/Examples.loseNothingAndGoByUndo/add_slide_en_16x9_4, which
// --gtest_filter accepts.
INSTANTIATE_TEST_SUITE_P(All, Examples, testing::ValuesIn(examples),
                         [](const auto& info) { return nameOf(info.param).toStdString(); });

TEST(ExampleScripts, eachHasItsRow)
{
    const QFileInfoList files = scripts().entryInfoList();
    // Without files the loop would check nothing and pass.
    ASSERT_FALSE(files.isEmpty());
    // A script without a row would never be played. baseName ends at the first dot:
    // add-slide.steps gives "add-slide", and a name with a further dot wouldn't match its row.
    for (const QFileInfo& file : files)
        EXPECT_TRUE(std::ranges::any_of(examples, [&](const Example& one) { return file.baseName() == one.script; }))
            << file.baseName().toStdString();
}

// Puts lostBetween itself to the test: if it overlooked a loss, the examples above would pass all
// the same.
TEST(ExampleScripts, aLossIsNoticed)
{
    const QByteArray talk = readFile(sampleTalk());
    // `lost` needs to be only a part of a reported entry, so "image " and "chart " are enough.
    // "word goals" is expected twice, because words in a hidden shape count as lost just like
    // replaced ones.
    const struct {
        std::function<void(Deck&)> harm;
        const char* lost;
    } cases[] = {
        {[](Deck& deck) { deck.shape(4, 1).textFrame().textRange().setText("Three"); }, "word goals"},
        {[](Deck& deck) { deck.shape(4, 1).setVisible(false); }, "word goals"},
        {[](Deck& deck) { deck.on(4).setNotesText("Ask"); }, "note grown"},
        {[](Deck& deck) { deck.shape(6, 2).remove(); }, "link https://example.org/rules"},
        {[](Deck& deck) { deck.shape(8, 3).remove(); }, "image "},
        {[](Deck& deck) { deck.shape(10, 2).remove(); }, "table of 42 cells"},
        {[](Deck& deck) { deck.shape(11, 2).remove(); }, "chart "},
    };
    for (const auto& one : cases) {
        // A fresh deck for each case, or an earlier harm could be reported in place of this one.
        Deck harmed = deckFrom(talk);
        one.harm(harmed);
        EXPECT_FALSE(lostBetween(talk, harmed.saved()).filter(one.lost).isEmpty()) << one.lost;
    }
}
