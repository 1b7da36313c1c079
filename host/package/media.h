// Pictures and sounds in a package: equal bytes lie in it once.
#pragma once

#include "host/package/journal.h"

namespace package
{

// Answers the relationship that leads from "part" to the bytes. "name" is that of a new part, with %1 for its number.
QString embedMedia(Journal& journal, Part& part, const QString& relationshipType, const QString& name,
                   const QString& contentType, const QByteArray& bytes);

} // namespace package
