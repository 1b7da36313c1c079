/*
 * Compares AES output with known blocks, undoes RSA with a private key made during the run, and
 * pins the exact text of the six-bit, JSON and key=value formats. The AES checks share one
 * constant key, vector and block. The RSA test needs the decrypt helper below, since the codecs
 * only encrypt with RSA.
 */
#include "host/runtime/codecs.h"

#include "host/runtime/datacontent.h"
#include "host/runtime/jsonhelper.h"
#include "host/runtime/sixbit.h"

#include <gtest/gtest.h>

#include <openssl/evp.h>
#include <openssl/rsa.h>
#include <openssl/x509.h>

#include <memory>

namespace
{
// Of the collection that accompanies the standard of the cipher's modes.
const QByteArray key = QByteArray::fromHex("603deb1015ca71be2b73aef0857d77811f352c073b6108d72d9810a30914dff4");
const QByteArray iv = QByteArray::fromHex("000102030405060708090a0b0c0d0e0f");
// Exactly 16 bytes, so padding has to add a second block.
const QByteArray block = QByteArray::fromHex("6bc1bee22e409f96e93d7e117393172a");

// The cipher text is a row of pieces as long as the key's modulus, 256 bytes for 2048 bits; each
// is decrypted alone and the plain parts are joined again.
QByteArray decrypt(EVP_PKEY* privateKey, const QByteArray& data)
{
    QByteArray out;
    const int length = EVP_PKEY_size(privateKey);
    for (int start = 0; start < data.size(); start += length) {
        const std::unique_ptr<EVP_PKEY_CTX, decltype(&EVP_PKEY_CTX_free)> context(EVP_PKEY_CTX_new(privateKey, nullptr),
                                                                                  EVP_PKEY_CTX_free);
        EVP_PKEY_decrypt_init(context.get());
        EVP_PKEY_CTX_set_rsa_padding(context.get(), RSA_PKCS1_OAEP_PADDING);
        // Goes in as the room in `plain` and comes back as the number of bytes the block held,
        // which is 0 for empty data.
        std::size_t size = length;
        QByteArray plain(length, 0);
        // On failure the helper returns a text that equals none of the test's data, so the
        // comparison reports it.
        if (EVP_PKEY_decrypt(context.get(), reinterpret_cast<unsigned char*>(plain.data()), &size,
                             reinterpret_cast<const unsigned char*>(data.constData()) + start, length) != 1)
            return "cannot be decrypted";
        out += plain.left(static_cast<int>(size));
    }
    return out;
}
} // namespace

TEST(Codecs, aesGivesTheKnownBlocks)
{
    QString text;
    ASSERT_TRUE(KAesCodec::aesEncryptCBCMode(key, iv, block, text));
    const QByteArray cbc = QByteArray::fromBase64(text.toLatin1());
    // Only the first block is compared, as the known value covers no padding. CBC mixes in the
    // vector, so the ECB block below differs for the same key and data.
    EXPECT_EQ(cbc.left(16).toHex(), "f58c4c04d6e5f1ba779eabfb5f7bfbd6");
    EXPECT_EQ(cbc.size(), 32); // a whole block of padding
    EXPECT_FALSE(text.contains('\n'));

    QByteArray ecb;
    ASSERT_TRUE(ovrt::ovcodec::Aes256EcbPkcs5paddingEncrypt(key, block, ecb));
    EXPECT_EQ(ecb.left(16).toHex(), "f3eed1bdb5d2a03c064b5a7e3db181f8");
    // The predicted length is (16 / 16 + 1) * 16 = 32.
    EXPECT_EQ(ecb.size(), ovrt::ovcodec::GetAesEncryptResultLen(block.size()));
}

TEST(Codecs, unfitKeysFailCleanly)
{
    // Both outputs start with a value, so that the comparisons after the calls prove that no
    // failed call touched them.
    QString text = "kept";
    QByteArray bytes = "kept";
    EXPECT_FALSE(KAesCodec::aesEncryptCBCMode("", iv, block, text));
    // Five bytes, where CBC needs a vector of 16.
    EXPECT_FALSE(KAesCodec::aesEncryptCBCMode(key, "short", block, text));
    EXPECT_FALSE(ovrt::dedove::Aes256EcbPkcs5paddingEncrypt("", block, bytes));
    EXPECT_FALSE(KRsaCodec::rsaEncrypt("", block, text));
    // Not empty, so it gets past the check for an empty key and has to be refused when the DER
    // form is parsed.
    EXPECT_FALSE(KRsaEncrypt::rsaEncrypt("bm8ga2V5", block, text));
    EXPECT_EQ(text, "kept");
    EXPECT_EQ(bytes, "kept");

    EXPECT_EQ(KAesCodec::generateAesKey(32).size(), 32);
    EXPECT_NE(KAesCodec::generateAesKey(32), KAesCodec::generateAesKey(32));
}

