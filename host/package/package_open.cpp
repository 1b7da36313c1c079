// Opening: everything that a file from outside could do to us is checked here, before anyone sees the package.
#include "host/package/archive.h"
#include "host/package/content_types.h"
#include "host/package/encryption.h"
#include "host/package/namespaces.h"
#include "host/package/package.h"
#include "host/package/package_names.h"

#include <QFile>

#include <algorithm>
#include <cstring>
#include <limits>
#include <string_view>

namespace package
{

namespace
{

constexpr quint64 maxXmlPart = quint64(128) << 20;
constexpr quint64 maxXml = quint64(512) << 20;
constexpr qint64 maxTags = 20'000'000;
constexpr int maxDepth = 256;
constexpr int maxNamespaces = 1000;
constexpr int maxGroupDepth = 64;
constexpr int maxTableSide = 1000;

constexpr unsigned parseOptions = pugi::parse_full | pugi::parse_ws_pcdata_single;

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

bool isTooDeep(pugi::xml_node parent, int levelsLeft = maxDepth)
{
    for (pugi::xml_node child = parent.first_child(); child; child = child.next_sibling())
        if (child.type() == pugi::node_element && (levelsLeft == 0 || isTooDeep(child, levelsLeft - 1)))
            return true;
    return false;
}

// No more than the text says, and no fewer: the word may also stand in a sentence.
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
        if (isGroup || name == "mc:AlternateContent" || name == "mc:Choice" || name == "mc:Fallback")
            if (const char* fault = faultOfShapes(node, groupDepth + isGroup))
                return fault;
    }
    return nullptr;
}

// Null when the pages are made as the model above needs them. Many may share one layout: each is looked at once.
const char* faultOfPages(const std::vector<Part*>& pages, const char* madeFrom, const char* missing,
                         QSet<const Part*>& known)
{
    for (const Part* page : pages) {
        if (known.contains(page))
            continue;
        known.insert(page);
        if (madeFrom && !page->firstTarget(QString::fromLatin1(madeFrom)))
            return missing;
        if (const char* fault = faultOfShapes(descend(page->root(), {"p:cSld", "p:spTree"}), 0))
            return fault;
    }
    return nullptr;
}

const char* faultOfModel(const Package& package)
{
    const Part* presentation = package.mainPart();
    if (!presentation || std::strcmp(presentation->root().name(), "p:presentation") != 0)
        return "The file is no presentation.";
    if (presentation->relationships().empty() && presentation->root().child("p:sldIdLst").first_child())
        return "The file is damaged: its slides can't be found.";

    const std::vector<Part*> masters = presentation->targets(QStringLiteral("/slideMaster"));
    const std::vector<Part*> slides = presentation->targets(QStringLiteral("/slide"));
    QSet<const Part*> known;
    if (const char* fault = faultOfPages(slides, "/slideLayout", "The file holds a slide without a layout.", known))
        return fault;
    if (const char* fault = faultOfPages(masters, nullptr, nullptr, known))
        return fault;
    for (const std::vector<Part*>& pages : {masters, slides})
        for (const Part* page : pages)
            if (const char* fault = faultOfPages(page->targets(QStringLiteral("/slideLayout")), "/slideMaster",
                                                 "The file holds a layout without a master.", known))
                return fault;
    return nullptr;
}

} // namespace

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
        if (!m_package.m_archive || !readContentTypes() || !readParts() || !readRelationships())
            return false;
        if (const char* fault = faultOfModel(m_package))
            return refuse(fault);
        markLooseParts();
        return true;
    }

