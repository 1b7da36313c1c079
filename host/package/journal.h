// Every change of an open package goes through here, so that each can be taken back in place.
// The journal only keeps a row of edits; what a step is, and what it is called, the transaction tool knows.
#pragma once

#include "host/package/journallistener.h"
#include "host/package/package.h"

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace package
{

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
    bool isChanged() const; // against the file as it was opened

private:
    friend class Package;
    friend class SavingAdditions;
    pugi::xml_node m_owner;
    std::vector<Entry> m_opened;
};

class Journal
{
public:
    using Position = qint64; // number of edits made so far; 0 = as opened

    explicit Journal(Package& package);
    ~Journal();

    void setListener(JournalListener* listener) { m_listener = listener; }

    // --- edits. An edit that changes nothing is none. One of a node that is null, deleted or of another package
    // is refused. Inside an mc:AlternateContent an edit also removes the branches that it would make untrue. ---
    void setAttribute(pugi::xml_node node, const char* name, std::string_view value);
    void setAttribute(pugi::xml_node node, const char* name, long long value);
    void removeAttribute(pugi::xml_node node, const char* name);
    void setText(pugi::xml_node node, std::string_view text);
    void rename(pugi::xml_node node, const char* name);

    // A new child before "before", or last when that is null.
    pugi::xml_node insert(pugi::xml_node parent, const char* name, pugi::xml_node before = {});
    // A new child where the format's order wants it; an existing one with this name is answered as it is, also
    // when it stands inside an mc:AlternateContent.
    pugi::xml_node ensure(pugi::xml_node parent, const char* name);
    // As ensure, but always a new one, after those of the same name.
    pugi::xml_node insertOrdered(pugi::xml_node parent, const char* name);
    // A deep copy from any tree. Between parts the relationships it uses come along, with the parts they lead to;
    // shared bytes are shared. The copy gets the namespace declarations that it needs. A source that stands in no part
    // may name relationships of its "home".
    pugi::xml_node insertCopy(pugi::xml_node parent, pugi::xml_node source, pugi::xml_node before = {},
                              Part* home = nullptr);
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
    // Also removes the relationships that lead to it. Parts that only it leads to are left out at saving.
    void removePart(Part& part);
    void setBytes(Part& part, const QByteArray& bytes);
    QString addRelationship(Part& from, const QString& type, Part& to); // answers an existing one to the same part
    QString addExternalRelationship(Part& from, const QString& type, const QString& address);
    void removeRelationship(Part& from, const QString& id);
    void removeRelationshipsTo(Part& from, const Part& to);
    // Those that got marked jumps (jumpmarks.h) since the last call, by copies from other packages or of marked ones.
    std::vector<Part*> takePartsWithJumpMarks();

    // Tags are journaled while "recordTags" is on, which is inside a step.
    void setTag(TagStore& tags, const QString& name, const std::optional<QString>& value);
    void setTags(TagStore& tags, const TagStore& wanted); // all others go
    void setRecordTags(bool on) { m_recordTags = on; }

    // For changes that leave the alternatives as true as before.
    void keepAllBranches() { m_keepBranches = true; }
    class AllBranches
    {
    public:
        explicit AllBranches(Journal& journal)
            : m_journal(journal)
            , m_before(journal.m_keepBranches)
        {
            journal.m_keepBranches = true;
        }
        ~AllBranches() { m_journal.m_keepBranches = m_before; }
        AllBranches(const AllBranches&) = delete;

    private:
        Journal& m_journal;
        bool m_before;
    };

    // --- replay ---
    Position position() const { return m_position; } // end of what is in force
    Position end() const;                            // end of what can be redone
    void undoTo(Position position);
    void redoTo(Position position);
    void dropRedo();                        // what was undone can't come back: its trees go
    void dropUndoBefore(Position position); // older edits become permanent; parked trees go
    // What can be redone waits aside while other edits are tried. It comes back once they are undone, or goes for good.
    void setRedoAside();
    void takeRedoBack();
    void dropRedoAside();

    // For tests: the n-th edit from now throws EditRefused, as if memory had run out. 0 = off.
    void failAt(int n) { m_failAt = n; }

private:
    struct Edit;
    struct Replay;

    Part& editable(pugi::xml_node node);
    void keepOnlyBranchOf(pugi::xml_node node);
    template<class Change>
    void make(Part* part, Change change);
    void replay(Edit& edit, bool forward);
    void free(Edit& edit, bool undone);
    void countDown();

    pugi::xml_node prepare(Part& part, pugi::xml_node_type type);
    pugi::xml_node prepare(Part& part, pugi::xml_node source);
    void place(Part& part, pugi::xml_node node, pugi::xml_node parent, pugi::xml_node before);
    Part& addTree(const QString& name, const QString& contentType, std::unique_ptr<pugi::xml_document> tree);
    void bringRelationships(Part& to, pugi::xml_node copy, Part& from);
    void bringDrawing(Part& to, Part& from, Part& data, QHash<const Part*, Part*>& map);
    Part* bringPart(Part& from, const Relationship& relationship, QHash<const Part*, Part*>& map);
    std::optional<Part*> knownPart(Part& from, const Relationship& relationship, QHash<const Part*, Part*>& map);
    Part& copyContent(Part& source);
    void noteJumpMarks(Part& part, pugi::xml_node copy);
    Part* findSame(const Part& media) const;
    void copyTags(pugi::xml_node source, pugi::xml_node copy);
    void appendRelationship(Part& from, const Relationship& relationship);

    Package& m_package;
    JournalListener* m_listener = nullptr;
    std::deque<Edit> m_edits;
    std::deque<Edit> m_aside;
    std::vector<Part*> m_partsWithJumpMarks;
    Position m_first = 0; // number of the oldest edit still kept
    Position m_position = 0;
    bool m_recordTags = false;
    bool m_keepBranches = false;
    int m_failAt = 0;
};

// Leaves an edit that could not be made. Caught where a change of the document begins, which then takes back
// what was done and answers a failure: no exception leaves the engine.
struct EditRefused {
};

} // namespace package
