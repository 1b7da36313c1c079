/*
 * Turns a slide made of placeholders into a page tree whose nodes point back at their shapes by
 * guid. buildLayoutCommonData() first makes the root and its attachment, since the builder writes
 * the attachment's id into the nodes, and then picks a page by the slide's layout code. The
 * comparison and two-object pages are strict: they give null when the slide doesn't fit them, and
 * the plain placeholder page takes over. That page tries the recognizer's result for one shape and
 * otherwise goes by the kind of placeholder. A null from there means that the slide gets no tree
 * at all.
 */
#include "zenpando/convert/slide/layout/layout_tree.h"

#include "host/document/design.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/document/smartart.h"
#include "host/drawing/abstractshape.h"
#include "zenpando/beautify/recognition/answers/classifier_answers.h"
#include "zenpando/convert/slide/layout/klayoutrecognizerunner.h"
#include "zenpando/convert/slide/layout/paragraph_outlines.h"
#include "zenpando/convert/slide/layout/placeholder_pairs.h"
#include "zenpando/document/commontree/pictures.h"
#include "zenpando/document/commontree/spans.h"

#include <algorithm>

using namespace beautify_common_data;

namespace slide_convert
{

namespace
{

bool isPageFurniture(PlaceholderKind kind)
{
    return kind == PlaceholderKind::SlideNumber || kind == PlaceholderKind::Footer || kind == PlaceholderKind::Header;
}

std::optional<DiagramType> smartArtDiagramType(const QString& category)
{
    // The category has to match a key exactly. Another one gives no type, and smartArtDiagram()
    // then gives null instead of a diagram of some default type.
    static const QMap<QString, DiagramType> types = {
        {"List", DiagramType::Sequence},         {"Process", DiagramType::Step},
        {"Cycle", DiagramType::Circle},          {"Pyramid", DiagramType::Pyramid},
        {"Relationship", DiagramType::Discrete}, {"Hierarchy", DiagramType::Hierarchy},
        {"Picture", DiagramType::Picture},       {"Matrix", DiagramType::Matrix}};
    return types.contains(category) ? std::optional(types[category]) : std::nullopt;
}

// The nodes of one slide. They name their shapes and the slide's file.
class LayoutPageBuilder
{
public:
    LayoutPageBuilder(const KLayoutRecognizeRunner& recognized, _Slide& slide, const ShapeGuids& guids,
                      const QString& attachmentId)
        : m_recognized(recognized)
        , m_slide(slide)
        , m_guids(guids)
        , m_attachmentId(attachmentId)
    {
        for (Shape* shape : slide.shapes().range()) {
            const auto kind = PlaceholderKind(shape->placeholderKind());
            // Slide numbers, footers and headers must stay out: the comparison page refuses them
            // as unknown kinds, and placeholderNode() has no node for them, so one with content
            // would cost the slide its tree.
            if (!isPageFurniture(kind))
                m_placeholders.insert(shape->id(), {shapeRectInPoints(*shape), kind, shape});
        }
    }

    // Each is null when the slide isn't like that.
    std::unique_ptr<Page> buildComparisonPage() const;
    std::unique_ptr<Page> buildTwoObjectsPage() const;
    std::unique_ptr<Page> buildPlaceholderPage() const;

private:
    std::unique_ptr<Page> newPage() const;
    NodePtr recognizedNode(Shape& shape) const;
    NodePtr placeholderNode(const PlaceholderInfo& placeholder) const;
    NodePtr contentNode(Shape& shape) const;
    NodePtr buildPairItem(const Shape& heading, const Shape& content) const;
    NodePtr smartArtDiagram(const Shape& shape) const;
    void appendSmartArtNodes(OutLine& outline, const std::vector<SmartArtNode>& nodes, const QString& guid) const;

    template<typename Node>
    std::unique_ptr<Node> textNode(const Shape& shape) const
    {
        auto node = std::make_unique<Node>();
        node->attachmentId = m_attachmentId;
        node->shapeGuid = m_guids.value(shape.id());
        node->text = shapeText(shape);
        // True for plain text nodes alone; titles, subtitles and dates come from the same template
        // and get false.
        node->copyUserTextbox = node->nodeType() == NodeType::Text;
        return node;
    }
    // For content that isn't carried over as words: the node has the guid of the shape and its
    // size in whole points, and what it shows stays in the slide's file.
    template<typename Node>
    std::unique_ptr<Node> pictureNode(const Shape& shape) const
    {
        auto node = std::make_unique<Node>();
        const QRect rectangle = shapeRectInPoints(shape);
        node->attachmentId = m_attachmentId;
        node->shapeGuid = m_guids.value(shape.id());
        node->width = rectangle.width();
        node->height = rectangle.height();
        return node;
    }

