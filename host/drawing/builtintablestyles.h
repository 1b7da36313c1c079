// The table styles that every presentation program knows by their ids, so that files may name them without
// holding them.
#pragma once

#include <QByteArray>

#include <pugixml.hpp>

namespace objtable
{

// The "a:tblStyle" of this id; null for others. Lives as long as the program.
pugi::xml_node builtInTableStyle(const QByteArray& id);

} // namespace objtable
