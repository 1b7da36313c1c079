#include "service/endpoints/slide/buttonlook.h"

#include "service/http/answers.h"

#include <QFile>

void addButtonLookRoute(Routes& routes, const QString& dataFolder)
{
    routes.on("GET", "/proxy/client-mall/api/mall/list_btn_config", [dataFolder](const HttpRequest& request) {
        if (request.query.queryItemValue("scene") != "beauty" || request.query.queryItemValue("area") != "list")
            return resultFailure("scene, area: no such button");
        QFile file(dataFolder + "/apply-button.json");
        if (!file.open(QIODevice::ReadOnly))
            return resultReply(QJsonObject());

        QJsonObject looks{{"fail", QJsonDocument::fromJson(file.readAll()).object()}};
        for (int level = 0; level < 3; ++level) // one look for every channel, user and resource
            looks = QJsonObject{{"default", looks}};
        return resultReply(looks);
    });
}
