// "Reset Cover": the selected video shows what its film begins with, whole and undistorted.
#pragma once

#include "host/shell/kcommand.h"

class KxPandoMediaCoverResetCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    using KTriggerCommand::KTriggerCommand;

    void update() override;

protected:
    void onTriggered() override;
};
