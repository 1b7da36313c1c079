/*
 * Records changes to a package as edits that can be played in both directions. A public method
 * checks its arguments, builds an edit with the state before and after, and passes it to make,
 * which drops what could be redone, appends the edit and plays it forward; undoTo and redoTo play
 * the same edits again. Nodes are never destroyed while an edit may need them: they move to a
 * parking element in the same tree, so the handles in other edits stay valid. Edits must be
 * replayed strictly in order, since each one relies on the exact state that its neighbours leave.
 */
#include "host/package/journal.h"

#include "host/package/child_order.h"
#include "host/package/namespaces.h"
#include "host/package/package_names.h"

#include <algorithm>
#include <cstring>
#include <variant>

namespace package
{

namespace
{

// Deleted nodes wait here, behind the document element, until nobody can bring them back.
constexpr char parkingName[] = "parked";

// The element is made when first needed and found again as the last child of the document. The
// comparison with the document element keeps a real root of the same name from being taken for it.
pugi::xml_node parking(pugi::xml_document& tree)
{
    pugi::xml_node last = tree.last_child();
    if (last != tree.document_element() && std::strcmp(last.name(), parkingName) == 0)
        return last;
    return tree.append_child(parkingName);
}

// XML has no place for the other control characters, and readers refuse a part that holds one.
std::string writable(std::string_view text)
{
    std::string result(text);
    result.erase(std::remove_if(result.begin(), result.end(),
                                [](char letter) {
                                    // Where char is signed, the bytes of a UTF-8 letter beyond
                                    // ASCII are negative and would count as control characters
                                    // without this cast.
                                    const auto code = static_cast<unsigned char>(letter);
                                    return code < 0x20 && letter != '\t' && letter != '\n' && letter != '\r';
                                }),
                 result.end());
    return result;
}

// For a missing attribute this is the number of attributes, so a new one goes to the end.
int placeOfAttribute(pugi::xml_node node, const char* name)
{
    int place = 0;
    for (pugi::xml_attribute attribute : node.attributes()) {
        if (std::strcmp(attribute.name(), name) == 0)
            break;
        ++place;
    }
    return place;
}

pugi::xml_attribute insertAttribute(pugi::xml_node node, const std::string& name, int place)
{
    if (place == 0)
        return node.prepend_attribute(name.c_str());
    pugi::xml_attribute before = node.first_attribute();
    // With place 2 among a, b and c, this stops at b and the new attribute becomes the third. A
    // place beyond the end stops at the last attribute.
    while (--place > 0 && before.next_attribute())
        before = before.next_attribute();
    return node.insert_attribute_after(name.c_str(), before);
}

bool isText(pugi::xml_node node)
{
    return node.type() == pugi::node_pcdata || node.type() == pugi::node_cdata;
}

bool isAlternateContent(pugi::xml_node node)
{
    return std::strcmp(node.name(), "mc:AlternateContent") == 0;
}

} // namespace

// --- the kinds of edits, each with what both directions need ---

struct AttributeEdit {
    pugi::xml_node node;
    std::string name;
    int place; // among the attributes: their order is restored too
    // No value means that the attribute is absent, which differs from one that is present but
    // empty.
    std::optional<std::string> before;
    std::optional<std::string> after;
};

struct NameEdit {
    pugi::xml_node node;
    std::string before;
    std::string after;
};

struct TextEdit {
    pugi::xml_node node; // the piece of text itself
    std::string before;
    std::string after;
};

struct PlaceEdit {
    struct Place {
        pugi::xml_node parent; // null: parked
        // Null together with a parent means the last place among its children.
        pugi::xml_node next;
    };
    pugi::xml_node node;
    Place before;
    Place after;
};

struct PartEdit {
    // A removal is the same edit with false here: undoing it does what redoing an addition does.
    bool added;
};

struct BytesEdit {
    QByteArray other; // those that aren't in force
    // Belongs to the bytes above and changes sides together with them.
    bool unpacked;
};

struct RelationshipEdit {
    Relationship relationship;
    size_t place;
    bool added;
};

struct TagEdit {
    // Only pointed to, so the store must still exist whenever the edit is replayed.
    TagStore* tags;
    QString name;
    size_t place;
    std::optional<QString> before;
    std::optional<QString> after;
};

struct Journal::Edit {
    // Null for an edit of tags, which belongs to no part here.
    Part* part;
    qint64 revision; // that of the state which isn't in force
    std::variant<AttributeEdit, NameEdit, TextEdit, PlaceEdit, PartEdit, BytesEdit, RelationshipEdit, TagEdit> change;
};

namespace
{

// A move within one document keeps the node's handle valid, which a copy would not. The node must
// therefore already belong to this tree.
void put(PlaceEdit::Place place, pugi::xml_node node, pugi::xml_document& tree)
{
    if (!place.parent)
        parking(tree).append_move(node);
    else if (place.next)
        place.parent.insert_move_before(node, place.next);
    else
        place.parent.append_move(node);
}

void setTagValue(TagStore& tags, const QString& name, const std::optional<QString>& value, size_t place)
{
    const int index = tags.indexOf(name);
    auto& entries = tags.entries;
    if (!value) {
        // Without a value, every entry of that name goes, not only the one that indexOf finds.
        entries.erase(std::remove_if(entries.begin(), entries.end(),
                                     [&](const TagStore::Entry& entry) { return entry.name == name; }),
                      entries.end());
        return;
    }
    if (index >= 0)
        entries[index].value = *value;
    else
        entries.insert(entries.begin() + std::min(place, entries.size()), {name, *value});
}

} // namespace

int TagStore::indexOf(const QString& name) const
{
    // The search runs backwards, so the last of several entries with the same name counts. The
    // signed index lets the loop end below zero.
    for (int index = static_cast<int>(entries.size()) - 1; index >= 0; --index) {
        const QString& other = entries[index].name;
        if (other.size() == name.size() && other == name) // most names differ in length
            return index;
    }
    return -1;
}

bool TagStore::isChanged() const
{
    // Lengths and order count as well: the same tags in another order are a change.
    return !std::equal(
        entries.begin(), entries.end(), m_opened.begin(), m_opened.end(),
        [](const Entry& left, const Entry& right) { return left.name == right.name && left.value == right.value; });
}

Journal::Journal(Package& package)
    : m_package(package)
{
}

// Stands here because destroying the edits needs the complete Edit, which only this place defines.
Journal::~Journal() = default;

// --- making an edit ---

void Journal::countDown()
{
    // With 3, two edits pass and the third is refused; zero never refuses. The counter is then
    // back at zero, so later edits pass again.
    if (m_failAt > 0 && --m_failAt == 0)
        throw EditRefused{};
}

template<class Change>
void Journal::make(Part* part, Change change)
{
    // This comes first so that a refusal leaves both the edits and the tree of the part as they
    // were. The redo edits must go before the new one is appended, or it would land behind them
    // and the position would point to the wrong edit.
    countDown();
    dropRedo();
    // If the part has revision 4 and the new number is 9, playing the edit leaves 9 in the part
    // and 4 in the edit. Undo swaps them back, so the part shows 4 again.
    m_edits.push_back({part, ++m_package.m_revisions, std::move(change)});
    ++m_position;
    replay(m_edits.back(), true);
}

// Carries out one edit in one direction, with an overload for each kind. The other revision refers
// into the edit itself, so a swap also prepares it for the opposite direction.
struct Journal::Replay {
    Package& package;
    JournalListener* listener;
    Part* part;
    qint64& otherRevision;
    bool forward;

