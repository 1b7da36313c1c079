#include "zenpando/beautify/info/widgets/kxsmartbeautifypreviewwidget.h"

#include "host/shell/kmainwindow.h"
#include "host/shell/kpopupwidget.h"
#include "host/shell/kxapplication.h"
#include "host/shell/kxtaskpanecontainer.h"
#include "host/shell/quickhelp.h"
#include "host/shell/widgets/kquarxstyle.h"
#include "host/shell/widgets/kskin.h"

#include <QFontDatabase>
#include <QPainter>
#include <QPainterPath>
#include <QPropertyAnimation>
#include <QTimer>

namespace
{

constexpr double firstOpacity = 0.8;
constexpr int fadeMilliseconds = 450;
constexpr int pixelGrid = 16; // the picture's limiting side is a multiple of it

enum SkinColor : int { ShadowInside = 16, ShadowOutside = 19, ShadowEnd = 20 };

int dpi(int pixels)
{
    return int(KQUARXStyle::dpiScaled(pixels));
}

int frameWidth()
{
    return dpi(2);
}

int cornerRadius()
{
    return dpi(4);
}

int snapped(int pixels)
{
    return pixels / pixelGrid * pixelGrid;
}

QColor paletteColor(const char* entry, const QColor& otherwise = {})
{
    return KDrawHelper::getColorFromTheme(QStringLiteral("CommonThemePalette"), QLatin1String(entry), otherwise);
}

QFont badgeFont()
{
    const QString family = QStringLiteral("PingFang SC");
    static const bool isInstalled = QFontDatabase().hasFamily(family);
    QFont font = isInstalled ? QFont(family) : QApplication::font();
    font.setWeight(QFont::Normal);
    font.setPixelSize(int(KLiteStyle::uiFontDpiScaled(
        KDrawHelpFunc::getHintFromTheme(QStringLiteral("CommonHint"), QStringLiteral("kd-font-size-base"), 14))));
    return font;
}

QWidget* nearestOfClass(QWidget* widget, const char* className)
{
    while (widget && !widget->inherits(className))
        widget = widget->parentWidget();
    return widget;
}

template<typename Class>
Class* nearest(QWidget* widget)
{
    return static_cast<Class*>(nearestOfClass(widget, Class::staticMetaObject.className()));
}

// The offers must not vanish behind their own preview.
void raiseFloatingContainersOf(QWidget* owner)
{
    auto* panes = nearest<KxTaskPaneContainer>(owner);
    if (panes && panes->isFloating() && panes->isVisible() && panes->stackWidget()->isVisible())
        panes->raise();
    auto* panel = nearest<KxSubPanelContainer>(owner);
    if (panel && panel->isFloating() && panel->isVisible())
        panel->raise();
    QWidget* popup = nearest<KPopupWidget>(owner);
    if (!popup || !popup->isVisible())
        popup = nearestOfClass(owner, "KxQuarxNewUrlCachedWidget");
    if (popup && popup->isVisible())
        popup->raise();
}

void paintShadow(QPainter& painter, const QRect& image, const KSkin& skin)
{
    const QGradientStops stops = {
        {0, skin.color(ShadowInside)}, {0.8, skin.color(ShadowOutside)}, {1, skin.color(ShadowEnd)}};
    const auto paint = [&](const QRect& piece, QGradient&& gradient) {
        gradient.setStops(stops);
        painter.fillRect(piece, gradient);
    };
    const int x = image.x();
    const int y = image.y();
    const int right = x + image.width();
    const int bottom = y + image.height();
    paint({x - 10, y + 2, 10, image.height() - 2}, QLinearGradient(x - 1, y + 2, x - 10, y + 2));
    paint({x, y - 8, image.width(), 10}, QLinearGradient(x, y + 1, x, y - 8));
    paint({right, y + 2, 10, image.height() - 2}, QLinearGradient(right, y + 2, right + 9, y + 2));
    paint({x, bottom, image.width(), 12}, QLinearGradient(x, bottom, x, bottom + 11));
    paint({x - 8, y - 6, 8, 8}, QRadialGradient(x - 1, y + 1, 8));
    paint({right, y - 6, 8, 8}, QRadialGradient(right, y + 1, 8));
    paint({x - 8, bottom, 8, 10}, QRadialGradient(x + 3, bottom, 12, x - 1, bottom));
    paint({right, bottom, 8, 10}, QRadialGradient(right - 4, bottom, 12, right, bottom));
}

} // namespace

