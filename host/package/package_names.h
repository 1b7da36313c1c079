// How part names and the targets of relationships are written.
#pragma once

#include <QString>

#include <optional>

namespace package
{

// Names are the same when they differ only in letter case or in escapes such as %20.
QString nameKey(const QString& name);

// "/ppt/slides/slide1.xml" -> "/ppt/slides/_rels/slide1.xml.rels"; "/" -> "/_rels/.rels"
QString relationshipsName(const QString& partName);

// The name that a target leads to from a part; nothing when it climbs out of the package.
std::optional<QString> resolveTarget(const QString& fromPart, const QString& target);

// The way from one part to another, as relationships write it: "../media/image1.png"
QString relativeTarget(const QString& fromPart, const QString& toPart);

} // namespace package
