// A command whose click opens a window with a page.
#pragma once

#include "host/runtime/kxloggerlite.h"
#include "host/shell/kcommand.h"

class KWebDialogTriggerCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    using KTriggerCommand::KTriggerCommand;

protected:
    virtual void openDialog() = 0;

    void onTriggered() override
    {
        update();
        if (!isEnabled())
            return;
        KxLoggerLite::writeInfo(QStringLiteral("zenpando"), QStringLiteral("%1 triggered").arg(commandName()));
        openDialog();
    }
};
