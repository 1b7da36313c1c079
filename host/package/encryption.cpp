/*
 * Opens and writes packages locked with a password: compound files with one stream that describes
 * the encryption and another that holds the encrypted archive. decrypt reads both, picks the agile
 * or the standard scheme by the version numbers in the first, and cuts the result to the size
 * stored before the archive; encrypt writes the agile form only. In both schemes a slow hash of
 * salt and password leads to a key that opens a verifier, which tells a wrong password from a
 * damaged file. In the agile form it also opens a second, random key, and that one encrypts the
 * content.
 */
#include "host/package/encryption.h"

#include "host/package/package.h"

#include <QCoreApplication>
#include <QtEndian>

// glib has members called "signals".
#undef signals
#include <gsf/gsf-infile-msole.h>
#include <gsf/gsf-input-memory.h>
#include <gsf/gsf-outfile-msole.h>
#include <gsf/gsf-output-memory.h>
#include <gsf/gsf.h>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

#include <memory>

namespace package
{

namespace
{

constexpr char infoStream[] = "EncryptionInfo";
constexpr char packageStream[] = "EncryptedPackage";

constexpr int segmentSize = 4096; // of the agile form: each is encrypted with a start of its own
constexpr int sizePrefix = 8;     // the archive's true size stands before it
// A file states its own count, and each spin costs a hash. A greater number makes the key invalid,
// so that opening can't take forever.
constexpr int maxSpins = 10'000'000;

// Each derived key mixes in one of these fixed values.
const QByteArray verifierInputKey = QByteArray::fromHex("fea7d2763b4b9e79");
const QByteArray verifierValueKey = QByteArray::fromHex("d7aa0f6d3061344e");
const QByteArray contentKey = QByteArray::fromHex("146e0be7abacd0d6");
const QByteArray integrityKeyKey = QByteArray::fromHex("5fb2ad010cb9e1f6");
const QByteArray integrityValueKey = QByteArray::fromHex("a0677f02b22c8433");

// Objects of glib are counted by reference; this gives back the one reference that the unique_ptr
// holds.
struct Unref {
    void operator()(void* object) const { g_object_unref(object); }
};
template<class T>
using Object = std::unique_ptr<T, Unref>;

template<class T>
QByteArray littleEndian(T number)
{
    QByteArray bytes(sizeof(T), Qt::Uninitialized);
    qToLittleEndian(number, bytes.data());
    return bytes;
}

// UTF-16 with the low byte first, without length or final zero: "ab" becomes the bytes 61 00 62
// 00.
QByteArray passwordBytes(const QString& password)
{
    QByteArray bytes;
    for (QChar letter : password)
        bytes += littleEndian(letter.unicode());
    return bytes;
}

QByteArray hash(const EVP_MD* method, const QByteArray& bytes)
{
    QByteArray result(EVP_MD_get_size(method), Qt::Uninitialized);
    EVP_Digest(bytes.constData(), bytes.size(), reinterpret_cast<unsigned char*>(result.data()), nullptr, method,
               nullptr);
    return result;
}

// The hash is taken again and again, so that trying out passwords takes its time.
QByteArray spunHash(const EVP_MD* method, const QByteArray& salt, const QString& password, int spins)
{
    QByteArray value = hash(method, salt + passwordBytes(password));
    // One buffer serves all rounds: four bytes for the round's number, then the hash from the
    // round before. This order is part of the format; another would give other keys.
    QByteArray input(4 + value.size(), Qt::Uninitialized);
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
    for (int spin = 0; spin < spins; ++spin) {
        qToLittleEndian<quint32>(spin, input.data());
        std::copy(value.cbegin(), value.cend(), input.begin() + 4);
        EVP_DigestInit_ex(context.get(), method, nullptr);
        EVP_DigestUpdate(context.get(), input.constData(), input.size());
        // Writes over value, which is fine since the round's input is a copy. A hash keeps its
        // length, so the copy fits in the next round too.
        EVP_DigestFinal_ex(context.get(), reinterpret_cast<unsigned char*>(value.data()), nullptr);
    }
    return value;
}

// Cuts or fills at the end: for a size of 16, 20 bytes lose their last 4; for a size of 32 they
// get 12 times the filling.
QByteArray resized(QByteArray bytes, int size, char filling)
{
    return bytes.size() >= size ? bytes.left(size) : bytes.append(QByteArray(size - bytes.size(), filling));
}

// The numbers are those that EVP_CipherInit_ex takes for its direction.
enum class Way { Decrypt = 0, Encrypt = 1 };

// Whole blocks, no padding. Null when a size doesn't fit.
QByteArray cipher(const EVP_CIPHER* method, Way way, const QByteArray& key, const QByteArray& start,
                  const QByteArray& bytes)
{
    // A start may be longer than needed but not shorter. ECB uses none, its length is 0, and an
    // empty one passes. The method may be null, as when a file names an unknown algorithm.
    if (!method || key.size() != EVP_CIPHER_get_key_length(method) || start.size() < EVP_CIPHER_get_iv_length(method) ||
        bytes.size() % EVP_CIPHER_get_block_size(method) != 0)
        return {};
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  &EVP_CIPHER_CTX_free);
    // One block more than the input, as OpenSSL may ask for this much room; the result is cut to
    // what was really written.
    QByteArray result(bytes.size() + EVP_MAX_BLOCK_LENGTH, Qt::Uninitialized);
    int done = 0;
    int rest = 0;
    auto* out = reinterpret_cast<unsigned char*>(result.data());
    // Padding has to be off before the first bytes go in. Otherwise encrypting would add a block,
    // and decrypting would expect one at the end and fail.
    if (!EVP_CipherInit_ex(context.get(), method, nullptr, reinterpret_cast<const unsigned char*>(key.constData()),
                           reinterpret_cast<const unsigned char*>(start.constData()), static_cast<int>(way)) ||
        !EVP_CIPHER_CTX_set_padding(context.get(), 0) ||
        !EVP_CipherUpdate(context.get(), out, &done, reinterpret_cast<const unsigned char*>(bytes.constData()),
                          bytes.size()) ||
        !EVP_CipherFinal_ex(context.get(), out + done, &rest))
        return {};
    result.truncate(done + rest);
    return result;
}

bool isSame(const QByteArray& left, const QByteArray& right)
{
    // Empty is what cipher returns when it fails, so two empty arrays don't count as the same.
    // CRYPTO_memcmp takes equally long wherever the first difference is.
    return !left.isEmpty() && left.size() == right.size() &&
           CRYPTO_memcmp(left.constData(), right.constData(), left.size()) == 0;
}

// --- agile: described by a piece of XML ---

// What the XML says about one key: <keyData> or <p:encryptedKey>.
struct AgileKey {
    QByteArray salt;
    int blockSize = 0;
    int keySize = 0;
    int hashSize = 0;
    int spins = 0;
    const EVP_CIPHER* cipher = nullptr;
    const EVP_MD* hash = nullptr;