    void operator()(AttributeEdit& edit)
    {
        std::swap(part->m_revision, otherRevision);
        const auto& value = forward ? edit.after : edit.before;
        pugi::xml_attribute attribute = edit.node.attribute(edit.name.c_str());
        if (!value)
            edit.node.remove_attribute(attribute);
        else if (attribute)
            attribute.set_value(value->c_str());
        else
            insertAttribute(edit.node, edit.name, edit.place).set_value(value->c_str());
        tellChanged(edit.node);
    }

    void operator()(NameEdit& edit)
    {
        std::swap(part->m_revision, otherRevision);
        edit.node.set_name((forward ? edit.after : edit.before).c_str());
        tellChanged(edit.node);
    }

    void operator()(TextEdit& edit)
    {
        std::swap(part->m_revision, otherRevision);
        edit.node.set_value((forward ? edit.after : edit.before).c_str());
        // Listeners get elements only, so a change of text is reported for the element around it.
        tellChanged(edit.node.parent());
    }

    void operator()(PlaceEdit& edit)
    {
        std::swap(part->m_revision, otherRevision);
        const PlaceEdit::Place& from = forward ? edit.before : edit.after;
        const PlaceEdit::Place& to = forward ? edit.after : edit.before;
        const bool told = listener && !isText(edit.node);
        // Told before the move, while the listener can still see where the node stands. An
        // insertion is told after it, for the same reason.
        if (told && !to.parent)
            listener->nodeRemoved(*part, edit.node);
        put(to, edit.node, *part->m_tree);
        if (told && !from.parent)
            listener->nodeInserted(*part, edit.node);
        // Text that is taken away has no new parent, so the old one is named; text that arrives
        // names the new one.
        if (!told)
            tellChanged(to.parent ? to.parent : from.parent);
        else if (from.parent && to.parent)
            tellMoved(edit.node, from.parent, to.parent);
    }

