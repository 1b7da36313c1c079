// The look of the apply button, where the owner of the service has set one.
#pragma once

#include "service/http/routes.h"

// The look is the object in "apply-button.json" of the data folder: "btn_color", "btn_color_click", "btn_color_hover",
// "fontColor", "title", "icon". Without that file clients keep their own.
void addButtonLookRoute(Routes& routes, const QString& dataFolder);
