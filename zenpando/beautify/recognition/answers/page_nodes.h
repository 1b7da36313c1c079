// The node for each thing that a classifier has found on a page, and the order of them all.
#pragma once

#include "zenpando/beautify/recognition/answers/classifieranswercontext.h"
#include "zenpando/beautify/recognition/answers/unit_diagrams.h"
#include "zenpando/document/commontree/diagrams.h"
#include "zenpando/document/commontree/spans.h"

namespace beautify_ai_recognize
{

constexpr int diagramClass = 16;
constexpr int outlineClass = 17;

using Nodes = std::vector<beautify_common_data::NodePtr>;

class PageNodeBuilder
{
public:
    PageNodeBuilder(ClassifierAnswerContext& context, const ShapeGuids& guids, const QString& pageGuid);

    Nodes buildPageShapeNodes(const QJsonValue& answer);

private:
    beautify_common_data::NodePtr buildPageShapeNode(const QJsonValue& element);
    beautify_common_data::NodePtr buildClassNode(const QJsonValue& element, beautify_common_data::NodeType type);
    beautify_common_data::NodePtr buildTextOutline(const QJsonValue& element);
    beautify_common_data::NodePtr buildOutline(const QJsonValue& items);
    beautify_common_data::NodePtr buildDiagramNode(const QJsonValue& diagram);
    beautify_common_data::NodePtr buildDiagramGroupItem(const QJsonValue& group, int number);
    beautify_common_data::NodePtr pictureNode(const VirtualShapeBox& box, beautify_common_data::NodeType type) const;
    std::unique_ptr<beautify_common_data::Span> spanNode(const TextMatches& lines,
                                                         beautify_common_data::NodeType type) const;

    ClassifierAnswerContext& m_context;
    const ShapeGuids& m_guids;
    const QString m_pageGuid;
};

QString textOfLines(const TextMatches& lines);
QStringList guidsOf(const beautify_common_data::Span& span); // of all its shapes

// Items are called "1", "1_1", "1_2" ...: each goes below the one that its name begins with. Those for which no node is
// made are left out with all below them. False when none was made.
using SpanMaker = std::function<std::unique_ptr<beautify_common_data::Span>(const QJsonValue& item)>;
bool buildClassIdTree(const QJsonValue& items, beautify_common_data::ContainerNode& root, const SpanMaker& make);

void arrangePageNodes(beautify_common_data::Page& page, Nodes nodes, _Slide& slide, const ShapeGuids& guids);

} // namespace beautify_ai_recognize