    void operator()(PartEdit& edit)
    {
        // True for an addition that is undone and for a removal that is played forward. The part
        // itself stays in memory, only its name is given up.
        part->m_deleted = edit.added != forward;
        if (part->m_deleted) {
            package.m_byName.remove(nameKey(part->m_name));
            package.m_takenNumbers.clear();
        } else {
            package.m_byName.insert(nameKey(part->m_name), part);
        }
        tellPartChanged();
    }

    void operator()(BytesEdit& edit)
    {
        std::swap(part->m_revision, otherRevision);
        // A swap is its own inverse, so the direction doesn't matter: the edit always holds the
        // bytes that aren't in the part.
        std::swap(part->m_bytes, edit.other);
        std::swap(part->m_unpacked, edit.unpacked);
        tellPartChanged();
    }

    void operator()(RelationshipEdit& edit)
    {
        std::swap(part->m_relationshipsRevision, otherRevision);
        // The index fits without a search because replay in strict order restores the list exactly
        // as it was when the edit was made. Relationships have a revision of their own, apart from
        // that of the content.
        const auto place = part->m_relationships.begin() + edit.place;
        if (edit.added == forward)
            part->m_relationships.insert(place, edit.relationship);
        else
            part->m_relationships.erase(place);
        tellPartChanged();
    }

    void operator()(TagEdit& edit)
    {
        setTagValue(*edit.tags, edit.name, forward ? edit.after : edit.before, edit.place);
        if (listener)
            listener->tagsChanged(*edit.tags);
    }

private:
    void tellChanged(pugi::xml_node node) const
    {
        if (listener)
            listener->nodeChanged(*part, node);
    }

    void tellMoved(pugi::xml_node node, pugi::xml_node from, pugi::xml_node to) const
    {
        tellChanged(node);
        tellChanged(from);
        // A move within one parent reports that parent once.
        if (to != from)
            tellChanged(to);
    }