    // The slide, the guids and the recognition are held by reference, so they have to outlive the
    // builder, as they do within buildLayoutCommonData().
    const KLayoutRecognizeRunner& m_recognized;
    _Slide& m_slide;
    const ShapeGuids& m_guids;
    const QString m_attachmentId;
    // Sorted by shape id, so a loop over it follows the ids and not the order of the shapes on the
    // slide.
    Placeholders m_placeholders;
};

std::unique_ptr<Page> LayoutPageBuilder::newPage() const
{
    auto page = std::make_unique<Page>();
    const QSize size = slideSizeInPoints(&m_slide.presentation());
    page->type = pageTypeFromLayout(m_slide);
    page->width = size.width();
    page->height = size.height();
    page->attachmentId = m_attachmentId;
    return page;
}

std::unique_ptr<Page> LayoutPageBuilder::buildPlaceholderPage() const
{
    std::unique_ptr<Page> page = newPage();
    for (Shape* shape : m_slide.shapes().range()) { // in their order, not in that of their ids
        if (!m_placeholders.contains(shape->id()))
            continue;
        const PlaceholderInfo placeholder = m_placeholders[shape->id()];
        // A title stays even when it has no content. Other placeholders without content, a center
        // title among them, are passed over.
        if (placeholder.kind != PlaceholderKind::Title && !placeholder::hasContent(*shape))
            continue;
        // The shape that the recognizer has looked at is tried as a list or diagram first. If that
        // gives null, it is treated like the others, so a failed recognition costs only the finer
        // structure.
        NodePtr node = shape->id() == m_recognized.diagramShapeId() ? recognizedNode(*shape) : nullptr;
        if (!node)
            node = placeholderNode(placeholder);
        // Going on without this part would lose content unnoticed, so the whole page is given up.
        if (!node)
            return nullptr;
        page->addChild(std::move(node));
    }
    return page;
}

// The one text of the slide as a list, or as the points that the classifier has found.
NodePtr LayoutPageBuilder::recognizedNode(Shape& shape) const
{
    const QString guid = m_guids.value(shape.id());
    if (m_recognized.diagramAnswer().isEmpty()) {
        const QList<ParagraphInfo> paragraphs = paragraphList(shape, false);
        // One bullet or one deeper level is enough to make a list. Three plain paragraphs all have
        // level 0, so the result is null and the caller uses the node for the placeholder's kind.
        const bool hasLevels = std::any_of(paragraphs.begin(), paragraphs.end(),
                                           [](const ParagraphInfo& paragraph) { return paragraph.level >= 1; });
        std::unique_ptr<OutLine> outline = hasLevels ? paragraphsOutline(paragraphs, guid, m_attachmentId) : nullptr;
        // Bulleted paragraphs without words do have levels but leave no entries, so the outline is
        // checked as well.
        return outline && !outline->children().empty() ? std::move(outline) : nullptr;
    }
    auto diagram = std::make_unique<Diagram>();
    beautify_ai_recognize::ClassifierAnswerContext context(&m_slide.presentation());
    int itemCount = 0;
    // Whatever a failed parse has put into the diagram is dropped with it, and the caller falls
    // back to the placeholder's kind.
    if (!beautify_ai_recognize::parseTextDiagramAnswer(context, QJsonDocument(m_recognized.diagramAnswer()), *diagram,
                                                       &itemCount, {.shapeGuid = guid, .attachmentId = m_attachmentId}))
        return nullptr;
    diagram->attachmentId = m_attachmentId;
    diagram->shapeGuid = guid;
    return diagram;
}

NodePtr LayoutPageBuilder::placeholderNode(const PlaceholderInfo& placeholder) const
{
    const Shape& shape = *placeholder.shape;
    switch (placeholder.kind) {
    case PlaceholderKind::Title:
    case PlaceholderKind::CenterTitle:
        return textNode<Title>(shape);
    case PlaceholderKind::Subtitle:
        return textNode<SubTitle>(shape);
    case PlaceholderKind::Date:
        return textNode<Date>(shape);
    case PlaceholderKind::Chart:
        return pictureNode<Chart>(shape);
    case PlaceholderKind::Table:
        return pictureNode<beautify_common_data::Table>(shape);
    case PlaceholderKind::SmartArt:
        // The kind only tells what the placeholder is meant for. One that holds no SmartArt is
        // read as text.
        return shape.hasSmartArt() ? smartArtDiagram(shape) : textNode<Text>(shape);
    case PlaceholderKind::Media:
        return pictureNode<Video>(shape);
    case PlaceholderKind::Picture:
        return pictureNode<Picture>(shape);
    // These two kinds don't tell what has been put in, so contentNode() looks at the shape itself.
    case PlaceholderKind::Body:
    case PlaceholderKind::Object:
        return contentNode(*placeholder.shape);
    // A kind without a node; the null makes buildPlaceholderPage() give up.
    default:
        return nullptr;
    }
}

// The first match decides, so the order counts: a shape that has text becomes a text node even if
// it is something else too. Null when nothing fits.
NodePtr LayoutPageBuilder::contentNode(Shape& shape) const
{
    const drawing::AbstractShape& drawn = shape.drawing();
    if (drawn.hasText())
        return textNode<Text>(shape);
    if (drawn.hasChart())
        return pictureNode<Chart>(shape);
    if (drawn.hasTable())
        return pictureNode<beautify_common_data::Table>(shape);
    if (drawn.hasSmartArt())
        return smartArtDiagram(shape);
    if (drawn.mediaType() == 0)
        return pictureNode<Video>(shape);
    if (drawn.mediaType() == 2)
        return pictureNode<Audio>(shape);
    return drawn.isPicture() ? pictureNode<Picture>(shape) : nullptr;
}

// Makes one diagram item of each heading and the object paired with it. The objects are checked
// first, as pairing and nodes are of no use when one of them is neither a picture nor text.
std::unique_ptr<Page> LayoutPageBuilder::buildComparisonPage() const
{
    int pictures = 0;
    for (const PlaceholderInfo& one : m_placeholders) {
        if (one.kind != PlaceholderKind::Object)
            continue;
        if (one.shape->drawing().isPicture())
            ++pictures;
        else if (!one.shape->drawing().hasText())
            return nullptr;
    }
    const std::optional<QMap<int, int>> pairs = pairNearestPlaceholders(m_placeholders);
    // The sides have to be alike: two objects are either two pictures or two texts. One picture
    // beside one text gives a count of 1, and the slide isn't treated as a comparison.
    if ((pictures != 0 && pictures != 2) || !pairs)
        return nullptr;

    std::unique_ptr<Page> page = newPage();
    auto diagram = std::make_unique<Diagram>();
    // A body or object without a partner ends the attempt, and so does another kind, even when
    // empty. Objects add nothing at their own turn, since buildPairItem() reads them together with
    // their heading. The items therefore stand in the order of the headings' ids.
    for (auto one = m_placeholders.begin(); one != m_placeholders.end(); ++one) {
        const bool isHeading = one->kind == PlaceholderKind::Body;
        if (one->kind == PlaceholderKind::Title || one->kind == PlaceholderKind::CenterTitle)
            page->addChild(textNode<Title>(*one->shape));
        else if (one->kind == PlaceholderKind::Subtitle)
            page->addChild(textNode<SubTitle>(*one->shape));
        else if (one->kind == PlaceholderKind::Date)
            page->addChild(textNode<Date>(*one->shape));
        else if ((!isHeading && one->kind != PlaceholderKind::Object) || !pairs->contains(one.key()))
            return nullptr;
        else if (isHeading)
            diagram->addChild(buildPairItem(*one->shape, *m_placeholders[pairs->value(one.key())].shape));
    }
    // Added after the loop, so it follows the titles and the date whatever their ids are.
    page->addChild(std::move(diagram));
    return page;
}

NodePtr LayoutPageBuilder::buildPairItem(const Shape& heading, const Shape& content) const
{
    auto item = std::make_unique<DiagramItem>();
    item->addChild(textNode<Title>(heading));
    const QString guid = m_guids.value(content.id());
    if (content.drawing().isPicture()) {
        // Made by hand and not by pictureNode(), so width and height aren't set from the shape.
        auto picture = std::make_unique<Picture>();
        picture->attachmentId = m_attachmentId;
        picture->shapeGuid = guid;
        item->addChild(std::move(picture));
    } else {
        // Comes back non-null even for a shape without words, so it can be used unchecked.
        std::unique_ptr<OutLine> outline = outlineFromShape(content, guid, m_attachmentId);
        outline->isDiagram = false;
        item->addChild(std::move(outline));
    }
    return item;
}

// Makes one item of each filled text placeholder, without looking at places or pairs. Titles and
// dates go straight to the page and so come before the diagram.
std::unique_ptr<Page> LayoutPageBuilder::buildTwoObjectsPage() const
{
    std::unique_ptr<Page> page = newPage();
    auto diagram = std::make_unique<Diagram>();
    for (const PlaceholderInfo& one : m_placeholders) {
        if (one.kind == PlaceholderKind::Title) {
            page->addChild(textNode<Title>(*one.shape));
            continue;
        }
        if (one.kind == PlaceholderKind::Date) {
            page->addChild(textNode<Date>(*one.shape));
            continue;
        }
        const bool isText = (one.kind == PlaceholderKind::Body || one.kind == PlaceholderKind::Object) &&
                            one.shape->drawing().hasText();
        // Content that isn't text, or text in a kind not handled here such as a subtitle, has no
        // place on this page. An empty placeholder does no harm and is skipped below.
        if (!isText && placeholder::hasContent(*one.shape))
            return nullptr;
        if (!isText)
            continue;
        auto item = std::make_unique<DiagramItem>();
        item->addChild(textNode<Text>(*one.shape));
        diagram->addChild(std::move(item));
    }
    // One text alone is nothing to set side by side; the caller then builds the placeholder page.
    if (diagram->children().size() < 2)
        return nullptr;
    page->addChild(std::move(diagram));
    return page;
}

// Top nodes become items with a title, and what is below them becomes nested outlines. A node
// "Plan" with a child "Build" that has a child "Test" gives an item titled "Plan", whose outline
// holds "Build", which holds "Test". All of them name the one shape, as the nodes have no guids of
// their own here.
NodePtr LayoutPageBuilder::smartArtDiagram(const Shape& shape) const
{
    const SmartArt art = SmartArt::of(shape);
    const std::optional<DiagramType> type = smartArtDiagramType(art.category);
    if (!type)
        return nullptr;
    const QString guid = m_guids.value(shape.id());
    auto diagram = std::make_unique<Diagram>();
    diagram->type = *type;
    diagram->shapeGuid = guid;
    diagram->attachmentId = m_attachmentId;
    for (const SmartArtNode& node : art.nodes) {
        auto title = std::make_unique<Title>();
        title->text = node.text.simplified();
        title->shapeGuid = guid;
        title->attachmentId = m_attachmentId;
        auto item = std::make_unique<DiagramItem>();
        item->addChild(std::move(title));
        if (!node.children.empty()) {
            // Only a holder for the children: it gets neither text nor a guid.
            auto outline = std::make_unique<OutLine>();
            appendSmartArtNodes(*outline, node.children, guid);
            item->addChild(std::move(outline));
        }
        diagram->addChild(std::move(item));
    }
    return diagram;
}

void LayoutPageBuilder::appendSmartArtNodes(OutLine& outline, const std::vector<SmartArtNode>& nodes,
                                            const QString& guid) const
{
    for (const SmartArtNode& node : nodes) {
        auto entry = std::make_unique<OutLine>();
        entry->text = node.text.simplified();
        entry->attachmentId = m_attachmentId;
        entry->addShapeGuid(guid);
        // Goes as deep as the nodes do and ends at those without children, for which the loop has
        // nothing to do.
        appendSmartArtNodes(*entry, node.children, guid);
        outline.addChild(std::move(entry));
    }
}

} // namespace

RootPtr buildLayoutCommonData(const KLayoutRecognizeRunner& recognized, _Slide& slide, const ShapeGuids& guids)
{
    auto root = std::make_shared<Root>();
    // The root has to exist by now, because the attachment is added to it and the builder needs
    // the id that comes back.
    const LayoutPageBuilder builder(recognized, slide, guids, addPresentationAttachment(*root));
    std::unique_ptr<Page> page;
    if (slide.layoutCode() == LayoutComparison)
        page = builder.buildComparisonPage();
    else if (slide.layoutCode() == LayoutTwoObjects)
        page = builder.buildTwoObjectsPage();
    // Reached by all other layouts, and by slides that have one of the two layouts above but not
    // the content for it.
    if (!page)
        page = builder.buildPlaceholderPage();
    if (!page)
        return nullptr;
    root->rootNode = std::move(page);
    return root;
}

PageType pageTypeFromLayout(const _Slide& slide)
{
    static const QMap<QString, PageType> byName = {{"标题幻灯片", PageType::Title},
                                                   {"目录", PageType::Contents},
                                                   {"节标题", PageType::SectionTitle},
                                                   {"末尾幻灯片", PageType::End}};
    const int code = slide.layoutCode();
    if (code == LayoutTitle)
        return PageType::Title;
    if (code == LayoutSectionHeader)
        return PageType::SectionTitle;
    // A code that names a certain layout is trusted over the layout's name. Only custom and unset
    // ones are looked up: a custom layout called "目录" gives Contents, and an unlisted name gives
    // Text.
    const bool goesByName = code == LayoutCustom || code == LayoutUnset;
    return goesByName && slide.layout() ? byName.value(slide.layout()->name(), PageType::Text) : PageType::Text;
}

} // namespace slide_convert