    bool isValid() const
    {
        return cipher && hash && blockSize == EVP_CIPHER_get_block_size(cipher) && hashSize == EVP_MD_get_size(hash) &&
               !salt.isEmpty() && spins >= 0 && spins <= maxSpins;
    }

    // The start for one piece of data: the salt hashed with the piece's number or with one of the
    // fixed values, then brought to the size of a block. SHA-512 gives 64 bytes, of which 16
    // remain.
    QByteArray start(const QByteArray& block) const
    {
        // The namespace is needed, because inside the struct the member hash hides the function.
        return resized(package::hash(hash, salt + block), blockSize, 0x36);
    }
};

QByteArray base64(pugi::xml_node node, const char* name)
{
    return QByteArray::fromBase64(node.attribute(name).value());
}

const EVP_CIPHER* agileCipher(pugi::xml_node node)
{
    if (QByteArray(node.attribute("cipherAlgorithm").value()) != "AES")
        return nullptr;
    const QByteArray chaining = node.attribute("cipherChaining").value();
    const bool feedback = chaining == "ChainingModeCFB";
    if (!feedback && chaining != "ChainingModeCBC")
        return nullptr;
    switch (node.attribute("keyBits").as_int()) {
    case 128:
        return feedback ? EVP_aes_128_cfb8() : EVP_aes_128_cbc();
    case 192:
        return feedback ? EVP_aes_192_cfb8() : EVP_aes_192_cbc();
    case 256:
        return feedback ? EVP_aes_256_cfb8() : EVP_aes_256_cbc();
    default:
        return nullptr;
    }
}

// Null for a name that isn't known; isValid then fails and the file is reported as encrypted in an
// unknown way.
const EVP_MD* agileHash(pugi::xml_node node)
{
    const QByteArray name = node.attribute("hashAlgorithm").value();
    return name == "SHA512"                    ? EVP_sha512()
           : name == "SHA384"                  ? EVP_sha384()
           : name == "SHA256"                  ? EVP_sha256()
           : name == "SHA1" || name == "SHA-1" ? EVP_sha1()
                                               : nullptr;
}

AgileKey readKey(pugi::xml_node node)
{
    AgileKey key;
    key.salt = base64(node, "saltValue");
    key.blockSize = node.attribute("blockSize").as_int();
    key.keySize = node.attribute("keyBits").as_int() / 8;
    key.hashSize = node.attribute("hashSize").as_int();
    // as_int gives 0 for a missing attribute, as in the <keyData> that encrypt writes. No spins at
    // all is valid.
    key.spins = node.attribute("spinCount").as_int();
    key.cipher = agileCipher(node);
    key.hash = agileHash(node);
    return key;
}

struct AgileInfo {
    AgileKey data;
    AgileKey password;
    QByteArray verifierInput;
    QByteArray verifierValue;
    QByteArray contentKey;
};

AgileInfo readAgileInfo(const QByteArray& xml)
{
    pugi::xml_document tree;
    tree.load_buffer(xml.constData(), xml.size());
    // The prefix is up to the file, so only the part after the colon counts: "p:encryptedKey" and
    // "encryptedKey" both match.
    const auto local = [](const char* wanted) {
        return [wanted](pugi::xml_node node) { return QByteArray(node.name()).split(':').last() == wanted; };
    };
    // A missing element needs no check here: the attributes of pugixml's null node are empty, and
    // a key read from them isn't valid.
    const pugi::xml_node key = tree.find_node(local("encryptedKey"));
    return {readKey(tree.find_node(local("keyData"))), readKey(key), base64(key, "encryptedVerifierHashInput"),
            base64(key, "encryptedVerifierHashValue"), base64(key, "encryptedKeyValue")};
}

// The package, segment by segment.
QByteArray agileContent(const AgileKey& data, Way way, const QByteArray& key, const QByteArray& bytes)
{
    QByteArray result;
    result.reserve(bytes.size());
    // 10001 bytes go as pieces of 4096, 4096 and 1809 with the numbers 0, 1 and 2. The number
    // enters the start, so equal pieces at different places don't look equal when encrypted.
    for (int place = 0, segment = 0; place < bytes.size(); place += segmentSize, ++segment) {
        const QByteArray piece = bytes.mid(place, segmentSize);
        // Only the last piece can need filling, as 4096 is a multiple of 16: 1809 bytes become
        // (1809 + 15) / 16 * 16 = 1824. This makes the result longer than the archive, which is
        // why the true size is stored.
        const QByteArray done = cipher(data.cipher, way, key, data.start(littleEndian<quint32>(segment)),
                                       resized(piece, (piece.size() + 15) / 16 * 16, 0));
        if (done.isEmpty())
            return {};
        result += done;
    }
    return result;
}

// Unknown stands for damaged data as well as for algorithms that aren't supported; decrypt has one
// message for both.
enum class Unlock { Done, WrongPassword, Unknown };

Unlock decryptAgile(const QByteArray& xml, const QByteArray& content, const QString& password, QByteArray& result)
{
    const AgileInfo info = readAgileInfo(xml);
    const AgileKey& key = info.password;
    if (!info.data.isValid() || !key.isValid())
        return Unlock::Unknown;
    const QByteArray spun = spunHash(key.hash, key.salt, password, key.spins);
    // For this key the salt itself is the start, unlike AgileKey::start, which hashes it first.
    const QByteArray start = resized(key.salt, key.blockSize, 0x36);
    // The slow hash is taken once and serves three keys, as each call mixes another fixed value
    // into it. A hash shorter than the key is filled up with 0x36: SHA-1 has 20 bytes, so a key of
    // 32 gets 12 of them.
    const auto open = [&](const QByteArray& block, const QByteArray& bytes) {
        return cipher(key.cipher, Way::Decrypt, resized(hash(key.hash, spun + block), key.keySize, 0x36), start, bytes);
    };
    // Both values are stored as whole blocks, so the filling is cut off before they are compared.
    // A SHA-1 hash of 20 bytes, for example, takes up 32.
    const QByteArray input = open(verifierInputKey, info.verifierInput).left(key.salt.size());
    const QByteArray value = open(verifierValueKey, info.verifierValue).left(key.hashSize);
    // The stored hash fits the stored input only if both were opened with the right key, so a
    // wrong password shows before any content is decrypted.
    if (!isSame(hash(key.hash, input), value))
        return Unlock::WrongPassword;
    // The key from the password only opens the content's own key; the content has its own salt and
    // algorithms too.
    result = agileContent(info.data, Way::Decrypt, open(contentKey, info.contentKey).left(info.data.keySize), content);
    return result.isEmpty() ? Unlock::Unknown : Unlock::Done;
}

// --- standard: fixed fields, always the same algorithms ---

Unlock decryptStandard(const QByteArray& info, const QByteArray& content, const QString& password, QByteArray& result)
{
    constexpr int headerStart = 12;
    constexpr int keyBitsOffset = 16;
    constexpr int saltSize = 16;
    constexpr int verifierSize = 16;
    constexpr int hashSize = 20;
    constexpr int spins = 50'000;
    // Past the end this gives 0. A stream that is too short thus leads to a key size of 0, for
    // which there is no method.
    const auto number = [&](int place) {
        return place + 4 <= info.size() ? qFromLittleEndian<quint32>(info.constData() + place) : 0;
    };
    const quint32 headerSize = number(8);
    // Checked before it goes into the offsets below, which are ints.
    if (headerSize > quint32(info.size()))
        return Unlock::Unknown;
    const int keySize = number(headerStart + keyBitsOffset) / 8;
    // All places count from the start of the stream. A header of 140 bytes ends at 12 + 140 = 152;
    // the salt is then at 156, the encrypted input at 172 and its encrypted hash at 152 + 4 + 16 +
    // 16 + 4 = 192.
    const int verifier = headerStart + headerSize;
    const QByteArray salt = info.mid(verifier + 4, saltSize);
    const QByteArray input = info.mid(verifier + 4 + saltSize, verifierSize);
    const QByteArray value = info.mid(verifier + 4 + saltSize + verifierSize + 4, 32);
    const EVP_CIPHER* method = keySize == 16   ? EVP_aes_128_ecb()
                               : keySize == 24 ? EVP_aes_192_ecb()
                               : keySize == 32 ? EVP_aes_256_ecb()
                                               : nullptr;
    // mid returns fewer bytes when the stream ends early. The hash is the last of the fields, so
    // if it is complete, those before it are too.
    if (!method || value.size() != 32)
        return Unlock::Unknown;

    // After the spins comes one more round with the number 0, this time behind the hash and not in
    // front of it.
    const QByteArray spun = hash(EVP_sha1(), spunHash(EVP_sha1(), salt, password, spins) + littleEndian<quint32>(0));
    // Mixes the 20 bytes of the hash into the front of 64 equal bytes and hashes them again. One
    // such result is too short for a key of 24 or 32 bytes, so two with different fillings are
    // joined to 40 and cut.
    const auto derive = [&](char filling) {
        QByteArray pad(64, filling);
        for (int i = 0; i < spun.size(); ++i)
            pad[i] = pad[i] ^ spun[i];
        return hash(EVP_sha1(), pad);
    };
    const QByteArray key = (derive(0x36) + derive(0x5c)).left(keySize);
    const QByteArray plainInput = cipher(method, Way::Decrypt, key, {}, input);
    const QByteArray plainValue = cipher(method, Way::Decrypt, key, {}, value).left(hashSize);
    if (!isSame(hash(EVP_sha1(), plainInput), plainValue))
        return Unlock::WrongPassword;
    // Here the content is one piece without segments. Bytes beyond the last whole block are
    // dropped, since cipher refuses them: of 1000 bytes 992 remain.
    result = cipher(method, Way::Decrypt, key, {}, content.left(content.size() / 16 * 16));
    return result.isEmpty() ? Unlock::Unknown : Unlock::Done;
}

// --- the compound file ---

QByteArray readStream(GsfInfile* file, const char* name)
{
    const Object<GsfInput> stream(gsf_infile_child_by_name(file, name));
    if (!stream)
        return {};
    const gsf_off_t size = gsf_input_size(stream.get());
    // The size has to fit an int, with some room for the block that cipher adds to its buffer. An
    // empty stream gives the same null result as a missing one.
    if (size <= 0 || size > std::numeric_limits<int>::max() - 64)
        return {};
    QByteArray bytes(static_cast<int>(size), Qt::Uninitialized);
    return gsf_input_read(stream.get(), size, reinterpret_cast<guint8*>(bytes.data())) ? bytes : QByteArray();
}

bool writeStream(GsfOutfile* file, const char* name, const QByteArray& bytes)
{
    // The last argument says whether the child is a folder; here it is a stream.
    const Object<GsfOutput> stream(gsf_outfile_new_child(file, name, false));
    return gsf_output_write(stream.get(), bytes.size(), reinterpret_cast<const guint8*>(bytes.constData())) &&
           gsf_output_close(stream.get());
}

// Texts of the descriptions below: size in bytes, letters of two bytes, filled up to whole fours.
QByteArray sized(const char* text)
{
    const QByteArray letters = passwordBytes(QString::fromLatin1(text));
    // The size in front is that of the letters without the filling: "abc" has 6 bytes, is
    // announced as 6 and takes up 8.
    return littleEndian<quint32>(letters.size()) + resized(letters, (letters.size() + 3) / 4 * 4, 0);
}

// Tells readers which stream is encrypted and how. The content never changes.
bool writeDataSpaces(GsfOutfile* file)
{
    const auto folder = [](GsfOutfile* parent, const char* name) {
        return Object<GsfOutfile>(GSF_OUTFILE(gsf_outfile_new_child(parent, name, true)));
    };
    const auto close = [](const Object<GsfOutfile>& each) { return gsf_output_close(GSF_OUTPUT(each.get())); };
    const QByteArray one = littleEndian<quint32>(1);
    const QByteArray headerSize = littleEndian<quint32>(8);
    const QByteArray versions = one + one + one; // of reader, updater, writer

    // The size counts its own four bytes as well: 20 bytes are announced as 24.
    const auto withSize = [](const QByteArray& bytes) { return littleEndian<quint32>(bytes.size() + 4) + bytes; };
    const QByteArray stream =
        one + littleEndian<quint32>(0) + sized(packageStream) + sized("StrongEncryptionDataSpace");
    const QByteArray transform = one + sized("{FF9A3F03-56EF-4613-BDD5-5A41C1D07246}");

    // An octal escape ends after three digits, so the D belongs to the name. A hexadecimal one
    // would swallow it.
    const Object<GsfOutfile> spaces = folder(file, "\006DataSpaces");
    const Object<GsfOutfile> info = folder(spaces.get(), "DataSpaceInfo");
    const Object<GsfOutfile> transforms = folder(spaces.get(), "TransformInfo");
    const Object<GsfOutfile> strong = folder(transforms.get(), "StrongEncryptionTransform");
    // The chain stops at the first failure. Folders are closed from the inside out, each after its
    // streams and before the folder around it.
    return writeStream(spaces.get(), "Version", sized("Microsoft.Container.DataSpaces") + versions) &&
           writeStream(spaces.get(), "DataSpaceMap", headerSize + one + withSize(stream)) &&
           writeStream(info.get(), "StrongEncryptionDataSpace",
                       headerSize + one + sized("StrongEncryptionTransform")) &&
           writeStream(strong.get(), "\006Primary",
                       withSize(transform) + sized("Microsoft.Container.EncryptionTransform") + versions +
                           QByteArray(12, 0) + littleEndian<quint32>(4)) &&
           close(info) && close(strong) && close(transforms) && close(spaces);
}

// Null if the generator fails, so that encrypt can give up instead of working with bytes that were
// never set.
QByteArray randomBytes(int size)
{
    QByteArray bytes(size, Qt::Uninitialized);
    return RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), size) == 1 ? bytes : QByteArray();
}