private:
    const std::vector<Archive::Entry>& entries() const { return m_package.m_archive->entries(); }

    bool refuse(const QString& text)
    {
        m_why = {E_FAIL, text};
        return false;
    }
    bool refuse(const char* text) { return refuse(QString::fromLatin1(text)); }

    enum class Read { Done, Malformed, Refused };

    Read readXml(qint64 index, pugi::xml_document& tree)
    {
        const quint64 size = entries()[index].size;
        m_xmlSize += size;
        if (size > maxXmlPart || m_xmlSize > maxXml) {
            refuse("The file is too large when unpacked.");
            return Read::Refused;
        }
        char* buffer = static_cast<char*>(pugi::get_memory_allocation_function()(size + 1));
        if (!buffer) {
            refuse("There is not enough memory to open the file.");
            return Read::Refused;
        }
        if (!m_package.m_archive->read(index, buffer)) {
            pugi::get_memory_deallocation_function()(buffer);
            refuse(QStringLiteral("The file is damaged: %1 can't be read.").arg(entries()[index].name));
            return Read::Refused;
        }
        m_tags += std::count(buffer, buffer + size, '<');
        if (m_tags > maxTags) {
            pugi::get_memory_deallocation_function()(buffer);
            refuse("The file is too large when unpacked.");
            return Read::Refused;
        }
        m_declarations = countDeclarations({buffer, size_t(size)});
        const pugi::xml_parse_result result = tree.load_buffer_inplace_own(buffer, size, parseOptions);
        for (pugi::xml_node node : tree.children())
            if (node.type() == pugi::node_doctype) {
                refuse("The file holds a document type declaration.");
                return Read::Refused;
            }
        if (!result) {
            refuse(QStringLiteral("The file is damaged: %1 can't be read.").arg(entries()[index].name));
            return Read::Malformed;
        }
        if (isTooDeep(tree) || ((m_declarations == 0 || m_declarations > maxNamespaces) && declaresTooMuch(tree))) {
            refuse("The file is nested too deeply.");
            return Read::Refused;
        }
        return Read::Done;
    }

    bool readContentTypes()
    {
        for (size_t index = 0; index < entries().size(); ++index)
            if (entries()[index].name.compare(QLatin1String("[Content_Types].xml"), Qt::CaseInsensitive) == 0)
                m_package.m_contentTypesIndex = index;
        if (m_package.m_contentTypesIndex < 0)
            return refuse("The file is no presentation.");
        if (readXml(m_package.m_contentTypesIndex, m_package.m_contentTypes) != Read::Done)
            return false;
        return true;
    }

    bool readParts()
    {
        const ContentTypes types(m_package.m_contentTypes.document_element());
        for (size_t index = 0; index < entries().size(); ++index) {
            const QString name = '/' + entries()[index].name;
            if (qint64(index) == m_package.m_contentTypesIndex || name.endsWith('/'))
                continue;
            if (name.endsWith(QLatin1String(".rels"), Qt::CaseInsensitive) &&
                name.contains(QLatin1String("/_rels/"), Qt::CaseInsensitive)) {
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
        auto tree = std::make_unique<pugi::xml_document>();
        const Read read = readXml(part.m_archiveIndex, *tree);
        // Data of other programs, of no known form: it is only carried along.
        if (read == Read::Malformed && part.contentType() == QLatin1String("application/xml"))
            return true;
        if (read != Read::Done)
            return false;
        m_package.m_strict |= useOwnPrefixes(tree->document_element(), m_declarations);
        part.m_tree = std::move(tree);
        m_package.m_byTree.emplace(part.m_tree->internal_object(), &part);
        return true;
    }

    bool readRelationships()
    {
        if (!readRelationshipsOf(*m_package.m_root))
            return false;
        return std::all_of(m_package.m_parts.begin(), m_package.m_parts.end(),
                           [&](const auto& part) { return readRelationshipsOf(*part); });
    }

    bool readRelationshipsOf(Part& part)
    {
        part.m_relationshipsIndex = m_relationships.value(nameKey(relationshipsName(part.name())), -1);
        if (part.m_relationshipsIndex < 0)
            return true;
        pugi::xml_document tree;
        if (readXml(part.m_relationshipsIndex, tree) != Read::Done)
            return false;
        for (pugi::xml_node node : tree.document_element().children()) {
            if (node.type() != pugi::node_element)
                continue;
            Relationship relationship{textOf(node, "Id"), transitionalAddress(textOf(node, "Type")),
                                      textOf(node, "Target"), textOf(node, "TargetMode") == QLatin1String("External")};
            if (!relationship.external) {
                const std::optional<QString> name = resolveTarget(part.name(), relationship.target);
                if (!name)
                    return refuse("The file refers to something outside itself.");
                if (const Part* target = m_package.part(*name))
                    relationship.target = target->name();
            }
            part.m_relationships.push_back(std::move(relationship));
        }
        return true;
    }

    void markLooseParts()
    {
        const QSet<const Part*> reached = m_package.reachableParts();
        for (const auto& part : m_package.m_parts)
            part->m_wasLoose = !reached.contains(part.get());
    }

    Package& m_package;
    OpenFailure& m_why;
    QHash<QString, qint64> m_relationships; // archive index by name
    quint64 m_xmlSize = 0;
    qint64 m_tags = 0;
    int m_declarations = 0; // in the part that was read last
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
        return fail(QStringLiteral("The file can't be read: %1").arg(file.errorString()));
    constexpr qint64 maxFile = std::numeric_limits<int>::max() - 64;
    if (file.size() > maxFile)
        return fail(QStringLiteral("The file is too large."));
    QByteArray bytes = file.readAll();
    if (bytes.size() != file.size())
        return fail(QStringLiteral("The file can't be read: %1").arg(file.errorString()));
    file.close();
    return openOwn(std::move(bytes), password, why);
}

std::unique_ptr<Package> Package::open(const QByteArray& bytes, const QString& password, OpenFailure* why)
{
    // The caller's bytes may lie in memory that isn't ours: they need not outlive this call.
    QByteArray own = bytes;
    own.detach();
    return openOwn(std::move(own), password, why);
}

std::unique_ptr<Package> Package::openOwn(QByteArray bytes, const QString& password, OpenFailure* why)
{
    OpenFailure failure;
    OpenFailure& reason = why ? *why : failure;
    reason = {};
    if (isCompoundFile(bytes)) {
        bytes = decrypt(bytes, password, reason);
        if (bytes.isNull())
            return nullptr;
    }
    std::unique_ptr<Package> package(new Package);
    if (!PackageLoader(*package, reason).load(bytes))
        return nullptr;
    reason = {};
    return package;
}

} // namespace package
