/*
 * Finds the handler for a request: first among the exact paths, then among the beginnings in the
 * order they were added, where the first match wins, not the longest.
 */
#include "service/http/routes.h"

#include "service/http/answers.h"

void Routes::on(const QByteArray& method, const QString& path, HttpServer::Handler handler)
{
    m_exact[path].append({method, path, std::move(handler)});
}

void Routes::below(const QByteArray& method, const QString& start, HttpServer::Handler handler)
{
    m_starts.append({method, start, std::move(handler)});
}

HttpReply Routes::answer(const HttpRequest& request) const
{
    // HEAD runs the handler for GET, which still sees the method HEAD.
    const QByteArray method = request.method == "HEAD" ? "GET" : request.method;
    const QVector<Route> exact = m_exact.value(request.path);
    for (const Route& route : exact)
        if (route.method == method)
            return route.handler(request);
    // A known path with another method ends here, even if a beginning would match.
    if (!exact.isEmpty())
        return jsonReply({{"msg", "method not allowed"}}, 405);

    for (const Route& route : m_starts)
        if (route.method == method && request.path.startsWith(route.path))
            return route.handler(request);
    return jsonReply({{"msg", "no such address: " + request.path}}, 404);
}
