// Opens the window of themes. Whoever triggers it may name the entrance in the property "_Caller_".
#pragma once

#include "host/shell/kcommand.h"

class KxThemeModalCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    using KTriggerCommand::KTriggerCommand;

    void update() override;
    void showModal(const QString& entrance);

protected:
    void onTriggered() override;
};
