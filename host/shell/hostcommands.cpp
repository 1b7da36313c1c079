/*
 * Binds command names to behaviour. A table gives each name what it runs, when it is enabled and
 * when it is checked, and a factory makes a KxHostCommand from a row on demand. A trigger tests
 * the condition again, finishes pending input, runs the action and asks for a command update.
 * Helpers that change shapes or text pass a function returning an HRESULT to edit(), which runs it
 * as one named step. Shortcuts look up the same commands by name, after the focus had its say, and
 * the functions for opening and saving are shared with callers outside the table.
 */
#include "host/shell/hostcommands.h"

#include "host/addons/aibeautifytool.h"
#include "host/addons/kpluginmanager.h"
#include "host/animation/timeline.h"
#include "host/base/events.h"
#include "host/document/application.h"
#include "host/document/filestate.h"
#include "host/document/selection.h"
#include "host/document/shape.h"
#include "host/runtime/language.h"
#include "host/runtime/recentfiles.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxstatusbar.h"
#include "host/shell/kxsubwindow.h"
#include "host/shell/kxview.h"
#include "host/shell/noteswidget.h"
#include "host/shell/pictureinsertion.h"
#include "host/shell/repeataction.h"
#include "host/shell/slideeditor.h"
#include "host/shell/slidelistwidget.h"
#include "host/shell/slideshow.h"
#include "host/shell/tableedits.h"
#include "host/shell/tableinsertion.h"
#include "host/shell/useredit.h"
#include "host/shell/widgets/dialogs.h"
#include "host/shell/widgets/kskin.h"

#include <QFileInfo>
#include <QShortcut>

