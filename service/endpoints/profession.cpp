#include "service/endpoints/profession.h"

#include "service/http/answers.h"
#include "service/secrets/codec.h"

#include <QCryptographicHash>
#include <QJsonArray>

namespace
{

struct Profession {
    const char* tag;
    QStringList groups;
};

const Profession professions[] = {
    {"teacher", {"education", "school"}}, {"student", {"education"}},          {"engineer", {"technology", "industry"}},
    {"sales", {"business", "marketing"}}, {"finance", {"business", "office"}}, {"doctor", {"health"}},
};

// The same device always has the same profession.
HttpReply professionOf(const HttpRequest& request)
{
    const auto text = decodeSixBit(request.query.queryItemValue("hdid").toLatin1());
    const QString device = QJsonDocument::fromJson(text.value_or(QByteArray())).object()["hdid"].toString();
    if (device.isEmpty())
        return resultFailure("hdid: a device is needed");

    const QByteArray hash = QCryptographicHash::hash(device.toUtf8(), QCryptographicHash::Md5);
    const Profession& profession = professions[static_cast<unsigned char>(hash[0]) % std::size(professions)];
    return resultReply(QJsonObject{{"tag", profession.tag}, {"group", QJsonArray::fromStringList(profession.groups)}});
}

} // namespace

void addProfessionRoute(Routes& routes)
{
    routes.on("GET", "/proxy/pomra/partner.php/api/startup/v2/pro_recommend/profession_v2", professionOf);
}
