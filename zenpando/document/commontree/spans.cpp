/*
 * Reads and writes the text nodes. A class handles its own members and hands the same object to
 * its base, down to ContainerNode, which deals with the type and the children. The result of a
 * read is therefore that of ContainerNode: a span without a "children" array yields false although
 * its text has been read.
 */
#include "zenpando/document/commontree/spans.h"

#include "zenpando/document/commontree/json_members.h"

#include <cmath>

namespace beautify_common_data
{

constexpr double smallestNumber = 1e-12; // what is not above counts as 0

void Span::toJson(QJsonObject& out) const
{
    writeText(out, "text", text);
    writeText(out, "attachment_id", attachmentId);
    writeTexts(out, "shape_guids", shapeGuids);
    // The single id goes out only in place of an empty list. Reading takes both members, so a span
    // may hold both.
    if (shapeGuids.isEmpty())
        writeText(out, "shape_guid", shapeGuid);
    out.insert(QLatin1String("ignore_matched"), ignoreMatched);
    if (copyUserTextbox)
        out.insert(QLatin1String("copy_user_textbox"), true);
    ContainerNode::toJson(out);
}

bool Span::fromJson(const QJsonObject& object)
{
    text = readJsonText(object, "text");
    attachmentId = readJsonText(object, "attachment_id");
    shapeGuid = readJsonText(object, "shape_guid");
    appendJsonTexts(object, "shape_guids", shapeGuids);
    ignoreMatched = readJsonBool(object, "ignore_matched");
    copyUserTextbox = readJsonBool(object, "copy_user_textbox");
    return ContainerNode::fromJson(object);
}

void SectionNum::toJson(QJsonObject& out) const
{
    writeNumber(out, "num", num);
    Span::toJson(out);
}

bool SectionNum::fromJson(const QJsonObject& object)
{
    num = readJsonInt(object, "num");
    return Span::fromJson(object);
}

void Numeric::toJson(QJsonObject& out) const
{
    // A value such as 5e-13 is left out, and since a missing "num" reads as 0, it comes back as
    // exactly 0.
    if (std::abs(num) > smallestNumber)
        out.insert(QLatin1String("num"), num);
    Span::toJson(out);
}

bool Numeric::fromJson(const QJsonObject& object)
{
    num = object.value(QLatin1String("num")).toDouble();
    return Span::fromJson(object);
}

} // namespace beautify_common_data