TEST(Codecs, rsaCutsLongTextsIntoBlocks)
{
    const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> pair(EVP_RSA_gen(2048), EVP_PKEY_free);
    // Given a null pointer, i2d_PUBKEY allocates the buffer itself, and the caller has to release
    // it with OPENSSL_free.
    unsigned char* der = nullptr;
    const int length = i2d_PUBKEY(pair.get(), &der);
    const QString publicKey = QByteArray(reinterpret_cast<char*>(der), length).toBase64();
    OPENSSL_free(der);

    // A block holds 256 - 42 = 214 bytes, so 0, 1 and 214 make one block, 215 makes two, and 1000
    // makes five: four full ones and 144 bytes.
    for (const int size : {0, 1, 214, 215, 1000}) {
        const QByteArray data(size, 'x');
        QString text;
        ASSERT_TRUE(KRsaEncrypt::rsaEncrypt(publicKey, data, text)) << size;
        // OAEP mixes in random bytes, so the cipher text differs on each run and only the
        // decrypted data can be compared.
        EXPECT_EQ(decrypt(pair.get(), QByteArray::fromBase64(text.toLatin1())), data) << size;
    }
}

TEST(Codecs, sixBitTexts)
{
    // One, two and three bytes take two, three and four characters, without padding. The low bits
    // come first: 0xff gives its lower six bits, 63, as "_" and the remaining two, 3, as "3".
    const std::pair<QByteArray, const char*> cases[] = {
        {"", ""}, {QByteArray(1, 0), "00"}, {"\xff", "_3"}, {"a", "X1"}, {"ab", "X96"}, {"abc", "X9sO"}};
    for (const auto& [data, text] : cases) {
        EXPECT_EQ(encodeSixBit(data), text);
        EXPECT_EQ(decodeSixBit(text), data);
    }
    // Without the "=" signs this text decodes to "abc" above; with them the whole result is empty,
    // not just the end.
    EXPECT_EQ(decodeSixBit("X9sO=="), "");
}

TEST(JsonTexts, areCompactWithAscendingKeys)
{
    const QVariantMap map{{"b", 1}, {"a", QVariantMap{{"z", "x\"y"}, {"m", QVariantList{1.5, true, QVariant()}}}}};
    // The invalid QVariant comes out as null, and the quote inside the text is escaped.
    EXPECT_EQ(JsonHelper::variantMapSerialize(map), R"({"a":{"m":[1.5,true,null],"z":"x\"y"},"b":1})");
    // All sixteen digits must survive; a conversion to six significant digits would give
    // 1.23457e+15.
    EXPECT_EQ(JsonHelper::variantMapSerialize({{"id", qint64(1234567890123456)}}), R"({"id":1234567890123456})");

    // Valid JSON, but an array: it gives an empty object just as broken text does.
    EXPECT_TRUE(JsonHelper::convertStringToQJson("[1]").isEmpty());
    EXPECT_TRUE(JsonHelper::convertStringToQJson("no json").isEmpty());
    EXPECT_EQ(JsonHelper::convertVariantToString("text"), "text");
    EXPECT_EQ(JsonHelper::convertVariantToString(map), JsonHelper::variantMapSerialize(map));
    EXPECT_EQ(JsonHelper::convertJsonValueToString(12), "12");
    EXPECT_EQ(JsonHelper::convertJsonValueToString(true), "true");
    EXPECT_EQ(JsonHelper::convertJsonValueToString(QJsonValue::Null), "");
}

TEST(DataContent, oneLineForEachPair)
{
    const auto content = CreateDataContent("D1");
    ASSERT_TRUE(content);
    EXPECT_TRUE(AddKeyValueSS(content.get(), "action", "点击"));
    // Were the line break kept, the value would add a second pair with the key "uuid".
    EXPECT_TRUE(AddKeyValueSS(content.get(), "p0", "a\nuuid=forged"));
    EXPECT_FALSE(AddKeyValueSS(content.get(), "a=b", "c"));
    EXPECT_EQ(Serialize_S1(content.get()), "action=点击\np0=a uuid=forged\n");
    EXPECT_FALSE(CreateDataContent("D2"));
}
