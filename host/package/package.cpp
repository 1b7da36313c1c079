/*
 * Keeps the parts of a package and finds them by name, by relationship or by a node of their tree.
 * A part's bytes stay in the archive until they are first asked for, and large equal ones are then
 * shared between all open packages. Relationships start at a root part named "/", which leads to
 * the main part and from there to the rest. Deleted parts stay in the list with a mark. Each
 * package enters itself in a list for the whole process, so that partHolding can find the part of
 * any node.
 */
#include "host/package/package.h"

#include "host/package/archive.h"
#include "host/package/journal.h"
#include "host/package/package_names.h"
#include "host/package/tags.h"

#include <QUuid>

#include <algorithm>
#include <cstring>

namespace package
{

namespace
{

std::vector<Package*>& openPackages()
{
    // Never destroyed: documents that are still open when the process ends take themselves off the list.
    static auto* const packages = new std::vector<Package*>;
    return *packages;
}

// Three copies of one document may be open at once: equal pictures and films are kept once.
QByteArray shared(const QByteArray& bytes, quint32 sum)
{
    // Smaller ones aren't worth the comparison and the place in the pool.
    constexpr int worthSharing = 4096;
    if (bytes.size() < worthSharing)
        return bytes;
    static QMultiHash<quint32, QByteArray> pool;
    // The sum only narrows the search: different bytes can have the same sum, so they are compared
    // in full.
    for (auto each = pool.find(sum); each != pool.end() && each.key() == sum; ++each)
        if (*each == bytes)
            return *each;
    // The pool holds a reference of its own, so a detached array has no other user left. This
    // clearing runs only when a new large array comes in.
    for (auto each = pool.begin(); each != pool.end();) // those that nobody else holds any more
        each = each->isDetached() ? pool.erase(each) : std::next(each);
    pool.insert(sum, bytes);
    return bytes;
}

} // namespace

// A null node as long as the part has no tree; pugixml lets callers go on with it without harm.
pugi::xml_node Part::root() const
{
    return m_tree ? m_tree->document_element() : pugi::xml_node();
}

bool Part::isInForce(pugi::xml_node node) const
{
    if (m_deleted)
        return false;
    // What an edit removed waits beside the document element.
    const pugi::xml_node top = root();
    // Climbs until it meets the document element. A removed node ends at null instead, as does
    // every node if the part has no tree.
    while (node && node != top)
        node = node.parent();
    return bool(node);
}

QByteArray Part::bytes() const
{
    // The archive is read once at most, and not at all for a part that has a tree or never had an
    // entry there.
    if (m_tree || m_unpacked || m_archiveIndex < 0)
        return m_bytes;
    m_unpacked = true;
    const Archive& archive = *m_package->m_archive;
    m_bytes = shared(archive.read(m_archiveIndex), archive.entries()[m_archiveIndex].crc);
    return m_bytes;
}

// Tells the size from the archive's entry, so that asking for it doesn't unpack the part.
qint64 Part::size() const
{
    return m_tree || m_unpacked || m_archiveIndex < 0 ? m_bytes.size()
                                                      : m_package->m_archive->entries()[m_archiveIndex].size;
}

// The answer points into the part's own list: don't keep it while relationships are added or
// removed.
const Relationship* Part::relationship(const QString& id) const
{
    const auto found = std::find_if(m_relationships.begin(), m_relationships.end(),
                                    [&](const Relationship& each) { return each.id == id; });
    return found == m_relationships.end() ? nullptr : &*found;
}

// Null for an external target, and also when the package has no part of that name.
Part* Part::targetOf(const Relationship& relationship) const
{
    return relationship.external ? nullptr : m_package->part(relationship.target);
}

Part* Part::target(const QString& relationshipId) const
{
    const Relationship* found = relationship(relationshipId);
    return found ? targetOf(*found) : nullptr;
}

// Comparing only the end of the type lets the strict and the transitional form match alike. A
// relationship that leads to no part is passed over.
Part* Part::firstTarget(const QString& typeSuffix) const
{
    for (const Relationship& each : m_relationships)
        if (each.type.endsWith(typeSuffix))
            if (Part* part = targetOf(each))
                return part;
    return nullptr;
}

// In the order of the relationships; a part that two of them lead to is listed twice.
std::vector<Part*> Part::targets(const QString& typeSuffix) const
{
    std::vector<Part*> parts;
    for (const Relationship& each : m_relationships)
        if (each.type.endsWith(typeSuffix))
            if (Part* part = targetOf(each))
                parts.push_back(part);
    return parts;
}

// The root part is held apart from m_parts, so parts() never lists it.
Package::Package()
    : m_origin(QUuid::createUuid().toString(QUuid::Id128))
    , m_root(new Part)
{
    m_root->m_package = this;
    m_root->m_name = QStringLiteral("/");
    openPackages().push_back(this);
}

Package::~Package()
{
    auto& packages = openPackages();
    packages.erase(std::find(packages.begin(), packages.end(), this));
}

std::unique_ptr<Package> Package::create()
{
    std::unique_ptr<Package> package(new Package);
    package->m_contentTypes.load_string(
        "<Types xmlns=\"http://schemas.openxmlformats.org/package/2006/content-types\">"
        "<Default Extension=\"rels\" ContentType=\"application/vnd.openxmlformats-package.relationships+xml\"/>"
        "<Default Extension=\"xml\" ContentType=\"application/xml\"/></Types>");
    return package;
}

// Only adds to m_parts and doesn't touch m_byName, so part() can't find the new part through this
// call alone. The reference stays good when the list grows, as the part has its own place on the
// heap.
Part& Package::newPart(const QString& name, const QString& contentType)
{
    std::unique_ptr<Part> part(new Part);
    part->m_package = this;
    part->m_name = name;
    part->m_contentType = contentType;
    m_parts.push_back(std::move(part));
    return *m_parts.back();
}

Part* Package::part(const QString& name) const
{
    return m_byName.value(nameKey(name));
}

std::vector<Part*> Package::parts() const
{
    std::vector<Part*> parts;
    parts.reserve(m_parts.size());
    for (const auto& part : m_parts)
        if (!part->m_deleted)
            parts.push_back(part.get());
    return parts;
}

Part* Package::partOf(pugi::xml_node node) const
{
    // The document node is the same for all nodes of a tree, so it serves as the key.
    const auto found = m_byTree.find(node.root().internal_object());
    return found == m_byTree.end() ? nullptr : found->second;
}

Part& Package::rootPart() const
{
    return *m_root;
}

Part* Package::mainPart() const
{
    return m_root->firstTarget(QStringLiteral("/officeDocument"));
}

QString Package::freeName(const QString& pattern) const
{
    // The count is kept for each pattern, so later calls don't try the low numbers again. With 1
    // and 2 in use it answers 3 and keeps 2, so 3 is offered again until a part has that name. The
    // name of its relationships must be free too.
    for (int& taken = m_takenNumbers[pattern];; ++taken) {
        const QString name = pattern.arg(taken + 1);
        if (!part(name) && !part(relationshipsName(name)))
            return name;
    }
}

TagStore& Package::tags(pugi::xml_node owner) const
{
    // A reference to the map's slot, which is null for a new owner; filling it below makes the
    // next call answer the same store.
    TagStore*& tags = m_tagsByOwner[owner.internal_object()];
    if (tags)
        return *tags;
    m_tags.push_back(std::make_unique<TagStore>());
    tags = m_tags.back().get();
    tags->m_owner = owner;
    if (const Part* part = partOf(owner))
        tags->entries = tags->m_opened = readTags(*part, owner);
    return *tags;
}

// Has to run before the nodes are freed: the map goes by their addresses, and a new node at the
// same address would inherit the old tags.
void Package::forgetTags(pugi::xml_node freed)
{
    if (m_tagsByOwner.empty())
        return;
    const auto forget = [&](pugi::xml_node node) {
        const auto found = m_tagsByOwner.find(node.internal_object());
        // The store is emptied but not destroyed, as references that tags() gave out may still be
        // held.
        if (found != m_tagsByOwner.end()) {
            *found->second = TagStore();
            m_tagsByOwner.erase(found);
        }
        return false;
    };
    forget(freed);
    freed.find_node(forget);
}

// Follows the relationships from the root part. A part that was reached before isn't visited
// again, so circles come to an end. The root part itself is not in the answer unless a
// relationship leads back to it.
QSet<const Part*> Package::reachableParts() const
{
    QSet<const Part*> reached;
    std::vector<const Part*> waiting{m_root.get()};
    while (!waiting.empty()) {
        const Part* from = waiting.back();
        waiting.pop_back();
        for (const Relationship& relationship : from->m_relationships) {
            const Part* to = from->targetOf(relationship);
            if (!to || reached.contains(to))
                continue;
            reached.insert(to);
            waiting.push_back(to);
        }
    }
    return reached;
}

Part* partHolding(pugi::xml_node node)
{
    for (const Package* package : openPackages())
        if (Part* part = package->partOf(node))
            return part;
    return nullptr;
}

// A name that isn't found gives a null node, whose children are null as well, so the answer is
// simply null if any step is missing.
pugi::xml_node descend(pugi::xml_node node, std::initializer_list<const char*> names)
{
    for (const char* name : names)
        node = node.child(name);
    return node;
}

} // namespace package