namespace
{

QString translated(const char* text)
{
    return ovrt::kCachedTr("pando_pandouil", text, text);
}

_Presentation* presentationOf(KxMainWindow& window)
{
    return window.activePresentation();
}

// Null without an active view. Many actions use the result unchecked, because their conditions
// have asked for a document or shapes before.
SlideEditor* editorOf(KxMainWindow& window)
{
    KxView* view = window.getActiveView();
    return view ? &view->editor() : nullptr;
}

// Null without a current sub-window; the slide commands rely on their conditions in the same way.
SlideListWidget* listOf(KxMainWindow& window)
{
    KSubWindow* subWindow = window.currentSubWindow();
    return subWindow ? subWindow->content()->slideList() : nullptr;
}

bool hasDocument(KxMainWindow& window)
{
    return presentationOf(window);
}

bool hasShapes(KxMainWindow& window)
{
    // The order matters: presentationOf() may be null, and hasDocument() has to rule that out
    // before the selection is read.
    return hasDocument(window) && presentationOf(window)->selection().shapes().count() > 0;
}

bool hasSelection(KxMainWindow& window)
{
    return hasDocument(window) && presentationOf(window)->selection().type() != Selection::None;
}

bool hasGroup(KxMainWindow& window)
{
    if (!hasDocument(window))
        return false;
    const ShapeRange shapes = presentationOf(window)->selection().shapes();
    return std::any_of(shapes.begin(), shapes.end(),
                       [](const Shape* shape) { return shape->type() == ShapeType::Group; });
}

bool hasSlides(KxMainWindow& window)
{
    return hasDocument(window) && presentationOf(window)->slides().count() > 0;
}

bool hasEffects(KxMainWindow& window)
{
    const KxView* view = window.getActiveView();
    // A page that is no _Slide gives null here, which disables the preview command for it.
    auto* slide = view ? dynamic_cast<_Slide*>(view->page()) : nullptr;
    return slide && (slide->timeline().mainSequenceCount() > 0);
}

// Without a presentation the change never runs and the result is false. Otherwise the result is
// that of editByUser(), so callers can tell whether the step came about.
bool edit(KxMainWindow& window, const QString& name, const std::function<HRESULT(_Presentation&)>& change)
{
    _Presentation* presentation = presentationOf(window);
    return presentation && editByUser(*presentation, name, [&] { return change(*presentation); });
}

// All text of the selected shapes.
std::vector<TextRange> textsOfShapes(const Selection& selection)
{
    std::vector<TextRange> texts;
    // Selected children go before the selected shapes themselves: with one child chosen inside a
    // group, its text alone is collected. A shape can stand for several text holders, and the full
    // text of each is added.
    for (Shape* shape : selection.childShapes().count() > 0 ? selection.childShapes() : selection.shapes())
        for (const Shape* holder : textHolders(*shape))
            texts.push_back(holder->textFrame().textRange());
    return texts;
}

// While there is a caret, those that the selected text touches.
std::vector<TextRange> chosenParagraphs(KxMainWindow& window)
{
    const Selection& selection = presentationOf(window)->selection();
    const std::optional<TextRange> range = selection.textRange();
    return range ? std::vector<TextRange>{*range} : textsOfShapes(selection);
}

// Differs from chosenParagraphs() while somebody types: here the editor decides which text the
// format applies to, there the selection's own text range does. Without typing, both may fall back
// to all text of the selected shapes. Needs a document.
std::vector<TextRange> chosenTexts(KxMainWindow& window)
{
    const SlideEditor* editor = editorOf(window);
    return editor && editor->isTyping() ? std::vector<TextRange>{editor->textToFormat()}
                                        : textsOfShapes(presentationOf(window)->selection());
}

void format(KxMainWindow& window, const char* step, std::vector<TextRange> (*texts)(KxMainWindow&),
            const std::function<HRESULT(TextRange&)>& change)
{
    edit(window, ovrt::kCachedTr("ovo_dguil", step, step), [&](_Presentation&) -> HRESULT {
        // The texts are collected inside the step, from the selection as it is then. The first
        // failure stops the loop and becomes the result of the step; no texts at all count as
        // success.
        for (TextRange& text : texts(window))
            if (const HRESULT code = change(text); failed(code))
                return code;
        return S_OK;
    });
}

// Changes the look of what is selected, or only what is kept for the next letters.
void formatText(KxMainWindow& window, const std::function<HRESULT(TextRange&)>& change,
                const std::function<void(LetterLook&)>& changeNext)
{
    SlideEditor* editor = editorOf(window);
    // With a look kept for the next letters, the document stays as it is and no step is made. The
    // update is what lets the buttons show the new look, since isFormatted() reads it before it
    // reads the text.
    if (LetterLook* next = editor ? editor->nextLetters() : nullptr) {
        changeNext(*next);
        kxApp->requestCommandUpdate();
        return;
    }
    format(window, "font", chosenTexts, change);
}

// One on-or-off property of letters as three member pointers: how to read it from a font, how to
// set it there, and where LetterLook keeps it for the next letters. With these, isFormatted() and
// toggle() serve bold, italic and underline alike. Reading gives an int, of which TriTrue alone
// counts as on.
struct Quality {
    int (Font::*isOn)() const;
    HRESULT (Font::*set)(bool);
    std::optional<bool> LetterLook::*next;
};
constexpr Quality Bold{&Font::bold, &Font::setBold, &LetterLook::bold};
constexpr Quality Italic{&Font::italic, &Font::setItalic, &LetterLook::italic};
constexpr Quality Underline{&Font::underline, &Font::setUnderline, &LetterLook::underline};

bool isFormatted(KxMainWindow& window, const Quality& quality)
{
    if (!hasShapes(window))
        return false;
    SlideEditor* editor = editorOf(window);
    const LetterLook* next = editor ? editor->nextLetters() : nullptr;
    // An empty optional means that nothing was chosen for the next letters in this respect, and
    // then the text decides.
    if (next && next->*quality.next)
        return *(next->*quality.next);
    const std::vector<TextRange> texts = chosenTexts(window);
    // The first text speaks for all: with a bold shape first and a plain one second, Bold appears
    // checked, and the next toggle makes both plain. No texts count as not formatted.
    return !texts.empty() && (texts.front().font().*quality.isOn)() == TriTrue;
}

void toggle(KxMainWindow& window, const Quality& quality)
{
    // Decided once, before anything changes, so that all texts get the same value. Asking again
    // for each text inside the step would read a first text that has already been changed.
    const bool on = !isFormatted(window, quality);
    formatText(
        window,
        [&](TextRange& text) {
            Font font = text.font();
            return (font.*quality.set)(on);
        },
        [&](LetterLook& next) { next.*quality.next = on; });
}

// The next size of the usual ones; none where they end.
std::optional<float> neighbourSize(float now, int direction)
{
    // Has to stay in ascending order, since both searches below are binary.
    static constexpr float sizes[] = {8,  9,  10, 10.5f, 11, 12, 14, 16, 18, 20, 24, 28,
                                      32, 36, 40, 44,    48, 54, 60, 66, 72, 80, 88, 96};
    // The margin of 0.05 lets a size that is a rounding error away count as the listed one. Going
    // up, 12 gives 14 and 13 gives 14 as well; going down, 12 gives 11 and 13 gives 12. From 96
    // there is no way up and from 8 none down, while 100 going down lands on 96.
    const float* next = direction > 0 ? std::upper_bound(std::begin(sizes), std::end(sizes), now + 0.05f)
                                      : std::lower_bound(std::begin(sizes), std::end(sizes), now - 0.05f) - 1;
    if (now <= 0 || next < std::begin(sizes) || next >= std::end(sizes))
        return {};
    return *next;
}

void changeSize(KxMainWindow& window, int direction)
{
    formatText(
        window,
        [&](TextRange& text) {
            // Each text steps from its own size, so texts of 12 and 20 become 14 and 24. S_FALSE
            // is no failure: a text already at the end of the list is passed over and the others
            // still change.
            const std::optional<float> size = neighbourSize(text.font().size(), direction);
            return size ? text.font().setSize(*size) : S_FALSE;
        },
        [&](LetterLook& next) {
            // A size already chosen for the next letters is the starting point, so repeated steps
            // add up: 12, 14, 16. Without one, the text at hand gives the size. The editor exists
            // here, because the look came from it.
            const float now = next.size ? *next.size : editorOf(window)->textToFormat().font().size();
            if (const std::optional<float> size = neighbourSize(now, direction))
                next.size = size;
        });
}

void align(KxMainWindow& window, int alignment)
{
    format(window, "Alignment", chosenParagraphs,
           [&](TextRange& text) { return text.paragraphFormat().setAlignment(alignment); });
}

void order(KxMainWindow& window, Shape::ZOrder command)
{
    edit(window, ovrt::kCachedTr("ovo_dguil", "Order", "Order"), [&](_Presentation& presentation) -> HRESULT {
        // Among each other the shapes keep their order.
        std::vector<Shape*> shapes = presentation.selection().shapes().shapes();
        // Reads the stacking order anew on each call, through the page of the first shape. At
        // least one shape has to be selected, which the conditions of ToFront and ToBack see to.
        const auto all = [&] { return shapes.front()->page().shapes().range().shapes(); };
        const std::vector<Shape*> before = all();
        // Each shape goes to the very front or back, so the one moved last ends up outermost. With
        // A B C D from back to front and A and C selected, ToFront moves A, then C, and gives B D
        // A C. ToBack moves C, then A, and gives A C B D. Without the sort, the order of selection
        // would decide.
        std::sort(shapes.begin(), shapes.end(), [&](const Shape* a, const Shape* b) {
            return command == Shape::ToBack ? a->zOrderPosition() > b->zOrderPosition()
                                            : a->zOrderPosition() < b->zOrderPosition();
        });
        for (Shape* shape : shapes)
            if (const HRESULT code = shape->zOrder(command); failed(code))
                return code;
        return all() == before ? E_ABORT : S_OK; // a step that does nothing would puzzle whoever undoes it
    });
}

// Makes a shape on the page in view and selects it, both within one step. The function gets the
// page and its size, and may return null to make the step fail. False also when there is no view
// or no page.
bool insert(KxMainWindow& window, const char* step, const std::function<Shape*(SlideBase&, const QSizeF&)>& make)
{
    KxView* view = window.getActiveView();
    if (!view || !view->page())
        return false;
    Shape* made = nullptr;
    const bool done = edit(window, translated(step), [&](_Presentation& presentation) -> HRESULT {
        const QSizeF page(presentation.pageSetup().width(), presentation.pageSetup().height());
        made = make(*view->page(), page);
        return made ? presentation.selection().setShapes(ShapeRange({made})) : E_FAIL;
    });
    // Read only after success, when a shape is certain to have been made. Typing begins after the
    // step is complete, so it is not part of the insertion.
    if (done && made->type() == ShapeType::TextBox)
        view->editor().beginTyping(*made);
    return done;
}

void insertTextBox(KxMainWindow& window)
{
    insert(window, "Insert Text Box", [](SlideBase& slide, const QSizeF& page) {
        // On a page of 720 x 540 this is a box at 216, 216 that is 288 wide and 32 high.
        return slide.shapes().addTextBox(float(page.width() * 0.3), float(page.height() * 0.4),
                                         float(page.width() * 0.4), 32);
    });
}

void insertPicture(KxMainWindow& window)
{
    const QStringList paths =
        askForOpenPaths(translated("Insert Picture"),
                        translated("Pictures") +
                            QStringLiteral(" (*.png *.jpg *.jpeg *.bmp *.gif *.svg *.tif *.tiff *.webp *.emf *.wmf)"),
                        true, &window);
    // Asked for after the dialog has closed, so it is the view that is active by then.
    KxView* view = window.getActiveView();
    if (paths.isEmpty() || !view || !view->page())
        return;
    QStringList refused;
    edit(window, translated("Insert Picture"), [&](_Presentation& presentation) -> HRESULT {
        // A file that can't be inserted goes to the refused ones and doesn't keep the others out.
        // Those that worked are one step and are selected together; the step fails if there are
        // none.
        std::vector<Shape*> pictures = insertPictures(*view->page(), paths, &refused);
        return pictures.empty() ? E_FAIL : presentation.selection().setShapes(ShapeRange(std::move(pictures)));
    });
    // The notes come after the step, so no message box opens in the middle of an edit. There is
    // one for each refused file.
    for (const QString& path : refused)
        kxApp->messageBox(translated("\"%1\" can't be inserted.").arg(QFileInfo(path).fileName()), BoxNote, &window);
}

// In place of what asks for content there.
Shape* addTable(SlideBase& page, int rows, int columns, const QRectF& frame)
{
    for (Shape* shape : page.shapes().range())
        if (page.kind() == PageKind::Slide && shape->acceptsPicture() == TriTrue && frame.intersects(shape->frame()))
            if (failed(shape->remove()))
                return nullptr;
    return page.shapes().addTable(rows, columns, float(frame.left()), float(frame.top()), float(frame.width()),
                                  float(frame.height()));
}

void insertTable(KxMainWindow& window)
{
    insert(window, "Insert Table", [](SlideBase& slide, const QSizeF& page) {
        // On a page of 720 x 540 the table starts at 72, 135 and measures 576 x 216.
        return addTable(slide, 4, 4,
                        {page.width() * 0.1, page.height() * 0.25, page.width() * 0.8, page.height() * 0.4});
    });
}

bool hasAction(KxMainWindow& window)
{
    return hasSlides(window) && GetRedoRepeatInfo().canRepeat();
}

void save(KxMainWindow& window)
{
    if (_Presentation* presentation = presentationOf(window))
        saveDocument(*presentation, &window);
}

// Says in the status bar what is going on. Saving lets no events pass, so it is painted at once.
class SavingShown
{
public:
    // Without a window there is no label, and both the constructor and the destructor then do
    // nothing.
    explicit SavingShown(const KMainWindow* window)
        : m_label(window ? static_cast<KxStatusBar*>(window->statusBar())->progress() : nullptr)
    {
        if (!m_label)
            return;
        m_label->setText(translated("Saving"));
        m_label->setProgress(50);
        m_label->window()->repaint();
    }
    ~SavingShown()
    {
        // Runs however the writing ended, so a failed save doesn't leave the progress at 50.
        if (m_label)
            m_label->setProgress(100);
    }

private:
    KStatusBarProgressLabel* m_label;
};

HRESULT writeDocument(_Presentation& presentation, const QString& path, QString* why)
{
    // This and the status bar text last until the function returns, on failure as well as on
    // success.
    const LongOperation operation(kxApp->coreApplication(), kxApp->deferredEvents());
    const SavingShown shown(kxApp->currentMainWindow());
    QApplication::setOverrideCursor(Qt::WaitCursor);
    // An empty path means the presentation's own file. On failure the reason is put into why,
    // which the caller shows.
    const HRESULT code = path.isEmpty() ? presentation.save(why)
                                        : presentation.saveAs(path, _Presentation::SaveDialogDefault,
                                                              _Presentation::FontsNotEmbedded, 0, why);
    QApplication::restoreOverrideCursor();
    // The name is read after the writing, so a file saved under another name is listed by that
    // one. A failed save adds nothing to the list.
    if (succeeded(code))
        addRecentFile(presentation.fullName());
    return code;
}

// The window that shows the file; null when it isn't open.
KSubWindow* shownFile(const QString& path)
{
    // Null when no presentation has this file. That matches no sub-window, because the address of
    // a presentation held by one is never null, and the search ends with null.
    const _Presentation* shown = DocumentCollection::instance().findPresentationByFile(path);
    for (const KMainWindow* window : kxApp->getMainWindows())
        for (QMdiSubWindow* one : window->getMdiArea()->subWindowList())
            if (auto* subWindow = qobject_cast<KSubWindow*>(one); subWindow && &subWindow->presentation() == shown)
                return subWindow;
    return nullptr;
}

// Everything that was typed goes into the file; the caret stays, since people save in the middle of a sentence.
bool write(_Presentation& presentation, const QString& path, KxMainWindow* window)
{
    // Comes before the writing, or the text still in the editor would be missing from the file.
    if (window && window->getActiveView())
        window->getActiveView()->finishInput();
    presentation.transactionTool().readyForUser();
    QString why;
    // Saving in place has no path and needs no such check. Under a chosen path, a file that
    // another open presentation uses is refused, while choosing the presentation's own file again
    // is fine.
    const _Presentation* shown = path.isEmpty() ? nullptr : DocumentCollection::instance().findPresentationByFile(path);
    if (shown && shown != &presentation)
        why = translated("\"%1\" is open. Close it first, or choose another name.").arg(QFileInfo(path).fileName());
    // A reason found above skips the writing through the short circuit, so both kinds of failure
    // end in the same message.
    if (!why.isEmpty() || failed(writeDocument(presentation, path, &why))) {
        kxApp->messageBox(why, BoxNote, window);
        return false;
    }
    if (window) {
        window->mdiTabBar()->refresh();
        // The tabs are refreshed in any case, but the title and the read-only line belong to the
        // presentation in front, which need not be the one just saved.
        if (window->activePresentation() == &presentation) {
            window->showName();
            window->currentSubWindow()->content()->updateReadOnlyLine();
        }
    }
    return true;
}

void open(KxMainWindow& window)
{
    const QStringList paths = askForOpenPaths(
        translated("Open"),
        translated("Presentations") + QStringLiteral(" (*.pptx *.ppsx *.potx *.pptm *.ppsm *.potm)"), true, &window);
    // Each file is opened by itself: one that fails shows its message, and the next is still
    // tried.
    for (const QString& path : paths)
        openDocument(path, window);
}

void closeDocument(KxMainWindow& window)
{
    if (KSubWindow* subWindow = window.currentSubWindow())
        window.closeDocument(*subWindow);
}

// Positive steps undo and negative ones redo; the Redo command passes -1. Nothing happens while
// the application is locked or the transaction tool isn't ready.
void undo(KxMainWindow& window, int steps)
{
    _Presentation* presentation = presentationOf(window);
    if (!presentation || kxApp->isLocked() || !presentation->transactionTool().readyForUser())
        return;
    // Has to come before the steps are taken, so that they don't meet an editor with unfinished
    // text.
    window.getActiveView()->finishInput();
    presentation->transactionTool().undo(steps);
    kxApp->requestCommandUpdate();
    kxApp->deferredEvents()->wake();
}

bool cutSlides(KxMainWindow& window)
{
    // The slides are removed only if copying them worked; otherwise they stay.
    return listOf(window)->copySlides() && listOf(window)->removeSlides();
}

void chooseFontColor(KxMainWindow& window)
{
    const QColor color = kxApp->getColor(Qt::black, &window);
    // An invalid colour leaves the text and the recent colours untouched.
    if (!color.isValid())
        return;
    window.addRecentColor(color);
    formatText(
        window, [&](TextRange& text) { return text.font().setColor(drawing::Color::fromQColor(color)); },
        [&](LetterLook& next) { next.color = color; });
}

void enterBeautify(KxMainWindow& window)
{
    if (IPandoAiBeautifyTool* tool = presentationTool())
        tool->onSmartBeautifyEntrance(
            nullptr, false, false,
            window.commands()->command(QStringLiteral("SmartBeautify"))->property("clickedPlace").toString());
}

// Null without a plugin manager. The command's condition tests this result, so beautifyDocument()
// can count on an object.
QObject* documentBeautifier()
{
    const KPluginManager* plugins = KPluginManager::getInstance();
    return plugins ? plugins->getPluginInstanceObject(QStringLiteral("zenpando_openfulltxtbeautify")) : nullptr;
}

void beautifyDocument(KxMainWindow& window)
{
    // Just this one value stands for the slide list. Another value, or a property that was never
    // set, is reported as the slide background.
    const bool fromList = commandNamed(window, QStringLiteral("BeautifyDocument"))->property("clickedPlace") ==
                          QLatin1String("menu/slide");
    const QVariantMap from{{QStringLiteral("source"), QStringLiteral("right_click")},
                           {QStringLiteral("sub_source"), fromList ? QStringLiteral("Slide Miniature Popup Menu")
                                                                   : QStringLiteral("Slide Background Popup Menu")}};
    // Queued, so the call runs from the event loop after the trigger is through. The method is
    // found by name and argument types, which have to match its signature. The extra parentheses
    // keep the comma inside the braces from splitting the macro's arguments.
    QMetaObject::invokeMethod(documentBeautifier(), "openFullTextBeautify", Qt::QueuedConnection,
                              Q_ARG(QVariantMap, (QVariantMap{{QStringLiteral("transferData"), from}})), Q_ARG(int, 0));
}

void showMasters(KxMainWindow& window, bool masters)
{
    if (KSubWindow* subWindow = window.currentSubWindow())
        subWindow->content()->setViewType(masters ? KxSubWindow::MasterView : KxSubWindow::NormalView);
}

bool isMasterView(KxMainWindow& window)
{
    const KSubWindow* subWindow = window.currentSubWindow();
    return subWindow && subWindow->content()->viewType() == KxSubWindow::MasterView;
}

bool showsSlides(KxMainWindow& window)
{
    return hasDocument(window) && !isMasterView(window);
}

bool canEditSlides(KxMainWindow& window)
{
    // Leaves out the master view, in which slides exist but aren't what is shown, and
    // presentations that don't allow editing.
    return hasSlides(window) && showsSlides(window) && presentationOf(window)->editFlag() != 0;
}

const std::vector<KxHostCommand::Action>& actions()
{
    using Window = KxMainWindow&;
    // The columns are name, action, condition and check mark. An empty condition means always
    // enabled, an empty check mark never checked. Names have to be unique, since they become class
    // names in the factory and keys among a window's commands. Factory items keep references to
    // these rows, so the list is built once and not changed later. An action may dereference
    // whatever its condition has tested, so loosening a condition means looking at the action too.
    static const std::vector<KxHostCommand::Action> all = {
        {"New",
         [](Window window) {
             if (_Presentation* created = DocumentCollection::instance().create())
                 window.showDocument(*created);
         },
         {},
         {}},
        {"Open", open, {}, {}},
        {"Save", save, hasDocument, {}},
        {"SaveAs", [](Window window) { saveDocumentAs(*presentationOf(window), &window); }, hasDocument, {}},
        {"Close", closeDocument, hasDocument, {}},
        {"NewWindow",
         [](Window) {
             auto* window = new KxMainWindow;
             window->buildBars();
             // If no presentation can be created, the window still appears, without a document.
             if (_Presentation* created = DocumentCollection::instance().create())
                 window->showDocument(*created);
             window->show();
             kxApp->setCurrentMainWindow(window);
         },
         {},
         {}},
        {"Undo",
         [](Window window) { undo(window, 1); },
         [](Window window) { return hasDocument(window) && presentationOf(window)->transactionTool().undoCount() > 0; },
         {}},
        {"Redo",
         [](Window window) { undo(window, -1); },
         [](Window window) { return hasDocument(window) && presentationOf(window)->transactionTool().redoCount() > 0; },
         {}},
        {"Cut",
         [](Window window) { hasShapes(window) ? editorOf(window)->cut() : cutSlides(window); },
         hasSelection,
         {}},
        {"Copy",
         [](Window window) { hasShapes(window) ? editorOf(window)->copy() : listOf(window)->copySlides(); },
         hasSelection,
         {}},
        {"Paste", [](Window window) { editorOf(window)->paste(); }, hasDocument, {}},
        {"DuplicateObject", [](Window window) { editorOf(window)->duplicate(); }, hasShapes, {}},
        {"Delete", [](Window window) { editorOf(window)->removeSelected(); }, hasShapes, {}},
        {"Group",
         [](Window window) { editorOf(window)->group(); },
         [](Window window) { return hasShapes(window) && presentationOf(window)->selection().shapes().count() > 1; },
         {}},
        {"Ungroup", [](Window window) { editorOf(window)->ungroup(); }, hasGroup, {}},
        {"ToFront", [](Window window) { order(window, Shape::ToFront); }, hasShapes, {}},
        {"ToBack", [](Window window) { order(window, Shape::ToBack); }, hasShapes, {}},
        {"NewSlide",
         [](Window window) {
             // The application translates the name into an id and a parameter, and the window's
             // action target carries it out. That path doesn't go through edit() here.
             const OvoCommandId command = kxApp->findOvoCmd(0, QStringLiteral("NewSlide"));
             window.actionTarget()->execute(command.id, command.parameter, {}, nullptr);
         },
         showsSlides,
         {}},
        {"DeleteSlide", [](Window window) { listOf(window)->removeSlides(); }, canEditSlides, {}},
        {"DuplicateSlide", [](Window window) { listOf(window)->duplicateSlides(); }, canEditSlides, {}},
        {"CopySlide", [](Window window) { listOf(window)->copySlides(); }, hasSlides, {}},
        {"CutSlide", cutSlides, canEditSlides, {}},
        {"PasteSlide", [](Window window) { editorOf(window)->paste(); }, hasDocument, {}},
        {"Bold", [](Window window) { toggle(window, Bold); }, hasShapes,
         [](Window window) { return isFormatted(window, Bold); }},
        {"Italic", [](Window window) { toggle(window, Italic); }, hasShapes,
         [](Window window) { return isFormatted(window, Italic); }},
        {"Underline", [](Window window) { toggle(window, Underline); }, hasShapes,
         [](Window window) { return isFormatted(window, Underline); }},
        {"FontLarger", [](Window window) { changeSize(window, 1); }, hasShapes, {}},
        {"FontSmaller", [](Window window) { changeSize(window, -1); }, hasShapes, {}},
        {"FontColor", chooseFontColor, hasShapes, {}},
        {"AlignLeft", [](Window window) { align(window, AlignLeft); }, hasShapes, {}},
        {"AlignCenter", [](Window window) { align(window, AlignCenter); }, hasShapes, {}},
        {"AlignRight", [](Window window) { align(window, AlignRight); }, hasShapes, {}},
        {"Bullets",
         [](Window window) {
             format(window, "Bullets", chosenParagraphs, [](TextRange& text) {
                 ParagraphFormat paragraphs = text.paragraphFormat();
                 // Each text turns by its own state, unlike bold and the others in toggle(): of a
                 // bulleted and a plain shape, the first loses its bullets and the second gets
                 // them. Any kind other than BulletNone counts as having bullets.
                 return paragraphs.setBulletKind(paragraphs.bulletKind() == BulletNone ? BulletCharacter : BulletNone);
             });
         },
         hasShapes,
         {}},
        {"InsertTextBox", insertTextBox, hasSlides, {}},
        {"InsertPicture", insertPicture, hasSlides, {}},
        {"InsertTable", insertTable, hasSlides, {}},
        {"Repeat", [](Window) { GetRedoRepeatInfo().repeat(); }, hasAction, {}},
        {"RowsAbove", [](Window window) { editTable(window, TableEdit::RowsAbove); }, canEditTable, {}},
        {"RowsBelow", [](Window window) { editTable(window, TableEdit::RowsBelow); }, canEditTable, {}},
        {"ColumnsLeft", [](Window window) { editTable(window, TableEdit::ColumnsLeft); }, canEditTable, {}},
        {"ColumnsRight", [](Window window) { editTable(window, TableEdit::ColumnsRight); }, canEditTable, {}},
        {"DeleteRows", [](Window window) { editTable(window, TableEdit::DeleteRows); }, canEditTable, {}},
        {"DeleteColumns", [](Window window) { editTable(window, TableEdit::DeleteColumns); }, canEditTable, {}},
        {"SmartBeautify", enterBeautify, [](Window window) { return canEditSlides(window) && presentationTool(); }, {}},
        {"BeautifyDocument",
         beautifyDocument,
         [](Window window) { return hasSlides(window) && documentBeautifier(); },
         {}},
        {"PreviewAnimation", [](Window window) { window.getActiveView()->playEffects(); }, hasEffects, {}},
        {"SlideShowFromCurrent", [](Window window) { SlideShow::start(*presentationOf(window)); }, hasSlides, {}},
        {"SlideShowFromFirst", [](Window window) { SlideShow::start(*presentationOf(window), true); }, hasSlides, {}},
        {"NormalView", [](Window window) { showMasters(window, false); }, hasDocument,
         [](Window window) { return hasDocument(window) && !isMasterView(window); }},
        {"MasterView", [](Window window) { showMasters(window, true); }, hasDocument, isMasterView},
        {"NoteViewVisibleItem",
         [](Window window) {
             KxSubWindow* content = window.currentSubWindow()->content();
             content->setNotesVisible(!content->areNotesVisible());
         },
         hasDocument,
         [](Window window) { return hasDocument(window) && window.currentSubWindow()->content()->areNotesVisible(); }},
        {"FitPage", [](Window window) { window.getActiveView()->setZoom(0); }, hasDocument, {}},
        {"DarkSkin",
         [](Window) { kxApp->skin()->setDark(!kxApp->skin()->isDark()); },
         {},
         [](Window) { return kxApp->skin()->isDark(); }},
    };
    return all;
}

// Makes the command for one row of the table. It keeps a reference to the row, which stays valid
// because the table is static.
class HostCommandItem : public KCommandFactoryItemBase
{
public:
    HostCommandItem(const KxHostCommand::Action& action)
        : m_action(action)
    {
    }

