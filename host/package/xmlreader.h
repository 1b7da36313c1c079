// Reads the XML of an archive: opening a presentation is mostly this. What XML from outside could do to us is checked
// here.
#pragma once

#include <pugixml.hpp>

#include <QString>

#include <memory>

namespace package
{

class Archive;

struct XmlEntry {
    enum class State { Done, Malformed, Refused };

    State state = State::Refused;
    QString fault; // unless it is done
    std::unique_ptr<pugi::xml_document> tree;
    int declarations = 0; // of namespaces; no fewer than there are
};

// For all of one archive: its limits hold for them together.
class XmlReader
{
public:
    XmlEntry read(const Archive& archive, qint64 index);

private:
    quint64 m_size = 0; // of all that was read
    quint64 m_tags = 0;
    quint64 m_attributes = 0;
};

} // namespace package
