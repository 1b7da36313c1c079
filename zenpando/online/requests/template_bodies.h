// What the requests for themes and fonts have in common.
#pragma once

#include <QVariantMap>

// Asks where the file of a theme lies.
QVariantMap templateInfoBody(int templateId, const QString& rmsp);

// A request for a resource that shows its parameters twice: as the body, and encrypted in the header "token".
struct TokenRequest {
    // The arguments are "rid", "id", "third_id", "sun_ids" and "origin"; each may be missing.
    static QVariantMap parameters(const QVariantMap& arguments, int resourceKeyId);

    TokenRequest(const QString& resource, const QVariantMap& parameters);
    bool isValid() const { return !token.isEmpty(); } // not without the key: nothing is to be sent then
    QVariantMap headers() const;
    bool isAnsweredBy(const QJsonObject& reply) const;

    QString url;
    QString requestId;
    QString token;
    QByteArray body;
};
