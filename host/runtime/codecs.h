// Encryption of what is sent to the services. All fail cleanly on an empty or unfit key.
#pragma once

#include <QByteArray>
#include <QString>

// AES-256-CBC with PKCS#7 padding; the result is Base64 without line breaks.
class KAesCodec
{
public:
    static QByteArray generateAesKey(int length); // random; empty on failure
    static bool aesEncryptCBCMode(const QByteArray& key, const QByteArray& iv, const QByteArray& data, QString& out);
};

// RSA with OAEP under a public key given as Base64 of its DER form. Texts longer than one block are cut into blocks;
// the result is the Base64 of the joined blocks.
class KRsaCodec
{
public:
    static bool rsaEncrypt(const QString& publicKey, const QByteArray& data, QString& out, int = 0);
};

class KRsaEncrypt
{
public:
    static bool rsaEncrypt(const QString& publicKey, const QByteArray& data, QString& out)
    {
        return KRsaCodec::rsaEncrypt(publicKey, data, out);
    }
};

namespace ovrt
{
namespace ovcodec
{
// AES-256-ECB with PKCS#5 padding, bytes to bytes.
bool Aes256EcbPkcs5paddingEncrypt(const QByteArray& key, const QByteArray& data, QByteArray& out);
bool Aes256EcbPkcs5paddingDecrypt(const QByteArray& key, const QByteArray& data, QByteArray& out);
int GetAesEncryptResultLen(int length);
} // namespace ovcodec
namespace dedove = ovcodec;
} // namespace ovrt
