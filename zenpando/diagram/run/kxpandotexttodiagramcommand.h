// "Text to Diagram": in the ribbon and in the menu of a shape.
#pragma once

#include "host/shell/kcommand.h"

class KxPandoTextToDiagramCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    using KTriggerCommand::KTriggerCommand;

    void update() override; // off unless the selection has words for a diagram

protected:
    void onTriggered() override;
};
