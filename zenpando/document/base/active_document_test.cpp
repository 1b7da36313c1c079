// The chain from the application to what the user works on, in the running application.
#include "zenpando/core/services/ibeautifyoperations.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/geometry.h"
#include "zenpando/document/base/selected_slides.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/slides/slide_operations.h"
#include "zenpando/document/slides/view_access.h"

#include "host/document/application.h"
#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/shell/ikview.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxsubwindow.h"
#include "host/shell/kxview.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"

using namespace BEAUTIFYDOCUMENT;

// Slides are numbered from 1 here, while the lists of indexes in the tests hold positions from 0,
// so slide(3) shows up there as 2.
class ActiveDocument : public HostFixture
{
protected:
    _Slide* slide(int number) { return presentation().slides().item(number); }
    // Hands the slides over in the order given; the tests tell the last selected slide from the
    // highest one by it.
    void select(std::vector<_Slide*> slides) { presentation().selection().setSlides(SlideRange(std::move(slides))); }
};

TEST_F(ActiveDocument, theCurrentSlideIsTheLastSelectedOne)
{
    EXPECT_EQ(getActivePresentation(), &presentation());
    EXPECT_EQ(getActivePresentationSlideCount(), 3);
    // The deck has slides 1 to 3; the numbers just outside give null instead of the nearest slide.
    EXPECT_EQ(getActivePresentationSlide(0), nullptr);
    EXPECT_EQ(getActivePresentationSlide(4), nullptr);
    EXPECT_EQ(getActivePresentationSlide(3), slide(3));

    select({slide(3), slide(1), slide(2)});
    EXPECT_EQ(getCurrentSlide(), slide(2));
    // A number from 1, unlike the lists below: slide 2 is 2 here and 1 there.
    EXPECT_EQ(getCurrentSlideIndex(), 2);
    EXPECT_EQ(getCurrentSlideId(), slide(2)->id());
    EXPECT_EQ(getActiveViewSlide(), slide(2));
    EXPECT_EQ(getActiveViewKey(), QString("%1_%2").arg(presentation().id()).arg(slide(2)->id()));
    // In the order of selection, so slides 3, 1, 2 become 2, 0, 1. The sorted list loses that
    // order.
    EXPECT_EQ(getSelectedSlideIndexes(), (QVector<int>{2, 0, 1}));
    EXPECT_EQ(getSortedSelectedSlideIndexes(), (QVector<int>{0, 1, 2}));
    EXPECT_TRUE(hasMultipleSelectedSlides());
}

TEST_F(ActiveDocument, onlyASingleShapeIsTheSelectedShape)
{
    Shape* first = slide(1)->shapes().addShape("rect", 0, 0, 50, 50);
    Shape* second = slide(1)->shapes().addShape("rect", 60, 0, 50, 50);
    EXPECT_EQ(getFirstSelectedShape(), nullptr);
    first->select();
    EXPECT_EQ(getFirstSelectedShape(), first);
    EXPECT_EQ(getViewSingleSelectedShape(view().coreView()), first);
    // False adds the shape to the selection instead of replacing it, so there are two and no
    // single one to return.
    second->select(false);
    EXPECT_EQ(getFirstSelectedShape(), nullptr);
    EXPECT_EQ(getSelectionShapeRange().count(), 2);

    Shape* group = ShapeRange({first, second}).group();
    // Selecting a member of a group gives two answers: the single selected shape is the whole
    // group, while the member counts as a sub-range and is what the view reports.
    first->select();
    EXPECT_EQ(getFirstSelectedShape(), group);
    EXPECT_EQ(getSelectionSubRangeCount(), 1);
    ShapeRange inView;
    EXPECT_EQ(getViewSelectedShapes(&window(), &inView), S_OK);
    EXPECT_EQ(inView.item(1), first);

    EXPECT_EQ(clearActiveSelection(), S_OK);
    // An empty selection is S_FALSE, but a missing window is an error. The current slide outlasts
    // the clearing, as it doesn't depend on selected shapes.
    EXPECT_EQ(getViewSelectedShapes(&window(), &inView), S_FALSE);
    EXPECT_EQ(getViewSelectedShapes(nullptr, &inView), E_INVALIDARG);
    EXPECT_EQ(getCurrentSlide(), slide(1));
    EXPECT_TRUE(selectInView(QString::number(group->id())));
    EXPECT_EQ(getFirstSelectedShape(), group);
}

