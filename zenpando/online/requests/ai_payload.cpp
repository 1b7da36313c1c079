#include "zenpando/online/requests/ai_payload.h"

#include "host/runtime/codecs.h"
#include "zenpando/web/utils/signing.h"

#include <QJsonDocument>
#include <QJsonObject>

bool encryptAiRequestPayload(const QJsonObject& payload, QString& encryptedData, QString& encryptedKey)
{
    constexpr int keyLength = 32;
    constexpr int ivLength = 16;
    const QByteArray key = KAesCodec::generateAesKey(keyLength);
    if (key.isEmpty() || !KRsaCodec::rsaEncrypt(QString::fromLatin1(secretNamed("rsa.ai")), key, encryptedKey))
        return false;
    const QByteArray iv(ivLength, '\0'); // no key is used twice
    const QByteArray text = QJsonDocument(payload).toJson(QJsonDocument::Compact);
    return KAesCodec::aesEncryptCBCMode(key, iv, text, encryptedData) && !encryptedData.isEmpty();
}
