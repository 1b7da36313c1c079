/*
 * Answers requests for animations out of two JSON files that are read once, when the object is
 * made. list() looks at the client's "modelType" and takes one of three ways: by the use an
 * animation is offered for, by what the user has selected, or by the parts that a diagram's items
 * have. All three build their entries with record(), which finds the animation's file among the
 * designs to get its id, address and checksum. Rank is told by position alone, so the order of the
 * loops matters.
 */
#include "service/store/animations.h"

#include "service/http/answers.h"

#include <QFile>

namespace
{

// Both ends count: classes 8 and 9 get "onlyInShow" in record().
constexpr int firstForSlideShow = 8; // what only answers to clicks on the shapes themselves
constexpr int lastForSlideShow = 9;

// Classes of animations, the best first.
QVector<int> classesFor(const QString& type, const QString& feature)
{
    // The lists are ranked, and forSelection() keeps their order. It is enough for a feature to
    // contain the word: "noPassage|num" gives 31, 30, 5, 1 and plain "noPassage" gives 5, 1.
    // Without "noPassage" a "|num" changes nothing.
    if (type == "text_box") {
        if (!feature.contains("noPassage"))
            return {13, 14, 15, 16, 18, 19, 5};
        return feature.contains("|num") ? QVector<int>{31, 30, 5, 1} : QVector<int>{5, 1};
    }
    if (type == "pic_one" || type == "single_other")
        return {5, 1, 28};
    if (type == "pic_more")
        return {17, 20, 2, 3, 6, 8};
    // Unknown types end up here too. No class may stand twice in a list, or its animations would
    // be answered twice.
    QVector<int> classes{2, 3, 4, 5, 6, 7, 8, 9, 26, 27, 28, 29};
    if (type == "text_box_more")
        classes += {18, 19};
    return classes;
}

// These put the user's content into shapes of their own, or move it.
bool rearranges(int kind)
{
    static const QVector<int> kinds{17, 18, 19, 20};
    return kinds.contains(kind);
}

} // namespace

// Keeps a reference, so `designs` has to outlive this object. A file that can't be opened or
// parsed leaves its member empty, which makes for shorter answers but no failure.
Animations::Animations(const Designs& designs)
    : m_designs(designs)
{
    QFile file(designs.folder() + "/animations.json");
    if (file.open(QIODevice::ReadOnly))
        m_catalogue = QJsonDocument::fromJson(file.readAll()).object();
    QFile parts(designs.folder() + "/item-animations.json");
    if (parts.open(QIODevice::ReadOnly))
        m_ofParts = QJsonDocument::fromJson(parts.readAll()).array();
}

QJsonObject Animations::record(const HttpRequest& request, const QJsonObject& animation) const
{
    const Design* design = m_designs.byFile(animation["file"].toString());
    if (!design)
        return {};
    const int kind = animation["class"].toInt();
    return {{"id", design->id},
            {"tid", QString::number(design->id)},
            {"url", Designs::address(request, design->file)},
            {"md5", QString::fromLatin1(design->md5)},
            {"key", ""}, // no password
            {"names", animation["names"]},
            {"group", animation["group"]},
            {"motion", animation["motion"]},
            {"rearranges", rearranges(kind)},
            {"onlyInShow", kind >= firstForSlideShow && kind <= lastForSlideShow}};
}

QJsonArray Animations::forModel(const HttpRequest& request, const QString& modelType, const QJsonObject& filter) const
{
    static const QHash<QString, QString> uses{
        {"cover", "p"}, {"sectionTitle", "p"}, {"endPage", "pq"}, {"normal", "d"}, {"timeline", "e"}};
    // Each letter is one use, and a single shared letter is enough: "endPage" accepts what is
    // offered for "p", for "q" or for both. A model that isn't in the table gives an empty string,
    // which matches nothing.
    QString wanted = uses.value(modelType);
    // A missing "qr_code" would read as 0 as well, so its presence is tested first. Only an
    // explicit 0 takes the "q" away.
    if (filter.contains("qr_code") && filter["qr_code"].toInt() == 0)
        wanted.remove('q');
    QJsonArray records;
    for (const QJsonValue animation : m_catalogue["animations"].toArray()) {
        const QString offered = animation["offered"].toString();
        if (std::any_of(offered.begin(), offered.end(), [&](QChar use) { return wanted.contains(use); }))
            records.append(record(request, animation.toObject()));
    }
    return records;
}

