// Smart animations as a person meets them: the page, the slide, one undo; what he types afterwards; deleting them.
#include "zenpando/beautify/apply/takencontent.h"
#include "zenpando/beautify/recognition/asking/shape_descriptions.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/effects/animation/decorations/decoration_links.h"
#include "zenpando/effects/animation/decorations/letter_pieces.h"
#include "zenpando/effects/animation/service/ksmartanimationdataservice.h"
#include "zenpando/effects/animation/timeline/animation_tags.h"
#include "zenpando/effects/animation/timeline/effect_lists.h"
#include "zenpando/online/standin_test.h"
#include "zenpando/web/utils/service_urls.h"

#include "host/document/presentation.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxview.h"
#include "host/shell/slideeditor.h"
#include "host/shell/slideshow.h"
#include "host/shell/widgets/dialogs.h"
#include "host/testing/deck.h"
#include "host/testing/hostfixture.h"

#include <QApplication>
#include <QJsonDocument>
#include <QKeyEvent>

#include <algorithm>

using namespace BEAUTIFYDOCUMENT;

namespace
{
constexpr int Long = 60000;
} // namespace

// Runs each test on the second slide of the host's presentation. The service tells the end of a
// request by a signal, and the fixture puts each end's success into ends. So a test can ask for an
// animation, go on changing the selection or the shapes, and then wait until ends is no longer
// empty.
class SmartAnimations : public HostFixture
{
protected:
    SmartAnimations()
        : slide(*presentation().slides().item(2))
    {
        slide.select();
        connection = QObject::connect(&service(), &KSmartAnimationDataService::applyTemplteFinish,
                                      [this](bool ok) { ends.append(ok); });
    }
    // The lambda holds this fixture, but the service belongs to the manager. Left connected, it
    // could write to ends after the fixture is gone.
    ~SmartAnimations() override { QObject::disconnect(connection); }

    static KSmartAnimationDataService& service()
    {
        return *ZenPandoManager::instance()->getSmartAnimationDataService();
    }

    // A \r starts a new paragraph, and the tests count on one effect for each: "One\rTwo" gets
    // two. Boxes are 300 wide, so one at 100 ends at 400 and doesn't touch another at 500.
    Shape& addText(const QString& text, float left = 100)
    {
        Shape* box = slide.shapes().addTextBox(left, 200, 300, 120);
        box->textFrame().textRange().setText(text);
        return *box;
    }

    // Sends the service's description of the selection, with the model type added, and returns the
    // data of the answer. What is offered therefore depends on what is selected at the time of the
    // call.
    static QJsonObject list()
    {
        QJsonObject body;
        EXPECT_EQ(service().getStructureInfo(&body), S_OK);
        body.insert("modelType", "smartAnimation");
        const QString address = getDomainUrlWithPath("pomraclientweb", "/beautify/scene/v1/animations");
        return QJsonDocument::fromJson(fetchFromStandIn(address, &body)).object()["data"].toObject();
    }
    // The best animation for the selection, or the best that moves so.
    static QVariantMap offered(const QString& motion = {})
    {
        const QJsonArray animations = list()["animations"].toArray();
        // The answer is taken as ranked, so the first match wins. Without a match the map is
        // empty, and that is what the request then gets.
        for (const QJsonValue animation : animations)
            if (motion.isEmpty() || animation.toObject()["motion"].toString() == motion)
                return animation.toObject().toVariantMap();
        return {};
    }

    bool applyOffered(const QString& motion = {})
    {
        // An end left from an earlier request would satisfy the wait at once, so the list is
        // emptied before asking. False from the request is what is expected when it starts;
        // whether it worked comes only with the signal.
        ends.clear();
        EXPECT_FALSE(service().requestSmartAnimation(offered(motion), {}));
        return waitUntil([&] { return !ends.isEmpty(); }, Long) && ends.last();
    }

    // Counts the whole main sequence, effects of decorations included, unlike
    // listMainSequenceEffects: the seven letters of "Hello!?" count as seven.
    int effects() const { return slide.timeline().mainSequenceCount(); }
    AnimationEffects effectsOf(Shape& shape) { return listShapeEffects(&slide, &shape.drawing()); }

    _Slide& slide;
    QVector<bool> ends;
    QMetaObject::Connection connection;
};

