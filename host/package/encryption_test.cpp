/*
 * Builds locked presentations in memory and checks that the package code opens them, or refuses
 * them with the right message. One sample comes from the code's own encrypt, the other is put
 * together here step by step: a key derived from the password, an info stream that lets a reader
 * check that key, and the content encrypted with it. compoundFile wraps such streams into a
 * container, and the tests hand the finished bytes to decrypt or Package::open.
 */
#include "host/package/encryption.h"

#include "host/package/package.h"

#include <QCryptographicHash>
#include <QtEndian>

#undef signals
#include <gsf/gsf-outfile-msole.h>
#include <gsf/gsf-output-memory.h>
#include <gsf/gsf.h>
#include <gtest/gtest.h>
#include <openssl/evp.h>

using namespace package;

namespace
{

// Each stream is closed before the container is, because the container writes its directory when
// it closes and must know the streams' final sizes by then.
QByteArray compoundFile(const std::vector<std::pair<const char*, QByteArray>>& streams)
{
    gsf_init();
    GsfOutput* memory = gsf_output_memory_new();
    GsfOutfile* file = gsf_outfile_msole_new(memory);
    for (const auto& [name, bytes] : streams) {
        GsfOutput* stream = gsf_outfile_new_child(file, name, false);
        gsf_output_write(stream, bytes.size(), reinterpret_cast<const guint8*>(bytes.constData()));
        gsf_output_close(stream);
        g_object_unref(stream);
    }
    gsf_output_close(GSF_OUTPUT(file));
    g_object_unref(file);
    // The bytes belong to the memory output, so they are copied here, before the last reference to
    // it goes.
    const QByteArray result(reinterpret_cast<const char*>(gsf_output_memory_get_bytes(GSF_OUTPUT_MEMORY(memory))),
                            int(gsf_output_size(memory)));
    g_object_unref(memory);
    return result;
}

QByteArray number(quint32 value)
{
    value = qToLittleEndian(value);
    return QByteArray(reinterpret_cast<const char*>(&value), 4);
}

QByteArray sha1(const QByteArray& bytes)
{
    return QCryptographicHash::hash(bytes, QCryptographicHash::Sha1);
}

QByteArray aes128(const QByteArray& key, QByteArray bytes)
{
    // Zeros fill the last block: 20 bytes get 12 more, while 32 bytes get none thanks to the outer
    // remainder. The cipher's own padding is switched off below, as it would add a block that the
    // format doesn't have.
    bytes.append(QByteArray((16 - bytes.size() % 16) % 16, 0));
    QByteArray result(bytes.size() + 16, 0);
    int size = 0;
    EVP_CIPHER_CTX* context = EVP_CIPHER_CTX_new();
    EVP_EncryptInit_ex(context, EVP_aes_128_ecb(), nullptr, reinterpret_cast<const unsigned char*>(key.constData()),
                       nullptr);
    EVP_CIPHER_CTX_set_padding(context, 0);
    EVP_EncryptUpdate(context, reinterpret_cast<unsigned char*>(result.data()), &size,
                      reinterpret_cast<const unsigned char*>(bytes.constData()), bytes.size());
    EVP_CIPHER_CTX_free(context);
    return result.left(size);
}

// The older of the two forms, as other programs write it. We only read it.
QByteArray lockedTheOldWay(const QByteArray& content, const char16_t* password)
{
    const QByteArray salt("0123456789abcdef");
    const QString text = QString::fromUtf16(password);
    QByteArray hash = sha1(salt + QByteArray(reinterpret_cast<const char*>(text.utf16()), text.size() * 2));
    // Every round puts its counter, as four little-endian bytes, in front of the previous hash, so
    // neither the order nor the number of rounds may change.
    for (quint32 spin = 0; spin < 50000; ++spin)
        hash = sha1(number(spin) + hash);
    hash = sha1(hash + number(0));
    // The 20 bytes of the hash change only the start of the block; the other 44 keep their value.
    // Of the new hash, the first 16 bytes are the key.
    QByteArray block(64, 0x36);
    for (int i = 0; i < hash.size(); ++i)
        block[i] = char(block[i] ^ hash[i]);
    const QByteArray key = sha1(block).left(16);

    const QByteArray verifier("a verifier of 16");
    const QByteArray header = number(0x24) + number(0) + number(0x660e) + number(0x8004) + number(128) + number(0x18) +
                              number(0) + number(0) + QByteArray(2, 0);
    // The hash of the verifier is 20 bytes long but takes 32 once encrypted, so its true length is
    // written in front of it.
    const QByteArray info = QByteArray("\x03\x00\x02\x00", 4) + number(0x24) + number(header.size()) + header +
                            number(16) + salt + aes128(key, verifier) + number(20) + aes128(key, sha1(verifier));
    return compoundFile(
        {{"EncryptionInfo", info}, {"EncryptedPackage", number(content.size()) + number(0) + aes128(key, content)}});
}

} // namespace

TEST(Encryption, bothFormsOpenWithTheirPasswordOnly)
{
    // The length of 12003 is no multiple of 16. The old form therefore encrypts 12016 bytes, and
    // only the stored size tells a reader to cut off the 13 zeros.
    const QByteArray content = QByteArray("any content ").repeated(1000) + "end";
    const struct {
        const char* name;
        QByteArray file;
    } cases[] = {
        {"new form", encrypt(content, "geheim")},
        {"old form", lockedTheOldWay(content, u"geheim")},
    };
    for (const auto& each : cases) {
        OpenFailure why;
        EXPECT_TRUE(isCompoundFile(each.file));
        EXPECT_EQ(decrypt(each.file, "geheim", why), content) << each.name << why.text.toStdString();
        // The wrong password differs in the case of one letter only, so a comparison that ignores
        // case would show up here.
        EXPECT_TRUE(decrypt(each.file, "Geheim", why).isNull());
        EXPECT_EQ(why.text, "The password is wrong.") << each.name;
    }
}

TEST(Encryption, otherCompoundFilesFailPlainly)
{
    const QByteArray whole = encrypt("any content", "geheim");
    const struct {
        const char* name;
        QByteArray file;
        const char* text;
    } cases[] = {
        {"older file", compoundFile({{"Current User", "x"}}), "The file has an older format that can't be opened."},
        {"nothing in it", compoundFile({{"EncryptionInfo", "x"}, {"EncryptedPackage", "x"}}), "The file is damaged."},
        {"unknown way", compoundFile({{"EncryptionInfo", QByteArray(200, 7)}, {"EncryptedPackage", QByteArray(64, 7)}}),
         "The file is damaged or encrypted in an unknown way."},
        {"no end", whole.left(600), "The file is damaged."},
    };
    // These go through Package::open rather than decrypt, so they also check that the reason
    // reaches the caller together with a null package and the error code.
    for (const auto& each : cases) {
        OpenFailure why;
        EXPECT_EQ(Package::open(each.file, "geheim", &why), nullptr) << each.name;
        EXPECT_EQ(why.text, each.text) << each.name;
        EXPECT_EQ(why.code, E_FAIL);
    }
}
