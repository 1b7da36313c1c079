// Opening: everything that a file from outside could do to us is checked here, before anyone sees the package.
#include "host/package/archive.h"
#include "host/package/content_types.h"
#include "host/package/controls.h"
#include "host/package/encryption.h"
#include "host/package/namespaces.h"
#include "host/package/package.h"
#include "host/package/package_names.h"
#include "host/package/xmlreader.h"

#include <QCoreApplication>
#include <QFile>

#include <algorithm>
#include <cstring>
#include <limits>
#include <string_view>

namespace package
{

namespace
{

// Top-level shapes count as depth 0, so 64 groups may lie within each other and the 65th is
// refused.
constexpr int maxGroupDepth = 64;
constexpr int maxTableSide = 1000;

QString textOf(pugi::xml_node node, const char* name)
{
    return QString::fromUtf8(node.attribute(name).value());
}

// Pictures may be XML by their type; nobody edits them, and their rules are their reader's.
bool isXmlType(const QString& contentType)
{
    return contentType.endsWith(QLatin1String("xml"), Qt::CaseInsensitive) &&
           !contentType.startsWith(QLatin1String("image/"), Qt::CaseInsensitive);
}

// The cells of each row are counted as well as the grid, because a row can hold more cells than
// the grid declares. Exactly 1000 on a side still passes. A null table has no children and so is
// not too large.
bool isTableTooLarge(pugi::xml_node table)
{
    const auto count = [](pugi::xml_node parent, const char* name) {
        const auto children = parent.children(name);
        return std::distance(children.begin(), children.end());
    };
    if (count(table, "a:tr") > maxTableSide || count(table.child("a:tblGrid"), "a:gridCol") > maxTableSide)
        return true;
    const auto rows = table.children("a:tr");
    return std::any_of(rows.begin(), rows.end(), [&](pugi::xml_node row) { return count(row, "a:tc") > maxTableSide; });
}

// Null when the shapes keep to the limits that everything behind relies on.
const char* faultOfShapes(pugi::xml_node tree, int groupDepth)
{
    for (pugi::xml_node node : tree.children()) {
        const std::string_view name = node.name();
        if (name == "p:graphicFrame" && isTableTooLarge(descend(node, {"a:graphic", "a:graphicData", "a:tbl"})))
            return "The file holds a table that is too large.";
        const bool isGroup = name == "p:grpSp";
        if (isGroup && groupDepth == maxGroupDepth)
            return "The file holds groups within groups that are too deep.";
        // Both branches of alternate content are searched, since either may hold the groups and
        // tables that the limits are for. Only a group adds 1 to the depth; the wrappers around it
        // add nothing.
        if (isGroup || name == "mc:AlternateContent" || name == "mc:Choice" || name == "mc:Fallback")
            if (const char* fault = faultOfShapes(node, groupDepth + isGroup))
                return fault;
    }
    return nullptr;
}

// What a page of one kind needs behind it.
struct Origin {
    const char* relationship;
    const char* element;
    const char* missing; // what to say without one
};

constexpr Origin layoutOfSlide = {"/slideLayout", "p:sldLayout", "The file holds a slide without a layout."};
constexpr Origin masterOfLayout = {"/slideMaster", "p:sldMaster", "The file holds a layout without a master."};

// Null when the pages are made as the model above needs them. Many may share one layout: each is looked at once.
const char* faultOfPages(const std::vector<Part*>& pages, const Origin* origin, QSet<const Part*>& known)
{
    for (const Part* page : pages) {
        if (known.contains(page))
            continue;
        // The set is shared by all calls for one package, so a layout reached from its master and
        // from twenty slides is examined once.
        known.insert(page);
        const Part* madeFrom = origin ? page->firstTarget(QString::fromLatin1(origin->relationship)) : nullptr;
        // A part without a tree has a null root, whose name is an empty text, so a picture in the
        // place of a layout fails here just as a missing one does.
        if (origin && (!madeFrom || std::strcmp(madeFrom->root().name(), origin->element) != 0))
            return origin->missing;
        if (const char* fault = faultOfShapes(descend(page->root(), {"p:cSld", "p:spTree"}), 0))
            return fault;
    }
    return nullptr;
}

// Known by what they are: the lists that name pages don't ask for the kind of the relationship.
std::vector<Part*> pagesBelow(const Part& part, const char* element)
{
    std::vector<Part*> pages;
    for (const Relationship& each : part.relationships())
        if (Part* page = part.targetOf(each); page && std::strcmp(page->root().name(), element) == 0)
            pages.push_back(page);
    return pages;
}

// Starts at the presentation and goes down: slides need a layout, layouts need a master, masters
// need nothing behind them. The first fault found is the one reported. It reads relationships and
// trees, so both must be complete before it runs.
const char* faultOfModel(const Package& package)
{
    const Part* presentation = package.mainPart();
    if (!presentation || std::strcmp(presentation->root().name(), "p:presentation") != 0)
        return "The file is no presentation.";
    // Without relationships both lists below would be empty and no check would fail: a file that
    // names slides would open as a presentation with none.
    if (presentation->relationships().empty() && presentation->root().child("p:sldIdLst").first_child())
        return "The file is damaged: its slides can't be found.";

    const std::vector<Part*> masters = pagesBelow(*presentation, "p:sldMaster");
    const std::vector<Part*> slides = pagesBelow(*presentation, "p:sld");
    QSet<const Part*> known;
    if (const char* fault = faultOfPages(slides, &layoutOfSlide, known))
        return fault;
    if (const char* fault = faultOfPages(masters, nullptr, known))
        return fault;
    // Layouts are gathered from both sides, because a slide may use one that no master lists and a
    // master may list one that no slide uses.
    for (const std::vector<Part*>& pages : {masters, slides})
        for (const Part* page : pages)
            if (const char* fault = faultOfPages(pagesBelow(*page, "p:sldLayout"), &masterOfLayout, known))
                return fault;
    return nullptr;
}

} // namespace

// Fills one empty package from the bytes of an archive, and serves for a single load. Relationship
// entries are set aside by name while the parts are read, then taken out one by one as their parts
// claim them; what remains at the end belongs to nobody. Each step that fails leaves its reason in
// m_why and returns false.
class PackageLoader
{
public:
    PackageLoader(Package& package, OpenFailure& why)
        : m_package(package)
        , m_why(why)
    {
    }

