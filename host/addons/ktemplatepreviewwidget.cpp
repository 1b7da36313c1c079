/*
 * Shows a template's slides in a window of the tooltip kind. setData takes over the addresses and
 * starts a download for each picture that the cache lacks; a download that succeeds puts its
 * picture into m_pictures and asks for a repaint. paintEvent draws what the cache holds at that
 * moment, so the places fill one after the other. Call setData before showNextTo, because the
 * position is worked out from the size and mode it sets.
 */
#include "host/addons/ktemplatepreviewwidget.h"

#include "host/net/kdownloadmgr.h"
#include "host/net/kdownloadtask.h"
#include "host/shell/kpopupwidget.h"
#include "host/shell/widgets/skinned.h"

#include <QCursor>
#include <QPainter>

namespace
{

constexpr int MostPictures = 5;
constexpr double Space = 8;
constexpr double TitleHeight = 32;

} // namespace

KTemplatePreviewWidget::KTemplatePreviewWidget(QWidget* parent)
    : QWidget(parent, Qt::ToolTip | Qt::FramelessWindowHint)
{
    setAttribute(Qt::WA_TranslucentBackground);
    // Mouse events go through to what lies beneath, and showing the window does not take the focus
    // from the gallery.
    setAttribute(Qt::WA_TransparentForMouseEvents);
    setAttribute(Qt::WA_ShowWithoutActivating);
}

void KTemplatePreviewWidget::setData(const TemplatePreviewData& data)
{
    // The handlers of old tasks would compare their address with the new m_urls and m_data, so the
    // tasks go before these change.
    qDeleteAll(findChildren<KDownloadTask*>());
    m_data = data;
    m_urls = data.previewUrls.split(QLatin1Char(','), Qt::SkipEmptyParts).mid(0, MostPictures);
    // The file is read only if the first picture is not cached. A missing or unreadable file gives
    // a null image, which paintEvent checks for.
    m_keptCover = m_pictures.contains(m_urls.value(0)) ? QImage() : QImage(data.localImagePath);
    for (const QString& url : std::as_const(m_urls))
        if (!m_pictures.contains(url))
            fetch(url);
    resize(data.size);
    update();
}

void KTemplatePreviewWidget::fetch(const QString& url)
{
    KDownloadMgr* manager = KDownloadMgr::defaultInstance();
    if (!manager)
        return;
    KDownloadParams params;
    params.setUrl(url);
    auto* task = new KDownloadTask(this);
    // The order matters: the handler is connected before run, so that no result can come unheard.
    task->attach(manager->createTask(params), manager);
    connect(task, &KDownloadTask::onSuccess, this, [=, this] {
        const QImage picture = QImage::fromData(task->data());
        // Data that is no picture is not cached, so the next setData with this address fetches it
        // again.
        if (picture.isNull())
            return;
        if (url == m_urls.value(0) && !m_data.localImagePath.isEmpty())
            picture.save(m_data.localImagePath);
        // The cache owns the copy. Each picture costs 1, so beyond 40 the least recently used ones
        // are deleted; pointers from object() must not be kept across an insert.
        m_pictures.insert(url, new QImage(picture));
        update();
    });
    task->run();
}

int KTemplatePreviewWidget::pictureCount() const
{
    return int(std::ranges::count_if(m_urls, [this](const QString& url) { return m_pictures.contains(url); }));
}

void KTemplatePreviewWidget::showNextTo(const QWidget& anchor)
{
    const QRect around(anchor.mapToGlobal(QPoint()), anchor.size());
    const QRect screen = KPopupWidget::getAvailScreenRect(around.center());
    const int space = scaled(Space);
    QPoint corner(around.right() + space, around.top());
    // Below centres the window on the mouse, but keeps its left edge within the anchor's width.
    // Beside prefers the right and changes to the left only if the right is too narrow and the
    // left has room.
    if (m_data.mode == TemplatePreviewData::Below)
        corner = {qBound(around.left(), QCursor::pos().x() - width() / 2, around.right()), around.bottom() + space};
    else if (corner.x() + width() > screen.right() && around.left() - space - width() >= screen.left())
        corner.setX(around.left() - space - width());
    // qMax comes last, so a window wider than the screen shows its left part.
    move(qMax(screen.left(), qMin(corner.x(), screen.right() - width())), corner.y());
    show();
}

void KTemplatePreviewWidget::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    KDrawHelper::drawBackGroundPlus(painter, rect(), QStringLiteral("KPopupWidget"), scaled(6), 1);
    const int space = scaled(Space);
    painter.setPen(commonColor("text"));
    painter.drawText(QRect(space, 0, width(), scaled(TitleHeight)), Qt::AlignVCenter, m_data.title);

    // Places are 16:9. With a width of 336 and a space of 8 the large one is 320 x 180 and each
    // small one 156 x 87, two of them and a space filling the same width.
    const QSize large(width() - 2 * space, (width() - 2 * space) * 9 / 16);
    const QSize small((large.width() - space) / 2, (large.width() - space) * 9 / 32);
    for (int i = 0; i < m_urls.size(); ++i) {
        QRect place(QPoint(space, scaled(TitleHeight)), i == 0 ? large : small);
        // The small ones fill two columns row by row: picture 4 gets column 1 and row 1.
        if (i > 0)
            place.translate((i - 1) % 2 * (small.width() + space),
                            large.height() + space + (i - 1) / 2 * (small.height() + space));
        const QImage* picture = m_pictures.object(m_urls[i]);
        if (!picture && i == 0 && !m_keptCover.isNull())
            picture = &m_keptCover;
        painter.fillRect(place, commonColor("hover"));
        if (picture) {
            // Scaled to device pixels but drawn into a target in logical ones, which keeps it
            // sharp: at a ratio of 2, a place of 156 x 87 gets up to 312 x 174 pixels. Other
            // proportions leave strips of the background.
            const QImage fitted =
                picture->scaled(place.size() * devicePixelRatioF(), Qt::KeepAspectRatio, Qt::SmoothTransformation);
            QRect target(QPoint(), fitted.size() / devicePixelRatioF());
            target.moveCenter(place.center());
            painter.drawImage(target, fitted);
        }
        painter.setPen(commonColor("line"));
        painter.drawRect(QRectF(place).adjusted(0.5, 0.5, -0.5, -0.5));
    }
}
