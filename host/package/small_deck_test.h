// A presentation small enough to write out by hand, as the entries of its file.
#pragma once

#include <QByteArray>

#include <utility>
#include <vector>

namespace package::test
{

struct Entry {
    QByteArray name;
    QByteArray bytes;
};
using Entries = std::vector<Entry>;

// Presentation, master, layout, theme, two slides; the first shows a picture, tags and a jump to the second.
Entries smallDeck();

Entries with(Entries entries, const QByteArray& name, const QByteArray& bytes); // replaced or added
Entries without(Entries entries, const QByteArray& name);
Entries changed(Entries entries, const QByteArray& name, const QByteArray& from, const QByteArray& to);

QByteArray zip(const Entries& entries);
Entries unzip(const QByteArray& archive);
QByteArray entry(const QByteArray& archive, const QByteArray& name); // null when absent

} // namespace package::test
