// Notices of the object model: "presentation opened", "selection changed" and the like.
//
// A source hands a notice to its own filters and then to those of everything above it, each filter once,
// however many levels it sits on. Synchronous, UI thread. Filters are not owned: they leave before they die.
#pragma once

#include "host/base/result.h"
#include "host/base/sinklist.h"

#include <QString>

#include <memory>
#include <vector>

class QObject;
class KNotifySource;

enum NotifyId : unsigned {
    NotifySourceKnown = 9,            // presentation; after NotifyOpened
    NotifyOpened = 15,                // presentation opened or created; its window exists
    NotifyClosing = 16,               // presentation; it, its windows and selections still answer
    NotifyClosed = 17,                // presentation's last notice; open transactions can still be cancelled
    NotifyActivated = 21,             // window, then its presentation
    NotifyWindowClosing = 22,         // window
    NotifySlideSelection = 47,        // slides selected, shown, added or removed
    NotifyShapeSelection = 48,        // changed, also when it became empty
    NotifyLongOperationBegins = 1537, // core application; always paired, may be nested
    NotifyLongOperationEnds = 1538,
    NotifySlideShowEnded = 8212, // presentation
    NotifyViewTypeChanged = 8261 // window; value is the new type
};

struct ovoNotify {
    unsigned id = 0;
    KNotifySource* source = nullptr; // filled in by the source when null
    QObject* object = nullptr;
    int value = 0;
    QString key;
};

class IKCoreNotifyFilter
{
public:
    virtual ~IKCoreNotifyFilter() = default;
    // Answers 1 by custom; the answer stops nothing.
    virtual int notify(const ovoNotify& notice) = 0;
};

class KNotifySource
{
public:
    explicit KNotifySource(KNotifySource* parent = nullptr);
    virtual ~KNotifySource();
    KNotifySource(const KNotifySource&) = delete;
    KNotifySource& operator=(const KNotifySource&) = delete;

    bool addNotifyFilter(IKCoreNotifyFilter* filter);
    bool removeNotifyFilter(IKCoreNotifyFilter* filter);

    // A source may stand below several others: a window below the window collection and its main window.
    // A parent that dies first drops out by itself.
    void addNotifyParent(KNotifySource* parent);
    void removeNotifyParent(KNotifySource* parent);

    // A silent source passes nothing on, neither its own notices nor those from below it: hidden presentations.
    void setNotifySilent(bool silent);

    // Anyone may send. The source itself may be gone when this returns.
    void sendNotify(const ovoNotify& notice);
    void sendNotify(unsigned id, QObject* object = nullptr, int value = 0, const QString& key = {});

private:
    friend class NotifySourcePointer;
    struct Level;
    std::shared_ptr<Level> m_level;
    std::shared_ptr<KNotifySource*> m_self; // null inside once this is gone
};

// A pointer to a source that turns null when the source dies.
class NotifySourcePointer
{
public:
    NotifySourcePointer(KNotifySource* source = nullptr)
        : m_source(source ? source->m_self : nullptr)
    {
    }
    KNotifySource* get() const { return m_source ? *m_source : nullptr; }
    explicit operator bool() const { return get(); }

private:
    std::shared_ptr<KNotifySource*> m_source;
};
