/*
 * Turns a preview request into a picture over the slide view. startPreview tries its sources in
 * turn: the scheme hook, picture data in the address itself, the cached file, and at last a
 * download. An image from any of them goes to finishPreview, which shows it and reports the
 * result. The computed sizes become part of the address and are kept in m_sizes for later calls,
 * and the paths of downloads are remembered so that their files can be deleted.
 */
#include "zenpando/beautify/pageapi/kxsmartbeautifypreviewadapter.h"

#include "host/document/slide.h"
#include "host/net/kdownloadmgr.h"
#include "host/net/kdownloadtask.h"
#include "host/runtime/language.h"
#include "host/shell/ikview.h"
#include "host/shell/kxtaskpanecontainer.h"
#include "zenpando/beautify/info/widgets/kxsmartbeautifypreviewwidget.h"
#include "zenpando/beautify/pageapi/preview_sizes.h"
#include "zenpando/document/base/active_document.h"
#include "zenpando/document/base/edit_state.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/online/downloads/template_cache.h"
#include "zenpando/web/utils/host_access.h"

#include <QFile>
#include <QGuiApplication>
#include <QImageReader>
#include <QScreen>

namespace
{

constexpr double PointsPerInch = 72;

QImage imageFromDataUrl(const QString& url)
{
    // The prefix takes 22 characters, so at least 11 characters of data must follow it. Anything
    // else gives a null image, and startPreview goes on to treat the text as an address.
    constexpr int shortest = 33;
    const QLatin1String prefix("data:image/png;base64,");
    if (url.size() < shortest || !url.startsWith(prefix))
        return {};
    return QImage::fromData(QByteArray::fromBase64(url.midRef(prefix.size()).toLatin1()));
}

// A file that is no picture goes, or it would be taken again.
QImage takeImage(const QString& path)
{
    QImageReader reader(path);
    // The bytes decide the format, not the suffix of the path.
    reader.setDecideFormatFromContent(true);
    const QImage image = reader.read();
    if (image.isNull())
        QFile::remove(path);
    return image;
}

QSizeF currentSlidePixels()
{
    const QScreen* screen = QGuiApplication::primaryScreen();
    const QSizeF points = BEAUTIFYDOCUMENT::getOwnerSlideSize(BEAUTIFYDOCUMENT::getCurrentSlide());
    if (!screen || points.isEmpty())
        return {};
    // Points become pixels by the screen's resolution, rounded to a whole number: at 96 dots per
    // inch a slide of 960 by 540 points gives 960 * 96 / 72 = 1280 by 720.
    return {points.width() * qRound(screen->logicalDotsPerInchX()) / PointsPerInch,
            points.height() * qRound(screen->logicalDotsPerInchY()) / PointsPerInch};
}

bool isUpright(const QSizeF& size)
{
    // A square does not count as upright, so it is treated like a wide slide.
    return size.height() > size.width();
}

} // namespace

KxSmartBeautifyPreviewAdapter::KxSmartBeautifyPreviewAdapter() = default;

KxSmartBeautifyPreviewAdapter::~KxSmartBeautifyPreviewAdapter()
{
    // The task goes before its files. Its handlers hold a bare this, and deleting the task takes
    // their connections with it.
    m_download.reset();
    clearPreviewFiles();
    // The pointer is null if the widget has already gone, and the delete then does nothing.
    delete m_previewWidget;
}

QVariantMap KxSmartBeautifyPreviewAdapter::beginPreview(const QVariantMap& arguments)
{
    const bool hasBegun = startPreview(arguments);
    // Only a preview that did not begin is reported here. For the others finishPreview reports,
    // and with an image at hand it does so before this answer is returned.
    if (!hasBegun)
        notifyPreviewResult(false);
    return {{"result", hasBegun}};
}

