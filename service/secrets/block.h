// The encrypted parameter block in which clients describe slides: lines "key=value", a wrapped key and the payload.
#pragma once

#include "service/secrets/keys.h"

#include <QJsonObject>
#include <QMap>

struct Block {
    QMap<QString, QString> lines;
    QByteArray payload;
};

// Nothing when the text is no block, or was not made for this service's key.
std::optional<Block> openBlock(const QByteArray& text, const Keys& keys);
// A text by itself and the wrapped key that it is under, each in the six-bit form.
std::optional<QByteArray> openText(const QString& version, const QByteArray& wrappedKey, const QByteArray& sealed,
                                   const Keys& keys);
// What pages tell about a slide: "encrypt_data" under the key in "token", wrapped for the version "kv".
std::optional<QByteArray> openPageData(const QJsonObject& body, const Keys& keys);
// What the AI features send: an object under a key that was wrapped for this service.
std::optional<QJsonObject> openAiPayload(const QString& wrappedKey, const QString& sealed, const Keys& keys);

// The same form, for what this service hands to a client that will only pass it on.
struct AiPayload {
    QString wrappedKey;
    QString sealed;
};
std::optional<AiPayload> sealAiPayload(const QJsonObject& payload, const Keys& keys);
