// Saving: what no edit has touched goes over as it lies in the opened archive, the rest is written anew.
#include "host/package/archive.h"
#include "host/package/content_types.h"
#include "host/package/encryption.h"
#include "host/package/journal.h"
#include "host/package/namespaces.h"
#include "host/package/package.h"
#include "host/package/package_names.h"
#include "host/package/saving_additions.h"

#include <QBuffer>
#include <QCoreApplication>
#include <QSaveFile>

namespace package
{

namespace
{

constexpr char presentationType[] =
    "application/vnd.openxmlformats-officedocument.presentationml.presentation.main+xml";

HRESULT fail(QString* why, const QString& text)
{
    if (why)
        *why = text;
    return E_FAIL;
}

// What a failed attempt has written goes.
bool makeEmpty(QIODevice& target)
{
    // A buffer is cleared and a file cut to length 0. Other devices can't be emptied, so they
    // report false and the caller makes no second attempt. The position has to go back as well, or
    // the next attempt would write behind a gap.
    if (auto* buffer = qobject_cast<QBuffer*>(&target))
        buffer->buffer().clear();
    else if (auto* file = qobject_cast<QFileDevice*>(&target); !file || !file->resize(0))
        return false;
    return target.seek(0);
}

// A disk that gets full takes a part, and tells why only when it is asked to take the rest.
bool writeAll(QIODevice& target, const QByteArray& bytes)
{
    for (qint64 done = 0; done < bytes.size();) {
        // If 60 of 100 bytes are taken, the next turn offers the other 40 from offset 60. A turn
        // that takes nothing ends the loop, which would otherwise never finish.
        const qint64 count = target.write(bytes.constData() + done, bytes.size() - done);
        if (count <= 0)
            return false;
        done += count;
    }
    return true;
}

} // namespace

// Writes one state of a package to one target. It first chooses the parts that stay, then tells
// the writer only what differs from the opened archive, while m_changed records whether anything
// did. Both members build up during a run, so each attempt needs a saver of its own.
class PackageSaver
{
public:
    // "opened" has what no edit has touched; null for new packages.
    PackageSaver(const Package& package, const Archive* opened, SaveKind kind)
        : m_package(package)
        , m_opened(opened)
        , m_kind(kind)
    {
    }

    bool write(QIODevice& target, QString& why)
    {
        // Comes first, since the content types and the parts both ask m_chosen.
        choose();
        ArchiveWriter writer(m_opened, target);
        writeContentTypes(writer);
        writeRelationships(writer, *m_package.m_root);
        for (const auto& part : m_package.m_parts)
            writePart(writer, *part);
        if (m_changed)
            return writer.finish(why);
        // With nothing replaced, added or removed, the opened bytes are written as they are. A new
        // package never gets here: it has no entry for content types, so writing them has already
        // set m_changed.
        const bool isWritten = writeAll(target, m_opened->bytes());
        why = target.errorString();
        return isWritten;
    }

private:
    // Parts that only deleted things led to go with them. Those that nothing led to from the start stay.
    void choose()
    {
        const QSet<const Part*> reached = m_package.reachableParts();
        // Deletion outweighs the rest: a deleted part stays away even if it was loose from the
        // start or a relationship still leads to it.
        for (const auto& part : m_package.m_parts)
            if (!part->m_deleted && (part->m_wasLoose || reached.contains(part.get())))
                m_chosen.insert(part.get());
    }

    QString contentTypeOf(const Part& part) const
    {
        const bool changes = m_kind == SaveKind::Presentation && &part == m_package.mainPart();
        return changes ? QString::fromLatin1(presentationType) : part.contentType();
    }

    void put(ArchiveWriter& writer, qint64 index, const QString& name, const QByteArray& bytes)
    {
        m_changed = true;
        // A part from the opened archive replaces its old entry; one without an index is added,
        // under its name without the leading slash: "/ppt/a.xml" goes in as "ppt/a.xml".
        if (index >= 0)
            writer.replace(index, bytes);
        else
            writer.add(name.mid(1), bytes);
    }

    void remove(ArchiveWriter& writer, qint64 index)
    {
        // A part that was made and dropped again since the opening has no entry, so its going is
        // no change to the file.
        if (index < 0)
            return;
        m_changed = true;
        writer.remove(index);
    }

    void writePart(ArchiveWriter& writer, const Part& part)
    {
        if (!m_chosen.contains(&part)) {
            remove(writer, part.m_archiveIndex);
            remove(writer, part.m_relationshipsIndex);
            return;
        }
        // The content and the relationships have separate revisions: a part with only a new link
        // gets a new relationships entry and keeps its own bytes.
        if (part.isWrittenAnew())
            put(writer, part.m_archiveIndex, part.name(),
                part.isXml() ? writeXml(part.root(), m_package.m_strict) : part.bytes());
        writeRelationships(writer, part);
    }

    void writeRelationships(ArchiveWriter& writer, const Part& part)
    {
        if (part.m_relationshipsRevision == 0)
            return;
        // A part that lost its last relationship loses the whole entry instead of getting an empty
        // list.
        if (part.relationships().empty()) {
            remove(writer, part.m_relationshipsIndex);
            return;
        }
        pugi::xml_document tree;
        pugi::xml_node root = tree.append_child("Relationships");
        root.append_attribute("xmlns") = "http://schemas.openxmlformats.org/package/2006/relationships";
        for (const Relationship& each : part.relationships()) {
            const QString type = m_package.m_strict ? strictAddress(each.type) : each.type;
            const Part* target = part.targetOf(each);
            pugi::xml_node node = root.append_child("Relationship");
            node.append_attribute("Id") = each.id.toUtf8().constData();
            node.append_attribute("Type") = type.toUtf8().constData();
            // The way is worked out anew from the names: from "/ppt/slides/slide1.xml" to
            // "/ppt/media/my image.png" it is "../media/my%20image.png". External and dangling
            // targets have no part and go out as they were read.
            node.append_attribute("Target") =
                (target ? relativeTarget(part.name(), target->name()).replace(' ', QLatin1String("%20")) : each.target)
                    .toUtf8()
                    .constData();
            if (each.external)
                node.append_attribute("TargetMode") = "External";
        }
        put(writer, part.m_relationshipsIndex, relationshipsName(part.name()), writeXml(root, false));
    }

