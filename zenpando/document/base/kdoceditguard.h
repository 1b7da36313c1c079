// Holds many edits of a presentation together while they are made. They stay, whatever happens, and the user's list
// gets no step of its own for them.
#pragma once

#include <memory>

class TransactionTool;
class _Presentation;

class KDocEditGuard
{
public:
    explicit KDocEditGuard(_Presentation& presentation);
    ~KDocEditGuard();
    KDocEditGuard(const KDocEditGuard&) = delete;
    KDocEditGuard& operator=(const KDocEditGuard&) = delete;

private:
    TransactionTool& m_tool;
    std::weak_ptr<const void> m_alive; // the presentation may go first
};
