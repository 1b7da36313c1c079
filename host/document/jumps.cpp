/*
 * Makes links that jump to slides follow slides that were copied. settle starts from the parts the
 * journal reports as holding jump marks, finds the slide for each mark in a map and rewrites or
 * removes the link. redirect does the same on one page for links to one known slide. Both write
 * through leadTo, which adds a relationship to the new slide and points the link at it.
 */
#include "host/document/jumps.h"

#include "host/document/presentation.h"
#include "host/document/relationtypes.h"
#include "host/package/journal.h"
#include "host/package/jumpmarks.h"
#include "host/package/nodes.h"

namespace jumps
{

namespace
{

void leadTo(package::Part& part, pugi::xml_node link, _Slide& slide)
{
    package::Journal& journal = slide.journal();
    journal.setAttribute(link, "r:id", journal.addRelationship(part, relation::slide, *slide.part()).toStdString());
    journal.setAttribute(link, "action", "ppaction://hlinksldjump");
}

} // namespace

void settle(_Presentation& presentation, const Targets& copies)
{
    package::Journal& journal = presentation.journal();
    const std::vector<package::Part*> parts = journal.takePartsWithJumpMarks();
    if (parts.empty())
        return;
    Targets targets = copies;
    // emplace leaves existing keys alone, so a copy handed in by the caller wins over an own slide
    // with the same mark.
    for (_Slide* slide : presentation.slides().all())
        targets.emplace(package::jumpMark(*slide->part()), slide);

    const package::Journal::AllBranches all(journal);
    const auto isMarked = [](pugi::xml_node node) { return !package::jumpMarkOf(node).empty(); };
    for (package::Part* part : parts)
        for (const pugi::xml_node link : package::findAll(part->root(), isMarked)) {
            if (const auto target = targets.find(package::jumpMarkOf(link)); target != targets.end())
                leadTo(*part, link, *target->second);
            else if (!presentation.isHidden())
                journal.remove(link);
        }
}

void redirect(SlideBase& page, const _Slide& from, _Slide& to)
{
    package::Part& part = *page.part();
    const package::Journal::AllBranches all(page.journal());
    for (const pugi::xml_node link : package::findAll(part.root(), package::isLink))
        if (part.target(QString::fromUtf8(link.attribute("r:id").value())) == from.part())
            leadTo(part, link, to);
    // The loop tells its links apart by these relationships, so they may go only after it.
    page.journal().removeRelationshipsTo(part, *from.part());
}

} // namespace jumps
