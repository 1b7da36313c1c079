// How content of the user's slides goes to the AI services: under a fresh key that only they can unwrap.
#pragma once

#include <QString>

class QJsonObject;

// Both texts are Base64. False when one can't be made: then neither is worth sending.
bool encryptAiRequestPayload(const QJsonObject& payload, QString& encryptedData, QString& encryptedKey);
