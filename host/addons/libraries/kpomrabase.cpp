/*
 * Hands out the host's two Pomra objects under plain C names, so that they can be looked up by
 * name.
 */
#include "host/addons/kpomrabase.h"

extern "C" {

IKPomraBase* GetPomraBase()
{
    return pomraBase();
}

KPomraNetWork* GetPomraNetWork()
{
    return pomraNetWork();
}
}