    KCommand* create(QObject* hostObject, QObject* parent) const override
    {
        // A host that is no KxMainWindow gets no command but null.
        auto* window = qobject_cast<KxMainWindow*>(hostObject);
        return window ? new KxHostCommand(*window, parent, m_action) : nullptr;
    }

private:
    const KxHostCommand::Action& m_action;
};

QString classNameOf(const KxHostCommand::Action& action)
{
    // commandNamed() puts the same prefix in front of a name when it asks the factory, so the two
    // have to be changed together.
    return QStringLiteral("KxHostCommand.") + QLatin1String(action.name);
}

// The static object below hands two functions to runAtLoad(): one registers a factory item for
// each row, the other takes the same class names back.
struct Registration {
    Registration()
    {
        runAtLoad(
            [] {
                // The factory is given the addresses of these items. They are static and built in
                // one go, so they neither move nor go away after registration. Item i belongs to
                // row i, which the loop relies on.
                static const std::vector<HostCommandItem> items(actions().begin(), actions().end());
                for (size_t i = 0; i < items.size(); ++i)
                    KCommandFactory::registerCommand(classNameOf(actions()[i]), &items[i]);
            },
            [] {
                for (const KxHostCommand::Action& action : actions())
                    KCommandFactory::unregisterCommand(classNameOf(action));
            });
    }
} registration;

} // namespace

