/*
 * Runs the application from the environment settings to the shutdown. start() loads the add-on,
 * makes the first window, announces the core, builds the bars and then opens or creates documents;
 * shutDown() closes the documents, deletes the windows and only then unloads the add-on and clears
 * leftover commands. The list of main windows is kept here, and the current one decides the active
 * document and the default parent of dialogs. Requests for command updates are gathered, so that
 * many of them cost one update.
 */
#include "host/shell/kxapplication.h"

#include "host/addons/kpluginmanager.h"
#include "host/addons/kpomraresapplysdk.h"
#include "host/addons/runatload.h"
#include "host/base/events.h"
#include "host/base/memorywatch.h"
#include "host/base/threadpool.h"
#include "host/document/application.h"
#include "host/document/selection.h"
#include "host/drawing/slidepainter.h"
#include "host/net/standin.h"
#include "host/runtime/addresses.h"
#include "host/runtime/hostconfig.h"
#include "host/runtime/kdcinfoc.h"
#include "host/runtime/kdomainmgr.h"
#include "host/runtime/kicsettings.h"
#include "host/runtime/kxloggerlite.h"
#include "host/runtime/language.h"
#include "host/shell/builtincommands.h"
#include "host/shell/buttonpress.h"
#include "host/shell/hostcommands.h"
#include "host/shell/kcommand.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxview.h"
#include "host/shell/widgets/currentwindow.h"
#include "host/shell/widgets/dialogs.h"
#include "host/shell/widgets/kskin.h"
#include "host/web/pagepictures.h"

#include <QDesktopServices>
#include <QLibraryInfo>
#include <QTimer>
#include <QTranslator>

#include <unistd.h>

namespace
{

constexpr double UiFontSize = 9; // points

const QString LogTag = QStringLiteral("application");
const QString AddOnName = QStringLiteral("zenpando");

// The browser engine reads its settings from the environment, before the application object exists.
int& withBrowserSettings(int& argc)
{
    QCoreApplication::setAttribute(Qt::AA_ShareOpenGLContexts);
    PagePictures::registerScheme();
    QCoreApplication::setAttribute(Qt::AA_EnableHighDpiScaling, false);
    // The browser engine refuses to start as root while its sandbox is on.
    if (geteuid() == 0)
        qputenv("QTWEBENGINE_DISABLE_SANDBOX", "1");
    if (qEnvironmentVariableIsEmpty("MESA_SHADER_CACHE_DISABLE")) // on a full disk the driver crashes in it
        qputenv("MESA_SHADER_CACHE_DISABLE", "true");
    // The offscreen platform is drawn in software. Flags that are already set in the environment
    // are kept, and --disable-gpu is then not added.
    if (qgetenv("QT_QPA_PLATFORM") == "offscreen") {
        qputenv("QT_QUICK_BACKEND", "software");
        if (qEnvironmentVariableIsEmpty("QTWEBENGINE_CHROMIUM_FLAGS"))
            qputenv("QTWEBENGINE_CHROMIUM_FLAGS", "--disable-gpu");
    }
    return argc;
}

// Boxes and the file dialog speak the user's language, too.
void showToolkitTexts()
{
    const QString name = QStringLiteral("toolkitTexts");
    // start() can run more than once in a process. Deleting a translator also removes it from the
    // application, so the texts of the former language do not linger.
    delete kxApp->findChild<QTranslator*>(name);
    auto* texts = new QTranslator(kxApp);
    texts->setObjectName(name);
    // If there is no file for the language, the translator stays uninstalled and the toolkit's
    // built-in texts remain.
    if (texts->load(QLocale(ovrt::i18n::language()), QStringLiteral("qtbase"), QStringLiteral("_"),
                    QLibraryInfo::location(QLibraryInfo::TranslationsPath)))
        QCoreApplication::installTranslator(texts);
}

} // namespace

IKApplication::IKApplication(QObject* parent)
    : QObject(parent)
{
    documents().notices().addNotifyParent(this);
}

IKApplication::~IKApplication()
{
    // The collection is not owned by this object, so the link made in the constructor has to be
    // undone here.
    documents().notices().removeNotifyParent(this);
}

