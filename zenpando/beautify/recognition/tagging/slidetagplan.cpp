#include "zenpando/beautify/recognition/tagging/slidetagplan.h"

#include "zenpando/beautify/recognition/answers/page_nodes.h"
#include "zenpando/beautify/recognition/irecognizemarkingtag.h"
#include "zenpando/document/base/tag_keys.h"
#include "zenpando/document/commontree/pictures.h"
#include "zenpando/document/units/recognized_units.h"

#include "host/document/slide.h"

#include <QSet>

using namespace beautify_common_data;

namespace beautify_ai_recognize
{

namespace
{

constexpr int templateIndexStep = 7;
const QStringList pageKinds = {"title", "contents", "sectionTitle", "text", "endPage"};

struct UnitKind {
    QString type; // empty for what gets no tags
    QString subType;
};
const UnitKind plainText{"f", "a"};

UnitKind unitTypeForNodeType(const TreeNodeBase& node)
{
    static const std::map<NodeType, UnitKind> kinds = {
        {NodeType::Span, plainText},       {NodeType::Title, {"a"}},           {NodeType::SubTitle, {"b"}},
        {NodeType::Text, plainText},       {NodeType::Author, {"f", "b"}},     {NodeType::Date, {"f", "c"}},
        {NodeType::SectionNum, {"e"}},     {NodeType::ItemNum, {"i", "d"}},    {NodeType::Year, {"f", "e"}},
        {NodeType::Company, {"f", "g"}},   {NodeType::Contact, {"f", "d"}},    {NodeType::Logo, {"j"}},
        {NodeType::BgPicture, {"i", "h"}}, {NodeType::ContentOrnament, {"i"}}, {NodeType::Qrcode, {"i", "j"}},
        {NodeType::Video, {"θ"}},          {NodeType::Picture, {"j"}},         {NodeType::Table, {"β"}},
        {NodeType::Chart, {"α"}}};
    const auto kind = kinds.find(node.nodeType());
    return kind == kinds.end() ? UnitKind() : kind->second;
}

QVector<int> collectNodeShapeIds(const TreeNodeBase& node)
{
    if (const auto* picture = dynamic_cast<const Picture*>(&node))
        return {picture->shapeGuid.toInt()};
    QVector<int> ids;
    if (const auto* span = dynamic_cast<const Span*>(&node))
        for (const QString& guid : guidsOf(*span))
            ids += guid.toInt();
    return ids;
}

// Shapes that several of the nodes below name.
QSet<int> sharedShapesBelow(const TreeNodeBase& node)
{
    QSet<int> seen, shared;
    visitDescendants(node, [&](const TreeNodeBase& below) {
        for (const int id : collectNodeShapeIds(below))
            (seen.contains(id) ? shared : seen).insert(id);
    });
    return shared;
}

class Planner
{
public:
    QVector<UnitTagRecord> plan(const Page& page)
    {
        // A box that still holds several texts is what the most important of them is.
        for (const NodeType first : {NodeType::Title, NodeType::SubTitle})
            for (const NodePtr& node : page.children())
                if (node->nodeType() == first)
                    addUnit(*node, unitTypeForNodeType(*node));
        for (const NodePtr& node : page.children()) {
            if (const auto* diagram = dynamic_cast<Diagram*>(node.get()))
                addDiagramTagRecords(*diagram);
            else if (const auto* outline = dynamic_cast<OutLine*>(node.get()))
                addOutlineTagRecords(*outline, page.type);
            else if (node->nodeType() != NodeType::Year)
                addUnit(*node, unitTypeForNodeType(*node));
        }
        for (const NodePtr& node : page.children())
            if (node->nodeType() == NodeType::Year)
                addUnit(*node, unitTypeForNodeType(*node));
        return m_units;
    }

private:
    // Null when all its shapes have their record.
    UnitTagRecord* addUnit(const TreeNodeBase& node, const UnitKind& kind, const QString& index = QStringLiteral("1"))
    {
        UnitTagRecord record{collectNodeShapeIds(node), {{TagKey::unitIndex, index}, {TagKey::unitType, kind.type}}};
        for (const int id : qAsConst(m_planned))
            record.shapeIds.removeAll(id);
        if (kind.type.isEmpty() || record.shapeIds.isEmpty())
            return nullptr;
        if (!kind.subType.isEmpty())
            record.tags += {TagKey::unitSubType, kind.subType};
        m_planned += record.shapeIds;
        m_units += record;
        return &m_units.last();
    }

