/*
 * Reads a service's answer, a tree of maps and lists, into a FeatureResult. parse takes the
 * general parts first, then hands the features to a reader for each kind, and calls itself for
 * title contents, so results can hold further results. Missing entries don't stop the reading;
 * they leave defaults or empty values. The order counts in two places: theme colours must be known
 * before tables are read, and fonts from several lists end in one map where a later entry replaces
 * an earlier one.
 */
#include "zenpando/online/matching/featureresult.h"

#include "zenpando/document/base/map_values.h"

#include <QJsonDocument>

#include <cstdlib>

namespace
{

using UidPairs = FeatureResult::UidPairs;
using ReplaceContentSet = FeatureResult::ReplaceContentSet;

// A missing key gives an empty list. An entry that is no map becomes an empty one instead of being
// dropped, so positions are kept.
QVector<QVariantMap> mapsIn(const QVariantMap& map, const char* key)
{
    QVector<QVariantMap> maps;
    for (const QVariant& entry : map[QLatin1String(key)].toList())
        maps.append(entry.toMap());
    return maps;
}

QSet<QString> ssUidsOf(const QVariantMap& item)
{
    QSet<QString> uids;
    for (const QVariantMap& entry : mapsIn(item, "uidMap"))
        uids.insert(textIn(entry, "ssUid"));
    return uids;
}

// The csUid comes first in each pair. Unlike in ssUidsOf, order and repeated entries are kept.
UidPairs pairsIn(const QVariantMap& item, const char* key)
{
    UidPairs pairs;
    for (const QVariantMap& entry : mapsIn(item, key))
        pairs.append({textIn(entry, "csUid"), textIn(entry, "ssUid")});
    return pairs;
}

QStringList parseThemeColors(const QVariantMap& info)
{
    // Without the flag the colours are ignored even if they are there, and tables fall back on
    // their own.
    if (!info["firstOneOfEveryThemeFlag"].toBool())
        return {};
    QStringList colors = info["applyStyleInfo"].toMap()["colorSchemes"].toMap()["colors"].toStringList();
    // "#8C2F1B" becomes "0x8C2F1B", which strtoul can read as hexadecimal; at a "#" it would stop
    // and give 0.
    return colors.replaceInStrings("#", "0x");
}

// The first item says how tables look, each one how large its table becomes.
std::optional<FeatureResult::TableBeautifyInfo> parseBeautiTable(const QVariantMap& features, QStringList colors)
{
    const QVector<QVariantMap> items = mapsIn(features, "beautitable");
    if (items.isEmpty())
        return {};
    const QVariantMap& first = items.first();
    FeatureResult::TableBeautifyInfo table;
    table.skinIdx = first["skinIdx"].toInt();
    table.colorIdx = textIn(first, "colorIdx");
    // When the answer has no such member, the default from the struct stays; the same goes for
    // strategy.
    table.caller = first.value("caller", table.caller).toInt();
    table.strategy = first.value("strategy", table.strategy).toInt();
    // Theme colours go before the table's own "rgbs".
    if (colors.isEmpty())
        colors = first["rgbs"].toStringList();
    // Surplus colours are dropped, and places without a colour keep their defaults.
    for (int i = 0; i < std::min(colors.size(), int(table.colors.size())); ++i)
        table.colors[size_t(i)] = quint32(std::strtoul(colors[i].toLatin1().constData(), nullptr, 16));
    // The first item is included here, as it has a size of its own. Only the first entry of its
    // "uidMap" is used; value(0) gives an empty map when there is none.
    for (const QVariantMap& item : items)
        table.adjustments.append(
            {item["adjustW"].toDouble(), item["adjustH"].toDouble(), textIn(mapsIn(item, "uidMap").value(0), "ssUid")});
    return table;
}

FeatureResult::CollageInfo readCollageEntry(const QVariantMap& item)
{
    FeatureResult::CollageInfo collage;
    const QVariantMap scheme = item["scheme"].toMap();
    collage.schemeCode = textIn(scheme, "code");
    collage.canvas = {scheme["width"].toDouble(), scheme["height"].toDouble()};
    for (const QVariantMap& frame : mapsIn(scheme, "rect")) {
        bool hasIndex = false;
        const int index = frame["index"].toInt(&hasIndex);
        // A frame without a readable index takes its own position, so the third one gets 2. The
        // size must be read before the frame is appended; both lists stay equally long.
        collage.frameIndexes.append(hasIndex ? index : collage.frames.size());
        collage.frames.append(
            {frame["left"].toDouble(), frame["top"].toDouble(), frame["width"].toDouble(), frame["height"].toDouble()});
    }
    // Without a type the default mode stays, while any type other than "crop" means Full.
    if (item.contains("type"))
        collage.mode = textIn(item, "type") == QLatin1String("crop") ? FeatureResult::CollageInfo::Crop
                                                                     : FeatureResult::CollageInfo::Full;
    // Only a real boolean counts. A text such as "true" or a number leaves the default.
    if (const QVariant visual = item["isVisual"]; visual.type() == QVariant::Bool)
        collage.isVisual = visual.toBool();
    collage.pairs = pairsIn(item, "uidMap");
    return collage;
}

void parseFontInfo(const QVariantMap& entry, QMap<QString, FeatureResult::FontSizeInfo>& fonts)
{
    constexpr int firstType = -1, lastType = 4;
    const QVariantMap font = entry["fontInfo"].toMap();
    // A missing type reads as 0, which is within the range, so the size alone is enough for an
    // entry. A type outside -1 to 4 drops the size, too.
    const int type = font["fontType"].toInt();
    if (!font.isEmpty() && type >= firstType && type <= lastType)
        fonts[textIn(entry, "ssUid")] = {font["fontSize"].toInt(), type};
}

void parseTextToDiagram(const QVariantMap& features, FeatureResult& result)
{
    for (const QVariantMap& item : mapsIn(features, "texttodiagram")) {
        const UidPairs pairs = pairsIn(item, "diagSUidMap");
        // An item without pairs is left out before its fonts or its diagram are noted.
        if (pairs.isEmpty())
            continue;
        for (const QVariantMap& entry : mapsIn(item, "diagSUidMap"))
            parseFontInfo(entry, result.fonts);
        result.textToDiagrams[textIn(item, "cDiagUid")] = {textIn(item, "path"),     textIn(item, "diagGroupCode"),
                                                           textIn(item, "unitType"), textIn(item, "unitIndex"),
                                                           textIn(item, "fileKey"),  pairs};
    }
}

QMap<QString, FeatureResult::TitleContentInfo> parseTitleContent(const QVariantMap& features)
{
    QMap<QString, FeatureResult::TitleContentInfo> titles;
    const QVector<QVariantMap> items = mapsIn(features, "titlecontent");
    // A list that is there but empty leaves one entry under an empty name, so it can be told from
    // an answer that doesn't mention title contents.
    if (features.contains("titlecontent") && items.isEmpty())
        titles[QString()] = {};
    for (const QVariantMap& item : items) {
        // Each item is read like a whole answer, with its own features. The recursion ends at
        // items without "featureInfos". Of two items with the same "sid" the later one stays.
        const auto nested = std::make_shared<const FeatureResult>(FeatureResult::parse(item));
        titles[textIn(item, "sid")] = {textIn(item, "sid"), pairsIn(item, "sUidMap"), nested, {}};
    }
    return titles;
}

void parseFeatures(const QVariantMap& features, FeatureResult& result)
{
    for (const QVariantMap& item : mapsIn(features, "carousel"))
        result.carousels.append({textIn(item, "path"), textIn(item, "type"), ssUidsOf(item)});
    // Needs result.themeColors, which parse has set before.
    result.tableBeautify = parseBeautiTable(features, result.themeColors);
    // Chart sizes pass through whole numbers, while those of tables keep their fractions.
    for (const QVariantMap& item : mapsIn(features, "beautichart"))
        result.charts.append({textIn(item, "ssUid"), textIn(item, "csUid"), double(item["adjustW"].toInt()),
                              double(item["adjustH"].toInt()), textIn(item, "path"), textIn(item, "fileKey")});
    for (const QVariantMap& item : mapsIn(features, "collage"))
        result.collages.append(readCollageEntry(item));
    for (const QVariantMap& item : mapsIn(features, "creativecrop"))
        result.creativeCrop = {textIn(item, "path"), textIn(item, "picId"), ssUidsOf(item)}; // the last one counts
    parseTextToDiagram(features, result);
    // Must be set before the loop, which adds to the set inside. Features without such an item
    // thus leave an empty set, not a missing one.
    result.replaceContents = ReplaceContentSet();
    for (const QVariantMap& item : mapsIn(features, "replacecontent"))
        result.replaceContents->add(
            {textIn(item, "unit_type"), item["content"], textIn(item, "sdUid"), textIn(item, "ssUid")});
    result.titleContents = parseTitleContent(features);
}

void parsePictures(const QVariantMap& info, FeatureResult& result)
{
    for (const QVariantMap& entry : mapsIn(info, "ipUidMap")) {
        // A picture is cropped by default: a missing "crop" reads as 1.
        const FeatureResult::PictureReplaceInfo picture{textIn(entry, "path"), textIn(entry, "sipUid"),
                                                        entry.value("crop", 1).toInt(), textIn(entry, "keyPos")};
        // Both the place and the file are needed; an entry with only one of them is dropped.
        if (!picture.sipUid.isEmpty() && !picture.path.isEmpty())
            result.pictureReplacements.append(picture);
    }
}

} // namespace

