#include "host/package/xmlreader.h"

#include "host/package/archive.h"

#include <QCoreApplication>

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <string_view>

namespace package
{

namespace
{

constexpr quint64 maxXmlPart = quint64(128) << 20;
constexpr quint64 maxXml = quint64(512) << 20;
constexpr quint64 maxTags = 20'000'000;
constexpr quint64 shortestTag = 4; // "<a/>"
constexpr quint64 maxAttributes = 12'000'000;
constexpr quint64 shortestAttribute = 5; // ' a=""'
constexpr int maxDepth = 256;
constexpr int maxNamespaces = 1000;

constexpr unsigned parseOptions = pugi::parse_full | pugi::parse_ws_pcdata_single;

const char* const tooLarge = "The file is too large when unpacked.";

// Each level takes some bytes of the text, which ends for the parent at "end". So only long elements are looked into.
bool isTooDeep(pugi::xml_node parent, int levelsLeft = maxDepth, ptrdiff_t end = PTRDIFF_MAX)
{
    constexpr ptrdiff_t shortestLevel = 7; // "<a></a>"
    for (pugi::xml_node child = parent.first_child(); child; child = child.next_sibling()) {
        if (child.type() != pugi::node_element)
            continue;
        if (levelsLeft == 0)
            return true;
        const ptrdiff_t next = child.next_sibling().offset_debug(); // negative when there is none
        const ptrdiff_t childEnd = next < 0 ? end : next;
        const bool isLong = childEnd - child.offset_debug() >= levelsLeft * shortestLevel;
        if (isLong && isTooDeep(child, levelsLeft - 1, childEnd))
            return true;
    }
    return false;
}

// No fewer than there are: the word may also stand in a sentence.
int countDeclarations(std::string_view text)
{
    int count = 0;
    for (size_t at = text.find("xmlns"); at != text.npos; at = text.find("xmlns", at + 1))
        ++count;
    return count;
}

// Names are looked up along the way from the root, so what is declared there needs an end.
bool declaresTooMuch(pugi::xml_node parent, int declared = 0)
{
    for (pugi::xml_node child = parent.first_child(); child; child = child.next_sibling()) {
        int here = declared;
        for (const pugi::xml_attribute attribute : child.attributes())
            here += std::strncmp(attribute.name(), "xmlns", 5) == 0;
        if (here > maxNamespaces || declaresTooMuch(child, here))
            return true;
    }
    return false;
}

XmlEntry ended(XmlEntry::State state, const QString& fault)
{
    XmlEntry entry;
    entry.state = state;
    entry.fault = fault;
    return entry;
}

XmlEntry refused(const char* fault)
{
    return ended(XmlEntry::State::Refused, QCoreApplication::translate("Package", fault));
}

} // namespace

XmlEntry XmlReader::read(const Archive& archive, qint64 index)
{
    const Archive::Entry& packed = archive.entries()[index];
    const auto damaged = [&] { return QCoreApplication::translate("Package", "The file is damaged: %1 can't be read.").arg(packed.name); };
    const size_t size = packed.size;
    m_size += size;
    if (size > maxXmlPart || m_size > maxXml)
        return refused(tooLarge);
    char* buffer = static_cast<char*>(pugi::get_memory_allocation_function()(size + 1));
    if (!buffer)
        return refused("There is not enough memory to open the file.");
    if (!archive.read(index, buffer)) {
        pugi::get_memory_deallocation_function()(buffer);
        return ended(XmlEntry::State::Refused, damaged());
    }
    // The first so many bytes can't hold more than half of them, so only those of large files are counted.
    const auto exceeds = [&](quint64& count, char sign, quint64 most, quint64 shortest) {
        return m_size > most / 2 * shortest && (count += std::count(buffer, buffer + size, sign)) > most / 2;
    };
    if (exceeds(m_tags, '<', maxTags, shortestTag) || exceeds(m_attributes, '=', maxAttributes, shortestAttribute)) {
        pugi::get_memory_deallocation_function()(buffer);
        return refused(tooLarge);
    }

    XmlEntry entry;
    entry.declarations = countDeclarations({buffer, size});
    entry.tree = std::make_unique<pugi::xml_document>();
    pugi::xml_document& tree = *entry.tree;
    const pugi::xml_parse_result result = tree.load_buffer_inplace_own(buffer, size, parseOptions);
    for (const pugi::xml_node node : tree.children())
        if (node.type() == pugi::node_doctype)
            return refused("The file holds a document type declaration.");
    if (!result)
        return ended(XmlEntry::State::Malformed, damaged());
    const bool mayDeclareTooMuch = entry.declarations == 0 || entry.declarations > maxNamespaces;
    if (isTooDeep(tree) || (mayDeclareTooMuch && declaresTooMuch(tree)))
        return refused("The file is nested too deeply.");
    entry.state = XmlEntry::State::Done;
    return entry;
}

} // namespace package
