/*
 * Supplies the manager's accessor for the shared colour switches, with a factory to create them.
 */
#include "zenpando/theme/changetheme/kxchangethemepanedataservice.h"

#include "zenpando/core/zenpandomanager.h"

KxChangeThemePaneDataService* ZenPandoManager::getChangeThemePaneDataService()
{
    return service<KxChangeThemePaneDataService>([] { return new KxChangeThemePaneDataService; });
}
