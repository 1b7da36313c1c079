// Slide content as the AI services see it: a tree of typed nodes that travels as JSON. A node owns what is below it.
#pragma once

#include <QJsonObject>
#include <QString>

#include <memory>
#include <vector>

namespace beautify_common_data
{

enum class NodeType : int {
    Unknown = -1,
    Span = 200,
    Title,
    SubTitle,
    Text,
    Author,
    Date,
    SectionNum,
    Numeric,
    ItemNum,
    Year,
    Company,
    Contact,
    Logo,
    WebShape,
    Formula,
    BgPicture,
    ContentOrnament,
    Ole,
    Qrcode,
    Video,
    Audio,
    Webpage,
    Picture = 300,
    Icon,
    Table,
    Chart,
    Theme,
    Attachment,
    AttachmentItem,
    Container = 400, // only a name: no node is of this type
    Diagram,
    DiagramItem,
    Page = 500,
    MultiPage,
    Root = 600,
    OutLine
};

class TreeNodeBase;
using NodePtr = std::unique_ptr<TreeNodeBase>;

NodePtr createNode(NodeType type); // null for a type without nodes
QString nodeTypeName(NodeType type);
NodeType nodeTypeFromName(const QString& name); // in any letter case

class TreeNodeBase
{
public:
    virtual ~TreeNodeBase() = default;

    virtual NodeType nodeType() const = 0;
    virtual void toJson(QJsonObject& out) const = 0; // adds the members of this node
    // False for a node that is not complete. What was read until then stays.
    virtual bool fromJson(const QJsonObject& object) = 0;
    // Null when the object names no type that is known. A child that is not complete is still a child.
    virtual NodePtr createChild(const QJsonObject& object) const;
};

class ContainerNode : public TreeNodeBase
{
public:
    void addChild(NodePtr child); // null is ignored
    const std::vector<NodePtr>& children() const { return m_children; }

    void toJson(QJsonObject& out) const override;      // type and children
    bool fromJson(const QJsonObject& object) override; // ends at the first child that cannot be made

private:
    virtual void writeChild(const TreeNodeBase& child, QJsonObject& out) const { child.toJson(out); }

    std::vector<NodePtr> m_children;
};

// A class of nodes that differs from its base in nothing but the type.
template<class Base, NodeType type>
class Typed : public Base
{
public:
    NodeType nodeType() const override { return type; }
};

} // namespace beautify_common_data