// Two additions with the same ssUid make count 2 but return 1, since the second replaces the first
// in byUid. The sdUid serves as key only when there is no ssUid.
int FeatureResult::ReplaceContentSet::add(const ReplaceContentInfo& info)
{
    ++count;
    unitTypes.insert(info.unitType);
    byUid[info.ssUid.isEmpty() ? info.sdUid : info.ssUid] = info;
    return byUid.size();
}

FeatureResult FeatureResult::parse(const QVariantMap& info)
{
    FeatureResult result;
    // This member is JSON written as a text within the map. If it can't be read, the object is
    // empty.
    result.smartAdjust = QJsonDocument::fromJson(textIn(info, "smartAjust").toUtf8()).object();
    result.themeColors = parseThemeColors(info);
    // Without features the pictures and the "sUidMap" are not read either; only the two values
    // above are filled.
    if (!info.contains("featureInfos"))
        return result;
    parseFeatures(info["featureInfos"].toMap(), result);
    parsePictures(info, result);
    for (const QVariantMap& entry : mapsIn(info, "sUidMap")) {
        // Noted only when the entry mentions it, so that 0 can be told from nothing said.
        if (entry.contains("picNoClip"))
            result.picNoClip[textIn(entry, "ssUid")] = entry["picNoClip"].toInt();
        if (entry["overlying"].toBool())
            result.overlyingUids.append(textIn(entry, "ssUid"));
        // Runs after the features, so for the same ssUid this font replaces the one from a
        // text-to-diagram item.
        parseFontInfo(entry, result.fonts);
    }
    return result;
}