    bool load(const QByteArray& bytes)
    {
        m_package.m_archive = Archive::open(bytes, m_why);
        // The order matters: the content types decide which parts are parsed as XML, and the
        // targets of relationships can only be matched once all parts are entered by name. The
        // first failure skips the rest.
        if (!m_package.m_archive || !readContentTypes() || !readParts() || !readRelationships())
            return false;
        if (const char* fault = faultOfModel(m_package))
            return refuse(fault);
        markLooseParts();
        for (const auto& part : m_package.m_parts)
            bringControlsAmongShapes(*part);
        return true;
    }

private:
    const std::vector<Archive::Entry>& entries() const { return m_package.m_archive->entries(); }

    bool refuse(const QString& text)
    {
        m_why = {E_FAIL, text};
        return false;
    }
    bool refuse(const char* text) { return refuse(QCoreApplication::translate("Package", text)); }

    bool readContentTypes()
    {
        for (size_t index = 0; index < entries().size(); ++index)
            if (entries()[index].name.compare(QLatin1String("[Content_Types].xml"), Qt::CaseInsensitive) == 0)
                m_package.m_contentTypesIndex = index;
        // The index is still -1 when no entry had the name, as with an ordinary archive that is no
        // package at all.
        if (m_package.m_contentTypesIndex < 0)
            return refuse("The file is no presentation.");
        const XmlEntry entry = m_reader.read(*m_package.m_archive, m_package.m_contentTypesIndex);
        if (entry.state != XmlEntry::State::Done)
            return refuse(entry.fault);
        m_package.m_contentTypes = std::move(*entry.tree);
        return true;
    }

