// One address recommends themes, designs and more. The "position" in a request tells what for; each feature adds its own.
#pragma once

#include "service/http/routes.h"

class Recommendations
{
public:
    void on(const QStringList& positions, const HttpServer::Handler& handler);
    void addRoutes(Routes& routes);

private:
    QHash<QString, HttpServer::Handler> m_handlers;
};
