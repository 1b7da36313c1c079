#include "service/secrets/keys.h"

#include <QDir>
#include <QFile>
#include <QJsonDocument>
#include <QJsonObject>
#include <QLockFile>
#include <QSaveFile>

namespace
{

constexpr int textLength = 32;

const char* const names[] = {
    "aes",       "ecb",         "digest",     "sign.template", "sign.storage",   "sign.sample",   "rsa.20160113",
    "rsa.page",  "picture.key", "picture.iv", "cutout.id",     "cutout.secret",  "cutout.scheme", "font.cache",
    "rsa.token", "rsa.ai",      "sign.icon",  "translate.app", "translate.sign",
};

QJsonValue makeSecret(const QString& name)
{
    static const QHash<QString, int> lengths{{"picture.iv", 16}, {"translate.app", 19}, {"translate.sign", 31}};
    if (!name.startsWith("rsa."))
        return QString::fromLatin1(makeRandomText(lengths.value(name, textLength)));
    const std::optional<RsaPair> pair = makeRsaPair();
    if (!pair)
        return {};
    return QJsonObject{{"public", QString::fromLatin1(pair->publicKey.toBase64())},
                       {"private", QString::fromLatin1(pair->privateKey.toBase64())}};
}

bool write(const QString& path, const QJsonObject& secrets)
{
    QSaveFile file(path);
    return file.open(QIODevice::WriteOnly) && file.setPermissions(QFile::ReadOwner | QFile::WriteOwner) &&
           file.write(QJsonDocument(secrets).toJson()) > 0 && file.flush() && file.commit();
}

} // namespace

std::optional<Keys> Keys::load(const QString& folder)
{
    if (!QDir().mkpath(folder))
        return {};
    const QString path = folder + "/secrets.json";
    QLockFile lock(path + ".lock"); // two services may start at the same time
    if (!lock.lock())
        return {};

    QFile file(path);
    QJsonObject secrets;
    if (file.open(QIODevice::ReadOnly))
        secrets = QJsonDocument::fromJson(file.readAll()).object();
    else if (file.exists())
        return {};

    bool complete = true;
    for (const QString name : names) {
        if (secrets.contains(name))
            continue;
        secrets[name] = makeSecret(name);
        if (secrets[name].isNull())
            return {};
        complete = false;
    }
    if (!complete && !write(path, secrets))
        return {};

    Keys keys;
    for (auto it = secrets.begin(); it != secrets.end(); ++it) {
        const QJsonObject pair = it.value().toObject();
        if (pair.isEmpty())
            keys.m_texts.insert(it.key(), it.value().toString().toLatin1());
        else
            keys.m_pairs.insert(it.key(), {QByteArray::fromBase64(pair["public"].toString().toLatin1()),
                                           QByteArray::fromBase64(pair["private"].toString().toLatin1())});
    }
    return keys;
}
