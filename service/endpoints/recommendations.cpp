#include "service/endpoints/recommendations.h"

#include "service/http/answers.h"

void Recommendations::on(const QStringList& positions, const HttpServer::Handler& handler)
{
    for (const QString& position : positions)
        m_handlers.insert(position, handler);
}

void Recommendations::addRoutes(Routes& routes)
{
    routes.on("POST", "/deliver/meta/v1/rec", [this](const HttpRequest& request) {
        const auto handler = m_handlers.constFind(request.json()["position"].toString());
        return handler == m_handlers.constEnd() ? resultFailure("position: unknown") : (*handler)(request);
    });
}
