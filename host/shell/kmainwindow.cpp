/*
 * Builds the main window from ribbon, tabs, document area, task panes and status bar, and leads
 * documents through opening, activation, moving and closing. Each document has a KSubWindow in the
 * area, and the tab bar mirrors the area's list by index. Activations end in showActivated(),
 * which sets the title, the application's active document and the notices. showDocument() and
 * endDocument() hold m_isChanging meanwhile, so that half-finished states aren't announced;
 * showDocument() and closeDocument() then call showActivated() themselves. Closing a tab or the
 * window goes through closeDocument(), which may refuse.
 */
#include "host/shell/kmainwindow.h"

#include "host/base/events.h"
#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/runtime/language.h"
#include "host/shell/builtincommands.h"
#include "host/shell/commandrows.h"
#include "host/shell/hostcommands.h"
#include "host/shell/kcommand.h"
#include "host/shell/krbtabwidget.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxstatusbar.h"
#include "host/shell/kxsubwindow.h"
#include "host/shell/kxtaskpanecontainer.h"
#include "host/shell/kxview.h"
#include "host/shell/widgets/dialogs.h"
#include "host/shell/widgets/flattabbar.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/shell/widgets/kskin.h"
#include "host/shell/widgets/skinned.h"

#include <QCloseEvent>
#include <QFileInfo>
#include <QGuiApplication>
#include <QMouseEvent>
#include <QPainter>
#include <QScopedValueRollback>
#include <QScreen>
#include <QVBoxLayout>

namespace
{

// Only for documents with changes, and not for those whose lowest state flag bit is set.
bool isWorthAsking(const _Presentation& presentation)
{
    return presentation.saved() == TriFalse && !(presentation.stateFlags() & 1);
}

} // namespace

// Plain pointers, since the window's object tree owns what they point to. They are null until the
// constructor fills them, which currentSubWindow() allows for in the case of the area.
struct KMainWindow::Private {
    KCommands* commands = nullptr;
    KxStatusBar* status = nullptr;
    KMdiArea* area = nullptr;
    KMdiTabBar* tabs = nullptr;
    KRbTabWidget* header = nullptr;
    KxTaskPaneContainer* panes = nullptr;
    int id = 0;
    QVector<QColor> recentColors;
};

KSubWindow::KSubWindow(_Presentation& presentation)
    : KNotifySource(&presentation.notices())
    , m_presentation(presentation)
{
    presentation.selection().slideNotices().addNotifyParent(this);
    presentation.selection().shapeNotices().addNotifyParent(this);
    setWidget(new KxSubWindow(presentation, this));
    setAttribute(Qt::WA_DeleteOnClose);
    setWindowFlag(Qt::FramelessWindowHint);
    layout()->setContentsMargins(0, 0, 0, 0);
}

KxSubWindow* KSubWindow::content() const
{
    // The cast holds because the constructor sets a KxSubWindow as the widget.
    return static_cast<KxSubWindow*>(widget());
}

void KSubWindow::closeEvent(QCloseEvent* event)
{
    KxMainWindow* window = kxApp->findRelativeMainWindowX(this);
    // When closeDocument() returns true, it has already taken the sub window out of the area.
    // False means that the user cancelled or saving failed, and the sub window stays. For a
    // document that is closed already, nothing is asked.
    if (!m_presentation.isClosed() && window && !window->closeDocument(*this))
        event->ignore();
    else
        QMdiSubWindow::closeEvent(event);
}