TEST_F(ActiveDocument, aSlideHasContentWhenItsUserPutSomethingThere)
{
    // Checks the slide and its number on each call, so that the expectations below need only the
    // count of shapes and whether there is content.
    const auto stateOf = [&](bool countAll) {
        const CurrentSlideState state = getCurrentSlideState(view().coreView(), countAll);
        EXPECT_EQ(state.slide, slide(2));
        EXPECT_EQ(state.index, 2);
        return std::pair(state.shapeCount, state.hasContent);
    };
    select({slide(2)});
    slide(2)->shapes().range().remove();
    Shape* text = slide(2)->shapes().addTextBox(0, 0, 100, 50);
    Shape* title = slide(2)->shapes().addTextBox(0, 60, 100, 50);
    // Tag and text hold the same words, so the box counts as a shape but not as content.
    title->tags().add(TagKey::unitPresetText, "Your title");
    title->textFrame().textRange().setText("Your title");
    EXPECT_EQ(stateOf(true), std::pair(2, false));
    // Without countAll the empty text box drops out and the count falls from 2 to 1. The box with
    // the preset words still counts, as the 2 at the end shows, when the first box has got its
    // text.
    EXPECT_EQ(stateOf(false), std::pair(1, false));
    slide(2)->shapes().addPicture(pngOf(plainImage(Qt::red)), 0, 0);
    EXPECT_EQ(stateOf(false), std::pair(2, true));
    // The picture was added third, after the two text boxes. With it gone, the user's own words
    // alone must make the content.
    slide(2)->shapes().item(3)->remove();
    text->textFrame().textRange().setText("mine");
    EXPECT_EQ(stateOf(false), std::pair(2, true));
    EXPECT_EQ(getCurrentSlideState(nullptr, true).slide, nullptr);
}

TEST_F(ActiveDocument, changesOfDesignGoToTheSelectionOrToAll)
{
    select({slide(2)});
    EXPECT_EQ(getActiveWindowViewType(), int(KxSubWindow::NormalView));
    // A single selected slide doesn't narrow the change, so all three positions come back. With
    // two selected only those do, in the order of selection.
    EXPECT_EQ(collectTargetSlideIndexes(&presentation()), (QVector<int>{0, 1, 2}));
    select({slide(3), slide(1)});
    EXPECT_EQ(collectTargetSlideIndexes(&presentation()), (QVector<int>{2, 0}));
    // Slides 3 and 1 are selected, yet slide 2 is listed too, because it shares their master.
    EXPECT_EQ(getSlidesSharingSelectedMasters(&presentation()), (QVector<int>{0, 1, 2}));

    // In the master view: the slides of the selected design.
    Design* other = presentation().designs().add("Other");
    ASSERT_TRUE(other);
    // Only slide 2 moves to the new design, so position 1 is the whole answer in the master view.
    slide(2)->setDesign(*other);
    getActiveSubWindow()->setViewType(KxSubWindow::MasterView);
    presentation().selection().setMasterPage(&other->master());
    EXPECT_EQ(collectTargetSlideIndexes(&presentation()), (QVector<int>{1}));
    EXPECT_EQ(getActiveViewSlide(), nullptr);
    EXPECT_FALSE(isEditModeNormal());
    EXPECT_TRUE(isViewModeSixOrSeven());
}

TEST_F(ActiveDocument, slidesAreSelectedByPosition)
{
    EXPECT_EQ(selectSlidesByIndexes({}), E_FAIL);
    // Position 9 doesn't exist and is skipped; the other two are selected in the given order.
    EXPECT_EQ(selectSlidesByIndexes({1, 9, 0}), S_OK);
    EXPECT_EQ(getSelectedSlideIndexes(), (QVector<int>{1, 0}));
    // With no valid position in the list the answer is S_FALSE, not the E_FAIL of an empty list,
    // and the selection stays as it was.
    EXPECT_EQ(selectSlidesByIndexes({7}), S_FALSE);
    EXPECT_EQ(getSelectedSlideIndexes(), (QVector<int>{1, 0}));
    // Counts from 1, unlike the function above: 3 selects position 2.
    EXPECT_EQ(selectActivePresentationSlide(3), S_OK);
    EXPECT_EQ(getSelectedSlideIndexes(), (QVector<int>{2}));
    for (const int wrong : {0, 4})
        EXPECT_EQ(selectActivePresentationSlide(wrong), E_FAIL);
    EXPECT_EQ(getSelectedSlideIndexes(), (QVector<int>{2}));
    EXPECT_EQ(getSelectedMasterLayoutCount(), slide(3)->master()->layoutCount());
}

TEST_F(ActiveDocument, aRunningShowForbidsEdits)
{
    // The last answer is negated so that true means the same in all four: edits may go on.
    const auto answers = [] {
        return std::vector<bool>{isActivePresentationEditable(), canChangeActivePresentation(), canEditInCurrentMode(),
                                 !isSlideShowRunning()};
    };
    EXPECT_EQ(answers(), std::vector<bool>(4, true));
    EXPECT_TRUE(activePresentationAllowsEditing());
    EXPECT_TRUE(activePresentationHasContent());
    presentation().setSlideShowState(1);
    EXPECT_EQ(answers(), std::vector<bool>(4, false));
    // Back at 0 everything must be free again, so none of the answers may be remembered from the
    // show.
    presentation().setSlideShowState(0);
    EXPECT_EQ(answers(), std::vector<bool>(4, true));
}

