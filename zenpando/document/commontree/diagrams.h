// Pages, diagrams and outlines: the nodes that give the others their order.
#pragma once

#include "zenpando/document/commontree/treenode.h"

#include <QStringList>

namespace beautify_common_data
{

using DiagramItem = Typed<ContainerNode, NodeType::DiagramItem>;
using MultiPage = Typed<ContainerNode, NodeType::MultiPage>;

enum class DiagramType { Sequence, Step, Circle, Pyramid, Discrete, Contrast, Hierarchy, Picture, Matrix };
inline constexpr int DiagramTypeCount = 9;
QString diagramTypeName(DiagramType type);

class Diagram : public ContainerNode
{
public:
    NodeType nodeType() const override { return NodeType::Diagram; }
    void toJson(QJsonObject& out) const override;
    bool fromJson(const QJsonObject& object) override;

    DiagramType type = DiagramType::Sequence;
    int width = 0;
    int height = 0;
    QString shapeGuid;
    QString attachmentId;
};

enum class PageType { Title, Contents, SectionTitle, Text, End };

class Page : public ContainerNode
{
public:
    NodeType nodeType() const override { return NodeType::Page; }
    void toJson(QJsonObject& out) const override;
    bool fromJson(const QJsonObject& object) override;

    PageType type = PageType::Text;
    int width = 0;
    int height = 0;
    QString attachmentId;
};

// A diagram that is given as an outline: texts below texts.
class OutLine : public ContainerNode
{
public:
    static constexpr int DeepestLevel = 9; // of a text

    NodeType nodeType() const override { return NodeType::OutLine; }
    void toJson(QJsonObject& out) const override;
    // The text of an entry is read by the entry above; the outermost has none.
    bool fromJson(const QJsonObject& object) override;
    NodePtr createChild(const QJsonObject& object) const override;

    // Below the last entry of the level above; missing levels are made. Level 1 is directly below this one.
    void addAtLevel(NodePtr node, int level);
    void addShapeGuid(const QString& guid); // each once

    QString text;
    QStringList shapeGuids;
    QString attachmentId; // sent only when there are no shapeGuids
    bool isDiagram = true;

private:
    void writeChild(const TreeNodeBase& child, QJsonObject& out) const override;
    OutLine& lastEntry();
};

// Does the object hold a plain text at its lowest level? Then it is an outline.
bool hasSpanLeaf(const QJsonObject& object);

} // namespace beautify_common_data
