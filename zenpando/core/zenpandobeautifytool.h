// What the host holds of this module. What it lacks it asks of the tool that was there before.
#pragma once

#include "host/addons/aibeautifytool.h"

class ZenPandoInterface : public IPandoAiBeautifyTool
{
};

class ZenPandoBeautifyTool : public IAiBeautifyTool
{
public:
    explicit ZenPandoBeautifyTool(IAiBeautifyTool* former) : m_former(former) {}

    IPicturePowerMixer* pictureMixer() override { return m_former ? m_former->pictureMixer() : nullptr; }
    IPandoAiBeautifyTool* presentationTool() override { return &m_presentationTool; }

private:
    IAiBeautifyTool* m_former;
    ZenPandoInterface m_presentationTool;
};
