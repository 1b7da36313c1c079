/*
 * Chooses a strip's placement from the command's id.
 */
#include "zenpando/theme/changetheme/strip/theme_placements.h"

#include "host/shell/kcommand.h"

ThemePlacement themePlacement(const KCommand& command)
{
    // An id property wins over the command's name, even when it is set but empty.
    const QString id = command.property("id").isValid() ? command.property("id").toString() : command.commandName();
    if (id == QLatin1String("KxPandoChangeThemeInline"))
        return {"PANDOSJXXK1001", "exhibitionstand", "restab", "THEME_MB", {}};
    if (id == QLatin1String("app_CT_WorkSpace_pandochangethemeinlinecommand"))
        return {"AUTOMBZTHYZXXXK877", "vipribbon", "vipribbonrestab", "members-tab", "vipribbon"};
    // Any other command gets the first position but no entrances.
    return {"PANDOSJXXK1001", {}, {}, "THEME_MB", {}};
}
