// The window and its parts, as users and add-ons meet them.
#include "host/addons/kloadingtoast.h"
#include "host/addons/kpomracore.h"
#include "host/base/events.h"
#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/runtime/recentfiles.h"
#include "host/shell/builtincommands.h"
#include "host/shell/commandbutton.h"
#include "host/shell/hostcommands.h"
#include "host/shell/ikview.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kpopupwidget.h"
#include "host/shell/krbtabwidget.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxsubwindow.h"
#include "host/shell/kxtaskpanecontainer.h"
#include "host/shell/kxview.h"
#include "host/shell/noteswidget.h"
#include "host/shell/quickhelp.h"
#include "host/shell/slideclipboard.h"
#include "host/shell/slideeditor.h"
#include "host/shell/slidelistwidget.h"
#include "host/shell/slideshow.h"
#include "host/shell/widgets/dialogs.h"
#include "host/shell/widgets/kcolorcombobox.h"
#include "host/shell/widgets/kliteprogress.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/shell/widgets/kskin.h"
#include "host/testing/hostfixture.h"

#include <QDialog>
#include <QLabel>
#include <QLineEdit>
#include <QMouseEvent>
#include <QPointer>

namespace
{

// Everything that the core application hears, in order.
class Recorder : public QObject, public IKCoreNotifyFilter
{
public:
    // Without an argument it listens to the core application; a test that passes a window hears
    // only what that window sends.
    explicit Recorder(KNotifySource& source = *kxApp->coreApplication())
        : m_source(source)
    {
        source.addNotifyFilter(this);
        // The removal of a document is a signal, not a notice. Put into the same list as -1, it
        // keeps its place among the notices, so a test can check what came before and after it.
        connect(kxApp->coreApplication(), &IKApplication::documentRemoved, this, [this] { heard.append(-1); });
    }
    // The source is used once more here, so it must outlive the recorder. A test that listens to a
    // window of its own declares the window first.
    ~Recorder() override { m_source.removeNotifyFilter(this); }
    int notify(const ovoNotify& notice) override
    {
        heard.append(int(notice.id));
        return 1;
    }
    // Order and repeats stay as they were heard. A test names the notices it cares about, and
    // others in between don't disturb it.
    QList<int> heardOf(const QList<int>& ids) const
    {
        QList<int> chosen;
        for (const int id : heard)
            if (ids.contains(id))
                chosen.append(id);
        return chosen;
    }

    QList<int> heard; // -1: a document was removed

private:
    KNotifySource& m_source;
};

// Goes straight to the widget and is handled before the call returns; no window system decides who
// is under the pointer.
void sendMouse(QWidget& widget, QEvent::Type type, const QPointF& at)
{
    // Qt tells which button caused the event apart from those held down after it: a press has left
    // and left, a move has none and left, a release has left and none.
    const Qt::MouseButtons buttons = type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton;
    const Qt::MouseButton button = type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton;
    QMouseEvent event(type, at, widget.mapToGlobal(at.toPoint()), button, buttons, Qt::NoModifier);
    QCoreApplication::sendEvent(&widget, &event);
}

// Counts how often a button asks whether there is something to open, and hands out the same
// content widget each time as long as that lives.
class CountingGallery : public KxGalleryCommand
{
public:
    using KxGalleryCommand::KxGalleryCommand;

    bool isExtensible() override
    {
        ++asked;
        return true;
    }
    QWidget* createExtendedWidget(QWidget* parent) override
    {
        // The parent matters only for the first call. Later calls return the old widget, and
        // whoever asked must take it in.
        if (!content)
            content = new QLabel(QStringLiteral("content"), parent);
        return content;
    }

    int asked = 0;
    // Becomes null if a popup takes the content with it into its end; the popup test relies on
    // that.
    QPointer<QWidget> content;
};

class CountedCommand : public KCommand
{
public:
    CountedCommand(KMainWindow* window, QObject* parent)
        : KCommand(window, parent)
    {
        ++made;
    }
    // Shared by all windows and kept from test to test, so a test sets it to 0 before it counts.
    static int made;
};
int CountedCommand::made = 0;

// Registered for KxMainWindow under this name. Asked for with a view in place of the main window,
// the factory is expected to give null.
const KCommandFactoryItem<CountedCommand, KxMainWindow> countedItem("CountedCommand");

} // namespace

class Shell : public HostFixture
{
protected:
    // Its click is the add-on's where that is installed.
    static const KCommand* commandOfPlusButton(const KxView& view)
    {
        // Goes by the exact class name at run time, so a derived class would not be found. Null if
        // there is no such widget or if it has no button; callers check that before they use the
        // command.
        for (QWidget* widget : view.quickHelpWidgets())
            if (qstrcmp(widget->metaObject()->className(), "KxPandoSlideSmartWidget") == 0)
                if (const auto* button = widget->findChild<KQuickHelpShadowButton*>())
                    return button->getDefaultCommand();
        return nullptr;
    }
};

