// Ways to the window that gives a whole deck another design: in menus, and a button beside the strip of designs.
#pragma once

#include "zenpando/web/kwebdialogtriggercommand.h"

class KDododIvedodOnlineTemplateCommand : public KWebDialogTriggerCommand
{
    Q_OBJECT

public:
    using KWebDialogTriggerCommand::KWebDialogTriggerCommand;

    void update() override;

protected:
    void openDialog() override;
};

class KDododIvedodMoreOnlineTemplateCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    using KTriggerCommand::KTriggerCommand;

    void update() override;

protected:
    void onTriggered() override;
};
