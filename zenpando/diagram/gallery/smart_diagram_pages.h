// The pages for diagrams: "smartdiagram_pop", the dialog, and "smartdiagram", the gallery.
#pragma once

#include "zenpando/web/kwebresourcelocator.h"

const KWebPageRoutes& smartDiagramPageRoutes();
