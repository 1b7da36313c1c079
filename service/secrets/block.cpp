#include "service/secrets/block.h"

#include <QJsonDocument>

namespace
{

std::optional<QByteArray> unseal(const QString& version, const QString& wrappedKey, const QString& sealed,
                                 const Keys& keys)
{
    const auto key = decryptRsa(keys.pair("rsa." + version).privateKey, QByteArray::fromBase64(wrappedKey.toLatin1()));
    if (!key)
        return {};
    return decryptAesCbc(*key, QByteArray(16, '\0'), QByteArray::fromBase64(sealed.toLatin1()));
}

} // namespace

std::optional<Block> openBlock(const QByteArray& text, const Keys& keys)
{
    const std::optional<QByteArray> plain = decodeSixBit(text.trimmed());
    if (!plain)
        return {};
    Block block;
    for (const QString& line : QString::fromUtf8(*plain).split("\r\n"))
        block.lines.insert(line.section('=', 0, 0), line.section('=', 1));

    const auto payload = unseal(block.lines["kv"], block.lines["sk"], block.lines["info"], keys);
    if (!payload)
        return {};
    block.payload = *payload;
    return block;
}

std::optional<QByteArray> openText(const QString& version, const QByteArray& wrappedKey, const QByteArray& sealed,
                                   const Keys& keys)
{
    const std::optional<QByteArray> key = decodeSixBit(wrappedKey), text = decodeSixBit(sealed);
    return key && text ? unseal(version, QString::fromLatin1(*key), QString::fromLatin1(*text), keys) : std::nullopt;
}

std::optional<QByteArray> openPageData(const QJsonObject& body, const Keys& keys)
{
    return unseal(body["kv"].toString(), body["token"].toString(), body["encrypt_data"].toString(), keys);
}

std::optional<QJsonObject> openAiPayload(const QString& wrappedKey, const QString& sealed, const Keys& keys)
{
    const auto text = unseal("ai", wrappedKey, sealed, keys);
    const QJsonDocument document = text ? QJsonDocument::fromJson(*text) : QJsonDocument();
    return document.isObject() ? std::optional(document.object()) : std::nullopt;
}

std::optional<AiPayload> sealAiPayload(const QJsonObject& payload, const Keys& keys)
{
    const QByteArray key = makeRandomText(32);
    const auto wrapped = encryptRsa(keys.pair("rsa.ai").publicKey, key);
    const auto sealed = encryptAesCbc(key, QByteArray(16, '\0'), QJsonDocument(payload).toJson(QJsonDocument::Compact));
    if (!wrapped || !sealed)
        return {};
    return AiPayload{QString::fromLatin1(wrapped->toBase64()), QString::fromLatin1(sealed->toBase64())};
}
