/*
 * Turns the zip bytes of a presentation into named parts, lets them be changed as XML trees and
 * packs them again. open() fills m_parts and lists the slides; root() parses a part at its first
 * use and keeps the tree, where edits gather until save() writes them. Parts hang together by
 * relations, which are themselves parts and are read anew for each question. Removing mostly means
 * cutting a relation, since save() writes what reachedParts() can still get to. Tags and pictures
 * are related to the current slide, m_slide.
 */
#include "service/package/slidefile.h"

#include "service/package/markup.h"

#include <QDir>
#include <QHash>
#include <QSet>

#include <zip.h>

#include <algorithm>
#include <functional>
#include <sstream>

namespace
{

// Holds for the stated sizes of the entries added up, and is tested before an entry's buffer is
// made: with three entries of 200 MB unpacking stops at the third.
constexpr zip_uint64_t unpackedLimit = 512 * 1024 * 1024;

const QString contentTypes = "[Content_Types].xml";
// Ends with a slash so that a type can follow. Without the slash it is the namespace of r:id,
// which setTags() declares on the slide.
const QString relationTypes = "http://schemas.openxmlformats.org/officeDocument/2006/relationships/";

using Archive = std::unique_ptr<zip_t, decltype(&zip_discard)>;

// Where a relation leads that is written in a part.
QString resolve(const QString& part, const QString& target)
{
    if (target.startsWith('/'))
        return QDir::cleanPath(target.mid(1));
    // From ppt/slides/slide1.xml, the target ../media/image1.png leads to ppt/media/image1.png.
    // For the package itself the part is empty and the path would start with a slash, which names
    // in m_parts don't have.
    return QDir::cleanPath(part.section('/', 0, -2) + '/' + target).remove(QRegExp("^/+"));
}

// One entry that can't be read whole makes the entire result empty, so a caller never gets half a
// package.
std::optional<std::map<QString, QByteArray>> unpack(const QByteArray& bytes)
{
    // The source borrows the bytes without copying or freeing them, so they must outlive the
    // archive, which ends with this function.
    zip_source_t* source = zip_source_buffer_create(bytes.constData(), bytes.size(), 0, nullptr);
    const Archive archive(zip_open_from_source(source, ZIP_RDONLY, nullptr), zip_discard);
    if (!archive) {
        // libzip takes over the source only when opening succeeds; after a failure it is still
        // ours to free.
        zip_source_free(source);
        return {};
    }
    std::map<QString, QByteArray> files;
    zip_uint64_t total = 0;
    for (zip_int64_t i = 0; i < zip_get_num_entries(archive.get(), 0); ++i) {
        zip_stat_t entry;
        if (zip_stat_index(archive.get(), i, 0, &entry) != 0 || (total += entry.size) > unpackedLimit)
            return {};
        QByteArray data(static_cast<int>(entry.size), '\0');
        zip_file_t* file = zip_fopen_index(archive.get(), i, 0);
        const bool whole = file && zip_fread(file, data.data(), entry.size) == static_cast<zip_int64_t>(entry.size);
        if (file)
            zip_fclose(file);
        if (!whole)
            return {};
        files[QString::fromUtf8(entry.name)] = data;
    }
    return files;
}

QByteArray pack(const std::map<QString, QByteArray>& files)
{
    zip_source_t* source = zip_source_buffer_create(nullptr, 0, 0, nullptr);
    // zip_close() gives up the archive's hold on the source. This second hold keeps the source
    // alive, so that the finished bytes can be read from it.
    zip_source_keep(source);
    zip_t* archive = zip_open_from_source(source, ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    for (const auto& [name, data] : files) {
        // The entry borrows the data, and libzip reads it no sooner than in zip_close(). The map
        // must stay unchanged until then.
        zip_source_t* entry = zip_source_buffer(archive, data.constData(), data.size(), 0);
        const zip_int64_t index = zip_file_add(archive, name.toUtf8().constData(), entry, ZIP_FL_ENC_UTF_8);
        // A fixed date, so that equal content gives equal files.
        zip_file_set_mtime(archive, index, 1704103200, 0);
        // The files don't leave this machine, and somebody waits for them.
        zip_set_file_compression(archive, index, ZIP_CM_STORE, 0);
    }
    QByteArray out;
    // The zip comes into being in zip_close(). If that fails, the result stays empty.
    if (zip_close(archive) == 0 && zip_source_open(source) == 0) {
        zip_stat_t size;
        zip_source_stat(source, &size);
        out.resize(static_cast<int>(size.size));
        zip_source_read(source, out.data(), size.size);
        zip_source_close(source);
    }
    zip_source_free(source);
    return out;
}

// Raw format adds no line breaks or indents, which could otherwise turn into text between
// elements.
QByteArray write(const pugi::xml_document& tree)
{
    std::ostringstream out;
    tree.save(out, "", pugi::format_raw, pugi::encoding_utf8);
    return QByteArray::fromStdString(out.str());
}

} // namespace

// Goes from the content types to the parts, from the package's relations to the presentation, and
// from there to the slides. The result is empty when the zip can't be read, the content types are
// missing, there is no slide, or a slide lacks its shape tree.
std::optional<SlideFile> SlideFile::open(const QByteArray& bytes)
{
    const auto files = unpack(bytes);
    if (!files || !files->count(contentTypes))
        return {};

    pugi::xml_document types;
    const QByteArray& text = files->at(contentTypes);
    types.load_buffer(text.constData(), text.size());
    // A type given for a part's name goes before one given for its ending. Names lose their
    // leading slash here to match those in the zip, and endings are compared in lower case.
    QMap<QString, QString> byName, byEnding;
    for (const pugi::xml_node node : types.document_element().children()) {
        const QString type = node.attribute("ContentType").value();
        if (node.attribute("PartName"))
            byName[QString(node.attribute("PartName").value()).mid(1)] = type;
        else
            byEnding[QString(node.attribute("Extension").value()).toLower()] = type;
    }

    SlideFile file;
    // The content types don't become a part, as save() writes them anew. Entries that end in a
    // slash are folders.
    for (const auto& [name, data] : *files)
        if (name != contentTypes && !name.endsWith('/'))
            file.m_parts[name] = {data, byName.value(name, byEnding.value(name.section('.', -1).toLower())), nullptr};
    const QString presentation = file.target("", "officeDocument");
    QHash<QString, QString> targets;
    for (const Relation& relation : file.relations(presentation))
        targets.insert(relation.id, relation.target);
    // The list in the presentation decides the order of the slides; the numbers in their file
    // names may differ from it.
    for (const pugi::xml_node entry : file.root(presentation).child("p:sldIdLst").children("p:sldId"))
        file.m_slides += targets.value(entry.attribute("r:id").value());
    // Also catches an entry whose relation is missing: its name is empty, so root() gives a null
    // node.
    for (const QString& slide : qAsConst(file.m_slides))
        if (!file.root(slide).child("p:cSld").child("p:spTree"))
            return {};
    if (file.m_slides.isEmpty())
        return {};
    file.select(0);
    return file;
}

QByteArray SlideFile::save() const
{
    std::map<QString, QByteArray> files;
    pugi::xml_document types;
    types.append_child(pugi::node_declaration).append_attribute("version") = "1.0";
    pugi::xml_node list = types.append_child("Types");
    list.append_attribute("xmlns") = "http://schemas.openxmlformats.org/package/2006/content-types";
    pugi::xml_node relations = list.append_child("Default");
    relations.append_attribute("Extension") = "rels";
    relations.append_attribute("ContentType") = "application/vnd.openxmlformats-package.relationships+xml";
    for (const auto& [name, part] : reachedParts()) {
        // A part that was never parsed goes out with its bytes untouched; a parsed one is written
        // from its tree, which may hold edits.
        files[name] = part.tree ? write(*part.tree) : part.bytes;
        // The default for the ending rels above covers these, so they need no entry of their own.
        if (name.endsWith(".rels"))
            continue;
        pugi::xml_node type = list.append_child("Override");
        type.append_attribute("PartName") = ('/' + name).toUtf8().constData();
        type.append_attribute("ContentType") = part.contentType.toUtf8().constData();
    }
    files[contentTypes] = write(types);
    return pack(files);
}

// Null for an unknown name. Meant for XML parts only: once a tree exists, save() writes it in
// place of the bytes. The node belongs to the tree kept in the part, so changes through it are
// changes to the file.
pugi::xml_node SlideFile::root(const QString& name) const
{
    const auto found = m_parts.find(name);
    if (found == m_parts.end())
        return {};
    Part& part = found->second;
    if (!part.tree) {
        part.tree = std::make_shared<pugi::xml_document>();
        part.tree->load_buffer(part.bytes.constData(), part.bytes.size(),
                               pugi::parse_default | pugi::parse_ws_pcdata_single | pugi::parse_declaration);
    }
    return part.tree->document_element();
}

// Gives the bytes as they were read or added. Edits made through root() don't show here, and a
// part made as a tree has none.
QByteArray SlideFile::bytes(const QString& part) const
{
    const auto found = m_parts.find(part);
    return found == m_parts.end() ? QByteArray() : found->second.bytes;
}

QSizeF SlideFile::size() const
{
    // Measured in EMU: 12192000 by 6858000 gives 960 by 540 points.
    const pugi::xml_node size = root(target("", "officeDocument")).child("p:sldSz");
    return QSizeF(size.attribute("cx").as_double(), size.attribute("cy").as_double()) / emuPerPoint;
}

int SlideFile::lastShapeId() const
{
    return lastIdIn(shapeTree());
}

// The owner must belong to the current slide, since its relation id is looked up there. Names come
// back in upper case, so ask for them that way; of two that differ only in case, the later wins.
QMap<QString, QString> SlideFile::tags(const pugi::xml_node& owner) const
{
    QMap<QString, QString> tags;
    if (const pugi::xml_node list = owner.child("p:custDataLst").child("p:tags"))
        for (const pugi::xml_node tag : root(targetOf(m_slide, list.attribute("r:id").value())).children())
            tags[QString(tag.attribute("name").value()).toUpper()] = QString::fromUtf8(tag.attribute("val").value());
    return tags;
}

// Replaces the whole set and writes it to a new part. The old part's relation stays until
// removeUnused() finds that nothing names it any more.
void SlideFile::setTags(pugi::xml_node owner, const QMap<QString, QString>& tags)
{
    pugi::xml_node data = owner.child("p:custDataLst");
    data.remove_child("p:tags");
    if (tags.isEmpty()) {
        // The list may also hold custom data of others, so it goes only when nothing is left in
        // it.
        if (!data.first_child())
            owner.remove_child(data);
        return;
    }
    auto tree = std::make_shared<pugi::xml_document>();
    pugi::xml_node list = tree->append_child("p:tagLst");
    set(list, "xmlns:p", "http://schemas.openxmlformats.org/presentationml/2006/main");
    for (auto it = tags.begin(); it != tags.end(); ++it) {
        const pugi::xml_node tag = list.append_child("p:tag");
        set(tag, "name", it.key());
        set(tag, "val", it.value());
    }
    const QString name = freeName("ppt/tags/tag.xml");
    m_parts[name] = {{}, "application/vnd.openxmlformats-officedocument.presentationml.tags+xml", tree};

    if (!data) {
        // The schema wants p:custDataLst ahead of p:controls and p:extLst, whichever of them comes
        // first.
        const pugi::xml_node behind = owner.child("p:controls") ? owner.child("p:controls") : owner.child("p:extLst");
        data = behind ? owner.insert_child_before("p:custDataLst", behind) : owner.append_child("p:custDataLst");
    }
    set(data.append_child("p:tags"), "r:id", relate(m_slide, "tags", name));
    set(root(m_slide), "xmlns:r", relationTypes.chopped(1));
}

// For ppt/slides/slide1.xml this gives ppt/slides/_rels/slide1.xml.rels, and for the empty name,
// which stands for the package, _rels/.rels.
QString SlideFile::relationsName(const QString& part)
{
    const QString folder = part.contains('/') ? part.section('/', 0, -2) + '/' : QString();
    return folder + "_rels/" + part.section('/', -1) + ".rels";
}

static Relation relationFrom(const QString& part, const pugi::xml_node& node)
{
    Relation relation;
    relation.id = node.attribute("Id").value();
    // Keeps the last piece of the type's address, such as image or slideLayout, which is what
    // callers compare with.
    relation.type = QString(node.attribute("Type").value()).section('/', -1);
    relation.external = QString(node.attribute("TargetMode").value()) == "External";
    const QString target = QString::fromUtf8(node.attribute("Target").value());
    // An external target is an address outside the package and stays as written.
    relation.target = relation.external ? target : resolve(part, target);
    return relation;
}

// The list is a copy, so callers may cut or add relations while they loop over it.
QList<Relation> SlideFile::relations(const QString& part) const
{
    QList<Relation> list;
    for (const pugi::xml_node node : root(relationsName(part)).children())
        list.append(relationFrom(part, node));
    return list;
}

// The first relation of that type wins; an empty name means there is none.
QString SlideFile::target(const QString& part, const QString& type) const
{
    for (const Relation& relation : relations(part))
        if (relation.type == type)
            return relation.target;
    return {};
}

QString SlideFile::targetOf(const QString& part, const QString& relationId) const
{
    for (const pugi::xml_node node : root(relationsName(part)).children())
        if (relationId == QString(node.attribute("Id").value())) // each shape may ask
            return relationFrom(part, node).target;
    return {};
}

// A second ppt/media/image.png becomes ppt/media/image_1.png. The name is not reserved: store the
// part before asking for another.
QString SlideFile::freeName(const QString& name) const
{
    const QString ending = '.' + name.section('.', -1);
    const QString stem = name.left(name.size() - ending.size());
    QString free = name;
    for (int i = 1; m_parts.count(free); ++i)
        free = stem + '_' + QString::number(i) + ending;
    return free;
}

// Copies a part together with everything its internal relations lead to. The map goes from names
// in the other file to names here; passing the same one for several slides makes them share their
// layouts and pictures instead of copying these again.
QString SlideFile::adopt(const SlideFile& other, const QString& part, QMap<QString, QString>& known)
{
    if (known.contains(part))
        return known[part];
    const auto source = other.m_parts.find(part);
    if (source == other.m_parts.end())
        return {};

    const QString name = freeName(part);
    // Noted before the relations are followed, because parts can point at each other, as a master
    // and its layouts do. Without this the recursion would not end.
    known[part] = name;
    Part copy = source->second;
    // Edits in the other file live in its tree, so they are written to bytes here. Dropping the
    // tree keeps the two files from sharing one.
    if (copy.tree) {
        copy.bytes = write(*copy.tree);
        copy.tree.reset();
    }
    m_parts[name] = copy;

    if (const pugi::xml_node list = other.root(other.relationsName(part))) {
        auto tree = std::make_shared<pugi::xml_document>();
        tree->append_copy(list);
        // A relation with a target mode, such as a link to a web page, is copied unchanged.
        for (pugi::xml_node node : tree->document_element().children())
            if (!node.attribute("TargetMode")) {
                const QString target = resolve(part, QString::fromUtf8(node.attribute("Target").value()));
                // Written from the root of the package, so it holds whatever folder the part is
                // in: ../media/image1.png may become /ppt/media/image1_1.png.
                node.attribute("Target") = ('/' + adopt(other, target, known)).toUtf8().constData();
            }
        m_parts[relationsName(name)] = {{}, {}, tree};
    }
    return name;
}

// Makes a new part at each call, even for equal bytes, and returns the relation id by which the
// slide's XML can refer to it.
QString SlideFile::addPicture(const QByteArray& png)
{
    const QString name = freeName("ppt/media/image.png");
    m_parts[name] = {png, "image/png", nullptr};
    return relate(m_slide, "image", name);
}

// Adds a relation without looking for an equal one, and makes the relations part if the part had
// none.
QString SlideFile::relate(const QString& part, const QString& type, const QString& target)
{
    const QString name = relationsName(part);
    if (!m_parts.count(name)) {
        auto tree = std::make_shared<pugi::xml_document>();
        tree->append_child("Relationships").append_attribute("xmlns") =
            "http://schemas.openxmlformats.org/package/2006/relationships";
        m_parts[name] = {{}, {}, tree};
    }
    QSet<QString> used;
    for (const Relation& relation : relations(part))
        used.insert(relation.id);
    // Takes the lowest free number: beside rId1 and rId3 the new one is rId2. An id that was cut
    // can therefore come back with another target.
    int number = 1;
    while (used.contains("rId" + QString::number(number)))
        ++number;

    const QString id = "rId" + QString::number(number);
    pugi::xml_node node = root(name).append_child("Relationship");
    node.append_attribute("Id") = id.toUtf8().constData();
    node.append_attribute("Type") = (relationTypes + type).toUtf8().constData();
    node.append_attribute("Target") = ('/' + target).toUtf8().constData();
    return id;
}

// Cuts the relation alone. The part stays in m_parts and is still saved if another relation leads
// to it. An unknown id changes nothing.
void SlideFile::unrelate(const QString& part, const QString& relationId)
{
    pugi::xml_node list = root(relationsName(part));
    list.remove_child(list.find_child_by_attribute("Id", relationId.toUtf8().constData()));
}

// Collects the values of the attributes with the prefix r in the slide, then cuts relations whose
// id is not among them. Other types are left alone, because a layout, for instance, is used
// without being named in the slide's XML.
void SlideFile::removeUnused()
{
    QSet<QString> named;
    for (const pugi::xpath_node found : root(m_slide).select_nodes("//@*[starts-with(name(), 'r:')]"))
        named.insert(found.attribute().value());
    for (const Relation& relation : relations(m_slide))
        if ((relation.type == "tags" || relation.type == "image") && !named.contains(relation.id))
            unrelate(m_slide, relation.id);
}

// Follows internal relations from the package down, and takes each part's relations part along.
// The copies share their trees with m_parts, so no XML is duplicated.
std::map<QString, SlideFile::Part> SlideFile::reachedParts() const
{
    std::map<QString, Part> reached;
    const std::function<void(const QString&)> visit = [&](const QString& name) {
        const auto part = m_parts.find(name);
        // Stops at parts already visited, since relations can run in circles, and at targets that
        // don't exist. The empty name has no part but must pass, as the walk starts there.
        if (reached.count(name) || (part == m_parts.end() && !name.isEmpty()))
            return;
        if (part != m_parts.end())
            reached.insert(*part);
        if (const auto list = m_parts.find(relationsName(name)); list != m_parts.end())
            reached.insert(*list);
        for (const Relation& relation : relations(name))
            if (!relation.external)
                visit(relation.target);
    };
    visit("");
    return reached;
}

// Finds the masters in use by going from slide to layout to master, and takes the others out of
// the presentation's list and relations. Their layouts and themes then go at saving, unless
// something else leads to them.
void SlideFile::removeUnusedMasters()
{
    QSet<QString> used;
    for (const QString& slide : qAsConst(m_slides))
        used.insert(target(target(slide, "slideLayout"), "slideMaster"));
    const QString presentation = target("", "officeDocument");
    pugi::xml_node masters = root(presentation).child("p:sldMasterIdLst");
    QString theme;
    for (pugi::xml_node entry = masters.first_child(), next; entry; entry = next) {
        // Fetched before the entry may be removed, as a removed node can't be asked for its
        // neighbour.
        next = entry.next_sibling();
        const QString id = entry.attribute("r:id").value();
        const QString master = targetOf(presentation, id);
        if (used.contains(master)) {
            theme = theme.isEmpty() ? target(master, "theme") : theme;
            continue;
        }
        unrelate(presentation, id);
        masters.remove_child(entry);
    }
    // The presentation has a theme relation of its own. Left on a removed master's theme, it would
    // keep that part in the file, so it is turned to the theme of the first master that stays.
    for (const Relation& relation : relations(presentation))
        if (relation.type == "theme" && relation.target != theme) {
            unrelate(presentation, relation.id);
            relate(presentation, "theme", theme);
        }
}
