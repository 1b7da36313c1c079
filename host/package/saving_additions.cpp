/*
 * Puts into a package what just a saved file holds, and takes it out again. The constructor
 * changes the parts through a journal of its own: it drops unused relationships, then writes tags,
 * lists of controls and the thumbnail, and leaves out macros if the kind asks for it. Saving has
 * to happen while the object lives, because the destructor undoes the journal and cuts the list of
 * parts back to its former length.
 */
#include "host/package/saving_additions.h"

#include "host/addons/mediacover.h"
#include "host/package/controls.h"

#include <algorithm>
#include <cstring>

namespace package
{

namespace
{

// Relationships of these kinds serve an element that names them. Others, such as a slide's layout, just exist.
bool servesAnElement(const Relationship& relationship)
{
    static const QStringList kinds{
        "image",         "audio",   "video",   "media",       "hyperlink",     "chart",         "chartEx",
        "oleObject",     "package", "control", "diagramData", "diagramLayout", "diagramColors", "diagramQuickStyle",
        "diagramDrawing"};
    return kinds.contains(relationship.type.mid(relationship.type.lastIndexOf('/') + 1));
}

void removeNamed(QSet<QString>& ids, pugi::xml_node top)
{
    const auto look = [&](pugi::xml_node node) {
        for (const pugi::xml_attribute attribute : node.attributes())
            if (*attribute.value() && std::strlen(attribute.value()) < 64)
                ids.remove(QString::fromUtf8(attribute.value()));
        // True ends the search in find_node early, once no id is left to look for.
        return ids.isEmpty();
    };
    // find_node visits the descendants but not top itself, so top is looked at first.
    if (!look(top))
        top.find_node(look);
}

// Where painting has put the parts of a cover goes with the cover. Undo doesn't know of it.
void leaveOutNotes(TagStore& tags)
{
    if (tags.indexOf(mediaCoverFlagTag) < 0)
        std::erase_if(tags.entries, [](const TagStore::Entry& tag) {
            return tag.name.startsWith(mediaCoverTagPrefix) && tag.name.endsWith(mediaCoverPlaceTagSuffix);
        });
}

} // namespace

SavingAdditions::SavingAdditions(Package& package, SaveKind kind)
    : m_package(package)
    , m_partCount(package.m_parts.size())
    , m_journal(package)
    , m_tags(m_journal)
{
    m_journal.keepAllBranches();
    try {
        add(kind);
    } catch (...) {
        takeBack(); // no destructor runs for an object that wasn't finished
        throw;
    }
}

SavingAdditions::~SavingAdditions()
{
    takeBack();
}

void SavingAdditions::takeBack()
{
    m_journal.undoTo(0);
    m_journal.dropRedo();
    m_package.m_parts.resize(m_partCount); // nobody can have seen them
}

void SavingAdditions::add(SaveKind kind)
{
    // A part at revision 0 is passed over, so relationships that nothing in it uses stay.
    for (Part* part : m_package.parts())
        if (part->m_revision != 0 && part->isXml())
            leaveOutUnused(*part);
    writeTags();
    // Comes after the tags, since writing them can change which parts are written anew.
    for (Part* part : m_package.parts())
        if (part->isWrittenAnew())
            listControls(m_journal, *part);
    if (!m_package.m_thumbnail.isNull())
        writeThumbnail();
    if (kind == SaveKind::Presentation && m_package.mainPart())
        leaveOutMacros(*m_package.mainPart());
}

void SavingAdditions::writeTags()
{
    for (const auto& tags : m_package.m_tags) {
        if (!tags->isChanged())
            continue;
        // Works on a copy, so the store in the package keeps its notes. The copy is asked again
        // whether it changed, as the notes may have been the whole difference.
        TagStore saved = *tags;
        leaveOutNotes(saved);
        Part* part = saved.isChanged() ? m_package.partOf(tags->m_owner) : nullptr;
        if (part && part->isInForce(tags->m_owner))
            m_tags.write(*part, tags->m_owner, saved);
    }
}

void SavingAdditions::writeThumbnail()
{
    static const QString relationship =
        QStringLiteral("http://schemas.openxmlformats.org/package/2006/relationships/metadata/thumbnail");
    Part& root = m_package.rootPart();
    if (Part* old = root.firstTarget(QStringLiteral("/thumbnail")))
        m_journal.removePart(*old);
    const QString name = m_package.freeName(QStringLiteral("/docProps/thumbnail%1.png"));
    m_journal.addRelationship(root, relationship,
                              m_journal.addPart(name, QStringLiteral("image/png"), m_package.m_thumbnail));
}

// Who deletes a picture or a film doesn't want to hand it on inside the file.
void SavingAdditions::leaveOutUnused(Part& part)
{
    // An attribute value equal to the id counts as a use, whatever the attribute is called. In a
    // slide with rId1 for the layout and rId2 for an image, rId2 alone is a candidate, and it goes
    // if no attribute holds it.
    QSet<QString> unused;
    for (const Relationship& relationship : part.relationships())
        if (servesAnElement(relationship))
            unused.insert(relationship.id);
    if (unused.isEmpty())
        return;
    removeNamed(unused, part.root());
    for (const Part* data : part.targets(QStringLiteral("/diagramData")))
        removeNamed(unused, data->root()); // names the diagram's ready drawing
    for (const QString& id : unused)
        m_journal.removeRelationship(part, id);
}

void SavingAdditions::leaveOutMacros(Part& presentation)
{
    // A copy, because removing a relationship changes the list that the loop would be walking.
    const std::vector<Relationship> all = presentation.relationships();
    for (const Relationship& each : all)
        if (each.type.endsWith(QLatin1String("/vbaProject")))
            m_journal.removeRelationship(presentation, each.id);
}

} // namespace package
