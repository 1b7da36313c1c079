// "Arrange" as a person meets it: the button, the pictures, the slide afterwards; and all that may come in between.
#include "zenpando/beautify/identify/arrange/kxpandosmartdiagramrecognizelayout.h"

#include "zenpando/beautify/identify/automatic/kxsmartdiagramrecognizedata.h"
#include "zenpando/beautify/identify/drawn_slides_test.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/edits_test.h"
#include "zenpando/document/units/shape_id_map.h"
#include "zenpando/web/pagescripts_test.h"

#include "host/drawing/slidepainter.h"
#include "host/package/journal.h"
#include "host/shell/contextmenu.h"
#include "host/shell/kcommand.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kpopupwidget.h"
#include "host/shell/useredit.h"
#include "host/testing/hostfixture.h"

#include <QApplication>
#include <QKeyEvent>
#include <QMenu>

using Layout = KxPandoSmartDiagramRecognizeLayout;

namespace
{

// Collects what the painter reports. Pictures are kept by scheme name, so one that is reported
// twice counts once, while ends shows a second end.
struct Pictures : LayoutFinished {
    void layoutFinished(const QString& scheme, const QImage& picture) override { all[scheme] = picture; }
    void layoutsEnded() override { ++ends; }

    QMap<QString, QImage> all;
    int ends = 0;
};

} // namespace

// Each test starts with a new slide that holds a heading and three cards, drawn as a user's edit
// and already settled. No tags are on it until a scheme is applied.
class Arranging : public HostFixture
{
protected:
    Arranging()
    {
        editByUser(presentation(), "draw", [&] {
            slide = presentation().slides().add(0, LayoutBlank).item(1);
            heading = drawn::heading(*slide);
            cards = drawn::cards(*slide, 3, 3);
            return S_OK;
        });
        slide->select();
        settle();
    }

    // Waits until no background work is open. The turns come first, so that work which an edit has
    // only queued can be listed before an empty list counts as done.
    void settle()
    {
        turn(2);
        ASSERT_TRUE(waitUntil([] { return OpenWork::all().isEmpty(); }, 60000));
    }
    void edit(const std::function<void()>& change)
    {
        editByUser(presentation(), "edit", [&] { return change(), S_OK; });
        settle();
    }

    // The listener belongs to layout, so the returned reference dies with the next reset of
    // layout. It is added before markTags so that no picture is missed. A function that returns a
    // value can't use ASSERT, hence the exception.
    Pictures& startPainting()
    {
        layout.reset(Layout::createRecognizeLayout(*slide, nullptr));
        if (!layout)
            throw std::runtime_error("no arrangements");
        auto listener = std::make_unique<Pictures>();
        Pictures& pictures = *listener;
        layout->addListener(std::move(listener));
        layout->markTags();
        return pictures;
    }
    // The list must hold a scheme with this count, as the result of find is used unchecked.
    QString firstSchemeOf(size_t count) const
    {
        return std::ranges::find(layout->schemes(), count, &identify::layout::Scheme::itemCount)->name;
    }
    // Tells whether a diagram was arranged: the list is empty while no shape has the "d" tag.
    QStringList numbers() const // with the index of each
    {
        QStringList all;
        for (const auto& [id, shape] : BEAUTIFYDOCUMENT::collectSlideShapeIdMap(*slide))
            if (shape->tags().value(TagKey::unitSubType) == "d")
                all << shape->textFrame().textRange().text() + ' ' + shape->tags().value(TagKey::unitIndex);
        return all;
    }

