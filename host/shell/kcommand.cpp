/*
 * Holds what a button or menu entry shows and turns a click into work. Setters report through
 * changed(), update() refreshes the state, and trigger() announces the click or hands it on: a
 * proxy to the command it makes on demand, a list to its first entry, a pane command to the
 * window's pane container. clone() makes a twin for another window and copies the state over.
 * Pointers to the window and to other commands are guarded and turn null when the object dies.
 */
#include "host/shell/kcommand.h"

#include "host/base/events.h"
#include "host/shell/commandbutton.h"
#include "host/shell/commoncallback.h"
#include "host/shell/kcommandfactory.h"
#include "host/shell/kgalleryinline.h"
#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxtaskpanecontainer.h"

#include <QWidget>

KCommand::KCommand(KMainWindow* window, QObject* parent)
    : QObject(parent)
    , m_window(window)
{
}

KCommand::~KCommand() = default;

// Stays silent when the value is the same, so an update() that sets the same state again causes no
// further changed().
template<class T>
void KCommand::change(T& member, const T& value)
{
    if (member == value)
        return;
    member = value;
    emit changed();
}

bool KCommand::event(QEvent* event)
{
    if (event->type() != CommandEventType)
        return QObject::event(event);
    // The window's target comes first, and the application's stands in when there is none. The
    // event counts as handled even if nothing is carried out.
    IActionTarget* target = m_window ? mainWindow()->actionTarget() : nullptr;
    if (!target && kxApp)
        target = kxApp->actionTarget();
    if (target && !m_ids.isNull() && !(m_flags & HidesWhenDisabled))
        target->execute(m_ids.id, m_ids.parameter, {}, nullptr);
    return true;
}

void KCommand::setText(const QString& text)
{
    change(m_text, text);
}

void KCommand::setIcon(const QIcon& icon)
{
    // QIcon has no comparison, so change() can't be used and each call emits.
    m_icon = icon;
    emit changed();
}

void KCommand::setTip(const QString& tip)
{
    change(m_tip, tip);
}

void KCommand::setVisible(bool visible)
{
    change(m_visible, visible);
}

void KCommand::setEnabled(bool enabled)
{
    change(m_enabled, enabled);
}

void KCommand::setChecked(bool checked)
{
    change(m_checked, checked);
}

KMainWindow* KCommand::mainWindow() const
{
    return static_cast<KMainWindow*>(m_window.data());
}

KCommands* KCommand::commands() const
{
    return m_window ? mainWindow()->commands() : nullptr;
}

void KCommand::trigger()
{
    emit triggered();
}

KCommand* KCommand::clone(KMainWindow* window, QObject* parent)
{
    // Null when the factory doesn't know the name, as for a command made with new whose factory
    // name was never set.
    KCommand* copy = KCommandFactory::createCommand(m_factoryName, window, parent);
    if (copy)
        copy->copyProperties(*this);
    return copy;
}

void KCommand::copyProperties(const KCommand& other)
{
    // Members are written directly, not through the setters, so that listeners hear of them once,
    // at the end, when the copy is complete.
    m_name = other.m_name;
    m_factoryName = other.m_factoryName;
    m_ids = other.m_ids;
    m_text = other.m_text;
    m_icon = other.m_icon;
    m_tip = other.m_tip;
    m_visible = other.m_visible;
    m_enabled = other.m_enabled;
    m_checked = other.m_checked;
    m_flags = other.m_flags;
    for (const QByteArray& name : other.dynamicPropertyNames())
        setProperty(name, other.property(name));
    emit changed();
}

QWidget* KCommand::createExtendedWidget(QWidget*)
{
    return nullptr;
}

QWidget* KCommand::createPocketWidget(QWidget*)
{
    return nullptr;
}

void KTriggerCommand::trigger()
{
    // onTriggered() may end up deleting this command; the guarded pointer then keeps a dead object
    // from sending the signal.
    QPointer<KTriggerCommand> self(this);
    onTriggered();
    if (self)
        emit triggered();
}

QWidget* KTriggerCommand::createPocketWidget(QWidget* parent)
{
    auto* button = new KToolButton(parent);
    button->setDefaultCommand(this);
    return button;
}

QWidget* KxGalleryCommand::createInlineWidget(QWidget* parent)
{
    return model() ? new KGalleryInline(*this, parent) : nullptr;
}

