/*
 * Links a part to media bytes and returns the relationship's id. A part with the same content type
 * and bytes is used again; otherwise a new one is added under a free name.
 */
#include "host/package/media.h"

namespace package
{

QString embedMedia(Journal& journal, Part& part, const QString& relationshipType, const QString& name,
                   const QString& contentType, const QByteArray& bytes)
{
    Package& package = part.package();
    for (Part* media : package.parts())
        if (media->contentType() == contentType && media->size() == bytes.size() && media->bytes() == bytes)
            return journal.addRelationship(part, relationshipType, *media);
    Part& media = journal.addPart(package.freeName(name), contentType, bytes);
    return journal.addRelationship(part, relationshipType, media);
}

} // namespace package
