/*
 * Walks from the global kxApp to windows, commands and task panes on one side and to the active
 * presentation on the other, testing the pointers on the way. currentMainWindow and mainWindowOf
 * are the starting points for windows, getCoreAppContext and getActivePresentation those for the
 * document, and other functions build on them. Nothing is cached, so an answer fits only the
 * moment of the call. The functions with an out parameter clear it first, so it is defined after a
 * failure too, but the pointer to it must not be null.
 */
#include "zenpando/web/utils/host_access.h"

#include "host/document/customproperties.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slidebase.h"
#include "host/drawing/pictureatom.h"
#include "host/shell/ikview.h"
#include "host/shell/kcommand.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/krbtabwidget.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxtaskpanecontainer.h"
#include "host/shell/kxview.h"
#include "host/text/textframe.h"
#include "zenpando/core/siblinglibraries.h"

#include <QFileInfo>
#include <QScreen>

KCommand* findCommand(const KMainWindow* window, const QString& name)
{
    KCommands* commands = window ? window->commands() : nullptr;
    return commands ? commands->command(name) : nullptr;
}

KCommand* createAndAddCommand(KMainWindow* window, const QString& factoryName, const QString& name)
{
    KCommands* commands = window ? window->commands() : nullptr;
    KCommand* command = commands ? KCommandFactory::createCommand(factoryName, window, commands) : nullptr;
    // Only a command that the factory really made is entered; findCommand finds it under this name
    // afterwards.
    if (command)
        commands->addCommand(name, command);
    return command;
}

KCommand* findFixedTaskPaneCommand(const QList<KCommand*>& commands, const QString& name)
{
    for (KCommand* command : commands)
        if (command && command->commandName() == name)
            return command;
    return nullptr;
}

bool isTaskPaneCommandActive(const KMainWindow* window, const QString& name)
{
    const KxTaskPaneContainer* panes = getTaskpaneContainer(window);
    // A hidden container answers false before any command is looked up, so an activated pane
    // inside it doesn't count.
    if (!panes || name.isEmpty() || panes->GetVisible() != KxTaskPaneContainer::Visible)
        return false;
    return panes->isActivated(findFixedTaskPaneCommand(panes->getFixedCommands(), name));
}

bool isTemplateFeaturePaneVisible()
{
    return isTaskPaneCommandActive(currentMainWindow(), QStringLiteral("PomraTpFeature"));
}

KCommand* ensureProxyCommandTarget(KCommand* command)
{
    // The cast gives null for a null command as well as for one that is no proxy.
    auto* proxy = qobject_cast<KProxyCommand*>(command);
    if (!proxy)
        return nullptr;
    // An existing target is returned as it is. Otherwise delayed loading is switched off before
    // the target is created, and the target is asked for again below because it may still be
    // missing.
    if (!proxy->targetCommand()) {
        proxy->setDelayLoadLib(false);
        proxy->createTarget();
    }
    return proxy->targetCommand();
}

KxTaskPaneContainer* getTaskpaneContainer(const KMainWindow* window)
{
    return window ? window->taskpaneContainer() : nullptr;
}

IActionTarget* getActionTarget(const KxWindowBase* window)
{
    IActionTarget* own = window ? window->actionTarget() : nullptr;
    // Reads as (own || !kxApp) ? own : ..., so the application is asked only when the window has
    // no target and kxApp exists. A null window takes the same way.
    return own || !kxApp ? own : kxApp->actionTarget();
}

QString currentRibbonTabId(const QWidget* widget)
{
    const KMainWindow* window = mainWindowOf(widget);
    const KRbTabWidget* header = window ? window->headerBar() : nullptr;
    const KRbSubTabBar* tabs = header ? header->subTabBar() : nullptr;
    const QObject* tab = tabs ? tabs->tabObject(tabs->currentIdx()) : nullptr;
    return tab ? tab->property("id").toString() : QString();
}

KMainWindow* currentMainWindow()
{
    return kxApp ? kxApp->currentMainWindow() : nullptr;
}

KMainWindow* mainWindowOf(const QWidget* widget)
{
    KMainWindow* window = kxApp ? kxApp->findRelativeMainWindowX(widget) : nullptr;
    return window ? window : currentMainWindow();
}