TEST_F(Shell, aDocumentOpensAndClosesInAFixedOrder)
{
    Recorder recorder;
    // Only these are compared; further notices may come in between without breaking the test.
    const QList<int> watched{
        NotifySourceKnown, NotifyOpened, NotifyClosing, NotifyClosed, NotifyActivated, NotifyWindowClosing, -1};
    window().showDocument(*DocumentCollection::instance().create());
    EXPECT_EQ(recorder.heardOf(watched),
              (QList<int>{NotifyOpened, NotifySourceKnown, NotifyActivated, NotifyActivated}));

    // Forgets the opening, so that the second comparison begins with the closing.
    recorder.heard.clear();
    // Turned into a source while the window still lives. After the closing only its address is
    // compared; nothing is read through it.
    const KNotifySource* closing = window().currentSubWindow();
    struct : IKCoreNotifyFilter {
        int notify(const ovoNotify& notice) override
        {
            if (notice.id == NotifyWindowClosing)
                sources.append(notice.source);
            return 1;
        }
        QList<const KNotifySource*> sources;
    } hub; // bars of add-ons listen there
    DocumentCollection::instance().notices().addNotifyFilter(&hub);
    EXPECT_TRUE(window().closeDocument(*window().currentSubWindow()));
    // The filter lives on the stack of this test, so it has to be taken off before the test ends.
    DocumentCollection::instance().notices().removeNotifyFilter(&hub);
    EXPECT_EQ(hub.sources, QList<const KNotifySource*>{closing});
    // The document that was there before comes to the front again, and it must be maximized.
    EXPECT_TRUE(window().currentSubWindow()->isMaximized());
    // The removal, -1, comes after NotifyClosed and before the remaining document is activated.
    // Listeners can thus still expect the document when they hear that it is closed.
    EXPECT_EQ(recorder.heardOf(watched),
              (QList<int>{NotifyClosing, NotifyWindowClosing, NotifyClosed, -1, NotifyActivated, NotifyActivated}));
}

TEST_F(Shell, aDocumentMovesToAnotherWindowWithItsSelection)
{
    KxMainWindow second;
    KSubWindow* moved = window().currentSubWindow();
    presentation().slides().item(3)->select();
    QStringList told;
    // Asks at the moment of the signal which main window the document belongs to. The first signal
    // must come while that is still the old one, the second when it is the new one; "late" and
    // "early" name the two ways to get it wrong.
    QObject::connect(kxApp->childProcess(), &KChildProcess::beforeSubWinMoveTo, &second,
                     [&](KSubWindow* subWindow, KxMainWindow* target) {
                         told.append(kxApp->findRelativeMainWindowX(subWindow) == target ? "late" : "before");
                     });
    QObject::connect(kxApp->childProcess(), &KChildProcess::afterSubWinMoveTo, &second,
                     [&](KSubWindow* subWindow, KxMainWindow* target) {
                         told.append(kxApp->findRelativeMainWindowX(subWindow) == target ? "after" : "early");
                     });
    EXPECT_TRUE(window().moveSubWindow(*moved, second));
    EXPECT_EQ(told, (QStringList{"before", "after"}));
    ASSERT_EQ(second.currentSubWindow(), moved);

    // From now on its notices go there, and its bars work on the document that they lie over.
    Recorder former(window());
    Recorder current(second);
    // There and back makes two changes, hence two equal notices below.
    moved->content()->setViewType(KxSubWindow::MasterView);
    moved->content()->setViewType(KxSubWindow::NormalView);
    _Presentation& presentation = moved->presentation();
    presentation.selection().setShapes(ShapeRange({presentation.slides().item(3)->shapes().item(1)}));
    // Not only the chosen notices: the former window must hear nothing at all of what the moved
    // document does.
    EXPECT_EQ(former.heard, QList<int>());
    EXPECT_EQ(current.heardOf({NotifyViewTypeChanged, NotifyShapeSelection}),
              (QList<int>{NotifyViewTypeChanged, NotifyViewTypeChanged, NotifyShapeSelection}));
    // A command belongs to one main window. The bars over the slide therefore need commands of the
    // second window after the move, not those they were made with.
    const KCommand* plus = commandOfPlusButton(*moved->content()->slideView());
    ASSERT_TRUE(plus);
    EXPECT_EQ(plus->mainWindow(), &second);
    presentation.slides().item(3)->select();
    EXPECT_EQ(second.activePresentation()->selection().currentSlide()->index(), 3);
    // Its only document has left, so the first window has no view to offer.
    EXPECT_EQ(window().getActiveView(), nullptr);
    // Brought back while the second window still exists; that one ends with this test, and the
    // document must not lie in it then.
    EXPECT_TRUE(second.moveSubWindow(*moved, window()));
}

TEST_F(Shell, aDeckThatCannotBeOpenedGivesOneClearWordAndEndsTheLongOperation)
{
    Recorder recorder;
    EXPECT_FALSE(openDocument("/nowhere/deck.pptx", window()));
    // The end is told on failure, too. A listener that shows a waiting state at the beginning
    // would otherwise stay in it.
    EXPECT_EQ(recorder.heardOf({NotifyLongOperationBegins, NotifyLongOperationEnds}),
              (QList<int>{NotifyLongOperationBegins, NotifyLongOperationEnds}));
    ASSERT_EQ(shownBoxTexts().size(), 1);
    EXPECT_FALSE(shownBoxTexts().first().isEmpty());
    // A path that could not be opened must not get into the list.
    EXPECT_TRUE(recentFiles(RecentDocuments).isEmpty());
}