DocumentCollection& IKApplication::documents() const
{
    return DocumentCollection::instance();
}

_Presentation* IKApplication::activePresentation() const
{
    return documents().active();
}

QWidget* currentWindow()
{
    return kxApp ? kxApp->currentMainWindow() : nullptr;
}

KMainWindow* IKApplication::activeWindow() const
{
    return kxApp ? kxApp->currentMainWindow() : nullptr;
}

KxView* IKApplication::activeView() const
{
    const KMainWindow* window = activeWindow();
    return window ? window->getActiveView() : nullptr;
}

bool IKApplication::isClosing(const _Presentation& presentation) const
{
    // A presentation counts as closing once the collection no longer finds its id, although the
    // object itself still exists.
    return !documents().findPresentationById(presentation.id());
}

int IKApplication::runningSlideShows() const
{
    int running = 0;
    // The comparison adds 0 or 1, so the states 1, 0 and 1 give 2.
    for (int i = 0; i < documents().count(); ++i)
        running += documents().item(i)->slideShowState() == 1;
    return running;
}

// withBrowserSettings hands argc through, so evaluating the argument of the base class is what
// runs it before QApplication is constructed.
KCoreApplication::KCoreApplication(int& argc, char** argv)
    : QApplication(withBrowserSettings(argc), argv)
{
    setApplicationName(QStringLiteral("pando"));
    setQuitOnLastWindowClosed(true);
}

KCoreApplication::~KCoreApplication() = default;

KDomainMgr* KCoreApplication::getDomainMgr() const
{
    return KDomainMgr::instance();
}

KicWrapper* KCoreApplication::getKicWrapper() const
{
    return KicWrapper::instance();
}

KDcInfoC* KCoreApplication::getDcInfo() const
{
    return KDcInfoC::instance();
}

KPluginManager* KCoreApplication::getPluginMgr() const
{
    return KPluginManager::getInstance();
}

bool KCoreApplication::notify(QObject* receiver, QEvent* event)
{
    // An exception must not travel through the toolkit's event loop. It is logged here, the event
    // counts as not handled, and the program goes on.
    try {
        return QApplication::notify(receiver, event);
    } catch (const std::exception& error) {
        KxLoggerLite::writeError(LogTag, QString::fromUtf8(error.what()));
    } catch (...) {
        KxLoggerLite::writeError(LogTag, QStringLiteral("an event ended in an unknown exception"));
    }
    return false;
}

KxApplication::KxApplication(int& argc, char** argv)
    : KCoreApplication(argc, argv)
    , m_childProcess(new KChildProcess)
    , m_deferredEvents(new KDeferredEventRegistry(this))
    , m_skin(new KSkin(this))
    , m_actionTarget(std::make_unique<HostActionTarget>())
{
    m_childProcess->setParent(this);
    QFont font = this->font();
    font.setPointSizeF(UiFontSize);
    setFont(font);
    // No parent is given, since the unique_ptr alone owns the core.
    m_core = std::make_unique<IKApplication>(nullptr);
    installTranslator(ovrt::i18n::translator());
    connect(new MemoryWatch(this), &MemoryWatch::memoryIsShort, this, &KxApplication::signalReduceMemory);
    connect(this, &KxApplication::signalReduceMemory, this, [] { drawing::forgetPaintedSlides(); });
    connect(this, &QCoreApplication::aboutToQuit, this, &KxApplication::shutDown);
    static ModalKeyboard modalKeyboard; // installing it again is no change
    installNativeEventFilter(&modalKeyboard);
}

KxApplication::~KxApplication()
{
    shutDown();
    // shutDown() still uses the core, so it may go only afterwards.
    m_core.reset();
}

KxApplication* KxApplication::instance()
{
    return qobject_cast<KxApplication*>(QCoreApplication::instance());
}