bool KxSmartBeautifyPreviewAdapter::startPreview(const QVariantMap& arguments)
{
    QString url = arguments.value("url").toString();
    const bool hasAnimation = arguments.value("hasAnimation").toBool();
    if (url.isEmpty() || !m_hostWidget || !m_hostWidget->isVisible())
        return false;

    const QString scheme = arguments.value("scheme").toString();
    QImage image = scheme.isEmpty() ? QImage() : imageForScheme(scheme);
    if (image.isNull())
        image = imageFromDataUrl(url);
    if (image.isNull()) {
        const QSize size = computePreviewSizes().image;
        // An address that ends in .jpg is taken as it is. Any other gets the size wanted: with 882
        // by 496, "a/b" becomes "a/b/882X496.jpg".
        if (!url.endsWith(".jpg", Qt::CaseInsensitive))
            url += QStringLiteral("/%1X%2.jpg").arg(size.width()).arg(size.height());
        const QString path = onlineTemplateLocalPath(url);
        if (isTemplateCached(path, {}))
            image = takeImage(path);
        // Null here means that no file was cached or that takeImage found it unreadable and
        // removed it; either way it is fetched anew.
        if (image.isNull())
            return downloadPreview(url, path, hasAnimation);
    }
    finishPreview(image, hasAnimation);
    return true;
}

bool KxSmartBeautifyPreviewAdapter::downloadPreview(const QString& url, const QString& path, bool hasAnimation)
{
    // There is room for one task only, so an earlier download is given up first, even if no
    // manager is found for the new one.
    stopPreviewDownload(false);
    KDownloadMgr* manager = KDownloadMgr::defaultInstance();
    if (!manager)
        return false;
    m_previewFiles.insert(path);
    m_download = std::make_unique<KDownloadTask>();
    m_download->attach(manager->createTask(templateDownload(url, path, {})), manager);
    QObject::connect(m_download.get(), &KDownloadTask::onSuccess,
                     [this, path, hasAnimation] { finishPreview(takeImage(path), hasAnimation); });
    // An error, a stop and an unreadable file all end alike: a null image, and false for the page.
    QObject::connect(m_download.get(), &KDownloadTask::onError, [this] { finishPreview({}, false); });
    QObject::connect(m_download.get(), &KDownloadTask::onStatus, [this](TASKID, DownloadStatus, DownloadStatus now) {
        if (now == DownloadStatus::Stopped)
            finishPreview({}, false);
    });
    m_download->run();
    return true;
}

void KxSmartBeautifyPreviewAdapter::finishPreview(const QImage& image, bool hasAnimation)
{
    if (image.isNull())
        stopPreviewDownload(false);
    else
        showPreview(image, hasAnimation);
    // Told last, when both branches have let go of the download, so a page that answers with a new
    // request finds none in the way.
    notifyPreviewResult(!image.isNull());
}

void KxSmartBeautifyPreviewAdapter::showPreview(const QImage& image, bool hasAnimation)
{
    const QString tip = ovrt::kCachedTr("KxSmartBeautifyPreviewBridge", "With animation effect after application");
    showInWidget(image, hasAnimation ? tip : QString(), hasAnimation);
    // Also ends an older download when the image came from elsewhere, so that a late picture does
    // not replace the one just shown.
    stopPreviewDownload(false);
}

void KxSmartBeautifyPreviewAdapter::previewImage(const QImage& image)
{
    showInWidget(image, {}, false);
}

void KxSmartBeautifyPreviewAdapter::showInWidget(const QImage& image, const QString& tip, bool hasAnimation)
{
    if (KxTaskPaneContainer* panes = getTaskpaneContainer(mainWindowOf(m_hostWidget)))
        panes->setLock(true); // no pane comes up by itself and narrows the view
    if (!m_hostWidget)
        return;
    // A widget that is still there gets the new picture in place; the pointer turns null by itself
    // if the widget is destroyed.
    if (m_previewWidget)
        previewWidget()->updatePreview(image, tip, hasAnimation);
    else
        m_previewWidget = createPreviewWidget(image, tip, hasAnimation);
}

KxSmartBeautifyPreviewWidget* KxSmartBeautifyPreviewAdapter::previewWidget() const
{
    // The cast holds because m_previewWidget is set only from createPreviewWidget or to null.
    return static_cast<KxSmartBeautifyPreviewWidget*>(m_previewWidget.data());
}