KxHostCommand::KxHostCommand(KxMainWindow& window, QObject* parent, const Action& action)
    : KTriggerCommand(&window, parent)
    , m_action(action)
{
}

void KxHostCommand::update()
{
    auto* window = static_cast<KxMainWindow*>(mainWindow());
    if (!window)
        return;
    // A missing condition enables the command, while a missing check mark below leaves it
    // unchecked.
    setEnabled(!m_action.isEnabled || m_action.isEnabled(*window));
    setChecked(m_action.isChecked && m_action.isChecked(*window));
    if (const _Presentation* presentation = window->activePresentation()) {
        // Undo and redo say what they would take back.
        auto& tool = const_cast<_Presentation*>(presentation)->transactionTool();
        // For other commands the step is empty, and the tip is then the plain text. With a step
        // called Order, the tip of Undo is its text followed by a colon and Order. Without a
        // presentation the tip stays as it was.
        const QString step = qstrcmp(m_action.name, "Undo") == 0   ? tool.undoName()
                             : qstrcmp(m_action.name, "Redo") == 0 ? tool.redoName()
                                                                   : QString();
        setTip(step.isEmpty() ? text() : text() + QStringLiteral(": ") + step);
    }
}

void KxHostCommand::onTriggered()
{
    auto* window = static_cast<KxMainWindow*>(mainWindow());
    // Tested again here, because the state from the last update() may be out of date. The actions
    // depend on it: many dereference a view, a list or a presentation without asking.
    if (!window || (m_action.isEnabled && !m_action.isEnabled(*window)))
        return;
    if (KxView* view = window->getActiveView())
        view->finishInput(); // buttons take no focus, which would do it
    m_action.run(*window);
    kxApp->requestCommandUpdate();
    kxApp->deferredEvents()->wake();
}

