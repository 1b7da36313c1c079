// The button "More Theme", and the entries of the menu that the server can give it.
#pragma once

#include "host/shell/kxmultimodecommand.h"

class KPandoChangeThemeTriggerCommand : public KxMultiModeCommand
{
    Q_OBJECT

public:
    KPandoChangeThemeTriggerCommand(KMainWindow* window, QObject* parent);

    void update() override;

protected:
    void onTriggered() override;
};

class KPandoChangeLibaryThemeCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    KPandoChangeLibaryThemeCommand(KMainWindow* window, QObject* parent);

protected:
    void onTriggered() override;
};