    KCommand& command() const { return *window().commands()->command("ArrangeDiagram"); }
    // Leaves the shape selected, which openPage relies on for the context menu.
    bool isOfferedFor(Shape& shape) const
    {
        shape.select();
        command().update();
        return command().isVisible() && command().isEnabled();
    }
    // Takes the user's way: select, open the menu, press Return on the entry. A failed ASSERT
    // leaves only this helper, so a test that must stop there wraps the call in
    // ASSERT_NO_FATAL_FAILURE.
    void openPage(const QString& awaited)
    {
        ASSERT_TRUE(isOfferedFor(*cards[0].item(1)));
        showContextMenu(view(), {100, 100});
        auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
        ASSERT_TRUE(menu);
        for (QAction* entry : menu->actions())
            if (entry->text() == "Arrange")
                menu->setActiveAction(entry);
        press(Qt::Key_Return);
        ASSERT_TRUE(waitUntil([] { return !KxWebViewHost::instances().isEmpty(); }, 60000));
        page = KxWebViewHost::instances().last();
        ASSERT_TRUE(shows(awaited));
    }
    // Gives an invalid value while the page is loading. That reads as false, so shows simply goes
    // on waiting.
    QVariant inPage(const QString& script) const
    {
        return page->isScriptReady() ? runInPage(*page, script) : QVariant();
    }
    // offsetParent is null for an element inside something with display: none, so this asks for
    // more than its presence. The selector goes between single quotes and must contain none
    // itself.
    bool shows(const QString& selector) const
    {
        return waitUntil(
            [&] { return inPage(QString("!!document.querySelector('%1')?.offsetParent").arg(selector)).toBool(); },
            60000);
    }
    // page turns null when its widget is destroyed. The loop is turned in the condition so that a
    // deletion put off until later can happen.
    bool pageGoes()
    {
        return waitUntil([&] { return turn(), !page; }, 20000);
    }
    static void press(Qt::Key key, const QString& text = {}) // where a keyboard would send it
    {
        QWidget* menu = QApplication::activePopupWidget();
        // The press may destroy its own target, for instance by closing the menu or the page. The
        // guarded pointer then turns null and the release is not sent.
        const QPointer<QWidget> target = menu ? menu : QApplication::focusWidget();
        ASSERT_TRUE(target);
        for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease})
            if (QKeyEvent event(type, key, Qt::NoModifier, text); target)
                QApplication::sendEvent(target, &event);
    }
    // Returns before the script has run, and a selector that finds nothing goes unnoticed. So wait
    // for the element before and for the effect after.
    void click(const QString& selector) const
    {
        page->getWebView()->page()->runJavaScript(QString("document.querySelector('%1').click()").arg(selector));
    }

    _Slide* slide = nullptr;
    Shape* heading = nullptr;
    std::vector<ShapeRange> cards;
    std::unique_ptr<Layout> layout;
    QPointer<KxWebViewContainer> page;
};

TEST_F(Arranging, eachSchemeGivesTheSlideOfItsPictureAndKeepsOtherThingsFree)
{
    Shape* photo = nullptr;
    edit([&] {
        // One card is a group and a photo stands at the right, so the schemes must cope with both.
        cards[1].group();
        photo = slide->shapes().addPicture(pngOf(plainImage(Qt::yellow)), 0, 0);
        photo->setFrame({830, 230, 120, 200});
    });
    // Taken before painting, so the last check also proves that painting leaves no trace on the
    // slide.
    const std::string before = contentOf(presentation());
    const Pictures& painted = startPainting();
    settle();
    EXPECT_EQ(layout->currentScheme(), "3-1");
    EXPECT_EQ(painted.ends, 1);
    EXPECT_GE(painted.all.size(), 10);
    // Equal sizes mean that every scheme got a picture and no two share a name.
    EXPECT_EQ(painted.all.size(), int(layout->schemes().size()));

    // A copy, because the resets below destroy the listener that painted refers to.
    const QMap<QString, QImage> pictures = painted.all;
    for (auto picture = pictures.begin(); picture != pictures.end(); ++picture) {
        SCOPED_TRACE(picture.key().toStdString());
        layout.reset(Layout::createRecognizeLayout(*slide, nullptr));
        ASSERT_EQ(layout->applyScheme(picture.key()), S_OK);
        // Compared pixel by pixel, so 0.75 must be the scale that the painter uses.
        EXPECT_TRUE(drawing::paintSlide(*slide, 0.75) == *picture);
        // A scheme's name begins with its number of items, as in "3-1".
        EXPECT_EQ(numbers().size(), picture.key().left(1).toInt());
        for (const auto& [id, shape] : BEAUTIFYDOCUMENT::collectSlideShapeIdMap(*slide)) {
            if (shape == photo || shape == heading)
                continue;
            EXPECT_FALSE(shape->frame().intersects(photo->frame()));
            EXPECT_GT(shape->top(), heading->textFrame().textRange().boundTop() + 40);
            EXPECT_TRUE(QRectF(0, 0, 960, 540).contains(shape->frame()));
        }
        // Each scheme has to start from the same slide, and the next layout needs the recognition
        // to be finished again.
        presentation().transactionTool().undo();
        settle();
    }
    EXPECT_TRUE(contentOf(presentation()) == before);
}

