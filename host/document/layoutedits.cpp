/*
 * Creates layouts, adds and links placeholders, and moves paragraphs between shapes. The functions
 * check their arguments before they touch anything and then run their edits inside the transaction
 * tool's change, so that the steps of one call belong together. Where an edit can alter how text
 * fits its shape, the text body is laid out again as the last step of the same change.
 */
#include "host/document/layoutedits.h"

#include "host/document/blankpresentation.h"
#include "host/document/branches.h"
#include "host/document/presentation.h"
#include "host/document/relationtypes.h"
#include "host/document/shape.h"
#include "host/document/shapenode.h"
#include "host/document/shapetree.h"
#include "host/drawing/abstractshape.h"
#include "host/package/journal.h"
#include "host/text/textbody.h"

#include <limits>

namespace
{

// Pictures, graphic frames, groups and connectors have other element names and are turned down.
bool isTextShape(const Shape& shape)
{
    return !shape.isFree() && std::string_view(shape.node().name()) == "p:sp";
}

} // namespace

CustomLayout* createLayout(_Master& master, int code, int position)
{
    // A free master and an unknown code both end up as empty XML, and so as null.
    const QByteArray xml = master.isFree() ? QByteArray() : defaultLayoutXml(code, master.size());
    if (xml.isEmpty())
        return nullptr;
    _Presentation& presentation = master.presentation();
    CustomLayout* layout = nullptr;
    const HRESULT result = presentation.transactionTool().change([&] {
        package::Journal& journal = presentation.journal();
        package::Part& part = journal.addPart(presentation.package().freeName("/ppt/slideLayouts/slideLayout%1.xml"),
                                              content::slideLayout, std::string_view(xml.constData(), xml.size()));
        // Layout and master need a relationship each way: this one lets the layout find its
        // master, the one below lets the master's list name the layout.
        journal.addRelationship(part, relation::slideMaster, *master.part());
        // The id is asked of all designs, not counted within this master's list, because the
        // format wants it unique across masters and layouts.
        const unsigned id = presentation.designs().freeId();
        const pugi::xml_node list = journal.ensure(master.node(), "p:sldLayoutIdLst");
        pugi::xml_node before = position < 0 ? pugi::xml_node() : list.first_child();
        // Steps to the entry that the new one goes in front of. With three entries, position 2
        // stops at the third; position 3 or more runs off the list to a null node, which means the
        // end, as -1 does.
        for (int passed = 0; passed < position; ++passed)
            before = before.next_sibling();
        const pugi::xml_node entry = journal.insert(list, "p:sldLayoutId", before);
        journal.setAttribute(entry, "id", static_cast<long long>(id));
        journal.setAttribute(entry, "r:id",
                             journal.addRelationship(*master.part(), relation::slideLayout, part).toStdString());
        layout = presentation.layoutOf(&part);
        return layout ? S_OK : E_FAIL;
    });
    return succeeded(result) ? layout : nullptr;
}

Shape* appendPlaceholder(CustomLayout& layout, PlaceholderKind kind)
{
    if (layout.isFree() || kind == PlaceholderKind::None)
        return nullptr;
    Shape* shape = nullptr;
    const HRESULT code = layout.presentation().transactionTool().change([&] {
        shape = placeholder::addTo(layout, kind);
        return S_OK;
    });
    return succeeded(code) ? shape : nullptr;
}

HRESULT linkToPlaceholder(Shape& shape, const Shape& layoutPlaceholder)
{
    // Members of groups are refused, and so is a placeholder from any page but the one directly
    // above the shape's own, which for a slide is its layout.
    if (!isTextShape(shape) || shape.parentGroup() || !layoutPlaceholder.isPlaceholder() ||
        shape.page().parentPage() != &layoutPlaceholder.page())
        return E_FAIL;
    return shape.presentation().transactionTool().change([&] {
        branches::editAll(shape.journal(), shape.node(), [&](pugi::xml_node one) {
            // A shape still marked as a text box would contradict its new role as a placeholder.
            if (const pugi::xml_node own = shapetree::nonVisual(one).child("p:cNvSpPr"))
                shape.journal().removeAttribute(own, "txBox");
        });
        placeholder::link(shape, layoutPlaceholder);
        return S_OK;
    });
}

HRESULT dropOwnFrame(Shape& placeholder)
{
    // Without a source to inherit from, the shape would be left with no frame at all.
    if (!isTextShape(placeholder) || !placeholder.placeholderSource())
        return E_FAIL;
    return placeholder.presentation().transactionTool().change([&] {
        branches::editAll(placeholder.journal(), placeholder.node(), [&](pugi::xml_node one) {
            if (const pugi::xml_node frame = shapenode::transform(one))
                placeholder.journal().remove(frame);
        });
        // The inherited frame may have another size, so the text has to be fitted anew. A shape
        // without text is done here.
        text::TextBody* body = placeholder.drawing().textBody();
        return body ? body->layoutNow() : S_OK;
    });
}

HRESULT appendParagraphs(Shape& target, const Shape& source)
{
    // No text has that many paragraphs, so the position always means the end.
    return insertParagraphs(target, std::numeric_limits<int>::max(), source);
}

HRESULT insertParagraphs(Shape& target, int before, const Shape& source)
{
    text::TextBody* to = target.isFree() ? nullptr : target.drawing().textBody();
    const text::TextBody* from = source.isFree() ? nullptr : source.drawing().textBody();
    // A formula can't leave the alternate content around its shape.
    if (!to || !from || to == from || source.drawing().isEquation())
        return E_FAIL;
    // Length 1 is an empty text. It takes over the whole source, so no blank paragraph stays
    // behind, and the position plays no part.
    if (to->length() == 1)
        return to->copyFrom(*from);
    return target.presentation().transactionTool().change([&] {
        // The place is fixed before anything is inserted. Since each copy goes in front of the
        // same node, the order holds: X and Y put before paragraph 1 of A, B give A, X, Y, B.
        const auto paragraphs = to->node().children("a:p");
        const pugi::xml_node next =
            before < to->paragraphCount() ? *std::next(paragraphs.begin(), before) : pugi::xml_node();
        for (const pugi::xml_node paragraph : from->node().children("a:p"))
            target.journal().insertCopy(to->node(), paragraph, next);
        return to->layoutNow();
    });
}