TEST_F(Shell, aSaveThatFailsSaysSoAndKeepsTheDocumentOpen)
{
    view().page()->shapes().item(1)->textFrame().textRange().setText("Beans");
    // The answer to the dialog that asks for a name. The folder doesn't exist, so the writing
    // fails after the user has done his part.
    queueDialogAnswer("/nowhere/deck.pptx");
    EXPECT_FALSE(saveDocument(presentation(), &window()));
    ASSERT_EQ(shownBoxTexts().size(), 1);
    EXPECT_FALSE(shownBoxTexts().first().isEmpty());
    // Still counts as changed; otherwise closing would ask nothing and the text would be lost.
    EXPECT_EQ(presentation().saved(), TriFalse);

    // Closing asks; who wants to save and can't, stays.
    queueDialogAnswer(AnswerYes);
    queueDialogAnswer("/nowhere/deck.pptx");
    EXPECT_FALSE(window().closeDocument(*window().currentSubWindow()));
    EXPECT_EQ(view().page()->shapes().item(1)->textFrame().textRange().text(), "Beans");
}

TEST_F(Shell, quittingAsksAboutChanges)
{
    QTemporaryDir folder;
    const QString path = folder.filePath("garden.pptx");
    queueDialogAnswer(path);
    // Saved once before the change, so the document has a path. Quitting then needs just the one
    // answer, yes, and no name.
    ASSERT_TRUE(saveDocument(presentation(), &window()));
    presentation().slides().item(1)->shapes().item(1)->textFrame().textRange().setText("Beans");
    queueDialogAnswer(AnswerYes);
    kxApp->shutDown();
    // Read from the disk again, as the open document would show the new text even if nothing had
    // been written.
    const std::unique_ptr<_Presentation> saved = _Presentation::open(path);
    ASSERT_TRUE(saved);
    EXPECT_EQ(saved->slides().item(1)->shapes().item(1)->textFrame().textRange().text(), "Beans");
}

TEST_F(Shell, theLastOfTheSelectedSlidesIsTheCurrentOne)
{
    Selection& selection = presentation().selection();
    // An ascending choice, a descending one and a single slide. In the second the last chosen
    // slide is not the last in the deck, which tells the two meanings apart.
    for (const QVector<int>& positions : {QVector<int>{0, 2}, QVector<int>{2, 1}, QVector<int>{1}}) {
        selection.setSlides(presentation().slides().range(positions));
        EXPECT_EQ(selection.type(), Selection::SlidesSelected);
        // Positions count from 0, the index of a slide from 1: for {2, 1} the last position is 1,
        // so slide 2 is current.
        EXPECT_EQ(selection.currentSlide()->index(), positions.last() + 1);
        EXPECT_EQ(view().page(), selection.currentSlide());
    }
    // The loop ended on slide 2. Typing in one of its shapes selects that shape in place of the
    // slide.
    view().editor().beginTyping(*view().page()->shapes().item(2));
    EXPECT_EQ(selection.type(), Selection::ShapesSelected);

    // A presentation without a window has a selection of its own. Selecting in it must change
    // neither the selection of the shown document nor the page in view: still one shape, still
    // slide 2.
    const std::unique_ptr<_Presentation> hidden = _Presentation::create();
    hidden->selection().setShapes(hidden->slides().item(1)->shapes().range());
    EXPECT_EQ(selection.shapes().count(), 1);
    EXPECT_EQ(view().page(), presentation().slides().item(2));
}

TEST_F(Shell, savingUnderANewNameTellsTheRecentList)
{
    QTemporaryDir folder;
    const QString path = folder.filePath("garden.pptx");
    queueDialogAnswer(path);
    EXPECT_TRUE(saveDocument(presentation(), &window()));
    // One entry, not one for each step of the saving.
    ASSERT_EQ(recentFiles(RecentDocuments).size(), 1);
    EXPECT_EQ(recentFiles(RecentDocuments).first().path, path);
    EXPECT_EQ(presentation().saved(), TriTrue);
}

TEST_F(Shell, notesAreSavedWhileTheUserStillTypesThem)
{
    QTemporaryDir folder;
    const QString path = folder.filePath("notes.pptx");
    auto* notes = window().findChild<NotesWidget*>();
    // Goes into the widget as typing does; nothing here tells the document about it. The save must
    // fetch the text itself.
    notes->insertPlainText("Water the beans");
    queueDialogAnswer(path);
    ASSERT_TRUE(saveDocument(presentation(), &window()));
    const std::unique_ptr<_Presentation> saved = _Presentation::open(path);
    ASSERT_TRUE(saved);
    EXPECT_EQ(saved->slides().item(1)->notesText(), "Water the beans");

    notes->insertPlainText("!");
    // After the save the document counts as unchanged. One more character has to mark it as
    // changed without any save or change of focus, though it may take a moment.
    EXPECT_TRUE(waitUntil([this] { return presentation().saved() == TriFalse; }, 2000));
}

TEST_F(Shell, commandsFollowTheSelection)
{
    KCommand* copy = window().commands()->command("Copy");
    ASSERT_TRUE(copy);
    // Enabled first and disabled after, so a command that never changes its state fails in one of
    // the two rounds.
    for (const bool selected : {true, false}) {
        if (selected)
            presentation().selection().setShapes(ShapeRange({view().page()->shapes().item(1)}));
        else
            presentation().selection().unselect();
        // The state of a command may lag behind the selection, so the events run until it fits or
        // a second is over.
        EXPECT_TRUE(waitUntil([&] { return copy->isEnabled() == selected; }, 1000));
    }
}

