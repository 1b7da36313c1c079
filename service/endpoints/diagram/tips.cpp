#include "service/endpoints/diagram/tips.h"

#include "service/http/answers.h"

#include <QFile>

void addTipsRoute(Routes& routes, const QString& designsFolder)
{
    routes.on("GET", "/beautify/scene/v1/tips", [path = designsFolder + "/tips.json"](const HttpRequest&) {
        QFile file(path);
        return file.open(QIODevice::ReadOnly) ? resultReply(QJsonDocument::fromJson(file.readAll()).object())
                                              : resultFailure("no limits");
    });
}
