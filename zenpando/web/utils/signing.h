// Signatures, digests and encryption that the online services ask for. The keys are those of the user's secrets; where
// one is missing, the answer is empty and the service refuses the request.
#pragma once

#include <QByteArray>
#include <QString>
#include <QStringList>
#include <QVariant>

QByteArray secretNamed(const char* name); // a key of the protected settings

QByteArray md5Hex(const QByteArray& data);
QByteArray sha256Hex(const QByteArray& data);
QByteArray hmacSha1(const QByteArray& key, const QByteArray& message); // 20 bytes

// The text that signatures are made over: keys ascending, nested values in place, nothing between them. Null values are
// left out; what is no text, whole number or yes and no counts as empty.
QString signatureText(const QVariant& value);

enum class SignatureMode { Md5 = 1, Sha256 = 8 };
// The digest of the value's text followed by the constant. Empty without a constant.
QString makeRequestSig(const QVariant& value, const QString& constant, SignatureMode mode = SignatureMode::Md5);

// The constants that the services know the module by.
enum class SigningConstant { Template, Storage, Sample, Icon };
QString signingConstant(SigningConstant which);

QByteArray encodeUtf8Radix64(const QString& text);

// What a template's "filekey" becomes before the template is opened with it.
QString makeKeyedDigest(const QString& text);

QString aesEncryptWithBuiltInKey(const QString& text);
QVariantList aesEncryptListWithBuiltInKey(const QStringList& texts);
QByteArray aes256EcbEncryptBase64WithBuiltInKey(const QByteArray& data);
