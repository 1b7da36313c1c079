// Copies between places, parts and packages, with everything that the copied thing refers to.
#include "host/package/journal.h"

#include "host/package/jumpmarks.h"
#include "host/package/namespaces.h"

#include <algorithm>
#include <cstring>
#include <vector>

namespace package
{

namespace
{

// Decides by content type alone, not by the name of the part. Media is what knownPart and copyPart
// may share instead of copying.
bool isMedia(const Part& part)
{
    const QString& type = part.contentType();
    return type.startsWith(QLatin1String("image/")) || type.startsWith(QLatin1String("audio/")) ||
           type.startsWith(QLatin1String("video/"));
}

// What a page is made from, or points at, in contrast to what belongs to it.
bool leadsUp(const Part& from, const QString& type)
{
    // A slide points up to its layout, but a master owns its layouts. So a copied slide keeps the
    // layout it has, while a copied master gets copies of its layouts.
    if (type.endsWith(QLatin1String("/slideLayout")))
        return std::strcmp(from.root().name(), "p:sldMaster") != 0;
    return type.endsWith(QLatin1String("/slide")) || type.endsWith(QLatin1String("/slideMaster")) ||
           type.endsWith(QLatin1String("/notesMaster"));
}

// "/ppt/charts/chart12.xml" -> "/ppt/charts/chart%1.xml"
QString patternOf(const QString& name)
{
    const int dot = name.lastIndexOf('.');
    // The stem must not bring a percent sign of its own, as %1 marks the place for the number.
    QString stem = name.left(dot).replace('%', '_').replace(' ', '_');
    // Only digits at the end go: "chart12" becomes "chart", but "a1b" stays. The loop stops at the
    // slash, so a name of digits only leaves the folder.
    while (!stem.isEmpty() && stem.back().isDigit())
        stem.chop(1);
    return stem + QLatin1String("%1") + name.mid(dot);
}

// The node is kept beside its attribute because a pugi attribute can't name its owner, and clear
// needs that to remove either of them.
struct Reference {
    pugi::xml_node node;
    pugi::xml_attribute attribute;
};

// All attributes that hold the id of a relationship.
std::vector<Reference> referencesIn(pugi::xml_node top)
{
    std::vector<Reference> references;
    const auto collect = [&](pugi::xml_node node) {
        // An empty value names no relationship and is passed over.
        for (pugi::xml_attribute attribute : node.attributes())
            if (std::strncmp(attribute.name(), "r:", 2) == 0 && *attribute.value())
                references.push_back({node, attribute});
    };
    // find_node looks only at what is below its start, so the top node is taken separately.
    collect(top);
    // Answering false each time keeps the walk going through the whole tree. Outer nodes are
    // therefore listed before those inside them, which clear relies on.
    top.find_node([&](pugi::xml_node node) {
        collect(node);
        return false;
    });
    return references;
}

// Links to something that didn't come along go, but for jumps to slides; anything else stays, with an empty place.
void clear(std::vector<Reference>& references, const Part& from)
{
    std::vector<pugi::xml_node> deadLinks;
    for (Reference& reference : references) {
        // The target must be looked up before the next line empties the id. The ids are still
        // those of "from".
        const Part* target = from.target(QString::fromUtf8(reference.attribute.value()));
        reference.attribute.set_value("");
        if (std::strcmp(reference.node.name(), "a:blip") == 0) {
            reference.node.remove_attribute(reference.attribute); // it may do without
            continue;
        }
        if (!isLink(reference.node) || std::strcmp(reference.attribute.name(), "r:id") != 0)
            continue;
        // A link whose target is known and gives a mark stays and carries it; one without a target
        // or a mark is removed.
        if (const std::string mark = target ? jumpMark(*target) : std::string(); !mark.empty())
            putJumpMark(reference.node, mark);
        else
            deadLinks.push_back(reference.node);
    }
    // Backwards means inner links go first. Removing an outer one first would destroy the inner
    // node while its handle still waits in the list.
    for (auto link = deadLinks.rbegin(); link != deadLinks.rend(); ++link) // one may stand inside another
        link->parent().remove_child(*link);
}

} // namespace

pugi::xml_node Journal::insertXml(pugi::xml_node parent, std::string_view xml, pugi::xml_node before)
{
    // This tree lives only until the return; insertCopy makes a deep copy of it. The parse flag
    // keeps a text of blanks alone, as in "<a:t> </a:t>".
    pugi::xml_document tree;
    if (!tree.load_buffer(xml.data(), xml.size(), pugi::parse_default | pugi::parse_ws_pcdata_single))
        throw EditRefused{};
    useOwnPrefixes(tree.document_element());
    return insertCopy(parent, tree.document_element(), before);
}

pugi::xml_node Journal::insertCopy(pugi::xml_node parent, pugi::xml_node source, pugi::xml_node before, Part* home)
{
    Part& to = editable(parent);
    // Checked before anything is copied: "before" has to be a direct child of "parent".
    if (!source || (before && before.parent() != parent))
        throw EditRefused{};
    pugi::xml_node copy = prepare(to, source);
    // A given "home" wins over the part that holds the source. Parts and relationships are added
    // here while the copy itself is still outside the tree, so it is placed only when its ids are
    // right.
    if (Part* from = home ? home : partHolding(source))
        bringRelationships(to, copy, *from);
    copyTags(source, copy);
    noteJumpMarks(to, copy);
    place(to, copy, parent, before);
    return copy;
}

void Journal::noteJumpMarks(Part& part, pugi::xml_node copy)
{
    const auto isMarked = [](pugi::xml_node node) { return !jumpMarkOf(node).empty(); };
    if (isMarked(copy) || copy.find_node(isMarked))
        m_partsWithJumpMarks.push_back(&part);
}

std::vector<Part*> Journal::takePartsWithJumpMarks()
{
    std::vector<Part*> parts;
    // The list is emptied by the exchange. A part that is deleted at this moment is dropped, not
    // kept for the next call. One noted several times is answered once, at its first place.
    for (Part* part : std::exchange(m_partsWithJumpMarks, {}))
        if (!part->isDeleted() && std::find(parts.begin(), parts.end(), part) == parts.end())
            parts.push_back(part);
    return parts;
}

// The file's lists came with the relationships; those that were written to since are newer.
void Journal::copyTags(pugi::xml_node source, pugi::xml_node copy)
{
    const Part* from = partHolding(source);
    if (!from || from->package().m_tagsByOwner.empty())
        return;
    const auto& known = from->package().m_tagsByOwner;
    const auto found = known.find(source.internal_object());
    if (found != known.end() && found->second->isChanged()) {
        // Taken out first, because within one package tags(copy) may work on the same map that
        // "found" points into.
        const std::vector<TagStore::Entry> entries = found->second->entries;
        m_package.tags(copy).entries = entries;
    }
    // Children are paired by position, so this counts on both trees having the same shape.
    for (pugi::xml_node child = source.first_child(), twin = copy.first_child(); child && twin;
         child = child.next_sibling(), twin = twin.next_sibling())
        copyTags(child, twin);
}

void Journal::bringRelationships(Part& to, pugi::xml_node copy, Part& from)
{
    // One map for the whole copy: two references to the same part lead to one copy of it.
    QHash<const Part*, Part*> map;
    std::vector<Reference> lost;
    for (Reference& reference : referencesIn(copy)) {
        const Relationship* found = from.relationship(QString::fromUtf8(reference.attribute.value()));
        if (!found) { // here the same id may name something else
            lost.push_back(reference);
            continue;
        }
        const Relationship relationship = *found; // "from" may be "to", whose list grows
        QString id;
        if (relationship.external) {
            id = addExternalRelationship(to, relationship.type, relationship.target);
        } else if (Part* target = bringPart(from, relationship, map)) {
            id = addRelationship(to, relationship.type, *target);
            if (std::strcmp(reference.attribute.name(), "r:dm") == 0)
                bringDrawing(to, from, *target, map);
        } else {
            lost.push_back(reference);
            continue;
        }
        // Set directly, without an edit of its own, as the copy is not yet in place.
        reference.attribute.set_value(id.toUtf8().constData());
    }
    // The lost attributes still hold their old ids, and clear uses these to find the targets in
    // "from".
    clear(lost, from);
}

// The ready drawing of a diagram is named by the diagram's data, but belongs to the page.
void Journal::bringDrawing(Part& to, Part& from, Part& data, QHash<const Part*, Part*>& map)
{
    pugi::xml_node link =
        data.root().find_node([](pugi::xml_node node) { return std::strcmp(node.name(), "dsp:dataModelExt") == 0; });
    // The copied data still carries the id from the source page, so it is looked up in "from" and
    // not among the relationships of the data part.
    const Relationship* found = from.relationship(QString::fromUtf8(link.attribute("relId").value()));
    if (!found)
        return;
    const Relationship relationship = *found;
    // An edit this time, since the data part already belongs to the package. Afterwards relId
    // names a relationship of "to".
    if (Part* drawing = bringPart(from, relationship, map))
        setAttribute(link, "relId", addRelationship(to, relationship.type, *drawing).toStdString());
}

Part* Journal::bringPart(Part& from, const Relationship& relationship, QHash<const Part*, Part*>& map)
{
    // A known null means that nothing is to be brought, and differs from no value, which asks for
    // a copy. No value comes only after targetOf has found a part.
    const std::optional<Part*> known = knownPart(from, relationship, map);
    return known ? *known : &copyPart(*from.targetOf(relationship), map);
}

// What a copy of the relationship leads to: a part that is there, or null for nothing. No value: one that has yet to
// be copied.
std::optional<Part*> Journal::knownPart(Part& from, const Relationship& relationship, QHash<const Part*, Part*>& map)
{
    Part* source = from.targetOf(relationship);
    if (!source)
        return nullptr;
    // Asked before all other rules, and with contains, since a null entry is an answer too. When a
    // master is copied at home, its copied layouts thus lead back to the new master; the next rule
    // would give them the old one.
    if (map.contains(source))
        return map.value(source);
    const bool isAtHome = &source->package() == &m_package;
    if (isAtHome && (isMedia(*source) || leadsUp(from, relationship.type)))
        return source;
    // Reached only for slides of another package, as those at home were answered above. The null
    // lets clear turn a link into a jump mark.
    if (relationship.type.endsWith(QLatin1String("/slide")))
        return nullptr; // only a link: a page never drags other pages along
    if (relationship.type.endsWith(QLatin1String("/notesMaster")) && m_package.mainPart())
        if (Part* own = m_package.mainPart()->firstTarget(QStringLiteral("/notesMaster")))
            return own; // there is one at most
    // Entered in the map, so that the bytes of one source are not compared again for its next
    // reference.
    if (Part* same = isMedia(*source) ? findSame(*source) : nullptr)
        return *map.insert(source, same);
    return std::nullopt;
}

Part* Journal::findSame(const Part& media) const
{
    const QByteArray bytes = media.bytes();
    // The size is compared first, so the bytes are fetched only for candidates of equal length.
    // Equal bytes under another content type don't count as the same.
    for (const auto& part : m_package.m_parts)
        if (part->size() == bytes.size() && !part->isDeleted() && part->contentType() == media.contentType() &&
            part->bytes() == bytes)
            return part.get();
    return nullptr;
}

Part& Journal::copyContent(Part& source)
{
    // Copies the content only; copyPart adds the relationships afterwards.
    const QString name = m_package.freeName(patternOf(source.name()));
    if (!source.isXml())
        return addPart(name, source.contentType(), source.bytes());
    auto tree = std::make_unique<pugi::xml_document>();
    if (!tree->append_copy(source.root()))
        throw EditRefused{};
    return addTree(name, source.contentType(), std::move(tree));
}

Part& Journal::copyPart(Part& source, QHash<const Part*, Part*>& map)
{
    // A null entry is not taken as known here: a part that is asked for directly gets copied
    // nevertheless.
    if (Part* known = map.value(&source))
        return *known;
    // Media of this package doesn't come this way. Asked for directly, it gets a real copy,
    // whereas knownPart would share it.
    if (Part* same = &source.package() != &m_package && isMedia(source) ? findSame(source) : nullptr)
        return **map.insert(&source, same);

    std::vector<Part*> waiting; // for their relationships. Chains may be as long as a file likes
    const auto begin = [&](Part& part) {
        waiting.push_back(&part);
        // Entered in the map before its relationships are followed, so parts that lead to each
        // other in a circle find the copy and the loop ends.
        return *map.insert(&part, &copyContent(part));
    };
    Part* first = begin(source);
    // By index, because begin adds to the vector while it is being walked.
    for (size_t next = 0; next < waiting.size(); ++next) {
        Part& from = *waiting[next];
        Part& copy = *map.value(&from);
        QSet<QString> ids;
        for (Relationship relationship : std::vector(from.relationships())) {
            if (ids.contains(relationship.id))
                continue; // damaged files have an id twice; the first one counts
            if (!relationship.external) {
                const std::optional<Part*> known = knownPart(from, relationship, map);
                const Part* target = known ? *known : begin(*from.targetOf(relationship));
                if (!target)
                    continue;
                // The id stays as it was, so the references in the copied XML remain valid without
                // rewriting; only the target changes to the name of the new part.
                relationship.target = target->name();
            }
            ids.insert(relationship.id);
            appendRelationship(copy, relationship);
        }
        if (!copy.isXml())
            continue;
        // Before clear, which may remove links: the two trees must still match child by child.
        copyTags(from.root(), copy.root());
        std::vector<Reference> lost = referencesIn(copy.root());
        // What remains are references whose relationship was not taken over.
        std::erase_if(lost,
                      [&](const Reference& one) { return ids.contains(QString::fromUtf8(one.attribute.value())); });
        clear(lost, from);
        // After clear, as that may have put new marks into the copy.
        noteJumpMarks(copy, copy.root());
    }
    return *first;
}

} // namespace package
