// The document that is exchanged with the services: one node with all content, and what goes with it.
#pragma once

#include "zenpando/document/commontree/treenode.h"

#include <QList>
#include <QStringList>

namespace beautify_common_data
{

class Theme : public TreeNodeBase
{
public:
    NodeType nodeType() const override { return NodeType::Theme; }
    void toJson(QJsonObject& out) const override; // as the member "theme"; nothing for an empty one
    bool fromJson(const QJsonObject& object) override;

    QList<int> colors;
    QStringList fonts;
    QString templateId;
};

enum class AttachmentFormat { Picture, TableBytes, TableHtml, ChartBytes, Presentation };

class AttachmentItem : public TreeNodeBase
{
public:
    NodeType nodeType() const override { return NodeType::AttachmentItem; }
    void toJson(QJsonObject& out) const override;
    bool fromJson(const QJsonObject& object) override;

    AttachmentFormat format = AttachmentFormat::Picture;
    QString attachmentId;
    QString url;
};

// Uploaded files. Nodes name them by attachmentId.
class Attachment : public TreeNodeBase
{
public:
    NodeType nodeType() const override { return NodeType::Attachment; }
    void toJson(QJsonObject& out) const override; // as the member "attachment"; nothing for an empty list
    bool fromJson(const QJsonObject& object) override;

    std::vector<AttachmentItem> items;
};

enum class DescribeType { Page, MultiPage, Diagram };

class Root : public TreeNodeBase
{
public:
    NodeType nodeType() const override { return NodeType::Root; }
    void toJson(QJsonObject& out) const override;
    bool fromJson(const QJsonObject& object) override;

    DescribeType describeType = DescribeType::Page;
    QString docName;
    NodePtr rootNode;
    Theme theme;
    Attachment attachment;
};

// Both answer for documents whose root is a diagram; others stay as they are. A type that is none keeps the diagram's.
bool setDocumentDiagramType(QJsonObject& document, int type);
QString documentDiagramTypeName(const QJsonObject& document);

} // namespace beautify_common_data
