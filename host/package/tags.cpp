#include "host/package/tags.h"

#include <cstring>

namespace package
{

namespace
{

constexpr char tagsType[] = "http://schemas.openxmlformats.org/officeDocument/2006/relationships/tags";
constexpr char tagsContentType[] = "application/vnd.openxmlformats-officedocument.presentationml.tags+xml";
constexpr char emptyTags[] = "<p:tagLst xmlns:p=\"http://schemas.openxmlformats.org/presentationml/2006/main\"/>";

// Where the owner keeps its custom data.
pugi::xml_node holderOf(pugi::xml_node owner)
{
    if (const pugi::xml_node page = owner.child("p:cSld"))
        return page;
    if (std::strcmp(owner.name(), "p:presentation") == 0)
        return owner;
    return owner.first_child().child("p:nvPr"); // p:nvSpPr, p:nvPicPr ...
}

QString idOf(pugi::xml_node entry)
{
    return QString::fromUtf8(entry.attribute("r:id").value());
}

int countUses(const Part& part, const char* id)
{
    int count = 0;
    part.root().find_node([&](pugi::xml_node node) {
        count += std::strcmp(node.name(), "p:tags") == 0 && std::strcmp(node.attribute("r:id").value(), id) == 0;
        return false;
    });
    return count;
}

int countOwners(const Part& tags)
{
    int count = 0;
    for (const Part* part : tags.package().parts())
        for (const Relationship& relationship : part->relationships())
            count += part->targetOf(relationship) == &tags;
    return count;
}

} // namespace

std::vector<TagStore::Entry> readTags(const Part& part, pugi::xml_node owner)
{
    TagStore tags;
    const pugi::xml_node entry = descend(holderOf(owner), {"p:custDataLst", "p:tags"});
    const Part* list = part.target(idOf(entry));
    if (!list)
        return {};
    for (const pugi::xml_node tag : list->root().children("p:tag")) {
        const QString name = QString::fromUtf8(tag.attribute("name").value());
        const QString value = QString::fromUtf8(tag.attribute("val").value());
        // A file may repeat a name: the last value wins.
        const int index = tags.indexOf(name);
        if (index < 0)
            tags.entries.push_back({name, value});
        else
            tags.entries[index].value = value;
    }
    return tags.entries;
}

void writeTags(Journal& journal, Part& part, pugi::xml_node owner, const TagStore& tags)
{
    const pugi::xml_node holder = holderOf(owner);
    if (!holder)
        return;
    pugi::xml_node entry = descend(holder, {"p:custDataLst", "p:tags"});
    Part* list = part.target(idOf(entry));
    // Copies of a shape may share one part in the file.
    const bool isShared = list && (countUses(part, entry.attribute("r:id").value()) > 1 || countOwners(*list) > 1);

    if (tags.entries.empty()) {
        if (!entry)
            return;
        const pugi::xml_node all = entry.parent();
        if (!isShared)
            journal.removeRelationship(part, idOf(entry));
        journal.remove(entry);
        if (!all.first_child())
            journal.remove(all);
        return;
    }

    if (!list || isShared)
        list = &journal.addPart(part.package().freeName(QStringLiteral("/ppt/tags/tag%1.xml")),
                                QString::fromLatin1(tagsContentType), std::string_view(emptyTags));
    else
        journal.removeChildren(list->root(), {"p:tag"});
    for (const TagStore::Entry& tag : tags.entries) {
        const pugi::xml_node node = journal.insertOrdered(list->root(), "p:tag");
        journal.setAttribute(node, "name", tag.name.toStdString());
        journal.setAttribute(node, "val", tag.value.toStdString());
    }
    if (!entry)
        entry = journal.ensure(journal.ensure(holder, "p:custDataLst"), "p:tags");
    journal.setAttribute(entry, "r:id",
                         journal.addRelationship(part, QString::fromLatin1(tagsType), *list).toStdString());
}

} // namespace package