KxSmartBeautifyPreviewWidget::KxSmartBeautifyPreviewWidget(QWidget* owner, QWidget* coveredView, const QImage& image,
                                                           const QString& tipText, bool hasAnimation)
    : QWidget(coveredView) // no window: when one appears, the pointer leaves the offers for a moment
    , m_image(image)
    , m_owner(owner)
    , m_icon(kxApp->loadIcon(QStringLiteral("largepreviewtexttip")))
    , m_hasAnimation(hasAnimation)
    , m_animTransparency(firstOpacity)
    , m_fade(new QPropertyAnimation(this, "animTransparency", this))
{
    setFont(badgeFont());
    setTipText(tipText);
    if (!m_tipText.isEmpty())
        m_textSize.rwidth() += dpi(2);
    if (coveredView)
        setFixedSize(coveredView->size());
    show();
    raiseFloatingContainersOf(owner);
    kxApp->installEventFilter(this);

    m_fade->setDuration(fadeMilliseconds);
    m_fade->setStartValue(firstOpacity);
    m_fade->setEndValue(1.0);
    m_fade->start();
}

KxSmartBeautifyPreviewWidget::~KxSmartBeautifyPreviewWidget()
{
    if (kxApp)
        kxApp->removeEventFilter(this);
    giveBarsBack();
}

void KxSmartBeautifyPreviewWidget::updatePreview(const QImage& image, const QString& tipText, bool hasAnimation)
{
    m_animTransparency = firstOpacity;
    m_image = image;
    m_hasAnimation = hasAnimation;
    if (tipText != m_tipText)
        setTipText(tipText);
    repaint();
    m_fade->start();
}

void KxSmartBeautifyPreviewWidget::setTipText(const QString& text)
{
    m_tipText = text.isEmpty() && !m_hasAnimation ? tr("previewing") : text;
    if (!m_tipText.isEmpty())
        m_textSize = fontMetrics().boundingRect(m_tipText).size();
    if (hasIcon()) // its side is the text's height
        m_textSize.setHeight(std::max(m_textSize.height(), dpi(16)));
}

void KxSmartBeautifyPreviewWidget::setAnimTransparency(double opacity)
{
    m_animTransparency = opacity;
    update();
}

bool KxSmartBeautifyPreviewWidget::eventFilter(QObject* watched, QEvent* event)
{
    if (!m_owner) {
        kxApp->removeEventFilter(this); // asking to be deleted is an event, too
        deleteLater();
    } else if (asksToClose(watched, *event)) {
        QTimer::singleShot(0, m_owner, SLOT(onHiddenLargeImgPreview()));
    }
    return QWidget::eventFilter(watched, event);
}

bool KxSmartBeautifyPreviewWidget::asksToClose(const QObject* watched, const QEvent& event) const
{
    switch (event.type()) {
    case QEvent::Resize:
        return watched == parent();
    case QEvent::Leave:
        return watched == m_owner;
    case QEvent::MouseMove:
    case QEvent::Enter:
        return !m_owner->rect().contains(m_owner->mapFromGlobal(QCursor::pos()));
    default:
        return false;
    }
}

void KxSmartBeautifyPreviewWidget::showEvent(QShowEvent* event)
{
    giveBarsBack();
    if (const KxMainWindow* window = kxApp->findRelativeMainWindowX(this)) {
        for (KxQuickHelpBarContainer* bar : window->findChildren<KxQuickHelpBarContainer*>()) {
            m_takenBars.append(bar);
            KxQuickHelpBarManager::instance().hide(bar);
        }
    }
    QWidget::showEvent(event);
}

