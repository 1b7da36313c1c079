/*
 * Opens the feature pane of the add-on's core in the current main window, with a fixed set of
 * arguments that name the table style entry. If getPomraCore() gives null, the call ends silently,
 * and callers get no result either way.
 */
#include "zenpando/table/editing/table_styles_addon.h"

#include "zenpando/core/siblinglibraries.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/web/utils/host_access.h"

void tellTableStyles()
{
    if (IKPomraCore* core = getPomraCore())
        core->featurePane()->open(currentMainWindow(), {{"func", "pomra_infeature"},
                                                        {"second_func", "table"},
                                                        {"second_entry", "inserttab_table_auto"},
                                                        {"first_entry", "inserttab"},
                                                        {"targetid", "processTableStyle"},
                                                        {"pluginName", "ovonlinepandotablestyle"}});
}