    bool readParts()
    {
        const ContentTypes types(m_package.m_contentTypes.document_element());
        for (size_t index = 0; index < entries().size(); ++index) {
            // The archive's names have no leading slash, those of parts do: "ppt/presentation.xml"
            // becomes "/ppt/presentation.xml". Entries that end in a slash are folders and become
            // no part.
            const QString name = '/' + entries()[index].name;
            if (qint64(index) == m_package.m_contentTypesIndex || name.endsWith('/'))
                continue;
            if (name.endsWith(QLatin1String(".rels"), Qt::CaseInsensitive) &&
                name.contains(QLatin1String("/_rels/"), Qt::CaseInsensitive)) {
                // The place is kept under the same key that readRelationshipsOf asks for, so
                // differences in letter case or escapes don't part a file from its relationships.
                m_relationships.insert(nameKey(name), index);
                continue;
            }
            Part& part = m_package.newPart(name, types.typeOf(name));
            part.m_archiveIndex = index;
            m_package.m_byName.insert(nameKey(name), &part);
            if (isXmlType(part.contentType()) && !readTree(part))
                return false;
        }
        return true;
    }

    bool readTree(Part& part)
    {
        XmlEntry entry = m_reader.read(*m_package.m_archive, part.m_archiveIndex);
        // Data of other programs, of no known form: it is only carried along.
        if (entry.state == XmlEntry::State::Malformed && part.contentType() == QLatin1String("application/xml"))
            return true;
        if (entry.state != XmlEntry::State::Done)
            return refuse(entry.fault);
        // One part in the strict form is enough to mark the whole package; a later part can't take
        // the mark back.
        m_package.m_strict |= useOwnPrefixes(entry.tree->document_element(), entry.declarations);
        part.m_tree = std::move(entry.tree);
        // The key is the address of the document's own node. Moving the pointer above leaves the
        // document where it is, so the key holds for as long as the part keeps this tree.
        m_package.m_byTree.emplace(part.m_tree->internal_object(), &part);
        return true;
    }

    bool readRelationships()
    {
        // The root is owned apart from m_parts, so the loop over the parts would miss the
        // package's own relationships.
        if (!readRelationshipsOf(*m_package.m_root))
            return false;
        if (!std::all_of(m_package.m_parts.begin(), m_package.m_parts.end(),
                         [&](const auto& part) { return readRelationshipsOf(*part); }))
            return false;
        // Relationships of parts that are not there only take their name.
        for (const qint64 index : qAsConst(m_relationships)) {
            // Such an entry becomes a part of plain bytes: it is never parsed, so broken XML in it
            // doesn't stop the opening. Once entered, its name is no longer free for a new part.
            Part& part = m_package.newPart('/' + entries()[index].name,
                                           QStringLiteral("application/vnd.openxmlformats-package.relationships+xml"));
            part.m_archiveIndex = index;
            m_package.m_byName.insert(nameKey(part.name()), &part);
        }
        return true;
    }

    bool readRelationshipsOf(Part& part)
    {
        const auto found = m_relationships.find(nameKey(relationshipsName(part.name())));
        if (found == m_relationships.end())
            return true;
        part.m_relationshipsIndex = *found;
        // What is claimed leaves the hash, so that only entries without an owner are left for
        // readRelationships to turn into parts.
        m_relationships.erase(found);
        const XmlEntry entry = m_reader.read(*m_package.m_archive, part.m_relationshipsIndex);
        if (entry.state != XmlEntry::State::Done)
            return refuse(entry.fault);
        for (const pugi::xml_node node : entry.tree->document_element().children()) {
            if (node.type() != pugi::node_element)
                continue;
            // Types are held in their transitional form whatever the file used, so one set of
            // names serves for look-ups; the saver turns them back for a strict package.
            Relationship relationship{textOf(node, "Id"), transitionalAddress(textOf(node, "Type")),
                                      textOf(node, "Target"), textOf(node, "TargetMode") == QLatin1String("External")};
            // External targets stay as written and are not looked up. An internal one that climbs
            // above the root refuses the whole file, while one that leads to an absent part is let
            // through as dangling.
            if (!relationship.external && !resolve(part, relationship.target))
                return refuse("The file refers to something outside itself.");
            part.m_relationships.push_back(std::move(relationship));
        }
        return true;
    }