namespace
{

// What a key means depends on where the user is: in the list it is for slides, in the notes for nothing on the slide.
QString commandForFocus(const KxMainWindow& window, const QString& name)
{
    static const QStringList forObjects{QStringLiteral("DuplicateObject"), QStringLiteral("Group"),
                                        QStringLiteral("Ungroup"),         QStringLiteral("Bold"),
                                        QStringLiteral("Italic"),          QStringLiteral("Underline")};
    const QWidget* focus = window.focusWidget();
    // The empty name tells the shortcut to do nothing. Names outside the list, such as Save or
    // Undo, work in the notes as well.
    if (qobject_cast<const NotesWidget*>(focus) && forObjects.contains(name))
        return {};
    const bool inList = qobject_cast<const SlideListWidget*>(focus);
    // With the focus in the slide list, Ctrl+D duplicates slides instead of shapes. Other names
    // stay as they are there, and their conditions decide.
    return inList && name == QLatin1String("DuplicateObject") ? QStringLiteral("DuplicateSlide") : name;
}

} // namespace

// Makes a command at its first use and keeps it under the short name, so buttons and shortcuts
// that ask for the same name share one object and its state.
KCommand* commandNamed(KxMainWindow& window, const QString& name)
{
    KCommands& commands = *window.commands();
    if (KCommand* known = commands.command(name))
        return known;
    KCommand* made = KCommandFactory::createCommand(QStringLiteral("KxHostCommand.") + name, &window, &commands);
    commands.addCommand(name, made);
    return made;
}

