// Texts of a slide.
#pragma once

#include "zenpando/document/commontree/treenode.h"

#include <QStringList>

namespace beautify_common_data
{

// A container as well as a text, so a span can have children below it. The aliases that follow
// share its members and its JSON and differ only in the type they report.
class Span : public ContainerNode
{
public:
    NodeType nodeType() const override { return NodeType::Span; }
    void toJson(QJsonObject& out) const override;
    bool fromJson(const QJsonObject& object) override;

    QString text;
    QString attachmentId;
    QString shapeGuid; // sent only when there are no shapeGuids
    // When this is not empty, shapeGuid is not written, even if it is set.
    QStringList shapeGuids;
    bool copyUserTextbox = false;
    bool ignoreMatched = false;
};

using Title = Typed<Span, NodeType::Title>;
using SubTitle = Typed<Span, NodeType::SubTitle>;
using Text = Typed<Span, NodeType::Text>;
using Author = Typed<Span, NodeType::Author>;
using Date = Typed<Span, NodeType::Date>;
using Year = Typed<Span, NodeType::Year>;
using Company = Typed<Span, NodeType::Company>;
using Contact = Typed<Span, NodeType::Contact>;

// Adds a whole number to the members of Span. ItemNum is the same class under another type.
class SectionNum : public Span
{
public:
    NodeType nodeType() const override { return NodeType::SectionNum; }
    void toJson(QJsonObject& out) const override;
    bool fromJson(const QJsonObject& object) override;

    int num = 0;
};

using ItemNum = Typed<SectionNum, NodeType::ItemNum>;

// Uses the JSON member "num" as SectionNum does, but with a fraction allowed; the node type tells
// a reader which of the two to make.
class Numeric : public Span
{
public:
    NodeType nodeType() const override { return NodeType::Numeric; }
    void toJson(QJsonObject& out) const override;
    bool fromJson(const QJsonObject& object) override;

    double num = 0;
};

} // namespace beautify_common_data