KMdiTabBar::KMdiTabBar(KMdiArea& area, QWidget* parent)
    : QWidget(parent)
    , m_area(area)
    , m_bar(new FlatTabBar(FlatTabBar::Sheets, this))
{
    auto* layout = new QHBoxLayout(this);
    layout->setContentsMargins(int(KQUARXStyle::dpiScaled(6)), 0, 0, 0);
    layout->addWidget(m_bar);
    layout->addStretch();
    connect(m_bar, &QTabBar::currentChanged, this, [this](int index) {
        // refresh() changes the tabs itself, which can emit currentChanged; without the flag that
        // could activate another document. Index -1, for no tab, finds no window.
        if (QMdiSubWindow* window = m_area.subWindowList().value(index); window && !m_refreshing)
            m_area.setActiveSubWindow(window);
    });
    connect(m_bar, &QTabBar::tabCloseRequested, this, [this](int index) {
        if (QMdiSubWindow* window = m_area.subWindowList().value(index))
            window->close();
    });
    connect(&area, &QMdiArea::subWindowActivated, this, [this](QMdiSubWindow* window) {
        refresh();
        emit currentSubWindowChanged(window);
    });
}

void KMdiTabBar::paintEvent(QPaintEvent*)
{
    QPainter(this).fillRect(rect(), commonColor("title"));
}

void KMdiTabBar::refresh()
{
    m_refreshing = true;
    const QList<QMdiSubWindow*> windows = m_area.subWindowList();
    // Tabs are reused: surplus ones go from the end and the rest are renamed. If the second of
    // three documents closes, the third tab is removed and the second takes the third document's
    // name.
    while (m_bar->count() > windows.size())
        m_bar->removeTab(m_bar->count() - 1);
    for (int i = 0; i < windows.size(); ++i) {
        // One that is being destroyed is no longer ours, though the area still lists it.
        const auto* subWindow = qobject_cast<KSubWindow*>(windows[i]);
        QString name = subWindow ? subWindow->presentation().name() : QString();
        if (subWindow && subWindow->presentation().isReadOnly())
            name += ovrt::kCachedTr("pando_pandouil", " (read-only)", " (read-only)");
        if (i < m_bar->count())
            m_bar->setTabText(i, name);
        else
            m_bar->addTab(name);
        if (windows[i] == m_area.currentSubWindow())
            m_bar->setCurrentIndex(i);
    }
    m_refreshing = false;
}

KMainWindow::KMainWindow(QWidget* parent)
    : KxWindowBase(parent)
    , d(std::make_unique<Private>())
{
    static int lastId = 0;
    // Ids start at 1 and aren't used again while the program runs.
    d->id = ++lastId;
    d->commands = new KCommands(this);
    d->area = new KMdiArea;
    d->area->setFrameShape(QFrame::NoFrame);
    d->area->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    d->area->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    d->area->setBackground(palette().alternateBase());
    d->header = new KRbTabWidget(*this);
    d->panes = new KxTaskPaneContainer(*this);
    d->status = new KxStatusBar(*this);
    d->tabs = new KMdiTabBar(*d->area, this);

    auto* centre = new QWidget;
    auto* rows = new QVBoxLayout(centre);
    rows->setContentsMargins(0, 0, 0, 0);
    rows->setSpacing(0);
    rows->addWidget(d->header);
    rows->addWidget(d->tabs);
    auto* columns = new QHBoxLayout;
    columns->setSpacing(0);
    columns->addWidget(d->area, 1);
    columns->addWidget(d->panes);
    rows->addLayout(columns, 1);
    setCentralWidget(centre);
    setStatusBar(d->status);
    setStyleSheet(kxApp->skin()->styleSheet());
    const QSize wanted = KQUARXStyle::dpiScaledSize(QSizeF(1360, 860)).toSize();
    // The offscreen platform has no real screen to fit into, so the wanted size is taken as it is.
    const bool hasScreen = QGuiApplication::platformName() != QLatin1String("offscreen");
    resize(hasScreen ? wanted.boundedTo(screen()->availableSize()) : wanted);
    kxApp->enterWindow(this);
}

// Left to the object tree, the area would die only in the base class's destructor, when d and all
// that the accessors read from it are gone.
KMainWindow::~KMainWindow()
{
    delete d->area; // its documents still need the window
    kxApp->leaveWindow(this);
}

IKApplication* KMainWindow::getCoreApplication() const
{
    return kxApp->coreApplication();
}

