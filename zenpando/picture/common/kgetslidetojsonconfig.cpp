/*
 * Sets the switch from a server's reply if it is an error-free 200 with a JSON object whose "e" is
 * a number; otherwise the switch keeps its last value.
 */
#include "zenpando/picture/common/kgetslidetojsonconfig.h"

#include <QJsonDocument>
#include <QJsonObject>
#include <QNetworkReply>

void KGetSlideToJsonConfig::onConfigReplyFinished(QNetworkReply* reply)
{
    constexpr int ok = 200;
    if (!reply)
        return;
    // Deferred deletion, since the reply is still read below and this may run inside one of its
    // signals.
    reply->deleteLater();
    if (reply->error() != QNetworkReply::NoError ||
        reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt() != ok)
        return;
    const QJsonDocument answer = QJsonDocument::fromJson(reply->readAll());
    if (const QJsonValue value = answer["e"]; answer.isObject() && value.isDouble())
        m_enabled = value.toInt() != 0;
}
