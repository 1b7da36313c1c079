/*
 * Carries a notice from a source up through its parents to their filters. Sources are linked by
 * shared Level objects rather than by pointers to each other, so one may die while a notice is
 * under way. Sending first collects the levels, then the filters on them, and checks before each
 * call that the filter is still in.
 */
#include "host/base/notify.h"

#include "host/base/guard.h"

#include <algorithm>

struct KNotifySource::Level {
    SinkList<IKCoreNotifyFilter> filters;
    std::vector<std::weak_ptr<Level>> parents;
    bool silent = false;

    // This level and all above it, each once, nearest first. Empty when a silent one is among them.
    static std::vector<std::shared_ptr<Level>> upwards(const std::shared_ptr<Level>& start)
    {
        std::vector<std::shared_ptr<Level>> levels{start};
        for (std::size_t i = 0; i < levels.size(); ++i) {
            // One silent level anywhere above stops the notice on every path, also towards parents
            // that are not silent themselves.
            if (levels[i]->silent)
                return {};
            const std::vector<std::weak_ptr<Level>> parents = levels[i]->parents;
            for (const std::weak_ptr<Level>& parent : parents) {
                const std::shared_ptr<Level> level = parent.lock();
                // Skips a level reached by two paths, and ends the walk if parents form a ring.
                if (level && std::find(levels.begin(), levels.end(), level) == levels.end())
                    levels.push_back(level);
            }
        }
        return levels;
    }
};

KNotifySource::KNotifySource(KNotifySource* parent)
    : m_level(std::make_shared<Level>())
    , m_self(std::make_shared<KNotifySource*>(this))
{
    addNotifyParent(parent);
}

KNotifySource::~KNotifySource()
{
    *m_self = nullptr;
}

bool KNotifySource::addNotifyFilter(IKCoreNotifyFilter* filter)
{
    return m_level->filters.add(filter);
}

bool KNotifySource::removeNotifyFilter(IKCoreNotifyFilter* filter)
{
    return m_level->filters.remove(filter);
}

void KNotifySource::addNotifyParent(KNotifySource* parent)
{
    if (!parent || parent == this)
        return;
    // Keeps a parent from standing in the list twice and clears out those that have died.
    removeNotifyParent(parent);
    m_level->parents.push_back(parent->m_level);
}

void KNotifySource::removeNotifyParent(KNotifySource* parent)
{
    if (!parent)
        return;
    std::erase_if(m_level->parents, [parent](const std::weak_ptr<Level>& level) {
        return level.expired() || level.lock() == parent->m_level;
    });
}

void KNotifySource::setNotifySilent(bool silent)
{
    m_level->silent = silent;
}

void KNotifySource::sendNotify(const ovoNotify& notice)
{
    ovoNotify sent = notice;
    if (!sent.source)
        sent.source = this;

    // Who joins inside the call hears the next notice, so the seats are taken down first.
    struct Seat {
        // Keeps the filter list alive if a source above dies inside a call.
        std::shared_ptr<Level> level;
        SinkList<IKCoreNotifyFilter>::Entry entry;
    };
    std::vector<Seat> seats;
    for (const std::shared_ptr<Level>& level : Level::upwards(m_level)) {
        for (const auto& entry : level->filters.entries())
            seats.push_back({level, entry});
    }

    const NotifySourcePointer self(this);
    std::vector<IKCoreNotifyFilter*> heard;
    for (const Seat& seat : seats) {
        IKCoreNotifyFilter* filter = seat.entry.sink;
        // The entry is compared with its number, so a new filter at the address of one that left
        // isn't taken for it.
        if (!seat.level->filters.contains(seat.entry) || std::find(heard.begin(), heard.end(), filter) != heard.end())
            continue;
        heard.push_back(filter);
        // An exception is logged and the answer dropped; the next filter still gets its turn.
        callGuarded("notify filter", [&] { return static_cast<HRESULT>(filter->notify(sent)); });
        if (!self)
            return; // the others must not be handed a dead source
    }
}

void KNotifySource::sendNotify(unsigned id, QObject* object, int value, const QString& key)
{
    sendNotify(ovoNotify{id, this, object, value, key});
}
