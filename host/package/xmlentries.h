// Reads the XML of an archive, all in one go: opening a presentation is mostly this. What XML from outside could do
// to us is checked here.
#pragma once

#include <pugixml.hpp>

#include <QString>

#include <memory>
#include <vector>

namespace package
{

class Archive;

struct XmlEntry {
    enum class State { Done, Malformed, Refused };

    qint64 index = -1; // in the archive
    State state = State::Refused;
    QString fault; // unless it is done
    std::unique_ptr<pugi::xml_document> tree;
    int declarations = 0; // of namespaces; no fewer than there are
};

// In the order of "indices". The first that is refused ends it: those behind it stay unread, without a fault.
std::vector<XmlEntry> readXmlEntries(const Archive& archive, const std::vector<qint64>& indices);

} // namespace package
