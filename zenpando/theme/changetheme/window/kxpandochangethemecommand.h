// The button "Change Theme": the change with one click where that is switched on, else the themes to choose from.
#pragma once

#include "host/shell/kcommand.h"

class KxPandoChangeThemeCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    KxPandoChangeThemeCommand(KMainWindow* window, QObject* parent);

    void update() override;

protected:
    void onTriggered() override;
};
