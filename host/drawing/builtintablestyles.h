// The table styles that every presentation program knows by their ids, so that files may name them without
// holding them.
#pragma once

#include <QByteArray>

#include <pugixml.hpp>

namespace objtable
{

// The "a:tblStyle" of this id; null for others. Lives as long as the program.
pugi::xml_node builtInTableStyle(const QByteArray& id);

// The colour of the theme in which a style is painted: "accent2", or "dk1" and "tx1" for those without an accent. Empty
// for others, and for those in two accents.
QByteArray builtInTableColor(const QByteArray& id);
// The id of the same style in another one. Empty where there is none.
QByteArray builtInTableStyleIn(const QByteArray& color, const QByteArray& id);

} // namespace objtable
