/*
 * Carries what is said of texts in general from one presentation or master to another.
 * copyTextDefaults replaces the target's whole list in a change of its own, while
 * takeFreeTextSizes fills in sizes only and relies on the step its caller has open.
 */
#include "host/document/textdefaults.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/transactiontool.h"
#include "host/package/journal.h"

#include <string>

HRESULT copyTextDefaults(const _Presentation& source, _Presentation& target)
{
    if (&source == &target)
        return S_FALSE;
    return target.transactionTool().change([&] {
        package::Journal& journal = target.journal();
        const pugi::xml_node root = target.package().mainPart()->root();
        journal.removeChildren(root, {"p:defaultTextStyle"});
        // The element is made inside the loop, so a source without default levels leaves the
        // target without the element too.
        for (const pugi::xml_node level : source.package().mainPart()->root().child("p:defaultTextStyle").children())
            journal.insertCopy(journal.ensure(root, "p:defaultTextStyle"), level);
        return S_OK;
    });
}

void takeFreeTextSizes(const _Master& former, _Master& master)
{
    constexpr int levels = 9;
    // Sizes are in hundredths of a point, so this is 18 points.
    constexpr long long usualSize = 1800;
    package::Journal& journal = master.presentation().journal();
    const pugi::xml_node defaults = master.presentation().package().mainPart()->root().child("p:defaultTextStyle");
    const pugi::xml_node model = former.node().child("p:txStyles").child("p:otherStyle");
    const pugi::xml_node list = journal.ensure(journal.ensure(master.node(), "p:txStyles"), "p:otherStyle");
    for (int number = 1; number <= levels; ++number) {
        const std::string level = "a:lvl" + std::to_string(number) + "pPr";
        const auto sizeIn = [&](pugi::xml_node of) {
            return of.child(level.c_str()).child("a:defRPr").attribute("sz");
        };
        // If the presentation gives no size for level 2 and the former master says 2400, level 2
        // of the new master gets 2400; if the former says nothing either, it gets 1800.
        if (!sizeIn(defaults))
            journal.setAttribute(journal.ensure(journal.ensure(list, level.c_str()), "a:defRPr"), "sz",
                                 sizeIn(model).as_llong(usualSize));
    }
}
