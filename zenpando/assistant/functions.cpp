// Which functions a chat can have run, by their type.
#include "zenpando/assistant/core/kpomraservice.h"

AiBeautifyFunc* KPomraService::createFunc(int, const ChatCall&)
{
    return nullptr;
}