TEST_F(Shell, beautifyCallsItsSourceBackAtOnce)
{
    // Stands for the one who asks for the command. Its result must come out of the command
    // unchanged, which E_ABORT shows.
    struct Source : IActionTarget {
        int calls = 0;
        bool nests = false;
        HRESULT execute(int id, int parameter, const QVariant& option, IActionTarget* source) override
        {
            ++calls;
            // The count has already grown. With nesting, call 1 starts the same command again with
            // itself as the source, and call 2 ends the chain with E_ABORT; without the check of
            // the count it would never end.
            return nests && calls == 1 ? kxApp->actionTarget()->execute(id, parameter, option, source) : E_ABORT;
        }
    };
    const int id = kxApp->findOvoCmd(0, "Beautify").id;
    Source plain;
    EXPECT_EQ(window().actionTarget()->execute(id, 0, {}, &plain), E_ABORT);
    EXPECT_EQ(plain.calls, 1);

    Source nested;
    nested.nests = true;
    EXPECT_EQ(window().actionTarget()->execute(id, 0, {}, &nested), E_ABORT);
    // One call from the window's target and one from the application's, with the same result
    // handed through both.
    EXPECT_EQ(nested.calls, 2);

    // Deletes itself during the call, so the command may not touch its source once execute has
    // returned.
    struct ShortLived : IActionTarget {
        HRESULT execute(int, int, const QVariant&, IActionTarget*) override
        {
            delete this;
            return S_OK;
        }
    };
    EXPECT_EQ(window().actionTarget()->execute(id, 0, {}, new ShortLived), S_OK);
    // Without a source there is nobody to call back, and the command fails.
    EXPECT_EQ(window().actionTarget()->execute(id, 0, {}, nullptr), E_FAIL);
    // None of the calls changed the document, so none may leave a step to undo.
    EXPECT_EQ(presentation().transactionTool().undoCount(), 0);
}

TEST_F(Shell, commandsAreMadeOnceForEachWindow)
{
    // A name that nobody registered gives null, as does a known name with the wrong kind of
    // window.
    EXPECT_EQ(KCommandFactory::createCommand("NobodysCommand", &window(), &window()), nullptr);
    EXPECT_EQ(KCommandFactory::createCommand("CountedCommand", &view(), &window()), nullptr);

    CountedCommand::made = 0;
    // Stands in for the real command, which is made at the first trigger. An update must not make
    // it, and the second trigger must use the one from the first.
    KProxyCommand proxy(&window(), &window(), "CountedCommand");
    proxy.update();
    EXPECT_EQ(CountedCommand::made, 0);
    proxy.trigger();
    proxy.trigger();
    EXPECT_EQ(CountedCommand::made, 1);

    KxMainWindow second;
    proxy.setProperty("message", "hello");
    // The clone works for the other window and makes a command of its own there, so the count goes
    // from 1 to 2. Properties set on the proxy go along.
    KCommand* copy = proxy.clone(&second, &second);
    copy->trigger();
    EXPECT_EQ(CountedCommand::made, 2);
    EXPECT_EQ(copy->mainWindow(), &second);
    EXPECT_EQ(copy->property("message"), "hello");
}

TEST_F(Shell, aPopupLetsItsContentGoAndTheNextOneShowsItAgain)
{
    CountingGallery gallery(&window());
    KToolButton button(&window());
    button.setDefaultCommand(&gallery);
    // Updates happen often, so they must not ask for the content; only a click does.
    gallery.update();
    window().commands()->updateAll();
    EXPECT_EQ(gallery.asked, 0);

    // Four ways for a popup to end: the Escape key, a press on the slide view, an event that rises
    // from the content, and plain deletion. In all of them the content must come out alive.
    const std::function<void(KPopupWidget&)> endings[] = {
        [](KPopupWidget& popup) {
            QKeyEvent escape(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier);
            QCoreApplication::sendEvent(&popup, &escape);
        },
        [&](KPopupWidget&) {
            sendMouse(view(), QEvent::MouseButtonPress, {5, 5});
        },
        [&](KPopupWidget&) {
            KCommonEvent event;
            sendPropagatedEvent(gallery.content, &event, false);
        },
        [](KPopupWidget& popup) { delete &popup; },
    };
    int clicks = 0;
    for (const auto& end : endings) {
        button.click();
        // Exactly one question for each opening.
        EXPECT_EQ(gallery.asked, ++clicks);
        ASSERT_TRUE(gallery.content);
        // While it is shown, the content is a direct child of the popup. That is why the popup has
        // to let go of it: a QWidget deletes its children when it is deleted.
        QPointer<KPopupWidget> popup = qobject_cast<KPopupWidget*>(gallery.content->parentWidget());
        ASSERT_TRUE(popup);
        int told = 0;
        QObject::connect(popup, &KPopupWidget::aboutToDestory, &gallery, [&] { ++told; });
        end(*popup);
        // A popup may go away only once the events run, so they get their turn before the pointer
        // is looked at.
        turn(2);
        EXPECT_FALSE(popup);
        EXPECT_EQ(told, 1);
        ASSERT_TRUE(gallery.content) << "popup " << clicks;
        // Without a parent and hidden, the content waits for the next round, in which a new popup
        // takes the same widget.
        EXPECT_EQ(gallery.content->parent(), nullptr);
        EXPECT_TRUE(gallery.content->isHidden());
    }
    // After the last round it has no parent, so nobody else deletes it.
    delete gallery.content;
}

