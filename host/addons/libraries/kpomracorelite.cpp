/*
 * Hands out the object of pomraCoreLite() under a plain C name.
 */
#include "host/addons/kpomracorelite.h"

extern "C" IKPomraCoreLite* GetIKPomraCoreLite()
{
    return pomraCoreLite();
}
