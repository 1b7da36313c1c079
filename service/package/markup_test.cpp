/*
 * Checks the sequence of child elements that setFill() leaves behind, once for each of the three
 * lists that putInOrder() chooses from.
 */
#include "service/package/markup.h"

#include <gtest/gtest.h>

TEST(Markup, fillsStandWhereTheFormatWantsThem)
{
    // The first two cases replace a fill that is there; the third adds one where none was.
    const struct {
        const char* holder;
        QStringList order;
    } cases[] = {
        {"<p:spPr><a:xfrm/><a:prstGeom/><a:solidFill/><a:ln/><a:scene3d/></p:spPr>",
         {"a:xfrm", "a:prstGeom", "a:solidFill", "a:ln", "a:scene3d"}},
        {"<a:lnB><a:noFill/><a:prstDash/><a:headEnd/></a:lnB>", {"a:solidFill", "a:prstDash", "a:headEnd"}},
        {"<a:rPr><a:ln/><a:effectLst/><a:latin/></a:rPr>", {"a:ln", "a:solidFill", "a:effectLst", "a:latin"}},
    };
    for (const auto& [markup, order] : cases) {
        pugi::xml_document holder;
        holder.load_string(markup);
        setFill(holder.first_child(), "accent1");
        QStringList found;
        for (const pugi::xml_node child : holder.first_child().children())
            found += child.name();
        EXPECT_EQ(found, order);
    }
}
