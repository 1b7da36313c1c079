/*
 * Writes pictures, logos and tables as JSON and reads them back. Logo and Table handle their own
 * members first and then call Picture for the common ones, which takes the type name from the
 * virtual nodeType. The special edition changes only what is written: the node keeps its own wish.
 */
#include "zenpando/document/commontree/pictures.h"

#include "host/runtime/configvalues.h"
#include "zenpando/document/commontree/json_members.h"
#include "zenpando/web/utils/feature_switches.h"

namespace beautify_common_data
{

namespace
{

constexpr Names<2> stressTypes{"st_row", "st_column"};
constexpr Names<4> stressStyles{"ss_bottom_border", "ss_fill_background", "ss_outer_border", "ss_float"};

// One edition of the application has a common switch for generated pictures in place of each node's own.
bool generatesPicture(bool wish)
{
    if (!isSpecialEdition())
        return wish;
    // Only the exact text "on" counts; an empty value means no generated picture.
    QVariant common;
    ovrt::onlineparams::getParam_extra(QStringLiteral("pc_pando_ai"), QStringLiteral("generate_picture"), common);
    return common.toString() == QLatin1String("on");
}

} // namespace

void Picture::toJson(QJsonObject& out) const
{
    writeText(out, "node_type", nodeTypeName(nodeType()));
    writeNumber(out, "width", width);
    writeNumber(out, "height", height);
    writeText(out, "attachment_id", attachmentId);
    writeText(out, "shape_guid", shapeGuid);
    writeText(out, "shape_id", shapeId);
    // These two are written even when false, unlike the empty values above.
    out.insert(QLatin1String("auto_generate_picture"), generatesPicture(autoGeneratePicture));
    out.insert(QLatin1String("ignore_matched"), ignoreMatched);
}

bool Picture::fromJson(const QJsonObject& object)
{
    width = readJsonInt(object, "width");
    height = readJsonInt(object, "height");
    attachmentId = readJsonText(object, "attachment_id");
    shapeGuid = readJsonText(object, "shape_guid");
    shapeId = readJsonText(object, "shape_id");
    autoGeneratePicture = readJsonBool(object, "auto_generate_picture");
    ignoreMatched = readJsonBool(object, "ignore_matched");
    return true;
}

void Logo::toJson(QJsonObject& out) const
{
    // Written with insert, so that a 0 is kept. Picture::toJson then writes a width or height
    // other than 0 over these; after fromJson both hold the same numbers.
    if (placement) {
        out.insert(QLatin1String("width"), placement->width);
        out.insert(QLatin1String("height"), placement->height);
        out.insert(QLatin1String("top"), placement->top);
        out.insert(QLatin1String("left"), placement->left);
    }
    Picture::toJson(out);
}

bool Logo::fromJson(const QJsonObject& object)
{
    // Reading sets a placement even when the object has none of the four numbers; they are then
    // written as 0.
    placement = Placement{readJsonInt(object, "width"), readJsonInt(object, "height"), readJsonInt(object, "top"),
                          readJsonInt(object, "left")};
    return Picture::fromJson(object);
}

void Table::toJson(QJsonObject& out) const
{
    if (stress) {
        out.insert(QLatin1String("stress_type"), nameOf(stressTypes, stress->type));
        out.insert(QLatin1String("stress_style"), nameOf(stressStyles, stress->style));
        out.insert(QLatin1String("stress_pos"), stress->position);
    }
    Picture::toJson(out);
}

bool Table::fromJson(const QJsonObject& object)
{
    // Filled apart from the member, so that a half-read stress doesn't reach the node.
    Stress read;
    read.position = readJsonInt(object, "stress_pos");
    // readName also returns true for a missing name, so both names are checked here; otherwise a
    // table without them would get default ones.
    const bool isNamed =
        !readJsonText(object, "stress_type").isEmpty() && !readJsonText(object, "stress_style").isEmpty();
    // A position of 0 or an unknown name leaves stress as it was, and the table is still read.
    if (read.position != 0 && isNamed && readName(object, "stress_type", stressTypes, read.type) &&
        readName(object, "stress_style", stressStyles, read.style))
        stress = read;
    return Picture::fromJson(object);
}

} // namespace beautify_common_data
