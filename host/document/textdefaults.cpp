#include "host/document/textdefaults.h"

#include "host/document/presentation.h"
#include "host/document/transactiontool.h"
#include "host/package/journal.h"

HRESULT copyTextDefaults(const _Presentation& source, _Presentation& target)
{
    if (&source == &target)
        return S_FALSE;
    return target.transactionTool().change([&] {
        package::Journal& journal = target.journal();
        const pugi::xml_node root = target.package().mainPart()->root();
        journal.removeChildren(root, {"p:defaultTextStyle"});
        for (const pugi::xml_node level : source.package().mainPart()->root().child("p:defaultTextStyle").children())
            journal.insertCopy(journal.ensure(root, "p:defaultTextStyle"), level);
        return S_OK;
    });
}