// Registrations first, since the bars of the first window are built from them; a document last, so that whatever the
// add-on has queued finds a window, a document and a selection.
bool KxApplication::start(const QStringList& files)
{
    // Lets shutDown() do its work again after a second start in the same process.
    m_quitting = false;
    ovolite::KThreadPool::globalInstance()->start();
    if (HostConfig::instance().wantsStandIn() && !m_standIn) {
        m_standIn = std::make_unique<StandIn>();
        m_standIn->launch();
    }
    if (ovrt::i18n::language().startsWith(QLatin1String("zh"))) {
        QFont font = this->font(); // one font for letters and ideographs, so that lines stand on one height
        font.setFamily(QStringLiteral("Noto Sans CJK SC"));
        setFont(font);
    }
    showToolkitTexts();
    KPomraResApplySDK::getInstance()->registerKeptFonts();
    loadAddOn();

    auto* window = new KxMainWindow;
    setCurrentMainWindow(window);
    // Set before the signal. Until then shutDown() returns early, as there is nothing to undo.
    m_core->m_initialized = true;
    emit m_core->coreInitialized();
    // The bars follow the signal, so that commands which its direct listeners register are still
    // included.
    window->buildBars();

    bool ok = true;
    // openDocument stands before ok in the condition, so each file is tried even after a failure.
    // If the first of two fails and the second opens, the second is shown and the result is false.
    for (const QString& file : files)
        ok = openDocument(file, *window) && ok;
    if (files.isEmpty())
        if (_Presentation* created = m_core->documents().create())
            window->showDocument(*created);
    window->show();
    return ok;
}

// Tests link the add-on; its entries are then waiting already.
void KxApplication::loadAddOn()
{
    // A missing add-on or one that fails to load is only logged; the program starts without it.
    // The load functions run in either case.
    KPluginManager* manager = getPluginMgr();
    KPlugin* plugin = manager ? manager->getPlugin(AddOnName) : nullptr;
    if (plugin && plugin->load() != KPlugin::Loaded)
        KxLoggerLite::writeWarning(LogTag, QStringLiteral("running without %1: %2").arg(AddOnName, plugin->failure()));
    if (!plugin)
        KxLoggerLite::writeInfo(LogTag, QStringLiteral("running without %1: not installed").arg(AddOnName));
    runLoadFunctions();
}

void KxApplication::shutDown()
{
    // Both aboutToQuit and the destructor lead here, and the exchange lets only the first call
    // through. The flag is set even when nothing was initialized; start() clears it.
    if (std::exchange(m_quitting, true) || !m_core->m_initialized)
        return;

    // This is a list of its own, because leaveWindow() changes m_windows and the loops must not
    // run over that.
    const QList<KMainWindow*> windows = getMainWindows();
    for (KMainWindow* window : windows)
        window->closeAllDocuments();
    // Sent after the windows were told to close their documents and before they are deleted, so
    // listeners can still reach them.
    emit quitting();
    ovolite::KThreadPool::globalInstance()->stop();
    for (KMainWindow* window : windows)
        delete window;
    // Objects waiting for deleteLater go now, while the add-on that may have made them has not
    // been unloaded yet.
    sendPostedEvents(nullptr, QEvent::DeferredDelete);

    KPluginManager* manager = getPluginMgr();
    const KPlugin* plugin = manager ? manager->getPlugin(AddOnName) : nullptr;
    // The add-on's exported function is preferred. Without a plugin or without that symbol, the
    // unload functions are run from here, which matches an add-on that is linked in.
    if (auto unload = plugin ? plugin->resolve("unloadModule") : nullptr)
        unload();
    else
        runUnloadFunctions();
    // The names are fetched once, before the loop alters the registry. Whatever is still there
    // after unloading was not unregistered by its owner.
    const QStringList left = KCommandFactory::registeredNames();
    for (const QString& name : left) {
        KxLoggerLite::writeWarning(LogTag, QStringLiteral("%1 was left registered").arg(name));
        KCommandFactory::unregisterCommand(name);
    }
    m_tool = nullptr;
    m_core->m_initialized = false;
    m_standIn.reset();
}

KMainWindow* KxApplication::currentMainWindow() const
{
    return static_cast<KMainWindow*>(m_current.data());
}

void KxApplication::setCurrentMainWindow(KMainWindow* window)
{
    if (m_current == window)
        return;
    m_current = window;
    // The active document changes before the signal, so listeners see the window and its document
    // agree. Without a window there is no active document.
    m_core->documents().setActive(window ? window->activePresentation() : nullptr);
    emit currentMainWindowChanged(window);
    requestCommandUpdate();
}

