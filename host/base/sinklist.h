// A list of listeners that may join, leave and delete themselves while they are being called.
// The list owns none of them: a listener leaves before it dies. UI thread only.
#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

template<typename T>
class SinkList
{
public:
    SinkList() = default;
    ~SinkList() { m_entries->clear(); }
    SinkList(const SinkList&) = delete;
    SinkList& operator=(const SinkList&) = delete;

    // False for null and for a listener that is already in.
    bool add(T* sink)
    {
        if (!sink || contains(sink))
            return false;
        m_entries->push_back({sink, ++m_lastNumber});
        return true;
    }

    bool remove(T* sink)
    {
        const auto found = std::find_if(m_entries->begin(), m_entries->end(), isSink(sink));
        if (found == m_entries->end())
            return false;
        m_entries->erase(found);
        return true;
    }

    bool contains(const T* sink) const { return std::any_of(m_entries->begin(), m_entries->end(), isSink(sink)); }

    bool isEmpty() const { return m_entries->empty(); }
    int count() const { return static_cast<int>(m_entries->size()); }

    // The number tells a listener apart from a later one at the same address.
    struct Entry {
        T* sink;
        std::uint64_t number;
        bool operator==(const Entry&) const = default;
    };
    using Entries = std::vector<Entry>;

    // Who is in now, in the order they joined; `contains` tells later who of them has left.
    Entries entries() const { return *m_entries; }
    bool contains(const Entry& entry) const
    {
        return std::find(m_entries->begin(), m_entries->end(), entry) != m_entries->end();
    }

    // Calls those who are in now, except whoever has left when the turn comes.
    // The list itself may be deleted by a listener; the walk then ends.
    template<typename Call>
    void forEach(Call&& call) const
    {
        const std::shared_ptr<Entries> current = m_entries;
        const Entries now = *current;
        for (const Entry& entry : now) {
            if (std::find(current->begin(), current->end(), entry) != current->end())
                call(entry.sink);
        }
    }

private:
    static auto isSink(const T* sink)
    {
        return [sink](const Entry& entry) { return entry.sink == sink; };
    }

    std::shared_ptr<Entries> m_entries = std::make_shared<Entries>();
    std::uint64_t m_lastNumber = 0;
};
