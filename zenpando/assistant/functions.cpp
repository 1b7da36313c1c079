// Which functions a chat can have run, by their type.
#include "zenpando/assistant/core/kpomraservice.h"
#include "zenpando/assistant/deck/changeskinfunc.h"
#include "zenpando/assistant/deck/colorfunc.h"
#include "zenpando/assistant/deck/fontfunc.h"
#include "zenpando/assistant/diagram/texttosmartartfunc.h"

// The general choice, which ZENTextToSmartArtService overrides. The service is passed as parent of
// what it makes. A type without a case, such as the -1 from the copilot's typeOf(), gives null, so
// the caller has to check.
AiBeautifyFunc* KPomraService::createFunc(int type, const ChatCall& call)
{
    switch (type) {
    case AiBeautifyFunc::Colors:
        return new ColorFunc(call, this);
    case AiBeautifyFunc::Fonts:
        return new FontFunc(call, this);
    case AiBeautifyFunc::Skin:
        return new ChangeSkinFunc(call, this);
    case AiBeautifyFunc::SmartArt:
        return new TextToSmartArtFunc(call, this);
    default:
        return nullptr;
    }
}
