/*
 * Fills a row of seven tiles with designs and fetches, keeps and draws their thumbnails. fill()
 * runs once and asks for the service's list, or takes the installed designs when the switch is off
 * or the request fails. Each tile then gets its picture by itself: from the cache folder if it is
 * there, else by a download that ends in a picture or in a retry icon. Tiles tell the model of
 * each change through update(), and a new screen type starts the request over.
 */
#include "zenpando/beautify/newslide/gallery/kdododivedodonlinetemplatemodel.h"

#include "host/net/kdownloadmgr.h"
#include "host/net/kdownloadtask.h"
#include "host/net/networkmanager.h"
#include "host/runtime/localpaths.h"
#include "host/shell/widgets/skinned.h"
#include "zenpando/beautify/newslide/designs/kdesigntemplatedataservice.h"
#include "zenpando/beautify/newslide/gallery/kxdesigntemplatelistrunner.h"
#include "zenpando/core/zenpandomanager.h"
#include "zenpando/document/base/slide_size.h"
#include "zenpando/web/utils/feature_switches.h"
#include "zenpando/web/utils/local_folders.h"

#include <QDir>
#include <QPainter>
#include <QPainterPath>

using namespace BEAUTIFYDOCUMENT;

namespace
{

constexpr int suffixLength = 4; // ".jpg"

} // namespace

KDododIvedodOnlineTemplateItem::KDododIvedodOnlineTemplateItem(KGalleryAbstractModel& model)
    : m_model(model)
{
}

// Shows the tile again if it had been hidden. For a design of the service, loadThumbnail decides
// whether it is enabled; an installed one is enabled at once, as its picture is already on the
// disk.
void KDododIvedodOnlineTemplateItem::setData(int screenType, Kind kind, const QVariantMap& data, int templateIndex)
{
    m_screenType = screenType;
    m_kind = kind;
    m_data = data;
    m_templateIndex = templateIndex;
    m_isShown = true;
    if (kind == OnlineTemplate)
        return loadThumbnail(false);
    // A download left from a former design must not put its picture over this one.
    stopDownload();
    m_loadFailed = false;
    // Forgotten so that the same address is loaded again, not skipped, if the service's design
    // returns to this tile.
    m_lastUrl.clear();
    m_isEnabled = true;
    takeImage(data.value(QStringLiteral("imgPath")).toString());
}

void KDododIvedodOnlineTemplateItem::setShown(bool shown)
{
    m_isShown = shown;
    m_model.update();
}

void KDododIvedodOnlineTemplateItem::setEnabled(bool enabled)
{
    m_isEnabled = enabled;
    m_model.update();
}

void KDododIvedodOnlineTemplateItem::stopDownload()
{
    if (!m_download)
        return;
    // Disconnected before cancelling, so nothing the cancelled task reports can reach this tile.
    m_download->disconnect(this);
    m_download->cancel();
    m_download->deleteLater(); // it may be the sender
    m_download.clear();
}

// Does nothing but enable the tile when the address is the one loaded last, unless forced.
// Otherwise it takes the cached file or starts a download, and the tile stays disabled until that
// ends.
void KDododIvedodOnlineTemplateItem::loadThumbnail(bool force)
{
    m_loadFailed = false;
    const QString url = m_data.value(QStringLiteral("thumbUrl")).toString();
    if (!force && url == m_lastUrl)
        return setEnabled(true);
    stopDownload();
    m_lastUrl = url;
    const QString name = url.section('/', -1);
    KDownloadMgr* manager = KDownloadMgr::defaultInstance();
    // The name comes from the service and becomes part of a path, so it must be a plain file name.
    // It also has to be longer than its suffix: ".jpg" alone would leave nothing. Otherwise the
    // tile is hidden.
    if (name.size() <= suffixLength || !LocalPaths::plainName(name) || !manager)
        return setShown(false);
    const QString folder = getOnlineTemplateCacheDir() + QStringLiteral("online/");
    QDir().mkpath(folder);
    // The screen type is part of the name, so both shapes can be kept: "ab12.jpg" with type 2
    // becomes "ab12_ds2.png".
    const QString path = folder + name.chopped(suffixLength) + QStringLiteral("_ds%1.png").arg(m_screenType);
    if (QFile::exists(path)) {
        m_isEnabled = true;
        return takeImage(path);
    }

    setEnabled(false);
    // Standard slides are narrower: 61 is the tile's 67 less the 6 that drawItem leaves free.
    const int width = m_screenType == StandardScreen ? 61 : 67;
    KDownloadParams params;
    params.setUrl(url + QStringLiteral("/%1x%2.png").arg(scaled(width)).arg(scaled(50)));
    params.setSavePath(path);
    m_download = new KDownloadTask(this);
    m_download->attach(manager->createTask(params), manager);
    // The task is let go before the picture is read, and takeImage repaints, so the flag is set
    // directly.
    connect(m_download, &KDownloadTask::onSuccess, this, [this, path] {
        stopDownload();
        m_isEnabled = true;
        takeImage(path);
    });
    // Only an enabled tile can be clicked, and a click tries again.
    connect(m_download, &KDownloadTask::onError, this, [this] {
        stopDownload();
        // Without this, the next unforced load of the same address would be skipped and the
        // failure would stay.
        m_lastUrl.clear();
        m_loadFailed = true;
        setEnabled(true);
    });
    m_download->run();
}

void KDododIvedodOnlineTemplateItem::takeImage(const QString& path)
{
    m_image = QImage(path);
    // An unreadable cached file is removed, or it would be found again at each try. The tile then
    // offers a retry. The picture of an installed design isn't ours to delete, so that file stays.
    if (m_image.isNull() && m_kind == OnlineTemplate) {
        QFile::remove(path);
        m_lastUrl.clear();
        m_loadFailed = true;
    }
    m_model.update();
}

