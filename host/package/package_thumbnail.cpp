/*
 * Reads the thumbnail of a deck straight from its archive, without building a Package. It finds
 * the relationships of the root, follows those of the thumbnail kind to an entry and returns its
 * bytes; an archive that can't be opened or has no such picture gives a null array.
 */
#include "host/package/archive.h"
#include "host/package/package.h"
#include "host/package/package_names.h"

namespace package
{

namespace
{

constexpr quint64 maxThumbnail = quint64(64) << 20;
constexpr quint64 maxRelationships = quint64(1) << 20;

qint64 indexOf(const Archive& archive, const QString& name)
{
    const auto& entries = archive.entries();
    for (size_t index = 0; index < entries.size(); ++index)
        if (nameKey('/' + entries[index].name) == nameKey(name))
            return index;
    return -1;
}

QByteArray thumbnailOf(const Archive* archive)
{
    const qint64 list = archive ? indexOf(*archive, QStringLiteral("/_rels/.rels")) : -1;
    // The size is checked before the list is unpacked, so a huge one costs no memory.
    if (list < 0 || archive->entries()[list].size > maxRelationships)
        return {};
    const QByteArray xml = archive->read(list);
    pugi::xml_document tree;
    tree.load_buffer(xml.constData(), xml.size());
    for (const pugi::xml_node relationship : tree.document_element().children()) {
        const QString type = QString::fromUtf8(relationship.attribute("Type").value());
        const std::optional<QString> name =
            resolveTarget(QStringLiteral("/"), QString::fromUtf8(relationship.attribute("Target").value()));
        if (!type.endsWith(QLatin1String("/metadata/thumbnail")) || !name)
            continue;
        // A picture that is missing or larger than maxThumbnail is passed over, and the search
        // goes on with the next relationship.
        const qint64 picture = indexOf(*archive, *name);
        if (picture >= 0 && archive->entries()[picture].size <= maxThumbnail)
            return archive->read(picture);
    }
    return {};
}

} // namespace

QByteArray readThumbnail(const QString& path)
{
    OpenFailure why;
    return thumbnailOf(Archive::openInPlace(path, why).get());
}

QByteArray readThumbnail(const QByteArray& bytes)
{
    OpenFailure why;
    return thumbnailOf(Archive::open(bytes, why).get());
}

} // namespace package