TEST_F(Arranging, newItemsCountOnAndTheResultCanBeArrangedAgainAfterSaving)
{
    startPainting();
    ASSERT_EQ(layout->applyScheme(firstSchemeOf(4)), S_OK);
    EXPECT_EQ(numbers(), QStringList({"01 1_1_1", "02 1_2_1", "03 1_3_1", "04 1_4_1"}));
    settle();
    EXPECT_TRUE(isOfferedFor(*cards[0].item(1)));

    // From here on slide points into the reopened deck, so the tags must have survived saving.
    QByteArray file;
    presentation().saveToBytes(file);
    const Deck reopened = deckFrom(file);
    slide = &reopened.on(slide->index());
    EXPECT_TRUE(hasUniformItems(*slide, true));
    startPainting();
    EXPECT_TRUE(layout->currentScheme().startsWith("4-"));
    ASSERT_EQ(layout->applyScheme(firstSchemeOf(6)), S_OK);
    // The first three are skipped; the fourth keeps its number, and the new ones go on from it.
    EXPECT_EQ(numbers().mid(3), QStringList({"04 1_4_1", "05 1_5_1", "06 1_6_1"}));
    // layout outlives the local deck unless it is dropped here.
    layout.reset();
}

// Its tags tell of three items then.
TEST_F(Arranging, followsWhatIsDeletedAndCopiedInATaggedDiagram)
{
    layout.reset(Layout::createRecognizeLayout(*slide, nullptr));
    // Applying even the current scheme writes the tags that the edits below then contradict.
    ASSERT_EQ(layout->applyScheme(layout->currentScheme()), S_OK);
    const auto expectItems = [&](size_t count) {
        EXPECT_TRUE(isOfferedFor(*cards[0].item(1)));
        layout.reset(Layout::createRecognizeLayout(*slide, nullptr));
        ASSERT_TRUE(layout);
        EXPECT_EQ(layout->itemCount(), count);
    };
    edit([&] { cards[1].remove(); });
    expectItems(2);
    presentation().transactionTool().undo();
    // The cards are 224 apart. Moving all three left by half of that and copying the last one 224
    // further right gives a centred row of four. The move comes first because the copy's place is
    // taken from the moved card.
    edit([&] {
        for (int i = 0; i < 3; ++i)
            for (Shape* shape : cards[i])
                shape->setLeft(shape->left() - 112);
        for (Shape* shape : cards[2])
            shape->duplicate()->setFrame(shape->frame().translated(224, 0));
    });
    expectItems(4);
}

TEST_F(Arranging, aFailureAtAnyPointLeavesNothing)
{
    edit([&] { cards[1].group(); });
    layout.reset(Layout::createRecognizeLayout(*slide, nullptr));
    // No scheme has this name.
    EXPECT_EQ(layout->applyScheme("7-1"), E_FAIL);
    const std::string before = contentOf(presentation());
    // 6 has to add items and 2 to remove some, so both ways are broken off.
    for (const size_t count : {6, 2}) {
        HRESULT code = E_FAIL;
        // Lets a later change fail each time: the 1st, 2nd, 4th, 7th, 11th and so on. The growing
        // steps keep the number of runs small. The loop ends once the failure lies beyond the last
        // change and the scheme goes through.
        for (int change = 1; failed(code) && change < 100000; change += 1 + change / 2) {
            ASSERT_TRUE(contentOf(presentation()) == before) << change;
            presentation().journal().failAt(change);
            code = layout->applyScheme(firstSchemeOf(count));
            // Switched off at once, so that the comparison and the undo don't run into it.
            presentation().journal().failAt(0);
        }
        ASSERT_EQ(code, S_OK);
        EXPECT_EQ(numbers().size(), int(count));
        presentation().transactionTool().undo();
    }
}

TEST_F(Arranging, paintingEndsOnceWhateverHappensAndOldSchemesAreRefused)
{
    // The order matters: the undo takes back the edit of the first case, and closing comes last
    // because nothing can be painted after it.
    const std::function<void()> happenings[] = {
        [&] { edit([&] { heading->setTop(20); }); },
        [&] { presentation().transactionTool().undo(); },
        [&] {
            edit([&] { slide->remove(); });
            presentation().transactionTool().undo();
            slide->select();
        },
        [&] {
            presentation().setSaved(true);
            presentation().close();
        },
    };
    for (const auto& happen : happenings) {
        const Pictures& pictures = startPainting();
        // With one picture there, the painting is under way when it is disturbed.
        ASSERT_TRUE(waitUntil([&] { return !pictures.all.isEmpty(); }, 60000));
        happen();
        settle();
        turn(2);
        EXPECT_EQ(pictures.ends, 1);
        // The slide is no longer the one that the schemes were made for, even if an undo brought
        // back the same content.
        EXPECT_EQ(layout->applyScheme(firstSchemeOf(2)), E_FAIL);
    }
}

