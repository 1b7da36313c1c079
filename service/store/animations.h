// Animations that clients carry over to shapes of the user's, as the build has made them.
#pragma once

#include "service/http/routes.h"
#include "service/store/designs.h"

#include <QJsonArray>
#include <QJsonObject>

class Animations
{
public:
    explicit Animations(const Designs& designs);

    // For a model that pages edit: "cover", "sectionTitle", "endPage", "normal" (diagrams) or "timeline" (its stressed
    // items). `filter` is the client's "extFilter". Best first: {"id", "url", "md5", "key", "names", "group",
    // "motion"}.
    QJsonArray forModel(const HttpRequest& request, const QString& modelType, const QJsonObject& filter = {}) const;
    // For the items of a diagram. `diagram` says what they have: "isRealStripeEnum", "bHasSerialNumDec" (numbers),
    // "bHasItemBackGround", and whether only the selected ones are meant ("selected"). With "name" and "narrExt":
    // whether clients take each item as a whole ("range" 1) or part by part (2). The groups are "enter" and
    // "highlight".
    QJsonArray forItems(const HttpRequest& request, const QJsonObject& diagram) const;
    // For what the user has selected, as clients describe it.
    QJsonArray forSelection(const HttpRequest& request, const QString& type, const QString& feature) const;

    void addRoutes(Routes& routes) const;

private:
    QJsonObject record(const HttpRequest& request, const QJsonObject& animation) const;
    QJsonObject demos(const HttpRequest& request) const; // presentations that show them all, by language
    HttpReply list(const HttpRequest& request) const;

    const Designs& m_designs;
    QJsonObject m_catalogue; // "groups", "animations", "demos"
    QJsonArray m_ofParts;    // what knows the parts of an item
};
