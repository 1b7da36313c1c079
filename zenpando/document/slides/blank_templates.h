// Our own designs without decoration. Presentations that still have one as it came can take any other design.
#pragma once

#include <QString>

class _Master;

namespace BEAUTIFYDOCUMENT
{

bool isBlankTemplate(const QString& templateIndex);

// Has the master of this template still the placeholders that came with it, each in its place and as wide as it was?
bool isOrgBlankTemplate(_Master& master, int templateIndex);

} // namespace BEAUTIFYDOCUMENT