void installShortcuts(KxMainWindow& window)
{
    static const struct {
        QKeySequence keys;
        const char* command;
    } shortcuts[] = {{QKeySequence::New, "New"},
                     {QKeySequence::Open, "Open"},
                     {QKeySequence::Save, "Save"},
                     {QKeySequence::SaveAs, "SaveAs"},
                     {QKeySequence::Undo, "Undo"},
                     {QKeySequence::Redo, "Redo"},
                     {QKeySequence(QStringLiteral("Ctrl+Y")), "Redo"},
                     {QKeySequence(QStringLiteral("F4")), "Repeat"},
                     {QKeySequence(QStringLiteral("Ctrl+M")), "NewSlide"},
                     {QKeySequence(QStringLiteral("F5")), "SlideShowFromFirst"},
                     {QKeySequence(QStringLiteral("Shift+F5")), "SlideShowFromCurrent"},
                     {QKeySequence(QStringLiteral("Ctrl+D")), "DuplicateObject"},
                     {QKeySequence(QStringLiteral("Ctrl+G")), "Group"},
                     {QKeySequence(QStringLiteral("Ctrl+Shift+G")), "Ungroup"},
                     {QKeySequence::Bold, "Bold"},
                     {QKeySequence::Italic, "Italic"},
                     {QKeySequence::Underline, "Underline"},
                     {QKeySequence::Close, "Close"}};
    for (const auto& shortcut : shortcuts) {
        const QString usual = QLatin1String(shortcut.command);
        // The name is settled at each key press, since the focus may have moved. The window is
        // both the parent of the shortcut and the context of the connection, so the reference held
        // by the lambda isn't used after the window is gone.
        QObject::connect(new QShortcut(shortcut.keys, &window), &QShortcut::activated, &window, [&window, usual] {
            const QString name = commandForFocus(window, usual);
            if (name.isEmpty())
                return;
            if (KCommand* command = commandNamed(window, name))
                command->trigger();
        });
    }
}

