// The one application object, and what hangs on it.
#pragma once

#include "host/addons/aibeautifytool.h"
#include "host/base/notify.h"
#include "host/shell/actiontarget.h"

#include <QApplication>
#include <QPointer>

#include <memory>

class DocumentCollection;
class KDcInfoC;
class KDeferredEventRegistry;
class KDomainMgr;
class KMainWindow;
class KicWrapper;
class KPluginManager;
class KSkin;
class KSubWindow;
class KxMainWindow;
class KxView;
class StandIn;
class _Presentation;

// The application's document side as the object model sees it: its parts answer through it for as long as it exists.
class IKApplication : public QObject, public KNotifySource
{
    Q_OBJECT

public:
    explicit IKApplication(QObject* parent);
    ~IKApplication() override;

    static constexpr quint32 PresentationHost = 0x800003FF;
    quint32 kind() const { return PresentationHost; }

    DocumentCollection& documents() const;
    _Presentation* activePresentation() const;
    KMainWindow* activeWindow() const; // the current main window, whatever has the focus
    KxView* activeView() const;        // null while no document view is active
    bool isClosing(const _Presentation& presentation) const;
    int runningSlideShows() const;
    bool isInitialized() const { return m_initialized; }

signals:
    void coreInitialized(); // once: the first main window stands, no document yet
    void documentRemoved(QString name);

private:
    friend class KxApplication;
    bool m_initialized = false;
};

class KCoreApplication : public QApplication
{
    Q_OBJECT

public:
    KCoreApplication(int& argc, char** argv);
    ~KCoreApplication() override;

    KDomainMgr* getDomainMgr() const;
    KicWrapper* getKicWrapper() const;
    KDcInfoC* getDcInfo() const;
    KPluginManager* getPluginMgr() const;

    bool notify(QObject* receiver, QEvent* event) override; // nothing thrown gets out of an event
};

// Tells when a sub window moves to another main window: directly before and directly after.
class KChildProcess : public QObject
{
    Q_OBJECT

signals:
    void beforeSubWinMoveTo(KSubWindow* subWindow, KxMainWindow* target);
    void afterSubWinMoveTo(KSubWindow* subWindow, KxMainWindow* target);
};

class KxApplication : public KCoreApplication
{
    Q_OBJECT

public:
    KxApplication(int& argc, char** argv);
    ~KxApplication() override;
    static KxApplication* instance(); // null before it is made and after it died

    IKApplication* coreApplication() const { return m_core.get(); }

    KMainWindow* currentMainWindow() const; // the last activated one, also while another program has the focus
    void setCurrentMainWindow(KMainWindow* window);
    QList<KMainWindow*> getMainWindows() const;
    KxMainWindow* findRelativeMainWindowX(const QObject* object) const; // the one that holds a widget or command
    KChildProcess* childProcess() const { return m_childProcess; }

    IAiBeautifyTool* aiBeautifyTool() const { return m_tool; }
    void setAiBeautifyTool(IAiBeautifyTool* tool) { m_tool = tool; }

    IActionTarget* actionTarget() const { return m_actionTarget.get(); }
    OvoCommandId findOvoCmd(int type, const QString& name) const; // null when there is none
    int getAppType() const { return 0; }
    void forceUpdateCommands(); // now, not at the end of the turn

    KDeferredEventRegistry* deferredEvents() const { return m_deferredEvents; }
    KSkin* skin() const { return m_skin; }
    QIcon loadIcon(const QString& name) const; // unknown: a null icon

    // Flags 4 yes and no, 0x30 note, 0x34 question. Answers 1 OK, 2 cancel, 6 yes, 7 no.
    int messageBox(const QString& text, int flags = 0x30, QWidget* parent = nullptr);
    QColor getColor(const QColor& current, QWidget* parent = nullptr); // invalid when the user gives up
    QColor getSnapperColor(QWidget* parent = nullptr);                 // from the screen; the same

    // Addresses go to the system's browser after the usual check; there is no shell of web applications here.
    bool OpenVantixPomraPage(const QVariantMap& page);
    bool OpenVantixPomraCommonPage(const QVariantMap& page);
    bool VantixRunApp(const QVariantMap& application);

    void lock(bool on); // counted: while locked the user's input to the document is ignored
    bool isLocked() const { return m_locks > 0; }
    int option(int number) const;
    void setOption(int number, int value);
    void forceIdle(); // pending updates run and the deferred event goes out now

    // The order of start and quit. start() answers false when a file that was asked for can't be opened.
    bool start(const QStringList& files);
    void shutDown();
    bool isQuitting() const { return m_quitting; }
    void requestCommandUpdate(); // once at the end of this turn

signals:
    void newSlidePane(QWidget* pane, KxView* view);
    void quitting();
    void signalReduceMemory(); // memory is short: what can be made again is let go. Anyone may ask for it
    void currentMainWindowChanged(KMainWindow* window);

private:
    friend class KMainWindow;
    void loadAddOn();
    void enterWindow(KMainWindow* window);
    void leaveWindow(KMainWindow* window);

    std::unique_ptr<IKApplication> m_core;
    QList<QPointer<QObject>> m_windows;
    QPointer<QObject> m_current;
    KChildProcess* m_childProcess = nullptr;
    KDeferredEventRegistry* m_deferredEvents = nullptr;
    std::unique_ptr<StandIn> m_standIn;
    KSkin* m_skin = nullptr;
    IAiBeautifyTool* m_tool = nullptr;
    std::unique_ptr<IActionTarget> m_actionTarget;
    QHash<int, int> m_options;
    int m_locks = 0;
    bool m_quitting = false;
    bool m_updateRequested = false;
};

#define kxApp KxApplication::instance()
