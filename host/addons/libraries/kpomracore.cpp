/*
 * Hands out the object of pomraCore() under a plain C name.
 */
#include "host/addons/kpomracore.h"

extern "C" IKPomraCore* GetIKPomraCore()
{
    return pomraCore();
}
