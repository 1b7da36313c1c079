// Every change of an open package goes through here, so that each can be taken back in place.
// The journal only keeps a row of edits; what a step is, and what it is called, the transaction tool knows.
#pragma once

#include "host/package/package.h"

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace package {

// An ordered list of name and value that belongs to one owner: a slide, a shape, a layout, a master.
// Read from the owner's tag part on first use, written back to it when the package is saved.
class TagStore
{
public:
    struct Entry {
        QString name;
        QString value;
    };
    std::vector<Entry> entries;

    int indexOf(const QString& name) const;
};

class JournalListener
{
public:
    virtual ~JournalListener() = default;
    // After each edit, undone and redone ones included. The node is the one whose content, place or
    // attributes changed; for an inserted or removed child it is the parent.
    virtual void nodeChanged(Part& part, pugi::xml_node node) = 0;
    virtual void nodeInserted(Part& part, pugi::xml_node node) { nodeChanged(part, node.parent()); }
    // The node still stands in its old place while this runs.
    virtual void nodeRemoved(Part& part, pugi::xml_node node) { nodeChanged(part, node.parent()); }
    // The node's tree is about to be freed for good; nobody can bring it back.
    virtual void nodeDropped(Part& part, pugi::xml_node node) = 0;
    virtual void partChanged(Part& part) = 0; // added, removed, bytes or relationships
    virtual void tagsChanged(TagStore& tags) = 0;
};

class Journal
{
public:
    using Position = qint64; // number of edits made so far; 0 = as opened

    explicit Journal(Package& package);
    ~Journal();

    void setListener(JournalListener* listener) { m_listener = listener; }

    // --- edits. An edit that changes nothing is none. ---
    void setAttribute(pugi::xml_node node, const char* name, std::string_view value);
    void setAttribute(pugi::xml_node node, const char* name, long long value);
    void removeAttribute(pugi::xml_node node, const char* name);
    void setText(pugi::xml_node node, std::string_view text);
    void rename(pugi::xml_node node, const char* name);

    // A new child before "before", or last when that is null.
    pugi::xml_node insert(pugi::xml_node parent, const char* name, pugi::xml_node before = {});
    // A new child where the format's order wants it; an existing one with this name is answered as it is.
    pugi::xml_node ensure(pugi::xml_node parent, const char* name);
    // As ensure, but always a new one, after those of the same name.
    pugi::xml_node insertOrdered(pugi::xml_node parent, const char* name);
    // A deep copy from any tree. Between parts the relationships it uses come along, with the parts they lead to;
    // shared bytes are shared. The copy gets the namespace declarations that it needs.
    pugi::xml_node insertCopy(pugi::xml_node parent, pugi::xml_node source, pugi::xml_node before = {});
    // Parses a piece of XML with our own prefixes and inserts its element.
    pugi::xml_node insertXml(pugi::xml_node parent, std::string_view xml, pugi::xml_node before = {});
    void remove(pugi::xml_node node);
    void removeChildren(pugi::xml_node parent, std::initializer_list<const char*> names);
    void move(pugi::xml_node node, pugi::xml_node parent, pugi::xml_node before = {}); // inside one part

    Part& addPart(const QString& name, const QString& contentType, std::string_view xml);
    Part& addPart(const QString& name, const QString& contentType, const QByteArray& bytes);
    // The part and everything that only it leads to, from this or another package. Parts that "map" already
    // knows are used as they are; the copies are entered in it. What it leads to null stays behind, and so do the
    // relationships to it.
    Part& copyPart(Part& source, QHash<const Part*, Part*>& map);
    void removePart(Part& part);
    void setBytes(Part& part, const QByteArray& bytes);
    QString addRelationship(Part& from, const QString& type, Part& to); // answers an existing one to the same part
    QString addExternalRelationship(Part& from, const QString& type, const QString& address);
    void removeRelationship(Part& from, const QString& id);

    // Tags are journaled while "recordTags" is on, which is inside a step.
    void setTag(TagStore& tags, const QString& name, const std::optional<QString>& value);
    void setRecordTags(bool on) { m_recordTags = on; }

    // --- replay ---
    Position position() const { return m_position; } // end of what is in force
    Position end() const;                            // end of what can be redone
    void undoTo(Position position);
    void redoTo(Position position);
    void dropRedo();                    // what was undone can't come back: its trees go
    void dropUndoBefore(Position position); // older edits become permanent; parked trees go

    // For tests: the n-th edit from now throws EditRefused, as if memory had run out. 0 = off.
    void failAt(int n) { m_failAt = n; }

private:
    struct Edit;
    friend class Package;

    Package& m_package;
    JournalListener* m_listener = nullptr;
    std::deque<Edit> m_edits;
    Position m_first = 0; // number of the oldest edit still kept
    Position m_position = 0;
    bool m_recordTags = false;
    int m_failAt = 0;
};

// Leaves an edit that could not be made. Caught where a change of the document begins, which then takes back
// what was done and answers a failure: no exception leaves the engine.
struct EditRefused {
};

} // namespace package