TEST_F(Shell, aPopupOfADialogClosesAtAClickOnIt)
{
    QDialog dialog(&window());
    QLabel well(&dialog);
    // Set before the dialog is shown, since Qt takes a change of modality only at the next show.
    dialog.setModal(true);
    dialog.show();
    const QPointer<KPopupWidget> palette = new KPopupWidget(&well);
    palette->exec({});

    // While a modal dialog is open, clicks on other windows don't get through. So a press on the
    // dialog itself, beside the popup's owner, has to close the popup.
    QMouseEvent press(QEvent::MouseButtonPress, {2, 2}, Qt::LeftButton, Qt::LeftButton, {});
    QCoreApplication::sendEvent(&dialog, &press);
    turn(2);
    EXPECT_FALSE(palette);
}

TEST_F(Shell, aDragMovesAShapeAndUndoBringsBothBack)
{
    Shape* shape = view().page()->shapes().item(1);
    const QRectF before = shape->frame();
    // Frames are in points and pageToView expects twips, 20 to a point. The left factor is applied
    // first: a center at (100, 50) becomes (2000, 1000) and only then a place in the view.
    const QPointF from = (QTransform::fromScale(20, 20) * view().pageToView()).map(before.center());
    sendMouse(view(), QEvent::MouseButtonPress, from);
    sendMouse(view(), QEvent::MouseMove, from + QPointF(30, 10));
    sendMouse(view(), QEvent::MouseMove, from + QPointF(60, 20));
    EXPECT_EQ(shape->frame(), before); // only the frame on the screen moves
    sendMouse(view(), QEvent::MouseButtonRelease, from + QPointF(60, 20));
    // The release writes the new place into the document. How many points 60 pixels are depends on
    // the zoom, so there is only a lower bound.
    EXPECT_GT(shape->frame().left(), before.left() + 10);

    // Taken away so that the undo has to bring it back; else the check at the end would prove
    // nothing.
    presentation().selection().unselect();
    window().commands()->command("Undo")->trigger();
    EXPECT_EQ(shape->frame(), before);
    ASSERT_EQ(presentation().selection().shapes().count(), 1);
    EXPECT_EQ(presentation().selection().shapes().item(1), shape);
}

TEST_F(Shell, typedLettersAreOneStep)
{
    Shape* shape = view().page()->shapes().item(1);
    view().editor().beginTyping(*shape);
    EXPECT_EQ(view().coreView()->targetState(), IKView::TextEditing);
    // Three separate insertions within one typing, which must make one step together.
    for (const char* letter : {"a", "b", "c"})
        view().editor().insertText(letter);
    EXPECT_EQ(shape->textFrame().textRange().text(), "abc");

    // A right click outside of everything ends typing and opens no menu.
    QMouseEvent click(QEvent::MouseButtonPress, QPointF(), Qt::RightButton, Qt::RightButton, Qt::NoModifier);
    QCoreApplication::sendEvent(&window(), &click);
    EXPECT_EQ(view().coreView()->targetState(), IKView::Free);
    // One undo takes away all three letters, not just the "c".
    window().commands()->command("Undo")->trigger();
    EXPECT_EQ(shape->textFrame().textRange().text(), "");
}

TEST_F(Shell, keysCopyShapesTextsAndSlides)
{
    // A key press without a release, sent straight to the widget whether it has the focus or not.
    // Control is held unless the caller says otherwise.
    const auto press = [](QWidget& widget, int key, Qt::KeyboardModifiers modifiers = Qt::ControlModifier) {
        QKeyEvent event(QEvent::KeyPress, key, modifiers);
        QCoreApplication::sendEvent(&widget, &event);
    };
    Shape* title = view().page()->shapes().item(1);
    const int shapes = view().page()->shapes().count();
    presentation().selection().setShapes(ShapeRange({title}));
    press(view(), Qt::Key_C);
    press(view(), Qt::Key_V);
    EXPECT_EQ(view().page()->shapes().count(), shapes + 1);

    view().editor().beginTyping(*title);
    view().editor().insertText(QString::fromUtf8("ab\xF0\x9F\x8C\xB1")); // a seedling: two characters, one letter
    // The seedling is a pair of surrogates in a QString. Deleting just one half would leave a
    // broken character behind "ab".
    press(view(), Qt::Key_Backspace, Qt::NoModifier);
    EXPECT_EQ(title->textFrame().textRange().text(), "ab");
    // While the user types, Control+A and Control+X are about the text of the shape, not about the
    // shapes of the page.
    press(view(), Qt::Key_A);
    press(view(), Qt::Key_X);
    EXPECT_EQ(title->textFrame().textRange().text(), "");
    // The cut left the shape empty. Each paste puts "ab" at the cursor and leaves the cursor
    // behind it, so two make "abab".
    window().commands()->command("Paste")->trigger();
    window().commands()->command("Paste")->trigger();
    EXPECT_EQ(title->textFrame().textRange().text(), "abab");

    SlideListWidget& list = *window().currentSubWindow()->content()->slideList();
    // The same keys mean slides when they reach the list: 3 are copied and pasted, which makes 6.
    // The pasted ones are then selected, so the cut takes just these and 3 remain.
    press(list, Qt::Key_A);
    EXPECT_EQ(presentation().selection().slides().count(), 3);
    press(list, Qt::Key_C);
    press(list, Qt::Key_V);
    EXPECT_EQ(presentation().slides().count(), 6);
    press(list, Qt::Key_X);
    EXPECT_EQ(presentation().slides().count(), 3);
}

