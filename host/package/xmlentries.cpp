#include "host/package/xmlentries.h"

#include "host/package/archive.h"

#include <algorithm>
#include <cstring>
#include <string_view>

namespace package
{

namespace
{

constexpr quint64 maxXmlPart = quint64(128) << 20;
constexpr quint64 maxXml = quint64(512) << 20;
constexpr qint64 maxTags = 20'000'000;
constexpr quint64 shortestTag = 4; // "<a/>"
constexpr int maxDepth = 256;
constexpr int maxNamespaces = 1000;

constexpr unsigned parseOptions = pugi::parse_full | pugi::parse_ws_pcdata_single;

const char* const tooLarge = "The file is too large when unpacked.";

class DepthCheck : public pugi::xml_tree_walker
{
public:
    bool for_each(pugi::xml_node& node) override
    {
        return depth() < maxDepth || node.type() != pugi::node_element; // false ends the walk
    }
};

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

void end(XmlEntry& entry, XmlEntry::State state, const QString& fault)
{
    entry.state = state;
    entry.fault = fault;
    entry.tree.reset();
}

void refuse(XmlEntry& entry, const char* fault)
{
    end(entry, XmlEntry::State::Refused, QString::fromLatin1(fault));
}

// "tagsLeft" is null when so little text can't hold too many.
void read(const Archive& archive, XmlEntry& entry, qint64* tagsLeft)
{
    const Archive::Entry& packed = archive.entries()[entry.index];
    const size_t size = packed.size;
    const auto damaged = [&] { return QStringLiteral("The file is damaged: %1 can't be read.").arg(packed.name); };

    char* buffer = static_cast<char*>(pugi::get_memory_allocation_function()(size + 1));
    if (!buffer)
        return refuse(entry, "There is not enough memory to open the file.");
    if (!archive.read(entry.index, buffer)) {
        pugi::get_memory_deallocation_function()(buffer);
        return end(entry, XmlEntry::State::Refused, damaged());
    }
    if (tagsLeft && (*tagsLeft -= std::count(buffer, buffer + size, '<')) < 0) {
        pugi::get_memory_deallocation_function()(buffer);
        return refuse(entry, tooLarge);
    }

    entry.declarations = countDeclarations({buffer, size});
    entry.tree = std::make_unique<pugi::xml_document>();
    pugi::xml_document& tree = *entry.tree;
    const pugi::xml_parse_result result = tree.load_buffer_inplace_own(buffer, size, parseOptions);
    for (const pugi::xml_node node : tree.children())
        if (node.type() == pugi::node_doctype)
            return refuse(entry, "The file holds a document type declaration.");
    if (!result)
        return end(entry, XmlEntry::State::Malformed, damaged());
    const bool mayDeclareTooMuch = entry.declarations == 0 || entry.declarations > maxNamespaces;
    DepthCheck depth;
    if (!tree.traverse(depth) || (mayDeclareTooMuch && declaresTooMuch(tree)))
        return refuse(entry, "The file is nested too deeply.");
    entry.state = XmlEntry::State::Done;
}

} // namespace

std::vector<XmlEntry> readXmlEntries(const Archive& archive, const std::vector<qint64>& indices)
{
    std::vector<XmlEntry> entries(indices.size());
    quint64 all = 0;
    for (size_t i = 0; i < indices.size(); ++i) {
        entries[i].index = indices[i];
        const quint64 size = archive.entries()[indices[i]].size;
        if (size > maxXmlPart || (all += size) > maxXml) {
            entries[i].fault = QString::fromLatin1(tooLarge);
            return entries;
        }
    }

    qint64 tagsLeft = maxTags;
    const bool mayHoldTooMany = all > maxTags * shortestTag;
    for (XmlEntry& entry : entries) {
        read(archive, entry, mayHoldTooMany ? &tagsLeft : nullptr);
        if (entry.state == XmlEntry::State::Refused)
            break;
    }
    return entries;
}

} // namespace package
