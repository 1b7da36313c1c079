// The service's end of the clients' encryption and signatures.
#pragma once

#include <QByteArray>
#include <QJsonObject>
#include <QString>

#include <optional>

struct RsaPair {
    QByteArray publicKey;  // DER, SubjectPublicKeyInfo
    QByteArray privateKey; // DER, PKCS#8
};

std::optional<RsaPair> makeRsaPair();
QByteArray makeRandomText(int length); // from [0-9A-Za-z]

// The text may be longer than one block of the key. Nothing when it was not made for this key.
std::optional<QByteArray> decryptRsa(const QByteArray& privateKey, const QByteArray& data);
std::optional<QByteArray> decryptAesCbc(const QByteArray& key, const QByteArray& iv, const QByteArray& data);
std::optional<QByteArray> encryptRsa(const QByteArray& publicKey, const QByteArray& text); // of one block at most
std::optional<QByteArray> encryptAesCbc(const QByteArray& key, const QByteArray& iv, const QByteArray& text);
std::optional<QByteArray> encryptAesEcb(const QByteArray& key, const QByteArray& text);
std::optional<QByteArray> decryptAesEcb(const QByteArray& key, const QByteArray& data);
QByteArray hmacSha256(const QByteArray& key, const QByteArray& message);

// Six bits a character, lowest bit first. Nothing when a character is not of the alphabet.
std::optional<QByteArray> decodeSixBit(const QByteArray& text);

// The text that signatures are made over: sorted keys, nested values in place, no separators.
QString signatureText(const QJsonValue& value);

// Is the member "sig" the MD5 of the other members and the key?
bool isSigned(QJsonObject body, const QByteArray& key);