QJsonArray Animations::forSelection(const HttpRequest& request, const QString& type, const QString& feature) const
{
    const QJsonArray animations = m_catalogue["animations"].toArray();
    QJsonArray records;
    // Going by class outside and by catalogue inside lets the class list rank the answer.
    for (const int kind : classesFor(type, feature))
        for (const QJsonValue animation : animations)
            if (animation["class"].toInt() == kind && animation["offered"].toString() != "e")
                records.append(record(request, animation.toObject()));
    return records;
}

QJsonArray Animations::forItems(const HttpRequest& request, const QJsonObject& diagram) const
{
    constexpr int wholeItems = 1, singleParts = 2;
    QJsonArray entering, highlighting;
    const auto add = [&](const QJsonObject& animation, bool enters, int range) {
        QJsonObject one = record(request, animation);
        one["name"] = animation["names"]["en"];
        // Replaces the catalogue's group, which record() has put there.
        one["group"] = enters ? "enter" : "highlight";
        one["narrExt"] = QJsonObject{{"range", range}};
        (enters ? entering : highlighting).append(one);
    };

    const bool hasGround = diagram["bHasItemBackGround"].toBool();
    const bool hasAny = hasGround || diagram["bHasSerialNumDec"].toBool();
    // Without "isRealStripeEnum" a diagram counts as a real one. When only selected items are
    // meant, nothing from m_ofParts is offered.
    const bool takesParts = diagram["isRealStripeEnum"].toBool(true) && !diagram["selected"].toBool();
    const auto addParts = [&](int kind) {
        // Empty "needs" demand nothing, "ground" demands a ground, and any other word is content
        // with a ground or a number. So a diagram with numbers but no ground loses just the
        // entries for "ground".
        for (const QJsonValue animation : m_ofParts)
            if (const QString needs = animation["needs"].toString(); animation["class"].toInt() == kind && takesParts)
                if (needs.isEmpty() || (needs == "ground" ? hasGround : hasAny))
                    add(animation.toObject(), kind == 12, singleParts);
    };
    const auto addWhole = [&](int kind) {
        for (const QJsonValue animation : m_catalogue["animations"].toArray())
            if (animation["class"].toInt() == kind) {
                // From class 7 on, the group no longer matters; below it only "focus" makes a
                // highlight.
                const bool stresses = animation["group"] == "focus" || kind >= 7;
                add(animation.toObject(), !stresses, wholeItems);
            }
    };
    for (const int kind : {10, 11})
        addParts(kind);
    for (const int kind : {2, 3, 4})
        addWhole(kind);
    addParts(12);
    for (const int kind : {1, 6, 8, 9, 7})
        addWhole(kind);
    // Two lists keep all that enters before all highlights. If no whole-item animation is in
    // "focus", the classes come out as 2, 3, 4, 12, 1, 6 and then 10, 11, 8, 9, 7.
    for (const QJsonValue one : qAsConst(highlighting))
        entering.append(one);
    return entering;
}

QJsonObject Animations::demos(const HttpRequest& request) const
{
    QJsonObject demos;
    const QJsonObject files = m_catalogue["demos"].toObject();
    for (auto file = files.begin(); file != files.end(); ++file)
        demos.insert(file.key(), QJsonObject{{"url", Designs::address(request, file.value()["file"].toString())},
                                             {"md5", file.value()["md5"]}});
    return demos;
}

HttpReply Animations::list(const HttpRequest& request) const
{
    const QJsonObject body = request.json();
    const QString modelType = body["modelType"].toString();
    if (modelType == "stripeEnum")
        return resultReply(QJsonObject{{"animations", forItems(request, body)}, {"demos", demos(request)}});
    // An unknown model comes this way too and gets an empty list.
    if (modelType != "smartAnimation")
        return resultReply(QJsonObject{{"animations", forModel(request, modelType, body["extFilter"].toObject())}});

    return resultReply(
        QJsonObject{{"animations", forSelection(request, body["type"].toString(), body["feature"].toString())},
                    {"groups", m_catalogue["groups"]},
                    {"demos", demos(request)}});
}

void Animations::addRoutes(Routes& routes) const
{
    routes.on("POST", "/beautify/scene/v1/animations", [this](const HttpRequest& request) { return list(request); });
}