// The names of the algorithms are fixed here and have to agree with those that encrypt puts into
// both keys.
void describe(pugi::xml_node node, const AgileKey& key)
{
    node.append_attribute("saltSize") = key.salt.size();
    node.append_attribute("blockSize") = key.blockSize;
    node.append_attribute("keyBits") = key.keySize * 8;
    node.append_attribute("hashSize") = key.hashSize;
    node.append_attribute("cipherAlgorithm") = "AES";
    node.append_attribute("cipherChaining") = "ChainingModeCBC";
    node.append_attribute("hashAlgorithm") = "SHA512";
    node.append_attribute("saltValue") = key.salt.toBase64().constData();
}

} // namespace

bool isCompoundFile(const QByteArray& bytes)
{
    return bytes.startsWith(QByteArray::fromHex("d0cf11e0a1b11ae1"));
}

QByteArray decrypt(const QByteArray& file, const QString& password, OpenFailure& why)
{
    // Sets the reason and returns a null array, so each failure below leaves in one step.
    const auto fail = [&](const char* text) {
        why = {E_FAIL, QCoreApplication::translate("Package", text)};
        return QByteArray();
    };
    gsf_init();
    // With false libgsf doesn't take over the bytes: they stay the caller's and have to outlive
    // the input, which ends with this function.
    const Object<GsfInput> input(
        gsf_input_memory_new(reinterpret_cast<const guint8*>(file.constData()), file.size(), false));
    const Object<GsfInfile> compound(gsf_infile_msole_new(input.get(), nullptr));
    if (!compound)
        return fail("The file is damaged.");
    const QByteArray info = readStream(compound.get(), infoStream);
    const QByteArray content = readStream(compound.get(), packageStream);
    // With neither stream it is a compound file, but no encrypted package. If just one is missing,
    // its size of 0 counts as damage below.
    if (info.isNull() && content.isNull())
        return fail("The file has an older format that can't be opened.");
    if (info.size() < sizePrefix || content.size() < sizePrefix)
        return fail("The file is damaged.");

    const quint16 major = qFromLittleEndian<quint16>(info.constData());
    const quint16 minor = qFromLittleEndian<quint16>(info.constData() + 2);
    const QByteArray packed = content.mid(sizePrefix);
    QByteArray archive;
    // The agile description is XML after a head of 2 + 2 + 4 bytes, which is as long as
    // sizePrefix. The standard one counts its places from the very start, so it gets the whole
    // stream.
    const Unlock unlock = major == 4 && minor == 4 ? decryptAgile(info.mid(sizePrefix), packed, password, archive)
                          : minor == 2             ? decryptStandard(info, packed, password, archive)
                                                   : Unlock::Unknown;
    if (unlock == Unlock::WrongPassword)
        return fail("The password is wrong.");
    // This number isn't encrypted and may be smaller than the result because of the filling: an
    // archive of 10001 bytes decrypts to 10016 and is cut back. A greater number can't be right,
    // and the check also keeps the cast below in range.
    const quint64 size = qFromLittleEndian<quint64>(content.constData());
    if (unlock == Unlock::Unknown || size > quint64(archive.size()))
        return fail("The file is damaged or encrypted in an unknown way.");
    archive.truncate(static_cast<int>(size));
    return archive;
}

