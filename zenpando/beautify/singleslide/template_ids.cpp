/*
 * Gathers template numbers from the designs of the masters and the tags of the slides, passing
 * over those without one, and puts the current slide's own last.
 */
#include "zenpando/beautify/singleslide/template_ids.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/tags.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/base/template_tags.h"

using namespace BEAUTIFYDOCUMENT;

namespace
{

// Removes at most one entry, which is enough because neither list ever gets a number twice; a new
// number is simply appended.
void moveToEnd(QList<int>& ids, int id)
{
    ids.removeOne(id);
    ids.append(id);
}

} // namespace

UsedTemplates collectTemplateIds(_Presentation* presentation, const _Slide* current)
{
    UsedTemplates used;
    if (!presentation)
        return used;

    QString ofCurrentMaster;
    for (const _Master* master : presentation->designs().masters()) {
        const QString id = templateOf(master->design()).index;
        if (!id.isEmpty())
            moveToEnd(used.masterIds, id.toInt());
        if (current && current->design() == master->design())
            ofCurrentMaster = id;
    }
    // Waits for the end of the loop, or later masters would follow it: 5, 7, 9 with the current
    // slide on 5 becomes 7, 9, 5.
    if (!ofCurrentMaster.isEmpty())
        moveToEnd(used.masterIds, ofCurrentMaster.toInt());

    for (_Slide* slide : presentation->slides().all()) {
        const QString id = slide->tags().value(TagKey::templateIndex);
        if (slide == current)
            used.slideId = id;
        if (!id.isEmpty() && !used.slideIds.contains(id.toInt()))
            used.slideIds.append(id.toInt());
    }
    if (!used.slideId.isEmpty())
        moveToEnd(used.slideIds, used.slideId.toInt());
    return used;
}