bool insertTable(KMainWindow& window, int rows, int columns, const TablePlace& place)
{
    constexpr double rowHeight = 30; // points: a line of usual letters
    auto* shown = qobject_cast<KxMainWindow*>(&window);
    return shown && hasSlides(*shown) && insert(*shown, "Insert Table", [&](SlideBase& slide, const QSizeF& page) {
               // On a page 540 high, 4 rows give 120 and start at 145.8. With 20 rows, the 600
               // they would need is cut to 486, and the top moves up to 27, so the table ends at
               // 513, which is 95 percent of the page.
               const double height = std::min(rows * rowHeight, page.height() * 0.9);
               const double top = std::min(page.height() * 0.27, page.height() * 0.95 - height);
               const QRectF usual(page.width() * 0.1, top, page.width() * 0.8, height);
               // A given place gets the usual frame and answers with the one to use.
               return addTable(slide, rows, columns, place ? place(usual) : usual);
           });
}

bool saveDocument(_Presentation& presentation, KxMainWindow* window)
{
    const bool hasFile = !presentation.path().isEmpty() && !presentation.isReadOnly();
    // A presentation without a file, or a read-only one, can't be saved in place and needs a name
    // first.
    if (!hasFile)
        return saveDocumentAs(presentation, window);
    // The question comes up only if the file has changed on disk. Yes writes over it, no leads to
    // another name, and any other answer saves nothing and returns false.
    const int answer =
        FileState::isChangedByOthers(presentation) ? askToOverwrite(presentation.name(), window) : AnswerYes;
    if (answer == AnswerNo)
        return saveDocumentAs(presentation, window);
    return answer == AnswerYes && write(presentation, {}, window);
}

