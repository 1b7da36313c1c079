// A presentation file as it lies on the disk: parts, their relationships, their content types.
// XML parts are parsed when the package opens; all others are bytes, shared, unpacked on first use.
// Only the journal changes an open package.
#pragma once

#include "host/base/result.h"

#include <QByteArray>
#include <QHash>
#include <QSet>
#include <QString>
#include <QVector>

#include <pugixml.hpp>

#include <memory>
#include <unordered_map>
#include <vector>

class QIODevice;

namespace package
{

class Package;
class Archive;
class TagStore;

struct Relationship {
    QString id;     // "rId3"
    QString type;   // full type address
    QString target; // a part's name ("/ppt/slides/slide1.xml"), or the text as written when external or dangling
    bool external = false;
};

class Part
{
public:
    const QString& name() const { return m_name; } // absolute: "/ppt/presentation.xml"
    const QString& contentType() const { return m_contentType; }
    Package& package() const { return *m_package; }

    bool isXml() const { return m_tree != nullptr; }
    pugi::xml_node root() const; // the document element; null for other parts
    QByteArray bytes() const;    // unpacked bytes of a part that is no XML; null when they can't be had
    qint64 size() const;         // their number, without unpacking them

    const std::vector<Relationship>& relationships() const { return m_relationships; }
    const Relationship* relationship(const QString& id) const;
    Part* target(const QString& relationshipId) const;  // null for external and dangling ones
    Part* firstTarget(const QString& typeSuffix) const; // first relationship whose type ends so: "/slideLayout"
    std::vector<Part*> targets(const QString& typeSuffix) const;
    Part* targetOf(const Relationship& relationship) const;

    bool isDeleted() const { return m_deleted; } // taken out by an edit; undo brings the same part back
    // The node stands in the part's tree: no edit has taken out the node or the whole part.
    bool isInForce(pugi::xml_node node) const;

private:
    friend class Package;
    friend class PackageLoader;
    friend class PackageSaver;
    friend class SavingAdditions;
    friend class Journal;
    Part() = default;
    bool isWrittenAnew() const { return m_archiveIndex < 0 || m_revision != 0; }

    Package* m_package = nullptr;
    QString m_name;
    QString m_contentType;
    std::unique_ptr<pugi::xml_document> m_tree;
    mutable QByteArray m_bytes;
    mutable bool m_unpacked = false;
    qint64 m_archiveIndex = -1; // where the untouched bytes lie in the opened archive; -1 for new parts
    qint64 m_revision = 0;      // tells the states of the content apart; 0 = as opened
    std::vector<Relationship> m_relationships;
    qint64 m_relationshipsIndex = -1; // the same for its relationships
    qint64 m_relationshipsRevision = 0;
    bool m_deleted = false;
    bool m_wasLoose = false; // no relationship led to it in the opened file; kept all the same
};

// Why a file didn't open. One line for a person.
struct OpenFailure {
    HRESULT code = S_OK;
    QString text;
};

enum class SaveKind {
    Same,         // what the opened file was
    Presentation, // a plain presentation: no show, no template, no macros
};

class Package
{
public:
    ~Package();

    // The password is only used when the file asks for one. Null on failure, with the reason.
    static std::unique_ptr<Package> open(const QString& path, const QString& password, OpenFailure* why = nullptr);
    static std::unique_ptr<Package> open(const QByteArray& bytes, const QString& password, OpenFailure* why = nullptr);
    static std::unique_ptr<Package> create(); // empty, with the parts every package has

    Part* part(const QString& name) const;   // names are compared without letter case; null when absent or deleted
    std::vector<Part*> parts() const;        // in the archive's order, new ones last
    Part* partOf(pugi::xml_node node) const; // the part whose tree holds the node
    // Tags of a page (its document element) or of a shape (its element). Made on the first call, kept with the node.
    TagStore& tags(pugi::xml_node owner) const;
    Part& rootPart() const; // carries the package's own relationships
    Part* mainPart() const; // the presentation

    // The picture that the file shows of itself from the next saving on. It is no part of the document's content.
    void setThumbnail(const QByteArray& png) { m_thumbnail = png; }

    // Tells this package from all others in the marks of jumps (jumpmarks.h). A whole copy that is worked on in its
    // place is given the same.
    const QString& origin() const { return m_origin; }
    void setOrigin(const QString& origin) { m_origin = origin; }

    // A free name by counting: freeName("/ppt/slides/slide%1.xml").
    QString freeName(const QString& pattern) const;

    // Writes the current state. Untouched parts go over as they were, byte for byte; those that only deleted things
    // used stay away. The file appears whole or not at all; the old one stays when saving fails.
    HRESULT save(const QString& path, const QString& password = {}, QString* why = nullptr,
                 SaveKind kind = SaveKind::Same) const;
    HRESULT save(QByteArray& bytes, const QString& password = {}, QString* why = nullptr,
                 SaveKind kind = SaveKind::Same) const;

private:
    friend class Part;
    friend class Journal;
    friend class PackageLoader;
    friend class PackageSaver;
    friend class SavingAdditions;
    Package();
    static std::unique_ptr<Package> openOwn(QByteArray bytes, const QString& password, OpenFailure* why);
    Part& newPart(const QString& name, const QString& contentType); // has yet to be entered by its name
    QSet<const Part*> reachableParts() const;                       // from the root, over relationships
    HRESULT write(QIODevice& target, const QString& password, QString* why, SaveKind kind) const;
    void forgetTags(pugi::xml_node freed); // and those of all nodes inside

    std::unique_ptr<Archive> m_archive; // the opened bytes, kept for untouched parts
    std::vector<std::unique_ptr<Part>> m_parts;
    QHash<QString, Part*> m_byName; // lower case
    mutable QHash<QString, int> m_takenNumbers; // by pattern: so many names from the first on are not free
    QString m_origin;
    std::unordered_map<const void*, Part*> m_byTree;
    std::unique_ptr<Part> m_root;
    QByteArray m_thumbnail; // null = as opened
    pugi::xml_document m_contentTypes; // as opened
    qint64 m_contentTypesIndex = -1;
    qint64 m_revisions = 0; // numbers given out so far
    bool m_strict = false;  // opened from the strict form of the format, and saved so
    mutable std::unordered_map<const void*, TagStore*> m_tagsByOwner; // the owner's node
    // In the order of their making. Those of freed nodes stay, empty: the journal may still name them.
    mutable std::vector<std::unique_ptr<TagStore>> m_tags;
};

// The part that holds the node, in whatever open package; null for nodes of other trees.
Part* partHolding(pugi::xml_node node);

// The picture that a file shows of itself, without opening the presentation. Null when it has none.
QByteArray readThumbnail(const QString& path);
QByteArray readThumbnail(const QByteArray& bytes);

// The attribute or child by its plain name, whatever prefix the file's author chose: in memory every
// known namespace has our own prefix ("a", "p", "r", "c", "mc", "p14", "a14" ...), so plain texts do.
pugi::xml_node descend(pugi::xml_node node, std::initializer_list<const char*> names);

} // namespace package