QSize KDododIvedodOnlineTemplateItem::itemSize() const
{
    return {scaled(67), scaled(44)};
}

// Draws nothing when hidden, a plain shape while there is no picture, the retry icon after a
// failure, and otherwise the picture with a thin line around it.
void KDododIvedodOnlineTemplateItem::drawItem(QPainter& painter, const QRect& rect, bool isHovered) const
{
    if (!m_isShown)
        return;
    const QPainterPath outline = KDrawHelper::getBoundPath(rect, scaled(4));
    if (m_loadFailed || m_image.isNull()) {
        painter.fillPath(outline, commonColor("hover"));
        if (!m_loadFailed)
            return;
        const int side = scaled(24);
        QRect place(0, 0, side, side);
        place.moveCenter(rect.center());
        KDrawHelper::loadIcon(QStringLiteral("retry")).paint(&painter, place);
    } else {
        const QSize room = m_screenType == WideScreen ? rect.size() : rect.size() - QSize(scaled(6), 0);
        QRect place({}, m_image.size().scaled(room, Qt::KeepAspectRatio));
        place.moveCenter(rect.center());
        // Scaled to the device's pixels to stay sharp: at a ratio of 2, a place of 60 x 44 takes
        // 120 x 88 pixels. The place already has the picture's proportions, so they needn't be
        // kept again.
        const QSize pixels = place.size() * painter.device()->devicePixelRatioF();
        painter.drawImage(place, m_image.scaled(pixels, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
        painter.setPen(commonColor("line"));
        // A pen one pixel wide draws past the right and bottom edges of a rectangle, hence one
        // less on both.
        painter.drawRect(place.adjusted(0, 0, -1, -1));
    }
    if (isHovered && isEnabled())
        painter.strokePath(KDrawHelper::getBoundPath(rect.adjusted(1, 1, -1, -1), scaled(4)),
                           QPen(QColor(250, 208, 190), 2));
}

// Makes the tiles once; later calls find them and leave them alone.
bool KDododIvedodOnlineTemplateModel::prepareItems()
{
    if (count() > 0)
        return true;
    while (count() < TileCount)
        addElement(new KDododIvedodOnlineTemplateItem(*this));
    return true;
}

// The network manager doubles as the mark that filling has begun. It must exist before
// requestList, which hands it to the runner.
void KDododIvedodOnlineTemplateModel::fill()
{
    if (m_network)
        return;
    prepareItems();
    m_screenType = activePresentationScreenType();
    m_network = new NetworkManager(this);
    if (isMoreDesignSwitchOn())
        requestList();
    else
        fillWithLocalDesigns();
}

KDododIvedodOnlineTemplateItem* KDododIvedodOnlineTemplateModel::tile(int index) const
{
    return qobject_cast<KDododIvedodOnlineTemplateItem*>(element(index));
}

// Before fill() this does nothing, as fill() reads the screen type itself.
void KDododIvedodOnlineTemplateModel::setScreenType(int screenType)
{
    if (m_screenType == screenType || !m_network)
        return;
    m_screenType = screenType;
    // Designs of the former shape can't be clicked until the new list has come.
    for (int i = 0; i < count(); ++i)
        tile(i)->setEnabled(false);
    requestList();
}

void KDododIvedodOnlineTemplateModel::requestList()
{
    // A late answer for the former screen type must not overwrite the tiles.
    if (m_runner) {
        m_runner->disconnect(this);
        m_runner->release();
    }
    m_runner = new KxDesignTemplateListRunner(this);
    // Connected before the request, because a kept list is answered inside request() itself.
    connect(m_runner, &KxRunnerBase::done, this, [this](RunnerResult result, const QJsonDocument& reply) {
        if (result == RunnerResult::Success && KxDesignTemplateListRunner::isGood(reply))
            applyListReply(reply);
        else
            fillWithLocalDesigns();
    });
    m_runner->request(m_network, m_screenType, screenTypeRatioText(m_screenType));
}

// Takes slides in their order and skips those without a usable index: with "tdx" 5, 0 and 9, the
// first two tiles get 5 and 9 and the other five are hidden. Slides beyond the last tile are
// dropped.
void KDododIvedodOnlineTemplateModel::applyListReply(const QJsonDocument& reply)
{
    const QJsonArray slides = KxDesignTemplateListRunner::slidesOf(reply);
    int next = 0;
    for (const QJsonValue& slide : slides) {
        const int index = slide["tdx"].toVariant().toInt();
        if (index != 0 && next < count())
            tile(next++)->setData(m_screenType, KDododIvedodOnlineTemplateItem::OnlineTemplate,
                                  slide.toObject().toVariantMap(), index);
    }
    while (next < count())
        tile(next++)->setShown(false);
}

// Takes the templates whose path ends in "potx", up to the number of tiles. They have no index at
// the service, hence the 0.
void KDododIvedodOnlineTemplateModel::fillWithLocalDesigns()
{
    int next = 0;
    for (const LocalDesign& design : ZenPandoManager::instance()->getDesignTemplateDataService()->localDesignList())
        if (next < count() && design.path.endsWith(QLatin1String("potx")))
            tile(next++)->setData(
                m_screenType, KDododIvedodOnlineTemplateItem::LocalDesign,
                {{"imgPath", design.thumbnailPath}, {"localPath", design.path}, {"name", design.name}}, 0);
    while (next < count())
        tile(next++)->setShown(false);
}