// Selection and slide both change between the request and its end. The three effects must still
// land on the list, one for each paragraph, and in a single step, so that one undo leaves the
// slide without effects.
TEST_F(SmartAnimations, goToWhatWasSelectedWhenTheyWereChosen)
{
    Shape& list = addText("First\rSecond\rThird");
    Shape& other = addText("Other", 500);
    list.select();
    const int steps = presentation().transactionTool().undoCount();
    ASSERT_FALSE(service().requestSmartAnimation(offered(), {}));
    other.select();
    presentation().slides().item(1)->select();
    ASSERT_TRUE(waitUntil([&] { return !ends.isEmpty(); }, Long));
    EXPECT_TRUE(ends.last());
    EXPECT_EQ(effectsOf(list).size(), 3U);
    EXPECT_TRUE(effectsOf(other).empty());
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
    presentation().transactionTool().undo();
    EXPECT_EQ(effects(), 0);
}

// Applying twice to the second box must leave two effects there, not four. For the first box the
// effects are compared as pointers: they have to be the very same objects, not equal ones made
// anew.
TEST_F(SmartAnimations, replaceTheShapesFormerOneAndLeaveOthersAlone)
{
    Shape& first = addText("First\rSecond\rThird");
    Shape& second = addText("One\rTwo", 500);
    first.select();
    ASSERT_TRUE(applyOffered());
    second.select();
    ASSERT_TRUE(applyOffered());
    const auto kept = effectsOf(first);
    ASSERT_TRUE(applyOffered());
    EXPECT_EQ(effectsOf(first), kept);
    EXPECT_EQ(effectsOf(second).size(), 2U);
}

// The shape goes after the request but before its end. That end must be told as a failure, and the
// slide's part of the saved file must match the one taken right after the removal, so that nothing
// half done stays behind.
TEST_F(SmartAnimations, failWhenTheirShapeIsGone)
{
    Shape& list = addText("First\rSecond");
    list.select();
    ASSERT_FALSE(service().requestSmartAnimation(offered(), {}));
    list.remove();
    // The deleter does nothing because the deck only borrows the presentation; an ordinary shared
    // pointer would delete it when the deck goes.
    const QByteArray before = partsOf(Deck(std::shared_ptr<_Presentation>(&presentation(), [](auto*) {})).saved())
                                  .value("ppt/slides/slide2.xml");
    ASSERT_TRUE(waitUntil([&] { return !ends.isEmpty(); }, Long));
    EXPECT_FALSE(ends.last());
    EXPECT_EQ(effects(), 0);
    EXPECT_EQ(partsOf(Deck(std::shared_ptr<_Presentation>(&presentation(), [](auto*) {})).saved())
                  .value("ppt/slides/slide2.xml"),
              before);
    idle();
}

// Here unitType and unitIndex say what the shape is. Neither the animation by paragraphs nor the
// counting number may put marks of its own over them, so both values are checked after each.
TEST_F(SmartAnimations, keepTheTagsOfDiagramsAndTitles)
{
    Shape& title = addText("First\rSecond");
    title.tags().add(TagKey::unitType, "a");
    title.tags().add(TagKey::unitIndex, "1");
    title.select();
    ASSERT_TRUE(applyOffered());
    EXPECT_EQ(title.tags().value(TagKey::unitType), "a");
    EXPECT_EQ(title.tags().value(TagKey::unitIndex), "1");

    title.textFrame().textRange().setText("Since 2026");
    ASSERT_TRUE(applyOffered()); // it counts
    EXPECT_EQ(title.tags().value(TagKey::unitType), "a");
    EXPECT_EQ(title.tags().value(TagKey::unitIndex), "1");
}

// The box without a unit type can be animated and the slide still counts as having animation 7.
// Once the title, which has a type, gets another one, the id is gone and reads as "-1".
TEST_F(SmartAnimations, takeThePlaceOfTheSlidesOwn)
{
    Shape& title = addText("Our garden");
    Shape& other = addText("One\rTwo", 500);
    title.tags().add(TagKey::unitType, "a");
    title.select();
    // The id is forgotten only for units that move already, see forgetSlideAnimationOf. So the
    // title needs effects before its second animation.
    ASSERT_TRUE(applyOffered());
    setSlideAnimationTags(&slide, "7", {});
    other.select();
    ASSERT_TRUE(applyOffered());
    EXPECT_EQ(slideAnimationId(&slide), "7");
    title.select();
    ASSERT_TRUE(applyOffered());
    EXPECT_EQ(slideAnimationId(&slide), "-1");
}

