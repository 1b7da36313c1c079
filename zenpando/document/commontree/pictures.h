// Everything on a slide that services see as a picture.
#pragma once

#include "zenpando/document/commontree/treenode.h"

#include <optional>

namespace beautify_common_data
{

// Derives straight from TreeNodeBase, so a picture has no list of children. The aliases below run
// these same toJson and fromJson and differ in nodeType() alone, so a change of the format here
// reaches them too, while Logo and Table override both methods.
class Picture : public TreeNodeBase
{
public:
    NodeType nodeType() const override { return NodeType::Picture; }
    void toJson(QJsonObject& out) const override;
    bool fromJson(const QJsonObject& object) override;

    int width = 0; // points; 0 is unknown
    int height = 0;
    // Names an uploaded file by its id; the entry with the address is an AttachmentItem in the
    // document's Attachment.
    QString attachmentId;
    QString shapeGuid;
    QString shapeId;
    bool autoGeneratePicture = false;
    bool ignoreMatched = false;
};

using Icon = Typed<Picture, NodeType::Icon>;
using Chart = Typed<Picture, NodeType::Chart>;
using WebShape = Typed<Picture, NodeType::WebShape>;
using Formula = Typed<Picture, NodeType::Formula>;
using BgPicture = Typed<Picture, NodeType::BgPicture>;
using ContentOrnament = Typed<Picture, NodeType::ContentOrnament>;
using Ole = Typed<Picture, NodeType::Ole>;
using Qrcode = Typed<Picture, NodeType::Qrcode>;
using Video = Typed<Picture, NodeType::Video>;
using Audio = Typed<Picture, NodeType::Audio>;
using Webpage = Typed<Picture, NodeType::Webpage>;

class Logo : public Picture
{
public:
    struct Placement {
        int width = 0; // the picture's own measures go before these two
        int height = 0;
        int top = 0;
        int left = 0;
    };

    NodeType nodeType() const override { return NodeType::Logo; }
    void toJson(QJsonObject& out) const override;
    bool fromJson(const QJsonObject& object) override;

    // Empty when no placement is given, which keeps that case apart from a placement at 0, 0.
    std::optional<Placement> placement;
};

class Table : public Picture
{
public:
    enum class StressType { Row, Column };
    enum class StressStyle { BottomBorder, FillBackground, OuterBorder, Float };
    struct Stress { // the row or column that stands out
        StressType type = StressType::Row;
        StressStyle style = StressStyle::BottomBorder;
        int position = 0;
    };

    NodeType nodeType() const override { return NodeType::Table; }
    void toJson(QJsonObject& out) const override;
    bool fromJson(const QJsonObject& object) override;

    // A default Stress already describes a row at position 0 with a bottom border, so the absence
    // of any stress has to be told by the empty optional.
    std::optional<Stress> stress;
};

} // namespace beautify_common_data