KCommands* KMainWindow::commands() const
{
    return d->commands;
}

QStatusBar* KMainWindow::statusBar() const
{
    return d->status;
}

KMdiArea* KMainWindow::getMdiArea() const
{
    return d->area;
}

KMdiTabBar* KMainWindow::mdiTabBar() const
{
    return d->tabs;
}

KRbTabWidget* KMainWindow::headerBar() const
{
    return d->header;
}

KxTaskPaneContainer* KMainWindow::taskpaneContainer() const
{
    return d->panes;
}

int KMainWindow::uniqueId() const
{
    return d->id;
}

const QVector<QColor>& KMainWindow::recentColors() const
{
    return d->recentColors;
}

void KMainWindow::addRecentColor(const QColor& color)
{
    constexpr int mostColors = 10;
    // A colour used again moves to the front; an eleventh pushes out the oldest.
    d->recentColors.removeAll(color);
    d->recentColors.prepend(color);
    d->recentColors.resize(std::min(d->recentColors.size(), mostColors));
}

KSubWindow* KMainWindow::currentSubWindow() const
{
    // The cast gives null for a sub window that is already being destroyed and is only a
    // QMdiSubWindow by then.
    return d->area ? qobject_cast<KSubWindow*>(d->area->currentSubWindow()) : nullptr;
}

KxView* KMainWindow::getActiveView() const
{
    const KSubWindow* window = currentSubWindow();
    return window ? window->content()->activeView() : nullptr;
}

_Presentation* KMainWindow::activePresentation() const
{
    const KSubWindow* window = currentSubWindow();
    // A sub window can outlast its document for a while, so a closed document counts as none.
    return window && !window->presentation().isClosed() ? &window->presentation() : nullptr;
}

void KMainWindow::buildBars()
{
    d->header->build();
    d->status->build();
    for (const CommandRow& row : commandRows(QStringLiteral("pane")))
        if (KCommand* command = commandOf(*this, row))
            d->panes->addCommand(command, true);
    // Comes last, so that commands made for the bars get their first state.
    d->commands->updateAll();
}

KxMainWindow::KxMainWindow(QWidget* parent)
    : KMainWindow(parent)
    , m_actionTarget(std::make_unique<HostActionTarget>(this))
{
    installShortcuts(*this);
    connect(getMdiArea(), &QMdiArea::subWindowActivated, this,
            [this](QMdiSubWindow* window) { showActivated(window); });
    connect(kxApp->skin(), &KSkin::skinChanged, this, [this] {
        // Icons are loaded anew by the name in the dynamic property "icon", which copyProperties()
        // hands on to clones too.
        const QList<KCommand*> all = commands()->all();
        for (KCommand* command : all)
            command->setIcon(KDrawHelper::loadIcon(command->property("icon").toString()));
        const QPointer<QWidget> keyboard = focusWidget(); // documents take it while they are styled anew
        setStyleSheet(kxApp->skin()->styleSheet());
        if (keyboard)
            keyboard->setFocus();
        // Follows the style sheet, since that may change the palette.
        getMdiArea()->setBackground(palette().alternateBase());
    });
}

KxMainWindow::~KxMainWindow() = default;

IActionTarget* KxMainWindow::actionTarget() const
{
    return m_actionTarget.get();
}

void KxMainWindow::showName()
{
    const _Presentation* presentation = activePresentation();
    setWindowTitle(presentation ? presentation->name() : QString());
    setWindowFilePath(presentation ? presentation->fullName() : QString());
}

