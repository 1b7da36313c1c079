/*
 * Puts the nodes of a page into their final order and settles which of them a shared shape belongs
 * to. On title and end pages, texts first take the whole text of the shapes they own, and nodes
 * left without a shape are dropped. The nodes are then sorted out: texts of the single kinds are
 * merged by kind, pictures are held back, and the rest go to the page at once. So the page gets
 * the rest first, then the single texts, then the pictures.
 */
#include "zenpando/beautify/recognition/answers/page_nodes.h"

#include "zenpando/document/commontree/pictures.h"
#include "zenpando/document/shapes/shape_text.h"

#include "host/document/slide.h"

using namespace beautify_common_data;

namespace beautify_ai_recognize
{

namespace
{

// Of these a page has one each. Where several share a shape, the first has the best claim to it.
const QVector<NodeType> singleKinds = {NodeType::Title, NodeType::SubTitle, NodeType::Author, NodeType::Company,
                                       NodeType::Date,  NodeType::Year,     NodeType::Contact};
// A smaller index is a better claim: Title is 0, Date 4, Text 7 and Span 8. Kinds that are not
// listed have index -1.
const QVector<NodeType> claims = singleKinds + QVector<NodeType>{NodeType::Text, NodeType::Span};

// An outline of one text stands for that text.
Span* textOf(const NodePtr& node)
{
    const auto* outline = dynamic_cast<OutLine*>(node.get());
    if (!outline)
        return dynamic_cast<Span*>(node.get());
    auto* only = outline->children().size() == 1 ? dynamic_cast<Span*>(outline->children()[0].get()) : nullptr;
    return only && only->children().empty() ? only : nullptr;
}

QHash<QString, const Span*> collectGuidOwners(const Nodes& nodes)
{
    QHash<QString, const Span*> owners;
    for (const NodePtr& node : nodes) {
        const Span* span = textOf(node);
        for (const QString& guid : span ? guidsOf(*span) : QStringList()) {
            const Span*& owner = owners[guid];
            const int claim = claims.indexOf(span->nodeType());
            // The first comer keeps a shape unless a listed kind with a smaller index follows. An
            // owner of an unlisted kind is never displaced, as no claim is below -1.
            if (!owner || (claim >= 0 && claim < claims.indexOf(owner->nodeType())))
                owner = span;
        }
    }
    return owners;
}

// On covers a shape is one text, whatever its lines are.
void useWholeShapeTexts(Nodes& nodes, _Slide& slide, const ShapeGuids& guids)
{
    // Owners are settled before anything is erased. A node goes only if it owns none of its
    // shapes, so no owner is freed while others are still compared with it. With a Title and a
    // Date in one shape, the Title gets the whole text and the Date goes.
    const QHash<QString, const Span*> owners = collectGuidOwners(nodes);
    std::erase_if(nodes, [&](const NodePtr& node) {
        Span* span = textOf(node);
        if (!span || guidsOf(*span).isEmpty())
            return false;
        QStringList texts;
        for (const QString& guid : guidsOf(*span)) {
            if (owners[guid] != span)
                continue;
            texts.append(QString());
            BEAUTIFYDOCUMENT::getShapeText(slide.shapes().findById(guids.key(guid, -1)), &texts.last());
            texts.last() = texts.last().trimmed();
        }
        span->text = texts.join(QString());
        return texts.isEmpty();
    });
}

void mergeSameKindSpan(Span& earlier, const Span& later)
{
    earlier.text += QLatin1Char(' ') + later.text;
    // guidsOf is read before the list is set, so a guid that stood alone in shapeGuid is kept.
    earlier.shapeGuids = guidsOf(earlier) + guidsOf(later);
    earlier.shapeGuids.removeDuplicates();
}

NodePtr asGroundWhenLarge(NodePtr node, const Page& page)
{
    constexpr double groundShare = 0.8;
    const auto& picture = static_cast<const Picture&>(*node);
    // On a page of 960 by 540 the limit is 414720: a picture of 960 by 440 becomes the ground, one
    // of 900 by 450 does not. The cast to double keeps the product from overflowing int.
    if (double(picture.width) * picture.height < groundShare * page.width * page.height)
        return node;
    auto ground = std::make_unique<BgPicture>();
    static_cast<Picture&>(*ground) = picture;
    return ground;
}

} // namespace

void arrangePageNodes(Page& page, Nodes nodes, _Slide& slide, const ShapeGuids& guids)
{
    if (page.type == PageType::Title || page.type == PageType::End)
        useWholeShapeTexts(nodes, slide, guids);

    Nodes singles, pictures;
    for (NodePtr& node : nodes) {
        const NodeType type = node->nodeType();
        const auto earlier = std::ranges::find(singles, type, &TreeNodeBase::nodeType);
        if (earlier != singles.end())
            mergeSameKindSpan(static_cast<Span&>(**earlier), static_cast<Span&>(*node));
        else if (singleKinds.contains(type))
            singles.push_back(std::move(node));
        else if (type == NodeType::Picture)
            pictures.push_back(std::move(node));
        else
            page.addChild(std::move(node));
    }
    for (NodePtr& node : singles)
        page.addChild(std::move(node));
    // A lone picture stays a Picture even if it fills the page. Moving nodes out leaves the size
    // of the vector as it is, so the test holds for the whole loop.
    for (NodePtr& node : pictures)
        page.addChild(pictures.size() > 1 ? asGroundWhenLarge(std::move(node), page) : std::move(node));
}

} // namespace beautify_ai_recognize