TEST_F(Shell, zoomingKeepsThePointUnderThePointer)
{
    // A fixed size, so that the pointer's place below lies within the view.
    view().resize(800, 600);
    const QPointF at(500, 260);
    // The place on the page, in twips, that lies under the pointer before any zooming. It is
    // compared after each step, so small shifts may not add up.
    const QPointF before = view().pageToView().inverted().map(at);
    for (const double zoom : {1.5, 3.0, 0.9}) {
        view().setZoom(zoom, at);
        // The zoom itself is checked in all three steps, the fixed point only above 1. The 30
        // twips allowed there are 1.5 points.
        EXPECT_NEAR(view().shownZoom(), zoom, 0.001);
        if (zoom > 1)
            EXPECT_LT(QLineF(view().pageToView().inverted().map(at), before).length(), 30) << zoom; // twips
    }
    // However far it is scrolled, the page stays in sight.
    view().setZoom(3);
    // Two notches in the same direction each time, as Qt counts 120 for a notch; 50 turns are
    // meant to go far beyond the end of the page.
    for (int i = 0; i < 50; ++i) {
        QWheelEvent wheel(at, view().mapToGlobal(at.toPoint()), {}, {0, -240}, Qt::NoButton, Qt::NoModifier,
                          Qt::NoScrollPhase, false);
        QCoreApplication::sendEvent(&view(), &wheel);
    }
    EXPECT_TRUE(view().pageRectangle().intersects(view().rect()));
    // A zoom of 0 fits the page to the view, so all of it must be inside, wherever it was scrolled
    // to before.
    view().setZoom(0);
    EXPECT_TRUE(QRectF(view().rect()).contains(view().pageRectangle()));
}

TEST_F(Shell, theKeyboardStaysWithTheDocumentInFront)
{
    QMdiSubWindow* former = window().currentSubWindow();
    _Presentation& front = *DocumentCollection::instance().create();
    window().showDocument(front);
    window().activateWindow();
    // The window system gives the focus in its own time, so the test waits before it moves the
    // focus about.
    ASSERT_TRUE(waitUntil([this] { return view().hasFocus(); }));

    KxTaskPaneContainer& panes = *window().taskpaneContainer();
    KCommand* pane = window().commands()->command("AnimationPane");
    // Opens the pane, puts a new field into it and tells whether that really got the keyboard.
    // Without this check the focus might never have left the view, and the tests below would pass
    // for nothing.
    const auto typeInPane = [&] {
        panes.activateItem(pane, {});
        auto* field = new QLineEdit(panes.contentOf(pane));
        field->show();
        field->setFocus();
        return field->hasFocus();
    };
    ASSERT_TRUE(typeInPane());
    // The field with the focus vanishes with its pane, and the view has to take the keyboard back
    // at once.
    panes.on_hideTaskpane();
    EXPECT_TRUE(view().hasFocus());

    ASSERT_TRUE(typeInPane());
    // The harder case: the pane is hidden while the show is in front. When the show ends, the
    // focus must not go back to the hidden field, and the document in front must still be the
    // same.
    window().commands()->command("SlideShowFromCurrent")->trigger();
    panes.on_hideTaskpane();
    SlideShow::running(front)->end();
    window().activateWindow();
    EXPECT_TRUE(waitUntil([this] { return view().hasFocus(); }));
    EXPECT_EQ(window().activePresentation(), &front);

    // Changing the document brings the keyboard along; view() is now that of the former one.
    window().getMdiArea()->setActiveSubWindow(former);
    EXPECT_TRUE(view().hasFocus());
    EXPECT_NE(window().activePresentation(), &front);
}

TEST_F(Shell, pastedSlidesFitTheirNewPage)
{
    const float right = presentation().pageSetup().width();
    // Ends exactly at the right edge: on a page 720 points wide it reaches from 620 to 720.
    view().page()->shapes().addTextBox(right - 100, 0, 100, 50);
    ASSERT_EQ(clipboard::copy(presentation().slides().range(1)), S_OK);
    _Presentation& narrow = *DocumentCollection::instance().create();
    // Half as wide, so the box would lie wholly outside if the slide were pasted as it is.
    ASSERT_TRUE(succeeded(narrow.pageSetup().setSize(right / 2, 540)));
    ASSERT_EQ(clipboard::pasteSlides(narrow), S_OK);
    const ShapeRange pasted = narrow.selection().currentSlide()->shapes().range();
    // The box was added last, so it is the last of the pasted shapes. Its right edge must be at
    // the new edge again, 360 in the example, give or take a point.
    EXPECT_NEAR(pasted.item(pasted.count())->frame().right(), right / 2, 1);
}

