/*
 * Has a command's ids carried out by an action target and answers how the command was reached. By
 * default trigger() ends in execute(), as does an event of CommandEventType; the window's target
 * comes before the application's. namedValue() reports what was stored in properties and the entry
 * type beforehand.
 */
#include "host/shell/kxmultimodecommand.h"

#include "host/shell/kmainwindow.h"
#include "host/shell/kxapplication.h"

void KxMultiModeCommand::setSplit(bool split)
{
    if (std::exchange(m_isSplit, split) != split)
        emit changed();
}

void KxMultiModeCommand::trigger()
{
    // What onTriggered() runs may delete this command; the pointer is then null and no signal is
    // sent from a dead object.
    const QPointer self(this);
    onTriggered();
    if (self)
        emit triggered();
}

void KxMultiModeCommand::execute(const QVariant& option)
{
    IActionTarget* target = mainWindow() ? mainWindow()->actionTarget() : nullptr;
    if (!target && kxApp)
        target = kxApp->actionTarget();
    if (target)
        target->execute(ids().id, ids().parameter, option, nullptr);
}

HRESULT KxMultiModeCommand::namedValue(const QString& name, QVariant& value)
{
    static const QStringList entryTypes{"qaToolbar", "tabButton", "contextMenu",   "fileMenu",
                                        "taskPane",  "shortcut",  "rbFileMenu",    "rbFileMenuSubMenu",
                                        "noTabPage", "homepage",  "designTemplate"}; // numbered from 1
    if (name == QLatin1String("_APP_SRC_")) {
        value = property("_APP_SRC_").toString();
        setProperty("_APP_SRC_", {});
        return S_OK;
    }
    // The text test must come first, as a string converts to int too. As a number, "tabButton" at
    // index 1 gives 2, and an unknown type gives -1 + 1 = 0.
    if (name == QLatin1String("businessFrom"))
        value = property("businessFrom").toString();
    else if (name == QLatin1String("shellEntryType") && value.type() == QVariant::String)
        value = m_entryType;
    else if (name == QLatin1String("shellEntryType") && value.canConvert<int>())
        value = entryTypes.indexOf(m_entryType) + 1;
    return E_NOTIMPL;
}

bool KxMultiModeCommand::isCommandEnabled()
{
    if (!kxApp || kxApp->currentMainWindow() != mainWindow())
        return false;
    // Brings the enabled state up to date before it is read.
    update();
    return isEnabled();
}

bool KxMultiModeCommand::event(QEvent* event)
{
    if (event->type() != CommandEventType)
        return KListCommand::event(event);
    // Goes straight to execute(), so neither onTriggered() nor triggered() takes part.
    execute();
    return true;
}
