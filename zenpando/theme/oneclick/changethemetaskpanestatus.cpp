/*
 * Finds the command of the theme pane in a main window, shows or closes the pane through the
 * window's container, and then posts to the command's target how the user came there. If the user
 * option is off, or the window, the command or the container can't be found, nothing happens.
 */
#include "zenpando/theme/oneclick/changethemetaskpanestatus.h"

#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxtaskpanecontainer.h"
#include "zenpando/core/siblinglibraries.h"
#include "zenpando/web/utils/host_access.h"

namespace slide_theme
{

namespace
{

KxTaskPaneProxyCommand* findPaneCommand(const KMainWindow& window)
{
    const auto* list = qobject_cast<KListCommand*>(findCommand(&window, QStringLiteral("pandoStatusDesignInfo")));
    // The list must have exactly two entries. Either may be the pane and the first one wins; if
    // neither is, the result is null.
    if (!list || list->count() != 2)
        return nullptr;
    auto* first = qobject_cast<KxTaskPaneProxyCommand*>(list->subCommand(0));
    return first ? first : qobject_cast<KxTaskPaneProxyCommand*>(list->subCommand(1));
}

} // namespace

ChangeThemeTaskPaneStatus::ChangeThemeTaskPaneStatus(KMainWindow* mainWindow, QObject* parent)
    : QObject(parent)
    , m_mainWindow(mainWindow)
{
}

void ChangeThemeTaskPaneStatus::openTaskPane(const QString& entryName, const QVariantMap& taskPaneData,
                                             KMainWindow* window, WhenShown whenShown)
{
    const IKPomraCore* core = getPomraCore();
    if (!core || !core->userOption(QStringLiteral("changeThemeSideWidget")))
        return;
    // A window found here is remembered for later calls, whereas one that is passed in serves this
    // call alone.
    if (!window && !m_mainWindow && kxApp)
        m_mainWindow = kxApp->findRelativeMainWindowX(this);
    if (!window)
        window = m_mainWindow;
    KxTaskPaneProxyCommand* pane = window ? findPaneCommand(*window) : nullptr;
    KxTaskPaneContainer* container = pane ? getTaskpaneContainer(window) : nullptr;
    if (!container)
        return;

    KCommand* target = pane->createTarget();
    if (target)
        target->setProperty("entryName", entryName);
    // Read before the pane is switched, as that changes the answer.
    const bool wasShown = container->isActivated(pane);
    const bool closes = wasShown && whenShown == WhenShown::Close;
    if (closes)
        container->deactivate(pane);
    else
        container->activateItem(pane, {});

    // bWidgetShow is true when this call closes the pane, and false when it opens the pane or
    // leaves it open.
    const QVariantMap arguments{
        {"first_entry", entryName}, {"bWidgetShow", closes}, {"targetid", "theme"}, {"taskPaneData", taskPaneData}};
    // Queued, so the target hears of it after this function has returned.
    if (target)
        QMetaObject::invokeMethod(target, "onOpenTpbyAction", Qt::QueuedConnection, Q_ARG(QVariantMap, arguments));
}

} // namespace slide_theme