    void tellPartChanged() const
    {
        if (listener)
            listener->partChanged(*part);
    }
};

void Journal::replay(Edit& edit, bool forward)
{
    std::visit(Replay{m_package, m_listener, edit.part, edit.revision, forward}, edit.change);
}

// The gate for edits of nodes. It may itself make edits, by parking other branches, so callers
// must read parents and siblings for their own edit only afterwards.
Part& Journal::editable(pugi::xml_node node)
{
    Part* part = m_package.partOf(node);
    if (!part || part->m_deleted)
        throw EditRefused{};
    const pugi::xml_node root = part->root();
    pugi::xml_node top = node;
    bool hasBranches = false;
    // From a parked node the way up leads past the root to the document and then to null, so a
    // deleted node is refused below.
    while (top && top != root) {
        top = top.parent();
        hasBranches = hasBranches || isAlternateContent(top);
    }
    if (!top)
        throw EditRefused{};
    if (hasBranches && !m_keepBranches)
        keepOnlyBranchOf(node);
    return *part;
}

// The format keeps a second version of some things for readers that know less. Once one is edited, the other
// would show an old state.
void Journal::keepOnlyBranchOf(pugi::xml_node node)
{
    // The branch is the ancestor, or the node itself, that lies directly in the alternate content.
    // Without one there is nothing to choose.
    pugi::xml_node branch = node;
    while (branch && !isAlternateContent(branch.parent()))
        branch = branch.parent();
    if (!branch)
        return;
    const pugi::xml_node content = branch.parent();
    // Alternate contents may be nested; the outer ones are settled first.
    keepOnlyBranchOf(content);
    Part& part = *m_package.partOf(node);
    for (pugi::xml_node other = content.first_child(); other;) {
        // Read before the edit, since a parked node has other siblings. It is also the place to
        // return to: with an edit in B of A, B and C, A is parked before B and C at the end, and
        // undo brings back C, then A.
        const pugi::xml_node next = other.next_sibling();
        if (other != branch)
            make(&part, PlaceEdit{other, {content, next}, {}});
        other = next;
    }
    if (std::strcmp(branch.name(), "mc:Fallback") != 0)
        return;
    // A fallback can't stand alone: it becomes the choice that every reader can make.
    make(&part, NameEdit{branch, branch.name(), "mc:Choice"});
    // A choice has to name what it requires. The missing old value makes undo remove the attribute
    // again.
    make(&part, AttributeEdit{branch, "Requires", 0, std::nullopt, "p"});
}

// --- edits of a node ---

void Journal::setAttribute(pugi::xml_node node, const char* name, std::string_view value)
{
    const std::string text = writable(value);
    const pugi::xml_attribute attribute = node.attribute(name);
    // Setting an empty value on a missing attribute is still an edit. An equal value returns
    // before editable, so it doesn't cost the other branches or the redo edits.
    if (attribute && text == attribute.value())
        return;
    Part& part = editable(node);
    make(&part, AttributeEdit{node, name, placeOfAttribute(node, name),
                              attribute ? std::optional<std::string>(attribute.value()) : std::nullopt, text});
}

void Journal::setAttribute(pugi::xml_node node, const char* name, long long value)
{
    setAttribute(node, name, std::string_view(std::to_string(value)));
}

void Journal::removeAttribute(pugi::xml_node node, const char* name)
{
    const pugi::xml_attribute attribute = node.attribute(name);
    if (!attribute)
        return;
    Part& part = editable(node);
    make(&part, AttributeEdit{node, name, placeOfAttribute(node, name), attribute.value(), std::nullopt});
}

void Journal::setText(pugi::xml_node node, std::string_view text)
{
    const std::string value = writable(text);
    std::string present;
    pugi::xml_node first;
    // An element may hold several pieces of text with other nodes between them. Their joined value
    // decides whether anything changes.
    for (pugi::xml_node child : node.children()) {
        if (!isText(child))
            continue;
        present += child.value();
        if (!first)
            first = child;
    }
    if (present == value)
        return;
    Part& part = editable(node);
    // All pieces but the first are parked. Setting "x" where "ab" and "cd" surround an element
    // leaves "x" in front of it. If there is no first piece, the loop doesn't run.
    for (pugi::xml_node child = first.next_sibling(); child;) {
        const pugi::xml_node next = child.next_sibling();
        if (isText(child))
            make(&part, PlaceEdit{child, {node, next}, {}});
        child = next;
    }
    if (value.empty()) {
        // The first piece exists here: the old text differs from an empty one, so something must
        // have held it.
        make(&part, PlaceEdit{first, {node, first.next_sibling()}, {}});
        return;
    }
    if (first) {
        make(&part, TextEdit{first, first.value(), value});
        return;
    }
    first = prepare(part, pugi::node_pcdata);
    first.set_value(value.c_str());
    // The new piece goes from the parking place to the end of the element, and undo parks it
    // again.
    make(&part, PlaceEdit{first, {}, {node, {}}});
}

void Journal::rename(pugi::xml_node node, const char* name)
{
    if (std::strcmp(node.name(), name) == 0)
        return;
    Part& part = editable(node);
    make(&part, NameEdit{node, node.name(), name});
}

// --- edits of the structure ---

// New nodes begin where deleted ones wait; one edit then puts them in place.
pugi::xml_node Journal::prepare(Part& part, pugi::xml_node_type type)
{
    // No edit knows this node yet, so undo can't touch it until it is put in place.
    const pugi::xml_node node = parking(*part.m_tree).append_child(type);
    if (!node)
        throw EditRefused{};
    return node;
}

pugi::xml_node Journal::prepare(Part& part, pugi::xml_node source)
{
    // A deep copy, whose source may lie in another document; moving works only within one tree.
    const pugi::xml_node copy = parking(*part.m_tree).append_copy(source);
    if (!copy)
        throw EditRefused{};
    return copy;
}

void Journal::place(Part& part, pugi::xml_node node, pugi::xml_node parent, pugi::xml_node before)
{
    make(&part, PlaceEdit{node, {}, {parent, before}});
}

pugi::xml_node Journal::insert(pugi::xml_node parent, const char* name, pugi::xml_node before)
{
    Part& part = editable(parent);
    // Checked after editable, which may just have parked that sibling.
    if (before && before.parent() != parent)
        throw EditRefused{};
    pugi::xml_node node = prepare(part, pugi::node_element);
    // Named before it is placed, so a listener already sees the finished name.
    node.set_name(name);
    place(part, node, parent, before);
    return node;
}

pugi::xml_node Journal::ensure(pugi::xml_node parent, const char* name)
{
    if (const pugi::xml_node present = parent.child(name))
        return present;
    // What is wanted may exist only inside the branch that is read; adding it beside that would
    // make a second one.
    for (const pugi::xml_node content : parent.children("mc:AlternateContent"))
        if (const pugi::xml_node present = readBranch(content).child(name))
            return present;
    return insertOrdered(parent, name);
}

pugi::xml_node Journal::insertOrdered(pugi::xml_node parent, const char* name)
{
    return insert(parent, name, placeOf(parent, name));
}

void Journal::remove(pugi::xml_node node)
{
    Part& part = editable(node);
    // Every part keeps its root: without it, editable would have nothing to climb to.
    if (node == part.root())
        throw EditRefused{};
    make(&part, PlaceEdit{node, {node.parent(), node.next_sibling()}, {}});
}

void Journal::removeChildren(pugi::xml_node parent, std::initializer_list<const char*> names)
{
    for (pugi::xml_node child = parent.first_child(); child;) {
        // Read first, because after the removal the child's next sibling would be one in the
        // parking place.
        const pugi::xml_node next = child.next_sibling();
        if (std::any_of(names.begin(), names.end(),
                        [&](const char* name) { return std::strcmp(child.name(), name) == 0; }))
            remove(child);
        child = next;
    }
}

void Journal::move(pugi::xml_node node, pugi::xml_node parent, pugi::xml_node before)
{
    // Moving a node before itself means leaving it where it is; the next line but one then finds
    // nothing to do.
    if (before == node)
        before = node.next_sibling();
    if (node.parent() == parent && node.next_sibling() == before)
        return;
    Part& part = editable(node);
    if (&editable(parent) != &part || node == part.root() || (before && before.parent() != parent))
        throw EditRefused{};
    // Climbs from the new parent to the top. Meeting the node on the way means that it would end
    // up inside itself.
    for (pugi::xml_node above = parent; above; above = above.parent())
        if (above == node)
            throw EditRefused{};
    make(&part, PlaceEdit{node, {node.parent(), node.next_sibling()}, {parent, before}});
}

// --- edits of parts ---

Part& Journal::addPart(const QString& name, const QString& contentType, std::string_view xml)
{
    auto tree = std::make_unique<pugi::xml_document>();
    // The flags keep comments and declarations, and also a text of spaces alone if it is the only
    // child, as in a run that holds a single blank. Text that can't be parsed is refused before a
    // part exists.
    if (!tree->load_buffer(xml.data(), xml.size(), pugi::parse_full | pugi::parse_ws_pcdata_single))
        throw EditRefused{};
    useOwnPrefixes(tree->document_element());
    return addTree(name, contentType, std::move(tree));
}

Part& Journal::addTree(const QString& name, const QString& contentType, std::unique_ptr<pugi::xml_document> tree)
{
    if (m_package.part(name))
        throw EditRefused{};
    Part& part = m_package.newPart(name, contentType);
    part.m_deleted = true; // until the edit adds it
    part.m_tree = std::move(tree);
    // The entry stays while the addition is undone, and goes only when free drops the tree.
    m_package.m_byTree.emplace(part.m_tree->internal_object(), &part);
    make(&part, PartEdit{true});
    return part;
}

Part& Journal::addPart(const QString& name, const QString& contentType, const QByteArray& bytes)
{
    if (m_package.part(name))
        throw EditRefused{};
    Part& part = m_package.newPart(name, contentType);
    part.m_deleted = true;
    part.m_bytes = bytes;
    part.m_unpacked = true;
    make(&part, PartEdit{true});
    return part;
}

void Journal::removePart(Part& part)
{
    if (part.m_deleted)
        return;
    // Relationships go first, each as an edit of its own, from the package's root and from every
    // part. Undo runs backwards, so the part is there again before anything points to it.
    removeRelationshipsTo(m_package.rootPart(), part);
    for (Part* from : m_package.parts())
        removeRelationshipsTo(*from, part);
    make(&part, PartEdit{false});
}

void Journal::setBytes(Part& part, const QByteArray& bytes)
{
    if (part.m_deleted || part.isXml())
        throw EditRefused{};
    // Null and empty byte arrays compare as equal, so the difference between them is checked
    // separately.
    if (part.bytes() == bytes && part.bytes().isNull() == bytes.isNull())
        return;
    make(&part, BytesEdit{bytes, true});
}

namespace
{

// A damaged file may name relationships that it doesn't have: what names them would show something else.
bool isNamedIn(const Part& part, const QString& id)
{
    const std::string wanted = id.toStdString();
    // Looks at attributes with the prefix r: only, whatever their local name.
    const auto namesIt = [&](pugi::xml_node node) {
        return bool(node.find_attribute([&](pugi::xml_attribute one) {
            return std::string_view(one.name()).starts_with("r:") && one.value() == wanted;
        }));
    };
    // The search covers descendants but not the root itself, hence the separate test.
    return namesIt(part.root()) || part.root().find_node(namesIt); // beside the root lies what was taken away
}

QString freeRelationshipId(const Part& part)
{
    // With three relationships the first try is rId4. Numbers that are taken, or that some node
    // already names, are passed over.
    for (size_t number = part.relationships().size() + 1;; ++number) {
        const QString id = QStringLiteral("rId%1").arg(number);
        if (!part.relationship(id) && !isNamedIn(part, id))
            return id;
    }
}

} // namespace

void Journal::appendRelationship(Part& from, const Relationship& relationship)
{
    make(&from, RelationshipEdit{relationship, from.m_relationships.size(), true});
}

QString Journal::addRelationship(Part& from, const QString& type, Part& to)
{
    // The same type to the same part gives the id that exists, without an edit, so several nodes
    // can share one relationship.
    for (const Relationship& each : from.m_relationships)
        if (each.type == type && from.targetOf(each) == &to)
            return each.id;
    if (from.m_deleted || to.m_deleted || &to.package() != &m_package)
        throw EditRefused{};
    const QString id = freeRelationshipId(from);
    appendRelationship(from, {id, type, to.name(), false});
    return id;
}

QString Journal::addExternalRelationship(Part& from, const QString& type, const QString& address)
{
    for (const Relationship& each : from.m_relationships)
        if (each.external && each.type == type && each.target == address)
            return each.id;
    if (from.m_deleted)
        throw EditRefused{};
    const QString id = freeRelationshipId(from);
    appendRelationship(from, {id, type, address, true});
    return id;
}

void Journal::removeRelationship(Part& from, const QString& id)
{
    // An unknown id does nothing. The edit takes a copy, because playing it erases the entry that
    // was found.
    if (const Relationship* found = from.relationship(id))
        make(&from, RelationshipEdit{*found, size_t(found - from.m_relationships.data()), false});
}

void Journal::removeRelationshipsTo(Part& from, const Part& to)
{
    // Backwards, so that an erased entry doesn't shift those still to be visited. The test comes
    // before the decrement, which keeps the unsigned index from wrapping: with three entries it
    // takes 2, 1 and 0.
    for (size_t place = from.m_relationships.size(); place-- > 0;) {
        const Relationship& relationship = from.m_relationships[place];
        if (from.targetOf(relationship) == &to)
            make(&from, RelationshipEdit{relationship, place, false});
    }
}

// --- tags ---

void Journal::setTags(TagStore& tags, const TagStore& wanted)
{
    // Loops over a copy, since setTag erases from the store itself. Tags in both stores keep their
    // place; new ones are added at the end.
    for (const TagStore::Entry& entry : std::vector(tags.entries))
        if (wanted.indexOf(entry.name) < 0)
            setTag(tags, entry.name, std::nullopt);
    for (const TagStore::Entry& entry : wanted.entries)
        setTag(tags, entry.name, entry.value);
}

void Journal::setTag(TagStore& tags, const QString& name, const std::optional<QString>& value)
{
    const int index = tags.indexOf(name);
    const std::optional<QString> present = index < 0 ? std::nullopt : std::optional<QString>(tags.entries[index].value);
    // A missing tag and one with an empty value differ, so setting an empty value on a missing tag
    // still adds it.
    if (present == value)
        return;
    const size_t place = index < 0 ? tags.entries.size() : index;
    if (m_recordTags) {
        make(nullptr, TagEdit{&tags, name, place, present, value});
        return;
    }
    // Without recording, the change applies at once and can't be undone here, and the redo edits
    // stay. The countdown and the listener work as they do for a recorded edit.
    countDown();
    setTagValue(tags, name, value, place);
    if (m_listener)
        m_listener->tagsChanged(tags);
}

// --- replay ---

Journal::Position Journal::end() const
{
    // Positions count from the first edit ever made, including those dropped at the front. With 10
    // dropped and 5 kept, the end is 15, and the edit at index 0 leads from position 10 to 11.
    return m_first + static_cast<Position>(m_edits.size());
}

void Journal::undoTo(Position position)
{
    // Going from 13 to 11 with 10 dropped undoes index 2, then index 1. Nothing before the first
    // kept edit can be reached.
    while (m_position > std::max(position, m_first)) {
        --m_position;
        replay(m_edits[m_position - m_first], false);
    }
}

void Journal::redoTo(Position position)
{
    while (m_position < std::min(position, end())) {
        ++m_position;
        // The position has already moved on, so the edit that leads to it is one index lower.
        replay(m_edits[m_position - 1 - m_first], true);
    }
}

// What only this edit could bring back goes: nodes and parts that it made (undone) or removed (not undone).
void Journal::free(Edit& edit, bool undone)
{
    if (const auto* change = std::get_if<PlaceEdit>(&edit.change)) {
        // Asks for the place that is now in force. If it has a parent, the node is in use and
        // stays; only a parked one is destroyed.
        if ((undone ? change->before : change->after).parent)
            return;
        // Told while the node still exists, as its handle is invalid after the removal below.
        if (m_listener && !isText(change->node))
            m_listener->nodeDropped(*edit.part, change->node);
        m_package.forgetTags(change->node);
        change->node.parent().remove_child(change->node);
        return;
    }
    const auto* change = std::get_if<PartEdit>(&edit.change);
    if (!change || change->added != undone)
        return;
    Part& part = *edit.part;
    if (part.m_tree) {
        if (m_listener)
            m_listener->nodeDropped(part, part.root());
        m_package.forgetTags(*part.m_tree);
        // The key comes from the tree, so the entry must go before the tree does.
        m_package.m_byTree.erase(part.m_tree->internal_object());
        part.m_tree.reset();
    }
    // The part object remains, only emptied.
    part.m_bytes.clear();
    part.m_relationships.clear();
}

void Journal::dropRedo()
{
    // Ends with the position at the end of the edits, which make relies on when it appends.
    while (end() > m_position) {
        free(m_edits.back(), true);
        m_edits.pop_back();
    }
}

void Journal::setRedoAside()
{
    // Nothing is freed here, so the nodes stay parked. Taking from the back and adding to the
    // front keeps the order: 5, 6 and 7 are taken as 7, 6, 5 and lie aside as 5, 6, 7.
    for (; end() > m_position; m_edits.pop_back())
        m_aside.push_front(std::move(m_edits.back()));
}

void Journal::takeRedoBack()
{
    // Edits undone since then go first. Those put aside fit only the state they were taken from,
    // so the caller must be back at that position.
    dropRedo();
    for (; !m_aside.empty(); m_aside.pop_front())
        m_edits.push_back(std::move(m_aside.front()));
}

void Journal::dropRedoAside()
{
    // Unlike taking them back, this frees what only these edits could have restored.
    for (; !m_aside.empty(); m_aside.pop_back())
        free(m_aside.back(), true);
}

void Journal::dropUndoBefore(Position position)
{
    // Undone edits are never reached, as the limit is the present position. Raising the first
    // position with each dropped edit keeps positions that callers hold valid.
    while (m_first < std::min(position, m_position)) {
        free(m_edits.front(), false);
        m_edits.pop_front();
        ++m_first;
    }
}

} // namespace package
