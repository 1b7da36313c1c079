#include "zenpando/online/matching/kxmasterinforunner.h"

#include "zenpando/document/designs/design_indexes.h"
#include "zenpando/online/requests/client_body.h"
#include "zenpando/web/utils/service_urls.h"

#include <QJsonArray>
#include <QJsonObject>

using namespace BEAUTIFYDOCUMENT;

namespace
{

QJsonArray templatesOf(const QVariantMap& indexes)
{
    QJsonArray templates;
    for (const QVariant& entry : indexes["designs"].toList()) {
        const QVariantMap design = entry.toMap();
        const QString category = design["cat"].toString();
        bool isNumber = false;
        const int number = design["tdx"].toInt(&isNumber);
        if (!category.isEmpty() && isNumber)
            templates.append(QJsonObject{{"cat", category}, {"tdx", number}});
    }
    return templates;
}

} // namespace

void KxMasterInfoRunner::request(const QString& entrance, _Presentation* presentation, _Slide* slide,
                                 QNetworkAccessManager* manager, Scope scope)
{
    constexpr int timeoutMs = 3000;
    m_indexes.clear();
    if (scope == Scope::WholeDocument)
        buildSlideDesignIndexes(presentation, slide, &m_indexes);
    else
        buildSingleDesignIndexes(slide, &m_indexes);
    const QJsonArray templates = templatesOf(m_indexes);
    if (templates.isEmpty())
        return answerAtOnce(RunnerResult::Success);
    QJsonObject body = QJsonObject::fromVariantMap(clientBody());
    body.insert("withMasterType", true);
    body.insert("catTdxs", templates);
    init(entrance, manager, makeApiUrl(ApiPath::TemplatesInfo, ApiProxy::Ai), timeoutMs, QJsonDocument(body).toJson(),
         {});
}
