#include "zenpando/web/utils/signing.h"

#include "host/runtime/codecs.h"
#include "host/runtime/hostconfig.h"
#include "host/runtime/sixbit.h"

#include <QCryptographicHash>
#include <QMessageAuthenticationCode>

namespace
{
constexpr int AesBlock = 16;

QByteArray hexDigest(const QByteArray& data, QCryptographicHash::Algorithm algorithm)
{
    return QCryptographicHash::hash(data, algorithm).toHex();
}
} // namespace

QByteArray secretNamed(const char* name)
{
    return HostConfig::instance().secret(QLatin1String(name)).toUtf8();
}

QByteArray md5Hex(const QByteArray& data)
{
    return hexDigest(data, QCryptographicHash::Md5);
}

QByteArray sha256Hex(const QByteArray& data)
{
    return hexDigest(data, QCryptographicHash::Sha256);
}

QByteArray hmacSha1(const QByteArray& key, const QByteArray& message)
{
    return QMessageAuthenticationCode::hash(message, key, QCryptographicHash::Sha1);
}

QString signatureText(const QVariant& value)
{
    QString text;
    switch (int(value.type())) {
    case QMetaType::QVariantMap: {
        const QVariantMap map = value.toMap();
        for (auto entry = map.begin(); entry != map.end(); ++entry)
            if (!entry->isNull())
                text += entry.key() + QLatin1Char('=') + signatureText(*entry);
        return text;
    }
    case QMetaType::QVariantList: {
        const QVariantList list = value.toList();
        for (int i = 0; i < list.size(); ++i)
            if (!list[i].isNull())
                text += QString::number(i) + QLatin1Char('=') + signatureText(list[i]);
        return text;
    }
    case QMetaType::Bool:
        return value.toBool() ? QStringLiteral("1") : QString();
    case QMetaType::QString:
    case QMetaType::Int:
    case QMetaType::LongLong:
        return value.toString();
    default:
        return {};
    }
}

QString makeRequestSig(const QVariant& value, const QString& constant, SignatureMode mode)
{
    if (constant.isEmpty())
        return {};
    const QByteArray text = (signatureText(value) + constant).toUtf8();
    return QString::fromLatin1(mode == SignatureMode::Sha256 ? sha256Hex(text) : md5Hex(text));
}

QString signingConstant(SigningConstant which)
{
    switch (which) {
    case SigningConstant::Template:
        return HostConfig::instance().secret(QStringLiteral("sign.template"));
    case SigningConstant::Storage:
        return HostConfig::instance().secret(QStringLiteral("sign.storage"));
    case SigningConstant::Sample:
        return HostConfig::instance().secret(QStringLiteral("sign.sample"));
    case SigningConstant::Icon:
        return HostConfig::instance().secret(QStringLiteral("sign.icon"));
    }
    return {};
}

QByteArray encodeUtf8Radix64(const QString& text)
{
    return encodeSixBit(text.toUtf8());
}

QString makeKeyedDigest(const QString& text)
{
    const QByteArray key = secretNamed("digest");
    if (text.isEmpty() || key.isEmpty())
        return {};

    // Groups of four: those of the text forwards, between them those of the key backwards.
    const QByteArray ofText = md5Hex(md5Hex(text.toUtf8()));
    const QByteArray ofKey = md5Hex(key);
    QByteArray mixed;
    for (int start = 0; start < ofText.size(); start += 4)
        mixed += ofText.mid(start, 4) + ofKey.mid(ofKey.size() - 4 - start, 4);
    return QString::fromLatin1(md5Hex(md5Hex(md5Hex(mixed))));
}

QString aesEncryptWithBuiltInKey(const QString& text)
{
    QString encrypted;
    const QByteArray start(AesBlock, '\0'); // the service expects this one
    return KAesCodec::aesEncryptCBCMode(secretNamed("aes"), start, text.toUtf8(), encrypted) ? encrypted : QString();
}

QVariantList aesEncryptListWithBuiltInKey(const QStringList& texts)
{
    QVariantList encrypted;
    for (const QString& text : texts)
        encrypted.append(aesEncryptWithBuiltInKey(text));
    return encrypted;
}

QByteArray aes256EcbEncryptBase64WithBuiltInKey(const QByteArray& data)
{
    QByteArray encrypted;
    return ovrt::ovcodec::Aes256EcbPkcs5paddingEncrypt(secretNamed("ecb"), data, encrypted) ? encrypted.toBase64()
                                                                                            : QByteArray();
}