KProxyCommand::KProxyCommand(KMainWindow* window, QObject* parent, const QString& targetClass)
    : KCommand(window, parent)
    , m_targetClass(targetClass)
{
}

KCommand* KProxyCommand::createTarget()
{
    // A target that has been destroyed counts as none and is made anew. A class that couldn't be
    // made is tried again at the next call.
    if (m_target)
        return m_target;
    const QString className = m_targetClass.isEmpty() ? property("targetClass").toString() : m_targetClass;
    m_target = KCommandFactory::createCommand(className, mainWindow(), this);
    if (m_target)
        m_target->copyProperties(*this);
    return m_target;
}

void KProxyCommand::update()
{
    // A delayed proxy isn't resolved here: it keeps its own state until a click, a popup or an
    // extended widget asks for the target.
    if (!m_target && !m_delayed)
        createTarget();
    if (!m_target)
        return;
    m_target->update();
    setVisible(m_target->isVisible());
    setEnabled(m_target->isEnabled());
    setChecked(m_target->isChecked());
}

void KProxyCommand::trigger()
{
    if (KCommand* target = createTarget())
        target->trigger();
}

KCommand* KProxyCommand::clone(KMainWindow* window, QObject* parent)
{
    // Made directly, since the target class goes in by the constructor. The copy starts without a
    // target and makes its own, for its own window.
    auto* copy = new KProxyCommand(window, parent, m_targetClass);
    copy->copyProperties(*this);
    return copy;
}

QWidget* KProxyCommand::createExtendedWidget(QWidget* parent)
{
    KCommand* target = createTarget();
    return target ? target->createExtendedWidget(parent) : nullptr;
}

int KListCommand::count() const
{
    return m_subCommands.size();
}

KCommand* KListCommand::subCommand(int position) const
{
    return m_subCommands.value(position).data();
}

void KListCommand::addSubCommand(KCommand* command)
{
    insertSubCommand(m_subCommands.size(), command);
}

void KListCommand::insertSubCommand(int position, KCommand* command)
{
    if (!command)
        return;
    // Positions outside are clamped: with three entries, 9 inserts at 3 and -1 at 0.
    m_subCommands.insert(qBound(0, position, m_subCommands.size()), command);
    emit changed();
}

void KListCommand::removeSubCommand(KCommand* command)
{
    if (m_subCommands.removeAll(command) > 0)
        emit changed();
}

void KListCommand::update()
{
    m_subCommands.removeAll({});
    // The loop runs over a copy because an update or a callback may change the list. Pointers in
    // the copy still turn null if a command dies on the way.
    const QList<QPointer<KCommand>> commands = m_subCommands;
    for (const QPointer<KCommand>& command : commands)
        if (command) {
            command->update();
            commoncallback::run(*command);
        }
}

void KxListCommand::trigger()
{
    if (KCommand* first = subCommand(0)) {
        // Set before the trigger, so that the entry can read it while it runs.
        first->setProperty("clickedPlace", property("clickedPlace"));
        first->trigger();
    }
}

void KxTaskPaneCommand::setSettingsCommand(KCommand* command)
{
    m_settingsCommand = command;
    emit settingsCmdChanged();
}

void KxTaskPaneCommand::trigger()
{
    if (KMainWindow* window = mainWindow(); window && window->taskpaneContainer())
        window->taskpaneContainer()->activateItem(this, {});
}

void KxTaskPaneProxyCommand::trigger()
{
    // The container gets the proxy itself; no target is made here.
    if (KMainWindow* window = mainWindow(); window && window->taskpaneContainer())
        window->taskpaneContainer()->activateItem(this, {});
}

KCommands::KCommands(KMainWindow* window)
    : QObject(window)
{
}

KCommand* KCommands::findCommand(const QString& name) const
{
    return m_commands.value(name).data();
}

void KCommands::addCommand(const QString& name, KCommand* command)
{
    if (!command || name.isEmpty())
        return;
    command->setCommandName(name);
    // A taken name is replaced; the earlier command isn't deleted.
    m_commands.insert(name, command);
}

QList<KCommand*> KCommands::all() const
{
    QList<KCommand*> commands;
    for (const QPointer<KCommand>& command : m_commands)
        if (command)
            commands.append(command);
    return commands;
}

void KCommands::updateAll()
{
    // values() is a copy, so an update() that adds a command can't upset the loop.
    for (const QPointer<KCommand>& command : m_commands.values())
        if (command)
            command->update();
}
