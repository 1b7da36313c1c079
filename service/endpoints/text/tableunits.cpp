#include "service/endpoints/text/tableunits.h"

#include "service/http/answers.h"
#include "service/store/designs.h"

#include <QFile>

void addTableUnitsRoute(Routes& routes, const QString& designsFolder)
{
    routes.on(
        "POST", "/beautify/table/v1/units", [path = designsFolder + "/table-units.json"](const HttpRequest& request) {
            const QJsonObject body = request.json();
            const QString screen = body["screen"].toString("16:9");
            const QString language = body["language"].toString().startsWith("zh") ? "zh" : "en";
            QFile file(path);
            if (!file.open(QIODevice::ReadOnly))
                return resultFailure("no tables");
            QJsonArray units;
            for (const QJsonValue unit : QJsonDocument::fromJson(file.readAll()).array())
                if (unit["screen"] == screen)
                    units.append(QJsonObject{{"id", unit["id"]},
                                             {"name", unit["names"][language]},
                                             {"thumbUrl", Designs::address(request, unit["thumbnail"].toString())},
                                             {"mb_url", Designs::address(request, unit["file"].toString())},
                                             {"md5", unit["md5"]},
                                             {"key", ""}}); // they are not protected
            return units.isEmpty() ? resultFailure("screen: 16:9 or 4:3") : resultReply(units);
        });
}
