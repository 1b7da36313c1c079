#include "service/secrets/codec.h"

#include <QCryptographicHash>
#include <QJsonArray>
#include <QMessageAuthenticationCode>
#include <QRandomGenerator>

#include <openssl/evp.h>
#include <openssl/rsa.h>
#include <openssl/x509.h>

#include <cmath>
#include <memory>

namespace
{

constexpr int rsaBits = 2048;

template<auto release>
struct Releaser {
    template<class T>
    void operator()(T* object) const
    {
        release(object);
    }
};
using Key = std::unique_ptr<EVP_PKEY, Releaser<EVP_PKEY_free>>;
using KeyContext = std::unique_ptr<EVP_PKEY_CTX, Releaser<EVP_PKEY_CTX_free>>;
using CipherContext = std::unique_ptr<EVP_CIPHER_CTX, Releaser<EVP_CIPHER_CTX_free>>;
using PrivateInfo = std::unique_ptr<PKCS8_PRIV_KEY_INFO, Releaser<PKCS8_PRIV_KEY_INFO_free>>;

const unsigned char* bytes(const QByteArray& data)
{
    return reinterpret_cast<const unsigned char*>(data.constData());
}

unsigned char* bytes(QByteArray& data)
{
    return reinterpret_cast<unsigned char*>(data.data());
}

// Runs one of the library's writers twice: for the size, then for the bytes.
template<class Writer>
QByteArray der(Writer write)
{
    const int size = write(nullptr);
    if (size <= 0)
        return {};
    QByteArray out(size, '\0');
    unsigned char* position = bytes(out);
    write(&position);
    return out;
}

std::optional<QByteArray> decryptAes(const EVP_CIPHER* cipher, const QByteArray& key, const QByteArray& iv,
                                     const QByteArray& data)
{
    if (key.size() != EVP_CIPHER_key_length(cipher) || iv.size() != EVP_CIPHER_iv_length(cipher))
        return {};
    const CipherContext context(EVP_CIPHER_CTX_new());
    if (EVP_DecryptInit_ex(context.get(), cipher, nullptr, bytes(key), iv.isEmpty() ? nullptr : bytes(iv)) != 1)
        return {};

    QByteArray out(data.size() + EVP_MAX_BLOCK_LENGTH, '\0');
    int length = 0;
    int last = 0;
    if (EVP_DecryptUpdate(context.get(), bytes(out), &length, bytes(data), data.size()) != 1 ||
        EVP_DecryptFinal_ex(context.get(), bytes(out) + length, &last) != 1)
        return {};
    out.truncate(length + last);
    return out;
}

std::optional<QByteArray> encryptAes(const EVP_CIPHER* cipher, const QByteArray& key, const QByteArray& iv,
                                     const QByteArray& text)
{
    const CipherContext context(EVP_CIPHER_CTX_new());
    QByteArray out(text.size() + EVP_MAX_BLOCK_LENGTH, '\0');
    int length = 0;
    int last = 0;
    if (key.size() != EVP_CIPHER_key_length(cipher) || iv.size() != EVP_CIPHER_iv_length(cipher) ||
        EVP_EncryptInit_ex(context.get(), cipher, nullptr, bytes(key), iv.isEmpty() ? nullptr : bytes(iv)) != 1 ||
        EVP_EncryptUpdate(context.get(), bytes(out), &length, bytes(text), text.size()) != 1 ||
        EVP_EncryptFinal_ex(context.get(), bytes(out) + length, &last) != 1)
        return {};
    out.truncate(length + last);
    return out;
}

int sixBitValue(char c)
{
    if (c >= '0' && c <= '9')
        return c - '0';
    if (c >= 'A' && c <= 'Z')
        return c - 'A' + 10;
    if (c >= 'a' && c <= 'z')
        return c - 'a' + 36;
    if (c == '-')
        return 62;
    return c == '_' ? 63 : -1;
}

} // namespace

std::optional<RsaPair> makeRsaPair()
{
    const Key key(EVP_RSA_gen(rsaBits));
    if (!key)
        return {};
    const PrivateInfo info(EVP_PKEY2PKCS8(key.get()));
    RsaPair pair;
    pair.publicKey = der([&](unsigned char** out) { return i2d_PUBKEY(key.get(), out); });
    pair.privateKey = der([&](unsigned char** out) { return i2d_PKCS8_PRIV_KEY_INFO(info.get(), out); });
    if (pair.publicKey.isEmpty() || pair.privateKey.isEmpty())
        return {};
    return pair;
}

QByteArray makeRandomText(int length)
{
    static const char alphabet[] = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
    QByteArray text;
    for (int i = 0; i < length; ++i)
        text += alphabet[QRandomGenerator::system()->bounded(62)];
    return text;
}

