#include "zenpando/document/base/temporary_files.h"

#include "zenpando/core/zenpandomanager.h"
#include "zenpando/web/utils/local_folders.h"

#include "host/addons/kpluginmanager.h"
#include "host/document/presentation.h"
#include "host/document/shape.h"
#include "host/drawing/slidepainter.h"
#include "host/shell/kxapplication.h"

#include <QBuffer>
#include <QDate>
#include <QDir>
#include <QFile>
#include <QThread>
#include <QUuid>

#include <utility>

namespace
{

// 32 hexadecimal digits that nobody has used before.
QString freshName()
{
    return QUuid::createUuid().toString(QUuid::Id128);
}

QString thumbnailPath(const QString& suffix)
{
    const QString folder = QDir::fromNativeSeparators(getOnlineTemplateCacheDir()) + QStringLiteral("thumb/");
    QDir().mkpath(folder);
    return folder + freshName() + suffix;
}

void removeWhenQuitting(const QString& path)
{
    QObject::connect(kxApp, &KxApplication::quitting, kxApp, [path] { QFile::remove(path); });
}

} // namespace

KRemoveTempFileMgr::KRemoveTempFileMgr()
{
    m_worker.setMaxThreadCount(1);
}

KRemoveTempFileMgr::~KRemoveTempFileMgr()
{
    m_stops = true;
    m_worker.waitForDone();
}

void KRemoveTempFileMgr::removeFiles(const QStringList& paths)
{
    constexpr unsigned long pause = 10; // ms; the disk belongs to the user first
    if (paths.isEmpty())
        return;
    m_worker.start([this, paths] {
        for (const QString& path : paths) {
            if (m_stops)
                return;
            if (!path.isEmpty())
                QFile::remove(path);
            QThread::msleep(pause);
        }
    });
}

KRemoveTempFileMgr* ZenPandoManager::getRemoveTempFileMgr()
{
    return service<KRemoveTempFileMgr>([] { return new KRemoveTempFileMgr; });
}

namespace BEAUTIFYDOCUMENT
{

QString makeTempPptxObjectKey()
{
    return QStringLiteral("/lumeo-service/temp/%1/pptx/%2.pptx")
        .arg(QDate::currentDate().toString(QStringLiteral("yyyyMMdd")), freshName());
}

QImage blipImage(const drawing::PictureAtomPtr& atom, const QSize& size, bool crop)
{
    const QImage image = atom ? atom->image().toImage() : QImage();
    if (image.isNull() || size.isEmpty())
        return image;
    if (!crop)
        return image.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    const QImage covering = image.scaled(size, Qt::KeepAspectRatioByExpanding, Qt::SmoothTransformation);
    const QPoint corner((covering.width() - size.width()) / 2, (covering.height() - size.height()) / 2);
    return covering.copy(QRect(corner, size));
}

QString exportBlipImage(const drawing::PictureAtomPtr& atom, const QSize& size, bool crop)
{
    const QString path = thumbnailPath(QStringLiteral(".png"));
    return blipImage(atom, size, crop).save(path, "png") ? path : QString();
}

QString exportSlideRangeThumbnail(const SlideRange& slides, const QSize& size)
{
    _Slide* slide = slides.item(1);
    if (!slide || size.isEmpty())
        return {};
    // Pixels at the edge mix with what lies outside of the slide.
    const QImage image = drawing::paintSlide(*slide, size + QSize(1, 1));
    const QString path = thumbnailPath(QStringLiteral(".bmp"));
    if (!image.copy(image.rect().adjusted(1, 1, -1, -1)).save(path, "BMP"))
        return {};
    removeWhenQuitting(path);
    return path;
}

QStringList exportSlideThumbnails(_Presentation* presentation, const QSize& size)
{
    QStringList paths;
    for (int number = 1; presentation && number <= presentation->slides().count(); ++number) {
        const QString path = exportSlideRangeThumbnail(presentation->slides().range(number), size);
        if (!path.isEmpty())
            paths.append(path);
    }
    return paths;
}

Shape* insertPlacingPicturePlaceholder(_Slide* slide)
{
    QImage grey(1, 1, QImage::Format_RGB32);
    grey.fill(QColor(190, 190, 190));
    return slide ? slide->shapes().addPicture(saveImageToBuffer(grey, "png"), -1, -1) : nullptr;
}

Shape* insertCollagePlaceholder(_Slide* slide)
{
    QFile picture(QStringLiteral(":/icons/collageplaceholder.png"));
    return slide && picture.open(QIODevice::ReadOnly) ? slide->shapes().addPicture(picture.readAll(), -1, -1) : nullptr;
}

QString takePictureAddress(const QString& path)
{
    if (path.isEmpty()) // nothing could be shown
        return {};
    const QByteArray png = saveImageToBuffer(QImage(path), "png");
    QFile::remove(path);
    return png.isEmpty() ? QString() : QStringLiteral("data:image/png;base64,") + QString::fromLatin1(png.toBase64());
}

QByteArray saveImageToBuffer(const QImage& image, const char* format)
{
    QByteArray bytes;
    QBuffer buffer(&bytes);
    return image.save(&buffer, format) ? bytes : QByteArray();
}

QString presetLayoutResPath()
{
    return ovpluginconfig::getPluginPath(QStringLiteral("presetLayoutRes"));
}

} // namespace BEAUTIFYDOCUMENT