    void writeContentTypes(ArchiveWriter& writer)
    {
        pugi::xml_document tree;
        // Works on a copy, so that saving leaves the package's own content types as opened and the
        // next saving starts from the same state.
        ContentTypes types(tree.append_copy(m_package.m_contentTypes.document_element()));
        // The name of a part that went may belong to another by now.
        for (const auto& part : m_package.m_parts)
            if (!m_chosen.contains(part.get()) && !m_chosen.contains(m_package.part(part->name())))
                for (const QString& name : {part->name(), relationshipsName(part->name())}) // some files name both
                    types.remove(name);
        const auto nameRelationships = [&types](const Part& part) {
            const QString name = relationshipsName(part.name());
            // Usually a default for the "rels" ending already covers these names; an entry is made
            // only when nothing gives the name a type.
            if (part.m_relationshipsRevision != 0 && !part.relationships().empty() && types.typeOf(name).isEmpty())
                types.set(name, QStringLiteral("application/vnd.openxmlformats-package.relationships+xml"));
        };
        nameRelationships(*m_package.m_root);
        for (const Part* part : m_package.parts()) {
            if (!m_chosen.contains(part))
                continue;
            types.set(part->name(), contentTypeOf(*part));
            nameRelationships(*part);
        }
        // A new package has no such entry to fall back on, so it gets one in any case.
        if (types.isChanged() || m_package.m_contentTypesIndex < 0)
            put(writer, m_package.m_contentTypesIndex, QStringLiteral("/[Content_Types].xml"),
                writeXml(tree.document_element(), false));
    }

    const Package& m_package;
    const Archive* m_opened;
    const SaveKind m_kind;
    QSet<const Part*> m_chosen;
    bool m_changed = false;
};

HRESULT Package::save(const QString& path, const QString& password, QString* why, SaveKind kind) const
{
    // Writes go to a temporary file that takes the place of the old one only in "commit"; leaving
    // earlier keeps the old file.
    QSaveFile file(path);
    if (!file.open(QIODevice::WriteOnly))
        return fail(why, QCoreApplication::translate("Package", "The file can't be written: %1").arg(file.errorString()));
    if (const HRESULT code = write(file, password, why, kind); failed(code))
        return code; // the temporary file goes with its object
    // What is still waiting would be lost without a word in "commit".
    const bool isWhole = file.flush() || file.flush(); // see writeAll
    if (!isWhole || !file.commit())
        return fail(why, QCoreApplication::translate("Package", "The file can't be written: %1").arg(file.errorString()));
    return S_OK;
}

HRESULT Package::save(QByteArray& bytes, const QString& password, QString* why, SaveKind kind) const
{
    constexpr int roomForEdits = 1 << 20;
    QByteArray result;
    // Room for the opened size and one MiB more spares the buffer most of the copying it would do
    // while growing.
    if (m_archive)
        result.reserve(m_archive->bytes().size() + roomForEdits);
    QBuffer buffer(&result);
    buffer.open(QIODevice::WriteOnly);
    if (const HRESULT code = write(buffer, password, why, kind); failed(code))
        return code;
    // The caller's bytes are replaced only after success; a failed saving leaves them alone.
    bytes = result;
    return S_OK;
}

HRESULT Package::write(QIODevice& target, const QString& password, QString* why, SaveKind kind) const
{
    if (!password.isEmpty()) {
        QByteArray plain;
        // Encryption needs the finished package, so it is first saved to memory. The empty
        // password leads that inner call past this branch, so it goes no deeper than once.
        if (const HRESULT code = save(plain, {}, why, kind); failed(code))
            return code;
        const QByteArray locked = encrypt(plain, password);
        if (locked.isNull())
            return fail(why, QCoreApplication::translate("Package", "The file can't be encrypted."));
        return writeAll(target, locked)
                   ? S_OK
                   : fail(why, QCoreApplication::translate("Package", "The file can't be written: %1").arg(target.errorString()));
    }
    try {
        // Stands outside both attempts, so the second writes the same state as the first.
        const SavingAdditions additions(const_cast<Package&>(*this), kind);
        QString reason;
        if (PackageSaver(*this, m_archive.get(), kind).write(target, reason))
            return S_OK;
        // When the first attempt fails, a repacked copy of the opened archive gets one more. It
        // has to outlive its saver, which only points to it. New packages have no archive and fail
        // at once.
        const std::unique_ptr<Archive> repacked = m_archive ? m_archive->repacked() : nullptr;
        QString ofRepacked; // after a full disk it says nothing
        if (repacked && makeEmpty(target) && PackageSaver(*this, repacked.get(), kind).write(target, ofRepacked))
            return S_OK;
        // The reason given is that of the first attempt, even when the second failed too.
        return fail(why, QCoreApplication::translate("Package", "The file can't be written: %1").arg(reason));
    } catch (const EditRefused&) {
        return fail(why, QCoreApplication::translate("Package", "There is not enough memory to save the file."));
    } catch (const std::bad_alloc&) {
        return fail(why, QCoreApplication::translate("Package", "There is not enough memory to save the file."));
    }
}

} // namespace package