void KxApplication::enterWindow(KMainWindow* window)
{
    m_windows.append(window);
    window->addNotifyParent(m_core.get());
    // The first window becomes current without waiting to be activated.
    if (!m_current)
        setCurrentMainWindow(window);
}

void KxApplication::leaveWindow(KMainWindow* window)
{
    m_windows.removeAll(window);
    // Clears out guarded pointers whose windows are already destroyed.
    m_windows.removeAll({});
    // A current window in the middle of its destruction may already read as null, hence both
    // checks. If A is current and leaves A and B, B takes over; after the last window value(0)
    // gives null.
    if (m_current.isNull() || m_current == window)
        setCurrentMainWindow(getMainWindows().value(0));
}

QList<KMainWindow*> KxApplication::getMainWindows() const
{
    QList<KMainWindow*> windows;
    for (const QPointer<QObject>& window : m_windows)
        if (window)
            windows.append(static_cast<KMainWindow*>(window.data()));
    return windows;
}

KxMainWindow* KxApplication::findRelativeMainWindowX(const QObject* object) const
{
    // The object itself is looked at first, then its parents, and the nearest main window wins. A
    // null object gives null.
    for (const QObject* step = object; step; step = step->parent())
        if (auto* window = qobject_cast<const KxMainWindow*>(step))
            return const_cast<KxMainWindow*>(window);
    const auto* widget = qobject_cast<const QWidget*>(object);
    return widget && widget->window() != widget ? findRelativeMainWindowX(widget->window()) : nullptr;
}

OvoCommandId KxApplication::findOvoCmd(int type, const QString& name) const
{
    return builtInCommand(type, name);
}

void KxApplication::requestCommandUpdate()
{
    // Ten requests before the event loop runs again start one timer and lead to one update.
    if (std::exchange(m_updateRequested, true))
        return;
    QTimer::singleShot(0, this, [this] { forceUpdateCommands(); });
}

void KxApplication::forceUpdateCommands()
{
    // Cleared before the updates, so that a request made during them starts a new timer instead of
    // being lost.
    m_updateRequested = false;
    const QList<KMainWindow*> windows = getMainWindows();
    for (KMainWindow* window : windows)
        window->commands()->updateAll();
}

QIcon KxApplication::loadIcon(const QString& name) const
{
    return m_skin->loadIcon(name);
}

int KxApplication::messageBox(const QString& text, int flags, QWidget* parent)
{
    // Without a parent the dialog belongs to the current main window, which may itself be null.
    return showMessageBox(text, flags, parent ? parent : currentMainWindow());
}

QColor KxApplication::getColor(const QColor& current, QWidget* parent)
{
    return askForColor(current, parent ? parent : currentMainWindow());
}

QColor KxApplication::getSnapperColor(QWidget* parent)
{
    return askForScreenColor(parent ? parent : currentMainWindow());
}

bool KxApplication::OpenVantixPomraPage(const QVariantMap& page)
{
    const QString url = page.value(QStringLiteral("url")).toString();
    // The address goes to the desktop only when checkUrl accepts it. False means that it was
    // refused or that the desktop could not open it.
    return ovrt::ovsafe::KProcess::checkUrl(url) && QDesktopServices::openUrl(QUrl(url));
}

bool KxApplication::OpenVantixPomraCommonPage(const QVariantMap& page)
{
    return OpenVantixPomraPage(page);
}

bool KxApplication::VantixRunApp(const QVariantMap&)
{
    return false;
}

void KxApplication::lock(bool on)
{
    // Locks nest: on, on, off leaves 1. A surplus unlock stays at 0, so it cannot cancel a later
    // lock.
    m_locks = qMax(0, m_locks + (on ? 1 : -1));
}

int KxApplication::option(int number) const
{
    // A number that was never set reads as 0.
    return m_options.value(number);
}

void KxApplication::setOption(int number, int value)
{
    m_options.insert(number, value);
}

void KxApplication::forceIdle()
{
    // Does at once what otherwise waits for the event loop: first the command update, then the
    // deferred events. An update timer that is already running still fires and updates once more.
    forceUpdateCommands();
    m_deferredEvents->sendNow();
}