bool saveDocumentAs(_Presentation& presentation, KxMainWindow* window)
{
    const QString path = askForSavePath(presentation.fullName(), window);
    // An empty path ends it without writing, and the result is false as for a failed save.
    return !path.isEmpty() && write(presentation, path, window);
}

bool openDocument(const QString& path, KxMainWindow& window)
{
    // A file that is already shown is brought to the front instead of being opened twice, even if
    // it is in another window. This counts as success.
    if (KSubWindow* shown = shownFile(path)) {
        KxMainWindow* itsWindow = kxApp->findRelativeMainWindowX(shown);
        itsWindow->getMdiArea()->setActiveSubWindow(shown);
        itsWindow->activateWindow();
        kxApp->setCurrentMainWindow(itsWindow);
        return true;
    }
    QString why;
    _Presentation* opened = nullptr;
    {
        // The block ends the long operation before a message box or the new document appears.
        const LongOperation operation(kxApp->coreApplication(), kxApp->deferredEvents());
        opened = DocumentCollection::instance().open(path, {}, &why);
    }
    if (!opened) {
        kxApp->messageBox(why, BoxNote, &window);
        return false;
    }
    // Comes after the check, so a file that couldn't be opened isn't listed.
    addRecentFile(opened->fullName());
    window.showDocument(*opened);
    return true;
}
