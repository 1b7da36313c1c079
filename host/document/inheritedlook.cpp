/*
 * Takes from a placeholder the formatting of its own, so that what it inherits shows again, while
 * its place, its words and what belongs to their meaning stay. dropOwnLook() is the way in and
 * works inside one transaction: it edits the XML of each branch of the shape through the journal
 * and lays the text out anew at the end. strip() does the removing and is told what to keep, so
 * anything not named goes.
 */
#include "host/document/inheritedlook.h"

#include "host/document/branches.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/package/nodes.h"
#include "host/text/textbody.h"

#include <algorithm>

namespace
{

using package::Journal;

// All attributes and children but the named ones.
void strip(Journal& journal, pugi::xml_node node, std::initializer_list<std::string_view> kept)
{
    const auto goes = [&](const char* name) { return std::ranges::find(kept, name) == kept.end(); };
    for (pugi::xml_attribute attribute = node.first_attribute(); attribute;) {
        // The step to the next attribute comes before the removal, and the name is copied, since
        // both would be lost with the attribute.
        const std::string name = std::exchange(attribute, attribute.next_attribute()).name();
        // Namespace declarations stay, because names further down may depend on them.
        if (goes(name.c_str()) && !name.starts_with("xmlns"))
            journal.removeAttribute(node, name.c_str());
    }
    for (pugi::xml_node child = node.first_child(); child;)
        if (const pugi::xml_node one = std::exchange(child, child.next_sibling()); goes(one.name()))
            journal.remove(one);
}

void dropRunFormats(Journal& journal, pugi::xml_node text)
{
    const std::vector<pugi::xml_node> runs = package::findNamed(text, "a:r");
    for (const char* emphasis : {"b", "i", "u"}) {
        const auto stateOf = [&](pugi::xml_node run) {
            return std::string_view(run.child("a:rPr").attribute(emphasis).value());
        };
        // Emphasis that all runs share is a look of the whole text and goes; if only some have it,
        // it marks words and stays. The values are compared as written, so a missing one differs
        // from "0". Without runs front() is never reached.
        if (std::ranges::all_of(runs, [&](pugi::xml_node run) { return stateOf(run) == stateOf(runs.front()); }))
            for (const pugi::xml_node run : runs)
                if (const pugi::xml_node format = run.child("a:rPr"))
                    journal.removeAttribute(format, emphasis);
    }
    for (const pugi::xml_node format : package::findNamed(text, "a:rPr"))
        strip(journal, format,
              {"lang", "altLang", "b", "i", "u", "strike", "baseline", "noProof", "bmk", "a:highlight", "a:sym",
               "a:hlinkClick", "a:hlinkMouseOver", "a:rtl", "a:extLst"});
    // The end of a paragraph has no words to emphasise, so only its languages stay.
    for (const pugi::xml_node format : package::findNamed(text, "a:endParaRPr"))
        strip(journal, format, {"lang", "altLang"});
}

void dropTextFormats(Journal& journal, pugi::xml_node text)
{
    // The elements themselves remain, emptied of attributes and children. A missing one is a null
    // node, on which strip() does nothing.
    strip(journal, text.child("a:bodyPr"), {});
    strip(journal, text.child("a:lstStyle"), {});
    for (const pugi::xml_node format : package::findNamed(text, "a:pPr")) {
        if (format.child("a:buAutoNum")) // the number is a part of the words
            strip(journal, format, {"lvl", "rtl", "marL", "indent", "a:buAutoNum"});
        else
            strip(journal, format, {"lvl", "rtl"});
    }
    dropRunFormats(journal, text);
}

} // namespace

HRESULT dropOwnLook(Shape& placeholder)
{
    // Other shapes are refused with E_FAIL, before anything is changed.
    text::TextBody* body = placeholder.isPlaceholder() ? placeholder.drawing().textBody() : nullptr;
    if (!body)
        return E_FAIL;
    Journal& journal = placeholder.journal();
    return placeholder.presentation().transactionTool().change([&] {
        branches::editAll(journal, placeholder.node(), [&](pugi::xml_node one) {
            // With "a:xfrm" the shape keeps a position and size of its own, and with "a:blipFill"
            // its picture.
            strip(journal, one.child("p:spPr"), {"a:xfrm", "a:blipFill", "a:extLst"});
            journal.removeChildren(one, {"p:style"});
            dropTextFormats(journal, one.child("p:txBody"));
        });
        // Comes after all branches are edited, as the body's layout still has the old formats. Its
        // result decides on the whole change.
        return body->layoutNow();
    });
}
