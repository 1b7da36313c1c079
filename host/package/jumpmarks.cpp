/*
 * Makes, recognizes and writes the marks that let a slide link survive without its relationship. A
 * mark is made from the slide's package, put on a link, and later read back from the link's
 * action.
 */
#include "host/package/jumpmarks.h"

#include "host/package/package.h"

namespace package
{

namespace
{

constexpr std::string_view markStart = "ppaction://noaction?jump=";

} // namespace

bool isLink(pugi::xml_node node)
{
    return std::string_view(node.name()).starts_with("a:hlink") && node.attribute("r:id");
}

std::string jumpMark(const Part& slide)
{
    const Part* main = slide.package().mainPart();
    if (!main)
        return {};
    for (const Relationship& link : main->relationships()) {
        // Part names are compared without regard to case. A relationship that the slide list
        // doesn't use gives no mark, and the search goes on.
        if (link.external || link.target.compare(slide.name(), Qt::CaseInsensitive) != 0)
            continue;
        const pugi::xml_node list = main->root().child("p:sldIdLst");
        if (const pugi::xml_node entry = list.find_child_by_attribute("r:id", link.id.toUtf8().constData()))
            return std::string(markStart) + slide.package().origin().toStdString() + '-' +
                   entry.attribute("id").value();
    }
    return {};
}

std::string_view jumpMarkOf(pugi::xml_node node)
{
    if (!std::string_view(node.name()).starts_with("a:hlink"))
        return {};
    const std::string_view action = node.attribute("action").value();
    return action.starts_with(markStart) ? action : std::string_view();
}

void putJumpMark(pugi::xml_node link, const std::string& mark)
{
    // The attribute is emptied, not removed, so isLink() still holds for a marked link.
    link.attribute("r:id").set_value("");
    (link.attribute("action") ? link.attribute("action") : link.append_attribute("action")).set_value(mark.c_str());
}

} // namespace package
