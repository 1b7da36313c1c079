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
    // items). `filter` is the client's "extFilter". Best first: {"id", "url", "md5", "key", "names", "group", "motion"}.
    QJsonArray forModel(const HttpRequest& request, const QString& modelType, const QJsonObject& filter = {}) const;
    // For what the user has selected, as clients describe it.
    QJsonArray forSelection(const HttpRequest& request, const QString& type, const QString& feature) const;

    void addRoutes(Routes& routes) const;

private:
    QJsonObject record(const HttpRequest& request, const QJsonObject& animation) const;
    HttpReply list(const HttpRequest& request) const;

    const Designs& m_designs;
    QJsonObject m_catalogue; // "groups", "animations", "demos"
};
