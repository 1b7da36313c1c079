// A button that may also carry a menu of further commands, and that an action target can ask how it was reached.
#pragma once

#include "host/shell/kcommand.h"

#include <QEvent>

// Sent to such a command, it has its ids carried out by the action target of its window.
inline constexpr QEvent::Type CommandEventType = static_cast<QEvent::Type>(49152);

class IDataPump
{
public:
    virtual ~IDataPump() = default;

    // "shellEntryType" (a number or a text, whichever the value is at the call), "_APP_SRC_" (once), "businessFrom".
    // Only "_APP_SRC_" answers S_OK; the others E_NOTIMPL, also when the value was set.
    virtual HRESULT namedValue(const QString& name, QVariant& value) = 0;
    virtual bool isCommandEnabled() = 0; // never in a window that is not the current one
};

class KxMultiModeCommand : public KListCommand, public IDataPump
{
    Q_OBJECT

public:
    using KListCommand::KListCommand;

    bool isSplit() const { return m_isSplit; } // does it show its menu?
    void setSplit(bool split);
    void setEntryType(const QString& type) { m_entryType = type; } // "tabButton", "contextMenu" ...

    void trigger() override;
    void execute(const QVariant& option = 0);

    HRESULT namedValue(const QString& name, QVariant& value) override;
    bool isCommandEnabled() override;

protected:
    virtual void onTriggered() { execute(); }
    bool event(QEvent* event) override;

private:
    bool m_isSplit = false;
    QString m_entryType;
};