    // Many slides share a few layouts, so each way from a folder is walked once.
    bool resolve(const Part& from, QString& target)
    {
        // Only the folder of the asking part affects the result, so slide1.xml and slide2.xml in
        // "/ppt/slides/" share an entry for the same target. The line break keeps the folder and
        // the target apart in the key.
        const QString way = from.name().left(from.name().lastIndexOf('/') + 1) + QLatin1Char('\n') + target;
        auto known = m_ways.find(way);
        if (known == m_ways.end()) {
            const std::optional<QString> name = resolveTarget(from.name(), target);
            if (!name)
                return false;
            const Part* part = m_package.part(*name);
            // A part that is found gives its name as the archive spells it, which may differ from
            // the target in letter case; a dangling target keeps its text.
            known = m_ways.insert(way, part ? part->name() : target);
        }
        target = *known;
        return true;
    }

    // Must run after all relationships are read, or parts still to be linked would count as loose.
    // The saver keeps loose parts although nothing leads to them.
    void markLooseParts()
    {
        const QSet<const Part*> reached = m_package.reachableParts();
        for (const auto& part : m_package.m_parts)
            part->m_wasLoose = !reached.contains(part.get());
    }

    Package& m_package;
    OpenFailure& m_why;
    QHash<QString, QString> m_ways;         // folder and target as written → target
    QHash<QString, qint64> m_relationships; // places in the archive, by name
    XmlReader m_reader;
};

std::unique_ptr<Package> Package::open(const QString& path, const QString& password, OpenFailure* why)
{
    QFile file(path);
    const auto fail = [&](const QString& text) {
        if (why)
            *why = {E_FAIL, text};
        return nullptr;
    };
    if (!file.open(QIODevice::ReadOnly))
        return fail(QCoreApplication::translate("Package", "The file can't be read: %1").arg(file.errorString()));
    // QByteArray counts its bytes in an int, so the size is checked before anything is read into
    // memory.
    constexpr qint64 maxFile = std::numeric_limits<int>::max() - 64;
    if (file.size() > maxFile)
        return fail(QCoreApplication::translate("Package", "The file is too large."));
    QByteArray bytes = file.readAll();
    // A short read is a failure too; otherwise a cut-off file would be taken for a damaged
    // archive.
    if (bytes.size() != file.size())
        return fail(QCoreApplication::translate("Package", "The file can't be read: %1").arg(file.errorString()));
    file.close();
    return openOwn(std::move(bytes), password, why);
}

std::unique_ptr<Package> Package::open(const QByteArray& bytes, const QString& password, OpenFailure* why)
{
    // The caller's bytes may lie in memory that isn't ours: they need not outlive this call.
    QByteArray own = bytes;
    // Copying the array only shares its buffer; this makes the real copy that the package keeps
    // for its untouched parts.
    own.detach();
    return openOwn(std::move(own), password, why);
}

std::unique_ptr<Package> Package::openOwn(QByteArray bytes, const QString& password, OpenFailure* why)
{
    OpenFailure failure;
    // Callers may pass no place for the reason, but the loader and the decryption always get one
    // to write to.
    OpenFailure& reason = why ? *why : failure;
    reason = {};
    // An encrypted presentation lies inside a compound file instead of being an archive itself.
    // After decryption the bytes are the plain archive, and both kinds take the same way from
    // here.
    if (isCompoundFile(bytes)) {
        bytes = decrypt(bytes, password, reason);
        if (bytes.isNull())
            return nullptr;
    }
    std::unique_ptr<Package> package(new Package);
    if (!PackageLoader(*package, reason).load(bytes))
        return nullptr;
    // Success gives back S_OK and an empty text, whatever was noted on the way.
    reason = {};
    return package;
}

} // namespace package
