// Main windows:
//
//   header bar (ribbon tabs) | MDI area with tab bar | task-pane container | status bar
//     KSubWindow (QMdiSubWindow)
//       KxSubWindow: frame list
//         frame 0 slide list   frame 1 slide view   frame 4 master view
//         vertical QSplitter: 0 = slide pane with the KxView, 1 = notes widget
//
// The notes splitter belongs to nobody alone: add-ons put panes of their own into it.
#pragma once

#include "host/base/notify.h"
#include "host/shell/actiontarget.h"

#include <QColor>
#include <QMainWindow>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QPointer>
#include <QSplitter>
#include <QStatusBar>

#include <memory>

class KCommands;
class FlatTabBar;
class IKApplication;
class KRbTabWidget;
class KxSubWindow;
class KxTaskPaneContainer;
class KxView;
class _Presentation;

// Its notices go to the presentation and to the main window that it is in. Those of the selection come through it.
class KSubWindow : public QMdiSubWindow, public KNotifySource
{
    Q_OBJECT

public:
    explicit KSubWindow(_Presentation& presentation);
    KxSubWindow* content() const;
    _Presentation& presentation() const { return m_presentation; }

protected:
    void closeEvent(QCloseEvent* event) override;

private:
    _Presentation& m_presentation;
};

class KMdiArea : public QMdiArea
{
    Q_OBJECT

public:
    using QMdiArea::QMdiArea;
};

// The tab bar above the MDI area.
class KMdiTabBar : public QWidget
{
    Q_OBJECT

public:
    KMdiTabBar(KMdiArea& area, QWidget* parent);
    void refresh();

signals:
    void currentSubWindowChanged(QMdiSubWindow* subWindow);

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    KMdiArea& m_area;
    FlatTabBar* m_bar;
    bool m_refreshing = false;
};

class KxWindowBase : public QMainWindow
{
    Q_OBJECT

public:
    using QMainWindow::QMainWindow;
    virtual IActionTarget* actionTarget() const { return nullptr; }
    bool freeState() const { return m_free; } // its documents are closed and it goes itself

protected:
    bool m_free = false;
};

class KMainWindow : public KxWindowBase, public KNotifySource
{
    Q_OBJECT

public:
    explicit KMainWindow(QWidget* parent = nullptr);
    ~KMainWindow() override;

    IKApplication* getCoreApplication() const;
    KCommands* commands() const;
    QStatusBar* statusBar() const;
    KMdiArea* getMdiArea() const;
    KMdiTabBar* mdiTabBar() const;
    KRbTabWidget* headerBar() const;
    KxTaskPaneContainer* taskpaneContainer() const;
    KSubWindow* currentSubWindow() const;
    KxView* getActiveView() const; // null while no document view is active
    _Presentation* activePresentation() const;
    WId ensureWinId() { return winId(); }
    int uniqueId() const;
    const QVector<QColor>& recentColors() const; // that the user has mixed, newest first
    void addRecentColor(const QColor& color);
    void buildBars();                   // ribbon, panes and menus from "commands.json"
    virtual void closeAllDocuments() {} // when the program ends

protected:
    struct Private;
    std::unique_ptr<Private> d;
};

class KxMainWindow : public KMainWindow
{
    Q_OBJECT

public:
    explicit KxMainWindow(QWidget* parent = nullptr);
    ~KxMainWindow() override;

    IActionTarget* actionTarget() const override;
    bool curSubwindowIsPluginPage() const { return false; }

    void closeAllDocuments() override;
    KSubWindow* showDocument(_Presentation& presentation);
    bool closeDocument(KSubWindow& subWindow); // asks about changes; false when the user stays
    bool moveSubWindow(KSubWindow& subWindow, KxMainWindow& target);
    void showName(); // of the document in front, in the title

protected:
    void closeEvent(QCloseEvent* event) override;
    void changeEvent(QEvent* event) override;
    bool focusNextPrevChild(bool next) override;
    bool event(QEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;

private:
    void showActivated(QMdiSubWindow* subWindow);
    bool takeBackKeyboard();
    void endDocument(KSubWindow& subWindow); // its notices, then its window

    std::unique_ptr<IActionTarget> m_actionTarget;
    bool m_isChanging = false; // a document comes or goes; the active one is announced afterwards
};
