#include "zenpando/document/questions_test.h"

#include "zenpando/document/edits_test.h"
#include "zenpando/document/tag_keys.h"

#include "host/document/table.h"
#include "host/testing/deck.h"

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
    made.tool().undo();
    return slide;
}

QStringList answersOf(_Presentation& presentation)
{
    QStringList answers;
    for (const auto& question : questions::ofPresentation)
        answers += question.name + QLatin1String(": ") + question.ask(&presentation);
    for (_Slide* slide : presentation.slides().all()) {
        for (const auto& question : questions::ofSlide)
            answers += question.name + QLatin1String(": ") + question.ask(slide);
        for (drawing::AbstractShape* shape :
             questions::collectSlideShapes(slide->shapes(), questions::Collect::GroupsAndLeaves))
            for (const auto& question : questions::ofShape)
                answers += question.name + QLatin1String(": ") + question.ask(&shape->api(), shape);
    }
    return answers;
}

} // namespace

TEST(Questions, changeNothing)
{
    for (const bool isShown : {true, false}) {
        SCOPED_TRACE(isShown ? "shown" : "hidden");
        Deck made = isShown ? shownDeck() : deck();
        _Slide& slide = fill(made);
        slide.shapes().item(1)->select();
        QGuiApplication::clipboard()->setText("the user's");
        const std::string before = contentOf(made.presentation());
        const int undo = made.tool().undoCount();
        const int redo = made.tool().redoCount();
        EXPECT_GT(redo, 0);

        const QStringList answers = answersOf(made.presentation());
        EXPECT_EQ(answersOf(made.presentation()), answers);

        EXPECT_TRUE(contentOf(made.presentation()) == before);
        EXPECT_EQ(made.tool().undoCount(), undo);
        EXPECT_EQ(made.tool().redoCount(), redo);
        EXPECT_EQ(made.selection().currentSlide(), &slide);
        EXPECT_EQ(made.selection().shapes().item(1), slide.shapes().item(1));
        EXPECT_EQ(QGuiApplication::clipboard()->text(), "the user's");
    }
}
