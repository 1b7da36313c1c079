// Asks the user for the presentation that a theme is to be made of.
#pragma once

#include <QString>

namespace doc_to_theme
{

QString selectPresentation(); // empty when the user gives up

} // namespace doc_to_theme