void KxMainWindow::showActivated(QMdiSubWindow* subWindow)
{
    // Sub windows come and go in several steps; showDocument() and closeDocument() call again when
    // they are done.
    if (m_isChanging)
        return;
    // No sub window is active while another program has the focus; the document stays the current one.
    if (!subWindow && getMdiArea()->currentSubWindow())
        return;
    // The toolkit enlarges none of those that were behind the one that has closed.
    if (subWindow && !subWindow->isMaximized())
        subWindow->showMaximized();
    showName();
    _Presentation* presentation = activePresentation();
    // A window in the background may change its document without touching the application's active
    // one.
    if (kxApp->currentMainWindow() == this) {
        DocumentCollection& documents = kxApp->coreApplication()->documents();
        // Compared before setActive(), after which the two would be equal. The focus moves only
        // when the document really changes.
        if (presentation && documents.active() != presentation)
            getActiveView()->setFocus();
        documents.setActive(presentation);
    }
    if (presentation) {
        currentSubWindow()->sendNotify(NotifyActivated);
        presentation->notices().sendNotify(NotifyActivated);
    }
    kxApp->requestCommandUpdate();
    kxApp->deferredEvents()->wake();
}

KSubWindow* KxMainWindow::showDocument(_Presentation& presentation)
{
    auto* subWindow = new KSubWindow(presentation);
    KxSubWindow* content = subWindow->content();
    subWindow->addNotifyParent(this);
    {
        // The area activates the sub window before the document has been announced. The flag falls
        // back at the end of this scope, and showActivated() then runs for the finished document.
        const QScopedValueRollback<bool> changing(m_isChanging, true);
        getMdiArea()->addSubWindow(subWindow);
        subWindow->showMaximized();
        getMdiArea()->setActiveSubWindow(subWindow);
        mdiTabBar()->refresh();

        content->slideView()->addQuickHelp(*this);
        connect(content, &KxSubWindow::viewTypeChanged, subWindow, [subWindow](int type) {
            subWindow->sendNotify(NotifyViewTypeChanged, nullptr, type);
            kxApp->requestCommandUpdate();
            kxApp->deferredEvents()->wake();
        });
        emit kxApp->newSlidePane(content->slideView()->parentWidget(), content->slideView());
        emit kxApp->newSlidePane(content->masterView()->parentWidget(), content->masterView());
        DocumentCollection::instance().afterOpen(presentation);
    }
    showActivated(subWindow);
    content->slideView()->setFocus();
    return subWindow;
}

bool KxMainWindow::closeDocument(KSubWindow& subWindow)
{
    _Presentation& presentation = subWindow.presentation();
    // Comes before the question, so that text still being edited can count as a change.
    subWindow.content()->activeView()->endInPlaceEditing();
    if (isWorthAsking(presentation)) {
        const int answer = askToSave(presentation.name(), this);
        // Cancel keeps the document open, and so does Yes when saving fails. No goes on without
        // saving.
        if (answer == AnswerCancel || (answer == AnswerYes && !saveDocument(presentation, this)))
            return false;
    }
    endDocument(subWindow);
    // endDocument() has kept activations quiet, so the next document, or none, is taken up here.
    showActivated(getMdiArea()->currentSubWindow());
    return true;
}

void KxMainWindow::endDocument(KSubWindow& subWindow)
{
    _Presentation& presentation = subWindow.presentation();
    // Copied now, because documentRemoved needs it after the document has closed.
    const QString name = presentation.fullName();
    const QScopedValueRollback<bool> changing(m_isChanging, true);
    DocumentCollection::instance().close(presentation, [&] { subWindow.sendNotify(NotifyWindowClosing); });
    getMdiArea()->removeSubWindow(&subWindow);
    subWindow.hide();
    // Not deleted at once, since the call may come from the sub window's own closeEvent().
    subWindow.deleteLater();
    mdiTabBar()->refresh();
    emit kxApp->coreApplication()->documentRemoved(name);
}

