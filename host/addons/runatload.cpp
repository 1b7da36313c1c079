#include "host/addons/runatload.h"

#include "host/base/guard.h"

#include <utility>
#include <vector>

namespace
{

struct Entry {
    std::function<void()> atLoad;
    std::function<void()> atUnload;
};

struct Entries {
    std::vector<Entry> waiting;
    std::vector<Entry> done;
};

// Made by whichever static object comes first and never destroyed, since no order of the others is known.
Entries& entries()
{
    static auto* all = new Entries;
    return *all;
}

} // namespace

void runAtLoad(std::function<void()> atLoad, std::function<void()> atUnload)
{
    entries().waiting.push_back({std::move(atLoad), std::move(atUnload)});
}

void runLoadFunctions()
{
    std::vector<Entry> batch = std::exchange(entries().waiting, {});
    for (Entry& entry : batch) {
        if (entry.atLoad)
            callGuarded("start of an add-on's part", entry.atLoad);
        entries().done.push_back(std::move(entry));
    }
}

void runUnloadFunctions()
{
    std::vector<Entry> batch = std::exchange(entries().done, {});
    for (auto entry = batch.rbegin(); entry != batch.rend(); ++entry)
        if (entry->atUnload)
            callGuarded("end of an add-on's part", entry->atUnload);
    // An application that starts again in the same process finds them waiting.
    std::vector<Entry>& waiting = entries().waiting;
    waiting.insert(waiting.begin(), std::make_move_iterator(batch.begin()), std::make_move_iterator(batch.end()));
}
