// "Play Button": the selected video shows its cover, or not. How the cover looks stays on record.
#pragma once

#include "host/shell/kcommand.h"

class ZenBeautifyInfoColl;

class KxPandoMediaCoverPlayBtnCommand : public KTriggerCommand
{
    Q_OBJECT

public:
    using KTriggerCommand::KTriggerCommand;

    void update() override;

protected:
    void onTriggered() override;

private:
    ZenBeautifyInfoColl* m_reports = nullptr;
};
