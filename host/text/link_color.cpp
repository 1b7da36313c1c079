/*
 * Marks a link element so that its text keeps its own colour, by adding an extension to the link's
 * XML.
 */
#include "host/text/link_color.h"

#include "host/drawing/elements.h"

namespace text
{

const char ownLinkColor[] = "<a:extLst><a:ext uri=\"{A12FA001-AC4F-418D-AE19-62706E023703}\"><ahyp:hlinkClr "
                            "xmlns:ahyp=\"http://schemas.microsoft.com/office/drawing/2018/hyperlinkcolor\" "
                            "val=\"tx\"/></a:ext></a:extLst>";

WrittenElement withOwnColor(WrittenElement link)
{
    pugi::xml_document tree;
    pugi::xml_document extension;
    // A link that already has the extension, or can't be parsed, comes back unchanged.
    if (link.xml.contains("hlinkClr") || !tree.load_string(link.xml.constData()) ||
        !extension.load_string(ownLinkColor))
        return link;
    // An existing list gets only the inner "a:ext", as a second list must not stand beside it.
    if (pugi::xml_node list = tree.first_child().child("a:extLst"))
        list.append_copy(extension.first_child().first_child());
    else
        tree.first_child().append_copy(extension.first_child());
    link.xml = drawing::textOf(tree.first_child());
    return link;
}

} // namespace text