QByteArray encrypt(const QByteArray& archive, const QString& password)
{
    constexpr int saltSize = 16;
    constexpr int spins = 100'000;
    // The sizes are in bytes and have to match the algorithms after them: 16 for a block of AES,
    // 32 for a key of 256 bits, 64 for SHA-512. Spins are only for the key made from the password.
    const AgileKey data{randomBytes(saltSize), 16, 32, 64, 0, EVP_aes_256_cbc(), EVP_sha512()};
    const AgileKey key{randomBytes(saltSize), 16, 32, 64, spins, EVP_aes_256_cbc(), EVP_sha512()};
    // This key encrypts the content, and the password only locks the key. It, the verifier and the
    // integrity key are 32, 16 and 64 bytes long, all whole blocks, so cipher takes them without
    // filling.
    const QByteArray secret = randomBytes(data.keySize);
    const QByteArray verifier = randomBytes(saltSize);
    const QByteArray integrity = randomBytes(data.hashSize);
    if (data.salt.isNull() || key.salt.isNull() || secret.isNull() || verifier.isNull() || integrity.isNull())
        return {};

    const QByteArray content =
        littleEndian<quint64>(archive.size()) + agileContent(data, Way::Encrypt, secret, archive);
    // The sum is taken over the stream as it will be stored, with the size in front and the
    // content already encrypted.
    QByteArray sum(data.hashSize, Qt::Uninitialized);
    HMAC(data.hash, integrity.constData(), integrity.size(),
         reinterpret_cast<const unsigned char*>(content.constData()), content.size(),
         reinterpret_cast<unsigned char*>(sum.data()), nullptr);

    const QByteArray spun = spunHash(key.hash, key.salt, password, key.spins);
    // Locks with a key made from the password, the counterpart of open in decryptAgile. A plain
    // cut is enough here, as SHA-512 gives 64 bytes and the key needs 32.
    const auto lock = [&](const QByteArray& block, const QByteArray& bytes) {
        return cipher(key.cipher, Way::Encrypt, hash(key.hash, spun + block).left(key.keySize), key.salt, bytes)
            .toBase64();
    };
    // Unlike lock, this uses the content's own key and a hashed start, so the values for the
    // integrity depend on the password only through that key.
    const auto seal = [&](const QByteArray& block, const QByteArray& bytes) {
        return cipher(data.cipher, Way::Encrypt, secret, data.start(block), bytes).toBase64();
    };

    pugi::xml_document tree;
    pugi::xml_node root = tree.append_child("encryption");
    root.append_attribute("xmlns") = "http://schemas.microsoft.com/office/2006/encryption";
    root.append_attribute("xmlns:p") = "http://schemas.microsoft.com/office/2006/keyEncryptor/password";
    describe(root.append_child("keyData"), data);
    pugi::xml_node check = root.append_child("dataIntegrity");
    check.append_attribute("encryptedHmacKey") = seal(integrityKeyKey, integrity).constData();
    check.append_attribute("encryptedHmacValue") = seal(integrityValueKey, sum).constData();
    pugi::xml_node encryptor = root.append_child("keyEncryptors").append_child("keyEncryptor");
    encryptor.append_attribute("uri") = "http://schemas.microsoft.com/office/2006/keyEncryptor/password";
    pugi::xml_node entry = encryptor.append_child("p:encryptedKey");
    entry.append_attribute("spinCount") = key.spins;
    describe(entry, key);
    // The same three fixed values as in decryptAgile, each for the same item; exchanging two of
    // them would make every password look wrong.
    entry.append_attribute("encryptedVerifierHashInput") = lock(verifierInputKey, verifier).constData();
    entry.append_attribute("encryptedVerifierHashValue") = lock(verifierValueKey, hash(key.hash, verifier)).constData();
    entry.append_attribute("encryptedKeyValue") = lock(contentKey, secret).constData();

    // pugixml may hand over the text in several pieces, so they are appended.
    struct Writer : pugi::xml_writer {
        QByteArray bytes;
        void write(const void* text, size_t size) override
        {
            bytes.append(static_cast<const char*>(text), static_cast<int>(size));
        }
    } writer;
    // Printing the root gives the element only, so the declaration is put in front by hand.
    writer.bytes = "<?xml version=\"1.0\" encoding=\"UTF-8\" standalone=\"yes\"?>\r\n";
    root.print(writer, "", pugi::format_raw, pugi::encoding_utf8);
    constexpr quint32 agileFlags = 0x40;
    // The version 4.4, by which decrypt recognises the agile form, and the flags: together the 8
    // bytes that it skips before the XML.
    const QByteArray info =
        littleEndian<quint16>(4) + littleEndian<quint16>(4) + littleEndian<quint32>(agileFlags) + writer.bytes;

    gsf_init();
    const Object<GsfOutput> output(gsf_output_memory_new());
    const Object<GsfOutfile> compound(gsf_outfile_msole_new(output.get()));
    // The compound file has to be closed before its bytes are fetched, as only closing completes
    // it in the memory output.
    if (!writeDataSpaces(compound.get()) || !writeStream(compound.get(), infoStream, info) ||
        !writeStream(compound.get(), packageStream, content) || !gsf_output_close(GSF_OUTPUT(compound.get())))
        return {};
    // A copy, because the bytes belong to the output, which is released on return.
    return QByteArray(reinterpret_cast<const char*>(gsf_output_memory_get_bytes(GSF_OUTPUT_MEMORY(output.get()))),
                      static_cast<int>(gsf_output_size(output.get())));
}

} // namespace package
