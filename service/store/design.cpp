/*
 * Turns one entry of the list of designs into a Design, with defaults for what the entry leaves
 * out. Design::read() gets the places through readPlaces() and readPlace(), and then gives the
 * spare ones a type and index of their own. On the finished Design, place() finds a place by its
 * role, and unitTags() puts its unit into tags.
 */
#include "service/store/design.h"

#include <QHash>
#include <QJsonArray>
#include <QSet>

namespace
{

QRectF readBox(const QJsonValue& box)
{
    // Left, top, width and height. Indexing a value that is no array gives undefined, which reads
    // as 0, so a missing box becomes a null rectangle.
    return {box[0].toDouble(), box[1].toDouble(), box[2].toDouble(), box[3].toDouble()};
}

// The same few words stand in thousands of places.
QString word(const QJsonValue& value, const QString& otherwise = {})
{
    // insert() returns the element that is already there, so equal words share one buffer. A set
    // for each thread needs no lock. `otherwise` stands in for a missing value only; an empty
    // string in the entry stays empty.
    thread_local QSet<QString> known;
    const QString text = value.toString(otherwise);
    return text.isEmpty() ? QString() : *known.insert(text);
}

// For places that say no more than their unit's type.
QString roleOfType(const QString& type)
{
    static const QHash<QString, QString> roles{{"a", "title"},     {"b", "subtitle"}, {"e", "number"}, {"f", "list"},
                                               {"h_a", "heading"}, {"h_f", "detail"}, {"t", "entry"}};
    // Cuts off everything up to the first underscore: "l_h_a" becomes "h_a", a heading, but "h_a"
    // becomes "a", a title.
    return roles.value(type.contains('_') ? type.section('_', 1) : type, "object");
}

Place readPlace(const QJsonObject& entry)
{
    Place place;
    place.type = word(entry["type"]);
    place.index = word(entry["index"]);
    place.role = word(entry["role"], roleOfType(place.type));
    place.shape = entry["shape"].toInt();
    // Index "1_3_1" means item 3; "1" has no second part and gives 0. Type and index have to be
    // read before role and item, which fall back on them.
    place.item = entry["item"].toInt(place.index.section('_', 1, 1).toInt());
    place.box = readBox(entry["box"]);
    place.size = entry["size"].toDouble();
    place.ink = word(entry["ink"]);
    place.ground = word(entry["ground"]);
    place.fit = word(entry["fit"]);
    place.align = word(entry["align"], "l");
    place.anchor = word(entry["anchor"], "t");
    place.font = word(entry["font"], "mn");
    place.bold = entry["bold"].toBool();
    place.caps = entry["caps"].toBool();
    // From percent to a factor: 90 becomes 0.9, and a missing value 1.
    place.spacing = entry["spacing"].toDouble(100) / 100;
    place.bleeds = entry["bleed"].toBool();
    return place;
}

QVector<Place> readPlaces(const QJsonValue& list)
{
    QVector<Place> places;
    const QJsonArray entries = list.toArray();
    places.reserve(entries.size());
    for (const QJsonValue entry : entries)
        places.append(readPlace(entry.toObject()));
    return places;
}

} // namespace

Design Design::read(const QJsonObject& entry)
{
    Design design;
    design.id = entry["id"].toInt();
    design.kind = entry["kind"].toString();
    design.items = entry["items"].toInt();
    design.screen = entry["screen"].toString();
    design.look = entry["look"].toString();
    design.variant = entry["variant"].toString();
    design.category = entry["category"].toString();
    design.number = entry["number"].toInt();
    design.index = entry["index"].toInt();
    design.file = entry["file"].toString();
    design.thumbnail = entry["thumbnail"].toString();
    design.md5 = entry["md5"].toString().toLatin1();
    // By way of a double, because toInt() gives 0 for numbers beyond the range of int.
    design.size = static_cast<qint64>(entry["size"].toDouble());

    design.arrangement = entry["arrangement"].toString();
    design.holds = entry["holds"].toString();
    design.own = entry["own"].toBool();
    design.artOnLayout = entry["artOnLayout"].toBool();
    design.ordered = entry["ordered"].toBool();
    design.numbered = entry["numbered"].toBool();
    design.structure = entry["structure"].toString();
    design.rearranges = entry["rearranges"].toBool();
    design.rigid = entry["rigid"].toBool();
    design.fewestLetters = entry["letters"][0].toInt();
    design.mostLetters = entry["letters"][1].toInt();
    design.columns = entry["columns"].toInt(1);
    design.objects = entry["objects"].toBool();
    // Needs `objects` from the line before: with objects but no count there is one.
    design.objectCount = entry["objectCount"].toInt(design.objects ? 1 : 0);
    design.takes = entry["takes"].toString();
    design.body = readBox(entry["body"]["box"]);
    design.firstOfBody = entry["body"]["first"].toInt();
    design.places = readPlaces(entry["shapes"]);
    design.spare = readPlaces(entry["spare"]);
    design.drawn = readBox(entry["body"]["drawn"]);
    design.windows = readBox(entry["windows"]["box"]);
    design.mask = entry["windows"]["mask"].toVariant().toStringList();
    for (const QJsonValue ids : entry["itemShapes"].toArray()) {
        // Appended even when no ids follow, so that positions stay those of the entry.
        design.shapesOfItems.append(QVector<int>());
        for (const QJsonValue id : ids.toArray())
            design.shapesOfItems.last().append(id.toInt());
    }
    // The index tells spare texts apart: lead 2, note 3, caption 4, byline 5, and 1 for any other
    // role, as indexOf() then gives -1. It has to wait until readPlaces() is done, since a missing
    // role is derived from the entry's own type.
    static const QStringList spareRoles{"lead", "note", "caption", "byline"};
    for (Place& place : design.spare) {
        place.type = "f";
        place.index = QString::number(2 + spareRoles.indexOf(place.role));
    }
    return design;
}

// The first match wins, and regular places come before spare ones. The pointer leads into this
// Design's own vectors, so it holds only as long as they stay unchanged. Null when nothing fits.
const Place* Design::place(const QString& role, int item) const
{
    for (const QVector<Place>* list : {&places, &spare})
        for (const Place& place : *list)
            if (place.role == role && (item == 0 || place.item == item))
                return &place;
    return nullptr;
}

QMap<QString, QString> Design::unitTags(const Place& place) const
{
    // With category "abc", number 12, type "a" and index "1" the unit's id is "abc12_1*a*1".
    return {{"OVO_VQ_BEAUTIFY_FLAG", "#vq#"},
            {"OVO_VQ_TEMPLATE_CATEGORY", category},
            {"OVO_VQ_TEMPLATE_INDEX", QString::number(number)},
            {"OVO_VQ_UNIT_TYPE", place.type},
            {"OVO_VQ_UNIT_INDEX", place.index},
            {"OVO_VQ_UNIT_ID", unitId(place)}};
}

QString screenOf(const QSizeF& size)
{
    // At a height of 540 the bound is 810: a width of 720 gives "4:3", 960 gives "16:9". Upright
    // slides count as "4:3".
    return size.width() < size.height() * 1.5 ? "4:3" : "16:9";
}
