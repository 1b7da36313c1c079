// What the host holds of this module.
#pragma once

#include "host/addons/aibeautifytool.h"

class ZenPandoInterface : public IPandoAiBeautifyTool
{
};

class ZenPandoBeautifyTool : public IAiBeautifyTool
{
public:
    // Its body stands beside the mixer's class.
    IPicturePowerMixer* pictureMixer() override;
    IPandoAiBeautifyTool* presentationTool() override { return &m_presentationTool; }

private:
    ZenPandoInterface m_presentationTool;
};
