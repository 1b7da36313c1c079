#pragma once

#include "zenpando/web/kwebresourcelocator.h"
#include "zenpando/web/utils/service_urls.h"

#include <QVariantMap>

// What the template services are told of the client in the body of each request.
inline QVariantMap clientBody()
{
    return {{QStringLiteral("protocolVersion"), QString::fromLatin1(getProtocolVersion())},
            {QStringLiteral("appId"), getServerAppId()},
            {QStringLiteral("clientVersion"), getClientVersion()}};
}
