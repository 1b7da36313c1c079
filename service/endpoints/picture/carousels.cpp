#include "service/endpoints/picture/carousels.h"

#include "service/http/answers.h"

#include <QFile>

namespace
{

// As clients tell which kinds have room on the slide. Stacks always have.
bool hasRoom(const QString& type, int listType)
{
    return type == "horizontal" ? listType & 1 : type == "vertical" ? listType & 2 : true;
}

QJsonObject record(const HttpRequest& request, const Design& design, const QJsonObject& carousel)
{
    return {{"type", carousel["type"]},
            {"cat", design.category},
            {"tdx", QString::number(design.number)},
            {"sid", QString::number(design.id)},
            {"names", carousel["names"]},
            {"motion", carousel["motion"]},
            {"thumbUrl", Designs::address(request, design.thumbnail)},
            {"mb_url", Designs::address(request, design.file)},
            {"file_size", QString::number(design.size)},
            {"md_5", QString::fromLatin1(design.md5)},
            {"file_key", ""}}; // no password
}

} // namespace

void addCarouselRoute(Routes& routes, const Designs& designs)
{
    QFile file(designs.folder() + "/carousels.json");
    const QJsonArray carousels =
        file.open(QIODevice::ReadOnly) ? QJsonDocument::fromJson(file.readAll()).array() : QJsonArray();
    routes.on("POST", "/beautify/scene/v1/carousels", [&designs, carousels](const HttpRequest& request) {
        const QJsonValue listType = request.json()["listType"];
        if (!listType.isDouble())
            return resultFailure("listType: a number");
        QJsonArray records;
        for (const QJsonValue carousel : carousels)
            if (const Design* design = designs.byFile(carousel["file"].toString());
                design && hasRoom(carousel["type"].toString(), listType.toInt()))
                records.append(record(request, *design, carousel.toObject()));
        return resultReply(records);
    });
}