// The type tells none, one and several texts apart. Two boxes of one paragraph each have the same
// feature as one box with three paragraphs, and a single paragraph with a number in it gets num.
TEST_F(SmartAnimations, describeTheSelection)
{
    const struct {
        QStringList texts;
        const char* type;
        const char* feature;
    } cases[] = {{{}, "otherMore_or_multiMore", ""},
                 {{"One\rTwo\rThree"}, "text_box", "passage|taskList"},
                 {{"In 2026"}, "text_box", "noPassage|num"},
                 {{"One", "Two"}, "text_box_more", "passage|taskList"}};
    for (const auto& [texts, type, feature] : cases) {
        // Boxes of earlier rounds stay on the slide, so only the selection has to start empty.
        // select(false) then adds each new box to it instead of replacing the one before.
        presentation().selection().unselect();
        for (const QString& text : texts)
            addText(text).select(false);
        QJsonObject info;
        ASSERT_EQ(service().getStructureInfo(&info), S_OK);
        EXPECT_EQ(info["type"].toString(), type);
        EXPECT_EQ(info["feature"].toString(), feature);
    }
}

// With another md5 than the list gave, the download must be told as failed and the person's
// presentation must stay the active one. With the right md5 a different presentation becomes
// active and its show runs.
TEST_F(SmartAnimations, showTheirExamplesInAShow)
{
    const QJsonObject demo = list()["demos"].toObject()["en"].toObject();
    bool hasFailed = false;
    const auto failure =
        QObject::connect(&service(), &KSmartAnimationDataService::downloadTemplateFailed, [&] { hasFailed = true; });
    service().playDemoSlides(demo["url"].toString(), QString(32, '0')); // another file than the page was told of
    ASSERT_TRUE(waitUntil([&] { return hasFailed; }, Long));
    QObject::disconnect(failure);
    EXPECT_EQ(getActivePresentation(), &slide.presentation());

    service().playDemoSlides(demo["url"].toString(), demo["md5"].toString());
    const auto isPlaying = [] { return getActivePresentation() && getActivePresentation()->slideShowState() == 1; };
    ASSERT_TRUE(waitUntil(isPlaying, Long));
    EXPECT_NE(getActivePresentation(), &slide.presentation());
    SlideShow::running(*getActivePresentation())->end();
}

// No leaves everything. Yes with a shape selected takes only that shape's effects, and yes with
// nothing selected takes those of the whole slide. The last undo brings back just that last
// deletion: the two effects of the second box, not the four from the start.
TEST_F(SmartAnimations, areDeletedFromShapesAndFromSlides)
{
    Shape& first = addText("First\rSecond");
    Shape& second = addText("One\rTwo", 500);
    for (Shape* shape : {&first, &second}) {
        shape->select();
        ASSERT_TRUE(applyOffered());
    }
    KCommand* command = window().commands()->command("DeleteAnimation");
    first.select();
    // Queued before the trigger, because the question comes up while the command runs.
    queueDialogAnswer(7); // no
    command->trigger();
    EXPECT_EQ(effectsOf(first).size(), 2U);
    queueDialogAnswer(6);
    command->trigger();
    EXPECT_TRUE(effectsOf(first).empty());
    EXPECT_EQ(effectsOf(second).size(), 2U);

    presentation().selection().unselect();
    queueDialogAnswer(6);
    command->trigger();
    EXPECT_EQ(effects(), 0);
    presentation().transactionTool().undo();
    EXPECT_EQ(effects(), 2);
}

// --- decorations ---

class AnimatedLetters : public SmartAnimations
{
protected:
    // Sets up a title whose letters move one by one: a unit type, the slide's id and structure
    // code, and a linked copy for each letter of "Hello" with its own effect. That makes five
    // decorations and five effects in the main sequence, none of them on the title itself. All
    // copies are made in one transaction.
    AnimatedLetters()
        : title(addText("Hello"))
    {
        title.tags().add(TagKey::unitType, "a");
        setSlideAnimationTags(&slide, "1", "0_8_4_9");
        TransactionTool& tool = presentation().transactionTool();
        tool.begin();
        createCharacterCopies(title.drawing(), [this](drawing::AbstractShape& piece) {
            return slide.timeline().mainSequence().addEffect(piece.api(), animation::EffectType::Appear,
                                                             animation::EffectClass::Entrance)
                       ? S_OK
                       : E_FAIL;
        });
        tool.commit("letters");
    }