void KxSmartBeautifyPreviewWidget::hideEvent(QHideEvent* event)
{
    giveBarsBack();
    QWidget::hideEvent(event);
}

void KxSmartBeautifyPreviewWidget::giveBarsBack()
{
    for (const QPointer<KxQuickHelpBarContainer>& bar : std::exchange(m_takenBars, {}))
        if (bar)
            KxQuickHelpBarManager::instance().restore(bar);
}

QRect KxSmartBeautifyPreviewWidget::imageRect() const
{
    const int margin = dpi(16);
    const QRect area = rect().adjusted(margin, margin, -margin - 1, -margin);
    const QSize room(snapped(area.width()), snapped(area.height()));
    if (m_image.isNull() || room.isEmpty())
        return {};
    const double byWidth = double(room.width()) / m_image.width();
    const double byHeight = double(room.height()) / m_image.height();
    QSize size(qRound(m_image.width() * byHeight), room.height());
    if (byHeight > byWidth) {
        const int height = qRound(m_image.height() * byWidth);
        if (height < pixelGrid)
            return {};
        size = QSize(qRound(double(room.width()) * snapped(height) / height), snapped(height));
    }
    if (size.width() < pixelGrid)
        return {};
    const QPointF centre = QRectF(area).center();
    return {QPoint(int(centre.x() - size.width() / 2.0), int(centre.y() - size.height() / 2.0)), size};
}

void KxSmartBeautifyPreviewWidget::paintEvent(QPaintEvent*)
{
    const QRect image = imageRect();
    if (image.isNull() || !kxApp->skin())
        return;
    QPainter painter(this);
    painter.fillRect(rect(), KDrawHelpFunc::getColorFromTheme(QStringLiteral("common"), QStringLiteral("window")));
    paintShadow(painter, image, *kxApp->skin());
    painter.setRenderHint(QPainter::Antialiasing);
    paintFramedImage(painter, image);
    paintBadge(painter, image);
}

void KxSmartBeautifyPreviewWidget::paintFramedImage(QPainter& painter, const QRect& image) const
{
    const int border = frameWidth();
    painter.save();
    painter.setOpacity(m_animTransparency);
    painter.setPen(QPen(paletteColor("kd-color-line-brand"), border, Qt::SolidLine, Qt::FlatCap, Qt::MiterJoin));
    painter.drawRoundedRect(image.adjusted(-border, -border, border, border), cornerRadius(), cornerRadius());
    painter.setRenderHint(QPainter::SmoothPixmapTransform, image.size() * devicePixelRatioF() != m_image.size());
    painter.setClipPath(KDrawHelper::getBoundPath(image, cornerRadius()));
    painter.drawImage(image, m_image);
    painter.restore();
}

void KxSmartBeautifyPreviewWidget::paintBadge(QPainter& painter, const QRect& image) const
{
    constexpr int topRightAndBottomLeft = 2 | 8;
    const int side = dpi(16);
    const int textHeight = m_textSize.height();
    const int iconRoom = hasIcon() ? textHeight + dpi(6) : 0;
    QRect badge(0, 0, m_textSize.width() + 2 * side + iconRoom, textHeight + 2 * dpi(10));
    badge.moveBottomLeft({image.left() - frameWidth(), image.bottom() + 2 * frameWidth() - 1});
    painter.fillPath(KDrawHelper::getBoundPath(badge, cornerRadius(), topRightAndBottomLeft),
                     paletteColor("kd-color-mask-regular"));

    const QPoint content(badge.left() + side - 2, badge.top() + badge.height() / 2 - textHeight / 2);
    if (hasIcon())
        m_icon.paint(&painter, QRect(content, QSize(textHeight, textHeight)));
    badge.setLeft(content.x() + iconRoom);
    painter.setPen(paletteColor("kd-color-text-white", Qt::white));
    painter.drawText(badge, Qt::AlignLeft | Qt::AlignVCenter, m_tipText);
}
