/*
 * Answers questions about a slide and the tree of its content: whether the slide is blank, what
 * type of page the tree describes and how many items its diagram has. Blankness is judged by
 * matching the slide's shapes against the placeholders that its layout calls for. The tree
 * functions go through pageOf, so a root without a Page gets their fallback values.
 */
#include "zenpando/beautify/singleslide/slide_content.h"

#include "host/document/design.h"
#include "host/document/notespage.h"
#include "host/document/placeholder.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/slide.h"
#include "host/package/package.h"
#include "host/runtime/language.h"
#include "host/text/textbody.h"
#include "zenpando/document/commontree/diagrams.h"
#include "zenpando/document/commontree/root.h"
#include "zenpando/document/shapes/drawing_shapes.h"

#include <algorithm>

using namespace beautify_common_data;

namespace
{

// Asked only for LayoutCustom, a code that says nothing about the placeholders, so the name
// decides; it is compared with the translated names.
bool isContentLayout(const CustomLayout& layout)
{
    return layout.name() == ovrt::kCachedTr("pando_pandocore", "Content", "QV_LAYOUT_LARGEOBJECT") ||
           layout.name() == ovrt::kCachedTr("pando_pandocore", "Content Only", "QV_LAYOUT_CONTENTONLY");
}

QVector<PlaceholderType> placeholdersOfLayout(const CustomLayout& layout)
{
    using Type = PlaceholderType;
    switch (layout.code()) {
    case LayoutTitleOnly:
        return {Type::Title};
    case LayoutLargeObject:
        return {Type::Object};
    case LayoutObject:
        return {Type::Title, Type::Object};
    case LayoutVerticalTitle:
        return {Type::VerticalTitle, Type::VerticalBody};
    case LayoutCustom:
        return isContentLayout(layout) ? QVector<Type>{Type::Object} : QVector<Type>();
    default:
        // An empty list never matches, since isBlankSlide has already dealt with slides that have
        // no shapes; so with any other layout a single shape makes the slide count as not blank.
        return {};
    }
}

// Each shape strikes one entry from the copied list, so the order is free but the number isn't:
// {Title, Object} fits an object followed by a title, while two titles fail at the second.
bool matchEmptyPlaceholders(const ShapeRange& shapes, QVector<PlaceholderType> expected)
{
    if (shapes.count() != expected.size())
        return false;
    for (Shape* shape : shapes)
        if (!shape->isPlaceholder() || placeholder::hasContent(*shape) ||
            !expected.removeOne(PlaceholderType(shape->placeholderType())))
            return false;
    return true;
}

text::TextBody* notesBody(_Slide& slide)
{
    NotesPage* notes = NotesPage::of(slide.presentation(), slide.part()->firstTarget("/notesSlide"));
    Shape* shape = notes ? notes->textShape() : nullptr;
    return shape ? BEAUTIFYDOCUMENT::getShapeTextBody(BEAUTIFYDOCUMENT::getDrawingShape(shape)) : nullptr;
}

} // namespace

bool isBlankSlide(_Slide* slide)
{
    if (!slide || slide->isFree())
        return false;
    const ShapeRange shapes = slide->shapes().range();
    if (shapes.count() == 0)
        return true;
    const CustomLayout* layout = slide->layout();
    return layout && matchEmptyPlaceholders(shapes, placeholdersOfLayout(*layout));
}

HRESULT copyNotes(_Slide& source, _Slide& target)
{
    if (source.notesText() == target.notesText() && source.notesText().isEmpty())
        return S_OK; // no page is made for nothing
    if (const HRESULT code = target.setNotesText(source.notesText()); failed(code))
        return code;
    const text::TextBody* from = notesBody(source);
    text::TextBody* to = notesBody(target);
    // Without a text body on either side the plain text set above stays, and that counts as
    // success.
    return from && to ? to->copyFrom(*from) : S_OK;
}

const Page* pageOf(const Root& root)
{
    // An empty rootNode needs no check of its own: dynamic_cast turns null into null, as it does a
    // node that is no Page.
    return dynamic_cast<const Page*>(root.rootNode.get());
}

QString pageTypeName(const Root& root)
{
    static const char* const names[] = {"title", "contents", "sectionTitle", "text", "endPage"};
    const Page* page = pageOf(root);
    // PageType's values are the indexes, so the names must keep the order of that enumeration. A
    // tree without a page passes for text.
    return names[int(page ? page->type : PageType::Text)];
}

int countPageItems(const Root& root)
{
    const Page* page = pageOf(root);
    if (!page)
        return 0;
    const auto isDiagram = [](const NodePtr& node) { return node->nodeType() == NodeType::Diagram; };
    const auto found = std::ranges::find_if(page->children(), isDiagram);
    const auto* diagram = found == page->children().end() ? nullptr : dynamic_cast<const ContainerNode*>(found->get());
    if (!diagram)
        return 0;
    // A lone container is taken for a wrapper and entered: a diagram around one container with
    // three items gives 3.
    if (diagram->children().size() == 1)
        if (const auto* inner = dynamic_cast<const ContainerNode*>(diagram->children().front().get()))
            diagram = inner;
    const auto isItem = [](const NodePtr& node) {
        return node->nodeType() == NodeType::DiagramItem || node->nodeType() == NodeType::Span;
    };
    // When the lone child entered above was itself an item, its children may hold no items; the
    // count of 0 is then raised to 1.
    return std::max<int>(std::ranges::count_if(diagram->children(), isItem), 1);
}
