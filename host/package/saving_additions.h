// What only the file holds: tag parts, lists of controls, and no traces of what was deleted. It is put into the parts
// for the time of saving and taken back afterwards, in place: the document never sees it, and neither does its journal.
#pragma once

#include "host/package/journal.h"
#include "host/package/tags.h"

namespace package
{

class SavingAdditions
{
public:
    SavingAdditions(Package& package, SaveKind kind);
    ~SavingAdditions();
    SavingAdditions(const SavingAdditions&) = delete;

private:
    void add(SaveKind kind);
    void takeBack();
    void writeTags();
    void writeThumbnail();
    void leaveOutUnused(Part& part);
    void leaveOutMacros(Part& presentation);

    Package& m_package;
    const size_t m_partCount;
    Journal m_journal;
    TagWriter m_tags;
};

} // namespace package
