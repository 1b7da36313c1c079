// A chat's diagrams. What the first call says of its text decides for all of this service's calls.
#pragma once

#include "zenpando/assistant/core/kpomraservice.h"

class ZENTextToSmartArtService : public KPomraService
{
    Q_OBJECT

public:
    using KPomraService::KPomraService;

protected:
    AiBeautifyFunc* createFunc(int type, const ChatCall& call) override;

private:
    enum class Source { Undecided, OneText, SeveralTexts, Message };
    Source m_source = Source::Undecided;
};