    // Joins the texts in the order in which findDecorations gives the pieces, so that a missing,
    // doubled or misplaced letter shows in the string.
    QString letters()
    {
        QString text;
        for (drawing::AbstractShape* piece : findDecorations(&slide, &title.drawing()))
            text += piece->api().textFrame().textRange().text();
        return text;
    }
    void type(const QString& text)
    {
        // A selection of length 0 behind the last character puts the cursor there, so keys add to
        // the title instead of replacing it. With an empty text the title is only opened for
        // editing.
        presentation().selection().setText(title, title.textFrame().textRange().length(), 0);
        turn(2);
        for (const QChar letter : text) {
            QKeyEvent press(QEvent::KeyPress, 0, Qt::NoModifier, letter);
            QApplication::sendEvent(&view(), &press);
        }
        turn(2);
    }
    void clickOut()
    {
        // The end of editing is when the letters take over the new text; until then the old ones
        // are there, but hidden.
        view().endInPlaceEditing();
        turn(2);
    }

    Shape& title;
};

// While the title is being edited its letters must be hidden. After the click outside there are 5
// + 2 = 7 of them, all visible, each with one effect.
TEST_F(AnimatedLetters, followWhatIsTypedAndGoBackWithIt)
{
    ASSERT_EQ(letters(), "Hello");
    const int steps = presentation().transactionTool().undoCount();
    type("!?");
    EXPECT_FALSE(findDecorations(&slide, &title.drawing()).front()->isVisibleSelf());
    clickOut();
    EXPECT_EQ(letters(), "Hello!?");
    EXPECT_EQ(effects(), 7);
    for (drawing::AbstractShape* piece : findDecorations(&slide, &title.drawing()))
        EXPECT_TRUE(piece->isVisibleSelf());
    // How many steps the typing and the new letters take is left open. Undoing all of them must
    // bring back title and letters together.
    while (presentation().transactionTool().undoCount() > steps)
        presentation().transactionTool().undo();
    EXPECT_EQ(letters(), "Hello");
    EXPECT_EQ(title.textFrame().textRange().text(), "Hello");
}

// Opening the title and leaving it without a key pressed must add no undo step and no change to
// save. The fixture has already changed the slide, so saved is set by hand first.
TEST_F(AnimatedLetters, stayAsTheyAreWhenNothingIsTyped)
{
    const int steps = presentation().transactionTool().undoCount();
    presentation().setSaved(true);
    type({});
    clickOut();
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps);
    EXPECT_EQ(presentation().saved(), TriTrue);
}

// The pieces follow within the title's own step: a single undo brings them back too, and to within
// 0.01 of their old place.
TEST_F(AnimatedLetters, moveWithTheirTitle)
{
    Shape& piece = findDecorations(&slide, &title.drawing()).front()->api();
    const float before = piece.left();
    TransactionTool& tool = presentation().transactionTool();
    tool.begin();
    title.setLeft(title.left() + 40);
    tool.commit("move");
    EXPECT_NEAR(piece.left(), before + 40, 0.6);
    tool.undo();
    EXPECT_NEAR(piece.left(), before, 0.01);
}

// Six shapes are selected, the title and its five letters, yet duplicating may add only one. The
// new title gets no letters, and the old one keeps exactly its own.
TEST_F(AnimatedLetters, belongToNoCopyOfTheirTitle)
{
    const int before = slide.shapes().count();
    title.select();
    for (drawing::AbstractShape* piece : findDecorations(&slide, &title.drawing()))
        piece->api().select(false);
    ASSERT_TRUE(view().editor().duplicate());
    EXPECT_EQ(slide.shapes().count(), before + 1);
    EXPECT_EQ(letters(), "Hello");
    presentation().transactionTool().undo();
    EXPECT_EQ(slide.shapes().count(), before);
}

// The box becomes a shadow by its subtype "f" and by the link to the text. Moving the text by (30,
// -20) takes it from (90, 300) to (120, 280). When both are selected it must end there too, and
// not at (150, 260), which would be the move of the selection plus that of following.
TEST_F(SmartAnimations, takeShadowsAlongWithTheirShapes)
{
    Shape& text = addText("A boat");
    Shape& shadow = *slide.shapes().addTextBox(90, 300, 320, 40);
    shadow.tags().add(TagKey::unitSubType, "f");
    setSlideAnimationTags(&slide, "1", "0_8_4_10"); // its titles have echoes, which stand where their title does
    ASSERT_EQ(linkDecorations(&text.drawing(), {&shadow.drawing()}), S_OK);
    TransactionTool& tool = presentation().transactionTool();
    text.select();
    ASSERT_TRUE(view().editor().nudge({30, -20}));
    EXPECT_EQ(shadow.frame().topLeft(), QPointF(120, 280));
    tool.undo();
    EXPECT_EQ(shadow.frame().topLeft(), QPointF(90, 300));
    shadow.select(false); // together they move once
    ASSERT_TRUE(view().editor().nudge({30, -20}));
    EXPECT_EQ(shadow.frame().topLeft(), QPointF(120, 280));
}

