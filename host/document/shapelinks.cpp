/*
 * Swaps or clears the descriptive texts and the click and hover links of shapes, which are
 * attributes and children of the p:cNvPr element. Both entry points turn down shapes that are free
 * or take no tags, then make their edits through the journal inside one change of the transaction
 * tool. A swap needs both shapes on one page: links are copied as they stand, and the relationship
 * ids in them count only within one part.
 */
#include "host/document/shapelinks.h"

#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/shapetree.h"
#include "host/package/journal.h"

namespace
{

constexpr const char* textNames[] = {"descr", "title"};
constexpr const char* linkNames[] = {"a:hlinkClick", "a:hlinkHover"};

pugi::xml_node factsOf(const Shape& shape)
{
    return shapetree::nonVisual(shape.node()).child("p:cNvPr");
}

void writeText(package::Journal& journal, pugi::xml_node facts, const char* name, const std::string& text)
{
    // An absent attribute reads as empty text, so a shape without a title passes on that absence
    // rather than title="".
    if (text.empty())
        journal.removeAttribute(facts, name);
    else
        journal.setAttribute(facts, name, text);
}

void copyLink(package::Journal& journal, pugi::xml_node link, pugi::xml_node facts)
{
    // The new element only marks where the schema's order wants the link; the copy goes in beside
    // it and the marker leaves.
    const pugi::xml_node place = journal.insertOrdered(facts, link.name());
    journal.insertCopy(facts, link, place);
    journal.remove(place);
}

} // namespace

HRESULT swapLinksAndDescriptions(Shape& one, Shape& other)
{
    if (one.isFree() || other.isFree() || &one.page() != &other.page() || !one.takesTags() || !other.takesTags())
        return E_FAIL;
    if (&one == &other)
        return S_FALSE;
    return one.presentation().transactionTool().change([&] {
        package::Journal& journal = one.journal();
        const pugi::xml_node first = factsOf(one);
        const pugi::xml_node second = factsOf(other);
        for (const char* name : textNames) {
            // A copy of the text, because the next line overwrites or removes the attribute it
            // came from.
            const std::string text = first.attribute(name).value();
            writeText(journal, first, name, second.attribute(name).value());
            writeText(journal, second, name, text);
        }
        for (const char* name : linkNames) {
            const pugi::xml_node link = first.child(name);
            const pugi::xml_node otherLink = second.child(name);
            if (link)
                copyLink(journal, link, second);
            if (otherLink)
                copyLink(journal, otherLink, first);
            // The old links go only after both copies are made, since a removed node can't be
            // copied. If only the first shape has a click link, the second gains it and the first
            // ends up without.
            for (pugi::xml_node former : {link, otherLink})
                if (former)
                    journal.remove(former);
        }
        return S_OK;
    });
}

HRESULT removeLinkAndDescription(Shape& shape)
{
    if (shape.isFree() || !shape.takesTags())
        return E_FAIL;
    return shape.presentation().transactionTool().change([&] {
        const pugi::xml_node facts = factsOf(shape);
        for (const char* name : textNames)
            shape.journal().removeAttribute(facts, name);
        shape.journal().removeChildren(facts, {linkNames[0], linkNames[1]});
        return S_OK;
    });
}