    void addItemUnit(const TreeNodeBase& node, const UnitKind& kind, int item, int position)
    {
        if (kind.type.isEmpty())
            return;
        const QString type = "l_h_" + kind.type;
        const QString index = QStringLiteral("1_%1_%2").arg(item).arg(position);
        if (UnitTagRecord* record = addUnit(node, {type, kind.subType}, index))
            record->tags += {{TagKey::templateCategory, "diagram"},
                             {TagKey::templateIndex, QString::number(m_templateIndex)},
                             {TagKey::unitId, QStringLiteral("diagram%1*%2*%3").arg(m_templateIndex).arg(type, index)},
                             {TagKey::diagramGroupCode, "l1-1"},
                             {TagKey::tagVersion, "2.0"}};
    }

    void addPlainTexts(const TreeNodeBase& node)
    {
        visitDescendants(node, [&](const TreeNodeBase& below) {
            if (dynamic_cast<const Span*>(&below))
                addUnit(below, plainText);
        });
    }

    void addDiagramTagRecords(const Diagram& diagram)
    {
        if (diagram.type != DiagramType::Sequence)
            return;
        int number = 0;
        for (const NodePtr& child : diagram.children()) {
            ++number;
            const auto* item = dynamic_cast<DiagramItem*>(child.get());
            if (!item)
                continue;
            const QSet<int> shared = sharedShapesBelow(*item); // heading and text in one box are a text
            int position = 0;
            for (const NodePtr& part : item->children()) {
                const bool isShared = shared.contains(collectNodeShapeIds(*part).value(0));
                addItemUnit(*part, isShared ? plainText : unitTypeForNodeType(*part), number, ++position);
            }
        }
        m_templateIndex += templateIndexStep;
    }

    void addOutlineTagRecords(const OutLine& outline, PageType pageType)
    {
        if (pageType == PageType::Text)
            return addPlainTexts(outline);
        const bool isNested = std::ranges::any_of(outline.children(), [](const NodePtr& child) {
            const auto* entry = dynamic_cast<ContainerNode*>(child.get());
            return entry && !entry->children().empty();
        });
        if ((!isNested && outline.children().size() == 1) || !sharedShapesBelow(outline).isEmpty())
            addPlainTexts(outline);
        else
            addEntries(outline, isNested);
        m_templateIndex += templateIndexStep;
    }

    void addEntries(const OutLine& outline, bool isNested)
    {
        int number = 0;
        for (const NodePtr& entry : outline.children()) {
            ++number;
            int position = 1;
            if (dynamic_cast<ContainerNode*>(entry.get()))
                addItemUnit(*entry, isNested ? UnitKind{"a"} : plainText, number, position);
            visitDescendants(*entry, [&](const TreeNodeBase& below) { addItemUnit(below, {"f"}, number, ++position); });
        }
    }

    QVector<UnitTagRecord> m_units;
    QVector<int> m_planned;
    int m_templateIndex = recognizedTemplateIndex;
};

} // namespace

bool buildSlideTagPlan(_Slide& slide, Root& root, SlideTagPlan* plan, SplitTexts split)
{
    auto* page = dynamic_cast<Page*>(root.rootNode.get());
    if (!page || slide.isFree())
        return false;
    if (split == SplitTexts::Always || (split == SplitTexts::ExceptOnTextPages && page->type != PageType::Text))
        splitSharedTextShapes(slide, *page);
    *plan = {slide.id(), pageKinds.value(int(page->type), pageKinds.first()), Planner().plan(*page)};
    return true;
}

} // namespace beautify_ai_recognize