std::optional<QByteArray> decryptRsa(const QByteArray& privateKey, const QByteArray& data)
{
    const unsigned char* position = bytes(privateKey);
    const Key key(d2i_AutoPrivateKey(nullptr, &position, privateKey.size()));
    if (!key)
        return {};
    const KeyContext context(EVP_PKEY_CTX_new(key.get(), nullptr));
    if (!context || EVP_PKEY_decrypt_init(context.get()) != 1 ||
        EVP_PKEY_CTX_set_rsa_padding(context.get(), RSA_PKCS1_OAEP_PADDING) != 1)
        return {};

    const int block = EVP_PKEY_size(key.get());
    if (data.isEmpty() || data.size() % block != 0)
        return {};
    QByteArray text;
    for (int start = 0; start < data.size(); start += block) {
        QByteArray part(block, '\0');
        std::size_t length = part.size();
        if (EVP_PKEY_decrypt(context.get(), bytes(part), &length, bytes(data) + start, block) != 1)
            return {};
        text += part.left(static_cast<int>(length));
    }
    return text;
}

std::optional<QByteArray> encryptRsa(const QByteArray& publicKey, const QByteArray& text)
{
    const unsigned char* position = bytes(publicKey);
    const Key key(d2i_PUBKEY(nullptr, &position, publicKey.size()));
    const KeyContext context(key ? EVP_PKEY_CTX_new(key.get(), nullptr) : nullptr);
    if (!context || EVP_PKEY_encrypt_init(context.get()) != 1 ||
        EVP_PKEY_CTX_set_rsa_padding(context.get(), RSA_PKCS1_OAEP_PADDING) != 1)
        return {};
    QByteArray out(EVP_PKEY_size(key.get()), '\0');
    std::size_t length = out.size();
    if (EVP_PKEY_encrypt(context.get(), bytes(out), &length, bytes(text), text.size()) != 1)
        return {};
    out.truncate(static_cast<int>(length));
    return out;
}

std::optional<QByteArray> encryptAesCbc(const QByteArray& key, const QByteArray& iv, const QByteArray& text)
{
    return encryptAes(EVP_aes_256_cbc(), key, iv, text);
}

std::optional<QByteArray> encryptAesEcb(const QByteArray& key, const QByteArray& text)
{
    return encryptAes(EVP_aes_256_ecb(), key, {}, text);
}

std::optional<QByteArray> decryptAesCbc(const QByteArray& key, const QByteArray& iv, const QByteArray& data)
{
    return decryptAes(EVP_aes_256_cbc(), key, iv, data);
}

std::optional<QByteArray> decryptAesEcb(const QByteArray& key, const QByteArray& data)
{
    return decryptAes(EVP_aes_256_ecb(), key, {}, data);
}

QByteArray hmacSha256(const QByteArray& key, const QByteArray& message)
{
    return QMessageAuthenticationCode::hash(message, key, QCryptographicHash::Sha256);
}

std::optional<QByteArray> decodeSixBit(const QByteArray& text)
{
    QByteArray out;
    out.reserve(text.size() * 6 / 8);
    unsigned bits = 0;
    int count = 0;
    for (const char c : text) {
        const int value = sixBitValue(c);
        if (value < 0)
            return {};
        bits |= static_cast<unsigned>(value) << count;
        count += 6;
        if (count >= 8) {
            out += static_cast<char>(bits & 0xFF);
            bits >>= 8;
            count -= 8;
        }
    }
    return out;
}

QString signatureText(const QJsonValue& value)
{
    switch (value.type()) {
    case QJsonValue::Object: {
        QString text;
        const QJsonObject object = value.toObject(); // its keys are sorted
        for (auto it = object.begin(); it != object.end(); ++it)
            if (!it.value().isNull())
                text += it.key() + '=' + signatureText(it.value());
        return text;
    }
    case QJsonValue::Array: {
        QString text;
        const QJsonArray list = value.toArray();
        for (int i = 0; i < list.size(); ++i)
            if (!list[i].isNull())
                text += QString::number(i) + '=' + signatureText(list[i]);
        return text;
    }
    case QJsonValue::String:
        return value.toString();
    case QJsonValue::Bool:
        return value.toBool() ? "1" : "";
    case QJsonValue::Double: {
        // Only whole numbers are signed with their value.
        const double number = value.toDouble();
        return number == std::floor(number) ? QString::number(static_cast<qint64>(number)) : QString();
    }
    default:
        return {};
    }
}

bool isSigned(QJsonObject body, const QByteArray& key)
{
    const QString signature = body.take("sig").toString();
    const QByteArray text = signatureText(body).toUtf8() + key;
    return signature == QString::fromLatin1(QCryptographicHash::hash(text, QCryptographicHash::Md5).toHex());
}
