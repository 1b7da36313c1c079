#include "service/secrets/block.h"

std::optional<Block> openBlock(const QByteArray& text, const Keys& keys)
{
    const std::optional<QByteArray> plain = decodeSixBit(text.trimmed());
    if (!plain)
        return {};
    Block block;
    for (const QString& line : QString::fromUtf8(*plain).split("\r\n"))
        block.lines.insert(line.section('=', 0, 0), line.section('=', 1));

    const RsaPair pair = keys.pair("rsa." + block.lines["kv"]);
    const auto key = decryptRsa(pair.privateKey, QByteArray::fromBase64(block.lines["sk"].toLatin1()));
    if (!key)
        return {};
    const auto payload =
        decryptAesCbc(*key, QByteArray(16, '\0'), QByteArray::fromBase64(block.lines["info"].toLatin1()));
    if (!payload)
        return {};
    block.payload = *payload;
    return block;
}