TEST_F(Shell, aSlideShowTellsItsStateBeforeItsWindowShowsAndHides)
{
    // Sees the events of all objects in the program and notes the state of the show at the very
    // moment when its window is shown or hidden. Looking after the calls could not tell which came
    // first.
    struct Watch : QObject {
        QList<int> states;
        _Presentation& presentation;
        explicit Watch(_Presentation& presentation)
            : presentation(presentation)
        {
            qApp->installEventFilter(this);
        }
        bool eventFilter(QObject* watched, QEvent* event) override
        {
            if (qobject_cast<SlideShow*>(watched) && (event->type() == QEvent::Show || event->type() == QEvent::Hide))
                states.append(presentation.slideShowState());
            // Only listens; the event goes on to its receiver.
            return false;
        }
    } watch(presentation());
    Recorder recorder;

    window().commands()->command("SlideShowFromCurrent")->trigger();
    EXPECT_EQ(view().coreView()->viewMode(), 5);
    EXPECT_EQ(kxApp->coreApplication()->runningSlideShows(), 1);
    // Starting must not tell of an end; the notice may come only after end(), and once.
    EXPECT_FALSE(recorder.heard.contains(NotifySlideShowEnded));
    SlideShow::running(presentation())->end();
    // Already 1 when the window appears and already 0 when it goes.
    EXPECT_EQ(watch.states, (QList<int>{1, 0}));
    EXPECT_EQ(recorder.heardOf({NotifySlideShowEnded}).size(), 1);
    EXPECT_EQ(kxApp->coreApplication()->runningSlideShows(), 0);
}

TEST_F(Shell, quickHelpComesBackWhenAllWhoHidItAreDone)
{
    presentation().selection().setShapes(ShapeRange({view().page()->shapes().item(1)}));
    auto* bar = window().findChild<KxQuickHelpBarContainer*>();
    ASSERT_TRUE(bar);
    // The bar may follow the selection with a delay.
    ASSERT_TRUE(waitUntil([&] { return bar->isVisible(); }, 1000));

    const QPointer<KPopupWidget> popup = new KPopupWidget(bar->findChild<KQuickHelpButton*>());
    popup->show();

    KxQuickHelpBarManager& manager = KxQuickHelpBarManager::instance();
    // Hiding is counted, for all bars and for this one. Two calls for all and one for the bar are
    // open here; after one restoreAll and one restore a single hideAll is left, so the bar stays
    // away until the last restoreAll.
    manager.hideAll();
    manager.hide(bar);
    manager.hideAll();
    EXPECT_FALSE(bar->isVisible());
    manager.restoreAll();
    manager.restore(bar);
    EXPECT_FALSE(bar->isVisible());
    manager.restoreAll();
    EXPECT_TRUE(bar->isVisible());
    EXPECT_TRUE(popup && popup->isVisible()); // what it shows on the slide may have hidden the bar

    const KCommand* plus = commandOfPlusButton(view());
    ASSERT_TRUE(plus);
    // Without an add-on the button keeps the command of the host.
    EXPECT_EQ(plus->commandName(), "NewSlideSmartWidget");
}

TEST_F(Shell, progressSaysOnceThatItHasShownTheEnd)
{
    KLiteProgressBar bar;
    int ended = 0;
    QObject::connect(&bar, &KLiteProgressBar::displayEnded, [&] { ++ended; });
    bar.setValue(0.5);
    // The shown value runs after the set one, so reaching 0.5 takes some events. That is not the
    // end yet, and nothing may be told.
    EXPECT_TRUE(waitUntil([&] { return bar.displayPercentageValue() == 0.5; }));
    EXPECT_EQ(ended, 0);
    // Slow, so that right after setValue(1) the shown value is surely still below 1.
    bar.setProgressingAnimation(KLiteProgressBar::Slow);
    bar.setValue(1);
    EXPECT_LT(bar.displayPercentageValue(), 1);
    EXPECT_TRUE(waitUntil([&] { return ended == 1; }));
    bar.setValue(1);
    // Gives a second signal time to come. Setting 1 again when 1 is shown must not tell the end
    // anew.
    runEvents(60);
    EXPECT_EQ(ended, 1);
}

TEST_F(Shell, theRibbonShrinksWithTheWindow)
{
    QWidget* header = window().headerBar();
    // From wide to narrow, in units before scaling, so the ribbon has the same room on any screen.
    for (const int width : {1360, 900, 620}) {
        window().resize(int(KQUARXStyle::dpiScaled(width)), 700);
        // The groups find their new sizes over several turns of the events.
        turn(3);
        // RibbonPage names 0 as its minimum width. A header wider than its window would mean that
        // something else in it forces the width.
        EXPECT_LE(header->width(), int(KQUARXStyle::dpiScaled(width)));
        // Buttons that are hidden have no say. For the others the right edge, seen from the
        // header, must lie within it; one that is cut off is named in the message with its text.
        for (const KToolButton* button : header->findChildren<KToolButton*>())
            if (button->isVisible())
                EXPECT_LE(button->mapTo(header, QPoint(button->width(), 0)).x(), header->width())
                    << button->text().toStdString() << " at " << width;
    }
}

