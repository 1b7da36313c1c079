#pragma once

#include <QByteArray>

namespace ovpt
{

// A metafile ("emf", "wmf") as svg text. The converter runs as a process of its own with little time and memory:
// a file that upsets it is unreadable, and nothing else happens. Null on failure.
QByteArray svgOfMetafile(const QByteArray& bytes, const QByteArray& format);

} // namespace ovpt