TEST_F(ActiveDocument, framesAndCommandsAreFoundByNumberAndName)
{
    QWidget* frame = findMainWindowFrameWidget(1);
    EXPECT_TRUE(frame);
    EXPECT_EQ(findFrameWidgetById(1, &presentation()), frame);
    // The view leads to the main window that holds it. The loose object below belongs to none and
    // finds the frame through the fallback alone.
    EXPECT_EQ(findFrameWidgetFor(1, &view(), false), frame);
    EXPECT_EQ(findFrameWidgetById(77, &presentation()), nullptr);
    QObject elsewhere;
    EXPECT_EQ(findFrameWidgetFor(1, &elsewhere, false), nullptr);
    EXPECT_EQ(findFrameWidgetFor(1, &elsewhere, true), frame);
    EXPECT_TRUE(hasActiveChildFrame(&presentation()));

    EXPECT_EQ(findHostCommand("no such command"), nullptr);
    auto* plain = new KCommand(&window(), &window());
    window().commands()->addCommand("testPlain", plain);
    setCommandAutoTriggerAction("testPlain", "open");
    EXPECT_EQ(plain->property("autoTriggerAction"), "open");
    // The action waits at the command that a proxy stands for; without one there is nobody to take it.
    auto* proxy = new KProxyCommand(&window(), &window(), "no such class");
    window().commands()->addCommand("testProxy", proxy);
    setCommandAutoTriggerAction("testProxy", "open");
    EXPECT_FALSE(proxy->property("autoTriggerAction").isValid());
    EXPECT_FALSE(currentSkinName().isEmpty());
}

// Each function has its own answer when nothing is open: null, 0, -1, an empty text, a failure
// code or a default such as the wide screen.
TEST_F(ActiveDocument, withoutADocumentEverythingAnswers)
{
    window().closeAllDocuments();
    turn(3);
    ASSERT_EQ(getActivePresentation(), nullptr);
    EXPECT_EQ(getActivePresentationSlides(), nullptr);
    EXPECT_EQ(getActivePresentationSlideCount(), 0);
    EXPECT_EQ(getCurrentSlideIndex(), -1);
    EXPECT_EQ(getCurrentSlideId(), -1);
    EXPECT_EQ(getActiveViewSlideId(), -1);
    EXPECT_EQ(getActiveWindowViewType(), 0);
    EXPECT_EQ(clearActiveSelection(), E_FAIL);
    EXPECT_EQ(refreshCurrentSlide(), E_FAIL);
    EXPECT_EQ(getActiveViewKey(), "");
    EXPECT_EQ(getActivePresentationId(), 0u);
    EXPECT_EQ(activePresentationScreenType(), WideScreen);
    EXPECT_EQ(getSelectedMasterLayoutCount(), 24);
    EXPECT_TRUE(collectTargetSlideIndexes(nullptr).isEmpty());
    // No presentation counts as a running show, so that edits are held back.
    EXPECT_TRUE(isSlideShowRunning());
    EXPECT_FALSE(canChangeActivePresentation());
    EXPECT_FALSE(activePresentationHasContent());
    EXPECT_FALSE(isEditModeNormal());
    EXPECT_FALSE(selectInView("2"));
    EXPECT_EQ(findMainWindowFrameWidget(1), nullptr);
}

TEST_F(ActiveDocument, withoutBeautifyOperationsTheirQuestionsFail)
{
    // Kept to be put back at the end. The checks in between are EXPECT ones, so a failed one
    // doesn't skip that last line.
    IBeautifyOperations* operations = beautifyOperations();
    setBeautifyOperations(nullptr);
    QVariantMap info;
    // Starts at 5 to show that the failing call leaves the caller's number alone.
    int count = 5;
    // The type of a slide is found without the operations; a number past the end gives an empty
    // text.
    EXPECT_EQ(slideTypeAt(&presentation(), 1), "title");
    EXPECT_EQ(slideTypeAt(&presentation(), 9), "");
    EXPECT_FALSE(unitUsesSourceFormatAt(&presentation(), 1, "a*b*c*d*e"));
    EXPECT_EQ(slideDiagramInfoAt(&presentation(), 1, "a*b", &info), E_FAIL);
    EXPECT_EQ(applyTimelineColorsAt(&presentation(), 1, "1", {}), E_FAIL);
    EXPECT_EQ(textToSmartArtItemCount(slide(1)->shapes().item(1), &count), E_FAIL);
    EXPECT_EQ(count, 5);
    setBeautifyOperations(operations);
}
