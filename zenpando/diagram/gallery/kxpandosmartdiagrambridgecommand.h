// The ribbon's button for smart diagrams: opens the page to choose one from.
#pragma once

#include "host/shell/kcommand.h"

namespace ovolite
{
class KxCommonWebDialog;
}

class KxPandoSmartDiagramBridgeCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    using KTriggerCommand::KTriggerCommand;

    void update() override; // off without a slide that could take a diagram

protected:
    void onTriggered() override;

private:
    QPointer<ovolite::KxCommonWebDialog> m_dialog;
};