TEST_F(Arranging, theHiddenCopyGoesAfterTheLastPictureOrWithThePainter)
{
    layout.reset(Layout::createRecognizeLayout(*slide, nullptr));
    const identify::diagram::Diagram diagram = getOrRecognizeSlide(*slide)->diagrams.front().detached();
    for (const bool stopped : {false, true}) {
        auto workingCopy = std::make_unique<KxDiagramDirtyDocument>();
        // Taken before the copy moves into the painter, as it can't be reached from here
        // afterwards.
        const SlideReference hidden(workingCopy->dirtySlideOf(*slide));
        auto painter = std::make_unique<identify::exten::DiagramOperate>(std::move(workingCopy), *slide, diagram,
                                                                         layout->schemes());
        painter->markTags();
        // markTags only queues the painting, so the copy is still open at this point.
        ASSERT_FALSE(hidden.isClosed());
        // Without this the painter closes the copy itself after its last scheme; with it the copy
        // goes along with its owner.
        if (stopped)
            painter.reset();
        settle();
        EXPECT_TRUE(hidden.isClosed()) << stopped;
    }
}

TEST_F(Arranging, isOfferedOnlyForDiagramsOfLikeItems)
{
    EXPECT_TRUE(isOfferedFor(*cards[2].item(4)));
    EXPECT_FALSE(isOfferedFor(*heading));
    // After this the cards no longer form a diagram of like items, though none of them was
    // changed.
    edit([&] { drawn::box(*slide, {200, 290, 560, 4}); }); // runs through all cards
    EXPECT_FALSE(isOfferedFor(*cards[2].item(4)));
}

TEST_F(Arranging, thePageShowsEachCountAndAppliesAClick)
{
    const std::string before = contentOf(presentation());
    const int steps = presentation().transactionTool().undoCount();
    // Waits for a picture in the current scheme, not just for its frame.
    openPage(".scheme.current img[src]");
    EXPECT_EQ(inPage("document.querySelector('[aria-checked=true]').textContent").toString(), "3");
    click("[data-value=\"1\"]");
    ASSERT_TRUE(shows("#message.problem"));
    // An element's id is also a global variable in the page, so message needs no lookup. Going
    // from 3 items to 1 removes 2.
    EXPECT_EQ(inPage("message.textContent").toString(), "The last 2 items will be removed.");
    // Closing without a choice must leave no edit, no undo step and no cached layout; the
    // selection is the one that openPage made.
    page->window()->close();
    ASSERT_TRUE(pageGoes());
    settle();
    EXPECT_FALSE(KxPandoSmartDiagramRecognizeLayoutCache::find(*slide));
    EXPECT_TRUE(contentOf(presentation()) == before);
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps);
    EXPECT_EQ(presentation().selection().shapes().shapes(), std::vector{cards[0].item(1)});

    openPage(".scheme");
    click(".one-more");
    click(".scheme");
    ASSERT_TRUE(pageGoes());
    EXPECT_EQ(numbers().size(), 4);
    // Adding an item and applying the scheme together make one undo step.
    EXPECT_EQ(presentation().transactionTool().undoCount(), steps + 1);
}

TEST_F(Arranging, thePageIsWorkedWithTheKeyboard)
{
    // The focus must start on the present count, or the keys below would go astray.
    ASSERT_NO_FATAL_FAILURE(openPage("[data-value=\"3\"]:focus"));
    press(Qt::Key_Right);
    ASSERT_TRUE(shows(".one-more:focus"));
    press(Qt::Key_Space, " ");
    ASSERT_TRUE(shows(".one-more[aria-checked=true]"));
    for (int tab = 0; tab < 3; ++tab)
        press(Qt::Key_Tab, "\t");
    ASSERT_TRUE(shows(".scheme:focus"));
    press(Qt::Key_Return, "\r");
    ASSERT_TRUE(pageGoes());
    EXPECT_EQ(numbers().size(), 4);
}

TEST_F(Arranging, thePageSaysWhenThereIsNoRoom)
{
    layout.reset(Layout::createRecognizeLayout(*slide, nullptr));
    ASSERT_EQ(layout->applyScheme(firstSchemeOf(3)), S_OK);
    // The label leaves no place for any scheme. The diagram is still offered, so the page opens
    // and has to explain itself.
    edit([&] { drawn::label(*slide, {330, 260, 600, 80}, "Draft, not final", 54); }); // across its middle
    ASSERT_NO_FATAL_FAILURE(openPage("#empty"));
    press(Qt::Key_Escape);
    EXPECT_TRUE(pageGoes());
}

TEST_F(Arranging, thePageTellsOfAFailureAndTriesAgain)
{
    openPage(".scheme");
    // The painting ends first, so the edit disturbs finished pictures and the click meets outdated
    // schemes.
    settle();
    edit([&] { heading->setTop(20); });
    click(".scheme:not(.current)");
    ASSERT_TRUE(shows("#failed"));
    // The refused scheme must not have left any tags.
    EXPECT_TRUE(numbers().isEmpty());
    click("#failed .retry");
    EXPECT_TRUE(shows(".scheme")); // and the application quits while it paints
}
