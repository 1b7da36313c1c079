/*
 * Keeps the panes of a main window in one stack, with the command as the key to each. activateItem
 * registers the command, makes its widget if there is none yet, brings it to the front, announces
 * the change and then has showHeader fit title, pocket widget and settings button to it. The
 * active command is remembered apart from visibility: SetVisible can hide and show the same pane
 * again, while deactivate forgets it. The content stays in the stack even then, so the same widget
 * comes back later.
 */
#include "host/shell/kxtaskpanecontainer.h"

#include "host/runtime/language.h"
#include "host/shell/commandbutton.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kpopupwidget.h"
#include "host/shell/kxapplication.h"
#include "host/shell/widgets/klitebutton.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/shell/widgets/kskin.h"

#include <QHBoxLayout>
#include <QLabel>

namespace
{

constexpr double PaneWidth = 320;
constexpr char ParametersProperty[] = "KxTaskPaneContainer_activateItem_params";

// Looks the method up by its full signature, so "openPage" is found if the receiver has an
// invokable openPage(QVariantMap). The queued call runs from the event loop, after activateItem
// has returned, with its own copy of the map. A null receiver, or one without the method, gives
// false, and the caller can try another.
bool invoke(QObject* receiver, const QString& method, const QVariantMap& parameters)
{
    return receiver && receiver->metaObject()->indexOfMethod(method.toUtf8() + "(QVariantMap)") >= 0 &&
           QMetaObject::invokeMethod(receiver, method.toUtf8().constData(), Qt::QueuedConnection,
                                     Q_ARG(QVariantMap, parameters));
}

} // namespace

KxTaskPaneContainer::KxTaskPaneContainer(KMainWindow& window)
    : QWidget(&window)
    , m_window(window)
    , m_title(new QLabel(this))
    , m_stack(new QStackedWidget(this))
    , m_settings(new KToolButton(this))
    , m_head(new QHBoxLayout)
{
    setAttribute(Qt::WA_StyledBackground); // for its line on the left
    auto* close = new KLiteCloseButton(this);
    connect(close, &QAbstractButton::clicked, this, &KxTaskPaneContainer::on_hideTaskpane);
    m_settings->setProperty("qtspyName", "Settings");
    m_settings->setToolTip(ovrt::kCachedTr("pando_pandouil", "Settings", "Settings"));
    connect(m_settings, &QAbstractButton::clicked, this, &KxTaskPaneContainer::showSettings);
    connect(kxApp->skin(), &KSkin::skinChanged, this, &KxTaskPaneContainer::on_settingsCmdChanged);
    m_head->setContentsMargins(12, 8, 8, 8);
    m_head->addWidget(m_title, 1);
    m_head->addWidget(m_settings);
    m_head->addWidget(close);
    auto* all = new QVBoxLayout(this);
    all->setContentsMargins(1, 0, 0, 0);
    all->setSpacing(0);
    all->addLayout(m_head);
    all->addWidget(m_stack, 1);
    setFixedWidth(int(KQUARXStyle::dpiScaled(PaneWidth)));
    hide();
}

void KxTaskPaneContainer::SetVisible(int visibility)
{
    // Without an active command there is nothing to show, so a request for Visible leaves the
    // container hidden.
    setVisible(visibility != Hidden && m_active);
}

QList<KCommand*> KxTaskPaneContainer::getFixedCommands() const
{
    return m_fixed;
}

bool KxTaskPaneContainer::isTempCommand(const KCommand* command) const
{
    return !isFixedCommand(command) && m_commands.contains(const_cast<KCommand*>(command));
}

void KxTaskPaneContainer::addCommand(KCommand* command, bool fixed)
{
    if (!command || m_commands.contains(command))
        return;
    m_commands.append(command);
    if (fixed)
        m_fixed.append(command);
    // The dying command serves just as a key here. QPointers to it are already null when destroyed
    // is emitted, so an empty m_active also covers the case that the active command is the one
    // that died.
    connect(command, &QObject::destroyed, this, [this, command] {
        m_fixed.removeAll(command);
        if (QWidget* content = m_contents.take(command))
            content->deleteLater();
        if (!m_active)
            hide();
    });
}

