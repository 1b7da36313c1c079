// The dialog whose page has the whole document beautified by the service.
#pragma once

#include "zenpando/fulltext/window/fulltext_entries.h"

// Over the current main window, on that tab. The parameters are handed on to its page.
void openFullTextWebDialog(const QVariantMap& parameters, FullTextTab tab);
