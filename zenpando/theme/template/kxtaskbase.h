// Long work on many slides goes through a queue, one of these in each turn of the event loop.
#pragma once

class KxTaskBase
{
public:
    static constexpr int noKind = -1;

    virtual ~KxTaskBase() = default;

    virtual void run() = 0;
    virtual int kind() const { return noKind; } // for queues that keep some tasks when they drop the others
};
