/*
 * Starts and ends the module in stages. Loading creates the manager, which at once puts its tool
 * in the place of the former one. Once the core is initialised it registers itself by name and
 * makes its resources, and a later turn of the event loop runs doInitLater(). Quitting tells the
 * services to stop; unloading deletes the manager, which gives the former tool back and destroys
 * them.
 */
#include "zenpando/core/zenpandomanager.h"

#include "host/addons/kpluginmanager.h"
#include "host/addons/runatload.h"
#include "host/shell/kxapplication.h"
#include "zenpando/core/moduleresources.h"
#include "zenpando/core/zenpandobeautifytool.h"

namespace
{

const QString InstanceName = QStringLiteral("zenpando_openfulltxtbeautify");

ZenPandoManager* theManager = nullptr;

} // namespace

// Static objects only enter functions; the host runs them when the application object exists.
struct ModuleEntry {
    ModuleEntry()
    {
        runAtLoad([] { theManager = new ZenPandoManager; },
                  [] {
                      delete theManager;
                      theManager = nullptr;
                  });
    }
};
static const ModuleEntry entry;

ZenPandoManager* ZenPandoManager::instance()
{
    return theManager;
}

ZenPandoManager::ZenPandoManager()
    : m_formerTool(kxApp->aiBeautifyTool())
{
    m_tool = std::make_unique<ZenPandoBeautifyTool>();
    kxApp->setAiBeautifyTool(m_tool.get());

    connect(kxApp, &KxApplication::quitting, this, &ZenPandoManager::onAppAboutToQuit);
    IKApplication* core = kxApp->coreApplication();
    connect(core, &IKApplication::coreInitialized, this, &ZenPandoManager::onCoreInitialized);
    // Queued, because theManager is set only after this constructor returns. If the signal comes
    // too, m_initialized lets just the first call through.
    if (core->isInitialized())
        QMetaObject::invokeMethod(this, &ZenPandoManager::onCoreInitialized, Qt::QueuedConnection);
}

ZenPandoManager::~ZenPandoManager()
{
    // A tool that someone else has set since then stays.
    if (kxApp && kxApp->aiBeautifyTool() == m_tool.get())
        kxApp->setAiBeautifyTool(m_formerTool);
    // From here service() makes nothing new, so a destructor that calls a getter cannot lengthen
    // the list.
    m_unloading = true;
    while (!m_services.empty()) {
        // Newest first, and off the list before it is destroyed, so that existingService() cannot
        // return an object that is being deleted.
        const Service last = m_services.back();
        m_services.pop_back();
        last.destroy();
    }
}

void ZenPandoManager::onCoreInitialized()
{
    if (std::exchange(m_initialized, true) || m_quitting)
        return;
    if (KPluginManager* plugins = KPluginManager::getInstance())
        plugins->registerInstanceObject(InstanceName, this);
    m_resources = std::make_unique<ModuleResources>();
    addSkinPackage();
    QMetaObject::invokeMethod(this, &ZenPandoManager::doInitLater, Qt::QueuedConnection);
}

// Runs when a window, a document and a selection exist.
void ZenPandoManager::doInitLater()
{
    // Quitting may come while this call waits in the queue.
    if (m_quitting)
        return;
    installSceneNotifyFilter();
    getSlideInfoColl();
    getBarContainerManager();
    fetchTextUnitTemplate();
    startScenes();
    startDiagramRecognition();
    startDecorationUpkeep();
    registerFetchedFonts();
    getTableBeautify();
    getTextboxBeautifyNotify();
}

void ZenPandoManager::onAppAboutToQuit()
{
    if (std::exchange(m_quitting, true))
        return;
    endOpPreview(false, false);
    emit quitBegins();
    m_resources.reset();
    if (KPluginManager* plugins = KPluginManager::getInstance())
        plugins->registerInstanceObject(InstanceName, nullptr);
}

extern "C" Q_DECL_EXPORT void unloadModule()
{
    runUnloadFunctions();
}