// The program ends whatever the answer is, so there is no third one.
void KxMainWindow::closeAllDocuments()
{
    // The list is a copy, as endDocument() takes sub windows out of the area during the loop.
    const QList<QMdiSubWindow*> windows = getMdiArea()->subWindowList();
    for (QMdiSubWindow* window : windows) {
        auto* subWindow = static_cast<KSubWindow*>(window);
        _Presentation& presentation = subWindow->presentation();
        if (presentation.isClosed())
            continue;
        subWindow->content()->activeView()->endInPlaceEditing();
        const QString question =
            ovrt::kCachedTr("pando_pandouil", "Save the changes to \"%1\"?", "Save the changes to \"%1\"?");
        // Who wants to save and can't is asked again, and may choose another place.
        bool fails = false;
        // The first Yes calls saveDocument(). If that fails, "fails" turns true and the next Yes
        // calls saveDocumentAs(); if that fails as well, it stays true and the question comes
        // back. No ends the loop, and the document closes unsaved.
        while (isWorthAsking(presentation) &&
               showMessageBox(question.arg(presentation.name()), BoxYesNo, this) == AnswerYes)
            fails = !(fails ? saveDocumentAs(presentation, this) : saveDocument(presentation, this));
        endDocument(*subWindow);
    }
}

bool KxMainWindow::moveSubWindow(KSubWindow& subWindow, KxMainWindow& target)
{
    if (&target == this)
        return false;
    emit kxApp->childProcess()->beforeSubWinMoveTo(&subWindow, &target);
    getMdiArea()->removeSubWindow(&subWindow);
    target.getMdiArea()->addSubWindow(&subWindow);
    // The document stays open and nothing is asked; only the window around it changes. With the
    // old parent left in, the old window would still get its notices.
    subWindow.removeNotifyParent(this);
    subWindow.addNotifyParent(&target);
    subWindow.content()->slideView()->addQuickHelp(target); // its commands are those of one window
    subWindow.showMaximized();
    mdiTabBar()->refresh();
    target.mdiTabBar()->refresh();
    emit kxApp->childProcess()->afterSubWinMoveTo(&subWindow, &target);
    return true;
}

void KxMainWindow::closeEvent(QCloseEvent* event)
{
    const QList<QMdiSubWindow*> windows = getMdiArea()->subWindowList();
    for (QMdiSubWindow* window : windows) {
        // Documents close one after the other: Cancel at the third leaves the window open with the
        // first two already gone.
        if (!closeDocument(*static_cast<KSubWindow*>(window))) {
            event->ignore();
            return;
        }
    }
    event->accept();
    m_free = true;
    // Deferred, since this object is still handling the event.
    deleteLater();
}

void KxMainWindow::changeEvent(QEvent* event)
{
    KMainWindow::changeEvent(event);
    // ActivationChange comes on losing activation too; only gaining it matters here.
    if (event->type() != QEvent::ActivationChange || !isActiveWindow())
        return;
    kxApp->setCurrentMainWindow(this);
    takeBackKeyboard();
}

// From what has been hidden. The toolkit would hand it to the next widget, which may lie in another document, and that
// would come to the front.
bool KxMainWindow::takeBackKeyboard()
{
    KxView* view = getActiveView();
    // A visible focus widget keeps the keyboard. True tells focusNextPrevChild() that the focus
    // has been placed, so the toolkit looks no further.
    if (!view || (focusWidget() && focusWidget()->isVisible()))
        return false;
    view->setFocus();
    return true;
}

bool KxMainWindow::focusNextPrevChild(bool next)
{
    return takeBackKeyboard() || KMainWindow::focusNextPrevChild(next);
}

// A click outside of everything is how add-ons end text editing; it opens no menu.
void KxMainWindow::mousePressEvent(QMouseEvent* event)
{
    KxView* view = getActiveView();
    // isNull() holds for the point (0, 0) alone, the window's own top left corner.
    if (view && event->button() == Qt::RightButton && event->pos().isNull())
        view->endInPlaceEditing();
    else
        KMainWindow::mousePressEvent(event);
}

bool KxMainWindow::event(QEvent* event)
{
    if (event->type() == CommonEventType) {
        // The event counts as handled even when there is no view to update.
        if (KxView* view = getActiveView())
            view->update();
        event->accept();
        return true;
    }
    return KMainWindow::event(event);
}
