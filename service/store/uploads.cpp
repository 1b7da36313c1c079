#include "service/store/uploads.h"

#include "service/http/answers.h"
#include "service/package/slidefile.h"
#include "service/store/pictures.h"

#include <QCryptographicHash>
#include <QDateTime>
#include <QDir>
#include <QRegularExpression>
#include <QSaveFile>
#include <QUrl>

namespace
{

constexpr qint64 lifetime = 24 * 60 * 60; // seconds

const QString objectsFolder = "/objects/";
const QByteArray signedHeaders = "zq-zr4-";

QByteArray hash(const QByteArray& data, QCryptographicHash::Algorithm algorithm)
{
    return QCryptographicHash::hash(data, algorithm).toHex();
}

QString pictureKey(const QString& key, const QSize& size, int slide)
{
    return key + (slide > 0 ? '/' + QString::number(slide) : QString()) +
           QString("/%1X%2.jpg").arg(size.width()).arg(size.height());
}

bool hasExpired(const QFileInfo& file)
{
    return file.lastModified() < QDateTime::currentDateTimeUtc().addSecs(-lifetime);
}

} // namespace

Uploads::Uploads(const QString& folder, const Keys& keys, Painters& painters)
    : m_folder(folder + "/uploads")
    , m_keys(keys)
    , m_painters(painters)
{
    QDir().mkpath(m_folder);
    QFile::setPermissions(m_folder, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    removeExpired();
}

// Keys come from clients and are never used as file names.
QString Uploads::pathOf(const QString& key) const
{
    return m_folder + '/' + QString::fromLatin1(hash(key.toUtf8(), QCryptographicHash::Sha256));
}

std::optional<QByteArray> Uploads::object(const QString& key) const
{
    QFile file(pathOf(key));
    if (m_nextSweep.hasExpired() || (file.exists() && hasExpired(QFileInfo(file))))
        removeExpired();
    if (!file.open(QIODevice::ReadOnly))
        return {};
    return file.readAll();
}

bool Uploads::store(const QString& key, const QByteArray& data)
{
    QSaveFile file(pathOf(key));
    return file.open(QIODevice::WriteOnly) && file.write(data) == data.size() && file.flush() && file.commit();
}

std::optional<QString> Uploads::keep(const QByteArray& data, const QString& name)
{
    // Clients keep downloads under the last part of the address, so the hash is in both.
    const QString digest = QString::fromLatin1(hash(data, QCryptographicHash::Sha256));
    const QString key = objectsFolder.mid(1) + digest + '/' + digest.left(12) + '-' + name.section('/', -1);
    return store(key, data) ? std::optional(key) : std::nullopt;
}

QString Uploads::address(const HttpRequest& request, const QString& key)
{
    return "http://" + request.header("host") + '/' + QUrl::toPercentEncoding(key, "/");
}

void Uploads::removeExpired() const
{
    m_nextSweep.setRemainingTime(std::chrono::minutes(1));
    for (const QFileInfo& file : QDir(m_folder).entryInfoList(QDir::Files))
        if (hasExpired(file))
            QFile::remove(file.filePath());
}

QByteArray Uploads::permission(const QString& key, const QByteArray& date) const
{
    return "ZRS " + hmacSha256(m_keys.text("sign.storage"), "PUT\n" + key.toUtf8() + '\n' + date).toHex();
}

HttpReply Uploads::token(const HttpRequest& request) const
{
    const QJsonObject body = request.json();
    const QString name = body["bucket"] == "sample-collect" ? "sign.sample" : "sign.storage";
    if (!isSigned(body, m_keys.text(name)))
        return resultFailure("sig: wrong signature");
    QString wanted;
    for (const char* member : {"key", "resource", "filename"})
        if (wanted.isEmpty())
            wanted = body[QLatin1String(member)].toString();
    if (wanted.isEmpty() || body["method"].toString() != "PUT")
        return resultFailure("a key or file name and the method PUT are needed");

    // The random part keeps objects of equal names apart, and their addresses from being guessed.
    const QString key = objectsFolder.mid(1) + makeRandomText(32) + '/' + wanted.section('/', -1);
    const QByteArray date = QDateTime::currentDateTimeUtc().toString(Qt::RFC2822Date).toLatin1();
    return resultReply(QJsonObject{
        {"authorization", QString::fromLatin1(permission(key, date))},
        {"date", QString::fromLatin1(date)},
        {"domain", "http://localhost:" + QString::fromLatin1(request.header("host")).section(':', -1)},
        {"object_key", key},
        {"bucket", ""},
        {"object_url", address(request, key)},
    });
}

HttpReply Uploads::put(const HttpRequest& request)
{
    const QString key = request.path.mid(1);
    if (request.header("authorization") != permission(key, request.header("date")))
        return jsonReply({{"msg", "Authorization: not given for this object and date"}}, 403);
    if (!store(key, request.body))
        return jsonReply({{"msg", "the object cannot be written"}}, 500);
    return jsonReply({});
}

HttpReply Uploads::uploadDirectly(const HttpRequest& request)
{
    QJsonObject signedPart;
    for (auto it = request.headers.begin(); it != request.headers.end(); ++it)
        if (it.key().startsWith(signedHeaders) && it.key() != "zq-zr4-sig")
            signedPart.insert(QString::fromLatin1(it.key()), QString::fromUtf8(it.value()));
    const QByteArray text = signatureText(signedPart).toUtf8() + m_keys.text("sign.storage");
    if (request.header("zq-zr4-sig") != hash(text, QCryptographicHash::Sha256))
        return jsonReply({{"msg", "zq-zr4-sig: wrong signature"}}, 403);
    if (request.header("zq-zr4-content-md5") != hash(request.body, QCryptographicHash::Md5))
        return jsonReply({{"msg", "zq-zr4-content-md5: the body differs"}}, 400);

    const QString name = QString::fromUtf8(request.header("zq-zr4-filename")).section('/', -1);
    const std::optional<QString> key = keep(request.body, name);
    if (!key)
        return jsonReply({{"msg", "the object cannot be written"}}, 500);
    return jsonReply({{"data", QJsonObject{{"objectKey", *key}, {"objectUrl", address(request, *key)}}}});
}

HttpReply Uploads::get(const HttpRequest& request)
{
    static const QRegularExpression picture("^(.+\\.pptx)(?:/(\\d{1,4}))?/(\\d{1,4})X(\\d{1,4})\\.jpg$");
    const QString key = request.path.mid(1);
    if (const QRegularExpressionMatch match = picture.match(key); match.hasMatch())
        return slidePicture(match.captured(1), {match.captured(3).toInt(), match.captured(4).toInt()},
                            match.captured(2).toInt());

    HttpReply reply;
    const std::optional<QByteArray> data = object(key);
    reply.type = "application/octet-stream";
    reply.status = data ? 200 : 404;
    reply.body = data.value_or(QByteArray());
    return reply;
}

QString Uploads::keepPicture(const QString& key, const QImage& picture, const QSize& size, int slide)
{
    const QString name = pictureKey(key, size, slide);
    const QByteArray jpeg = toJpeg(picture, size);
    m_pictures.insert(name, new QByteArray(jpeg), jpeg.size());
    return name;
}

// A stored slide is painted in each size that is asked for, so that all its pictures are sharp.
HttpReply Uploads::slidePicture(const QString& key, const QSize& size, int slide)
{
    const auto answer = [this, name = pictureKey(key, size, slide)] {
        HttpReply reply;
        reply.body = m_pictures.contains(name) ? *m_pictures[name] : QByteArray();
        reply.type = "image/jpeg";
        reply.status = reply.body.isEmpty() ? 404 : 200;
        return reply;
    };
    if (m_pictures.contains(pictureKey(key, size, slide)))
        return answer();
    const QByteArray deck = object(key).value_or("");
    const std::optional<SlideFile> file = SlideFile::open(deck);
    if (!file || file->size().isEmpty() || slide > file->slides().size())
        return answer();

    HttpReply reply;
    reply.later = [=, this, width = paintedWidth(file->size(), size)](const ReplyLater& done) {
        m_painters.paint(deck, width,
                         [=, this](const QVector<PaintedSlide>& slides) {
                             if (!slides.isEmpty())
                                 keepPicture(key, slides.first().picture, size, slide);
                             done(answer());
                         },
                         {}, {std::max(slide, 1) - 1});
    };
    return reply;
}

void Uploads::addRoutes(Routes& routes)
{
    routes.on("POST", "/proxy/orvik/api/zr4/v3.php/api/nimbra/zr4/token",
              [this](auto& request) { return token(request); });
    const QString direct = "/proxy/orvik/api/zr4/api/nimbra/zr4/object/upload";
    routes.on("POST", direct, [this](auto& request) { return uploadDirectly(request); });
    routes.on("PUT", direct, [this](auto& request) { return uploadDirectly(request); });
    routes.below("PUT", objectsFolder, [this](auto& request) { return put(request); });
    routes.below("GET", objectsFolder, [this](auto& request) { return get(request); });
}