void KxTaskPaneContainer::insertFixedCommandAfter(KCommand* command, const KCommand* neighbour)
{
    if (!command || isFixedCommand(command))
        return;
    addCommand(command);
    // A neighbour that is not in the list gives index -1, and -1 + 1 = 0 puts the command first;
    // after a neighbour at 2 it lands at 3.
    m_fixed.insert(m_fixed.indexOf(const_cast<KCommand*>(neighbour)) + 1, command);
}

bool KxTaskPaneContainer::activateItem(KCommand* command, const QVariantMap& parameters)
{
    if (!command)
        return false;
    addCommand(command);
    command->setProperty(ParametersProperty, parameters);
    QPointer<QWidget>& content = m_contents[command];
    if (!content) {
        content = command->createExtendedWidget(m_stack);
        // A command without a widget gets a blank one, so that the stack has a page to show and
        // the next activation doesn't ask again.
        if (!content)
            content = new QWidget(m_stack);
        m_stack->addWidget(content);
    }
    m_stack->setCurrentWidget(content);
    m_active = command;
    show();
    emit activeItemChanged(command);
    showHeader(); // a pane that holds several contents has chosen one

    const QString method = parameters.value(QStringLiteral("invokeMethod")).toString();
    // The content is asked first; for a proxy whose content lacks the method, the target command
    // is next. The pane is up by now, so the result is true even if neither takes the call.
    if (method.isEmpty() || invoke(contentOf(command), method, parameters))
        return true;
    auto* proxy = qobject_cast<KProxyCommand*>(command);
    invoke(proxy ? proxy->targetCommand() : nullptr, method, parameters);
    return true;
}

bool KxTaskPaneContainer::isActivated(const KCommand* command) const
{
    return command && command == m_active && !isHidden();
}

void KxTaskPaneContainer::deactivate(const KCommand* command)
{
    if (!isActivated(command))
        return;
    m_active = nullptr;
    hide();
    emit activeItemChanged(nullptr);
}

QWidget* KxTaskPaneContainer::contentOf(const KCommand* command) const
{
    return m_contents.value(command).data();
}

void KxTaskPaneContainer::on_hideTaskpane()
{
    m_locked = false;
    deactivate(m_active);
}

KxTaskPaneCommand* KxTaskPaneContainer::activePaneCommand() const
{
    const auto* proxy = qobject_cast<KProxyCommand*>(m_active);
    return qobject_cast<KxTaskPaneCommand*>(proxy ? proxy->targetCommand() : m_active.data());
}

void KxTaskPaneContainer::showHeader()
{
    m_title->setText(m_active ? m_active->text() : QString());
    const KxTaskPaneCommand* pane = activePaneCommand();
    if (pane && pane->extendCommand() && !m_pockets.value(pane)) {
        // Made on the first showing and put between title and settings button. If the pane dies,
        // its pocket goes too and the entry turns null, so a later pane at the same address gets a
        // new one.
        if (QWidget* pocket = pane->extendCommand()->createPocketWidget(this)) {
            m_head->insertWidget(1, pocket);
            m_pockets.insert(pane, pocket);
            connect(pane, &QObject::destroyed, pocket, &QObject::deleteLater);
        }
    }
    for (auto pocket = m_pockets.cbegin(); pocket != m_pockets.cend(); ++pocket)
        if (*pocket)
            (*pocket)->setVisible(pocket.key() == pane);
    on_settingsCmdChanged();
}

void KxTaskPaneContainer::on_settingsCmdChanged()
{
    const KxTaskPaneCommand* pane = activePaneCommand();
    m_settings->setIcon(KDrawHelper::loadIcon(QStringLiteral("settings")));
    m_settings->setVisible(pane && pane->settingsCommand());
}

void KxTaskPaneContainer::showSettings()
{
    const KxTaskPaneCommand* pane = activePaneCommand();
    QWidget* content = pane && pane->settingsCommand() ? pane->settingsCommand()->createExtendedWidget(this) : nullptr;
    if (!content)
        return;
    auto* popup = new KPopupWidget(m_settings);
    popup->setContentWidget(content);
    connect(popup, &QObject::destroyed, content, &QObject::deleteLater);
    // Moved left by the popup's own width to line up its right edge with the button: an edge at
    // 1900 and a width of 300 give 1600.
    popup->exec(m_settings->mapToGlobal(m_settings->rect().bottomRight()) - QPoint(popup->getPreferSize().width(), 0));
}
