/*
 * Turns the text of a slide's constraint tag into lists of areas and series for the fitter. The
 * constructor calls parse, which decodes the text, reads the JSON and hands the two lists to their
 * own methods; single areas come first, so a wrong value among them leaves the series list empty.
 * Missing members become defaults or absent constraints, whereas values that can't be converted
 * throw.
 */
#include "zenpando/beautify/apply/constraints/kbeautifyconstraint.h"

#include <QByteArray>

#include <json/json.h>

#include <memory>

namespace
{

// Anything but an array gives no ids, which for an area stands for the whole slide.
KBeautifyConstraint::Ids idsOf(const Json::Value& list)
{
    KBeautifyConstraint::Ids ids;
    if (list.isArray())
        for (const Json::Value& id : list)
            ids.push_back(id.asInt());
    return ids;
}

} // namespace

KBeautifyConstraint::KBeautifyConstraint(const QString& tagText)
{
    try {
        parse(tagText);
    } catch (const Json::Exception&) {
        // The reader throws at a value of a wrong kind. An area joins its list only when it is whole.
    }
}

void KBeautifyConstraint::parse(const QString& tagText)
{
    // Plain JSON comes through the decoding unchanged as long as it holds no percent sign.
    const QByteArray text = QByteArray::fromPercentEncoding(tagText.toUtf8());
    const std::unique_ptr<Json::CharReader> reader(Json::CharReaderBuilder().newCharReader());
    Json::Value root;
    if (!reader->parse(text.begin(), text.end(), &root, nullptr))
        return;
    const Json::Value& constraints = root["slideConstraint"];
    if (constraints["singleAreas"].isArray())
        parseSingleAreas(constraints["singleAreas"]);
    if (constraints["seriesAreas"].isArray())
        parseSeriesAreas(constraints["seriesAreas"]);
}

void KBeautifyConstraint::parseSingleAreas(const Json::Value& list)
{
    for (const Json::Value& object : list) {
        // A missing member reads as null, from which parseConstraintValue makes an absent
        // constraint.
        const auto value = [&](const char* key) { return parseConstraintValue(object[key]); };
        // "X" and "Y" name the line that the centre lies on, not its coordinate.
        m_singleAreas.push_back(
            {idsOf(object["shapes"]),
             {value("constraintW"), value("constraintL"), value("constraintR"), value("constraintY")},
             {value("constraintH"), value("constraintT"), value("constraintB"), value("constraintX")},
             object.get("serialConstraintIndex", -1).asInt(),
             object["areatextmark"].asInt(),
             object["pictureprocessmark"].asInt()});
    }
}

void KBeautifyConstraint::parseSeriesAreas(const Json::Value& list)
{
    for (const Json::Value& object : list) {
        SeriesArea series;
        const Json::Value& groups = object["areagroup"];
        // A group without "shapes" is left out rather than kept empty; the fitter skips a series
        // with fewer than two groups.
        for (Json::ArrayIndex i = 0; i < groups.size(); ++i)
            if (groups[i].isMember("shapes"))
                series.groups.push_back(idsOf(groups[i]["shapes"]));
        series.positionBits = object["paramRelativePosType"].asInt();
        series.layoutType = object.get("constraintLayoutType", int(NotAligned)).asInt();
        m_seriesAreas.push_back(std::move(series));
    }
}

std::optional<KBeautifyConstraint::ConstraintValue> KBeautifyConstraint::parseConstraintValue(const Json::Value& object)
{
    if (!object.isMember("minValue") || !object.isMember("maxValue"))
        return {};
    const float minimum = object["minValue"].asFloat();
    const float maximum = object["maxValue"].asFloat();
    // One missing relative member is enough to make this a plain range.
    if (!object.isMember("shapes") || !object.isMember("paramRelativePosType") ||
        !object.isMember("paramRelativeValueType"))
        return AbsoluteRange{minimum, maximum};
    const RelativeRange range{minimum, maximum, idsOf(object["shapes"]), object["paramRelativePosType"].asInt(),
                              object["paramRelativeValueType"].asInt()};
    // An empty array means relative to the slide. A value such as 5 also gives no ids but must not
    // pass for the slide, so that constraint is dropped.
    return object["shapes"].isArray() ? std::optional<ConstraintValue>(range) : std::nullopt;
}
