// What everything in a presentation has in common: it stands for one node of the tree, for good.
// The presentation owns all of them and never gives an address away twice while it is open.
#pragma once

#include "host/base/result.h"
#include "host/package/forward.h"

#include <QtGlobal>

#include <pugixml.hpp>

class _Presentation;

class AbstractModel
{
public:
    static constexpr quint64 firstRevision = 1;

    virtual ~AbstractModel();
    AbstractModel(const AbstractModel&) = delete;
    AbstractModel& operator=(const AbstractModel&) = delete;

    // True while the thing is deleted (undo can bring it back) and after its presentation has closed.
    // A free object answers neutral values and E_FAIL; it never crashes.
    bool isFree() const;

    _Presentation& presentation() const { return m_presentation; }
    package::Journal& journal() const;
    pugi::xml_node node() const { return m_node; } // null when the tree is gone for good
    package::Part* part() const;
    virtual bool takesTags() const { return true; }

    // Grows with each edit in or below the node. Caches compare it.
    quint64 revision() const { return m_revision; }

protected:
    AbstractModel(_Presentation& presentation, pugi::xml_node node);

private:
    friend class ModelRegistry;
    bool standsInTree() const;
    virtual void dropCaches() {} // the node is gone for good; the object stays for those who know its address

    _Presentation& m_presentation;
    pugi::xml_node m_node;
    quint64 m_revision = firstRevision;
    // What isFree found, and at which revision of the presentation: it is asked before nearly every read.
    // Before the first edit nothing is deleted.
    mutable quint64 m_checkedAt = firstRevision;
    mutable bool m_isFree = false;
};
