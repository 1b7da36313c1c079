/*
 * Encrypts byte strings through OpenSSL's EVP interface: AES-256 in CBC or ECB mode, and RSA with
 * OAEP block by block. Both AES modes, and decryption, go through runAes, which checks the sizes
 * of key and vector and gives no result on an error. The functions with an output argument write
 * it only after the last step has succeeded, so a failed call leaves the caller's value as it was.
 * No state is kept between calls.
 */
#include "host/runtime/codecs.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <openssl/rsa.h>
#include <openssl/x509.h>

#include <memory>
#include <optional>

namespace
{
constexpr int KeyLength = 32;
constexpr int BlockLength = 16;
// Two SHA-1 digests of 20 bytes and two more bytes: 2 * 20 + 2.
constexpr int OaepLoss = 42; // bytes of a block that the padding with SHA-1 takes

using CipherContext = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;
using Key = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;
using KeyContext = std::unique_ptr<EVP_PKEY_CTX, decltype(&EVP_PKEY_CTX_free)>;

const unsigned char* bytes(const QByteArray& data)
{
    return reinterpret_cast<const unsigned char*>(data.constData());
}

unsigned char* bytes(QByteArray& data)
{
    return reinterpret_cast<unsigned char*>(data.data());
}

enum Direction { Decrypt = 0, Encrypt = 1 };

// Failure is an empty optional and not an empty array, because decrypting a lone block of padding
// rightly gives no bytes.
std::optional<QByteArray> runAes(Direction direction, const EVP_CIPHER* cipher, const QByteArray& key,
                                 const QByteArray& iv, const QByteArray& data)
{
    // OpenSSL is not told how long these arrays are and would read past the end of a short one.
    // ECB has a vector length of 0, which is why its callers pass an empty array.
    if (key.size() != KeyLength || iv.size() != EVP_CIPHER_iv_length(cipher))
        return {};
    const CipherContext context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    QByteArray out(data.size() + BlockLength, Qt::Uninitialized);
    int body = 0;
    int tail = 0;
    // Update writes whole blocks and reports their length in `body`; Final appends the rest behind
    // them. On decryption Final also checks the padding, so a wrong key usually shows only there.
    if (!context || EVP_CipherInit_ex(context.get(), cipher, nullptr, bytes(key), bytes(iv), direction) != 1 ||
        EVP_CipherUpdate(context.get(), bytes(out), &body, bytes(data), data.size()) != 1 ||
        EVP_CipherFinal_ex(context.get(), bytes(out) + body, &tail) != 1)
        return {};
    out.truncate(body + tail);
    return out;
}

// Empty on failure: padding makes every good result at least one block long.
QByteArray encryptAes(const EVP_CIPHER* cipher, const QByteArray& key, const QByteArray& iv, const QByteArray& data)
{
    return runAes(Encrypt, cipher, key, iv, data).value_or(QByteArray());
}

QByteArray encryptBlock(EVP_PKEY_CTX* context, const QByteArray& block)
{
    // Without an output buffer the first call only asks for the greatest possible length; the
    // second encrypts and sets the real one.
    std::size_t length = 0;
    if (EVP_PKEY_encrypt(context, nullptr, &length, bytes(block), block.size()) != 1)
        return {};
    QByteArray out(static_cast<int>(length), Qt::Uninitialized);
    if (EVP_PKEY_encrypt(context, bytes(out), &length, bytes(block), block.size()) != 1)
        return {};
    out.truncate(static_cast<int>(length));
    return out;
}
} // namespace

QByteArray KAesCodec::generateAesKey(int length)
{
    if (length <= 0)
        return {};
    QByteArray key(length, Qt::Uninitialized);
    return RAND_bytes(bytes(key), length) == 1 ? key : QByteArray();
}

bool KAesCodec::aesEncryptCBCMode(const QByteArray& key, const QByteArray& iv, const QByteArray& data, QString& out)
{
    const QByteArray cipherText = encryptAes(EVP_aes_256_cbc(), key, iv, data);
    if (cipherText.isEmpty())
        return false;
    out = QString::fromLatin1(cipherText.toBase64());
    return true;
}

bool KRsaCodec::rsaEncrypt(const QString& publicKey, const QByteArray& data, QString& out, int)
{
    const QByteArray der = QByteArray::fromBase64(publicKey.toLatin1());
    // d2i_PUBKEY moves the pointer it is given, so it gets one of its own.
    const unsigned char* position = bytes(der);
    const Key key(der.isEmpty() ? nullptr : d2i_PUBKEY(nullptr, &position, der.size()), EVP_PKEY_free);
    // The same DER form also carries other kinds of keys, such as elliptic curves, for which the
    // padding below does not exist.
    if (!key || EVP_PKEY_base_id(key.get()) != EVP_PKEY_RSA)
        return false;
    const KeyContext context(EVP_PKEY_CTX_new(key.get(), nullptr), EVP_PKEY_CTX_free);
    if (!context || EVP_PKEY_encrypt_init(context.get()) != 1 ||
        EVP_PKEY_CTX_set_rsa_padding(context.get(), RSA_PKCS1_OAEP_PADDING) != 1)
        return false;

    // A key of 2048 bits has blocks of 256 bytes and leaves 256 - 42 = 214 for data. A key too
    // small to leave any is refused, since the loop below would not advance.
    const int blockLength = EVP_PKEY_size(key.get()) - OaepLoss;
    if (blockLength <= 0)
        return false;
    QByteArray joined;
    int done = 0;
    do { // empty data makes one block as well
        // mid() gives a shorter last piece: 215 bytes under a 2048-bit key are cut into 214 and 1
        // and become 512 bytes.
        const QByteArray block = encryptBlock(context.get(), data.mid(done, blockLength));
        if (block.isEmpty())
            return false;
        joined += block;
        done += blockLength;
    } while (done < data.size());
    out = QString::fromLatin1(joined.toBase64());
    return true;
}

bool ovrt::ovcodec::Aes256EcbPkcs5paddingEncrypt(const QByteArray& key, const QByteArray& data, QByteArray& out)
{
    const QByteArray cipherText = encryptAes(EVP_aes_256_ecb(), key, QByteArray(), data);
    if (cipherText.isEmpty())
        return false;
    out = cipherText;
    return true;
}

bool ovrt::ovcodec::Aes256EcbPkcs5paddingDecrypt(const QByteArray& key, const QByteArray& data, QByteArray& out)
{
    const std::optional<QByteArray> plainText = runAes(Decrypt, EVP_aes_256_ecb(), key, QByteArray(), data);
    if (plainText)
        out = *plainText;
    return plainText.has_value();
}

int ovrt::ovcodec::GetAesEncryptResultLen(int length)
{
    // A length that is already a multiple of 16 gets a whole block of padding: 15 gives 16, but 16
    // gives 32.
    return length < 0 ? 0 : (length / BlockLength + 1) * BlockLength;
}