IKApplication* getCoreAppContext()
{
    return kxApp ? kxApp->coreApplication() : nullptr;
}

bool isPandoApplication(const IKApplication* application)
{
    return application && application->kind() == IKApplication::PresentationHost;
}

bool isSecondKindApplication(const IKApplication* application)
{
    constexpr quint32 SecondKind = 0x80000117;
    return application && application->kind() == SecondKind;
}

_Presentation* getActivePresentation()
{
    const IKApplication* core = getCoreAppContext();
    return core ? core->activePresentation() : nullptr;
}

TransactionTool* getActiveTransactionTool()
{
    _Presentation* presentation = getActivePresentation();
    return presentation ? &presentation->transactionTool() : nullptr;
}

bool isActivePresentationBlocked()
{
    const _Presentation* presentation = getActivePresentation();
    // Any lock state other than 0 blocks; no presentation counts as not blocked.
    return presentation && presentation->lockState() != 0;
}

bool isActiveDocumentRestricted(const _Presentation* presentation)
{
    if (!presentation)
        presentation = getActivePresentation();
    return presentation && presentation->isReadOnly();
}

bool queryDocumentReadOnly(bool otherwise)
{
    IKPomraCore* core = getPomraCore();
    // Without a core the answer is false whatever `otherwise` says. The default is only sent along
    // in the question, and an answer without "isReadOnly" counts as false.
    if (!core)
        return false;
    const QVariantMap question{{QStringLiteral("default"), otherwise}};
    return core->call(QStringLiteral("isDocumentReadOnly"), question).value(QStringLiteral("isReadOnly")).toBool();
}

QString getPresentationName(const _Presentation* presentation)
{
    return presentation ? presentation->name() : QString();
}

QVariant readDocumentProperty(const CustomProperties* properties, const QString& name, const QVariant& otherwise)
{
    // Properties are numbered from 1 up to and including count(). The null test sits in the loop
    // condition, so null properties fall through to the default.
    for (int number = 1; properties && number <= properties->count(); ++number) {
        // Names are compared exactly: "Text" doesn't find "text".
        if (properties->name(number) != name)
            continue;
        const QVariant value = properties->value(number);
        switch (properties->type(number)) {
        // Both kinds come back as an int, so a property set to true reads as 1.
        case CustomProperties::Number:
        case CustomProperties::YesNo:
            return value.toInt();
        case CustomProperties::Text:
            return value.toString();
        case CustomProperties::Float:
            return value.toDouble();
        default:
            // The first property of that name decides; one of another type ends the search with
            // the default.
            return otherwise;
        }
    }
    return otherwise;
}

HRESULT shapeHasNonBlankText(Shape* shape, bool* hasText)
{
    *hasText = false;
    if (!shape || !QCoreApplication::instance())
        return E_FAIL;
    const TextFrame frame = shape->textFrame();
    // Failure means that there is no text frame to ask. A frame that is empty or holds only white
    // space is a success with false, so callers should look at both results.
    if (frame.isNull())
        return E_FAIL;
    *hasText = frame.hasText() && !frame.textRange().text().trimmed().isEmpty();
    return S_OK;
}

HRESULT createShapeFromFile(const QString& path, SlideBase* page, Shape** out)
{
    *out = nullptr;
    // isFile also refuses folders. A file that exists but can't be read as a picture is caught
    // below, where a null picture leaves *out null.
    if (!page || path.isEmpty() || !QFileInfo(path).isFile())
        return E_FAIL;
    const drawing::PictureAtomPtr picture = drawing::PictureAtom::fromFile(path);
    *out = picture ? page->shapes().createPicture(picture) : nullptr;
    return *out ? S_OK : E_FAIL;
}

QRect mainWindowScreenGeometry()
{
    const KMainWindow* window = currentMainWindow();
    // Without a window the primary screen stands in. On a desktop with several screens the
    // rectangle needn't start at 0,0.
    const QScreen* screen = window ? window->screen() : QGuiApplication::primaryScreen();
    return screen ? screen->availableGeometry() : QRect();
}

int coreViewSideInset(const KxView* view)
{
    const IKView* core = view ? view->coreView() : nullptr;
    // An inset of 0 is a valid answer, so a missing view has to be told apart by -1.
    return core ? core->rightEdgeInset() : -1;
}