TEST_F(Shell, sizesFollowTheScreenAndLooksFallBackToTheCallers)
{
    for (const double dpi : {1.0, 1.25, 2.0}) {
        // Set through one class and read through the others: they share one scale.
        KQUARXStyle::setDpiForTests(dpi);
        EXPECT_EQ(KLiteStyle::dpiScaled(10.5), 10.5 * dpi);
        EXPECT_EQ(KQuarxStyle::dpiScaledSize({3, 4}), QSizeF(3, 4) * dpi);
    }
    // The scale outlives the test, so the 2.0 of the last round must not stay for the next one.
    KQUARXStyle::setDpiForTests(0);

    // A color that no theme is likely to have, so it shows who gave the answer.
    const QColor otherwise(1, 2, 3);
    // An unknown class and an unknown entry of a known class both give back the caller's color.
    // The known entry must not, or the fallback would hide a theme that wasn't loaded.
    EXPECT_EQ(KDrawHelper::getColorFromTheme("NoSuchClass", "text", otherwise), otherwise);
    EXPECT_EQ(KDrawHelper::getColorFromTheme("common", "noSuchEntry", otherwise), otherwise);
    EXPECT_NE(KDrawHelper::getColorFromTheme("common", "text", otherwise), otherwise);
    EXPECT_TRUE(KDrawHelper::loadIcon("no-such-icon").isNull());
}

TEST_F(Shell, pickersShowSixRowsOfTheThemesColours)
{
    KColorCombobox::updateThemeColorVector();
    const QVector<KThemeColorItem>& items = KColorCombobox::getThemeColorVector();
    // Six rows of ten, one after the other: item 13 is in the second row, fourth column, and item
    // 11 below item 1.
    ASSERT_EQ(items.size(), 60);
    EXPECT_EQ(items[0].color().getScheme(), drawing::Color::Light1);
    EXPECT_EQ(items[13].color().getScheme(), drawing::Color::Dark2);
    // The first row has the colors as they are; the rows below change their brightness.
    EXPECT_EQ(items[4].color().brightness(), 0);
    EXPECT_NEAR(items[11].color().brightness(), 0.5, 0.01);   // black gets lighter
    EXPECT_NEAR(items[10].color().brightness(), -0.05, 0.01); // white gets darker
    EXPECT_EQ(items[1].name(), "Black, Text 1");
    // The name says the change in percent, so it must agree with the brightness above: -0.05 is
    // "Darker 5%".
    EXPECT_EQ(items[10].name(), "White, Background 1, Darker 5%");
    EXPECT_EQ(items[11].name(), "Black, Text 1, Lighter 50%");
    EXPECT_EQ(MatchColorStringName("#c00000"), "Dark Red");
    EXPECT_EQ(MatchColorStringName("#4472c4"), "Blue");
    EXPECT_EQ(MatchColorStringName("#d9d9d9"), "Light Gray");
}

TEST_F(Shell, slidesAreFoundByTheirPlace)
{
    // Odd values that no slide has, so it can be seen whether a failed call has written to them.
    QRectF rectangle(1, 2, 3, 4);
    // Places count from 0 and the deck has three slides, so 3 is just behind the last and -1
    // before the first.
    EXPECT_FALSE(view().coreView()->slideRectangle(3, rectangle));
    EXPECT_FALSE(view().coreView()->thumbnailRectangle(-1, rectangle));
    EXPECT_EQ(rectangle, QRectF(1, 2, 3, 4));
    EXPECT_TRUE(view().coreView()->slideRectangle(2, rectangle));
    // The page is measured in points, the rectangle in twips, 20 to a point.
    EXPECT_EQ(rectangle.width(), presentation().pageSetup().width() * 20);
    QRectF first;
    QRectF second;
    EXPECT_TRUE(view().coreView()->thumbnailRectangle(0, first));
    EXPECT_TRUE(view().coreView()->thumbnailRectangle(1, second));
    // The thumbnails stand below each other and don't overlap.
    EXPECT_GT(second.top(), first.bottom());
}

TEST_F(Shell, aLoadingToastTellsWhatItsUserWants)
{
    const std::unique_ptr<KLoadingToast> toast(pomraCore()->loadingToast("Working", {}, &view()));
    QString heard;
    QObject::connect(toast.get(), &KLoadingToast::sigStopClicked, [&] { heard += "stop "; });
    QObject::connect(toast.get(), &KLoadingToast::sigRetryClicked, [&] { heard += "retry "; });
    QObject::connect(toast.get(), &KLoadingToast::sigCancelClicked, [&] { heard += "cancel "; });
    // Clicks whatever can be seen, so the words heard also tell which buttons a state shows: only
    // stop while loading, retry and cancel after a failure.
    const auto push = [&] {
        for (QAbstractButton* button : toast->findChildren<QAbstractButton*>())
            if (button->isVisible())
                button->click();
    };
    toast->showLoading();
    push();
    toast->showFailure();
    push();
    // Escape counts as cancel, hence the second "cancel" at the end.
    QKeyEvent escape(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier);
    QCoreApplication::sendEvent(toast.get(), &escape);
    EXPECT_EQ(heard, "stop retry cancel cancel ");
    EXPECT_TRUE(toast->isVisible()) << "its maker closes it";
}