// A new font size must reach the letters within the same undo step. A mere move has to keep them:
// the lists are compared as pointers, so letters made anew would fail.
TEST_F(AnimatedLetters, lookLikeTheirTitle)
{
    TransactionTool& tool = presentation().transactionTool();
    const int steps = tool.undoCount();
    tool.begin();
    title.textFrame().textRange().font().setSize(40);
    tool.commit("larger");
    EXPECT_EQ(letters(), "Hello");
    EXPECT_EQ(effects(), 5);
    // Fetched only after the change of size, since that may replace the pieces.
    const DrawingShapes pieces = findDecorations(&slide, &title.drawing());
    for (drawing::AbstractShape* piece : pieces)
        EXPECT_NEAR(piece->api().textFrame().textRange().font().size(), 40, 0.1);
    EXPECT_EQ(tool.undoCount(), steps + 1);

    tool.begin();
    title.setTop(title.top() + 5);
    tool.commit("move");
    EXPECT_EQ(findDecorations(&slide, &title.drawing()), pieces);
}

// The letters are selected together with the title, but the animation is for the title alone. They
// must go, so the slide has fewer shapes by just their number.
TEST_F(AnimatedLetters, goWhenAllThatIsSelectedGetsAnotherAnimation)
{
    const size_t count = findDecorations(&slide, &title.drawing()).size();
    const int shapes = slide.shapes().count();
    title.select();
    for (drawing::AbstractShape* piece : findDecorations(&slide, &title.drawing()))
        piece->api().select(false);
    ASSERT_TRUE(applyOffered());
    EXPECT_EQ(slide.shapes().count(), shapes - int(count));
}

// The five letters are replaced by one shadow. Typing must then keep that very shape and not bring
// letters back, and the slide has no structure code any more.
TEST_F(AnimatedLetters, giveWayToAShadowThatStaysOne)
{
    title.select();
    ASSERT_TRUE(applyOffered("shadow"));
    const DrawingShapes shadow = findDecorations(&slide, &title.drawing());
    ASSERT_EQ(shadow.size(), 1U);
    type("!");
    clickOut();
    EXPECT_EQ(findDecorations(&slide, &title.drawing()), shadow);
    EXPECT_EQ(slideAnimationType(&slide), "");
}

// Animating the other box, which has no unit type, must leave the structure code, as the letters
// are still there. Deleting the title's animation takes letters and code together, while the other
// box keeps its effects.
TEST_F(AnimatedLetters, areForgottenWhenTheyAreDeletedBesideOthers)
{
    Shape& other = addText("One\rTwo", 500);
    other.select();
    ASSERT_TRUE(applyOffered());
    EXPECT_NE(slideAnimationType(&slide), "");
    title.select();
    queueDialogAnswer(6);
    window().commands()->command("DeleteAnimation")->trigger();
    EXPECT_EQ(letters(), "");
    EXPECT_FALSE(effectsOf(other).empty());
    EXPECT_EQ(slideAnimationType(&slide), "");
}

// Recognition must find the title once and its letters not at all; otherwise "Hello" would be read
// a second time, letter by letter.
TEST_F(AnimatedLetters, areNoContentOfTheSlide)
{
    const std::vector<Shape*> content = beautify_ai_recognize::visibleLeafShapes(slide);
    EXPECT_EQ(std::ranges::count(content, &title), 1);
    for (drawing::AbstractShape* piece : findDecorations(&slide, &title.drawing())) {
        EXPECT_EQ(std::ranges::count(content, &piece->api()), 0);
        EXPECT_FALSE(TakenContent().holdsContent(piece->api()));
    }
}

// Six shapes go, the title and its five letters, and one undo brings them back, still linked.
TEST_F(AnimatedLetters, goWithTheirTitle)
{
    const int before = slide.shapes().count();
    title.select();
    window().commands()->command("Delete")->trigger();
    EXPECT_EQ(slide.shapes().count(), before - 6);
    presentation().transactionTool().undo();
    EXPECT_EQ(slide.shapes().count(), before);
    EXPECT_EQ(letters(), "Hello");
}
