// In memory every namespace has one prefix of our own, the same in all open packages. So names can be compared
// as plain texts, and a node can go to any part of any package without being renamed.
#pragma once

#include <QByteArray>
#include <QString>

#include <pugixml.hpp>

#include <string>
#include <string_view>

namespace package
{

// Elements, attributes and the values that name prefixes (Ignorable, Requires) get our prefixes.
// A tree that has them already is left as it is. Its depth must have been checked.
// Who knows how many namespaces the tree declares spares the search for declarations below the root.
// Answers true when the tree was written with the strict form's namespaces; it has the transitional ones then.
bool useOwnPrefixes(pugi::xml_node root, int declarations = -1);

// The text of a part: declares each prefix that is used, and lists those that other readers may ignore.
// "strict" turns the namespaces back into those of the strict form.
QByteArray writeXml(pugi::xml_node root, bool strict);

// Relationship types and graphic kinds are addresses too and differ in the same way.
QString transitionalAddress(const QString& address);
QString strictAddress(const QString& address);

// The branch of an mc:AlternateContent that this program reads: the first Choice whose requirements it knows,
// else the Fallback.
pugi::xml_node readBranch(pugi::xml_node alternateContent);

} // namespace package
