/*
 * Gives pages access to single files through a URL scheme of its own. Asking for an address stores
 * a random token with the file's path in a table that all objects share, and the scheme's handler
 * looks the token up when the page requests it. The scheme has to be registered first, and the
 * tokens of an object end with it.
 */
#include "host/web/pagepictures.h"

#include "host/runtime/folders.h"
#include "host/runtime/localpaths.h"

#include <QDir>
#include <QFile>
#include <QHash>
#include <QMimeDatabase>
#include <QUuid>
#include <QWebEngineProfile>
#include <QWebEngineUrlRequestJob>
#include <QWebEngineUrlScheme>
#include <QWebEngineUrlSchemeHandler>

namespace
{

const QByteArray Scheme = QByteArrayLiteral("personallocal");
const QString PathStart = QStringLiteral("/imgpath/");

// Each token leads to one file of a page that lives: no path is ever read from an address.
QHash<QString, QString>& filesByToken()
{
    static QHash<QString, QString> files;
    return files;
}

class PictureHandler : public QWebEngineUrlSchemeHandler
{
public:
    using QWebEngineUrlSchemeHandler::QWebEngineUrlSchemeHandler;

    void requestStarted(QWebEngineUrlRequestJob* job) override
    {
        const QString asked = job->requestUrl().path();
        // What follows the prefix is only a key. A wrong prefix and an unknown token both give an
        // empty path, and so the same failure.
        const QString path = asked.startsWith(PathStart) ? filesByToken().value(asked.mid(PathStart.size())) : QString();
        // The job owns the file, so it goes with the job on failure, too, and stays open while the
        // reply is read.
        auto* file = new QFile(path, job);
        if (path.isEmpty() || !file->open(QIODevice::ReadOnly))
            return job->fail(QWebEngineUrlRequestJob::UrlNotFound);
        job->reply(QMimeDatabase().mimeTypeForFile(path).name().toLatin1(), file);
    }
};

} // namespace

PagePictures::PagePictures(const QString& folder)
    : m_folder(folder)
{
    makePrivateFolder(folder);
    QWebEngineProfile* profile = QWebEngineProfile::defaultProfile();
    // The profile owns the handler, which therefore outlives this object and serves later ones.
    if (!profile->urlSchemeHandler(Scheme))
        profile->installUrlSchemeHandler(Scheme, new PictureHandler(profile));
}

PagePictures::~PagePictures()
{
    for (const QString& token : qAsConst(m_tokens))
        filesByToken().remove(token);
    QDir(m_folder).removeRecursively();
}

QString PagePictures::addressOf(const QString& name)
{
    const QString path = m_folder + QLatin1Char('/') + name;
    if (!LocalPaths::plainName(name) || !LocalPaths::inside(m_folder, path) || !QFile::exists(path))
        return {};
    // Asking twice for one name gives two tokens, and both work.
    const QString token = QUuid::createUuid().toString(QUuid::Id128);
    m_tokens.append(token);
    filesByToken().insert(token, path);
    return QString::fromLatin1(Scheme) + QLatin1Char(':') + PathStart + token;
}

void PagePictures::registerScheme()
{
    if (!QWebEngineUrlScheme::schemeByName(Scheme).name().isEmpty())
        return;
    QWebEngineUrlScheme scheme(Scheme);
    scheme.setSyntax(QWebEngineUrlScheme::Syntax::Path);
    scheme.setFlags(QWebEngineUrlScheme::SecureScheme);
    QWebEngineUrlScheme::registerScheme(scheme);
}