QWidget* KxSmartBeautifyPreviewAdapter::previewHostWidget()
{
    return BEAUTIFYDOCUMENT::findFrameWidgetFor(IKView::SlideFrame, m_hostWidget, true);
}

KxSmartBeautifyPreviewWidget* KxSmartBeautifyPreviewAdapter::createPreviewWidget(const QImage& image,
                                                                                 const QString& tip, bool hasAnimation)
{
    QWidget* view = previewHostWidget();
    return view ? new KxSmartBeautifyPreviewWidget(m_hostWidget, view, image, tip, hasAnimation) : nullptr;
}

QImage KxSmartBeautifyPreviewAdapter::imageForScheme(const QString&)
{
    return {};
}

void KxSmartBeautifyPreviewAdapter::closePreview()
{
    if (!m_previewWidget)
        return;
    // Hidden at once, since the deletion waits for the event loop. The pointer is cleared so that
    // a preview begun before then makes a new widget instead of updating the one about to go.
    m_previewWidget->hide();
    m_previewWidget->deleteLater(); // it may be the one that asks for this
    m_previewWidget = nullptr;
}

void KxSmartBeautifyPreviewAdapter::endPreview()
{
    closePreview();
    stopPreviewDownload(false);
}

void KxSmartBeautifyPreviewAdapter::stopPreviewDownload(bool)
{
    if (!m_download)
        return;
    m_download->cancel();
    // Released rather than reset, because finishPreview gets here from the task's own signals and
    // the task must outlive them. For hasPreviewDownload it is gone at once.
    m_download.release()->deleteLater();
}

void KxSmartBeautifyPreviewAdapter::clearPreviewFiles()
{
    m_sizes.reset();
    // The set keeps its paths, so a later call tries them again; for a file that is already gone
    // the removal merely fails.
    for (const QString& path : std::as_const(m_previewFiles))
        QFile::remove(path);
}

const KxSmartBeautifyPreviewAdapter::Sizes& KxSmartBeautifyPreviewAdapter::computePreviewSizes()
{
    if (m_sizes)
        return *m_sizes;
    const QSizeF slide = currentSlidePixels();
    const QSize image = previewSizeInRoom(slide, largestPreviewRoom(previewHostWidget()));
    // If no size can be worked out, the defaults of Sizes stand in: an image of 882 by 496 for a
    // slide of 1280 by 720. They are kept like computed ones until m_sizes is reset.
    m_sizes = image.isEmpty() ? Sizes() : Sizes{image, QSize(int(slide.width()), int(slide.height()))};
    return *m_sizes;
}

QSize KxSmartBeautifyPreviewAdapter::previewImageSize()
{
    const QSizeF slide = currentSlidePixels();
    // Only a turn between upright and wide discards the sizes: from 1280 by 720 to 720 by 1280
    // they are computed anew, from 1280 by 720 to 960 by 720 they stay.
    if (m_sizes && !slide.isEmpty() && isUpright(slide) != isUpright(m_sizes->slide))
        m_sizes.reset();
    return computePreviewSizes().image;
}

QVariantMap KxSmartBeautifyPreviewAdapter::previewSizeMap(const QVariantMap& arguments)
{
    const Sizes& sizes = computePreviewSizes();
    const QSizeF area(arguments.value("imgAreaWidth").toInt(), arguments.value("imgAreaHeight").toInt());
    // The tighter side decides, so the slide fits and keeps its shape: an area of 320 by 240 and a
    // slide of 1280 by 720 give min(0.25, 0.33) = 0.25, thus 320 by 180. A missing width or height
    // counts as 0 and makes the small size 0 by 0.
    const double factor = std::min(area.width() / sizes.slide.width(), area.height() / sizes.slide.height());
    const QSize small = sizes.slide * factor;
    return {{"largeWidth", sizes.image.width()},
            {"largeHeight", sizes.image.height()},
            {"smallWidth", small.width()},
            {"smallHeight", small.height()}};
}
