/*
 * Fills a deck with shapes of several kinds, asks the listed questions twice, and checks that the
 * answers agree and that content, undo and redo counts, selection and clipboard are as before. The
 * first test does so on decks of its own, shown and hidden. The second uses the presentation of
 * the fixture and adds the questions about the application. Both must fill the deck and select one
 * shape before they ask, as the check relies on it.
 */
#include "zenpando/document/questions_test.h"

#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/edits_test.h"

#include "host/document/table.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"

#include <QClipboard>
#include <QGuiApplication>

#include <gtest/gtest.h>

namespace
{

// One of everything, in groups and outside, and a step that can be done again.
_Slide& fill(Deck& made)
{
    made.slide(LayoutTitle).slide();
    made.textBox("Some text\rin paragraphs").tagged(TagKey::beautifyFlag, TagKey::beautifyFlagValue);
    made.tagged(TagKey::unitType, "f").lastShape().setRotation(30);
    made.picture(plainImage(Qt::red, 400, 300)).shape().shape().text("Title").tagged(TagKey::unitType, "l_h_a");
    _Slide& slide = made.on(made.slides().count());
    ShapeRange({slide.shapes().item(3), slide.shapes().item(4)}).group();
    slide.shapes().addTable(2, 2, 0, 0, 200, 80);
    slide.shapes().addLine(0, 0, 50, 50);
    slide.tags().add(TagKey::slideItemCount, "2");

    KUndoTransactionGuard step(made.tool(), "One more");
    made.shape("taken back");
    step.setSuccess();
    step.finish();
    // Taking the step back leaves something to redo, which expectOnlyAnswers requires.
    made.tool().undo();
    return slide;
}

QStringList answersOf(_Presentation& presentation)
{
    // Each answer carries the name of its question, so a mismatch between two lists shows which
    // one differs.
    QStringList answers;
    for (const auto& question : questions::ofPresentation)
        answers += question.name + QLatin1String(": ") + question.ask(&presentation);
    for (_Slide* slide : presentation.slides().all()) {
        for (const auto& question : questions::ofSlide)
            answers += question.name + QLatin1String(": ") + question.ask(slide);
        // A group is asked as well as the shapes within it.
        for (drawing::AbstractShape* shape :
             questions::collectSlideShapes(slide->shapes(), questions::Collect::GroupsAndLeaves))
            for (const auto& question : questions::ofShape)
                answers += question.name + QLatin1String(": ") + question.ask(&shape->api(), shape);
    }
    return answers;
}

// Asks twice, and looks whether anything has moved.
void expectOnlyAnswers(_Presentation& presentation, const std::function<QStringList()>& ask)
{
    const TransactionTool& tool = presentation.transactionTool();
    const Selection& selection = presentation.selection();
    // A known text, so that a question which copies something is found out.
    QGuiApplication::clipboard()->setText("the user's");
    const std::string before = contentOf(presentation);
    const int undo = tool.undoCount();
    const int redo = tool.redoCount();
    const _Slide* slide = selection.currentSlide();
    const std::vector<Shape*> shapes = selection.shapes().shapes();
    // Without a step to redo and a selected shape, the comparisons below would have nothing to
    // lose and prove little.
    EXPECT_GT(redo, 0);
    EXPECT_EQ(shapes.size(), 1U);

    const QStringList answers = ask();
    // The second round runs after every question has been asked once, so an answer that depends on
    // earlier ones shows up here.
    EXPECT_EQ(ask(), answers);

    // Compared inside EXPECT_TRUE, so a failure does not print both contents.
    EXPECT_TRUE(contentOf(presentation) == before);
    EXPECT_EQ(tool.undoCount(), undo);
    EXPECT_EQ(tool.redoCount(), redo);
    EXPECT_EQ(selection.currentSlide(), slide);
    EXPECT_EQ(selection.shapes().shapes(), shapes);
    EXPECT_EQ(QGuiApplication::clipboard()->text(), "the user's");
}

} // namespace

TEST(Questions, changeNothing)
{
    for (const bool isShown : {true, false}) {
        SCOPED_TRACE(isShown ? "shown" : "hidden");
        Deck made = isShown ? shownDeck() : deck();
        fill(made).shapes().item(1)->select();
        expectOnlyAnswers(made.presentation(), [&] { return answersOf(made.presentation()); });
    }
}

class QuestionsAboutTheApplication : public HostFixture
{
};

TEST_F(QuestionsAboutTheApplication, changeNothing)
{
    // The deleter does nothing, because the presentation belongs to the fixture and must outlive
    // the deck.
    Deck made(std::shared_ptr<_Presentation>(&presentation(), [](_Presentation*) {}));
    fill(made).shapes().item(1)->select();
    expectOnlyAnswers(presentation(), [&] {
        QStringList answers = answersOf(presentation()); // with the module loaded, more of them have an answer
        for (const auto& question : questions::ofApplication)
            answers += question.name + QLatin1String(": ") + question.ask();
        return answers;
    });
}
